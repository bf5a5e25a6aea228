/*
 * Sets the times of the market, connects its requests to their handlers, and pays out what players
 * earn there. Run follows from the clock, and a player's MarketData belongs to one run, while
 * StallData keeps the stall's level, the seals gained and the last report. During a market, SellTo
 * and ClaimShares add to Earned. Settle then pays the shares that weren't claimed and puts the
 * report in StallData, where GetVisits picks it up. Code that changes a stall gets its data
 * through EnsureMarketData, which also fixes the wishes.
 */
using Activity;

namespace Vantry.Server;

/// <summary>
/// The market that comes by raft, at the same time for all players. Players and neighbours have stalls there, which buy goods from others.
/// </summary>
internal sealed partial class Trade : Event<MarketData>
{
    public Trade()
        : base(GameFunctionType.SocialTrade)
    {
        // An id of 0 stands for the player's own stall.
        OnQuery<C_ACTIVITY_SOCIAL_MERCHANT_INFO, S_ACTIVITY_SOCIAL_MERCHANT_INFO>(
            (player, request) =>
                Describe(player, request.MerchantUserId == 0 ? player : PublicProfile.GetPlayer(player, request.MerchantUserId)),
            GameFunctionType.SocialTrade
        );
        OnCommand<C_ACTIVITY_SOCIAL_MERCHANT_SELL, S_ACTIVITY_SOCIAL_MERCHANT_SELL>(SellTo);
        OnCommand<C_ACTIVITY_SOCIAL_MERCHANT_VISIT_LOG, S_ACTIVITY_SOCIAL_MERCHANT_VISIT_LOG>(GetVisits, GameFunctionType.SocialTrade);
        OnCommand<C_GET_ACTIVITY_SOCIAL_MERCHANT_BONUS, S_GET_ACTIVITY_SOCIAL_MERCHANT_BONUS>(ClaimShares);
        OnCommand<C_ACTIVITY_SOCIAL_MERCHANT_UP_LEVEL, S_ACTIVITY_SOCIAL_MERCHANT_UP_LEVEL>(RaiseStallLevel, GameFunctionType.SocialTrade);
        OnCommand<C_ACTIVITY_SOCIAL_MERCHANT_EXCHANGE, S_ACTIVITY_SOCIAL_MERCHANT_EXCHANGE>(
            (player, _) =>
            {
                var run = RunOf(player);
                return new S_ACTIVITY_SOCIAL_MERCHANT_EXCHANGE
                {
                    List = { GoodsFor(player).Select(row => Describe(row, PeekData(player))) },
                    StartTime = run.Start,
                    EndTime = run.End,
                };
            },
            GameFunctionType.SocialTrade
        );
        OnCommand<C_ACTIVITY_SOCIAL_MERCHANT_EXCHANGE_BUY, S_ACTIVITY_SOCIAL_MERCHANT_EXCHANGE_BUY>(Buy);
        // Sets what a stall buys at the beginning, so that it doesn't change while the market is there.
        Schedule(player => IsOn(player) && !player.HasDataFrom<MarketData>(Run) ? 1 : 0, player => EnsureMarketData(player));
        // For trade seals the condition measures what the stall has gained over all markets, not
        // what the player holds now. It is 0 for other things.
        Conditions.AddMeasure(
            Condition.Get,
            static (player, asked) => asked.A == (int)CurrencyType.YuanBao ? player.Get<StallData>().Gained : 0
        );
        Mail.AddTrigger("StallLevel", static player => player.Get<StallData>().Level);
        // Gives null outside the selling time, so a stall can't be shared during the preview.
        Chat.StallOf = player =>
            IsOn(player) && World.Now >= Opens
                ? (
                    [
                        .. WishesOf(player)
                            .Select(row => new ChatData_SocialTradeShare_ItemData(row.ItemID, PriceOf(player, row), RateOf(player, row))),
                    ],
                    Opens,
                    Run.End
                )
                : null;
        // Turns a rate for each market into one for each day: 3 in a cycle of three days make 1 a
        // day.
        Neighbours.AddHabit(static temper => temper.Stalls * World.Day / CycleSeconds, LetNeighbourSell);
    }

