/*
 * Draws the awaited item in grey or in colour. FillEntity sets the first state through the data,
 * receives the entity from the OnShow callback and switches the state later with
 * UpdateEntityStatus.
 */
namespace Vantry.Game;

/// <summary>The item for which a tile waits. It is grey until the player has put it there.</summary>
public sealed class FillStageItemEntity : Entity
{
    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        var data = (FillStageItemEntityData)userData!;
        UpdateEntityStatus(data.IsGray);
        data.OnShow?.Invoke(this);
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        // Colour is restored on hiding, so that no grey remains on the pictures of this node.
        UpdateEntityStatus(false);
        base.OnHide(isShutdown, userData);
    }

    /// <summary>
    /// Pictures are collected anew on each call, and all of them below the node change together.
    /// </summary>
    public void UpdateEntityStatus(bool isGray)
    {
        List<SpriteNode> pictures = [];
        Node.GetAllInChildren(pictures);
        pictures.ForEach(picture => picture.Desaturation = isGray ? 1 : 0);
    }
}

public sealed class FillStageItemEntityData(int entityId, Vector3 position, Quaternion? rotation = null)
    : EntityData(entityId, position, rotation)
{
    public bool IsGray { get; init; }
    public Action<FillStageItemEntity>? OnShow { get; init; }
}
