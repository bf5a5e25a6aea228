/*
 * Tests the server's requests for stages: merges, outlines, harvests, the shop, the bag, fog,
 * clouds, tickets and copy jars. The constructor enters stage 101 with one elf and empties the
 * board, so a test starts without leftovers. Requests go through Ask, which throws Refused when
 * one is turned down, so a bare Ask already checks that a request is accepted. Honest sequences
 * have their own tests, while s_Forgeries pairs a name with a function that prepares the state and
 * returns one bad request for Nobody_gets_anything_who to send. Tests also edit the player's
 * StagesData and currencies directly, to shift clocks or hand out means.
 */
using CommonMap;
using Google.Protobuf;
using Stage;
using Vantry.Config;
using Vantry.Server;
using COORD = CommonMap.COORD;

namespace Vantry.Tests.Server;

/// <summary>Requests in the first stage that ask for more than the player can have.</summary>
public sealed class CheatingInStagesTest : PlayerTest
{
    private const int c_Stage = 101;
    private const int c_Berry = 1200201;
    private const int c_Cherries = 1200202;
    private const int c_PlaceSetting = 1200103;
    private const int c_Letter = 1200501;
    private const int c_Tangerine = 1200203;
    private const int c_Key = 1200601;
    private const int c_Clouds = 1;
    /// <summary>
    /// Fill aims at this one outline, so a second Fill in the same test meets an outline that is
    /// already filled unless the test reopens it.
    /// </summary>
    private const int c_OutlineX = 3;
    private const int c_OutlineY = 5;
    private const int c_TreeX = 3;
    private const int c_TreeY = 3;
    private const int c_MergeTask = 250001;

    private readonly StagesData m_Data;
    /// <summary>
    /// The constructor brings this elf into the stage; tests set its Position to 1, the value a
    /// victory leaves, before they bring it in again.
    /// </summary>
    private readonly ELF m_Elf;

    public CheatingInStagesTest()
        : base(GameFunctionType.Stage)
    {
        m_Data = m_Player.Get<StagesData>();
        m_Data.IsOpen = true;
        // Entering with one elf costs one ticket, so one of these two is left when a test starts.
        // The forgery that brings two elves relies on that.
        m_Player[CurrencyType.StageTicket] = 2;
        m_Elf = Elves.Add(m_Player, Elf.Petalpip, new RESOURCE());
        Ask(new C_STAGE_MAP { StageId = c_Stage, ElfIds = { m_Elf.ElfId } });
        foreach (var item in Board.Items.ToArray())
        {
            Board.Remove(item);
        }
    }

    // The board is read anew for each request.
    private Board Board => StageLevel.Of(m_Player).Board;

    [Fact]
    public void What_an_honest_client_asks_is_done()
    {
        var data = m_Data.Stages[c_Stage];
        var task = m_Player.Get<ChapterTasksData>().Island = new TaskData { TaskId = c_MergeTask };
        // Two rounds are needed: the task counts both merges and ends at 2, while the stars must
        // read the same after the second as after the first.
        for (int i = 0; i < 2; i++)
        {
            Ask(MergeOf(Berries(3)));
            Assert.Equal([c_Cherries], Board.Items.Select(static item => (int)item.ConfigId));
            // Only the first item of a kind brings stars.
            Assert.Equal(World.Tables.DTStageItemDef[c_Cherries].Star, data.Stars[1]);
            Board.Remove(Board.Items.Single());
        }

        Assert.Equal(2, task.Count);
        Ask(Fill(Create(c_PlaceSetting, 0)));
        Assert.Single(m_Data.Stages[c_Stage].Filled);
        int? strength = m_Elf.Capacity;
        var tree = Ask<S_STAGE_HARVEST_FINISH>(
            new C_STAGE_HARVEST_FINISH
            {
                X = c_TreeX,
                Y = c_TreeY,
                Type = 1,
            }
        ).Resource;
        Assert.Equal((strength - 1, 1u), (m_Elf.Capacity, tree.ChangeStageMap.Single().HarvestCount));
        Assert.NotEmpty(tree.WaitPlaceStageItems);
        int gold = m_Player[CurrencyType.Gold];
        Ask(new C_STAGE_ITEM_SELL { ItemId = Create(c_Letter, 1).ItemId });
        Assert.True(m_Player[CurrencyType.Gold] > gold);
    }

