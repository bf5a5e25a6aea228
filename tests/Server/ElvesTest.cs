/*
 * Sends elf requests to the server as a client would, through Ask, and checks both the reply and
 * the state behind m_Player. The constructor leaves an island whose only item is one elf house
 * with the elves settled in it, and the tests build on that. Time is simulated by moving
 * World.ClockOffset or by shifting the house's StartSleepTime; a request or Feature.RunDueEvents
 * then lets the server catch up. Tests also set strength, build values and the like directly on
 * the live objects, which spares them the requests that would lead there.
 */
using CommonMap;
using MergeElf;
using MergeItem;
using Vantry.Config;
using Vantry.Server;
using COORD = CommonMap.COORD;

namespace Vantry.Tests.Server;

/// <summary>What elves bring, how they sleep, and what becomes of them when they merge.</summary>
public sealed class ElvesTest : PlayerTest
{
    /// <summary>
    /// An id that stands for no elf, so a merge that asks for it has to be refused.
    /// </summary>
    private const int c_Nobody = 100599;
    /// <summary>
    /// The player level that the tests start with, and the lowest at which friendship pays: its
    /// test drops to 6 and is refused, then returns to 7 and is served.
    /// </summary>
    private const int c_FavorLevel = 7;

    public ElvesTest()
        : base(c_FavorLevel)
    {
        // The order matters: the island is emptied first so that the house is its only item, which
        // tests that call Items.Single() rely on. The due events come last, because they move the
        // elves in.
        ClearIsland();
        Create(ThingId.ElfHouse, -14);
        Feature.RunDueEvents(m_Player);
    }

    /// <summary>
    /// Looked up anew at each use, so it means another elf as soon as the first one in the list is
    /// gone. A test that removes elves has to keep the id beforehand.
    /// </summary>
    private ELF First => m_Player.Data.Elfs[0];

    [Fact]
    public void A_harvest_takes_strength_and_the_thing_ends_with_its_last_one()
    {
        var shell = Create(ThingId.Shell, -12);
        var harvest = new C_ELF_HARVEST { ItemId = shell.ItemId, ElfId = First.ElfId };
        int count = World.ItemDefOf(ThingId.Shell).HarvestMaxCount;
        // Starts at 1 to leave one harvest over. If a shell had 4 harvests, the loop would make 3
        // of them and the strength would be 10 - 4 + 1 = 7.
        for (int i = 1; i < count; i++)
        {
            Assert.Single(Ask<S_ELF_HARVEST>(harvest).AddBubble.Items);
        }

        Assert.Equal(10 - count + 1, First.Capacity);
        // The refusal is tried while the shell still has a harvest left, so it can only come from
        // the missing strength. One point is then enough for the last harvest, which deletes the
        // shell.
        First.Capacity = 0;
        Assert.Throws<Refused>(() => Ask<S_ELF_HARVEST>(harvest));
        First.Capacity = 1;
        Assert.Equal([shell.ItemId], Ask<S_ELF_HARVEST>(harvest).Resource.DeleteItemIds);
    }

    [Fact]
    public void A_harvest_that_finds_neither_land_nor_a_bubble_costs_nothing()
    {
        var shell = Create(ThingId.Shell, -12);
        // ToArray fixes the list of free tiles before the loop fills them; otherwise the query
        // would still be running while the island changes under it.
        foreach (
            var tile in m_Player
                .Data.Tiles.Where(tile => tile.Status == 1 && m_Player.Island.ItemAt(tile.X!.Value, tile.Y!.Value) == null)
                .ToArray()
        )
        {
            m_Player.Island.Create(ThingId.Shell, new CommonMap.COORD { X = tile.X, Y = tile.Y });
        }

        // With no free tile left, the bubbles are filled to their limit too, so that the yield has
        // nowhere to go. The harvest is then answered without a bubble, and strength, remaining
        // harvests and bubble count must stay as they were.
        int most = World.Tables.DTGlobalConstant.Data.BubbleLimit;
        m_Player.Island.Bubbles.AddRange(Enumerable.Range(0, most).Select(static i => new BubbleData { BubbleId = $"b{i}" }));
        int before = shell.HarvestResidueCount;
        Assert.Null(Ask<S_ELF_HARVEST>(new C_ELF_HARVEST { ItemId = shell.ItemId, ElfId = First.ElfId }).AddBubble);
        Assert.Equal((10, before, most), (First.Capacity, shell.HarvestResidueCount, m_Player.Island.Bubbles.Count));
    }

