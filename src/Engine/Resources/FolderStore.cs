namespace Vantry.Engine;

internal interface IResourceStore
{
    bool Has(string path);

    byte[]? Read(string path);
}

/// <summary>Files below a folder. A path can't lead out of it.</summary>
internal sealed class FolderStore(string folder) : IResourceStore
{
    private readonly string m_Root = Path.GetFullPath(folder) + Path.DirectorySeparatorChar;

    public bool Has(string path) => File.Exists(FullPath(path));

    public byte[]? Read(string path) => FullPath(path) is { } full && File.Exists(full) ? File.ReadAllBytes(full) : null;

    private string? FullPath(string path)
    {
        string full = Path.GetFullPath(Path.Combine(m_Root, path));
        return full.StartsWith(m_Root, StringComparison.Ordinal) ? full : null;
    }
}
