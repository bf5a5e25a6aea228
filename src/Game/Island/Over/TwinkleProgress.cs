namespace Vantry.Game;

/// <summary>A bar of several pieces, of which the last one blinks.</summary>
public sealed class TwinkleProgress : UINode
{
    private const float c_BlinkSeconds = 1;

    private readonly List<Surface> m_Pieces = [];
    private Owned? m_playAnim;

    public TwinkleProgress(float width, float height)
        : base("TwinkleProgress", width, height) => Add(new Bar(Theme.Go)).Stretch();

    public SKColor Color { get; init; } = Theme.Go;

    /// <summary>The space before the first piece, after the last one, and between two.</summary>
    public float ProgressStartSpacing { get; init; } = 4;
    public float ProgressEndSpacing { get; init; } = 4;
    public float ProgressSpacing { get; init; } = 3;

    public void InitTwinkleProgress(int progressCount)
    {
        Stop();
        while (m_Pieces.Count < progressCount)
        {
            m_Pieces.Add(Add(new Surface("Pill", PaintPiece) { Color = Color }));
        }

        float room = Width - ProgressStartSpacing - ProgressEndSpacing - ProgressSpacing * (progressCount - 1);
        float width = room / Math.Max(1, progressCount);
        for (int i = 0; i < m_Pieces.Count; i++)
        {
            m_Pieces[i].ActiveSelf = i < progressCount;
            m_Pieces[i].SizeDelta = new Vector2(width, Height - 8);
            m_Pieces[i].PlaceAtAnchor(0, 0.5f, ProgressStartSpacing + i * (width + ProgressSpacing));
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
