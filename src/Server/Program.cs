namespace Vantry; static class Program { static void Main() { } }
