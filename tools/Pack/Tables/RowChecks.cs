using System.Globalization;
using System.Text.Json;
using System.Text.Json.Nodes;
using Vantry.Config;

namespace Vantry.Packing;

/// <summary>
/// Remembers what rows point to while they are written, and tells afterwards what isn't there: rows of other tables, things, terms, pictures.
/// Columns whose names don't tell what they hold are listed in checks.json.
/// </summary>
internal sealed class RowChecks
{
    private readonly HashSet<(string Table, string Key)> m_Rows = [];
    private readonly List<(string Place, string Column, string Table, int Id)> m_References = [];
    private readonly List<(string Place, string Column, int Id)> m_Things = [];
    private readonly List<(string Place, string Column, string Term)> m_Terms = [];
    private readonly List<(string Place, string Column, string Name)> m_Pictures = [];
    private readonly Dictionary<string, string> m_PictureColumns = [];
    private readonly HashSet<string> m_ThingColumns, m_TermColumns;
    private readonly Problems m_Problems;

    public RowChecks(string folder, Problems problems)
    {
        m_Problems = problems;
        var lists = JsonNode.Parse(File.ReadAllText(Path.Combine(folder, "checks.json")), null, new JsonDocumentOptions { CommentHandling = JsonCommentHandling.Skip, AllowTrailingCommas = true })!;
        m_ThingColumns = [.. lists["things"]!.AsArray().Select(column => (string)column!)];
        m_TermColumns = [.. lists["terms"]!.AsArray().Select(column => (string)column!)];
        foreach (var (column, pattern) in lists["pictures"]!.AsObject())
        {
            m_PictureColumns.Add(column, (string)pattern!);
        }
    }

    public void Row(string table, JsonNode? key) => m_Rows.Add((table, Number(key)));

    public void Number(string place, string path, ColumnSchema column, int value)
    {
        if (value == 0)
        {
            return;
        }
        if (column.Reference is { } table)
        {
            m_References.Add((place, path, table[2..], value));
        }
        else if (m_ThingColumns.Contains($"{TableOf(place)}.{path}") || m_ThingColumns.Contains("*." + path[(path.LastIndexOf('.') + 1)..]))
        {
            m_Things.Add((place, path, value));
        }
    }

    public void Text(string place, string path, string value)
    {
        if (value == "")
        {
            return;
        }
        string column = $"{TableOf(place)}.{path}";
        if (path.StartsWith("Key", StringComparison.Ordinal) && path != "KeyChain" || m_TermColumns.Contains(column))
        {
            m_Terms.Add((place, path, value));
        }
        else if (m_PictureColumns.TryGetValue(column, out string? pattern))
        {
            m_Pictures.Add((place, path, string.Format(CultureInfo.InvariantCulture, pattern, value)));
        }
    }

    public void Finish(Tables tables, TextBuilder texts, HashSet<string> pictures)
    {
        foreach (var (place, column, table, id) in m_References)
        {
            Need(m_Rows.Contains((table, Text(id))), place, column, $"{table} has no row {id}.");
        }
        foreach (var (place, column, id) in m_Things)
        {
            Need(m_Rows.Contains((TableOf(tables.GetConfigIdType(id)), Text(id))), place, column, $"there is no thing {id}.");
        }
        foreach (var (place, column, term) in m_Terms)
        {
            Need(texts.Has(term), place, column, $"there is no text '{term}'.");
        }
        foreach (var (place, column, name) in m_Pictures)
        {
            Need(pictures.Contains(name), place, column, $"there is no picture '{name}'.");
        }
    }

    private void Need(bool isFulfilled, string place, string column, string message)
    {
        if (!isFulfilled)
        {
            m_Problems.Add($"{place}, column {column}", message);
        }
    }

    private static string TableOf(ConfigIdType type) => type switch
    {
        ConfigIdType.CurrencyId => "ItemCurrencyDef",
        ConfigIdType.ElfId => "ElfConfig",
        ConfigIdType.ItemId => "ItemDef",
        ConfigIdType.RewardGroupId => "RewardGroup",
        ConfigIdType.UserPersonalityId => "UserPersonality",
        ConfigIdType.FlyItemId => "FlyItemDef",
        ConfigIdType.HomeItemId => "HomeItemDef",
        ConfigIdType.ClothItemId => "ClothItem",
        ConfigIdType.ElfClothId => "ElfCloth",
        ConfigIdType.StageItemId => "StageItemDef",
        ConfigIdType.ClothSuitId => "ClothSuit",
        ConfigIdType.EmojiId => "Emoji",
        ConfigIdType.PostCardIDRange => "Postcard",
        ConfigIdType.InnItemId => "InnItemDef",
        _ => ""
    };

    private static string TableOf(string place) => place[..place.IndexOf(',')];

    private static string Text(int number) => number.ToString(CultureInfo.InvariantCulture);

    private static string Number(JsonNode? key) => key?.ToString() ?? "0";
}
