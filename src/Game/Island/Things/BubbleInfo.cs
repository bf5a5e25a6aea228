namespace Vantry.Game;

public enum BubbleType : byte
{
    ItemBubble,
    HealingBubble,
}

/// <summary>Items of one kind in a bubble.</summary>
/// <param name="Index">The number by which the server knows them.</param>
public sealed record BubbleContentInfo(int Index, int ItemConfigId, int Count);

/// <summary>The server's data of a bubble, and its place on the map.</summary>
public sealed record BubbleInfo(string BubbleId, BubbleType BubbleType, Vector3 Pos)
{
    public List<BubbleContentInfo> BubbleContentInfos { get; init; } = [];
    public int HealingPower { get; init; }
}
