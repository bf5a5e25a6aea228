using static Vantry.Engine.Colors;
using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;

namespace Vantry.Game;

/// <summary>
/// The backgrounds of social forms. All positions are relative to the middle, so that a wide window only shows more of them.
/// </summary>
public static partial class SocialPlaces
{
    // The colours at the lower edge of the backgrounds, which continue beside the sheet.
    private static readonly SKColor s_Sea = SeaDeep.BlendRgb(Sea, 0.45f);
    private static readonly SKColor s_NightSea = Rgb(0x3D4391);
    private static readonly SKColor s_Deck = Wood.Lighten(0.12f);
    private static readonly SKColor s_Pink = Rgb(0xFF9EC0);

    // The heights of the decks above the lower edge.
    private const float c_JettyDeck = 190;
    private const float c_PorchDeck = 200;

    private static readonly SKColor[] s_FlagColors = [Stop, Buy, Title, Calm, s_Pink];

    /// <summary>The sky around the friendship tree.</summary>
    public static Backdrop Sky =>
        new(
            "FriendTree",
            Rgb(0xFFEDE0),
            static (canvas, rect) =>
            {
                float x = rect.MidX;
                float h = rect.Height;
                canvas.DrawRect(rect, VerticalGradient(rect, Rgb(0x63B4EC), Rgb(0x9AD8F6), Rgb(0xD6F0FB), Rgb(0xFFEDE0)));
                canvas.DrawCircle(x - 250, 60, 460, RadialGradient(x - 250, 60, 460, White.Fade(0.75f), White.Fade(0)));
                foreach (
                    var (picture, dx, y, size) in ((string, float, float, float)[])
                        [
                            ("bank1", -240, 0.62f, 1.3f),
                            ("bank0", 300, 0.74f, 1.4f),
                            ("neighbour0", -292, 0.44f, 0.9f),
                            ("neighbour1", 310, 0.3f, 0.8f),
                            ("puff1", -330, 0.83f, 1),
                            ("puff0", 330, 0.93f, 1.15f),
                            ("puff2", -120, 1.02f, 1.1f),
                            ("bank2", -700, 0.7f, 1.5f),
                            ("bank1", 760, 0.66f, 1.5f),
                            ("neighbour2", -640, 0.36f, 1),
                            ("neighbour0", 690, 0.46f, 1.1f),
                            ("puff0", -760, 0.9f, 1.3f),
                            ("puff2", 800, 0.92f, 1.3f),
                        ]
                )
                {
                    Sprites.Get("Sky/" + picture).Draw(canvas, x + dx, h * y, size);
                }
            }
        );

    /// <summary>A jetty, with islands in the distance.</summary>
    public static Backdrop Jetty =>
        new(
            "Jetty",
            s_Deck,
            static (canvas, rect) =>
            {
                float x = rect.MidX;
                float h = rect.Height;
                float shore = h - 322;
                Water(canvas, rect, shore, isNight: false);
                Isle(canvas, x - 262, shore + 42, 0.78f, "Thing/Lighthouse", "Thing/FirTree");
                Isle(canvas, x + 236, shore + 34, 0.82f, "Thing/Mill", "Thing/PinkTree");
                Isle(canvas, x - 640, shore + 40, 0.9f, "Thing/Cottage", "Thing/AppleTree");
                Isle(canvas, x + 650, shore + 44, 0.9f, "Thing/BirdHouse", "Thing/PinkTree");
                Sprites.Get("Thing/Boat").Draw(canvas, x + 20, shore + 62, 0.62f);
                Deck(canvas, rect, h - c_JettyDeck);
                Flags(canvas, rect, 104, 62);
            }
        )
        {
            Foreground = Planks(c_JettyDeck),
        };

