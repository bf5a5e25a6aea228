namespace Vantry.Engine;

public partial class ResourceComponent
{
    private const int c_ParallelDownloads = 8;

    private readonly HttpClient m_Client = new();
    private long m_BytesToFetch;

    /// <summary>Reads the list below <see cref="UpdatePrefixUri"/> and fetches missing files. After an error it tries again.</summary>
    /// <param name="onProgress">Gets the part of the files that has come. It goes on after an error.</param>
    /// <param name="onFailure">Gets each error.</param>
    public void InitCdnResources(Action onComplete, Action<float, string>? onProgress = null, Action<Exception>? onFailure = null)
    {
        m_BytesToFetch = 1;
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
        });
    }

    private async Task<bool> TryFetchAll(Action<float, string>? onProgress, Action<Exception>? onFailure)
    {
        try
        {
            m_Cache.UseList(await FetchList().ConfigureAwait(false));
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

    private Task<byte[]> FetchList() => m_Client.GetByteArrayAsync(new Uri(UpdatePrefixUri + ResourceList.FileName), m_End.Token);

    // Whatever fails costs its own file only: those that are on their way still arrive. But no others are asked for, since the server may be gone.
    private async Task FetchMissing(Action<float, string>? onProgress)
    {
        var missing = m_Cache.FindMissing();
        m_Cache.DeleteUnlisted();
        long left = missing.Sum(static file => file.Length);
        m_BytesToFetch = Math.Max(m_BytesToFetch, left);

        // Counted on the main thread, so that the bar never goes back.
        void Advance(long length, string path) =>
            PostToMainThread(() =>
            {
                left -= length;
                onProgress?.Invoke(1 - left / (float)m_BytesToFetch, path);
            });

        if (missing.Length > 0)
        {
            // Whoever reads that nobody answers sees at once that it goes on.
            Advance(0, "");
        }

        Exception? failure = null;
        await ForEachAtOnce(
                missing,
                async file =>
                {
                    if (failure != null)
                    {
                        return;
                    }

                    if (await TryFetch(file, static _ => { }).ConfigureAwait(false) is { } error)
                    {
                        failure = error;
                        return;
                    }

                    Advance(file.Length, file.Path);
                }
            )
            .ConfigureAwait(false);
        if (failure != null)
        {
            throw failure;
        }
    }

    private Task ForEachAtOnce(ResourceEntry[] files, Func<ResourceEntry, Task> fetch) =>
        Parallel.ForEachAsync(
            files,
            new ParallelOptions { MaxDegreeOfParallelism = c_ParallelDownloads, CancellationToken = m_End.Token },
            async (file, _) => await fetch(file).ConfigureAwait(false)
        );

    private Uri AddressOf(ResourceEntry file) => new(UpdatePrefixUri + string.Join('/', file.Path.Split('/').Select(Uri.EscapeDataString)));
}
