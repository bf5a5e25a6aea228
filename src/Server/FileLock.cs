namespace Vantry.Server;

/// <summary>Keeps a second program away from files that it would write over.</summary>
public static class FileLock
{
    // What the systems call a file that somebody else holds: Linux, macOS, Windows.
    private const int c_Linux = 11, c_Mac = 35, c_Windows = unchecked((int)0x80070020);

    /// <summary>Held until it is disposed of, or the program ends, however it does.</summary>
    /// <param name="taken">What to tell when somebody else holds it.</param>
    public static FileStream Take(string file, string taken)
    {
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(file))!);
            return new FileStream(file, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
        }
        catch (IOException error) when (error.HResult is c_Linux or c_Mac or c_Windows)
        {
            throw new IOException(taken, error);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            throw new IOException($"Nothing can be written to {Path.GetDirectoryName(Path.GetFullPath(file))}: {error.Message}", error);
        }
    }
}