    /// <summary>Open water between islands, for the market.</summary>
    public static Backdrop Harbour =>
        new(
            "Harbour",
            s_Sea,
            static (canvas, rect) =>
            {
                float x = rect.MidX;
                float shore = rect.Height - 420;
                Water(canvas, rect, shore, isNight: false);
                Isle(canvas, x - 276, shore + 36, 0.7f, "Thing/Cottage", "Thing/PinkTree");
                Isle(canvas, x + 284, shore + 28, 0.66f, "Thing/Mill", "Thing/AppleTree");
                Isle(canvas, x - 650, shore + 40, 0.8f, "Thing/Lighthouse", "Thing/FirTree");
                Isle(canvas, x + 660, shore + 40, 0.8f, "Thing/BirdHouse", "Thing/PinkTree");
                Sprites.Get("Thing/SeaRock").Draw(canvas, x - 320, rect.Height - 150, 1.3f);
                Sprites.Get("Thing/Boat").Draw(canvas, x - 130, shore + 50, 0.5f);
                Flags(canvas, rect, 84, 40);
            }
        )
        {
            Foreground = Foregrounds.Water,
        };

    /// <summary>The same water after sunset, for the chat.</summary>
    public static Backdrop Bay =>
        new(
            "Bay",
            s_NightSea,
            static (canvas, rect) =>
            {
                float x = rect.MidX;
                float shore = rect.Height - 150;
                Water(canvas, rect, shore, isNight: true);
                Isle(canvas, x - 268, shore + 26, 0.5f, "Thing/Cottage", "Thing/FirTree", isNight: true);
                Isle(canvas, x + 270, shore + 24, 0.52f, "Thing/Lighthouse", "Thing/FirTree", isNight: true);
                Isle(canvas, x + 40, shore + 8, 0.3f, "Thing/Cottage", "Thing/AppleTree", isNight: true);
                Isle(canvas, x - 620, shore + 26, 0.7f, "Thing/Mill", "Thing/FirTree", isNight: true);
                Isle(canvas, x + 640, shore + 26, 0.7f, "Thing/Cottage", "Thing/PinkTree", isNight: true);
                // Paper lanterns in the sky.
                foreach (
                    var (dx, y, size) in ((float, float, float)[])
                        [(-120, 60, 0.9f), (190, 62, 1.1f), (-20, 84, 1.2f), (330, 88, 1.2f), (-340, 86, 1.1f)]
                )
                {
                    float at = shore + y * 0.6f;
                    canvas.DrawCircle(x + dx, at, 40 * size, RadialGradient(x + dx, at, 40 * size, Lamp.Fade(0.75f), Lamp.Fade(0)));
                    canvas.DrawOval(x + dx, at + 17 * size, 16 * size, 4 * size, Fill(Lamp.Fade(0.5f)));
                    canvas.DrawShaded(Box(x + dx - 10 * size, at - 11 * size, 20 * size, 22 * size, 6 * size), Lamp.Lighten(0.2f), 2, 3);
                }
            }
        )
        {
            Foreground = Foregrounds.Water,
        };

