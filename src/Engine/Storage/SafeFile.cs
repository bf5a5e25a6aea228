namespace Vantry.Engine;

/// <summary>Writes files so that a crash at any moment leaves the old or the new one.</summary>
public static class SafeFile
{
    private const int c_Tries = 20, c_Pause = 10;

    /// <summary>Writes the whole file. If the disk refuses, that is logged and the result is false.</summary>
    /// <param name="isPrivate">Whether only this user may read the file.</param>
    public static bool Write(string path, ReadOnlySpan<byte> bytes, bool isPrivate = false)
    {
        string aside = path + ".new";
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(path))!);
            var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write };
            if (isPrivate && !OperatingSystem.IsWindows())
            {
                options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
            }
            using (var stream = new FileStream(aside, options))
            {
                stream.Write(bytes);
                stream.Flush(true);
            }
            Replace(aside, path);
            return true;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Error($"{path} can't be written: {error.Message}");
            return false;
        }
    }

    /// <summary>Moves a file to the place of another. On Windows that fails as long as a virus scanner or a backup reads one of them, so it is tried for a moment.</summary>
    internal static void Replace(string from, string to)
    {
        for (int tries = 0; ; tries++)
        {
            try
            {
                File.Move(from, to, true);
                return;
            }
            catch (Exception error) when (error is IOException or UnauthorizedAccessException && OperatingSystem.IsWindows() && File.Exists(from) && tries < c_Tries)
            {
                Thread.Sleep(c_Pause);
            }
        }
    }

    internal static void TryMove(string from, string to)
    {
        try
        {
            Replace(from, to);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Error($"{from} can't be moved: {error.Message}");
        }
    }
}
