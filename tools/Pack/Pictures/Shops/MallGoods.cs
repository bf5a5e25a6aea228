using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;
using static Vantry.Packing.Fittings;

namespace Vantry.Packing;

/// <summary>The small pictures of goods on the cards of the mall. Each stands on (0, 0), is about 90 high and rather wide.</summary>
internal static class MallGoods
{
    private static readonly SKColor s_Card = Colors.Rgb(0xDDA96F);
    private static readonly SKColor s_Biscuit = Colors.Rgb(0xE9B36A);
    private static readonly SKColor s_Denim = Colors.Rgb(0x6C8FD0);

    public static void Parcel(SKCanvas canvas)
    {
        Shadow(canvas, 58);
        canvas.DrawShaded(RoundedPolygon(4, -56, -56, 56, -56, 42, -80, -42, -80), s_Card.Lighten(0.22f), 2.6f, 3);
        canvas.DrawShaded(Box(-56, -58, 112, 58, 5), s_Card, 2.6f, 5);
        canvas.DrawShaded(RoundedPolygon(2, -9, -57, 9, -57, 7, -79, -7, -79), Stop.Lighten(0.1f), 2, 0);
        canvas.DrawShaded(Box(-9, -57, 18, 57, 2), Stop, 2, 3);
        canvas.DrawScaled(0, -78, 0.44f, static bow => GoodsPictures.Bow(bow, Stop));
        canvas.DrawTurned(
            34,
            -34,
            7,
            () =>
            {
                canvas.DrawShaded(Box(-13, -13, 26, 24, 3), Cream, 1.8f, 1);
                canvas.DrawScaled(0, 8, 0.13f, ShoreThings.Boat);
            }
        );
        for (int i = 0; i < 3; i++)
        {
            canvas.DrawLine(-46, -40 + i * 10, i == 1 ? -26 : -20, -40 + i * 10, Line(s_Card.Darken(0.3f), 3));
        }
    }

    /// <summary>A box of paints with a brush.</summary>
    public static void Paints(SKCanvas canvas)
    {
        Shadow(canvas, 74);
        canvas.DrawShaded(RoundedPolygon(7, -66, -32, 66, -32, 58, -76, -58, -76), White, 2.6f, 4);
        foreach (var (x, y, color) in ((int, int, SKColor)[])[(-34, -56, Coral), (-8, -50, Mint), (22, -58, Lilac)])
        {
            canvas.DrawOval(x, y, 17, 9, Fill(color.Lighten(0.25f)));
            canvas.DrawOval(x + 5, y + 2, 9, 4.5f, Fill(color));
        }

        canvas.DrawShaded(RoundedPolygon(8, -66, -34, 66, -34, 76, 0, -76, 0), Calm.Darken(0.04f), 2.8f, 5);
        SKColor[] colors = [Stop, Gold, Green, Blue, Lilac];
        for (int i = 0; i < 5; i++)
        {
            canvas.DrawShaded(Oval(-48 + i * 24, -18, 10.5f, 8.5f), colors[i], 2, 3);
        }

        canvas.DrawTurned(
            56,
            -12,
            -128,
            () =>
            {
                canvas.DrawShaded(Box(6, -4, 70, 8, 4), Wood.Lighten(0.12f), 2.2f, 2);
                canvas.DrawShaded(Box(0, -5, 16, 10, 3), Stone, 2, 2);
                canvas.DrawShaded(Leaf(4, 0, 28, 10, 180), Coral, 2, 2);
            }
        );
    }

