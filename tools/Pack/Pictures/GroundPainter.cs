using System.Runtime.InteropServices;
using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;

namespace Vantry.Packing;

/// <summary>Paints an island's shallows, beaches, cliffs and meadows, and cuts them into pieces that fit onto pages. The sea is only a colour.</summary>
internal sealed class GroundPainter
{
    /// <summary>Pixels for each pixel of the design: what lies still may be softer than what is played with.</summary>
    private const float c_Density = 1.25f;
    private const float c_Cliff = 46;
    private const int c_Piece = 400, c_Border = 4;

    private static readonly SKColor s_Sand = Colors.Rgb(0xF7DFA6);

    private readonly SKImage m_Land, m_Beach, m_Lawn;
    private readonly SKPixmap m_Pixels;
    private readonly List<(int X, float Y)> m_Coast;

    private GroundPainter(Island island)
    {
        (m_Land, m_Beach, m_Lawn) = (island.Land(c_Density), island.Beach(c_Density), island.Lawn(c_Density));
        m_Pixels = m_Land.PeekPixels();
        m_Coast = FindCoast(m_Pixels);
    }

    /// <summary>The pieces are called by the name and a number.</summary>
    public static void Draw(Island island, string name, SpriteSheet sheet)
    {
        var painter = new GroundPainter(island);
        using var surface = SKSurface.Create(painter.m_Land.Info.WithAlphaType(SKAlphaType.Premul));
        painter.PaintShore(surface.Canvas);
        painter.PaintCliff(surface.Canvas);
        painter.PaintMeadow(surface.Canvas);
        using var picture = surface.Snapshot();
        int number = 0;
        for (int y = 0; y < picture.Height; y += c_Piece)
        {
            for (int x = 0; x < picture.Width; x += c_Piece)
            {
                var part = SKRect.Create(x, y, Math.Min(c_Piece, picture.Width - x), Math.Min(c_Piece, picture.Height - y));
                if (!IsEmpty(surface, part))
                {
                    float left = island.Area.Left + x / c_Density, top = island.Area.Top + y / c_Density;
                    var place = SKRect.Create(left, top, part.Width / c_Density, part.Height / c_Density);
                    sheet.Add($"{name}/{number++}", picture, part, place, c_Border);
                }
            }
        }
    }

    private static bool IsEmpty(SKSurface surface, SKRect part)
    {
        using var pixels = surface.PeekPixels();
        for (int y = (int)part.Top; y < part.Bottom; y++)
        {
            if (pixels.GetPixelSpan<uint>().Slice(y * pixels.Width + (int)part.Left, (int)part.Width).ContainsAnyExcept(0u))
            {
                return false;
            }
        }
        return true;
    }

    private void PaintShore(SKCanvas canvas)
    {
        using var surface = SKSurface.Create(m_Land.Info.WithAlphaType(SKAlphaType.Premul));
        surface.Canvas.DrawImage(m_Land, 0, c_Cliff * c_Density, SKSamplingOptions.Default);
        surface.Canvas.DrawImage(m_Beach, 0, 0, SKSamplingOptions.Default);
        using var shore = surface.Snapshot();
        Tint(canvas, shore, 4, Sea.Light(0.35f).Fade(0.9f), 34);
        Tint(canvas, shore, 5, Foam.Fade(0.6f), 11);
        Tint(canvas, shore, 5, Foam);
        Tint(canvas, shore, 1, Sea.Dark(0.15f));
        canvas.SaveLayer();
        Tint(canvas, m_Beach, 0, s_Sand.Dark(0.16f));
        Tint(canvas, m_Beach, -5, s_Sand);
        Tint(canvas, m_Beach, -12, s_Sand.Light(0.3f), 7);
        PaintPebbles(canvas);
        canvas.Restore();
    }

    private void PaintPebbles(SKCanvas canvas)
    {
        var random = new Random(8);
        using var pebble = new SKPaint { IsAntialias = true, BlendMode = SKBlendMode.SrcATop };
        for (int i = 0; i < m_Beach.Width * m_Beach.Height / 2600; i++)
        {
            float x = random.Next(m_Beach.Width), y = random.Next(m_Beach.Height), width = random.Next(2, 6);
            pebble.Color = random.Next(3) == 0 ? White.Fade(0.8f) : s_Sand.Dark(0.22f).Fade(0.55f);
            canvas.DrawOval(x, y, width, width * 0.6f, pebble);
        }
    }

