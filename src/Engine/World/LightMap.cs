using System.Numerics;
using System.Runtime.InteropServices;

namespace Vantry.Engine;

/// <summary>
/// Darkens the map by multiplying it with a small image in which lights are bright. The image is made again when the view has moved, and a few times a
/// second while lights move.
/// </summary>
internal sealed class LightMap
{
    private const int c_Rows = 80;
    private const int c_MaxGlowColors = 32;
    private const float c_HeightRatio = 0.8f;
    private const float c_RefreshSeconds = 0.08f;
    private const float c_GlowRadiusRatio = 0.42f;
    private const float c_MinGlowRadius = 5.8f;
    private const float c_InterfaceBrightness = 0.9f;

    private static readonly Dictionary<SKColor, Sprite> s_Glows = new() { [Theme.Lamp] = PaintGlow(Theme.Lamp) };

    // On opaque pixels, Modulate multiplies like Multiply does, but needs no copy of what was drawn.
    private readonly SKPaint m_Multiply = new() { BlendMode = SKBlendMode.Modulate };
    private readonly SKPaint m_Shine = new() { BlendMode = SKBlendMode.Screen, Color = SKColors.White.Fade(0.4f) };
    private readonly List<(Vector2 Place, Vector2 Half, float Radius, SKColor Color, bool IsLamp)> m_Lights = [];
    private SKBitmap m_Pixels = new();
    private Vector3[] m_Colors = [];
    private SKImage? m_Sheet;
    private (SKRect, SKColor) m_PaintedFor;
    private int m_PaintedLights;
    private double m_PaintedAt;

    public void Draw(SKCanvas canvas, SKRect sight, SKColor darkness)
    {
        int lights = FindLights(sight);
        if (m_PaintedFor != (sight, darkness) || m_PaintedLights != lights && Math.Abs(Clock.Now - m_PaintedAt) > c_RefreshSeconds)
        {
            m_PaintedFor = (sight, darkness);
            m_PaintedLights = lights;
            m_PaintedAt = Clock.Now;
            PaintLightMap(sight, darkness);
        }

        canvas.DrawImage(m_Sheet!, sight, new SKSamplingOptions(SKFilterMode.Linear), m_Multiply);
        DrawShine(canvas);
    }

    // Draws a glow in the air around lamps.
    private void DrawShine(SKCanvas canvas)
    {
        foreach (var (place, _, radius, color, isLamp) in m_Lights)
        {
            if (isLamp && radius >= c_MinGlowRadius)
            {
                float reach = radius * c_GlowRadiusRatio;
                GlowOf(color)
                    .Draw(
                        canvas,
                        SKRect.Create(place.X - reach, place.Y - reach * c_HeightRatio, reach * 2, reach * 2 * c_HeightRatio),
                        m_Shine
                    );
            }
        }
    }

    // Each colour has a picture of its own. If there are too many colours, further ones use that of the common lamp.
    private static Sprite GlowOf(SKColor color)
    {
        if (s_Glows.TryGetValue(color, out var glow))
        {
            return glow;
        }

        if (s_Glows.Count >= c_MaxGlowColors)
        {
            return s_Glows[Theme.Lamp];
        }

        glow = PaintGlow(color);
        s_Glows.Add(color, glow);
        return glow;
    }

    private static Sprite PaintGlow(SKColor color) =>
        Sprites.Bake(
            $"lamp light {color}",
            new SKRect(-100, -80, 100, 80),
            canvas =>
            {
                canvas.Scale(1, c_HeightRatio);
                canvas.DrawCircle(0, 0, 100, Pen.RadialGradient(0, 0, 100, color, color.Fade(0.75f), color.Fade(0)));
            }
        );

    private int FindLights(SKRect sight)
    {
        var hash = new HashCode();
        m_Lights.Clear();
        foreach (var light in Light.All)
        {
            if (light.Radius <= 0)
            {
                continue;
            }

            var place = light.Position;
            var half = light.IsLamp ? Vector2.Zero : Vector2.Abs(light.Node.ToWorld(light.Offset + light.Size / 2) - place);
            var reach = half + new Vector2(light.Radius);
            if (sight.IntersectsWith(new SKRect(place.X - reach.X, place.Y - reach.Y, place.X + reach.X, place.Y + reach.Y)))
            {
                m_Lights.Add((place, half, light.Radius, light.Color, light.IsLamp));
                hash.Add((place, half, light.Radius));
            }
        }

        return hash.ToHashCode();
    }

    // Light is soft, so a low resolution is enough. Each light changes only the pixels within its reach.
    private void PaintLightMap(SKRect sight, SKColor darkness)
    {
        int width = (int)MathF.Ceiling(c_Rows * sight.Width / sight.Height);
        if (m_Pixels.Width != width)
        {
            m_Pixels.Dispose();
            m_Pixels = new SKBitmap(new SKImageInfo(width, c_Rows, SKColorType.Rgba8888, SKAlphaType.Opaque));
            m_Colors = new Vector3[width * c_Rows];
        }

        Array.Fill(m_Colors, ToVector(darkness));
        var pixel = new Vector2(sight.Width / width, sight.Height / c_Rows);
        foreach (var (middle, half, radius, color, isLamp) in m_Lights)
        {
            // Interface on the map is lit as if there were a lamp in front of it.
            var bright = ToVector(color.Lighten(0.4f));
            var place = middle - new Vector2(sight.Left, sight.Top);
            var reach = half + new Vector2(radius, radius * c_HeightRatio);
            for (int y = Math.Max(0, (int)((place.Y - reach.Y) / pixel.Y)); y < Math.Min(c_Rows, (place.Y + reach.Y) / pixel.Y); y++)
            {
                for (int x = Math.Max(0, (int)((place.X - reach.X) / pixel.X)); x < Math.Min(width, (place.X + reach.X) / pixel.X); x++)
                {
                    var away = Vector2.Max(Vector2.Abs(new Vector2(x + 0.5f, y + 0.5f) * pixel - place) - half, Vector2.Zero);
                    float near = 1 - new Vector2(away.X, away.Y / c_HeightRatio).Length() / radius;
                    if (near > 0)
                    {
                        ref var lit = ref m_Colors[y * width + x];
                        lit = Vector3.Lerp(lit, bright, near * near * (3 - 2 * near) * (isLamp ? 1 : c_InterfaceBrightness));
                    }
                }
            }
        }

        var pixels = MemoryMarshal.Cast<byte, uint>(m_Pixels.GetPixelSpan());
        for (int i = 0; i < m_Colors.Length; i++)
        {
            var color = m_Colors[i];
            pixels[i] = 0xFF000000 | (uint)color.Z << 16 | (uint)color.Y << 8 | (uint)color.X;
        }

        m_Sheet?.Dispose();
        m_Sheet = SKImage.FromBitmap(m_Pixels);
    }

    private static Vector3 ToVector(SKColor color) => new(color.Red, color.Green, color.Blue);
}
