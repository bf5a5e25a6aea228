using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;

namespace Vantry.Packing;

/// <summary>Pictures on the map's ground and above it. A tile is 115.2 x 57.6 pixels.</summary>
internal static class MapPictures
{
    public const float HalfWidth = 57.6f;
    public const float HalfHeight = 28.8f;

    public static readonly SKRect Area = new(-160, -165, 160, 110);

    public static Album Album => Album.Of("map", [], All().Select(static each => new Picture(each.Name, Area, each.Draw)));

    public static SKPath Diamond(float x, float y, float grow, float round) =>
        RoundedPolygon(round, x, y - HalfHeight - grow / 2, x + HalfWidth + grow, y, x, y + HalfHeight + grow / 2, x - HalfWidth - grow, y);

    private static IEnumerable<(string Name, Action<SKCanvas> Draw)> All()
    {
        yield return ("Map/shadow", canvas => Patch(canvas, 60, 28, Colors.Rgb(0x2E4A2A).Fade(0.5f)));
        yield return ("Map/aura", canvas => Patch(canvas, 80, 72, Lamp.Lighten(0.3f)));
        yield return ("Tile/glow", canvas => Mark(canvas, Glow.Fade(0.75f), White));
        yield return ("Tile/light", canvas => Tile(canvas, GrassA));
        yield return ("Tile/dark", canvas => Tile(canvas, GrassB));
        yield return ("Tile/deadlight", canvas => Tile(canvas, Stone.Darken(0.3f)));
        yield return ("Tile/deaddark", canvas => Tile(canvas, Stone.Darken(0.4f)));
        yield return ("Sea/water", canvas => canvas.DrawRect(-8, -100, 16, 200, VerticalGradient(new SKRect(0, -90, 0, 90), Sea, SeaDeep)));
        foreach (int length in (int[])[14, 20, 28])
        {
            yield return ($"Sea/wave{length}", canvas => Wave(canvas, length));
        }

        // The bed of an elf, which is only visible while it sleeps.
        yield return ("Bed/pillow/asleep", canvas => canvas.DrawShaded(Oval(-47, -4, 46, 24), Cream, 2.6f, 5));
        yield return ("Bed/blanket/asleep", Blanket);
        yield return ("Bed/dream/asleep", Dream);
        yield return ("Map/bubble", Bubble);
        yield return ("Map/sign", Signboard);
        yield return (
            "Map/arrow",
            canvas => canvas.DrawShaded(RoundedPolygon(6, 0, 0, -24, -30, -10, -30, -10, -56, 10, -56, 10, -30, 24, -30), Buy, 3, 3)
        );
        for (int kind = 0; kind < 8; kind++)
        {
            int seed = kind;
            yield return ($"Fog/fog{kind}", canvas => Fog(canvas, seed));
        }
    }

    private static void Patch(SKCanvas canvas, float rx, float ry, SKColor color)
    {
        canvas.Scale(1, ry / rx);
        canvas.DrawCircle(0, 0, rx, RadialGradient(0, 0, rx, color, color.Fade(0.75f), color.Fade(0)));
    }

    private static void Mark(SKCanvas canvas, SKColor fill, SKColor edge)
    {
        using var tile = Diamond(0, 0, -3, 9);
        canvas.DrawPath(tile, Fill(fill));
        canvas.DrawPath(tile, Line(edge, 3.5f));
    }

    // Two tones of the tiles make a pattern. The seams between them are darker.
    private static void Tile(SKCanvas canvas, SKColor color)
    {
        canvas.DrawPath(Diamond(0, 0, 1, 0.1f), Fill(color.Darken(0.035f)));
        canvas.DrawPath(Diamond(0, 0, -1, 7), VerticalGradient(new SKRect(0, -HalfHeight, 0, HalfHeight), color.Lighten(0.12f), color));
        var random = new Random(color.GetHashCode());
        for (int i = 0; i < 3; i++)
        {
            float x = random.Next(-30, 30);
            float y = random.Next(-11, 12);
            for (int blade = -1; blade <= 1; blade++)
            {
                canvas.DrawLine(x, y, x + blade * 3, y - 5 + Math.Abs(blade), Line(color.Darken(0.16f), 1.5f));
            }
        }
    }

