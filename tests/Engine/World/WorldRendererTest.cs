using System.Numerics;

namespace Vantry.Tests.Engine;

public sealed class WorldRendererTest : WorldTest
{
    [Fact]
    public void What_comes_into_sight_shows_whether_it_or_the_camera_moves()
    {
        var square = Square(SKColors.Red, x: 50);
        Assert.Equal(SKColors.Black, ColorAt(0, 0));
        Assert.Equal(0, WorldRenderer.DrawCounts.Pictures);
        square.LocalPosition = Vector3.Zero;
        Assert.Equal(SKColors.Red, ColorAt(0, 0));
        Camera.Main.LocalPosition = new Vector3(50, 0, -10);
        Assert.Equal(SKColors.Black, ColorAt(50, 0));
        Camera.Main.OrthographicSize = 60;
        Assert.Equal(SKColors.Red, ColorAt(0, 0));
        square.Parent!.ActiveSelf = false;
        Camera.Main.OrthographicSize = 10;
        Camera.Main.LocalPosition = new Vector3(0, 0, -10);
        Assert.Equal(SKColors.Black, ColorAt(0, 0));
    }

    [Fact]
    public void A_picture_in_which_nothing_changes_is_drawn_without_any_new_memory()
    {
        for (int i = 0; i < 50; i++)
        {
            Square(SKColors.Red, i);
        }

        using var surface = SKSurface.Create(new SKImageInfo(100, 100));
        Display.Draw(surface.Canvas);
        long before = GC.GetAllocatedBytesForCurrentThread();
        for (int i = 0; i < 10; i++)
        {
            Display.Draw(surface.Canvas);
        }

        Assert.Equal(before, GC.GetAllocatedBytesForCurrentThread());
    }

    [Fact]
    public void The_ground_is_copied_and_stays_exactly_below_what_stands_there()
    {
        var ground = Square(SKColors.Red);
        ground.Layer = SortingLayers.Ground;
        var stone = Square(SKColors.Blue);
        for (int i = 0; i < 60; i++)
        {
            // By parts of a pixel, beyond what was in sight at first, and now and then nearer.
            Camera.Main.LocalPosition = new Vector3(i * 0.13f, i * -0.07f, -10);
            Camera.Main.OrthographicSize = 10 + i / 20 * 1.3f;
            Assert.False(Shows(SKColors.Red), $"{i}");
        }

        stone.ActiveSelf = false;
        Assert.True(Shows(SKColors.Red));
        ground.LocalPosition = new Vector3(0, 3, 0);
        Assert.Equal(SKColors.Red, ColorAt(0, 4));
        Assert.Equal(SKColors.Black, ColorAt(0, 0));

        static bool Shows(SKColor color)
        {
            using var picture = Display.Capture();
            using var pixels = picture.PeekPixels();
            return Enumerable.Range(0, 10_000).Any(i => pixels.GetPixelColor(i % 100, i / 100) == color);
        }
    }

    [Theory]
    [InlineData(750, 1334, 750, 1334)]
    [InlineData(1334, 750, 750, 1334)]
    [InlineData(1500, 4000, 750, 2000)]
    public void The_interface_keeps_its_width_and_the_map_fills_the_window(int width, int height, int uiWidth, int uiHeight)
    {
        Screen.Resize(width, height);
        Assert.Equal(new Vector2(uiWidth, uiHeight), Screen.UISize);
        var corner = Camera.Main.ScreenToWorld(new Vector2(width, height));
        Assert.Equal(10, corner.Y, 3);
        Assert.Equal(10f * width / height, corner.X, 3);

        Camera.Main.LocalPosition = new Vector3(3, -2, -10);
        var place = new Vector2(7.5f, 1.25f);
        Assert.True(Vector2.Distance(place, Camera.Main.ScreenToWorld(Camera.Main.WorldToScreen(place))) < 0.001f);
        Assert.True(Vector2.Distance(place, Camera.Main.ScreenToWorld(Screen.FromUI(Camera.Main.WorldToUI(place)))) < 0.001f);
        Assert.Equal(Vector2.Zero, Camera.Main.WorldToUI(new Vector2(3, -2)));
    }

    [Fact]
    public void Night_darkens_the_map_but_not_around_lamps_nor_the_interface()
    {
        Square(SKColors.White, x: -5);
        Square(SKColors.White, x: 5).Attach(new Light { Radius = 3 });
        Roots.UI.Add(new Patch().AtAnchor(0.5f, 0.5f));
        WorldRenderer.Filter.FilterColor = SKColors.Blue;
        WorldRenderer.Filter.FadeFactor = 1;
        Assert.Equal(SKColors.Blue, ColorAt(-5, 0));
        Assert.True(ColorAt(5, 0).Red > 200);
        Assert.Equal(SKColors.Yellow, ColorAt(0, 0));
        WorldRenderer.Filter.FilterColor = SKColors.Blue.WithAlpha(128);
        Assert.InRange(ColorAt(-5, 0).Red, 120, 135);
    }

    private sealed class Patch : UINode
    {
        protected override void OnDraw(SKCanvas canvas, float alpha) => canvas.DrawCircle(0, 0, 30, Pen.Fill(SKColors.Yellow));
    }
}
