namespace Vantry.Game;

/// <summary>Lets nodes appear one after another, or all at once if the player doesn't want to wait.</summary>
internal sealed class PopIns
{
    private readonly List<(UINode Node, Owned Motion)> m_Entries = [];

    public int Count => m_Entries.Count;
    public bool IsDone => m_Entries.TrueForAll(static entry => !entry.Motion.IsAlive);

    public void Add(UINode node, float delay, float seconds = 0.35f)
    {
        node.LocalScale = Vector3.Zero;
        m_Entries.Add((node, node.ScaleTo(1, seconds).SetEase(Eases.OutBack).SetDelay(delay)));
    }

    public void Clear() => m_Entries.Clear();

    public void Finish()
    {
        foreach (var (node, motion) in m_Entries)
        {
            motion.End();
            node.LocalScale = Vector3.One;
        }
    }
}
