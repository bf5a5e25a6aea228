using System.Numerics;

namespace Vantry.Engine;

/// <summary>Looks straight at the map. It sees twice its orthographic size in height.</summary>
public sealed class Camera(string name) : Node(name)
{
    /// <summary>The camera that shows the map. What hangs on it goes with it.</summary>
    public static Camera Main { get; } = new("Main Camera") { IsRoot = true, LocalPosition = new Vector3(0, 0, -10) };

    public float OrthographicSize { get; set; } = 10;

    /// <summary>Pixels of the screen for each world unit.</summary>
    public float PixelsPerUnit => Screen.Height / (OrthographicSize * 2);

    /// <summary>What it sees of the world; the top is the smaller y.</summary>
    public SKRect View
    {
        get
        {
            var half = new Vector2(Screen.Width, Screen.Height) / 2 / PixelsPerUnit;
            var at = Position;
            return new SKRect(at.X - half.X, at.Y - half.Y, at.X + half.X, at.Y + half.Y);
        }
    }

    /// <summary>From the world, y up, to the canvas. It moves by whole pixels, so that what stands still can be copied.</summary>
    public SKMatrix Matrix
    {
        get
        {
            float scale = PixelsPerUnit;
            var at = Position;
            return new SKMatrix(scale, 0, MathF.Round(Screen.Width / 2f - at.X * scale), 0, -scale, MathF.Round(Screen.Height / 2f + at.Y * scale), 0, 0, 1);
        }
    }

    public Vector2 ScreenToWorld(Vector2 screen)
    {
        var at = Position;
        return new Vector2(at.X, at.Y) + (screen - new Vector2(Screen.Width, Screen.Height) / 2) / PixelsPerUnit;
    }

    public Vector2 WorldToScreen(Vector2 world)
    {
        var at = Position;
        return (world - new Vector2(at.X, at.Y)) * PixelsPerUnit + new Vector2(Screen.Width, Screen.Height) / 2;
    }

    public Vector2 WorldToUI(Vector2 world) => Screen.ToUI(WorldToScreen(world));
}
