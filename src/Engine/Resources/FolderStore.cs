/*
 * Serves byte ranges of files below one root folder: each path is resolved and checked against the
 * root first, and one that leads outside counts as missing.
 */
namespace Vantry.Engine;

internal interface IResourceStore
{
    bool Has(string path);

    byte[]? Read(string path, int at, int length);
}

/// <summary>Reads the files in a folder. A path can't lead out of it.</summary>
internal sealed class FolderStore(string folder) : IResourceStore
{
    private readonly string m_Root = Path.GetFullPath(folder) + Path.DirectorySeparatorChar;

    public bool Has(string path) => File.Exists(FullPath(path));

    public byte[]? Read(string path, int at, int length) =>
        FullPath(path) is { } full && File.Exists(full) ? ReadPart(full, at, length) : null;

    /// <param name="length">A length below 0 means the rest of the file.</param>
    public static byte[] ReadPart(string file, int at, int length)
    {
        using var handle = File.OpenHandle(file);
        byte[] bytes = new byte[length < 0 ? RandomAccess.GetLength(handle) - at : length];
        // A read may return fewer bytes than asked for, so this goes on behind those that have
        // come; 0 means the file has ended.
        for (int done = 0, read; done < bytes.Length; done += read)
        {
            read = RandomAccess.Read(handle, bytes.AsSpan(done), at + done);
            if (read == 0)
            {
                throw new EndOfStreamException($"{file} ends too soon.");
            }
        }

        return bytes;
    }

    private string? FullPath(string path)
    {
        // Combine drops the root if the path is absolute, and GetFullPath resolves "..", so only
        // the result can be checked.
        string full = Path.GetFullPath(Path.Combine(m_Root, path));
        return full.StartsWith(m_Root, StringComparison.Ordinal) ? full : null;
    }
}
