using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;
using static Vantry.Packing.Fittings;

namespace Vantry.Packing;

/// <summary>Goods of the mall about travelling, in the size of its other small pictures.</summary>
internal static class WayGoods
{
    /// <summary>Stepping stones with coins on them.</summary>
    public static void Path(SKCanvas canvas)
    {
        foreach (var (x, y, size) in ((float, float, float)[])[(40, -72, 0.6f), (8, -56, 0.74f), (-20, -36, 0.9f), (10, -10, 1.15f)])
        {
            canvas.DrawShaded(Oval(x, y, 38 * size, 14 * size), Stone, 2.4f, 4);
            canvas.DrawShaded(Oval(x + 4, y - 10 * size, 14 * size, 14 * size), Gold, 2.4f, 3);
            canvas.DrawCircle(x + 4, y - 10 * size, 8.4f * size, Line(Gold.Darken(0.25f), 2.2f));
        }

        canvas.DrawScaled(-56, -2, 1.4f, Plants.Flowers);
        canvas.DrawScaled(58, -26, 0.9f, Plants.Bush);
    }

    /// <summary>Steps, with a plaster on the last one.</summary>
    public static void Steps(SKCanvas canvas)
    {
        canvas.DrawShaded(OvalUnion(-48, -10, 44, 13, 0, -24, 46, 15, 46, -44, 42, 15), Colors.Rgb(0xFFE3B0), 2.6f, 5);
        for (int i = 0; i < 4; i++)
        {
            canvas.DrawTurned(
                -70 + i * 38,
                -14 - i * 11 + i % 2 * 12,
                68,
                () =>
                {
                    canvas.DrawShaded(Oval(0, -7, 7, 10), Wood, 2, 2.4f);
                    canvas.DrawShaded(Oval(0, 11, 5.4f, 5), Wood, 2, 2);
                }
            );
        }

        canvas.DrawScaled(72, -36, 0.62f, boot => Boot(boot, 0, 0, Coral));
        canvas.DrawTurned(
            86,
            -52,
            40,
            () =>
            {
                canvas.DrawShaded(Box(-12, -5, 24, 10, 5), Pink.Lighten(0.3f), 2, 2);
                canvas.DrawRect(-4, -4, 8, 8, Fill(White.Fade(0.7f)));
            }
        );
    }

    public static void Boots(SKCanvas canvas)
    {
        MallGoods.Shadow(canvas, 68);
        Boot(canvas, 22, -4, Wood.Darken(0.06f));
        Boot(canvas, -24, 0, Wood.Lighten(0.08f));
    }

    /// <summary>A pair of stilts with a label.</summary>
    public static void Stilts(SKCanvas canvas)
    {
        MallGoods.Shadow(canvas, 50);
        foreach (int side in (int[])[-1, 1])
        {
            canvas.DrawTurned(
                side * 26,
                0,
                side * 5,
                () =>
                {
                    canvas.DrawShaded(Box(-5, -108, 10, 106, 4), side < 0 ? Coral : Blue, 2.4f, 3);
                    for (int i = 0; i < 4; i++)
                    {
                        canvas.DrawRect(-4, -98 + i * 24, 8, 9, Fill(Cream));
                    }

                    canvas.DrawShaded(RoundedPolygon(3, side * -5, -46, side * 20, -46, side * 5, -30), Wood, 2.2f, 2);
                    canvas.DrawScaled(
                        side * 9,
                        -46,
                        0.44f,
                        boot =>
                        {
                            boot.Scale(side, 1);
                            Boot(boot, -6, 0, Gold);
                        }
                    );
                }
            );
        }

        canvas.DrawTurned(
            34,
            -92,
            -14,
            () =>
            {
                canvas.DrawLine(0, 0, 14, 8, Line(Ink, 2));
                canvas.DrawShaded(Box(12, 2, 30, 19, 4), Cream, 2, 2);
                canvas.DrawLine(18, 11, 35, 11, Line(Stop, 3));
            }
        );
    }

    private static void Boot(SKCanvas canvas, float x, float y, SKColor leather)
    {
        canvas.Save();
        canvas.Translate(x, y);
        canvas.DrawShaded(RoundedPolygon(10, -30, -82, 8, -82, 10, -38, 40, -30, 44, -4, -30, -4), leather, 2.8f, 5);
        canvas.DrawShaded(Box(-34, -11, 82, 12, 5), SoilDeep.Lighten(0.1f), 2.4f, 3);
        canvas.DrawShaded(Box(-35, -90, 47, 14, 6), Cream, 2.4f, 3);
        for (int i = 0; i < 3; i++)
        {
            canvas.DrawLine(-2 + i * 3, -66 + i * 12, 12 + i * 4, -63 + i * 12, Line(Gold, 3.4f));
        }

        canvas.Restore();
    }
}
