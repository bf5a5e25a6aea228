/*
 * Plays the street of houses without a network: requests go through Ask to the player that
 * PlayerTest provides, and the replies and the player's data are checked. The constructor first
 * runs the events that are due. Many tests then bring about one missing condition after another by
 * changing levels, places or times directly, and show that the same request is refused before and
 * accepted after. Give supplies coins and goods for the prices.
 */
using CommonMap;
using Home;
using HomeBuild;
using Vantry.Config;
using Vantry.Server;

namespace Vantry.Tests.Server;

/// <summary>Houses of Cloudrow: what they take, what they give, and who works there.</summary>
public sealed class HousesTest : PlayerTest
{
    /// <summary>
    /// This kind of elf may work in the patch but not in the hut.
    /// </summary>
    private const int c_Gardener = 100201;

    public HousesTest()
        : base(99) => Feature.RunDueEvents(m_Player);

    [Fact]
    public void Whoever_comes_up_for_the_first_time_is_greeted_with_a_gift()
    {
        // The events run in the constructor may have left pushes behind, and the gift has to be
        // the only one of its kind. Asking twice shows that the second visit brings none.
        m_Player.Pushes.Clear();
        Ask(new C_HOME_MAP_INFO());
        Ask(new C_HOME_MAP_INFO());
        Assert.NotEqual(new RESOURCE(), m_Player.Pushes.OfType<GameExpand.S_RESOURCE_PUSH>().Single().Resource);
    }

    [Fact]
    public void A_ruin_is_repaired_once_when_its_conditions_are_met_and_its_price_is_paid()
    {
        var ruin = House.Find(m_Player, HouseId.Restaurant)!.Value;
        var request = new C_HOME_BUILD_MAKE { BuildItemId = ruin.Item.ItemId };
        // A ruin has to be repaired before it can rise by a level.
        Assert.Throws<Refused>(() => Ask<S_HOME_BUILD_UP_LEVEL>(new C_HOME_BUILD_UP_LEVEL { ItemId = ruin.Item.ItemId }));
        Give((int)CurrencyType.CopperCoin, 100);
        Give(HomeItemId.Carrot, 9);
        // The price is at hand, so what is still missing is the level of the hut, which the next
        // line sets.
        Assert.Throws<Refused>(() => Ask<S_HOME_BUILD_MAKE>(request));
        House.Find(m_Player, HouseId.Hut)!.Value.Data.Level = 2;
        var reply = Ask<S_HOME_BUILD_MAKE>(request);
        // Five of the nine carrots are spent, so four are left, and the reply tells the same as a
        // change of -5.
        Assert.Equal((60, 4), (m_Player[CurrencyType.CopperCoin], m_Player.CountOf(HomeItemId.Carrot)));
        Assert.Equal(ItemLocation.OnLand, reply.Resource.ChangeHomeItems.Single().Location);
        Assert.Equal(-5, reply.Resource.ChangeHomeProps.Single().Quantity);
        Assert.Throws<Refused>(() => Ask<S_HOME_BUILD_MAKE>(request));
    }

    [Fact]
    public void A_house_that_builds_on_another_waits_until_that_one_is_whole()
    {
        const int sugarShop = 600010;
        // All areas that wait only for comfort are opened and the hut is raised far enough, so
        // that the orchard is the last condition that isn't met.
        foreach (var area in World.Tables.DTFogArea.DataList.Where(static area => area.UnlockCondition == Condition.Comfort1))
        {
            Street.OpenArea(m_Player.Street, area.Id);
        }

        House.Find(m_Player, HouseId.Hut)!.Value.Data.Level = 9;
        var ruin = House.Find(m_Player, sugarShop)!.Value;
        Give((int)CurrencyType.CopperCoin, 1000);
        Give(702002, 10);
        Assert.Throws<Refused>(() => Ask(new C_HOME_BUILD_MAKE { BuildItemId = ruin.Item.ItemId }));
        // Putting the orchard on land makes it whole without paying for it. Coins and goods
        // weren't touched by the refusal, so the same request now succeeds.
        House.Find(m_Player, HouseId.Orchard)!.Value.Item.Location = ItemLocation.OnLand;
        Ask(new C_HOME_BUILD_MAKE { BuildItemId = ruin.Item.ItemId });
    }

    [Fact]
    public void A_house_rises_level_by_level_and_what_that_brings_is_told_before_the_answer()
    {
        var patch = House.Find(m_Player, HouseId.Patch)!.Value;
        var request = new C_HOME_BUILD_UP_LEVEL { ItemId = patch.Item.ItemId };
        Assert.Throws<Refused>(() => Ask<S_HOME_BUILD_UP_LEVEL>(request));
        Give((int)CurrencyType.CopperCoin, 60);
        Give(HomeItemId.Carrot, 6);
        int comfort = Street.ComfortOf(m_Player);
        // Giving the price may have caused pushes too, so the list is emptied to count only what
        // the new level brings.
        m_Player.PushesBeforeReply.Clear();
        Assert.Equal(2, Ask<S_HOME_BUILD_UP_LEVEL>(request).Level);
        Assert.Single(m_Player.PushesBeforeReply);
        // The level adds 10 comfort, and the highest amount ever reached, which is kept
        // separately, has to rise with it.
        Assert.Equal((comfort + 10, comfort + 10), (Street.ComfortOf(m_Player), m_Player.HighestAmountOf(CurrencyType.Comfort)));
        Assert.Throws<Refused>(() => Ask<S_HOME_BUILD_UP_LEVEL>(request));
    }