    [Fact]
    public void Nobody_is_on_the_island_and_in_a_stage()
    {
        var harvest = new C_ELF_HARVEST { ItemId = Create(ThingId.Shell, -12).ItemId, ElfId = First.ElfId };
        var enter = new Stage.C_STAGE_MAP { StageId = 101, ElfIds = { First.ElfId } };
        m_Player.Get<StagesData>().IsOpen = true;
        m_Player[CurrencyType.StageTicket] = 1;
        // The same request is refused and then accepted with nothing but Action changed in
        // between, so the refusal comes from the elf's work and not from the stage or the ticket.
        First.Action = Elves.Working;
        Assert.Throws<Refused>(() => Ask<Stage.S_STAGE_MAP>(enter));
        First.Action = Elves.Idle;
        Ask<Stage.S_STAGE_MAP>(enter);
        // The elf's work from before it went to the stage isn't counted.
        Assert.Null(Ask<S_ELF_HARVEST>(harvest).Resource);
        // A tired elf in a stage doesn't sleep at home.
        (int? capacity, First.Capacity) = (First.Capacity, 0);
        Ask<S_ELF_SLEEP>(new C_ELF_SLEEP { ElfId = First.ElfId });
        Ask<Merge.S_MERGE_MAP_INFO>(new Merge.C_MERGE_MAP_INFO());
        Assert.Equal(0, m_Player.Island.Get(First.HouseItemId).SleepElfCount);
        // Puts back the strength that the tuple assignment kept; its right side was read before
        // First.Capacity became 0. Without this the last harvest would be refused because the elf
        // is tired.
        First.Capacity = capacity;
        Ask<Stage.S_STAGE_ELF_RETURN>(new Stage.C_STAGE_ELF_RETURN());
        // Nor is what it did there until it was called home.
        Assert.Equal(new CommonMap.RESOURCE(), Ask<Stage.S_STAGE_HARVEST_FINISH>(new Stage.C_STAGE_HARVEST_FINISH()).Resource);
        // Passes if it isn't refused: once called home, the elf can work on the island again.
        Ask<S_ELF_HARVEST>(harvest);
    }

    /// <summary>
    /// An elf recovers in 300 seconds, and the sleepers of a house share one StartSleepTime. Moving
    /// it back by 300 wakes the first of three, and by another 600 the other two, which makes 3 *
    /// 300 = 900 seconds.
    /// </summary>
    [Fact]
    public void Tired_elves_sleep_one_after_the_other_also_while_nobody_plays()
    {
        foreach (var elf in m_Player.Data.Elfs)
        {
            elf.Capacity = 0;
            Ask<S_ELF_SLEEP>(new C_ELF_SLEEP { ElfId = elf.ElfId });
        }

        var home = m_Player.Island.Items.Single();
        Assert.Equal((3, First.ElfId), (home.SleepElfCount, home.FirstRecoverElfId));
        // An advert that wasn't watched can't wake an elf.
        Assert.Throws<Refused>(() => Ask<S_ELF_HOUSE_SPEED>(new C_ELF_HOUSE_SPEED { ItemId = home.ItemId, Type = 2 }));
        var wake = new C_ELF_SLEEP_RECOVER_CAPACITY { ItemId = home.ItemId };
        // Asking too early is no error: the reply is just empty.
        Assert.Empty(Ask<S_ELF_SLEEP_RECOVER_CAPACITY>(wake).Resource.ChangeElfs);
        // If the clock was set back, elves don't sleep any longer.
        home.StartSleepTime += World.Day;
        // The start lies a day ahead here. Besides answering with nothing, the call has to bring
        // the start back to about now; otherwise it would still lie in the future after the next
        // subtraction of 300, and the first elf wouldn't wake.
        Assert.Empty(Ask<S_ELF_SLEEP_RECOVER_CAPACITY>(wake).Resource.ChangeElfs);
        home.StartSleepTime -= 300;
        Assert.Equal([First.ElfId], Ask<S_ELF_SLEEP_RECOVER_CAPACITY>(wake).Resource.ChangeElfs.Select(static elf => elf.ElfId));
        home.StartSleepTime -= 600;
        // Entering the map has to wake whoever is due, without a request for the house itself.
        Ask<Merge.S_MERGE_MAP_INFO>(new Merge.C_MERGE_MAP_INFO());
        Assert.All(m_Player.Data.Elfs, static elf => Assert.Equal(10, elf.Capacity));
        Assert.Equal((0, 0u), (home.SleepElfCount, home.StartSleepTime));
    }

