namespace Vantry.Server;

/// <summary>What whoever runs the server should know.</summary>
internal static class ServerLog
{
    public static void Write(string line)
    {
        try
        {
            Console.Error.WriteLine(line);
        }
        catch (IOException)
        {
            // The errors may go into a file, and its disk be full.
        }
    }
}
