namespace Vantry.Game;

/// <summary>A second analytics service, which also records how players found the game. It is replaced by a file.</summary>
public static class GravityEngineManager
{
    private static readonly AnalyticsFile s_Service = new("attribution.jsonl");

    /// <summary>The channel with which the service was started; null before that.</summary>
    public static string? Channel { get; private set; }

    /// <summary>Starts the service, unless the id is empty.</summary>
    public static void StartQuickGravityEngine(string clientId)
    {
        if (clientId != "")
        {
            Channel = "base_channel";
            s_Service.Write("start", Channel, new() { ["clientId"] = clientId });
        }
    }

    /// <summary>Called after the login. The service gets its data from QuickRegister.</summary>
    public static void Register(string userid) { }

    /// <summary>Called after a payment. The service gets its data from GravityMainThread.</summary>
    public static void Pay(int payAmount, string orderId, string payReason) { }

    /// <summary>Called at each login.</summary>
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

    /// <summary>Adverts, shares and wishes of mini programs. This program isn't one, so nothing is sent.</summary>
    public static void WeChatAdShow(string adType) { }

    public static void TrackMPShare(string target, Dictionary<string, object?> properties) { }

    public static void AddToWishList(string addType) { }

    /// <summary>Reports a payment, in fen.</summary>
    public static void AndroidPay(int payAmount, string orderId, string payReason) =>
        s_Service.Write(
            "pay",
            "payment",
            new()
            {
                ["amount"] = payAmount,
                ["currency"] = "CNY",
                ["orderId"] = orderId,
                ["reason"] = payReason,
                ["payMethod"] = "微信",
            }
        );

    /// <summary>Reports that a video with a reward was watched.</summary>
    public static void LookAdShow() =>
        s_Service.Write(
            "ad",
            "show",
            new()
            {
                ["placementId"] = "8296744487974357",
                ["adSourceId"] = "1008a64de58a",
                ["adType"] = "reward",
                ["eCPM"] = 1f,
            }
        );
}

/// <summary>Reports payments in the next frame.</summary>
public static class GravityMainThread
{
    public static void RequestPay(int amount, string orderId, string reason) =>
        MainThread.Post(() => GravityEngineManager.AndroidPay(amount, orderId, reason));
}
