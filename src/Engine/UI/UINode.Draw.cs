using System.Numerics;

namespace Vantry.Engine;

public partial class UINode
{
    /// <summary>How opaque the node and everything in it is.</summary>
    public float Alpha { get; set; } = 1;

    /// <summary>Draws the node itself, below its children: the origin is the pivot, y points down, and alpha is what remains of its opacity.</summary>
    protected virtual void OnDraw(SKCanvas canvas, float alpha)
    {
    }

    /// <summary>Draws the node and what is in it onto a canvas whose matrix shows the root's space with y up.</summary>
    public void DrawTree(SKCanvas canvas, SKMatrix view, float alpha = 1)
    {
        alpha *= Alpha;
        if (!ActiveSelf || alpha <= 0)
        {
            return;
        }
        canvas.SetMatrix(view.PreConcat(ToSkia(World)).PreConcat(SKMatrix.CreateScale(1, -1)));
        OnDraw(canvas, alpha);
        for (int i = 0; i < ChildCount; i++)
        {
            if (Children[i] is UINode child)
            {
                child.DrawTree(canvas, view, alpha);
            }
        }
    }

    private static SKMatrix ToSkia(Matrix3x2 m) => new(m.M11, m.M21, m.M31, m.M12, m.M22, m.M32, 0, 0, 1);
}