    /// <summary>
    /// Wins the stage with few requests: the server's record of filled outlines is edited until one
    /// is open, then a normal request fills it.
    /// </summary>
    [Fact]
    public void A_stage_is_won_once_whoever_is_still_at_work()
    {
        const int outlines = 5;
        // Create counts only free tiles, so with a growing index the three items land on the tiles
        // that were numbered 0, 2 and 4 at the start.
        ITEM first = Create(c_PlaceSetting, 0);
        ITEM last = Create(c_PlaceSetting, 1);
        ITEM late = Create(c_PlaceSetting, 2);
        // This fill serves to learn the key under which the server records the outline at (3, 5).
        Ask(Fill(first));
        var filled = m_Data.Stages[c_Stage].Filled;
        int here = filled.Keys.Single();
        // Marks the keys 0 to 4 as filled; the key learned above is then taken out again, so the
        // next Fill at the same place completes the stage.
        for (int i = 0; i < outlines; i++)
        {
            filled[i] = true;
        }

        filled.Remove(here);
        int diamonds = m_Player[CurrencyType.Diamond];
        var task = m_Player.Get<ChapterTasksData>().Island = new TaskData { TaskId = 250051 };
        Assert.True(Ask<S_STAGE_FILL_ITEM>(Fill(last)).IsVictory);
        Assert.True(m_Player[CurrencyType.Diamond] > diamonds);
        Assert.Equal((1, 1), (task.Count, m_Elf.Position));
        // A harvest that arrives after the victory is accepted but yields an empty resource,
        // whereas another fill is refused.
        Assert.Equal(
            new RESOURCE(),
            Ask<S_STAGE_HARVEST_FINISH>(
                new C_STAGE_HARVEST_FINISH
                {
                    X = c_TreeX,
                    Y = c_TreeY,
                    Type = 1,
                }
            ).Resource
        );
        Assert.Throws<Refused>(() => Ask(Fill(late)));
        m_Elf.Position = 3;
        Assert.Throws<Refused>(() => Ask(new C_STAGE_MAP { StageId = c_Stage }));
    }

    [Fact]
    public void Its_shop_its_bag_and_its_fog_keep_exact_accounts()
    {
        var row = World.Tables.DTStageItemDef[c_Berry];
        var data = m_Data.Stages[c_Stage];
        for (int i = 0; i < row.ValueACount; i++)
        {
            Assert.Equal(i + 1, Ask<S_STAGE_SHOP_BUY>(Buy(c_Berry)).AllBuyQuantity);
        }

        // Buy sets the gold to 999 before each purchase, so only the price of the last one is
        // missing here, however many were made.
        Assert.Equal(999 - row.BuyValueA!.Num, m_Player[CurrencyType.Gold]);
        m_Player[CurrencyType.Diamond] = 10;
        Ask(
            new C_STAGE_SHOP_BUY
            {
                Type = 1,
                ConfigId = c_Berry,
                Quantity = 1,
                PriceType = 2,
            }
        );
        Assert.Equal(10 - row.BuyValueB, m_Player[CurrencyType.Diamond]);
        // Moving the last filling back by one full period makes the shop refill on the next
        // request, so the count starts over at 1.
        data.ShopFilledAt -= World.Tables.DTGlobalConstant.Data.StageStoreRefreshCD;
        Assert.Equal(1, Ask<S_STAGE_SHOP_BUY>(Buy(c_Berry)).AllBuyQuantity);

        string basket = Create(c_Tangerine, 0).ItemId;
        Ask(new C_STAGE_MAP_ITEM_ADD_PACK { ItemId = basket });
        Assert.DoesNotContain(Board.Items, static item => item.ConfigId == c_Tangerine);
        var takeOut = new C_STAGE_PACK_TACK_OUT
        {
            ItemId = Ask<S_STAGE_PACK_ITEM_LIST>(new C_STAGE_PACK_ITEM_LIST()).StagePackItemList.Single().ItemId,
        };
        Ask(takeOut);
        Assert.Single(Board.Items, static item => item.ConfigId == c_Tangerine);
        Assert.Empty(Ask<S_STAGE_PACK_ITEM_LIST>(new C_STAGE_PACK_ITEM_LIST()).StagePackItemList);
        Assert.Throws<Refused>(() => Ask(takeOut));

        // The stars are set directly and suffice for both areas. Area 2 is asked for twice: the
        // repeat is accepted but brings nothing, so three requests gain 2 diamonds in total.
        data.Stars[1] = 3;
        data.Stars[2] = 5;
        int diamonds = m_Player[CurrencyType.Diamond];
        foreach (int area in new[] { 1, 2, 2 })
        {
            Ask(new C_STAGE_UNLOCK_FOG { FogId = area });
        }

        Assert.Equal(diamonds + 2, m_Player[CurrencyType.Diamond]);
        for (int i = 0; i < 2; i++)
        {
            Assert.Equal(
                1,
                Ask<S_STAGE_SHOP_BUY>(
                    new C_STAGE_SHOP_BUY
                    {
                        Type = 2,
                        ConfigId = c_Tangerine,
                        Quantity = 1,
                        PriceType = 1,
                    }
                ).AllBuyQuantity
            );
            data.ShopFilledAt -= World.Tables.DTGlobalConstant.Data.StageStoreRefreshCD;
        }
    }

