using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;

namespace Vantry.Packing;

/// <summary>The emoticons of elves for the chat.</summary>
internal static class ElfMoods
{
    private static readonly SKColor s_Pink = Colors.Rgb(0xFF7FA0);

    private static readonly Dictionary<string, Action<SKCanvas>> s_Signs = new()
    {
        ["tears"] = Tears,
        ["bubble"] = Snore,
        ["chin"] = Thought,
        ["start"] = Start,
        ["party"] = Party,
        ["drops"] = Drops,
        ["shades"] = Shades,
        ["biscuit"] = Biscuit,
        ["glow"] = Glow,
        ["steam"] = Steam,
        ["hearts"] = Loving,
    };

    /// <param name="picture">The elf, its face, and further signs of the mood, such as "1009 happy tears"; or two elves.</param>
    public static void Draw(SKCanvas canvas, IReadOnlyDictionary<string, ElfDress> elves, string picture)
    {
        string[] words = picture.Split(' ');
        if (elves.TryGetValue(words[1], out var other))
        {
            canvas.Scale(0.46f);
            foreach (var (dress, x, y, turn) in ((ElfDress, float, float, float)[])[(elves[words[0]], -30, 38, -8), (other, 32, 92, 6)])
            {
                canvas.DrawTurned(x, y, turn, () => Head(canvas, dress, "happy"));
            }

            return;
        }

        canvas.Scale(0.66f);
        canvas.Translate(0, 50);
        Head(canvas, elves[words[0]], words[1]);
        if (words.Length > 2)
        {
            s_Signs[words[2]](canvas);
        }
    }

    private static void Head(SKCanvas canvas, ElfDress dress, string face)
    {
        ElfParts.BackHair(canvas, dress);
        ElfParts.Draw(canvas, "head", face, dress);
    }

    private static void Drop(SKCanvas canvas, float x, float y, float size) =>
        canvas.DrawShaded(
            RoundedPolygon(size * 0.5f, x, y - size * 1.5f, x + size, y + size * 0.3f, x, y + size, x - size, y + size * 0.3f),
            Calm,
            2,
            2
        );

    private static void Tears(SKCanvas canvas)
    {
        Drop(canvas, -33, -20, 9);
        Drop(canvas, 41, -20, 9);
    }

    private static void Drops(SKCanvas canvas)
    {
        Drop(canvas, -21, -14, 8);
        Drop(canvas, 30, -9, 10);
    }

    private static void Snore(SKCanvas canvas)
    {
        // A bubble at the nose, and letters for sleep
        canvas.DrawCircle(18, -18, 13, Fill(White.Fade(0.75f)));
        canvas.DrawCircle(18, -18, 13, Line(Calm.Darken(0.2f), 2.6f));
        canvas.Arc(18, -18, 8, 190, 70, White, 3);
        foreach (var (x, y, size) in ((float, float, float)[])[(56, -86, 9), (72, -112, 13)])
        {
            using var sign = Shape(b =>
            {
                b.MoveTo(x - size, y - size);
                b.LineTo(x + size, y - size);
                b.LineTo(x - size, y + size);
                b.LineTo(x + size, y + size);
            });
            canvas.DrawPath(sign, Line(Dusk.Darken(0.3f), 9));
            canvas.DrawPath(sign, Line(Colors.Rgb(0xB7A4F0), 4.6f));
        }
    }

    private static void Thought(SKCanvas canvas)
    {
        canvas.DrawShaded(Oval(54, -72, 5, 5), White, 2, 1);
        canvas.DrawShaded(Oval(64, -88, 8, 8), White, 2, 2);
        canvas.DrawShaded(Oval(10, 2, 11, 9), Colors.Rgb(0xF3C19C), 2.4f, 2);
        canvas.DrawShaded(Box(6, -14, 8, 16, 4), Colors.Rgb(0xF3C19C), 2.4f, 1);
    }

    private static void Start(SKCanvas canvas)
    {
        foreach (int turn in (int[])[-38, 0, 38])
        {
            canvas.DrawTurned(
                turn * 1.6f,
                -114 + MathF.Abs(turn) * 0.35f,
                turn,
                () => canvas.DrawShaded(Box(-4, -16, 8, 18, 4), Buy, 2.2f, 1)
            );
        }
    }

    private static void Party(SKCanvas canvas)
    {
        canvas.DrawShaded(RoundedPolygon(6, -28, -86, 6, -146, 36, -84, 4, -78), Calm, 2.6f, 4);
        canvas.DrawLine(-14, -104, 22, -98, Line(Buy, 7));
        canvas.DrawShaded(Star(6, -146, 13), Buy, 2, 2);
        foreach (
            var (x, y, color) in ((float, float, SKColor)[])
                [(-62, -100, Stop), (-70, -70, Buy), (64, -106, Title), (72, -74, s_Pink), (-44, -126, Calm), (48, -132, Go)]
        )
        {
            canvas.DrawTurned(x, y, x * 3, () => canvas.DrawShaded(Box(-6, -4, 12, 8, 2), color, 2, 0));
        }
    }

    private static void Shades(SKCanvas canvas)
    {
        canvas.DrawLine(-42, -38, 48, -38, Line(Plum, 6));
        foreach (int x in (int[])[-15, 21])
        {
            canvas.DrawShaded(RoundedPolygon(9, x - 17, -43, x + 17, -43, x + 14, -22, x - 14, -22), Plum.Lighten(0.14f), 2.4f, 0);
            canvas.DrawLine(x - 8, -28, x + 1, -39, Line(White.Fade(0.5f), 4));
        }
    }

    private static void Biscuit(SKCanvas canvas)
    {
        canvas.DrawArc(new SKRect(-2, -21, 12, -7), 0, 180, useCenter: true, Fill(s_Pink));
        var dough = Colors.Rgb(0xE9B36C);
        using var whole = Oval(48, -6, 21, 21);
        using var bite = OvalUnion(30, -16, 9, 9, 30, -4, 8, 8);
        canvas.DrawShaded(whole.Op(bite, SKPathOp.Difference), dough, 2.6f, 3);
        foreach (var (x, y) in ((int, int)[])[(50, -14), (58, -2), (46, 4)])
        {
            canvas.DrawCircle(x, y, 3.2f, Fill(SoilDeep));
        }
    }

    private static void Glow(SKCanvas canvas)
    {
        foreach (int x in (int[])[-27, 31])
        {
            canvas.DrawOval(x, -20, 12, 7, Fill(Stop.Fade(0.45f)));
            for (int i = -1; i <= 1; i++)
            {
                canvas.DrawLine(x + i * 6 + 2, -23, x + i * 6 - 1, -17, Line(Stop.Darken(0.12f), 2));
            }
        }
    }

    private static void Steam(SKCanvas canvas)
    {
        foreach (int side in (int[])[-1, 1])
        {
            canvas.DrawShaded(OvalUnion(side * 62, -62, 12, 10, side * 73, -70, 10, 9, side * 66, -78, 8, 8), White, 2.2f, 3);
        }
    }

    private static void Loving(SKCanvas canvas)
    {
        foreach (var (x, y, r) in ((float, float, float)[])[(-56, -92, 12), (62, -84, 14), (50, -12, 10)])
        {
            canvas.DrawShaded(Hearts.Shape(x, y, r), s_Pink, 2.4f, 3);
        }
    }
}
