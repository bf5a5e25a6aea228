using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;

namespace Vantry.Packing;

/// <summary>
/// The tree of friends with its four looks, in the tub that hangs below Cloudrow. The foot of the trunk is at (0, 0). The crown is drawn around the fork,
/// and things on branches around their knots.
/// </summary>
internal static class FriendTrees
{
    /// <param name="Girth">Half the width of the trunk.</param>
    /// <param name="Tufts">The clumps of leaves around the fork, the rear ones first: x, y, radius.</param>
    private sealed record Look(float Girth, float Fork, SKColor Leaves, SKColor Bark, params (float X, float Y, float R)[] Tufts);

    private static readonly SKColor s_Pink = Hearts.Pink;
    private static readonly SKColor s_Lilac = Colors.Rgb(0xC4A0F0);
    private static readonly SKColor s_Shade = Colors.Rgb(0x2E9152);

    private static readonly Look[] s_Looks =
    [
        new(
            17,
            330,
            Colors.Rgb(0xA6DC62),
            Wood.Lighten(0.12f),
            (-96, -60, 84),
            (100, -66, 86),
            (0, -40, 96),
            (-70, -176, 96),
            (78, -180, 92),
            (2, -262, 88)
        ),
        new(
            32,
            330,
            Colors.Rgb(0x8BD06C),
            Wood.Lighten(0.04f),
            (-170, -60, 100),
            (172, -66, 102),
            (0, -40, 120),
            (0, -170, 100),
            (-110, -184, 120),
            (116, -190, 116),
            (2, -292, 112),
            (-214, -150, 70),
            (214, -158, 70)
        ),
        new(
            50,
            325,
            Colors.Rgb(0x76C355),
            Wood,
            (-218, -62, 112),
            (220, -70, 114),
            (-76, -40, 124),
            (82, -44, 124),
            (-146, -204, 134),
            (152, -212, 130),
            (2, -222, 130),
            (-70, -340, 116),
            (78, -346, 112),
            (-272, -160, 78),
            (274, -168, 78)
        ),
        new(
            66,
            320,
            Colors.Rgb(0x62B553),
            Wood.Darken(0.06f),
            (-236, -62, 120),
            (238, -70, 122),
            (-80, -36, 130),
            (86, -40, 130),
            (-166, -214, 142),
            (170, -222, 138),
            (2, -230, 138),
            (-90, -366, 126),
            (96, -372, 122),
            (2, -430, 104),
            (-290, -160, 86),
            (292, -170, 86)
        ),
    ];

    /// <summary>The parts of the figure by their names. All looks have the same tub.</summary>
    public static IEnumerable<(string Name, Action<SKCanvas> Draw)> Parts()
    {
        yield return ("base", TreeTub.Draw);
        foreach (string side in (string[])["L", "R"])
        {
            yield return (
                "rope" + side,
                static canvas =>
                {
                    canvas.Scale(3);
                    StreetPictures.String(canvas);
                }
            );
        }

        for (int i = 0; i < s_Looks.Length; i++)
        {
            int look = i;
            yield return ($"{look + 1}/trunk", canvas => Trunk(canvas, look));
            yield return ($"{look + 1}/crown", canvas => Crown(canvas, look));
            if (look > 0)
            {
                yield return ($"{look + 1}/swing", canvas => Hanging(canvas, look));
            }
        }
    }

    /// <summary>Draws the whole tree without its tub, for still pictures.</summary>
    public static void DrawWhole(SKCanvas canvas, int look)
    {
        Trunk(canvas, look);
        canvas.Translate(0, -325);
        Crown(canvas, look);
    }

