using System.Numerics;

namespace Vantry.Engine;

/// <summary>
/// Draws the map. It has thousands of things, so only those in sight are drawn, and a layer's batch is kept until something
/// in sight changes there or the camera leaves the margin around the last view.
/// </summary>
public static class WorldRenderer
{
    /// <summary>World units per design pixel of a picture. A tile is 5.76 units wide and painted 115.2 pixels wide.</summary>
    public const float UnitsPerPixel = 0.05f;

    private const float c_Margin = 0.12f;
    private const float c_MinViewRatio = 0.75f;

    private static readonly WorldLayer[] s_Layers =
    [
        .. Enumerable.Range(0, SortingLayers.Count).Select(static layer => new WorldLayer(layer == SortingLayers.Ground)),
    ];

    // Things that have changed. They are sorted into their layers before the next frame is drawn.
    private static readonly DrawableList s_Changed = new();
    private static SKRect s_Sight;

    /// <summary>The number of pictures in sight, and of draw calls for them.</summary>
    public static (int Pictures, int Calls) DrawCounts =>
        (s_Layers.Sum(static layer => layer.Pictures), s_Layers.Sum(static layer => layer.Calls));

    public static ColorFilter Filter { get; } = new();

    /// <summary>The transform from a picture's pixels, with y pointing down, to world units, with y pointing up.</summary>
    internal static Matrix3x2 PixelsToUnits(bool flips = false) =>
        Matrix3x2.CreateScale(flips ? -UnitsPerPixel : UnitsPerPixel, -UnitsPerPixel);

    internal static SKRect ToUnits(SKRect pixels, bool flips = false)
    {
        float left = pixels.Left * UnitsPerPixel;
        float right = pixels.Right * UnitsPerPixel;
        return new SKRect(flips ? -right : left, -pixels.Bottom * UnitsPerPixel, flips ? -left : right, -pixels.Top * UnitsPerPixel);
    }

    internal static void Add(Drawable drawable) => s_Changed.Add(drawable);

    internal static void MarkChanged(Drawable drawable)
    {
        if (drawable.List is { } list && list != s_Changed)
        {
            list.Remove(drawable);
            s_Changed.Add(drawable);
        }
    }

    /// <summary>Updates the places of all things that have changed.</summary>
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

    /// <summary>Draws all things without showing them, so that their pictures stay loaded, including those out of sight.</summary>
    internal static void DrawHidden()
    {
        Refresh();
        using var canvas = new SKNoDrawCanvas(Screen.Width, Screen.Height);
        foreach (var layer in s_Layers)
        {
            layer.DrawEach(canvas);
        }
    }

    public static void Draw(SKCanvas canvas, Camera camera)
    {
        Refresh();
        var view = camera.View;
        if (!s_Sight.Contains(view) || view.Width < s_Sight.Width * c_MinViewRatio)
        {
            float x = view.Width * c_Margin;
            float y = view.Height * c_Margin;
            s_Sight = new SKRect(view.Left - x, view.Top - y, view.Right + x, view.Bottom + y);
        }

        canvas.SetMatrix(camera.Matrix);
        Filter.Begin(canvas);
        for (int i = 0; i < s_Layers.Length; i++)
        {
            if (i == SortingLayers.Effect)
            {
                // Everything from this layer on, such as sparks, rain and the item that the player carries, isn't darkened at night.
                Filter.End(canvas, s_Sight);
            }

            s_Layers[i].Draw(canvas, s_Sight);
        }
    }
}
