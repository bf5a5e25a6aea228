namespace Vantry.Game;

/// <summary>What the server says of something that floats over the map.</summary>
/// <param name="Coord">The tile under its shadow.</param>
public sealed record FlyItemInfo(string FlyItemId, DRFlyItemDef FlyItemDef, (int X, int Y) Coord, int RemainingClickNum, bool Clickable, int LastClickTime, int TimeToDie);

public sealed class FlyItemEntityData(int entityId, Vector3 position) : EntityData(entityId, position)
{
    public required FlyItemInfo FlyItemInfo { get; init; }
    public required Action<FlyItemEntity> OnShow { get; init; }
}
