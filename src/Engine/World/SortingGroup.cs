namespace Vantry.Engine;

/// <summary>Makes everything on its node and below it count as one thing in the drawing order, so that nothing else is drawn between its parts.</summary>
public sealed class SortingGroup : Behaviour
{
    private int m_Layer = SortingLayers.ItemAndElf;
    private int m_Order;
    private DrawOrder? m_DrawOrder;

    public int Layer
    {
        get => m_Layer;
        set => Set(ref m_Layer, value);
    }

    public int Order
    {
        get => m_Order;
        set => Set(ref m_Order, value);
    }

    internal DrawOrder RefreshOrder()
    {
        m_DrawOrder ??= new DrawOrder(Node);
        m_DrawOrder.Refresh(m_Layer, m_Order, Node.Parent);
        return m_DrawOrder;
    }

    protected internal override void OnAttach() => MarkAllChanged(Node);

    private void Set(ref int field, int value)
    {
        if (field != value)
        {
            field = value;
            if (Node is { } node)
            {
                MarkAllChanged(node);
            }
        }
    }

    private static void MarkAllChanged(Node node)
    {
        (node as Drawable)?.MarkChanged();
        for (int i = 0; i < node.ChildCount; i++)
        {
            MarkAllChanged(node.Children[i]);
        }
    }
}
