namespace Vantry.Engine;

/// <summary>One large image with many sprites on it: drawn here, or loaded as it was baked by the build.</summary>
public sealed class SpritePage : IDisposable
{
    public const int Size = 2048;
    internal const byte Gray = 16, Shape = 17;

    private const int c_Gap = 4;

    private readonly SKPaint?[] m_Paints = new SKPaint?[Shape + 1];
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

    /// <summary>Paints triangles with the page.</summary>
    /// <param name="tone">0 as painted, more and more grey up to <see cref="Gray"/>, or <see cref="Shape"/>: everything white.</param>
    internal SKPaint PaintFor(byte tone)
    {
        var image = Image;
        if (m_Paints[tone] is not { } paint)
        {
            var shader = image.ToShader(SKShaderTileMode.Clamp, SKShaderTileMode.Clamp, Sprite.Smooth);
            m_Paints[tone] = paint = new SKPaint { Shader = tone == 0 ? shader : shader.WithColorFilter(FilterFor(tone)) };
        }
        return paint;
    }

    /// <summary>The tone of something that has lost its colour from 0, not at all, to 1.</summary>
    internal static byte ToneOf(float gray) => (byte)(Math.Clamp(gray, 0, 1) * Gray + 0.5f);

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

    private static SKColorFilter FilterFor(byte tone)
    {
        if (tone == Shape)
        {
            return SKColorFilter.CreateColorMatrix([0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 1, 0]);
        }
        // Land without life is grey with a touch of violet.
        float t = tone / (float)Gray, r = 0.3f * t, g = 0.5f * t, b = 0.15f * t, own = 1 - t;
        return SKColorFilter.CreateColorMatrix(
        [
            own + r, g, b, 0, 0.03f * t,
            r * 0.92f, own + g * 0.92f, b * 0.92f, 0, 0.02f * t,
            r * 1.05f, g * 1.05f, own + b * 1.05f, 0, 0.06f * t,
            0, 0, 0, 1, 0
        ]);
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
