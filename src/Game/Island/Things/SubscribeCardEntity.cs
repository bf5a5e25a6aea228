namespace Vantry.Game;

/// <summary>A card that lends a right for some days.</summary>
public sealed class SubscribeCardEntity : MergeItemEntity;
