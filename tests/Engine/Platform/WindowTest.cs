namespace Vantry.Tests.Engine;

public sealed class WindowTest : EngineTest
{
    [Fact]
    public void A_window_draws_frames_and_ends_when_the_program_does()
    {
        if (OperatingSystem.IsLinux() && Environment.GetEnvironmentVariable("DISPLAY") == null)
        {
            SDL.SDL3.SDL_SetHint(SDL.SDL3.SDL_HINT_VIDEO_DRIVER, "dummy");
        }
        Framework.Clear();
        int frames = 0, starts = 0;
        using (var window = new GameWindow("Test", 300, 500))
        {
            window.Run(new GameLoop(() =>
            {
                starts++;
                Framework.Register(new Motions());
                Roots.UI.Add(Ui.Window("…", 400, 300, Ui.Text("…")).At(0.5f, 0.5f));
                Roots.UI.Scope.EachFrame(() =>
                {
                    if (++frames % 5 == 0)
                    {
                        Framework.Shutdown(starts < 2 ? ShutdownType.Restart : ShutdownType.Quit);
                    }
                });
            }));
            Assert.True(window.BusyTime > TimeSpan.Zero);
        }
        Assert.Equal((10, 2), (frames, starts));
        Assert.Null(Display.Gpu);
    }
}
