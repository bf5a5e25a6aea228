namespace Vantry.Config;

/// <summary>Who can wear what.</summary>
public static class DressRules
{
    /// <summary>Kinds of clothes: face, hair, clothes, shoes, what is on the hair, what is in the hand.</summary>
    public const int Types = 6;

    /// <summary>Elves below are too small for a dress.</summary>
    public const int ElfLevel = 6;

    /// <summary>The suit in which every player begins.</summary>
    public static int FirstSuit(Tables tables) => tables.DTClothSuit.DataList.Count > 0 ? tables.DTClothSuit.DataList[0].SuitID : 0;

    public static bool Fits(DRElfCloth cloth, DRElfConfig elf) => cloth.ElfChainID == elf.KeyChain && elf.Level >= ElfLevel;

    /// <summary>An outfit as it can be worn: a kind that can't be taken off keeps what it had.</summary>
    /// <param name="worn">What is worn now, by its kind.</param>
    /// <param name="asked">A piece for each kind; 0 for none.</param>
    public static int[] Outfit(Tables tables, IReadOnlyDictionary<int, int> worn, IReadOnlyList<int> asked) => [.. asked.Select((piece, i) =>
        piece == 0 && tables.DTClothType.GetOrDefault(i + 1) is { TakeOffEnable: false } ? worn.GetValueOrDefault(i + 1) : piece)];

    /// <summary>What an entry of the catalogue pays, once.</summary>
    public static (int Points, int Diamonds) WorthOf(Tables tables, int id) => tables.GetConfigIdType(id) switch
    {
        ConfigIdType.ClothItemId when tables.DTClothItem.GetOrDefault(id) is { } row => (row.ClothbookPoint, row.ClothbookDiamond),
        ConfigIdType.ClothSuitId when tables.DTClothSuit.GetOrDefault(id) is { } row => (row.ClothbookPoint, row.ClothbookDiamond),
        ConfigIdType.ElfClothId when tables.DTElfCloth.GetOrDefault(id) is { } row => (row.ClothbookPoint, row.ClothbookDiamond),
        _ => (0, 0)
    };
}
