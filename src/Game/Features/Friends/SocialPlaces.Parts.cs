using static Vantry.Engine.Colors;
using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;

namespace Vantry.Game;

// The shapes from which the backgrounds are composed.
public static partial class SocialPlaces
{
    // The breadth of the planks of a deck at its far edge and at the lower edge.
    private const float c_FarPlank = 58;
    private const float c_Plank = 118;

    private static void Water(SKCanvas canvas, SKRect rect, float shore, bool isNight)
    {
        float x = rect.MidX;
        SKColor far = isNight ? Rgb(0x8E84C8) : Sea.Lighten(0.45f);
        SKColor near = isNight ? s_NightSea : s_Sea;
        canvas.DrawRect(
            rect,
            isNight
                ? VerticalGradient(new SKRect(0, 0, 1, shore), Rgb(0x4A4E9C), Rgb(0xA77FBE), Rgb(0xFFC0A8))
                : VerticalGradient(new SKRect(0, 0, 1, shore), Rgb(0x86D2EC), Rgb(0xC9EEF2), Rgb(0xFFF6DC))
        );
        var light = isNight ? Lamp : White;
        canvas.DrawCircle(
            x - 230,
            isNight ? 46 : 20,
            300,
            RadialGradient(x - 230, isNight ? 46 : 20, 300, light.Fade(isNight ? 0.45f : 0.9f), light.Fade(0))
        );
        if (isNight)
        {
            for (int i = 0; i < 50; i++)
            {
                var (across, down) = ScatteredPoint(i);
                canvas.DrawCircle(
                    across * rect.Width,
                    down * shore * 0.8f,
                    1.4f + i % 3 * 0.8f,
                    Fill(Lamp.Lighten(0.6f).Fade(0.5f + i % 3 * 0.2f))
                );
            }

            canvas.DrawShaded(Oval(x - 230, 46, 25, 25), Lamp.Lighten(0.45f), 0, 4);
        }

        foreach (
            var (dx, y, size) in ((float, float, float)[])
                [(-300, 0.48f, 0.9f), (270, 0.34f, 1.2f), (40, 0.66f, 0.6f), (-700, 0.4f, 1.2f), (700, 0.56f, 1)]
        )
        {
            float at = shore * y;
            using var cloud = OvalUnion(
                x + dx - 62 * size,
                at,
                40 * size,
                19 * size,
                x + dx - 16 * size,
                at - 17 * size,
                42 * size,
                32 * size,
                x + dx + 34 * size,
                at - 7 * size,
                38 * size,
                25 * size,
                x + dx + 72 * size,
                at + 2 * size,
                30 * size,
                15 * size
            );
            canvas.DrawPath(cloud, VerticalGradient(cloud.Bounds, White.Fade(isNight ? 0.34f : 0.96f), White.Fade(isNight ? 0.08f : 0.4f)));
        }

        var sea = new SKRect(0, shore, rect.Right, rect.Bottom);
        canvas.DrawRect(sea, VerticalGradient(sea, far, near));
        canvas.DrawLine(0, shore, rect.Right, shore, Line(White.Fade(0.55f), 3));
        Ripples(canvas, sea, isNight, (int)(rect.Width / 10));
    }

    private static void Ripples(SKCanvas canvas, SKRect area, bool isNight, int count)
    {
        for (int i = 0; i < count; i++)
        {
            var (across, down) = ScatteredPoint(i, 2.3f);
            float x = area.Left + across * area.Width;
            float y = area.Top + 10 + down * (area.Height - 10);
            float r = 7 + down * 11;
            var color = White.Fade((isNight ? 0.16f : 0.3f) + i % 3 * 0.08f);
            canvas.Arc(x, y, r, 205, 130, color, 2 + down * 2);
            canvas.Arc(x + r * 1.7f, y, r, 205, 130, color, 2 + down * 2);
        }
    }