    /// <summary>A trouser pocket with coins.</summary>
    public static void Pocket(SKCanvas canvas)
    {
        foreach (var (x, y, r) in ((float, float, float)[])[(-28, -66, 17), (30, -64, 16), (2, -74, 20)])
        {
            canvas.DrawShaded(Oval(x, y, r, r), Gold, 2.4f, 4);
            canvas.DrawCircle(x, y, r * 0.64f, Line(Gold.Darken(0.24f), 2.6f));
            canvas.DrawPath(Star(x, y, r * 0.42f), Fill(Gold.Darken(0.24f)));
        }

        using var cloth = RoundedPolygon(9, -54, -62, 54, -62, 52, -14, 0, 2, -52, -14);
        canvas.DrawShaded(cloth, s_Denim, 2.8f, 6);
        using (var seam = Line(Gold.Lighten(0.3f), 2.8f).Clone())
        {
            seam.PathEffect = SKPathEffect.CreateDash([7, 6], 0);
            canvas.DrawPath(RoundedPolygon(8, -45, -44, 45, -44, 43, -19, 0, -7, -43, -19), seam);
        }

        canvas.DrawShaded(Box(-58, -64, 116, 15, 6), s_Denim.Lighten(0.16f), 2.4f, 3);
        canvas.DrawShaded(Oval(0, -32, 8, 8), Gold, 2, 2.4f);
    }

    public static void Snacks(SKCanvas canvas)
    {
        canvas.DrawScaled(-22, -8, 0.86f, PicnicThings.LunchBox);
        canvas.DrawTurned(52, -26, 12, () => Pretzel(canvas));
    }

    /// <summary>A box of biscuits, one of them bitten.</summary>
    public static void Biscuits(SKCanvas canvas)
    {
        Shadow(canvas, 74);
        foreach (var (x, y, turn) in ((float, float, float)[])[(-38, -54, -16), (12, -54, 14), (-12, -62, 0)])
        {
            canvas.DrawTurned(x, y, turn, () => Biscuit(canvas, 21));
        }

        canvas.DrawScaled(
            -12,
            0,
            1,
            static tin =>
            {
                tin.DrawTurnedBody(Colors.Rgb(0xF58AA8), 0.16f, 0, 52, 46, 55);
                tin.DrawArc(new SKRect(-54, -33, 54, -13), 8, 164, useCenter: false, Line(Cream, 7));
                tin.DrawShaded(Hearts.Shape(0, -15, 11), Cream, 2, 2);
            }
        );
        using var bite = OvalUnion(72, -36, 10, 9, 62, -42, 8, 8);
        canvas.SaveLayer();
        canvas.DrawTurned(56, -22, 10, () => Biscuit(canvas, 23));
        using (var gone = new SKPaint { BlendMode = SKBlendMode.Clear, IsAntialias = true })
        {
            canvas.DrawPath(bite, gone);
        }

        canvas.Restore();
        canvas.DrawCircle(76, -4, 3, Fill(s_Biscuit.Darken(0.2f)));
        canvas.DrawCircle(84, -1, 2.2f, Fill(s_Biscuit.Darken(0.2f)));
    }

    /// <summary>A newspaper with a snail on its front page.</summary>
    public static void Newspaper(SKCanvas canvas)
    {
        Shadow(canvas, 66);
        canvas.DrawTurned(46, -32, 16, () => canvas.DrawScaled(0, 28, 1, static ticket => DrawerThings.Ticket(ticket, 40, 76, Coral)));
        canvas.DrawTurned(
            -8,
            -2,
            -5,
            () =>
            {
                canvas.DrawShaded(RoundedPolygon(5, -58, -80, 54, -80, 60, 0, -58, 0), Stone.Lighten(0.3f), 2.6f, 4);
                canvas.DrawShaded(RoundedPolygon(5, -62, -76, 48, -76, 52, 2, -62, 2), Cream, 2.4f, 4);
                canvas.DrawLine(-50, -64, 38, -64, Line(Ink, 7));
                canvas.DrawLine(-50, -53, 38, -53, Line(InkPale, 2.4f));
                canvas.DrawRoundRect(-52, -46, 44, 34, 4, 4, Fill(Calm.Lighten(0.45f)));
                canvas.DrawScaled(-30, -14, 0.3f, IslandMoods.Snail);
                for (int i = 0; i < 5; i++)
                {
                    canvas.DrawLine(0, -44 + i * 9, i == 4 ? 22 : 40, -44 + i * 9, Line(InkPale, 3.4f));
                }
            }
        );
    }

