/*
 * Assembles and shows the picture of a room. Build makes one node tree for all rooms, with named
 * roots for the floor, the walls and the grid, and clouds beneath. OnInit finds the roots by name,
 * and OnShow picks the sprites for the room's id and sets its drawing order from its height. It
 * then calls back to RenovateRoomCtrl, which hangs the floor grid on GridRoot.
 */
namespace Vantry.Game;

public sealed class RenovateRoomData(int entityId, Vector3 position, Quaternion? rotation = null) : EntityData(entityId, position, rotation)
{
    public int RoomID { get; init; }
    public Action<RenovateRoomEntity>? OnShow { get; init; }
}

/// <summary>Draws a room without its front: a floor and the two walls at the back.</summary>
public sealed class RenovateRoomEntity : Entity
{
    // The clouds below the room.
    private static readonly Vector3[] s_Clouds = [new(-7.5f, 1.8f, 0), new(7.5f, 1.8f, 0), new(0, -1.6f, 0)];

    public Node GridRoot { get; private set; } = null!;
    public Node FloorRoot { get; private set; } = null!;
    public Node LeftWallRoot { get; private set; } = null!;
    public Node RightWallRoot { get; private set; } = null!;

    // The room's position is one cell in front of its floor.
    internal static Node Build()
    {
        var root = new Node();
        root.Attach(new SortingGroup { Layer = SortingLayers.Tile });
        foreach (
            var (name, order) in ((string, int)[])
                [(nameof(FloorRoot), -2), (nameof(LeftWallRoot), 1), (nameof(RightWallRoot), 2), (nameof(GridRoot), 0)]
        )
        {
            // The node names must match the property names, because OnInit searches for them.
            var anchor = root.Add(new Node(name) { LocalPosition = new Vector3(0, GameUtility.GetRenovateTinyTile().Y, 0) });
            // Order 0 marks GridRoot, which gets no sprite because the grid is attached to it
            // later. It sits between the floor at -2 and the walls at 1 and 2, with the clouds
            // lowest at -3.
            if (order != 0)
            {
                anchor.Add(new SpriteNode { Order = order });
            }
        }

        foreach (var place in s_Clouds)
        {
            root.Add(
                new SpriteNode(Sprites.Get("Cloud/heap"))
                {
                    Order = -3,
                    LocalPosition = place,
                    LocalScale = new Vector3(1.1f),
                }
            );
        }

        root.Attach(new Light { Offset = new Vector2(0, 7), Radius = 13 });
        return root;
    }

    protected override void OnInit(object? userData)
    {
        base.OnInit(userData);
        GridRoot = Node.Find(nameof(GridRoot))!;
        FloorRoot = Node.Find(nameof(FloorRoot))!;
        LeftWallRoot = Node.Find(nameof(LeftWallRoot))!;
        RightWallRoot = Node.Find(nameof(RightWallRoot))!;
    }

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        var data = (RenovateRoomData)userData!;
        foreach (var (root, part) in ((Node, string)[])[(FloorRoot, "floor"), (LeftWallRoot, "left"), (RightWallRoot, "right")])
        {
            // Set here and not in Build, as the id is known only now. Room 2 gets Room/floor2,
            // Room/left2 and Room/right2.
            root.GetInChildren<SpriteNode>()!.Sprite = Sprites.Get($"Room/{part}{data.RoomID}");
        }

        // Rooms further down are drawn over those behind them.
        Node.Get<SortingGroup>()!.Order = (int)-data.Position.Y;
        // Called last, so the room already has its sprites and order when the controller adds the
        // grid.
        data.OnShow?.Invoke(this);
    }
}
