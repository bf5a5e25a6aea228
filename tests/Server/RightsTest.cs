using CommonMap;
using GameExpand;
using Google.Protobuf;
using MergeElf;
using MergeItem;
using Vantry.Config;
using Vantry.Server;
using COORD = CommonMap.COORD;

namespace Vantry.Tests.Server;

/// <summary>The client reckons with the player's rights. The server grants what they allow.</summary>
public sealed class RightsTest() : PlayerTest(10)
{
    private const int c_Shell = 210101, c_Nest = 211301, c_Home = 220101;

    // A tenth less is enough then.
    private const float c_Nearly = 0.95f;

    [Theory]
    [InlineData(170003, nameof(Pack))]
    [InlineData(170002, nameof(Tap))]
    [InlineData(170005, nameof(CreateNearby))]
    [InlineData(170001, nameof(Wake))]
    [InlineData(170008, nameof(MoveIn))]
    [InlineData(170006, nameof(GiveOneMore))]
    public void What_a_right_allows_is_refused_only_without_it(int right, string deed)
    {
        Func<bool> may = deed switch
        {
            nameof(Pack) => Pack, nameof(Tap) => Tap, nameof(CreateNearby) => CreateNearby, nameof(Wake) => Wake, nameof(MoveIn) => MoveIn, _ => GiveOneMore
        };
        ClearIsland();
        Assert.False(may());
        Rights.Grant(m_Player, [right]);
        ClearIsland();
        Assert.True(may());
    }

    // Into a bag that was full before.
    private bool Pack()
    {
        while (m_Player.Of<BagData>().Things.Count < BagRules.BaseOf(World.Tables, 0))
        {
            m_Player.Of<BagData>().Things.Add(new PackedData { Item = new ITEM { ItemId = m_Player.NewId(), ConfigId = c_Shell } });
        }
        return IsAnswered(new C_MAP_ITEM_ADD_PACK { ItemId = Create(c_Shell).ItemId });
    }

    private bool Tap()
    {
        var pond = Create(ThingId.SandBucket);
        (pond.CanClickCount, pond.LastClickTime) = (0, (uint)NearlyAgo(World.ItemOf(ThingId.SandBucket).TapRechargeCD));
        return IsAnswered(new C_ITEM_CLICK_GENERATE { X = pond.Coord.X, Y = pond.Coord.Y });
    }

    private bool CreateNearby()
    {
        var nest = Create(c_Nest);
        nest.NearbyCreateLastTime = NearlyAgo(World.ItemOf(c_Nest).NearbyCreateCD);
        return IsAnswered(new C_ITEM_NEARBY_CREATE { Batch = { new C_ITEM_NEARBY_CREATE_BATCH { ItemId = nest.ItemId } } });
    }

    private bool Wake()
    {
        var home = Create(c_Home);
        Feature.HappenDue(m_Player);
        m_Player.Data.Elfs[0].Capacity = 0;
        Ask(new C_ELF_SLEEP { ElfId = m_Player.Data.Elfs[0].ElfId });
        home.StartSleepTime = (uint)NearlyAgo(ElfRules.SleepTimeOf(World.ItemOf(c_Home)));
        return Ask<S_ELF_SLEEP_RECOVER_CAPACITY>(new C_ELF_SLEEP_RECOVER_CAPACITY { ItemId = home.ItemId }).Resource.ChangeElfs.Count > 0;
    }

    // Into one home more than usual.
    private bool MoveIn()
    {
        ITEM[] homes = [.. Enumerable.Range(0, World.Tables.DTGlobalConstant.Data.BaseElfHouseLimit + 1).Select(_ => Create(c_Home))];
        Feature.HappenDue(m_Player);
        return Array.TrueForAll(homes, static home => home.IsFailure == 0);
    }

    private bool GiveOneMore()
    {
        Create(ThingId.Bow);
        m_Player.Of<ElvesData>().Species[Chain.Petalpip].GiveGiftCount = World.Tables.DTGlobalConstant.Data.GiftTimesLimit;
        m_Player.Of<ElvesData>().Species[Chain.Petalpip].RefreshDayAt = Tasks.StartOf(Tasks.Today + 1);
        return IsAnswered(new C_ELF_SPECIES_GIVE_GIFT { KeyChain = Chain.Petalpip, ItemConfigId = ThingId.Bow });
    }

    private static int NearlyAgo(int period) => World.Now + World.Patience - (int)(period * c_Nearly);

    private ITEM Create(int kind)
    {
        var row = World.ItemOf((uint)kind);
        var place = m_Player.Data.Tiles.First(tile => m_Player.Island.HasRoomAt(new Footprint(tile.X!.Value, tile.Y!.Value, row.W, row.H)));
        return m_Player.Island.Create(kind, new COORD { X = place.X, Y = place.Y });
    }

    private bool IsAnswered(IMessage request)
    {
        try
        {
            Ask(request);
            return true;
        }
        catch (Refused)
        {
            return false;
        }
    }
}
