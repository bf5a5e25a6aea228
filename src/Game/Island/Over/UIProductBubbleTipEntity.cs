/*
 * Lays out product pictures in a bubble of up to three columns and reports a tap to the owner.
 * OnShow and outside callers both go through RefreshItem, which rebuilds the pictures only if the
 * list of ids differs from the one on show. ClearUIEntity destroys the pictures and forgets the
 * ids together, so the two stay in step.
 */
namespace Vantry.Game;

public sealed class UIProductBubbleTipEntityData(
    int entityId,
    Vector3 position,
    Vector2 offset,
    int sortingLayerID,
    int sortingOrder,
    Quaternion? rotation = null
) : UIEntityData(entityId, position, offset, sortingLayerID, sortingOrder, rotation, true)
{
    public IReadOnlyList<int> ConfigIds { get; set; } = [];
    public Action? OnBubbleClick { get; set; }
    public Action<UIProductBubbleTipEntity>? OnOpen { get; set; }
}

/// <summary>Shows the finished products of a building. A tap collects them.</summary>
public sealed class UIProductBubbleTipEntity : EntityUI
{
    private const float c_Cell = 74;
    private const int c_Columns = 3;

    private readonly List<UIEntityAnchoring> m_Items = [];
    private IReadOnlyList<int> m_ConfigIds = [];
    private Surface m_Collider = null!;
    private UINode m_Container = null!;
    private Action? m_OnBubbleClick;

    /// <summary>The middle of the bubble in world coordinates.</summary>
    public Vector3 Center =>
        Node.Position
        + new Vector3(0, m_Collider.Height / 2 * EntityUITemplates.Pixel / GameEntry.Entity.UIInstanceRatio * Node.LocalScale.Y, 0);

    internal static UINode Build() =>
        EntityUITemplates.DesignWidget(
            EntityUITemplates.Bubble(true).Named("Collider").AtAnchor(0.5f, 0).With(new UINode("Container").Stretched(10, 18, 10, 10))
        );

    /// <summary>Shows other products.</summary>
    public void RefreshItem(IReadOnlyList<int> configIds, Action? onBubbleClick)
    {
        // Replaced even when the products are the same, since the early return below skips only
        // the rebuild.
        m_OnBubbleClick = onBubbleClick;
        if (m_ConfigIds.SequenceEqual(configIds))
        {
            return;
        }

        // Must come before the new ids are stored, because it empties m_ConfigIds.
        ClearUIEntity();
        m_ConfigIds = configIds;
        int columns = Math.Clamp(configIds.Count, 1, c_Columns);
        // Rounds up: 5 products give (5 + 2) / 3 = 2 rows.
        int rows = Math.Max(1, (configIds.Count + c_Columns - 1) / c_Columns);
        // The extra 20 and 28 are the container's margins, 10 + 10 across and 18 + 10 down. Five
        // products make 242 by 176.
        m_Collider.Sized(columns * c_Cell + 20, rows * c_Cell + 28);
        for (int i = 0; i < configIds.Count; i++)
        {
            // Fills row by row from the top left: index 4 lands in the second column of the second
            // row, at 74, 74.
            var item = m_Container.Add(new UIEntityAnchoring().FromTopLeft(i % c_Columns * c_Cell, i / c_Columns * c_Cell, c_Cell, c_Cell));
            item.Show(configIds[i]);
            m_Items.Add(item);
        }
    }

    public override void OnClick() => m_OnBubbleClick?.Invoke();

    protected override void OnInit(object? userData)
    {
        base.OnInit(userData);
        m_Collider = Find<Surface>("Collider");
        m_Container = Find<UINode>("Collider/Container");
        AddButton(m_Collider);
    }

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        var data = (UIProductBubbleTipEntityData)userData!;
        // Sets the bubble's height, on which Center depends, before OnOpen hands the entity out.
        RefreshItem(data.ConfigIds, data.OnBubbleClick);
        UpdateUISize();
        data.OnOpen?.Invoke(this);
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        // Forgetting the ids here makes the next show build its pictures again, even for the same
        // products.
        ClearUIEntity();
        m_OnBubbleClick = null;
        base.OnHide(isShutdown, userData);
    }

    protected override void UpdateUISize() => Rescale(0.85f);

    private void ClearUIEntity()
    {
        m_Items.ForEach(static item => item.Destroy());
        m_Items.Clear();
        m_ConfigIds = [];
    }
}
