using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;

namespace Vantry.Packing;

/// <summary>The fair on the lawn: a wheel around (0, 0), its stand, and tents.</summary>
internal static class FairPictures
{
    private static readonly SKColor s_Pink = Hearts.Pink;
    private static readonly SKColor s_Lilac = Fittings.Lilac;

    private static readonly SKRect s_Area = new(-170, -200, 170, 170);

    public static Album Album =>
        Album.Of(
            "fair",
            [],
            [
                new Picture("Fair/wheel", s_Area, Wheel),
                new Picture("Fair/stand", s_Area, Stand),
                new Picture("Fair/tent", s_Area, static canvas => Tent(canvas, Stop)),
                new Picture("Fair/booth", s_Area, static canvas => Tent(canvas, Calm)),
            ]
        );

    private static void Wheel(SKCanvas canvas)
    {
        SKColor[] lamps = [Stop, Buy, Title, s_Pink, Calm, s_Lilac];
        foreach (var (width, color) in ((float, SKColor)[])[(17, Wood.Darken(0.55f)), (11, Lamp.Darken(0.04f)), (3, White.Fade(0.7f))])
        {
            canvas.DrawCircle(0, 0, 112, Line(color, width));
        }

        canvas.DrawCircle(0, 0, 74, Line(Title.Darken(0.5f), 9));
        canvas.DrawCircle(0, 0, 74, Line(Title, 5));
        for (int i = 0; i < 12; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 12);
            canvas.DrawLine(sin * 18, cos * 18, sin * 108, cos * 108, Line(Wood.Darken(0.5f), 8));
            canvas.DrawLine(sin * 18, cos * 18, sin * 108, cos * 108, Line(i % 2 == 0 ? White : s_Pink.Lighten(0.2f), 4.4f));
        }

        for (int i = 0; i < 12; i++)
        {
            // The cabins of the wheel are paper lanterns.
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 12);
            float x = sin * 122;
            float y = cos * 122;
            canvas.DrawCircle(x, y, 30, RadialGradient(x, y, 30, Lamp.Fade(0.6f), Lamp.Fade(0)));
            canvas.DrawShaded(Oval(x, y, 19, 19), lamps[i % 6].Lighten(0.08f), 2.6f, 4);
            canvas.DrawCircle(x, y, 9, Fill(Lamp.Lighten(0.55f)));
        }

        canvas.DrawShaded(Star(0, 0, 33, 0.72f, 8, 0.3f), Buy, 3, 4);
        canvas.DrawShaded(Oval(0, 0, 13, 13), White, 2.4f, 2);
    }

    private static void Stand(SKCanvas canvas)
    {
        canvas.DrawOval(6, 158, 124, 12, Fill(Plum.Fade(0.2f)));
        foreach (int side in (int[])[-1, 1])
        {
            canvas.DrawShaded(
                RoundedPolygon(4, side * 4 - 7, -4, side * 4 + 7, -4, side * 88 + 11, 150, side * 88 - 11, 150),
                Wood.Lighten(0.12f),
                3,
                4
            );
            for (int i = 1; i < 5; i++)
            {
                canvas.DrawCircle(side * (4 + i * 17), i * 31, 5, Fill(i % 2 == 0 ? Buy : White));
            }
        }

        canvas.DrawShaded(Box(-118, 140, 236, 21, 8), Title, 3, 4);
        for (int i = 0; i < 11; i++)
        {
            canvas.DrawShaded(
                Star(-100 + i * 20, 138, 9, 0.6f, 5, 0.5f),
                i % 3 == 0 ? White
                    : i % 3 == 1 ? s_Pink
                    : Buy,
                1.8f,
                1
            );
        }
    }

    private static void Tent(SKCanvas canvas, SKColor color)
    {
        canvas.DrawOval(8, 2, 116, 14, Fill(Plum.Fade(0.2f)));
        for (int i = 0; i < 7; i++)
        {
            float left = -91 + i * 26;
            canvas.DrawShaded(Box(left, -70, 26, 72, 2), i % 2 == 0 ? color.Lighten(0.1f) : Cream, 2.2f, 2);
        }

        canvas.DrawPath(RoundedPolygon(4, -22, 2, -4, -68, 4, -68, 22, 2), Fill(Plum.Fade(0.72f)));
        canvas.DrawShaded(RoundedPolygon(3, -30, 2, -5, -68, -18, -68, -44, 2), color, 2.2f, 2);
        canvas.DrawShaded(RoundedPolygon(3, 30, 2, 5, -68, 18, -68, 44, 2), color, 2.2f, 2);
        for (int i = 0; i < 7; i++)
        {
            float left = -105 + i * 30;
            float right = left + 30;
            canvas.DrawShaded(
                Shape(b =>
                {
                    b.MoveTo(left * 0.06f, -152);
                    b.QuadTo(left * 0.42f, -104, left, -72);
                    b.CubicTo(left, -54, right, -54, right, -72);
                    b.QuadTo(right * 0.42f, -104, right * 0.06f, -152);
                    b.Close();
                }),
                i % 2 == 0 ? Cream : color,
                2.4f,
                3
            );
        }

        canvas.DrawLine(0, -150, 0, -184, Line(Wood.Darken(0.4f), 6));
        canvas.DrawShaded(RoundedPolygon(3, 1, -186, 38, -176, 1, -164), Buy, 2.4f, 2);
        canvas.DrawShaded(Oval(0, -153, 7, 7), Gold, 2.4f, 2);
    }
}
