namespace Vantry.Game;

// Where elves and players stand without hiding what the player wants to touch.
public partial class Board
{
    // The part of the view that a figure covers, measured from its feet, and how far it goes to stand better.
    private const float c_FigureHalfWidth = 2;
    private const float c_FigureHeight = 5;
    private const float c_BelowFeet = 0.3f;
    private const float c_MaxStepAside = 18;

    // A figure goes this much further for each item that it hides less.
    private const float c_DetourPerItem = 12;

    /// <summary>The elves and players that stand still on this board.</summary>
    public List<Node> IdleFigures { get; } = [];

    /// <summary>Free land near a figure where it hides fewer items and other figures than now; null if there is none.</summary>
    public MetaTile? FindPlaceAside(Node figure)
    {
        var now = figure.LocalPosition.ToVector2();
        float least = c_DetourPerItem * CountHidden(now, figure);
        BoardTile? best = null;
        foreach (var tile in least == 0 ? [] : WalkableTiles)
        {
            // Distances vary a little, so that two figures that stand on one spot choose different places.
            float cost = Vector2.Distance(now, tile.Pos.ToVector2()) * (1 + Random.Shared.NextSingle() / 2);
            if (
                cost < Math.Min(c_MaxStepAside, least)
                && tile is { IsFree: true, IsSubscriber: false }
                && (cost += c_DetourPerItem * CountHidden(tile.Pos.ToVector2(), figure)) < least
            )
            {
                best = tile;
                least = cost;
            }
        }

        return best == null ? null : GetMetaTile(best.X, best.Y, 1, 1);
    }

    /// <summary>Where a figure that walks about goes: a place where it hides nothing, if there is one.</summary>
    public Vector3 GetRandomWalkGoal() =>
        RandomOf(WalkableTiles.FindAll(tile => CountHidden(tile.Pos.ToVector2(), null) == 0))?.Pos ?? GetRandomWalkablePos();

    private int CountHidden(Vector2 feet, Node? figure)
    {
        int count = 0;
        foreach (var other in IdleFigures)
        {
            count += other != figure && Vector2.Distance(other.LocalPosition.ToVector2(), feet) < c_FigureHalfWidth ? 1 : 0;
        }

        var (x, y) = GameUtility.GetCoordByTilePos(feet);
        for (int i = 0; i < 9; i++)
        {
            if (
                GetTile(x + i / 3, y + i % 3) is { IsFree: false, IsHidden: false } tile
                && tile.Pos.ToVector2() - feet is var way
                && Math.Abs(way.X) < c_FigureHalfWidth
                && way.Y > -c_BelowFeet
                && way.Y < c_FigureHeight
            )
            {
                count++;
            }
        }

        return count;
    }
}
