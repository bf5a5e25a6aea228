/*
 * Sends merge, move, tap and building requests that a real client wouldn't make, and expects the
 * server to throw Refused. The constructor lays three shells in one row with a gap at x = -15, and
 * the helpers build requests from them. Most forgeries start as a request that would pass and
 * change one thing, so the refusal can be traced to that change. A few tests send honest requests
 * as well, to show that the checks don't reject too much.
 */
using CommonMap;
using GameExpand;
using Google.Protobuf;
using Merge;
using MergeItem;
using Vantry.Config;
using Vantry.Server;
using COORD = CommonMap.COORD;

namespace Vantry.Tests.Server;

/// <summary>Requests that only a forged client would send. They are refused.</summary>
public sealed class ForgeryTest : PlayerTest
{
    private const int c_Giver = 211301;
    private const int c_Unplaced = 2;
    private const int c_BetterHome = 220102;
    private const int c_ClayUrn = 220201;
    private const int c_BestMarble = 310105;
    private const int c_Row = 13;
    private readonly ITEM[] m_Shells;

    public ForgeryTest()
    {
        ClearIsland();
        // The tile at -15 stays free between the shells. Push moves things there, and several
        // forgeries put a fourth shell on it.
        m_Shells = [.. new[] { -16, -14, -13 }.Select(x => m_Player.Island.Create(ThingId.Shell, At(x)))];
    }

    [Fact]
    public void What_an_honest_client_asks_is_done()
    {
        // The item from the far end is dragged between the others.
        Ask(MergeOf([m_Shells[2], m_Shells[0], m_Shells[1]]));
        // The three shells are used up and a single oyster is left.
        Assert.Equal([ThingId.Oyster], m_Player.Island.Items.Select(static item => (int)item.ConfigId));
    }