    /// <summary>
    /// Each key works once and brings a ticket, and the door request, Type 2, is refused until all
    /// keys have been used.
    /// </summary>
    [Fact]
    public void Four_keys_open_the_door_once()
    {
        m_Data.IsOpen = false;
        ClearIsland();
        int tickets = m_Player[CurrencyType.StageTicket];
        // Lays the keys out in pairs: with i from 0 to 3 they go to (-14, 12), (-13, 12), (-14,
        // 13) and (-13, 13).
        string[] keys = [.. StageRules.Keys.Select((key, i) => m_Player.Island.Create(key, At(-14 + i % 2, 12 + i / 2)).ItemId)];
        foreach (string key in keys)
        {
            AssertRefused(new C_STAGE_UNLOCK { Type = 2 });
            Ask(new C_STAGE_UNLOCK { Type = 1, ItemId = key });
            Assert.Equal(++tickets, m_Player[CurrencyType.StageTicket]);
            AssertRefused(new C_STAGE_UNLOCK { Type = 1, ItemId = key });
        }

        int diamonds = m_Player[CurrencyType.Diamond];
        // The second opening is answered like the first but pays nothing, so the balance stays 20
        // above the start both times.
        for (int i = 0; i < 2; i++)
        {
            Assert.Equal(1, Ask<S_STAGE_UNLOCK>(new C_STAGE_UNLOCK { Type = 2 }).Unlock);
            Assert.Equal(diamonds + 20, m_Player[CurrencyType.Diamond]);
        }
    }

    [Fact]
    public void Tickets_come_back_one_by_one_until_there_are_enough()
    {
        int pause = World.Tables.DTGlobalConstant.Data.StageTicketReplyCD;
        m_Player[CurrencyType.StageTicket] = 0;
        // Leaves the next ticket 60 short of due; taking off those 60 below makes one whole pause
        // pass.
        m_Data.TicketAt = World.Now - pause + 60;
        Feature.RunDueEvents(m_Player);
        Assert.Equal(0, m_Player[CurrencyType.StageTicket]);
        m_Data.TicketAt -= 60;
        Feature.RunDueEvents(m_Player);
        Assert.Equal(1, m_Player[CurrencyType.StageTicket]);
        Assert.Equal(
            1,
            m_Player
                .Pushes.OfType<GameExpand.S_RESOURCE_PUSH>()
                .SelectMany(static push => push.Resource.ChangeProps)
                .Single(static prop => prop.PropId == (int)CurrencyType.StageTicket)
                .Quantity
        );
        m_Data.TicketAt -= 10 * pause;
        Feature.RunDueEvents(m_Player);
        Assert.Equal(StageRules.MaxTickets, m_Player[CurrencyType.StageTicket]);
        // Time that passed while the player had all tickets doesn't count for the next one.
        m_Data.TicketAt = World.Now - 2 * pause;
        // Position 1 lets the elf, which has been in the stage since the constructor, enter once
        // more and use up one ticket.
        m_Elf.Position = 1;
        Ask(new C_STAGE_MAP { StageId = c_Stage, ElfIds = { m_Elf.ElfId } });
        Feature.RunDueEvents(m_Player);
        Assert.Equal(StageRules.MaxTickets - 1, m_Player[CurrencyType.StageTicket]);
    }

