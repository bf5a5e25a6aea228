namespace Vantry.Game;

// A scene in which a figure plays several animations in turn. The server remembers how far the player has seen the opening.
public sealed partial class PlotStoryForm
{
    private const float m_sec = 2;

    private string[] m_Animations = [];
    private Figure? m_SkeletonGraphic;
    private int m_AnimIndex;
    private int m_UIBGEffectId;
    private int? m_CurPlaySoundId;
    private Owned? m_AnimTimer;
    private double m_AnimBegun;

    private void ShowAnimation(DRPlot line) =>
        m_UIBGEffectId = GameEntry.UIEntity.OpenUIEffect(
            "Effect/" + line.SceneAnima,
            new UIEffectItemParam
            {
                parent = AnimPlot,
                OnOpen = effect =>
                {
                    if (effect.Figure is not { } figure)
                    {
                        return;
                    }

                    Param?.OnPlayAnimComplete?.Invoke();
                    m_SkeletonGraphic = figure;
                    m_Animations = [.. figure.Data.AnimationNames];
                    PlayAnimation();
                },
            }
        );

    private void PlayAnimation()
    {
        if (m_AnimIndex >= m_Animations.Length)
        {
            ShowNextLine();
            return;
        }

        RequestRecord(m_AnimIndex);
        m_AnimBegun = Clock.Now;
        string name = m_Animations[m_AnimIndex];
        m_CurPlaySoundId = GameEntry.Sound.PlayUISound(SoundId.Story1 + m_AnimIndex);
        // Each animation has a track of its own, because the figure must keep the last pose of the ones before.
        m_SkeletonGraphic!.SetAnimation(name, loops: false, 0, m_AnimIndex);
        float duration = m_SkeletonGraphic.GetDuration(name);
        m_AnimTimer?.End();
        m_AnimTimer = WhileOpen.Delay(
            duration > 0 ? duration : m_sec,
            () =>
            {
                m_AnimIndex++;
                PlayAnimation();
            }
        );
    }

    /// <summary>Skips to the next animation, or ends the last one. Returns false if none is playing.</summary>
    private bool SkipAnimation()
    {
        if (m_AnimIndex >= m_Animations.Length)
        {
            return false;
        }

        if (Clock.Now - m_AnimBegun < c_ReactionSeconds)
        {
            // The tap was still meant for the animation before.
            return true;
        }

        m_AnimTimer?.End();
        if (m_CurPlaySoundId is { } sound)
        {
            GameEntry.Sound.StopSound(sound);
        }

        m_AnimIndex++;
        PlayAnimation();
        return true;
    }

    private void RequestRecord(int key)
    {
        if (Param?.StoryId == Story.Opening)
        {
            PlotStoryManager.Instance.OnRECORD_EXTEND_INFO(key);
        }
    }

    private void EndAnimation()
    {
        m_AnimTimer?.End();
        GameEntry.UIEntity.TryCloseUIEntity(m_UIBGEffectId);
        m_UIBGEffectId = 0;
        m_AnimIndex = 0;
        m_Animations = [];
        m_SkeletonGraphic = null;
    }
}
