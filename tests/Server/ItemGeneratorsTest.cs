using CommonMap;
using Merge;
using MergeItem;
using Vantry.Config;
using Vantry.Server;
using COORD = CommonMap.COORD;

namespace Vantry.Tests.Server;

/// <summary>Items that give others need their time for it, and give them only once.</summary>
public sealed class ItemGeneratorsTest : PlayerTest
{
    private const int c_Clock = 241001;
    private const int c_Power = 34;
    private const int c_Stone = 350201;
    private const int c_Parade = 212201;

    public ItemGeneratorsTest() => ClearIsland();

    [Fact]
    public void A_clock_pays_once_it_is_charged_and_then_rests()
    {
        var clock = Create(c_Clock, -14);
        Assert.Throws<Refused>(() => Ask<S_GET_CHARGE_REWARD>(new C_GET_CHARGE_REWARD { ItemId = clock.ItemId }));
        var grant = new RESOURCE();
        m_Player.Give(c_Power, 10, grant);
        var charge = new C_USE_CHARGE
        {
            ChargeId = grant.ChargeId,
            ItemList =
            {
                new CHARGE_ITEM { ItemId = clock.ItemId, ChargeQuantity = 10 },
            },
        };
        Assert.Equal(10, Ask<S_USE_CHARGE>(charge).Resource.ChangeItems.Single().Charge);
        Assert.Throws<Refused>(() => Ask<S_USE_CHARGE>(charge));
        Assert.Equal(
            (53, 300),
            Ask<S_GET_CHARGE_REWARD>(new C_GET_CHARGE_REWARD { ItemId = clock.ItemId })
                .Resource.ChangeProps.Select(static prop => (prop.PropId, prop.Quantity))
                .Single()
        );
        Assert.Throws<Refused>(() => Ask<S_GET_CHARGE_REWARD>(new C_GET_CHARGE_REWARD { ItemId = clock.ItemId }));

        // An item can't be charged during its pause. The power that was given isn't lost.
        m_Player.Give(c_Power, 4, new RESOURCE());
        Ask<S_MERGE_MAP_INFO>(new C_MERGE_MAP_INFO());
        Assert.Equal(0, clock.Charge);
        clock.ChargeCdTime = World.Now;
        m_Player.Give(c_Power, 3, new RESOURCE());
        Ask<S_MERGE_MAP_INFO>(new C_MERGE_MAP_INFO());
        Assert.Equal(7, clock.Charge);
    }

    [Fact]
    public void A_drop_that_finds_its_clock_full_goes_on_to_the_next()
    {
        var clock = Create(c_Clock, -14);
        var other = Create(c_Clock, -13);
        foreach (int drop in (int[])[7, 7, 9])
        {
            var grant = new RESOURCE();
            m_Player.Give(c_Power, drop, grant);
            Ask(
                new C_USE_CHARGE
                {
                    ChargeId = grant.ChargeId,
                    ItemList =
                    {
                        new CHARGE_ITEM { ItemId = clock.ItemId, ChargeQuantity = drop },
                    },
                }
            );
        }

        Assert.Equal((10, 10, 3), (clock.Charge, other.Charge, m_Player.Data.Charges.Values.Sum()));
    }

