using System.Collections.Concurrent;
using System.Security.Cryptography;
using System.Text.Json;
using Vantry.Config;

namespace Vantry.Packing;

/// <summary>
/// The folder that the game loads. Nothing in it changes before <see cref="Finish"/>, which writes only files that differ and deletes those that weren't
/// written or kept. Builds that run at the same time wait for each other.
/// </summary>
internal sealed class Output : IDisposable
{
    private readonly string m_Folder;
    private readonly string m_List;
    private readonly FileStream m_Lock;
    private readonly Dictionary<string, ResourceEntry> m_Former;
    private readonly ConcurrentDictionary<string, ResourceEntry> m_Files = [];
    private readonly ConcurrentDictionary<string, byte[]> m_Changed = [];
    private Output? m_ForServer;

    public Output(string folder)
    {
        m_Folder = Path.GetFullPath(folder);
        m_List = Path.Combine(m_Folder, ResourceList.FileName);
        Directory.CreateDirectory(m_Folder);
        m_Lock = Lock(m_Folder.TrimEnd(Path.DirectorySeparatorChar) + ".lock");
        m_Former = File.Exists(m_List)
            ? JsonSerializer.Deserialize<ResourceList>(File.ReadAllBytes(m_List))!.Files.ToDictionary(file => file.Path)
            : [];
    }

    /// <summary>A second folder beside this one, whose files are never offered to clients.</summary>
    public Output ForServer => m_ForServer ??= new Output(m_Folder.TrimEnd(Path.DirectorySeparatorChar) + ContentFolder.ServerSuffix);

    public void Write(string path, byte[] bytes)
    {
        var entry = new ResourceEntry(path, bytes.Length, Convert.ToHexStringLower(SHA256.HashData(bytes)));
        m_Files[path] = entry;
        if (m_Former.GetValueOrDefault(path) != entry || !File.Exists(Path.Combine(m_Folder, path)))
        {
            m_Changed[path] = bytes;
        }
    }

    /// <summary>Keeps a file, or all files below a folder, from an earlier run. Returns false if they don't exist or aren't complete.</summary>
    public bool TryKeep(string below)
    {
        var files = m_Former.Values.Where(file => file.Path.StartsWith(below, StringComparison.Ordinal)).ToList();
        if (files.Count == 0 || files.Exists(file => !File.Exists(Path.Combine(m_Folder, file.Path))))
        {
            return false;
        }

        files.ForEach(file => m_Files[file.Path] = file);
        return true;
    }

    public byte[] Read(string path) =>
        m_Changed.TryGetValue(path, out byte[]? bytes) ? bytes : File.ReadAllBytes(Path.Combine(m_Folder, path));

    public void Finish()
    {
        m_ForServer?.Finish();
        string[] gone = [.. m_Former.Keys.Except(m_Files.Keys)];
        if (!m_Changed.IsEmpty || gone.Length > 0)
        {
            // The old list is deleted first, so that an interrupted run doesn't leave a list that doesn't match the files.
            File.Delete(m_List);
        }

        foreach (var (path, bytes) in m_Changed)
        {
            string file = Path.Combine(m_Folder, path);
            Directory.CreateDirectory(Path.GetDirectoryName(file)!);
            File.WriteAllBytes(file, bytes);
        }

        foreach (string path in gone)
        {
            File.Delete(Path.Combine(m_Folder, path));
        }

        var files = m_Files.Values.OrderBy(file => file.Path, StringComparer.Ordinal).ToList();
        string version = Convert.ToHexStringLower(SHA256.HashData(JsonSerializer.SerializeToUtf8Bytes(files)))[..12];
        SafeFile.Write(m_List, JsonSerializer.SerializeToUtf8Bytes(new ResourceList(version, files)));
    }

    public void Dispose()
    {
        m_ForServer?.Dispose();
        m_Lock.Dispose();
    }

    private static FileStream Lock(string file)
    {
        while (true)
        {
            try
            {
                return new FileStream(file, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
            }
            catch (IOException) when (File.Exists(file))
            {
                Thread.Sleep(50);
            }
        }
    }
}
