using System.Numerics;

namespace Vantry.Engine;

/// <summary>A thing on the map that draws itself on the canvas instead of being a picture.</summary>
public abstract class WorldPainter : Drawable
{
    protected WorldPainter(string name)
        : base(name) { }

    /// <summary>Draws the thing. The canvas has the world's space with y pointing up, and must be left as it was.</summary>
    protected internal abstract void Paint(SKCanvas canvas);

    internal override void AddToBatch(QuadBatch batch) => batch.Add(this);

    internal void TryPaint(SKCanvas canvas)
    {
        if (HasDrawFailed)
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
            DisableDrawing(canvas, saved, error);
        }
    }
}

/// <summary>Shows nodes of the interface on the map, in the drawing order of the things there: meters, signs, and buttons over objects.</summary>
public sealed class WorldCanvas : WorldPainter
{
    /// <summary>World units per design pixel of the interface on the map.</summary>
    public const float Scale = 0.01f;

    // The evenly lit part of the interface's area, and the reach of the light around it. They make it look lit by a lamp.
    private const float c_LightSizeRatio = 0.55f;
    private const float c_LightRadius = 3.2f;

    private readonly Light m_Light;
    private Vector2 m_Size;

    public WorldCanvas(UINode content)
        : base("Canvas")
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
            // Buttons and numbers may be a little outside their widget.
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
            MarkChanged();
        }

        // The interface on the map stays bright at night, so that it can be read.
        var seen = Content.VisibleArea;
        Vector2 low = ToLocal(new Vector2(seen.Left, seen.Top));
        Vector2 high = ToLocal(new Vector2(seen.Right, seen.Bottom));
        m_Light.Offset = (low + high) / 2;
        m_Light.Size = (high - low) * c_LightSizeRatio;
        m_Light.Radius = seen.IsEmpty ? 0 : c_LightRadius;
        var view = canvas.TotalMatrix;
        canvas.Save();
        Content.DrawTree(canvas, view);
        canvas.Restore();
    }
}
