using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;

namespace Vantry.Packing;

/// <summary>The parts of an elf, 200 high and looking right. Each is drawn about the joint that it turns on.</summary>
internal static class ElfParts
{
    public static readonly string[] Bones = ["wings", "hair", "armB", "legB", "legF", "torso", "head", "armF"];

    /// <summary>Only the head shows a mood, and sleepers let go of their tools.</summary>
    public static string[] FacesOf(string bone) => bone is "head" ? ["awake", "happy", "asleep"] : bone is "armB" ? ["", "asleep"] : [""];

    /// <summary>The whole elf, standing on (0, 0), for pictures in which it doesn't move.</summary>
    public static void DrawWhole(SKCanvas canvas, string face, ElfDress dress)
    {
        foreach (var (bone, x, y, angle) in ((string, float, float, float)[])
        [
            ("wings", -2, -68, 0), ("hair", 0, -78, 0), ("armB", 17, -72, -118), ("legB", 9, -38, -8), ("legF", -9, -38, 8), ("torso", 0, -36, 0),
            ("head", 0, -78, 0), ("armF", -18, -72, 14)
        ])
        {
            canvas.At(x, y, angle, () => Draw(canvas, bone, FacesOf(bone).Contains(face) ? face : FacesOf(bone)[0], dress));
        }
    }

    public static void Draw(SKCanvas canvas, string bone, string face, ElfDress dress)
    {
        switch (bone)
        {
            case "wings":
                foreach (int side in (int[])[0, 1])
                {
                    canvas.Toy(Leaf(0, 0, 58, 30, side * 230 - 25), Title.Light(0.62f), 2, 4);
                    canvas.Toy(Leaf(0, 4, 40, 22, 20 + side * 140), Title.Light(0.72f));
                }
                break;
            case "legF" or "legB":
                canvas.Toy(Box(-7, -4, 14, 33, 7), dress.Trim.Mix(dress.Top, 0.5f), 2.4f, 2);
                canvas.Toy(Box(-9, 23, 21, 13, 6), Wood.Dark(0.25f), 2.4f, 2);
                break;
            case "armF" or "armB":
                if (bone == "armB" && face != "asleep")
                {
                    ElfTools.Draw(canvas, dress.Tool);
                }
                canvas.Toy(Box(-7, -4, 14, 30, 7), dress.Top, 2.4f, 2);
                canvas.Toy(Oval(0, 29, 7.3f, 7.3f), dress.Skin, 2.4f, 2);
                break;
            case "torso":
                Torso(canvas, dress);
                break;
            case "hair":
                canvas.Toy(Hair(dress.Cut), dress.Hair.Dark(0.12f), 2.6f, 4);
                break;
            case "head":
                Head(canvas, face, dress);
                break;
        }
    }

    private static SKPath Hair(string cut) => cut switch
    {
        "tails" => Blob(0, -50, 50, 46, -58, -30, 17, 27, 58, -30, 17, 27),
        "long" => Blob(0, -48, 52, 50, -30, -4, 25, 34, 30, -4, 25, 34, 0, 0, 28, 32),
        "short" => Blob(0, -52, 49, 42, -36, -62, 20, 20, 34, -66, 20, 22),
        "curls" => Blob(0, -50, 48, 44, -40, -72, 18, 17, 40, -72, 18, 17, -52, -44, 17, 18, 52, -44, 17, 18, -46, -18, 15, 15, 46, -18, 15, 15, 0, -88, 20, 14),
        "buns" => Blob(0, -50, 50, 44, -36, -94, 18, 17, 38, -94, 18, 17),
        "tuft" => Blob(0, -52, 49, 42, 4, -100, 9, 20, 18, -97, 8, 16),
        _ => Blob(0, -48, 53, 48, -32, -26, 24, 26, 32, -26, 24, 26)
    };

    private static void Head(SKCanvas canvas, string face, ElfDress dress)
    {
        foreach (int side in (int[])[0, 1])
        {
            canvas.Toy(Leaf(38 - side * 76, -36, 34, 22, side * 224 - 22), dress.Skin, 2.4f);
            canvas.DrawPath(Leaf(42 - side * 84, -37, 20, 9, side * 224 - 22), Fill(Stop.Fade(0.4f)));
        }
        canvas.Toy(Blob(0, -46, 44, 40, 0, -33, 41, 32), dress.Skin, 2.6f, 4);
        Face(canvas, face);
        canvas.Toy(Soft(15, -47, -30, -56, -66, -36, -98, 4, -104, 42, -96, 57, -66, 48, -30, 43, -54, 31, -64, 23, -47, 5, -67, -8, -46, -26, -64, -38, -46), dress.Hair, 2.4f, 5);
        canvas.DrawArc(new SKRect(-34, -92, 38, -50), 205, 62, false, Line(dress.Hair.Light(0.45f), 5));
        ElfHats.Draw(canvas, dress);
    }

