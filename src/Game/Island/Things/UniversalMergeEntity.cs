namespace Vantry.Game;

/// <summary>It stands in for others in a merge.</summary>
public sealed class UniversalMergeEntity : MergeItemEntity;
