namespace Vantry.Game;

/// <summary>
/// Pauses and resumes the animations of the map's figures, all or some. Figures outside the view need no pause: they cost nothing.
/// </summary>
public sealed class SpineLODManager : FrameworkComponent
{
    private readonly HashSet<SpineItem> m_AllItems = [];
    private readonly Dictionary<SpineItem, float> m_PausedTimeScales = [];
    private readonly List<EntityLogic> m_Hidden = [];

    public bool IsAnimationPaused { get; private set; }

    /// <summary>Pauses all figures, and hides elves and players who walk about.</summary>
    public void StopAllAnimations()
    {
        if (IsAnimationPaused)
        {
            return;
        }

        IsAnimationPaused = true;
        foreach (var item in m_AllItems.ToList())
        {
            Stop(item);
            if (((EntityLogic?)item.Node.Get<ElfEntity>() ?? item.Node.Get<PlayerRoleEntity>()) is { } walker)
            {
                m_Hidden.Add(walker);
                walker.Node.ActiveSelf = false;
            }
        }

        Log.Info("[SpineLODManager] 所有动画已停止");
    }

    public void ResumeAllAnimations()
    {
        if (!IsAnimationPaused)
        {
            return;
        }

        IsAnimationPaused = false;
        foreach (var walker in m_Hidden)
        {
            // Elves and players who left the map during the pause stay hidden.
            if (walker.Available)
            {
                walker.Node.ActiveSelf = true;
            }
        }

        m_Hidden.Clear();
        foreach (var item in m_PausedTimeScales.Keys.ToList())
        {
            Resume(item);
        }

        Log.Info("[SpineLODManager] 所有动画已恢复");
    }

    public void StopAnimationsByType(int typeID) => ForEachOfType(typeID, Stop);

    public void ResumeAnimationsByType(int typeID) => ForEachOfType(typeID, Resume);

    /// <summary>Pauses a figure, and all others that share its pose.</summary>
    public void StopAnimation(SpineItem item) => Stop(item.CurrentMaster ?? item);

    public void ResumeAnimation(SpineItem item) => Resume(item.CurrentMaster ?? item);

    public void Register(SpineItem item)
    {
        m_AllItems.Add(item);
        if (IsAnimationPaused)
        {
            Stop(item);
        }
    }

    public void Unregister(SpineItem item)
    {
        Resume(item);
        m_AllItems.Remove(item);
    }

    private void ForEachOfType(int typeID, Action<SpineItem> action)
    {
        foreach (var item in m_AllItems.Where(item => item.AnimationTypeID == typeID))
        {
            action(item);
        }
    }

    private void Stop(SpineItem item)
    {
        if (item.Figure is { } figure && m_PausedTimeScales.TryAdd(item, figure.TimeScale))
        {
            figure.TimeScale = 0;
        }
    }

    private void Resume(SpineItem item)
    {
        if (m_PausedTimeScales.Remove(item, out float scale) && item.Figure is { } figure)
        {
            figure.TimeScale = scale;
        }
    }
}