    /// <summary>
    /// Puts both start times a year ahead, which would otherwise hold back tickets and goods for
    /// that year. Running the due events must pull TicketAt back to the present or earlier, and the
    /// shop must promise new goods within one normal period.
    /// </summary>
    [Fact]
    public void Who_played_while_the_clock_was_ahead_waits_no_longer_for_tickets_and_goods()
    {
        const int year = 365 * World.Day;
        m_Player[CurrencyType.StageTicket] = 0;
        m_Data.TicketAt = m_Data.Stages[c_Stage].ShopFilledAt = World.Now + year;
        Feature.RunDueEvents(m_Player);
        Assert.InRange(m_Data.TicketAt, 0, World.Now);
        Assert.InRange(
            Ask<S_STAGE_SHOP_INFO>(new C_STAGE_SHOP_INFO()).RefreshAt,
            0,
            World.Now + World.Tables.DTGlobalConstant.Data.StageStoreRefreshCD
        );
    }

    /// <summary>
    /// Functions may send honest requests while they prepare the state; only the returned one is
    /// expected to fail. Those built with Merge differ in a single change from a merge that
    /// succeeds, so that change is the reason for the refusal.
    /// </summary>
    private static readonly Dictionary<string, Func<CheatingInStagesTest, IMessage>> s_Forgeries = new()
    {
        ["merges two"] = static test => test.Merge(static merge => merge.MergeItems.RemoveAt(0)),
        ["merges by fives"] = static test =>
        {
            var merge = MergeOf(test.Berries(3));
            merge.IsMerge5 = true;
            return merge;
        },
        ["merges what lies apart"] = static test => MergeOf([.. test.Berries(2), test.Create(c_Berry, 3)]),
        ["merges a thing twice"] = static test => test.Merge(static merge => merge.MergeItems[2] = merge.MergeItems[1]),
        ["makes something better of it"] = static test => test.Merge(static merge => merge.MergeResult[0].ConfigId = c_PlaceSetting),
        ["makes two of it"] = static test => test.Merge(static merge => merge.MergeResult.Add(merge.MergeResult[0].Clone())),
        ["puts something onto an outline"] = static test =>
            test.Merge(static merge => (merge.MergeResult[0].X, merge.MergeResult[0].Y) = (c_OutlineX, c_OutlineY)),
        ["puts something under the fog"] = static test =>
            test.Merge(static merge => (merge.MergeResult[0].X, merge.MergeResult[0].Y) = (5, 5)),
        ["moves a thing under the fog"] = static test => new C_STAGE_ITEM_MOVE
        {
            MoveItem =
            {
                new C_STAGE_ITEM_MOVE_ITEM
                {
                    BeforeItemId = test.Berries(1)[0].ItemId,
                    AfterCoord = At(5, 5),
                    Type = 1,
                },
            },
        },
        ["fills an outline with something else"] = static test => Fill(test.Berries(1)[0]),
        ["fills an outline twice"] = static test =>
        {
            // The first fill is accepted. The second comes with a place setting of its own, so the
            // outline, not the item, is what has been used up.
            test.Ask(Fill(test.Create(c_PlaceSetting, 5)));
            return Fill(test.Create(c_PlaceSetting, 5));
        },
        ["fills an outline under the fog"] = static test => new C_STAGE_FILL_ITEM
        {
            X = 12,
            Y = 9,
            ItemId = test.Create(c_PlaceSetting, 5).ItemId,
        },
        ["fills an outline from afar"] = static test => Fill(test.Board.Create(c_PlaceSetting)),
        ["takes a tree apart without strength"] = static test =>
        {
            test.m_Elf.Capacity = 0;
            return new C_STAGE_HARVEST_FINISH { X = c_TreeX, Y = c_TreeY };
        },
        ["takes a tree apart that nobody sees"] = static _ => new C_STAGE_HARVEST_FINISH { X = 7, Y = 7 },
        ["lifts fog without stars"] = static _ => new C_STAGE_UNLOCK_FOG { FogId = 1 },
        ["lifts the farther fog first"] = static test =>
        {
            // Stars for area 2 are plentiful, so what is missing is the nearer fog, area 1, which
            // hasn't been lifted.
            test.m_Data.Stages[c_Stage].Stars[2] = 99;
            return new C_STAGE_UNLOCK_FOG { FogId = 2 };
        },
        ["sells what is still needed"] = static test => new C_STAGE_ITEM_SELL { ItemId = test.Berries(1)[0].ItemId },
        ["sells a thing twice"] = static test =>
        {
            // A letter can be sold, as the honest test shows, so the first sale succeeds and the
            // repeated request names an item that is gone.
            var sale = new C_STAGE_ITEM_SELL { ItemId = test.Create(c_Letter, 5).ItemId };
            test.Ask(sale);
            return sale;
        },
        ["buys what isn't sold here"] = static test => test.Buy(c_Letter),
        ["buys at the first price again"] = static test =>
        {
            // Uses up the purchases at the first price: if ValueACount were 3, the fourth would be
            // refused. Buy refills the gold each time, so money isn't what runs out.
            for (int i = 0; i < World.Tables.DTStageItemDef[c_Berry].ValueACount; i++)
            {
                test.Ask(test.Buy(c_Berry));
            }

            return test.Buy(c_Berry);
        },
        ["buys less than nothing"] = static test => test.Buy(c_Berry, -1),
        ["buys what finds no room"] = static test =>
        {
            // Goods can go to a free tile or into a bubble, so both are filled to the limit before
            // the purchase.
            var stage = test.m_Data.Stages[c_Stage];
            var board = test.Board;
            foreach (var tile in stage.Tiles.Where(tile => board.ItemAt(tile.X!.Value, tile.Y!.Value) == null))
            {
                board.Create(c_Berry, At(tile.X!.Value, tile.Y!.Value));
            }

            stage.Bubbles.AddRange(
                Enumerable.Range(0, World.Tables.DTGlobalConstant.Data.BubbleLimit).Select(static i => new BubbleData { BubbleId = $"{i}" })
            );
            return test.Buy(c_Berry);
        },
        ["packs what doesn't fit into the bag"] = static test => new C_STAGE_MAP_ITEM_ADD_PACK { ItemId = test.Berries(1)[0].ItemId },
        ["takes out what isn't in the bag"] = static test => new C_STAGE_PACK_TACK_OUT { ItemId = test.Berries(1)[0].ItemId },
        ["finishes a story that hasn't begun"] = static _ => new C_STAGE_TASK_FINISH
        {
            TaskId = World.Tables.DTStageList[c_Stage].MissionList[^1],
        },
        ["enters a stage that is closed"] = static _ => new C_STAGE_MAP { StageId = 102 },
        ["brings somebody who is tired"] = static test =>
        {
            test.m_Elf.Position = 1;
            test.m_Elf.Capacity = 0;
            return new C_STAGE_MAP { StageId = c_Stage, ElfIds = { test.m_Elf.ElfId } };
        },
        ["brings more than there are tickets"] = static test =>
        {
            // One of the constructor's two tickets went on its own entry, so one is left for two
            // elves.
            test.m_Elf.Position = 1;
            return new C_STAGE_MAP
            {
                StageId = c_Stage,
                ElfIds = { test.m_Elf.ElfId, Elves.Add(test.m_Player, Elf.Petalpip, new RESOURCE()).ElfId },
            };
        },
        ["drives clouds away without a key"] = static test =>
        {
            test.EnterWithClouds();
            return new C_STAGE_UNLOCK_CLOUD { CloudId = c_Clouds, ItemIds = { test.Create(c_Berry, 5).ItemId } };
        },
        ["drives clouds away that are only scenery"] = static test => new C_STAGE_UNLOCK_CLOUD
        {
            CloudId = c_Clouds,
            ItemIds = { test.Create(c_Key, 5).ItemId },
        },
        ["frees a copy without diamonds"] = static test =>
        {
            test.m_Player[CurrencyType.Diamond] = 0;
            return new C_STAGE_UNLOCK_COPY_ITEM { ItemId = test.CreateJar().ItemId, AfterCoord = At(0, 1) };
        },
        ["frees a copy that is gone"] = static test =>
        {
            var jar = test.CreateJar();
            // Makes the jar as old as StageCopyJarTime, the age at which its copy can no longer be
            // freed.
            jar.CreateAt -= World.Tables.DTGlobalConstant.Data.StageCopyJarTime;
            return new C_STAGE_UNLOCK_COPY_ITEM { ItemId = jar.ItemId, AfterCoord = At(0, 1) };
        },
    };

