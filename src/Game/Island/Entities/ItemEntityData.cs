namespace Vantry.Game;

public class ItemEntityData(int entityId, Vector3 position, Quaternion? rotation = null) : EntityData(entityId, position, rotation)
{
    public BoardItem ItemCtrl { get; set; } = null!;
    public Action<BoardItemEntity>? OnShow { get; set; }

    /// <summary>Whether the item plays the animation for something that was just won.</summary>
    public bool IsAfterInitPlayGetAnim { get; set; }
}
