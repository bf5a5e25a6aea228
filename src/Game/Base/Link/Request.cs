using Google.Protobuf;

namespace Vantry.Game;

/// <summary>
/// A request to the server. It ends once: with a reply, with a failure (a refusal or a broken connection), or silently with its scope. There is no
/// time limit, because even a late reply contains gains. Only changes that were shown before the server agreed are taken back after a while.
/// This class knows all open requests. <see cref="CheckProtosManager"/> only watches how long they take, and <see cref="ProtocolQueueManager"/> has
/// those that aren't sent yet.
/// </summary>
public sealed class Request : Owned
{
    // The server answers in order, so a refusal belongs to the oldest message.
    private static readonly List<(int Id, IMessage Message, bool IsRepetition)> s_Sent = [];
    private static readonly List<Request> s_OpenRequests = [];

    private readonly IMessage m_Message;
    private readonly Action<byte[]> m_OnReply;
    private readonly Action? m_OnFailed;
    private readonly bool m_IsRepeated;

    internal Request(IMessage message, Action<byte[]> onReply, Action? onFailed, bool isRepeated)
    {
        m_Message = message;
        m_OnReply = onReply;
        m_OnFailed = onFailed;
        m_IsRepeated = isRepeated;
        s_OpenRequests.Add(this);
    }

    /// <summary>The id of the message that the server answers next; 0 if it has answered all.</summary>
    public static int NextReplyId => s_Sent is [var (id, _, _), ..] ? id : 0;

    /// <summary>Whether the server answers a repeated message next. If it refuses that, it has already carried out the original.</summary>
    internal static bool IsNextRepetition => s_Sent is [(_, _, true), ..];

    /// <summary>Whether the failure that is being handled is a refusal, and not a lost connection.</summary>
    public static bool IsRefused { get; private set; }

    /// <summary>Whether a request is waiting for its reply.</summary>
    public static bool IsAnyPending => s_OpenRequests.Count > 0;

    /// <summary>What the request costs. It counts as spent until the request has ended, because the player's purse only changes with the reply.</summary>
    internal ItemNumGroup? Price { get; set; }

    /// <summary>Whether an equal request is waiting for its reply.</summary>
    public static bool IsPending(IMessage message)
    {
        FillToken(message);
        return s_OpenRequests.Exists(request => request.m_Message.Equals(message));
    }

    /// <summary>How much of an item or currency the open requests cost.</summary>
    internal static int GetPendingCost(int configId)
    {
        int cost = 0;
        foreach (var request in s_OpenRequests)
        {
            if (request.Price is { } price && price.ID == configId)
            {
                cost += price.Num;
            }
        }

        return cost;
    }

    /// <summary>Whether a message waits for its reply, but the next reply with its id belongs to an earlier message.</summary>
    internal static bool IsLater(int id, IMessage message) =>
        s_OpenRequests.Exists(request => ReferenceEquals(request.m_Message, message))
        && !ReferenceEquals(s_Sent.Find(sent => sent.Id == id).Message, message);

    /// <summary>Fills in the player's token, if the message has a field for it.</summary>
    internal static void FillToken(IMessage message)
    {
        if ((message.FieldOf("token") ?? message.FieldOf("tokenId")) is { } token && token.GetValue(message) is "")
        {
            token.SetValue(message, UserDataManager.Instance.GetToken());
        }
    }

    internal static void OnSent(int id, IMessage message) => s_Sent.Add((id, message, false));

    /// <summary>Sends a message again that wasn't answered.</summary>
    internal static void Repeat(IMessage message)
    {
        GameEntry.WebSocket.SendAsync(message, IsPending(message) ? ProtoCheckType.Retry : ProtoCheckType.None);
        s_Sent[^1] = s_Sent[^1] with { IsRepetition = true };
    }

    internal static void OnReply(int id, byte[] body)
    {
        int index = s_Sent.FindIndex(sent => sent.Id == id);
        if (index < 0)
        {
            // The server has sent this message by itself.
            return;
        }

        ClearPassedPrices(index);
        if (RemoveSent(index) is { } request)
        {
            request.End();
            Guard.Run((request, body), static call => call.request.m_OnReply(call.body), nameof(Request));
        }
    }

    internal static void OnRefused()
    {
        if (s_Sent.Count > 0)
        {
            IsRefused = true;
            RemoveSent(0)?.Fail();
            IsRefused = false;
        }
    }

    /// <summary>Ends all requests, because the connection is broken. Those that are repeated stay.</summary>
    /// <param name="repeated">Sent over the new connection before anything else, so that whatever is read anew contains what they bring.</param>
    internal static void OnClosed(params IEnumerable<IMessage> repeated)
    {
        s_Sent.Clear();
        foreach (var message in repeated)
        {
            Repeat(message);
        }

        foreach (var request in s_OpenRequests.FindAll(static request => !request.m_IsRepeated))
        {
            request.Fail();
        }
    }

