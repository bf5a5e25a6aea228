/*
 * Checks that the world and the UI behind an opaque, screen-filling backdrop are not drawn, and
 * that they are drawn again as soon as something of them could show. The constructor stacks a
 * world painter, a UI signal and a form that holds the backdrop. Both probes count a draw only
 * when the canvas is a real one; DrawnBehind zeroes them, runs a frame, captures and returns their
 * sum, so 0 means both are hidden and 2 means each was drawn once. A test that changes the scene
 * captures once before it measures.
 */
namespace Vantry.Tests.Engine;

public class CoverTest : EngineTest
{
    private readonly Signal m_Below = new();
    private readonly Painted m_World = new();
    private readonly UINode m_Form = new("Form");
    private readonly Backdrop m_Backdrop = new(
        "Wall",
        SKColors.Red,
        static (canvas, rect) => canvas.DrawRect(rect, Pen.Fill(SKColors.Red))
    );

    public CoverTest()
    {
        Roots.World.Add(m_World);
        Roots.UI.Add(m_Below.Stretched());
        Roots.UI.Add(m_Form.Stretched()).Add(m_Backdrop);
        // It is painted when it is first drawn.
        Display.Capture().Dispose();
    }

    public override void Dispose()
    {
        Screen.Resize(750, 1334);
        base.Dispose();
    }

    [Theory]
    [InlineData(750, 1334)]
    [InlineData(1280, 720)]
    [InlineData(1081, 2341)]
    public void WhatFillsTheScreenCostsNothingBehindIt(int width, int height)
    {
        Screen.Resize(width, height);
        // After a new size the first capture may still have to paint the backdrop afresh, so it is
        // thrown away and only the next one is counted.
        Display.Capture().Dispose();
        Assert.Equal(0, DrawnBehind());
        using var picture = Display.Capture();
        using var pixels = picture.PeekPixels();
        // The outermost pixels show whether rounding leaves a gap at an edge: at 1081 by 2341 the
        // last one is (1080, 2340).
        foreach (var (x, y) in ((int, int)[])[(0, 0), (width - 1, 0), (0, height - 1), (width - 1, height - 1), (width / 2, height / 2)])
        {
            Assert.Equal(SKColors.Red, pixels.GetPixelColor(x, y));
        }
    }

    /// <summary>
    /// The lambdas get the test as an argument because this data is static and has no instance to
    /// work on. The key becomes the message of the failed assertion.
    /// </summary>
    public static TheoryData<string, Action<CoverTest>> Gaps =>
        new()
        {
            { "it comes or goes", static test => test.m_Form.Alpha = 0.99f },
            { "it is gone", static test => test.m_Form.ActiveSelf = false },
            { "it slides in", static test => test.m_Form.AnchoredPosition = new(0, -2) },
            { "it turns", static test => test.m_Form.LocalEulerAngles = new(0, 0, 1) },
            { "it is a panel", static test => test.m_Backdrop.Stretched(10, 10, 10, 10) },
            { "it is cut off", static test => (test.m_Form.ClipsChildren, test.m_Form.SizeDelta) = (true, new(-20, 0)) },
            {
                "it has holes",
                static test =>
                {
                    // The solid backdrop has to go first, or it would still cover everything. The
                    // new one paints only a 9 by 9 square and is declared transparent.
                    test.m_Backdrop.Destroy();
                    test.m_Form.Add(
                        new Backdrop(
                            "Fence",
                            SKColors.Transparent,
                            static (canvas, rect) => canvas.DrawRect(0, 0, 9, 9, Pen.Fill(SKColors.Red))
                        )
                    );
                }
            },
        };

    [Theory]
    [MemberData(nameof(Gaps), DisableDiscoveryEnumeration = true)]
    public void WhateverCanBeSeenBehindItIsDrawn(string when, Action<CoverTest> change)
    {
        Assert.Equal(0, DrawnBehind());
        change(this);
        Display.Capture().Dispose();
        Assert.True(DrawnBehind() == 2, when);
    }

    [Fact]
    public void WhatLiesBeforeItIsDrawn()
    {
        var above = m_Form.Add(new Signal());
        var later = Roots.UI.Add(new Signal());
        // Called for its frame and capture alone. It does not reset the two new signals, so each
        // must have counted exactly one draw.
        DrawnBehind();
        Assert.Equal((1, 1), (above.Drawn, later.Drawn));
    }

    [Fact]
    public void WhatItHidesIsStillPaintedWhenItGoes()
    {
        int painted = 0;
        Screen.Resize(75, 133);
        m_Below.Add(new Surface("Lasting", (_, _, _) => painted++).Stretched());
        // The form steps aside for one capture so that the surface below gets its first and only
        // painting.
        m_Form.ActiveSelf = false;
        Display.Capture().Dispose();
        m_Form.ActiveSelf = true;
        for (int i = 0; i < 2000; i++)
        {
            DrawnBehind();
        }

        // If the surface had been dropped during the 2000 hidden frames, this capture would paint
        // it again and the count would be 2.
        m_Form.ActiveSelf = false;
        Display.Capture().Dispose();
        Assert.Equal(1, painted);
    }

    /// <summary>
    /// A hidden node can still get its draw call, with a canvas that discards everything, so calls
    /// alone prove nothing.
    /// </summary>
    private static int IsSeen(SKCanvas canvas) => canvas is SKNoDrawCanvas ? 0 : 1;

    private int DrawnBehind()
    {
        m_World.Drawn = 0;
        m_Below.Drawn = 0;
        RunFrames(1);
        Display.Capture().Dispose();
        return m_World.Drawn + m_Below.Drawn;
    }

    private sealed class Signal() : UINode("Signal")
    {
        public int Drawn;

        protected override void OnDraw(SKCanvas canvas, float alpha) => Drawn += IsSeen(canvas);
    }

    private sealed class Painted() : WorldPainter("Painted")
    {
        public int Drawn;

        public override SKRect LocalBounds => new(-1, -1, 1, 1);

        protected internal override void Paint(SKCanvas canvas) => Drawn += IsSeen(canvas);
    }
}
