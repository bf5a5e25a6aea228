/*
 * Runs the stalls of the market: which goods a stall wants, what it pays, and what happens when
 * somebody sells there. WishesOf and PriceOf derive a stall's offer from its owner and the start
 * of the market, so viewers and sellers get the same figures. Sell checks the limits, raises the
 * seller's counters in MarketData, pays the seals and lets RecordGuest note the sale and the
 * owner's share. SellTo comes here for players and LetNeighbourSell for neighbours. The first sale
 * at somebody else's stall creates the entry in Visits that later checks and counts rely on.
 */
using Activity;

namespace Vantry.Server;

// What a stall buys and at which price, and who has sold there.
internal sealed partial class Trade
{
    /// <summary>
    /// Rates are drawn in whole tenths. A range of 0.8 to 1.2 becomes 8 to 12, and a draw of 9
    /// gives the rate 0.9.
    /// </summary>
    private const float c_StepsPerUnit = 10;

    /// <summary>
    /// Somebody who has sold here before may come again even when both limits are reached. The
    /// limits only hold back a new pair of seller and stall: the seller's number of stalls visited,
    /// and the owner's number of different guests.
    /// </summary>
    private bool CanSellAt(Player player, Player owner) =>
        PeekData(player).Visits.ContainsKey(owner.UserId)
        || Chat.CanAsk(player, owner)
            && PeekData(player).Visits.Count < StallOf(player).VisitCount
            && GuestCount(PeekData(owner)) < StallOf(owner).ReceiveCount;

    /// <summary>
    /// Guests has one entry for each sale, so three sales by the same player count as one guest.
    /// </summary>
    private static int GuestCount(MarketData data) => data.Guests.DistinctBy(static guest => guest.UserId).Count();

    private static bool IsOfIsland(int product) =>
        World.Tables.GetConfigIdType(World.Tables.DTSocialProduct[product].ItemID) == ConfigIdType.ItemId;

    /// <summary>
    /// A neighbour's wishes are fixed in a table. A player's depend on the level, on what the
    /// player can produce and on the current market.
    /// </summary>
    private int[] ChooseWishes(Player owner)
    {
        if (Neighbours.Contains(owner.UserId))
        {
            return [.. Neighbours.RowOf(owner.UserId).Buys];
        }

        var made = OrderGenerator.ProducibleItems(owner);
        int[] open =
        [
            .. World
                .Rows<MarketWish>()
                .Where(wish => wish.Level <= owner.Data.Level)
                .Select(static wish => wish.ID)
                .Where(id => IsOfIsland(id) || made.Contains(World.Tables.DTSocialProduct[id].ItemID)),
        ];
        // The seed is made of the owner and the start of the market, so the same list is shuffled
        // the same way each time. A higher level or new products change the list itself, which is
        // why EnsureMarketData stores the result.
        Neighbours.SeededRandom(owner.UserId, Run.Start).Shuffle(open);
        // If there are too few wishes for goods of Cloudrow, the rest are items of the island.
        var things = open.ToLookup(IsOfIsland);
        // The cast rounds down, so a fraction of a wish goes to Cloudrow.
        int island = (int)(Numbers.MarketWishes * Numbers.MarketIsland);
        // With 6 wishes, 3 of them for the island, and only one open wish for Cloudrow, this takes
        // 3 + 1 and then 2 more of the island. Fewer than 6 come out if too few are open.
        return [.. things[true].Take(island).Concat(things[false]).Concat(things[true].Skip(island)).Take(Numbers.MarketWishes)];
    }

    /// <summary>
    /// Uses the stored wishes if there are some. Otherwise it works them out without storing them,
    /// so that looking at a stall doesn't fix its offer. Ids without a row in the table are
    /// dropped.
    /// </summary>
    private IEnumerable<DRSocialProduct> WishesOf(Player owner) =>
        (PeekData(owner).Wishes is { Count: > 0 } wishes ? wishes : (IEnumerable<int>)ChooseWishes(owner))
            .Select(World.Tables.DTSocialProduct.GetOrDefault)
            .OfType<DRSocialProduct>();

    /// <summary>
    /// Drawn from the owner, the start of the market and the product, so the rate needn't be
    /// stored: Describe and Sell get the same one during a market.
    /// </summary>
    private float RateOf(Player owner, DRSocialProduct row) =>
        Neighbours.RandomInRange(
            [(int)MathF.Round(row.RateRange[0] * c_StepsPerUnit), (int)MathF.Round(row.RateRange[1] * c_StepsPerUnit)],
            owner.UserId,
            Run.Start,
            row.ID
        ) / c_StepsPerUnit;

