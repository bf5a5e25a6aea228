namespace Vantry.Game;

/// <summary>Figures of one kind in the same state move as one: the pose of the first is worked out for all of them.</summary>
public sealed class SpineItem : Behaviour
{
    private static readonly Dictionary<(int TypeId, string State), List<SpineItem>> s_Groups = [];

    private (int TypeId, string State) m_Key;
    private Figure? m_Figure;

    /// <param name="typeId">Its kind.</param>
    /// <param name="forceIndependent">It always moves by itself.</param>
    /// <param name="initialStateKey">What it does at first.</param>
    public void OnRegisterItem(int typeId, bool forceIndependent, string initialStateKey)
    {
        Leave();
        m_Figure = forceIndependent ? null : Node.GetBelow<FigureNode>(true)?.Figure;
        Join((typeId, initialStateKey));
    }

    public void SetStateByAnimation(string animationName)
    {
        if (animationName != m_Key.State)
        {
            Leave();
            Join((m_Key.TypeId, animationName));
        }
    }

    protected override void OnDisable()
    {
        Leave();
        m_Figure = null;
    }

    private void Join((int, string) key)
    {
        m_Key = key;
        if (m_Figure == null)
        {
            return;
        }
        if (!s_Groups.TryGetValue(key, out var group))
        {
            s_Groups.Add(key, group = []);
        }
        group.Add(this);
        Follow(group);
    }

    private void Leave()
    {
        if (m_Figure == null || !s_Groups.TryGetValue(m_Key, out var group) || !group.Remove(this))
        {
            return;
        }
        m_Figure.Leader = null;
        Follow(group);
        if (group.Count == 0)
        {
            s_Groups.Remove(m_Key);
        }
    }

    private static void Follow(List<SpineItem> group)
    {
        for (int i = 0; i < group.Count; i++)
        {
            group[i].m_Figure!.Leader = i == 0 ? null : group[0].m_Figure;
        }
    }
}
