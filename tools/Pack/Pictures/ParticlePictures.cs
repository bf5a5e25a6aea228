using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;

namespace Vantry.Packing;

/// <summary>The small pictures from which effects are made. White ones take the colours of the effect.</summary>
internal static class ParticlePictures
{
    // Forms show the heart larger than effects do.
    public static Album Album =>
        Album.Of(
            "Particle",
            [],
            All()
                .Select(static each => new Picture(
                    each.Name,
                    MapPictures.Area,
                    each.Draw,
                    each.Name == "Particle/heart" ? 6 : Sprites.Scale
                ))
        );

    private static IEnumerable<(string Name, Action<SKCanvas> Draw)> All()
    {
        yield return ("Particle/spark", canvas => canvas.DrawPath(Star(0, 0, 16, 0.2f, 4, 0), Fill(White)));
        yield return (
            "Particle/dot",
            canvas => canvas.DrawCircle(0, 0, 10, RadialGradient(0, 0, 10, White, White.Fade(0.9f), White.Fade(0)))
        );
        yield return (
            "Particle/glow",
            canvas => canvas.DrawCircle(0, 0, 64, RadialGradient(0, 0, 64, White, White.Fade(0.55f), White.Fade(0.18f), White.Fade(0)))
        );
        yield return (
            "Particle/puff",
            canvas => canvas.DrawCircle(0, 0, 24, RadialGradient(0, 0, 24, White.Fade(0.9f), White.Fade(0.6f), White.Fade(0)))
        );
        yield return ("Particle/ring", canvas => canvas.DrawCircle(0, 0, 30, Line(White.Fade(0.9f), 5)));
        yield return (
            "Particle/ray",
            canvas =>
                canvas.DrawPath(
                    RoundedPolygon(2, -3, 0, 3, 0, 16, -120, -16, -120),
                    VerticalGradient(new SKRect(0, -120, 0, 0), White.Fade(0), White.Fade(0.75f))
                )
        );
        yield return ("Particle/sun", Sun);
        yield return ("Particle/paper", canvas => canvas.DrawRoundRect(-6, -4, 12, 8, 2, 2, Fill(White)));
        yield return ("Particle/curl", canvas => canvas.DrawPath(Curl(), Line(White, 4)));
        yield return ("Particle/flake", canvas => canvas.DrawPath(Star(0, 0, 11, 0.35f, 6, 0.1f), Fill(White)));
        yield return ("Particle/rain", canvas => canvas.DrawLine(0, 0, -9, 40, Line(Foam.Fade(0.7f), 2.4f)));
        yield return ("Particle/star", canvas => canvas.DrawShaded(Star(0, 0, 15), Gold, 1.8f, 2));
        yield return ("Particle/coin", Coin);
        yield return ("Particle/heart", canvas => canvas.DrawShaded(Heart(), Colors.Rgb(0xFF7FA0), 1.8f, 2.5f));
        yield return ("Particle/leaf", canvas => canvas.DrawShaded(Leaf(-12, 0, 24, 10, 0), Green, 1.6f, 2));
        yield return ("Particle/petal", canvas => canvas.DrawShaded(Leaf(-9, 0, 18, 9, 0), Colors.Rgb(0xF9A9C4), 1.4f, 1));
        yield return ("Particle/drop", canvas => canvas.DrawShaded(RoundedPolygon(5, 0, -14, 8, 2, 0, 10, -8, 2), Calm, 1.4f, 2));
        yield return ("Particle/bubble", Bubble);
        yield return ("Particle/note", Note);
    }

    private static void Sun(SKCanvas canvas)
    {
        var shine = RadialGradient(0, 0, 110, White.Fade(0), White.Fade(0.7f), White.Fade(0.3f), White.Fade(0));
        for (int i = 0; i < 12; i++)
        {
            canvas.RotateDegrees(30);
            canvas.DrawPath(RoundedPolygon(2, -1, 0, 1, 0, 15, -108, -15, -108), shine);
        }
    }

    private static SKPath Curl() =>
        Shape(b =>
        {
            b.MoveTo(-12, 4);
            b.CubicTo(-8, -12, -2, -10, -1, 0);
            b.CubicTo(0, 10, 6, 10, 11, -4);
        });

    private static void Coin(SKCanvas canvas)
    {
        canvas.DrawShaded(Oval(0, 0, 14, 14), Gold, 1.8f, 2.5f);
        canvas.DrawPath(Star(0, 0, 7), Fill(Gold.Darken(0.28f)));
    }

    private static SKPath Heart() =>
        Shape(b =>
        {
            b.MoveTo(0, 13);
            b.CubicTo(-26, -4, -12, -20, 0, -8);
            b.CubicTo(12, -20, 26, -4, 0, 13);
            b.Close();
        });

    private static void Bubble(SKCanvas canvas)
    {
        canvas.DrawCircle(0, 0, 14, RadialGradient(0, 0, 14, White.Fade(0.08f), White.Fade(0.12f), White.Fade(0.55f)));
        canvas.DrawCircle(0, 0, 13.5f, Line(White.Fade(0.9f), 1.6f));
        canvas.Arc(0, 0, 9, 195, 60, White, 2.6f);
    }

    private static void Note(SKCanvas canvas)
    {
        canvas.DrawLine(5, 7, 5, -13, Line(White, 3));
        canvas.DrawLine(5, -13, 13, -8, Line(White, 4));
        canvas.DrawOval(0, 8, 6.5f, 5, Fill(White));
    }
}