    /// <summary>
    /// Rounds the price of a single piece. At a standard price of 33 and a rate of 0.9 a piece
    /// brings 30, so three bring 90 and not 89.
    /// </summary>
    private int PriceOf(Player owner, DRSocialProduct row) => (int)MathF.Round(row.StandardPrice * RateOf(owner, row));

    private S_ACTIVITY_SOCIAL_MERCHANT_INFO Describe(Player player, Player owner)
    {
        // Run is read only once, because the market may end at this moment.
        var run = RunOf(player);
        var data = PeekData(player);
        // Null if the player hasn't sold at this stall yet. The counts below are then 0.
        var sold = owner == player ? data.Sold : data.Visits.GetValueOrDefault(owner.UserId)?.Sold;
        return new S_ACTIVITY_SOCIAL_MERCHANT_INFO
        {
            StartTime = run.Start,
            PreviewEndTime = run.Start + Numbers.MarketPreview,
            MerchantEndTime = run.End,
            MerchantUserId = owner.UserId,
            Level = StallOf(owner).ID,
            SellCount = data.Sold.Values.Sum(),
            ServeCount = GuestCount(PeekData(owner)),
            VisitCount = data.Visits.Count,
            CopperTotalGain = player.Get<StallData>().Gained,
            IsFriend = Friends.AreFriends(player, owner.UserId),
            IsVisitUser = owner != player && CanSellAt(player, owner),
            ProductList =
            {
                WishesOf(owner)
                    .Select(row => new ACTIVITY_SOCIAL_MERCHANT_PRODUCT
                    {
                        ProductId = row.ID,
                        ItemId = row.ItemID,
                        Price = PriceOf(owner, row),
                        PriceRate = RateOf(owner, row).ToString(CultureInfo.InvariantCulture),
                        Count = sold?.GetValueOrDefault(row.ID) ?? 0,
                        TextA = player.Text($"Market/{row.ID}"),
                        TextB = player.Text($"Market/{row.ID}/Text"),
                        HaveCount = IsOfIsland(row.ID)
                            ? Bag.UsableItems(player).Count(item => item.ConfigId == row.ItemID)
                            : player.CountOf(row.ItemID),
                    }),
            },
        };
    }

    /// <summary>
    /// RecordGuest appends, so reversing puts the latest sale first.
    /// </summary>
    private S_ACTIVITY_SOCIAL_MERCHANT_VISIT_LOG LogOf(Player player) =>
        new() { List = { PeekData(player).Guests.Reverse().Select(guest => Describe(player, guest)) } };

    private static USER_LIST_PROFILE_INFO Describe(Player player, GuestData guest)
    {
        // The profile has to be filled in first, because the lines below replace some of its
        // fields. Id becomes the number of the sale, which ClaimShares compares with the request.
        var card = PublicProfile.Fill(new USER_LIST_PROFILE_INFO(), player.People.Peek(guest.UserId), player);
        // In this list, the field for the time of the last login holds the time of the sale.
        card.Id = guest.Id;
        card.OfflineTime = World.CapAtNow(guest.At);
        card.SocialMerchantSellTime = World.CapAtNow(guest.At);
        card.SocialMerchantSellProductId = guest.Product;
        card.SocialMerchantSellCount = guest.Count;
        card.SocialMerchantServeBonus = guest.Share;
        card.SocialMerchantServeBonusStatus = guest.IsTaken ? 1 : 0;
        return card;
    }

