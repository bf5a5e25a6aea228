namespace Vantry.Engine;

/// <summary>
/// Surfaces of the interface, such as panels, cards and buttons. Each is painted once at the size in which it shows, and then only copied.
/// Surfaces that haven't been shown for a while are dropped.
/// </summary>
public static class PaintCache
{
    private const int c_KeptFrames = 600;

    // Smaller surfaces are always drawn as if they were fading, so that the driver has compiled the shader for this before a form fades. For larger ones that
    // would be too slow.
    private const int c_LargeArea = 30_000;

    private static readonly Dictionary<Key, Entry> s_Entries = [];
    private static readonly SKPaint s_ReplacePaint = new() { BlendMode = SKBlendMode.Src };
    private static readonly List<Key> s_UnusedKeys = [];
    private static long s_NextSweep;

    /// <summary>Everything that makes one surface differ from another.</summary>
    /// <param name="Painter">Distinguishes surfaces that have the same name by chance.</param>
    public readonly record struct Key(
        string Kind,
        float Width,
        float Height,
        SKColor Color = default,
        int Variant = 0,
        Delegate? Painter = null
    );

    /// <summary>Whether the surface is painted and hides everything behind it.</summary>
    internal static bool IsOpaque(in Key key) => s_Entries.TryGetValue(key, out var entry) && entry.IsOpaque;

    /// <summary>Draws a surface into a rectangle. The painter gets the rectangle moved to its origin, and may exceed it by the margin.</summary>
    public static void Draw(SKCanvas canvas, SKRect rect, in Key key, float margin, Action<SKCanvas, SKRect, Key> painter, float alpha)
    {
        PaintThread.RequireMainThread();
        // Nodes may be shown before they have a size.
        if (key.Width + margin * 2 <= 0 || key.Height + margin * 2 <= 0)
        {
            return;
        }

        float scale = Math.Clamp(Screen.UIScale, 0.5f, 3);
        if (!s_Entries.TryGetValue(key, out var entry) || entry.Scale != scale || entry.IsLost)
        {
            entry?.Dispose();
            entry = new Entry(key, margin, scale, painter);
            s_Entries[key] = entry;
        }

        entry.LastUse = Clock.Frame;
        if (FormWarmup.IsRunning && FormWarmup.NoteMissing(!entry.IsReady))
        {
            return;
        }

        var image = entry.Image;
        // The size is that of whole pixels, because the copy would be blurred otherwise.
        var place = SKRect.Create(rect.Left - margin, rect.Top - margin, image.Width / scale, image.Height / scale);
        var paint = entry.IsOpaque ? s_ReplacePaint : null;
        if (alpha < 1 || !entry.IsOpaque && image.Width * image.Height < c_LargeArea)
        {
            paint = Pen.Faded(alpha);
        }

        canvas.DrawImage(image, place, Sprite.LinearSampling, paint);
        if (Clock.Frame >= s_NextSweep)
        {
            s_NextSweep = Clock.Frame + c_KeptFrames;
            RemoveUnused(c_KeptFrames);
        }
    }

    /// <summary>Draws a shape of one colour with round ends, such as the handle of a scroll bar.</summary>
    public static void Pill(SKCanvas canvas, SKRect rect, SKColor color, float alpha) =>
        Draw(
            canvas,
            rect,
            new Key("Pill", MathF.Round(rect.Width), MathF.Round(rect.Height), color),
            0,
            static (c, r, key) =>
            {
                float round = MathF.Min(r.Width, r.Height) / 2;
                c.DrawRoundRect(r, round, round, Pen.Fill(key.Color));
            },
            alpha
        );

    /// <summary>Draws a ring that fills while time passes.</summary>
    /// <param name="share">How far round it is, from 0 to 1.</param>
    public static void Ring(SKCanvas canvas, SKRect rect, float share, float alpha)
    {
        // Each step moves its end by two pixels.
        int steps = (int)(rect.Width * MathF.PI / 2 * Math.Clamp(share, 0, 1));
        if (steps > 0)
        {
            Draw(
                canvas,
                rect,
                new Key("Ring", rect.Width, rect.Height, Variant: steps),
                0,
                static (c, r, key) =>
                {
                    float width = r.Width / 10;
                    c.DrawArc(
                        r.Inset(width / 2),
                        -90,
                        key.Variant * 720 / (MathF.PI * r.Width),
                        useCenter: false,
                        Pen.Line(Theme.Go, width)
                    );
                },
                alpha
            );
        }
    }

    /// <summary>Drops the surfaces that haven't been shown for this many frames.</summary>
    internal static void RemoveUnused(int frames)
    {
        foreach (var (key, entry) in s_Entries)
        {
            if (entry.LastUse < Clock.Frame - frames)
            {
                s_UnusedKeys.Add(key);
            }
        }

        foreach (var key in s_UnusedKeys)
        {
            s_Entries.Remove(key, out var entry);
            entry!.Dispose();
        }

        s_UnusedKeys.Clear();
    }

    private sealed class Entry(Key key, float margin, float scale, Action<SKCanvas, SKRect, Key> paint)
    {
        private Task<SKImage>? m_Painting;
        private SKImage? m_Image;
        private GRContext? m_Gpu;

        public float Scale => scale;
        public long LastUse;

        public bool IsOpaque { get; private set; }

        /// <summary>Whether the surface was in the memory of a GPU context that no longer exists.</summary>
        public bool IsLost => m_Image != null && m_Gpu != Display.Gpu;

        /// <summary>Whether a frame can show the surface without waiting. If not, another thread paints it.</summary>
        public bool IsReady => m_Image != null || (m_Painting ??= PaintThread.Paint(Paint)).IsCompleted && FormWarmup.HasTime;

        public SKImage Image
        {
            get
            {
                if (m_Image != null)
                {
                    return m_Image;
                }

                m_Image = TakePainted() ?? Paint();
                m_Gpu = Display.Gpu;
                FormWarmup.CountUpload(m_Image.Info);
                if (m_Gpu != null && m_Image.ToTextureImage(m_Gpu, mipmapped: false) is { } texture)
                {
                    m_Image.Dispose();
                    m_Image = texture;
                }

                return m_Image;
            }
        }

        public void Dispose()
        {
            // The form may have closed while the surface was being painted.
            m_Painting?.ContinueWith(static done => done.Result.Dispose(), TaskContinuationOptions.OnlyOnRanToCompletion);
            m_Image?.Dispose();
        }

        private SKImage? TakePainted()
        {
            var painting = m_Painting;
            m_Painting = null;
            if (painting == null)
            {
                return null;
            }

            // The frame needs the surface now, so it waits for the other thread.
            Task.WaitAny(painting);
            return painting.IsCompletedSuccessfully ? painting.Result : null;
        }

        private SKImage Paint()
        {
            var info = new SKImageInfo(
                (int)MathF.Ceiling((key.Width + margin * 2) * scale),
                (int)MathF.Ceiling((key.Height + margin * 2) * scale)
            );
            using var surface = SKSurface.Create(info);
            surface.Canvas.Scale(scale);
            surface.Canvas.Translate(margin, margin);
            paint(surface.Canvas, SKRect.Create(key.Width, key.Height), key);
            using var pixels = surface.PeekPixels();
            IsOpaque = pixels.ComputeIsOpaque();
            return surface.Snapshot();
        }
    }
}
