using GameExpand;
using User;

namespace Vantry.Game;

/// <summary>Data for the form about the monthly card.</summary>
/// <param name="IsLose">Whether the card has expired.</param>
/// <param name="AdBtnClickAction">Called when the player prefers the advert.</param>
public sealed record MonthCardExpirationFormParam(bool IsLose, int SubscribeCardType, bool IsShowAdBtn, Action? AdBtnClickAction);

/// <summary>Shows adverts for which the player gets something, and knows which daily gifts are still available.</summary>
public sealed class AdMgr : FrameworkComponent
{
    /// <summary>The picture on all buttons that begin an advert.</summary>
    public const string Sign = "MainUI/Function/AdsActivity";

    private readonly Dictionary<int, uint> m_AdServerDataDits = [];

    /// <summary>Replaces the real adverts during development; null otherwise.</summary>
    public IAdvertising? m_AdAdapter { get; set; }

    /// <summary>
    /// How to send a request that an advert pays for. It is repeated after a reconnection, because the server accepts each advert only once. For players who
    /// don't have to watch adverts it isn't repeated, because they could get the reward twice.
    /// </summary>
    public static ProtoCheckType RetryCheck => IsExempt ? ProtoCheckType.None : ProtoCheckType.Retry;

    private static bool IsExempt => UserDataManager.Instance.GetRightsInfoIsUnLock((RightsType.ExemptADs, 0));

    /// <summary>Shows an advert, unless the player has the right to skip them. Once a day the monthly card is offered first.</summary>
    /// <param name="tag">The place in the game that shows the advert.</param>
    /// <param name="callback">Gets whether the player is rewarded. Not called if the player closes the offer of the monthly card.</param>
    public void ShowRewardedVideo(string tag, Action<bool> callback)
    {
        Log.Info($"Advert: {tag}");
        if (IsExempt)
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.NoAdverts);
            callback(true);
            return;
        }

        if (CanShowRewardedVideo())
        {
            m_AdAdapter!.ShowRewardedVideo(tag, callback);
            return;
        }

        int now = (int)TimeUtility.GetClientEpochTimestamp();
        if (
            TimeUtility.IntervalDay(SettingManager.DailyAdCheckTime, now) < 1
            || Guides.Instance.closeGuide
            || !FunctionUnlockMgr.Instance.IsMeetUnlockCondition(GameFunctionType.MonthCard)
        )
        {
            GameEntry.AdvertisementMgr.LoadAd(callback);
            return;
        }

        SettingManager.DailyAdCheckTime = now;
        GameEntry.UI.OpenUIForm(
            UIFormId.MonthCardExpirationForm,
            new MonthCardExpirationFormParam(
                IsLose: false,
                Card.WindowSeat,
                IsShowAdBtn: true,
                () => GameEntry.AdvertisementMgr.LoadAd(callback)
            )
        );
    }

    public void OnInit() => m_AdAdapter?.EnableRewardedVideo();

    public bool CanShowRewardedVideo() => m_AdAdapter?.CanShowRewardedVideo() == true;

    /// <summary>Whether the daily gift for an advert is still available.</summary>
    public bool CanPlayVideoByType(int type)
    {
        TryUpdateDailyServerAdsDataTime();
        return m_AdServerDataDits.GetValueOrDefault(type, AdvertGiftState.Available) == AdvertGiftState.Available;
    }

    /// <summary>Claims the daily gift after its advert.</summary>
    public void NotifyGET_ADV_REWARD(int type) =>
        Scope.Program.Claim(
            new C_GET_ADV_REWARD { Type = type },
            (S_GET_ADV_REWARD reply) => SetVideoStatusByType(reply.Type),
            check: ProtoCheckType.Retry
        );

    public void AdServerDataInit(List<ADV_LIST> list)
    {
        m_AdServerDataDits.Clear();
        list.ForEach(gift => m_AdServerDataDits[gift.Type] = gift.Status ?? 0);
        SettingManager.DailyRefreshServerAdsDataTime = (int)TimeUtility.GetClientEpochTimestamp();
    }

    /// <summary>Marks a daily gift as claimed.</summary>
    public void SetVideoStatusByType(int type) => m_AdServerDataDits[type] = AdvertGiftState.Taken;

    /// <summary>Makes all daily gifts available again.</summary>
    public void RefreshVideoStatus()
    {
        foreach (int type in m_AdServerDataDits.Keys)
        {
            m_AdServerDataDits[type] = AdvertGiftState.Available;
        }
    }

    // The data of the login are only valid on that day.
    private void TryUpdateDailyServerAdsDataTime()
    {
        if (TimeUtility.IsNewDayFromOldTime(SettingManager.DailyRefreshServerAdsDataTime))
        {
            RefreshVideoStatus();
            SettingManager.DailyRefreshServerAdsDataTime = (int)TimeUtility.GetClientEpochTimestamp();
        }
    }
}