    /// <summary>
    /// Each case either changes the prepared merge in place or replaces the request. Since request
    /// already refers to merge, changes in place need no new assignment.
    /// </summary>
    [Theory]
    [InlineData("pushes a thing aside twice")]
    [InlineData("pushes aside what it moves")]
    [InlineData("moves what is locked")]
    [InlineData("finds no place for a thing twice")]
    [InlineData("gathers a thing twice")]
    [InlineData("merges a thing in two steps")]
    [InlineData("keeps what it merges")]
    [InlineData("merges what lies apart")]
    [InlineData("merges what lies on dead land")]
    [InlineData("merges what becomes nothing")]
    [InlineData("takes more copies than products")]
    [InlineData("taps for more than there is room")]
    [InlineData("lets things grow out of reach")]
    public void Who_names_more_than_there_is_gets_nothing(string forgery)
    {
        var a = m_Shells[0];
        var b = m_Shells[1];
        var c = m_Shells[2];
        var merge = MergeOf([c, a, b]);
        IMessage request = merge;
        switch (forgery)
        {
            case "pushes a thing aside twice":
                // The shell b is named twice in the list of things to push aside.
                request = Push(a, b, b);
                break;
            case "pushes aside what it moves":
                request = Push(a, a);
                break;
            case "moves what is locked":
                // The move itself is the plain one to the free tile. The lock is the sole
                // obstacle.
                a.Lock = true;
                request = Push(a);
                break;
            case "finds no place for a thing twice":
                // Created without coordinates, the shell waits for a place. The same answer for it
                // is then listed twice.
                string id = m_Player.Island.Create(ThingId.Shell).ItemId;
                var homeless = new C_ITEM_WAIT_FOR_PLACE_RESULT { ItemId = id, Type = c_Unplaced };
                request = new C_ITEM_WAIT_FOR_PLACE { Places = { homeless, homeless } };
                break;
            case "gathers a thing twice":
                // The player holds a magnet, so the doubled move is the forged part and not a
                // missing currency.
                m_Player[CurrencyType.Magnet] = 1;
                var move = new MOVE_ITEM
                {
                    ItemId = a.ItemId,
                    Type = c_Unplaced,
                    AfterCoord = a.Coord,
                };
                request = new C_MAGNETIC_ADSORPTION { MoveItem = { move, move } };
                break;
            case "merges a thing in two steps":
                // The shell c is named in both steps: first with a, b and a new shell at -15, then
                // with new shells at -12 and -11.
                merge.Process[0].MergeItems[0].Type = 2;
                merge.Process[0].MergeItems.Add(Used(m_Player.Island.Create(ThingId.Shell, At(-15))));
                merge.Process.Add(
                    MergeOf([c, m_Player.Island.Create(ThingId.Shell, At(-12)), m_Player.Island.Create(ThingId.Shell, At(-11))]).Process
                );
                // The second product goes to -12, because c's tile at -13 is already the place of
                // the first one.
                merge.Process[1].MergeResult[0].X = -12;
                break;
            case "keeps what it merges":
                // With the fourth shell, three ordinary ones remain beside the one whose type is
                // changed.
                merge.Process[0].MergeItems.Add(Used(m_Player.Island.Create(ThingId.Shell, At(-15))));
                merge.Process[0].MergeItems[0].Type = 9;
                break;
            case "merges what lies apart":
                // The request names items by id, so it stays as it was while b now lies two rows
                // away from the others.
                m_Player.Island.Lift(b);
                m_Player.Island.Place(b, -11, 11);
                break;
            case "merges what lies on dead land":
                Array.ForEach(m_Shells, static shell => shell.Location = ItemLocation.OnDeadLand);
                break;
            case "merges what becomes nothing":
                Array.ForEach(m_Shells, static shell => shell.ConfigId = c_BestMarble);
                // The merge is built again because Used copied the old ConfigId of the shells into
                // the first one.
                merge = MergeOf([c, a, b]);
                merge.Process[0].MergeResult.Clear();
                request = merge;
                break;
            case "takes more copies than products":
                int pot = World.Tables.DTGlobalConstant.Data.CopyJarID;
                // The draw has two copies left, so it would allow both. The merge makes one
                // oyster, and two copies are more than that.
                m_Player.Data.Drawn.Add("d", new DrawnData { MergedId = ThingId.Shell, Left = { [pot] = 2 } });
                merge
                    .Process[0]
                    .MergeResult.Add(
                        Enumerable.Repeat(
                            new C_MAP_MERGE_PROCESS_RESULT
                            {
                                ConfigId = (uint)pot,
                                Type = 1,
                                CopyPreParamId = "d",
                            },
                            2
                        )
                    );
                break;
            case "taps for more than there is room":
                m_Player.Island.Create(ThingId.SandBucket, new COORD { X = -12, Y = 10 });
                // Every open tile without an item gets a shell. ToArray settles which tiles are
                // free before the loop begins to fill them.
                foreach (
                    var tile in m_Player
                        .Data.Tiles.Where(tile => tile.Status == 1 && m_Player.Island.ItemAt(tile.X!.Value, tile.Y!.Value) == null)
                        .ToArray()
                )
                {
                    m_Player.Island.Create(ThingId.Shell, new COORD { X = tile.X, Y = tile.Y });
                }

                var tap = new C_ITEM_CLICK_GENERATE { X = -12, Y = 10 };
                // With the map full, the first tap must still pass, or the test would fail here.
                // Then twice the bubble limit is added, and the same tap has to be refused.
                Ask(tap);
                m_Player.Island.Bubbles.AddRange(
                    Enumerable
                        .Range(0, 2 * World.Tables.DTGlobalConstant.Data.BubbleLimit)
                        .Select(static i => new BubbleData { BubbleId = $"b{i}" })
                );
                request = tap;
                break;
            case "lets things grow out of reach":
                var giver = m_Player.Island.Create(c_Giver, new COORD { X = -12, Y = 10 });
                // A last time of 0 lies long ago, so waiting can't be the reason for the refusal.
                // The target at (-15, 13) is free, but three columns and three rows away from the
                // giver at (-12, 10).
                giver.NearbyCreateLastTime = 0;
                request = new C_ITEM_NEARBY_CREATE
                {
                    Batch =
                    {
                        new C_ITEM_NEARBY_CREATE_BATCH
                        {
                            ItemId = giver.ItemId,
                            NewItemCoords =
                            {
                                new MergeItem.COORD { X = -15, Y = c_Row },
                            },
                        },
                    },
                };
                break;
        }

        // Assert.Throws accepts exactly this type, so a crash with another exception fails the
        // case.
        Assert.Throws<Refused>(() => Ask(request));
    }

    [Fact]
    public void A_long_shopping_list_is_answered_and_an_endless_one_refused()
    {
        int[] all = [.. World.Tables.DTItemDef.DataMap.Keys];
        // Every id is asked for twice but answered once, in the order of the first mention.
        var list = Ask<S_GET_ITEM_NUM>(new C_GET_ITEM_NUM { ConfigIds = { all, all } });
        Assert.Equal(all, list.MergeMap.Select(static each => each.ConfigId));
        Assert.Equal(m_Shells.Length, list.MergeMap.Single(static each => each.ConfigId == ThingId.Shell).Num);
        // The length alone has to lead to a refusal: the entries of these lists are small and
        // simple.
        AssertRefused(new C_GET_ITEM_NUM { ConfigIds = { Enumerable.Range(1, 16_000) } });
        AssertRefused(new HomeBuild.C_HOME_BUILD_INFO { BuildItemIds = { Enumerable.Repeat("1", 16_000) } });
        // Long lists hide in other lists, too.
        var merge = MergeOf(m_Shells);
        merge.Process[0].MergeResult.Add(Enumerable.Repeat(merge.Process[0].MergeResult[0], 16_000));
        AssertRefused(merge);
    }

