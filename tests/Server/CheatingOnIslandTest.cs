/*
 * Sends island requests that name a thing twice, use what isn't available or claim more than is
 * there, and expects the server to refuse them. The constructor clears the island and lays three
 * shells in row 13 with a gap at x = -15, on which the merge and move helpers build. s_Forgeries
 * pairs a name with a function that prepares the state and returns one request, which
 * Who_names_more_than_there_is_gets_nothing sends. The other tests cover an honest merge, item
 * counts, building sites and a clock that was ahead.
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
public sealed class CheatingOnIslandTest : PlayerTest
{
    private const int c_Giver = 211301;
    private const int c_Unplaced = 2;
    private const int c_BetterHome = 220102;
    private const int c_ClayUrn = 220201;
    private const int c_BestMarble = 310105;
    private const int c_Row = 13;
    /// <summary>
    /// The shells lie at x = -16, -14 and -13 in this order; the forgeries pick them by index.
    /// </summary>
    private readonly ITEM[] m_Shells;

    public CheatingOnIslandTest()
    {
        ClearIsland();
        m_Shells = [.. new[] { -16, -14, -13 }.Select(CreateShell)];
    }

    [Fact]
    public void What_an_honest_client_asks_is_done()
    {
        Ask(MergeShells());
        Assert.Equal([ThingId.Oyster], m_Player.Island.Items.Select(static item => (int)item.ConfigId));
    }

    /// <summary>
    /// xUnit builds a new test instance for each case, so what a function does to its shells or
    /// player doesn't reach the next forgery.
    /// </summary>
    private static readonly Dictionary<string, Func<CheatingOnIslandTest, IMessage>> s_Forgeries = new()
    {
        ["pushes a thing aside twice"] = static test => Push(test.m_Shells[0], test.m_Shells[1], test.m_Shells[1]),
        ["pushes aside what it moves"] = static test => Push(test.m_Shells[0], test.m_Shells[0]),
        ["moves what is locked"] = static test =>
        {
            test.m_Shells[0].Lock = true;
            return Push(test.m_Shells[0]);
        },
        ["finds no place for a thing twice"] = static test =>
        {
            // The shell is created without a coordinate, so it has no place yet; the request then
            // settles this one shell twice.
            string id = test.m_Player.Island.Create(ThingId.Shell).ItemId;
            var homeless = new C_ITEM_WAIT_FOR_PLACE_RESULT { ItemId = id, Type = c_Unplaced };
            return new C_ITEM_WAIT_FOR_PLACE { Places = { homeless, homeless } };
        },
        ["gathers a thing twice"] = static test =>
        {
            // One magnet is granted so that the request doesn't fail for want of it.
            test.m_Player[CurrencyType.Magnet] = 1;
            var move = new MOVE_ITEM
            {
                ItemId = test.m_Shells[0].ItemId,
                Type = c_Unplaced,
                AfterCoord = test.m_Shells[0].Coord,
            };
            return new C_MAGNETIC_ADSORPTION { MoveItem = { move, move } };
        },
        ["merges a thing in two steps"] = static test =>
        {
            var merge = test.MergeShells();
            // The first step gives the shell at -13 Type 2 and adds one at -15, so three items of
            // Type 1 remain. The second step uses the shell at -13 again, with new ones at -12 and
            // -11: seven entries for six shells.
            merge.Process[0].MergeItems[0].Type = 2;
            merge.Process[0].MergeItems.Add(Used(test.CreateShell(-15)));
            merge.Process.Add(MergeOf([test.m_Shells[2], test.CreateShell(-12), test.CreateShell(-11)]).Process);
            // MergeOf puts this oyster at -13, where the first one already goes, so it is moved to
            // -12 to avoid a clash.
            merge.Process[1].MergeResult[0].X = -12;
            return merge;
        },
        ["keeps what it merges"] = static test =>
        {
            var merge = test.MergeShells();
            // With a fourth shell there are still three items of Type 1, so the count is right and
            // only the Type 9 of the first item is odd.
            merge.Process[0].MergeItems.Add(Used(test.CreateShell(-15)));
            merge.Process[0].MergeItems[0].Type = 9;
            return merge;
        },
        ["merges what lies apart"] = static test =>
        {
            test.m_Player.Island.Lift(test.m_Shells[1]);
            test.m_Player.Island.Place(test.m_Shells[1], -11, 11);
            return test.MergeShells();
        },
        ["merges what lies on dead land"] = static test =>
        {
            Array.ForEach(test.m_Shells, static shell => shell.Location = ItemLocation.OnDeadLand);
            return test.MergeShells();
        },
        ["merges what becomes nothing"] = static test =>
        {
            // The ids change before MergeShells runs, because it copies each ConfigId into the
            // request.
            Array.ForEach(test.m_Shells, static shell => shell.ConfigId = c_BestMarble);
            var merge = test.MergeShells();
            merge.Process[0].MergeResult.Clear();
            return merge;
        },
        ["takes more copies than products"] = static test =>
        {
            int pot = World.Tables.DTGlobalConstant.Data.CopyJarID;
            // The draw allows two jars, so the allowance isn't what is exceeded: three shells make
            // one oyster, and the request adds two copies to it.
            test.m_Player.Data.Drawn.Add("d", new DrawnData { MergedId = ThingId.Shell, Left = { [pot] = 2 } });
            var copy = new C_MAP_MERGE_PROCESS_RESULT
            {
                ConfigId = (uint)pot,
                Type = 1,
                CopyPreParamId = "d",
            };
            var merge = test.MergeShells();
            merge.Process[0].MergeResult.Add([copy, copy]);
            return merge;
        },
        ["taps for more than there is room"] = static test =>
        {
            var island = test.m_Player.Island;
            island.Create(ThingId.SandBucket, new COORD { X = -12, Y = 10 });
            foreach (
                var tile in test
                    .m_Player.Data.Tiles.Where(tile => tile.Status == 1 && island.ItemAt(tile.X!.Value, tile.Y!.Value) == null)
                    .ToArray()
            )
            {
                island.Create(ThingId.Shell, new COORD { X = tile.X, Y = tile.Y });
            }

            var tap = new C_ITEM_CLICK_GENERATE { X = -12, Y = 10 };
            // The first tap is accepted although the land is full. Once the bubbles are above
            // their limit too, the same tap must be refused.
            test.Ask(tap);
            island.Bubbles.AddRange(
                Enumerable
                    .Range(0, 2 * World.Tables.DTGlobalConstant.Data.BubbleLimit)
                    .Select(static i => new BubbleData { BubbleId = $"b{i}" })
            );
            return tap;
        },
        ["lets things grow out of reach"] = static test =>
        {
            var giver = test.m_Player.Island.Create(c_Giver, new COORD { X = -12, Y = 10 });
            // A last time of 0 lies so far back that waiting can't be the reason for the refusal.
            // The target (-15, 13) is free, but three columns and three rows from the giver.
            giver.NearbyCreateLastTime = 0;
            return new C_ITEM_NEARBY_CREATE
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
        },
    };

    public static TheoryData<string> Forgeries => [.. s_Forgeries.Keys];

    [Theory]
    [MemberData(nameof(Forgeries))]
    public void Who_names_more_than_there_is_gets_nothing(string forgery)
    {
        var request = s_Forgeries[forgery](this);
        Assert.Throws<Refused>(() => Ask(request));
    }

    [Fact]
    public void What_a_shopping_list_names_twice_is_counted_once()
    {
        // Asks for each known item twice. The answer must list each id once, in the order asked,
        // and count the 3 shells as 3, not 6.
        int[] all = [.. World.Tables.DTItemDef.DataMap.Keys];
        var list = Ask<S_GET_ITEM_NUM>(new C_GET_ITEM_NUM { ConfigIds = { all, all } });
        Assert.Equal(all, list.MergeMap.Select(static each => each.ConfigId));
        Assert.Equal(m_Shells.Length, list.MergeMap.Single(static each => each.ConfigId == ThingId.Shell).Num);
    }

    /// <summary>
    /// The middle site stands for the other house, the outer two for the first. The last value is
    /// the house expected from the merge, with 0 for a refusal.
    /// </summary>
    [Theory]
    [InlineData(ThingId.ElfHouse, ThingId.ElfHouse, c_BetterHome)]
    [InlineData(ThingId.ElfHouse, c_ClayUrn, 0)]
    public void Building_sites_merge_only_if_they_are_for_the_same_house(int house, int other, int next)
    {
        // The constructor's shells lie on the same three tiles that the sites need.
        ClearIsland();
        uint site = (uint)World.ItemDefOf(ThingId.ElfHouse).BuildSitePrefab!;
        ITEM[] sites = [.. new[] { -16, -14, -13 }.Select(x => m_Player.Island.Create((int)site, At(x)))];
        Array.ForEach(sites, each => each.ItemConfigId = (uint)house);
        sites[1].ItemConfigId = (uint)other;
        var merge = MergeOf(sites);
        // MergeOf names an oyster as its product, so it is replaced by what the table gives for
        // this site. Which house it becomes is kept apart, in ItemConfigId.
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
        pond.LastClickTime = (uint)World.Now + World.Day;
        // This request makes the server correct the time that lies a day ahead. Without it, going
        // back one recharge period below could still leave the last tap in the future, and the
        // final Ask would throw.
        Ask(new C_MERGE_MAP_INFO());
        // After one period the item gives something again.
        pond.LastClickTime -= (uint)World.ItemDefOf(ThingId.SandBucket).TapRechargeCD;
        Ask(new C_ITEM_CLICK_GENERATE { X = -12, Y = 10 });
    }

    // The item from the far end is dragged between the others.
    private C_MAP_MERGE_ITEM MergeShells() => MergeOf([m_Shells[2], m_Shells[0], m_Shells[1]]);

    private ITEM CreateShell(int x) => m_Player.Island.Create(ThingId.Shell, At(x));

    private static COORD At(int x) => new() { X = x, Y = c_Row };

    /// <summary>
    /// The moved item goes to the gap at -15. Items in aside keep their coordinate but are marked
    /// c_Unplaced; with none given, it is a plain move.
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
