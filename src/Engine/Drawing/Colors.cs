namespace Vantry.Engine;

public static class Colors
{
    public static SKColor Rgb(uint rgb) => new(0xFF000000 | rgb);

    /// <summary>Reads "RRGGBB" or "RRGGBBAA", with or without "#". Null if it is neither.</summary>
    public static SKColor? Parse(ReadOnlySpan<char> html)
    {
        html = html.TrimStart('#');
        if (html.Length is not (6 or 8) || !uint.TryParse(html, System.Globalization.NumberStyles.HexNumber, null, out uint value))
        {
            return null;
        }

        return html.Length == 6 ? Rgb(value) : new SKColor((byte)(value >> 24), (byte)(value >> 16), (byte)(value >> 8), (byte)value);
    }

    /// <summary>Blends all four channels from a (t = 0) to b (t = 1).</summary>
    public static SKColor Blend(this SKColor a, SKColor b, float t) =>
        new(Channel(a.Red, b.Red, t), Channel(a.Green, b.Green, t), Channel(a.Blue, b.Blue, t), Channel(a.Alpha, b.Alpha, t));

    /// <summary>Blends towards b, but keeps the alpha of a.</summary>
    public static SKColor BlendRgb(this SKColor a, SKColor b, float t) => a.Blend(b, t).WithAlpha(a.Alpha);

    public static SKColor Lighten(this SKColor color, float t) => color.BlendRgb(SKColors.White, t);

    /// <summary>Darkens a colour towards plum, because shaded parts are never grey or black in this look.</summary>
    public static SKColor Darken(this SKColor color, float t) => color.BlendRgb(Theme.Plum, t);

    public static SKColor Fade(this SKColor color, float alpha) => color.WithAlpha((byte)Math.Clamp(color.Alpha * alpha + 0.5f, 0, 255));

    private static byte Channel(byte a, byte b, float t) => (byte)Math.Clamp(a + (b - a) * t + 0.5f, 0, 255);
}
