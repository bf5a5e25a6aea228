/*
 * Lists the sign packs a player can buy or has bought, and hands out their gifts day by day. A
 * delivered purchase stores an entry with its day in FirstPurchasesData, under the product's ID.
 * StatusOf works out a day's state from that entry and today's date, and both Describe and
 * ClaimDays go by it, so the list and the claims agree. ClaimDays adds what was claimed to the
 * entry's Taken list, which keeps a gift from being given twice.
 */
using Pack;

namespace Vantry.Server;

/// <summary>Packs for a first purchase: something at once, and a gift for each of the following days. Gifts that weren't claimed wait.</summary>
internal sealed class FirstPurchases : Feature
{
    private const int c_Finished = 2;

    public FirstPurchases()
    {
        OnQuery<C_PACK_FIRST_INFO, S_PACK_FIRST_INFO>(
            static (player, _) =>
                new S_PACK_FIRST_INFO
                {
                    List = { World.Tables.DTSignPack.DataList.Where(row => IsOpen(player, row)).Select(row => Describe(player, row)) },
                }
        );
        OnCommand<C_PACK_FIRST_GET_SIGN_REWARD, S_PACK_FIRST_GET_SIGN_REWARD>(ClaimDays);
        foreach (var type in new[] { ProductType.FirstTimeTopUpPack, ProductType.MockFirstChargePack })
        {
            // Delivery stores a fresh entry, so the days count from the day of delivery and not
            // from the order.
            AddProducts(
                type,
                static (player, product) => World.Tables.DTSignPack.GetOrDefault(product.ID) is { } row && IsOpen(player, row),
                static (player, product, _) =>
                    player.Get<FirstPurchasesData>().Packs[product.ID] = new FirstPurchaseData { BoughtOn = player.Today }
            );
        }

        // Packs that were bought while the clock was ahead count from the present day.
        Schedule(
            static player => FutureDated(player).Any() ? 1 : 0,
            static player => FutureDated(player).ToList().ForEach(pack => pack.BoughtOn = player.Today)
        );
    }

    /// <summary>
    /// Claims all ready days in one go. If a pack was bought on day 10 and today is day 12, the
    /// difference is 2, so the gifts with DayNum 1 to 3 are ready unless they were taken.
    /// </summary>
    private static S_PACK_FIRST_GET_SIGN_REWARD ClaimDays(Player player, C_PACK_FIRST_GET_SIGN_REWARD request)
    {
        var row = World.Tables.DTSignPack.GetOrDefault(request.ProductId);
        // An unknown pack gives an empty array and is refused like a pack with nothing ready.
        // ToArray is needed: a lazy query would run again after Taken has grown, find the days
        // taken and give no gifts.
        var ready = row == null ? [] : DaysOf(row).Where(day => StatusOf(player, row, day) == FirstPurchaseDayState.Ready).ToArray();
        Refused.Unless(ready.Length > 0, Refusal.NotNow, $"Pack {request.ProductId} has no gift to claim today.");
        var reply = new S_PACK_FIRST_GET_SIGN_REWARD
        {
            ProductId = request.ProductId,
            Days = { ready.Select(static day => day.DayNum) },
            Resource = new RESOURCE(),
        };
        // The entry must exist here, because StatusOf returns Ready only for a pack that has one.
        player.Get<FirstPurchasesData>().Packs[request.ProductId].Taken.AddRange(reply.Days);
        ready.SelectMany(static day => day.RewardItem).ToList().ForEach(gift => player.Give(gift, 1, reply.Resource));
        return reply;
    }

    private static IEnumerable<FirstPurchaseData> FutureDated(Player player) =>
        player.Get<FirstPurchasesData>().Packs.Values.Where(pack => pack.BoughtOn > player.Today);

    /// <summary>
    /// A bought pack stays open whatever its conditions say, so that waiting gifts remain within
    /// reach. The conditions and the function matter only before the purchase.
    /// </summary>
    private static bool IsOpen(Player player, DRSignPack row) =>
        player.Get<FirstPurchasesData>().Packs.ContainsKey(row.ID)
        || row.UnlockCondition.TrueForAll(condition => Conditions.IsMet(player, condition))
            && Conditions.IsOpen(
                player,
                World.Tables.DTProduct[row.ID].Type == ProductType.MockFirstChargePack
                    ? GameFunctionType.MockFirstChargePack
                    : GameFunctionType.FirstTimeTopUp
            );

    private static IEnumerable<DRDaysSignIn> DaysOf(DRSignPack row) =>
        World.Tables.DTDaysSignIn.DataList.Where(day => day.SignInID == row.SignInID).OrderBy(static day => day.DayNum);

    // One more gift can be claimed after each midnight.
    private static int StatusOf(Player player, DRSignPack row, DRDaysSignIn day) =>
        !player.Get<FirstPurchasesData>().Packs.TryGetValue(row.ID, out var pack) ? 0
        : pack.Taken.Contains(day.DayNum) ? FirstPurchaseDayState.Taken
        : player.Today - pack.BoughtOn >= day.DayNum - 1 ? FirstPurchaseDayState.Ready
        : FirstPurchaseDayState.Pending;

    private static SIGN_PACK Describe(Player player, DRSignPack row)
    {
        var pack = new SIGN_PACK
        {
            ProductId = row.ID,
            Product = Purchases.Describe(player, World.Tables.DTProduct[row.ID]),
            IsBuy = player.Get<FirstPurchasesData>().Packs.ContainsKey(row.ID),
            SignList =
            {
                DaysOf(row)
                    .Select(day => new SIGN
                    {
                        Day = day.DayNum,
                        Status = StatusOf(player, row, day),
                        RewardItem = { day.RewardItem },
                    }),
            },
        };
        // All holds for an empty list too, so a pack without days counts as finished.
        pack.Status = pack.SignList.All(static day => day.Status == FirstPurchaseDayState.Taken) ? c_Finished : 0;
        return pack;
    }
}
