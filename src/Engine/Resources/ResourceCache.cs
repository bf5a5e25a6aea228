using System.Security.Cryptography;
using System.Text.Json;

namespace Vantry.Engine;

/// <summary>
/// Keeps a server's files on this machine, named after their hashes. A file counts only if its content has its hash, so files that an interruption
/// has damaged are fetched again, and no others.
/// </summary>
internal sealed class ResourceCache(string folder) : IResourceStore
{
    private static readonly TimeSpan s_Forgotten = TimeSpan.FromDays(7);

    private readonly string m_List = Path.Combine(folder, ResourceList.FileName);
    private Dictionary<string, ResourceEntry> m_Files = [];

    /// <summary>The version of the list that was stored last, or 0 if there is none.</summary>
    public int Version { get; private set; }

    /// <summary>Several paths may share a file.</summary>
    public IEnumerable<ResourceEntry> Files => m_Files.Values.DistinctBy(static file => file.Hash);

    public bool Has(string path) => m_Files.ContainsKey(path);

    public byte[]? Read(string path, int at, int length) =>
        m_Files.TryGetValue(path, out var file) ? FolderStore.ReadPart(PlaceOf(file), at, length) : null;

    /// <summary>Uses the files of this list from now on.</summary>
    public void Use(ReadOnlySpan<byte> json)
    {
        var list = ResourceList.Parse(json);
        m_Files = list.Files.ToDictionary(static file => file.Path);
        Version = list.InternalResourceVersion;
    }

    public void Keep(ReadOnlySpan<byte> json)
    {
        Use(json);
        SafeFile.Write(m_List, json);
    }

    /// <summary>Uses the list that was stored last.</summary>
    public void Resume()
    {
        try
        {
            Use(File.ReadAllBytes(m_List));
        }
        catch (Exception error) when (error is IOException or JsonException or InvalidDataException)
        {
            Log.Info($"There is no list of files here: {error.Message}");
        }
    }

    public bool IsHere(ResourceEntry file) => File.Exists(PlaceOf(file));

    public bool IsWhole(ResourceEntry file)
    {
        try
        {
            return IsHere(file) && IsRight(file, File.ReadAllBytes(PlaceOf(file)));
        }
        catch (IOException)
        {
            return false;
        }
    }

    public ResourceEntry[] FindMissing() => [.. Files.AsParallel().Where(file => !IsWhole(file))];

    public async Task Fetch(HttpClient client, Uri address, ResourceEntry file, CancellationToken end)
    {
        byte[] bytes = await client.GetByteArrayAsync(address, end).ConfigureAwait(false);
        if (!IsRight(file, bytes))
        {
            throw new InvalidDataException($"{file.Path} arrived damaged.");
        }
        string place = PlaceOf(file), aside = $"{place}.{Guid.NewGuid():N}";
        Directory.CreateDirectory(Path.GetDirectoryName(place)!);
        await File.WriteAllBytesAsync(aside, bytes, end).ConfigureAwait(false);
        FileReplacer.Replace(aside, place);
    }

    public void Remove(ResourceEntry file) => File.Delete(PlaceOf(file));

    /// <summary>Deletes files that no list has named for a week. Until then an older server may still ask for them.</summary>
    public void Sweep()
    {
        var known = Files.Select(PlaceOf).Append(m_List).ToHashSet();
        var files = new DirectoryInfo(folder).GetFiles("*", SearchOption.AllDirectories);
        // The clock may have been set since, so the latest file tells the time.
        var now = files.Select(static file => file.LastWriteTimeUtc).DefaultIfEmpty().Max();
        foreach (var file in files.Where(file => !known.Contains(file.FullName) && now - file.LastWriteTimeUtc > s_Forgotten))
        {
            file.Delete();
        }
    }

    public void Clear()
    {
        try
        {
            Directory.Delete(folder, true);
        }
        catch (IOException error)
        {
            Log.Warning($"Some files stay: {error.Message}");
        }
    }

    private static bool IsRight(ResourceEntry file, byte[] bytes) =>
        bytes.Length == file.Length && Convert.ToHexStringLower(SHA256.HashData(bytes)) == file.Hash;

    private string PlaceOf(ResourceEntry file) => Path.Combine(folder, file.Hash[..2], file.Hash);
}
