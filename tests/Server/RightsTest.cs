using CommonMap;
using GameExpand;
using MergeElf;
using MergeItem;
using Vantry.Config;
using Vantry.Server;

namespace Vantry.Tests.Server;

/// <summary>The client counts on the player's rights. The server must allow what they promise.</summary>
public sealed class RightsTest() : PlayerTest(30)
{
    private const int c_Nest = 211301;
    private const int c_Merged = 3;

    // With a right that shortens a time by a tenth, this part of the time is enough.
    private const float c_Nearly = 0.95f;
    private const float c_More = 1.045f;

    // For each right, an action that only succeeds with it. Rights that raise an attribute name the attribute.
    private static readonly Dictionary<(RightsType, int Attribute), Func<RightsTest, bool>> s_Deeds = new()
    {
        [(RightsType.AddAttr, AttributeId.BagRoom)] = static test => test.Pack(),
        [(RightsType.AddAttr, AttributeId.RestShare)] = static test => test.Wake(),
        [(RightsType.AddAttr, AttributeId.GoldShare)] = static test => test.Save(CurrencyType.Gold),
        [(RightsType.AddAttr, AttributeId.WoodShare)] = static test => test.Save(CurrencyType.Wood),
        [(RightsType.ReduceTapCreateCD, 0)] = static test => test.Tap(),
        [(RightsType.ReduceNearbyCreateCD, 0)] = static test => test.CreateNearby(),
        [(RightsType.AddElfHouseLimit, 0)] = static test => test.MoveIn(),
        [(RightsType.AddGiftCount, 0)] = static test => test.GiveOneMore(),
        [(RightsType.FocusHarvest, 0)] = static test => test.TrySend(new C_FOCUS_ITEM_SET_MASTER { ConfigId = ThingId.Shell, Status = 1 }),
        [(RightsType.AutomaticMachineFive, 0)] = static test => test.Empty(),
        [(RightsType.ExemptADs, 0)] = static test => Adverts.TryConsumeView(test.m_Player),
        [(RightsType.GlassSellEnble, 0)] = static test =>
            test.TrySend(new C_ITEM_SELL { ItemId = test.CreateItem(ThingId.CopyJar).ItemId }),
        [(RightsType.MagnetFreeTimePerDay, 0)] = static test => test.TrySend(new C_MAGNETIC_ADSORPTION()),
        [(RightsType.FreeRefreshStore, 0)] = static test => test.Refresh(MapType.Merge),
        [(RightsType.FreeRefreshMockStore, 0)] = static test => test.Refresh(MapType.Mock),
        [(RightsType.MockStoreDiscount, 0)] = static test => test.Buy(),
    };

    // Only the client uses the first right. The second needs several players, and is tested in FriendsTest.
    private static readonly RightsType[] s_Elsewhere = [RightsType.OrganizeBubble, RightsType.AddCollectFlotageCount];

    public static TheoryData<RightsType, int> Deeds
    {
        get
        {
            var data = new TheoryData<RightsType, int>();
            s_Deeds.Keys.ToList().ForEach(key => data.Add(key.Item1, key.Attribute));
            return data;
        }
    }

    [Theory]
    [MemberData(nameof(Deeds))]
    public void What_a_right_allows_is_refused_only_without_it(RightsType type, int attribute)
    {
        var may = s_Deeds[(type, attribute)];
        ClearIsland();
        Assert.False(may(this));
        Rights.Grant(m_Player, [World.Tables.DTRightsTotal.DataList.First(row => row.NewRightsType == (type, attribute)).ID]);
        ClearIsland();
        Assert.True(may(this));
    }

    [Fact]
    public void Every_right_is_known_here() =>
        Assert.Equal(
            World.Tables.DTRightsTotal.DataList.Select(static row => row.NewRightsType).Distinct().Order(),
            s_Deeds.Keys.Concat(s_Elsewhere.Select(static type => (type, 0))).Order()
        );

    [Theory]
    [InlineData(RightsType.FocusHarvest, false)]
    [InlineData(RightsType.AddGiftCount, true)]
    public void What_is_for_good_ends_with_no_card_but_what_the_card_adds_does(RightsType type, bool ends)
    {
        int[] rows = [.. World.Tables.DTRightsTotal.DataList.Where(row => row.NewRightsType == (type, 0)).Select(static row => row.ID)];
        Rights.Grant(m_Player, [rows[0]]);
        Rights.Grant(m_Player, [rows[1]], World.Now + World.Day);
        var told = Rights.DescribeAll(m_Player).Single(right => right.Type == (int)type);
        Assert.Equal((1, ends), (told.Status, told.RefreshTime > 0));
    }

