using System.Globalization;
using System.Text.Json.Nodes;
using Vantry.Config;

namespace Vantry.Packing;

/// <summary>
/// Collects the references of rows while they are filled, and afterwards reports those to missing rows, items, texts, pictures and sounds. Columns whose
/// content isn't clear from their name are listed in checks.json under the class that has them.
/// </summary>
internal sealed class RowChecks
{
    private readonly HashSet<(string Table, string Key)> m_Rows = [];
    private readonly Dictionary<string, int> m_Levels = [];
    private readonly List<(Cell Cell, int Id)> m_References = [];
    private readonly List<(Cell Cell, int Id)> m_Things = [];
    private readonly List<(Cell Cell, string Name)> m_Terms = [];
    private readonly List<(Cell Cell, string Name)> m_Assets = [];
    private readonly HashSet<(string Owner, string Column)> m_ThingColumns;
    private readonly HashSet<(string Owner, string Column)> m_TermColumns;
    private readonly HashSet<(string Owner, string Column)> m_OpenColumns;
    private readonly HashSet<(string Owner, string Column)> m_NeededColumns;
    private readonly Dictionary<(string Owner, string Column), string> m_AssetColumns;
    private readonly JsonObject m_Lists;
    private readonly Problems m_Problems;
    private Tables? m_Tables;

    public RowChecks(string folder, Problems problems)
    {
        m_Problems = problems;
        m_Lists = RelaxedJson.Read(Path.Combine(folder, "checks.json"), problems) as JsonObject ?? [];
        m_ThingColumns = Columns("things");
        m_TermColumns = Columns("terms");
        m_OpenColumns = Columns("open");
        m_NeededColumns = Columns("needed");
        m_AssetColumns = (
            from owner in ChecksFor("assets")
            from column in owner.Value!.AsObject()
            select (RequireColumn(owner.Key, column.Key), column.Value)
        ).ToDictionary(each => each.Item1, each => (string)each.Value!);
    }

    /// <summary>Groups of columns whose values must be unique, in addition to the table's own keys.</summary>
    public IEnumerable<string[]> UniqueColumns(string table) =>
        ChecksFor("unique")[table] is JsonArray columns
            ?
            [
                [.. columns.Select(column => (string)column!)],
            ]
            : [];

    public void AddRow(string table, JsonNode? key) => m_Rows.Add((table, $"{key}"));

    /// <summary>Notes the level of a row. The game reads levels one by one, so none may be missing.</summary>
    public void CheckLevel(string table, string place, JsonObject row)
    {
        if (ChecksFor("levels")[table] is not JsonArray columns)
        {
            return;
        }

        string column = (string)columns[^1]!;
        string group = string.Join(',', columns.SkipLast(1).Select(each => row[(string)each!]));
        int level = (int)row[column]!;
        if (m_Levels.TryGetValue($"{table}:{group}", out int last) && level != last + 1)
        {
            m_Problems.Add($"{place}:{column}", $"after {last} comes {last + 1}, not {level}.");
        }

        m_Levels[$"{table}:{group}"] = level;
    }

    /// <summary>Reports what a row leaves out though the game can't do without.</summary>
    public void CheckNeededColumns(string table, string place, JsonObject row)
    {
        foreach (var (_, column) in m_NeededColumns.Where(each => each.Owner == table))
        {
            if (row[column] is null or JsonArray { Count: 0 } || row[column]!.ToJsonString() is "0" or "\"\"")
            {
                m_Problems.Add($"{place}:{column}", "may be neither empty nor 0.");
            }
        }
    }

    public void AddNumber(Cell cell, int value)
    {
        var column = (cell.Owner, cell.Column.Key);
        if (value == 0 || m_OpenColumns.Contains(column))
        {
            return;
        }

        if (cell.Column.Reference != null)
        {
            m_References.Add((cell, value));
        }
        else if (m_ThingColumns.Contains(column))
        {
            m_Things.Add((cell, value));
        }
    }

    public void AddText(Cell cell, string value)
    {
        var column = (cell.Owner, cell.Column.Key);
        if (value == "" || m_OpenColumns.Contains(column))
        {
            return;
        }

        if (cell.Column.Key.StartsWith("Key", StringComparison.Ordinal) || m_TermColumns.Contains(column))
        {
            m_Terms.Add((cell, value));
        }
        else if (m_AssetColumns.TryGetValue(column, out string? pattern))
        {
            m_Assets.Add((cell, string.Format(CultureInfo.InvariantCulture, pattern, value)));
        }
    }

    /// <summary>Checks all references. The tables tell the kind of an id; they are null if the constants themselves are invalid.</summary>
    public void CheckReferences(Tables? tables, TextBuilder texts, IReadOnlySet<string> assets)
    {
        foreach (string file in (m_Lists["filled"] as JsonArray ?? []).Select(file => (string)file!))
        {
            string name = Path.GetFileNameWithoutExtension(file);
            if (!(file.EndsWith(".tsv", StringComparison.Ordinal) ? texts.HasCategory(name) : m_Rows.Any(row => row.Table == name)))
            {
                m_Problems.Add(file, "at least one row is needed.");
            }
        }

        foreach (var (cell, id) in m_References)
        {
            string table = cell.Column.Reference![2..];
            ReportUnless(m_Rows.Contains((table, $"{id}")), cell, $"{table} has no row {id}.");
        }

        m_Tables = tables;
        foreach (var (cell, id) in m_Things)
        {
            ReportUnless(IsThing(id), cell, $"there is no thing {id}.");
        }

        foreach (var (cell, term) in m_Terms)
        {
            ReportUnless(texts.Has(term), cell, $"there is no text '{term}'.");
        }

        foreach (var (cell, name) in m_Assets)
        {
            ReportUnless(assets.Contains(name), cell, $"there is no '{name}'.");
        }
    }

    /// <summary>Whether an id is an item of any kind. Only valid after the tables are finished.</summary>
    public bool IsThing(int id)
    {
        if (m_Tables == null)
        {
            return true;
        }

        var kind = m_Tables.GetConfigIdType(id);
        return kind == ConfigIdType.RoleId || HasRow(TableOf(kind), $"{id}");
    }

    public bool HasRow(string table, string key) => m_Rows.Contains((table, key));

    private void ReportUnless(bool isFulfilled, Cell cell, string message)
    {
        if (!isFulfilled)
        {
            m_Problems.Add(cell.Place, message);
        }
    }

    private JsonObject ChecksFor(string name) => m_Lists[name] as JsonObject ?? [];

    private HashSet<(string, string)> Columns(string list) =>
        [.. from owner in ChecksFor(list) from column in owner.Value!.AsArray() select RequireColumn(owner.Key, (string)column!)];

    private (string, string) RequireColumn(string owner, string column)
    {
        string row = Schema.HasRow("DR" + owner) ? "DR" + owner : owner;
        if (!Schema.HasRow(row) || !Schema.Row(row).Columns.Exists(each => each.Key == column))
        {
            m_Problems.Add($"checks.json:{owner}:{column}", "there is no such column.");
        }

        return (owner, column);
    }

    private static string TableOf(ConfigIdType type) =>
        type switch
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
            _ => "",
        };
}
