using System.Numerics;

namespace Vantry.Engine;

/// <summary>
/// The drawing area in pixels, with its origin at the lower left. The interface is designed for 750 x 1334: it keeps that width in the middle of
/// a wider window and grows in height in a taller one, while the map fills the whole area.
/// </summary>
public static class Screen
{
    public static readonly Vector2 DesignSize = new(750, 1334);

    private static float s_Dpi;

    /// <summary>Raised when the size of the window has changed.</summary>
    public static event Action? Resized;

    public static int Width { get; private set; } = 750;
    public static int Height { get; private set; } = 1334;

    /// <summary>Dots per inch, or 96 if the system doesn't say.</summary>
    public static float Dpi => s_Dpi > 0 ? s_Dpi : 96;

    /// <summary>Screen pixels per design pixel of the interface.</summary>
    public static float UIScale => MathF.Min(Width / DesignSize.X, Height / DesignSize.Y);

    /// <summary>The interface's size in design pixels.</summary>
    public static Vector2 UISize => new(DesignSize.X, MathF.Max(DesignSize.Y, Height / UIScale));

    public static void Resize(int width, int height, float dpi = 0)
    {
        Width = Math.Max(1, width);
        Height = Math.Max(1, height);
        s_Dpi = dpi;
        Roots.UI.SizeDelta = UISize;
        Roots.UI.MarkMoved();
        Resized?.Invoke();
    }

    /// <summary>Widens a rectangle that fills the interface so that it also covers the sides of a wider window.</summary>
    public static SKRect WidenToWindow(SKRect rect)
    {
        float beside = MathF.Max(0, (Width / UIScale - rect.Width) / 2);
        return new SKRect(rect.Left - beside, rect.Top, rect.Right + beside, rect.Bottom);
    }

    /// <summary>Converts a point of the screen to the interface's space, whose origin is in the middle.</summary>
    public static Vector2 ToUI(Vector2 screen) => (screen - new Vector2(Width, Height) / 2) / UIScale;

    public static Vector2 FromUI(Vector2 ui) => ui * UIScale + new Vector2(Width, Height) / 2;
}
