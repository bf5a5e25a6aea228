namespace Vantry.Game;

public sealed class ElfEntityData(int entityId, Vector3 position, Quaternion? rotation = null) : EntityData(entityId, position, rotation)
{
    /// <summary>Why the elf appears: it comes out of its home, the player has just got it, or it plays with an item.</summary>
    public const int FromHome = 1;
    public const int New = 2;
    public const int AtThing = 3;

    public int CreatReason { get; set; }
    public required ElfInfo ElfInfo { get; set; }

    /// <summary>Called when the elf is shown, with <see cref="onComplete"/> as the second argument.</summary>
    public Action<ElfEntity, Action<ElfEntity>?>? OnShow { get; set; }
    public Action<ElfEntity>? onComplete { get; set; }
}
