using System.Numerics;

namespace Vantry.Engine;

/// <summary>
/// Lights up what the player presses, if the pressed node has no look of its own: the card or picture at that place, in its own shape. It fades out after
/// the press, and ends with the node.
/// </summary>
internal sealed class PressLight
{
    // The golden edge around the picture, in design pixels.
    private const float c_Reach = 5;
    private const int c_Directions = 8;
    private const float c_EdgeStrength = 0.75f;
    private const float c_PlaceStrength = 0.3f;
    private const float c_FadeSeconds = 0.2f;

    // How much larger than the pressed place a card may be that belongs to it, and a picture.
    private const float c_MaxCardRatio = 1.25f;
    private const float c_MaxPictureRatio = 4;

    // Something that covers more of the screen only waits for a tap anywhere.
    private const float c_MaxScreenShare = 0.5f;

    private const float c_MinOwnShare = 0.3f;
    private const float c_CornerRatio = 0.18f;

    // Outlines and shadows reach beyond their node.
    private const float c_Margin = 0.15f;
    private static readonly SKColor s_Color = Theme.Gold;
    private static readonly SKPaint s_Edge = new() { ColorFilter = Tone.FilterFor(Tone.Silhouette, s_Color) };
    private static readonly SKPaint s_Lit = new() { ColorFilter = Tone.FilterFor(Tone.Lit, s_Color) };

    private static bool s_IsDrawing;

    private readonly UINode m_Place;
    private readonly List<UINode> m_Shown;
    private double m_ReleasedAt = double.MaxValue;

    private PressLight(UINode place)
    {
        m_Place = place;
        m_Shown = FindShown(place);
    }

    public bool IsOver => Clock.RealNow >= m_ReleasedAt + c_FadeSeconds;

    /// <summary>Whether the button has no picture of its own, or only a small one, such as a red dot.</summary>
    public static bool IsNeededFor(Button button) => !button.HasLook && SizeOf(button.VisibleArea) < SizeOf(AreaOf(button)) * c_MinOwnShare;

    /// <summary>Null if the place is as large as a page.</summary>
    public static PressLight? At(UINode place) =>
        place.Width * place.Height > Screen.DesignSize.X * Screen.DesignSize.Y * c_MaxScreenShare ? null : new PressLight(place);

    public void Release() => m_ReleasedAt = Math.Min(m_ReleasedAt, Clock.RealNow);

    public void Draw(SKCanvas canvas, in SKMatrix view, float alpha)
    {
        float strength = 1 - (float)Math.Clamp((Clock.RealNow - m_ReleasedAt) / c_FadeSeconds, 0, 1);
        if (s_IsDrawing || strength <= 0 || FormWarmup.IsRunning)
        {
            return;
        }

        // A click may have changed what lies there.
        m_Shown.RemoveAll(static shown => shown.IsDestroyed);
        canvas.Save();
        if (m_Shown.Count == 0)
        {
            var rect = m_Place.Rect;
            float corner = MathF.Min(rect.Width, rect.Height) * c_CornerRatio;
            canvas.DrawRoundRect(rect, corner, corner, Pen.Fill(s_Color.Fade(strength * c_PlaceStrength)));
        }
        else
        {
            var own = canvas.TotalMatrix;
            float reach = c_Reach * new Vector2(own.ScaleX, own.SkewY).Length();
            var area = view.MapRect(m_Shown.Select(static shown => shown.VisibleArea.Standardized).Aggregate(SKRect.Union));
            area.Inflate(reach + area.Width * c_Margin, reach + area.Height * c_Margin);
            using var picture = Record(area, view, alpha);
            canvas.ResetMatrix();
            s_Edge.Color = SKColors.White.Fade(strength * c_EdgeStrength);
            canvas.SaveLayer(area, s_Edge);
            for (int i = 0; i < c_Directions; i++)
            {
                var (y, x) = MathF.SinCos(i * MathF.Tau / c_Directions);
                canvas.DrawPicture(picture, x * reach, y * reach);
            }

            canvas.Restore();
            s_Lit.Color = SKColors.White.Fade(strength);
            canvas.SaveLayer(area, s_Lit);
            canvas.DrawPicture(picture);
            canvas.Restore();
        }

        canvas.Restore();
    }

    // In pixels of the screen.
    private SKPicture Record(SKRect area, in SKMatrix view, float alpha)
    {
        using var recorder = new SKPictureRecorder();
        var canvas = recorder.BeginRecording(area);
        s_IsDrawing = true;
        foreach (var shown in m_Shown)
        {
            shown.DrawTree(canvas, view, alpha);
        }

        s_IsDrawing = false;
        return recorder.EndRecording();
    }

    // What the player believes to press: the card on which the place lies, otherwise the pictures there.
    private static List<UINode> FindShown(UINode place)
    {
        var pressed = AreaOf(place);
        var shown = place;
        while (shown.Parent is UINode { IsRoot: false } parent && SizeOf(parent.VisibleArea) <= SizeOf(pressed) * c_MaxCardRatio)
        {
            shown = parent;
        }

        if (SizeOf(shown.VisibleArea) > 0)
        {
            return [shown];
        }

        for (var node = shown; node.Parent is UINode { IsRoot: false } around; node = around)
        {
            var pictures = around
                .Children.Take(node.SiblingIndex)
                .OfType<UINode>()
                .Where(picture => IsMeant(picture.VisibleArea, pressed))
                .ToList();
            if (pictures.Count > 0)
            {
                return pictures;
            }
        }

        return [];
    }

    private static bool IsMeant(SKRect picture, SKRect pressed)
    {
        float size = SizeOf(picture);
        return size > 0
            && size <= SizeOf(pressed) * c_MaxPictureRatio
            && SizeOf(SKRect.Intersect(picture.Standardized, pressed)) >= MathF.Min(size, SizeOf(pressed)) / 2;
    }

    private static SKRect AreaOf(UINode node)
    {
        var rect = node.Rect;
        Vector2 low = node.ToWorld(new Vector2(rect.Left, -rect.Bottom));
        Vector2 high = node.ToWorld(new Vector2(rect.Right, -rect.Top));
        return new SKRect(low.X, low.Y, high.X, high.Y);
    }

    private static float SizeOf(SKRect area) => MathF.Abs(area.Width * area.Height);
}
