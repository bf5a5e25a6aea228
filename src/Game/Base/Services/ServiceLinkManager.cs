using System.Diagnostics;

namespace Vantry.Game;

/// <summary>Opens the customer service.</summary>
public sealed class ServiceLinkManager : FrameworkComponent
{
    private const string c_Keyword = "客服";

    /// <summary>Opens the web chat with the player's data. Without a web chat, it shows the player's number, which commands of the server take.</summary>
    public void OpenCustomerService()
    {
        string uid = $"{AccountCtrl.Instance.UserId}";
        string name = AccountCtrl.Instance.info?.data?.nickName ?? "";
        if (LinkFor(GameEntry.BuiltinData.BuildInfo.CustomerServiceUrl, uid, name) is not { } link)
        {
            GameEntry.UI.OpenDialog(
                new DialogParams { Title = Texts.Get("UI/HelpDesk/Title"), Message = Texts.Get("UI/HelpDesk/Nobody", uid) }
            );
            return;
        }

        Log.Info($"[ServiceLink] 客服会话：玩家UID={uid} {link}");
        Log.Info($"[ServiceLink] 提示：在客服窗口发送「{c_Keyword}」即可获取可点击链接卡片");
        try
        {
            Process.Start(new ProcessStartInfo(link) { UseShellExecute = true });
        }
        catch (Exception error) when (error is System.ComponentModel.Win32Exception or InvalidOperationException)
        {
            Log.Error("[ServiceLink] 打开客服失败：" + error.Message);
            TipsForm.ShowMessage(link);
        }
    }

    /// <param name="address">The address, which already has a query.</param>
    public static string? LinkFor(string address, string uid, string name) =>
        address == ""
            ? null
            : address
                + (uid == "" ? "" : "&userId=" + Uri.EscapeDataString(uid))
                + (name == "" ? "" : "&userName=" + Uri.EscapeDataString(name));
}
