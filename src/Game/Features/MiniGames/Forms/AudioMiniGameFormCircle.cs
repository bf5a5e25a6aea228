namespace Vantry.Game;

public readonly record struct AudioMiniGameFormCircleParam(
    float Speed,
    Action<AudioMiniGameFormCircle> OnHit,
    Action<AudioMiniGameFormCircle> OnOpen
);

/// <summary>A ring that shrinks until it is hit or disappears.</summary>
public sealed class AudioMiniGameFormCircle : UISubViewLogic
{
    public const float MaxCircleScale = 1.2f;

    /// <summary>The diameter of a ring at scale 1.</summary>
    public const float Diameter = 460;

    private readonly UINode m_ImgCircle;
    private AudioMiniGameFormCircleParam m_Param;
    private Sequence? m_Sequence;

    public AudioMiniGameFormCircle()
    {
        this.Sized(10);
        m_ImgCircle = Add(new Ring().Sized(Diameter).AtAnchor(0.5f, 0.5f));
    }

    /// <summary>The drum under the rings. A good hit lies on its skin, a perfect one on the bright band.</summary>
    public static void Drum(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        float x = rect.MidX;
        float y = rect.MidY;
        float r = rect.Width / 2;
        canvas.DrawCircle(x + 3, y + 12, r * 0.82f, Pen.Fill(Theme.Plum.Fade(0.25f)));
        canvas.DrawShaded(Pen.Oval(x, y, r * 0.82f, r * 0.82f), Theme.Stop, 3, 5);
        canvas.DrawCircle(x, y, r * 0.75f, Pen.Fill(Theme.Cream));
        canvas.DrawCircle(x, y, r * 0.62f, Pen.Fill(Theme.Buy));
        canvas.DrawCircle(x, y, r * 0.44f, Pen.Fill(Theme.Cream));
        canvas.DrawCircle(x, y, r * 0.3f, Pen.Fill(Theme.PaperLine));
        Sprites
            .Get("Particle/note")
            .DrawFitted(canvas, SKRect.Create(x - r * 0.16f, y - r * 0.16f, r * 0.32f, r * 0.32f), Pen.Fill(SKColors.White));
    }

    protected override void OnOpen(object? userData)
    {
        m_Param = (AudioMiniGameFormCircleParam)userData!;
        m_ImgCircle.Alpha = 0;
        m_ImgCircle.LocalScale = new Vector3(MaxCircleScale);
        m_ImgCircle.ActiveSelf = true;
        m_Sequence = WhileOpen.Sequence().Append(m_ImgCircle.FadeTo(1, 0.08f)).Append(m_ImgCircle.ScaleTo(0, 10 / m_Param.Speed));
        m_Sequence.OnComplete(() => m_Param.OnHit(this));
        m_Param.OnOpen(this);
    }

    protected override void OnClose(bool isShutdown, object? userData) => StopCircleScale();

    public float GetCircleScale() => m_ImgCircle.LocalScale.X;

    public void SetPause(bool isPaused)
    {
        if (m_Sequence != null)
        {
            m_Sequence.IsPaused = isPaused;
        }
    }

    public void StopCircleScale()
    {
        m_Sequence?.End();
        m_Sequence = null;
        m_ImgCircle.ActiveSelf = false;
    }

    private sealed class Ring() : UINode("ImgCircle")
    {
        // The line is equally thick at every size.
        protected override void OnDraw(SKCanvas canvas, float alpha)
        {
            float r = Rect.Width / 2;
            float width = 12 / MathF.Max(0.05f, LocalScale.X);
            canvas.DrawCircle(0, 0, r, Pen.Line(Theme.Title.Darken(0.5f).Fade(alpha), width * 1.5f));
            canvas.DrawCircle(0, 0, r, Pen.Line(SKColors.White.Fade(alpha), width));
        }
    }
}
