namespace Vantry.Game;

/// <summary>A corner between tiles that the search has reached.</summary>
public sealed class MapNode(Vector3 position, MapNode? parentNode = null, int currentMoveCost = 0, int moveTurnedNum = 0)
{
    public MapNode? ParentNode { get; private set; } = parentNode;
    public int CurrentMoveCost { get; private set; } = currentMoveCost;
    public int MoveTurnedNum => moveTurnedNum;
    public Vector3 Position => position;

    /// <summary>The coordinates in tiles: whole numbers for the middle of a tile, halves for a corner.</summary>
    public (float X, float Y) Key { get; } = GameUtility.FindCoordByTilePos(position.ToVector2());

    /// <summary>The node's rank in the queue. An entry that was queued with another rank is out of date.</summary>
    internal Rank Rank { get; set; }

    /// <summary>Whether a step to <c>newPos</c> changes the direction.</summary>
    public bool IsTurned(Vector2 newPos) =>
        ParentNode != null
        && (Direction(ParentNode.Position.ToVector2() - position.ToVector2()) - Direction(position.ToVector2() - newPos)).LengthSquared()
            >= 9.99999944e-11f;

    public void UpdateNode(MapNode parentNode, int currentMoveCost)
    {
        ParentNode = parentNode;
        CurrentMoveCost = currentMoveCost;
    }

    private static Vector2 Direction(Vector2 way)
    {
        float length = way.Length();
        return length > 1e-5f ? way / length : Vector2.Zero;
    }
}

/// <summary>
/// The order of the queue: the shortest path first, then the one with fewer turns, then those whose last step went straight on. Among equal
/// ones, the oldest straight path and the newest bent one come first.
/// </summary>
internal readonly record struct Rank(int Length, int Turns, bool IsBent, int Order) : IComparable<Rank>
{
    public int CompareTo(Rank other) =>
        (Length, Turns, IsBent, IsBent ? -Order : Order).CompareTo(
            (other.Length, other.Turns, other.IsBent, other.IsBent ? -other.Order : other.Order)
        );
}

/// <summary>Finds paths along the edges of tiles, so that elves and players walk around items.</summary>
public sealed class AStarPathFindingForMap : SingLeton<AStarPathFindingForMap>
{
    // The search for walkable land ends at this distance in tiles, because no map is larger.
    private const int c_MaxSearchTiles = 100;

    // How near a path has to come to its goal, in hundredths of a unit.
    private const int c_MaxDistanceToTile = 288;
    private const int c_MaxDistanceToPoint = 144;

    // A step through fog costs as much as this many others, so that fog is avoided unless the detour is longer.
    private const int c_FogStepCost = 4;

    private static readonly Vector3[] s_Steps =
    [
        new(-GameUtility.CoordXCoefficientA, -GameUtility.CoordYCoefficientC, -0.001f),
        new(-GameUtility.CoordXCoefficientA, GameUtility.CoordYCoefficientC, 0.001f),
        new(GameUtility.CoordXCoefficientA, -GameUtility.CoordYCoefficientC, -0.001f),
        new(GameUtility.CoordXCoefficientA, GameUtility.CoordYCoefficientC, 0.001f),
    ];

    private static readonly Vector2[] s_Around =
    [
        new(1, 0),
        new(1, 1),
        new(1, -1),
        new(-1, 0),
        new(-1, 1),
        new(-1, -1),
        new(0, 1),
        new(0, -1),
    ];

    /// <summary>The path from the start to the target, with both of them; null if there is none.</summary>
    /// <param name="startPos">Where the path begins.</param>
    /// <param name="targetPos">Where the path ends.</param>
    /// <param name="targetIsCenter">Whether any corner near the target's tile is near enough, or near the item there.</param>
    public List<Vector3>? FindPath(Vector3 startPos, Vector3 targetPos, bool targetIsCenter)
    {
        var start = new MapNode(startPos);
        var target = new MapNode(targetPos);
        var goals = targetIsCenter ? GoalsAt(targetPos) : [targetPos];
        var open = new PriorityQueue<MapNode, Rank>();
        Dictionary<(float, float), (MapNode Node, int Order)> waiting = [];
        HashSet<(float, float)> closed = [];
        Enqueue(start, 0);
        while (open.TryDequeue(out var current, out var rank))
        {
            if (rank != current.Rank || !closed.Add(current.Key))
            {
                continue;
            }

            waiting.Remove(current.Key);
            if (goals.Exists(goal => IsNear(current.Position, goal, targetIsCenter)))
            {
                target.UpdateNode(current, 0);
                return RetracePath(start, target);
            }

            foreach (var next in GetNeighbours(current))
            {
                if (closed.Contains(next.Key))
                {
                    continue;
                }

                if (!waiting.TryGetValue(next.Key, out var known))
                {
                    Enqueue(next, waiting.Count + closed.Count);
                }
                else if ((next.CurrentMoveCost, next.MoveTurnedNum).CompareTo((known.Node.CurrentMoveCost, known.Node.MoveTurnedNum)) < 0)
                {
                    known.Node.UpdateNode(current, next.CurrentMoveCost);
                    Enqueue(known.Node, known.Order);
                }
            }
        }

        return null;

        void Enqueue(MapNode node, int order)
        {
            waiting[node.Key] = (node, order);
            bool isBent = node.ParentNode?.IsTurned(node.Position.ToVector2()) == true;
            node.Rank = new Rank(GetHDistance(node, target) + node.CurrentMoveCost, node.MoveTurnedNum, isBent, order);
            open.Enqueue(node, node.Rank);
        }
    }

