/*
 * Draws either a figure cut to a circle or a ring, as the constructor decides from the prefix of
 * the picture string. m_Frame keeps that choice: 0 for a head, otherwise the frame's number.
 * OnDraw hands it on as the variant of the bake key, so the static Paint learns from the key alone
 * what to draw.
 */
namespace Vantry.Game;

/// <summary>A player's head, or the round frame around it: 1 of wood, 2 of shells, 3 of flowers.</summary>
public sealed class Portrait : UINode
{
    private const int c_Ornaments = 12;

    private readonly int m_Frame;

    /// <param name="picture">"Elf/1005" for the head of an elf; anything else is "Frame/1".</param>
    public Portrait(string picture) : base("Portrait", 96, 96)
    {
        if (picture.StartsWith("Frame/", StringComparison.Ordinal))
        {
            // "Frame/2" gives 2; text that is no whole number throws here.
            m_Frame = int.Parse(picture[6..], CultureInfo.InvariantCulture);
        }
        else
        {
            // The first four characters are dropped unchecked, so "Elf/1005" becomes "1005".
            ClipsChildren = true;
            // The face fills the circle.
            Add(new FigureView(ElfBody.Create(picture[4..]))
            {
                AnchorMin = new Vector2(0, -0.5f), AnchorMax = new Vector2(1, 1.05f), SizeDelta = Vector2.Zero
            });
        }
    }

    protected override void Clip(SKCanvas canvas)
    {
        var rect = Rect;
        // At a width of 96 the cut has a radius of 43, just inside the paper disc of 45 that Paint
        // draws.
        using var circle = Pen.Oval(rect.MidX, rect.MidY, rect.Width / 2 - 5, rect.Height / 2 - 5);
        canvas.ClipPath(circle, SKClipOperation.Intersect, true);
    }

    protected override void OnDraw(SKCanvas canvas, float alpha) =>
        Baked.Draw(canvas, Rect, new Baked.Key("Portrait", Rect.Width, Rect.Height, default, m_Frame), 8, Paint, alpha);

    private static void DrawOrnament(SKCanvas canvas, int frame, int place, float y, float size)
    {
        if (frame == 2)
        {
            canvas.Toy(Pen.Oval(0, y, 7 * size, 7 * size), place % 2 == 0 ? Theme.Cream : Theme.Stop.Light(0.5f), 1.6f * size, 1.5f);
            return;
        }
        canvas.Toy(Pen.Star(0, y, 9 * size, 0.6f, 5, 0.4f), place % 2 == 0 ? Theme.Quality[4].Light(0.3f) : Theme.Gold, 1.6f * size, 1.5f);
        canvas.DrawCircle(0, y, 2.4f * size, Pen.Fill(Theme.Cream));
    }

    private static void Paint(SKCanvas canvas, SKRect rect, Baked.Key key)
    {
        if (key.Variant == 0)
        {
            canvas.DrawCircle(rect.MidX, rect.MidY, rect.Width / 2 - 3, Pen.Fill(Theme.Paper));
            return;
        }
        // Every number other than 1 and 2 ends up green, and DrawOrnament gives it stars.
        var color = key.Variant switch { 1 => Theme.Frame, 2 => Theme.Wall, _ => Theme.Green };
        float radius = rect.Width / 2 - 4, size = rect.Width / 96;
        canvas.DrawCircle(rect.MidX, rect.MidY, radius, Pen.Line(color.Dark(0.5f), 9));
        canvas.DrawCircle(rect.MidX, rect.MidY, radius, Pen.Line(color, 5.5f));
        canvas.Arc(rect.MidX, rect.MidY, radius + 1, 190, 75, color.Light(0.55f), 2);
        // Frame 1 stays plain. The others get an ornament every 360 / 12 = 30 degrees, each drawn
        // at -radius, straight above the centre, and turned into place.
        for (int i = 0; key.Variant > 1 && i < c_Ornaments; i++)
        {
            canvas.At(rect.MidX, rect.MidY, i * 360f / c_Ornaments, () => DrawOrnament(canvas, key.Variant, i, -radius, size));
        }
    }
}
