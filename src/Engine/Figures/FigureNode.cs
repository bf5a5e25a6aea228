using System.Numerics;

namespace Vantry.Engine;

/// <summary>A jointed figure on the map, standing on its node.</summary>
public sealed class FigureNode : Drawable
{
    private Owned? m_Update;

    public FigureNode(Figure figure) : base("Figure") => Figure = figure;

    public Figure Figure { get; }

    /// <summary>Room for every movement, in pixels.</summary>
    public SKRect Reach { get; init; } = new(-130, -230, 130, 50);

    public override SKRect LocalBounds => WorldRenderer.ToUnits(Reach);

    /// <summary>It moves only when somebody calls <see cref="Update"/>, instead of in every frame.</summary>
    public bool IsManual { get; set; }

    public void Update(float seconds)
    {
        Figure.Update(seconds);
        Change();
    }

    internal override void Emit(QuadBatch batch) => Figure.Emit(batch, WorldRenderer.PixelsToUnits() * World);

    protected override void OnEnable()
    {
        base.OnEnable();
        m_Update = Scope.EachFrame(MoveOn);
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        m_Update?.End();
    }

    private void MoveOn()
    {
        if (!IsManual)
        {
            Update(Clock.Delta);
        }
    }
}

/// <summary>The same figure in a form, as large as its rectangle allows, standing on its lower edge.</summary>
public sealed class FigureView : UINode
{
    private Owned? m_Update;

    public FigureView(Figure figure, float width = 200, float height = 220) : base("Figure", width, height) => Figure = figure;

    public Figure Figure { get; }

    /// <summary>The figure's height in pixels at its own size.</summary>
    public float FigureHeight { get; init; } = 200;

    protected override void OnEnable() => m_Update = Scope.EachFrame(() => Figure.Update(Clock.Delta));

    protected override void OnDisable() => m_Update?.End();

    protected override void OnDraw(SKCanvas canvas, float alpha)
    {
        var rect = Rect;
        float scale = rect.Height / FigureHeight;
        var batch = QuadBatch.Passing;
        batch.Begin(rect);
        Figure.Emit(batch, Matrix3x2.CreateScale(scale) * Matrix3x2.CreateTranslation(rect.MidX, rect.Bottom - 6 * scale), alpha);
        batch.Draw(canvas);
    }
}
