/*
 * Keeps the state of the daily advert reward and sends its requests. WatchAdvert reports a seen
 * video, and the new count comes back through the push handled in Init or through a refresh.
 * ReceiveReward claims once enough adverts are counted and stores the reply. Changes made by the
 * push or the claim fire AdsActivityUpdateEventArgs, which the page follows.
 */
using Activity;

namespace Vantry.Game;

internal sealed class AdsFeature : Feature
{
    public AdsFeature() => AddActivity(static () => new AdsActivity());
}

/// <summary>Fired when an advert was watched, or when the reward was taken.</summary>
public sealed class AdsActivityUpdateEventArgs : PlainEvent<AdsActivityUpdateEventArgs>;

/// <param name="Day">The row with today's reward.</param>
/// <param name="AdsNum">The adverts watched today.</param>
public sealed record AdsActivityInfo(int Day, int AdsNum, bool IsReceived) : ActivityInfoBase(0, 0)
{
    public static int RequiredAdverts => GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.AdsActivityCount;
    /// <summary>
    /// The cast keeps the fraction: 2 of 5 adverts give 0.4, where whole numbers would give 0. More
    /// adverts than required give a value above 1.
    /// </summary>
    public float Progress => (float)AdsNum / RequiredAdverts;
    public bool CanReceive => !IsReceived && AdsNum >= RequiredAdverts;
}

/// <summary>A daily reward for watching a number of adverts.</summary>
public sealed class AdsActivity()
    : ActivityBase<AdsActivityInfo, S_ACTIVITY_AD_INFO>(GameFunctionType.AdsActivity, static () => new C_ACTIVITY_AD_INFO())
{
    /// <summary>
    /// The Status with which a reply or a push marks today's reward as taken.
    /// </summary>
    private const int c_Taken = 1;

    public void WatchAdvert() =>
        GameEntry.AdMgr.ShowRewardedVideo(
            "AdsActivity",
            isSeen =>
            {
                ThinkingAnalyticsMgr.PlayAds("AdsActivity", 0, isSeen);
                if (isSeen)
                {
                    // The reply itself is ignored, so the count must not be expected to change
                    // here.
                    Scope.Ask(new C_ACTIVITY_WATCH_AD(), static (S_ACTIVITY_WATCH_AD _) => { }, () => Refresh(), AdMgr.RetryCheck);
                }
            }
        );

    public void ReceiveReward()
    {
        // Also catches info that isn't loaded yet, so buttons and gifts may call this in any
        // state.
        if (ActivityInfo is not { CanReceive: true } info)
        {
            TipsForm.ShowMessage(Texts.Get("Tips/NothingToTake"));
        }
        else if (
            !Scope.Claim(
                new C_ACTIVITY_AD_REWARD(),
                (S_ACTIVITY_AD_REWARD reply) =>
                {
                    // The number of adverts is carried over from the info checked above; the reply
                    // sets only the day and the taken state.
                    ActivityInfo = info with { Day = reply.Id, IsReceived = reply.Status == c_Taken };
                    OnChanged(AdsActivityUpdateEventArgs.Create());
                    ThinkingAnalyticsMgr.AdsActivityResult(reply.Id);
                }
            )
        )
        {
            // Claim returned false, so the player gets only a message and the info stays as it
            // was.
            TipsForm.ShowMessage(Texts.Get("Tips/RewardOnItsWay"));
        }
    }

    protected internal override void Init()
    {
        Scope.Handle<S_ACTIVITY_AD_INFO>(
            ProtoDef.ACTIVITY_AD_INFO_PUSH,
            push =>
            {
                // A push before the first info is dropped, since it would have no record to
                // update. Day is left as it is.
                if (ActivityInfo is { } info)
                {
                    ActivityInfo = info with { AdsNum = push.Count, IsReceived = push.Status == c_Taken };
                    OnChanged(AdsActivityUpdateEventArgs.Create());
                }
            }
        );
        Scope.Subscribe<RightsUpdateEventArgs>(e =>
        {
            if (IsUnlock && e.RightsType == RightsType.ExemptADs)
            {
                Refresh();
            }
        });
    }

    protected override AdsActivityInfo ParseInfo(S_ACTIVITY_AD_INFO reply) => new(reply.Id, reply.Count, reply.Status == c_Taken);

    protected override void RefreshRedDot()
    {
        var node = RedDot!.GetOrAddChild("Day");
        foreach (var row in GameEntry.ConfigTable.Tables.DTAdsActivity.DataList)
        {
            // Each row is written, not just today's, so that the dot of an earlier day goes out
            // when the day changes.
            node.GetOrAddChild($"{row.ID}").ChangeValue(row.ID == ActivityInfo!.Day && ActivityInfo.CanReceive ? 1 : 0);
        }
    }
}
