namespace Vantry.Game;

/// <summary>Why an item is added, changed or removed.</summary>
public enum GameActionType : byte
{
    None,
    ItemClickGenerate,
    HealingDead,
    Merge,
    Merge3,
    Merge5,
    MergeCombo,
    ItemDie,
    OpenBubble,
    IssueReward,
    ItemNearbyCreate,
    BackpackTackOut,
    PutItemInBackpack,
    ItemMove,
    Harvest,
    ItemSell,
    ItemStarUp,
}