    /// <summary>Ends without a reply.</summary>
    internal void Fail()
    {
        // The callback of another failed request may have ended this one.
        if (!IsAlive)
        {
            return;
        }

        End();
        if (m_IsRepeated)
        {
            CheckProtosManager.Instance.StopWatching(m_Message);
        }

        if (m_OnFailed != null)
        {
            Guard.Run(m_OnFailed, nameof(Request));
        }
    }

    protected override void OnEnd() => s_OpenRequests.Remove(this);

    // The server answers in order. Requests before the answered one have never reached it, so they cost nothing.
    private static void ClearPassedPrices(int answered)
    {
        foreach (var request in s_OpenRequests)
        {
            if (request.Price == null)
            {
                continue;
            }

            int index = s_Sent.FindIndex(sent => ReferenceEquals(sent.Message, request.m_Message));
            if (index >= 0 && index < answered)
            {
                request.Price = null;
            }
        }
    }

    private static Request? RemoveSent(int index)
    {
        var message = s_Sent[index].Message;
        s_Sent.RemoveAt(index);
        return s_OpenRequests.Find(request => ReferenceEquals(request.m_Message, message));
    }
}

public static class RequestExtension
{
    /// <summary>Sends a request. Its reply is only handled while the scope lasts.</summary>
    /// <param name="check">With <see cref="ProtoCheckType.Retry"/> the request is repeated after a reconnection. It must be one that the server doesn't carry out twice, and that costs neither coins nor diamonds.</param>
    /// <param name="price">What it costs, if the player may ask for more before the reply.</param>
    public static Request Ask<TReply>(
        this Scope scope,
        IMessage message,
        Action<TReply> onReply,
        Action? onFailed = null,
        ProtoCheckType check = ProtoCheckType.None,
        ItemNumGroup? price = null
    )
        where TReply : IMessage<TReply>, new()
    {
        Request.FillToken(message);
        var request = scope.Own(
            new Request(message, body => onReply(ProtoTools.DeSerialize<TReply>(body)), onFailed, check == ProtoCheckType.Retry)
            {
                Price = price,
            }
        );
        if (request.IsAlive)
        {
            GameEntry.WebSocket.SendAsync(message, check);
        }

        return request;
    }

    /// <summary>
    /// Sends a request that pays, costs or counts something. An equal one isn't sent before the first is answered, so buttons need no flag of their
    /// own. The gains are applied first, then <c>onReply</c> is called, and then the gains are shown.
    /// </summary>
    /// <param name="onSeen">Called when the player has seen the gains, or at once if there are none.</param>
    /// <param name="isShown">Whether the gains are shown here. Otherwise <c>onReply</c> does that.</param>
    /// <returns>Whether the request was sent.</returns>
    public static bool Claim<TReply>(
        this Scope scope,
        IMessage message,
        Action<TReply>? onReply = null,
        Action? onFailed = null,
        Action? onSeen = null,
        bool isShown = true,
        ProtoCheckType check = ProtoCheckType.None
    )
        where TReply : IMessage<TReply>, new()
    {
        var place = Framework.Get<Pointers>().LastClickPosition;
        return scope.AskOnce(
            message,
            (TReply reply) =>
            {
                ClaimStreak.RecordClaim(place);
                var gains = reply.FieldOf("resource")?.GetValue(reply) as CommonMap.RESOURCE;
                AnalysisServerMgr.SyncAnalysisServerResourceData(gains, GainHints.CreateForView());
                onReply?.Invoke(reply);
                if (isShown)
                {
                    RewardInfoManager.Show(gains, onSeen);
                }
            },
            onFailed,
            check
        );
    }

    /// <summary>
    /// Sends a change that is shown already. It is taken back if the server refuses, can't be reached, or is silent for ten seconds. The reply,
    /// however late, is handled with <c>Handle</c>. A change that is made while the scope ends is still sent.
    /// </summary>
    /// <param name="takeBack">Undoes what is shown.</param>
    public static void SendOptimistic(this Scope scope, IMessage message, Action takeBack)
    {
        var request = scope.Own(new Request(message, static _ => { }, takeBack, isRepeated: false));
        GameEntry.WebSocket.SendAsync(message, ProtoCheckType.CallBackType, request.Fail);
    }

    /// <summary>Sends a request, unless an equal one is waiting for its reply. Returns whether it was sent.</summary>
    public static bool AskOnce<TReply>(
        this Scope scope,
        IMessage message,
        Action<TReply> onReply,
        Action? onFailed = null,
        ProtoCheckType check = ProtoCheckType.None
    )
        where TReply : IMessage<TReply>, new()
    {
        if (Request.IsPending(message))
        {
            return false;
        }

        scope.Ask(message, onReply, onFailed, check);
        return true;
    }
}
