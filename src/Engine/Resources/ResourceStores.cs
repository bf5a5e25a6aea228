/*
 * Answers requests for a game file's bytes through one interface, either from a plain folder or
 * from a cache that a server fills. The cache holds nothing until Fetch has completed a pass: its
 * table is empty, so Has is false and Read gives null. A pass downloads the list, compares it with
 * the files on disk, fetches what is missing in parallel and only then puts the new table in
 * place.
 */
using System.Security.Cryptography;
using System.Text.Json;

namespace Vantry.Engine;

internal interface IResourceStore
{
    bool Has(string path);

    byte[]? Read(string path);
}

/// <summary>Files below a folder. A path can't lead out of it.</summary>
internal sealed class FolderStore(string folder) : IResourceStore
{
    /// <summary>
    /// The separator at the end makes the prefix test in FullPath stop at a folder's boundary:
    /// below /a/content/, the path ../content2/x becomes /a/content2/x and is refused. An empty
    /// folder name gives a store without files.
    /// </summary>
    private readonly string m_Root = folder == "" ? "" : Path.GetFullPath(folder) + Path.DirectorySeparatorChar;

    public bool Has(string path) => FullPath(path) is { } full && File.Exists(full);

    public byte[]? Read(string path) => FullPath(path) is { } full && File.Exists(full) ? File.ReadAllBytes(full) : null;

    private string? FullPath(string path)
    {
        if (m_Root == "")
        {
            return null;
        }
        // Combine returns a rooted path as it stands and GetFullPath resolves "..", so only the
        // result can be tested against the root.
        string full = Path.GetFullPath(Path.Combine(m_Root, path));
        return full.StartsWith(m_Root, StringComparison.Ordinal) ? full : null;
    }
}

/// <summary>One file that a server offers.</summary>
public sealed record ResourceEntry(string Path, long Length, string Hash);

/// <summary>What a server offers: its version, and every file with its length and SHA-256.</summary>
public sealed record ResourceList(string Version, List<ResourceEntry> Files)
{
    public const string FileName = "resources.json";
}

/// <summary>
/// Files that a server offers, kept on this machine under their hashes: what was fetched whole once is never fetched again, and a broken
/// transfer leaves nothing behind.
/// </summary>
internal sealed class CdnStore(string prefix, string folder) : IResourceStore
{
    private const int c_AtOnce = 8;

    private Dictionary<string, ResourceEntry> m_Files = [];

    public bool Has(string path) => m_Files.ContainsKey(path);

    public byte[]? Read(string path) => m_Files.TryGetValue(path, out var file) ? File.ReadAllBytes(FileOf(file)) : null;

    public async Task Fetch(Action<float, string> onProgress, Action onComplete)
    {
        using var client = new HttpClient { Timeout = TimeSpan.FromSeconds(30) };
        for (int attempt = 1; ; attempt++)
        {
            try
            {
                await FetchOnce(client, onProgress).ConfigureAwait(false);
                onComplete();
                return;
            }
            catch (Exception error) when (error is HttpRequestException or IOException or JsonException or OperationCanceledException or InvalidDataException)
            {
                Log.Error($"The game's files can't be fetched: {error.Message}");
                // The wait grows by a second per failure, 1, 2, 3 and so on up to 10, and the
                // attempts have no limit.
                await Task.Delay(TimeSpan.FromSeconds(Math.Min(attempt, 10))).ConfigureAwait(false);
            }
        }
    }

    /// <summary>
    /// Needs a hash that FetchOnce has checked, since it becomes a folder and file name. Paths with
    /// equal content share one file.
    /// </summary>
    private string FileOf(ResourceEntry file) => Path.Combine(folder, file.Hash[..2], file.Hash);

    private async Task FetchOnce(HttpClient client, Action<float, string> onProgress)
    {
        byte[] text = await client.GetByteArrayAsync(prefix + ResourceList.FileName).ConfigureAwait(false);
        var list = JsonSerializer.Deserialize<ResourceList>(text) ?? throw new InvalidDataException("The list of files is empty.");
        if (list.Files.Find(file => file.Hash.Length != 64 || !file.Hash.All(char.IsAsciiHexDigit)) is { } odd)
        {
            throw new InvalidDataException($"{odd.Path} has no proper hash.");
        }
        // Without DistinctBy, two paths with the same hash would be downloaded twice and written
        // to the same file at once. A file on disk counts as present if its length matches.
        ResourceEntry[] missing = [.. list.Files.DistinctBy(file => file.Hash).Where(file => new FileInfo(FileOf(file)) is not { Exists: true } known || known.Length != file.Length)];
        long all = Math.Max(1, missing.Sum(file => file.Length)), done = 0;
        await Parallel.ForEachAsync(missing, new ParallelOptions { MaxDegreeOfParallelism = c_AtOnce }, async (file, cancel) =>
        {
            // Escaping also turns slashes into %2F, so they are put back: "a b/c.png" is requested
            // as "a%20b/c.png".
            byte[] bytes = await client.GetByteArrayAsync(prefix + Uri.EscapeDataString(file.Path).Replace("%2F", "/", StringComparison.Ordinal), cancel).ConfigureAwait(false);
            if (bytes.Length != file.Length || !Convert.ToHexStringLower(SHA256.HashData(bytes)).Equals(file.Hash, StringComparison.OrdinalIgnoreCase))
            {
                throw new InvalidDataException($"{file.Path} arrived damaged.");
            }
            SafeFile.Write(FileOf(file), bytes);
            onProgress(Interlocked.Add(ref done, bytes.Length) / (float)all, file.Path);
        }).ConfigureAwait(false);
        m_Files = list.Files.ToDictionary(file => file.Path);
    }
}
