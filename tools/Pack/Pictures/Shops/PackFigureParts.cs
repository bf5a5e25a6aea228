using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;
using static Vantry.Packing.Fittings;

namespace Vantry.Packing;

/// <summary>The parts of the figures that play in packs and draws, each about its joint. How they move stands in the game's PackFigures.</summary>
internal static class PackFigureParts
{
    private const float c_Density = 1.5f;

    private static readonly SKRect s_Area = new(-330, -330, 330, 660);
    private static readonly SKColor s_Parchment = Colors.Rgb(0xFFF1CF), s_Wicker = Colors.Rgb(0xDDA766);

    private static readonly Dictionary<string, Action<SKCanvas>> s_Parts = new()
    {
        ["Gacha/Scroll/light"] = static canvas => Shine(canvas, 320),
        ["Gacha/Scroll/paper"] = Parchment,
        ["Gacha/Scroll/top"] = static canvas => Rod(canvas, true),
        ["Gacha/Scroll/bottom"] = static canvas => Rod(canvas, false),
        ["Trigger/Land/light"] = static canvas => Shine(canvas, 260),
        ["Trigger/Land/back"] = static canvas => Cloud(canvas, 1, -150, -8, 80, 50, -60, -46, 96, 70, 50, -40, 100, 66, 150, -6, 78, 48, 0, 8, 170, 46),
        ["Trigger/Land/left"] = static canvas => Cloud(canvas, 0, -70, 0, 76, 40, -10, -20, 66, 48, 56, 2, 64, 34),
        ["Trigger/Land/right"] = static canvas => Cloud(canvas, 0, -56, 2, 60, 32, 6, -18, 62, 46, 70, 0, 74, 38),
        ["Trigger/Plank/ropes"] = Ropes,
        ["Trigger/Plank/one"] = static canvas => Board(canvas, 130),
        ["Trigger/Plank/two"] = static canvas => Board(canvas, 210),
        ["MonthCard/Stamp/mark"] = Mark,
        ["MonthCard/Stamp/stamp"] = Stamp,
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
        ["Offer/book"] = Book,
        ["Offer/left"] = static canvas => PaperTree(canvas, Green),
        ["Offer/right"] = static canvas => PaperTree(canvas, Pink),
        ["Offer/near"] = Hedge,
        ["Offer/Garden/far"] = static canvas => Far(canvas, Calm.Light(0.3f), Hills),
        ["Offer/Closet/far"] = static canvas => Far(canvas, Lilac.Light(0.3f), Wardrobe),
        ["Offer/Endless/far"] = static canvas => Far(canvas, Gold.Light(0.4f), Steps),
        ["PiggyBank/light"] = static canvas => Shine(canvas, 230),
        ["PiggyBank/tail"] = Tail,
        ["PiggyBank/coin"] = static canvas => Gems.Gem(canvas, 0, 0, 34),
        ["PiggyBank/legs"] = Trotters,
        ["PiggyBank/body"] = Pig,
        ["PiggyBank/earL"] = static canvas => Ear(canvas, -1),
        ["PiggyBank/earR"] = static canvas => Ear(canvas, 1),
    };

    public static Album Album => Album.Of("packfigures", [], s_Parts.Select(static each => new Picture(each.Key, s_Area, each.Value, c_Density)));

    private static void Cloud(SKCanvas canvas, float far, params float[] heaps)
    {
        using var cloud = Blob(heaps);
        using var under = Blurred(Dusk.Fade(0.22f), 7);
        canvas.DrawPath(cloud.Moved(3, 10), under);
        canvas.DrawPath(cloud, Down(cloud.Bounds, White, White, Colors.Rgb(0xDCE6FB).Mix(Mist, far * 0.3f)));
        canvas.DrawPath(cloud, Line(Mist.Dark(0.1f).Fade(0.8f), 2.6f));
        canvas.Arc(heaps[4], heaps[5], heaps[7] * 0.6f, 190, 80, White, 8);
    }

