using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;

namespace Vantry.Packing;

/// <summary>The hats of elves, each made of a few shapes. (0, 0) is the neck.</summary>
internal static class ElfHats
{
    public static void Draw(SKCanvas canvas, ElfDress dress)
    {
        switch (dress.Hat)
        {
            case "straw":
                canvas.DrawShaded(Oval(1, -84, 62, 15), Colors.Rgb(0xF6D37C), 2.4f, 4);
                canvas.DrawShaded(RoundedPolygon(16, -34, -84, -28, -116, 30, -116, 36, -84), Colors.Rgb(0xF9DC8E), 2.4f, 4);
                canvas.DrawShaded(RoundedPolygon(4, -35, -82, -33, -94, 35, -94, 37, -82, 0, -78), Stop, 1.8f, 2);
                break;
            case "chef":
                canvas.DrawShaded(OvalUnion(-20, -112, 20, 17, 20, -112, 20, 17, 0, -120, 22, 20), White, 2.4f, 5);
                canvas.DrawShaded(Box(-27, -108, 54, 20, 6), Cream, 2.4f);
                break;
            case "pointed":
                canvas.DrawShaded(RoundedPolygon(8, -42, -82, 0, -92, 44, -82, 20, -128, 40, -156, -4, -140), dress.Top, 2.4f, 5);
                canvas.DrawShaded(Oval(38, -150, 8, 8), Gold, 2, 2);
                canvas.DrawShaded(Oval(0, -84, 46, 9), dress.Trim, 2.2f, 2);
                break;
            case "shell":
                foreach (int a in (int[])[-140, -40, -115, -65, -90])
                {
                    canvas.DrawShaded(Leaf(0, -80, 38, 17, a), dress.Trim.BlendRgb(Stop, 0.25f), 2);
                }

                canvas.DrawShaded(Oval(0, -82, 14, 7), Gold, 2, 2);
                break;
            case "beret":
                canvas.DrawShaded(OvalUnion(0, -92, 46, 15, 14, -100, 28, 14), dress.Trim.BlendRgb(dress.Hair, 0.5f).Darken(0.1f), 2.4f, 4);
                canvas.DrawShaded(Box(14, -121, 5, 11, 2), dress.Hair.Darken(0.3f), 1.8f, 1);
                break;
            case "wool":
                canvas.DrawShaded(RoundedPolygon(20, -42, -82, -32, -118, 32, -118, 42, -82), dress.Top, 2.4f, 4);
                canvas.DrawShaded(Box(-46, -93, 92, 17, 8), dress.Trim, 2.2f, 3);
                canvas.DrawShaded(Oval(0, -121, 13, 12), dress.Trim, 2.2f, 3);
                break;
            case "acorn":
                canvas.DrawShaded(Box(-3, -128, 7, 18, 3), Wood.Darken(0.35f), 1.8f, 1);
                canvas.DrawShaded(RoundedPolygon(22, -46, -78, -34, -116, 34, -116, 46, -78), Wood.Darken(0.12f), 2.4f, 5);
                canvas.DrawShaded(Oval(0, -82, 49, 9), Wood.Darken(0.3f), 2.2f, 2);
                break;
            case "goggles":
                canvas.DrawShaded(Box(-46, -90, 92, 11, 5), Wood.Darken(0.35f), 2, 2);
                foreach (int x in (int[])[-16, 17])
                {
                    canvas.DrawShaded(Oval(x, -85, 15, 13), Gold, 2, 2);
                    canvas.DrawShaded(Oval(x, -85, 9, 8), Calm.Lighten(0.3f), 1.4f, 2);
                }

                break;
            case "petal":
                for (int i = -2; i <= 2; i++)
                {
                    canvas.DrawShaded(Oval(i * 20, -92 + i * i * 3.2f, 12, 11), i % 2 == 0 ? dress.Trim : dress.Top.Lighten(0.2f), 2, 3);
                    canvas.DrawShaded(Oval(i * 20, -92 + i * i * 3.2f, 4, 4), Gold, 1.2f, 1);
                }

                break;
            case "lamp":
                canvas.DrawShaded(Box(-46, -91, 92, 12, 6), dress.Top, 2, 2);
                canvas.DrawShaded(Oval(0, -90, 15, 15), Gold, 2.2f, 2);
                canvas.DrawShaded(Oval(0, -90, 9, 9), Lamp.Lighten(0.5f), 1.2f, 1);
                break;
            case "feather":
                canvas.DrawShaded(Leaf(16, -84, 54, 19, -68), dress.Trim, 2.2f, 3);
                canvas.DrawShaded(Box(-46, -90, 92, 11, 5), dress.Top, 2, 2);
                break;
            case "crown":
                canvas.DrawShaded(RoundedPolygon(4, -30, -80, -35, -112, -16, -98, 0, -119, 16, -98, 35, -112, 30, -80), Gold, 2.4f, 4);
                foreach (int x in (int[])[-17, 0, 17])
                {
                    canvas.DrawShaded(Oval(x, -89, 4, 4), x == 0 ? Stop : Calm, 1.2f, 1);
                }

                break;
            case "top":
                canvas.DrawShaded(Box(-27, -134, 54, 52, 7), dress.Top, 2.4f, 5);
                canvas.DrawShaded(Box(-27, -99, 54, 10, 2), dress.Trim, 1.6f, 2);
                canvas.DrawShaded(Oval(0, -85, 47, 9), dress.Top, 2.4f, 3);
                break;
            case "leaf":
                canvas.DrawShaded(Leaf(2, -96, 32, 20, -50), Green.Lighten(0.1f), 2.2f);
                canvas.DrawShaded(Leaf(2, -96, 28, 18, -132), Green, 2.2f);
                break;
        }
    }
}
