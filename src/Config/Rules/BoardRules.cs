namespace Vantry.Config;

/// <summary>Where an item is.</summary>
public static class ItemLocation
{
    public const int OnLand = 1;

    /// <summary>In a bubble, until there is room for it.</summary>
    public const int Waiting = 4;
    public const int OnDeadLand = 6;

    /// <summary>A ruin that has to be repaired first.</summary>
    public const int ToBeRepaired = 7;
}

/// <summary>Whether an item that moves has found a place.</summary>
public static class ItemPlacement
{
    public const int Placed = 1;
    public const int InBubble = 2;
}

public static class TileState
{
    public const uint Living = 1;
    public const uint Dead = 2;
}
