namespace Vantry.Game;

/// <summary>Lets nodes appear one after another, or all at once if the player doesn't want to wait.</summary>
internal sealed class PopIns
{
    private readonly List<(UINode Node, Owned Motion)> m_Coming = [];

    public int Count => m_Coming.Count;
    public bool IsDone => m_Coming.TrueForAll(static each => !each.Motion.IsAlive);

    public void Add(UINode node, float delay, float seconds = 0.35f)
    {
        node.LocalScale = Vector3.Zero;
        m_Coming.Add((node, node.ScaleTo(1, seconds).SetEase(Eases.OutBack).SetDelay(delay)));
    }

    public void Clear() => m_Coming.Clear();

    public void Finish()
    {
        foreach (var (node, motion) in m_Coming)
        {
            motion.End();
            node.LocalScale = Vector3.One;
        }
    }
}
