namespace Vantry.Engine;

/// <summary>
/// Surfaces of the interface that are drawn once at the size in which they show, and from then on only copied: panels, cards, buttons.
/// What hasn't been shown for a while is forgotten.
/// </summary>
public static class Baked
{
    private const int c_KeptFrames = 600;

    private static readonly Dictionary<Key, Entry> s_Entries = [];
    private static readonly List<Key> s_Old = [];
    private static long s_NextSweep;

    /// <summary>What makes one surface differ from another.</summary>
    public readonly record struct Key(string Kind, float Width, float Height, SKColor Color = default, int Variant = 0);

    /// <summary>Draws the surface into the rectangle; the painter gets the same rectangle, moved to its origin, and may reach a margin beyond it.</summary>
    public static void Draw(SKCanvas canvas, SKRect rect, in Key key, float margin, Action<SKCanvas, SKRect, Key> paint, float alpha)
    {
        float scale = Math.Clamp(Screen.UIScale, 0.5f, 3);
        if (!s_Entries.TryGetValue(key, out var entry) || entry.Scale != scale)
        {
            entry?.Image.Dispose();
            s_Entries[key] = entry = Bake(key, margin, scale, paint);
        }
        entry.LastUse = Clock.Frame;
        // Whole pixels, or the copy would blur.
        var place = SKRect.Create(rect.Left - margin, rect.Top - margin, entry.Image.Width / scale, entry.Image.Height / scale);
        canvas.DrawImage(entry.Image, place, new SKSamplingOptions(SKFilterMode.Linear), alpha < 1 ? Pen.Fill(SKColors.White.Fade(alpha)) : null);
        if (Clock.Frame >= s_NextSweep)
        {
            Sweep();
        }
    }

    private static Entry Bake(Key key, float margin, float scale, Action<SKCanvas, SKRect, Key> paint)
    {
        var info = new SKImageInfo((int)MathF.Ceiling((key.Width + margin * 2) * scale), (int)MathF.Ceiling((key.Height + margin * 2) * scale));
        using var surface = SKSurface.Create(info);
        surface.Canvas.Scale(scale);
        surface.Canvas.Translate(margin, margin);
        paint(surface.Canvas, SKRect.Create(key.Width, key.Height), key);
        return new Entry(surface.Snapshot(), scale);
    }

    private static void Sweep()
    {
        s_NextSweep = Clock.Frame + c_KeptFrames;
        foreach (var (key, entry) in s_Entries)
        {
            if (entry.LastUse < Clock.Frame - c_KeptFrames)
            {
                s_Old.Add(key);
            }
        }
        foreach (var key in s_Old)
        {
            s_Entries.Remove(key, out var entry);
            entry!.Image.Dispose();
        }
        s_Old.Clear();
    }

    private sealed class Entry(SKImage image, float scale)
    {
        public SKImage Image => image;
        public float Scale => scale;
        public long LastUse;
    }
}
