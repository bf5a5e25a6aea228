using System.Numerics;

namespace Vantry.Engine;

/// <summary>Something on the map that draws itself on the canvas instead of being a picture.</summary>
public abstract class WorldPainter : Drawable
{
    protected WorldPainter(string name) : base(name)
    {
    }

    /// <summary>The canvas shows world space with y up, and is given back as it came.</summary>
    protected internal abstract void Paint(SKCanvas canvas);

    internal override void Emit(QuadBatch batch) => batch.Add(this);

    internal void TryPaint(SKCanvas canvas)
    {
        if (CannotDraw)
        {
            return;
        }
        int saved = canvas.SaveCount;
        try
        {
            Paint(canvas);
        }
        catch (Exception error)
        {
            GiveUpDrawing(canvas, saved, error);
        }
    }
}

/// <summary>Shows a part of the interface on the map, at its place between the things there: meters, signs, buttons over objects.</summary>
public sealed class WorldCanvas : WorldPainter
{
    /// <summary>World units for each design pixel of the interface in it.</summary>
    public const float Scale = 0.01f;

    // As a lamp would, without corners.
    private const float c_Core = 0.55f, c_Lit = 3.2f;

    private readonly Light m_Light;
    private Vector2 m_Size;

    public WorldCanvas(UINode content) : base("Canvas")
    {
        Content = Add(content);
        m_Light = Attach(new Light());
        LocalScale = new Vector3(Scale, Scale, 1);
    }

    public UINode Content { get; }

    public override SKRect LocalBounds
    {
        get
        {
            LayoutBox.Refresh(Content);
            // Buttons and numbers may stand a little outside their widget.
            var size = Content.Size * new Vector2(Content.LocalScale.X, Content.LocalScale.Y) + new Vector2(100);
            return SKRect.Create(-size.X, -size.Y, size.X * 2, size.Y * 2);
        }
    }

    protected internal override void Paint(SKCanvas canvas)
    {
        LayoutBox.Refresh(Content);
        if (m_Size != Content.Size)
        {
            m_Size = Content.Size;
            Change();
        }
        // What is there to be read stays bright at night.
        var seen = Content.SeenArea;
        Vector2 low = ToLocal(new Vector2(seen.Left, seen.Top)), high = ToLocal(new Vector2(seen.Right, seen.Bottom));
        (m_Light.Offset, m_Light.Size) = ((low + high) / 2, (high - low) * c_Core);
        m_Light.Radius = seen.IsEmpty ? 0 : c_Lit;
        var view = canvas.TotalMatrix;
        canvas.Save();
        Content.DrawTree(canvas, view);
        canvas.Restore();
    }
}