    private static void Face(SKCanvas canvas, string face)
    {
        var ink = Colors.Rgb(0x53302B);
        foreach (float x in (float[])[-14, 20])
        {
            canvas.DrawOval(x < 0 ? -25 : 29, -21, 7.5f, 4.6f, Fill(Colors.Rgb(0xFF8F86).Fade(0.5f)));
            if (face == "asleep")
            {
                canvas.DrawArc(new SKRect(x - 8, -40, x + 8, -28), 20, 140, false, Line(ink, 3.2f));
            }
            else if (face == "happy")
            {
                canvas.DrawArc(new SKRect(x - 8, -38, x + 8, -24), 200, 140, false, Line(ink, 3.4f));
            }
            else
            {
                canvas.DrawOval(x, -33, 6.8f, 9.4f, Fill(ink));
                canvas.DrawOval(x, -28.5f, 4.4f, 4, Fill(Colors.Rgb(0xA4603F)));
                canvas.DrawCircle(x - 2, -37, 2.9f, Fill(White));
                canvas.DrawCircle(x + 2.6f, -29.5f, 1.5f, Fill(White));
            }
        }
        if (face == "happy")
        {
            canvas.DrawArc(new SKRect(-5, -26, 11, -10), 0, 180, true, Fill(Colors.Rgb(0xC8504A)));
        }
        else
        {
            canvas.DrawArc(new SKRect(-3, -25, 9, -16), 20, 140, false, Line(ink, 2.6f));
        }
    }

    private static void Torso(SKCanvas canvas, ElfDress dress)
    {
        float hem = dress.Wear == "robe" ? 20 : 4;
        canvas.Toy(Soft(9, -15, -46, 15, -46, 31, hem, 16, hem + 6, 0, hem + 1, -16, hem + 6, -31, hem), dress.Top, 2.4f, 4);
        switch (dress.Wear)
        {
            case "apron":
                canvas.Toy(Soft(8, -12, -34, 14, -34, 22, 2, -18, 2), dress.Trim, 1.8f);
                break;
            case "overall":
                canvas.Toy(Soft(6, -16, -22, 17, -22, 29, 4, 0, 7, -28, 4), dress.Trim, 1.8f);
                foreach (int s in (int[])[-10, 11])
                {
                    canvas.DrawLine(s, -44, s, -20, Line(dress.Trim, 5));
                }
                break;
            case "coat":
                canvas.Toy(Soft(8, -15, -46, 15, -46, 34, 12, -34, 12), dress.Top, 2.4f, 4);
                canvas.Toy(Box(-4, -42, 8, 52, 3), dress.Trim, 1.8f, 2);
                canvas.Toy(Oval(0, -42, 21, 8), dress.Trim, 1.8f, 2);
                break;
            case "frock":
                canvas.Toy(Soft(10, -15, -26, 17, -26, 38, 10, -38, 10), dress.Top.Light(0.15f), 2.4f, 4);
                canvas.Toy(Soft(5, -35, 0, 35, 0, 38, 10, -38, 10), dress.Trim, 1.8f, 2);
                canvas.Toy(Oval(0, -40, 13, 6), dress.Trim, 1.8f, 2);
                break;
            case "cape":
                canvas.Toy(Soft(9, -15, -48, 15, -48, 38, 6, 14, -6, 0, 4, -14, -6, -38, 6), dress.Trim.Mix(dress.Top, 0.25f), 2.4f, 4);
                canvas.Toy(Oval(0, -40, 6, 6), Gold, 1.8f, 2);
                break;
            default:
                canvas.Toy(Soft(6, -13, -46, 13, -46, 17, -33, 0, -26, -17, -33), dress.Trim, 1.8f, 2);
                canvas.Toy(Oval(1, -14, 3.6f, 3.6f), Gold, 1.4f, 1);
                break;
        }
    }
}
