using System.Text.Json;
using System.Text.Json.Nodes;
using Vantry.Config;

namespace Vantry.Packing;

/// <summary>
/// Turns the sparse rows of content/Tables into the files that the game loads. A row says only what matters; the rest comes from the group that it
/// stands in, from defaults.json, and from nothing.
/// </summary>
internal sealed class TableBuilder(string folder, Problems problems)
{
    public const string Output = "Assets/GameMain/ConfigTables/";

    private static readonly JsonDocumentOptions s_Relaxed = new() { CommentHandling = JsonCommentHandling.Skip, AllowTrailingCommas = true };
    private static readonly JsonNodeOptions s_Node = new();

    private readonly JsonObject m_Defaults = JsonNode.Parse(File.ReadAllText(Path.Combine(folder, "defaults.json")), s_Node, s_Relaxed)!.AsObject();

    public void Build(Output output, RowChecks checks)
    {
        var known = Schema.Tables.Select(table => table.File).Append("defaults").Append("checks").ToHashSet();
        foreach (string file in Directory.EnumerateFiles(folder, "*.json").Where(file => !known.Contains(Path.GetFileNameWithoutExtension(file))))
        {
            problems.Add(Path.GetFileName(file), "there is no such table.");
        }
        foreach (var table in Schema.Tables)
        {
            output.Write($"{Output}Json/{table.File}.json", Build(table.File, table.Row, RowsOf(table), checks));
        }
        foreach (string map in Directory.EnumerateFiles(Path.Combine(folder, "Maps"), "*.txt"))
        {
            string name = Path.GetFileNameWithoutExtension(map);
            if (!known.Contains(name))
            {
                output.Write($"{Output}OtherMapData/Json/{name}.json", Build(name, "DRMap", MapDrawing.Rows(map, problems), checks));
            }
        }
    }

    private IEnumerable<JsonObject> RowsOf(TableSchema table)
    {
        string file = Path.Combine(folder, table.File + ".json"), map = Path.Combine(folder, "Maps", table.File + ".txt");
        if (File.Exists(map))
        {
            return MapDrawing.Rows(map, problems);
        }
        if (!File.Exists(file))
        {
            return [];
        }
        try
        {
            return Flat(JsonNode.Parse(File.ReadAllText(file), s_Node, s_Relaxed)!.AsArray(), []);
        }
        catch (Exception error) when (error is JsonException or InvalidOperationException)
        {
            problems.Add(table.File + ".json", error.Message);
            return [];
        }
    }

    // { "with": { shared columns }, "rows": [ ... ] } stands for its rows.
    private static IEnumerable<JsonObject> Flat(JsonArray rows, JsonObject shared)
    {
        foreach (var row in rows.Select(row => row!.AsObject()))
        {
            var whole = (JsonObject)shared.DeepClone();
            foreach (var (key, value) in row["rows"] == null ? row : row["with"]?.AsObject() ?? [])
            {
                whole[key] = value?.DeepClone();
            }
            if (row["rows"] is not JsonArray inner)
            {
                yield return whole;
                continue;
            }
            foreach (var each in Flat(inner, whole))
            {
                yield return each;
            }
        }
    }

    private byte[] Build(string file, string rowClass, IEnumerable<JsonObject> rows, RowChecks checks)
    {
        var columns = Schema.Row(rowClass).Columns;
        var defaults = m_Defaults[file]?.AsObject() ?? [];
        using var bytes = new MemoryStream();
        using (var json = new Utf8JsonWriter(bytes, new JsonWriterOptions { Encoder = System.Text.Encodings.Web.JavaScriptEncoder.UnsafeRelaxedJsonEscaping }))
        {
            json.WriteStartArray();
            foreach (var row in rows)
            {
                foreach (var (column, value) in defaults)
                {
                    if (!row.ContainsKey(column))
                    {
                        row[column] = value?.DeepClone();
                    }
                }
                string place = $"{file}, row {row[columns[0].Key]}";
                new RowWriter(json, place, row, problems, checks).Write(columns);
                checks.Row(file, row[columns[0].Key]);
            }
            json.WriteEndArray();
        }
        return bytes.ToArray();
    }
}