    /// <summary>A table above the bay, with a teapot.</summary>
    public static Backdrop Porch =>
        new(
            "Porch",
            s_Deck.BlendRgb(Dusk, 0.12f),
            static (canvas, rect) =>
            {
                const float deck = c_PorchDeck;
                float x = rect.MidX;
                float foot = rect.Height - deck;
                float shore = foot - 96;
                Water(canvas, rect, shore, isNight: true);
                Isle(canvas, x - 266, shore + 30, 0.6f, "Thing/Cottage", "Thing/PinkTree", isNight: true);
                Isle(canvas, x + 262, shore + 26, 0.56f, "Thing/Mill", "Thing/FirTree", isNight: true);
                Deck(canvas, rect, foot);
                canvas.DrawRect(
                    rect.Left,
                    foot - 10,
                    rect.Width,
                    deck + 10,
                    VerticalGradient(SKRect.Create(0, foot, 1, deck), Dusk.Fade(0.34f), Dusk.Fade(0.12f))
                );
                int lamps = Math.Max(7, (int)(rect.Width / 2 / 62) + 1);
                for (int i = -lamps; i <= lamps; i++)
                {
                    // Lamps on strings that hang from post to post, twelve on each.
                    int fromMiddle = (Math.Abs(i) + 6) % 12 - 6;
                    float at = x + i * 62;
                    float y = 132 + 40 * (1 - fromMiddle * fromMiddle / 36f);
                    canvas.DrawCircle(at, y, 46, RadialGradient(at, y, 46, Lamp.Fade(0.75f), Lamp.Fade(0)));
                    canvas.DrawShaded(Oval(at, y, 9, 11), Lamp.Lighten(0.35f), 2, 2);
                }

                canvas.DrawCircle(x, foot + 20, 300, RadialGradient(x, foot + 20, 300, Lamp.Fade(0.4f), Lamp.Fade(0)));
                canvas.DrawOval(x + 8, foot + 128, 92, 15, Fill(Plum.Fade(0.28f)));
                canvas.DrawShaded(
                    RoundedPolygon(8, x - 12, foot + 30, x + 12, foot + 30, x + 42, foot + 130, x - 42, foot + 130),
                    Wood.Darken(0.1f),
                    3,
                    4
                );
                canvas.DrawShaded(Oval(x, foot + 36, 98, 24), Cream, 3, 5);
                canvas.DrawOval(x, foot + 34, 80, 17, Line(s_Pink, 4));
                canvas.DrawOval(x + 26, foot + 2, 18, 16, Line(Stop.Darken(0.55f), 12));
                canvas.DrawOval(x + 26, foot + 2, 18, 16, Line(Stop, 6));
                canvas.DrawShaded(
                    RoundedPolygon(6, x - 20, foot + 14, x - 54, foot - 14, x - 46, foot - 20, x - 18, foot - 8),
                    Stop,
                    2.6f,
                    3
                );
                canvas.DrawShaded(Oval(x, foot + 3, 31, 27), Stop, 3, 5);
                canvas.DrawShaded(Oval(x, foot - 21, 17, 6), Stop.Lighten(0.16f), 2.6f, 2);
                canvas.DrawShaded(Oval(x, foot - 30, 6, 6), Gold, 2.4f, 1);
                foreach (int side in (int[])[-1, 1])
                {
                    canvas.DrawShaded(
                        RoundedPolygon(
                            6,
                            x + side * 66 - 14,
                            foot + 20,
                            x + side * 66 + 14,
                            foot + 20,
                            x + side * 66 + 9,
                            foot + 41,
                            x + side * 66 - 9,
                            foot + 41
                        ),
                        White,
                        2.4f,
                        3
                    );
                    canvas.DrawOval(x + side * 66, foot + 21, 11, 3, Fill(Wood));
                }
            }
        )
        {
            Foreground = Planks(c_PorchDeck),
        };

    /// <summary>The lanes of the regatta, from the start on the left to the finish.</summary>
    public static Backdrop Course =>
        new(
            "Course",
            s_Sea,
            static (canvas, rect) =>
            {
                const float lane = 76;
                float x = rect.MidX;
                float top = rect.Height - 380;
                Water(canvas, rect, top - 14, isNight: false);
                Isle(canvas, x - 250, top + 8, 0.62f, "Thing/Cottage", "Thing/PinkTree");
                Isle(canvas, x + 20, top, 0.5f, "Thing/BirdHouse", "Thing/FirTree");
                Isle(canvas, x - 660, top + 8, 0.7f, "Thing/Mill", "Thing/AppleTree");
                Isle(canvas, x + 680, top + 8, 0.7f, "Thing/Lighthouse", "Thing/FirTree");
                for (int i = 0; i < 5; i++)
                {
                    float y = top + 16 + i * lane;
                    canvas.DrawLine(rect.Left, y, rect.Right, y, Line(White.Fade(0.5f), 2.4f));
                    for (float at = x % 46 - 46; at < rect.Right + 20; at += 46)
                    {
                        canvas.DrawOval(at, y + 5, 13, 3.4f, Fill(SeaDeep.Fade(0.4f)));
                        canvas.DrawShaded(Box(at - 11, y - 6, 22, 12, 6), (int)MathF.Round((at - x) / 46) % 2 == 0 ? Stop : White, 1.8f, 2);
                    }
                }

                // The finish, which stands in the water.
                float right = x + 318;
                float pole = top + 84;
                for (int i = 0; i < 21; i++)
                {
                    for (int k = 0; k < 2; k++)
                    {
                        canvas.DrawRect(
                            right - 12 + k * 12,
                            top + 16 + i * 16,
                            12,
                            16,
                            Fill((i + k) % 2 == 0 ? White.Fade(0.85f) : Plum.Fade(0.5f))
                        );
                    }
                }

                canvas.DrawShaded(Box(right - 5, pole - 104, 10, 128, 4), Wood.Lighten(0.2f), 2.4f, 2);
                canvas.DrawShaded(
                    RoundedPolygon(
                        5,
                        right - 4,
                        pole - 102,
                        right - 104,
                        pole - 92,
                        right - 92,
                        pole - 72,
                        right - 104,
                        pole - 48,
                        right - 4,
                        pole - 52
                    ),
                    White,
                    2.6f,
                    3
                );
                for (int i = 0; i < 10; i++)
                {
                    if (i % 2 == i / 5 % 2)
                    {
                        canvas.DrawRect(right - 90 + i % 5 * 17, pole - 90 + i / 5 * 16, 17, 16, Fill(Plum.Fade(0.75f)));
                    }
                }

                canvas.DrawShaded(Oval(right, pole - 106, 9, 9), Gold, 2.4f, 2);
            }
        )
        {
            Foreground = Foregrounds.Water,
        };

