using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;

namespace Vantry.Packing;

/// <summary>
/// The entrances on the map that lead to other places. Each part is drawn around its joint, and the base stands on (0, 0).
/// </summary>
internal static class EntrancePictures
{
    private static readonly SKColor s_Red = Colors.Rgb(0xF2797E);
    private static readonly SKColor s_Blue = Colors.Rgb(0x6FA8E8);

    public static readonly Dictionary<string, Action<SKCanvas>> All = new()
    {
        ["Entrance/PaintedDoor/base"] = PaintedDoor,
        ["Entrance/PaintedDoor/swing"] = Lock,
        ["Entrance/PaintedDoor/key"] = Key,
        ["Entrance/CloudLift/base"] = Landing,
        ["Entrance/CloudLift/swing"] = Basket,
        ["Entrance/CloudLift/top"] = Cloud,
        ["Entrance/TradeRaft/base"] = TradeRaft.Draw,
        ["Entrance/TradeRaft/swing"] = TradeRaft.Pennant,
        ["Entrance/LanternTree/base"] = LanternTree,
        ["Entrance/LanternTree/swing"] = static canvas => Lantern(canvas, s_Red),
        ["Entrance/LanternTree/other"] = static canvas => Lantern(canvas, Lamp),
    };

    public static Album Album => Album.Of("entrances", [], All.Select(static each => new Picture(each.Key, MapPictures.Area, each.Value)));

    // The door to the stages, with a keyhole for each of its four keys.
    private static void PaintedDoor(SKCanvas canvas)
    {
        canvas.DrawShaded(RoundedPolygon(10, -64, -4, 0, -34, 64, -4, 0, 26), Stone, 2, 5);
        canvas.DrawShaded(RoundedPolygon(8, -50, -10, 0, -34, 50, -10, 0, 13), Stone.Lighten(0.25f), 2, 3);
        canvas.DrawShaded(Arch(45, 132), Wood, 3, 5);
        canvas.DrawShaded(Arch(33, 119), Title, 2, 3);
        using (var panel = Arch(33, 119))
        {
            canvas.Save();
            canvas.ClipPath(panel, antialias: true);
            foreach (
                var (x, length, color) in ((float, float, SKColor)[])[(-24, 62, Lamp), (-9, 36, s_Red), (8, 52, Cream), (22, 74, s_Blue)]
            )
            {
                canvas.DrawLine(x, -124, x, -118 + length, Line(color, 13));
            }

            canvas.Restore();
        }

        canvas.DrawPath(Arch(33, 119), Line(Title.Darken(0.35f), 2.4f));
        int i = 0;
        foreach (var color in (SKColor[])[s_Red, Lamp, Green, s_Blue])
        {
            float x = -27 + i * 18;
            float y = -34 - (i is 1 or 2 ? 7 : 0);
            canvas.DrawShaded(Oval(x, y, 8, 9), color.Lighten(0.2f), 2, 2);
            canvas.DrawCircle(x, y - 2, 2.6f, Fill(Ink));
            canvas.DrawPath(RoundedPolygon(1, x, y - 2, x + 2.6f, y + 5, x - 2.6f, y + 5), Fill(Ink));
            i++;
        }
    }

    // A doorway that stands on (0, 0) and reaches w to each side.
    private static SKPath Arch(float w, float h) =>
        Shape(b =>
        {
            float bend = w * 0.55f;
            b.MoveTo(-w, 0);
            b.LineTo(-w, w - h);
            b.CubicTo(-w, w - h - bend, -bend, -h, 0, -h);
            b.CubicTo(bend, -h, w, w - h - bend, w, w - h);
            b.LineTo(w, 0);
            b.Close();
        });

    private static void Lock(SKCanvas canvas)
    {
        canvas.Arc(0, 8, 9, 180, 180, Stone.Darken(0.3f), 5);
        canvas.DrawShaded(Box(-13, 7, 26, 22, 7), Gold, 2, 3);
        canvas.DrawCircle(0, 17, 3.4f, Fill(Gold.Darken(0.55f)));
    }