    [Fact]
    public void Clocks_and_swings_that_go_leave_what_is_in_them()
    {
        const int dice = 330201;
        ITEM[] clocks = [Create(c_Clock, -13), Create(c_Clock, -14), Create(c_Clock, -12)];
        clocks[0].Charge = 10;
        clocks[1].Charge = 4;
        clocks[2].Charge = 3;
        var merged = Merge(c_Clock + 1, clocks).Resource;
        Assert.Equal([(53, 300), (c_Power, 7)], merged.ChangeProps.Select(static prop => (prop.PropId, prop.Quantity)));
        Assert.Equal(7, m_Player.Data.Charges[merged.ChargeId]);

        var swing = Create(ThingId.Rope, -14);
        m_Player.Data.Elfs.Add(new ELF { ElfId = "7", Action = 1 });
        Ask(new C_ELF_INTERACT { ItemId = swing.ItemId, ElfId = "7" });
        swing.InteractStartTime -= World.ItemDefOf(ThingId.Rope).InteractTime * 2;
        // On its way through a bubble or the bag nothing is lost, and nothing comes twice.
        m_Player.Island.OpenBubble(m_Player.Island.PackIntoBubble([swing])!.BubbleId, [(0, new COORD { X = -14, Y = 13 })]);
        Assert.Equal(("", 2), (swing.InteractElfId, swing.InteractItemCount));
        Assert.Equal(
            [dice, dice],
            Ask<S_ITEM_SELL>(new C_ITEM_SELL { ItemId = swing.ItemId }).Resource.WaitPlaceItems.Select(static item => (int)item.ConfigId)
        );
    }

    [Fact]
    public void Dew_that_comes_twice_in_an_answer_counts_as_one()
    {
        const int dew = (int)CurrencyType.HealPower;
        var gains = new RESOURCE();
        foreach (int id in (int[])[dew, c_Power, dew, c_Power])
        {
            m_Player.Give(id, 3, gains);
        }

        Assert.Equal((6, 6), (gains.HealPower, gains.ChangeProps.Single().Quantity));
        Assert.Equal((6, 6), (m_Player.Data.Heals[gains.HealPowerId], m_Player.Data.Charges[gains.ChargeId]));
    }

    [Fact]
    public void Dew_that_isnt_needed_comes_back_when_land_is_dead_again()
    {
        foreach (var tile in m_Player.Data.Tiles.Where(static tile => tile.Status == TileState.Dead).Skip(1).ToArray())
        {
            m_Player.Island.Heal(tile.X!.Value, tile.Y!.Value, int.MaxValue);
        }

        var last = m_Player.Data.Tiles.Single(static tile => tile.Status == TileState.Dead);
        int needed = (int)last.HealingPoint!.Value;
        UseDew(243, last, needed);
        // Now nothing needs any.
        UseDew(9);
        m_Player.Give((int)CurrencyType.HealPower, 5, new RESOURCE());
        Assert.Empty(Ask<S_MERGE_MAP_INFO>(new C_MERGE_MAP_INFO()).Bubbles);
        Assert.Single(m_Player.Data.Heals);
        last.Status = TileState.Dead;
        last.HealingPoint = 1;
        Assert.Equal(243 - needed + 9 + 5, (int)Ask<S_MERGE_MAP_INFO>(new C_MERGE_MAP_INFO()).Bubbles.Single().Quantity);
        Assert.Single(Ask<S_MERGE_MAP_INFO>(new C_MERGE_MAP_INFO()).Bubbles);

        void UseDew(int power, MAP? tile = null, int part = 0)
        {
            var grant = new RESOURCE();
            m_Player.Give((int)CurrencyType.HealPower, power, grant);
            var use = new C_USE_HEAL { HealPowerId = grant.HealPowerId };
            if (tile != null)
            {
                use.Coord.Add(
                    new C_USE_HEAL_COORD
                    {
                        X = tile.X,
                        Y = tile.Y,
                        HealPower = part,
                    }
                );
            }

            Ask(use);
        }
    }

    [Fact]
    public void A_pond_goes_on_filling_from_where_it_was()
    {
        int period = World.Tables.DTItemDef[ThingId.SandBucket].TapRechargeCD;
        var pond = Create(ThingId.SandBucket, -14);
        int start = World.Now - period * 3 / 2;
        pond.CanClickCount = 0;
        pond.LastClickTime = (uint)start;
        Ask<S_MERGE_MAP_INFO>(new C_MERGE_MAP_INFO());
        Assert.Equal((1u, (uint)(start + period)), (pond.CanClickCount, pond.LastClickTime));
        // The time to refill a full item starts with the first tap.
        pond.CanClickCount = 6;
        pond.LastClickTime = (uint)start;
        Ask<S_ITEM_CLICK_GENERATE>(new C_ITEM_CLICK_GENERATE { X = -14, Y = pond.Coord.Y });
        Assert.Equal(5u, pond.CanClickCount);
        Assert.InRange((int)pond.LastClickTime, World.Now - 5, World.Now);
    }

