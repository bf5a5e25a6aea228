/*
 * Checks that a node whose drawing throws spoils neither its child nor later frames: the red patch
 * inside it must show in three captures, while only one error is gathered.
 */
namespace Vantry.Tests.Engine;

public sealed class DrawingTest : EngineTest
{
    [Fact]
    public void What_cannot_be_drawn_is_left_out_and_told_once()
    {
        Screen.Resize(750, 1334);
        Roots.UI.Add(new Broken().AtAnchor(0.5f, 0.5f)).Add(new Patch().AtAnchor(0.5f, 0.5f));
        for (int i = 0; i < 3; i++)
        {
            using var picture = Display.Capture();
            using var pixels = picture.PeekPixels();
            Assert.Equal(SKColors.Red, pixels.GetPixelColor(375, 667));
        }

        Assert.Single(Errors);
    }

    private sealed class Broken : UINode
    {
        protected override void OnDraw(SKCanvas canvas, float alpha)
        {
            // The throw leaves an open Save and an empty clip behind. Unless the canvas is put
            // back, the child is clipped away.
            canvas.Save();
            canvas.ClipRect(default);
            throw new InvalidOperationException("broken");
        }
    }

    private sealed class Patch : UINode
    {
        protected override void OnDraw(SKCanvas canvas, float alpha) => canvas.DrawCircle(0, 0, 9, Pen.Fill(SKColors.Red));
    }
}
