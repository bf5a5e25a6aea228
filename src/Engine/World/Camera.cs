using System.Numerics;

namespace Vantry.Engine;

/// <summary>A camera that looks straight at the map. The height of its view is twice its orthographic size.</summary>
public sealed class Camera(string name) : Node(name)
{
    /// <summary>The camera that shows the map. Its children move with it.</summary>
    public static Camera Main { get; } = new("Main Camera") { IsRoot = true, LocalPosition = new Vector3(0, 0, -10) };

    public float OrthographicSize { get; set; } = 10;

    /// <summary>Screen pixels per world unit.</summary>
    public float PixelsPerUnit => Screen.Height / (OrthographicSize * 2);

    /// <summary>The visible part of the world. Its top is the smaller y.</summary>
    public SKRect View
    {
        get
        {
            var half = new Vector2(Screen.Width, Screen.Height) / 2 / PixelsPerUnit;
            var at = Position;
            return new SKRect(at.X - half.X, at.Y - half.Y, at.X + half.X, at.Y + half.Y);
        }
    }

    /// <summary>The transform from the world, with y pointing up, to the canvas. It moves by whole pixels, so that copies of still layers stay sharp.</summary>
    public SKMatrix Matrix
    {
        get
        {
            float scale = PixelsPerUnit;
            var at = Position;
            return new SKMatrix(
                scale,
                0,
                MathF.Round(Screen.Width / 2f - at.X * scale),
                0,
                -scale,
                MathF.Round(Screen.Height / 2f + at.Y * scale),
                0,
                0,
                1
            );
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