    [Fact]
    public void Some_levels_bring_a_gift_once()
    {
        const int seventh = 7;
        const int gift = 10;
        var hut = House.Find(m_Player, HouseId.Hut)!.Value;
        // The hut starts at level 5. Level 6 brings nothing, level 7 brings 10 diamonds, and
        // setting level 7 again leaves the sum at 10.
        hut.Data.Level = seventh - 2;
        int diamonds = m_Player[CurrencyType.Diamond];
        // The message that sets a level is meant for debugging. The flag is static and would stay
        // on for other tests.
        World.IsDebug = true;
        foreach (var (level, all) in ((int, int)[])[(seventh - 1, 0), (seventh, gift), (seventh, gift)])
        {
            Ask(new C_GM_UP_LEVEL_HOME_BUILD { ItemId = hut.Item.ItemId, Level = level });
            Assert.Equal(diamonds + all, m_Player[CurrencyType.Diamond]);
        }

        World.IsDebug = false;
    }

    [Fact]
    public void Rights_attributes_and_the_elf_at_work_make_the_cupboard_larger()
    {
        const int cupboard = 600006;
        const int room = 100001;
        const int percentRight = 1000;
        var twenty = World.Tables.DTBuildLevel.Get(cupboard, 2)!.Attr;
        int plain = World.Tables.DTGlobalConstant.Data.HomeWarehouseStorage;
        int larger = HomeRules.WarehouseCapacity(
            World.Tables,
            new Bonuses([(World.Tables.DTAttributeDef[room], 10)], static right => right == percentRight ? 15 : 5).With(twenty)
        );
        // The 35 places are 10 from the room attribute, 20 from the second level and 5 from the
        // right that isn't a percentage. The 15 percent apply to the whole sum, and the result is
        // rounded up: with 100 plain places it would be 135 * 1.15 = 155.25, so 156.
        Assert.Equal((int)Math.Ceiling((plain + 35) * 1.15m), larger);
    }

    [Fact]
    public void Clouds_lift_when_their_time_has_come_and_the_street_counts_it()
    {
        const int area = 101;
        const int firstClouds = 250207;
        // The task in the player's data and the local variable are the same object, so progress
        // made by the requests is seen in the last line.
        var task = m_Player.Get<ChapterTasksData>().Home = new TaskData { TaskId = firstClouds };
        var request = new C_HOME_UNLOCK_FOG { FogAreaId = area };
        Give((int)CurrencyType.CopperCoin, 200);
        // The coins are there, but the comfort isn't yet.
        Assert.Throws<Refused>(() => Ask<S_HOME_UNLOCK_FOG>(request));
        m_Player[CurrencyType.Comfort] = 100;
        // There is enough comfort for the next area too, but this one has to be opened first.
        Assert.Throws<Refused>(() => Ask(new C_HOME_UNLOCK_FOG { FogAreaId = area + 1 }));
        // The first request takes the coins and starts the time. The same message sent again is
        // refused until the time is over, and then it opens the area.
        Ask<S_HOME_UNLOCK_FOG>(request);
        Assert.Equal(90, m_Player[CurrencyType.CopperCoin]);
        Assert.Throws<Refused>(() => Ask<S_HOME_UNLOCK_FOG>(request));
        // Moving the start back by a minute stands for waiting.
        m_Player.Get<HomeData>().Clearings[area].StartedAt -= 60;
        Assert.NotEmpty(Ask<S_HOME_UNLOCK_FOG>(request).AddItems);
        Assert.True(Tasks.IsDone(m_Player, task));
    }

