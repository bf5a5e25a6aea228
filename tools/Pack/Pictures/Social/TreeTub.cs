using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;

namespace Vantry.Packing;

/// <summary>The tub of the friends' tree, and the watering can. The middle of the lawn is at (0, 0).</summary>
internal static class TreeTub
{
    private static readonly SKColor s_Pink = Hearts.Pink;
    private static readonly SKColor s_Lilac = Colors.Rgb(0xC4A0F0);

    public static void Draw(SKCanvas canvas)
    {
        const float rx = 334;
        const float ry = 62;
        const float narrow = 0.62f;
        const float depth = 168;
        // The staves. The middle ones are nearest.
        const int count = 17;
        SKPoint On(float turn, float down)
        {
            var (sin, cos) = MathF.SinCos(turn);
            float part = 1 - (1 - narrow) * down * down;
            return new SKPoint(-cos * rx * part, sin * ry * part + 14 + depth * down);
        }

        SKPath Part(float left, float right, float from, float to) =>
            Shape(b =>
            {
                b.MoveTo(On(left, from));
                for (int i = 1; i <= 8; i++)
                {
                    b.LineTo(On(left, from + (to - from) * i / 8));
                }

                b.LineTo(On(right, to));
                for (int i = 7; i >= 0; i--)
                {
                    b.LineTo(On(right, from + (to - from) * i / 8));
                }

                b.Close();
            });
        for (int pass = 0; pass < 2; pass++)
        {
            for (int i = 0; i < count; i++)
            {
                float left = MathF.PI * i / count;
                float right = MathF.PI * (i + 1) / count;
                float turn = (i + 0.5f) / count;
                SKColor Lit(SKColor color) => color.Lighten(0.24f * (1 - turn)).Darken(0.3f * turn);
                using var stave = Part(left, right, 0, 1);
                if (pass == 0)
                {
                    canvas.DrawPath(stave, Line(Wood.Darken(0.58f), 7));
                    continue;
                }

                var wood = Lit(Wood.BlendRgb(i % 2 == 0 ? Lamp : Soil, 0.18f));
                canvas.DrawPath(stave, VerticalGradient(stave.Bounds, wood.Lighten(0.1f), wood, wood.Darken(0.25f)));
                canvas.DrawPath(stave, Line(wood.Darken(0.3f), 2));
                using var hoop = Part(left, right, 0.3f, 0.52f);
                canvas.DrawPath(hoop, Fill(Lit(i % 2 == 0 ? s_Pink : Cream)));
                foreach (float down in (float[])[0.29f, 0.53f])
                {
                    canvas.DrawLine(On(left, down), On(right, down), Line(Lit(Gold.Darken(0.08f)), 6));
                }

                using var shade = Part(left, right, 0, 0.16f);
                canvas.DrawPath(shade, Fill(Plum.Fade(0.24f)));
            }
        }

        // The grass that hangs over the rim, and the lawn
        float[] fringe =
        [
            .. Enumerable
                .Range(0, 29)
                .SelectMany(i =>
                {
                    var (sin, cos) = MathF.SinCos(MathF.PI * i / 28);
                    return (float[])[-cos * rx * 0.985f, sin * ry + 6 + i * 7 % 9, 17, 15 + i * 5 % 11];
                }),
        ];
        using var turf = OvalUnion([0, 0, rx, ry, .. fringe]);
        canvas.DrawShaded(turf, Green.Darken(0.06f), 3.4f, 6);
        canvas.DrawOval(0, -3, rx - 9, ry - 6, RadialGradient(-90, -26, rx, GrassA.Lighten(0.35f), GrassA, GrassB.Darken(0.05f)));
        canvas.DrawOval(14, 2, 210, 36, Fill(Green.Darken(0.25f).Fade(0.26f)));
        for (int i = 0; i < 44; i++)
        {
            var (across, down) = ScatteredPoint(i, 2.7f);
            float y = (down * 2 - 1) * ry * 0.78f;
            float x = (across * 2 - 1) * rx * 0.9f * MathF.Sqrt(MathF.Max(0, 1 - y * y / (ry * ry)));
            foreach (int turn in (int[])[-116, -88, -60])
            {
                canvas.DrawPath(Leaf(x, y, 13, 4.4f, turn), Fill((i % 3 == 0 ? GrassA.Lighten(0.4f) : Green.Darken(0.08f)).Fade(0.8f)));
            }
        }

        foreach (
            var (x, y, color) in ((float, float, SKColor)[])
                [
                    (-292, 10, s_Pink),
                    (-262, 26, White),
                    (-232, 34, s_Lilac),
                    (-206, 44, s_Pink),
                    (206, 42, White),
                    (236, 34, Buy),
                    (264, 24, s_Pink),
                    (290, 12, s_Lilac),
                    (-296, -14, White),
                    (-120, 52, Buy),
                    (112, 52, s_Pink),
                ]
        )
        {
            Blossom(canvas, x, y, 10, color);
        }
    }

    /// <summary>The watering can, which tips around (0, 0).</summary>
    public static void Can(SKCanvas canvas)
    {
        canvas.DrawArc(new SKRect(-112, -52, 0, 66), 70, 220, useCenter: false, Line(Calm.Darken(0.58f), 23));
        canvas.DrawArc(new SKRect(-112, -52, 0, 66), 70, 220, useCenter: false, Line(Calm.Darken(0.05f), 15));
        canvas.DrawShaded(RoundedPolygon(9, 52, 46, 62, 18, 148, -50, 160, -34, 66, 84), Calm, 4, 5);
        canvas.DrawShaded(RoundedPolygon(8, 132, -70, 178, -24, 168, -12, 122, -58), Gold, 4, 4);
        for (int i = 0; i < 3; i++)
        {
            canvas.DrawCircle(143 + i * 12, -55 + i * 12, 3.6f, Fill(Gold.Darken(0.5f)));
        }

        canvas.DrawShaded(RoundedPolygon(18, -58, -30, 58, -30, 70, 88, -70, 88), Calm, 4, 8);
        canvas.DrawShaded(Oval(0, -30, 58, 15), Calm.Darken(0.34f), 4, 0);
        canvas.DrawOval(0, -26, 46, 9, Fill(Sea.Lighten(0.45f)));
        canvas.DrawShaded(Hearts.Shape(0, 32, 25), White, 3, 4);
        canvas.DrawLine(-64, 72, 64, 72, Line(White.Fade(0.7f), 7));
    }

    public static void Blossom(SKCanvas canvas, float x, float y, float r, SKColor color)
    {
        canvas.DrawShaded(Star(x, y, r, 0.62f, 5, 0.5f), color, 2, 1.6f);
        canvas.DrawCircle(x, y, r * 0.3f, Fill(Gold));
    }
}
