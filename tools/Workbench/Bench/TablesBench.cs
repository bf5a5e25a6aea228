using System.Diagnostics;
using System.Text.Json;
using System.Text.Json.Nodes;
using Vantry.Config;

namespace Vantry.Workbench;

/// <summary>Measures the loading of all tables, with the largest number of items that is planned.</summary>
internal static class TablesBench
{
    public static void Run(long _)
    {
        string folder = Path.Combine(ContentFolder.Path, "Assets/GameMain/ConfigTables/Json");
        var files = Tables.Files.ToDictionary(
            file => file,
            file => (ReadOnlyMemory<byte>)File.ReadAllBytes(Path.Combine(folder, file + ".json"))
        );
        files["ItemDef"] = ExtendTable(files["ItemDef"], 5000);
        long start = Stopwatch.GetTimestamp();
        var tables = new Tables(file => files[file]);
        BenchCommand.Print(
            "all tables",
            $"{Stopwatch.GetElapsedTime(start).TotalMilliseconds:0} ms with {tables.DTItemDef.Count} kinds of items, budget 300"
        );
    }

    private static byte[] ExtendTable(ReadOnlyMemory<byte> table, int count)
    {
        var rows = JsonNode.Parse(table.Span)!.AsArray();
        for (int i = 0; rows.Count < count; i++)
        {
            var copy = rows[i]!.DeepClone();
            copy["ID"] = 1_000_000 + i;
            rows.Add(copy);
        }

        return JsonSerializer.SerializeToUtf8Bytes(rows);
    }
}
