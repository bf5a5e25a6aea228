namespace Vantry.Game;

/// <summary>Asks the fog over a key to show it.</summary>
public sealed class ShowStageKeyUIEventArgs : ValueEvent<ShowStageKeyUIEventArgs, int>
{
    public int itemId => Value;
}

public sealed class UIStageKeyEntityData(
    int entityId,
    Vector3 position,
    Vector2 offset,
    int sortingLayerID,
    int sortingOrder,
    Quaternion? rotation = null
) : UIEntityData(entityId, position, offset, sortingLayerID, sortingOrder, rotation, true)
{
    public int itemID { get; set; }
}

/// <summary>The picture of a key over the fog of the island that hides it.</summary>
public sealed class UIStageKeyEntity : EntityUI
{
    public static UINode Build() =>
        EntityUITemplates.DesignWidget(
            Ui.Stack(
                    EntityUITemplates.Bubble().Sized(104, 112).AtAnchor(0.5f, 0),
                    Ui.Box(76, 76).Named("ItemParent").AtAnchor(0.5f, 0, 0, 24)
                )
                .Named("Show")
        );

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        int key = ((UIStageKeyEntityData)userData!).itemID;
        WhileShown.OpenUIEntity(key, new UIEntityItemParam { configID = key, parent = Find<UINode>("Show/ItemParent") });
        UpdateUISize();
    }

    protected override void UpdateUISize() => Rescale(0.8f);
}