    /// <summary>
    /// Three elves are due at 300, 600 and 900 seconds, counted from when the first went to bed.
    /// The loop looks 10 seconds before and after each: at 290 nobody is awake, at 310 one, at 590
    /// still one, at 610 two.
    /// </summary>
    [Fact]
    public void Elves_go_to_bed_and_wake_in_time_wherever_the_player_is()
    {
        const int sleep = 300;
        const int late = 10;
        ELF[] elves = [.. m_Player.Data.Elfs];
        Array.ForEach(elves, static elf => elf.Capacity = 0);
        // Only the first elf is sent to bed by a request. The others are merely tired, so the
        // server has to put them to bed itself.
        Ask<S_ELF_SLEEP>(new C_ELF_SLEEP { ElfId = First.ElfId });
        // The others are still on their way home when the player leaves.
        World.ClockOffset = sleep / 2;
        Ask<Home.S_HOME_MAP_INFO>(new Home.C_HOME_MAP_INFO());
        for (int awake = 1; awake <= elves.Length; awake++)
        {
            World.ClockOffset = awake * sleep - late;
            Feature.RunDueEvents(m_Player);
            Assert.Equal(awake - 1, elves.Count(static elf => elf.Capacity == 10));
            World.ClockOffset = awake * sleep + late;
            // Emptied so that Assert.Single sees only the push for the elf that wakes now.
            m_Player.Pushes.Clear();
            Feature.RunDueEvents(m_Player);
            Assert.Equal([elves[awake - 1]], Assert.Single(m_Player.Pushes.OfType<GameExpand.S_RESOURCE_PUSH>()).Resource.ChangeElfs);
            Assert.Equal(awake, elves.Count(static elf => elf.Capacity == 10));
        }

        // An elf that is awake with some strength left isn't filled up by coming back to the map.
        First.Capacity = 3;
        Ask<Merge.S_MERGE_MAP_INFO>(new Merge.C_MERGE_MAP_INFO());
        Assert.Equal(3, First.Capacity);
    }

    /// <summary>
    /// The ways to wake an elf are paid differently: 1 lowers InitCount from 10 to 9, 2 lowers
    /// AdvCount from 5 to 4, 3 costs five diamonds and 4 one ElfSleepSpeedUp. The request is sent
    /// twice, and the second mustn't cost anything: with way 3, 20 - 5 = 15 diamonds are left after
    /// both.
    /// </summary>
    [Theory]
    [InlineData(1, 0, 0)]
    [InlineData(2, 0, 0)]
    [InlineData(3, 5, 0)]
    [InlineData(4, 0, 1)]
    public void Whoever_is_woken_early_is_paid_for_once(int way, int diamonds, int bells)
    {
        First.Capacity = 0;
        m_Player[CurrencyType.Diamond] = 20;
        m_Player[CurrencyType.ElfSleepSpeedUp] = 3;
        Ask<S_ELF_SLEEP>(new C_ELF_SLEEP { ElfId = First.ElfId });
        // Way 2 is refused unless an advert was watched, so one is shown before the request. The
        // clock runs ahead by what Show returns until both requests are through.
        World.ClockOffset = Adverts.Show(m_Player.UserId, "5419135991235046");
        var wake = new C_ELF_HOUSE_SPEED { ItemId = First.HouseItemId, Type = way };
        var first = Ask<S_ELF_HOUSE_SPEED>(wake);
        var second = Ask<S_ELF_HOUSE_SPEED>(wake);
        World.ClockOffset = 0;
        Assert.Equal((20 - diamonds, 3 - bells), (m_Player[CurrencyType.Diamond], m_Player[CurrencyType.ElfSleepSpeedUp]));
        Assert.Equal((way == 1 ? 9 : 10, way == 2 ? 4 : 5), (first.InitCount, first.AdvCount));
        Assert.Equal((first.InitCount, first.AdvCount), (second.InitCount, second.AdvCount));
        // Being woken early gives an extra on top of the full 10, and only once although two
        // requests were sent.
        Assert.Equal(10 + World.Tables.DTGlobalConstant.Data.ElfWakeupExtraWorkCapacity, First.Capacity);
    }

