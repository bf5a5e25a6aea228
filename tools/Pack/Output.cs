using System.Collections.Concurrent;
using System.Security.Cryptography;
using System.Text.Json;

namespace Vantry.Packing;

/// <summary>The folder that the game loads: files are only touched when they change, and what nobody wrote any more goes.</summary>
internal sealed class Output(string folder)
{
    private readonly ConcurrentDictionary<string, ResourceEntry> m_Files = [];
    private readonly Dictionary<string, ResourceEntry> m_Former = ReadList(folder);

    public void Write(string path, byte[] bytes)
    {
        var entry = new ResourceEntry(path, bytes.Length, Convert.ToHexStringLower(SHA256.HashData(bytes)));
        m_Files[path] = entry;
        string file = Path.Combine(folder, path);
        if (m_Former.GetValueOrDefault(path) != entry || !File.Exists(file))
        {
            Directory.CreateDirectory(Path.GetDirectoryName(file)!);
            File.WriteAllBytes(file, bytes);
        }
    }

    /// <summary>Takes over what an earlier run wrote below a folder; false when something of it is gone.</summary>
    public bool Keep(string below)
    {
        var files = m_Former.Values.Where(file => file.Path.StartsWith(below, StringComparison.Ordinal)).ToList();
        if (files.Count == 0 || files.Exists(file => !File.Exists(Path.Combine(folder, file.Path))))
        {
            return false;
        }
        files.ForEach(file => m_Files[file.Path] = file);
        return true;
    }

    public byte[] Read(string path) => File.ReadAllBytes(Path.Combine(folder, path));

    /// <summary>Writes the list last: what isn't in it doesn't count.</summary>
    public void Finish()
    {
        foreach (string path in m_Former.Keys.Except(m_Files.Keys))
        {
            File.Delete(Path.Combine(folder, path));
        }
        var files = m_Files.Values.OrderBy(file => file.Path, StringComparer.Ordinal).ToList();
        string version = Convert.ToHexStringLower(SHA256.HashData(JsonSerializer.SerializeToUtf8Bytes(files)))[..12];
        Directory.CreateDirectory(folder);
        File.WriteAllBytes(Path.Combine(folder, ResourceList.FileName), JsonSerializer.SerializeToUtf8Bytes(new ResourceList(version, files)));
    }

    private static Dictionary<string, ResourceEntry> ReadList(string folder)
    {
        string file = Path.Combine(folder, ResourceList.FileName);
        return File.Exists(file) ? JsonSerializer.Deserialize<ResourceList>(File.ReadAllBytes(file))!.Files.ToDictionary(each => each.Path) : [];
    }
}