    public IEnumerable<MapNode> GetNeighbours(MapNode node)
    {
        if (node.ParentNode == null)
        {
            yield return new MapNode(FirstCorner(node.Position), node, node.CurrentMoveCost, node.MoveTurnedNum);
            yield break;
        }

        foreach (var step in s_Steps)
        {
            var next = node.Position + step;
            if (CanWalkable(node.Position, next))
            {
                yield return new MapNode(
                    next,
                    node,
                    node.CurrentMoveCost + CostOf(node.Position, next),
                    node.MoveTurnedNum + (node.IsTurned(next.ToVector2()) ? 1 : 0)
                );
            }
        }
    }

    public static int GetHDistance(MapNode current, MapNode target) =>
        CountSteps(current.Key.X - target.Key.X) + CountSteps(current.Key.Y - target.Key.Y);

    /// <summary>
    /// Whether one can walk along an edge: one of the tiles beside it must be walkable, and they must not belong to the same item.
    /// </summary>
    public static bool CanWalkable(Vector3 startPos, Vector3 endPos)
    {
        var (a, b) = GetTilesBeside(startPos, endPos);
        return (a is { Walkable: true } || b is { Walkable: true }) && (a?.Occupant == null || a.Occupant != b?.Occupant);
    }

    /// <summary>The nearest walkable place; the same place if there is none.</summary>
    public static Vector3 FindCanWalkPos(Vector3 now, int count)
    {
        for (; count < c_MaxSearchTiles; count++)
        {
            foreach (var side in s_Around)
            {
                var place = now + new Vector3(side.X * GameUtility.GetTileXMargins(), side.Y * GameUtility.GetTileYMargins(), 0) * count;
                if (TileAt(place.ToVector2()) is { Walkable: true })
                {
                    return place;
                }
            }
        }

        return now;
    }

    public static List<Vector3> RetracePath(MapNode startNode, MapNode endNode)
    {
        List<Vector3> path = [];
        for (var node = endNode; node != null && node != startNode; node = node.ParentNode)
        {
            path.Add(node.Position);
        }

        path.Add(startNode.Position);
        path.Reverse();
        return path;
    }

    public static float GetDistance(Vector2 a, Vector2 b) => Math.Abs(a.X - b.X) + Math.Abs(a.Y - b.Y);

    private static int CostOf(Vector3 startPos, Vector3 endPos) =>
        GetTilesBeside(startPos, endPos) is ({ IsHidden: false }, _) or (_, { IsHidden: false }) ? 1 : c_FogStepCost;

    // The tiles on both sides of an edge.
    private static (BoardTile? A, BoardTile? B) GetTilesBeside(Vector3 startPos, Vector3 endPos) =>
        (TileAt(new Vector2(startPos.X, endPos.Y)), TileAt(new Vector2(endPos.X, startPos.Y)));

    private static int CountSteps(float difference) =>
        Math.Max(0, (int)MathF.Round(Math.Abs(difference) - 1, MidpointRounding.AwayFromZero));

    private static bool IsNear(Vector3 position, Vector3 goal, bool isTile)
    {
        int distance = (int)(GetDistance(position.ToVector2(), goal.ToVector2()) * 100);
        return isTile ? distance <= c_MaxDistanceToTile : distance < c_MaxDistanceToPoint;
    }

    private static BoardTile? TileAt(Vector2 pos)
    {
        var (x, y) = GameUtility.GetCoordByTilePos(pos);
        return GameEntry.InputManager.Board.GetTile(x, y, ignorePierced: false);
    }

    private static List<Vector3> GoalsAt(Vector3 targetPos) =>
        TileAt(targetPos.ToVector2()) is { Walkable: true, Occupant.MetaTile: { } place }
            ? [.. place.Tiles.Select(static tile => tile.Pos)]
            : [targetPos];

    // The nearest corner of the tile, or of the item on it, which is where every path begins.
    private static Vector3 FirstCorner(Vector3 position)
    {
        if (TileAt(position.ToVector2()) is not { Walkable: true } tile)
        {
            return FindCanWalkPos(position, 1);
        }

        var x = new Vector3(GameUtility.GetTileXMargins(), 0, 0);
        var y = new Vector3(0, GameUtility.GetTileYMargins(), GameUtility.CoordXOrYToZValue);
        Vector3[] corners = tile.Occupant?.MetaTile is { } place
            ? [place.LeftPoint, place.RightPoint, place.TopPoint, place.BottomPoint]
            : [tile.Pos - x, tile.Pos + x, tile.Pos + y, tile.Pos - y];
        return corners.MinBy(corner => GetDistance(corner.ToVector2(), position.ToVector2()));
    }
}
