using System.Numerics;

namespace Vantry.Tests.Engine;

/// <summary>A map of 20 x 20 units, drawn on 100 x 100 pixels.</summary>
public abstract class WorldTest : EngineTest
{
    protected WorldTest()
    {
        Screen.Resize(100, 100);
        Camera.Main.OrthographicSize = 10;
        Camera.Main.LocalPosition = new Vector3(0, 0, -10);
        Display.Background = SKColors.Black;
        WorldRenderer.Filter.FilterColor = SKColors.White;
    }

    /// <summary>A square of 4 units.</summary>
    protected static SpriteNode Square(SKColor color, float z = 0, Node? parent = null, float x = 0, float y = 0)
    {
        var sprite = Sprites.Bake($"test {color}", new SKRect(-40, -40, 40, 40), canvas => canvas.Clear(color));
        return (parent ?? Roots.World).Add(new SpriteNode(sprite) { LocalPosition = new Vector3(x, y, z) });
    }

    protected static SKColor ColorAt(float x, float y)
    {
        using var picture = Display.Capture();
        using var pixels = picture.PeekPixels();
        var place = Camera.Main.WorldToScreen(new Vector2(x, y));
        return pixels.GetPixelColor((int)place.X, Screen.Height - 1 - (int)place.Y);
    }
}
