/*
 * Answers the requests to list pools, buy tickets and draw prizes, and registers the daily work
 * and the pool tasks. Draw checks everything first, then settles the price, calls DrawPrize for
 * each prize, and reports the new counts. Pool state lives in the player's DrawsData and is
 * reached through PoolDataOf, which creates it on first use. Requests that name a pool go through
 * Find, which lets only open pools pass.
 */
using GameExpand;

namespace Vantry.Server;

/// <summary>Pools of prizes, from which players draw. After a number of draws a good prize is certain, and some draws are free.</summary>
internal sealed partial class Draws : Feature
{
    public Draws()
    {
        // While the draw function is closed to the player, this query answers with an empty list.
        OnQuery<C_PRIZE_POOL_INFO, S_PRIZE_POOL_INFO>(
            static (player, _) =>
                new S_PRIZE_POOL_INFO
                {
                    PrizePoolList =
                    {
                        Conditions.IsOpen(player, GameFunctionType.DrawCard)
                            ? World
                                .Tables.DTPrizePool.DataList.Where(IsOpen)
                                .OrderBy(static pool => pool.Priority)
                                .Select(pool => Describe(player, pool))
                            : [],
                    },
                }
        );
        OnCommand<C_PRIZE_POOL_DRAW, S_PRIZE_POOL_DRAW>(Draw, GameFunctionType.DrawCard);
        OnCommand<C_PRIZE_POOL_BUY_TICKET, S_PRIZE_POOL_BUY_TICKET>(BuyTickets, GameFunctionType.DrawCard);
        // A pack is on sale only while at least one open pool lists its product.
        AddProducts(
            ProductType.LimitDrawCardPack,
            static (player, product) =>
                Conditions.IsOpen(player, GameFunctionType.DrawCard)
                && World.Tables.DTPrizePool.DataList.Any(pool => IsOpen(pool) && PacksOf(pool).Any(pack => pack.Product == product.ID))
        );
        // BeginDay sets Day to today, which moves the next daily time on. The time is 0 as long as
        // the function is closed to the player.
        Schedule(
            static player => !Conditions.IsOpen(player, GameFunctionType.DrawCard) ? 0 : player.NextDailyTime(player.Get<DrawsData>().Day),
            BeginDay
        );
        AddTaskHandlers();
    }

    private static S_PRIZE_POOL_BUY_TICKET BuyTickets(Player player, C_PRIZE_POOL_BUY_TICKET request)
    {
        var pool = Find(request.PrizePoolId);
        // Zero and negative quantities are refused here, before the price is multiplied by them.
        Refused.Unless(
            !pool.Special && request.Quantity is > 0 and <= DrawRules.LargeDrawCount,
            Refusal.Mismatch,
            $"{request.Quantity} tickets for pool {pool.ID} can't be bought."
        );
        var reply = new S_PRIZE_POOL_BUY_TICKET { Resource = new RESOURCE() };
        // At a price of 100, three tickets cost 300 diamonds. Payment comes first, so that no
        // tickets are handed out if it throws.
        player.Pay(CurrencyType.Diamond, request.Quantity * World.Tables.DTGlobalConstant.Data.DrawCardPrize, reply.Resource);
        player.Give(pool.Tickets, request.Quantity, reply.Resource);
        return reply;
    }

    /// <summary>Draws one prize. If none of the guaranteed group came for a number of draws, the next one is from that group.</summary>
    public static DRPrizeList DrawPrize(DRPrizePool pool, PoolData data, out bool isCertain)
    {
        isCertain = false;
        if (pool.LuckyPoint > 0)
        {
            // The current draw is counted before the test. With a LuckyPoint of 80 and a Count of
            // 79, this draw makes it 80 and is certain. Pools with a LuckyPoint of 0 don't count
            // at all.
            data.Count++;
            isCertain = data.Count >= pool.LuckyPoint;
        }

        if (isCertain)
        {
            // Only a certain draw sets the count back. A prize picked by chance leaves it as it
            // is, whatever its group.
            data.Count = 0;
        }

        // The choice has two stages: first a group by its Chance, unless the guaranteed one is
        // due, then a prize within it by ItemWeight.
        var prizes = DrawRules.PrizesOf(
            World.Tables,
            isCertain
                ? pool.GuaranteedGroupID
                : pool.RewardWeightGroup[Chance.PickIndex(pool.RewardWeightGroup, static group => group.Chance)].GroupID
        );
        return prizes[Chance.PickIndex(prizes, static prize => prize.ItemWeight)];
    }

    /// <summary>
    /// Even a query may add an entry here, because the data of a pool is created when it is first
    /// asked for.
    /// </summary>
    private static PoolData PoolDataOf(Player player, DRPrizePool pool)
    {
        var pools = player.Get<DrawsData>().Pools;
        if (!pools.TryGetValue(pool.ID, out var data))
        {
            data = new PoolData();
            pools.Add(pool.ID, data);
        }

        // The time is capped on every access, so that FreeAt and the client work with the capped
        // value.
        data.LastFreeAt = World.CapAtNow(data.LastFreeAt);
        return data;
    }

    private static DRPrizePool Find(int id)
    {
        var pool = World.Tables.DTPrizePool.GetOrDefault(id);
        // An unknown and a closed pool get the same refusal, so callers receive a pool that exists
        // and is open.
        Refused.Unless(pool != null && IsOpen(pool), Refusal.NotNow, $"There is no pool {id}, or it isn't open now.");
        return pool;
    }

