using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;

namespace Vantry.Packing;

/// <summary>The trims that distinguish a suit's garments and hats from others of the same cut. Garments are drawn around the hip, hats the neck.</summary>
internal static class ClothTrims
{
    private static readonly SKColor[] s_Paints = [Stop, Gold, Title, Calm, Colors.Rgb(0xB48BEE), Go];

    private static readonly Dictionary<string, Action<SKCanvas>> s_All = new()
    {
        ["note"] = static canvas =>
        {
            canvas.DrawShaded(RoundedPolygon(2, 12, -22, 23, -25, 25, -10, 14, -8), White, 1.6f, 1);
            canvas.DrawShaded(RoundedPolygon(3, 9, -12, 28, -12, 27, 3, 11, 3), Calm.Darken(0.2f), 1.8f, 2);
        },
        ["bun"] = static canvas =>
        {
            canvas.DrawShaded(Oval(1, -15, 11, 8), Colors.Rgb(0xE9A860), 1.8f, 2);
            canvas.DrawLine(-4, -17, -2, -12, Line(Cream, 2));
            canvas.DrawLine(3, -18, 5, -13, Line(Cream, 2));
        },
        ["toggles"] = static canvas =>
        {
            foreach (int y in (int[])[-30, -16, -2])
            {
                canvas.DrawLine(-11, y, 11, y, Line(Cream, 2.4f));
                canvas.DrawShaded(Box(-3.5f, y - 3, 7, 6, 2.5f), Wood, 1.4f, 1);
            }
        },
        ["stars"] = static canvas =>
        {
            foreach (var (x, y, r) in ((int, int, int)[])[(-18, -8, 6), (17, -2, 5), (13, -24, 4), (-14, 8, 4), (4, 10, 5)])
            {
                canvas.DrawPath(Star(x, y, r), Fill(Lamp.Lighten(0.2f)));
            }
        },
        ["anchors"] = static canvas =>
        {
            foreach (int side in (int[])[-1, 1])
            {
                canvas.DrawShaded(Oval(side * 17, -40, 9, 5), Gold, 1.6f, 2);
                foreach (int y in (int[])[-28, -15, -2])
                {
                    canvas.DrawShaded(Oval(side * 10, y, 3, 3), Gold, 1.2f, 1);
                }
            }
        },
        ["paints"] = static canvas =>
        {
            float[] spots = [-23, 1, -11, -5, 1, 0, 13, -6, 24, 1, -17, -16, -4, -18, 9, -19, 19, -15, -9, -31, 7, -31];
            for (int i = 0; i < spots.Length / 2; i++)
            {
                float x = spots[i * 2];
                float y = spots[i * 2 + 1];
                float r = 3.2f + i % 3 * 0.9f;
                canvas.DrawPath(
                    OvalUnion(x, y, r, r * 0.86f, x + r * 0.8f, y + r * 0.5f, r * 0.5f, r * 0.5f),
                    Fill(s_Paints[i % s_Paints.Length])
                );
            }
        },
        ["bites"] = static canvas =>
        {
            foreach (var (x, y, r) in ((int, int, int)[])[(-17, -5, 5), (18, -13, 4), (8, 1, 3)])
            {
                canvas.DrawPath(OvalUnion(x, y, r, r, x + r, y - 2, r * 0.6f, r * 0.6f), Fill(Plum.Lighten(0.3f)));
            }

            canvas.DrawShaded(RoundedPolygon(2, -10, -29, 2, -30, 3, -18, -9, -17), Lamp, 1.4f, 1);
        },
        ["pegs"] = static canvas =>
        {
            foreach (int x in (int[])[-12, 0, 12])
            {
                canvas.DrawShaded(Box(x - 2.5f, -27, 5, 14, 2), Wood.Lighten(0.3f), 1.4f, 1);
            }

            canvas.DrawCircle(-12, -3, 4, Line(Calm, 1.8f));
            canvas.DrawCircle(8, -6, 5.4f, Line(Calm, 1.8f));
        },
        ["stamps"] = static canvas =>
        {
            foreach (var (x, y, turn) in ((int, int, int)[])[(-17, -19, -12), (17, -25, 8), (17, -5, -6), (-17, 1, 10)])
            {
                canvas.DrawTurned(
                    x,
                    y,
                    turn,
                    () =>
                    {
                        canvas.DrawRoundRect(-7, -5, 14, 10, 2, 2, Fill(Cream));
                        canvas.DrawLine(-4, -1.4f, 4, -1.4f, Line(Stop, 1.8f));
                        canvas.DrawLine(-4, 2, 1, 2, Line(Stop, 1.8f));
                    }
                );
            }
        },
        ["bow"] = static canvas =>
        {
            canvas.DrawShaded(RoundedPolygon(3, 0, -36, -15, -44, -15, -28), Stop, 1.8f, 2);
            canvas.DrawShaded(RoundedPolygon(3, 0, -36, 15, -44, 15, -28), Stop, 1.8f, 2);
            canvas.DrawShaded(Oval(0, -36, 4, 4), Stop.Lighten(0.2f), 1.6f, 1);
        },
        // Trims for hats
        ["gull"] = static canvas =>
        {
            canvas.DrawShaded(RoundedPolygon(3, -28, -144, -20, -150, -19, -140), Gold, 1.6f, 1);
            canvas.DrawShaded(OvalUnion(-9, -145, 11, 10, 5, -140, 17, 10), White, 2.2f, 3);
            canvas.DrawShaded(Leaf(0, -142, 25, 8, 8), Stone.Darken(0.12f), 1.6f, 2);
            canvas.DrawCircle(-12, -147, 2, Fill(Plum));
        },
        ["moth"] = static canvas => canvas.DrawScaled(30, -112, 0.4f, Souvenirs.Moth),
        ["palette"] = static canvas =>
        {
            for (int i = 0; i < 5; i++)
            {
                canvas.DrawShaded(Oval(-27 + i * 14, -93 - i % 2 * 6, 5, 4), s_Paints[i], 1.4f, 1);
            }
        },
        ["peg"] = static canvas =>
            canvas.DrawTurned(30, -92, 14, () => canvas.DrawShaded(Box(-4, -20, 8, 27, 3), Wood.Lighten(0.3f), 1.8f, 2)),
        ["bookmark"] = static canvas =>
            canvas.DrawShaded(RoundedPolygon(2, -34, -86, -22, -86, -22, -58, -28, -64, -34, -58), Stop, 1.8f, 2),
    };

    public static void Draw(SKCanvas canvas, string name) => s_All[name](canvas);

    public static bool HasTrim(string name) => s_All.ContainsKey(name);
}
