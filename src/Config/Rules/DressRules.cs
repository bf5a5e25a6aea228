namespace Vantry.Config;

/// <summary>The rules for clothes of players and elves.</summary>
public static class DressRules
{
    /// <summary>The number of kinds of clothes: face, hair, clothes, shoes, something on the hair, and something in the hand.</summary>
    public const int TypeCount = 6;

    /// <summary>The lowest level at which elves can wear dresses.</summary>
    public const int MinElfLevel = 6;

    /// <summary>The suit that all players have at the beginning.</summary>
    public static int FirstSuit(Tables tables) => tables.DTClothSuit.DataList.Count > 0 ? tables.DTClothSuit.DataList[0].SuitID : 0;

    public static bool Fits(DRElfCloth cloth, DRElfConfig elf) => cloth.ElfChainID == elf.KeyChain && elf.Level >= MinElfLevel;

    /// <summary>The outfit that results from a request. Some kinds can't be taken off, so the piece that was worn stays.</summary>
    /// <param name="worn">The pieces that are worn now, by their kind.</param>
    /// <param name="asked">The new piece for each kind; 0 for none.</param>
    public static int[] Outfit(Tables tables, IReadOnlyDictionary<int, int> worn, IReadOnlyList<int> asked) =>
        [
            .. asked.Select(
                (piece, i) =>
                    piece == 0 && tables.DTClothType.GetOrDefault(i + 1) is { TakeOffEnable: false } ? worn.GetValueOrDefault(i + 1) : piece
            ),
        ];

    /// <summary>What an entry of the catalogue gives when it is claimed.</summary>
    public static (int Points, int Diamonds) WorthOf(Tables tables, int id) =>
        tables.GetConfigIdType(id) switch
        {
            ConfigIdType.ClothItemId when tables.DTClothItem.GetOrDefault(id) is { } row => (row.ClothbookPoint, row.ClothbookDiamond),
            ConfigIdType.ClothSuitId when tables.DTClothSuit.GetOrDefault(id) is { } row => (row.ClothbookPoint, row.ClothbookDiamond),
            ConfigIdType.ElfClothId when tables.DTElfCloth.GetOrDefault(id) is { } row => (row.ClothbookPoint, row.ClothbookDiamond),
            _ => (0, 0),
        };
}
