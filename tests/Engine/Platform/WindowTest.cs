using SDL;

namespace Vantry.Tests.Engine;

public sealed class WindowTest : EngineTest
{
    public static readonly TheoryData<string> Drivers =
        OperatingSystem.IsMacOS() || OperatingSystem.IsLinux() && Environment.GetEnvironmentVariable("DISPLAY") == null
            ? ["dummy"]
            : ["", "dummy"];

    [Theory]
    [MemberData(nameof(Drivers))]
    public void A_window_draws_fits_its_size_and_ends_when_the_program_does(string driver)
    {
        // The dummy driver has no GPU.
        SDL3.SDL_SetHint(SDL3.SDL_HINT_VIDEO_DRIVER, driver);
        Framework.ShutDownComponents();
        int frames = 0;
        int starts = 0;
        using (var window = new GameWindow("Test", 300, 500))
        {
            window.Run(
                new GameLoop(() =>
                {
                    starts++;
                    Framework.Register(new Motions());
                    Roots.UI.Add(Ui.Window("…", 400, 300, Ui.Text("…")).AtAnchor(0.5f, 0.5f));
                    window.Resize(300 + 100 * starts, 500);
                    Roots.UI.Scope.EachFrame(() =>
                    {
                        if (++frames % 5 == 0)
                        {
                            Framework.Shutdown(starts < 2 ? ShutdownType.Restart : ShutdownType.Quit);
                        }
                    });
                })
            );
            Assert.True(window.BusyTime > TimeSpan.Zero);
        }

        Assert.Equal((10, 2), (frames, starts));
        Assert.Equal((500, 500), (Screen.Width, Screen.Height));
        Assert.Null(Display.Gpu);
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_window_has_pictures_loaded_before_they_are_drawn()
    {
        SDL3.SDL_SetHint(SDL3.SDL_HINT_VIDEO_DRIVER, "dummy");
        using var picture = SKImage.Create(new SKImageInfo(60, 60));
        using var isLoaded = new ManualResetEventSlim();
        foreach (string name in (ReadOnlySpan<string>)["Soon/found", "Soon/prepared"])
        {
            Sprites.Add(
                new Sprite(
                    name,
                    SKRect.Create(60, 60),
                    () =>
                    {
                        // First, because the test may end before the next line.
                        var copy = picture.Subset(new SKRectI(0, 0, 60, 60));
                        isLoaded.Set();
                        return copy;
                    }
                )
            );
        }

        using var window = new GameWindow("Test", 300, 500);
        Sprites.Find("Soon/found");
        Assert.True(isLoaded.Wait(TimeSpan.FromMinutes(1)));
        isLoaded.Reset();
        Sprites.Preload("Soon/p");
        Assert.True(isLoaded.Wait(TimeSpan.FromMinutes(1)));
    }

    [Theory]
    [MemberData(nameof(Drivers))]
    public void What_stands_on_the_map_is_still_there_when_the_window_is_opened_again(string driver)
    {
        Framework.ShutDownComponents();
        using var picture = SKImage.Create(new SKImageInfo(600, 600));
        var loop = new GameLoop(() =>
            Roots.World.Add(
                new SpriteNode(new Sprite("…", new SKRect(-150, -150, 150, 150), () => picture.Subset(new SKRectI(0, 0, 600, 600))))
            )
        );
        for (int opened = 0; opened < 2; opened++)
        {
            // Closing a window forgets it.
            SDL3.SDL_SetHint(SDL3.SDL_HINT_VIDEO_DRIVER, driver);
            using var window = new GameWindow("Test", 300, 500);
            Assert.True(window.Step(loop));
            Assert.True(window.Step(loop));
        }

        loop.End();
        Assert.Empty(Errors);
    }

    [Theory]
    [MemberData(nameof(Drivers))]
    public void Pictures_that_come_one_by_one_leave_the_others_as_they_were(string driver)
    {
        SDL3.SDL_SetHint(SDL3.SDL_HINT_VIDEO_DRIVER, driver);
        using var window = new GameWindow("Test", 300, 500);
        SKColor[] colors = [.. Enumerable.Range(1, 70).Select(static i => new SKColor((byte)(i * 3), (byte)(255 - i), (byte)(i * 29)))];
        List<Sprite> sprites = [];
        foreach (var color in colors)
        {
            sprites.Add(
                new Sprite(
                    "…",
                    new SKRect(0, 0, 100, 75),
                    () =>
                    {
                        using var surface = SKSurface.Create(new SKImageInfo(200, 150));
                        surface.Canvas.Clear(color);
                        return surface.Snapshot();
                    }
                )
            );
            Assert.Equal((colors[0], color), (Seen(sprites[0]), Seen(sprites[^1])));
        }

        Assert.Equal(colors, sprites.Select(Seen));
    }

    [Theory]
    [MemberData(nameof(Drivers))]
    public void A_window_never_gets_too_small_for_the_game(string driver)
    {
        SDL3.SDL_SetHint(SDL3.SDL_HINT_VIDEO_DRIVER, driver);
        Framework.ShutDownComponents();
        using var window = new GameWindow("Test", 300, 500);
        var loop = new GameLoop(static () => { });
        window.Resize(1, 1);
        Assert.True(window.Step(loop));
        Assert.Equal((270, 480), (Screen.Width, Screen.Height));
        loop.End();
    }

    [Theory]
    [InlineData(0, 0)]
    [InlineData(300, 500)]
    public unsafe void A_window_that_is_too_large_for_its_new_screen_is_cut_unless_it_was_opened_with_a_size(int width, int height)
    {
        const int farTooHigh = 3000;
        SDL3.SDL_SetHint(SDL3.SDL_HINT_VIDEO_DRIVER, "dummy");
        Framework.ShutDownComponents();
        using var window = new GameWindow("Test", width, height);
        var loop = new GameLoop(static () => { });
        window.Resize(400, farTooHigh);
        Assert.True(window.Step(loop));
        Assert.Equal((400, farTooHigh), (Screen.Width, Screen.Height));
        var moved = new SDL_Event { window = new SDL_WindowEvent { type = SDL_EventType.SDL_EVENT_WINDOW_DISPLAY_CHANGED } };
        Assert.True(SDL3.SDL_PushEvent(&moved));
        Assert.True(window.Step(loop));
        Assert.True(window.Step(loop));
        SDL_Rect room;
        SDL3.SDL_GetDisplayUsableBounds(SDL3.SDL_GetPrimaryDisplay(), &room);
        Assert.Equal((400, height == 0 ? room.h : farTooHigh), (Screen.Width, Screen.Height));
        loop.End();
    }

    [Fact]
    public unsafe void A_cut_window_grows_again_with_the_room_unless_the_player_has_changed_it()
    {
        var fit = new WindowFit(null);
        Assert.Equal((720, 1000), fit.FitSize((720, 1280), 1920, 1000));
        Assert.Equal((600, 800), fit.FitSize((720, 1000), 600, 800));
        Assert.Equal((720, 1280), fit.FitSize((600, 800), 3840, 2100));
        Assert.Equal((720, 1000), fit.FitSize((720, 1280), 1920, 1000));
        Assert.Equal((500, 900), fit.FitSize((500, 900), 3840, 2100));
    }

    [Theory]
    [InlineData(101, 100u, true)]
    [InlineData(100, 100u, false)]
    [InlineData(90, 100u, false)]
    [InlineData(3_000_000_000, 0u, true)]
    [InlineData(5, uint.MaxValue - 5, true)]
    [InlineData(uint.MaxValue - 5, 5u, false)]
    [InlineData(uint.MaxValue - 5, null, true)]
    public void Keys_that_an_input_method_gives_back_arent_new_however_long_the_machine_is_up(uint time, uint? last, bool isNew) =>
        Assert.Equal(isNew, XInputMethod.IsNewKey(time, last));

    [Fact]
    public unsafe void Escape_and_Enter_count_once_however_long_they_are_held()
    {
        SDL3.SDL_SetHint(SDL3.SDL_HINT_VIDEO_DRIVER, "dummy");
        Framework.ShutDownComponents();
        using var window = new GameWindow("Test", 300, 500);
        var loop = new GameLoop(static () => { });
        Assert.True(window.Step(loop));
        foreach (var key in (SDL_Keycode[])[SDL_Keycode.SDLK_ESCAPE, SDL_Keycode.SDLK_RETURN, SDL_Keycode.SDLK_BACKSPACE])
        {
            foreach (bool isRepeated in (bool[])[false, true])
            {
                var pressed = new SDL_Event
                {
                    key = new SDL_KeyboardEvent
                    {
                        type = SDL_EventType.SDL_EVENT_KEY_DOWN,
                        key = key,
                        down = true,
                        repeat = isRepeated,
                    },
                };
                Assert.True(SDL3.SDL_PushEvent(&pressed));
            }
        }

        Assert.True(window.Step(loop));
        Assert.Equal([Key.Escape, Key.Enter, Key.Backspace, Key.Backspace], Input.Keys.Select(static press => press.Key));
        loop.End();
    }

    [Theory]
    [MemberData(nameof(Drivers))]
    public unsafe void What_is_composed_stays_where_it_was_typed_and_comes_once(string driver)
    {
        SDL3.SDL_SetHint(SDL3.SDL_HINT_VIDEO_DRIVER, driver);
        Framework.ShutDownComponents();
        using var window = new GameWindow("Test", 300, 500);
        InputField field = null!;
        var loop = new GameLoop(() =>
        {
            Framework.Register(new Motions());
            Framework.Register(new Pointers());
            field = Roots.UI.Add(new InputField { Value = "안녕 하세" }.AtAnchor(0.5f, 0.5f));
            field.Focus();
        });
        Go();
        // A click at the beginning of the text. The input method is reset, and sends its syllable then.
        Compose("요"u8);
        var place = Screen.FromUI(new System.Numerics.Vector2(4 - field.Width / 2, 0));
        Push(
            new SDL_Event
            {
                button = new SDL_MouseButtonEvent
                {
                    type = SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN,
                    button = 1,
                    down = true,
                    x = place.X,
                    y = Screen.Height - place.Y,
                },
            }
        );
        Go();
        Enter("요"u8);
        Enter("!"u8);
        Go();
        Assert.Equal("!안녕 하세요", field.Value);
        // Another window comes.
        Compose("네"u8);
        Push(new SDL_Event { window = new SDL_WindowEvent { type = SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST } });
        Go();
        Assert.Equal("!네안녕 하세요", field.Value);
        if (SDL3.SDL_GetCurrentVideoDriver() == "x11")
        {
            // The key that ends the composing comes before its text, and seems to be held since the last one.
            string sent = "";
            field.Submitted += text => sent += text;
            Compose("에"u8);
            Press(SDL_Keycode.SDLK_HOME, isRepeated: false);
            Compose(""u8);
            Enter("에"u8);
            Press(SDL_Keycode.SDLK_RETURN, isRepeated: true);
            Press(SDL_Keycode.SDLK_RETURN, isRepeated: true);
            Enter("?"u8);
            Go();
            Assert.Equal(("!네에안녕 하세요", "?!네에안녕 하세요"), (sent, field.Value));
        }

        loop.End();

        void Go()
        {
            for (int i = 0; i < 4; i++)
            {
                Assert.True(window.Step(loop));
            }
        }

        // The texts lie in the program itself, so they stay where they are.
        static void Compose(ReadOnlySpan<byte> text)
        {
            fixed (byte* start = text)
            {
                Push(
                    new SDL_Event
                    {
                        edit = new SDL_TextEditingEvent { type = SDL_EventType.SDL_EVENT_TEXT_EDITING, text = start },
                    }
                );
            }
        }

        static void Enter(ReadOnlySpan<byte> text)
        {
            fixed (byte* start = text)
            {
                Push(
                    new SDL_Event
                    {
                        text = new SDL_TextInputEvent { type = SDL_EventType.SDL_EVENT_TEXT_INPUT, text = start },
                    }
                );
            }
        }

        static void Press(SDL_Keycode key, bool isRepeated) =>
            Push(
                new SDL_Event
                {
                    key = new SDL_KeyboardEvent
                    {
                        type = SDL_EventType.SDL_EVENT_KEY_DOWN,
                        key = key,
                        down = true,
                        repeat = isRepeated,
                    },
                }
            );

        static void Push(SDL_Event e) => Assert.True(SDL3.SDL_PushEvent(&e));
    }

    [Fact]
    public unsafe void The_game_goes_on_while_the_system_keeps_the_program_busy_with_moving_its_window()
    {
        SDL3.SDL_SetHint(SDL3.SDL_HINT_VIDEO_DRIVER, "dummy");
        Framework.ShutDownComponents();
        using var window = new GameWindow("Test", 300, 500);
        var loop = new GameLoop(static () => { });
        Assert.True(window.Step(loop));
        long frame = Clock.Frame;
        var asked = new SDL_Event
        {
            window = new SDL_WindowEvent { type = SDL_EventType.SDL_EVENT_WINDOW_EXPOSED, data1 = 1 },
        };
        Assert.True(SDL3.SDL_PushEvent(&asked));
        Assert.Equal(frame + 1, Clock.Frame);
        loop.End();
    }

    private static SKColor Seen(Sprite sprite)
    {
        using var surface = Display.CreateSurface(100, 75);
        sprite.Draw(surface.Canvas, 0, 0);
        using var picture = surface.Snapshot();
        using var pixels = picture.ToRasterImage(true).PeekPixels();
        return pixels.GetPixelColor(50, 30);
    }
}