    private S_ACTIVITY_SOCIAL_MERCHANT_VISIT_LOG GetVisits(Player player, C_ACTIVITY_SOCIAL_MERCHANT_VISIT_LOG _)
    {
        // Reports the result of the last market now, because the client is ready to show it.
        if (player.Get<StallData>() is { Untold: { } earned } stall)
        {
            // Cleared so that the report is sent only once.
            stall.Untold = null;
            player.Pushes.Add(earned);
        }

        return LogOf(player);
    }

    private S_ACTIVITY_SOCIAL_MERCHANT_SELL SellTo(Player player, C_ACTIVITY_SOCIAL_MERCHANT_SELL request)
    {
        var owner = PublicProfile.GetPlayer(player, request.MerchantUserId);
        var resource = new RESOURCE();
        // Sell runs first, as an argument. It checks the sale, pays the seals and returns the item
        // that Bag.Pay then takes from the player.
        Bag.Pay(player, Sell(player, owner, request.ProductId, request.Count, resource), request.Count, resource);
        var data = RequireData(player);
        return new S_ACTIVITY_SOCIAL_MERCHANT_SELL
        {
            MerchantUserId = owner.UserId,
            SellCount = data.Sold.Values.Sum(),
            ServeCount = GuestCount(RequireData(owner)),
            VisitCount = data.Visits.Count,
            ProductId = request.ProductId,
            Count = request.Count,
            Resource = resource,
        };
    }

    private S_GET_ACTIVITY_SOCIAL_MERCHANT_BONUS ClaimShares(Player player, C_GET_ACTIVITY_SOCIAL_MERCHANT_BONUS request)
    {
        var data = RequireData(player);
        // Takes either all open shares or the one with the given id. Shares already taken are left
        // out, so a repeated claim is refused.
        GuestData[] guests =
        [
            .. data.Guests.Where(guest => !guest.IsTaken && (request.Type == TradeRules.ClaimAll || guest.Id == request.Id)),
        ];
        Refused.Unless(guests.Length > 0, Refusal.NotNow, "There is no share that wasn't claimed.");
        var reply = new S_GET_ACTIVITY_SOCIAL_MERCHANT_BONUS
        {
            Ids = { guests.Select(static guest => guest.Id) },
            Resource = new RESOURCE(),
        };
        GiveShares(player, data, guests, reply.Resource);
        return reply;
    }

    /// <summary>The current market. Its times follow from the clock alone, so they are the same for all players.</summary>
    protected override Run Run
    {
        get
        {
            // Whole division rounds down to the start of the present cycle, so markets start at
            // multiples of the cycle's length.
            int start = World.Now / CycleSeconds * CycleSeconds;
            // During the pause the next market already counts as the current one. With a cycle of
            // 100 and a pause of 20, the time 250 gives 200 to 280, and 285 gives 300 to 380.
            start += World.Now < start + CycleSeconds - Numbers.MarketPause ? 0 : CycleSeconds;
            return new Run(start, start + CycleSeconds - Numbers.MarketPause, []);
        }
    }

    /// <summary>
    /// The market that the player waits for, or is at. If the present one is already over for them, because the clock was ahead, it is the next.
    /// </summary>
    private Run RunOf(Player player)
    {
        var run = Run;
        return player.IsRunOver<MarketData>(run) ? new Run(run.Start + CycleSeconds, run.End + CycleSeconds, []) : run;
    }

    private static SocialNumbers Numbers => World.Rows<SocialNumbers>()[0];
    /// <summary>
    /// From the start of one market to the next. A change to one of these numbers also moves the
    /// starts, because Run counts in multiples of this sum.
    /// </summary>
    private static int CycleSeconds => Numbers.MarketPreview + Numbers.MarketOpen + Numbers.MarketPause;

