namespace Vantry.Game;

/// <summary>Loads and plays adverts, one at a time, and tells whoever asked for one whether it pays.</summary>
public sealed class AdvertisementMgr : FrameworkComponent
{
    private Action<bool>? ad_callback;

    // Waits for the connection while an advert has paid that nobody could be told of.
    private Scope? m_Reconnection;

    /// <summary>None before the player is logged in to the channel.</summary>
    public RewardVideoAdScript? playAd { get; private set; }

    /// <summary>At every login to the channel.</summary>
    public void Init() => playAd = new RewardVideoAdScript(AppInfoRes.Read().data);

    public void LoadAd(Action<bool> callback)
    {
        if (playAd == null || m_Reconnection != null)
        {
            // What was earned isn't given up for another advert.
            callback(false);
            return;
        }
        ad_callback = callback;
        playAd.loadAction();
    }

    public void PlayAd() => playAd!.playAction();

    /// <summary>The advert pays, or has ended without paying.</summary>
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
