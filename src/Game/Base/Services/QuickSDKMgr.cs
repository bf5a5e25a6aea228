namespace Vantry.Game;

/// <summary>The player is logged in to the channel.</summary>
public sealed class QuickYSEventArgs : PlainEvent<QuickYSEventArgs>;

/// <summary>The result of a payment in the channel.</summary>
public sealed class PaymentResultEventArgs : GameEvent<PaymentResultEventArgs>
{
    public string OrderId { get; private set; } = "";

    /// <summary>"" if the order is paid, otherwise <see cref="QuickSDKMgr.Cancelled"/> or "Fail".</summary>
    public string Failure { get; private set; } = "";

    public static PaymentResultEventArgs Create(string orderId, string failure)
    {
        var args = Acquire();
        args.OrderId = orderId;
        args.Failure = failure;
        return args;
    }
}

/// <summary>The channel from which the player has the game: the game's requests to it, and its answers.</summary>
public sealed partial class QuickSDKMgr : FrameworkComponent
{
    /// <summary>The failure of a payment that the player has cancelled.</summary>
    public const string Cancelled = "Cancal";

    private readonly DeviceChannel m_Channel;
    private Action? m_AfterLogin;

    public QuickSDKMgr() => m_Channel = new DeviceChannel(this);

    /// <summary>The player's account after the last login or change of account.</summary>
    public ChannelUser? quickUserInfo { get; private set; }

    public string? loginErrMsg { get; private set; }

    /// <summary>Whether the player is logged in. A later failure doesn't change this.</summary>
    public bool loginSuccess { get; private set; }

    public void Login() => m_Channel.Login();

    public void Logout()
    {
        Log.Info("注销账号");
        m_Channel.Logout();
    }

    /// <summary>Asks the player before the game ends, unless the channel does.</summary>
    public void Exit()
    {
        if (m_Channel.AsksBeforeExit)
        {
            ConfirmExit();
            return;
        }

        GameEntry.UI.OpenDialog(
            new DialogParams
            {
                Mode = DialogButtons.CancelConfirm,
                Title = Texts.Get("UI/LeaveIsland/Title"),
                Message = Texts.Get("UI/LeaveIsland/Ask"),
                ConfirmText = Texts.Get("UI/LeaveIsland/Leave"),
                OnClickConfirm = _ => ConfirmExit(),
            }
        );
    }

    public void ConfirmExit() => m_Channel.Exit();

    /// <summary>Starts a payment. The result comes with <see cref="PaymentResultEventArgs"/>.</summary>
    public void Pay(OrderInfo order) => m_Channel.Pay(order, ChannelRole.Payer);

    public void CreateRole() => m_Channel.Report("createRole", new ChannelRole());

    public void EnterGame() => m_Channel.Report("enterGame", new ChannelRole());

    public void UpdateRole(ChannelRole role) => m_Channel.Report("updateRole", role);

    /// <summary>Opens the customer service. This channel has none, so the one of the game is used.</summary>
    public void EnterYunKeFuCenter(ChannelRole role)
    {
        m_Channel.Report("customerService", role);
        GameEntry.ServiceLinkManager.OpenCustomerService();
    }

    public string UserId() => quickUserInfo?.Uid ?? "";

    public static string GetDeviceId() => AccountCtrl.DeviceId;

    /// <summary>
    /// Calls back once when the result of the login is known: with the token and the player's id in the channel, or with null and the reason
    /// for the failure.
    /// </summary>
    public void GetCode(Action<bool, string?, string> callback)
    {
        if (quickUserInfo == null && loginErrMsg == null)
        {
            m_AfterLogin += () => GetCode(callback);
            return;
        }

        Log.Info($"loginSuccess:{loginSuccess}");
        if (loginSuccess)
        {
            callback(arg1: true, quickUserInfo!.Token, quickUserInfo.Uid);
        }
        else
        {
            callback(arg1: false, null, loginErrMsg!);
        }
    }

    internal void onInitSuccess()
    {
        Login();
        RequestAllPermissionsAfterAgree();
        Log.Info($"当前设备唯一标识：{AccountCtrl.DeviceId}");
    }

    internal void onLoginSuccess(ChannelUser user)
    {
        quickUserInfo = user;
        loginSuccess = true;
        GameEntry.Event.Fire(this, QuickYSEventArgs.Create());
        GameEntry.AdvertisementMgr.Init();
        AnswerWaiting();
    }

    internal void onSwitchAccountSuccess(ChannelUser user) => quickUserInfo = user;

    internal void onLoginFailed(string message)
    {
        loginErrMsg = message;
        AnswerWaiting();
    }

    internal void onPaySuccess(OrderInfo order)
    {
        Log.Info("支付成功的回调");
        GameEntry.Event.Fire(this, PaymentResultEventArgs.Create(order.cpOrderID, ""));
    }

    internal void onPayFailed(OrderInfo order)
    {
        Log.Warning("支付失败的回调+++++" + order.extrasParams);
        GameEntry.Event.Fire(this, PaymentResultEventArgs.Create(order.cpOrderID, "Fail"));
    }

    internal void onPayCancel(OrderInfo order)
    {
        Log.Info("支付取消的回调+++++" + order.extrasParams);
        GameEntry.Event.Fire(this, PaymentResultEventArgs.Create(order.cpOrderID, Cancelled));
    }

    internal void onLogoutSuccess() => GameEntry.Shutdown(ShutdownType.Quit);

    internal void onExitSuccess()
    {
        Log.Info("SDK退出的回调");
        GameEntry.Shutdown(ShutdownType.Quit);
    }

    protected override void OnStart() => m_Channel.Init();

    private void AnswerWaiting()
    {
        var waiting = m_AfterLogin;
        m_AfterLogin = null;
        waiting?.Invoke();
    }
}
