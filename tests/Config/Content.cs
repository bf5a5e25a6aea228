using System.Text;
using System.Text.Json.Nodes;
using Vantry.Config;

namespace Vantry.Tests.Config;

/// <summary>The packed tables of the game, and small tables for single tests.</summary>
internal static class Content
{
    private static readonly Lazy<Tables> s_Tables = new(() =>
    {
        ConfigDataManager.Instance.ClearConfigData();
        var tables = new Tables(Files(), ConfigDataManager.Instance.FetchConfigData);
        ConfigEnv.Tables = () => tables;
        ConfigDataManager.Instance.UpdateConfigData(tables);
        return tables;
    });

    private static readonly Lazy<Dictionary<string, string>> s_English = new(static () =>
        File.ReadLines(Path.Combine(ContentFolder.Path, "Texts/en.tsv"))
            .Select(static line => line.Split('\t'))
            .ToDictionary(static line => line[0], static line => line[1])
    );

    public static Tables Tables => s_Tables.Value;

    public static Func<string, ReadOnlyMemory<byte>> Files() =>
        file => File.ReadAllBytes(Path.Combine(ContentFolder.Path, $"Assets/GameMain/ConfigTables/Json/{file}.json"));

    /// <summary>The English text of a term.</summary>
    public static string English(string term) => s_English.Value[term];

    /// <summary>A row with these columns. All others are empty.</summary>
    public static JsonObject Row(string name, params IEnumerable<(string Column, JsonNode? Value)> columns)
    {
        var row = new JsonObject();
        foreach (var column in Schema.Row(name).Columns.Where(column => !column.IsOptional))
        {
            row[column.Key] = column.Type.StartsWith("List", StringComparison.Ordinal) ? new JsonArray() : Value(column.Type);
        }

        foreach (var (column, value) in columns)
        {
            row[column] = value;
        }

        return row;
    }

    /// <summary>A row in which all columns have a value, and no list is empty.</summary>
    public static JsonObject FullRow(string name) =>
        new(Schema.Row(name).Columns.Select(column => KeyValuePair.Create<string, JsonNode?>(column.Key, Value(column.Type))));

    /// <summary>Tables that have only these rows.</summary>
    public static Tables CreateTables(ConfigDataManager manager, params (string File, JsonObject Row)[] rows)
    {
        var constants = Row("DRGlobalConstant");
        var tables = new Tables(
            file =>
                Encoding.UTF8.GetBytes(
                    file == "GlobalConstant"
                        ? $"[{constants.ToJsonString()}]"
                        : $"[{string.Join(',', rows.Where(row => row.File == file).Select(row => row.Row.ToJsonString()))}]"
                ),
            manager.FetchConfigData
        );
        manager.UpdateConfigData(tables);
        return tables;
    }

    private static JsonNode Value(string type) =>
        type switch
        {
            "string" => "",
            "bool" => false,
            "Vector2" or "Vector3" => new JsonObject
            {
                ["x"] = 0,
                ["y"] = 0,
                ["z"] = 0,
            },
            _ when type.StartsWith("List", StringComparison.Ordinal) => new JsonArray(Value(type[5..^1])),
            _ when Schema.HasRow(type) => FullRow(type),
            _ => 0,
        };
}
