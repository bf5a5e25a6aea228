using System.Numerics;

namespace Vantry.Engine;

/// <summary>
/// Draws the map. Thousands of things stay alive, so those out of sight are passed over, and what was collected is drawn again until something
/// changes or the camera leaves the margin around what it saw.
/// </summary>
public static class WorldRenderer
{
    /// <summary>World units for each design pixel of a picture: a tile, 5.76 units wide, is painted 115.2 pixels wide.</summary>
    public const float UnitsPerPixel = 0.05f;

    private const float c_Margin = 0.12f;

    private static readonly List<Drawable> s_All = [];
    private static readonly QuadBatch s_Batch = new();
    private static (SortKey Key, int Index)[] s_Seen = new (SortKey, int)[256];
    private static SKRect s_Collected;
    private static bool s_IsChanged = true;

    /// <summary>Everything alive on the map.</summary>
    public static int Total => s_All.Count;

    /// <summary>Pictures and draw calls in sight.</summary>
    public static (int Pictures, int Calls) Shown => (s_Batch.Count, s_Batch.Calls);

    public static ColorFilter Filter { get; } = new();

    /// <summary>From a picture's pixels, y down, to world units, y up.</summary>
    internal static Matrix3x2 PixelsToUnits(bool flips = false) => Matrix3x2.CreateScale(flips ? -UnitsPerPixel : UnitsPerPixel, -UnitsPerPixel);

    internal static SKRect ToUnits(SKRect pixels, bool flips = false)
    {
        float left = pixels.Left * UnitsPerPixel, right = pixels.Right * UnitsPerPixel;
        return new SKRect(flips ? -right : left, -pixels.Bottom * UnitsPerPixel, flips ? -left : right, -pixels.Top * UnitsPerPixel);
    }

    internal static void MarkChanged() => s_IsChanged = true;

    internal static void Add(Drawable drawable)
    {
        drawable.Index = s_All.Count;
        drawable.IsStale = true;
        s_All.Add(drawable);
        s_IsChanged = true;
    }

    internal static void Remove(Drawable drawable)
    {
        var last = s_All[^1];
        s_All[drawable.Index] = last;
        last.Index = drawable.Index;
        s_All.RemoveAt(s_All.Count - 1);
        drawable.Index = -1;
        s_IsChanged = true;
    }

    /// <summary>The topmost thing in sight at a world point that answers to the test.</summary>
    public static Drawable? TopmostAt(SKPoint world, Predicate<Drawable> test)
    {
        Drawable? top = null;
        foreach (var drawable in s_All)
        {
            if (drawable.IsStale)
            {
                drawable.Refresh();
            }
            if (drawable.Area.Contains(world) && (top == null || drawable.Key.CompareTo(top.Key) > 0) && test(drawable))
            {
                top = drawable;
            }
        }
        return top;
    }

    public static void Draw(SKCanvas canvas, Camera camera)
    {
        var view = camera.View;
        if (s_IsChanged || !s_Collected.Contains(view))
        {
            Collect(view);
        }
        canvas.Save();
        if (Filter.IsOn)
        {
            canvas.SaveLayer(Filter.Paint);
        }
        canvas.SetMatrix(camera.Matrix);
        s_Batch.Draw(canvas);
        if (Filter.IsOn)
        {
            canvas.Restore();
            canvas.SetMatrix(camera.Matrix);
            DrawLights(canvas, view);
        }
        canvas.Restore();
    }

    private static void Collect(SKRect view)
    {
        s_IsChanged = false;
        float x = view.Width * c_Margin, y = view.Height * c_Margin;
        s_Collected = new SKRect(view.Left - x, view.Top - y, view.Right + x, view.Bottom + y);
        int count = 0;
        for (int i = 0; i < s_All.Count; i++)
        {
            var drawable = s_All[i];
            if (drawable.IsStale)
            {
                drawable.Refresh();
            }
            if (!drawable.Area.IntersectsWith(s_Collected))
            {
                continue;
            }
            if (count == s_Seen.Length)
            {
                Array.Resize(ref s_Seen, count * 2);
            }
            s_Seen[count++] = (drawable.Key, i);
        }
        // Things of one depth keep the order of the tree.
        s_Seen.AsSpan(0, count).Sort(static (a, b) =>
        {
            int order = a.Key.CompareTo(b.Key);
            return order != 0 ? order : s_All[a.Index].Sequence.CompareTo(s_All[b.Index].Sequence);
        });
        s_Batch.Clear();
        for (int i = 0; i < count; i++)
        {
            s_All[s_Seen[i].Index].Emit(s_Batch);
        }
        s_Batch.Flush();
    }

    private static void DrawLights(SKCanvas canvas, SKRect view)
    {
        float strength = Filter.FadeFactor * Filter.FilterColor.Alpha / 255f;
        var lamp = Sprites.Bake("lamp light", new SKRect(-100, -80, 100, 80), static c =>
        {
            c.Scale(1, 0.8f);
            var warm = Theme.Lamp.Mix(Theme.Buy, 0.5f);
            c.DrawCircle(0, 0, 100, Pen.Around(0, 0, 100, warm, warm.Fade(0.5f), warm.Fade(0)));
        });
        // First the colours come back, then the air itself shines.
        foreach (var (blend, share, size) in (ReadOnlySpan<(SKBlendMode, float, float)>)[(SKBlendMode.ColorDodge, 0.8f, 1), (SKBlendMode.Screen, 0.5f, 0.6f)])
        {
            using var paint = new SKPaint { BlendMode = blend, Color = SKColors.White.Fade(strength * share) };
            foreach (var (place, reach) in Filter.Lights)
            {
                float radius = reach * size;
                if (view.IntersectsWith(new SKRect(place.X - radius, place.Y - radius, place.X + radius, place.Y + radius)))
                {
                    lamp.Draw(canvas, SKRect.Create(place.X - radius, place.Y - radius * 0.8f, radius * 2, radius * 1.6f), paint);
                }
            }
        }
    }
}