    /// <summary>
    /// The theory receives only names, since xUnit can show and serialize strings but not
    /// delegates; the test looks the function up again by name.
    /// </summary>
    public static TheoryData<string> Forgeries => [.. s_Forgeries.Keys];

    [Theory]
    [MemberData(nameof(Forgeries))]
    public void Nobody_gets_anything_who(string forgery)
    {
        // The request is built outside Assert.Throws, so a Refused thrown during the preparation
        // fails the test instead of passing for the expected one.
        var request = s_Forgeries[forgery](this);
        Assert.Throws<Refused>(() => Ask(request));
    }

    /// <summary>
    /// Sends one cloud request twice. The first uses up the key and opens land; the repeat isn't
    /// refused, though its key is gone, but adds no land.
    /// </summary>
    [Fact]
    public void A_key_drives_clouds_away_once()
    {
        EnterWithClouds();
        var request = new C_STAGE_UNLOCK_CLOUD { CloudId = c_Clouds, ItemIds = { Create(c_Key, 0).ItemId } };
        var reply = Ask<S_STAGE_UNLOCK_CLOUD>(request);
        Assert.Equal(request.ItemIds, reply.Resource.DeleteStageItemIds);
        Assert.NotEmpty(reply.AddStageMap);
        Assert.Equal(3, reply.Resource.AddStageItems.Count(static item => item.ConfigId == 1200503));
        Assert.Empty(Ask<S_STAGE_UNLOCK_CLOUD>(request).AddStageMap);
        Assert.Equal([c_Clouds], Ask<S_STAGE_MAP>(new C_STAGE_MAP { StageId = 103 }).UnlockCloudAreaIds);
    }

