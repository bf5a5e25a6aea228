namespace Vantry.Game;

public sealed class PlayerRoleEntityData(int entityId, Vector3 position, Quaternion? rotation = null)
    : EntityData(entityId, position, rotation)
{
    /// <summary>Whether the figure is the player's own, and not a visitor's.</summary>
    public bool IsUserSelf { get; set; }

    /// <summary>The clothes of a visitor.</summary>
    public List<int>? SkinList { get; set; }
    public Action<PlayerRoleEntity>? OnShow { get; set; }
}

public sealed class NPCRoleEntityData(int entityId, Vector3 position, Quaternion? rotation = null)
    : EntityData(entityId, position, rotation)
{
    public Action<NPCRoleEntity>? OnShow { get; set; }
}
