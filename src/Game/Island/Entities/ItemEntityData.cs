namespace Vantry.Game;

public class ItemEntityData(int entityId, Vector3 position, Quaternion? rotation = null) : EntityData(entityId, position, rotation)
{
    public ItemCtrl ItemCtrl { get; set; } = null!;
    public Action<ItemEntity>? OnShow { get; set; }
}

public sealed class MergeItemEntityData(int entityId, Vector3 position, Quaternion? rotation = null)
    : ItemEntityData(entityId, position, rotation)
{
    /// <summary>It shows that it was just won.</summary>
    public bool IsAfterInitPlayGetAnim { get; set; }
}
