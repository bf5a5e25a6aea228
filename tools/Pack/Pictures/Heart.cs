using System.Globalization;
using System.Text.RegularExpressions;

namespace Vantry.Packing;

/// <summary>
/// Emoji dressed for the painted world: outlined in a dark tone of the tint, lit from above, warm at the foot. A recipe is one or more of them,
/// each with a place and a size where it needs them: "🍓@-13,4*.75 🍓@13,4*.75".
/// </summary>
internal static partial class Heart
{
    private static readonly byte[] s_Same = [.. Enumerable.Range(0, 256).Select(i => (byte)i)];

    // Steam and glow get no outline.
    private static readonly byte[] s_Solid = [.. Enumerable.Range(0, 256).Select(i => (byte)Math.Clamp((i - 150) * 3, 0, 255))];

    /// <param name="floor">Where it stands below its middle; without it, it floats.</param>
    public static void Draw(SKCanvas canvas, string recipe, float size, SKColor tint, float edge = 2, float? floor = null)
    {
        var area = new SKRect(-size, -size * 0.7f, size, size * 0.7f);
        using var drawn = Outline.Take(canvas, area, sheet =>
        {
            foreach (string part in recipe.Split(' ', StringSplitOptions.RemoveEmptyEntries))
            {
                DrawPart(sheet, PartForm().Match(part), size);
            }
        });
        if (floor is { } y)
        {
            area.Offset(0, y - (area.Top + LowestRow(drawn) / canvas.TotalMatrix.ScaleY));
        }
        using var dark = SKColorFilter.CreateBlendMode(tint.Dark(0.72f), SKBlendMode.SrcIn);
        using var solid = SKColorFilter.CreateTable(s_Solid, s_Same, s_Same, s_Same);
        using var outline = SKColorFilter.CreateCompose(dark, solid);
        Outline.Draw(canvas, drawn, area, edge, outline);
        canvas.SaveLayer();
        Outline.Stamp(canvas, drawn, area);
        using var light = Pen.Down(area, SKColors.White.Fade(0.34f), SKColors.White.Fade(0), tint.Dark(0.3f).Fade(0.34f)).Clone();
        light.BlendMode = SKBlendMode.SrcATop;
        canvas.DrawRect(area, light);
        canvas.Restore();
    }

    private static int LowestRow(SKImage picture)
    {
        using var pixels = picture.PeekPixels();
        return pixels.GetPixelSpan<uint>().LastIndexOfAnyExceptInRange(0u, 0x80000000u) / pixels.Width;
    }

    private static void DrawPart(SKCanvas canvas, Match part, float size)
    {
        float Number(string group, float otherwise) =>
            part.Groups[group].Success ? float.Parse(part.Groups[group].Value, CultureInfo.InvariantCulture) : otherwise;
        string picture = part.Groups["picture"].Value;
        var font = Fonts.Emoji.At(size * Number("size", 1) * 0.85f);
        font.MeasureText(picture, out var bounds);
        canvas.DrawText(
            picture, Number("x", 0) * size / 60 - bounds.MidX, Number("y", 0) * size / 60 - bounds.MidY, SKTextAlign.Left, font, Pen.Fill(SKColors.White));
    }

    [GeneratedRegex(@"^(?<picture>[^@*]+)(@(?<x>[^,]+),(?<y>[^*]+))?(\*(?<size>.+))?$")]
    private static partial Regex PartForm();
}
