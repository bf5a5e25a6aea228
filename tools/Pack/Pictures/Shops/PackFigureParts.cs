using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;
using static Vantry.Packing.Fittings;

namespace Vantry.Packing;

/// <summary>The parts of the figures in packs and draws, each around its joint. Their animations are in PackFigures of the game.</summary>
internal static class PackFigureParts
{
    private const float c_Density = 1.5f;

    private static readonly SKRect s_Area = new(-344, -330, 344, 660);
    private static readonly SKColor s_Parchment = Colors.Rgb(0xFFF1CF);
    private static readonly SKColor s_Wicker = Colors.Rgb(0xDDA766);

    private static readonly Dictionary<string, Action<SKCanvas>> s_Parts = new()
    {
        ["Gacha/Scroll/light"] = static canvas => Shine(canvas, 320),
        ["Gacha/Scroll/paper"] = Parchment,
        ["Gacha/Scroll/top"] = static canvas => Rod(canvas, isTop: true),
        ["Gacha/Scroll/bottom"] = static canvas => Rod(canvas, isTop: false),
        ["Trigger/Land/light"] = static canvas => Shine(canvas, 260),
        ["Trigger/Land/back"] = static canvas =>
            Cloud(canvas, 1, -150, -8, 80, 50, -60, -46, 96, 70, 50, -40, 100, 66, 150, -6, 78, 48, 0, 8, 170, 46),
        ["Trigger/Land/left"] = static canvas => Cloud(canvas, 0, -70, 0, 76, 40, -10, -20, 66, 48, 56, 2, 64, 34),
        ["Trigger/Land/right"] = static canvas => Cloud(canvas, 0, -56, 2, 60, 32, 6, -18, 62, 46, 70, 0, 74, 38),
        ["Trigger/Plank/ropes"] = Ropes,
        ["Trigger/Plank/one"] = static canvas => Board(canvas, 130),
        ["Trigger/Plank/two"] = static canvas => Board(canvas, 210),
        ["MonthCard/Stamp/mark"] = Mark,
        ["MonthCard/Stamp/stamp"] = Stamp,
        ["FirstPack/string1"] = String,
        ["FirstPack/string2"] = String,
        ["FirstPack/line"] = Washing,
        ["FirstPack/light1"] = static canvas => Shine(canvas, 105),
        ["FirstPack/light2"] = static canvas => Shine(canvas, 105),
        ["FirstPack/light3"] = static canvas => Shine(canvas, 105),
        ["FirstPack/gift1"] = static canvas => Gift(canvas, Coral),
        ["FirstPack/gift2"] = static canvas => Gift(canvas, Blue),
        ["FirstPack/gift3"] = static canvas => Gift(canvas, Lilac),
        ["FirstPack/basket1"] = static canvas => Basket(canvas, Coral),
        ["FirstPack/basket2"] = static canvas => Basket(canvas, Blue),
        ["FirstPack/basket3"] = static canvas => Basket(canvas, Lilac),
        ["FirstPack/cloth1"] = static canvas => Cloth(canvas, Coral),
        ["FirstPack/cloth2"] = static canvas => Cloth(canvas, Blue),
        ["FirstPack/cloth3"] = static canvas => Cloth(canvas, Lilac),
        ["Offer/book"] = PopUpBook.Pages,
        ["Offer/left"] = static canvas => PopUpBook.PaperTree(canvas, Green),
        ["Offer/right"] = static canvas => PopUpBook.PaperTree(canvas, Pink),
        ["Offer/near"] = PopUpBook.Hedge,
        ["Offer/Garden/far"] = static canvas => PopUpBook.Far(canvas, Calm.Lighten(0.3f), PopUpBook.Hills),
        ["Offer/Clouds/far"] = static canvas => PopUpBook.Far(canvas, Lilac.Lighten(0.2f), PopUpBook.Clouds),
        ["Offer/Night/far"] = static canvas => PopUpBook.Far(canvas, Plum.BlendRgb(Blue, 0.4f), PopUpBook.Night),
        ["Offer/Closet/far"] = static canvas => PopUpBook.Far(canvas, Lilac.Lighten(0.3f), PopUpBook.Wardrobe),
        ["Offer/Endless/far"] = static canvas => PopUpBook.Far(canvas, Gold.Lighten(0.4f), PopUpBook.Steps),
        ["PiggyBank/light"] = static canvas => Shine(canvas, 230),
        ["PiggyBank/tail"] = PiggyBank.Tail,
        ["PiggyBank/coin"] = static canvas => Gems.Gem(canvas, 0, 0, 34),
        ["PiggyBank/legs"] = PiggyBank.Trotters,
        ["PiggyBank/body"] = PiggyBank.Body,
        ["PiggyBank/earL"] = static canvas => PiggyBank.Ear(canvas, -1),
        ["PiggyBank/earR"] = static canvas => PiggyBank.Ear(canvas, 1),
    };