    /// <summary>
    /// After 250 of 300 seconds there are 50 left. The elf still wakes, but neither the free count
    /// nor the speed-ups go down.
    /// </summary>
    [Theory]
    [InlineData(1)]
    [InlineData(4)]
    public void Waking_in_the_last_minute_uses_up_nothing(int way)
    {
        First.Capacity = 0;
        m_Player[CurrencyType.ElfSleepSpeedUp] = 3;
        Ask<S_ELF_SLEEP>(new C_ELF_SLEEP { ElfId = First.ElfId });
        World.ClockOffset = 250;
        var reply = Ask<S_ELF_HOUSE_SPEED>(new C_ELF_HOUSE_SPEED { ItemId = First.HouseItemId, Type = way });
        Assert.Equal((10, 3), (reply.InitCount, m_Player[CurrencyType.ElfSleepSpeedUp]));
        Assert.True(First.Capacity > 0);
    }

    [Fact]
    public void Elves_of_a_kind_merge_and_are_stronger_together()
    {
        var merge = new C_ELF_MERGE { Quantity = 3, ConfigId = Elf.Petalpip };
        // With too few elves of the kind the merge is refused, not made smaller. It succeeds below
        // once three more have been given.
        Assert.Throws<Refused>(() => Ask<S_ELF_MERGE>(merge));
        AssertRefused(new C_ELF_MERGE { Quantity = 3, ConfigId = c_Nobody });
        m_Player.Give(Elf.Petalpip, 3, new RESOURCE());
        int power = m_Player[CurrencyType.Power];
        string named = m_Player.Data.Elfs.Last(static elf => elf.ConfigId == Elf.Petalpip).ElfId;
        // An elf that the request names takes part even though it is on the display list, which
        // otherwise makes it merge last.
        merge.ElfId = named;
        Ask<S_ELF_SET_PRIORITY_DISPLAY>(
            new C_ELF_SET_PRIORITY_DISPLAY
            {
                ElfSortList =
                {
                    new ELF_SORT_LIST { ElfId = named, SortId = 1 },
                },
            }
        );
        var reply = Ask<S_ELF_MERGE>(merge);
        Assert.Contains(named, reply.Resource.DelElfIds);
        // The client doesn't know of the merge yet, and sends the merged elf to sleep.
        Ask<S_ELF_SLEEP>(new C_ELF_SLEEP { ElfId = named });
        Assert.Equal((3, Elf.Petalpip + 1), (reply.Resource.DelElfIds.Count, reply.Resource.AddElf.Single().ConfigId));
        // The merged elf has to leave the display list too.
        Assert.Empty(Ask<Merge.S_MERGE_MAP_INFO>(new Merge.C_MERGE_MAP_INFO()).ElfPriorityDisplayElfIds);
        Assert.Equal(power + 10, m_Player[CurrencyType.Power]);
        // Sorted on both sides because only membership counts: the house must have lost the three
        // and taken in the new one, and the late sleep request mustn't have brought the merged elf
        // back.
        Assert.Equal(m_Player.Data.Elfs.Select(static elf => elf.ElfId).Order(), m_Player.Island.Items.Single().ElfIds.Order());
    }

    [Fact]
    public void Whoever_wears_a_dress_or_is_seen_first_merges_last()
    {
        // Five are given so that at least three remain besides the dressed one and the displayed
        // one; a merge of three can then spare both.
        m_Player.Give(Elf.Petalpip, 5, new RESOURCE());
        string[] elves = [.. m_Player.Data.Elfs.Where(static elf => elf.ConfigId == Elf.Petalpip).Select(static elf => elf.ElfId)];
        Wardrobe.Of(m_Player).Dressed[elves[0]] = 1100501;
        Ask<S_ELF_SET_PRIORITY_DISPLAY>(
            new C_ELF_SET_PRIORITY_DISPLAY
            {
                ElfSortList =
                {
                    new ELF_SORT_LIST { ElfId = elves[1], SortId = 1 },
                },
            }
        );
        Assert.Empty(
            Ask<S_ELF_MERGE>(new C_ELF_MERGE { Quantity = 3, ConfigId = Elf.Petalpip }).Resource.DelElfIds.Intersect(elves.Take(2))
        );
    }

