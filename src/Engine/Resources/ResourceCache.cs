using System.Collections.Concurrent;
using System.Security.Cryptography;
using System.Text.Json;

namespace Vantry.Engine;

/// <summary>
/// Keeps a server's files on this machine, named after their hashes. A file counts only if its content has its hash, so files that an interruption
/// has damaged are fetched again, and no others.
/// </summary>
internal sealed class ResourceCache(string folder) : IResourceStore
{
    private static readonly TimeSpan s_MaxUnlistedAge = TimeSpan.FromDays(7);

    // The hashes of files that this run of the program has found whole, and when these were written. A restart within it needn't read them again.
    private static readonly ConcurrentDictionary<string, DateTime> s_FoundWhole = [];

    private readonly string m_List = Path.Combine(folder, ResourceList.FileName);
    private Dictionary<string, ResourceEntry> m_Files = [];

    /// <summary>The version of the list that was stored last, or 0 if there is none.</summary>
    public int Version { get; private set; }

    /// <summary>Several paths may share a file.</summary>
    public IEnumerable<ResourceEntry> Files => m_Files.Values.DistinctBy(static file => file.Hash);

    public bool Has(string path) => m_Files.ContainsKey(path);

    public byte[]? Read(string path, int at, int length) =>
        m_Files.TryGetValue(path, out var file) ? FolderStore.ReadPart(PathOf(file), at, length) : null;

    /// <summary>Uses the files of this list from now on.</summary>
    public void UseList(ReadOnlySpan<byte> json)
    {
        var list = ResourceList.Parse(json);
        m_Files = list.Files.ToDictionary(static file => file.Path);
        Version = list.InternalResourceVersion;
    }

    public void StoreList(ReadOnlySpan<byte> json)
    {
        UseList(json);
        SafeFile.Write(m_List, json);
    }

    /// <summary>Uses the list that was stored last.</summary>
    public void LoadStoredList()
    {
        try
        {
            UseList(File.ReadAllBytes(m_List));
        }
        catch (Exception error) when (error is IOException or JsonException or InvalidDataException)
        {
            Log.Info($"There is no list of files here: {error.Message}");
        }
    }

    public bool HasFile(ResourceEntry file) => File.Exists(PathOf(file));

    /// <summary>Reads the whole file to compare its hash.</summary>
    public bool IsWhole(ResourceEntry file)
    {
        if (!HasFile(file))
        {
            return false;
        }

        try
        {
            // Asked before reading, so that whatever is written meanwhile counts as a later change.
            var writtenAt = File.GetLastWriteTimeUtc(PathOf(file));
            using var stream = File.OpenRead(PathOf(file));
            if (stream.Length != file.Length || Convert.ToHexStringLower(SHA256.HashData(stream)) != file.Hash)
            {
                return false;
            }

            s_FoundWhole[file.Hash] = writtenAt;
            return true;
        }
        catch (IOException)
        {
            return false;
        }
    }

    public ResourceEntry[] FindMissing() => [.. Files.AsParallel().Where(file => !IsUnchanged(file) && !IsWhole(file))];

    public async Task Download(HttpClient client, Uri address, ResourceEntry file, CancellationToken end)
    {
        byte[] bytes = await client.GetByteArrayAsync(address, end).ConfigureAwait(false);
        if (!HasListedHash(file, bytes))
        {
            throw new InvalidDataException($"{file.Path} arrived damaged.");
        }

        string place = PathOf(file);
        string temporaryFile = $"{place}.{Guid.NewGuid():N}";
        Directory.CreateDirectory(Path.GetDirectoryName(place)!);
        await File.WriteAllBytesAsync(temporaryFile, bytes, end).ConfigureAwait(false);
        FileReplacer.Replace(temporaryFile, place);
    }

    public void Remove(ResourceEntry file) => File.Delete(PathOf(file));

    /// <summary>Deletes files that no list has named for a week. Until then an older server may still ask for them.</summary>
    public void DeleteUnlisted()
    {
        var known = Files.Select(PathOf).Append(m_List).ToHashSet();
        var files = new DirectoryInfo(folder).GetFiles("*", SearchOption.AllDirectories);
        // The clock may have been set since, so the latest file tells the time.
        var now = files.Select(static file => file.LastWriteTimeUtc).DefaultIfEmpty().Max();
        foreach (var file in files.Where(file => !known.Contains(file.FullName) && now - file.LastWriteTimeUtc > s_MaxUnlistedAge))
        {
            file.Delete();
        }
    }

    public void Clear()
    {
        try
        {
            Directory.Delete(folder, recursive: true);
        }
        catch (IOException error)
        {
            Log.Warning($"Some files stay: {error.Message}");
        }
    }

    // Whether the file was found whole, and nobody has written it since.
    private bool IsUnchanged(ResourceEntry file)
    {
        var info = new FileInfo(PathOf(file));
        return s_FoundWhole.TryGetValue(file.Hash, out var writtenAt)
            && info.Exists
            && info.Length == file.Length
            && info.LastWriteTimeUtc == writtenAt;
    }

    private static bool HasListedHash(ResourceEntry file, byte[] bytes) =>
        bytes.Length == file.Length && Convert.ToHexStringLower(SHA256.HashData(bytes)) == file.Hash;

    private string PathOf(ResourceEntry file) => Path.Combine(folder, file.Hash[..2], file.Hash);
}
