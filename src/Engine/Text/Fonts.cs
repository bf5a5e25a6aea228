using System.Collections.Concurrent;

namespace Vantry.Engine;

/// <summary>
/// The system's fonts by their use. Families are requested by name, because Chinese would have Japanese shapes otherwise. A character that none
/// of them has is drawn with any font that has it.
/// </summary>
public static class Fonts
{
    private static readonly string[] s_TextFamilies =
    [
        "Noto Sans CJK SC",
        "Noto Sans SC",
        "Microsoft YaHei UI",
        "PingFang SC",
        "Source Han Sans SC",
    ];
    private static readonly string[] s_EmojiFamilies = ["Noto Color Emoji", "Segoe UI Emoji", "Apple Color Emoji"];

    private static readonly ConcurrentDictionary<int, FontFace> s_Fallbacks = [];
    private static readonly ConcurrentDictionary<string, FontFace> s_FacesByFamily = [];

    public static readonly FontFace Main = new(Find(s_TextFamilies, SKFontStyle.Bold) ?? SKTypeface.Default, isEmoji: false);
    public static readonly FontFace Emoji = Find(s_EmojiFamilies, SKFontStyle.Normal) is { } face
        ? new FontFace(face, isEmoji: true)
        : Main;

    /// <summary>The font for this character.</summary>
    public static FontFace For(int rune)
    {
        if (IsEmoji(rune) && Emoji.Has(rune))
        {
            return Emoji;
        }

        if (Main.Has(rune))
        {
            return Main;
        }

        return s_Fallbacks.GetOrAdd(
            rune,
            static rune =>
            {
                if (SKFontManager.Default.MatchCharacter(null, SKFontStyle.Bold, ["zh-Hans"], rune) is not { } typeface)
                {
                    return Main;
                }

                // The letters of a word share a font, or each would be drawn by itself.
                var known = s_FacesByFamily.GetOrAdd(typeface.FamilyName, _ => new FontFace(typeface, isEmoji: false));
                return known.Has(rune) ? known : new FontFace(typeface, isEmoji: false);
            }
        );
    }

    private static bool IsEmoji(int rune) =>
        rune is >= 0x1F000 or >= 0x2600 and < 0x27C0 or >= 0x2B00 and < 0x2C00 or >= 0x2300 and < 0x2400;

    private static SKTypeface? Find(string[] families, SKFontStyle style)
    {
        foreach (string family in families)
        {
            if (
                SKFontManager.Default.MatchFamily(family, style) is { } typeface
                && typeface.FamilyName.StartsWith(family[..4], StringComparison.OrdinalIgnoreCase)
            )
            {
                return typeface;
            }
        }

        string instead = SKFontManager.Default.FontFamilyCount > 0 ? "another one is used" : "there is no other, so texts can't be seen";
        Log.Warning($"None of the fonts {string.Join(", ", families)} is installed; {instead}.");
        return null;
    }
}

/// <summary>A font in all sizes, with the widths of its characters. The build uses it on several threads.</summary>
public sealed class FontFace(SKTypeface typeface, bool isEmoji)
{
    // Widths are proportional to the size, so they are measured at only one.
    private const float c_MeasuringSize = 100;

    private readonly SKFont m_Measure = new(typeface, c_MeasuringSize) { Subpixel = true };
    private readonly ConcurrentDictionary<float, SKFont> m_Sizes = [];
    private readonly ConcurrentDictionary<int, (ushort Glyph, float Width)> m_Glyphs = [];

    public bool IsEmoji => isEmoji;

    public string Name => typeface.FamilyName;

    public bool Has(int rune) => Glyph(rune).Glyph != 0;

    public SKFont At(float size)
    {
        if (!m_Sizes.TryGetValue(size, out var font))
        {
            font = new SKFont(typeface, size) { Subpixel = true, Edging = SKFontEdging.Antialias };
            m_Sizes[size] = font;
        }

        return font;
    }

    public ushort GlyphOf(int rune) => Glyph(rune).Glyph;

    public float WidthOf(int rune, float size) => Glyph(rune).Width * size / c_MeasuringSize;

    private (ushort Glyph, float Width) Glyph(int rune)
    {
        if (!m_Glyphs.TryGetValue(rune, out var glyph))
        {
            glyph.Glyph = m_Measure.GetGlyph(rune);
            Span<float> width = [0];
            m_Measure.GetGlyphWidths([glyph.Glyph], width, []);
            glyph.Width = width[0];
            m_Glyphs[rune] = glyph;
        }

        return glyph;
    }
}
