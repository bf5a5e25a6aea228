namespace Vantry.Engine;

/// <summary>The drawing order of a thing or a sorting group: by layer, then order, then depth, then place in the tree.</summary>
internal sealed class DrawOrder(Node node)
{
    private ulong m_Key;
    private DrawOrder? m_Group;
    private int m_Depth;

    /// <summary>The sorting layer. In a sorting group it is that of the outermost group.</summary>
    public int Layer => m_Group?.Layer ?? (int)(m_Key >> 56);

    /// <summary>Layer, order and depth as one number. In a sorting group it is that of the outermost group.</summary>
    public ulong Key => m_Group?.Key ?? m_Key;

    private Node Node => node;

    /// <param name="above">The node at which the search for a sorting group begins.</param>
    public void Refresh(int layer, int order, Node? above)
    {
        // Things with a larger z are further away.
        ulong depth = uint.MaxValue - (uint)Math.Clamp((node.Position.Z + 1000) * 1_000_000d, 0, uint.MaxValue);
        m_Key = (ulong)(byte)layer << 56 | (ulong)(uint)(Math.Clamp(order, -0x7FFFFF, 0x7FFFFF) + 0x800000) << 32 | depth;
        m_Group = null;
        for (; above != null && m_Group == null; above = above.Parent)
        {
            m_Group = above.Get<SortingGroup>()?.RefreshOrder();
        }

        m_Depth = m_Group == null ? 0 : m_Group.m_Depth + 1;
    }

    public static int Compare(DrawOrder a, DrawOrder b)
    {
        while (a.m_Depth > b.m_Depth)
        {
            a = a.m_Group!;
        }

        while (b.m_Depth > a.m_Depth)
        {
            b = b.m_Group!;
        }

        while (a.m_Group != b.m_Group)
        {
            a = a.m_Group!;
            b = b.m_Group!;
        }

        int order = a.m_Key.CompareTo(b.m_Key);
        return order != 0 ? order : Node.CompareInTree(a.Node, b.Node);
    }
}
