namespace Vantry.Game;

/// <summary>Why a thing comes, changes or goes.</summary>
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
    ItemStarUp
}