    // It hangs from its joint; whoever was drawn stands on the lawn at its foot.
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
        canvas.DrawPath(sheet, Line(s_Parchment.Dark(0.5f), 6));
        canvas.DrawPath(sheet, Down(sheet.Bounds, s_Parchment.Dark(0.12f), s_Parchment, White, s_Parchment, s_Parchment.Dark(0.1f)));
        var picture = new SKRect(-182, 46, 182, 562);
        canvas.Save();
        canvas.ClipRoundRect(new SKRoundRect(picture, 30), SKClipOperation.Intersect, true);
        canvas.DrawRect(picture, Down(picture, Colors.Rgb(0x9BDDEB), Colors.Rgb(0xE9F8EC), Colors.Rgb(0xFFF6D6)));
        for (int i = 0; i < 16; i++)
        {
            canvas.At(0, 330, i * 22.5f, () => canvas.DrawPath(Soft(1, -3, 0, 3, 0, 44, -420, -44, -420), Fill(Lamp.Light(0.5f).Fade(0.6f))));
        }
        canvas.DrawCircle(0, 330, 200, Around(0, 330, 200, White, White.Fade(0.5f), White.Fade(0)));
        canvas.Toy(Oval(-110, 556, 190, 74), GrassB, 0, 5);
        canvas.Toy(Oval(90, 572, 230, 78), GrassA, 0, 6);
        canvas.Put(-132, 500, 1.3f, Plants.Bush);
        canvas.Put(138, 512, 1.4f, Plants.Flowers);
        canvas.Restore();
        canvas.DrawRoundRect(picture, 30, 30, Line(Gold.Dark(0.3f), 9));
        canvas.DrawRoundRect(picture, 30, 30, Line(Gold.Light(0.2f), 5));
        foreach (var (x, y) in ((float, float)[])[(-182, 46), (182, 46), (-182, 562), (182, 562)])
        {
            canvas.Toy(Star(x * 0.96f, y + (y < 100 ? 8 : -8), 19, 0.6f, 8, 0.3f), Coral, 2.4f, 3);
        }
    }

    private static void Rod(SKCanvas canvas, bool isTop)
    {
        foreach (int side in (int[])[-1, 1])
        {
            if (isTop)
            {
                canvas.DrawLine(side * 150, -10, 0, -110, Line(Coral.Dark(0.5f), 10));
                canvas.DrawLine(side * 150, -10, 0, -110, Line(Coral.Light(0.1f), 6));
            }
            else
            {
                canvas.DrawLine(side * 252, 10, side * 252, 44, Line(Coral.Dark(0.5f), 8));
                canvas.Toy(Soft(5, side * 252 - 13, 40, side * 252 + 13, 40, side * 252 + 17, 92, side * 252 - 17, 92), Coral, 2.4f, 3);
                canvas.Toy(Oval(side * 252, 40, 12, 10), Gold, 2.2f, 3);
            }
            canvas.Toy(Oval(side * 252, 0, 21, 25), Gold, 3, 5);
        }
        canvas.Toy(Box(-242, -22, 484, 44, 17), Wood.Light(0.08f), 3, 6);
        canvas.Toy(Box(-218, -26, 436, 52, 15), s_Parchment.Dark(0.04f), 2.6f, 7);
        if (isTop)
        {
            canvas.Toy(Oval(0, -112, 17, 17), Gold, 2.8f, 4);
        }
    }

    private static void Ropes(SKCanvas canvas)
    {
        foreach (int side in (int[])[-1, 1])
        {
            canvas.DrawLine(side * 104, 0, side * 104, -326, Line(Wood.Dark(0.4f), 8));
            canvas.DrawLine(side * 104, 0, side * 104, -326, Line(Cream.Dark(0.05f), 4));
        }
    }

    private static void Board(SKCanvas canvas, float half)
    {
        canvas.Toy(Box(-half, 0, half * 2, 24, 9), Wood.Light(0.14f), 3, 5);
        canvas.DrawLine(-half + 14, 8, half - 14, 8, Line(Wood.Dark(0.16f), 2.6f));
        int flowers = (int)(half / 24);
        for (int i = 0; i <= flowers; i++)
        {
            float x = -half + 18 + (half * 2 - 36) * i / flowers;
            Flower(canvas, x, 30, 6, i % 3 == 0 ? Pink : i % 3 == 1 ? White : Gold);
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
        canvas.Toy(Soft(16, -88, 6, 88, 6, 80, -34, -80, -34), Stop, 3, 5);
        canvas.Round(Lathe.Turned(0.2f, 46, 62, 66, 58, 82, 26, 112, 19, 138, 31, 168, 34, 188, 20), Wood.Light(0.1f), 3, 6);
        canvas.DrawPath(Star(0, -12, 15, 0.5f), Fill(Gold.Light(0.3f)));
    }

    private static void Washing(SKCanvas canvas)
    {
        using var rope = Shape(b => { b.MoveTo(-330, -24); b.QuadTo(0, 44, 330, -24); });
        canvas.DrawPath(rope, Line(Wood.Dark(0.45f), 9));
        canvas.DrawPath(rope, Line(Cream.Dark(0.04f), 5));
        SKColor[] flags = [Coral, Gold, Mint, Blue, Lilac];
        for (int i = 0; i < 14; i++)
        {
            float t = (i + 0.5f) / 14, x = -330 + 660 * t, y = -24 + 2 * t * (1 - t) * 68;
            if (i is not (2 or 6 or 7 or 11))
            {
                canvas.Toy(Soft(4, x - 15, y, x + 15, y + (0.5f - t) * 6, x, y + 30), flags[i % 5].Light(0.1f), 2, 2.4f);
            }
        }
    }

    private static void Shine(SKCanvas canvas, float r) =>
        canvas.DrawCircle(0, 0, r, Around(0, 0, r, White, Colors.Rgb(0xFFF6D8).Fade(0.7f), Colors.Rgb(0xFFF6D8).Fade(0)));

    private static void Basket(SKCanvas canvas, SKColor ribbon)
    {
        canvas.Bend(s_Wicker.Dark(0.1f), 9, b => { b.MoveTo(-62, 104); b.CubicTo(-70, 8, -20, 0, 0, 0); b.CubicTo(20, 0, 70, 8, 62, 104); });
        canvas.Toy(Oval(0, 0, 12, 12), Gold, 2.4f, 3);
        using var body = Soft(16, -78, 100, 78, 100, 62, 184, -62, 184);
        canvas.Toy(body, s_Wicker, 3, 6);
        canvas.Save();
        canvas.ClipPath(body, SKClipOperation.Intersect, true);
        for (int row = 0; row < 5; row++)
        {
            for (int i = -5; i <= 5; i++)
            {
                canvas.Arc(i * 17 + row % 2 * 8, 112 + row * 17, 8, 200, 140, s_Wicker.Dark(0.26f), 3);
            }
        }
        canvas.Restore();
        canvas.Toy(Box(-73, 134, 146, 15, 4), ribbon, 2.2f, 2);
        canvas.Toy(Box(-84, 94, 168, 18, 9), s_Wicker.Light(0.16f), 2.8f, 4);
    }

    private static void Cloth(SKCanvas canvas, SKColor color)
    {
        using var cloth = Soft(13, -72, 0, -50, -26, 0, -34, 50, -26, 72, 0, 62, 22, 34, 12, 0, 28, -34, 12, -62, 22);
        canvas.Toy(cloth, color, 2.6f, 4);
        canvas.Save();
        canvas.ClipPath(cloth, SKClipOperation.Intersect, true);
        for (int i = -3; i <= 3; i++)
        {
            canvas.DrawLine(i * 24, -40, i * 27, 40, Line(White.Fade(0.45f), 7));
            canvas.DrawLine(-90, i * 18, 90, i * 18, Line(White.Fade(0.35f), 6));
        }
        canvas.Restore();
    }

    private static void Gift(SKCanvas canvas, SKColor ribbon)
    {
        canvas.Toy(Box(-42, -66, 84, 70, 8), Cream, 2.8f, 5);
        canvas.Toy(Box(-47, -74, 94, 21, 7), Cream.Light(0.4f), 2.6f, 3);
        canvas.Toy(Box(-9, -74, 18, 78, 3), ribbon, 2.2f, 3);
        canvas.Put(0, -74, 0.76f, bow => GoodsPictures.Bow(bow, ribbon));
    }

    // It lies open, its pages to the left and right of the fold.
    private static void Book(SKCanvas canvas)
    {
        canvas.DrawOval(8, 40, 300, 34, Fill(Plum.Fade(0.24f)));
        canvas.Toy(Soft(14, -260, -56, 260, -56, 300, 44, -300, 44), Coral, 3.2f, 6);
        foreach (int side in (int[])[-1, 1])
        {
            using var page = Shape(b =>
            {
                b.MoveTo(0, 22);
                b.CubicTo(side * 80, -4, side * 190, 10, side * 280, 26);
                b.LineTo(side * 244, -54);
                b.CubicTo(side * 160, -72, side * 70, -72, 0, -54);
                b.Close();
            });
            canvas.Toy(page, Cream, 2.6f, 5);
            canvas.Save();
            canvas.ClipPath(page, SKClipOperation.Intersect, true);
            canvas.DrawOval(side * 130, -18, 116, 32, Fill(GrassA));
            canvas.DrawOval(side * 110, -22, 70, 16, Fill(GrassA.Light(0.3f)));
            canvas.Restore();
        }
        canvas.DrawLine(0, -54, 0, 22, Line(InkPale, 4));
    }

    /// <summary>What stands up last: a sky cut out of card, and in front of it what the offer is about.</summary>
    private static void Far(SKCanvas canvas, SKColor sky, Action<SKCanvas> draw)
    {
        using var card = Blob(0, -150, 190, 150, -130, -96, 96, 96, 130, -96, 96, 96);
        using var cut = Box(-240, -320, 480, 320, 4);
        using var whole = card.Op(cut, SKPathOp.Intersect);
        canvas.DrawPath(whole, Line(sky.Dark(0.45f), 12));
        canvas.DrawPath(whole, Line(White, 8));
        canvas.DrawPath(whole, Down(whole.Bounds, sky, sky.Light(0.6f), Cream));
        canvas.Save();
        canvas.ClipPath(whole, SKClipOperation.Intersect, true);
        for (int i = -4; i <= 4; i++)
        {
            canvas.At(0, -20, i * 20, () => canvas.DrawPath(Soft(1, -3, 0, 3, 0, 34, -330, -34, -330), Fill(White.Fade(0.4f))));
        }
        canvas.DrawOval(0, 6, 250, 46, Fill(GrassB));
        draw(canvas);
        canvas.Restore();
    }

    private static void Hills(SKCanvas canvas)
    {
        canvas.Toy(Star(96, -196, 50, 0.72f, 12, 0.2f), Gold, 2.6f, 4);
        canvas.Toy(Oval(96, -196, 27, 27), Lamp.Light(0.3f), 2, 3);
        foreach (var (x, y, size) in ((float, float, float)[])[(-92, -206, 1), (20, -258, 0.7f)])
        {
            using var cloud = Blob(x - 30 * size, y, 26 * size, 15 * size, x, y - 12 * size, 28 * size, 22 * size, x + 30 * size, y, 28 * size, 15 * size);
            canvas.Toy(cloud, White, 2.4f, 4);
        }
        canvas.Toy(Oval(-130, 10, 150, 104), Green.Light(0.24f), 2.6f, 5);
        canvas.Toy(Oval(130, 16, 160, 92), GrassB, 2.6f, 5);
        canvas.Put(-150, -76, 0.9f, Buildings.Mill);
        canvas.Toy(Oval(0, 40, 260, 84), GrassA, 2.6f, 5);
    }

    public static void Wardrobe(SKCanvas canvas)
    {
        canvas.Toy(Box(-92, -250, 184, 236, 12), Wood, 3, 6);
        canvas.Toy(Box(-102, -264, 204, 24, 10), Wood.Light(0.18f), 3, 4);
        canvas.DrawRoundRect(-76, -232, 152, 204, 8, 8, Fill(SoilDeep));
        canvas.DrawLine(-74, -214, 74, -214, Line(Gold, 6));
        foreach (var (x, color) in ((float, SKColor)[])[(-46, Coral), (-4, Blue), (40, Lilac)])
        {
            canvas.Toy(Soft(12, x - 13, -204, x + 13, -204, x + 29, -88, x - 29, -88), color, 2.4f, 4);
            canvas.DrawLine(x, -214, x, -204, Line(Gold, 3));
        }
        foreach (int side in (int[])[-1, 1])
        {
            canvas.Toy(Soft(8, side * 92, -248, side * 150, -228, side * 150, -2, side * 92, -18), Wood.Light(0.1f), 2.8f, 5);
            canvas.DrawCircle(side * 104, -128, 5, Fill(Gold));
        }
    }

    // Each with a present, and there is always another one.
    private static void Steps(SKCanvas canvas)
    {
        SKColor[] colors = [Coral, Blue, Mint, Lilac];
        for (int i = 3; i >= 0; i--)
        {
            float x = -132 + i * 82, height = 52 + i * 54;
            canvas.Toy(Box(x - 40, -height, 82, height + 10, 7), Cream.Dark(i * 0.02f), 2.8f, 5);
            canvas.Toy(Box(x - 44, -height - 6, 90, 16, 7), colors[i].Light(0.2f), 2.4f, 3);
            canvas.Put(x, -height - 8, 0.6f, gift => Gift(gift, colors[i]));
        }
    }

    private static void PaperTree(SKCanvas canvas, SKColor color)
    {
        canvas.Toy(Box(-11, -70, 22, 72, 4), Wood.Light(0.1f), 2.6f, 4);
        using var crown = Blob(-30, -96, 34, 32, 30, -94, 34, 32, 0, -130, 38, 38, 0, -86, 34, 26);
        canvas.DrawPath(crown, Line(color.Dark(0.45f), 11));
        canvas.DrawPath(crown, Line(White, 7));
        canvas.Toy(crown, color.Light(0.08f), 0, 6);
        foreach (var (x, y) in ((float, float)[])[(-30, -98), (2, -132), (28, -90), (-6, -88)])
        {
            canvas.Toy(Oval(x, y, 7, 7), color == Green ? Stop : Cream, 1.8f, 2);
        }
    }

    private static void Hedge(SKCanvas canvas)
    {
        for (int i = -3; i <= 3; i++)
        {
            using var bush = Blob(i * 58 - 14, -12, 22, 18, i * 58 + 14, -12, 22, 18, i * 58, -24, 22, 18);
            canvas.DrawPath(bush, Line(Green.Dark(0.45f), 9));
            canvas.DrawPath(bush, Line(White, 5.4f));
            canvas.Toy(bush, Green.Light(0.1f + (i & 1) * 0.14f), 0, 4);
            canvas.DrawCircle(i * 58 - 8, -20, 4.6f, Fill(i % 2 == 0 ? Pink : Cream));
            canvas.DrawCircle(i * 58 + 12, -12, 4.6f, Fill(Gold));
        }
    }

    private static void Tail(SKCanvas canvas) => canvas.Bend(Pink.Dark(0.1f), 13, b =>
    {
        b.MoveTo(0, 0);
        b.CubicTo(34, -12, 40, 22, 22, 18);
        b.CubicTo(6, 12, 26, -16, 50, -6);
    });

    private static void Trotters(SKCanvas canvas)
    {
        canvas.DrawOval(10, 4, 158, 22, Fill(Plum.Fade(0.24f)));
        foreach (int x in (int[])[-84, -34, 44, 92])
        {
            canvas.Toy(Soft(10, x - 22, -58, x + 22, -58, x + 18, 2, x - 18, 2), Pink.Dark(0.06f), 2.8f, 4);
            canvas.Toy(Box(x - 19, -12, 38, 15, 6), Coral.Light(0.1f), 2.2f, 2);
        }
    }

    /// <summary>China, mended once, and painted by somebody who likes flowers.</summary>
    private static void Pig(SKCanvas canvas)
    {
        using var body = Blob(12, -122, 148, 104, -56, -122, 96, 88);
        canvas.Round(body, Pink.Light(0.12f), 3.2f, 9);
        canvas.Toy(Box(-18, -226, 78, 17, 8), Pink.Dark(0.12f), 2.6f, 2);
        canvas.DrawRoundRect(-9, -221, 60, 8, 4, 4, Fill(Plum.Light(0.1f)));
        foreach (var (x, y, size) in ((float, float, float)[])[(60, -112, 1.2f), (106, -150, 0.8f), (24, -72, 0.85f), (112, -88, 0.7f)])
        {
            canvas.Put(x, y, size, static flower =>
            {
                for (int i = 0; i < 5; i++)
                {
                    var (sin, cos) = MathF.SinCos(i * MathF.Tau / 5);
                    flower.DrawCircle(sin * 12, -cos * 12, 9.5f, Fill(Cream));
                }
                flower.DrawCircle(0, 0, 7, Fill(Gold));
            });
        }
        using var mended = Shape(b => { b.MoveTo(150, -150); b.LineTo(130, -134); b.LineTo(138, -116); b.LineTo(118, -100); });
        canvas.DrawPath(mended, Line(Gold.Dark(0.06f), 5));
        foreach (int x in (int[])[-112, -42])
        {
            canvas.DrawOval(x, -138, 9, 12, Fill(Ink));
            canvas.DrawCircle(x - 3, -143, 3.6f, Fill(White));
            canvas.DrawOval(x + (x < -80 ? -14 : 20), -108, 16, 9, Fill(Coral.Fade(0.45f)));
        }
        canvas.Toy(Oval(-82, -108, 31, 23), Pink.Dark(0.04f), 2.8f, 4);
        canvas.DrawOval(-92, -108, 4.6f, 7, Fill(Pink.Dark(0.5f)));
        canvas.DrawOval(-72, -108, 4.6f, 7, Fill(Pink.Dark(0.5f)));
        canvas.Arc(-80, -84, 15, 30, 120, Ink, 4);
    }

    private static void Ear(SKCanvas canvas, int side)
    {
        canvas.Toy(Soft(13, -24, 6, side * 12, -56, 26, 6), Pink, 3, 5);
        canvas.DrawPath(Soft(8, -11, 0, side * 8, -34, 13, 0), Fill(Coral.Light(0.2f)));
    }
}
