namespace Vantry.Game;

/// <summary>A bar of several pieces, of which the last one blinks.</summary>
public sealed class TwinkleProgress : UINode
{
    private const float c_BlinkSeconds = 1;
    private const float c_EdgeSpacing = 4;
    private const float c_Spacing = 3;

    private readonly List<Surface> m_Pieces = [];
    private Owned? m_playAnim;

    public TwinkleProgress(float width, float height)
        : base("TwinkleProgress", width, height) => Add(new Bar(Theme.Go)).Stretch();

    public void InitTwinkleProgress(int progressCount)
    {
        Stop();
        while (m_Pieces.Count < progressCount)
        {
            m_Pieces.Add(Add(new Surface("Pill", PaintPiece) { Color = Theme.Go }));
        }

        float room = Width - 2 * c_EdgeSpacing - c_Spacing * (progressCount - 1);
        float width = room / Math.Max(1, progressCount);
        for (int i = 0; i < m_Pieces.Count; i++)
        {
            m_Pieces[i].ActiveSelf = i < progressCount;
            m_Pieces[i].SizeDelta = new Vector2(width, Height - 8);
            m_Pieces[i].PlaceAtAnchor(0, 0.5f, c_EdgeSpacing + i * (width + c_Spacing));
        }
    }

    /// <summary>Shows this number of pieces, but at least one.</summary>
    public void UpdateTwinkleProgress(int curCount)
    {
        Stop();
        curCount = Math.Clamp(curCount, 1, m_Pieces.Count);
        for (int i = curCount; i < m_Pieces.Count; i++)
        {
            m_Pieces[i].ActiveSelf = false;
        }

        var last = m_Pieces[curCount - 1];
        m_playAnim = Scope
            .Tween(1, 0, c_BlinkSeconds, alpha => last.Alpha = alpha)
            .SetLoops(-1, LoopType.Yoyo)
            .OnKill(() => last.Alpha = 1);
    }

    public void OnHide() => Stop();

    private void Stop() => m_playAnim?.End();

    private static void PaintPiece(SKCanvas canvas, SKRect rect, PaintCache.Key key) =>
        canvas.DrawPlate(rect, 5, key.Color.Lighten(0.25f), key.Color);
}
