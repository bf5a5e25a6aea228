/*
 * Tests the moving, storing and merging of decorations by the rules of the server, calling it
 * through Ask of the base class. The constructor finds a free piece of street and puts one item on
 * the street, one on the island and one in the bag; At, Move and Back build requests relative to
 * these. One test swaps the items in a single request, one merges three of a kind, and a theory
 * runs the requests in s_Forgeries, which must end in Refused.
 */
using CommonMap;
using Home;
using Vantry.Config;
using Vantry.Server;

namespace Vantry.Tests.Server;

/// <summary>Each decoration is in exactly one place: on the street, on the island or in the bag.</summary>
public sealed class FurnishingTest : PlayerTest
{
    /// <summary>
    /// The id after this one, c_Cactus + 1, is what three of these merge into.
    /// </summary>
    private const int c_Cactus = 610101;
    private const int c_Washing = 610501;
    /// <summary>
    /// These three numbers are the values of Source in a request. The street is a source for moves,
    /// but not a store to put things into.
    /// </summary>
    private const int c_Street = 2;
    private const int c_Bag = 1;
    private const int c_Island = 3;
    private const int c_MergeTask = 250001;

    private readonly ITEM m_Cactus;
    private readonly ITEM m_Packed;
    private readonly ITEM m_Waiting;
    private readonly (int X, int Y) m_Free;

    public FurnishingTest()
        : base(40)
    {
        LateGame.PrepareStreet(m_Player, 1);
        ClearIsland();
        var land = m_Player.Street;
        // Takes the first tile from which a block of 4 by 3 cells is empty and wholly part of the
        // street, so the small offsets in the tests stay on free land. First throws if there is no
        // such block.
        m_Free = m_Player
            .Get<HomeData>()
            .Tiles.Select(static tile => (X: tile.X!.Value, Y: tile.Y!.Value))
            .First(tile =>
                new Footprint(tile.X, tile.Y, 4, 3).Cells.All(cell =>
                    land.ItemAt(cell.X, cell.Y) == null && m_Player.Get<HomeData>().Tiles.Any(each => (each.X, each.Y) == cell)
                )
            );
        // At counts from m_Free, so the place has to be found before anything is created there.
        m_Cactus = land.Create(c_Cactus, At(0, 0));
        m_Waiting = m_Player.Island.Create(c_Washing);
        m_Packed = m_Player.Island.Create(c_Washing);
        // Create puts the item on the island, so it is removed there before it is packed;
        // otherwise it would be in two places.
        m_Player.Island.Remove(m_Packed);
        Bag.Pack(m_Player, m_Packed);
    }

    [Fact]
    public void Things_change_places_at_once_and_keep_their_ids()
    {
        int comfort = m_Player[CurrencyType.Comfort];
        m_Cactus.IsFlip = FurnishRules.Flipped;
        // The packed item goes to the very cell where the cactus stands, which works because the
        // same request puts the cactus away.
        var reply = Ask<S_HOME_ITEM_MOVE>(
            new C_HOME_ITEM_MOVE
            {
                MoveItem = { Move(m_Packed, c_Bag, At(0, 0), FurnishRules.Flipped), Move(m_Waiting, c_Island, At(1, 0)) },
                ReturnItem = { Back(m_Cactus, c_Bag) },
                OperationCode = "7",
            }
        );
        Assert.Equal("7", reply.OperationCode);
        // Unturned, the item covers two cells along X; turned, two along Y. Placed at (0, 0) and
        // turned, it reaches (0, 1), and the other one at (1, 0) reaches (2, 0). Messages compare
        // by content, so this covers the ItemId too.
        Assert.Equal(m_Packed, m_Player.Street.ItemAt(m_Free.X, m_Free.Y + 1));
        Assert.Equal(m_Waiting, m_Player.Street.ItemAt(m_Free.X + 2, m_Free.Y));
        Assert.Equal([m_Cactus], m_Player.Get<BagData>().Things.Select(static packed => packed.Item));
        // The cactus was turned before the request; in the bag it loses that.
        Assert.Equal(0, m_Cactus.IsFlip);
        Assert.Empty(m_Player.Island.Items);
        Assert.True(m_Player[CurrencyType.Comfort] > comfort);
        // An item that goes to the island waits there for a place, and the client is told.
        Assert.Equal(
            [m_Packed],
            Ask<S_HOME_ITEM_MOVE>(new C_HOME_ITEM_MOVE { ReturnItem = { Back(m_Packed, c_Island) } }).Resource.WaitPlaceItems
        );
    }

