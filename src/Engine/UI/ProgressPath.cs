using System.Numerics;

namespace Vantry.Engine;

/// <summary>
/// A line with stops, such as days to a chest, levels of friendship or places of a journey. The part that the player has passed is coloured.
/// </summary>
public sealed class ProgressPath : UINode
{
    private const float c_DotSize = 16;
    private const int c_StepsPerStop = 1000;

    private readonly Vector2[] m_Stops;
    private readonly SKRect m_Area;
    private readonly Action<SKCanvas, SKRect, PaintCache.Key> m_Paint;

    /// <param name="stops">The places of the stops, from the upper left corner with y pointing down.</param>
    public ProgressPath(params Vector2[] stops)
        : base("Road")
    {
        m_Stops = stops;
        m_Paint = Paint;
        using var path = PageSurfaces.SmoothPath(stops);
        m_Area = path.TightBounds;
    }

    /// <summary>The stop that the player has reached. A fraction is between two stops.</summary>
    public float Reached { get; set; }

    public float Breadth { get; init; } = 34;

    /// <summary>The colour of the part that the player has passed.</summary>
    public SKColor Color { get; init; } = Theme.Buy;

    /// <summary>Whether the line consists only of dots, like footprints.</summary>
    public bool IsDotted { get; init; }

    protected override void OnDraw(SKCanvas canvas, float alpha)
    {
        var rect = Rect;
        var area = m_Area;
        area.Offset(rect.Left, rect.Top);
        float margin = IsDotted ? c_DotSize / 2 + 1 : Breadth / 2 + 7;
        PaintCache.Draw(
            canvas,
            area,
            new PaintCache.Key("Road", area.Width, area.Height, Color, (int)(Reached * c_StepsPerStop), m_Paint),
            margin,
            m_Paint,
            alpha
        );
    }

    private void Paint(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        canvas.Translate(rect.Left - m_Area.Left, rect.Top - m_Area.Top);
        using var path = PageSurfaces.SmoothPath(m_Stops);
        if (IsDotted)
        {
            using var edge = Pen.Dashed(Theme.Title.Darken(0.4f).Fade(0.5f), c_DotSize, 1, 24);
            canvas.DrawPath(path, edge);
            using var dots = Pen.Dashed(SKColors.White, 11, 1, 24);
            canvas.DrawPath(path, dots);
            return;
        }

        canvas.DrawPath(path, Pen.Line(Theme.SoilDeep.Fade(0.35f), Breadth + 12));
        canvas.DrawPath(path, Pen.Line(Theme.Wood.Lighten(0.2f), Breadth + 4));
        canvas.DrawPath(path, Pen.Line(Theme.PaperDeep, Breadth - 5));
        if (key.Variant > 0)
        {
            using var measure = new SKPathMeasure(path);
            using var part = new SKPathBuilder();
            measure.GetSegment(
                0,
                measure.Length * Math.Clamp(key.Variant / (float)c_StepsPerStop / (m_Stops.Length - 1), 0, 1),
                part,
                startWithMoveTo: true
            );
            using var passedPart = part.Detach();
            canvas.DrawPath(passedPart, Pen.Line(Color, Breadth - 5));
            canvas.DrawPath(passedPart, Pen.Line(Color.Lighten(0.6f).Fade(0.8f), Breadth * 0.22f));
        }
    }
}
