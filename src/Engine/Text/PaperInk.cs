namespace Vantry.Engine;

/// <summary>Makes coloured words dark enough to be read on paper.</summary>
internal static class PaperInk
{
    // Against the palest paper, so that 4.5 are left on the deeper one of cards.
    private const float c_MinContrast = 4.75f;

    // Paler colours are meant for dark ground, or for what is empty.
    private const float c_MinOwnContrast = 2;
    private const float c_MinSaturation = 0.2f;
    private const float c_Step = 0.96f;

    private static readonly float s_Paper = LuminanceOf(Theme.Paper);

    /// <summary>The colour itself if it can be read, or a darker one of the same hue.</summary>
    public static SKColor For(SKColor color)
    {
        float brightest = Math.Max(color.Red, Math.Max(color.Green, color.Blue));
        float darkest = Math.Min(color.Red, Math.Min(color.Green, color.Blue));
        if (color.Alpha == 0 || brightest - darkest < brightest * c_MinSaturation || ContrastOf(color) < c_MinOwnContrast)
        {
            return color;
        }

        while (ContrastOf(color) < c_MinContrast)
        {
            color = new SKColor((byte)(color.Red * c_Step), (byte)(color.Green * c_Step), (byte)(color.Blue * c_Step), color.Alpha);
        }

        return color;
    }

    /// <summary>Whether words with this outline, or with none, stand on paper.</summary>
    public static bool IsPaper(SKColor outline) => outline.Alpha == 0 || ContrastOf(outline) < c_MinOwnContrast;

    /// <summary>The contrast of a colour that is darker than paper, from 1 to 21.</summary>
    public static float ContrastOf(SKColor color) => (s_Paper + 0.05f) / (LuminanceOf(color) + 0.05f);

    private static float LuminanceOf(SKColor color) =>
        0.2126f * Linear(color.Red) + 0.7152f * Linear(color.Green) + 0.0722f * Linear(color.Blue);

    private static float Linear(byte channel)
    {
        float value = channel / 255f;
        return value <= 0.04045f ? value / 12.92f : MathF.Pow((value + 0.055f) / 1.055f, 2.4f);
    }
}
