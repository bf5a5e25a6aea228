using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;

namespace Vantry.Packing;

/// <summary>The pictures of weather over a map.</summary>
internal static class WeatherPictures
{
    // Blurred pictures need few pixels.
    private const float c_BlurredDensity = 0.4f;
    private const float c_HalfWidth = 300;

    public static Album Album => Album.Of("weather", [], All());

    private static IEnumerable<Picture> All()
    {
        yield return Small("butterfly0", canvas => Butterfly(canvas, Colors.Rgb(0xFF9EC4), Buy));
        yield return Small("butterfly1", canvas => Butterfly(canvas, Calm, Cream));
        yield return Small("butterfly2", canvas => Butterfly(canvas, Buy, Stop));
        yield return Small("streak", canvas => canvas.DrawLine(12, -54, 0, 0, Shade(12, -54, 0, 0, 3.2f)));
        yield return Small("ripple", Ripple);
        yield return Small("splash", Splash);
        yield return Small("crystal", Crystal);
        yield return Small("snow", canvas => canvas.DrawCircle(0, 0, 8, RadialGradient(0, 0, 8, White, White.Fade(0.85f), White.Fade(0))));
        yield return Small("gust", Gust);
        yield return Small("firefly", Firefly);
        yield return Small("comet", Comet);
        yield return new Picture(
            "Weather/near",
            new SKRect(-40, -40, 40, 40),
            canvas => canvas.DrawCircle(0, 0, 34, RadialGradient(0, 0, 34, White.Fade(0.7f), White.Fade(0.55f), White.Fade(0))),
            c_BlurredDensity
        );
        yield return new Picture("Weather/shade", new SKRect(-c_HalfWidth, -160, c_HalfWidth, 160), Cloud, c_BlurredDensity / 2);
    }

    private static Picture Small(string name, Action<SKCanvas> draw) => new("Weather/" + name, MapPictures.Area, draw);

    // A white line that fades in towards its end.
    private static SKPaint Shade(float x0, float y0, float x1, float y1, float width)
    {
        var line = Line(White, width).Clone();
        line.Shader = SKShader.CreateLinearGradient(
            new SKPoint(x0, y0),
            new SKPoint(x1, y1),
            [White.Fade(0), White.Fade(0.85f)],
            SKShaderTileMode.Clamp
        );
        return line;
    }

    private static void Butterfly(SKCanvas canvas, SKColor wings, SKColor spots)
    {
        foreach (int side in (int[])[-1, 1])
        {
            canvas.DrawShaded(Leaf(0, 2, 17, 12, side < 0 ? 215 : -35), wings, 1.6f, 2);
            canvas.DrawShaded(Leaf(0, 2, 12, 9, side < 0 ? 150 : 30), wings.Lighten(0.25f), 1.6f, 1);
            canvas.DrawCircle(side * 9, -5, 2.2f, Fill(spots));
        }

        canvas.DrawLine(0, -5, 0, 7, Line(Ink.Darken(0.3f), 3.4f));
        canvas.DrawLine(0, -6, -4, -12, Line(Ink.Darken(0.3f), 1.3f));
        canvas.DrawLine(0, -6, 4, -12, Line(Ink.Darken(0.3f), 1.3f));
    }

    // The ring of a raindrop on water or grass.
    private static void Ripple(SKCanvas canvas)
    {
        canvas.DrawOval(0, 0, 30, 14, Line(White.Fade(0.85f), 3));
        canvas.DrawOval(0, 0, 17, 8, Line(White.Fade(0.5f), 2.2f));
    }

    private static void Splash(SKCanvas canvas)
    {
        canvas.DrawOval(0, 0, 11, 5, Line(White.Fade(0.75f), 2));
        foreach (var (x, y) in ((int, int)[])[(-9, -8), (0, -13), (9, -8)])
        {
            canvas.DrawCircle(x, y, 1.7f, Fill(White.Fade(0.9f)));
        }
    }

    private static void Crystal(SKCanvas canvas)
    {
        for (int i = 0; i < 6; i++)
        {
            canvas.RotateDegrees(60);
            canvas.DrawLine(0, 0, 0, -11, Line(White, 2.2f));
            canvas.DrawLine(0, -6, -3.4f, -9.4f, Line(White, 1.7f));
            canvas.DrawLine(0, -6, 3.4f, -9.4f, Line(White, 1.7f));
        }
    }

    // A gust of wind: a long line that ends in a curl.
    private static void Gust(SKCanvas canvas)
    {
        using var gust = Shape(b =>
        {
            b.MoveTo(-120, 6);
            b.CubicTo(-60, -16, -10, 14, 44, -2);
            b.CubicTo(76, -12, 70, -40, 50, -34);
            b.CubicTo(38, -30, 44, -16, 54, -20);
        });
        using var line = Shade(-120, 0, 40, 0, 4);
        canvas.DrawPath(gust, line);
    }

    private static void Firefly(SKCanvas canvas)
    {
        var light = Colors.Rgb(0xE9FF8A);
        canvas.DrawCircle(0, 0, 30, RadialGradient(0, 0, 30, light.Fade(0.75f), light.Fade(0.25f), light.Fade(0)));
        canvas.DrawCircle(0, 0, 4.6f, Fill(Colors.Rgb(0xFFFFE0)));
    }

    // A falling star that moves to the left.
    private static void Comet(SKCanvas canvas)
    {
        using var tail = RoundedPolygon(3, 2, -6, 6, 3, 150, -92);
        var light = Lamp.Lighten(0.5f);
        using var shine = Fill(White).Clone();
        shine.Shader = SKShader.CreateLinearGradient(
            new SKPoint(0, 0),
            new SKPoint(140, -86),
            [light.Fade(0.9f), light.Fade(0.3f), light.Fade(0)],
            SKShaderTileMode.Clamp
        );
        canvas.DrawPath(tail, shine);
        canvas.DrawCircle(0, 0, 26, RadialGradient(0, 0, 26, light.Fade(0.7f), light.Fade(0.2f), light.Fade(0)));
        canvas.DrawShaded(Star(0, 0, 14), Gold, 1.6f, 2);
    }

    // The shadow of a cloud.
    private static void Cloud(SKCanvas canvas)
    {
        using var soft = Blurred(Colors.Rgb(0x1F3F86), 26);
        canvas.DrawPath(OvalUnion(-130, 14, 120, 62, 110, 20, 130, 66, -20, -28, 130, 74, 60, 40, 120, 58), soft);
    }
}
