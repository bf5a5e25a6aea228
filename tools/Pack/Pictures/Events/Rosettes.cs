using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;

namespace Vantry.Packing;

/// <summary>The rosettes of rankings: one for each of the first three places, and an empty one for a number.</summary>
internal static class Rosettes
{
    private static readonly SKColor[] s_Colors = [Gold, Colors.Rgb(0xB4C4DA), Colors.Rgb(0xE3A072), Colors.Rgb(0xD9CBB8)];

    /// <param name="place">The place, from 1 on; 4 stands for all others.</param>
    public static void Draw(SKCanvas canvas, int place)
    {
        var color = s_Colors[place - 1];
        if (place < 4)
        {
            foreach (int side in (int[])[-1, 1])
            {
                canvas.DrawShaded(
                    RoundedPolygon(2, side * 3, 8, side * 17, 6, side * 23, 39, side * 13, 33, side * 6, 40),
                    side < 0 ? Stop : Stop.Darken(0.08f),
                    2,
                    2
                );
            }
        }

        canvas.DrawShaded(Star(0, 0, 31, 0.86f, 12, 0.22f), color, 2.4f, 4);
        canvas.DrawShaded(Oval(0, 0, 20, 20), color.Lighten(0.55f), 1.6f, 2);
        if (place < 4)
        {
            using var number = new TextLayout();
            number.Set($"{place}", new TextStyle(28, White) { Outline = color.Darken(0.62f), Align = 0.5f });
            number.Draw(canvas, -20, -20, 40, 40);
        }
    }
}
