namespace Vantry.Engine;

/// <summary>One large image with many sprites on it: drawn here, or loaded as it was baked by the build.</summary>
public sealed class SpritePage : IDisposable
{
    public const int Size = 2048;
    private const int c_Gap = 4;

    private readonly SKSurface? m_Surface;
    private SKImage? m_Image;
    private int m_X, m_Y, m_Row;

    public SpritePage() => m_Surface = SKSurface.Create(new SKImageInfo(Size, Size));

    public SpritePage(SKImage image) => m_Image = image;

    public SKImage Image => m_Image ??= m_Surface!.Snapshot();

    /// <summary>Puts a part of a picture where there is room, or returns false.</summary>
    public bool TryPlace(SKImage picture, SKRect part, out SKRect place)
    {
        int width = (int)part.Width + c_Gap, height = (int)part.Height + c_Gap;
        place = default;
        if (m_Surface == null)
        {
            return false;
        }
        if (m_X + width > Size && m_Y + m_Row + height <= Size)
        {
            (m_X, m_Y, m_Row) = (0, m_Y + m_Row, 0);
        }
        if (m_X + width > Size || m_Y + height > Size)
        {
            return false;
        }
        place = SKRect.Create(m_X, m_Y, part.Width, part.Height);
        m_X += width;
        m_Row = Math.Max(m_Row, height);
        // Dropped before drawing, or the surface would copy the whole page for it.
        m_Image?.Dispose();
        m_Image = null;
        m_Surface.Canvas.DrawImage(picture, part, place, SKSamplingOptions.Default);
        return true;
    }

    public void Dispose()
    {
        m_Image?.Dispose();
        m_Surface?.Dispose();
    }
}
