namespace Vantry.Engine;

/// <summary>Writes files so that a crash at any moment leaves the old or the new one.</summary>
public static class SafeFile
{
    /// <summary>Writes the whole file. If the disk refuses, that is logged and the result is false.</summary>
    /// <param name="isPrivate">Whether only this user may read the file.</param>
    public static bool Write(string path, ReadOnlySpan<byte> bytes, bool isPrivate = false)
    {
        string temporaryPath = path + ".new";
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(path))!);
            var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write };
            if (isPrivate && !OperatingSystem.IsWindows())
            {
                options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
            }

            using (var stream = new FileStream(temporaryPath, options))
            {
                stream.Write(bytes);
                stream.Flush(true);
            }

            FileReplacer.Replace(temporaryPath, path);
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
            FileReplacer.Replace(from, to);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Error($"{from} can't be moved: {error.Message}");
        }
    }
}
