using System.Numerics;

namespace Vantry.Engine;

/// <summary>What the program draws on, in pixels. Points of the screen have their origin at the lower left.</summary>
public static class Screen
{
    /// <summary>The size that forms are designed for.</summary>
    public static readonly Vector2 Design = new(750, 1334);

    private static float s_Dpi;

    public static int Width { get; private set; } = 750;
    public static int Height { get; private set; } = 1334;

    /// <summary>Dots per inch; 96 where the system doesn't tell.</summary>
    public static float Dpi => s_Dpi > 0 ? s_Dpi : 96;

    /// <summary>Goes up with every change of size.</summary>
    public static int Version { get; private set; }

    public static void Resize(int width, int height, float dpi = 0)
    {
        width = Math.Max(1, width);
        height = Math.Max(1, height);
        s_Dpi = dpi;
        if (width != Width || height != Height)
        {
            (Width, Height) = (width, height);
            Version++;
        }
    }
}