    [Fact]
    public void Eggs_hatch_from_the_bag_too_and_a_spare_one_stands_in()
    {
        const int spare = 311001;
        // With this setting on, the spare egg counts as one of the kind. One egg on the island and
        // one in the bag make only two, hence the refusal; the spare one is the third.
        m_Player.Data.Setting.IsUniversalMergeElfEgg = 1;
        Create(ThingId.PetalpipEgg, -12);
        var packed = Create(ThingId.PetalpipEgg, -11);
        Ask<GameExpand.S_MAP_ITEM_ADD_PACK>(new GameExpand.C_MAP_ITEM_ADD_PACK { ItemId = packed.ItemId });
        var merge = new C_ELF_MERGE { Quantity = 3, ConfigId = ThingId.PetalpipEgg };
        Assert.Throws<Refused>(() => Ask<S_ELF_MERGE>(merge));
        Create(spare, -10);
        var reply = Ask<S_ELF_MERGE>(merge);
        Assert.Equal((3, Elf.Petalpip), (reply.Resource.DeleteItemIds.Count, reply.Resource.AddElf.Single().ConfigId));
        Assert.Contains(packed.ItemId, reply.Resource.DeleteItemIds);
    }

    [Fact]
    public void A_site_becomes_its_house_and_some_move_there()
    {
        var site = Create(ThingId.BuildingPlot, -12);
        // ItemConfigId says what the plot turns into. Lock is set to see that it carries over to
        // the finished house.
        site.ItemConfigId = ThingId.ElfHouse;
        site.Lock = true;
        m_Player.Give(Elf.Petalpip, 1, new RESOURCE());
        var build = new C_ELF_CONSTRUCT { ItemId = site.ItemId, ElfId = First.ElfId };
        // Four requests bring no item yet, and the fifth finishes the house. A sixth that arrives
        // late is answered with nothing instead of being refused.
        for (int i = 0; i < 4; i++)
        {
            Assert.Null(Ask<S_ELF_CONSTRUCT>(build).AddItem);
        }

        var home = Ask<S_ELF_CONSTRUCT>(build).AddItem;
        Assert.Equal(((uint)ThingId.ElfHouse, true), (home.ConfigId, home.Lock));
        Assert.Null(Ask<S_ELF_CONSTRUCT>(build).AddItem);
        Feature.RunDueEvents(m_Player);
        // The three elves from the start and the one given make four, and the due events spread
        // them evenly over both houses.
        Assert.Equal([2, 2], m_Player.Island.Items.Select(static home => home.ElfIds.Count));
    }

    [Fact]
    public void A_hut_that_is_built_where_plots_merged_is_the_one_that_a_task_asks_for()
    {
        const int plot = 220903;
        const int hut = 220103;
        const int makeHut = 250071;
        // The chained assignment makes task the very object that the player's data holds, so
        // progress counted by the server shows up here.
        var task = m_Player.Get<ChapterTasksData>().Island = new TaskData { TaskId = makeHut };
        var site = Create(plot, -12);
        site.ItemConfigId = hut;
        // One short of the goal, so that a single request completes the hut. The subtraction is
        // unsigned, so the needed value has to be at least 1.
        site.BuildValue = (uint)World.ItemDefOf(hut).BuildValueNeeded - 1;
        m_Player.Give(Elf.Petalpip, 1, new RESOURCE());
        Ask<S_ELF_CONSTRUCT>(new C_ELF_CONSTRUCT { ItemId = site.ItemId, ElfId = First.ElfId });
        Assert.Equal(1, task.Count);
    }

    [Fact]
    public void Of_too_many_homes_the_best_ones_are_lived_in()
    {
        int most = World.Tables.DTGlobalConstant.Data.BaseElfHouseLimit;
        // The house that is there and as many new ones as the limit allows make one too many. The
        // free tiles are copied with ToArray before any house is created on them.
        ITEM[] homes =
        [
            m_Player.Island.Items.Single(),
            .. m_Player
                .Data.Tiles.Where(tile => tile.Status == 1 && m_Player.Island.ItemAt(tile.X!.Value, tile.Y!.Value) == null)
                .Take(most)
                .ToArray()
                .Select(tile => m_Player.Island.Create(ThingId.ElfHouse, new COORD { X = tile.X, Y = tile.Y })),
        ];
        // Among equal houses the last one is left over. Raising its ConfigId makes it better than
        // the others, so a different one has to fail in its place and lose its elves.
        Assert.Equal([homes[^1]], FailedAfter(static () => { }));
        var worse = Assert.Single(FailedAfter(() => homes[^1].ConfigId++));
        Assert.Empty(worse.ElfIds);
        // Removing a house brings the number down to the limit, so the failed one is usable again,
        // and the client has to learn of that by a push.
        Assert.Empty(FailedAfter(() => m_Player.Island.Remove(homes.First(home => home != worse))));
        Assert.Contains(worse, ((GameExpand.S_RESOURCE_PUSH)m_Player.Pushes.Last()).Resource.ChangeItems);

        // Applies the change, runs the due events and returns the houses that are marked as
        // failed. It also checks at each step that no elf is still assigned to such a house.
        ITEM[] FailedAfter(Action change)
        {
            change();
            Feature.RunDueEvents(m_Player);
            Assert.All(m_Player.Data.Elfs, elf => Assert.Equal(0, m_Player.Island.Get(elf.HouseItemId).IsFailure));
            return [.. m_Player.Island.Items.Where(static home => home.IsFailure != 0)];
        }
    }

