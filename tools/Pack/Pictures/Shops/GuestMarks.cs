using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;
using static Vantry.Packing.Fittings;

namespace Vantry.Packing;

/// <summary>The marks of the VIP levels: a picture on a plate. Higher levels have leaves around it, the highest ones stars.</summary>
internal static class GuestMarks
{
    private static readonly SKColor s_China = Colors.Rgb(0xFFFBF4);

    private static readonly (SKColor Color, float Size, float Y, Action<SKCanvas> Draw)[] s_All =
    [
        (Quality[0], 1.28f, 42, Entrance),
        (Copper, 0.74f, 36, BathThings.Cup),
        (Pink, 0.76f, 42, Socks),
        (Gold, 0.95f, 42, Stew),
        (Lilac, 0.82f, 42, DrawerThings.Keys),
        (Title, 0.92f, 42, Bath),
    ];

    public static IEnumerable<Picture> All =>
        s_All.Select(
            static (mark, level) =>
                new Picture(
                    $"UserInfo/Vip{level}",
                    UiPictures.Area,
                    canvas =>
                    {
                        Plate(canvas, mark.Color, level);
                        canvas.DrawScaled(0, mark.Y, mark.Size, mark.Draw);
                    }
                )
        );

    private static void Plate(SKCanvas canvas, SKColor color, int level)
    {
        if (level > 1)
        {
            foreach (int side in (int[])[-1, 1])
            {
                for (int i = 0; i < 5; i++)
                {
                    var (sin, cos) = MathF.SinCos(0.5f + i * 0.42f);
                    canvas.DrawShaded(
                        Leaf(side * sin * 50, cos * 50, 21, 9, side > 0 ? -10 - i * 24 : -170 + i * 24),
                        level > 3 ? Gold : Green,
                        2.2f,
                        2
                    );
                }
            }
        }

        canvas.DrawShaded(Star(0, 0, 57, 0.92f, 16, 0.2f), color, 2.8f, 5);
        canvas.DrawShaded(Oval(0, 0, 47, 47), Cream, 2, 3);
        canvas.DrawCircle(0, 0, 43, RadialGradient(0, 0, 40, White, color.Lighten(0.72f)));
        if (level > 3)
        {
            foreach (var (x, y, size) in ((float, float, float)[])[(0, -56, 14), (-24, -51, 9), (24, -51, 9)])
            {
                canvas.DrawShaded(Star(x, y, size), Gold.Lighten(0.2f), 2.2f, 2);
            }
        }
    }

    private static void Entrance(SKCanvas canvas)
    {
        Door(canvas, 19, 56, Coral, Wood);
        canvas.DrawShaded(RoundedPolygon(3, -28, -4, 28, -4, 33, 6, -33, 6), Green.Lighten(0.1f), 2.2f, 2);
    }

    private static void Socks(SKCanvas canvas)
    {
        canvas.DrawScaled(-34, -4, 0.9f, DrawerThings.Sock);
        canvas.DrawScaled(14, 4, 0.9f, DrawerThings.Sock);
    }

    /// <summary>A pot of stew.</summary>
    private static void Stew(SKCanvas canvas)
    {
        foreach (var (x, y) in ((float, float)[])[(-14, -66), (14, -72)])
        {
            using var steam = Shape(b =>
            {
                b.MoveTo(x, y + 12);
                b.CubicTo(x - 10, y, x + 10, y - 8, x, y - 20);
            });
            canvas.DrawPath(steam, Line(InkPale, 8));
            canvas.DrawPath(steam, Line(White, 4.6f));
        }

        foreach (int side in (int[])[-1, 1])
        {
            canvas.DrawOval(side * 46, -32, 9, 8, Line(Stop.Darken(0.55f), 11));
            canvas.DrawOval(side * 46, -32, 9, 8, Line(Stop, 6.4f));
        }

        canvas.DrawTurnedBody(Stop, 0.22f, 0, 34, 12, 44, 42, 45);
        canvas.DrawOpening(42, 45, 0.24f, Stop.Lighten(0.3f), Colors.Rgb(0xF2A24B));
        foreach (var (x, y, color) in ((float, float, SKColor)[])[(-16, -43, Green), (4, -46, Coral), (20, -42, Gold)])
        {
            canvas.DrawShaded(Oval(x, y, 7, 4.6f), color, 1.6f, 1);
        }
    }

    /// <summary>A bath with a duck.</summary>
    private static void Bath(SKCanvas canvas)
    {
        canvas.DrawScaled(18, -42, 0.5f, BathThings.Duck);
        canvas.DrawShaded(OvalUnion(-36, -48, 15, 12, -14, -54, 18, 15, 8, -48, 14, 11, 38, -47, 13, 10), White, 2.2f, 3);
        foreach (int x in (int[])[-32, 32])
        {
            canvas.DrawShaded(Oval(x, -3, 9, 7), Gold, 2.2f, 2);
        }

        canvas.DrawShaded(RoundedPolygon(21, -58, -46, 58, -46, 46, -4, -46, -4), s_China, 2.6f, 5);
        canvas.DrawShaded(Box(-62, -51, 124, 12, 6), s_China, 2.4f, 2);
    }
}
