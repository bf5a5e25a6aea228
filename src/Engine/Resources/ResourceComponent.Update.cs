using System.Diagnostics;
using System.Security.Cryptography;

namespace Vantry.Engine;

public enum ResourceStep : byte
{
    Start,
    Changed,
    Success,
    Failure,
}

/// <summary>The progress of one file while files are verified or updated.</summary>
public readonly record struct ResourceProgress(
    ResourceStep Step,
    string Name,
    long Length = 0,
    string Uri = "",
    int RetryCount = 0,
    string Error = ""
);

// The updatable mode. The program asks for each step, and for the player's permission to download.
public partial class ResourceComponent
{
    /// <summary>How often a file is requested again before it counts as failed.</summary>
    public const int TotalRetryCount = 3;

    private ResourceEntry[] m_Missing = [];
    private long m_Downloaded;
    private long m_DownloadStart;

    /// <summary>Bytes per second since the update began.</summary>
    public double CurrentSpeed => m_Downloaded / Math.Max(0.001, Stopwatch.GetElapsedTime(m_DownloadStart).TotalSeconds);

    /// <summary>For package mode, in which all files came with the program and are ready.</summary>
    public void InitResources(Action onComplete) => PostToMainThread(onComplete);

    /// <summary>Whether the stored list has another version than the server's.</summary>
    public bool CheckVersionList(int latestInternalResourceVersion)
    {
        m_Cache.LoadStoredList();
        return m_Cache.Version != latestInternalResourceVersion;
    }

    /// <summary>
    /// Fetches the list, which must have the length and hash code that the server announced. Both callbacks get the address, the second
    /// also the reason.
    /// </summary>
    public void UpdateVersionList(int length, int hashCode, Action<string> onSuccess, Action<string, string> onFailure) =>
        Task.Run(async () =>
        {
            string address = UpdatePrefixUri + ResourceList.FileName;
            try
            {
                byte[] json = await FetchList().ConfigureAwait(false);
                if (json.Length != length || BitConverter.ToInt32(SHA256.HashData(json)) != hashCode)
                {
                    throw new InvalidDataException("The list of files arrived damaged.");
                }

                m_Cache.StoreList(json);
                PostToMainThread(() => onSuccess(address));
            }
            catch (Exception error)
            {
                PostToMainThread(() => onFailure(address, error.Message));
            }
        });

    /// <summary>Checks the stored files and deletes the damaged ones. The result is true if there were none.</summary>
    public void VerifyResources(Action<int, long> onStart, Action<ResourceProgress> onProgress, Action<bool> onComplete) =>
        Task.Run(() =>
        {
            ResourceEntry[] files = [.. m_Cache.Files.Where(m_Cache.HasFile)];
            PostToMainThread(() => onStart(files.Length, files.Sum(static file => file.Length)));
            bool isGood = true;
            foreach (var file in files)
            {
                bool isWhole = m_Cache.IsWhole(file);
                if (!isWhole)
                {
                    m_Cache.Remove(file);
                    isGood = false;
                }

                PostToMainThread(() =>
                    onProgress(new ResourceProgress(isWhole ? ResourceStep.Success : ResourceStep.Failure, file.Path, file.Length))
                );
            }

            PostToMainThread(() => onComplete(isGood));
        });

    /// <summary>Reports the number and total length of the files to fetch. If there are none, everything is ready.</summary>
    public void CheckResources(Action<int, long> onComplete) =>
        Task.Run(() =>
        {
            m_Missing = m_Cache.FindMissing();
            m_Cache.DeleteUnlisted();
            PostToMainThread(() =>
            {
                m_Store = m_Missing.Length == 0 ? m_Cache : m_Store;
                onComplete(m_Missing.Length, m_Missing.Sum(static file => file.Length));
            });
        });

    /// <summary>Fetches the files that <see cref="CheckResources"/> found missing. The result is true if all of them arrived.</summary>
    public void UpdateResources(Action<ResourceProgress> onProgress, Action<bool> onComplete)
    {
        m_Downloaded = 0;
        m_DownloadStart = Stopwatch.GetTimestamp();
        Task.Run(async () =>
        {
            int failures = 0;
            await ForEachAtOnce(
                    m_Missing,
                    async file =>
                    {
                        if (await TryFetch(file, progress => PostToMainThread(() => onProgress(progress))).ConfigureAwait(false) != null)
                        {
                            Interlocked.Increment(ref failures);
                        }
                    }
                )
                .ConfigureAwait(false);
            PostToMainThread(() =>
            {
                m_Store = failures == 0 ? m_Cache : m_Store;
                onComplete(failures == 0);
            });
        });
    }

    // Asks for a file until it is here, or returns what was wrong the last time. After silence, or if the disk takes nothing, asking again at once is in vain.
    private async Task<Exception?> TryFetch(ResourceEntry file, Action<ResourceProgress> onProgress)
    {
        var address = AddressOf(file);
        for (int retry = 0; ; retry++)
        {
            onProgress(new ResourceProgress(ResourceStep.Start, file.Path, 0, address.OriginalString, retry));
            try
            {
                await m_Cache.Fetch(m_Client, address, file, m_End.Token).ConfigureAwait(false);
                Interlocked.Add(ref m_Downloaded, file.Length);
                onProgress(new ResourceProgress(ResourceStep.Changed, file.Path, file.Length, address.OriginalString, retry));
                onProgress(new ResourceProgress(ResourceStep.Success, file.Path, file.Length, address.OriginalString, retry));
                return null;
            }
            catch (Exception error) when (!m_End.IsCancellationRequested)
            {
                onProgress(new ResourceProgress(ResourceStep.Failure, file.Path, 0, address.OriginalString, retry, error.Message));
                if (retry == TotalRetryCount || error is TaskCanceledException or IOException or UnauthorizedAccessException)
                {
                    return error;
                }
            }
        }
    }
}
