/*
 * Checks how UI forms are opened, covered, closed, reused and warmed up. Tests open forms by
 * template name and get a serial id at once, while the form itself appears in a later frame unless
 * a closed one can be reused. Page records the callbacks it receives, and tests compare that list
 * with the expected order. The later tests also paint: they read pixels from the screen and find
 * out which node would take a press.
 */
using System.Numerics;

namespace Vantry.Tests.Engine;

public sealed class FormsTest : EngineTest
{
    private readonly UIComponent m_UI;

    public FormsTest()
    {
        m_UI = Framework.Register(new UIComponent(Templates, Events));
        // Dialog is added first but has the higher level, so the order of the group nodes shows
        // that levels count and not the order of adding.
        m_UI.AddUIGroup("Dialog", 2);
        m_UI.AddUIGroup("Default", 1);
        Templates.Register("A", () => new Page());
        Templates.Register("B", () => new Page());
        Templates.Register("Broken", () => new Page { Breaks = true });
    }

    [Fact]
    public void AFormOpensLaterIsBuiltOnceAndOpensAtOnceWhenItIsAtHand()
    {
        int first = m_UI.OpenUIForm("A", "Default", userData: 1);
        Assert.True(m_UI.IsLoadingUIForm(first));
        Assert.Null(m_UI.GetUIForm(first));
        RunFrames(1);
        var page = Assert.IsType<Page>(m_UI.GetUIForm(first));

        m_UI.CloseUIForm(first);
        // Closing a form twice, or an id that no form has, changes nothing: a single close is
        // recorded below.
        m_UI.CloseUIForm(first);
        m_UI.CloseUIForm(0);
        RunFrames(1);
        int second = m_UI.OpenUIForm("A", "Default", userData: 2);

        // The second opening takes the same page without a frame in between and with neither build
        // nor init.
        Assert.Same(page, m_UI.GetUIForm(second));
        Assert.Equal(["build", "init", "open 1", "depth 1 1", "close", "recycle", "open 2", "depth 1 1"], page.Calls);
    }

    [Fact]
    public void AFormClosedWhileItLoadsNeverShows()
    {
        List<int> opened = [];
        Events.Subscribe(OpenUIFormSuccessEventArgs.EventId, (_, e) => opened.Add(((OpenUIFormSuccessEventArgs)e).UIForm.SerialId));
        int closed = m_UI.OpenUIForm("A", "Default");
        int kept = m_UI.OpenUIForm("B", "Default");
        // The form is still loading here, so it gets no success event and no place in the group.
        m_UI.CloseUIForm(closed);
        RunFrames(3);

        Assert.Equal([kept], opened);
        Assert.Single(m_UI.GetUIGroup("Default")!.Forms);
    }

    [Fact]
    public void CoveredFormsArePausedAndRevealedAndGroupsKeepTheirLevels()
    {
        int lower = m_UI.OpenUIForm("A", "Default");
        RunFrames(1);
        var page = (Page)m_UI.GetUIForm(lower)!;
        page.Calls.Clear();

        int upper = m_UI.OpenUIForm("B", "Default", pauseCoveredUIForm: true);
        RunFrames(2);
        // The covered form is told its depth first, then paused, then covered. The pause comes
        // from pauseCoveredUIForm of the form above.
        Assert.Equal(["depth 1 1", "pause", "cover"], page.Calls);
        m_UI.CloseUIForm(upper);
        // Closing takes effect without a frame. The slice skips the three calls recorded before
        // it.
        Assert.Equal(["depth 1 1", "resume", "reveal"], page.Calls[3..]);
        Assert.Equal(["Default", "Dialog"], Roots.UI.Children.Select(node => node.Name));
    }

    [Fact]
    public void AFormThatDoesNotBuildIsReportedAndLeavesNothing()
    {
        List<string> failed = [];
        Events.Subscribe(OpenUIFormFailureEventArgs.EventId, (_, e) => failed.Add(((OpenUIFormFailureEventArgs)e).UIFormAssetName));
        // Two ways to fail, a Build that throws and a name without a template, are reported
        // through the same event and in the order of opening.
        m_UI.OpenUIForm("Broken", "Default");
        m_UI.OpenUIForm("Missing", "Default");
        RunFrames(3);

        Assert.Equal(["Broken", "Missing"], failed);
        Assert.Equal(0, m_UI.GetUIGroup("Default")!.Node.ChildCount);
    }

    [Fact]
    public void AHundredFormsOpenedAndClosedLeaveNothingBehind()
    {
        Sprites.Bake("Test/dot", new SKRect(-5, -5, 5, 5), static canvas => canvas.Clear(SKColors.Red));
        Effects.Register(
            new EffectData("Endless")
            {
                Pictures = ["Test/dot"],
                Rate = 10,
                Lasts = -1,
            }
        );
        for (int i = 0; i < 100; i++)
        {
            int id = m_UI.OpenUIForm(i % 2 == 0 ? "A" : "B", i % 3 == 0 ? "Dialog" : "Default");
            // With 0, 1 or 2 frames before closing, forms are closed while loading as well as
            // after opening. That is why GetUIForm may give null below.
            RunFrames(i % 3);
            if (m_UI.GetUIForm(id) is { } form)
            {
                // A repeat goes on until its scope ends, so a motion count of 0 at the end shows
                // that closing ends WhileOpen.
                form.WhileOpen.Repeat(0.1f, () => { });
                Effects.PlayInForm("Endless", form);
            }

            m_UI.CloseUIForm(id);
        }

        RunFrames(2);

        Assert.Equal(0, Motions.Count);
        Assert.All(
            Roots.UI.Children.SelectMany(group => group.Children),
            form => Assert.Equal((false, 1), (form.ActiveSelf, form.ChildCount))
        );
        Assert.Empty(Errors);
    }

