namespace Vantry.Game;

/// <summary>Tells a second analytics service, which also learns what brought players here. A file stands in for it.</summary>
public static class GravityEngineManager
{
    private static readonly AnalyticsFile s_Service = new("attribution.jsonl");

    /// <summary>The name that the service was started with; none before that.</summary>
    public static string? Channel { get; private set; }

    /// <summary>With the player's id in the channel; without one the service isn't started.</summary>
    public static void StartQuickGravityEngine(string clientId)
    {
        if (clientId != "")
        {
            Channel = "base_channel";
            s_Service.Write("start", Channel, new() { ["clientId"] = clientId });
        }
    }

    /// <summary>The account is logged in. The service is told of players by QuickRegister.</summary>
    public static void Register(string userid)
    {
    }

    /// <summary>An order is paid. The service is told when it is delivered, by GravityMainThread.</summary>
    public static void Pay(int payAmount, string orderId, string payReason)
    {
    }

    /// <summary>At every login.</summary>
    public static void QuickRegister(string userid)
    {
        s_Service.Account = userid;
        s_Service.Write("user", "initialize", new() { ["nickname"] = userid, ["version"] = 1 });
    }

    public static void Login(string userid)
    {
        s_Service.Account = userid;
        s_Service.Write("user", "login", []);
    }

    /// <summary>Adverts, shares and wishes of small programs inside others. This is none, and nobody is told.</summary>
    public static void WeChatAdShow(string adType)
    {
    }

    public static void TrackMPShare(string target, Dictionary<string, object?> properties)
    {
    }

    public static void AddToWishList(string addType)
    {
    }

    /// <summary>A payment, in fen.</summary>
    public static void AndroidPay(int payAmount, string orderId, string payReason) => s_Service.Write("pay", "payment", new()
    {
        ["amount"] = payAmount, ["currency"] = "CNY", ["orderId"] = orderId, ["reason"] = payReason, ["payMethod"] = "微信"
    });

    /// <summary>A rewarded video was watched.</summary>
    public static void LookAdShow() => s_Service.Write("ad", "show", new()
    {
        ["placementId"] = "8296744487974357", ["adSourceId"] = "1008a64de58a", ["adType"] = "reward", ["eCPM"] = 1f
    });
}

/// <summary>Carries payments into the next frame, every one of them.</summary>
public static class GravityMainThread
{
    public static void RequestPay(int amount, string orderId, string reason) =>
        MainThread.Post(() => GravityEngineManager.AndroidPay(amount, orderId, reason));
}