    // Below each near edge of the land the earth shows, darker towards the water.
    private void PaintCliff(SKCanvas canvas)
    {
        using var bitmap = new SKBitmap(m_Land.Info.WithAlphaType(SKAlphaType.Premul));
        bitmap.Erase(SKColors.Transparent);
        var cliff = MemoryMarshal.Cast<byte, uint>(bitmap.GetPixelSpan());
        float height = c_Cliff * c_Density;
        foreach (var (x, y) in m_Coast)
        {
            for (int row = (int)y; row < y + height + 1 && row < bitmap.Height; row++)
            {
                float down = (row - y) / c_Density;
                var color = down > c_Cliff - 7 ? SoilDeep : Soil.Mix(SoilDeep, Math.Clamp(down / 58, 0, 1));
                cliff[row * bitmap.Width + x] = (uint)SKPMColor.PreMultiply(color.Fade(Math.Clamp(y + height - row, 0, 1)));
            }
        }
        using var picture = SKImage.FromBitmap(bitmap);
        canvas.DrawImage(picture, 0, 0, SKSamplingOptions.Default);
        PaintStones(canvas);
    }

    private void PaintStones(SKCanvas canvas)
    {
        var random = new Random(5);
        foreach (var (x, y) in m_Coast.Where(_ => random.Next(34) == 0))
        {
            float down = y + random.Next(14, 34) * c_Density, width = random.Next(5, 12) * c_Density;
            canvas.DrawOval(x, down, width, width * 0.55f, Fill(SoilDeep.Fade(0.55f)));
            canvas.DrawOval(x - 1, down - 1.5f, width, width * 0.55f, Fill(Soil.Light(random.Next(8, 26) / 100f)));
        }
    }

    // The grass hangs over the edge in tufts.
    private void PaintMeadow(SKCanvas canvas)
    {
        foreach (var (grow, color) in ((float, SKColor)[])[(2.4f, Green.Dark(0.42f)), (0, Green.Dark(0.06f))])
        {
            Tint(canvas, m_Land, 5 + grow, color);
            PaintTufts(canvas, grow * c_Density, color);
        }
        Tint(canvas, m_Land, 1, Margin.Light(0.3f));
        canvas.SaveLayer();
        Tint(canvas, m_Land, -2.5f, Margin);
        using (var dapple = new SKPaint { BlendMode = SKBlendMode.SrcATop, Shader = SKShader.CreatePerlinNoiseFractalNoise(0.009f, 0.016f, 2, 3) })
        {
            dapple.ColorFilter = SKColorFilter.CreateColorMatrix([0, 0, 0, 0, 0.42f, 0, 0, 0, 0, 0.68f, 0, 0, 0, 0, 0.24f, 1.9f, 0, 0, 0, -0.72f]);
            canvas.DrawPaint(dapple);
        }
        PaintGrass(canvas);
        canvas.Restore();
        Tint(canvas, m_Lawn, 3.5f, Green.Dark(0.12f));
        Tint(canvas, m_Lawn, 0, GrassB.Light(0.25f));
    }

    private void PaintTufts(SKCanvas canvas, float grow, SKColor color)
    {
        var random = new Random(9);
        foreach (var (x, y) in m_Coast.Where(place => place.X % 11 == 0))
        {
            canvas.DrawOval(x, y + 2, 8 + grow, random.Next(5, 15) * c_Density + grow, Fill(color));
        }
    }

    // Blades in twos and threes, everywhere but on the lawn, which covers them.
    private void PaintGrass(SKCanvas canvas)
    {
        var random = new Random(3);
        using var blade = Line(Green, 2.4f).Clone();
        blade.BlendMode = SKBlendMode.SrcATop;
        for (int i = 0; i < m_Land.Width * m_Land.Height / 2400; i++)
        {
            float x = random.Next(m_Land.Width), y = random.Next(m_Land.Height);
            blade.Color = random.Next(3) == 0 ? Margin.Light(0.3f) : Green.Dark(0.08f);
            for (int k = -1; k <= 1; k++)
            {
                canvas.DrawLine(x, y, x + k * 5, y - 9 + Math.Abs(k) * 2, blade);
            }
        }
    }

    /// <summary>Where the land ends towards the viewer, column by column, to a part of a pixel.</summary>
    private static List<(int X, float Y)> FindCoast(SKPixmap land)
    {
        List<(int, float)> coast = [];
        var span = land.GetPixelSpan<uint>();
        for (int x = 0; x < land.Width; x++)
        {
            for (int y = 1; y < land.Height; y++)
            {
                uint above = span[(y - 1) * land.Width + x] >> 24, here = span[y * land.Width + x] >> 24;
                if (above > 127 && here <= 127)
                {
                    coast.Add((x, y - 1 + above / 255f + here / 255f));
                }
            }
        }
        return coast;
    }

    private static void Tint(SKCanvas canvas, SKImage mask, float down, SKColor color, float blur = 0)
    {
        using var paint = new SKPaint { ColorFilter = SKColorFilter.CreateBlendMode(color, SKBlendMode.SrcIn) };
        if (blur > 0)
        {
            paint.ImageFilter = SKImageFilter.CreateBlur(blur * c_Density, blur * c_Density);
        }
        canvas.DrawImage(mask, 0, down * c_Density, new SKSamplingOptions(SKFilterMode.Linear), paint);
    }
}