    private static void Trunk(SKCanvas canvas, int look)
    {
        var (girth, fork, _, bark, _) = s_Looks[look];
        float g = girth;
        float top = -fork;
        canvas.DrawOval(g * 0.6f, 5, g * 2.6f + 26, 15 + g * 0.16f, Fill(Green.Darken(0.45f).Fade(0.42f)));
        using var trunk = Shape(b =>
        {
            // The roots, the bent trunk, and two branches into the crown.
            b.MoveTo(-g * 2.4f, 10);
            b.CubicTo(-g * 1.2f, 2, -g * 1.15f, -46, -g * 0.95f, -110);
            b.CubicTo(-g * 0.85f, -180, -g * 1.1f, top + 70, -g * 2.1f - 26, top - 40);
            b.LineTo(-g * 1.3f - 10, top - 56);
            b.CubicTo(-g * 0.7f, top + 10, -g * 0.3f, top + 30, 0, top + 34);
            b.CubicTo(g * 0.4f, top + 28, g * 0.8f, top + 4, g * 1.3f + 14, top - 60);
            b.LineTo(g * 2.1f + 28, top - 42);
            b.CubicTo(g * 1.2f, top + 66, g * 0.9f, -170, g, -104);
            b.CubicTo(g * 1.15f, -50, g * 1.35f, 4, g * 2.5f, 9);
            b.CubicTo(g * 1.7f, 15, g * 1.1f, 6, g * 0.72f, 14);
            b.CubicTo(g * 0.4f, 24, -g * 0.1f, 10, -g * 0.3f, 20);
            b.CubicTo(-g * 0.9f, 8, -g * 1.6f, 18, -g * 2.4f, 10);
            b.Close();
        });
        canvas.DrawShaded(trunk, bark, 4, 7 + g * 0.05f);
        canvas.Save();
        canvas.ClipPath(trunk, SKClipOperation.Intersect, antialias: true);
        canvas.DrawRect(
            -g * 4,
            top - 60,
            g * 8,
            190,
            VerticalGradient(new SKRect(0, top - 60, 0, top + 130), Plum.Fade(0.42f), Plum.Fade(0))
        );
        for (int i = 0; i < 3 + look * 3; i++)
        {
            var (across, up) = ScatteredPoint(i, 2.3f);
            float x = (across * 2 - 1) * g * 0.74f;
            float y = -34 - up * (fork - 90);
            canvas.DrawArc(
                new SKRect(x - 9, y - 34, x + 9, y + 34),
                x < 0 ? 110 : -70,
                130,
                useCenter: false,
                Line(bark.Darken(0.26f), 3.6f)
            );
        }

        canvas.Restore();
        if (look == 0)
        {
            // The young tree is tied to a stake.
            canvas.DrawShaded(RoundedPolygon(4, 30, 12, 42, 12, 34, -208, 24, -208), Wood.Lighten(0.35f), 3, 3);
            canvas.DrawShaded(RoundedPolygon(8, -24, -160, 40, -176, 42, -156, -22, -140), s_Pink, 3, 3);
            canvas.DrawShaded(Leaf(30, -164, 34, 12, 36), s_Pink, 2.4f, 2);
            canvas.DrawShaded(Leaf(32, -166, 34, 12, -24), s_Pink.Lighten(0.15f), 2.4f, 2);
        }
        else if (look < 3)
        {
            Carving(canvas, g * 0.06f, -150, look == 1 ? 15 : 22, bark);
        }
        else
        {
            Home(canvas, bark);
        }

        canvas.DrawPath(Leaf(-g * 2.3f, 12, 24, 9, -70), Fill(Green));
        canvas.DrawPath(Leaf(-g * 2.3f, 12, 20, 8, -120), Fill(Green.Darken(0.1f)));
        canvas.DrawPath(Leaf(g * 2.3f, 12, 24, 9, -100), Fill(Green));
    }

    // A heart carved into the bark.
    private static void Carving(SKCanvas canvas, float x, float y, float r, SKColor bark)
    {
        using var heart = Hearts.Shape(x, y, r);
        canvas.DrawPath(heart.Moved(1.5f, 2.5f), Line(bark.Lighten(0.5f), 5));
        canvas.DrawPath(heart, Fill(bark.Lighten(0.28f)));
        canvas.DrawPath(heart, Line(bark.Darken(0.42f), 4));
    }

