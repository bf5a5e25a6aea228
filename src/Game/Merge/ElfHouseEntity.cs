namespace Vantry.Game;

/// <summary>A home of elves.</summary>
public sealed class ElfHouseEntity : MergeItemEntity;
