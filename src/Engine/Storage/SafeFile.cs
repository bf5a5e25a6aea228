namespace Vantry.Engine;

/// <summary>Writing that survives a crash at any moment.</summary>
public static class SafeFile
{
    /// <summary>Writes the file anew. False, and one log line, when the disk refuses.</summary>
    /// <param name="isPrivate">Only this user may read it.</param>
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
            File.Move(aside, path, true);
            return true;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Error($"{path} can't be written: {error.Message}");
            return false;
        }
    }

    internal static void TryMove(string from, string to)
    {
        try
        {
            File.Move(from, to, true);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Error($"{from} can't be moved: {error.Message}");
        }
    }
}
