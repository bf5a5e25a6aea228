namespace Vantry.Game;

// Data about the device and the channel, and special functions of the channel.
public partial class QuickSDKMgr
{
    /// <summary>Always true, because the desktop's channel is part of the game.</summary>
    public static bool IsQuickSdkLoaded() => true;

    /// <summary>The device's id for adverts. This device has none.</summary>
    public static string Getoaid() => "";

    public string GetParentChannelType() => m_Channel.Name;

    /// <summary>A setting of the channel; "" if it is unknown.</summary>
    public string GetConfigValue(string key) => m_Channel.Settings.GetValueOrDefault(key, "");

    /// <summary>Calls a special function of the channel by its number.</summary>
    public void CallFunction(int functionType) => m_Channel.Call(functionType);

    /// <summary>Empty, because a desktop program needs no permissions.</summary>
    public void RequestAllPermissionsAfterAgree() { }

    internal void onInitFailed(string message)
    {
        Log.Error("初始化失败，重新初始化 " + message);
        m_Channel.Init();
    }

    internal void onSucceed(string message) => Log.Info("方法回调成功:" + message);

    internal void onFailed(string message) { }

    internal void onPrivaceAgree() { }

    internal void onPrivaceRefuse()
    {
        Log.Info("用户拒绝协议，退出应用");
        GameEntry.Shutdown(ShutdownType.Quit);
    }
}