    // Puts an item into a bag that would be full without the right.
    private bool Pack()
    {
        while (m_Player.Get<BagData>().Things.Count < BagRules.BaseCapacity(World.Tables, 0))
        {
            m_Player
                .Get<BagData>()
                .Things.Add(
                    new PackedData
                    {
                        Item = new ITEM { ItemId = m_Player.NewId(), ConfigId = ThingId.Shell },
                    }
                );
        }

        return TrySend(new C_MAP_ITEM_ADD_PACK { ItemId = CreateItem(ThingId.Shell).ItemId });
    }

    private bool Tap()
    {
        var pond = CreateItem(ThingId.SandBucket);
        pond.CanClickCount = 0;
        pond.LastClickTime = (uint)NearlyAgo(World.ItemDefOf(ThingId.SandBucket).TapRechargeCD);
        return TrySend(new C_ITEM_CLICK_GENERATE { X = pond.Coord.X, Y = pond.Coord.Y });
    }

    private bool CreateNearby()
    {
        var nest = CreateItem(c_Nest);
        nest.NearbyCreateLastTime = NearlyAgo(World.ItemDefOf(c_Nest).NearbyCreateCD);
        return TrySend(new C_ITEM_NEARBY_CREATE { Batch = { new C_ITEM_NEARBY_CREATE_BATCH { ItemId = nest.ItemId } } });
    }

    private bool Wake()
    {
        var home = CreateItem(ThingId.ElfHouse);
        Feature.RunDueEvents(m_Player);
        m_Player.Data.Elfs[0].Capacity = 0;
        Ask(new C_ELF_SLEEP { ElfId = m_Player.Data.Elfs[0].ElfId });
        home.StartSleepTime = (uint)NearlyAgo(ElfRules.SleepTimeOf(World.ItemDefOf(ThingId.ElfHouse)));
        return Ask<S_ELF_SLEEP_RECOVER_CAPACITY>(new C_ELF_SLEEP_RECOVER_CAPACITY { ItemId = home.ItemId }).Resource.ChangeElfs.Count > 0;
    }

    // Whether elves can live in one home more than usual.
    private bool MoveIn()
    {
        ITEM[] homes =
        [
            .. Enumerable.Range(0, World.Tables.DTGlobalConstant.Data.BaseElfHouseLimit + 1).Select(_ => CreateItem(ThingId.ElfHouse)),
        ];
        Feature.RunDueEvents(m_Player);
        return Array.TrueForAll(homes, static home => home.IsFailure == 0);
    }

    private bool GiveOneMore()
    {
        CreateItem(ThingId.Bow);
        m_Player.Get<ElvesData>().Species[Chain.Petalpip].GiveGiftCount = World.Tables.DTGlobalConstant.Data.GiftTimesLimit;
        m_Player.Get<ElvesData>().Species[Chain.Petalpip].RefreshDayAt = World.StartOf(World.Today + 1);
        return TrySend(new C_ELF_SPECIES_GIVE_GIFT { KeyChain = Chain.Petalpip, ItemConfigId = ThingId.Bow });
    }

    // Whether a purse has room for more when it holds nearly five percent above its usual capacity.
    private bool Save(CurrencyType type)
    {
        m_Player[type] = (int)(Purses.BaseCapacityOf(m_Player, type) * c_More);
        return !Purses.IsFull(m_Player, type);
    }

    // Collects all products of a machine, already merged.
    private bool Empty()
    {
        var machine = CreateItem(ThingId.Picker);
        Ask(new C_AUTO_ITEM_SET_MASTER { AutoItemId = machine.ItemId, MasterItemId = CreateItem(ThingId.Shell).ItemId });
        machine.AutoStartTime -= machine.BreedCd;
        return TrySend(new C_AUTO_ITEM_GET_BREED { AutoItemId = machine.ItemId, Type = c_Merged });
    }

    private bool Refresh(MapType map) => TrySend(new C_USER_SHOP_REFRESH { Type = StallRules.ForRight, MapId = (int)map });

    // Buys something with one coin less than its full price.
    private bool Buy()
    {
        Feature.RunDueEvents(m_Player);
        var ware = Ask<S_USER_SHOP_INFO>(new C_USER_SHOP_INFO())
            .Shop.Single(static shop => shop.ShopType == (int)TukStoreType.MockSpecial)
            .ShopFieldList[0];
        m_Player[CurrencyType.CopperCoin] = ware.Price - 1;
        return TrySend(new C_USER_SHOP_BUY { FieldId = ware.FieldId, Quantity = 1 });
    }

    private static int NearlyAgo(int period) => World.Now + World.ClockTolerance - (int)(period * c_Nearly);
}
