using User;

namespace Vantry.Game;

/// <summary>Keeps the connection to the server alive, and restores it when it breaks.</summary>
public sealed class HeartbeatManager : MonoSingLeton<HeartbeatManager>
{
    public const float HeartbeatInterval = 6;
    public const float TimeoutThreshold = 10;
    public const float ConnectedInterval = 5;
    public const int MaxReconnectAttempts = 3;
    public const int MaxReconnectAttemptsConnected = 5;

    private const float c_TimeSyncInterval = 10;

    private float timeSinceLastHeartbeat = 5;
    private float timeSinceLastConnected = ConnectedInterval;
    private float m_SinceLastTimeSync;
    private int reconnectAttempts;
    private int Connectcount;
    private int loadingSerialIDConnect = -1;
    private int? m_ShutdownDialog;
    private bool ToGFCount;
    private bool IsSend;

    /// <summary>Whether the server has ended the connection and said why. The client must not reconnect then.</summary>
    public bool Is_Remind { get; private set; }

    private static string ConnectionLostText => Texts.Get("UI/Connection/Lost");

    public void OnHeartInit()
    {
        Scope.Handle<S_USER_REMIND>(OnUSER_REMIND);
        Scope.Handle<S_SETTING_RESOURCE_VERSION_PUSH>(OnSETTING_RESOURCE_VERSION_PUSH);
        Scope.Subscribe<ToGFShutDownEventArgs>(_ => ToGFShutDownEvent());
        Scope.Subscribe<ToNotNetWorkEventArgs>(e => ToNotNetWorkEvent(e.ErrorMessage));
    }

    /// <summary>Called for every message, because each of them shows that the connection works.</summary>
    public void OnHeartbeatResponse()
    {
        timeSinceLastHeartbeat = 0;
        IsSend = false;
        reconnectAttempts = 0;
        ToGFCount = false;
        Connectcount = 0;
        timeSinceLastConnected = ConnectedInterval;
        CloseLoading();
        CloseDialog();
    }

    public void HeartbeatUpdate(float seconds)
    {
        timeSinceLastHeartbeat += seconds;
        m_SinceLastTimeSync += seconds;
        // While other messages keep coming, a heartbeat is only needed to learn the server's time.
        if (m_SinceLastTimeSync > c_TimeSyncInterval && timeSinceLastHeartbeat < HeartbeatInterval)
        {
            SendHeartbeat();
        }

        if (IsSend && timeSinceLastHeartbeat > TimeoutThreshold)
        {
            if (reconnectAttempts >= MaxReconnectAttempts)
            {
                CloseLoading();
                if (ShowShutdownDialog(ShutdownType.Restart, ConnectionLostText, mayRecover: true))
                {
                    Log.Error($"重连{MaxReconnectAttempts}次，触发重启");
                }

                // After a change of network only a new connection reaches the server.
                GameEntry.WebSocket.Abort();
                return;
            }

            ShowLoading();
            SendHeartbeat();
            IsSend = false;
            timeSinceLastHeartbeat = 0;
            Log.Error($"重连{++reconnectAttempts}次");
        }

        if (!IsSend && timeSinceLastHeartbeat > HeartbeatInterval)
        {
            SendHeartbeat();
            IsSend = true;
        }
    }

    public void ToConnectedUpdate(float seconds)
    {
        if (!ToGFCount)
        {
            return;
        }

        timeSinceLastConnected += seconds;
        if (timeSinceLastConnected <= ConnectedInterval)
        {
            return;
        }

        if (GameEntry.WebSocket.ConnectError == WebSocketClient.LoggedOut)
        {
            // The player has logged in elsewhere, or the server's players were restored from a backup. Only a new login helps.
            ToGFCount = false;
            CloseLoading();
            CloseDialog();
            ShowShutdownDialog(ShutdownType.Restart, Texts.Get($"Error/{Refusal.LoggedOut}"));
            return;
        }

        // Shown only once, because the player may have closed it to wait.
        if (++Connectcount == MaxReconnectAttemptsConnected + 1)
        {
            ShowShutdownDialog(ShutdownType.Quit, ConnectionLostText, mayRecover: true);
        }

        timeSinceLastConnected = 0;
        // On a slow line an attempt takes longer than this pause.
        if (!GameEntry.WebSocket.IsConnecting)
        {
            GameEntry.WebSocket.OnConnected();
            GameEntry.Event.Fire(this, ReStartSocketEventArgs.Create());
        }
    }

    public void SendHeartbeat()
    {
        m_SinceLastTimeSync = 0;
        int now = (int)TimeUtility.GetClientEpochTimestamp();
        Scope.Ask(
            new C_USER_HEARTBEAT { Token = AccountCtrl.Instance.Token, GameAt = now },
            (S_USER_HEARTBEAT reply) => GameEntry.SyncServerTimeMgr.Correct(reply.Time, now)
        );
    }