    [Fact]
    public void A_house_comes_as_a_site_and_a_better_site_is_for_a_better_one()
    {
        const int home = 220101;
        const int tent = 220102;
        const int site = 220901;
        const int foundation = 220902;
        var given = new RESOURCE();
        m_Player.Give(home, 1, given);
        Assert.Equal((site, home), ((int, int))(given.WaitPlaceItems.Single().ConfigId, given.WaitPlaceItems[0].ItemConfigId));
        ITEM[] sites = [Create(site, -13), Create(site, -14), Create(site, -12)];
        Array.ForEach(sites, static each => (each.ItemConfigId, each.BuildValue) = (home, 4));
        var better = Merge(foundation, sites).AddItems.Single().Item;
        // What was built isn't lost.
        Assert.Equal((tent, 12u), ((int)better.ItemConfigId, better.BuildValue));
    }

    [Fact]
    public void An_elf_makes_one_thing_a_period_until_the_swing_is_full()
    {
        var swing = Create(ThingId.Rope, -14);
        var row = World.ItemDefOf(ThingId.Rope);
        m_Player.Data.Elfs.Add(new ELF { ElfId = "7", Action = 1 });
        Assert.Throws<Refused>(() => Ask<S_ELF_INTERACT>(new C_ELF_INTERACT { ItemId = swing.ItemId, ElfId = "8" }));
        Ask<S_ELF_INTERACT>(new C_ELF_INTERACT { ItemId = swing.ItemId, ElfId = "7" });
        var collect = new C_ELF_INTERACT_GET_ITEM { ItemId = swing.ItemId };
        Assert.Throws<Refused>(() => Ask<S_ELF_INTERACT_GET_ITEM>(collect));
        swing.InteractStartTime -= row.InteractTime * 100;
        Assert.Equal(row.InteractStorageCount - 1, Ask<S_ELF_INTERACT_GET_ITEM>(collect).Resource.ChangeItems.Single().InteractItemCount);
        Ask<S_ELF_INTERACT_CANCEL>(new C_ELF_INTERACT_CANCEL { ItemId = swing.ItemId });
        swing.InteractStartTime -= row.InteractTime * 100;
        Assert.Equal(row.InteractStorageCount - 2, Ask<S_ELF_INTERACT_GET_ITEM>(collect).Resource.ChangeItems.Single().InteractItemCount);
    }

    [Theory]
    [InlineData("on a journey")]
    [InlineData("into a stage")]
    public void What_an_elf_has_made_waits_at_a_free_swing_when_it_goes(string where)
    {
        const int stage = 101;
        const int teacups = 101;
        LateGame.WinStagesBefore(m_Player, stage);
        m_Player.Data.Level = 30;
        m_Player[CurrencyType.TravelTicket] = 1;
        ClearIsland();
        var swing = Create(ThingId.Rope, -14);
        string[] elves =
        [
            .. m_Player.Data.Elfs.Where(static elf => Elves.IsFree(elf) && elf.Capacity > 0).Take(2).Select(static elf => elf.ElfId),
        ];
        Ask(new C_ELF_INTERACT { ItemId = swing.ItemId, ElfId = elves[0] });
        swing.InteractStartTime -= World.ItemDefOf(ThingId.Rope).InteractTime;
        Ask(
            where == "into a stage"
                ? new Stage.C_STAGE_MAP { StageId = stage, ElfIds = { elves[0] } }
                : new GameExpand.C_USER_TRAVEL_START
                {
                    ElfIds = { elves },
                    DestinationId = teacups,
                    Type = 1,
                }
        );
        Ask(new C_ELF_INTERACT_GET_ITEM { ItemId = swing.ItemId });
        Ask(new C_ELF_INTERACT { ItemId = swing.ItemId, ElfId = m_Player.Data.Elfs.First(Elves.IsFree).ElfId });
    }

