using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;
using static Vantry.Packing.Fittings;

namespace Vantry.Packing;

/// <summary>Parts of the figures that hand out rewards: a washing line, a covered dish, and buns in a steamer. PrizeFigures animates them.</summary>
internal static class PrizeParts
{
    private const float c_Density = 1.4f;

    private static readonly SKRect s_Area = new(-330, -330, 330, 330);
    private static readonly SKColor s_Bamboo = Colors.Rgb(0xEBC07E);
    private static readonly SKColor s_Silver = Colors.Rgb(0xC3CDE0);
    private static readonly SKColor s_Bun = Colors.Rgb(0xFFF8EC);
    private static readonly SKColor[] s_BagColors = [Coral, Gold, Blue, Green.Lighten(0.1f)];

    private static readonly Dictionary<string, Action<SKCanvas>> s_Parts = new()
    {
        ["SignIn/Day/light"] = static canvas => Shine(canvas, 150),
        ["SignIn/Day/pegs"] = Pegs,
        ["Event/Dish/shadow"] = static canvas => canvas.DrawOval(8, 0, 118, 14, Fill(Plum.Fade(0.22f))),
        ["Event/Dish/plate"] = Plate,
        ["Event/Dish/crumbs"] = Crumbs,
        ["Event/Dish/light"] = static canvas => Shine(canvas, 130),
        ["Event/Dish/cover"] = Cover,
        ["FirstPack/Buns/shadow"] = static canvas => canvas.DrawOval(8, 0, 190, 22, Fill(Plum.Fade(0.24f))),
        ["FirstPack/Buns/light"] = static canvas => Shine(canvas, 230),
        ["FirstPack/Buns/low"] = static canvas => Tier(canvas, 164, Coral),
        ["FirstPack/Buns/middle"] = static canvas => Tier(canvas, 156, Blue),
        ["FirstPack/Buns/high"] = static canvas => Tier(canvas, 148, Lilac),
        ["FirstPack/Buns/buns"] = static canvas =>
        {
            canvas.DrawScaled(-72, 0, 0.92f, static bun => Bun(bun, 0));
            canvas.DrawScaled(74, 0, 0.92f, static bun => Bun(bun, 2));
            canvas.DrawScaled(0, 6, 1.1f, static bun => Bun(bun, 1));
        },
        ["FirstPack/Buns/steam1"] = static canvas => Steam(canvas, 1),
        ["FirstPack/Buns/steam2"] = static canvas => Steam(canvas, -1),
        ["FirstPack/Buns/lid"] = static canvas => Lid(canvas, 154),
        ["FirstPack/Bun/light"] = static canvas => Shine(canvas, 120),
        ["FirstPack/Bun/tray"] = static canvas => Tier(canvas, 84, Coral),
        ["FirstPack/Bun/bun"] = static canvas => Bun(canvas, 1),
        ["FirstPack/Bun/lid"] = static canvas => Lid(canvas, 80),
    };

    public static Album Album =>
        Album.Of(
            "prizes",
            [],
            [
                .. s_Parts.Select(static each => new Picture(each.Key, s_Area, each.Value, c_Density)),
                .. s_BagColors.Select(
                    static (color, i) => new Picture($"SignIn/Day/{i + 1}/bag", s_Area, canvas => Bag(canvas, color), c_Density)
                ),
                .. GemDrum.Parts.Select(static part => new Picture($"Event/Drum/{part.Key}", s_Area, part.Value, c_Density)),
            ]
        );

    private static void Shine(SKCanvas canvas, float r) =>
        canvas.DrawCircle(0, 0, r, RadialGradient(0, 0, r, White, Colors.Rgb(0xFFF0BE).Fade(0.75f), Colors.Rgb(0xFFF0BE).Fade(0)));

    private static void Pegs(SKCanvas canvas)
    {
        foreach (int side in (int[])[-1, 1])
        {
            canvas.DrawTurned(
                side * 62,
                0,
                side * 4,
                () =>
                {
                    canvas.DrawShaded(RoundedPolygon(3, -7, -24, 7, -24, 5, 22, -5, 22), Wood.Lighten(0.34f), 2.4f, 3);
                    canvas.DrawLine(-6, -3, 6, -3, Line(Stone.Darken(0.3f), 3.4f));
                }
            );
        }
    }

    /// <summary>A full pillowcase that hangs by its corners.</summary>
    private static void Bag(SKCanvas canvas, SKColor color)
    {
        using var cloth = RoundedPolygon(22, -84, -4, 0, 12, 84, -4, 96, 120, 88, 206, -88, 206, -96, 120);
        canvas.DrawShaded(cloth, color, 3, 7);
        canvas.Save();
        canvas.ClipPath(cloth, SKClipOperation.Intersect, antialias: true);
        for (int i = -4; i <= 4; i++)
        {
            canvas.DrawPath(RoundedPolygon(1, i * 24 - 5, -10, i * 24 + 5, -10, i * 27 + 5, 220, i * 27 - 5, 220), Fill(White.Fade(0.26f)));
        }

        canvas.DrawPath(
            Shape(static b =>
            {
                b.MoveTo(-66, 6);
                b.QuadTo(-58, 40, -74, 74);
                b.MoveTo(66, 6);
                b.QuadTo(58, 40, 74, 74);
            }),
            Line(color.Darken(0.16f), 5)
        );
        canvas.Restore();
        canvas.DrawShaded(Box(-74, 54, 148, 132, 22), Cream, 2.2f, 3);
    }

    private static void Plate(SKCanvas canvas)
    {
        canvas.DrawShaded(Oval(0, 0, 124, 20), White, 3, 5);
        canvas.DrawOval(0, -3, 98, 12, Fill(Blue.Lighten(0.6f)));
        canvas.DrawOval(0, -3, 98, 12, Line(Blue.Lighten(0.2f), 3));
    }

