/*
 * Queues HTTP requests and reports their results as pooled event objects. Each update starts at
 * most one request, and only when the one before has finished. The transfer runs asynchronously,
 * and its result is posted back through MainThread, where the busy flag is cleared before the
 * events are raised. After shutdown, results that still arrive are discarded.
 */
namespace Vantry.Engine;

public sealed class WebRequestSuccessEventArgs : GameEventArgs
{
    public static readonly int EventId = EventIds.Next();

    public override int Id => EventId;
    public byte[] Response { get; private set; } = [];
    public object? UserData { get; private set; }

    internal static WebRequestSuccessEventArgs Create(byte[] response, object? userData)
    {
        // The instance may have been used before, so both properties must be set here.
        var args = ReferencePool.Acquire<WebRequestSuccessEventArgs>();
        args.Response = response;
        args.UserData = userData;
        return args;
    }

    public override void Clear()
    {
        // Lets go of the body and the caller's data, so that a pooled instance doesn't keep them
        // in memory.
        Response = [];
        UserData = null;
    }
}

public sealed class WebRequestFailureEventArgs : GameEventArgs
{
    public static readonly int EventId = EventIds.Next();

    public override int Id => EventId;
    public string ErrorMessage { get; private set; } = "";
    public object? UserData { get; private set; }

    internal static WebRequestFailureEventArgs Create(string errorMessage, object? userData)
    {
        var args = ReferencePool.Acquire<WebRequestFailureEventArgs>();
        args.ErrorMessage = errorMessage;
        args.UserData = userData;
        return args;
    }

    public override void Clear()
    {
        ErrorMessage = "";
        UserData = null;
    }
}

/// <summary>
/// Sends HTTP requests, one after another. Each is answered exactly once, by an event that carries the caller's data. A failure also raises
/// <see cref="Failed"/>.
/// </summary>
public sealed class WebRequestComponent(EventPool events) : FrameworkComponent
{
    /// <summary>The message of a request that reached no server. Code that tells the player about failures compares with it.</summary>
    public const string NoConnection = "Cannot connect to destination host'";

    private readonly Queue<Request> m_Queue = [];
    /// <summary>
    /// The client's own timeout is off because each request gets its limit from a token in Send.
    /// </summary>
    private readonly HttpClient m_Client = new() { Timeout = Timeout.InfiniteTimeSpan };
    private readonly CancellationTokenSource m_Shutdown = new();
    private bool m_IsBusy;
    private int m_SerialId;

    public override FrameStep Step => FrameStep.Arrivals;

    public TimeSpan TimeLimit { get; set; } = TimeSpan.FromSeconds(30);

    /// <summary>Raised when any request has failed, with the reason and the caller's data.</summary>
    public event Action<string, object?>? Failed;

    /// <summary>Sends a GET request.</summary>
    public int AddWebRequest(string uri, object? userData = null) => Add(uri, null, userData);

    /// <summary>Sends a form as a POST request.</summary>
    public int AddWebRequest(string uri, IReadOnlyDictionary<string, string> form, object? userData) => Add(uri, form, userData);

    protected internal override void OnUpdate(float elapseSeconds, float realElapseSeconds)
    {
        if (!m_IsBusy && m_Queue.TryDequeue(out var request))
        {
            // Set before Send starts, and cleared only in Finish. Every way out of Send except
            // shutdown must therefore post a Finish, or the queue would stand still.
            m_IsBusy = true;
            _ = Send(request);
        }
    }

    protected internal override void OnShutdown()
    {
        // Cancelling comes first, so that a request broken off by the disposal finds the token
        // cancelled and ends without reporting a failure.
        m_Shutdown.Cancel();
        m_Client.Dispose();
        m_Queue.Clear();
    }

    private int Add(string uri, IReadOnlyDictionary<string, string>? form, object? userData)
    {
        // Serial ids start at 1. The request isn't sent before a later OnUpdate, so the caller has
        // the id before any answer comes.
        m_Queue.Enqueue(new Request(++m_SerialId, uri, form, userData));
        return m_SerialId;
    }

    private async Task Send(Request request)
    {
        using var limit = CancellationTokenSource.CreateLinkedTokenSource(m_Shutdown.Token);
        // The limit is read when sending starts, so time spent in the queue doesn't count. It
        // covers both the headers and the body.
        limit.CancelAfter(TimeLimit);
        try
        {
            using var message = new HttpRequestMessage(request.Form == null ? HttpMethod.Get : HttpMethod.Post, request.Uri);
            message.Content = request.Form == null ? null : new FormUrlEncodedContent(request.Form);
            using var reply = await m_Client.SendAsync(message, limit.Token).ConfigureAwait(false);
            byte[] body = await reply.Content.ReadAsByteArrayAsync(limit.Token).ConfigureAwait(false);
            if (reply.IsSuccessStatusCode)
            {
                // The event object is taken from the pool inside the posted action, so none is
                // acquired if shutdown came first.
                MainThread.Post(() => Finish(() => events.Fire(this, WebRequestSuccessEventArgs.Create(body, request.UserData))));
            }
            else
            {
                // A reply with an error status throws nothing, so it is reported here. Status 404,
                // for example, gives "HTTP/1.1 404 Not Found", with the same prefix whatever
                // version the server used.
                Fail(request, $"HTTP/1.1 {(int)reply.StatusCode} {reply.ReasonPhrase}");
            }
        }
        catch (Exception error) when (!m_Shutdown.IsCancellationRequested)
        {
            // The filter has ruled out shutdown, so a cancellation here means that the time limit
            // ran out.
            Fail(
                request,
                error switch
                {
                    OperationCanceledException => "Request timeout",
                    HttpRequestException { HttpRequestError: HttpRequestError.NameResolutionError } => "Cannot resolve destination host",
                    HttpRequestException { HttpRequestError: HttpRequestError.ConnectionError } => NoConnection,
                    _ => error.Message,
                }
            );
        }
        catch (Exception)
        {
            // The program has ended, so nobody waits for the answer.
        }
    }

    /// <summary>
    /// Logging, the pooled event and Failed share one posted action, so shutdown suppresses them
    /// together.
    /// </summary>
    private void Fail(Request request, string message) =>
        MainThread.Post(() =>
            Finish(() =>
            {
                Log.Warning(
                    $"Web request failure, web request serial id '{request.SerialId}', web request uri '{request.Uri}', error message '{message}'."
                );
                events.Fire(this, WebRequestFailureEventArgs.Create(message, request.UserData));
                Failed?.Invoke(message, request.UserData);
            })
        );

    private void Finish(Action raiseEvents)
    {
        // Cleared first, so that a handler that throws can't block the queue. A request added by a
        // handler still waits for OnUpdate.
        m_IsBusy = false;
        if (!m_Shutdown.IsCancellationRequested)
        {
            raiseEvents();
        }
    }

    private sealed record Request(int SerialId, string Uri, IReadOnlyDictionary<string, string>? Form, object? UserData);
}
