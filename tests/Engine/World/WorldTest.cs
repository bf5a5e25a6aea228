using System.Numerics;

namespace Vantry.Tests.Engine;

public sealed class WorldTest : EngineTest
{
    public WorldTest()
    {
        Screen.Resize(100, 100);
        Camera.Main.OrthographicSize = 10;
        Camera.Main.LocalPosition = new Vector3(0, 0, -10);
        Display.Background = SKColors.Black;
    }

    [Fact]
    public void Layer_then_order_then_depth_decide_what_is_in_front()
    {
        var near = Square(SKColors.Red, z: 1);
        var far = Square(SKColors.Green, z: 2);
        Assert.Equal(SKColors.Red, Middle());
        far.Order = 1;
        Assert.Equal(SKColors.Green, Middle());
        near.Layer = SortingLayers.Fly;
        Assert.Equal(SKColors.Red, Middle());
    }

    [Fact]
    public void Nothing_comes_between_the_parts_of_a_group()
    {
        var group = Roots.World.Add(new Node("Group") { LocalPosition = new Vector3(0, 0, 5) });
        group.Attach(new SortingGroup { Layer = SortingLayers.ItemAndElf });
        Square(SKColors.Blue, z: -3, group).Order = 9;
        var other = Square(SKColors.Red, z: 4);
        Assert.Equal(SKColors.Red, Middle());
        other.LocalPosition = new Vector3(0, 0, 6);
        Assert.Equal(SKColors.Blue, Middle());
    }

    [Fact]
    public void The_camera_converts_both_ways()
    {
        Camera.Main.LocalPosition = new Vector3(3, -2, -10);
        Assert.Equal(new Vector2(3, -2), Camera.Main.ScreenToWorld(new Vector2(50, 50)));
        var place = new Vector2(7.5f, 1.25f);
        Assert.Equal(place, Camera.Main.ScreenToWorld(Camera.Main.WorldToScreen(place)));
    }

    [Fact]
    public void What_leaves_the_view_comes_back_with_it()
    {
        Square(SKColors.Red, 0);
        Camera.Main.LocalPosition = new Vector3(500, 0, -10);
        Assert.Equal(SKColors.Black, Middle());
        Camera.Main.LocalPosition = new Vector3(0, 0, -10);
        Assert.Equal(SKColors.Red, Middle());
    }

    private static SpriteNode Square(SKColor color, float z, Node? parent = null)
    {
        var sprite = Sprites.Bake($"test {color}", new SKRect(-40, -40, 40, 40), canvas => canvas.Clear(color));
        return (parent ?? Roots.World).Add(new SpriteNode(sprite) { LocalPosition = new Vector3(0, 0, z) });
    }

    private static SKColor Middle()
    {
        using var picture = Display.Capture();
        using var pixels = picture.PeekPixels();
        return pixels.GetPixelColor(50, 50);
    }
}
