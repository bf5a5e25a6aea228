/*
 * Sends HTTP requests and brings each answer back to its sender. Post and Get pack the callbacks
 * into a Caller that travels as the request's user data; the handlers set up by Listen take it out
 * of the success or failure event and call it. Listen therefore has to run before the first answer
 * arrives.
 */
using System.Text;

namespace Vantry.Game;

/// <summary>Forms for the game server's HTTP calls, each answered to whoever sent it.</summary>
public static class Http
{
    public static void Post(string path, Dictionary<string, string> form, Action<string> onReply, Action<string>? onFailed = null) =>
        GameEntry.WebRequest.AddWebRequest(PackageConfigurationManager.Instance.GetHttpUrl() + path, form, new Caller(onReply, onFailed));

    /// <summary>
    /// Takes the whole address, whereas Post puts the server's URL before its path.
    /// </summary>
    public static void Get(string address, Action<string> onReply, Action<string>? onFailed = null) => GameEntry.WebRequest.AddWebRequest(address, new Caller(onReply, onFailed));

    /// <summary>Brings the answers to their callers; called once, when the program starts.</summary>
    internal static void Listen(EventPool events, WebRequestComponent requests)
    {
        // User data of another type is passed over, so other requests can share these events.
        events.Subscribe(WebRequestSuccessEventArgs.EventId, static (_, args) =>
        {
            var success = (WebRequestSuccessEventArgs)args;
            (success.UserData as Caller)?.OnReply(Encoding.UTF8.GetString(success.Response));
        });
        events.Subscribe(WebRequestFailureEventArgs.EventId, static (_, args) =>
        {
            // A sender that gave no onFailed isn't told.
            var failure = (WebRequestFailureEventArgs)args;
            (failure.UserData as Caller)?.OnFailed?.Invoke(failure.ErrorMessage);
        });
        requests.Failed += message => events.Fire(requests, ToNotNetWorkEventArgs.Create(message));
    }

    private sealed record Caller(Action<string> OnReply, Action<string>? OnFailed);
}
