namespace Vantry.Game;

/// <summary>A key to the stages.</summary>
public sealed class StageKeyEntity : MergeItemEntity;
