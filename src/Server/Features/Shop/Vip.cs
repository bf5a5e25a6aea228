/*
 * Derives a player's level from the money total in OrdersData and gives what belongs to it. The
 * level itself isn't stored: ReachedLevels works it out anew from the total, and LevelOf, the
 * packs, the gifts and the rights all build on it. VipData keeps only the levels whose gifts were
 * claimed and the day of the last daily gift. Since Orders adds to the total on delivery, a paid
 * order changes nothing here until it is delivered.
 */
using User;

namespace Vantry.Server;

/// <summary>The guest book: players who have paid more reach higher levels, with rights, gifts and a pack for each.</summary>
internal sealed class Vip : Feature
{
    public Vip()
    {
        OnLogin(
            static (player, info) =>
            {
                info.VipLevel = LevelOf(player);
                // True if the daily gift was already claimed, that is, while the day of the last
                // claim isn't over.
                info.IsGetVipDailyReward = !player.IsDayOver(player.Get<VipData>().DailyOn);
            }
        );
        // Ids known to Neighbours take their level from a table row; for others it is worked out
        // from their payments.
        AddProfileField("vipLevel", static (who, _) => Neighbours.Contains(who.UserId) ? Neighbours.RowOf(who.UserId).Vip : LevelOf(who));
        Conditions.AddMeasure(Condition.Vip, static (player, _) => LevelOf(player));
        PushOnChange(LevelOf, static level => new S_VIP_UPGRADE_PUSH { VipLevel = level });
        // Offers the packs of all reached levels, not only of the highest, so a pack that was
        // skipped can still be bought later.
        AddProducts(ProductType.Normal, static (player, product) => ReachedLevels(player).Any(row => row.ExclusivePack == product.ID));
        // Grants the rights of the levels reached, also those that a new version has added.
        Schedule(static player => MissingRights(player).Any() ? 1 : 0, static player => Rights.Grant(player, [.. MissingRights(player)]));
        OnQuery<C_GET_VIP_INFO, S_GET_VIP_INFO>(GetVip);
        // The client learns the level only after the guest book was opened to the player.
        OnCommand<C_VIP_UNLOCK_UPGRADE_PUSH, S_VIP_UNLOCK_UPGRADE_PUSH>(AnnounceReachedLevel);
        OnCommand<C_VIP_UPGRADE, S_VIP_UPGRADE>(ClaimLevelGift);
        OnCommand<C_GET_VIP_DAILY_REWARD, S_GET_VIP_DAILY_REWARD>(ClaimDailyReward);
    }

    /// <summary>
    /// VipRewards has the levels whose gifts were claimed, and VipList has only levels that were
    /// reached.
    /// </summary>
    private static S_GET_VIP_INFO GetVip(Player player, C_GET_VIP_INFO _) =>
        new()
        {
            RechargeTotal = player.Get<OrdersData>().Sum,
            VipRewards = { player.Get<VipData>().Gifts },
            VipList =
            {
                ReachedLevels(player)
                    .Select(row => new VIP_EACH
                    {
                        VipLevel = row.VIPLevel,
                        PackBuyCount = Purchases.ShownCountOf(player, World.Tables.DTProduct[row.ExclusivePack]),
                    }),
            },
        };

    private static S_VIP_UNLOCK_UPGRADE_PUSH AnnounceReachedLevel(Player player, C_VIP_UNLOCK_UPGRADE_PUSH _)
    {
        int level = LevelOf(player);
        // At level 0 there is nothing to announce, and the player gets just the empty reply.
        if (level > 0)
        {
            player.Pushes.Add(new S_VIP_UPGRADE_PUSH { VipLevel = level });
        }

        return new S_VIP_UNLOCK_UPGRADE_PUSH();
    }

    private static S_VIP_UPGRADE ClaimLevelGift(Player player, C_VIP_UPGRADE request)
    {
        var gifts = player.Get<VipData>().Gifts;
        // A gift can be claimed for any reached level, in any order. A level that is unknown or
        // not reached gives null and is refused below.
        var row = ReachedLevels(player).FirstOrDefault(row => row.VIPLevel == request.VipLevel);
        Refused.Unless(
            row != null && !gifts.Contains(row.VIPLevel),
            Refusal.NotNow,
            $"Level {request.VipLevel} isn't reached, or its gift was claimed."
        );
        gifts.Add(row!.VIPLevel);
        var reply = new S_VIP_UPGRADE { VipLevel = row.VIPLevel, Resource = new RESOURCE() };
        player.Give(row.FreeReward, 1, reply.Resource);
        return reply;
    }

    private static S_GET_VIP_DAILY_REWARD ClaimDailyReward(Player player, C_GET_VIP_DAILY_REWARD _)
    {
        var data = player.Get<VipData>();
        // Only the highest reached level counts. Without one the row is null, which the next check
        // refuses together with levels that have no daily gift.
        var row = ReachedLevels(player).LastOrDefault();
        Refused.Unless(row is { DailyReward: > 0 }, Refusal.Condition, "The player's level in the guest book has no daily gift.");
        Refused.Unless(player.IsDayOver(data.DailyOn), Refusal.Tomorrow, "Today's gift was already claimed.");
        // One day is kept for all levels, so reaching a higher level later that day brings no
        // second gift.
        data.DailyOn = player.Today;
        var reply = new S_GET_VIP_DAILY_REWARD { Resource = new RESOURCE() };
        player.Give(row!.DailyReward, 1, reply.Resource);
        return reply;
    }

    /// <summary>The player's level; 0 while the guest book isn't open to the player.</summary>
    public static int LevelOf(Player player) => ReachedLevels(player).LastOrDefault()?.VIPLevel ?? 0;

    /// <summary>
    /// The order by level matters, because callers take the last row as the highest. With totals of
    /// 0, 10 and 50 in the table and 30 paid, the first two rows are returned. While the feature is
    /// closed the result is empty, so there is no level, pack or gift.
    /// </summary>
    private static IEnumerable<DRVIPConfig> ReachedLevels(Player player) =>
        Conditions.IsOpen(player, GameFunctionType.VIP)
            ? World
                .Tables.DTVIPConfig.DataList.Where(row => row.TotalCharge <= player.Get<OrdersData>().Sum)
                .OrderBy(static row => row.VIPLevel)
            : [];

    /// <summary>
    /// A right counts as held only if its entry is 0. One with any other end is listed again, so
    /// the scheduled grant stays due until the entry becomes 0. A right that stands in two reached
    /// levels is listed twice.
    /// </summary>
    private static IEnumerable<int> MissingRights(Player player) =>
        ReachedLevels(player)
            .SelectMany(static row => row.VIPRights)
            .Where(id => !player.Get<RightsData>().Held.TryGetValue(id, out int until) || until != 0);
}
