using static Vantry.Engine.Colors;
using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;

namespace Vantry.Game;

// Backgrounds with buildings.
public static partial class SocialPlaces
{
    private const int c_Cat = 9;
    private const float c_BoathouseDeck = 230;
    private const float c_PostDeck = 174;

    /// <summary>The boathouse of a club, in the colour of its badge.</summary>
    public static Backdrop Boathouse(SKColor color) =>
        new($"Boathouse {color}", s_Deck, (canvas, rect) => PaintBoathouse(canvas, rect, color)) { Foreground = Planks(c_BoathouseDeck) };

    /// <summary>A post office with pigeonholes from wall to wall.</summary>
    public static Backdrop PostOffice =>
        new(
            "PostOffice",
            s_Deck,
            static (canvas, rect) =>
            {
                const float hole = 92;
                const float deck = c_PostDeck;
                float x = rect.MidX;
                float foot = rect.Height - deck;
                var wood = Rgb(0xC98A5A);
                canvas.DrawRect(rect, VerticalGradient(rect, wood.Lighten(0.16f), wood.Darken(0.08f)));
                int columns = (int)(rect.Width / 2 / hole) + 2;
                for (float y = foot - 24 - hole * 0.8f; y > -hole; y -= hole * 0.8f)
                {
                    for (int i = -columns; i < columns; i++)
                    {
                        float left = x + i * hole + 5;
                        float height = hole * 0.8f - 10;
                        int row = (int)((foot - y) / hole);
                        int kind = i == 2 && row == 3 ? c_Cat : Math.Abs(i * 5 + row * 3 + i * row) % 6;
                        canvas.DrawRoundRect(
                            left,
                            y,
                            hole - 10,
                            height,
                            7,
                            7,
                            VerticalGradient(SKRect.Create(left, y, 1, height), wood.Darken(0.62f), wood.Darken(0.4f))
                        );
                        canvas.DrawTurned(left + hole / 2 - 5, y + height, 0, () => Post(canvas, kind));
                        canvas.DrawRoundRect(left, y, hole - 10, height, 7, 7, Line(wood.Darken(0.45f), 2.4f));
                        canvas.DrawLine(
                            left + 4,
                            y + height + 3,
                            left + hole - 14,
                            y + height + 3,
                            Line(wood.Lighten(0.5f).Fade(0.8f), 2.6f)
                        );
                    }
                }

                canvas.DrawCircle(x, 40, 430, RadialGradient(x, 40, 430, Lamp.Lighten(0.5f).Fade(0.62f), Lamp.Fade(0)));
                Deck(canvas, rect, foot);
                canvas.DrawShaded(Oval(x, rect.Height - deck * 0.42f, 300, 46), Stop.Lighten(0.12f), 2.6f, 4);
                canvas.DrawOval(x, rect.Height - deck * 0.42f, 270, 38, Line(Cream, 5));
            }
        )
        {
            Foreground = Planks(c_PostDeck),
        };

    // The content of a pigeonhole; two of the kinds are empty.
    private static void Post(SKCanvas canvas, int kind)
    {
        switch (kind)
        {
            case 0 or 3:
                for (int i = 0; i < 3 + kind % 2; i++)
                {
                    float x = i * 12 - 32;
                    canvas.DrawShaded(
                        RoundedPolygon(2, x, -2, x + 4, -44 + i % 2 * 7, x + 11, -43 + i % 2 * 7, x + 7, -2),
                        s_FlagColors[(i + kind) % 5].Lighten(0.55f),
                        1.6f,
                        1
                    );
                }

                break;
            case 1:
                canvas.DrawShaded(Box(-26, -36, 52, 34, 4), Rgb(0xE2B27A), 2, 3);
                canvas.DrawLine(0, -35, 0, -3, Line(Buy, 5));
                canvas.DrawLine(-24, -20, 24, -20, Line(Buy, 5));
                break;
            case 2:
                for (int i = 0; i < 3; i++)
                {
                    canvas.DrawShaded(Box(i % 2 * 5 - 29, -12 - i * 10, 52, 9, 2), i == 1 ? Cream : White, 1.8f, 1);
                }

                canvas.DrawShaded(Oval(0, -30, 5, 4), Stop, 1.6f, 1);
                break;
            case c_Cat:
                var fur = Rgb(0xF6B26A);
                canvas.DrawShaded(OvalUnion(0, -12, 25, 12, 15, -22, 13, 12), fur, 2, 3);
                foreach (int x in (int[])[10, 20])
                {
                    canvas.DrawShaded(RoundedPolygon(2, x - 4, -31, x, -40, x + 4, -31), fur, 1.8f, 0);
                    canvas.DrawArc(new SKRect(x - 3, -25, x + 4, -19), 20, 140, useCenter: false, Line(Ink, 2));
                }

                break;
        }
    }

