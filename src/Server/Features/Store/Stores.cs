/*
 * Answers the client's requests to see the stalls, buy from them, open shelves and replace goods
 * early. What a player has lies in StallsData: Shelves maps a field's ID to the goods there and
 * the number bought, and Filled maps a stall to when it was last filled. Time passes only in
 * Describe, which refills what is due and opens free shelves before it answers. Buy takes the
 * shelf as it then is, and Refresh restocks one stall for a payment. Each filling ends in Fill for
 * a single row, which draws from GoodsFor.
 */
using GameExpand;
using static Vantry.Config.StallRules;

namespace Vantry.Server;

/// <summary>The stalls of the market. Their shelves open one after another, goods are replaced regularly, and prices rise with each purchase.</summary>
internal sealed class Stores : Feature
{
    /// <summary>
    /// For these stalls Filled holds a moment of World.Now, for the others a day, so the two kinds
    /// can't be compared. A stall added here also needs its own group in RefillGroupOf and its own
    /// case in RefillTimeOf.
    /// </summary>
    private static readonly TukStoreType[] s_Hourly = [TukStoreType.Special, TukStoreType.MockSpecial];

    public Stores()
    {
        OnQuery<C_USER_SHOP_INFO, S_USER_SHOP_INFO>(Describe, GameFunctionType.ItemShop);
        OnCommand<C_USER_SHOP_BUY, S_USER_SHOP_BUY>(Buy, GameFunctionType.ItemShop);
        OnCommand<C_USER_SHOP_UNLOCK, S_USER_SHOP_UNLOCK>(Open, GameFunctionType.ItemShop);
        OnCommand<C_USER_SHOP_REFRESH, S_USER_SHOP_REFRESH>(Refresh, GameFunctionType.ItemShop);
    }

    /// <summary>How many of an item the player has bought since the shelves were last filled.</summary>
    public static int BoughtToday(Player player, int item) =>
        player
            .Get<StallsData>()
            .Shelves.Values.Where(shelf => World.Tables.DTStoreGoods.GetOrDefault(shelf.Goods)?.ItemID == item)
            .Sum(static shelf => shelf.Bought);

    private static DRGlobalConstant Constants => World.Tables.DTGlobalConstant.Data;

    // Shelves are only refilled when the client asks for them. A purchase names a shelf, so it must still have what the player saw.
    private static S_USER_SHOP_INFO Describe(Player player, C_USER_SHOP_INFO request)
    {
        var filled = player.Get<StallsData>().Filled;
        // With a refresh time of 3600, a stall filled at 5000 by a clock that now says 4000 would
        // wait until 8600; set back to 4000, it is due at 7600.
        foreach (var stall in s_Hourly.Where(stall => filled.GetValueOrDefault((int)stall) > World.Now))
        {
            // It was filled while the clock was ahead.
            filled[(int)stall] = World.Now;
        }

        // Stalls whose condition isn't met drop out. The rest are grouped by the stall whose time
        // they share, so Filled has one entry for a group and is stamped once, however many stalls
        // are in it.
        foreach (
            var stall in World
                .Tables.DTStoreList.DataList.Where(row => Conditions.IsMet(player, row.UnlockCondition))
                .GroupBy(static row => RefillGroupOf(row.StoreType))
        )
        {
            if (World.Now >= RefillTimeOf(player, stall.Key))
            {
                // The kind of value must match what RefillTimeOf reads for the group: a moment for
                // the hourly stalls, a Monday for PerfectFood, a day for the rest.
                filled[(int)stall.Key] =
                    s_Hourly.Contains(stall.Key) ? World.Now
                    : stall.Key == TukStoreType.PerfectFood ? player.Monday
                    : player.Today;
                foreach (var row in stall)
                {
                    // This restocks only shelves that are open already. On a first visit there are
                    // none, and the step below opens them.
                    Fill(player, row.StoreType);
                }
            }

            foreach (var row in stall)
            {
                // Runs whether or not a refill was due, so a free shelf opens at the first request
                // after its condition is met. Before the refill, it would have new shelves filled
                // twice.
                OpenWhatIsFree(player, row.StoreType);
            }
        }

        return new S_USER_SHOP_INFO
        {
            Shop =
            {
                World
                    .Tables.DTStoreList.DataList.Where(row => Conditions.IsMet(player, row.UnlockCondition))
                    .Select(row => new SHOP
                    {
                        ShopType = (int)row.StoreType,
                        ShopFieldList =
                        {
                            ShelvesOf(row.StoreType).Where(shelf => IsShown(player, shelf)).Select(shelf => Describe(player, shelf)),
                        },
                    }),
            },
            ShopRefreshAt = RefillTimeOf(player, TukStoreType.Quibbit),
            DiscountShopRefreshAt = RefillTimeOf(player, TukStoreType.Special),
            MockSpecialDiscountShopRefreshAt = RefillTimeOf(player, TukStoreType.MockSpecial),
            FriendShopRefreshAt = RefillTimeOf(player, TukStoreType.Friends),
            PerfectFoodRefreshAt = RefillTimeOf(player, TukStoreType.PerfectFood),
        };
    }

