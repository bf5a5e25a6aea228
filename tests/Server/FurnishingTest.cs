using CommonMap;
using Home;
using Vantry.Config;
using Vantry.Server;

namespace Vantry.Tests.Server;

/// <summary>Each decoration is in exactly one place: on the street, on the island or in the bag.</summary>
public sealed class FurnishingTest : PlayerTest
{
    private const int c_Cactus = 610101;
    private const int c_Washing = 610501;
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
        m_Free = m_Player
            .Get<HomeData>()
            .Tiles.Select(static tile => (X: tile.X!.Value, Y: tile.Y!.Value))
            .First(tile =>
                new Footprint(tile.X, tile.Y, 4, 3).Cells.All(cell =>
                    land.ItemAt(cell.X, cell.Y) == null && m_Player.Get<HomeData>().Tiles.Any(each => (each.X, each.Y) == cell)
                )
            );
        m_Cactus = land.Create(c_Cactus, At(0, 0));
        m_Waiting = m_Player.Island.Create(c_Washing);
        m_Packed = m_Player.Island.Create(c_Washing);
        m_Player.Island.Remove(m_Packed);
        Bag.Pack(m_Player, m_Packed);
    }

    [Fact]
    public void Things_change_places_at_once_and_keep_their_ids()
    {
        int comfort = m_Player[CurrencyType.Comfort];
        m_Cactus.IsFlip = FurnishRules.Flipped;
        var reply = Ask<S_HOME_ITEM_MOVE>(
            new C_HOME_ITEM_MOVE
            {
                MoveItem = { Move(m_Packed, c_Bag, At(0, 0), FurnishRules.Flipped), Move(m_Waiting, c_Island, At(1, 0)) },
                ReturnItem = { Back(m_Cactus, c_Bag) },
                OperationCode = "7",
            }
        );
        Assert.Equal("7", reply.OperationCode);
        Assert.Equal(m_Packed, m_Player.Street.ItemAt(m_Free.X, m_Free.Y + 1));
        Assert.Equal(m_Waiting, m_Player.Street.ItemAt(m_Free.X + 2, m_Free.Y));
        Assert.Equal([m_Cactus], m_Player.Get<BagData>().Things.Select(static packed => packed.Item));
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
        Assert.Equal(comfort + World.ItemDefOf(c_Cactus + 1).Comfort, m_Player[CurrencyType.Comfort]);
        // The merge counts for tasks.
        Assert.Equal(1, task.Count);
    }

    [Theory]
    [InlineData("moves a thing twice")]
    [InlineData("moves a thing and puts it away")]
    [InlineData("moves what isn't there")]
    [InlineData("moves it onto another")]
    [InlineData("moves it into the sky")]
    [InlineData("turns it into another")]
    [InlineData("turns it over")]
    [InlineData("moves a ruin")]
    [InlineData("takes it from the wrong store")]
    [InlineData("takes it from no store")]
    [InlineData("takes it out twice")]
    [InlineData("takes it to nowhere")]
    [InlineData("puts up what is no decoration")]
    [InlineData("puts up what is locked")]
    [InlineData("puts a house away")]
    [InlineData("puts it away to nowhere")]
    [InlineData("puts it into a full bag")]
    [InlineData("puts it onto a full island")]
    public void Who_claims_more_than_there_is_changes_nothing(string forgery)
    {
        var request = new C_HOME_ITEM_MOVE();
        var moves = request.MoveItem;
        var returns = request.ReturnItem;
        switch (forgery)
        {
            case "moves a thing twice":
                moves.Add([Move(m_Cactus, c_Street, At(1, 0)), Move(m_Cactus, c_Street, At(2, 0))]);
                break;
            case "moves a thing and puts it away":
                moves.Add(Move(m_Cactus, c_Street, At(1, 0)));
                returns.Add(Back(m_Cactus, c_Bag));
                break;
            case "moves what isn't there":
                moves.Add(Move(m_Packed, c_Street, At(1, 0)));
                break;
            case "moves it onto another":
                moves.Add(Move(m_Packed, c_Bag, At(0, 0)));
                break;
            case "moves it into the sky":
                moves.Add(Move(m_Cactus, c_Street, new COORD { X = 1000, Y = 1000 }));
                break;
            case "turns it into another":
                m_Player.Street.Create(c_Cactus, At(0, 2));
                moves.Add(Move(m_Packed, c_Bag, At(0, 1), FurnishRules.Flipped));
                break;
            case "turns it over":
                moves.Add(Move(m_Cactus, c_Street, At(1, 0), 3));
                break;
            case "moves a ruin":
                var ruin = House.Find(m_Player, HouseId.Restaurant)!.Value.Item;
                ruin.Location = ItemLocation.ToBeRepaired;
                moves.Add(Move(ruin, c_Street, ruin.Coord));
                break;
            case "takes it from the wrong store":
                moves.Add(Move(m_Packed, c_Island, At(1, 0)));
                break;
            case "takes it from no store":
                moves.Add(Move(m_Waiting, 0, At(1, 0)));
                break;
            case "takes it out twice":
                moves.Add([Move(m_Packed, c_Bag, At(1, 0)), Move(m_Packed, c_Bag, At(1, 1))]);
                break;
            case "takes it to nowhere":
                moves.Add(Move(m_Packed, c_Bag, null));
                break;
            case "puts up what is no decoration":
                moves.Add(Move(m_Player.Island.Create(ThingId.Shell), c_Island, At(1, 0)));
                break;
            case "puts up what is locked":
                m_Waiting.Lock = true;
                moves.Add(Move(m_Waiting, c_Island, At(1, 0)));
                break;
            case "puts a house away":
                returns.Add(Back(House.Find(m_Player, HouseId.Hut)!.Value.Item, c_Island));
                break;
            case "puts it away to nowhere":
                returns.Add(Back(m_Cactus, c_Street));
                break;
            case "puts it into a full bag":
                while (!Bag.IsFull(m_Player))
                {
                    Bag.Pack(m_Player, new ITEM { ItemId = m_Player.NewId(), ConfigId = ThingId.Shell });
                }

                returns.Add(Back(m_Cactus, c_Bag));
                break;
            case "puts it onto a full island":
                // The items that wait on the island need the remaining land.
                while (m_Player.Island.FreeTileCount > m_Player.Island.Items.Count + 1)
                {
                    m_Player.Island.Create(ThingId.Shell);
                }

                returns.Add(Back(m_Cactus, c_Island));
                break;
        }

        Assert.Throws<Refused>(() => Ask(request));
    }

    private COORD At(int x, int y) => new() { X = m_Free.X + x, Y = m_Free.Y + y };

    private static C_HOME_ITEM_MOVE_ITEM Move(ITEM item, int source, COORD? place, int flip = 0) =>
        new()
        {
            ItemId = item.ItemId,
            Source = source,
            AfterCoord = place,
            IsFlip = flip,
        };

    private static C_HOME_ITEM_MOVE_MERGE_ITEM Back(ITEM item, int store) => new() { ItemId = item.ItemId, Source = store };
}
