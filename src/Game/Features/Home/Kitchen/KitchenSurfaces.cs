using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;

namespace Vantry.Game;

/// <summary>Paints the tools of kitchens at the size that forms need.</summary>
internal static class KitchenSurfaces
{
    private static readonly SKColor s_Copper = Colors.Rgb(0xD98A55);
    private static readonly SKColor s_Dough = Colors.Rgb(0xF3DDB0);

    /// <summary>A copper pot, open at the top.</summary>
    public static void Pot(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        float x = rect.MidX;
        float w = rect.Width * 0.42f;
        float top = rect.Top + rect.Height * 0.2f;
        float low = rect.Bottom - 8;
        canvas.DrawOval(x + 10, low + 2, w * 1.05f, 20, Fill(Plum.Fade(0.25f)));
        foreach (int side in (ReadOnlySpan<int>)[-1, 1])
        {
            canvas.DrawOval(x + side * w * 1.06f, top + 58, 24, 22, Line(s_Copper.Darken(0.5f), 17));
            canvas.DrawOval(x + side * w * 1.06f, top + 58, 24, 22, Line(s_Copper.Darken(0.15f), 11));
        }

        using var body = Shape(b =>
        {
            b.MoveTo(x - w, top);
            b.CubicTo(x - w * 1.04f, low - 30, x - w * 0.86f, low, x - w * 0.6f, low);
            b.LineTo(x + w * 0.6f, low);
            b.CubicTo(x + w * 0.86f, low, x + w * 1.04f, low - 30, x + w, top);
            b.Close();
        });
        canvas.DrawShaded(body, s_Copper, 4, 7);
        canvas.DrawOval(x - w * 0.62f, (top + low) / 2 + 12, 11, (low - top) * 0.24f, Fill(White.Fade(0.4f)));
        canvas.DrawShaded(Oval(x, top, w * 1.05f, 36), s_Copper.Lighten(0.25f), 4, 4);
        canvas.DrawOval(x, top + 2, w * 0.95f, 27, Fill(s_Copper.Darken(0.5f)));
        canvas.DrawOval(
            x,
            top + 8,
            w * 0.88f,
            20,
            VerticalGradient(new SKRect(0, top - 12, 1, top + 28), Colors.Rgb(0xF7B45A), Colors.Rgb(0xE98B47))
        );
        foreach (var (dx, dy, size) in ((float, float, float)[])[(-0.5f, 6, 9), (-0.1f, 14, 13), (0.35f, 5, 8), (0.6f, 12, 6)])
        {
            canvas.DrawCircle(x + dx * w, top + dy, size, Fill(White.Fade(0.35f)));
        }
    }

    /// <summary>A lump of dough, which is stretched while it is rolled.</summary>
    public static void Dough(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        canvas.DrawOval(rect.MidX + 4, rect.Bottom - 10, rect.Width * 0.49f, 16, Fill(Plum.Fade(0.2f)));
        canvas.DrawShaded(Oval(rect.MidX, rect.MidY, rect.Width * 0.48f, rect.Height * 0.44f), s_Dough, 3, 6);
        canvas.DrawOval(
            rect.MidX - rect.Width * 0.16f,
            rect.MidY - rect.Height * 0.18f,
            rect.Width * 0.16f,
            rect.Height * 0.09f,
            Fill(White.Fade(0.55f))
        );
    }

    public static void RollingPin(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        canvas.DrawRoundRect(rect.Left + 40, rect.Bottom - 14, rect.Width - 70, 18, 9, 9, Fill(Plum.Fade(0.18f)));
        canvas.DrawShaded(Box(rect.Left, rect.MidY - 13, rect.Width, 26, 13), Wood.Darken(0.12f), 3, 3);
        canvas.DrawShaded(Box(rect.Left + 54, rect.Top, rect.Width - 108, rect.Height, 22), Wood.Lighten(0.3f), 3.4f, 5);
        canvas.DrawRoundRect(rect.Left + 74, rect.Top + 10, rect.Width - 148, 8, 4, 4, Fill(White.Fade(0.4f)));
    }

