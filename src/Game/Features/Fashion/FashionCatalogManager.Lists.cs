/*
 * Builds the catalogue's lists from the config tables and narrows them by quality, collection and
 * name. The filling methods clear a dictionary and refill it; the other methods read the
 * dictionaries or the tables and apply the current filters. GetQuiltyList fills RoleDic when it is
 * empty, but ElfDic and llClothItemDic need GetElfAllList and GetAllClothItem to run first, or
 * their lookups and searches find nothing. Series are judged by the collected ids, single pieces
 * by what the player owns.
 */
namespace Vantry.Game;

// The lists of the catalogue, filtered by quality, by collection and by name.
public partial class FashionCatalogManager
{
    /// <summary>The series for the player's figure: all of them, and by the quality of their first suits.</summary>
    public Dictionary<string, List<DRClothbookSeries>> RoleDic { get; } = [];

    /// <summary>The highest elf of each chain that has dresses: all of them, and by quality.</summary>
    public Dictionary<string, List<DRElfConfig>> ElfDic { get; } = [];
    /// <summary>
    /// The same elves as in ElfDic, by chain id. GetElfAllList fills both in one pass, so they stay
    /// in step.
    /// </summary>
    public Dictionary<int, DRElfConfig> KeyDic { get; } = [];

    /// <summary>Single pieces by their type, and by their suit.</summary>
    public Dictionary<int, List<int>> llClothItemDic { get; } = [];
    public Dictionary<int, List<int>> Int_ClothItemDic { get; } = [];

    /// <summary>
    /// FindAll makes a new list on each call, so a caller can change the result without touching
    /// the table.
    /// </summary>
    public static List<DRClothbookSeries> GetHandBookSeris(ClothbookType type) =>
        Tables.DTClothbookSeries.DataList.FindAll(row => row.HandbookType == type);

    public void GetAllRoleDic()
    {
        RoleDic.Clear();
        foreach (var series in GetHandBookSeris(ClothbookType.Role))
        {
            Add(RoleDic, All, series);
            // The first suit stands for the quality of the whole series. A series that is empty,
            // or whose first suit has no row, appears under All only.
            if (series.ClothID.Count > 0 && Tables.DTClothSuit.GetOrDefault(series.ClothID[0]) is { } first)
            {
                Add(RoleDic, first.Quality.ToString(), series);
            }
        }
    }

    /// <summary>
    /// The table has a row per dress, so a chain can come up several times. ListHighestElves skips
    /// repeats: chains 5, 5 and 7 give two elves, if both chains have any. It also clears both
    /// dictionaries first.
    /// </summary>
    public void GetElfAllList() =>
        ElfDressManager.ListHighestElves(
            ElfDic,
            KeyDic,
            Tables.DTElfCloth.DataList.Where(static row => row.ClothbookShow).Select(static row => row.ElfChainID)
        );

    public void GetAllClothItem()
    {
        // Add appends to existing lists, so without this a second call would list each piece
        // twice.
        llClothItemDic.Clear();
        Tables.DTClothItem.DataList.ForEach(row => Add(llClothItemDic, row.ClothType, row.ItemID));
    }

    /// <summary>
    /// Returns the stored list itself if the type is known, so copy it before changing it, as
    /// GetClothTypeList_Series does.
    /// </summary>
    public List<int> GetAllClothItem(int partType) => llClothItemDic.GetValueOrDefault(partType, []);

    public void GetInt_ClothItem()
    {
        Int_ClothItemDic.Clear();
        Tables.DTClothItem.DataList.ForEach(row => Add(Int_ClothItemDic, row.SuitID, row.ItemID));
    }

    /// <summary>
    /// A chain may have several dresses; this gives the first in the order of the table, or null if
    /// there is none.
    /// </summary>
    public static DRElfCloth? GetElfCloth(int chainId) => Tables.DTElfCloth.DataList.Find(row => row.ElfChainID == chainId);

