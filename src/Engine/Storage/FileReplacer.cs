namespace Vantry.Engine;

/// <summary>Puts a file in the place of another. The server, which doesn't know the engine, has this file among its own.</summary>
internal static class FileReplacer
{
    private const int c_MaxRetries = 20;
    private const int c_PauseMilliseconds = 10;

    public static void Replace(string from, string to) => TryForAMoment(from, () => File.Move(from, to, overwrite: true));

    /// <summary>Uses a file. On Windows that fails as long as a virus scanner or a backup reads it.</summary>
    public static void TryForAMoment(string file, Action use)
    {
        for (int retries = 0; ; retries++)
        {
            try
            {
                use();
                return;
            }
            catch (Exception error)
                when (error is IOException or UnauthorizedAccessException
                    && OperatingSystem.IsWindows()
                    && File.Exists(file)
                    && retries < c_MaxRetries
                )
            {
                Thread.Sleep(c_PauseMilliseconds);
            }
        }
    }
}
