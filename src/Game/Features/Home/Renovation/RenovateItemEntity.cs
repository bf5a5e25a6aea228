namespace Vantry.Game;

public sealed class RenovateItemData(int entityId, Vector3 position, Quaternion? rotation = null)
    : EntityData(entityId, position, rotation);

/// <summary>A piece of furniture in a room.</summary>
public sealed class RenovateItemEntity : Entity;

public sealed class RenovateFloorTileData(int entityId, Vector3 position, Quaternion? rotation = null)
    : EntityData(entityId, position, rotation);

/// <summary>A piece of floor that can be changed.</summary>
public sealed class RenovateFloorTileEntity : Entity;

/// <summary>Handles touches on furniture, without any behaviour of its own yet.</summary>
public sealed class RenovateItemEntityInteractive : EntityInteractive
{
    /// <summary>The furniture; null if something else is touched.</summary>
    public RenovateItemEntity? Owner { get; private set; }

    public override void Init(Entity owner) => Owner = owner as RenovateItemEntity;
}