    [Fact]
    public void A_star_rises_when_enough_was_fed_to_it()
    {
        ITEM[] ponds = [.. Enumerable.Range(0, 5).Select(i => Create(ThingId.Pond, -15 + i))];
        var first = Ask<S_ITEM_STAR_UP>(Feed(ponds[0], ponds[1]));
        Assert.Equal((100, ponds[1].ItemId), (first.Resource.ChangeItems.Single().StarUpExp, first.Resource.DeleteItemIds.Single()));
        Assert.Throws<Refused>(() => Ask<S_ITEM_STAR_UP>(Feed(ponds[0], ponds[0])));
        var last = Ask<S_ITEM_STAR_UP>(Feed(ponds[0], ponds[2..]));
        // What is left of the food counts for the next star.
        Assert.Equal((ThingId.Pond + 1, 100), ((int)last.Resource.AddItems.Single().ConfigId, last.Resource.AddItems[0].StarUpExp));
        Assert.Single(m_Player.Data.Items);
    }

    [Fact]
    public void A_storehouse_has_room_for_more_gold_as_long_as_it_stands()
    {
        const int coinStores = 220201;
        const int roomOfPurse = 5000;
        const int roomOfStores = 1000;
        m_Player.Give((int)CurrencyType.Gold, roomOfPurse - m_Player[CurrencyType.Gold], new RESOURCE());
        var stores = Create(coinStores, -14);
        m_Player.Give((int)CurrencyType.Gold, roomOfStores, new RESOURCE());
        m_Player.Give((int)CurrencyType.Gold, 7, new RESOURCE());
        Assert.Equal(roomOfPurse + roomOfStores, m_Player[CurrencyType.Gold]);
        Ask<S_ITEM_SELL>(new C_ITEM_SELL { ItemId = stores.ItemId });
        Assert.Equal(roomOfPurse, m_Player.Pushes.OfType<User.S_UPDATE_GOLD_LIMIT>().Single().GoldLimit);
    }

    private static C_ITEM_STAR_UP Feed(ITEM item, params ITEM[] materials) =>
        new()
        {
            ItemId = item.ItemId,
            Materials = { materials.Select(static each => new MATERIAL_ITEM_DATA { MapId = 1, ItemId = each.ItemId }) },
            NewCoord = new MergeItem.COORD { X = item.Coord.X, Y = item.Coord.Y },
        };

    [Fact]
    public void A_stone_stays_where_it_is_and_sweats_until_it_is_dry()
    {
        var stone = Create(c_Stone, -14);
        Assert.Throws<Refused>(() => m_Player.Island.Move([(stone, new COORD { X = -12, Y = 13 })]));
        stone.NearbyCreateResidueCount = 1;
        stone.NearbyCreateLastTime = 0;
        Assert.Equal(200401u, Sweat(-13).Resource.AddItems.Single().ConfigId);
        stone.NearbyCreateLastTime = 0;
        Assert.Throws<Refused>(() => Sweat(-15));

        S_ITEM_NEARBY_CREATE Sweat(int x) =>
            Ask<S_ITEM_NEARBY_CREATE>(
                new C_ITEM_NEARBY_CREATE
                {
                    Batch =
                    {
                        new C_ITEM_NEARBY_CREATE_BATCH
                        {
                            ItemId = stone.ItemId,
                            NewItemCoords =
                            {
                                new MergeItem.COORD { X = x, Y = 13 },
                            },
                        },
                    },
                }
            );
    }