    // A door in the trunk of the old tree.
    private static void Home(SKCanvas canvas, SKColor bark)
    {
        canvas.DrawShaded(Fittings.Arch(41, 104), bark.Darken(0.34f), 3, 0);
        canvas.Save();
        canvas.Translate(0, 3);
        Fittings.Door(canvas, 31, 88, Title, Wood.Lighten(0.3f));
        canvas.Restore();
        canvas.DrawShaded(Box(-50, 2, 100, 13, 6), Stone, 3, 3);
        canvas.DrawCircle(3, -196, 60, RadialGradient(3, -196, 60, Lamp.Fade(0.75f), Lamp.Fade(0)));
        canvas.DrawShaded(Oval(3, -196, 26, 27), Wood.Lighten(0.3f), 3, 3);
        canvas.DrawCircle(3, -196, 18.5f, RadialGradient(-2, -202, 22, White, Fittings.Glass, Lamp.Darken(0.06f)));
        canvas.DrawLine(3, -214, 3, -178, Line(Wood.Lighten(0.16f), 4));
        canvas.DrawLine(-15, -196, 21, -196, Line(Wood.Lighten(0.16f), 4));
        canvas.Save();
        canvas.Translate(3, -170);
        Fittings.Blossoms(canvas, 25, s_Pink);
        canvas.Restore();
        Lantern(canvas, 62, -120, 0.8f);
    }

    private static void Crown(SKCanvas canvas, int look)
    {
        var (_, _, leaves, _, tufts) = s_Looks[look];
        float low = tufts.Max(static each => each.Y + each.R);
        float high = tufts.Min(static each => each.Y - each.R);
        using var whole = new SKPath();
        using (var all = new SKPath.OpBuilder())
        {
            foreach (var (x, y, r) in tufts)
            {
                all.Add(Tuft(x, y, r), SKPathOp.Union);
            }

            all.Resolve(whole);
        }

        canvas.DrawPath(whole, Line(leaves.Darken(0.58f), 9));
        canvas.DrawPath(whole, Fill(leaves.BlendRgb(s_Shade, 0.6f)));
        canvas.Save();
        canvas.ClipPath(whole, SKClipOperation.Intersect, antialias: true);
        foreach (var (x, y, r) in tufts)
        {
            // Higher clumps are lighter.
            float up = (low - y) / (low - high);
            var color = leaves.BlendRgb(s_Shade, 0.3f * (1 - up)).Lighten(0.1f * up);
            using var tuft = Tuft(x, y, r);
            using (var shade = Blurred(s_Shade.Darken(0.45f).Fade(0.42f), 9))
            {
                canvas.DrawPath(tuft.Moved(5, 15), shade);
            }

            canvas.DrawPath(
                tuft,
                RadialGradient(
                    x - r * 0.42f,
                    y - r * 0.55f,
                    r * 1.9f,
                    color.Lighten(0.44f),
                    color.Lighten(0.06f),
                    color.BlendRgb(s_Shade, 0.42f)
                )
            );
            canvas.Save();
            canvas.ClipPath(tuft, SKClipOperation.Intersect, antialias: true);
            canvas.ClipPath(tuft.Moved(4, 6), SKClipOperation.Difference, antialias: true);
            canvas.DrawColor(White.Fade(0.4f), SKBlendMode.SrcOver);
            canvas.Restore();
            for (int i = 0; i < (int)(r / 7); i++)
            {
                float turn = i * 2.4f;
                float reach = r * 0.8f * MathF.Sqrt((i + 0.5f) / (r / 7));
                canvas.DrawPath(
                    Leaf(x + MathF.Cos(turn) * reach, y + MathF.Sin(turn) * reach, 19, 7.5f, 30 + i * 47 % 100),
                    Fill((i % 3 == 0 ? White : s_Shade.Darken(0.2f)).Fade(0.24f))
                );
            }
        }

        canvas.Restore();
        int number = 0;
        foreach (var (x, y, r) in tufts)
        {
            foreach (var (dx, dy) in ((float, float)[])[(-0.62f, 0.34f), (0.55f, -0.42f), (0.3f, 0.6f)])
            {
                Ornament(canvas, x + dx * r, y + dy * r, look, number++);
            }
        }

        if (look == 3)
        {
            Bunting(canvas);
        }
    }

    // A clump with leaves around its edge.
    private static SKPath Tuft(float x, float y, float r)
    {
        const int bumps = 11;
        float[] ovals =
        [
            .. Enumerable
                .Range(0, bumps)
                .SelectMany(i =>
                {
                    var (sin, cos) = MathF.SinCos(i * MathF.Tau / bumps + x * 0.01f);
                    return (float[])[x + cos * r * 0.79f, y + sin * r * 0.7f, r * 0.27f, r * 0.24f];
                }),
        ];
        return OvalUnion([x, y, r * 0.88f, r * 0.78f, .. ovals]);
    }

