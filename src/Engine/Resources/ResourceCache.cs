using System.Collections.Concurrent;
using System.Security.Cryptography;
using System.Text.Json;
using System.Text.RegularExpressions;

namespace Vantry.Engine;

/// <summary>
/// Keeps a server's files on this machine, named after their hashes. A file counts only if its content has its hash, so files that an interruption
/// has damaged are fetched again, and no others. Where something lies that can't be replaced, such as a file of another user, a second folder takes them.
/// </summary>
/// <param name="program">The files that came with the program, with their list.</param>
internal sealed partial class ResourceCache(string folder, IResourceStore program) : IResourceStore
{
    private static readonly TimeSpan s_MaxUnlistedAge = TimeSpan.FromDays(7);

    private static readonly EnumerationOptions s_WithFolders = new()
    {
        RecurseSubdirectories = true,
        MaxRecursionDepth = 1,
        AttributesToSkip = FileAttributes.None,
    };

    // The hashes of files that this run of the program has found whole, and when these were written. A restart within it needn't read them again.
    private static readonly ConcurrentDictionary<string, DateTime> s_FoundWhole = [];

    private readonly string[] m_Folders = [folder, folder + ".other"];
    private readonly ConcurrentDictionary<string, string> m_PathsByHash = [];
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
    public bool IsWhole(ResourceEntry file) => Find(file, isRead: true);

    public ResourceEntry[] FindMissing() => [.. Files.AsParallel().Where(file => !Find(file, isRead: false))];

    /// <summary>Takes a file from the program, if it came with it, and otherwise from the server.</summary>
    public async Task Fetch(PatientClient client, Uri address, ResourceEntry file, CancellationToken end)
    {
        string[] paths = PathsOf(file);
        try
        {
            await Fetch(client, address, file, paths[0], end).ConfigureAwait(false);
        }
        catch (Exception error) when (IsDiskError(error))
        {
            Log.Warning($"{paths[0]} can't be written: {error.Message}");
            await Fetch(client, address, file, paths[1], end).ConfigureAwait(false);
        }
    }

    public void Remove(ResourceEntry file) => Array.ForEach(PathsOf(file), static path => TryDelete(new FileInfo(path)));

    /// <summary>
    /// Deletes files that no list has named for a week. Until then an older server may still ask for them, unless they take more room than any server may.
    /// </summary>
    public void DeleteUnlisted()
    {
        try
        {
            var known = Files.Select(PathOf).ToHashSet();
            var files = ListFetched();
            bool isFull = files.Sum(static file => file.Length) > ResourceList.MaxBytes;
            // The clock may have been set since, so the latest file tells the time.
            var now = files.Select(static file => file.LastWriteTimeUtc).DefaultIfEmpty().Max();
            foreach (
                var file in files.Where(file =>
                    !known.Contains(file.FullName) && (isFull || now - file.LastWriteTimeUtc > s_MaxUnlistedAge)
                )
            )
            {
                TryDelete(file);
            }
        }
        catch (Exception error) when (IsDiskError(error))
        {
            Log.Warning($"Former files stay: {error.Message}");
        }
    }

    /// <summary>Deletes all files. Of a folder that is a link only the link goes, since another game may use what it leads to.</summary>
    public void Clear()
    {
        Array.ForEach(
            [.. m_Folders.Select(static folder => new DirectoryInfo(folder)).Where(static folder => folder.LinkTarget != null)],
            TryDelete
        );
        Array.ForEach(ListFetched(), TryDelete);
    }

    // Those that the cache has named, with what an interruption has left of them. Players may have files of their own beside them, or the folder may be a link.
    private FileInfo[] ListFetched() =>
        [
            .. m_Folders
                .Where(Directory.Exists)
                .SelectMany(static folder => new DirectoryInfo(folder).EnumerateFiles("*", s_WithFolders))
                .Where(static file => FetchedName().IsMatch($"{file.Directory!.Name}/{file.Name}")),
        ];

    [GeneratedRegex(@"^([0-9a-f]{2})/\1[0-9a-f]{62}(\.[0-9a-f]{32})?$")]
    private static partial Regex FetchedName();

    private static bool IsDiskError(Exception error) => error is IOException or UnauthorizedAccessException;

    private static void TryDelete(FileSystemInfo entry)
    {
        try
        {
            entry.Delete();
        }
        catch (Exception error) when (IsDiskError(error))
        {
            Log.Warning($"{entry} can't be deleted: {error.Message}");
        }
    }

    /// <param name="isRead">Whether files are read even if they were found whole, and nobody has written them since.</param>
    private bool Find(ResourceEntry file, bool isRead) => Array.Exists(PathsOf(file), path => IsWhole(file, path, isRead));

    private bool IsWhole(ResourceEntry file, string path, bool isRead)
    {
        try
        {
            // Asked before reading, so that whatever is written meanwhile counts as a later change.
            var info = new FileInfo(path);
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
            m_PathsByHash[file.Hash] = path;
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
                && Convert.ToHexStringLower(SHA256.HashData(bytes)) == file.Hash
                ? bytes
                : null;
        }
        catch (Exception error) when (IsDiskError(error))
        {
            return null;
        }
    }

    private async Task Fetch(PatientClient client, Uri address, ResourceEntry file, string path, CancellationToken end)
    {
        string temporaryFile = $"{path}.{Guid.NewGuid():N}";
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        try
        {
            await using (var target = File.Create(temporaryFile))
            {
                if (ReadOwn(file) is { } own)
                {
                    await target.WriteAsync(own, end).ConfigureAwait(false);
                }
                else
                {
                    await Download(client, address, file, target, end).ConfigureAwait(false);
                }
            }

            FileReplacer.Replace(temporaryFile, path);
            m_PathsByHash[file.Hash] = path;
        }
        catch
        {
            File.Delete(temporaryFile);
            throw;
        }
    }

    // What is written is hashed on its way.
    private static async Task Download(PatientClient client, Uri address, ResourceEntry file, FileStream target, CancellationToken end)
    {
        using var hash = SHA256.Create();
        await using var hashed = new CryptoStream(target, hash, CryptoStreamMode.Write, leaveOpen: true);
        await client.Fetch(address, hashed, file.Length, end).ConfigureAwait(false);
        await hashed.FlushFinalBlockAsync(end).ConfigureAwait(false);
        if (target.Length < file.Length)
        {
            throw new HttpRequestException($"{file.Path} ended too soon.");
        }

        if (Convert.ToHexStringLower(hash.Hash!) != file.Hash)
        {
            throw new InvalidDataException($"{file.Path} arrived damaged.");
        }
    }

    private string[] PathsOf(ResourceEntry file) => Array.ConvertAll(m_Folders, each => Path.Combine(each, file.Hash[..2], file.Hash));

    private string PathOf(ResourceEntry file) => m_PathsByHash.GetValueOrDefault(file.Hash) ?? PathsOf(file)[0];
}
