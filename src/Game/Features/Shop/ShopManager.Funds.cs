/*
 * Keeps the state of growth funds, which live in the labels of the mall. The description from the
 * server brings the funds; OpenFunds then unlocks steps as conditions are met, and a claim marks
 * rewards as taken once the reply names them. These changes are made directly in the shared reward
 * objects, so OnChanged has to follow before red dots and open pages show them.
 */
using Activity;

namespace Vantry.Game;

/// <summary>One step of a fund, with its free reward, if there is one, and its reward for buyers.</summary>
public sealed record FundItemModel(
    DRFundReward config,
    ACTIVITY_GROWTH_FUND_REWARD rewardInfo,
    ACTIVITY_GROWTH_FUND_REWARD? freeRewardInfo,
    bool isPay
);

// Growth funds.
public sealed partial class ShopManager
{
    /// <summary>
    /// Labels without a fund yield null here, which OfType drops.
    /// </summary>
    private IEnumerable<ACTIVITY_GROWTH_FUND> Funds =>
        m_Labels.Values.Select(static label => label.GrowthFund).OfType<ACTIVITY_GROWTH_FUND>();

    /// <summary>The fund of the label that is shown.</summary>
    public ACTIVITY_GROWTH_FUND? CurrentFund => m_Labels.GetValueOrDefault(CurrentTab)?.GrowthFund;

    public static bool isFundPurchased(ACTIVITY_GROWTH_FUND fund) => fund.Product.BuyCount > 0;

    private static bool HasGift(ACTIVITY_GROWTH_FUND fund) =>
        fund.FreeRewardList.Concat(fund.FundRewardList).Any(static reward => reward.Status == FundRewardState.Ready);

    /// <summary>
    /// The buyers' list decides which steps appear and in which order. A free reward is matched by
    /// RewardId and stays null if there is none. Without a fund on the current tab the list is
    /// empty.
    /// </summary>
    public List<FundItemModel> GetLevelFundData() =>
        CurrentFund is not { } fund
            ? []
            :
            [
                .. fund.FundRewardList.Select(reward => new FundItemModel(
                    Tables.DTFundReward[reward.RewardId],
                    reward,
                    fund.FreeRewardList.FirstOrDefault(free => free.RewardId == reward.RewardId),
                    isFundPurchased(fund)
                )),
            ];

    /// <summary>Takes all rewards of a fund that are ready.</summary>
    public void C_ACTIVITY_GET_GROWTH_FUND_REWARD(int fundId) =>
        Scope.Claim(
            new C_ACTIVITY_GET_GROWTH_FUND_REWARD { FundId = fundId },
            (S_ACTIVITY_GET_GROWTH_FUND_REWARD reply) =>
            {
                foreach (var fund in Funds.Where(fund => fund.FundId == reply.FundId))
                {
                    // Each list is checked against its own ids. If the reply has 3 in
                    // FreeRewardIds only, the buyers' reward with id 3 keeps its status.
                    foreach (
                        var reward in fund
                            .FreeRewardList.Where(reward => reply.FreeRewardIds.Contains(reward.RewardId))
                            .Concat(fund.FundRewardList.Where(reward => reply.FundRewardIds.Contains(reward.RewardId)))
                    )
                    {
                        reward.Status = FundRewardState.Taken;
                    }
                }

                OnChanged();
            }
        );

    private void OpenFunds()
    {
        foreach (var fund in Funds)
        {
            Unlock(fund.FreeRewardList, canTake: true);
            Unlock(fund.FundRewardList, isFundPurchased(fund));
        }

        // A reward is unlocked once and skipped afterwards. Without a purchase it keeps its
        // status, so buying later has no effect here; DeLiveer requests the mall anew for fund
        // packs instead.
        static void Unlock(IEnumerable<ACTIVITY_GROWTH_FUND_REWARD> rewards, bool canTake)
        {
            foreach (var reward in rewards.Where(static reward => !reward.IsUnLock))
            {
                if (ConditionMgr.Instance.IsMeetCondition(Tables.DTFundReward[reward.RewardId].UnlockConditions[0]))
                {
                    reward.IsUnLock = true;
                    reward.Status = canTake ? FundRewardState.Ready : reward.Status;
                }
            }
        }
    }
}