    private static void PaintBoathouse(SKCanvas canvas, SKRect rect, SKColor color)
    {
        const float deck = c_BoathouseDeck;
        float x = rect.MidX;
        float foot = rect.Height - deck;
        var wall = color.Lighten(0.66f).BlendRgb(Cream, 0.4f);
        canvas.DrawRect(rect, VerticalGradient(rect, wall.Lighten(0.2f), wall));
        for (float at = x % 62 - 62; at < rect.Right; at += 62)
        {
            canvas.DrawLine(at, 0, at, foot, Line(wall.Darken(0.14f), 3));
            canvas.DrawLine(at + 3, 0, at + 3, foot, Line(White.Fade(0.5f), 2));
        }

        // The gate of the boathouse is open to the water.
        using var gate = Shape(b =>
        {
            b.MoveTo(x - 206, foot + 6);
            b.LineTo(x - 206, foot - 200);
            b.CubicTo(x - 200, foot - 352, x + 200, foot - 352, x + 206, foot - 200);
            b.LineTo(x + 206, foot + 6);
            b.Close();
        });
        canvas.Save();
        canvas.ClipPath(gate, SKClipOperation.Intersect, antialias: true);
        var view = new SKRect(x - 210, foot - 330, x + 210, foot + 10);
        canvas.DrawRect(view, VerticalGradient(view, Rgb(0x8AD6E6), Rgb(0xFDF6DA)));
        canvas.DrawCircle(x - 120, foot - 300, 200, RadialGradient(x - 120, foot - 300, 200, White, White.Fade(0)));
        canvas.DrawRect(x - 210, foot - 104, 420, 120, VerticalGradient(SKRect.Create(x, foot - 104, 1, 120), Sea.Lighten(0.4f), Sea));
        Ripples(canvas, new SKRect(x - 210, foot - 92, x + 210, foot), isNight: false, 14);
        Isle(canvas, x - 112, foot - 92, 0.6f, "Thing/Lighthouse", "Thing/FirTree");
        Isle(canvas, x + 124, foot - 96, 0.5f, "Thing/Cottage", "Thing/PinkTree");
        canvas.Restore();
        canvas.DrawPath(gate, Line(Wood.Darken(0.55f), 25));
        canvas.DrawPath(gate, Line(Wood.Lighten(0.12f), 18));
        canvas.DrawPath(gate, Line(Wood.Lighten(0.42f), 4));
        foreach (int side in (int[])[-1, 1])
        {
            // An oar and a shelf with cups.
            float oar = x + side * 246;
            canvas.DrawTurned(
                oar,
                foot - 130,
                side * 4,
                () =>
                {
                    canvas.DrawShaded(Box(-4, -150, 8, 270, 4), Wood.Lighten(0.3f), 2.4f, 2);
                    canvas.DrawShaded(RoundedPolygon(10, -17, -154, -13, -226, 13, -226, 17, -154), color, 2.6f, 4);
                    canvas.DrawLine(-13, -196, 13, -196, Line(White.Fade(0.85f), 9));
                }
            );
            for (int row = 0; row < 2; row++)
            {
                float left = x + side * 322 - 52;
                float y = foot - 138 - row * 118;
                for (int i = 0; i < 2; i++)
                {
                    Cup(canvas, left + 28 + i * 48, y, 0.9f + (i + row) % 2 * 0.25f, row == 0 ? Gold : Stone);
                }

                canvas.DrawShaded(Box(left - 6, y, 116, 13, 5), Wood, 2.4f, 3);
            }
        }

        Deck(canvas, rect, foot);
        canvas.DrawShaded(Oval(x, rect.Height - deck * 0.5f, 330, 60), color, 2.8f, 4);
        canvas.DrawOval(x, rect.Height - deck * 0.5f, 300, 51, Line(Cream, 6));
        Flags(canvas, rect, 100, 70);
        canvas.DrawPath(
            RoundedPolygon(1, x - 180, foot, x + 190, foot, x + 330, rect.Height, x - 90, rect.Height),
            VerticalGradient(SKRect.Create(x, foot, 1, deck), White.Fade(0.32f), White.Fade(0))
        );
    }

    private static void Cup(SKCanvas canvas, float x, float foot, float size, SKColor color) =>
        canvas.DrawTurned(
            x,
            foot,
            0,
            () =>
            {
                canvas.Scale(size);
                canvas.DrawOval(0, -34, 20, 10, Line(color.Darken(0.5f), 7));
                canvas.DrawOval(0, -34, 20, 10, Line(color, 3.4f));
                canvas.DrawShaded(Box(-11, -8, 22, 8, 3), Wood.Darken(0.2f), 2, 1);
                canvas.DrawShaded(Box(-3, -22, 6, 16, 2), color, 2, 1);
                canvas.DrawShaded(RoundedPolygon(8, -15, -50, 15, -50, 12, -24, 0, -17, -12, -24), color, 2, 3);
                canvas.DrawPath(Star(0, -36, 7), Fill(White.Fade(0.8f)));
            }
        );
}
