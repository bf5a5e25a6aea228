namespace Vantry.Game;

/// <summary>The server's data of an item that flies over the map.</summary>
/// <param name="Coord">The tile on which its shadow lies.</param>
public sealed record FlyItemInfo(
    string FlyItemId,
    DRFlyItemDef FlyItemDef,
    (int X, int Y) Coord,
    int RemainingClickNum,
    bool Clickable,
    int LastClickTime,
    int TimeToDie
);

public sealed class FlyItemEntityData(int entityId, Vector3 position) : EntityData(entityId, position)
{
    public required FlyItemInfo FlyItemInfo { get; init; }
    public required Action<FlyItemEntity> OnShow { get; init; }
}
