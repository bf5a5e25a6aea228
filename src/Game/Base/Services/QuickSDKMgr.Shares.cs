namespace Vantry.Game;

// Sharing the game with others.
public partial class QuickSDKMgr
{
    private const string c_Title = "UI/Share/GameTitle";
    private const string c_Content = "UI/Share/GameText";

    /// <summary>Raised when the player has shared something.</summary>
    public event Action? Shared;

    private static string LandingPage => GameEntry.BuiltinData.BuildInfo.LandingPageUrl;

    public void ShareWeChat() => m_Channel.Share(new ChannelShare(Texts.Get(c_Title), Texts.Get(c_Content), LandingPage));

    public void ShareWeChatToFriend() =>
        m_Channel.Share(new ChannelShare(Texts.Get(c_Title), Texts.Get(c_Content), LandingPage, "icon512"));

    /// <summary>Shares what the channel suggests.</summary>
    public void CallSDKShare() => m_Channel.Share(new ChannelShare(Texts.Get("UI/Chat/Share")));

    /// <summary>Empty, because nothing has to be prepared for sharing on this device.</summary>
    public void InitWechat() { }

    /// <summary>Shares the game itself, with all who follow the player or in a chat.</summary>
    public void ShareToWechat(bool isForAll) =>
        ShareToWechat(Texts.Get("UI/Share/ToyTitle"), Texts.Get("UI/Share/ToyText"), LandingPage, "icon511.png", isForAll ? 1 : 0);

    /// <param name="toTimeline">1 for all who follow the player, 0 for a chat.</param>
    public void ShareToWechat(string title, string desc, string url, string imagePath, int toTimeline) =>
        m_Channel.Share(new ChannelShare(title, desc, url, imagePath, toTimeline == 1));

    /// <summary>Called with the result of sharing.</summary>
    /// <param name="result">In the form "code|message". The code is 1 for success and 2 if the player has cancelled.</param>
    public void OnWechatShareCallback(string result)
    {
        string[] parts = result.Split('|', 2);
        string message = parts.Length > 1 ? parts[1] : "";
        Log.Info($"【微信分享】{parts[0]} = {message}");
        Log.Info(
            parts[0] switch
            {
                "1" => "分享成功！发奖励！",
                "2" => "用户取消分享",
                _ => "分享失败：" + message,
            }
        );
        if (parts[0] == "1")
        {
            Shared?.Invoke();
        }
    }
}