    /// <summary>A row of tickets.</summary>
    public static void Tickets(SKCanvas canvas)
    {
        Shadow(canvas, 56);
        foreach (
            var (x, lean, height, color) in ((float, float, float, SKColor)[])
                [(-26, -26, 84, Coral), (-10, -8, 88, Coral.Lighten(0.12f)), (8, 11, 88, Coral), (34, 30, 66, Gold)]
        )
        {
            canvas.DrawTurned(x, 0, lean, () => DrawerThings.Ticket(canvas, 42, height, color));
        }
    }

    /// <summary>A pile of cushions with a sleeping moon.</summary>
    public static void Naps(SKCanvas canvas)
    {
        Shadow(canvas, 78);
        SKColor[] colors = [Blue, Lilac, Pink, Gold.Lighten(0.2f)];
        for (int i = 0; i < colors.Length; i++)
        {
            canvas.DrawScaled(i % 2 * 6 - 3, -8 - i * 19, 0.94f - i * 0.09f, cushion => Souvenirs.Cushion(cushion, 62, colors[i]));
        }

        canvas.DrawScaled(0, -100, 0.4f, IslandMoods.Crescent);
        Souvenirs.Snore(canvas, 34, -92);
    }

    /// <summary>A bag of groceries.</summary>
    public static void Groceries(SKCanvas canvas)
    {
        Shadow(canvas, 56);
        canvas.DrawTurned(-24, -46, -14, () => canvas.DrawShaded(Box(-11, -66, 22, 76, 11), s_Biscuit, 2.6f, 4));
        for (int i = 0; i < 3; i++)
        {
            canvas.DrawLine(-44 + i * 4, -96 + i * 15, -31 + i * 4, -93 + i * 15, Line(s_Biscuit.Darken(0.26f), 3));
        }

        canvas.DrawShaded(RoundedPolygon(3, -6, -44, -6, -88, 3, -100, 17, -100, 26, -88, 26, -44), White, 2.4f, 4);
        canvas.DrawRect(-4, -80, 28, 11, Fill(Blue));
        foreach (var (x, turn) in ((float, float)[])[(40, -110), (42, -80), (46, -52)])
        {
            canvas.DrawShaded(Leaf(x - 2, -52, 48, 12, turn), Green, 2.2f, 3);
        }

        canvas.DrawShaded(RoundedPolygon(5, -50, -56, 54, -56, 48, 0, -44, 0), s_Card.Lighten(0.1f), 2.8f, 5);
        canvas.DrawPath(
            RoundedPolygon(
                1,
                -50,
                -56,
                -40,
                -48,
                -30,
                -56,
                -20,
                -48,
                -10,
                -56,
                0,
                -48,
                12,
                -56,
                22,
                -48,
                32,
                -56,
                42,
                -48,
                54,
                -56,
                52,
                -62,
                -48,
                -62
            ),
            Fill(s_Card.Lighten(0.34f))
        );
        canvas.DrawShaded(Hearts.Shape(2, -24, 13), Stop, 2.2f, 3);
        canvas.DrawShaded(Oval(70, -14, 15, 14), Stop, 2.4f, 4);
        canvas.DrawShaded(Leaf(70, -27, 14, 6, -40), Green, 1.8f, 1);
    }

    public static void RainyPurse(SKCanvas canvas)
    {
        canvas.DrawScaled(12, -22, 0.98f, PoolThings.Umbrella);
        canvas.DrawScaled(-10, 0, 0.56f, Gems.Purse);
        foreach (var (x, y) in ((float, float)[])[(-78, -86), (-88, -46), (88, -70), (84, -26)])
        {
            Drop(canvas, x, y, 6);
        }
    }

    public static void Calendar(SKCanvas canvas)
    {
        Shadow(canvas, 66);
        canvas.DrawScaled(42, 0, 0.6f, GoodsPictures.Today);
        canvas.DrawTurned(
            -18,
            0,
            -4,
            () =>
            {
                canvas.DrawShaded(Box(-46, -88, 92, 88, 9), Cream, 2.8f, 5);
                canvas.DrawShaded(Box(-46, -88, 92, 26, 9), Stop, 2.6f, 3);
                foreach (int x in (int[])[-22, 22])
                {
                    canvas.DrawShaded(Box(x - 4, -97, 8, 20, 4), Stone, 2, 2);
                }

                canvas.DrawShaded(Star(0, -31, 21), Gold, 2.4f, 4);
                canvas.DrawShaded(RoundedPolygon(2, 24, 1, 46, -20, 46, 1), PaperDeep, 1.8f, 0);
            }
        );
    }