    /// <summary>Sells things at a stall and pays the seller. The caller has to take the things away.</summary>
    /// <returns>The id of the thing that was sold.</returns>
    private int Sell(Player player, Player owner, int product, int count, RESOURCE resource)
    {
        var mine = EnsureMarketData(player);
        // Sets what the stall buys, if nobody has been there yet.
        EnsureMarketData(owner);
        bool isOwn = owner == player;
        Refused.Unless(Neighbours.ActionTime >= Opens, Refusal.NotNow, "The stalls haven't opened yet.");
        var row = WishesOf(owner).FirstOrDefault(row => row.ID == product);
        Refused.Unless(row != null && count > 0, Refusal.Mismatch, $"The stall doesn't buy {count} of product {product}.");
        Refused.Unless(
            isOwn || CanSellAt(player, owner),
            Refusal.Crowded,
            $"Player {owner.UserId} can't receive more visitors at this market, or the player can't visit more stalls."
        );
        // Null only for the first sale at somebody else's stall, as the player's own counter is
        // there from the start.
        var sold = isOwn ? mine.Sold : mine.Visits.GetValueOrDefault(owner.UserId)?.Sold;
        int before = sold?.GetValueOrDefault(product) ?? 0;
        // The limit follows from the seller's stall and not from the owner's. What was sold here
        // before and the total at the seller's own stall both go into it.
        Refused.Unless(
            count <= TradeRules.SalesLeft(StallOf(player), isOwn, before, mine.Sold.Values.Sum()),
            Refusal.NotNow,
            $"The player can't sell {count} more of product {product} at this stall."
        );
        // Comes after the checks, because the entry in Visits uses up one of the seller's visits
        // and lets the seller in from then on.
        if (sold == null)
        {
            var visit = new SalesData();
            mine.Visits[owner.UserId] = visit;
            sold = visit.Sold;
            // Only the first sale of each market strengthens the friendship.
            Friends.BringCloser(player, owner, World.Tables.DTGlobalConstant.Data.FriendsSellItemLike);
        }

        sold[product] = before + count;
        int seals = PriceOf(owner, row) * count;
        // Neighbours earn no seals and report no deeds. Their sales still count in Sold and still
        // bring the owner a share.
        if (!Neighbours.Contains(player.UserId))
        {
            // Earned stays null until there is something to report, and Settle relies on that.
            mine.Earned ??= new S_ACTIVITY_SOCIAL_MERCHANT_SETTLE();
            if (isOwn)
            {
                mine.Earned.TotalSelfSell += seals;
            }
            else
            {
                mine.Earned.TotalVisitSell += seals;
            }

            Earn(player, seals, resource);
            player.ReportDeed(Condition.SocialTrade, row.ItemID, count);
        }

        if (!isOwn)
        {
            RecordGuest(owner, player, product, count, seals);
        }

        return row.ItemID;
    }

    // Gives the owner of a stall a share of what somebody has earned there, and tells them of it.
    private void RecordGuest(Player owner, Player guest, int product, int count, int seals)
    {
        var guests = EnsureMarketData(owner).Guests;
        // Ids count up from 1 within a market. The share comes on top of what the seller gets: 95
        // seals at a dividend of 0.1 give 9, and 5 seals give 1 instead of 0. It is only paid by
        // GiveShares.
        guests.Add(
            new GuestData
            {
                Id = guests.Count + 1,
                UserId = guest.UserId,
                Product = product,
                Count = count,
                At = Neighbours.ActionTime,
                Share = Math.Max(1, (int)(seals * StallOf(owner).Dividend)),
            }
        );
        Visits.RecordVisit(owner, guest, Visits.Traded);
        // The log lists all guests of this market, so a new one replaces those still waiting to be
        // sent.
        owner.Pushes.RemoveAll(static push => push is S_ACTIVITY_SOCIAL_MERCHANT_VISIT_LOG);
        owner.Pushes.Add(LogOf(owner));
    }

    // Lets a neighbour sell something at the stall of a friend, if it is wanted there.
    private void LetNeighbourSell(Player neighbour, Player player)
    {
        Refused.Unless(Friends.AreFriends(player, neighbour.UserId), Refusal.Condition, "Neighbours only sell at the stalls of friends.");
        var row = WishesOf(player).FirstOrDefault(row => Neighbours.RowOf(neighbour.UserId).Sells.Contains(row.ID));
        // Without a matching product this is 0, so the check below refuses both cases and the row
        // can't be null after it.
        int most =
            row == null
                ? 0
                : TradeRules.SalesLeft(
                    StallOf(neighbour),
                    isOwn: false,
                    PeekData(neighbour).Visits.GetValueOrDefault(player.UserId)?.Sold.GetValueOrDefault(row.ID) ?? 0,
                    0
                );
        Refused.Unless(most > 0, Refusal.NotNow, "The stall buys nothing that the neighbour can still sell.");
        // The count is drawn from both ids and the time of the action. The RESOURCE is thrown
        // away, since Sell gives neighbours nothing, and the returned item isn't taken from them
        // either.
        Sell(
            neighbour,
            player,
            row!.ID,
            Neighbours.RandomInRange([1, most], neighbour.UserId, player.UserId, Neighbours.ActionTime),
            new RESOURCE()
        );
        Visits.LetNeighbourVisit(player, neighbour, Visits.Traded);
    }
}
