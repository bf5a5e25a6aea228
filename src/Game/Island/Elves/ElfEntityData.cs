namespace Vantry.Game;

public sealed class ElfEntityData(int entityId, Vector3 position, Quaternion? rotation = null) : EntityData(entityId, position, rotation)
{
    public int CreatReason { get; set; }
    public required ElfInfo ElfInfo { get; set; }

    /// <summary>Takes the elf, and what it must call when it has arrived.</summary>
    public Action<ElfEntity, Action<ElfEntity>?>? OnShow { get; set; }
    public Action<ElfEntity>? onComplete { get; set; }
}