    private static PRIZE_POOL_INFO Describe(Player player, DRPrizePool pool)
    {
        var data = PoolDataOf(player, pool);
        // A pool without a run is sent with -1 for both its start and its end.
        var run = RunOf(pool);
        return new PRIZE_POOL_INFO
        {
            PrizePoolId = pool.ID,
            DrawCardNum = data.Count,
            StartTime = run?.Start ?? -1,
            EndTime = run?.End ?? -1,
            NewFreeDrawCount = data.FreeToday,
            LastFreeDrawAt = data.LastFreeAt,
            DayCount = data.Today,
            IsCanFirstFree10 = HasFirstTen(player, pool),
            PackList = { PacksOf(pool).Select(pack => Describe(player, pack)) },
        };
    }

    private static PRIZE_POOL_PACK_LIST Describe(Player player, PrizePoolPack pack)
    {
        var product = World.Tables.DTProduct[pack.Product];
        // A product names reward groups, and each group holds lists of rewards. The two SelectMany
        // steps flatten these into single pairs of ID and number for the text.
        return new PRIZE_POOL_PACK_LIST
        {
            PackId = product.ID,
            Name = player.Text(product.KeyName),
            Desc = player.Text(product.KeyDesc),
            Image = pack.Image,
            BuyCount = Purchases.ShownCountOf(player, product),
            Reward = RewardText.Format(
                product
                    .ItemReward.SelectMany(static group => World.Tables.DTRewardGroup[group].RewardList)
                    .SelectMany(static rewards => rewards)
                    .Select(static reward => (reward.ID, reward.Num))
            ),
        };
    }

    // The first ten draws are free, and bring the same prizes to all players. They are only offered in the pool with these prizes.
    private static List<int> FirstTen => World.Tables.DTGlobalConstant.Data.FirstFreeDrawCardReward;

    /// <summary>
    /// The count is checked before FirstTen[0] is read, and it also makes FirstTen[i] valid for
    /// each prize in Draw. The pool is recognised by the weight group of the first prize alone.
    /// </summary>
    private static bool HasFirstTen(Player player, DRPrizePool pool) =>
        !player.Get<DrawsData>().HasDrawnFirstTen
        && FirstTen.Count == DrawRules.LargeDrawCount
        && pool.RewardWeightGroup.Exists(static group => group.GroupID == World.Tables.DTPrizeList[FirstTen[0]].WeightGroup);

    private static S_PRIZE_POOL_DRAW Draw(Player player, C_PRIZE_POOL_DRAW request)
    {
        // The refusals come before payment, prizes and counts, so a refused request changes none
        // of these.
        var pool = Find(request.PrizePoolId);
        var data = PoolDataOf(player, pool);
        int count = request.Count;
        Refused.Unless(
            count is 1 or DrawRules.LargeDrawCount,
            Refusal.Mismatch,
            $"1 or {DrawRules.LargeDrawCount} prizes are drawn at once, not {count}."
        );
        Refused.Unless(
            DrawRules.MayDraw(pool, data.Today, count),
            Refusal.Tomorrow,
            $"Pool {pool.ID}: {count} more draws are too many after {data.Today} today."
        );
        bool isFirstTen = count == DrawRules.LargeDrawCount && HasFirstTen(player, pool);
        // A single draw that is due counts as free even if the request didn't ask for that.
        bool isFreeOne = count == 1 && DrawRules.FreeAt(pool, data.FreeToday, data.LastFreeAt) <= World.Now;
        // If the client showed the draw as free, it is refused rather than charged.
        Refused.Unless(isFirstTen || isFreeOne || request.IsFree != DrawRules.Free, Refusal.NotNow, "The draw isn't free any more.");
        var reply = new S_PRIZE_POOL_DRAW
        {
            PrizePoolId = pool.ID,
            Count = count,
            Resource = new RESOURCE(),
        };
        if (isFreeOne)
        {
            // Both values feed FreeAt, which decides when the next single draw is free.
            data.FreeToday++;
            data.LastFreeAt = World.Now;
        }
        else if (!isFirstTen)
        {
            player.Pay(pool.Tickets, count, reply.Resource);
        }

        // The flag must be set before the reply is filled, because HasFirstTen reads it again
        // there. Combining with "or" keeps it set on later draws.
        player.Get<DrawsData>().HasDrawnFirstTen |= isFirstTen;
        for (int i = 0; i < count; i++)
        {
            // The first ten also pass through DrawPrize, so they count towards the certain prize.
            // If the tenth draw is certain, its guaranteed prize is given instead of FirstTen[9].
            var prize = DrawPrize(pool, data, out bool isCertain);
            prize = isFirstTen && !isCertain ? World.Tables.DTPrizeList[FirstTen[i]] : prize;
            // One certain prize among the ten is enough to set this to 1.
            reply.IsTriggerLuckyPoint |= isCertain ? 1 : 0;
            reply.PrizeIds.Add(prize.ID);
            player.Give(prize.ItemID, prize.ItemCount, reply.Resource);
            player.Give(prize.PointsType, prize.PointsCount, reply.Resource);
        }

        // The limit was tested against the old value with count added, so the whole batch is
        // counted only once it has been drawn.
        data.Today += count;
        player.ReportDeed(Condition.DrawCard, pool.ID, count);
        reply.DrawCardNum = data.Count;
        reply.NewFreeDrawCount = data.FreeToday;
        reply.LastFreeDrawAt = data.LastFreeAt;
        reply.DayCount = data.Today;
        reply.IsCanFirstFree10 = HasFirstTen(player, pool);
        return reply;
    }
}
