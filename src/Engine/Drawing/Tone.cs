namespace Vantry.Engine;

/// <summary>How a picture is coloured when it is drawn: 0 is as painted, higher values are greyer, and the last shows only its shape.</summary>
internal static class Tone
{
    public const byte Gray = 16, Shape = 17;

    private const int c_KeptTints = 200;

    // Things without life are grey with a touch of violet. Drivers prepare this much faster than the usual matrix for colours.
    private static readonly SKRuntimeEffect s_Grayed = SKRuntimeEffect.CreateColorFilter("""
        uniform half strength;
        half4 main(half4 color)
        {
            half3 gray = dot(color.rgb, half3(0.3, 0.5, 0.15)) * half3(1, 0.92, 1.05) + half3(0.03, 0.02, 0.06) * color.a;
            return half4(min(mix(color.rgb, gray, strength), color.a), color.a);
        }
        """, out _);

    private static readonly SKColorFilter?[] s_Filters = new SKColorFilter?[Shape + 1];
    private static readonly Dictionary<(SKColor Tint, byte Tone), SKColorFilter> s_Tints = [];
    private static readonly SKPaint s_Paint = new();

    /// <summary>The tone for a loss of colour between 0 (none) and 1 (all).</summary>
    public static byte Of(float gray) => (byte)(Math.Clamp(gray, 0, 1) * Gray + 0.5f);

    public static SKColorFilter? FilterFor(byte tone) =>
        tone == 0 ? null : s_Filters[tone] ??= tone == Shape ? Painted(SKColors.White) : Grayed(tone / (float)Gray);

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
            filter = tone == Shape ? Painted(tint) : SKColorFilter.CreateBlendMode(tint, SKBlendMode.Modulate);
            s_Tints.Add((tint, tone), filter = tone is 0 or Shape ? filter : SKColorFilter.CreateCompose(filter, FilterFor(tone)!));
        }
        return filter;
    }

    // A shape has one colour. Other filters with this result would take the driver twice as long to prepare.
    private static SKColorFilter Painted(SKColor color) => SKColorFilter.CreateBlendMode(color, SKBlendMode.SrcIn);

    private static SKColorFilter Grayed(float strength)
    {
        using var uniforms = new SKRuntimeEffectUniforms(s_Grayed) { ["strength"] = strength };
        return s_Grayed.ToColorFilter(uniforms);
    }
}