    /// <param name="giver">The parade gives one of several things. The bucket was tapped just before the last bubble was filled.</param>
    [Theory]
    [InlineData(c_Parade)]
    [InlineData(ThingId.SandBucket)]
    public void What_is_given_on_a_full_island_waits_in_a_bubble(int giver)
    {
        Create(giver, -14);
        FillIsland();
        var gain = Ask<S_ITEM_CLICK_GENERATE>(new C_ITEM_CLICK_GENERATE { X = -14, Y = 13 }).Resource.WaitPlaceItems.Single();
        var place = new C_ITEM_WAIT_FOR_PLACE
        {
            Places =
            {
                new C_ITEM_WAIT_FOR_PLACE_RESULT { ItemId = gain.ItemId, Type = 2 },
            },
        };
        Assert.NotNull(Ask<S_ITEM_WAIT_FOR_PLACE>(place).Bubble);
    }

    [Fact]
    public void What_comes_when_as_many_bubbles_float_as_may_joins_the_one_that_waited_longest()
    {
        int most = World.Tables.DTGlobalConstant.Data.BubbleLimit;
        CommonMap.BUBBLE[] bubbles =
        [
            .. Enumerable.Range(0, most + 2).Select(_ => m_Player.Island.PackIntoBubble([m_Player.Island.Create(ThingId.Pond)])!),
        ];
        Assert.Equal(most, m_Player.Island.Bubbles.Count);
        Assert.Equal((bubbles[0].BubbleId, 3), (bubbles[^1].BubbleId, bubbles[^1].Items.Count));
        // The remaining items keep their index.
        m_Player.Island.OpenBubble(bubbles[0].BubbleId, [(0, new COORD { X = -14, Y = 13 })]);
        Assert.Equal(
            [1, 2, 3],
            m_Player.Island.PackIntoBubble([m_Player.Island.Create(ThingId.Pond)])!.Items.Select(static item => item.Index!.Value)
        );
        // Items that an elf carries get a bubble of their own.
        Assert.Single(m_Player.Island.PackIntoBubble([m_Player.Island.Create(ThingId.Pond)], isCarried: true)!.Items);
    }

    [Fact]
    public void Coins_of_the_plot_come_from_where_the_merge_was()
    {
        m_Player.Data.Level = Levels.Of(GameFunctionType.MainPlot);
        var place = new COORD { X = -14, Y = 13 };
        for (int i = 0; i < 9999; i++)
        {
            m_Player.ReportDeed(Condition.Match, 210101, place: place);
        }

        Activity.S_ACTIVITY_PROP_DROP[] drops = [.. m_Player.Pushes.OfType<Activity.S_ACTIVITY_PROP_DROP>()];
        Assert.Equal(World.Tables.DTGlobalConstant.Data.PlotCurrencyMax, drops.Sum(static drop => drop.Count));
        Assert.All(drops, drop => Assert.Equal((1, place), (drop.Type, drop.Coord)));
    }

    // The first of the things is the one that was dragged.
    private S_MAP_MERGE_ITEM Merge(int product, ITEM[] things) =>
        Ask<S_MAP_MERGE_ITEM>(
            new C_MAP_MERGE_ITEM
            {
                Process =
                {
                    new C_MAP_MERGE_ITEM_PROCESS
                    {
                        MergeItems =
                        {
                            things.Select(static each => new C_MAP_MERGE_ITEM_PROCESS_ORIGINAL
                            {
                                ItemId = each.ItemId,
                                ConfigId = each.ConfigId,
                                Type = 1,
                            }),
                        },
                        MergeResult =
                        {
                            new C_MAP_MERGE_PROCESS_RESULT
                            {
                                ConfigId = (uint)product,
                                Type = 2,
                                X = -13,
                                Y = 13,
                            },
                        },
                    },
                },
            }
        );

    private ITEM Create(int configId, int x) => m_Player.Island.Create(configId, new COORD { X = x, Y = 13 });
}