    private void ToGFShutDownEvent()
    {
        ToGFCount = true;
        ShowLoading();
    }

    private void ToNotNetWorkEvent(string message)
    {
        if (GameEntry.Procedure.GetCurrentProcedure() is { IsEnteringGame: true } && !GameEntry.WebSocket.IsConnected)
        {
            // The first connection has failed, so the game has to start again.
            ShowShutdownDialog(
                ShutdownType.Restart,
                Http.GetUnreachableText(AccountCtrl.GetHttpUrl(PackageConfigurationManager.TestServerIndex))
            );
        }
        else if (message == WebRequestComponent.NoConnection)
        {
            UIExtension.UnCannotResolveHost();
        }
        else
        {
            // What exactly went wrong stands in the log.
            TipsForm.ShowMessage(Texts.Get($"Error/{Refusal.NotNow}"));
        }
    }

    private void OnUSER_REMIND(S_USER_REMIND remind)
    {
        if (GameEntry.ConfigTable.Tables.DTServerErrorCode.GetOrDefault(remind.MessageCode) is not { IsShow: true } row)
        {
            Log.Error($"请将该日志拷贝给服务器  错误码:{remind.MessageCode}  msg -- > {remind.Content}");
            return;
        }

        Is_Remind = true;
        string text = Texts.Get(row.KeyDesc);
        void Close()
        {
            Log.Error(text);
            GameEntry.WebSocket.OnClose();
            // Without a connection the player's further actions would be lost.
            if (remind.MessageCode != Refusal.Repairs)
            {
                ShowShutdownDialog(ShutdownType.Restart);
            }
        }

        UIExtension.OpenDialog(
            GameEntry.UI,
            new DialogParams
            {
                Title = Texts.Get("Common/Tips"),
                Message = text,
                PauseGame = true,
                OnClosed = Close,
            }
        );
        if (remind.MessageCode == Refusal.Repairs)
        {
            // Opens below the message, and is requested now, because the server may be closed when the player has read it.
            AccountCtrl.ShowMaintenanceReason();
        }
    }

    private static void OnSETTING_RESOURCE_VERSION_PUSH(S_SETTING_RESOURCE_VERSION_PUSH push)
    {
        // Compared as text parts, because versions may have different numbers of parts.
        if (push.Version.Split('.').Take(3).SequenceEqual(PackageConfigurationManager.Instance.GetVer_Ex().Split('.').Take(3)))
        {
            return;
        }

        UIExtension.OpenUIForm(
            GameEntry.UI,
            UIFormId.DialogForm,
            new DialogParams
            {
                Mode = push.MustUpdatedStatus != 0 ? DialogButtons.CancelConfirm : DialogButtons.Confirm,
                Title = Texts.Get("Common/Tips"),
                Message = Texts.Get("UI/Connection/UpdateReady"),
            }
        );
    }

    private void ShowLoading()
    {
        if (!GameEntry.UI.IsOpenOrLoading(loadingSerialIDConnect))
        {
            loadingSerialIDConnect = UIExtension.OpenUIForm(GameEntry.UI, UIFormId.LoadingForm, this) ?? loadingSerialIDConnect;
        }
    }

    private void CloseLoading()
    {
        if (loadingSerialIDConnect != -1)
        {
            GameEntry.UI.CloseUIForm(loadingSerialIDConnect);
            loadingSerialIDConnect = -1;
        }
    }

    /// <summary>Tells the player that the game has to restart or end, and does so afterwards. Returns false if that is already being shown.</summary>
    /// <param name="mayRecover">Whether the game may go on by itself. Then only the button ends it, and whoever closes the message waits.</param>
    public bool ShowShutdownDialog(ShutdownType what, string? why = null, bool mayRecover = false)
    {
        if (m_ShutdownDialog is { } open && GameEntry.UI.IsOpenOrLoading(open))
        {
            return false;
        }

        var dialog = new DialogParams
        {
            Title = Texts.Get("Common/Tips"),
            Message = why ?? Texts.Get("UI/Connection/StartAgain"),
            OnClosed = () => GameEntry.Shutdown(what),
        };
        if (mayRecover)
        {
            dialog.ConfirmText = what == ShutdownType.Quit ? Texts.Get("Common/Btn/Quit") : Texts.Get("Common/Btn/StartAgain");
            dialog.OnClickCancel = null;
            dialog.OnBtnClickClose = null;
        }

        m_ShutdownDialog = UIExtension.OpenUIForm(GameEntry.UI, UIFormId.DialogForm, dialog);
        return true;
    }

    // Closes the message, because the connection has been restored.
    private void CloseDialog()
    {
        if (m_ShutdownDialog is { } open)
        {
            GameEntry.UI.CloseUIForm(open);
            m_ShutdownDialog = null;
        }
    }
}
