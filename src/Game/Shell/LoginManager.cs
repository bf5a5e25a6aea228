namespace Vantry.Game;

/// <summary>The login, from the first request to the open connection: settings, account, time, and whether the player may play now.</summary>
public sealed class LoginManager : SingLeton<LoginManager>
{
    public void ToQuickLogin()
    {
        // The same server that is used for all other requests.
        GameEntry.WebSocket.m_address = AccountCtrl.GetAddress(PackageConfigurationManager.TestServerIndex);
        if (GameEntry.BuiltinData.AsksWhoPlays)
        {
            // Shown before any request, so that another server can be chosen if this one doesn't answer.
            GameEntry.UI.OpenUIForm(UIFormId.LoginForm);
        }
        else
        {
            GeneralInformationManager.Instance.RequestGeneral(static () => AccountCtrl.Instance.QuickGetOpenIDToLog(ContinueLogin));
        }
    }

    /// <summary>Continues the login. The argument says whether the account is logged in.</summary>
    internal static void ContinueLogin(bool result) => GameEntry.SyncServerTimeMgr.RequestSyncTime(() => CheckLoginResult(result));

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

    // The player can only restart the game.
    private static void LoginFailed() => HeartbeatManager.Instance.ShowShutdownDialog(ShutdownType.Restart);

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

        GameEntry.UI.OpenDialogTips(
            new DialogParams
            {
                Title = Texts.Get("UITips/LoginLoveTipsTitle"),
                Message = Texts.Get("UITips/LoginLoveTips"),
                OnBtnClickClose = _ => ApplyPlayPermission(AccountCtrl.Instance.info!.data!),
            }
        );
    }

    private static void ApplyPlayPermission(Userdata player)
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
                // The game ends, because the player may not play at this time.
                GameEntry.SystemPrompt.ShowSystemPrompt(player.messageCode, static () => GameEntry.Shutdown(ShutdownType.Quit), true, "");
                break;
        }
    }
}
