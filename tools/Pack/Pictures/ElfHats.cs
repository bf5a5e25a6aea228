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
                canvas.Toy(Oval(1, -84, 62, 15), Colors.Rgb(0xF6D37C), 2.4f, 4);
                canvas.Toy(Soft(16, -34, -84, -28, -116, 30, -116, 36, -84), Colors.Rgb(0xF9DC8E), 2.4f, 4);
                canvas.Toy(Soft(4, -35, -82, -33, -94, 35, -94, 37, -82, 0, -78), Stop, 1.8f, 2);
                break;
            case "chef":
                canvas.Toy(Blob(-20, -112, 20, 17, 20, -112, 20, 17, 0, -120, 22, 20), White, 2.4f, 5);
                canvas.Toy(Box(-27, -108, 54, 20, 6), Cream, 2.4f);
                break;
            case "pointed":
                canvas.Toy(Soft(8, -42, -82, 0, -92, 44, -82, 20, -128, 40, -156, -4, -140), dress.Top, 2.4f, 5);
                canvas.Toy(Oval(38, -150, 8, 8), Gold, 2, 2);
                canvas.Toy(Oval(0, -84, 46, 9), dress.Trim, 2.2f, 2);
                break;
            case "shell":
                foreach (int a in (int[])[-140, -40, -115, -65, -90])
                {
                    canvas.Toy(Leaf(0, -80, 38, 17, a), dress.Trim.Mix(Stop, 0.25f), 2);
                }

                canvas.Toy(Oval(0, -82, 14, 7), Gold, 2, 2);
                break;
            case "beret":
                canvas.Toy(Blob(0, -92, 46, 15, 14, -100, 28, 14), dress.Trim.Mix(dress.Hair, 0.5f).Dark(0.1f), 2.4f, 4);
                canvas.Toy(Box(14, -121, 5, 11, 2), dress.Hair.Dark(0.3f), 1.8f, 1);
                break;
            case "wool":
                canvas.Toy(Soft(20, -42, -82, -32, -118, 32, -118, 42, -82), dress.Top, 2.4f, 4);
                canvas.Toy(Box(-46, -93, 92, 17, 8), dress.Trim, 2.2f, 3);
                canvas.Toy(Oval(0, -121, 13, 12), dress.Trim, 2.2f, 3);
                break;
            case "acorn":
                canvas.Toy(Box(-3, -128, 7, 18, 3), Wood.Dark(0.35f), 1.8f, 1);
                canvas.Toy(Soft(22, -46, -78, -34, -116, 34, -116, 46, -78), Wood.Dark(0.12f), 2.4f, 5);
                canvas.Toy(Oval(0, -82, 49, 9), Wood.Dark(0.3f), 2.2f, 2);
                break;
            case "goggles":
                canvas.Toy(Box(-46, -90, 92, 11, 5), Wood.Dark(0.35f), 2, 2);
                foreach (int x in (int[])[-16, 17])
                {
                    canvas.Toy(Oval(x, -85, 15, 13), Gold, 2, 2);
                    canvas.Toy(Oval(x, -85, 9, 8), Calm.Light(0.3f), 1.4f, 2);
                }

                break;
            case "petal":
                for (int i = -2; i <= 2; i++)
                {
                    canvas.Toy(Oval(i * 20, -92 + i * i * 3.2f, 12, 11), i % 2 == 0 ? dress.Trim : dress.Top.Light(0.2f), 2, 3);
                    canvas.Toy(Oval(i * 20, -92 + i * i * 3.2f, 4, 4), Gold, 1.2f, 1);
                }

                break;
            case "lamp":
                canvas.Toy(Box(-46, -91, 92, 12, 6), dress.Top, 2, 2);
                canvas.Toy(Oval(0, -90, 15, 15), Gold, 2.2f, 2);
                canvas.Toy(Oval(0, -90, 9, 9), Lamp.Light(0.5f), 1.2f, 1);
                break;
            case "feather":
                canvas.Toy(Leaf(16, -84, 54, 19, -68), dress.Trim, 2.2f, 3);
                canvas.Toy(Box(-46, -90, 92, 11, 5), dress.Top, 2, 2);
                break;
            case "crown":
                canvas.Toy(Soft(4, -30, -80, -35, -112, -16, -98, 0, -119, 16, -98, 35, -112, 30, -80), Gold, 2.4f, 4);
                foreach (int x in (int[])[-17, 0, 17])
                {
                    canvas.Toy(Oval(x, -89, 4, 4), x == 0 ? Stop : Calm, 1.2f, 1);
                }

                break;
            case "top":
                canvas.Toy(Box(-27, -134, 54, 52, 7), dress.Top, 2.4f, 5);
                canvas.Toy(Box(-27, -99, 54, 10, 2), dress.Trim, 1.6f, 2);
                canvas.Toy(Oval(0, -85, 47, 9), dress.Top, 2.4f, 3);
                break;
            case "leaf":
                canvas.Toy(Leaf(2, -96, 32, 20, -50), Green.Light(0.1f), 2.2f);
                canvas.Toy(Leaf(2, -96, 28, 18, -132), Green, 2.2f);
                break;
        }
    }
}