    // A bank of fog, white above and lilac below. Banks further down the screen cover its foot.
    private static void Fog(SKCanvas canvas, int kind)
    {
        FogBank(canvas, kind, 0.46f, White, Colors.Rgb(0xFAF7FF), Mist.Lighten(0.12f));
        if (kind == 5)
        {
            // Curls in the fog
            float x = kind * 9 - 34;
            float size = 9 + kind;
            canvas.Arc(x, -12, size, 130, 235, Mist, 3.2f);
            canvas.Arc(x + size * 0.46f, -10, size * 0.46f, -20, 200, Mist, 2.8f);
        }
    }

    /// <summary>Four soft puffs side by side, in three tones from top to bottom.</summary>
    /// <param name="middle">Where the second tone is, from 0 to 1.</param>
    public static void FogBank(SKCanvas canvas, int kind, float middle, params SKColor[] tones)
    {
        var random = new Random(kind * 5 + 1);
        using var soft = Blurred(White, 3);
        for (int i = 0; i < 4; i++)
        {
            float x = (i - 1.5f) * 30 + random.Next(-9, 10);
            float r = random.Next(30, 44);
            float y = random.Next(-14, 4) + MathF.Abs(i - 1.5f) * 7;
            using var tone = SKShader.CreateLinearGradient(
                new SKPoint(0, y - r * 0.8f),
                new SKPoint(0, y + r),
                tones,
                [0, middle, 1],
                SKShaderTileMode.Clamp
            );
            soft.Shader = tone;
            canvas.DrawOval(x, y, r * 1.15f, r * 0.8f, soft);
        }
    }

    private static void Wave(SKCanvas canvas, float length)
    {
        using var wave = Shape(b =>
        {
            b.MoveTo(-length, 0);
            b.QuadTo(-length / 2, -6, 0, 0);
            b.QuadTo(length * 0.4f, 4, length * 0.9f, 0);
        });
        canvas.DrawPath(wave, Line(Foam.Fade(0.4f), 2.6f));
    }

    private static void Bubble(SKCanvas canvas)
    {
        canvas.DrawCircle(
            0,
            0,
            50,
            RadialGradient(
                0,
                0,
                50,
                White.Fade(0.05f),
                White.Fade(0.1f),
                Sea.Lighten(0.6f).Fade(0.25f),
                Colors.Rgb(0xFFB8E6).Fade(0.5f),
                Colors.Rgb(0x9FE3FF).Fade(0.95f)
            )
        );
        canvas.DrawCircle(0, 0, 49, Line(White.Fade(0.9f), 2.4f));
        canvas.Arc(0, 0, 38, 195, 52, White.Fade(0.95f), 7);
        canvas.Arc(0, 0, 38, 20, 40, White.Fade(0.6f), 4);
        canvas.DrawCircle(-35, 7, 3.6f, Fill(White));
    }

    private static void Blanket(SKCanvas canvas)
    {
        canvas.DrawShaded(Leaf(109, 6, 128, 92, 189), Green.Lighten(0.12f), 2.6f, 6);
        canvas.DrawLine(101, 4, -1, -11, Line(Green.Darken(0.2f), 3));
    }

    // Three letters of decreasing size. They are mirrored, because sleeping elves are drawn looking right and lie looking left.
    private static void Dream(SKCanvas canvas)
    {
        for (int i = 0; i < 3; i++)
        {
            float x = -32 + i * 24;
            float y = -96 - i * 22;
            float r = 9 - i * 1.8f;
            using var letter = Shape(b =>
                b.AddPoly(
                    [new SKPoint(x + r, y - r), new SKPoint(x - r, y - r), new SKPoint(x + r, y + r), new SKPoint(x - r, y + r)],
                    close: false
                )
            );
            canvas.DrawPath(letter, Line(Ink, 10 - i));
            canvas.DrawPath(letter, Line(White, 5 - i * 0.6f));
        }
    }

    private static void Signboard(SKCanvas canvas)
    {
        foreach (int side in (int[])[-57, 47])
        {
            canvas.DrawShaded(Box(side, -12, 10, 52, 4), Wood.Darken(0.15f), 2, 2);
        }

        canvas.DrawShaded(Box(-82, -52, 164, 66, 15), Wood, 3, 4);
        canvas.DrawPlate(SKRect.Create(-74, -45, 148, 52), 10, Paper, PaperDeep, Wood.Darken(0.2f), 2);
    }
}