    /// <summary>The filtered series for the player's figure.</summary>
    public List<DRClothbookSeries> GetQuiltyList()
    {
        if (RoleDic.Count == 0)
        {
            GetAllRoleDic();
        }

        // Filter returns its argument when no collection filter is set, so a copy is passed to
        // keep callers away from the list in RoleDic.
        return Filter([.. RoleDic.GetValueOrDefault(CurrentQuality, [])], CurrentRoleIsCollect);
    }

    /// <summary>The filtered series for elves.</summary>
    public List<DRClothbookSeries> GetElfList() => Filter(GetHandBookSeris(ClothbookType.Elf), CurrentElfIsCollect);

    /// <summary>The series of which the player has at least one entry.</summary>
    public List<DRClothbookSeries> GetIsCollect(List<DRClothbookSeries> series) =>
        series.FindAll(each => each.ClothID.Exists(CollectedIds.Contains));

    /// <summary>The series of which the player lacks at least one entry.</summary>
    public List<DRClothbookSeries> GetUnCollect(List<DRClothbookSeries> series) =>
        series.FindAll(each => !each.ClothID.TrueForAll(CollectedIds.Contains));

    /// <summary>
    /// Filters by quality only, not by collection. The result is a copy, so a caller can sort it
    /// freely.
    /// </summary>
    public List<DRElfConfig> GetQualityElfList() => [.. ElfDic.GetValueOrDefault(CurrentQuality, [])];

    /// <summary>The filtered single pieces of a type.</summary>
    public List<int> GetClothTypeList_Series(int partType)
    {
        // Copied because the last case below hands out this very list.
        List<int> pieces = [.. GetAllClothItem(partType)];
        return CurrentRoleIsCollect switch
        {
            IsCollect => GetIsCollect_Series(pieces),
            UnCollect => GetUnCollect_Series(pieces),
            _ => pieces,
        };
    }

    public static List<int> GetIsCollect_Series(List<int> pieces) => pieces.FindAll(IsOwned);

    public static List<int> GetUnCollect_Series(List<int> pieces) => pieces.FindAll(static piece => !IsOwned(piece));

    /// <summary>
    /// Owned pieces are kept by type, so the piece's row is needed to find the right list. A piece
    /// without a row counts as not owned and therefore turns up in GetUnCollect_Series.
    /// </summary>
    public static bool IsOwned(int piece) =>
        Tables.DTClothItem.GetOrDefault(piece) is { } row
        && UserDataManager.Instance.UserCurrentHavePartTypeDicts.GetValueOrDefault(row.ClothType, []).Contains(piece);

    /// <summary>Finds series by the name of a suit or of the series.</summary>
    public List<DRClothbookSeries> SearchRole_Name(string name) =>
        Search(RoleDic.GetValueOrDefault(All, []), name, static suit => Tables.DTClothSuit.GetOrDefault(suit)?.SuitName);

    public static List<DRClothbookSeries> SearchElf_Name(string name) =>
        Search(GetHandBookSeris(ClothbookType.Elf), name, static dress => Tables.DTElfCloth.GetOrDefault(dress)?.ElfClothName);

    /// <summary>
    /// Returns ids, but compares the name found through each piece's KeyName. An empty name matches
    /// each piece that has a row with a KeyName.
    /// </summary>
    public List<int> SearchRoleSeries_Name(int partType, string name) =>
        GetAllClothItem(partType).FindAll(piece => ContainsName(Tables.DTClothItem.GetOrDefault(piece)?.KeyName, name));

    /// <summary>
    /// An empty name gives the stored list itself, not a copy; a real search gives a new list.
    /// </summary>
    public List<DRElfConfig> SearchSeriesElfList(string name)
    {
        var all = ElfDic.GetValueOrDefault(All, []);
        return string.IsNullOrEmpty(name) ? all : all.FindAll(elf => ContainsName(elf.KeyName, name));
    }