    [Fact]
    public void A_home_comes_out_of_its_bubble_without_those_who_merged_meanwhile()
    {
        // Both the id and the remaining residents are noted now, because First means another elf
        // after the removal.
        string gone = First.ElfId;
        var home = m_Player.Island.Get(First.HouseItemId);
        string[] left = [.. home.ElfIds.Where(id => id != gone)];
        var open = new Merge.C_MAP_OPEN_BUBBLE
        {
            BubbleId = m_Player.Island.PackIntoBubble([home])!.BubbleId,
            Coord =
            {
                new Merge.C_MAP_OPEN_BUBBLE_COORD
                {
                    // Packing took the house off the island, so its old place is free for it to
                    // come back to.
                    X = -14,
                    Y = 12,
                    BubbleItemIndex = 0,
                },
            },
        };
        Elves.Remove(m_Player, First, new RESOURCE());
        Assert.Equal(left, Assert.Single(Ask<Merge.S_MAP_OPEN_BUBBLE>(open).ChangeItems).ElfIds);
    }

    [Fact]
    public void A_liked_gift_counts_twice_and_stories_pay_once()
    {
        const int present = 250020;
        var task = m_Player.Get<ChapterTasksData>().Island = new TaskData { TaskId = present };
        // Each gift adds 20, so the totals 20, 40 and 60 are level 1 and 80 reaches level 2. The
        // liking is reported with the first gift only. The sixth gift is refused although a bow
        // was laid out for it, so the limit is the reason and not a missing gift.
        for (int i = 0; i < 6; i++)
        {
            Create(ThingId.Bow, -12 + i % 2);
            var give = new C_ELF_SPECIES_GIVE_GIFT { KeyChain = Chain.Petalpip, ItemConfigId = ThingId.Bow };
            if (i == 5)
            {
                Assert.Throws<Refused>(() => Ask<S_ELF_SPECIES_GIVE_GIFT>(give));
                break;
            }

            var reply = Ask<S_ELF_SPECIES_GIVE_GIFT>(give);
            Assert.Equal((20 * (i + 1), i == 0 ? ThingId.Bow : 0), (reply.AllFavor, reply.AddLikeItemConfigId));
            Assert.Equal((i < 3 ? 1 : 2, i + 1), (reply.FavorLevel, task.Count));
        }

        var listen = new C_SPECIES_GET_LEVEL_REWARD { ElfConfigId = Elf.Petalpip };
        Assert.Equal(2, Ask<S_SPECIES_GET_LEVEL_REWARD>(listen).Resource.ChangeCurrency.Diamond);
        // A story that was paid is refused the second time, not answered with an empty reply.
        Assert.Throws<Refused>(() => Ask<S_SPECIES_GET_LEVEL_REWARD>(listen));
    }

