/*
 * Offers growth funds, shows their steps and hands out the gifts. A pack's ID is that of its
 * product, while its FundID links it to the steps in DTFundReward. A step can have a free and a
 * paid side, and the flag isPaid picks the gifts and the list of claimed steps for one of them.
 * Describe and Claim both rely on IsReady, so what is shown as ready is what a claim gives.
 */
using Activity;
using Google.Protobuf.Collections;

namespace Vantry.Server;

/// <summary>Growth funds. They are bought once, and reward each step that the player reaches. Some have small rewards for those who didn't buy them.</summary>
internal sealed class Funds : Feature
{
    public Funds()
    {
        // A product without a row in DTFundPack gives null here, which isn't true, so it isn't
        // offered.
        AddProducts(
            ProductType.FundPack,
            static (player, product) =>
                Conditions.IsOpen(player, GameFunctionType.Fund)
                && World
                    .Tables.DTFundPack.GetOrDefault(product.ID)
                    ?.UnlockCondition.TrueForAll(condition => Conditions.IsMet(player, condition)) == true
        );
        OnCommand<C_ACTIVITY_GET_GROWTH_FUND_REWARD, S_ACTIVITY_GET_GROWTH_FUND_REWARD>(Claim, GameFunctionType.Fund);
    }

    /// <summary>
    /// The free list leaves out steps without free gifts; the paid list has all steps, whether or
    /// not the fund was bought.
    /// </summary>
    public static ACTIVITY_GROWTH_FUND Describe(Player player, DRFundPack fund) =>
        new()
        {
            Product = Purchases.Describe(player, World.Tables.DTProduct[fund.ID]),
            FundId = fund.FundID,
            FreeRewardList =
            {
                StepsOf(fund.FundID).Where(static row => row.FreeRewardType.Count > 0).Select(row => Describe(player, row, isPaid: false)),
            },
            FundRewardList = { StepsOf(fund.FundID).Select(row => Describe(player, row, isPaid: true)) },
        };

    private static IEnumerable<DRFundReward> StepsOf(int fund) => World.Tables.DTFundReward.DataList.Where(row => row.FundID == fund);

    private static bool IsReached(Player player, DRFundReward row) => Conditions.IsMet(player, row.UnlockConditions.FirstOrDefault());

    /// <summary>
    /// Several packs may share one FundID, and buying one of them is enough.
    /// </summary>
    private static bool IsBought(Player player, int fund) =>
        World.Tables.DTFundPack.DataList.Any(row => row.FundID == fund && Purchases.CountOf(player, World.Tables.DTProduct[row.ID]) > 0);

    /// <summary>
    /// Holds the ids of claimed steps. Claim adds to the list returned here, so it must be the
    /// stored one and not a copy.
    /// </summary>
    private static RepeatedField<int> TakenOf(Player player, bool isPaid) =>
        isPaid ? player.Get<FundsData>().Paid : player.Get<FundsData>().Free;

    /// <summary>
    /// A step without gifts on this side is never ready; otherwise a claim could succeed and give
    /// nothing.
    /// </summary>
    private static bool IsReady(Player player, DRFundReward row, bool isPaid) =>
        IsReached(player, row)
        && (!isPaid || IsBought(player, row.FundID))
        && GiftsOf(row, isPaid).Count > 0
        && !TakenOf(player, isPaid).Contains(row.ID);

    private static List<int> GiftsOf(DRFundReward row, bool isPaid) => isPaid ? row.FundReward : row.FreeRewardType;

    /// <summary>
    /// IsUnLock looks only at the step, not at the purchase: a paid step that was reached without
    /// buying the fund is unlocked, but Pending. Taken is tested first, because IsReady is false
    /// for claimed steps too.
    /// </summary>
    private static ACTIVITY_GROWTH_FUND_REWARD Describe(Player player, DRFundReward row, bool isPaid) =>
        new()
        {
            RewardId = row.ID,
            IsUnLock = IsReached(player, row),
            RewardItem = { GiftsOf(row, isPaid).Select(static group => $"{group}") },
            Status =
                TakenOf(player, isPaid).Contains(row.ID) ? FundRewardState.Taken
                : IsReady(player, row, isPaid) ? FundRewardState.Ready
                : FundRewardState.Pending,
        };

    // Gives all rewards that were reached and not claimed.
    private static S_ACTIVITY_GET_GROWTH_FUND_REWARD Claim(Player player, C_ACTIVITY_GET_GROWTH_FUND_REWARD request)
    {
        var reply = new S_ACTIVITY_GET_GROWTH_FUND_REWARD { FundId = request.FundId, Resource = new RESOURCE() };
        foreach (var (isPaid, ids) in new[] { (false, reply.FreeRewardIds), (true, reply.FundRewardIds) })
        {
            // The array fixes the ready steps before gifts are given, so the gifts and marks of
            // this pass can't change which steps it handles.
            foreach (var row in StepsOf(request.FundId).Where(row => IsReady(player, row, isPaid)).ToArray())
            {
                GiftsOf(row, isPaid).ForEach(group => player.Give(group, 1, reply.Resource));
                TakenOf(player, isPaid).Add(row.ID);
                ids.Add(row.ID);
            }
        }

        // Checked after the loops, which is harmless: if both lists are empty, nothing was given
        // or marked. A fund id without steps ends here too.
        Refused.Unless(
            reply.FreeRewardIds.Count + reply.FundRewardIds.Count > 0,
            Refusal.NotNow,
            $"Fund {request.FundId} has no reward that was reached and not claimed."
        );
        return reply;
    }
}
