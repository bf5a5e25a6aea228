namespace Vantry.Engine;

/// <summary>Changes the colours of the whole map, for example at night. The interface keeps its colours.</summary>
public sealed class ColorFilter
{
    private readonly LightMap m_Sheet = new();
    private readonly SKPaint m_Paint = new();
    private (float, float, float) m_PaintValues = (1, 1, 1);

    /// <summary>The tint. Its alpha is the strength.</summary>
    public SKColor FilterColor { get; set; } = SKColors.White;
    public float Brightness { get; set; } = 1;
    public float Contrast { get; set; } = 1;

    /// <summary>The strength of the whole filter, from 0 to 1.</summary>
    public float FadeFactor { get; set; } = 1;

    /// <summary>From 1 by day to 0 at night.</summary>
    public float Daylight => FilterColor == SKColors.White ? 1 : 1 - FilterColor.Alpha / 255f * FadeFactor;

    private bool IsGraded => FadeFactor > 0 && (Brightness != 1 || Contrast != 1);

    internal void Reset()
    {
        FilterColor = SKColors.White;
        Brightness = 1;
        Contrast = 1;
        FadeFactor = 1;
    }

    /// <summary>Begins the drawing to which the filter applies. <see cref="End"/> ends it.</summary>
    internal void Begin(SKCanvas canvas)
    {
        canvas.Save();
        if (IsGraded)
        {
            Grade();
            canvas.SaveLayer(m_Paint);
        }
    }

    internal void End(SKCanvas canvas, SKRect sight)
    {
        if (IsGraded)
        {
            canvas.Restore();
        }

        var tint = SKColors.White.BlendRgb(FilterColor, FilterColor.Alpha / 255f * FadeFactor);
        if (tint != SKColors.White)
        {
            m_Sheet.Draw(canvas, sight, tint);
        }

        canvas.Restore();
    }

    private void Grade()
    {
        var values = (Brightness, Contrast, FadeFactor);
        if (m_PaintValues == values)
        {
            return;
        }

        m_PaintValues = values;
        float scale = 1 + (Brightness * Contrast - 1) * FadeFactor;
        float shift = (1 - Contrast) / 2 * FadeFactor;
        m_Paint.ColorFilter?.Dispose();
        m_Paint.ColorFilter = SKColorFilter.CreateColorMatrix([
            scale,
            0,
            0,
            0,
            shift,
            0,
            scale,
            0,
            0,
            shift,
            0,
            0,
            scale,
            0,
            shift,
            0,
            0,
            0,
            1,
            0,
        ]);
    }
}
