/*
 * Checks the game server's limits on one player: the tests send protobuf requests through Ask and
 * expect Refused, or an empty reward, where a limit applies. They set up their cases by writing
 * straight into m_Player's data and island or by shifting World.ClockOffset, and often send the
 * same request object again, so that only the changed state can explain a different answer. Elves
 * replaces the player's elves, and MergeOf builds merge requests whose order of results the merge
 * tests rely on. The test about the clock sends no request; it plants future times and calls the
 * server's own functions to see them pulled back.
 */
using CommonMap;
using GameExpand;
using Google.Protobuf;
using Merge;
using MergeItem;
using Pack;
using Stage;
using Vantry.Config;
using Vantry.Server;
using COORD = CommonMap.COORD;

namespace Vantry.Tests.Server;

/// <summary>Usual requests, but sent too often, too early or for too much. Afterwards the right request must still work.</summary>
public sealed class CheatingByRepetitionTest : PlayerTest
{
    private const int c_Row = 13;
    private const int c_OneTimePack = 57002;
    /// <summary>
    /// 3650 days of 86,400 seconds.
    /// </summary>
    private const int c_TenYears = 315_360_000;

    /// <summary>
    /// xUnit creates a new instance for each test case, so the island is cleared before each one,
    /// each row of the theory included.
    /// </summary>
    public CheatingByRepetitionTest()
        : base(40) => ClearIsland();

    [Fact]
    public void Tired_elves_are_woken_for_the_first_journey_only()
    {
        var elves = Elves(2);
        var wake = new C_USER_TRAVEL_GUIDE_ELF_CAPACITY { ElfIds = { elves.Select(static elf => elf.ElfId) } };
        // The elves have just been given and still have capacity, so there is nothing to wake yet.
        Assert.Throws<Refused>(() => Ask(wake));
        Array.ForEach(elves, static elf => elf.Capacity = 0);
        // Other elves are awake, but away in a stage.
        m_Player.Give(elves[0].ConfigId!.Value, 2, new RESOURCE());
        foreach (var other in m_Player.Data.Elfs.Except(elves))
        {
            other.Position = Map.Stage;
        }

        Ask(wake);
        Assert.All(elves, static elf => Assert.True(elf.Capacity > 0));
        // Emptied a second time, so that the next refusal can't come from elves that are still
        // awake. Only WokenOn stands in the way then.
        Array.ForEach(elves, static elf => elf.Capacity = 0);
        Assert.Throws<Refused>(() => Ask(wake));
        // The request works again on the next day.
        m_Player.Get<TravelData>().WokenOn--;
        Ask(wake);
    }

    [Fact]
    public void Who_asks_again_before_merging_draws_the_same()
    {
        // Thing and product must both cover a single cell, because the tests lay things side by
        // side in one row. A CombosObj1 without a row gives null, which fails the pattern as well.
        var row = World.Tables.DTItemDef.DataList.First(static row =>
            row is { CopyChance: > 0, W: 1, H: 1 } && World.Tables.DTItemDef.GetOrDefault(row.CombosObj1) is { W: 1, H: 1 }
        );
        foreach (bool isLucky in new[] { true, false })
        {
            // Plants a seed whose first roll is known: below CopyChance for the lucky pass, not
            // below it for the other. The comparison with CopyChance is evaluated before the one
            // with isLucky.
            m_Player.Data.Luck[row.ID] = Enumerable
                .Range(0, 10_000)
                .First(luck => new Random(luck).NextSingle() < row.CopyChance == isLucky);
            var things = Lay();
            var drawn = Draw(1);
            var again = Draw(1);
            // Drawn for a count of 100, while the merge below makes a single product. Its id must
            // therefore be refused.
            var all = Draw(100);
            Assert.Equal(isLucky, drawn.Quantity > 0);
            // Twenty more draws must not move the luck on; otherwise a player could ask until a
            // lucky one came.
            Assert.All(Enumerable.Range(0, 20), _ => Assert.Equal(drawn.Quantity, Draw(1).Quantity));
            Assert.Throws<Refused>(() => Ask(MergeOf(things, row, all.PreParamId)));
            // In the game a refused request changes nothing. Here its changes have to be removed.
            things = Lay();
            // The unlucky pass claims no copy, so the merge itself is accepted in both passes.
            Ask(MergeOf(things, row, isLucky ? drawn.PreParamId : ""));
            // Only the merge uses up the luck. With the key gone, later draws no longer depend on
            // the planted seed.
            Assert.DoesNotContain(row.ID, m_Player.Data.Luck.Keys);
            // What else was drawn before this merge brings nothing any more.
            things = Lay();
            var late = MergeOf(things, row, again.PreParamId);
            // Index 1 is the claimed copy, which exists only if the draw had an id, so an unlucky
            // draw must carry one too. With type 3 the outdated id is refused; with type 1, as
            // below, it is accepted but adds no bubble.
            late.Process[0].MergeResult[1].Type = 3;
            Assert.Throws<Refused>(() => Ask(late));
            things = Lay();
            Assert.Empty(((S_MAP_MERGE_ITEM)Ask(MergeOf(things, row, again.PreParamId))).AddBubble);
        }

        ITEM[] Lay()
        {
            ClearIsland();
            return [.. new[] { -16, -14, -13 }.Select(x => m_Player.Island.Create(row.ID, new COORD { X = x, Y = c_Row }))];
        }

        // Sends a single condition, so the first entry of PreParams is the whole answer.
        S_GET_PRE_PARAM_RESULT Draw(uint count) =>
            Ask<S_GET_PRE_PARAMS>(
                new C_GET_PRE_PARAMS
                {
                    ConditionList =
                    {
                        new C_GET_PRE_PARAM_CONDITION
                        {
                            Type = 1,
                            ConfigId = (uint)row.ID,
                            Count = count,
                        },
                    },
                }
            ).PreParams[0];
    }

