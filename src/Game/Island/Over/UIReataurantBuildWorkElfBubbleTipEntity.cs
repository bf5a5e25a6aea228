namespace Vantry.Game;

public sealed class UIReataurantBuildWorkElfBubbleTipEntityData(
    int entityId,
    Vector3 position,
    Vector2 offset,
    int sortingLayerID,
    int sortingOrder,
    Quaternion? rotation = null
) : UIEntityData(entityId, position, offset, sortingLayerID, sortingOrder, rotation, true)
{
    public int ConfigId { get; set; }
    public bool IsMeet { get; set; }
    public Action? OnBubbleClick { get; set; }
    public Action<UIReataurantBuildWorkElfBubbleTipEntity>? OnShow { get; set; }
}

/// <summary>Shows what a guest wants to eat. The bubble is lit when the dish can be served.</summary>
public sealed class UIReataurantBuildWorkElfBubbleTipEntity : EntityUI
{
    private readonly UIEntityAnchoring m_Icon = new();
    private Surface m_Bubble = null!;
    private Action? m_OnBubbleClick;

    internal static UINode Build() =>
        EntityUITemplates.DesignWidget(EntityUITemplates.Bubble().Named("Content").Sized(96, 100).AtAnchor(0.5f, 0));

    public void SetStatus(bool isMeet) => m_Bubble.Variant = isMeet ? 1 : 0;

    public override void OnClick() => m_OnBubbleClick?.Invoke();

    protected override void OnInit(object? userData)
    {
        base.OnInit(userData);
        m_Bubble = Find<Surface>("Content");
        m_Bubble.Add(m_Icon.Stretched(12, 20, 12, 12));
        AddButton(m_Bubble);
    }

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        var data = (UIReataurantBuildWorkElfBubbleTipEntityData)userData!;
        m_OnBubbleClick = data.OnBubbleClick;
        m_Icon.Show(data.ConfigId);
        SetStatus(data.IsMeet);
        UpdateUISize();
        data.OnShow?.Invoke(this);
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        m_Icon.Clear();
        m_OnBubbleClick = null;
        base.OnHide(isShutdown, userData);
    }

    protected override void UpdateUISize() => Rescale(0.6f);
}