    /// <summary>A teapot with its spout to the left. The tea pours from the middle of the left side.</summary>
    public static void Teapot(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        float x = rect.MidX + rect.Width * 0.04f;
        float y = rect.MidY + rect.Height * 0.1f;
        float r = rect.Height * 0.38f;
        var china = Calm.Lighten(0.35f);
        canvas.DrawOval(x + r * 1.12f, y, r * 0.4f, r * 0.5f, Line(china.Darken(0.5f), 21));
        canvas.DrawOval(x + r * 1.12f, y, r * 0.4f, r * 0.5f, Line(china.Darken(0.1f), 14));
        canvas.DrawShaded(
            RoundedPolygon(
                10,
                x - r * 0.7f,
                y + r * 0.3f,
                rect.Left + 20,
                rect.MidY - r * 0.5f,
                rect.Left + 2,
                rect.MidY - r * 0.42f,
                rect.Left + 6,
                rect.MidY - r * 0.24f,
                x - r * 0.5f,
                y + r * 0.8f
            ),
            china.Darken(0.06f),
            3,
            4
        );
        canvas.DrawShaded(Oval(x, y, r * 1.12f, r), china, 4, 7);
        canvas.DrawShaded(Oval(x, y - r * 0.88f, r * 0.6f, r * 0.2f), china.Lighten(0.3f), 3, 4);
        canvas.DrawShaded(Oval(x, y - r * 1.12f, 15, 15), Buy, 3, 3);
        canvas.DrawPath(Star(x, y + 8, r * 0.42f), Fill(White.Fade(0.75f)));
        canvas.DrawOval(x - r * 0.55f, y - r * 0.4f, 11, 22, Fill(White.Fade(0.6f)));
    }
}

/// <summary>A glass that fills, and finally overflows.</summary>
internal sealed class GlassView : UINode
{
    private const float c_TeaWidth = 170;
    private const float c_TeaHeight = 186;
    private const float c_CornerRadius = 30;
    private static readonly SKColor s_Tea = Colors.Rgb(0xE39A4C);

    private readonly UINode m_Spilled;
    private readonly UINode m_Tea;
    private readonly UINode m_Top;

    public GlassView()
        : base("Glass", 190, 210)
    {
        this.With(
            Oval(Plum.Fade(0.2f), 184, 28).FromCenter(0, 103),
            Oval(s_Tea.Fade(0.8f), 184, 28).As(out m_Spilled).FromCenter(0, 103),
            new Surface(
                "GlassBack",
                static (canvas, rect, _) => canvas.DrawRoundRect(rect, c_CornerRadius, c_CornerRadius, Pen.Fill(White.Fade(0.55f)))
            ).Stretched(),
            new UINode("Tea") { ClipsChildren = true }
                .As(out m_Tea)
                .With(
                    new Surface("TeaBody", static (canvas, rect, _) => canvas.DrawRoundRect(rect, 22, 22, Pen.Fill(s_Tea)))
                        .Sized(c_TeaWidth, c_TeaHeight)
                        .AtAnchor(0.5f, 0)
                ),
            Oval(s_Tea.Lighten(0.35f), c_TeaWidth - 12, 12).As(out m_Top),
            new Surface(
                "GlassFront",
                static (canvas, rect, _) =>
                {
                    canvas.DrawRoundRect(rect, c_CornerRadius, c_CornerRadius, Line(Calm.Darken(0.2f), 5));
                    canvas.DrawRoundRect(rect.Left + 20, rect.Top + 28, 12, rect.Height * 0.5f, 6, 6, Pen.Fill(White.Fade(0.7f)));
                }
            ).Stretched()
        );
        SetFill(0);
    }

    /// <param name="fill">How full the glass is; 1 is up to the brim.</param>
    public void SetFill(float fill)
    {
        float height = c_TeaHeight * MathF.Min(fill, 1);
        float spilled = Math.Clamp(fill - 1, 0, 0.5f);
        m_Tea.ActiveSelf = m_Top.ActiveSelf = height > 2;
        m_Tea.FromTopLeft(10, 198 - height, c_TeaWidth, height);
        m_Top.FromCenter(0, 98 - height);
        m_Spilled.ActiveSelf = spilled > 0;
        m_Spilled.LocalScale = new Vector3(1 + spilled * 1.7f, 1 + spilled * 0.7f, 1);
    }

    private static Surface Oval(SKColor color, float width, float height) =>
        new Surface(
            "Oval",
            static (canvas, rect, key) => canvas.DrawOval(rect.MidX, rect.MidY, rect.Width / 2, rect.Height / 2, Pen.Fill(key.Color))
        )
        {
            Color = color,
        }.Sized(width, height);
}
