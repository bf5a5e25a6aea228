namespace Vantry.Game;

/// <summary>A chest that is opened for diamonds, an advert, or with a choice.</summary>
public sealed class TreasureChestEntity : MergeItemEntity;