    /// <summary>A counter with a bell and parcels.</summary>
    public static void Counter(SKCanvas canvas)
    {
        Shadow(canvas, 78);
        canvas.DrawScaled(38, -36, 0.5f, Parcel);
        canvas.DrawScaled(-52, -36, 0.42f, Parcel);
        canvas.DrawShaded(Box(-30, -48, 36, 9, 4), Wood.Darken(0.16f), 2.2f, 2);
        canvas.DrawShaded(Arch(16, 24).Moved(-12, -48), Gold, 2.4f, 4);
        canvas.DrawShaded(Oval(-12, -75, 4.5f, 4.5f), Gold, 2, 2);
        canvas.DrawShaded(Box(-72, -32, 144, 32, 5), Wood, 2.8f, 5);
        for (int i = 0; i < 4; i++)
        {
            canvas.DrawRoundRect(-63 + i * 33, -24, 26, 18, 4, 4, Line(Wood.Darken(0.2f), 2.6f));
        }

        canvas.DrawShaded(Box(-80, -42, 160, 14, 6), Wood.Lighten(0.2f), 2.8f, 4);
    }

    public static void LifeBelt(SKCanvas canvas)
    {
        canvas.DrawOval(0, -46, 37, 37, Line(Stop.Darken(0.55f), 31));
        canvas.DrawOval(0, -46, 37, 37, Line(White, 26));
        using (var red = Line(Stop, 26).Clone())
        {
            red.StrokeCap = SKStrokeCap.Butt;
            for (int i = 0; i < 4; i++)
            {
                canvas.DrawArc(new SKRect(-37, -83, 37, -9), 22 + i * 90, 46, useCenter: false, red);
            }
        }

        canvas.DrawArc(new SKRect(-46, -92, 46, 0), 190, 130, useCenter: false, Line(White.Fade(0.55f), 4));
        canvas.DrawArc(new SKRect(-47, -93, 47, 1), 10, 130, useCenter: false, Line(Plum.Fade(0.16f), 5));
    }

    public static void Shadow(SKCanvas canvas, float half) => canvas.DrawOval(5, 0, half, 8, Fill(Plum.Fade(0.2f)));

    private static void Drop(SKCanvas canvas, float x, float y, float size) =>
        canvas.DrawShaded(
            RoundedPolygon(size * 0.5f, x, y - size * 1.6f, x + size, y + size * 0.3f, x, y + size, x - size, y + size * 0.3f),
            Calm,
            1.8f,
            2
        );

    private static void Biscuit(SKCanvas canvas, float r)
    {
        canvas.DrawShaded(Star(0, 0, r + 1, 0.92f, 14, 0.2f), s_Biscuit, 2.4f, 4);
        foreach (var (x, y) in ((float, float)[])[(-0.4f, -0.3f), (0.35f, -0.42f), (0.1f, 0.1f), (-0.35f, 0.4f), (0.48f, 0.36f)])
        {
            canvas.DrawCircle(x * r, y * r, r * 0.13f, Fill(SoilDeep));
        }
    }

    private static void Pretzel(SKCanvas canvas)
    {
        using var dough = Shape(b =>
        {
            b.MoveTo(-18, 14);
            b.CubicTo(20, 4, 34, -24, 14, -28);
            b.CubicTo(2, -30, 0, -18, 0, -14);
            b.CubicTo(0, -18, -2, -30, -14, -28);
            b.CubicTo(-34, -24, -20, 4, 18, 14);
        });
        canvas.DrawPath(dough, Line(s_Biscuit.Darken(0.6f), 14));
        canvas.DrawPath(dough, Line(s_Biscuit.Darken(0.14f), 9));
        canvas.DrawPath(dough, Line(s_Biscuit.Lighten(0.2f), 3));
    }
}
