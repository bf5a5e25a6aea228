using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;
using static Vantry.Packing.Fittings;

namespace Vantry.Packing;

/// <summary>Goods of the mall for walls, in the size of its other small pictures.</summary>
internal static class WallGoods
{
    public static void Shelf(SKCanvas canvas)
    {
        canvas.DrawScaled(4, -16, 0.4f, SillThings.Books);
        canvas.DrawScaled(-54, -16, 0.66f, SillThings.Jar);
        canvas.DrawScaled(60, -16, 0.6f, SillThings.Cactus);
        foreach (int side in (int[])[-1, 1])
        {
            canvas.DrawShaded(RoundedPolygon(4, side * 64, -6, side * 48, -6, side * 62, 14), Wood.Darken(0.08f), 2.2f, 2);
        }

        canvas.DrawShaded(Box(-86, -18, 172, 14, 6), Wood.Lighten(0.12f), 2.8f, 4);
        canvas.DrawTurned(
            74,
            -8,
            8,
            () =>
            {
                canvas.DrawLine(0, 0, 0, 12, Line(Ink, 2));
                canvas.DrawShaded(Box(-10, 10, 20, 14, 3), Gold, 2, 2);
            }
        );
    }

    public static void IslandFaces(SKCanvas canvas)
    {
        canvas.DrawScaled(-46, -34, 0.62f, IslandMoods.Cupcake);
        canvas.DrawScaled(46, -34, 0.62f, IslandMoods.Clover);
        canvas.DrawScaled(0, -42, 0.76f, IslandMoods.Conch);
    }

    public static void Frames(SKCanvas canvas) => Hang(canvas, (-52, -4, 0.5f), (52, -4, 0.5f), (0, -18, 0.58f));

    public static void Row(SKCanvas canvas) =>
        Hang(canvas, (-76, -6, 0.3f), (-38, -12, 0.3f), (0, -8, 0.3f), (38, -14, 0.3f), (76, -2, 0.3f));

    public static void Wall(SKCanvas canvas)
    {
        MallGoods.Shadow(canvas, 80);
        canvas.DrawShaded(Box(-82, -96, 164, 96, 8), Brick.Lighten(0.3f), 2.8f, 5);
        for (int i = 0; i < 20; i++)
        {
            float x = -76 + i % 5 * 29 + i / 5 % 2 * 13;
            canvas.DrawRoundRect(x, -88 + i / 5 * 21, 22, 13, 4, 4, Fill(Brick.Lighten(0.12f + i * 7 % 5 * 0.05f)));
        }

        Hang(canvas, (-42, -48, 0.3f), (36, -50, 0.32f), (-36, -10, 0.28f), (40, -8, 0.3f), (0, -24, 0.36f));
    }

    private static void Hang(SKCanvas canvas, params (float X, float Y, float Size)[] frames)
    {
        foreach (var (x, y, size) in frames)
        {
            canvas.DrawScaled(x, y, size, PoolThings.EmptyFrame);
        }
    }
}
