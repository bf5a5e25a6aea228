using Vantry.Engine;

namespace Vantry;

internal static class Program
{
    private static int Main()
    {
        Log.ToFile(Path.Combine(DataFolder.Root, "log.txt"));
        try
        {
            using var window = new GameWindow("Vantry");
            window.Run(GameProgram.Create());
            return 0;
        }
        catch (Exception error)
        {
            Log.Fatal(error.ToString());
            return 1;
        }
    }
}
