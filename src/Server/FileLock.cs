namespace Vantry.Server;

/// <summary>Keeps a second program from writing to the same files.</summary>
public static class FileLock
{
    // Error codes for a file that another program has locked.
    private const int c_LockedOnLinux = 11;
    private const int c_LockedOnMac = 35;
    private const int c_LockedOnWindows = unchecked((int)0x80070020);

    /// <summary>Locks the file until the stream is disposed of or the program ends, even by a crash.</summary>
    /// <param name="taken">The error message if another program has locked it.</param>
    public static FileStream Take(string file, string taken)
    {
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(file))!);
            return new FileStream(file, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
        }
        catch (IOException error) when (error.HResult is c_LockedOnLinux or c_LockedOnMac or c_LockedOnWindows)
        {
            throw new IOException(taken, error);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            throw new IOException($"Nothing can be written to {Path.GetDirectoryName(Path.GetFullPath(file))}: {error.Message}", error);
        }
    }
}
