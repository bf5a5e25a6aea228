using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;

namespace Vantry.Packing;

/// <summary>Marks on the line for things from the sky: one for a missing thing, one for a thing that can be hung up. Each is about 100 high.</summary>
internal static class WeatherMarks
{
    private static readonly SKColor s_Cloud = Colors.Rgb(0xE3E4F6);

    public static Album Album =>
        Album.Of(
            "weathermarks",
            [],
            [
                new Picture("Activity/Weather/1/lock", UiPictures.Area, Missing),
                new Picture("Activity/Weather/1/fill", UiPictures.Area, Ready),
            ]
        );

    /// <summary>The mark for a missing thing: a cloud.</summary>
    private static void Missing(SKCanvas canvas)
    {
        canvas.DrawShaded(OvalUnion(-30, 4, 26, 21, 0, -10, 33, 30, 31, 4, 25, 20), s_Cloud, 2.8f, 6);
        void Question(SKPaint paint) =>
            canvas.DrawPath(
                Shape(static b =>
                {
                    b.MoveTo(-11, -17);
                    b.CubicTo(-10, -34, 13, -32, 11, -17);
                    b.CubicTo(10, -8, 0, -9, 0, 2);
                }),
                paint
            );
        Question(Line(Dusk.Darken(0.1f), 12));
        Question(Line(White, 6));
        canvas.DrawCircle(0, 14, 6.6f, Fill(Dusk.Darken(0.1f)));
        canvas.DrawCircle(0, 14, 3.6f, Fill(White));
        foreach (var (x, y) in ((int, int)[])[(-26, 38), (2, 44), (28, 36)])
        {
            canvas.DrawShaded(RoundedPolygon(4, x, y - 12, x + 7, y + 2, x, y + 8, x - 7, y + 2), Calm, 2, 2);
        }
    }

    /// <summary>The mark for a thing that can be hung up: a star with a peg.</summary>
    private static void Ready(SKCanvas canvas)
    {
        canvas.DrawCircle(0, 0, 56, RadialGradient(0, 0, 56, Lamp.Lighten(0.4f), Lamp.Fade(0.5f), Lamp.Fade(0)));
        canvas.DrawShaded(Star(0, 6, 42, 0.6f), Gold, 2.8f, 6);
        canvas.DrawShaded(RoundedPolygon(4, -10, -50, 10, -50, 8, -12, -8, -12), Wood.Lighten(0.34f), 2.6f, 3);
        canvas.DrawLine(-9, -30, 9, -30, Line(Stone.Darken(0.3f), 4));
        canvas.DrawShaded(Oval(24, 28, 20, 20), Go, 2.8f, 4);
        canvas.DrawLine(24, 18, 24, 38, Line(White, 6.4f));
        canvas.DrawLine(14, 28, 34, 28, Line(White, 6.4f));
    }
}
