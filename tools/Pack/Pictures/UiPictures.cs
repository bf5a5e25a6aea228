using System.Globalization;
using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;

namespace Vantry.Packing;

/// <summary>Pictures of the interface: what content/Pictures/ui.tsv names.</summary>
internal sealed class UiPictures(IReadOnlyDictionary<string, ElfDress> elves)
{
    private static readonly string[] s_Qualities = ["C", "B", "A", "S", "SS"];

    /// <summary>One row of content/Pictures/ui.tsv, which explains the kinds.</summary>
    public void Draw(SKCanvas canvas, TsvRow row)
    {
        string picture = row["picture"];
        float size = row["size"] == "" ? 0 : float.Parse(row["size"], CultureInfo.InvariantCulture);
        switch (row["kind"])
        {
            case "icon":
                Heart.Draw(canvas, picture, size, row.Color("tint"), 1.6f);
                break;
            case "sticker":
                Sticker(canvas, c => Heart.Draw(c, picture, size, row.Color("tint"), 1.6f));
                break;
            case "shape":
                canvas.Scale(size / 60);
                IconShapes.All[picture](canvas, row.Color("tint"));
                break;
            case "elf":
                Sticker(canvas, c => Elf(c, elves[picture], size));
                break;
            case "slot":
                Slot(canvas, picture);
                break;
            case "badge":
                Badge(canvas, picture, row.Color("tint"), size);
                break;
            default:
                throw new InvalidDataException($"{row.File}, line {row.Line}: '{row["kind"]}' is no kind of picture.");
        }
    }

    private static void Elf(SKCanvas canvas, ElfDress dress, float size)
    {
        canvas.Scale(size / 165);
        canvas.Translate(0, 92);
        ElfParts.DrawWhole(canvas, "happy", dress);
    }

    private static void Slot(SKCanvas canvas, string quality)
    {
        var frame = SKRect.Create(-68, -68, 136, 133);
        int level = Array.IndexOf(s_Qualities, quality);
        if (level >= 0)
        {
            Surfaces.Slot(canvas, frame, new Baked.Key("Slot", 136, 133, default, level));
            return;
        }
        if (quality == "light")
        {
            canvas.Plate(frame, 26, Lamp.Light(0.8f), Lamp.Light(0.5f));
            canvas.DrawRoundRect(frame.Inside(2), 25, 25, Line(Gold, 7));
            canvas.DrawRoundRect(frame.Inside(2), 25, 25, Line(White, 3));
            return;
        }
        canvas.Plate(frame, 26, Paper, PaperDeep, PaperLine, 5);
        if (quality == "empty")
        {
            using var seam = Line(PaperLine.Dark(0.08f), 3).Clone();
            seam.PathEffect = SKPathEffect.CreateDash([9, 9], 0);
            canvas.DrawRoundRect(frame.Inside(16), 14, 14, seam);
        }
    }

    private static void Badge(SKCanvas canvas, string letters, SKColor color, float height)
    {
        using var text = new TextLayout();
        text.Set(letters, new TextStyle(height * 0.7f, White) { Outline = color.Dark(0.6f), Align = 0.5f });
        float width = MathF.Max(height * 1.35f, text.Size.X + height * 0.6f);
        canvas.Toy(Box(-width / 2, -height / 2, width, height, height * 0.32f), color, 2.4f, 2);
        text.Draw(canvas, -width / 2, -height / 2, width, height);
    }

    /// <summary>Cut out like a sticker: a white rim and a thin dark line around it.</summary>
    private static void Sticker(SKCanvas canvas, Action<SKCanvas> draw)
    {
        var area = new SKRect(-80, -80, 80, 80);
        using var picture = Outline.Take(canvas, area, draw);
        foreach (var (color, width, alpha) in ((SKColor, float, float)[])[(Ink, 5.6f, 0.55f), (White, 4, 1)])
        {
            using var rim = SKColorFilter.CreateBlendMode(color, SKBlendMode.SrcIn);
            using var whole = new SKPaint { Color = White.Fade(alpha) };
            canvas.SaveLayer(whole);
            Outline.Draw(canvas, picture, area, width, rim);
            canvas.Restore();
        }
        Outline.Stamp(canvas, picture, area);
    }
}
