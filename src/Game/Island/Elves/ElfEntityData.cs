namespace Vantry.Game;

public sealed class ElfEntityData(int entityId, Vector3 position, Quaternion? rotation = null) : EntityData(entityId, position, rotation)
{
    /// <summary>Why it shows: it comes out of its home, the player has just got it, or it stands at what it plays with.</summary>
    public const int FromHome = 1, New = 2, AtThing = 3;

    public int CreatReason { get; set; }
    public required ElfInfo ElfInfo { get; set; }

    /// <summary>Takes the elf, and what it must call when it has arrived.</summary>
    public Action<ElfEntity, Action<ElfEntity>?>? OnShow { get; set; }
    public Action<ElfEntity>? onComplete { get; set; }
}
