using System.Numerics;

namespace Vantry.Engine;

public partial class UINode
{
    /// <summary>The opacity of the node and everything in it.</summary>
    public float Alpha { get; set; } = 1;

    /// <summary>Whether children are clipped to the node's rectangle, and take no presses outside it.</summary>
    public bool ClipsChildren { get; set; }

    /// <summary>The area of the pictures and texts in the node, in the world's space. Its top may be above or below its bottom.</summary>
    internal SKRect VisibleArea
    {
        get
        {
            if (!ActiveSelf || Alpha <= 0)
            {
                return default;
            }

            var area = default(SKRect);
            if (HasLook)
            {
                Vector2 low = ToWorld(-m_Pivot * Size);
                Vector2 high = ToWorld((Vector2.One - m_Pivot) * Size);
                area = new SKRect(low.X, low.Y, high.X, high.Y);
            }

            for (int i = 0; i < ChildCount; i++)
            {
                if (Children[i] is UINode child && child.VisibleArea is { IsEmpty: false } seen)
                {
                    area = area.IsEmpty ? seen : SKRect.Union(area, seen);
                }
            }

            return area;
        }
    }

    /// <summary>Whether the node counts as something to see, even if nothing lies in it. Plain nodes, buttons and boxes only hold others.</summary>
    internal bool HasLook => GetType() != typeof(UINode) && GetType() != typeof(Button) && this is not LayoutBox;

    /// <summary>Draws the node itself, before its children. The origin is the pivot, y points down, and alpha includes the opacity of all parents.</summary>
    protected virtual void OnDraw(SKCanvas canvas, float alpha) { }

    /// <summary>Draws what is in front of the children, such as a frame.</summary>
    protected virtual void OnDrawAbove(SKCanvas canvas, float alpha) { }

    protected virtual void Clip(SKCanvas canvas) => canvas.ClipRect(Rect);

    /// <summary>Draws the node and everything in it. The view maps the space of the tree's root, with y pointing up, to the canvas.</summary>
    public virtual void DrawTree(SKCanvas canvas, in SKMatrix view, float alpha = 1)
    {
        alpha *= Alpha;
        // A warm-up draws invisible nodes too, because they may fade in later.
        if (!ActiveSelf || alpha <= 0 && !FormWarmup.IsRunning || SkipBehindCover())
        {
            return;
        }

        var matrix = MatrixIn(view);
        canvas.SetMatrix(matrix);
        Paint(canvas, alpha, isAbove: false);
        if (ChildCount > 0)
        {
            if (ClipsChildren)
            {
                canvas.Save();
                Clip(canvas);
            }

            for (int i = 0; i < ChildCount; i++)
            {
                if (Children[i] is UINode child)
                {
                    child.DrawTree(canvas, view, alpha);
                }
            }

            if (ClipsChildren)
            {
                canvas.Restore();
            }

            canvas.SetMatrix(matrix);
        }

        Paint(canvas, alpha, isAbove: true);
        DrawPressLight(canvas, view, alpha);
    }

    private void Paint(SKCanvas canvas, float alpha, bool isAbove)
    {
        if (HasDrawFailed || IsBehindCover)
        {
            return;
        }

        int saved = canvas.SaveCount;
        try
        {
            if (isAbove)
            {
                OnDrawAbove(canvas, alpha);
            }
            else
            {
                OnDraw(canvas, alpha);
            }
        }
        catch (Exception error)
        {
            DisableDrawing(canvas, saved, error);
        }
    }

    private SKMatrix MatrixIn(in SKMatrix view) => view.PreConcat(ToSkia(WorldTransform)).PreConcat(SKMatrix.CreateScale(1, -1));

    internal static SKMatrix ToSkia(Matrix3x2 m) => new(m.M11, m.M21, m.M31, m.M12, m.M22, m.M32, 0, 0, 1);
}
