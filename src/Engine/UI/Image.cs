/*
 * Draws a picture or sprite into the node's rectangle, tinted or grey, and whole or in part.
 * OnDraw leaves early if nothing would show, then clips the canvas to the filled part, derives a
 * paint from the colour and draws. The picture is laid out at full size and the clip only hides
 * the rest, so a change of FillAmount doesn't move or stretch it.
 */
namespace Vantry.Engine;

public enum FillMethod : byte
{
    None,
    Horizontal,
    Vertical,
    /// <summary>Clockwise from the top.</summary>
    Radial
}

/// <summary>A picture in its rectangle: whole, as large as fits, or a part of it.</summary>
public class Image : UINode
{
    public Image(Sprite? sprite = null) : base("Image") => Sprite = sprite;

    public Sprite? Sprite { get; set; }

    /// <summary>A picture that isn't on an atlas page, such as one from the network. It comes before the sprite.</summary>
    public SKImage? Picture { get; set; }

    /// <summary>A tint with alpha. A red channel of 0 is a signal: the picture is shown grey.</summary>
    public SKColor Color { get; set; } = SKColors.White;

    /// <summary>
    /// Stored in the red channel of Color, so setting it overwrites the tint's red: false gives
    /// 255, not the earlier value.
    /// </summary>
    public bool IsGray
    {
        get => Color.Red == 0;
        set => Color = Color.WithRed(value ? (byte)0 : (byte)255);
    }

    /// <summary>Keeps the picture's proportions instead of filling the rectangle.</summary>
    public bool PreserveAspect { get; set; } = true;

    public FillMethod Fill { get; set; }
    public float FillAmount { get; set; } = 1;

    /// <summary>
    /// Only the sprite counts here; with just a Picture the measured size is zero.
    /// </summary>
    protected override System.Numerics.Vector2 MeasureContent(float maxWidth) =>
        Sprite is { } sprite ? new System.Numerics.Vector2(sprite.Bounds.Width, sprite.Bounds.Height) : default;

    protected override void OnDraw(SKCanvas canvas, float alpha)
    {
        if (Sprite == null && Picture == null || FillAmount <= 0 && Fill != FillMethod.None)
        {
            return;
        }
        var rect = Rect;
        bool isPart = Fill != FillMethod.None && FillAmount < 1;
        if (isPart)
        {
            canvas.Save();
            ClipPart(canvas, rect);
        }
        // A grey picture takes only the alpha from Color, because its red of 0 would otherwise
        // tint it.
        var paint = IsGray ? Tone.PaintFor(SKColors.White.Fade(alpha * Color.Alpha / 255f), Tone.Gray) : Tone.PaintFor(Color.Fade(alpha), 0);
        if (Picture != null)
        {
            canvas.DrawImage(Picture, PreserveAspect ? Fit(rect, Picture.Width, Picture.Height) : rect, Sprite.Smooth, paint);
        }
        else if (PreserveAspect)
        {
            Sprite!.Fit(canvas, rect, paint: paint);
        }
        else
        {
            Sprite!.Draw(canvas, rect, paint);
        }
        if (isPart)
        {
            canvas.Restore();
        }
    }

    private void ClipPart(SKCanvas canvas, SKRect rect)
    {
        switch (Fill)
        {
            case FillMethod.Horizontal:
                canvas.ClipRect(SKRect.Create(rect.Left, rect.Top, rect.Width * FillAmount, rect.Height));
                break;
            case FillMethod.Vertical:
                // Fills from the bottom up: at a height of 200 and an amount of 0.25, the lowest
                // 50 stay visible.
                canvas.ClipRect(SKRect.Create(rect.Left, rect.Bottom - rect.Height * FillAmount, rect.Width, rect.Height * FillAmount));
                break;
            default:
                // Longer than the way from the middle to a corner, so the arc never cuts into the
                // rectangle: 300 by 400 gives 700 against 250.
                float reach = rect.Width + rect.Height;
                using (var slice = Pen.Shape(b =>
                {
                    b.MoveTo(rect.MidX, rect.MidY);
                    // The angle -90 is the top, and 0.25 sweeps 90 degrees to the right.
                    b.ArcTo(new SKRect(rect.MidX - reach, rect.MidY - reach, rect.MidX + reach, rect.MidY + reach), -90, 360 * FillAmount, false);
                    b.Close();
                }))
                {
                    canvas.ClipPath(slice, SKClipOperation.Intersect, true);
                }
                break;
        }
    }

    private static SKRect Fit(SKRect rect, float width, float height)
    {
        // The smaller ratio lets both sides fit: 400 by 200 in a square of 200 becomes 200 by 100,
        // centred.
        float scale = MathF.Min(rect.Width / width, rect.Height / height);
        return SKRect.Create(rect.MidX - width * scale / 2, rect.MidY - height * scale / 2, width * scale, height * scale);
    }
}