    /// <summary>
    /// The last number is the house that the merged site stands for. A 0 means that the merge must
    /// be refused.
    /// </summary>
    [Theory]
    [InlineData(ThingId.ElfHouse, ThingId.ElfHouse, c_BetterHome)]
    [InlineData(ThingId.ElfHouse, c_ClayUrn, 0)]
    public void Building_sites_merge_only_if_they_are_for_the_same_house(int house, int other, int next)
    {
        // The shells from the constructor lie on the tiles that the sites need.
        ClearIsland();
        uint site = (uint)World.ItemDefOf(ThingId.ElfHouse).BuildSitePrefab!;
        ITEM[] sites = [.. new[] { -16, -14, -13 }.Select(x => m_Player.Island.Create((int)site, At(x)))];
        // The sites share one ConfigId, and ItemConfigId tells which house each is for. Only the
        // middle one may differ, and in the first case it gets the same value again.
        Array.ForEach(sites, each => each.ItemConfigId = (uint)house);
        sites[1].ItemConfigId = (uint)other;
        var merge = MergeOf(sites);
        // MergeOf names an oyster as the product, so the next building site is put in its place.
        merge.Process[0].MergeResult[0].ConfigId = (uint)World.ItemDefOf(site).CombosObj1;
        if (next == 0)
        {
            AssertRefused(merge);
            return;
        }

        Ask(merge);
        Assert.Equal([(uint)next], m_Player.Island.Items.Select(static item => item.ItemConfigId));
    }

    [Fact]
    public void A_clock_that_was_ahead_costs_no_day()
    {
        var pond = m_Player.Island.Create(ThingId.SandBucket, new COORD { X = -12, Y = 10 });
        pond.CanClickCount = 0;
        // The pond is empty and was last tapped a day in the future. Left like that, it would wait
        // a day longer than its period.
        pond.LastClickTime = (uint)World.Now + World.Day;
        // The request is sent for its effect on the future tap time. The answer isn't used.
        Ask(new C_MERGE_MAP_INFO());
        // After one period the item gives something again.
        pond.LastClickTime -= (uint)World.ItemDefOf(ThingId.SandBucket).TapRechargeCD;
        // No assertion is needed, since an empty pond would make Ask throw.
        Ask(new C_ITEM_CLICK_GENERATE { X = -12, Y = 10 });
    }

    private static COORD At(int x) => new() { X = x, Y = c_Row };

    /// <summary>
    /// Moves one item to the free tile at -15 and lists the others as pushed aside without a place.
    /// Coordinates are taken from the items as they lie when this is called.
    /// </summary>
    private static C_MERGE_ITEM_MOVE Push(ITEM moved, params ITEM[] aside) =>
        new()
        {
            MoveItem = new C_MERGE_ITEM_MOVE_ITEM { BeforeCoord = moved.Coord, AfterCoord = At(-15) },
            ForcedItem =
            {
                aside.Select(static item => new C_MERGE_ITEM_MOVE_FORCED_ITEM
                {
                    BeforeCoord = item.Coord,
                    AfterCoord = item.Coord,
                    Type = c_Unplaced,
                }),
            },
        };

    /// <summary>
    /// Copies the id and kind of the item at this moment. A later change to the item doesn't reach
    /// the request.
    /// </summary>
    private static C_MAP_MERGE_ITEM_PROCESS_ORIGINAL Used(ITEM item) =>
        new()
        {
            ItemId = item.ItemId,
            ConfigId = item.ConfigId,
            Type = 1,
        };

    /// <summary>Merges shells to an oyster, in the place of the first.</summary>
    internal static C_MAP_MERGE_ITEM MergeOf(ITEM[] items) =>
        new()
        {
            Process =
            {
                new C_MAP_MERGE_ITEM_PROCESS
                {
                    // The list must hold at least one item, since the first gives the place of the
                    // product. The kind of the product is fixed here, whatever the items are, so
                    // callers that merge something else must replace it.
                    MergeItems = { items.Select(Used) },
                    MergeResult =
                    {
                        new C_MAP_MERGE_PROCESS_RESULT
                        {
                            ConfigId = ThingId.Oyster,
                            Type = 2,
                            X = items[0].Coord.X,
                            Y = items[0].Coord.Y,
                        },
                    },
                },
            },
        };
}
