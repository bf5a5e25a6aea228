namespace Vantry.Game;

public sealed class UIUsePropInteractiveEntityData(
    int entityId, Vector3 position, Vector2 offset, int sortingLayerID, int sortingOrder, Quaternion? rotation = null)
    : UIEntityData(entityId, position, offset, sortingLayerID, sortingOrder, rotation, true)
{
    public bool IsFirstStep { get; set; }
    public MergeItemEntity? ClickToUseItemEntity { get; set; }

    /// <summary>The player has decided.</summary>
    public Action<bool>? ClickToUse { get; set; }
}

/// <summary>Offers to gather everything of a kind around one of them.</summary>
public sealed class UIUsePropInteractiveEntity : EntityUI;