    /// <summary>When the stalls open. Before that players can only look at them.</summary>
    private int Opens => Run.Start + Numbers.MarketPreview;

    protected override void Settle(Player player, MarketData data)
    {
        if (Neighbours.Contains(player.UserId))
        {
            return;
        }

        GuestData[] guests = [.. data.Guests.Where(static guest => !guest.IsTaken)];
        // Read before the remaining shares are given: players who did nothing at the market get no report of it.
        var earned = data.Earned;
        if (guests.Length > 0)
        {
            var resource = new RESOURCE();
            GiveShares(player, data, guests, resource);
            player.Pushes.Add(new User.S_PUSH_RESOURCE { Resource = resource });
        }

        // GiveShares added the remaining shares to this same object, so the total has to be summed
        // after it.
        if (earned != null)
        {
            earned.Total = earned.TotalSelfSell + earned.TotalVisitSell + earned.TotalServeBonus;
            // Kept outside the market's data until GetVisits sends it. A report that wasn't
            // fetched by then is replaced.
            player.Get<StallData>().Untold = earned;
        }
    }

    /// <summary>The player's data of the current market. It may be changed.</summary>
    private MarketData EnsureMarketData(Player player)
    {
        var data = RequireData(player);
        // An empty list means that nothing was chosen yet. Once it is filled, a new level of the
        // player no longer changes the stall during this market.
        if (data.Wishes.Count == 0)
        {
            data.Wishes.AddRange(ChooseWishes(player));
        }

        return data;
    }

    /// <summary>
    /// A stored level of 0 counts as 1, so there is a row for players who never raised their stall.
    /// Neighbours have no stored level; theirs comes from their growth.
    /// </summary>
    private static DRSocialLevel StallOf(Player owner) =>
        World.Tables.DTSocialLevel[
            Math.Max(1, Neighbours.Contains(owner.UserId) ? Neighbours.GrowthOf(owner).Stall : owner.Get<StallData>().Level)
        ];

    /// <summary>
    /// Gives the seals and counts them in Gained, which the stall's info, the condition on seals
    /// and Settle's payments share as one running total.
    /// </summary>
    private static void Earn(Player player, int seals, RESOURCE resource)
    {
        player.Give((int)CurrencyType.YuanBao, seals, resource);
        player.Get<StallData>().Gained += seals;
    }

    private static void GiveShares(Player player, MarketData data, GuestData[] guests, RESOURCE resource)
    {
        // Both callers pass only shares that weren't taken yet. This method doesn't check it
        // again, so a taken one would be paid twice.
        int share = guests.Sum(static guest => guest.Share);
        Array.ForEach(guests, static guest => guest.IsTaken = true);
        data.Earned ??= new S_ACTIVITY_SOCIAL_MERCHANT_SETTLE();
        data.Earned.TotalServeBonus += share;
        Earn(player, share, resource);
    }

    private static S_ACTIVITY_SOCIAL_MERCHANT_UP_LEVEL RaiseStallLevel(Player player, C_ACTIVITY_SOCIAL_MERCHANT_UP_LEVEL request)
    {
        // The row of the present level holds the conditions and the price for the next one. A new
        // stall counts as level 1, so the first raise leads to level 2.
        var row = StallOf(player);
        Refused.Unless(
            World.Tables.DTSocialLevel.GetOrDefault(row.ID + 1) != null
                && row.LvUpCondition.TrueForAll(asked => Conditions.IsMet(player, asked)),
            Refusal.Condition,
            $"The stall has the highest level, or doesn't meet the conditions for level {row.ID + 1}."
        );
        player.Get<StallData>().Level = row.ID + 1;
        var reply = new S_ACTIVITY_SOCIAL_MERCHANT_UP_LEVEL { Level = row.ID + 1, Resource = new RESOURCE() };
        foreach (var part in PurseRules.PriceOf(World.Tables, row.ConsumedItem))
        {
            Bag.Pay(player, part.ID, part.Num, reply.Resource);
        }

        return reply;
    }
}