    public static Album Album =>
        Album.Of("packfigures", [], s_Parts.Select(static each => new Picture(each.Key, s_Area, each.Value, c_Density)));

    private static void Cloud(SKCanvas canvas, float far, params float[] heaps)
    {
        using var cloud = OvalUnion(heaps);
        using var under = Blurred(Dusk.Fade(0.22f), 7);
        canvas.DrawPath(cloud.Moved(3, 10), under);
        canvas.DrawPath(cloud, VerticalGradient(cloud.Bounds, White, White, Colors.Rgb(0xDCE6FB).BlendRgb(Mist, far * 0.3f)));
        canvas.DrawPath(cloud, Line(Mist.Darken(0.1f).Fade(0.8f), 2.6f));
        canvas.Arc(heaps[4], heaps[5], heaps[7] * 0.6f, 190, 80, White, 8);
    }

    // The scroll hangs from its joint. The elf that was drawn stands on the lawn at its foot.
    private static void Parchment(SKCanvas canvas)
    {
        using var sheet = Shape(b =>
        {
            b.MoveTo(-214, 0);
            b.LineTo(214, 0);
            b.CubicTo(222, 200, 206, 420, 214, 600);
            b.LineTo(-214, 600);
            b.CubicTo(-206, 420, -222, 200, -214, 0);
            b.Close();
        });
        canvas.DrawPath(sheet, Line(s_Parchment.Darken(0.5f), 6));
        canvas.DrawPath(
            sheet,
            VerticalGradient(sheet.Bounds, s_Parchment.Darken(0.12f), s_Parchment, White, s_Parchment, s_Parchment.Darken(0.1f))
        );
        var picture = new SKRect(-182, 46, 182, 562);
        canvas.Save();
        canvas.ClipRoundRect(new SKRoundRect(picture, 30), SKClipOperation.Intersect, antialias: true);
        canvas.DrawRect(picture, VerticalGradient(picture, Colors.Rgb(0x9BDDEB), Colors.Rgb(0xE9F8EC), Colors.Rgb(0xFFF6D6)));
        for (int i = 0; i < 16; i++)
        {
            canvas.DrawTurned(
                0,
                330,
                i * 22.5f,
                () => canvas.DrawPath(RoundedPolygon(1, -3, 0, 3, 0, 44, -420, -44, -420), Fill(Lamp.Lighten(0.5f).Fade(0.6f)))
            );
        }

        canvas.DrawCircle(0, 330, 200, RadialGradient(0, 330, 200, White, White.Fade(0.5f), White.Fade(0)));
        canvas.DrawShaded(Oval(-110, 556, 190, 74), GrassB, 0, 5);
        canvas.DrawShaded(Oval(90, 572, 230, 78), GrassA, 0, 6);
        canvas.DrawScaled(-132, 500, 1.3f, Plants.Bush);
        canvas.DrawScaled(138, 512, 1.4f, Plants.Flowers);
        canvas.Restore();
        canvas.DrawRoundRect(picture, 30, 30, Line(Gold.Darken(0.3f), 9));
        canvas.DrawRoundRect(picture, 30, 30, Line(Gold.Lighten(0.2f), 5));
        foreach (var (x, y) in ((float, float)[])[(-182, 46), (182, 46), (-182, 562), (182, 562)])
        {
            canvas.DrawShaded(Star(x * 0.96f, y + (y < 100 ? 8 : -8), 19, 0.6f, 8, 0.3f), Coral, 2.4f, 3);
        }
    }

