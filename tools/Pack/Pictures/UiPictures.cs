using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;

namespace Vantry.Packing;

/// <summary>Pictures of the interface: what content/Pictures/ui.tsv names, and small shapes for particles.</summary>
internal static class UiPictures
{
    public static IEnumerable<(string Name, Action<SKCanvas> Draw)> Particles()
    {
        yield return ("Particle/spark", canvas => canvas.DrawPath(Star(0, 0, 16, 0.2f, 4, 0), Fill(White)));
        yield return ("Particle/star", canvas => canvas.Toy(Star(0, 0, 15), Gold, 1.8f, 2));
        yield return ("Particle/dot", canvas => canvas.DrawCircle(0, 0, 10, Around(0, 0, 10, White, White.Fade(0.9f), White.Fade(0))));
        yield return ("Particle/puff", canvas => canvas.DrawCircle(0, 0, 24, Around(0, 0, 24, White.Fade(0.9f), White.Fade(0.6f), White.Fade(0))));
        yield return ("Particle/leaf", canvas => canvas.Toy(Leaf(-12, 0, 24, 10, 0), Green, 1.6f, 2));
        yield return ("Particle/petal", canvas => canvas.Toy(Leaf(-9, 0, 18, 9, 0), Colors.Rgb(0xF9A9C4), 1.4f, 1));
        yield return ("Particle/paper", canvas => canvas.DrawRoundRect(-6, -4, 12, 8, 2, 2, Fill(White)));
        yield return ("Particle/drop", canvas => canvas.Toy(Soft(5, 0, -14, 8, 2, 0, 10, -8, 2), Calm, 1.4f, 2));
        yield return ("Particle/flake", canvas => canvas.DrawPath(Star(0, 0, 11, 0.35f, 6, 0.1f), Fill(White)));
        yield return ("Particle/ring", canvas => canvas.DrawCircle(0, 0, 30, Line(White.Fade(0.9f), 5)));
        yield return ("Particle/ray", canvas => canvas.DrawPath(Soft(2, -3, 0, 3, 0, 16, -120, -16, -120), Down(new SKRect(0, -120, 0, 0), White.Fade(0), White.Fade(0.75f))));
        yield return ("Particle/rain", canvas => canvas.DrawLine(0, 0, -9, 40, Line(Foam.Fade(0.7f), 2.4f)));
    }

    /// <summary>
    /// One row's picture. "icon 🪙" is the picture alone, "sticker 🎒" is cut out with a white rim, as what floats over the map, "flat 🪙" lies in a
    /// round coin of its colour.
    /// </summary>
    public static void Draw(SKCanvas canvas, string kind, string recipe, SKColor tint, float size)
    {
        switch (kind)
        {
            case "sticker":
                Sticker(canvas, c => Heart.Draw(c, recipe, size, tint, 1.6f));
                break;
            case "flat":
                canvas.Toy(Oval(0, 0, size / 2, size / 2), tint, 2.4f, 3);
                Heart.Draw(canvas, recipe, size * 0.66f, tint, 1.4f);
                break;
            case "icon":
                Heart.Draw(canvas, recipe, size, tint, 1.6f);
                break;
            default:
                throw new InvalidDataException($"'{kind}' is no kind of picture: icon, sticker or flat.");
        }
    }

    /// <summary>Cut out like a sticker: a white rim and a thin dark line around it.</summary>
    public static void Sticker(SKCanvas canvas, Action<SKCanvas> draw)
    {
        using var recorder = new SKPictureRecorder();
        draw(recorder.BeginRecording(new SKRect(-200, -200, 200, 200)));
        using var picture = recorder.EndRecording();
        foreach (var (color, reach) in ((SKColor, float)[])[(Ink.Fade(0.55f), 5.6f), (White, 4)])
        {
            using var rim = new SKPaint { ColorFilter = SKColorFilter.CreateBlendMode(color.WithAlpha(255), SKBlendMode.SrcIn), Color = SKColors.White.WithAlpha(color.Alpha) };
            canvas.SaveLayer(rim);
            for (int i = 0; i < 20; i++)
            {
                var (sin, cos) = MathF.SinCos(i * MathF.Tau / 20);
                canvas.At(sin * reach, cos * reach, 0, () => canvas.DrawPicture(picture));
            }
            canvas.Restore();
        }
        canvas.DrawPicture(picture);
    }
}
