namespace Vantry.Engine;

public partial class UINode
{
    // A pixel is covered if its middle is, so a cover may end this far inside the screen.
    private const float c_EdgeTolerance = 0.4f;

    // The node that covers the whole screen. All nodes before it aren't drawn. Null once drawing has reached it.
    private static UINode? s_Cover;

    /// <summary>The area that hides everything behind the node if the node is opaque, in its own space with y pointing down.</summary>
    protected virtual SKRect OpaqueArea => default;

    private bool IsBehindCover => s_Cover != null && !FormWarmup.IsRunning;

    /// <summary>The topmost node, of this one and those below it, that hides everything behind it on the whole screen. Null if there is none.</summary>
    internal virtual UINode? FindCover(in SKMatrix view)
    {
        if (!ActiveSelf || Alpha < 1)
        {
            return null;
        }

        // Children that are clipped aren't searched, because they may be cut off anywhere.
        for (int i = ClipsChildren ? -1 : ChildCount - 1; i >= 0; i--)
        {
            if ((Children[i] as UINode)?.FindCover(view) is { } cover)
            {
                return cover;
            }
        }

        return OpaqueArea is { IsEmpty: false } covered && !HasDrawFailed && FillsScreen(MatrixIn(view), covered) ? this : null;
    }

    /// <summary>Draws the tree without the nodes that the cover hides.</summary>
    internal void DrawFrom(UINode? cover, SKCanvas canvas, in SKMatrix view)
    {
        s_Cover = cover;
        DrawTree(canvas, view);
        s_Cover = null;
    }

    private static bool FillsScreen(in SKMatrix matrix, SKRect covered)
    {
        var visible = matrix.MapRect(covered);
        return matrix is { SkewX: 0, SkewY: 0 }
            && visible.Left < c_EdgeTolerance
            && visible.Top < c_EdgeTolerance
            && visible.Right > Screen.Width - c_EdgeTolerance
            && visible.Bottom > Screen.Height - c_EdgeTolerance;
    }

    // Until drawing reaches the cover, only the nodes that contain it are drawn.
    private bool SkipBehindCover()
    {
        if (s_Cover == this)
        {
            s_Cover = null;
        }

        if (!IsBehindCover)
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
