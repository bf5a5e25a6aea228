/*
 * Keeps the state of the lottery drums and sends the draws. ParseInfo turns the server's data into
 * ActivityInfo and rebuilds ActivityPoolDetails through OddsOf, so both lists have the same order
 * and one index fits both. A draw updates its gear inside ActivityInfo in place instead of loading
 * everything again. RefreshRedDot derives the marks from this state: one for a period not yet
 * seen, and one for each gear with draws left.
 */
using Activity;
using CommonMap;

namespace Vantry.Game;

internal sealed class DrumsFeature : Feature
{
    public DrumsFeature() => AddActivity(static () => new CumulativeRechargeActivity());
}

/// <param name="LotteryInfo">The data of each drum.</param>
public sealed record CumulativeRechargeInfo(
    int StartTime,
    int EndTime,
    int TodayRechargeTotal,
    IReadOnlyList<RECHARGE_LOTTERY_INFO> LotteryInfo
) : ActivityInfoBase(StartTime, EndTime);

/// <summary>Lottery drums whose draws are earned with today's purchases.</summary>
public sealed class CumulativeRechargeActivity()
    : ActivityBase<CumulativeRechargeInfo, S_ACTIVITY_RECHARGE_LOTTERY_INFO>(
        GameFunctionType.CumulativeRecharge,
        static () => new C_ACTIVITY_RECHARGE_LOTTERY_INFO()
    )
{
    private const string c_UnlockDot = "Unlock";

    /// <summary>The rules and odds of each drum.</summary>
    public List<PoolDetails> ActivityPoolDetails { get; private set; } = [];

    /// <summary>Called when the player has opened the page, to remove the mark of a new activity.</summary>
    public void SetSeen()
    {
        // Max keeps the stored time from moving back when the clock does. RefreshRedDot compares
        // it with StartTime, so a later period raises the mark again.
        SettingManager.CumulativeRechargeStartTime = Math.Max(
            SettingManager.CumulativeRechargeStartTime,
            (int)TimeUtility.GetClientEpochTimestamp()
        );
        RedDot?.GetOrAddChild(c_UnlockDot).ChangeValue(0);
    }

    /// <param name="onDrawn">Called with the prize, which the player has received but not seen yet.</param>
    public void C_ACTIVITY_RECHARGE_LOTTERY_LOTTERY(int GearId, Action<S_ACTIVITY_RECHARGE_LOTTERY_LOTTERY> onDrawn) =>
        Scope.Claim(
            new C_ACTIVITY_RECHARGE_LOTTERY_LOTTERY { GearId = GearId },
            (S_ACTIVITY_RECHARGE_LOTTERY_LOTTERY reply) =>
            {
                foreach (var gear in ActivityInfo!.LotteryInfo.Where(gear => gear.GearId == reply.GearId))
                {
                    // These objects are the ones that the page reads through ActivityInfo, so it
                    // finds the new counts without another request.
                    gear.RemainingAttempts = reply.RemainingAttempts;
                    gear.GrandPrizeCount = reply.GrandPrizeCount;
                    gear.UsageCount = reply.UsageCount;
                    // RewardId counts from 1, so a RewardId of 3 is RewardData[2].
                    ThinkingAnalyticsMgr.RechargeCardResult(gear.RewardData[reply.RewardId - 1].ItemId);
                }

                // This comes before OnChanged because the page's callback sets m_IsTurning, which
                // makes a refresh wait until the drum has stopped.
                onDrawn(reply);
                OnChanged();
            },
            isShown: false
        );

    protected internal override void Init()
    {
        Scope.Handle<S_ACTIVITY_RECHARGE_LOTTERY_INFO>(
            ProtoDef.ACTIVITY_RECHARGE_LOTTERY_INFO_PUSH,
            push =>
            {
                if (IsUnlock)
                {
                    ActivityInfo = ParseInfo(push);
                    OnChanged();
                }
            }
        );
    }

    protected override CumulativeRechargeInfo? ParseInfo(S_ACTIVITY_RECHARGE_LOTTERY_INFO reply)
    {
        ActivityPoolDetails = [.. reply.LotteryInfo.Select(OddsOf)];
        // An EndAt of 0 stands for no period, and the result is then null.
        return reply.EndAt == 0
            ? null
            : new CumulativeRechargeInfo(reply.StartAt, reply.EndAt, reply.TodayRechargeTotal, reply.LotteryInfo);
    }

    protected override void RefreshRedDot()
    {
        RedDot!.GetOrAddChild(c_UnlockDot).ChangeValue(SettingManager.CumulativeRechargeStartTime < ActivityInfo!.StartTime ? 1 : 0);
        foreach (var gear in ActivityInfo.LotteryInfo)
        {
            // The child is named after GearId, and CumulativeRechargeView attaches the dot of each
            // tab by the same name.
            RedDot.GetOrAddChild($"{gear.GearId}").ChangeValue(gear.RemainingAttempts > 0 ? 1 : 0);
        }
    }

    // A prize's chance is that of its group times its own within the group.
    private static PoolDetails OddsOf(RECHARGE_LOTTERY_INFO gear)
    {
        // Decimal keeps the divisions in PercentOf from being cut to whole numbers. A group id
        // that occurs twice would make ToDictionary throw.
        var groupWeights = RewardText
            .Parse(gear.WeightGroup, '|')
            .ToDictionary(static group => group.Id, static group => (decimal)group.Count);
        var prizeWeights = gear
            .RewardData.GroupBy(static prize => prize.WeightGroupId)
            .ToDictionary(static group => group.Key, static group => group.Sum(static prize => (decimal)prize.ItemWeight));

        // For a prize of weight 20 in a group whose prizes add up to 50, where the group weighs 30
        // of 100, this is 100 * 20 / 50 * 30 / 100 = 12 percent. A group that WeightGroup doesn't
        // list counts as 0.
        float PercentOf(RECHARGE_LOTTERY_REWARD_INFO prize) =>
            (float)(
                100
                * prize.ItemWeight
                / prizeWeights[prize.WeightGroupId]
                * groupWeights.GetValueOrDefault(prize.WeightGroupId)
                / groupWeights.Values.Sum()
            );

        // GroupBy keeps the order of its input, so sorting by m_ItemGaiLv beforehand leaves each
        // quality's list in ascending order. The qualities themselves are added from the highest
        // down.
        return new PoolDetails
        {
            DetailsCount = 3,
            LocalText = "UI/CuRechargeHelp/Title",
            LocalContentText = "UI/CuRechargeHelp/Content",
            Toggles1Name = "UI/CuRechargeHelp",
            Toggles2Name = "UI/CuRechargeOdds",
            IsOpenTog = true,
            QualityDic = gear
                .RewardData.Select(prize => new ItemWeightList(prize.ItemId, PercentOf(prize), prize.ItemCount))
                .OrderBy(static prize => prize.m_ItemGaiLv)
                .GroupBy(static prize => GameEntry.ConfigTable.Tables.GetItemQuality(prize.ItemID))
                .OrderByDescending(static quality => quality.Key)
                .ToDictionary(static quality => quality.Key, static quality => quality.ToList()),
        };
    }
}