    [Theory]
    [InlineData("asks twice", 2, 1)]
    [InlineData("asks for many at once", 1, 60)]
    public void Luck_that_was_told_several_times_counts_once(string trick, int requests, int conditions)
    {
        // The seed planted below has exactly one hit in its first three rolls. With two requests
        // it is the first roll, so both answers are lucky; with one request the first roll misses,
        // and the hit has to turn up among the sixty conditions.
        var row = World.Tables.DTItemDef.DataList.First(static row =>
            row is { CopyChance: > 0, W: 1, H: 1 } && World.Tables.DTItemDef.GetOrDefault(row.CombosObj1) is { W: 1, H: 1 }
        );
        // One of the first three draws is lucky, so a merge with two products brings one copy at most.
        m_Player.Data.Luck[row.ID] = Enumerable
            .Range(0, 1_000_000)
            .First(luck =>
                new Random(luck) is var dice
                && Enumerable.Range(0, 3).Where(_ => dice.NextSingle() < row.CopyChance).Count() == 1
                && new Random(luck).NextSingle() < row.CopyChance == requests > 1
            );
        // Five things, at X from -16 to -12, for a merge with two products.
        ITEM[] things = [.. Enumerable.Range(-16, 5).Select(x => m_Player.Island.Create(row.ID, new COORD { X = x, Y = c_Row }))];
        // Collects the ids of two lucky draws. The query is lazy, so a request is sent only when
        // the query reaches it, and Take ends it after the second id.
        string[] lucky =
        [
            .. Enumerable
                .Range(0, requests)
                .SelectMany(_ =>
                    Ask<S_GET_PRE_PARAMS>(
                        new C_GET_PRE_PARAMS
                        {
                            ConditionList =
                            {
                                Enumerable.Repeat(
                                    new C_GET_PRE_PARAM_CONDITION
                                    {
                                        Type = 1,
                                        ConfigId = (uint)row.ID,
                                        Count = 1,
                                    },
                                    conditions
                                ),
                            },
                        }
                    ).PreParams
                )
                .Where(static drawn => drawn.Quantity > 0)
                .Select(static drawn => drawn.PreParamId)
                .Take(2),
        ];
        // Without two lucky ids the refusal at the end would prove nothing. The name of the trick
        // is shown if this fails.
        Assert.True(lucky.Length == 2, trick);
        var merge = MergeOf(things, row, lucky[0]);
        var step = merge.Process[0];
        // Add appends, so index 1 is still the first copy on the next line. The step ends up as
        // product, copy, product, copy, with the second product in the cell of the second thing (X
        // = -15).
        step.MergeResult.Add(new C_MAP_MERGE_PROCESS_RESULT(step.MergeResult[0]) { X = things[1].Coord.X });
        step.MergeResult.Add(new C_MAP_MERGE_PROCESS_RESULT(step.MergeResult[1]) { CopyPreParamId = lucky[1] });
        AssertRefused(merge);
    }

