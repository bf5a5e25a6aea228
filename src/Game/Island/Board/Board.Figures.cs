namespace Vantry.Game;

// Where elves and players stand without hiding what the player wants to touch.
public partial class Board
{
    // The part of the view that a figure covers, measured from its feet, and the longest way that it goes to cover less.
    private const float c_FigureHalfWidth = 2;
    private const float c_FigureHeight = 5;
    private const float c_BelowFeet = 0.3f;
    private const float c_MaxStepAside = 18;

    // A figure goes this much further for each item that it hides less.
    private const float c_DetourPerItem = 12;

    /// <summary>The elves and players that stand still on this board.</summary>
    public List<Node> IdleFigures { get; } = [];

    /// <summary>Free land near a figure where it hides fewer items and other figures than now; null if there is none.</summary>
    internal MetaTile? FindPlaceAside(Node figure)
    {
        var now = figure.LocalPosition.ToVector2();
        int hiddenNow = CountHidden(now, figure);
        if (hiddenNow == 0)
        {
            return null;
        }

        float lowestCost = c_DetourPerItem * hiddenNow;
        BoardTile? best = null;
        foreach (var tile in WalkableTiles)
        {
            // Distances vary a little, so that two figures that stand on one spot choose different places.
            float distance = Vector2.Distance(now, tile.Pos.ToVector2()) * (1 + Random.Shared.NextSingle() / 2);
            if (distance >= Math.Min(c_MaxStepAside, lowestCost) || tile is not { IsFree: true, IsSubscriber: false })
            {
                continue;
            }

            float cost = distance + c_DetourPerItem * CountHidden(tile.Pos.ToVector2(), figure);
            if (cost < lowestCost)
            {
                best = tile;
                lowestCost = cost;
            }
        }

        return best == null ? null : GetMetaTile(best.X, best.Y, 1, 1);
    }

    /// <summary>Where a figure that walks about goes: a place where it hides nothing, if there is one.</summary>
    internal Vector3 GetRandomWalkGoal() =>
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
            if (GetTile(x + i / 3, y + i % 3) is not { IsFree: false, IsHidden: false } tile)
            {
                continue;
            }

            var offset = tile.Pos.ToVector2() - feet;
            if (Math.Abs(offset.X) < c_FigureHalfWidth && offset.Y > -c_BelowFeet && offset.Y < c_FigureHeight)
            {
                count++;
            }
        }

        return count;
    }
}