    // A key in its keyhole, which is at (0, 0).
    private static void Key(SKCanvas canvas)
    {
        canvas.DrawOval(0, 15, 6.5f, 6, Line(Gold.Darken(0.55f), 6.5f));
        canvas.DrawShaded(Box(-2.5f, -4, 5, 13, 2), Gold, 2, 1);
        canvas.DrawOval(0, 15, 6.5f, 6, Line(Gold, 3.2f));
    }

    private static void Landing(SKCanvas canvas)
    {
        canvas.DrawShaded(RoundedPolygon(12, -58, 0, 0, -30, 58, 0, 0, 30), Wood.Lighten(0.15f), 2, 5);
        Planks(canvas, 52, 26, 0);
        canvas.DrawShaded(RoundedPolygon(6, -22, 0, 0, -11, 22, 0, 0, 11), s_Red.Lighten(0.3f), 2, 1);
    }

    // A small house that hangs from a cloud like a basket. The string begins at the cloud.
    private static void Basket(SKCanvas canvas)
    {
        canvas.DrawLine(0, 0, 0, 46, Line(SoilDeep, 3));
        canvas.DrawLine(0, 44, -26, 72, Line(SoilDeep, 2.4f));
        canvas.DrawLine(0, 44, 26, 72, Line(SoilDeep, 2.4f));
        canvas.DrawShaded(Box(-24, 70, 48, 34, 5), Wall, 2, 3);
        canvas.DrawShaded(RoundedPolygon(6, -34, 74, 0, 46, 34, 74), Colors.Rgb(0xF58A6E), 2, 4);
        canvas.DrawShaded(Box(-8, 80, 16, 24, 8), Title, 2, 2);
        canvas.DrawShaded(RoundedPolygon(7, -31, 100, 31, 100, 24, 122, -24, 122), Wood, 2, 4);
        for (int i = -2; i <= 2; i++)
        {
            canvas.DrawLine(i * 10, 103, i * 9, 119, Line(Wood.Darken(0.25f), 2.4f));
        }
    }

    private static void Cloud(SKCanvas canvas)
    {
        var cloud = OvalUnion(-34, 4, 32, 22, 34, 4, 32, 22, -12, -12, 30, 26, 18, -8, 28, 24, 0, 10, 46, 22);
        canvas.DrawShaded(cloud, Colors.Rgb(0xF4FBFF), 2, 6);
    }

    private static void LanternTree(SKCanvas canvas)
    {
        canvas.DrawOval(4, 2, 34, 13, Fill(GrassB.Darken(0.3f).Fade(0.5f)));
        canvas.DrawShaded(RoundedPolygon(8, -11, 4, 12, 4, 6, -70, -5, -70), Wood, 2, 4);
        canvas.DrawLine(0, -66, -42, -88, Line(Wood.Darken(0.2f), 7));
        canvas.DrawLine(0, -66, 42, -80, Line(Wood.Darken(0.2f), 7));
        canvas.DrawShaded(OvalUnion(-32, -98, 30, 20, 30, -94, 32, 20, 0, -114, 36, 24), Green.Lighten(0.15f), 3, 7);
        canvas.DrawCircle(-18, -108, 4, Fill(s_Red.Lighten(0.4f)));
        canvas.DrawCircle(16, -120, 4, Fill(s_Red.Lighten(0.4f)));
        canvas.DrawCircle(34, -98, 4, Fill(s_Red.Lighten(0.4f)));
    }

    private static void Lantern(SKCanvas canvas, SKColor color)
    {
        canvas.DrawLine(0, 0, 0, 14, Line(SoilDeep, 2.4f));
        canvas.DrawShaded(Oval(0, 28, 15, 16), color, 2, 4);
        canvas.DrawOval(0, 29, 7, 10, Fill(Lamp.Lighten(0.6f).Fade(0.7f)));
        canvas.DrawShaded(Box(-7, 11, 14, 5, 2), Wood, 1.6f, 1);
        canvas.DrawShaded(Box(-6, 42, 12, 5, 2), Wood, 1.6f, 1);
    }

    // The seams between the planks of a floor that reaches w to each side.
    private static void Planks(SKCanvas canvas, float w, float h, float y)
    {
        for (float t = 0.125f; t < 1; t += 0.125f)
        {
            canvas.DrawLine(-w + w * t, y + h * t, w * t, y - h + h * t, Line(Wood.Darken(0.25f), 2));
        }
    }
}
