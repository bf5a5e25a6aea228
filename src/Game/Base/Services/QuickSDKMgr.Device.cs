namespace Vantry.Game;

// What channels know of the device and of themselves, and what else they may tell.
public partial class QuickSDKMgr
{
    /// <summary>The desktop's channel is part of the game.</summary>
    public static bool IsQuickSdkLoaded() => true;

    /// <summary>By which adverts know the device; this one has no such name.</summary>
    public static string Getoaid() => "";

    public string GetParentChannelType() => m_Channel.Name;

    /// <summary>What the channel was set up with; "" for what it doesn't know.</summary>
    public string GetConfigValue(string key) => m_Channel.Settings.GetValueOrDefault(key, "");

    /// <summary>Something that only some channels can do, by its number.</summary>
    public void CallFunction(int functionType) => m_Channel.Call(functionType);

    /// <summary>A desktop lets the game have what it needs without being asked.</summary>
    public void RequestAllPermissionsAfterAgree()
    {
    }

    internal void onInitFailed(string message)
    {
        Log.Error("初始化失败，重新初始化 " + message);
        m_Channel.Init();
    }

    internal void onSucceed(string message) => Log.Info("方法回调成功:" + message);

    internal void onFailed(string message)
    {
    }

    internal void onPrivaceAgree()
    {
    }

    internal void onPrivaceRefuse()
    {
        Log.Info("用户拒绝协议，退出应用");
        GameEntry.Shutdown(ShutdownType.Quit);
    }
}
