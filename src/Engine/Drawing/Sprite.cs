using System.Numerics;

namespace Vantry.Engine;

/// <summary>A picture on an atlas page. (0, 0) of its bounds is the spot it stands on, or the joint that it turns about; y points down.</summary>
public sealed class Sprite
{
    // Mipmaps take time, and blur what is drawn at nearly the size of its page.
    private const float c_MaxMipmapScale = 0.6f;

    internal static readonly SKSamplingOptions LinearSampling = new(SKFilterMode.Linear);

    /// <summary>For pictures that may be drawn at any size.</summary>
    public static readonly SKSamplingOptions MipmapSampling = new(SKFilterMode.Linear, SKMipmapMode.Nearest);

    private readonly Func<SKImage>? m_Load;
    private readonly Sprite? m_Whole;
    private readonly SKRect m_Part;
    private Task<SKImage>? m_Loading;
    private SpritePage? m_Page;
    private SKRect m_Source;
    private long m_LastUse;

    public Sprite(string name, SpritePage page, SKRect source, SKRect bounds)
    {
        Name = name;
        m_Page = page;
        m_Source = source;
        Bounds = bounds;
    }

    /// <summary>A picture with a file of its own. It is loaded on its first use and then placed on a page with others.</summary>
    public Sprite(string name, SKRect bounds, Func<SKImage> load)
    {
        Name = name;
        Bounds = bounds;
        m_Load = load;
    }

    /// <summary>A part of a picture, given in pixels from the picture's corner.</summary>
    public Sprite(Sprite whole, SKRect part, SKRect bounds)
    {
        Name = whole.Name;
        m_Whole = whole;
        m_Part = part;
        Bounds = bounds;
    }

    public string Name { get; }

    public SpritePage Page
    {
        get
        {
            EnsureLoaded();
            return m_Page!;
        }
    }

    /// <summary>The picture's place on its page, in pixels.</summary>
    public SKRect Source
    {
        get
        {
            EnsureLoaded();
            return m_Source;
        }
    }

    /// <summary>Where the picture is drawn, in design pixels about its own origin.</summary>
    public SKRect Bounds { get; }

    /// <summary>Whether the picture hasn't been shown for a moment and can be loaded again.</summary>
    internal bool IsUnused => m_Load != null && m_LastUse < Clock.Frame - SpritePage.Moment;

    internal bool IsLoaded => m_Load == null || m_Page is { IsLost: false };

    /// <summary>Whether a warm-up leaves the picture out, because a frame would have to wait for it.</summary>
    internal bool IsSkippedInWarmup
    {
        get
        {
            if (!FormWarmup.IsRunning)
            {
                return false;
            }

            Preload();
            return FormWarmup.NoteMissing(!IsLoaded && !(m_Loading!.IsCompleted && FormWarmup.HasTime) || !Page.IsReady);
        }
    }

    /// <summary>Moves the picture to another page. It looks the same there.</summary>
    internal void MoveTo(SpritePage page, SKRect source)
    {
        m_Page = page;
        m_Source = source;
    }

    /// <summary>Drops the picture from its page. It is loaded again on its next use.</summary>
    internal void Unload() => m_Page = null;

    /// <summary>Counts the picture as used, because it may be shown at any time.</summary>
    internal void MarkUsed()
    {
        var whole = m_Whole ?? this;
        whole.m_LastUse = Clock.Frame;
        whole.m_Page?.MarkUsed();
    }

    /// <summary>Begins to load the picture on another thread if it isn't loaded yet.</summary>
    public void Preload()
    {
        if (m_Load == null)
        {
            Page.Preload();
        }
        else if (m_Loading == null && !IsLoaded)
        {
            m_Loading = Task.Run(m_Load);
            m_Loading.ContinueWith(_ => MainThread.Post(FinishLoading), TaskScheduler.Default);
        }
    }

    public void Draw(SKCanvas canvas, float x, float y, float scale = 1, SKPaint? paint = null) =>
        Draw(canvas, SKRect.Create(x + Bounds.Left * scale, y + Bounds.Top * scale, Bounds.Width * scale, Bounds.Height * scale), paint);

    public void Draw(SKCanvas canvas, SKRect place, SKPaint? paint = null)
    {
        if (IsSkippedInWarmup)
        {
            return;
        }

        var (image, source) = PaintThread.IsCurrent ? LoadForPaintThread() : (Page.Image, Source);
        var view = canvas.TotalMatrix;
        float scale = MathF.Min(MathF.Abs(place.Width) / source.Width, MathF.Abs(place.Height) / source.Height);
        scale *= new Vector2(view.ScaleX, view.SkewY).Length();
        canvas.DrawImage(
            image,
            source,
            place,
            m_Page?.SamplingFor(scale) ?? (SkipsMipmaps(scale) ? LinearSampling : MipmapSampling),
            paint ?? (PaintThread.IsCurrent ? null : Pen.Faded(1))
        );
    }

    /// <summary>Whether there is paint at a point within the bounds, and no empty margin.</summary>
    public bool IsPaintedAt(Vector2 point)
    {
        const int faint = 60;
        var source = Source;
        float x = source.Left + (point.X - Bounds.Left) / Bounds.Width * source.Width;
        float y = source.Top + (point.Y - Bounds.Top) / Bounds.Height * source.Height;
        using var pixel = new SKBitmap(1, 1);
        return Page.Image.ReadPixels(pixel.Info, pixel.GetPixels(), pixel.RowBytes, (int)x, (int)y) && pixel.GetPixel(0, 0).Alpha > faint;
    }

    /// <summary>Whether a page looks best without mipmaps.</summary>
    /// <param name="scale">Screen pixels per pixel of the page.</param>
    internal static bool SkipsMipmaps(float scale) => scale >= c_MaxMipmapScale;

    /// <summary>Draws the picture in the middle of a box, as large as the box allows.</summary>
    public void DrawFitted(SKCanvas canvas, SKRect box, SKPaint? paint = null)
    {
        float scale = Math.Min(box.Width / Bounds.Width, box.Height / Bounds.Height);
        Draw(canvas, box.MidX - Bounds.MidX * scale, box.MidY - Bounds.MidY * scale, scale, paint);
    }

    // A picture with a file of its own is loaded from there, because its page belongs to the main thread.
    private (SKImage Image, SKRect Source) LoadForPaintThread()
    {
        var image = m_Load != null ? PaintThread.LoadPicture(m_Load) : m_Page!.LoadForPaintThread();
        return (image, m_Load != null ? image.Info.Rect : m_Source);
    }

    // A form may load many pictures at once. Placing them is spread over the frames before the form is shown.
    private void FinishLoading()
    {
        if (FormWarmup.IsOverBudget)
        {
            MainThread.Post(FinishLoading);
        }
        else if (m_Loading != null)
        {
            EnsureLoaded();
        }
    }

    private void EnsureLoaded()
    {
        MarkUsed();
        if (m_Whole != null)
        {
            m_Page = m_Whole.Page;
            m_Source = m_Part;
            m_Source.Offset(m_Whole.Source.Location);
        }
        else if (!IsLoaded)
        {
            using var picture = m_Loading?.Result ?? m_Load!();
            m_Loading = null;
            Sprites.PlaceOnPage(this, picture);
        }
    }
}
