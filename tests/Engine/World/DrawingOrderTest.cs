/*
 * Checks which picture ends up in front, by reading colours from the rendered world. The first two
 * tests overlay a few squares and change one property at a time; the last compares 400 random
 * sprites with a plain search for the nearest one and also checks that drawing stays batched. A
 * smaller Z is nearer to the viewer.
 */
using System.Numerics;

namespace Vantry.Tests.Engine;

public sealed class DrawingOrderTest : WorldTest
{
    [Fact]
    public void Layer_then_order_then_depth_then_the_tree_decide_what_is_in_front()
    {
        var first = Square(SKColors.Red);
        var second = Square(SKColors.Green);
        IsInFront(second);
        second.SiblingIndex = 0;
        IsInFront(first);
        // Each step overrules the ones before, which stay in force: this tiny depth beats the
        // tree, then an order beats the depth, and at last a layer beats the order.
        second.LocalPosition = new Vector3(0, 0, -0.001f);
        IsInFront(second);
        first.Order = 1;
        IsInFront(first);
        second.Layer = SortingLayers.Fly;
        IsInFront(second);

        void IsInFront(SpriteNode node) => Assert.Equal(node == first ? SKColors.Red : SKColors.Green, ColorAt(0, 0));
    }

    [Fact]
    public void Nothing_comes_between_the_parts_of_a_group()
    {
        var item = Group(Roots.World, 5);
        // Blue lies at depth 5 - 3 = 2 with a high order, yet red at 4 covers it, because the
        // group counts as a whole at 5.
        Square(SKColors.Blue, -3, item).Order = 9;
        var other = Square(SKColors.Red, 4);
        Assert.Equal(SKColors.Red, ColorAt(0, 0));
        other.LocalPosition = new Vector3(0, 0, 6);
        Assert.Equal(SKColors.Blue, ColorAt(0, 0));

        // Within the item, its load lies as a whole below what has a higher order.
        Square(SKColors.Yellow, -9, Group(item, -9)).Order = 99;
        Assert.Equal(SKColors.Blue, ColorAt(0, 0));
        // The layer of the outer group moves everything in it, so red shows although it is farther
        // away.
        item.Get<SortingGroup>()!.Layer = SortingLayers.Ground;
        Assert.Equal(SKColors.Red, ColorAt(0, 0));

        static Node Group(Node parent, float z)
        {
            var group = parent.Add(new Node("Group") { LocalPosition = new Vector3(0, 0, z) });
            group.Attach(new SortingGroup());
            return group;
        }
    }

    [Fact]
    public void Pictures_of_many_pages_lie_over_each_other_in_their_order()
    {
        // Drawn page by page as far as possible, yet each point must show the nearest one.
        SpriteSheet[] sheets = [new(), new(), new()];
        // The fixed seed gives the same scene in each run.
        var random = new Random(3);
        List<(Vector3 Place, SKColor Color)> all = [];
        for (int i = 0; i < 400; i++)
        {
            var color = new SKColor((byte)random.Next(256), (byte)random.Next(256), (byte)i);
            var sprite = sheets[i % 3].Bake($"{i}", new SKRect(-20, -20, 20, 20), canvas => canvas.Clear(color));
            var place = new Vector3(random.Next(-11, 12), random.Next(-11, 12), random.NextSingle());
            Roots.World.Add(new SpriteNode(sprite) { LocalPosition = place });
            all.Add((place, color));
        }

        using var picture = Display.Capture();
        using var pixels = picture.PeekPixels();
        // Sprites sit on whole numbers and reach one unit each way, so points at halves never fall
        // on an edge, where rounding would decide.
        for (float x = -9.5f; x < 10; x++)
        {
            for (float y = -9.5f; y < 10; y++)
            {
                // Where no sprite covers the point this gives an empty colour, and the black
                // ground is expected.
                var nearest = all.Where(each => Math.Abs(each.Place.X - x) < 1 && Math.Abs(each.Place.Y - y) < 1)
                    .OrderBy(static each => each.Place.Z)
                    .FirstOrDefault();
                var screen = Camera.Main.WorldToScreen(new Vector2(x, y));
                // Screen Y runs upwards but pixel rows run downwards, hence the 99 in a picture
                // 100 high.
                Assert.Equal(
                    nearest.Color == default ? SKColors.Black : nearest.Color,
                    pixels.GetPixelColor((int)screen.X, 99 - (int)screen.Y)
                );
            }
        }

        // Three sheets need at least three calls. The upper bound demands four pictures a call on
        // average.
        Assert.InRange(WorldRenderer.DrawCounts.Calls, 3, WorldRenderer.DrawCounts.Pictures / 4);
    }
}