    /// <summary>The shore of an island, with another island in the distance.</summary>
    public static Backdrop Lawn =>
        new(
            "Lawn",
            GrassB.Darken(0.1f),
            static (canvas, rect) =>
            {
                const float depth = 330;
                float x = rect.MidX;
                float shore = rect.Height - depth - 66;
                float top = rect.Height - depth;
                Water(canvas, rect, shore, isNight: false);
                Isle(canvas, x + 276, shore + 26, 0.6f, "Thing/Lighthouse", "Thing/FirTree");
                Isle(canvas, x + 30, shore + 14, 0.42f, "Thing/Mill", "Thing/PinkTree");
                Isle(canvas, x - 640, shore + 26, 0.7f, "Thing/Cottage", "Thing/PinkTree");
                SKPath Land(float rise) =>
                    Shape(b =>
                    {
                        b.MoveTo(rect.Left - 20, top + 34 - rise);
                        b.CubicTo(x - 260, top - 34 - rise, x + 130, top - 8 - rise, rect.Right + 20, top + 20 - rise);
                        b.LineTo(rect.Right + 20, rect.Bottom + 20);
                        b.LineTo(rect.Left - 20, rect.Bottom + 20);
                        b.Close();
                    });
                using var sand = Land(0);
                canvas.DrawPath(sand.Moved(0, -9), Fill(White.Fade(0.6f)));
                canvas.DrawShaded(sand, Rgb(0xF6DFA6), 0, 4);
                using var grass = Land(-20);
                canvas.DrawShaded(grass, GrassB, 3, 7);
                canvas.DrawOval(x + 60, rect.Height - depth * 0.42f, 330, 92, Fill(GrassA.Lighten(0.3f)));
                // A path of stepping stones.
                for (int i = 0; i < 8; i++)
                {
                    float t = i / 7f;
                    canvas.DrawShaded(Oval(x - 190 + t * t * 170 + i % 2 * 26, top + 76 + t * 200, 21 + t * 17, 8 + t * 7), Stone, 2, 3);
                }

                foreach (
                    var (thing, dx, y, size) in ((string, float, float, float)[])
                        [
                            ("PinkTree", -352, 26, 2),
                            ("PinkTree", 330, 34, 1.9f),
                            ("PinkTree", 232, 14, 1.4f),
                            ("Fence", 130, 22, 1.2f),
                            ("Flowers", -330, 150, 1.7f),
                            ("Bush", 344, 120, 1.7f),
                            ("Flowers", 300, 190, 1.8f),
                            ("AppleTree", -640, 60, 2.3f),
                            ("PinkTree", 640, 60, 2.3f),
                            ("Bush", -520, 150, 1.8f),
                            ("Bush", 540, 170, 1.8f),
                        ]
                )
                {
                    canvas.DrawOval(x + dx + 8, top + y + 2, 30 * size, 9 * size, Fill(GrassB.Darken(0.35f).Fade(0.3f)));
                    Sprites.Get("Thing/" + thing).Draw(canvas, x + dx, top + y, size);
                }
            }
        )
        {
            Foreground = Foregrounds.Meadow,
        };
}