    private static void Rod(SKCanvas canvas, bool isTop)
    {
        foreach (int side in (int[])[-1, 1])
        {
            if (isTop)
            {
                canvas.DrawLine(side * 150, -10, 0, -110, Line(Coral.Darken(0.5f), 10));
                canvas.DrawLine(side * 150, -10, 0, -110, Line(Coral.Lighten(0.1f), 6));
            }
            else
            {
                canvas.DrawLine(side * 252, 10, side * 252, 44, Line(Coral.Darken(0.5f), 8));
                canvas.DrawShaded(
                    RoundedPolygon(5, side * 252 - 13, 40, side * 252 + 13, 40, side * 252 + 17, 92, side * 252 - 17, 92),
                    Coral,
                    2.4f,
                    3
                );
                canvas.DrawShaded(Oval(side * 252, 40, 12, 10), Gold, 2.2f, 3);
            }

            canvas.DrawShaded(Oval(side * 252, 0, 21, 25), Gold, 3, 5);
        }

        canvas.DrawShaded(Box(-242, -22, 484, 44, 17), Wood.Lighten(0.08f), 3, 6);
        canvas.DrawShaded(Box(-218, -26, 436, 52, 15), s_Parchment.Darken(0.04f), 2.6f, 7);
        if (isTop)
        {
            canvas.DrawShaded(Oval(0, -112, 17, 17), Gold, 2.8f, 4);
        }
    }

    private static void Ropes(SKCanvas canvas)
    {
        foreach (int side in (int[])[-1, 1])
        {
            canvas.DrawLine(side * 104, 0, side * 104, -326, Line(Wood.Darken(0.4f), 8));
            canvas.DrawLine(side * 104, 0, side * 104, -326, Line(Cream.Darken(0.05f), 4));
        }
    }

    private static void Board(SKCanvas canvas, float half)
    {
        canvas.DrawShaded(Box(-half, 0, half * 2, 24, 9), Wood.Lighten(0.14f), 3, 5);
        canvas.DrawLine(-half + 14, 8, half - 14, 8, Line(Wood.Darken(0.16f), 2.6f));
        int flowers = (int)(half / 24);
        for (int i = 0; i <= flowers; i++)
        {
            float x = -half + 18 + (half * 2 - 36) * i / flowers;
            Flower(
                canvas,
                x,
                30,
                6,
                i % 3 == 0 ? Pink
                    : i % 3 == 1 ? White
                    : Gold
            );
        }
    }

    private static void Mark(SKCanvas canvas)
    {
        canvas.RotateDegrees(-12);
        var ink = Stop.Fade(0.88f);
        canvas.DrawCircle(0, 0, 82, Line(ink, 9));
        canvas.DrawCircle(0, 0, 66, Line(ink, 3.6f));
        canvas.DrawPath(Star(0, -2, 44, 0.55f), Fill(ink));
        canvas.DrawCircle(-13, -6, 4.6f, Fill(Cream));
        canvas.DrawCircle(13, -6, 4.6f, Fill(Cream));
        canvas.Arc(0, -2, 10, 20, 140, Cream, 4);
    }

    private static void Stamp(SKCanvas canvas)
    {
        canvas.DrawShaded(RoundedPolygon(16, -88, 6, 88, 6, 80, -34, -80, -34), Stop, 3, 5);
        canvas.DrawRoundBody(Lathe.TurnedBody(0.2f, 46, 62, 66, 58, 82, 26, 112, 19, 138, 31, 168, 34, 188, 20), Wood.Lighten(0.1f), 3, 6);
        canvas.DrawPath(Star(0, -12, 15, 0.5f), Fill(Gold.Lighten(0.3f)));
    }

