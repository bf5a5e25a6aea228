/*
 * Takes one placement's advert from request to result. A successful load leads through OnAdLoad
 * and AdvertisementMgr straight to playback, and an error, reward, close or skip goes to
 * AdvertisementMgr.OnAdListener, which holds the caller's callback.
 */
namespace Vantry.Game;

/// <summary>Loads and shows the advert of a placement, and handles its events.</summary>
public sealed class RewardVideoAdScript
{
    private const int c_RewardedVideo = 1;
    private readonly string _adSlotId;
    private readonly RewardVideoAd m_Ad;

    public RewardVideoAdScript(AppInfo appInfo)
    {
        // The last match wins: of two type 1 slots with bidType 0, the second is used. Without a
        // match the id is "".
        _adSlotId =
            appInfo.slotIds.FindLast(static slot => slot is { adSlotId: not null, adType: c_RewardedVideo, bidType: 0 })?.adSlotId ?? "";
        m_Ad = new RewardVideoAd(_adSlotId, this);
        RewardVideoAd.Start(appInfo);
    }

    public void loadAction()
    {
        Log.Info("开始加载广告");
        m_Ad.Load();
    }

    public void playAction()
    {
        Log.Info("开始播放广告");
        m_Ad.Show();
    }

    internal void OnAdLoad() => GameEntry.AdvertisementMgr.PlayAd();

    internal void OnAdError(string message)
    {
        Log.Warning($"OnAdError {_adSlotId}: {message}");
        TipsForm.ShowMessage(Texts.Get("Advert/None"));
        GameEntry.AdvertisementMgr.OnAdListener(false);
        ThinkingAnalyticsMgr.AdsResult(_adSlotId, "fail");
    }

    internal void OnAdReward()
    {
        GameEntry.AdvertisementMgr.OnAdListener(true);
        ThinkingAnalyticsMgr.AdsResult(_adSlotId, "succeed");
        GravityEngineManager.LookAdShow();
    }

    /// <summary>
    /// Must follow OnAdReward, which has already used up the callback or, while disconnected, makes
    /// OnAdListener ignore this false. In the opposite order the reward would be lost.
    /// </summary>
    internal void OnAdClose()
    {
        GameEntry.AdvertisementMgr.OnAdListener(false);
        ThinkingAnalyticsMgr.AdsResult(_adSlotId, "fail");
    }

    internal void OnSkippedVideo()
    {
        GameEntry.AdvertisementMgr.OnAdListener(false);
        ThinkingAnalyticsMgr.AdsResult(_adSlotId, "skip");
    }
}
