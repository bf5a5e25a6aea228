/*
 * Finds what testers can give: it suggests names of categories and home item types, then collects
 * the matching rows of the config tables with the player's numbers. UpdateList refills
 * dropItemeModels, and GetSearchList refills listPar from one of those names. Both lists are
 * changed in place, so views that show them must take the new count afterwards. GetTimeStamp is
 * separate and serves the setting of the clock.
 */
namespace Vantry.Game;

/// <summary>An item that testers can give, and how many the player has.</summary>
public sealed record ItemParam(string Name, int Num, int ConfigId, int Level);

public partial class GMManager
{
    /// <summary>
    /// The lowest value of a category that is suggested for an empty field; HuoBi is let through
    /// whatever its value.
    /// </summary>
    private const int c_FirstCategory = 999;

    /// <summary>The results of the last search.</summary>
    public List<ItemParam> listPar { get; } = [];

    /// <summary>The selected result; 0 for none.</summary>
    public int CurrentConfigId { get; set; }

    /// <summary>The suggested names for the text that was typed.</summary>
    public List<string> dropItemeModels { get; } = [];

    /// <summary>Suggests all categories, currencies first.</summary>
    public void UpdateList()
    {
        dropItemeModels.Clear();
        dropItemeModels.AddRange(
            Enum.GetValues<Categories>()
                .Distinct()
                .Where(static category => category == Categories.HuoBi || (int)category >= c_FirstCategory)
                .Select(static category => category.ToString())
        );
    }

    /// <summary>Suggests the categories and types of home items whose names contain a text.</summary>
    public void UpdateList(string? typed)
    {
        dropItemeModels.Clear();
        // Union puts categories before home item types and lists a name that occurs in both only
        // once.
        dropItemeModels.AddRange(
            GetMatchingEnumNames<Categories>(typed)
                .Union(GetMatchingEnumNames<HomeItemType>(typed))
                .Where(static name => name != nameof(Categories.None) && !name.Contains("Param", StringComparison.Ordinal))
        );
    }

    /// <summary>
    /// Distinct drops values that occur twice because two enum names share them. Case is ignored,
    /// so "huo" finds "HuoBi"; null or empty input matches every name.
    /// </summary>
    public static List<string> GetMatchingEnumNames<T>(string? input)
        where T : struct, Enum =>
        [
            .. Enum.GetValues<T>()
                .Distinct()
                .Select(static value => value.ToString())
                .Where(name => string.IsNullOrEmpty(input) || name.Contains(input, StringComparison.OrdinalIgnoreCase)),
        ];

    /// <summary>Searches for all items of a category, or of a type of home items, with the numbers that the player has.</summary>
    public void GetSearchList(string? value)
    {
        // Returns before the list is cleared, so an empty text keeps the previous results.
        if (string.IsNullOrEmpty(value))
        {
            return;
        }

        listPar.Clear();
        // IsDefined compares whole names and respects case: "HuoBi" is found, "huobi" or a number
        // as text is not. This also means that Enum.Parse below cannot fail.
        bool isCategory = Enum.IsDefined(typeof(Categories), value);
        bool isHomeItemType = Enum.IsDefined(typeof(HomeItemType), value);
        if (isCategory)
        {
            var category = Enum.Parse<Categories>(value);
            // Each call appends its own table's matches, so the results are ordered items, elves,
            // currencies.
            GetItemData(category);
            GetElfData(category);
            GetHuoBiData(category);
        }

        // Not an else branch: a name that exists in both enums collects the rows of both.
        if (isHomeItemType)
        {
            GetHomeItemData(Enum.Parse<HomeItemType>(value));
        }

        // The list was already cleared, so an unknown name leaves it empty.
        if (!isCategory && !isHomeItemType)
        {
            TipsForm.ShowMessage(Texts.Get("Tips/GM/NoDefined"));
        }
    }

    /// <summary>Converts a time such as "2026-12-22 08:30:00" to seconds since 1970; 0 for any other text.</summary>
    public static double GetTimeStamp(string dateTimeString)
    {
        // The whole text must fit the pattern, so a time without seconds or with a space around it
        // gives 0. No time zone is applied while parsing.
        if (DateTime.TryParseExact(dateTimeString, "yyyy-MM-dd HH:mm:ss", CultureInfo.InvariantCulture, DateTimeStyles.None, out var time))
        {
            return TimeUtility.ToEpochSeconds(time);
        }

        Log.Info("日期时间字符串格式不正确。");
        return 0;
    }

    private static Tables Tables => GameEntry.ConfigTable.Tables;

    /// <summary>
    /// A row can belong to several categories and is found under each of them.
    /// </summary>
    private void GetItemData(Categories cate) =>
        listPar.AddRange(
            Tables
                .DTItemDef.DataList.Where(row => row.Categories.Contains(cate))
                .Select(static row => new ItemParam(row.Name, ItemMgr.Instance.GetItemCount(row.ID), row.ID, row.Level))
        );

    private void GetElfData(Categories cate) =>
        listPar.AddRange(
            Tables
                .DTElfConfig.DataList.Where(row => row.Categories.Contains(cate))
                .Select(static row => new ItemParam(row.Name, ElfMgr.Instance.GetElfsCount(row), row.ID, row.Level))
        );

    /// <summary>
    /// The amount is looked up by currency type, but the result carries the row's ID, which is what
    /// the give command gets. Level 0 makes the row show the plain name.
    /// </summary>
    private void GetHuoBiData(Categories cate) =>
        listPar.AddRange(
            Tables
                .DTItemCurrencyDef.DataList.Where(row => row.Categories.Contains(cate))
                .Select(static row => new ItemParam(
                    row.Name,
                    UserDataManager.Instance.GetCurrencyOrProps((int)row.CurrencyType),
                    row.ID,
                    0
                ))
        );

    /// <summary>
    /// A home item has a single type, so this compares for equality instead of searching a list.
    /// </summary>
    private void GetHomeItemData(HomeItemType cate) =>
        listPar.AddRange(
            Tables
                .DTHomeItemDef.DataList.Where(row => row.HomeItemType == cate)
                .Select(static row => new ItemParam(row.Name, GameResourceMgr.GetResourceNum(row.ID), row.ID, 0))
        );
}