    [Fact]
    public void Three_of_a_kind_merge_where_they_stand_and_make_the_street_homelier()
    {
        ITEM[] cacti = [m_Cactus, m_Player.Street.Create(c_Cactus, At(1, 0)), m_Player.Street.Create(c_Cactus, At(2, 0))];
        int comfort = m_Player[CurrencyType.Comfort];
        var task = m_Player.Get<ChapterTasksData>().Island = new TaskData { TaskId = c_MergeTask };
        Ask(
            new C_HOME_MERGE_ITEM
            {
                Process =
                {
                    new C_HOME_HOME_ITEM_PROCESS
                    {
                        HomeItems =
                        {
                            cacti.Select(static cactus => new C_HOME_HOME_ITEM_PROCESS_ORIGINAL { ItemId = cactus.ItemId, Type = 1 }),
                        },
                        HomeResult =
                        {
                            new C_HOME_HOME_ITEM_PROCESS_RESULT
                            {
                                ConfigId = c_Cactus + 1,
                                Type = 1,
                                X = m_Free.X,
                                Y = m_Free.Y,
                            },
                        },
                    },
                },
            }
        );
        Assert.Equal(c_Cactus + 1, (int)m_Player.Street.ItemAt(m_Free.X, m_Free.Y)!.ConfigId);
        // The whole comfort of the new item is added, and nothing is taken off for the three that
        // went into it.
        Assert.Equal(comfort + World.ItemDefOf(c_Cactus + 1).Comfort, m_Player[CurrencyType.Comfort]);
        // The merge counts for tasks.
        Assert.Equal(1, task.Count);
    }