    private static S_USER_SHOP_BUY Buy(Player player, C_USER_SHOP_BUY request)
    {
        // Find gives both parts or neither, so once row is known not to be null, shelf isn't null
        // either.
        var (shelf, row) = Find(player, request.FieldId);
        Refused.Unless(
            row != null && Purchases.CanBuy(player, row.ItemID, request.Quantity, row.BuyLimit, shelf!.Bought),
            Refusal.NotNow,
            $"Shelf {request.FieldId} is empty, or the player can't buy {request.Quantity} more there."
        );
        var reply = new S_USER_SHOP_BUY { FieldId = request.FieldId, Resource = new RESOURCE() };
        // Goods whose CostCurrency isn't above 0 are paid for with an advert, and one view covers
        // a quantity of exactly 1.
        if (row.CostCurrency > 0)
        {
            // The price depends on Bought, so this must come before Bought goes up, or the player
            // would pay for a later step. Only the starting price is discounted here; the increase
            // and the limit go to TotalPrice as the table has them.
            player.Pay(
                row.CostCurrency,
                TotalPrice(Discounted(player, row.StoreType, PriceOf(row, shelf!)), request.Quantity, row.CostIncrease, row.CostLimit),
                reply.Resource
            );
        }
        else
        {
            Refused.Unless(request.Quantity == 1, Refusal.Mismatch, $"An advert pays for one thing, not for {request.Quantity}.");
            Adverts.ConsumeView(player);
        }

        shelf!.Bought += request.Quantity;
        reply.BuyCount = shelf.Bought;
        // Bought counts purchases, not pieces: for a quantity of 2 and a BuyNum of 5 it goes up by
        // 2, and the player gets 10. A BuyNum of 0 still gives one piece for each purchase.
        player.Give(row.ItemID, request.Quantity * Math.Max(1, row.BuyNum), reply.Resource);
        player.ReportDeed(Condition.Buy, row.ItemID, request.Quantity);
        // Other stalls report this too, but with a count of 0, and Tasks.Count passes over counts
        // that aren't above 0.
        player.ReportDeed(
            Condition.BuySpecial,
            row.ItemID,
            row.StoreType is TukStoreType.Special or TukStoreType.MockSpecial ? request.Quantity : 0
        );
        return reply;
    }

    private static S_USER_SHOP_UNLOCK Open(Player player, C_USER_SHOP_UNLOCK request)
    {
        var row = World.Tables.DTStoreField.GetOrDefault(request.FieldId);
        // Openable also means that there are goods to draw, so nobody pays for a shelf that would
        // stay empty.
        Refused.Unless(
            row != null && StatusOf(player, row) == Openable,
            Refusal.Condition,
            $"Shelf {request.FieldId} can't be opened now."
        );
        var reply = new S_USER_SHOP_UNLOCK { FieldId = row.ID, Resource = new RESOURCE() };
        player.Pay(row.UnlockConsume, Discounted(player, row.StoreType, row.ConsumeNum), reply.Resource);
        Fill(player, row);
        // Fill draws at random and returns nothing, so the choice is read back from the shelf.
        reply.GoodsId = player.Get<StallsData>().Shelves[row.ID].Goods;
        return reply;
    }

