namespace Vantry.Engine;

/// <summary>The light over the whole map: a tint that the night lays over it. The interface keeps its colours.</summary>
public sealed class ColorFilter
{
    private readonly SKPaint m_Paint = new();
    private (SKColor, float, float, float) m_Made;

    /// <summary>The tint; its alpha is how strongly it is blended in.</summary>
    public SKColor FilterColor { get; set; } = SKColors.White;
    public float Brightness { get; set; } = 1;
    public float Contrast { get; set; } = 1;

    /// <summary>How far the filter is in force, from 0 to 1.</summary>
    public float FadeFactor { get; set; } = 1;

    /// <summary>Places that keep their light, in world units: lamps, windows, fires.</summary>
    public List<(SKPoint Place, float Radius)> Lights { get; } = [];

    internal bool IsOn => FadeFactor > 0 && (FilterColor != SKColors.White && FilterColor.Alpha > 0 || Brightness != 1 || Contrast != 1);

    /// <summary>The colours of a picture below the filter.</summary>
    internal SKPaint Paint
    {
        get
        {
            var wanted = (FilterColor, Brightness, Contrast, FadeFactor);
            if (m_Made != wanted)
            {
                m_Made = wanted;
                m_Paint.ColorFilter?.Dispose();
                m_Paint.ColorFilter = SKColorFilter.CreateColorMatrix(Matrix());
            }
            return m_Paint;
        }
    }

    private float[] Matrix()
    {
        float strength = FilterColor.Alpha / 255f;
        float[] matrix = new float[20];
        ReadOnlySpan<byte> channels = [FilterColor.Red, FilterColor.Green, FilterColor.Blue];
        for (int i = 0; i < 3; i++)
        {
            float tint = 1 + (channels[i] / 255f - 1) * strength;
            float scale = tint * Brightness * Contrast, shift = (1 - Contrast) / 2;
            matrix[i * 5 + i] = 1 + (scale - 1) * FadeFactor;
            matrix[i * 5 + 4] = shift * FadeFactor;
        }
        matrix[18] = 1;
        return matrix;
    }
}