    /// <summary>
    /// Maps the name of a case to a function that prepares the test and returns the request. The
    /// functions get the test as an argument, because the dictionary is static while the items
    /// belong to one instance.
    /// </summary>
    private static readonly Dictionary<string, Func<FurnishingTest, C_HOME_ITEM_MOVE>> s_Forgeries = new()
    {
        ["moves a thing twice"] = static test =>
            Request(Move(test.m_Cactus, c_Street, test.At(1, 0)), Move(test.m_Cactus, c_Street, test.At(2, 0))),
        ["moves a thing and puts it away"] = static test => new C_HOME_ITEM_MOVE
        {
            MoveItem = { Move(test.m_Cactus, c_Street, test.At(1, 0)) },
            ReturnItem = { Back(test.m_Cactus, c_Bag) },
        },
        ["moves what isn't there"] = static test => Request(Move(test.m_Packed, c_Street, test.At(1, 0))),
        ["moves it onto another"] = static test => Request(Move(test.m_Packed, c_Bag, test.At(0, 0))),
        ["moves it into the sky"] = static test => Request(Move(test.m_Cactus, c_Street, new COORD { X = 1000, Y = 1000 })),
        ["turns it into another"] = static test =>
        {
            // Turned, the packed item covers (0, 1) and (0, 2) and so hits this cactus. Unturned
            // it would cover (0, 1) and (1, 1), which are free.
            test.m_Player.Street.Create(c_Cactus, test.At(0, 2));
            return Request(Move(test.m_Packed, c_Bag, test.At(0, 1), FurnishRules.Flipped));
        },
        ["turns it over"] = static test => Request(Move(test.m_Cactus, c_Street, test.At(1, 0), 3)),
        ["moves a ruin"] = static test =>
        {
            // The ruin is moved to where it already stands, so the place can't be the reason for
            // the refusal.
            var ruin = House.Find(test.m_Player, HouseId.Restaurant)!.Value.Item;
            ruin.Location = ItemLocation.ToBeRepaired;
            return Request(Move(ruin, c_Street, ruin.Coord));
        },
        ["takes it from the wrong store"] = static test => Request(Move(test.m_Packed, c_Island, test.At(1, 0))),
        ["takes it from no store"] = static test => Request(Move(test.m_Waiting, 0, test.At(1, 0))),
        ["takes it out twice"] = static test =>
            Request(Move(test.m_Packed, c_Bag, test.At(1, 0)), Move(test.m_Packed, c_Bag, test.At(1, 1))),
        ["takes it to nowhere"] = static test => Request(Move(test.m_Packed, c_Bag, null)),
        ["puts up what is no decoration"] = static test =>
            Request(Move(test.m_Player.Island.Create(ThingId.Shell), c_Island, test.At(1, 0))),
        ["puts up what is locked"] = static test =>
        {
            // Source and place are right here, which leaves the lock as the reason for the
            // refusal.
            test.m_Waiting.Lock = true;
            return Request(Move(test.m_Waiting, c_Island, test.At(1, 0)));
        },
        ["puts a house away"] = static test => Request(Back(House.Find(test.m_Player, HouseId.Hut)!.Value.Item, c_Island)),
        ["puts it away to nowhere"] = static test => Request(Back(test.m_Cactus, c_Street)),
        ["puts it into a full bag"] = static test =>
        {
            while (!Bag.IsFull(test.m_Player))
            {
                Bag.Pack(test.m_Player, new ITEM { ItemId = test.m_Player.NewId(), ConfigId = ThingId.Shell });
            }

            return Request(Back(test.m_Cactus, c_Bag));
        },
        ["puts it onto a full island"] = static test =>
        {
            // The items that wait on the island need the remaining land.
            var island = test.m_Player.Island;
            // Stops when one more item would use up the free tiles. If 10 tiles stay free, that is
            // at nine items, and the cactus would be the tenth.
            while (island.FreeTileCount > island.Items.Count + 1)
            {
                island.Create(ThingId.Shell);
            }

            return Request(Back(test.m_Cactus, c_Island));
        },
    };

    /// <summary>
    /// Just the names go to xUnit, so each case appears under a readable name, and the request is
    /// built inside the test.
    /// </summary>
    public static TheoryData<string> Forgeries => [.. s_Forgeries.Keys];

    [Theory]
    [MemberData(nameof(Forgeries))]
    public void Who_claims_more_than_there_is_changes_nothing(string forgery)
    {
        // Built outside Assert.Throws, so a failure while preparing isn't taken for the expected
        // refusal.
        var request = s_Forgeries[forgery](this);
        Assert.Throws<Refused>(() => Ask(request));
    }

    private static C_HOME_ITEM_MOVE Request(params C_HOME_ITEM_MOVE_ITEM[] moves) => new() { MoveItem = { moves } };

    private static C_HOME_ITEM_MOVE Request(C_HOME_ITEM_MOVE_MERGE_ITEM back) => new() { ReturnItem = { back } };

    private COORD At(int x, int y) => new() { X = m_Free.X + x, Y = m_Free.Y + y };

    /// <summary>
    /// Source is the store that the item comes from. A place of null leaves AfterCoord unset.
    /// </summary>
    private static C_HOME_ITEM_MOVE_ITEM Move(ITEM item, int source, COORD? place, int flip = 0) =>
        new()
        {
            ItemId = item.ItemId,
            Source = source,
            AfterCoord = place,
            IsFlip = flip,
        };

    /// <summary>
    /// In a return, Source is the store that the item goes to, the reverse of its meaning in Move.
    /// </summary>
    private static C_HOME_ITEM_MOVE_MERGE_ITEM Back(ITEM item, int store) => new() { ItemId = item.ItemId, Source = store };
}
