using Google.Protobuf;

namespace Vantry.Game;

/// <summary>
/// A question to the server. It ends exactly once: with its reply, without one (refused, or the connection broke), or in silence with the scope of
/// whoever asked. No clock ends it: an answer that comes late still carries gains.
/// </summary>
public sealed class Request : Owned
{
    // The server answers in order, so the oldest message is the one that it refuses.
    private static readonly List<(int Id, IMessage Message)> s_Sent = [];
    private static readonly List<Request> s_Asked = [];

    private readonly IMessage m_Message;
    private readonly Action<byte[]> m_OnReply;
    private readonly Action? m_OnFailed;
    private readonly bool m_IsRepeated;

    internal Request(IMessage message, Action<byte[]> onReply, Action? onFailed, bool isRepeated)
    {
        (m_Message, m_OnReply, m_OnFailed, m_IsRepeated) = (message, onReply, onFailed, isRepeated);
        s_Asked.Add(this);
    }

    /// <summary>Somebody waits for an answer.</summary>
    public static bool AreAsked => s_Asked.Count > 0;

    /// <summary>An equal message is on its way.</summary>
    public static bool IsAsked(IMessage message) => s_Asked.Exists(request => request.m_Message.Equals(message));

    /// <summary>Says who asks, where a message has room for it.</summary>
    internal static void Sign(IMessage message)
    {
        if ((message.FieldOf("token") ?? message.FieldOf("tokenId")) is { } token && token.GetValue(message) is "")
        {
            token.SetValue(message, UserDataManager.Instance.GetToken());
        }
    }

    internal static void OnSent(int id, IMessage message) => s_Sent.Add((id, message));

    internal static void OnReply(int id, byte[] body)
    {
        // Pushes answer nobody.
        if (s_Sent.FindIndex(sent => sent.Id == id) is var place and >= 0 && Take(place) is { } request)
        {
            Guard.Run((request, body), static call => call.request.m_OnReply(call.body), nameof(Request));
        }
    }

    internal static void OnRefused()
    {
        if (s_Sent.Count > 0 && Take(0) is { } request)
        {
            request.Fail();
        }
    }

    /// <summary>The connection is gone, and with it every answer. What is asked again still gets one.</summary>
    internal static void OnClosed()
    {
        s_Sent.Clear();
        foreach (var request in s_Asked.FindAll(static request => !request.m_IsRepeated))
        {
            request.End();
            request.Fail();
        }
    }

    protected override void OnEnd() => s_Asked.Remove(this);

    private static Request? Take(int place)
    {
        var message = s_Sent[place].Message;
        s_Sent.RemoveAt(place);
        var request = s_Asked.Find(asked => ReferenceEquals(asked.m_Message, message));
        request?.End();
        return request;
    }

    private void Fail()
    {
        if (m_IsRepeated)
        {
            CheckProtosManager.Instance.RemoveCheckData(MessageTypes.IdOf(m_Message.GetType()));
        }
        if (m_OnFailed != null)
        {
            Guard.Run(m_OnFailed, nameof(Request));
        }
    }
}

public static class RequestExtension
{
    /// <summary>Asks the server. Its answer comes back here, as long as the scope lasts.</summary>
    /// <param name="check">With <see cref="ProtoCheckType.Retry"/> it is asked again if the connection was lost: for what the player can't do twice.</param>
    public static Request Ask<TReply>(this Scope scope, IMessage message, Action<TReply> onReply, Action? onFailed = null, ProtoCheckType check = ProtoCheckType.None)
        where TReply : IMessage<TReply>, new()
    {
        Request.Sign(message);
        var request = scope.Own(new Request(message, body => onReply(ProtoTools.DeSerialize<TReply>(body)), onFailed, check == ProtoCheckType.Retry));
        if (request.IsAlive)
        {
            GameEntry.WebSocket.SendAsync(message, check);
        }
        return request;
    }

    /// <summary>
    /// Asks for something that pays, costs or counts: the same isn't asked again before it is answered, so no button needs a mark of its own. What the
    /// answer brings is applied first, and shown last.
    /// </summary>
    /// <param name="onSeen">The player has seen the gains, or there are none.</param>
    /// <param name="isShown">Otherwise whoever hears the answer shows them in a way of its own.</param>
    /// <returns>Whether it was asked now.</returns>
    public static bool Claim<TReply>(this Scope scope, IMessage message, Action<TReply>? onReply = null, Action? onFailed = null, Action? onSeen = null,
        bool isShown = true, ProtoCheckType check = ProtoCheckType.None) where TReply : IMessage<TReply>, new()
    {
        Request.Sign(message);
        if (Request.IsAsked(message))
        {
            return false;
        }
        scope.Ask(message, (TReply reply) =>
        {
            var gains = reply.FieldOf("resource")?.GetValue(reply) as CommonMap.RESOURCE;
            AnalysisServerMgr.SyncAnalysisServerResourceData(gains, UIExtension.GetSceneStart());
            onReply?.Invoke(reply);
            if (isShown)
            {
                RewardInfoManager.Show(gains, onSeen);
            }
        }, onFailed, check);
        return true;
    }
}