    private static S_USER_SHOP_REFRESH Refresh(Player player, C_USER_SHOP_REFRESH request)
    {
        bool isHome = request.MapId == (int)MapType.Mock;
        // Any map but Mock is taken for Merge at first; the check below refuses the ones that are
        // neither.
        var stall = isHome ? TukStoreType.MockSpecial : TukStoreType.Special;
        Refused.Unless(
            (isHome || request.MapId == (int)MapType.Merge) && Conditions.IsMet(player, World.Tables.DTStoreList[stall].UnlockCondition),
            Refusal.Condition,
            $"Map {request.MapId} has no stall whose goods the player can replace."
        );
        var reply = new S_USER_SHOP_REFRESH { MapId = request.MapId, Resource = new RESOURCE() };
        switch (request.Type)
        {
            case ForDiamonds:
                player.Pay(CurrencyType.Diamond, Constants.SpecialRefreshCost, reply.Resource);
                break;
            case ForRight:
                Refused.Unless(
                    Rights.TryUse(player, isHome ? RightsType.FreeRefreshMockStore : RightsType.FreeRefreshStore),
                    Refusal.Tomorrow,
                    "The player has used all free replacements of today."
                );
                break;
            // Tickets work only for the Special stall. For MockSpecial the guard fails, and the
            // request ends in the refusal below.
            case ForTicket when !isHome:
                player.Pay(CurrencyType.StoreRefreshTicket, 1, reply.Resource);
                break;
            default:
                throw new Refused(Refusal.Mismatch, $"Goods can't be replaced with payment {request.Type} there.");
        }

        // The wait starts over, so the next refill by the clock comes a full refresh time after
        // this one.
        player.Get<StallsData>().Filled[(int)stall] = World.Now;
        Fill(player, stall);
        // Closed shelves have no goods and drop out here, as do open ones for which none were
        // found.
        reply.ShopFieldList.AddRange(ShelvesOf(stall).Select(shelf => Describe(player, shelf)).Where(static shelf => shelf.GoodsId > 0));
        reply.DiscountShopRefreshAt = RefillTimeOf(player, TukStoreType.Special);
        reply.MockSpecialDiscountShopRefreshAt = RefillTimeOf(player, TukStoreType.MockSpecial);
        return reply;
    }

    /// <summary>
    /// The order matters beyond display: shelves are filled and opened in it, so an earlier one
    /// draws its goods first.
    /// </summary>
    private static IEnumerable<DRStoreField> ShelvesOf(TukStoreType stall) =>
        World.Tables.DTStoreField.DataList.Where(row => row.StoreType == stall).OrderBy(static row => row.SortOrder);

    /// <summary>
    /// The price sent is for the next purchase, before the discount that Buy takes off. Without
    /// goods, only the ID and the status are sent.
    /// </summary>
    private static SHOP_FIELD Describe(Player player, DRStoreField row)
    {
        var (shelf, goods) = Find(player, row.ID);
        return goods == null
            ? new SHOP_FIELD { FieldId = row.ID, Status = StatusOf(player, row) }
            : new SHOP_FIELD
            {
                FieldId = row.ID,
                Status = OnSale,
                GoodsId = goods.ID,
                BuyCount = shelf!.Bought,
                CostCurrency = goods.CostCurrency,
                Price = PriceOf(goods, shelf),
            };
    }

    // The goods on a shelf; none if this version has no row for them.
    private static (ShelfData?, DRStoreGoods?) Find(Player player, int field) =>
        player.Get<StallsData>().Shelves.TryGetValue(field, out var shelf)
        && World.Tables.DTStoreGoods.GetOrDefault(shelf.Goods) is { } goods
        && Conditions.IsMet(player, World.Tables.DTStoreList[goods.StoreType].UnlockCondition)
            ? (shelf, goods)
            : default;

    /// <summary>
    /// An entry in Shelves is enough for OnSale, even if nothing lies there; IsShown sorts those
    /// out. A closed shelf that costs nothing is Locked, because OpenWhatIsFree opens it and not
    /// the player.
    /// </summary>
    private static int StatusOf(Player player, DRStoreField row) =>
        player.Get<StallsData>().Shelves.ContainsKey(row.ID) ? OnSale
        : row.ConsumeNum > 0 && IsNext(player, row) && GoodsFor(player, row).Any() ? Openable
        : Locked;

    // Of the closed shelves only the next ones are shown: those that can be opened now, and those whose condition isn't met yet.
    private static bool IsShown(Player player, DRStoreField row) =>
        StatusOf(player, row) switch
        {
            OnSale => Find(player, row.ID).Item2 != null,
            Openable => true,
            _ => IsAfterOpen(player, row) && !Conditions.IsMet(player, row.UnlockCondition),
        };

    /// <summary>
    /// Kept apart from IsAfterOpen because IsShown also wants the shelf that follows an open one
    /// but whose own condition isn't met.
    /// </summary>
    private static bool IsNext(Player player, DRStoreField row) =>
        IsAfterOpen(player, row) && Conditions.IsMet(player, row.UnlockCondition);

    /// <summary>
    /// A PreviousID of 0 begins a chain. An open shelf without goods still has an entry, so it
    /// doesn't hold up the shelf after it.
    /// </summary>
    private static bool IsAfterOpen(Player player, DRStoreField row) =>
        row.PreviousID == 0 || player.Get<StallsData>().Shelves.ContainsKey(row.PreviousID);

    /// <summary>
    /// Filling a shelf puts a new ShelfData there, so the count behind this price starts over with
    /// it.
    /// </summary>
    private static int PriceOf(DRStoreGoods goods, ShelfData shelf) =>
        PriceAfter(goods.CostFirst, shelf.Bought, goods.CostIncrease, goods.CostLimit);

