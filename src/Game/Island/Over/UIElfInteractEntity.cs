namespace Vantry.Game;

public sealed class UIElfInteractEntityData(
    int entityId,
    Vector3 position,
    Vector2 offset,
    int sortingLayerID,
    int sortingOrder,
    Quaternion? rotation = null
) : UIEntityData(entityId, position, offset, sortingLayerID, sortingOrder, rotation, true)
{
    public required ItemEntity ItemEntity { get; set; }

    /// <summary>From the middle of the widget to the button, in world units.</summary>
    public Vector2 BtnOffset { get; set; }
}

/// <summary>A button that lets an elf play with an item, or sends it away.</summary>
public sealed class UIElfInteractEntity : EntityUI
{
    private UINode m_BtnInteract = null!;
    private UINode m_BtnDisinteract = null!;
    private ItemEntity m_ItemEntity = null!;

    internal static UINode Build() =>
        EntityUITemplates.Widget(
            EntityUITemplates.Round("BtnInteract", "PackageElfExpression/happy", Theme.Go),
            EntityUITemplates.Round("BtnDisinteract", "PackageElfExpression/sleepy", Theme.Stop)
        );

    protected override void OnInit(object? userData)
    {
        base.OnInit(userData);
        m_BtnInteract = Find<UINode>("BtnInteract");
        AddButton(m_BtnInteract);
        m_BtnDisinteract = Find<UINode>("BtnDisinteract");
        AddButton(m_BtnDisinteract);
    }

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        var data = (UIElfInteractEntityData)userData!;
        m_ItemEntity = data.ItemEntity;
        bool isPlaying = m_ItemEntity.InteractiveProduceWorker != null;
        m_BtnInteract.ActiveSelf = !isPlaying;
        m_BtnDisinteract.ActiveSelf = isPlaying;
        var place = GetButtonPosition(data.BtnOffset);
        m_BtnInteract.AnchoredPosition = place;
        m_BtnDisinteract.AnchoredPosition = place;
        UpdateUISize();
    }

    protected override void UpdateUISize() => Rescale(2);

    public override void OnClick()
    {
        if (m_ItemEntity.InteractiveProduceWorker == null)
        {
            m_ItemEntity.OnDoubleClick();
            return;
        }

        m_ItemEntity.RemoveProductInteractiveWorker(true);
        m_ItemEntity.InteractiveComponent?.HideSeletedInteractiveUI(true);
    }
}