    [Fact]
    public void InAWindowAFormIsSeenOnceItIsPaintedAndWhatItReplacesStaysUntilThen()
    {
        using var mayPaint = new ManualResetEventSlim();
        Templates.Register(
            "Painted",
            () =>
                new Page
                {
                    Content = new Backdrop(
                        "Slow",
                        SKColors.Red,
                        (canvas, rect) =>
                        {
                            // Painting waits until the test allows it. This works because it
                            // happens on another thread; on the test's own thread the wait would
                            // never end.
                            mayPaint.Wait();
                            canvas.DrawRect(rect, Pen.Fill(SKColors.Red));
                        }
                    )
                    {
                        IsPressTarget = true,
                    },
                }
        );
        Sprites.Bake("Test/paper", new SKRect(-5, -5, 5, 5), static canvas => canvas.Clear(SKColors.Gold));
        Effects.Register(
            new EffectData("Confetti")
            {
                Pictures = ["Test/paper"],
                Burst = 5,
                Life = 0.1f,
            }
        );
        float left = 1;
        FormWarmup.IsEnabled = true;
        try
        {
            // This takes three frames of 1/60 s when nothing holds it back, so it serves as a
            // clock for whether motions run during the warm-up.
            Scope.Program.Tween(1, 0, 0.05f, value => left = value);
            m_UI.OpenUIForm("Painted", "Default");
            Seen();
            var confetti = Effects.PlayInForm("Confetti", m_UI.GetUIForm("Painted")!, new Vector2(200))!;
            for (int i = 0; i < 10; i++)
            {
                Assert.Equal(Display.Background, Seen());
            }

            var form = m_UI.GetUIForm("Painted")!;
            // The hidden form itself takes the press, although its content is a press target; once
            // the form is shown, the backdrop takes it.
            Assert.Same(form, Pressed());
            // Eleven frames have passed. Running freely, the tween would be at 0; a value above
            // 0.3 allows for two frames at most, as the second leaves about 0.33. The confetti,
            // which lives six frames, must be held back in the same way.
            Assert.True(left > 0.3f);
            Assert.False(confetti.IsDestroyed);

            mayPaint.Set();
            // Painting finishes on another thread, so the number of frames it takes isn't fixed;
            // the limit keeps a failure from looping forever.
            for (int i = 0; i < 30 && form.IsWarmingUp; i++)
            {
                Seen();
            }

            Assert.Equal(SKColors.Red, Seen());
            Assert.IsType<Backdrop>(Pressed());
            RunFrames(4);
            Assert.Equal(0, left);
        }
        finally
        {
            // The switch is static and would otherwise stay on for the tests that follow.
            FormWarmup.IsEnabled = false;
        }
    }

    [Fact]
    public void WhatAnotherThreadPaintsDuringARehearsalIsWhole()
    {
        var sprite = new Sprite("…", new SKRect(0, 0, 4, 4), static () => Painted(static canvas => canvas.Clear(SKColors.Red)));
        SKImage? painted = null;
        // Waiting for the other thread inside the callback makes sure that its painting falls
        // within the rehearsal.
        FormWarmup.Run(_ => painted = PaintThread.Paint(() => Painted(canvas => sprite.Draw(canvas, 0, 0))).GetAwaiter().GetResult());
        using var pixels = painted!.PeekPixels();
        Assert.Equal(SKColors.Red, pixels.GetPixelColor(2, 2));
    }

    private static SKImage Painted(Action<SKCanvas> paint)
    {
        using var surface = SKSurface.Create(new SKImageInfo(4, 4));
        paint(surface.Canvas);
        // The snapshot stays valid after the surface is disposed, and the caller owns it.
        return surface.Snapshot();
    }

    /// <summary>
    /// Turns a frame before it reads the middle of the screen, so each call also moves time on by
    /// 1/60 s.
    /// </summary>
    private static SKColor Seen()
    {
        RunFrames(1);
        using var picture = Display.Capture();
        using var pixels = picture.PeekPixels();
        return pixels.GetPixelColor(Screen.Width / 2, Screen.Height / 2);
    }

    /// <summary>
    /// Takes the last node that Pick finds, or null if it finds none.
    /// </summary>
    private static UINode? Pressed()
    {
        var found = new List<UINode>();
        Roots.UI.Pick(default, found);
        return found.LastOrDefault();
    }

    private sealed class Page : UIForm
    {
        public readonly List<string> Calls = [];
        public bool Breaks;
        public UINode? Content;

        protected override UINode Build()
        {
            Calls.Add("build");
            // The call is recorded before the exception, and a test's own Content takes the place
            // of the plain node.
            return Breaks ? throw new InvalidOperationException("broken") : Content ?? new UINode("Content", 100, 100);
        }

        protected internal override void OnInit(object? userData) => Calls.Add("init");

        protected internal override void OnOpen(object? userData) => Calls.Add($"open {userData}");

        protected internal override void OnClose(bool isShutdown, object? userData) => Calls.Add("close");

        protected internal override void OnRecycle() => Calls.Add("recycle");

        protected internal override void OnPause() => Calls.Add("pause");

        protected internal override void OnResume() => Calls.Add("resume");

        protected internal override void OnCover() => Calls.Add("cover");

        protected internal override void OnReveal() => Calls.Add("reveal");

        protected internal override void OnDepthChanged(int uiGroupDepth, int depthInUIGroup) =>
            Calls.Add($"depth {uiGroupDepth} {depthInUIGroup}");
    }
}
