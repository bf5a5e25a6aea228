using GameExpand;
using User;

namespace Vantry.Game;

/// <summary>What the form about the monthly card is told.</summary>
/// <param name="IsLose">The card has run out, and its rights with it.</param>
/// <param name="AdBtnClickAction">What the advert's button does.</param>
public sealed record MonthCardExpirationFormParam(bool IsLose, int SubscribeCardType, bool IsShowAdBtn, Action? AdBtnClickAction);

/// <summary>Asks players to watch an advert for something, and knows whose daily gift is still there.</summary>
public sealed class AdMgr : FrameworkComponent
{
    private const int c_NoAdverts = 230006, c_MonthCard = 10002;
    private const uint c_Watchable = 1;
    private readonly Dictionary<int, uint> m_AdServerDataDits = [];

    /// <summary>Shows adverts in place of the real ones, where somebody works on the game.</summary>
    public IAdvertising? m_AdAdapter { get; set; }

    /// <summary>Plays an advert, unless the player needn't see any. Once a day the monthly card is offered first.</summary>
    /// <param name="tag">Who asks.</param>
    /// <param name="callback">Hears whether the advert pays; nothing when the player turns away from the monthly card.</param>
    public void ShowRewardedVideo(string tag, Action<bool> callback)
    {
        Log.Info($"Advert: {tag}");
        if (UserDataManager.Instance.GetRightsInfoIsUnLock((RightsType.ExemptADs, 0)))
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(c_NoAdverts);
            callback(true);
            return;
        }
        if (CanShowRewardedVideo())
        {
            m_AdAdapter!.ShowRewardedVideo(tag, callback);
            return;
        }
        int now = (int)TimeUtility.GetClientEpochTimestamp();
        if (TimeUtility.IntervalDay(SettingManager.DailyAdCheckTime, now) < 1 || GuideManager.Instance.closeGuide
            || !FunctionUnlockMgr.Instance.IsMeetUnlockCondition(GameFunctionType.MonthCard))
        {
            GameEntry.AdvertisementMgr.LoadAd(callback);
            return;
        }
        SettingManager.DailyAdCheckTime = now;
        GameEntry.UI.OpenUIForm(UIFormId.MonthCardExpirationForm,
            new MonthCardExpirationFormParam(false, c_MonthCard, true, () => GameEntry.AdvertisementMgr.LoadAd(callback)));
    }

    public void OnInit() => m_AdAdapter?.EnableRewardedVideo();
    public bool CanShowRewardedVideo() => m_AdAdapter?.CanShowRewardedVideo() == true;

    /// <summary>Whether today's gift of a place is still there.</summary>
    public bool CanPlayVideoByType(int type)
    {
        TryUpdateDailyServerAdsDataTime();
        return m_AdServerDataDits.GetValueOrDefault(type, c_Watchable) == c_Watchable;
    }

    /// <summary>Fetches the daily gift of a place, when its advert was watched.</summary>
    public void NotifyGET_ADV_REWARD(int type) =>
        Scope.Program.Claim(new C_GET_ADV_REWARD { Type = type }, (S_GET_ADV_REWARD reply) => SetVideoStatusByType(reply.Type));

    public void AdServerDataInit(List<ADV_LIST> list)
    {
        m_AdServerDataDits.Clear();
        list.ForEach(each => m_AdServerDataDits[each.Type] = each.Status ?? 0);
    }

    /// <summary>Today's gift of a place is taken.</summary>
    public void SetVideoStatusByType(int type) => m_AdServerDataDits[type] = 0;

    /// <summary>All gifts are there again.</summary>
    public void RefreshVideoStatus()
    {
        foreach (int type in m_AdServerDataDits.Keys)
        {
            m_AdServerDataDits[type] = c_Watchable;
        }
    }

    // What the login said is of the day of the login.
    private void TryUpdateDailyServerAdsDataTime()
    {
        int last = SettingManager.DailyRefreshServerAdsDataTime, now = (int)TimeUtility.GetClientEpochTimestamp();
        if (last != 0 && TimeUtility.IntervalDay(last, now) < 1)
        {
            return;
        }
        if (last != 0)
        {
            RefreshVideoStatus();
        }
        SettingManager.DailyRefreshServerAdsDataTime = now;
    }
}