    [Fact]
    public void A_merge_may_leave_a_copy_in_a_jar_which_diamonds_free()
    {
        const string drawn = "x";
        // Sets up the draw that the merge refers to: its key is sent as CopyPreParamId, MergedId
        // names the item that goes into the merge and not its product, and Left allows one jar.
        m_Player.Data.Drawn.Add(drawn, new DrawnData { MergedId = c_Cherries, Left = { [ThingId.CopyJar] = 1 } });
        ITEM[] bowls = [.. Enumerable.Range(0, 3).Select(i => Board.Create(c_Cherries, At(i, 1)))];
        var merge = MergeOf(bowls, c_Tangerine);
        // The product goes to the first item's tile, (0, 1), and the jar to (1, 1), which the
        // merged items leave free.
        merge
            .Process[0]
            .MergeResult.Add(
                new C_STAGE_MERGE_PROCESS_RESULT
                {
                    ConfigId = ThingId.CopyJar,
                    CopyPreParamId = drawn,
                    Type = 2,
                    X = 1,
                    Y = 1,
                }
            );
        var jar = Ask<S_STAGE_MERGE_ITEM>(merge).Resource.AddStageItems.Single(static item => item.ConfigId == ThingId.CopyJar);
        Assert.Equal(c_Tangerine, jar.TapCreateAll.Single().ConfigId);
        int cost = World.Tables.DTStageItemDef[c_Tangerine].CopyCost;
        // The balance is exactly the price, so the boundary case must pass. The copy lands on the
        // tile where the jar stood.
        m_Player[CurrencyType.Diamond] = cost;
        var reply = Ask<S_STAGE_UNLOCK_COPY_ITEM>(new C_STAGE_UNLOCK_COPY_ITEM { ItemId = jar.ItemId, AfterCoord = At(1, 1) });
        Assert.Equal((-cost, c_Tangerine), (reply.Resource.ChangeCurrency.Diamond, (int)reply.Resource.AddStageItems.Single().ConfigId));
    }

