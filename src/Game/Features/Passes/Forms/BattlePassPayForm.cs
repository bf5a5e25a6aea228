/*
 * Supplies PassPayForm with the season's offers: product ids, prize previews and benefit texts all
 * come from the current season data, and benefit lists arrive as one text split at each bar.
 */
using Activity;

namespace Vantry.Game;

/// <summary>Sells the season's pass.</summary>
public sealed class BattlePassPayForm : PassPayForm
{
    protected override (int Paid, int Luxury, int PriceDiff) Products =>
        (Season.Bp1UpgradePackId, Season.Bp1LuxuryPackId, Season.Bp1PriceDiffPackId);
    protected override int Tier => Season.Bp1PayType;
    /// <summary>
    /// Flattens the paid rewards of all levels into one sequence in level order. Equal items from
    /// different levels stay separate entries here.
    /// </summary>
    protected override IEnumerable<CommonRewardInfo> Rewards =>
        Season.Bp1RewardList.SelectMany(static row => RewardInfoManager.ParseRewardString(row.RewardPay));
    protected override (int Show, IEnumerable<string> Rights) PaidOffer =>
        (SeasonLook.IdOf(Season.Bp1UpgradePackShowReward), Season.Bp1UpgradePackWelfareText.Split('|'));
    protected override (int Show, IEnumerable<string> Rights, List<CommonRewardInfo>? Extras) LuxuryOffer =>
        (
            SeasonLook.IdOf(Season.Bp1LuxuryPackShowReward),
            Season.Bp1LuxuryPackWelfare.Split('|'),
            RewardInfoManager.ParseRewardString(Season.Bp1ExtraReward)
        );
    protected override long EndAt => Season.Bp1EndAt;

    private static ACTIVITY_BP1 Season => BattlePassMgr.Instance.BPData ?? new ACTIVITY_BP1();
}