    private static void String(SKCanvas canvas)
    {
        canvas.DrawLine(0, 0, 0, -306, Line(Wood.Darken(0.45f), 9));
        canvas.DrawLine(0, 0, 0, -306, Line(Cream.Darken(0.04f), 5));
    }

    private static void Washing(SKCanvas canvas)
    {
        using var rope = Shape(b =>
        {
            b.MoveTo(-339, -24);
            b.QuadTo(0, 44, 339, -24);
        });
        canvas.DrawPath(rope, Line(Wood.Darken(0.45f), 9));
        canvas.DrawPath(rope, Line(Cream.Darken(0.04f), 5));
        SKColor[] flags = [Coral, Gold, Mint, Blue, Lilac];
        for (int i = 0; i < 14; i++)
        {
            float t = (i + 0.5f) / 14;
            float x = -330 + 660 * t;
            float y = -24 + 2 * t * (1 - t) * 68;
            if (i is not (2 or 6 or 7 or 11))
            {
                canvas.DrawShaded(RoundedPolygon(4, x - 15, y, x + 15, y + (0.5f - t) * 6, x, y + 30), flags[i % 5].Lighten(0.1f), 2, 2.4f);
            }
        }
    }

    private static void Shine(SKCanvas canvas, float r) =>
        canvas.DrawCircle(0, 0, r, RadialGradient(0, 0, r, White, Colors.Rgb(0xFFF6D8).Fade(0.7f), Colors.Rgb(0xFFF6D8).Fade(0)));

    private static void Basket(SKCanvas canvas, SKColor ribbon)
    {
        canvas.DrawTube(
            s_Wicker.Darken(0.1f),
            9,
            b =>
            {
                b.MoveTo(-62, 104);
                b.CubicTo(-70, 8, -20, 0, 0, 0);
                b.CubicTo(20, 0, 70, 8, 62, 104);
            }
        );
        canvas.DrawShaded(Oval(0, 0, 12, 12), Gold, 2.4f, 3);
        using var body = RoundedPolygon(16, -78, 100, 78, 100, 62, 184, -62, 184);
        canvas.DrawShaded(body, s_Wicker, 3, 6);
        canvas.Save();
        canvas.ClipPath(body, SKClipOperation.Intersect, antialias: true);
        for (int row = 0; row < 5; row++)
        {
            for (int i = -5; i <= 5; i++)
            {
                canvas.Arc(i * 17 + row % 2 * 8, 112 + row * 17, 8, 200, 140, s_Wicker.Darken(0.26f), 3);
            }
        }

        canvas.Restore();
        canvas.DrawShaded(Box(-73, 134, 146, 15, 4), ribbon, 2.2f, 2);
        canvas.DrawShaded(Box(-84, 94, 168, 18, 9), s_Wicker.Lighten(0.16f), 2.8f, 4);
    }

    private static void Cloth(SKCanvas canvas, SKColor color)
    {
        using var cloth = RoundedPolygon(13, -72, 0, -50, -26, 0, -34, 50, -26, 72, 0, 62, 22, 34, 12, 0, 28, -34, 12, -62, 22);
        canvas.DrawShaded(cloth, color, 2.6f, 4);
        canvas.Save();
        canvas.ClipPath(cloth, SKClipOperation.Intersect, antialias: true);
        for (int i = -3; i <= 3; i++)
        {
            canvas.DrawLine(i * 24, -40, i * 27, 40, Line(White.Fade(0.45f), 7));
            canvas.DrawLine(-90, i * 18, 90, i * 18, Line(White.Fade(0.35f), 6));
        }

        canvas.Restore();
    }

    public static void Gift(SKCanvas canvas, SKColor ribbon)
    {
        canvas.DrawShaded(Box(-42, -66, 84, 70, 8), Cream, 2.8f, 5);
        canvas.DrawShaded(Box(-47, -74, 94, 21, 7), Cream.Lighten(0.4f), 2.6f, 3);
        canvas.DrawShaded(Box(-9, -74, 18, 78, 3), ribbon, 2.2f, 3);
        canvas.DrawScaled(0, -74, 0.76f, bow => GoodsPictures.Bow(bow, ribbon));
    }
}