    /// <summary>How many entries of a type the player has.</summary>
    public int LefCount(ClothbookType type) =>
        type switch
        {
            ClothbookType.Role => m_HandbookRoleDressCollectedConfigIds.Count,
            ClothbookType.Elf => m_HandbookElfDressCollectedConfigIds.Count,
            _ => 0,
        };

    /// <summary>How many entries of a type the catalogue shows.</summary>
    public static int RightSum(ClothbookType type) =>
        GetHandBookSeris(type).Sum(series => series.ClothID.Count(IsShown))
        + (type == ClothbookType.Role ? Tables.DTClothItem.DataList.Count(static row => row.ClothbookShow) : 0);

    public string GetProgress(ClothbookType type) => $"{LefCount(type)}/{RightSum(type)}";

    public string GetPercentage(ClothbookType type)
    {
        int all = RightSum(type);
        // An empty catalogue gives 0 instead of a division by zero. The cast comes before the
        // division, as whole numbers would drop the fraction.
        float percent = all > 0 ? (float)LefCount(type) / all * 100 : 0;
        // Halves round up: 1 of 8 is 12.5 and gives "13", where the default rounding to even would
        // give 12. The text has no percent sign.
        return MathF.Round(percent, MidpointRounding.AwayFromZero).ToString("0", CultureInfo.InvariantCulture);
    }

    /// <summary>Whether the catalogue shows the entry before the player has it.</summary>
    public static bool IsShown(int id) =>
        Tables.GetConfigIdType(id) switch
        {
            ConfigIdType.ClothSuitId => Tables.DTClothSuit.GetOrDefault(id)?.ClothbookShow == true,
            ConfigIdType.ElfClothId => Tables.DTElfCloth.GetOrDefault(id)?.ClothbookShow == true,
            ConfigIdType.ClothItemId => Tables.DTClothItem.GetOrDefault(id)?.ClothbookShow == true,
            _ => false,
        };

    /// <summary>
    /// Follows Ctype, not the series being filtered, so Ctype must fit the series passed to
    /// GetIsCollect or GetUnCollect. Any value but LeftCloth selects the elves' ids.
    /// </summary>
    private List<int> CollectedIds =>
        Ctype == ClothType_Local.LeftCloth ? m_HandbookRoleDressCollectedConfigIds : m_HandbookElfDressCollectedConfigIds;

    /// <summary>
    /// A series matches by its own name or by that of any entry. termOf turns an entry's id into a
    /// text key, which lets suits and dresses share this search.
    /// </summary>
    private static List<DRClothbookSeries> Search(List<DRClothbookSeries> all, string name, Func<int, string?> termOf) =>
        string.IsNullOrEmpty(name)
            ? all
            : all.FindAll(series => ContainsName(series.ChainName, name) || series.ClothID.Exists(id => ContainsName(termOf(id), name)));

    /// <summary>
    /// The term is a text key, so the search runs on the text the player reads, ignoring case. A
    /// null term, from a missing row, never matches.
    /// </summary>
    private static bool ContainsName(string? term, string name) =>
        term != null && Texts.Get(term).Contains(name, StringComparison.OrdinalIgnoreCase);

    private static void Add<TKey, TValue>(Dictionary<TKey, List<TValue>> lists, TKey key, TValue value)
        where TKey : notnull
    {
        // The list is created with its first value, so no key has an empty list, and values keep
        // the order in which they were added.
        if (!lists.TryGetValue(key, out var list))
        {
            list = [];
            lists.Add(key, list);
        }

        list.Add(value);
    }

    /// <summary>
    /// The two filters overlap: a series with 1 of 3 entries collected passes both. One without
    /// entries passes neither, and shows only when no filter is set.
    /// </summary>
    private List<DRClothbookSeries> Filter(List<DRClothbookSeries> series, string filter) =>
        filter switch
        {
            IsCollect => GetIsCollect(series),
            UnCollect => GetUnCollect(series),
            _ => series,
        };
}
