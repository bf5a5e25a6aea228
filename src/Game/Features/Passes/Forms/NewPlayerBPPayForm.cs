/*
 * Supplies PassPayForm with the newcomer's offers, taking prizes and benefits from config tables
 * and only the owned tier and the end time from the player's pass data.
 */
namespace Vantry.Game;

/// <summary>Sells the newcomer's pass.</summary>
public sealed class NewPlayerBPPayForm : PassPayForm
{
    protected override (int Paid, int Luxury, int PriceDiff) Products =>
        (Product.NewcomerPass, Product.NewcomerPassInGold, Product.NewcomerToGold);
    /// <summary>
    /// Without pass data the player counts as owning the free tier, and EndAt below reads 0.
    /// </summary>
    protected override int Tier => Info?.BpNewPayType ?? PassRules.Free;
    /// <summary>
    /// Joins the reward groups of all levels first and resolves them in a single call, instead of
    /// level by level.
    /// </summary>
    protected override IEnumerable<CommonRewardInfo> Rewards =>
        RewardInfoManager.GetRewardInfoByRewardGroupIdList(Tables.DTNewBPPack.DataList.SelectMany(static row => row.FundReward));
    protected override (int Show, IEnumerable<string> Rights) PaidOffer =>
        (Tables.DTGlobalConstant.Data.BPPackShowReward, Tables.DTGlobalConstant.Data.BPPackWelfareList);
    protected override (int Show, IEnumerable<string> Rights, List<CommonRewardInfo>? Extras) LuxuryOffer =>
        (Tables.DTGlobalConstant.Data.DeluxeBPPackShowReward, Tables.DTGlobalConstant.Data.DeluxeBPPackWelfareList, null);
    protected override long EndAt => Info?.BpNewEndAt ?? 0;

    private static ACTIVITY_BP_NEW_INFO? Info => BattlePassMgr.Instance.NewBPData;
    private static Tables Tables => GameEntry.ConfigTable.Tables;
}
