namespace Vantry.Engine;

/// <summary>Puts a file in the place of another. The server, which doesn't know the engine, has this file among its own.</summary>
internal static class FileReplacer
{
    private const int c_MaxRetries = 20;
    private const int c_PauseMilliseconds = 10;

    /// <summary>Moves the file. On Windows that fails as long as a virus scanner or a backup reads one of the two, so it is tried for a moment.</summary>
    public static void Replace(string from, string to)
    {
        for (int retries = 0; ; retries++)
        {
            try
            {
                File.Move(from, to, overwrite: true);
                return;
            }
            catch (Exception error)
                when (error is IOException or UnauthorizedAccessException
                    && OperatingSystem.IsWindows()
                    && File.Exists(from)
                    && retries < c_MaxRetries
                )
            {
                Thread.Sleep(c_PauseMilliseconds);
            }
        }
    }
}
