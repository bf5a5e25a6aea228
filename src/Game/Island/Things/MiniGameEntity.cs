namespace Vantry.Game;

/// <summary>A thing that starts a small game.</summary>
public sealed class MiniGameEntity : MergeItemEntity;
