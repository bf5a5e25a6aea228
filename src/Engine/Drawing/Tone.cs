namespace Vantry.Engine;

/// <summary>How a picture is coloured when it is drawn: 0 is as painted, higher values are greyer, and the last shows only its shape.</summary>
internal static class Tone
{
    public const byte Gray = 16, Shape = 17;

    private const int c_KeptTints = 200;

    private static readonly SKColorFilter?[] s_Filters = new SKColorFilter?[Shape + 1];
    private static readonly Dictionary<(SKColor Tint, byte Tone), SKColorFilter> s_Tints = [];
    private static readonly SKPaint s_Paint = new();

    /// <summary>The tone for a loss of colour between 0 (none) and 1 (all).</summary>
    public static byte Of(float gray) => (byte)(Math.Clamp(gray, 0, 1) * Gray + 0.5f);

    public static SKColorFilter? FilterFor(byte tone) =>
        tone == 0 ? null : s_Filters[tone] ??= SKColorFilter.CreateColorMatrix(tone == Shape ? White() : Grayed(tone / (float)Gray));

    /// <summary>A paint for one draw call that shows a picture in this tone, tinted and faded by the colour. Null if it shows as it was painted.</summary>
    public static SKPaint? PaintFor(SKColor color, byte tone)
    {
        if (color == SKColors.White && tone == 0)
        {
            return null;
        }
        Aside.Refuse();
        s_Paint.Color = color;
        s_Paint.ColorFilter = color.WithAlpha(255) == SKColors.White ? FilterFor(tone) : TintFor(color.WithAlpha(255), tone);
        return s_Paint;
    }

    private static SKColorFilter TintFor(SKColor tint, byte tone)
    {
        if (!s_Tints.TryGetValue((tint, tone), out var filter))
        {
            if (s_Tints.Count == c_KeptTints)
            {
                s_Tints.Clear();
            }
            filter = SKColorFilter.CreateBlendMode(tint, SKBlendMode.Modulate);
            s_Tints.Add((tint, tone), filter = tone == 0 ? filter : SKColorFilter.CreateCompose(filter, FilterFor(tone)!));
        }
        return filter;
    }

    private static float[] White() => [0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 1, 0];

    // Things without life are grey with a touch of violet.
    private static float[] Grayed(float t)
    {
        float r = 0.3f * t, g = 0.5f * t, b = 0.15f * t, own = 1 - t;
        return
        [
            own + r, g, b, 0, 0.03f * t,
            r * 0.92f, own + g * 0.92f, b * 0.92f, 0, 0.02f * t,
            r * 1.05f, g * 1.05f, own + b * 1.05f, 0, 0.06f * t,
            0, 0, 0, 1, 0
        ];
    }
}
