namespace Vantry.Game;

/// <summary>The way to people who help.</summary>
public sealed class ServiceLinkManager : FrameworkComponent
{
    /// <summary>Nobody answers on a player's own machine; the number helps whoever looks after the server.</summary>
    public void OpenCustomerService() => GameEntry.UI.OpenDialog(new DialogParams
    {
        Mode = 1, ContentMode = 1, Title = Texts.Say("客服"),
        Message = Texts.Say("这座岛上没有客服。请把你的编号告诉服务器的管理者：{0}", UserDataManager.Instance.GetUserId())
    });
}
