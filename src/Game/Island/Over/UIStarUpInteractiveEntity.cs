namespace Vantry.Game;

public sealed class UIStarUpInteractiveEntityData(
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

/// <summary>A button that raises the star of an item.</summary>
public sealed class UIStarUpInteractiveEntity : EntityUI
{
    private ItemEntity m_ItemEntity = null!;

    internal static UINode Build() => EntityUITemplates.Widget(EntityUITemplates.Round("BtnStarUp", CurrencyType.Exp.Picture, Theme.Title));

    protected override void OnInit(object? userData)
    {
        base.OnInit(userData);
        AddButton(Find<UINode>("BtnStarUp"));
    }

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        var data = (UIStarUpInteractiveEntityData)userData!;
        m_ItemEntity = data.ItemEntity;
        Find<UINode>("BtnStarUp").AnchoredPosition = GetButtonPosition(data.BtnOffset);
        UpdateUISize();
    }

    protected override void UpdateUISize() => Rescale(2);

    public override void OnClick()
    {
        m_ItemEntity.Ctrl?.StarUp?.OpenStarUpForm();
        m_ItemEntity.InteractiveComponent?.HideSeletedInteractiveUI(true);
    }
}
