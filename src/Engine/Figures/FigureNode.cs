namespace Vantry.Engine;

/// <summary>A jointed figure on the map.</summary>
public sealed class FigureNode : Drawable
{
    private Owned? m_Update;

    public FigureNode(Figure figure) : base("Figure") => Figure = figure;

    public Figure Figure { get; }

    /// <summary>Room around the joint on which it stands, in pixels.</summary>
    public SKRect Reach { get; set; } = new(-110, -210, 110, 20);

    public override SKRect LocalBounds => WorldRenderer.ToUnits(Reach);

    internal override void Emit(QuadBatch batch) =>
        Figure.EachPart((batch, WorldRenderer.PixelsToUnits() * World, Figure), static (target, part, matrix) =>
            target.batch.Add(part, matrix * target.Item2, target.Figure.Color, target.Figure.DeadGray));

    /// <summary>Shows what changed at once.</summary>
    public void Refresh(float seconds)
    {
        Figure.Update(seconds);
        Change();
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        m_Update = Scope.EachFrame(() => Refresh(Clock.Delta));
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        m_Update?.End();
    }
}

/// <summary>The same figure in a form, as large as its rectangle allows, standing on its lower edge.</summary>
public sealed class FigureView : UINode
{
    [ThreadStatic] private static SKPaint? t_Paint;

    private double m_Shown;

    public FigureView(Figure figure, float width = 200, float height = 220) : base("Figure", width, height) => Figure = figure;

    public Figure Figure { get; }

    /// <summary>The figure's height in pixels at its own size.</summary>
    public float FigureHeight { get; set; } = 200;

    protected override void OnEnable() => m_Shown = Clock.Now;

    protected override void OnDraw(SKCanvas canvas, float alpha)
    {
        Figure.Update((float)(Clock.Now - m_Shown));
        m_Shown = Clock.Now;
        var rect = Rect;
        float scale = rect.Height / FigureHeight;
        t_Paint ??= new SKPaint();
        t_Paint.Color = Figure.Color.Fade(alpha);
        canvas.Save();
        canvas.Translate(rect.MidX, rect.Bottom - 6 * scale);
        canvas.Scale(scale);
        Figure.EachPart(canvas, static (target, part, matrix) =>
        {
            target.Save();
            target.Concat(new SKMatrix(matrix.M11, matrix.M21, matrix.M31, matrix.M12, matrix.M22, matrix.M32, 0, 0, 1));
            part.Draw(target, 0, 0, 1, t_Paint);
            target.Restore();
        });
        canvas.Restore();
    }
}
