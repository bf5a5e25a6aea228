using System.Numerics;

namespace Vantry.Engine;

/// <summary>Darkness over the map: one multiplied sheet with pools of light in it. It is worked out anew only when a light or the view moves.</summary>
internal sealed class LightSheet
{
    private const int c_Rows = 80;
    private const float c_Flat = 0.8f;

    private readonly SKPaint m_Multiply = new() { BlendMode = SKBlendMode.Multiply };
    private readonly SKPaint m_Shine = new() { BlendMode = SKBlendMode.Screen, Color = SKColors.White.Fade(0.4f) };
    private readonly List<(Vector2 Place, Vector2 Half, float Radius, bool IsLamp)> m_Lights = [];
    private SKImage? m_Sheet;
    private (SKRect, SKColor, int) m_Made;

    public void Draw(SKCanvas canvas, SKRect sight, SKColor darkness)
    {
        int lights = FindLights(sight);
        if (m_Made != (sight, darkness, lights))
        {
            m_Made = (sight, darkness, lights);
            Make(sight, darkness);
        }
        canvas.DrawImage(m_Sheet!, sight, new SKSamplingOptions(SKFilterMode.Linear), m_Multiply);
        DrawShine(canvas);
    }

    // The air around a lamp shines itself.
    private void DrawShine(SKCanvas canvas)
    {
        var shine = Sprites.Bake("lamp light", new SKRect(-100, -80, 100, 80), static c =>
        {
            c.Scale(1, c_Flat);
            c.DrawCircle(0, 0, 100, Pen.Around(0, 0, 100, Theme.Lamp, Theme.Lamp.Fade(0.75f), Theme.Lamp.Fade(0)));
        });
        foreach (var (place, _, radius, isLamp) in m_Lights)
        {
            if (isLamp)
            {
                float reach = radius * 0.42f;
                shine.Draw(canvas, SKRect.Create(place.X - reach, place.Y - reach * c_Flat, reach * 2, reach * 2 * c_Flat), m_Shine);
            }
        }
    }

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
            var place = light.Place;
            var half = light.IsLamp ? Vector2.Zero : Vector2.Abs(light.Node.ToWorld(light.Offset + light.Size / 2) - place);
            var reach = half + new Vector2(light.Radius);
            if (sight.IntersectsWith(new SKRect(place.X - reach.X, place.Y - reach.Y, place.X + reach.X, place.Y + reach.Y)))
            {
                m_Lights.Add((place, half, light.Radius, light.IsLamp));
                hash.Add((place, half, light.Radius));
            }
        }
        return hash.ToHashCode();
    }

    // Light is soft, so few pixels are enough.
    private void Make(SKRect sight, SKColor darkness)
    {
        using var pixels = new SKBitmap(new SKImageInfo((int)MathF.Ceiling(c_Rows * sight.Width / sight.Height), c_Rows));
        for (int y = 0; y < pixels.Height; y++)
        {
            for (int x = 0; x < pixels.Width; x++)
            {
                var place = new Vector2(sight.Left + (x + 0.5f) * sight.Width / pixels.Width, sight.Top + (y + 0.5f) * sight.Height / pixels.Height);
                pixels.SetPixel(x, y, ColorAt(place, darkness));
            }
        }
        m_Sheet?.Dispose();
        m_Sheet = SKImage.FromBitmap(pixels);
    }

    private SKColor ColorAt(Vector2 place, SKColor darkness)
    {
        var color = darkness;
        foreach (var (middle, half, radius, isLamp) in m_Lights)
        {
            var away = Vector2.Max(Vector2.Abs(place - middle) - half, Vector2.Zero);
            float near = 1 - new Vector2(away.X, away.Y / c_Flat).Length() / radius;
            if (near > 0)
            {
                color = color.Blend(isLamp ? Theme.Lamp.Light(0.4f) : SKColors.White, near * near * (3 - 2 * near));
            }
        }
        return color;
    }
}