    // The ornaments depend on the look: none, blossoms, hearts, or both.
    private static void Ornament(SKCanvas canvas, float x, float y, int look, int number)
    {
        if (look == 1 || look == 3 && number % 3 == 1)
        {
            TreeTub.Blossom(canvas, x, y, 12, number % 2 == 0 ? White : s_Pink.Lighten(0.3f));
        }
        else if (look >= 2 && number % 3 != 2)
        {
            canvas.DrawLine(x, y - 12, x + 3, y - 22, Line(SoilDeep, 3.4f));
            canvas.DrawShaded(Hearts.Shape(x, y, 15), Stop.BlendRgb(s_Pink, number % 2 * 0.5f), 3, 3);
            canvas.DrawOval(x - 6, y - 6, 3.6f, 2.6f, Fill(White.Fade(0.75f)));
        }
    }

    private static void Bunting(SKCanvas canvas)
    {
        const float reach = 306;
        const float top = -100;
        const float sag = 92;
        SKColor[] colors = [Stop, Buy, Calm, s_Pink, Title, s_Lilac];
        using var rope = Shape(static b =>
        {
            b.MoveTo(-reach, top);
            b.QuadTo(0, top + sag * 2, reach, top);
        });
        canvas.DrawPath(rope, Line(SoilDeep, 4));
        for (int i = 0; i < 13; i++)
        {
            float t = (i + 0.5f) / 13;
            float x = (t * 2 - 1) * reach;
            float y = top + 4 * t * (1 - t) * sag;
            float lean = (0.5f - t) * 10;
            canvas.DrawShaded(
                RoundedPolygon(3, x - 15, y - lean, x + 15, y + lean, x + 1, y + 29),
                colors[i % colors.Length].Lighten(0.08f),
                2.4f,
                2.4f
            );
        }
    }

    // A bell for the young tree, and a seat for the later ones.
    private static void Hanging(SKCanvas canvas, int look)
    {
        if (look == 1)
        {
            canvas.DrawLine(0, 0, 0, 62, Line(SoilDeep, 4));
            canvas.DrawShaded(RoundedPolygon(4, -30, 100, 0, 58, 30, 100), Stop, 3, 3);
            canvas.DrawShaded(Box(-23, 96, 46, 42, 6), Cream, 3, 4);
            canvas.DrawShaded(Oval(0, 114, 9, 9), SoilDeep, 2, 0);
            canvas.DrawLine(0, 130, 0, 136, Line(Wood, 5));
            return;
        }

        foreach (int x in (int[])[-36, 36])
        {
            canvas.DrawLine(x, 0, x, 176, Line(SoilDeep, 6));
            canvas.DrawLine(x, 0, x, 176, Line(Lamp.Darken(0.1f), 3));
        }

        canvas.DrawShaded(Box(-52, 172, 104, 17, 7), look == 2 ? Wood.Lighten(0.25f) : s_Pink, 3, 4);
        if (look == 3)
        {
            canvas.DrawShaded(Oval(-20, 164, 19, 13), Buy, 2.6f, 3);
            canvas.DrawShaded(Oval(18, 164, 19, 13), Calm, 2.6f, 3);
        }
    }

    private static void Lantern(SKCanvas canvas, float x, float y, float size)
    {
        canvas.DrawCircle(x, y + 18 * size, 46 * size, RadialGradient(x, y + 18 * size, 46 * size, Lamp.Fade(0.8f), Lamp.Fade(0)));
        canvas.DrawLine(x, y - 20 * size, x, y, Line(SoilDeep, 3.4f));
        canvas.DrawShaded(Oval(x, y + 18 * size, 17 * size, 19 * size), Lamp.Lighten(0.25f), 2.8f, 3);
        canvas.DrawShaded(Box(x - 9 * size, y - 5 * size, 18 * size, 8 * size, 3), Wood, 2.2f, 1);
        canvas.DrawShaded(Box(x - 8 * size, y + 34 * size, 16 * size, 6 * size, 3), Wood, 2.2f, 1);
    }
}
