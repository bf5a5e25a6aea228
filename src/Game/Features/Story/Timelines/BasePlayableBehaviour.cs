namespace Vantry.Game;

/// <summary>A clip of a timeline, which changes the node of its track while it plays.</summary>
internal abstract class BasePlayableBehaviour
{
    private bool m_IsOn;
    private bool m_IsOver;

    protected TimelineClip Clip { get; private init; } = null!;
    protected UINode Target { get; private init; } = null!;

    public static BasePlayableBehaviour Create(TimelineClip clip, UINode target) =>
        clip.Kind switch
        {
            TimelineClipKind.Image => new ImagePlayableBehaviour { Clip = clip, Target = target },
            TimelineClipKind.Move => new MovePlayableBehaviour { Clip = clip, Target = target },
            TimelineClipKind.Text => new TextPlayableBehaviour { Clip = clip, Target = target },
            TimelineClipKind.VFX => new VFXPlayableBehaviour { Clip = clip, Target = target },
            _ => new RoleSkinRefreshBehaviour { Clip = clip, Target = target },
        };

    /// <summary>Receives the data of the timeline. No clip uses it so far.</summary>
    public virtual void Initialize(TimelineData data) { }

    /// <summary>Updates the clip to the current time of the timeline.</summary>
    public void Evaluate(float time)
    {
        if (m_IsOver || time < Clip.Start)
        {
            return;
        }

        if (!m_IsOn)
        {
            m_IsOn = true;
            OnBehaviourPlay();
        }

        ProcessFrame(Math.Min(time - Clip.Start, Clip.Length));
        if (time >= Clip.Start + Clip.Length)
        {
            Leave(true);
        }
    }

    public void Leave(bool isAtEnd)
    {
        if (m_IsOn && !m_IsOver)
        {
            m_IsOver = true;
            OnBehaviourPause(isAtEnd);
        }
    }

    /// <summary>Called when the timeline has ended.</summary>
    public virtual void OnPlayableDestroy() { }

    protected virtual void OnBehaviourPlay() { }

    protected virtual void ProcessFrame(float time) { }

    protected virtual void OnBehaviourPause(bool isAtEnd)
    {
        if (isAtEnd)
        {
            Target.ActiveSelf = !Clip.EndIsClose;
        }
    }
}