    // Enters a stage with clouds, which the first one doesn't have.
    private void EnterWithClouds()
    {
        // Marks the stages before 103 as won, so that it can be entered. Create then works on
        // stage 103, because it looks up m_Data.Entered.
        m_Data.Won.AddRange([101, 102]);
        Ask(new C_STAGE_MAP { StageId = 103 });
        foreach (var item in Board.Items.ToArray())
        {
            Board.Remove(item);
        }
    }

    private ITEM CreateJar()
    {
        var jar = Create(ThingId.CopyJar, 5);
        jar.ItemConfigId = c_Tangerine;
        return jar;
    }

    private static COORD At(int x, int y) => new() { X = x, Y = y };

    // Berries side by side, on open land.
    private ITEM[] Berries(int count) => [.. Enumerable.Range(0, count).Select(i => Board.Create(c_Berry, At(i, 1)))];

    // A merge that would succeed without this change.
    private C_STAGE_MERGE_ITEM Merge(Action<C_STAGE_MERGE_ITEM_PROCESS> change)
    {
        var merge = MergeOf(Berries(3));
        change(merge.Process[0]);
        return merge;
    }

    /// <param name="place">The index among the free tiles, from the far end of the land.</param>
    private ITEM Create(int configId, int place)
    {
        // The limit Y > 3 keeps these items away from row 1, where Berries puts its own. Taken
        // tiles are skipped, so the same index gives another tile while the first is occupied, and
        // ElementAt throws if too few are free.
        var board = Board;
        var tile = m_Data
            .Stages[m_Data.Entered]
            .Tiles.Where(tile => board.ItemAt(tile.X!.Value, tile.Y!.Value) == null && tile.Y > 3)
            .ElementAt(place);
        return board.Create(configId, At(tile.X!.Value, tile.Y!.Value));
    }

    private static C_STAGE_FILL_ITEM Fill(ITEM item) =>
        new()
        {
            X = c_OutlineX,
            Y = c_OutlineY,
            ItemId = item.ItemId,
        };

    private C_STAGE_SHOP_BUY Buy(int configId, int quantity = 1)
    {
        // Overwrites the gold on each call, so a test that compares balances must reckon from 999
        // and not from what the player had before.
        m_Player[CurrencyType.Gold] = 999;
        return new C_STAGE_SHOP_BUY
        {
            Type = 1,
            ConfigId = configId,
            Quantity = quantity,
            PriceType = 1,
        };
    }

    /// <summary>
    /// The array must not be empty and its first item needs a coordinate, because the product is
    /// placed there. Ids are copied now, so changes to an item must come before this call.
    /// </summary>
    private static C_STAGE_MERGE_ITEM MergeOf(ITEM[] items, uint product = c_Cherries) =>
        new()
        {
            Process =
            {
                new C_STAGE_MERGE_ITEM_PROCESS
                {
                    MergeItems =
                    {
                        items.Select(static item => new C_STAGE_MERGE_ITEM_PROCESS_ORIGINAL
                        {
                            ItemId = item.ItemId,
                            ConfigId = item.ConfigId,
                            Type = 1,
                        }),
                    },
                    MergeResult =
                    {
                        new C_STAGE_MERGE_PROCESS_RESULT
                        {
                            ConfigId = product,
                            Type = 2,
                            X = items[0].Coord.X,
                            Y = items[0].Coord.Y,
                        },
                    },
                },
            },
        };
}
