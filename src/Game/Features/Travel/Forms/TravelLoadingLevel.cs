namespace Vantry.Game;

/// <summary>The progress of a journey as nine points, of which every fifth is large. A hat marks the last one that was reached.</summary>
public sealed class TravelLoadingLevel : UINode
{
    private const int c_Points = 9;
    private const int c_LargePointInterval = 5;
    private const int c_PointsBehind = 3;
    private const float c_SlideTime = 0.8f;

    private readonly Sprite m_Hat = Sprites.Get("Journey/hat");
    private float m_Reached;

    public TravelLoadingLevel()
        : base("LoadingLevel", 560, 40) { }

    /// <param name="seconds">How long the animation takes.</param>
    public void SetProgress(int events, float seconds = c_SlideTime)
    {
        Motions.EndAll(this);
        if (seconds <= 0)
        {
            m_Reached = events;
            return;
        }

        Scope.Tween(m_Reached, events, seconds, reached => m_Reached = reached).SetEase(Eases.InOutSine).SetTarget(this);
    }

    protected override void OnDraw(SKCanvas canvas, float alpha)
    {
        var rect = Rect;
        float gap = rect.Width / (c_Points - 1);
        float first = MathF.Max(0, m_Reached - c_PointsBehind);
        float y = rect.MidY;
        float X(float point) => rect.Left + (point - first) * gap;
        canvas.DrawLine(rect.Left, y, rect.Right, y, Pen.Line(Theme.Ink.Fade(0.75f * alpha), 11));
        canvas.DrawLine(rect.Left, y, rect.Right, y, Pen.Line(Theme.Cream.Fade(alpha), 5));
        canvas.DrawLine(X(MathF.Max(0, first)), y, X(m_Reached), y, Pen.Line(Theme.Buy.Fade(alpha), 5));
        for (int point = (int)MathF.Ceiling(first); X(point) <= rect.Right + 1; point++)
        {
            float radius = point % c_LargePointInterval == 0 ? 16 : 11;
            canvas.DrawCircle(X(point), y, radius + 2.5f, Pen.Fill(Theme.Ink.Fade(0.75f * alpha)));
            canvas.DrawCircle(X(point), y, radius, Pen.Fill((point <= m_Reached + 0.01f ? Theme.Buy : Theme.Cream).Fade(alpha)));
        }

        m_Hat.Draw(canvas, X(m_Reached), y - 10, 0.34f);
    }
}
