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

    public static void Draw(SKCanvas canvas, string recipe, float size, SKColor tint, float edge = 2)
    {
        var area = new SKRect(-size, -size * 0.7f, size, size * 0.7f);
        using var recorder = new SKPictureRecorder();
        var sheet = recorder.BeginRecording(area);
        foreach (string part in recipe.Split(' ', StringSplitOptions.RemoveEmptyEntries))
        {
            DrawPart(sheet, PartForm().Match(part), size);
        }
        using var drawn = recorder.EndRecording();
        using var dark = SKColorFilter.CreateBlendMode(tint.Dark(0.72f), SKBlendMode.SrcIn);
        using var outline = new SKPaint { ColorFilter = SKColorFilter.CreateCompose(dark, SKColorFilter.CreateTable(s_Solid, s_Same, s_Same, s_Same)) };
        for (int i = 0; i < 16; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 16);
            canvas.At(cos * edge, sin * edge, 0, () => canvas.DrawPicture(drawn, outline));
        }
        canvas.SaveLayer();
        canvas.DrawPicture(drawn);
        using var light = Pen.Down(area, SKColors.White.Fade(0.34f), SKColors.White.Fade(0), tint.Dark(0.3f).Fade(0.34f)).Clone();
        light.BlendMode = SKBlendMode.SrcATop;
        canvas.DrawRect(area, light);
        canvas.Restore();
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
