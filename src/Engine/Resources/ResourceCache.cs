using System.Collections.Concurrent;
using System.Security.Cryptography;
using System.Text.Json;

namespace Vantry.Engine;

/// <summary>
/// Keeps a server's files on this machine, named after their hashes. A file counts only if its content has its hash, so files that an interruption
/// has damaged are fetched again, and no others.
/// </summary>
/// <param name="program">The files that came with the program, with their list.</param>
internal sealed class ResourceCache(string folder, IResourceStore program) : IResourceStore
{
    // Until then another game with the same folder may still be writing them.
    private static readonly TimeSpan s_MaxUnlistedAge = TimeSpan.FromDays(7);

    // The hashes of files that this run of the program has found whole, and when these were written. A restart within it needn't read them again.
    private static readonly ConcurrentDictionary<string, DateTime> s_FoundWhole = [];

    private readonly string m_List = Path.Combine(folder, ResourceList.FileName);
    private readonly Lazy<ILookup<string, ResourceEntry>> m_Own = new(() => ListOwn(program));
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
        catch (Exception error) when (IsDiskError(error) || error is JsonException or InvalidDataException)
        {
            Log.Info($"There is no list of files here: {error.Message}");
        }
    }

    public bool HasFile(ResourceEntry file) => File.Exists(PathOf(file));

    /// <summary>Reads the whole file to compare its hash.</summary>
    public bool IsWhole(ResourceEntry file) => IsWhole(file, isRead: true);

    public ResourceEntry[] FindMissing() => [.. Files.AsParallel().Where(file => !IsWhole(file, isRead: false))];

    /// <summary>Takes a file from the program, if it came with it, and otherwise from the server.</summary>
    public async Task Fetch(HttpClient client, Uri address, ResourceEntry file, CancellationToken end)
    {
        byte[] bytes = ReadOwn(file) ?? await client.GetByteArrayAsync(address, end).ConfigureAwait(false);
        if (HashOf(bytes) != file.Hash)
        {
            throw new InvalidDataException($"{file.Path} arrived damaged.");
        }

        string path = PathOf(file);
        // Named like others, so that it goes with them one day if this is interrupted.
        string temporaryFile = $"{path[..^32]}{Guid.NewGuid():N}";
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        try
        {
            await File.WriteAllBytesAsync(temporaryFile, bytes, end).ConfigureAwait(false);
            FileReplacer.Replace(temporaryFile, path);
        }
        catch
        {
            File.Delete(temporaryFile);
            throw;
        }
    }

    public void Remove(ResourceEntry file) => TryDelete(new FileInfo(PathOf(file)));

    /// <summary>Deletes files that no list names any more.</summary>
    public void DeleteUnlisted()
    {
        var listed = m_Files.Values.Select(static file => file.Hash).ToHashSet();
        var latest = DateTime.UtcNow - s_MaxUnlistedAge;
        Delete(file => !listed.Contains(file.Name) && file.LastWriteTimeUtc < latest);
    }

    public void Clear() => Delete(static _ => true);

    // Players may have chosen a folder with files of their own, so only those go that are named as here.
    private void Delete(Func<FileInfo, bool> mustGo)
    {
        try
        {
            var fetched = Directory
                .CreateDirectory(folder)
                .EnumerateDirectories("??")
                .SelectMany(static part => part.EnumerateFiles(part.Name + "*"))
                .Where(static file => ResourceList.IsHash(file.Name));
            foreach (var file in fetched.Where(mustGo))
            {
                TryDelete(file);
            }
        }
        catch (Exception error) when (IsDiskError(error))
        {
            Log.Warning($"Former files stay: {error.Message}");
        }
    }

    private static bool IsDiskError(Exception error) => error is IOException or UnauthorizedAccessException;

    private static void TryDelete(FileInfo file)
    {
        try
        {
            file.Delete();
        }
        catch (Exception error) when (IsDiskError(error))
        {
            Log.Warning($"{file} can't be deleted: {error.Message}");
        }
    }

    /// <param name="isRead">Whether it is read even if it was found whole, and nobody has written it since.</param>
    private bool IsWhole(ResourceEntry file, bool isRead)
    {
        try
        {
            // Asked before reading, so that whatever is written meanwhile counts as a later change.
            var info = new FileInfo(PathOf(file));
            if (!info.Exists || info.Length != file.Length)
            {
                return false;
            }

            if (isRead || !s_FoundWhole.TryGetValue(file.Hash, out var writtenAt) || info.LastWriteTimeUtc != writtenAt)
            {
                using var stream = info.OpenRead();
                if (Convert.ToHexStringLower(SHA256.HashData(stream)) != file.Hash)
                {
                    return false;
                }
            }

            s_FoundWhole[file.Hash] = info.LastWriteTimeUtc;
            return true;
        }
        catch (Exception error) when (IsDiskError(error))
        {
            return false;
        }
    }

    private static ILookup<string, ResourceEntry> ListOwn(IResourceStore program)
    {
        var files = program.Read(ResourceList.FileName, 0, -1) is { } json ? ResourceList.Parse(json).Files : [];
        return files.ToLookup(static file => file.Hash);
    }

    // Its list may be older than the file, so the file itself tells. If it can't be read, the server has it, too.
    private byte[]? ReadOwn(ResourceEntry file)
    {
        try
        {
            return
                m_Own.Value[file.Hash].FirstOrDefault() is { } own
                && program.Read(own.Path, 0, -1) is { } bytes
                && HashOf(bytes) == file.Hash
                ? bytes
                : null;
        }
        catch (Exception error) when (IsDiskError(error))
        {
            return null;
        }
    }

    private static string HashOf(byte[] bytes) => Convert.ToHexStringLower(SHA256.HashData(bytes));

    private string PathOf(ResourceEntry file) => Path.Combine(folder, file.Hash[..2], file.Hash);
}
