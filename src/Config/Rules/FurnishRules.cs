namespace Vantry.Config;

/// <summary>Where a thing comes from, or is put away to.</summary>
public enum ItemSource : byte
{
    None,
    /// <summary>The travelling bag.</summary>
    Backpack,
    /// <summary>The street itself. Houses that are put away wait there for another place.</summary>
    Operate,
    /// <summary>The merge map.</summary>
    Merge
}

/// <summary>How Cloudrow is furnished: what may come there, what may be moved, and where things go that are put away.</summary>
public static class FurnishRules
{
    /// <summary>How a message says that a thing stands as it was made, or the other way round. Without either, nothing changes.</summary>
    public const int Straight = 1, Flipped = 2;

    private const int c_Building = 2;

    public static bool IsBuilding(DRItemDef row) => row.BelongsTo == c_Building;

    /// <summary>It may leave the merge map: it stands on living land or waits for a place, and nobody holds it.</summary>
    public static bool IsAtHand(int location, bool isLocked, string elf) => location is HomeRules.OnStreet or HomeRules.Waiting && !isLocked && elf == "";

    /// <summary>It may be moved, turned and put away.</summary>
    public static bool IsEditable(DRItemDef row, int location, string elf) => location == HomeRules.OnStreet && !row.Unmovable && elf == "";

    public static bool HasRoom(ItemSource store, int tiles, int freeLand, bool isBagFull) => store switch
    {
        ItemSource.Merge => freeLand >= tiles,
        ItemSource.Backpack => !isBagFull,
        _ => false
    };

    /// <summary>Where a thing goes that is put away: back into the bag if it came from there, else onto the merge map, and where there is room if not.</summary>
    /// <returns>None when there is no room anywhere.</returns>
    public static ItemSource StoreFor(ItemSource origin, int tiles, int freeLand, bool isBagFull)
    {
        var (first, second) = origin == ItemSource.Backpack ? (ItemSource.Backpack, ItemSource.Merge) : (ItemSource.Merge, ItemSource.Backpack);
        return HasRoom(first, tiles, freeLand, isBagFull) ? first : HasRoom(second, tiles, freeLand, isBagFull) ? second : ItemSource.None;
    }
}