    [Fact]
    public void A_picture_a_day_pays_whichever_elf_is_in_it()
    {
        var elves = Elves(2);
        Assert.NotNull(Share(10201, elves[0]).Resource);
        // A reward already taken isn't refused: the answer comes back without a Resource.
        Assert.Null(Share(10201, elves[1]).Resource);
        // These pictures are rewarded once for each elf.
        Assert.NotNull(Share(10203, elves[0]).Resource);
        Assert.NotNull(Share(10203, elves[1]).Resource);
        Assert.Null(Share(10203, elves[1]).Resource);
        // A day later picture 10201 pays again, but 10203 doesn't for an elf that already had it:
        // one limit is daily, the other isn't.
        World.ClockOffset += World.Day;
        // The offset belongs to World and not to the player, so it is put back even if an
        // assertion fails.
        try
        {
            Assert.NotNull(Share(10201, elves[1]).Resource);
            Assert.Null(Share(10203, elves[1]).Resource);
        }
        finally
        {
            World.ClockOffset -= World.Day;
        }

        S_POINT_SHARE_REWARD Share(int id, ELF elf) =>
            Ask<S_POINT_SHARE_REWARD>(new C_POINT_SHARE_REWARD { Id = id, ElfConfigId = elf.ConfigId ?? 0 });
    }

    [Fact]
    public void The_last_one_is_paid_for_once_however_many_have_ordered()
    {
        // All five orders are accepted, because an order that isn't paid doesn't use up the
        // purchase limit.
        string[] orders = [.. Enumerable.Range(0, 5).Select(_ => Order())];
        // The filter itself reports the payments, one after the other: orders[1] takes the only
        // purchase and the three after it are turned down. orders[0] is left out here and tried
        // last.
        Assert.Equal([orders[1]], orders.Skip(1).Where(order => Orders.MarkAsPaid(m_Player, order, 6)));
        Assert.Throws<Refused>(Order);
        // If the payment is reported twice, the order is still paid.
        Assert.True(Orders.MarkAsPaid(m_Player, orders[1], 6));
        Assert.Equal(1, Ask<S_PACK_ORDER_DELIVER>(new C_PACK_ORDER_DELIVER { OrderId = orders[1] }).BuyCount);
        // An order that was never paid can't be delivered, and once the limit is reached it can't
        // be paid either.
        Assert.Throws<Refused>(() => Ask(new C_PACK_ORDER_DELIVER { OrderId = orders[0] }));
        Assert.False(Orders.MarkAsPaid(m_Player, orders[0], 6));

        string Order() => Ask<S_PACK_CREATE_ORDER>(new C_PACK_CREATE_ORDER { ProductId = c_OneTimePack }).OrderId;
    }

    [Fact]
    public void Nobody_wins_sooner_than_a_game_can_be_played()
    {
        var house = World.Tables.DTMiniGameHouse.DataList.First(static row => row.IsOpenOn(World.DateOf(World.Today)));
        var won = new C_MINI_GAME_COLLECTION_REWARD { MiniGameId = house.GameID[0], Rank = "A" };
        Ask(won);
        Assert.Throws<Refused>(() => Ask(won));
        // Moves the last win back instead of the clock, so the day and the open games stay the
        // same.
        m_Player.Get<GameHouseData>().WonAt -= MiniGameRules.MinSecondsPerGame;
        Ask(won);
        // A game that began yesterday counts, too.
        m_Player.Get<GameHouseData>().WonAt -= MiniGameRules.MinSecondsPerGame;
        Ask(
            new C_MINI_GAME_COLLECTION_REWARD
            {
                MiniGameId = World
                    .Tables.DTMiniGameHouse.DataList.First(static row =>
                        !row.IsOpenOn(World.DateOf(World.Today)) && row.IsOpenOn(World.DateOf(World.Today - 1))
                    )
                    .GameID[0],
                Rank = "A",
            }
        );
        // Three wins were accepted; the refused one must not be counted.
        Assert.Equal(3, Ask<S_MINI_GAME_INFO>(new C_MINI_GAME_INFO()).DailyTaskCount);
        // On a Friday it is already Saturday for players further east, so games of the weekend count. On a Thursday they don't.
        var atWeekends = new C_MINI_GAME_COLLECTION_REWARD
        {
            MiniGameId = World.Tables.DTMiniGameHouse[MiniGameType.YuanBao].GameID[0],
            Rank = "A",
        };
        // The first step leads to the Thursday and the second to the Friday, so the test has to
        // start on a Wednesday.
        World.ClockOffset += World.Day;
        Assert.Throws<Refused>(() => Ask(atWeekends));
        World.ClockOffset += World.Day;
        Ask(atWeekends);
    }

    [Fact]
    public void A_locked_case_stays_closed()
    {
        // Any() makes sure that there is a game for First() to pick below.
        var row = World.Tables.DTItemDef.DataList.First(static row => row.CustomFunction == Categories.MiniGame && row.MiniGameIds.Any());
        var item = m_Player.Island.Create(row.ID, new COORD { X = -14, Y = c_Row });
        var open = new C_MINI_GAME_REWARD
        {
            ItemId = item.ItemId,
            Id = row.MiniGameIds.First(),
            Rank = "A",
        };
        item.Lock = true;
        Assert.Throws<Refused>(() => Ask(open));
        item.Lock = false;
        Ask(open);
    }

