using System.Numerics;

namespace Vantry.Engine;

/// <summary>
/// Draws the map. Thousands of things stay alive, so those out of sight are passed over, and the picture of a layer is drawn again until something
/// in sight changes there or the camera leaves the margin around what it saw.
/// </summary>
public static class WorldRenderer
{
    /// <summary>World units for each design pixel of a picture: a tile, 5.76 units wide, is painted 115.2 pixels wide.</summary>
    public const float UnitsPerPixel = 0.05f;

    private const float c_Margin = 0.12f, c_MostMargin = 0.75f;

    private static readonly WorldLayer[] s_Layers = [.. Enumerable.Range(0, SortingLayers.Count).Select(static layer => new WorldLayer(layer == SortingLayers.Ground))];

    // Whatever changed waits here until somebody wants to see it.
    private static readonly DrawableList s_Changed = new();
    private static SKRect s_Sight;

    /// <summary>Pictures in sight and the draw calls that they take.</summary>
    public static (int Pictures, int Calls) Shown => (s_Layers.Sum(static layer => layer.Pictures), s_Layers.Sum(static layer => layer.Calls));

    public static ColorFilter Filter { get; } = new();

    /// <summary>From a picture's pixels, y down, to world units, y up.</summary>
    internal static Matrix3x2 PixelsToUnits(bool flips = false) => Matrix3x2.CreateScale(flips ? -UnitsPerPixel : UnitsPerPixel, -UnitsPerPixel);

    internal static SKRect ToUnits(SKRect pixels, bool flips = false)
    {
        float left = pixels.Left * UnitsPerPixel, right = pixels.Right * UnitsPerPixel;
        return new SKRect(flips ? -right : left, -pixels.Bottom * UnitsPerPixel, flips ? -left : right, -pixels.Top * UnitsPerPixel);
    }

    internal static void Add(Drawable drawable) => s_Changed.Add(drawable);

    internal static void Change(Drawable drawable)
    {
        if (drawable.List is { } list && list != s_Changed)
        {
            list.Remove(drawable);
            s_Changed.Add(drawable);
        }
    }

    /// <summary>Brings the places of all things up to date.</summary>
    internal static void Refresh()
    {
        while (s_Changed.Count > 0)
        {
            var drawable = s_Changed.Last;
            s_Changed.Remove(drawable);
            drawable.Refresh();
            s_Layers[drawable.DrawOrder.Layer].Add(drawable);
        }
    }

    /// <summary>Lets all that is on the map ask for its pictures, also what is out of sight.</summary>
    internal static void DrawToNobody()
    {
        Refresh();
        using var nobody = new SKNoDrawCanvas(Screen.Width, Screen.Height);
        foreach (var layer in s_Layers)
        {
            layer.DrawEach(nobody);
        }
    }

    public static void Draw(SKCanvas canvas, Camera camera)
    {
        Refresh();
        var view = camera.View;
        if (!s_Sight.Contains(view) || view.Width < s_Sight.Width * c_MostMargin)
        {
            float x = view.Width * c_Margin, y = view.Height * c_Margin;
            s_Sight = new SKRect(view.Left - x, view.Top - y, view.Right + x, view.Bottom + y);
        }
        canvas.SetMatrix(camera.Matrix);
        Filter.Begin(canvas);
        for (int i = 0; i < s_Layers.Length; i++)
        {
            if (i == SortingLayers.Effect)
            {
                // Sparks, rain and what the player holds shine in the dark.
                Filter.End(canvas, s_Sight);
            }
            s_Layers[i].Draw(canvas, s_Sight);
        }
    }
}