    [Fact]
    public void Elves_who_both_live_here_are_introduced_and_thank_for_it()
    {
        const int honeybop = 101201;
        const int frostplum = 130001;
        const int puddlepip = 100201;
        var introduce = new C_ELF_RELATIONSHIP_REWARD { MainElfId = Chain.Petalpip, SecondId = 1 };
        Assert.Throws<Refused>(() => Ask<S_ELF_RELATIONSHIP_REWARD>(introduce));
        m_Player.Give(honeybop, 1, new RESOURCE());
        Assert.Contains(
            m_Player.Pushes,
            static push => push is S_ELF_RELATIONSHIP_INFO_PUSH { ElfRelationshipData: { Id: Chain.Petalpip, TiedElf1: 1 } }
        );
        // Takes two requests: the first introduces the elves and pays nothing, the second pays 10
        // diamonds, and a third is refused.
        Assert.Null(Ask<S_ELF_RELATIONSHIP_REWARD>(introduce).Resource.ChangeCurrency);
        Assert.Equal(10, Ask<S_ELF_RELATIONSHIP_REWARD>(introduce).Resource.ChangeCurrency.Diamond);
        Assert.Throws<Refused>(() => Ask<S_ELF_RELATIONSHIP_REWARD>(introduce));

        // All friends together give another reward.
        var all = new C_ELF_RELATIONSHIP_REWARD { MainElfId = Chain.Petalpip };
        Assert.Throws<Refused>(() => Ask<S_ELF_RELATIONSHIP_REWARD>(all));
        m_Player.Give(frostplum, 1, new RESOURCE());
        m_Player.Give(puddlepip, 1, new RESOURCE());
        // This friend and the next are only introduced, and their own rewards aren't fetched. The
        // reward for all is paid nevertheless, so it depends on the introductions alone.
        Ask<S_ELF_RELATIONSHIP_REWARD>(new C_ELF_RELATIONSHIP_REWARD { MainElfId = Chain.Petalpip, SecondId = 2 });
        Assert.Throws<Refused>(() => Ask<S_ELF_RELATIONSHIP_REWARD>(all));
        Ask<S_ELF_RELATIONSHIP_REWARD>(new C_ELF_RELATIONSHIP_REWARD { MainElfId = Chain.Petalpip, SecondId = 3 });
        Assert.Equal(30, Ask<S_ELF_RELATIONSHIP_REWARD>(all).Resource.ChangeCurrency.Diamond);
        Assert.Throws<Refused>(() => Ask<S_ELF_RELATIONSHIP_REWARD>(all));
    }

    [Fact]
    public void A_level_of_friendship_is_heard_and_then_paid_and_many_lift_the_island()
    {
        var listen = new C_SPECIES_GET_FAVOR_LEVEL_REWARD { KeyChain = 1005, FavorLevel = 1 };
        m_Player.Data.Level = c_FavorLevel - 1;
        Assert.Throws<Refused>(() => Ask<S_SPECIES_GET_FAVOR_LEVEL_REWARD>(listen));
        m_Player.Data.Level = c_FavorLevel;
        // The var pattern matches whatever Ask returns, so the request is sent once and its reply
        // is then available to the second element of the tuple. The 0 is never used.
        Assert.Equal(
            (1, null),
            (Ask<S_SPECIES_GET_FAVOR_LEVEL_REWARD>(listen) is var heard ? heard.Status : 0, heard.Resource.ChangeCurrency)
        );
        Assert.Equal(5, Ask<S_SPECIES_GET_FAVOR_LEVEL_REWARD>(listen).Resource.ChangeCurrency.Diamond);
        Assert.Throws<Refused>(() => Ask<S_SPECIES_GET_FAVOR_LEVEL_REWARD>(listen));
        // Having been paid for level 1 doesn't open level 2, which this kind hasn't reached.
        Assert.Throws<Refused>(() =>
            Ask<S_SPECIES_GET_FAVOR_LEVEL_REWARD>(new C_SPECIES_GET_FAVOR_LEVEL_REWARD { KeyChain = 1005, FavorLevel = 2 })
        );

        // Refused with the elves from the start. Four more kinds bring the sum to 6, which is
        // enough for island level 2 and raises an attribute of the player.
        Assert.Throws<Refused>(() => Ask<S_ELF_UP_FAVOR_LEVEL>(new C_ELF_UP_FAVOR_LEVEL()));
        foreach (int kind in (ReadOnlySpan<int>)[100101, 100201, 100301, 100601])
        {
            m_Player.Give(kind, 1, new RESOURCE());
        }

        Assert.Equal(
            (2, 6),
            (Ask<S_ELF_UP_FAVOR_LEVEL>(new C_ELF_UP_FAVOR_LEVEL()) is var raised ? raised.IslandElfFavorLevel : 0, raised.ElfFavorAll)
        );
        Assert.Equal(1, m_Player.Data.Attributes[2]);
    }

    /// <summary>
    /// Puts an item in row 12, so a test chooses only the column; -14 is taken by the house. The
    /// returned item is the live one, and what a test changes on it counts for the server.
    /// </summary>
    private ITEM Create(int configId, int x) => m_Player.Island.Create(configId, new COORD { X = x, Y = 12 });
}