    [Fact]
    public void What_has_a_padlock_isnt_used_up()
    {
        // Both have to be constants, because the switch below uses them as patterns. The key isn't
        // one and falls through to the last arm.
        const int coin = 200101;
        const int pile = 200191;
        foreach (int thing in (int[])[coin, pile, StageRules.Keys[0]])
        {
            // The request for the coin names a cell and not an ItemId, so its X and Y must match
            // this place.
            var item = m_Player.Island.Create(thing, new COORD { X = -14, Y = c_Row });
            IMessage use = thing switch
            {
                coin => new C_ITEM_CLICK_GENERATE { X = -14, Y = c_Row },
                pile => new C_USE_OVERFLOW_CURRENCY { ItemId = item.ItemId },
                _ => new C_STAGE_UNLOCK { Type = 1, ItemId = item.ItemId },
            };
            item.Lock = true;
            Assert.Throws<Refused>(() => Ask(use));
            item.Lock = false;
            Ask(use);
            // Being used up also frees the cell for the next thing in the loop.
            Assert.False(m_Player.Island.Has(item.ItemId));
        }
    }

    [Fact]
    public void What_began_while_the_clock_was_ahead_lasts_no_longer()
    {
        int later = World.Now + c_TenYears;
        int right = World.Tables.DTRightsTotal.DataList[0].ID;
        var rights = m_Player.Get<RightsData>();
        // A right that starts in ten years and lasts 60 seconds. DescribeAll is called for its
        // side effect: it must bring the end back to at most 60 seconds from now.
        rights.Held[right] = later + 60;
        rights.Since[right] = later;
        Rights.DescribeAll(m_Player);
        Assert.InRange(rights.Held[right], World.Now, World.Now + 60);
        m_Player.Give(World.Tables.DTFlyItemDef.DataList.First(static row => row.TapMaxCount != 1).ID, 1, new RESOURCE());
        var floating = m_Player.Get<FlyItemsData>().Items[0];
        floating.LastClickTime = later;
        FlyItems.ItemsOf(m_Player);
        Assert.InRange(floating.LastClickTime, 0, World.Now);
        // Both times are due only in ten years. RunDueEvents must bring them back to within 180
        // seconds and one hour, or the events would stay away that long.
        m_Player.Get<TrainsData>().Neighbours[1] = later;
        m_Player.Get<NeighboursData>().Next = later;
        Feature.RunDueEvents(m_Player);
        Assert.InRange(m_Player.Get<TrainsData>().Neighbours[1], World.Now, World.Now + 180);
        Assert.InRange(m_Player.Get<NeighboursData>().Next, World.Now, World.Now + World.Hour);
    }

    /// <summary>
    /// Removes the player's elves first, so the result holds only those given here, and fewer than
    /// count if the table has too few suitable rows. The array keeps the player's own ELF objects,
    /// so changing one changes the player's data, while elves given later don't appear in it.
    /// </summary>
    private ELF[] Elves(int count)
    {
        m_Player.Data.Elfs.Clear();
        foreach (var row in World.Tables.DTElfConfig.DataList.Where(static row => row is { TravelUnenable: false, Level: > 0 }).Take(count))
        {
            m_Player.Give(row.ID, 1, new RESOURCE());
        }

        return [.. m_Player.Data.Elfs];
    }

    /// <summary>
    /// Builds a merge with one step. Result 0 is the product, placed in the cell of the first item,
    /// so items must not be empty; result 1 is the copy and is there only if a draw is claimed.
    /// Callers change results by these indexes.
    /// </summary>
    private static C_MAP_MERGE_ITEM MergeOf(ITEM[] items, DRItemDef row, string drawn)
    {
        var step = new C_MAP_MERGE_ITEM_PROCESS
        {
            MergeItems =
            {
                items.Select(static item => new C_MAP_MERGE_ITEM_PROCESS_ORIGINAL
                {
                    ItemId = item.ItemId,
                    ConfigId = item.ConfigId,
                    Type = 1,
                }),
            },
            MergeResult =
            {
                new C_MAP_MERGE_PROCESS_RESULT
                {
                    ConfigId = (uint)row.CombosObj1,
                    Type = 2,
                    X = items[0].Coord.X,
                    Y = items[0].Coord.Y,
                },
            },
        };
        if (drawn != "")
        {
            step.MergeResult.Add(
                new C_MAP_MERGE_PROCESS_RESULT
                {
                    ConfigId = (uint)World.Tables.DTGlobalConstant.Data.CopyJarID,
                    Type = 1,
                    CopyPreParamId = drawn,
                }
            );
        }

        return new C_MAP_MERGE_ITEM { Process = { step } };
    }
}
