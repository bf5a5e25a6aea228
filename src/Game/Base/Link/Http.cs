using System.Text;
using System.Text.Json;

namespace Vantry.Game;

/// <summary>Sends forms to the game server over HTTP. Each caller gets its own answer.</summary>
public static class Http
{
    public static void Post(string path, Dictionary<string, string> form, Action<string> onReply, Action<string>? onFailed = null) =>
        PostTo(
            PackageConfigurationManager.Instance.GetHttpUrl(PackageConfigurationManager.TestServerIndex) + path,
            form,
            onReply,
            onFailed
        );

    /// <param name="address">The complete address.</param>
    /// <param name="isFailureShown">Whether the player reads of a failure at once, and not only from the caller.</param>
    public static void PostTo(
        string address,
        Dictionary<string, string> form,
        Action<string> onReply,
        Action<string>? onFailed = null,
        bool isFailureShown = true
    ) => GameEntry.WebRequest.AddWebRequest(address, form, new Caller(AsText(onReply), onFailed, isFailureShown));

    public static void Get(string address, Action<string> onReply, Action<string>? onFailed = null) =>
        GetFile(address, AsText(onReply), onFailed);

    public static void GetFile(string address, Action<byte[]> onReply, Action<string>? onFailed = null) =>
        GameEntry.WebRequest.AddWebRequest(address, new Caller(onReply, onFailed));

    /// <summary>What a player reads who gets no answer from a server.</summary>
    public static string GetUnreachableText(string server) => Texts.Get("UI/Connection/NoAnswer", server.TrimEnd('/'));

    /// <summary>Passes the answers on to their callers. Called once, when the program starts.</summary>
    internal static void SubscribeReplies(EventPool events, WebRequestComponent requests)
    {
        events.Subscribe(
            WebRequestSuccessEventArgs.EventId,
            (_, args) =>
            {
                var success = (WebRequestSuccessEventArgs)args;
                if (success.UserData is Caller caller)
                {
                    DeliverReply(events, caller, success.Response);
                }
            }
        );
        events.Subscribe(
            WebRequestFailureEventArgs.EventId,
            static (_, args) =>
            {
                var failure = (WebRequestFailureEventArgs)args;
                (failure.UserData as Caller)?.OnFailed?.Invoke(failure.ErrorMessage);
            }
        );
        requests.Failed += (message, caller) => ShowFailure(events, caller, message);
    }

    // An answer that can't be read counts as a failure. It may come from the login page of a public network.
    private static void DeliverReply(EventPool events, Caller caller, byte[] reply)
    {
        try
        {
            caller.OnReply(reply);
        }
        catch (JsonException error)
        {
            Log.Error(error.Message);
            caller.OnFailed?.Invoke(error.Message);
            ShowFailure(events, caller, error.Message);
        }
    }

    private static void ShowFailure(EventPool events, object? caller, string message)
    {
        if (caller is not Caller { IsFailureShown: false })
        {
            events.Fire(caller, ToNotNetWorkEventArgs.Create(message));
        }
    }

    private static Action<byte[]> AsText(Action<string> onReply) => reply => onReply(Encoding.UTF8.GetString(reply));

    private sealed record Caller(Action<byte[]> OnReply, Action<string>? OnFailed, bool IsFailureShown = true);
}
