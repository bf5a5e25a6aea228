using System.Text.Json;

namespace Vantry.Game;

/// <summary>What the game server says to everybody before the login.</summary>
public sealed class Addiction
{
    /// <summary>1: the rules for minors hold.</summary>
    public int antiAddictionStatus { get; set; }

    /// <summary>1: the game is open.</summary>
    public int gameStatus { get; set; }
}

public sealed class GeneralInformationInfo
{
    public int code { get; set; }
    public string? message { get; set; }
    public Addiction? data { get; set; }
}

public sealed class GeneralInformationManager : SingLeton<GeneralInformationManager>
{
    public GeneralInformationInfo? info { get; private set; }

    /// <summary>Whether paid things are offered.</summary>
    public static bool GetIOSOpenPay => true;

    public void RequestGeneral(Action action) => Http.Post("v1/user/commonSetting", new()
    {
        ["gameId"] = $"{AccountCtrl.Instance.gameId}", ["version"] = GameEntry.BuiltinData.BuildInfo.GameVersion
    }, reply =>
    {
        info = JsonSerializer.Deserialize<GeneralInformationInfo>(reply);
        if (info is { code: 200 or 0, data: not null })
        {
            action();
        }
        else
        {
            TipsForm.ShowMessage($"http code = {info?.code},message = {info?.message}");
            HeartbeatManager.Instance.AskOnce(ShutdownType.Restart);
        }
    }, static _ => TipsForm.ShowMessage(Texts.Say("请求失败，请重启游戏")));
}

/// <summary>The way from the login screen to the open connection: settings, account, time, and whether the player may play now.</summary>
public sealed class LoginManager : SingLeton<LoginManager>
{
    public void ToQuickLogin() => GeneralInformationManager.Instance.RequestGeneral(() =>
        AccountCtrl.Instance.QuickGetOpenIDToLog(result =>
            GameEntry.SyncServerTimeMgr.RequestSyncTime(() => CheckLoginResult(result))));

    private static void CheckLoginResult(bool result)
    {
        if (result)
        {
            Log.Info("CheckLoginResult-LoginSuccess");
            LoginSuccess();
        }
        else
        {
            LoginFailed();
        }
    }

    // Only another start leads on from here.
    private static void LoginFailed() => HeartbeatManager.Instance.AskOnce(ShutdownType.Restart);

    private static void LoginSuccess()
    {
        if (GeneralInformationManager.Instance.info!.data!.gameStatus == 1 || AccountCtrl.Instance.IsInternal)
        {
            CheckAnti();
        }
        else
        {
            AccountCtrl.ShowMaintenance();
        }
    }

    private static void CheckAnti()
    {
        if (GeneralInformationManager.Instance.info!.data!.antiAddictionStatus != 1 || AccountCtrl.Instance.IsOpenAnti != 0)
        {
            GameEntry.WebSocket.OnConnected();
            return;
        }
        GameEntry.UI.OpenDialogTips(new DialogParams
        {
            Title = Texts.Get("UITips/LoginLoveTipsTitle"), Message = Texts.Get("UITips/LoginLoveTips"),
            OnBtnClickClose = _ => Decide(AccountCtrl.Instance.info!.data!)
        });
    }

    private static void Decide(Userdata player)
    {
        switch (player.verifyStatus, player.userAntiAddictionStatus)
        {
            case (-1 or 1 or 2, _):
                GameEntry.UI.OpenUIForm(UIFormId.AntiAddictionForm);
                break;
            case (0, 1 or 2):
                GameEntry.WebSocket.OnConnected();
                break;
            case (0, 0):
                GameEntry.SystemPrompt.ShowSystemPrompt(player.messageCode, true);
                break;
        }
    }
}
