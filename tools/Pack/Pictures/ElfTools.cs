using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;

namespace Vantry.Packing;

/// <summary>The tools in the hands of elves. (0, 0) is the shoulder.</summary>
internal static class ElfTools
{
    public static void Draw(SKCanvas canvas, string tool)
    {
        if (tool is not ("can" or "basket" or "key" or "lantern" or "book" or "flute"))
        {
            canvas.DrawShaded(Box(-3, 22, 6, 40, 3), Wood, 2, 1);
        }

        switch (tool)
        {
            case "hammer":
                canvas.DrawShaded(Box(-15, 56, 30, 16, 5), Stone.Darken(0.25f));
                break;
            case "basket":
                canvas.DrawArc(new SKRect(-15, 26, 15, 66), 180, 180, useCenter: false, Line(Wood.Darken(0.25f), 4));
                canvas.DrawShaded(RoundedPolygon(6, -20, 46, 20, 46, 14, 70, -14, 70), Wood.Lighten(0.25f), 2, 3);
                break;
            case "broom":
                canvas.DrawShaded(RoundedPolygon(4, -5, 58, 5, 58, 14, 84, -14, 84), Lamp, 2, 3);
                break;
            case "net":
                canvas.DrawShaded(Oval(0, 74, 15, 13), Foam, 2.2f, 3);
                break;
            case "key":
                canvas.DrawShaded(Box(-3, 44, 6, 30, 2), Gold, 2, 1);
                canvas.DrawShaded(Box(0, 62, 12, 6, 2), Gold, 2, 1);
                canvas.DrawShaded(Oval(0, 40, 10, 10), Gold, 2, 2);
                break;
            case "lantern":
                canvas.DrawShaded(Box(-10, 42, 20, 27, 6), Lamp.Lighten(0.3f), 2, 3);
                canvas.DrawShaded(Box(-12, 38, 24, 7, 3), SoilDeep, 1.8f, 1);
                canvas.DrawShaded(Box(-12, 66, 24, 6, 3), SoilDeep, 1.8f, 1);
                break;
            case "brush":
                canvas.DrawShaded(Leaf(0, 58, 24, 10, 90), Stop, 2, 2);
                break;
            case "flute":
                canvas.DrawShaded(Box(-5, 8, 10, 60, 5), Wood.Lighten(0.35f), 2, 2);
                for (int i = 0; i < 4; i++)
                {
                    canvas.DrawCircle(0, 38 + i * 7, 1.8f, Fill(SoilDeep));
                }

                break;
            case "umbrella":
                canvas.DrawShaded(Leaf(0, 30, 54, 13, 90), Calm, 2, 3);
                break;
            case "book":
                canvas.DrawShaded(Box(-14, 32, 28, 34, 4), Title, 2, 3);
                canvas.DrawShaded(Box(-9, 36, 18, 7, 2), Cream, 1.2f, 1);
                break;
            case "wand":
                canvas.DrawShaded(Star(0, 66, 13), Gold, 2, 2);
                break;
            case "spoon":
                canvas.DrawShaded(Oval(0, 64, 10, 12), Wood.Lighten(0.2f), 2, 2);
                break;
            case "can":
                canvas.DrawShaded(RoundedPolygon(3, -14, 50, 14, 58, 34, 36, 38, 40, 18, 68), Calm, 2, 2);
                canvas.DrawShaded(RoundedPolygon(5, -18, 38, 14, 38, 16, 66, -20, 66), Calm);
                break;
        }
    }
}
