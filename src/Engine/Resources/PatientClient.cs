namespace Vantry.Engine;

/// <summary>Fetches files over slow lines, and over those that break: however long an answer takes, only silence ends it.</summary>
internal sealed class PatientClient : IDisposable
{
    private const int c_PartBytes = 1 << 16;

    private readonly HttpClient m_Client = new() { Timeout = Timeout.InfiniteTimeSpan };

    public TimeSpan MaxSilence { get; set; } = TimeSpan.FromSeconds(30);

    /// <summary>Writes an answer to a stream as it arrives. The server may say that it is long; room is only taken by what has come.</summary>
    /// <exception cref="HttpRequestException">The server refuses, or the connection is lost.</exception>
    /// <exception cref="TimeoutException">Nothing comes any more.</exception>
    /// <exception cref="InvalidDataException">More comes than it may.</exception>
    public async Task Fetch(Uri address, Stream target, long maxBytes, CancellationToken end)
    {
        using var answer = await Hear(stop => m_Client.GetAsync(address, HttpCompletionOption.ResponseHeadersRead, stop), end)
            .ConfigureAwait(false);
        answer.EnsureSuccessStatusCode();
        var stream = await answer.Content.ReadAsStreamAsync(end).ConfigureAwait(false);
        byte[] part = new byte[c_PartBytes];
        long left = maxBytes;
        while (await Hear(stop => stream.ReadAsync(part, stop).AsTask(), end).ConfigureAwait(false) is > 0 and var length)
        {
            left -= length;
            if (left < 0)
            {
                throw new InvalidDataException($"{address} is longer than {maxBytes} bytes.");
            }

            await target.WriteAsync(part.AsMemory(0, length), end).ConfigureAwait(false);
        }
    }

    public void Dispose() => m_Client.Dispose();

    // A lost connection must not look like a fault of the disk, which is an IOException, too.
    private async Task<T> Hear<T>(Func<CancellationToken, Task<T>> ask, CancellationToken end)
    {
        using var silence = CancellationTokenSource.CreateLinkedTokenSource(end);
        silence.CancelAfter(MaxSilence);
        try
        {
            return await ask(silence.Token).ConfigureAwait(false);
        }
        catch (OperationCanceledException) when (!end.IsCancellationRequested)
        {
            throw new TimeoutException($"The server has said nothing for {MaxSilence.TotalSeconds:0} seconds.");
        }
        catch (IOException error)
        {
            throw new HttpRequestException("The connection was lost.", error);
        }
    }
}