    [Fact]
    public void An_elf_works_in_one_house_of_its_own()
    {
        var patch = House.Find(m_Player, HouseId.Patch)!.Value;
        m_Player.Give(c_Gardener, 2, new RESOURCE());
        var gardeners = m_Player.Data.Elfs.Where(static elf => elf.ConfigId == c_Gardener).ToArray();
        // An empty elf id sends away whoever works in the house.
        S_HOME_BUILD_SET_ELF Send(string house, string elf) =>
            Ask<S_HOME_BUILD_SET_ELF>(new C_HOME_BUILD_SET_ELF { BuildItemId = house, ElfId = elf });
        Assert.Throws<Refused>(() => Send(House.Find(m_Player, HouseId.Hut)!.Value.Item.ItemId, gardeners[0].ElfId));
        Send(patch.Item.ItemId, gardeners[0].ElfId);
        // An elf that is busy with something else can't be called to work, so its state is changed
        // by hand before and after.
        gardeners[1].Action = Elves.Interacting;
        Assert.Throws<Refused>(() => Send(patch.Item.ItemId, gardeners[1].ElfId));
        gardeners[1].Action = Elves.Idle;
        // Both elves are reported, the one that loses its place and the one that gets it.
        Assert.Equal(2, Send(patch.Item.ItemId, gardeners[1].ElfId).Resource.ChangeElfs.Count);
        Assert.Equal((Elves.Idle, Elves.Working), (gardeners[0].Action, gardeners[1].Action));
        Send(patch.Item.ItemId, "");
        Assert.Equal((Elves.Idle, ""), (gardeners[1].Action, gardeners[1].BuildItemId));
        // An elf that is called to work from its bed leaves the bed to the next elf, and sleeps on afterwards.
        gardeners[1].Capacity = 0;
        Ask<MergeElf.S_ELF_SLEEP>(new MergeElf.C_ELF_SLEEP { ElfId = gardeners[1].ElfId });
        var home = m_Player.Island.Get(gardeners[1].HouseItemId);
        Assert.Equal(gardeners[1].ElfId, home.FirstRecoverElfId);
        // The bed is part of the reply because calling the elf to work has changed it.
        Assert.Contains(home, Send(patch.Item.ItemId, gardeners[1].ElfId).Resource.ChangeItems);
        // Sending the elf to sleep while it works must not take the bed again, so the bed stays
        // empty until the elf is sent away from the patch.
        Ask<MergeElf.S_ELF_SLEEP>(new MergeElf.C_ELF_SLEEP { ElfId = gardeners[1].ElfId });
        Assert.Equal((0, ""), (home.SleepElfCount, home.FirstRecoverElfId));
        Send(patch.Item.ItemId, "");
        Assert.Equal(gardeners[1].ElfId, home.FirstRecoverElfId);
    }

    [Fact]
    public void Who_sets_the_clock_back_waits_no_longer_than_anybody()
    {
        const int year = 365 * World.Day;
        const int area = 101;
        // Times a year ahead are what remains in the data when a clock that was ahead is set back.
        // Left as they are, the player would wait for a year.
        int later = World.Now + year;
        WorkshopData patch = new()
        {
            Batches =
            {
                new BatchData
                {
                    Key = 1,
                    ConfigId = HomeItemId.Carrot,
                    StartAt = later,
                    Seconds = 60,
                },
                new BatchData
                {
                    Key = 2,
                    ConfigId = HomeItemId.Carrot,
                    StartAt = later + 60,
                    Seconds = 60,
                },
            },
        };
        m_Player.Get<ProductionData>().Workshops[HouseId.Patch] = patch;
        Restaurant.Of(m_Player).Orders[1] = new RESTAURANT_ORDER_INFO
        {
            OrderId = 1,
            RestaurantInfo = new RESTAURANT_REFRESH_INFO { RefreshTime = later, WaitTime = 60 },
        };
        m_Player.Get<HomeData>().Clearings[area] = new ClearingData { StartedAt = later, Seconds = 60 };
        m_Player.Get<FeastsData>().HasBegun = true;
        m_Player.Get<FeastsData>().NextAt = later;
        var info = Ask<S_HOME_BUILD_INFO>(new C_HOME_BUILD_INFO()).BuildInfo;
        var batches = info.ProductBuildInfo.Single(static house => house.ConfigId == HouseId.Patch).ProductQueue;
        int now = World.Now;
        // The second batch starts when the 60 seconds of the first are over, so it may lie that
        // much later, but the queue as a whole has to come back to the present.
        Assert.True(batches[0].RequestTime <= now && batches[1].RequestTime <= now + 60);
        Assert.True(info.RestaurantInfo.RestaurantOrderInfo.Single().RestaurantInfo.RefreshTime <= now);
        Assert.True(Ask<S_HOME_MAP_INFO>(new C_HOME_MAP_INFO()).FogUnlockApplyForList.Single().ApplyForTime <= now);
        Assert.True(
            Ask<S_HOME_FETE_INFO>(
                new C_HOME_FETE_INFO { BuildItemId = House.Find(m_Player, HouseId.Restaurant)!.Value.Item.ItemId }
            ).FeteCountResetAt <= now
        );
    }

    [Fact]
    public void All_houses_are_told_of_ruins_too()
    {
        var info = Ask<S_HOME_BUILD_INFO>(new C_HOME_BUILD_INFO()).BuildInfo;
        // The restaurant is still a ruin and is listed all the same, with its own location.
        Assert.Equal((ItemLocation.OnLand, ItemLocation.ToBeRepaired), (info.WarehouseInfo.Location, info.RestaurantInfo.Location));
        Assert.Equal(HouseId.Hut, info.HomeInfo.ConfigId);
        Assert.Equal(3, info.ProductBuildInfo.Count);
    }

    /// <summary>
    /// The report of what was given goes into a RESOURCE that nobody reads, since the tests look at
    /// the player instead.
    /// </summary>
    private void Give(int id, int count) => m_Player.Give(id, count, new RESOURCE());
}