    /// <summary>An island with a lawn, a house and a tree.</summary>
    private static void Isle(SKCanvas canvas, float x, float y, float size, string house, string tree, bool isNight = false) =>
        canvas.DrawTurned(
            x,
            y,
            0,
            () =>
            {
                canvas.Scale(size);
                canvas.DrawOval(0, 12, 138, 15, Fill(White.Fade(isNight ? 0.25f : 0.65f)));
                canvas.DrawShaded(
                    Shape(b =>
                    {
                        b.MoveTo(-122, -8);
                        b.CubicTo(-104, 20, 104, 20, 122, -8);
                        b.Close();
                    }),
                    isNight ? Dusk.Lighten(0.3f) : Stone,
                    2.6f,
                    4
                );
                canvas.DrawShaded(Oval(0, -9, 122, 19), isNight ? Pine.BlendRgb(Dusk, 0.45f) : GrassA, 2.6f, 4);
                Sprites.Get(tree).Draw(canvas, 66, -12, 0.9f);
                Sprites.Get(house).Draw(canvas, -20, -6, 1.05f);
                Sprites.Get("Thing/Bush").Draw(canvas, -82, -6, 0.72f);
                if (isNight)
                {
                    canvas.DrawCircle(-20, -34, 62, RadialGradient(-20, -34, 62, Lamp.Fade(0.7f), Lamp.Fade(0)));
                }
            }
        );

    /// <summary>Planks that run towards the viewer, from this height down.</summary>
    private static void Deck(SKCanvas canvas, SKRect rect, float top)
    {
        float x = rect.MidX;
        var area = new SKRect(rect.Left, top, rect.Right, rect.Bottom);
        canvas.DrawRect(area, VerticalGradient(area, Wood.Lighten(0.34f), s_Deck));
        int count = (int)(rect.Width / 110) + 3;
        for (int i = -count; i <= count; i++)
        {
            float at = x + i * c_FarPlank;
            float foot = x + i * c_Plank;
            if (i % 2 == 0)
            {
                canvas.DrawPath(
                    RoundedPolygon(0.5f, at, top, at + c_FarPlank, top, foot + c_Plank, rect.Bottom, foot, rect.Bottom),
                    Fill(White.Fade(0.1f))
                );
            }

            canvas.DrawLine(at, top, foot, rect.Bottom, Line(Wood.Darken(0.22f), 3));
            canvas.DrawCircle(at + 30 + (foot - at) * 0.1f, top + 18, 2.4f, Fill(Wood.Darken(0.35f)));
        }

        canvas.DrawRect(rect.Left, top, rect.Width, 34, VerticalGradient(SKRect.Create(0, top, 1, 34), Plum.Fade(0.2f), Plum.Fade(0)));
        canvas.DrawShaded(Box(rect.Left - 8, top - 12, rect.Width + 16, 18, 6), Wood.Lighten(0.2f), 2.6f, 3);
    }

    /// <summary>The continuation of a deck of this height.</summary>
    private static Action<SKCanvas, SKRect, SKColor> Planks(float deck) =>
        Foregrounds.Boards(c_Plank, (c_Plank - c_FarPlank) / deck, isBetween: true);

    private static void Flags(SKCanvas canvas, SKRect rect, float top, float sag)
    {
        float left = rect.MidX - 400;
        for (float start = left - MathF.Ceiling((left - rect.Left) / 800) * 800; start < rect.Right; start += 800)
        {
            using var rope = Shape(b =>
            {
                b.MoveTo(start, top);
                b.QuadTo(start + 400, top + sag * 2, start + 800, top);
            });
            canvas.DrawPath(rope, Line(SoilDeep, 3));
            for (int i = 0; i < 15; i++)
            {
                float t = (i + 0.5f) / 15;
                float at = start + t * 800;
                float y = top + 4 * t * (1 - t) * sag;
                float lean = (0.5f - t) * 9;
                canvas.DrawShaded(
                    RoundedPolygon(3, at - 16, y - lean, at + 16, y + lean, at + 1, y + 33),
                    s_FlagColors[i % 5].Lighten(0.1f),
                    2,
                    2.4f
                );
            }
        }
    }
}
