using System.Numerics;

namespace Vantry.Engine;

/// <summary>How a picture is coloured when it is drawn: 0 is as painted, higher values are greyer, and the last shows only its shape.</summary>
internal static class Tone
{
    public const byte Gray = 16;
    public const byte Silhouette = 17;

    /// <summary>Brighter, as if a lamp of the tint's colour stood before it.</summary>
    public const byte Lit = 18;

    private const int c_MaxFilters = 200;
    private const float c_Lamp = 0.14f;
    private const float c_MaxAlpha = 0.999f;

    // One filter for tinted pictures, grey ones and silhouettes, because drivers compile each filter again for each kind of drawing. Grey has a touch of
    // violet.
    private static readonly SKRuntimeEffect s_ToneEffect = SKRuntimeEffect.CreateColorFilter(
        """
        uniform half3 own, gray, fill;
        half4 main(half4 color)
        {
            half3 toned = color.rgb * own + dot(color.rgb, half3(0.3, 0.5, 0.15)) * gray + fill * color.a;
            return half4(min(toned, color.a), color.a);
        }
        """,
        out _
    );

    private static readonly Vector3 s_Gray = new(1, 0.92f, 1.05f);
    private static readonly Vector3 s_Violet = new(0.03f, 0.02f, 0.06f);
    private static readonly Dictionary<(SKColor Tint, byte Tone), SKColorFilter> s_Filters = [];
    private static readonly SKPaint s_Paint = new();

    /// <summary>The tone for a loss of colour between 0 (none) and 1 (all).</summary>
    public static byte Of(float gray) => (byte)(Math.Clamp(gray, 0, 1) * Gray + 0.5f);

    /// <summary>Null if it changes nothing.</summary>
    public static SKColorFilter? FilterFor(byte tone, SKColor tint)
    {
        if (tone == 0 && tint == SKColors.White)
        {
            return null;
        }

        if (!s_Filters.TryGetValue((tint, tone), out var filter))
        {
            if (s_Filters.Count == c_MaxFilters)
            {
                s_Filters.Clear();
            }

            filter = Create(tone, new Vector3(tint.Red, tint.Green, tint.Blue) / 255);
            s_Filters.Add((tint, tone), filter);
        }

        return filter;
    }

    /// <summary>A paint for one draw call that shows a picture in this tone, tinted and faded by the colour. Null if none is needed.</summary>
    public static SKPaint? PaintFor(SKColor color, byte tone)
    {
        if (color == SKColors.White && tone == 0 && Display.Gpu == null)
        {
            return null;
        }

        PaintThread.RequireMainThread();
        // Not quite 1, which looks the same, because drivers would compile another shader when a picture begins to fade.
        s_Paint.ColorF = new SKColorF(1, 1, 1, Math.Min(color.Alpha / 255f, c_MaxAlpha));
        s_Paint.ColorFilter = FilterFor(tone, color.WithAlpha(255));
        return s_Paint;
    }

    private static SKColorFilter Create(byte tone, Vector3 tint)
    {
        float strength = tone / (float)Gray;
        var (own, gray, fill) =
            tone == Silhouette ? (Vector3.Zero, Vector3.Zero, tint)
            : tone == Lit ? (Vector3.One, Vector3.Zero, tint * c_Lamp)
            : (tint * (1 - strength), tint * s_Gray * strength, tint * s_Violet * strength);
        using var uniforms = new SKRuntimeEffectUniforms(s_ToneEffect)
        {
            ["own"] = Floats(own),
            ["gray"] = Floats(gray),
            ["fill"] = Floats(fill),
        };
        return s_ToneEffect.ToColorFilter(uniforms);

        static float[] Floats(Vector3 v) => [v.X, v.Y, v.Z];
    }
}
