namespace Vantry.Game;

/// <summary>The channel has logged the player in.</summary>
public sealed class QuickYSEventArgs : GameEvent<QuickYSEventArgs>
{
    public static QuickYSEventArgs Create() => Take();
}

/// <summary>What became of a payment in the channel.</summary>
public sealed class PaymentResultEventArgs : GameEvent<PaymentResultEventArgs>
{
    public string OrderId { get; private set; } = "";

    /// <summary>"" when it is paid, "Cancal" or "Fail".</summary>
    public string Failure { get; private set; } = "";

    public static PaymentResultEventArgs Create(string orderId, string failure)
    {
        var args = Take();
        (args.OrderId, args.Failure) = (orderId, failure);
        return args;
    }
}

/// <summary>The channel through which the game came to the player: what the game asks of it, and what it answers.</summary>
public sealed partial class QuickSDKMgr : FrameworkComponent
{
    private readonly DeviceChannel m_Channel;
    private Action? m_AfterLogin;

    public QuickSDKMgr() => m_Channel = new DeviceChannel(this);

    /// <summary>Of the last successful login, or change of account.</summary>
    public ChannelUser? quickUserInfo { get; private set; }

    public string? loginErrMsg { get; private set; }

    /// <summary>A later failure doesn't end a login.</summary>
    public bool loginSuccess { get; private set; }

    public void Login() => m_Channel.Login();

    public void Logout()
    {
        Log.Info("注销账号");
        m_Channel.Logout();
    }

    /// <summary>Asks whether the player really wants to leave. Some channels ask that themselves.</summary>
    public void Exit()
    {
        if (m_Channel.AsksBeforeExit)
        {
            ConfirmExit();
            return;
        }
        GameEntry.UI.OpenDialog(new DialogParams
        {
            Mode = 2, ContentMode = 1, Title = Texts.Say("离开小岛"), Message = Texts.Say("要休息一下吗？岛上的一切都会等你回来。"),
            ConfirmText = Texts.Say("离开"), OnClickConfirm = _ => ConfirmExit()
        });
    }

    public void ConfirmExit() => m_Channel.Exit();

    /// <summary>Lets the player pay. The order's answer comes with <see cref="PaymentResultEventArgs"/>.</summary>
    public void Pay(OrderInfo order) => m_Channel.Pay(order, ChannelRole.Payer);

    public void CreateRole() => m_Channel.Report("createRole", new ChannelRole());
    public void EnterGame() => m_Channel.Report("enterGame", new ChannelRole());
    public void UpdateRole(ChannelRole role) => m_Channel.Report("updateRole", role);

    /// <summary>The channel's own people who help; here they are the game's.</summary>
    public void EnterYunKeFuCenter(ChannelRole role)
    {
        m_Channel.Report("customerService", role);
        GameEntry.ServiceLinkManager.OpenCustomerService();
    }

    public string UserId() => quickUserInfo?.Uid ?? "";
    public static string GetDeviceId() => AccountCtrl.DeviceId;

    /// <summary>
    /// Tells once how the login ended, as soon as it has: whether the player is logged in, and either the token and the channel's name of
    /// the player or the reason.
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
            callback(true, quickUserInfo!.Token, quickUserInfo.Uid);
        }
        else
        {
            callback(false, null, loginErrMsg!);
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
        (quickUserInfo, loginSuccess) = (user, true);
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
        GameEntry.Event.Fire(this, PaymentResultEventArgs.Create(order.cpOrderID, "Cancal"));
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
