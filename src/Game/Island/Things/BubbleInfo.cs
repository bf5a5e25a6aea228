namespace Vantry.Game;

public enum BubbleType : byte
{
    ItemBubble,
    HealingBubble
}

/// <summary>Some things of one kind in a bubble.</summary>
/// <param name="Index">The server's name for them.</param>
public sealed record BubbleContentInfo(int Index, int ItemConfigId, int Count);

/// <summary>A bubble, as the server has it, and where it floats.</summary>
public sealed record BubbleInfo(string BubbleId, BubbleType BubbleType, Vector3 Pos)
{
    public List<BubbleContentInfo> BubbleContentInfos { get; init; } = [];
    public int HealingPower { get; init; }
}
