namespace Vantry.Game;

/// <summary>Loads and shows adverts, one at a time, and reports whether the player is rewarded.</summary>
public sealed class AdvertisementMgr : FrameworkComponent
{
    private Action<bool>? ad_callback;

    // Waits for the connection if it was broken when the player had earned a reward.
    private Scope? m_Reconnection;

    /// <summary>Null before the login to the channel.</summary>
    public RewardVideoAdScript? playAd { get; private set; }

    /// <summary>Called at each login to the channel.</summary>
    public void Init() => playAd = new RewardVideoAdScript(AppInfoRes.Read().data);

    public void LoadAd(Action<bool> callback)
    {
        if (playAd == null || m_Reconnection != null)
        {
            // A reward is still waiting for the connection, and must not be replaced.
            callback(false);
            return;
        }

        ad_callback = callback;
        playAd.loadAction();
    }

    public void PlayAd() => playAd!.playAction();

    /// <summary>Called at the end of an advert, with whether the player is rewarded.</summary>
    public void OnAdListener(bool IsPlay)
    {
        if (m_Reconnection != null)
        {
            return;
        }

        if (IsPlay && !GameEntry.WebSocket.IsConnected)
        {
            m_Reconnection = new Scope(nameof(AdvertisementMgr));
            m_Reconnection.Subscribe<WebSocketConnectSuccessEventArgs>(_ => OnReStartSocket());
            return;
        }

        var callback = ad_callback;
        ad_callback = null;
        callback?.Invoke(IsPlay);
    }

    private void OnReStartSocket()
    {
        m_Reconnection?.End();
        m_Reconnection = null;
        OnAdListener(true);
    }
}
