namespace Vantry.Engine;

/// <summary>Makes everything on its node and below it lie on the map as one thing: nothing else comes between its parts.</summary>
public sealed class SortingGroup : Behaviour
{
    private int m_Layer = SortingLayers.ItemAndElf, m_Order;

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

    protected internal override void OnAttach() => Drawable.MarkSorting(Node);

    private void Set(ref int field, int value)
    {
        if (field != value)
        {
            field = value;
            if (Node is { } node)
            {
                Drawable.MarkSorting(node);
            }
        }
    }
}