    /// <summary>The crumbs that are left of a bun.</summary>
    private static void Crumbs(SKCanvas canvas)
    {
        foreach (var (x, y, r) in ((float, float, float)[])[(-44, -6, 6), (-22, 0, 4), (8, -8, 7), (34, -1, 5), (52, -7, 3.4f)])
        {
            canvas.DrawShaded(Oval(x, y, r, r * 0.8f), s_Bamboo, 1.8f, 2);
        }

        canvas.DrawTurned(
            92,
            -6,
            -16,
            () => canvas.DrawShaded(RoundedPolygon(6, -30, -34, 22, -26, 30, 6, -24, 10), Coral.Lighten(0.2f), 2.4f, 4)
        );
    }

    private static void Cover(SKCanvas canvas)
    {
        using var dome = Arch(98, 116, 0.62f);
        canvas.DrawShaded(dome, s_Silver, 3.2f, 8);
        canvas.Save();
        canvas.ClipPath(dome, SKClipOperation.Intersect, antialias: true);
        canvas.DrawPath(RoundedPolygon(20, -70, -14, -52, -94, -26, -104, -42, -14), Fill(White.Fade(0.75f)));
        canvas.DrawOval(46, -10, 44, 30, Fill(Pink.Fade(0.36f)));
        canvas.Restore();
        canvas.DrawShaded(Box(-108, -14, 216, 18, 8), s_Silver.Lighten(0.25f), 3, 4);
        canvas.DrawShaded(Oval(0, -124, 15, 14), Gold, 2.8f, 4);
    }

    /// <summary>A tier of the steamer. It stands on its foot, and the next tier stands in it.</summary>
    private static void Tier(SKCanvas canvas, float half, SKColor ribbon)
    {
        float height = half * 0.42f;
        canvas.DrawTurnedBody(s_Bamboo, 0.13f, 0, half, height, half);
        for (float x = -half + 9; x < half - 4; x += 17)
        {
            float drop = half * 0.13f * MathF.Sqrt(1 - x * x / (half * half));
            canvas.DrawLine(x, drop - 5, x, drop - height + 9, Line(s_Bamboo.Darken(0.16f), 2.6f));
        }

        canvas.DrawArc(
            new SKRect(-half, -height * 0.5f - half * 0.13f, half, -height * 0.5f + half * 0.13f),
            4,
            172,
            useCenter: false,
            Line(ribbon.Darken(0.5f), 17)
        );
        canvas.DrawArc(
            new SKRect(-half, -height * 0.5f - half * 0.13f, half, -height * 0.5f + half * 0.13f),
            4,
            172,
            useCenter: false,
            Line(ribbon, 12)
        );
        canvas.DrawOpening(height, half, 0.13f, s_Bamboo.Lighten(0.25f), Wood.Darken(0.1f), 8);
    }

    private static void Lid(SKCanvas canvas, float half)
    {
        canvas.DrawTurnedBody(
            s_Bamboo.Lighten(0.12f),
            0.13f,
            0,
            half,
            half * 0.12f,
            half,
            half * 0.3f,
            half * 0.78f,
            half * 0.42f,
            half * 0.3f
        );
        foreach (float part in (float[])[0.25f, 0.6f])
        {
            canvas.DrawArc(
                new SKRect(
                    -half * (1 - part * 0.3f),
                    -half * part * 0.5f - half * 0.12f,
                    half * (1 - part * 0.3f),
                    -half * part * 0.5f + half * 0.12f
                ),
                8,
                164,
                useCenter: false,
                Line(s_Bamboo.Darken(0.2f), 3)
            );
        }

        canvas.DrawShaded(Box(-half * 0.12f, -half * 0.58f, half * 0.24f, half * 0.18f, half * 0.07f), Coral, 2.6f, 3);
    }

    private static void Bun(SKCanvas canvas, int mood)
    {
        canvas.DrawShaded(OvalUnion(0, -30, 52, 34, 0, -44, 38, 30), s_Bun, 2.8f, 7);
        for (int i = -2; i <= 2; i++)
        {
            canvas.DrawPath(
                Shape(b =>
                {
                    b.MoveTo(i * 5, -72);
                    b.QuadTo(i * 12, -64, i * 15, -52 - Math.Abs(i) * -3);
                }),
                Line(s_Bun.Darken(0.2f), 3.4f)
            );
        }

        foreach (int side in (int[])[-1, 1])
        {
            if (mood == 1)
            {
                canvas.DrawOval(side * 16, -32, 4.6f, 6, Fill(Ink));
                canvas.DrawCircle(side * 16 - 1.4f, -34, 1.8f, Fill(White));
            }
            else
            {
                canvas.Arc(side * 15, mood == 0 ? -35 : -29, 6, mood == 0 ? 20 : 200, 140, Ink, 3.2f);
            }

            canvas.DrawOval(side * 29, -22, 8, 5, Fill(Coral.Fade(0.4f)));
        }

        canvas.Arc(0, -28, 6, 20, 140, Ink, 3);
    }

    private static void Steam(SKCanvas canvas, int side)
    {
        void Way(SKPathBuilder b)
        {
            b.MoveTo(0, 0);
            b.CubicTo(side * 34, -26, side * -30, -56, side * 8, -92);
        }

        using var curl = Shape(Way);
        using var soft = Line(White.Fade(0.5f), 26).Clone();
        using var blur = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 6);
        soft.MaskFilter = blur;
        canvas.DrawPath(curl, soft);
        canvas.DrawPath(curl, Line(White.Fade(0.85f), 10));
    }
}
