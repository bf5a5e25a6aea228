namespace Vantry.Engine;

public partial class ResourceComponent
{
    private const int c_ParallelDownloads = 8;

    private readonly HttpClient m_Client = new() { Timeout = TimeSpan.FromSeconds(30) };
    private readonly ResourceCache m_Cache = new(Path.Combine(DataFolder.Root, "resources"));

    /// <summary>Reads the list below <see cref="UpdatePrefixUri"/> and fetches missing files. After an error it tries again.</summary>
    /// <param name="onFailure">Gets each error.</param>
    public void InitCdnResources(Action onComplete, Action<float, string>? onProgress = null, Action<Exception>? onFailure = null) =>
        Task.Run(async () =>
        {
            for (int attempt = 1; !await TryFetchAll(onProgress, onFailure).ConfigureAwait(false); attempt++)
            {
                await Task.Delay(TimeSpan.FromSeconds(Math.Min(attempt, 10)), m_End.Token).ConfigureAwait(false);
            }

            PostToMainThread(() =>
            {
                m_Store = m_Cache;
                onComplete();
            });
            m_Cache.DeleteUnlisted();
        });

    private async Task<bool> TryFetchAll(Action<float, string>? onProgress, Action<Exception>? onFailure)
    {
        try
        {
            m_Cache.UseList(await m_Client.GetByteArrayAsync(UpdatePrefixUri + ResourceList.FileName, m_End.Token).ConfigureAwait(false));
            await FetchMissing(onProgress).ConfigureAwait(false);
            return true;
        }
        catch (Exception error) when (!m_End.IsCancellationRequested)
        {
            Log.Error($"The game's files can't be fetched: {error.Message}");
            PostToMainThread(() => onFailure?.Invoke(error));
            return false;
        }
    }

    private Task FetchMissing(Action<float, string>? onProgress)
    {
        var missing = m_Cache.FindMissing();
        long totalBytes = missing.Sum(static file => file.Length);
        long done = 0;
        var options = new ParallelOptions { MaxDegreeOfParallelism = c_ParallelDownloads, CancellationToken = m_End.Token };
        return Parallel.ForEachAsync(
            missing,
            options,
            async (file, end) =>
            {
                await m_Cache.Download(m_Client, AddressOf(file), file, end).ConfigureAwait(false);
                float part = Interlocked.Add(ref done, file.Length) / (float)totalBytes;
                PostToMainThread(() => onProgress?.Invoke(part, file.Path));
            }
        );
    }

    private Uri AddressOf(ResourceEntry file) => new(UpdatePrefixUri + string.Join('/', file.Path.Split('/').Select(Uri.EscapeDataString)));
}
