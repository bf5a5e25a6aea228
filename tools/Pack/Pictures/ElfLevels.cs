using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;

namespace Vantry.Packing;

/// <summary>What tells an elf's level at a glance: larger wings of another colour, and one more flower on the hat with each level.</summary>
internal static class ElfLevels
{
    private static readonly SKRect s_Area = new(-120, -170, 120, 60);

    // From the second level on.
    private static readonly SKColor[] s_Colors =
    [
        Colors.Rgb(0xFFC93C),
        Colors.Rgb(0xF2739B),
        Colors.Rgb(0x4FA8E8),
        Colors.Rgb(0xA678E2),
        Colors.Rgb(0xF27B3D),
        Colors.Rgb(0xFFF3D0),
    ];

    public static Album Album =>
        Packing.Album.Of(
            "elflevels",
            [],
            from flowers in Enumerable.Range(1, s_Colors.Length)
            let color = s_Colors[flowers - 1]
            from part in ((string Name, Action<SKCanvas> Draw)[])
                [
                    ("wings", canvas => DrawWings(canvas, color, 1.2f + 0.06f * flowers)),
                    ("mark", canvas => DrawFlowers(canvas, color, flowers)),
                ]
            select new Picture($"ElfLevel/{flowers + 1}/{part.Name}", s_Area, part.Draw)
        );

    private static void DrawWings(SKCanvas canvas, SKColor color, float size)
    {
        foreach (int side in (int[])[0, 1])
        {
            canvas.DrawShaded(Leaf(0, 0, 58 * size, 32 * size, side * 230 - 25), color, 2, 4);
            canvas.DrawShaded(Leaf(0, 4, 42 * size, 23 * size, 20 + side * 140), color.Lighten(0.3f));
        }
    }

    private static void DrawFlowers(SKCanvas canvas, SKColor color, int count)
    {
        for (int i = 0; i < count; i++)
        {
            float x = (i - (count - 1) / 2f) * 21;
            float y = -90 + x * x * 0.004f;
            for (int petal = 0; petal < 5; petal++)
            {
                var (sin, cos) = MathF.SinCos(petal * MathF.Tau / 5 - 1.57f);
                canvas.DrawShaded(Oval(x + cos * 8, y + sin * 8, 6.6f, 6.6f), color, 1.8f, 2);
            }

            canvas.DrawShaded(Oval(x, y, 5, 5), color.Darken(0.25f), 1.2f, 1);
        }
    }
}
