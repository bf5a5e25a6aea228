namespace Vantry.Server;

/// <summary>Writes messages for the operator of the server.</summary>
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
            // The error output may go to a file on a full disk.
        }
    }
}