    private static int Discounted(Player player, TukStoreType stall, int price) =>
        stall == TukStoreType.MockSpecial ? StallRules.Discounted(price, Rights.ValueOf(player, RightsType.MockStoreDiscount)) : price;

    // Opens shelves that cost nothing, and fills empty ones if there are goods for them now.
    private static void OpenWhatIsFree(Player player, TukStoreType stall)
    {
        var shelves = player.Get<StallsData>().Shelves;
        // Fill adds its entry at once, so a chain of free shelves opens in a single pass when
        // SortOrder follows the chain: the first one's entry lets the second pass IsNext.
        foreach (var row in ShelvesOf(stall))
        {
            if (
                shelves.TryGetValue(row.ID, out var shelf)
                    ? World.Tables.DTStoreGoods.GetOrDefault(shelf.Goods) == null
                    : row.ConsumeNum == 0 && IsNext(player, row)
            )
            {
                Fill(player, row);
            }
        }
    }

    private static void Fill(Player player, TukStoreType stall)
    {
        var shelves = player.Get<StallsData>().Shelves;
        DRStoreField[] open = [.. ShelvesOf(stall).Where(row => shelves.ContainsKey(row.ID))];
        // The old goods must be noted before the next line empties the shelves. They are emptied
        // together, so that GoodsFor doesn't take goods for used that are about to go.
        HashSet<int> before = [.. open.Select(row => shelves[row.ID].Goods)];
        Array.ForEach(open, row => shelves[row.ID] = new ShelfData());
        // If the goods are 11, 12 and 13 and two shelves held 11 and 12, the first gets 13. For
        // the second, 13 is taken, only old goods are left, and it gets 11 or 12.
        Array.ForEach(open, row => Fill(player, row, before));
    }

    // What lay there before comes again only if there is nothing else.
    private static void Fill(Player player, DRStoreField row, params HashSet<int> before)
    {
        // A caller that names no old goods passes an empty set, and nothing is held back.
        DRStoreGoods[] all = [.. GoodsFor(player, row)];
        DRStoreGoods[] others = [.. all.Where(each => !before.Contains(each.ID))];
        var goods = others.Length > 0 ? others : all;
        // An entry is written even if there are no goods. The shelf stays open, and OpenWhatIsFree
        // tries to fill it again at the next request.
        player.Get<StallsData>().Shelves[row.ID] =
            goods.Length == 0 ? new ShelfData() : new ShelfData { Goods = goods[Chance.PickIndex(goods, static each => each.Chance)].ID };
    }

    // The goods that can be put on a shelf. They are on no other shelf, unless there are no others.
    private static IEnumerable<DRStoreGoods> GoodsFor(Player player, DRStoreField row)
    {
        // A field whose StoreItem names goods always gets those; their chance, their condition and
        // the other shelves aren't looked at.
        if (World.Tables.DTStoreGoods.GetOrDefault(row.StoreItem) is { } always)
        {
            return [always];
        }

        var all = World.Tables.DTStoreGoods.DataList.FindAll(goods =>
            goods.StoreType == row.StoreType && goods.Chance > 0 && Conditions.IsMet(player, goods.UnlockCondition)
        );
        // This looks at the player's shelves in every stall, not just in this one.
        var others = all.FindAll(goods => player.Get<StallsData>().Shelves.Values.All(shelf => shelf.Goods != goods.ID));
        return others.Count > 0 ? others : all;
    }

    // The stall whose time to refill this one shares. Most are refilled together.
    private static TukStoreType RefillGroupOf(TukStoreType stall) =>
        stall is TukStoreType.Special or TukStoreType.MockSpecial or TukStoreType.Friends or TukStoreType.PerfectFood
            ? stall
            : TukStoreType.Quibbit;

    // When a stall is refilled: at midnight, on Mondays, or some hours after the last time.
    private static int RefillTimeOf(Player player, TukStoreType stall)
    {
        int filled = player.Get<StallsData>().Filled.GetValueOrDefault((int)stall);
        // A stall that was never filled counts as filled at 0. For PerfectFood, 1 is a time long
        // past, so the refill is due now; if it was filled this week, the answer is the start of
        // the next Monday.
        return stall switch
        {
            TukStoreType.Special => filled + Constants.SpecialRefreshTime,
            TukStoreType.MockSpecial => filled + Constants.MockSpecialRefreshTime,
            TukStoreType.PerfectFood => World.MondayOf(filled) == player.Monday ? World.StartOf(World.MondayOf(World.Today) + 7) : 1,
            _ => player.NextDailyTime(filled),
        };
    }
}
