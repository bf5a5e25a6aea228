namespace Vantry.Game;

/// <summary>A player as the channel knows him; the token proves him.</summary>
public sealed record ChannelUser(string Uid, string UserName, string Token);

/// <summary>The channel has logged the player in.</summary>
public sealed class QuickYSEventArgs : GameEvent<QuickYSEventArgs>
{
    public static QuickYSEventArgs Create() => Take();
}

/// <summary>The channel through which the game came to the player: what the game asks of it, and what it answers.</summary>
public sealed class QuickSDKMgr : FrameworkComponent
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

    public string UserId() => quickUserInfo?.Uid ?? "";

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

    internal void onLogoutSuccess() => GameEntry.Shutdown(ShutdownType.Quit);

    protected override void OnStart() => m_Channel.Init();

    private void AnswerWaiting()
    {
        var waiting = m_AfterLogin;
        m_AfterLogin = null;
        waiting?.Invoke();
    }
}
