using User;

namespace Vantry.Server;

/// <summary>The guest book: players who have paid more reach higher levels, with rights, gifts and a pack for each.</summary>
internal sealed class Vip : Feature
{
    public Vip()
    {
        Describes(static (player, info) => (info.VipLevel, info.IsGetVipDailyReward) = (LevelOf(player), player.Of<VipData>().DailyOn is var day && !player.IsOver(day)));
        Shows("vipLevel", static (who, _) => Neighbours.Are(who.UserId) ? Neighbours.RowOf(who.UserId).Vip : LevelOf(who));
        Conditions.Measures(Condition.Vip, static (player, _) => LevelOf(player));
        Watches(LevelOf, static level => new S_VIP_UPGRADE_PUSH { VipLevel = level });
        Sells(ProductType.Normal, static (player, product) => Reached(player).Any(row => row.ExclusivePack == product.ID));
        // Grants the rights of the levels reached, also those that a new version has added.
        Due(static player => Missing(player).Any() ? 1 : 0, static player => Rights.Grant(player, [.. Missing(player)]));
        Tells<C_GET_VIP_INFO, S_GET_VIP_INFO>(GetVip);
        // The client learns the level only after the guest book was opened to the player.
        Answers<C_VIP_UNLOCK_UPGRADE_PUSH, S_VIP_UNLOCK_UPGRADE_PUSH>(AnnounceReachedLevel);
        Answers<C_VIP_UPGRADE, S_VIP_UPGRADE>(ClaimLevelGift);
        Answers<C_GET_VIP_DAILY_REWARD, S_GET_VIP_DAILY_REWARD>(ClaimDailyReward);
    }

    private static S_GET_VIP_INFO GetVip(Player player, C_GET_VIP_INFO _) => new()
    {
        RechargeTotal = player.Of<OrdersData>().Sum, VipRewards = { player.Of<VipData>().Gifts },
        VipList = { Reached(player).Select(row => new VIP_EACH
        {
            VipLevel = row.VIPLevel, PackBuyCount = Purchases.CountOf(player, World.Tables.DTProduct[row.ExclusivePack])
        }) }
    };

    private static S_VIP_UNLOCK_UPGRADE_PUSH AnnounceReachedLevel(Player player, C_VIP_UNLOCK_UPGRADE_PUSH _)
    {
        if (LevelOf(player) is > 0 and var level)
        {
            player.Pushes.Add(new S_VIP_UPGRADE_PUSH { VipLevel = level });
        }

        return new S_VIP_UNLOCK_UPGRADE_PUSH();
    }

    private static S_VIP_UPGRADE ClaimLevelGift(Player player, C_VIP_UPGRADE request)
    {
        var gifts = player.Of<VipData>().Gifts;
        var row = Reached(player).FirstOrDefault(row => row.VIPLevel == request.VipLevel);
        Refused.Unless(row != null && !gifts.Contains(row.VIPLevel), Refusal.NotNow, $"There is no gift for level {request.VipLevel}.");
        gifts.Add(row!.VIPLevel);
        var reply = new S_VIP_UPGRADE { VipLevel = row.VIPLevel, Resource = new RESOURCE() };
        player.Give(row.FreeReward, 1, reply.Resource);
        return reply;
    }

    private static S_GET_VIP_DAILY_REWARD ClaimDailyReward(Player player, C_GET_VIP_DAILY_REWARD _)
    {
        var data = player.Of<VipData>();
        var row = Reached(player).LastOrDefault();
        Refused.Unless(row is { DailyReward: > 0 }, Refusal.Condition, "That page has no gift.");
        Refused.Unless(player.IsOver(data.DailyOn), Refusal.Tomorrow, "Today's gift was taken.");
        data.DailyOn = player.Today;
        var reply = new S_GET_VIP_DAILY_REWARD { Resource = new RESOURCE() };
        player.Give(row!.DailyReward, 1, reply.Resource);
        return reply;
    }

    /// <summary>The player's level; 0 while the guest book isn't open to the player.</summary>
    public static int LevelOf(Player player) => Reached(player).LastOrDefault()?.VIPLevel ?? 0;

    private static IEnumerable<DRVIPConfig> Reached(Player player) => Conditions.IsOpen(player, GameFunctionType.VIP)
        ? World.Tables.DTVIPConfig.DataList.Where(row => row.TotalCharge <= player.Of<OrdersData>().Sum).OrderBy(static row => row.VIPLevel) : [];

    private static IEnumerable<int> Missing(Player player) => Reached(player).SelectMany(static row => row.VIPRights)
        .Where(id => !player.Of<RightsData>().Held.TryGetValue(id, out int until) || until != 0);
}
