namespace Vantry.Game;

/// <summary>
/// The dark mask of a guide, with a hole for its target. It blocks all input that the current step doesn't allow.
/// </summary>
internal sealed class GuideMask : UINode
{
    private const float c_HoleScale = 1.18f;

    // As a part of its width at the foot.
    private const float c_TopWidth = 0.95f;
    private const float c_ItemHeightFactor = 1.9f;
    private const float c_ElfHeightFactor = 3.7f;

    private bool m_IsLooking;

    public GuideMask()
        : base("GuideMask") => IsPressTarget = true;

    public event Action? Clicked;

    /// <summary>The current step; null if the mask is invisible and blocks nothing.</summary>
    public GuideStepConfig? Step { get; set; }

    /// <summary>The only node that reacts to taps during a forced step.</summary>
    public UINode? TapTarget { get; set; }

    /// <summary>The hole, in the mask's own coordinates with y pointing down.</summary>
    public SKRect Hole { get; set; }

    protected override bool HandlesClick => true;

    /// <summary>The bounds of another node in the mask's own coordinates, with y pointing down.</summary>
    public SKRect BoundsOf(UINode node)
    {
        var rect = node.Rect;
        Vector2 a = ToLocal(node.ToWorld(new Vector2(rect.Left, -rect.Top)));
        Vector2 b = ToLocal(node.ToWorld(new Vector2(rect.Right, -rect.Bottom)));
        return new SKRect(a.X, -a.Y, b.X, -b.Y);
    }

    protected override bool HitTest(Vector2 local) =>
        Step switch
        {
            null or { isFinger: true } => false,
            { isScreenMask: true } => IsOverFrame(local),
            { Forced: true } => TapTarget == null || !BoundsOf(TapTarget).Contains(local.X, -local.Y),
            _ => true,
        };

    protected override void OnClick(PointerEvent e) => Clicked?.Invoke();

    protected override void OnDraw(SKCanvas canvas, float alpha)
    {
        if (Step is not { isFinger: false } step || step is { isScreenMask: true, isShowScreenMask: false })
        {
            return;
        }

        canvas.Save();
        if (step.isScreenMask)
        {
            foreach (var cell in step.ScreenMaskListPos)
            {
                using var place = CreateHolePath(cell, step);
                canvas.ClipPath(place, SKClipOperation.Difference, antialias: true);
            }
        }
        else if (!Hole.IsEmpty)
        {
            float radius = step.isCircle ? Hole.Width / 2 : MathF.Min(30, Hole.Height / 2);
            canvas.ClipRoundRect(new SKRoundRect(Hole, radius), SKClipOperation.Difference, antialias: true);
        }

        canvas.DrawRect(Screen.WidenToWindow(Rect), Pen.Fill(Theme.Veil.Fade(step.UIMaskAlpha / 255f * alpha)));
        canvas.Restore();
    }

    // During a step on the map the map accepts input, but the main form doesn't.
    private bool IsOverFrame(Vector2 local)
    {
        if (m_IsLooking)
        {
            return false;
        }

        m_IsLooking = true;
        bool isOver = Framework.Get<Pointers>().PickAll(Screen.FromUI(ToWorld(local))).Count > 0;
        m_IsLooking = false;
        return isOver;
    }

    // The hole is higher than its tile, since items reach above their tiles, and elves even more.
    private SKPath CreateHolePath(GuideCell cell, GuideStepConfig step)
    {
        var camera = Camera.Main;
        float unit = camera.PixelsPerUnit / Screen.UIScale;
        float width = GameUtility.GetTileXMargins() * c_HoleScale * unit;
        float height = GameUtility.GetTileYMargins() * c_HoleScale * unit;
        float up = height * (GuideManager.BeginsWithElf(step, cell) ? c_ElfHeightFactor : c_ItemHeightFactor);
        var world = GameUtility.GetTileV2PosByCoord(cell.X, cell.Y) + (step.isCircleMask ? step.CircleMaskOffset : default);
        var at = ToLocal(camera.WorldToUI(world));
        return step.isCircleMask
            ? Pen.Oval(at.X, -at.Y, step.CircleMaskScale.X * unit, step.CircleMaskScale.Y * unit)
            : Pen.RoundedPolygon(
                16,
                at.X - width,
                -at.Y,
                at.X - width * c_TopWidth,
                -at.Y - up,
                at.X + width * c_TopWidth,
                -at.Y - up,
                at.X + width,
                -at.Y,
                at.X,
                -at.Y + height
            );
    }
}
