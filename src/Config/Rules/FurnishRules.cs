namespace Vantry.Config;

/// <summary>Where an item comes from, or where it is put away.</summary>
public enum ItemSource : byte
{
    None,

    /// <summary>The travelling bag.</summary>
    Backpack,

    /// <summary>The street itself. Houses that are put away stay there, and wait for another place.</summary>
    Operate,

    /// <summary>The island.</summary>
    Merge,
}

/// <summary>The rules for furnishing Cloudrow: which items can come there, which can be moved, and where they are put away.</summary>
public static class FurnishRules
{
    /// <summary>How a message describes the direction of an item. With any other value it stays as it is.</summary>
    public const int Straight = 1;
    public const int Flipped = 2;

    public static bool IsBuilding(DRItemDef row) => row.BelongsTo == Map.Cloudrow;

    /// <summary>Whether an item can leave the island: it is on living land or waits for a place, isn't locked, and no elf is busy with it.</summary>
    public static bool CanLeaveIsland(int location, bool isLocked, string elf) =>
        location is ItemLocation.OnLand or ItemLocation.Waiting && !isLocked && elf == "";

    /// <summary>Whether an item can be moved, turned and put away.</summary>
    public static bool IsEditable(DRItemDef row, int location, string elf) =>
        location == ItemLocation.OnLand && !row.Unmovable && elf == "";

    public static bool HasRoom(ItemSource store, int tiles, int freeLand, bool isBagFull) =>
        store switch
        {
            ItemSource.Merge => freeLand >= tiles,
            ItemSource.Backpack => !isBagFull,
            _ => false,
        };

    /// <summary>Where an item is put away: back into the bag if it came from there, otherwise onto the island. If that is full, into the other one.</summary>
    /// <returns>None if both are full.</returns>
    public static ItemSource StorageFor(ItemSource origin, int tiles, int freeLand, bool isBagFull)
    {
        bool isFromBag = origin == ItemSource.Backpack;
        var first = isFromBag ? ItemSource.Backpack : ItemSource.Merge;
        if (HasRoom(first, tiles, freeLand, isBagFull))
        {
            return first;
        }

        var second = isFromBag ? ItemSource.Merge : ItemSource.Backpack;
        return HasRoom(second, tiles, freeLand, isBagFull) ? second : ItemSource.None;
    }
}
