namespace Vantry.Engine;

/// <summary>One large image with many sprites on it: drawn here, or loaded as it was baked by the build.</summary>
public sealed class SpritePage : IDisposable
{
    public const int Size = 2048;
    private const int c_Gap = 4;

    private readonly SKPaint?[] m_Paints = new SKPaint?[Tone.Shape + 1];
    private readonly SKSurface? m_Surface;
    private readonly Func<SKImage>? m_Load;
    private Task<SKImage>? m_Loading;
    private SKImage? m_Image;
    private GRContext? m_Gpu;
    private int m_X, m_Y, m_Row, m_Right;

    public SpritePage() => m_Surface = SKSurface.Create(new SKImageInfo(Size, Size));

    /// <summary>A baked page. It is read beside the frame, as soon as one of its pictures is asked for.</summary>
    public SpritePage(Func<SKImage> load) => m_Load = load;

    /// <summary>Begins to read the page, when it isn't here yet.</summary>
    public void Prepare()
    {
        if (m_Load != null && m_Image == null)
        {
            m_Loading ??= Task.Run(m_Load);
        }
    }

    /// <summary>The page as the canvas draws it best: in the GPU's memory when there is one.</summary>
    public SKImage Image
    {
        get
        {
            if (m_Image != null && m_Gpu == Display.Gpu)
            {
                return m_Image;
            }
            Forget();
            Prepare();
            m_Image = m_Loading?.Result ?? m_Surface!.Snapshot();
            m_Loading = null;
            m_Gpu = Display.Gpu;
            if (m_Gpu != null && m_Image.ToTextureImage(m_Gpu, true) is { } texture)
            {
                m_Image.Dispose();
                m_Image = texture;
            }
            return m_Image;
        }
    }

    /// <summary>Paints triangles with the page in a <see cref="Tone"/>.</summary>
    internal SKPaint PaintFor(byte tone)
    {
        var image = Image;
        if (m_Paints[tone] is not { } paint)
        {
            var shader = image.ToShader(SKShaderTileMode.Clamp, SKShaderTileMode.Clamp, Sprite.Smooth);
            m_Paints[tone] = paint = new SKPaint { Shader = Tone.FilterFor(tone) is { } filter ? shader.WithColorFilter(filter) : shader };
        }
        return paint;
    }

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
        (m_Row, m_Right) = (Math.Max(m_Row, height), Math.Max(m_Right, m_X));
        // Dropped before drawing, or the surface would copy the whole page for it.
        Forget();
        m_Surface.Canvas.DrawImage(picture, part, place, SKSamplingOptions.Default);
        return true;
    }

    /// <summary>The drawn part of the page as a file.</summary>
    public byte[] Encode()
    {
        using var pixels = Image.PeekPixels();
        using var used = pixels!.ExtractSubset(SKRectI.Create(Math.Min(Size, m_Right), Math.Min(Size, m_Y + m_Row)));
        using var webp = used!.Encode(new SKWebpEncoderOptions(SKWebpEncoderCompression.Lossless, 40));
        return webp!.ToArray();
    }

    private void Forget()
    {
        foreach (var paint in m_Paints)
        {
            paint?.Shader?.Dispose();
            paint?.Dispose();
        }
        Array.Clear(m_Paints);
        m_Image?.Dispose();
        m_Image = null;
    }

    public void Dispose()
    {
        Forget();
        m_Surface?.Dispose();
    }
}
