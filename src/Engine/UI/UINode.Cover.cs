namespace Vantry.Engine;

public partial class UINode
{
    // Pixels belong to whoever covers their middle.
    private const float c_Edge = 0.4f;

    // While there is one, all that comes before it stays hidden.
    private static UINode? s_Cover;

    /// <summary>Where nothing can be seen behind the node while it is opaque, in its own space as the canvas sees it.</summary>
    protected virtual SKRect Covered => default;

    private bool IsHidden => s_Cover != null && !Rehearsal.IsOn;

    /// <summary>The topmost node in this one that hides everything behind it, on the whole screen.</summary>
    internal virtual UINode? FindCover(in SKMatrix view)
    {
        if (!ActiveSelf || Alpha < 1)
        {
            return null;
        }
        // What is cut off may end anywhere.
        for (int i = ClipsChildren ? -1 : ChildCount - 1; i >= 0; i--)
        {
            if ((Children[i] as UINode)?.FindCover(view) is { } cover)
            {
                return cover;
            }
        }
        return Covered is { IsEmpty: false } covered && !CannotDraw && Fills(MatrixIn(view), covered) ? this : null;
    }

    /// <summary>Draws what can be seen before the cover.</summary>
    internal void DrawFrom(UINode? cover, SKCanvas canvas, in SKMatrix view)
    {
        s_Cover = cover;
        DrawTree(canvas, view);
        s_Cover = null;
    }

    private static bool Fills(in SKMatrix matrix, SKRect covered)
    {
        var seen = matrix.MapRect(covered);
        return matrix is { SkewX: 0, SkewY: 0 } && seen.Left < c_Edge && seen.Top < c_Edge && seen.Right > Screen.Width - c_Edge && seen.Bottom > Screen.Height - c_Edge;
    }

    // Drawing goes on at the cover, which lies in none of those before it.
    private bool IsOutOfSight()
    {
        if (s_Cover == this)
        {
            s_Cover = null;
        }
        if (!IsHidden)
        {
            return false;
        }
        Node? node = s_Cover;
        while (node != null && node != this)
        {
            node = node.Parent;
        }
        return node == null;
    }
}
