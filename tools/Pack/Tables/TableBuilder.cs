/*
 * Builds the game's table files from hand-written JSON and map drawings, and checks them on the
 * way. Build goes through the tables of the schema: FillRows finds a table's source, Read and
 * Flatten unfold groups into plain rows, RowFiller completes these, and Write serializes them.
 * Checks that span tables use rows kept from that loop, and maps without a table of their own
 * follow last. Mistakes are collected in problems, so one run can show many. The order of
 * Schema.Tables matters, because Guide rows are checked against the stories that Plot leaves in
 * m_Stories.
 */
using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Nodes;
using Vantry.Config;

namespace Vantry.Packing;

/// <summary>
/// Turns the rows of content/Tables into the files that the game loads. A row names only some columns. The others come from its group, from
/// defaults.json, or are empty.
/// </summary>
internal sealed class TableBuilder(string folder, Output output, RowChecks checks, Problems problems)
{
    private const string c_OutputFolder = "Assets/GameMain/ConfigTables/";

    private static readonly JsonSerializerOptions s_JsonOptions = new() { Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping };

    /// <summary>
    /// Its members are named after a table's file or after a row type. FillRows uses the former for
    /// whole rows, RowFiller the latter for records at any depth. Without a readable object there
    /// are no defaults.
    /// </summary>
    private readonly JsonObject m_Defaults = RelaxedJson.Read(Path.Combine(folder, "defaults.json"), problems) as JsonObject ?? [];

    private readonly FunctionLevels m_Levels = new(problems);
    /// <summary>
    /// Empty until Plot has been built, so Plot has to come before Guide in Schema.Tables.
    /// </summary>
    private HashSet<int> m_Stories = [];

    /// <summary>Builds all tables, and returns an instance with only the constants.</summary>
    public Tables? Build()
    {
        // "defaults" and "checks" lie in the same folder but aren't tables. The set serves again
        // below, to skip the maps that the main loop has built already.
        var known = Schema.Tables.Select(table => table.File).Append("defaults").Append("checks").ToHashSet();
        foreach (
            string file in Directory.EnumerateFiles(folder, "*.json").Where(file => !known.Contains(Path.GetFileNameWithoutExtension(file)))
        )
        {
            problems.Add(Path.GetFileName(file), "there is no such table.");
        }

        foreach (string table in m_Defaults.Select(table => table.Key).Where(table => !known.Contains(table) && !Schema.HasRow(table)))
        {
            problems.Add($"defaults.json:{table}", "there is no such table.");
        }

        Tables? constants = null;
        HashSet<string> stageMaps = [];
        List<JsonObject> entrances = [];
        List<JsonObject> functions = [];
        foreach (var table in Schema.Tables)
        {
            // The count before this table tells whether it added problems of its own. The
            // constants are loaded only if it added none; otherwise Build returns null.
            int before = problems.All.Count;
            var rows = FillRows(table, table.File);
            byte[] json = Write($"Json/{table.File}.json", rows);
            if (table.File == "Plot")
            {
                m_Stories = [.. rows.Select(row => (int)row["StoryID"]!)];
            }

            // A table without a source file has no rows, so a missing table of this kind is
            // reported here too.
            if (table.Kind == "one" && rows.Count != 1)
            {
                problems.Add(table.File + ".json", "exactly one row is needed.");
            }
            else if (table.File == "GlobalConstant" && problems.All.Count == before)
            {
                constants = new Tables();
                constants.LoadAlone(table.File, json);
            }
            else if (table.File == "TaskDef")
            {
                CheckTasks(rows);
            }
            else if (table.File == "EntranceList")
            {
                entrances = rows;
            }
            else if (table.File == "FunctionUnlock")
            {
                functions = rows;
            }
            else if (table.File == "StageList")
            {
                stageMaps = [.. rows.Select(row => (string)row["StageMap"]!)];
            }
        }

        // Waits until the loop is over because it compares two tables, which may come in either
        // order.
        CheckEntrances(entrances, functions);

        // The layouts of maps that aren't in a table.
        var map = Schema.Tables.First(table => table.Row == "DRMap");
        var stageMap = Schema.Tables.First(table => table.Row == "DRStageMap");
        foreach (
            string name in Directory
                .EnumerateFiles(Path.Combine(folder, "Maps"), "*.txt")
                .Select(file => Path.GetFileNameWithoutExtension(file))
                .Where(name => !known.Contains(name))
        )
        {
            // The name picks the drawing, while the table lends its schema, defaults and checks.
            // Maps that StageList mentions are read as stage maps, others as plain maps.
            Write($"OtherMapData/Json/{name}.json", FillRows(stageMaps.Contains(name) ? stageMap : map, name));
        }

        return constants;
    }

    private void CheckTasks(List<JsonObject> tasks)
    {
        foreach (var task in tasks)
        {
            // A task without a condition gives null through the whole chain and is passed over.
            var kind = (Condition?)(int?)task["TaskCondition"]?["Condition"];
            if (kind != null && !TaskRules.CanCount(kind.Value))
            {
                problems.Add($"TaskDef.json:{task["ID"]}:TaskCondition", $"nobody counts {kind}.");
            }
        }
    }

    // What needs no code of its own would otherwise stay closed without a word.
    private void CheckEntrances(List<JsonObject> entrances, List<JsonObject> functions)
    {
        foreach (var entrance in entrances.Where(row => (int)row["FormData"]! != 0))
        {
            int id = (int)entrance["ID"]!;
            // Both columns must match: an entrance with ID 12 needs a function row whose ID and
            // EntranceId are both 12.
            if (!functions.Exists(row => (int)row["ID"]! == id && (int)row["EntranceId"]! == id))
            {
                problems.Add(
                    $"EntranceList.json:{(GameFunctionType)id}",
                    "a row of FunctionUnlock.json with this ID and EntranceId is needed to open it."
                );
            }
        }
    }

    /// <summary>
    /// Returns the bytes as well, so that Build loads the constants from exactly what was written.
    /// </summary>
    private byte[] Write(string path, List<JsonObject> rows)
    {
        byte[] json = JsonSerializer.SerializeToUtf8Bytes(rows, s_JsonOptions);
        output.Write(c_OutputFolder + path, json);
        return json;
    }

    /// <summary>
    /// Finds the source of a table: a folder of files for Guide and Timeline, otherwise a map
    /// drawing, otherwise a JSON file. A drawing wins over a JSON file of the same name, and
    /// without either there are no rows.
    /// </summary>
    private List<JsonObject> FillRows(TableSchema table, string name)
    {
        string file = Path.Combine(folder, name + ".json");
        string map = Path.Combine(folder, "Maps", name + ".txt");
        if (name is "Guide" or "Timeline")
        {
            // Guides and timelines have folders of their own, because they are long.
            string own = Path.Combine(folder, $"../{name}s");
            // Sorted because the file system promises no order, and the order of the files decides
            // that of the rows.
            string[] files = Directory.Exists(own) ? [.. Directory.EnumerateFiles(own, "*.json").Order()] : [];
            var rows = FillRows(table, name + "s", files.SelectMany(Read));
            return name == "Guide" ? GuideCheck.Run(rows, m_Stories, problems) : rows;
        }

        return File.Exists(map) ? FillRows(table, Path.GetFileName(map), MapDrawing.ReadRows(map, problems))
            : File.Exists(file) ? FillRows(table, Path.GetFileName(file), Read(file))
            : [];
    }

    private List<JsonObject> FillRows(TableSchema table, string file, IEnumerable<JsonObject> rows)
    {
        var schema = Schema.Row(table.Row);
        // Each inner array is one key that must be unique. With the keys A and B, "union" gives
        // one key of both together, "index" gives two separate ones, "one" needs none, and other
        // kinds use the first column.
        string[][] keys = table.Kind switch
        {
            "one" => [],
            "union" => [table.Keys],
            "index" => [.. table.Keys.Select(key => new[] { key })],
            _ =>
            [
                [schema.Columns[0].Key],
            ],
        };
        var defaults = m_Defaults[table.File]?.AsObject() ?? [];
        HashSet<string> taken = [];
        List<JsonObject> filled = [];
        foreach (var row in rows)
        {
            // Defaults go in before the choices are resolved, so a choice can depend on a
            // defaulted column or be a default itself. A column that the row sets to null counts
            // as present and isn't replaced here. The clone is needed because the same default
            // goes into many rows.
            foreach (var (column, value) in defaults.Where(column => !row.ContainsKey(column.Key)))
            {
                row[column] = value?.DeepClone();
            }

            // The row's name in code isn't one of its columns.
            row.Remove("called");
            m_Levels.ApplyLevels(table.File, row);
            ResolveChoices(row);
            // Names the row by its key, as in "TaskDef.json:12", or by its position from 1, as in
            // "TaskDef.json:#3", if it lacks the first key column.
            string place = $"{file}:{(keys.Length > 0 && row.ContainsKey(keys[0][0]) ? JoinValues(row, keys[0]) : $"#{filled.Count + 1}")}";
            var whole = new RowFiller(place, row, m_Defaults, checks, problems).Fill(schema);
            foreach (string[] key in keys.Concat(checks.UniqueColumns(table.File)))
            {
                string columns = string.Join(',', key);
                // Compares completed rows, so an enumeration's name and its number count as equal.
                // The column names are part of the entry, so that "ID:7" and "EntranceId:7" don't
                // collide.
                if (!taken.Add($"{columns}:{JoinValues(whole, key)}"))
                {
                    problems.Add($"{place}:{columns}", $"another row has {JoinValues(whole, key)} already.");
                }
            }

            checks.AddRow(table.File, whole[schema.Columns[0].Key]);
            checks.CheckLevel(table.File, place, whole);
            checks.CheckNeededColumns(table.File, place, whole);
            filled.Add(whole);
        }

        return filled;
    }

    // Replaces { "by": "Level", "1": 5, "2": 15 } by the value for the row's level.
    private static void ResolveChoices(JsonObject row)
    {
        // Goes through a copy, because the row is changed in the loop.
        foreach (var (column, value) in row.ToArray())
        {
            if (value is JsonObject choices && choices["by"] is { } other)
            {
                // In the example above, a row with Level 2 gets 15. With Level 3 there is no such
                // member, so the column becomes null and RowFiller treats it as missing.
                row[column] = choices[$"{row[(string)other!]}"]?.DeepClone();
            }
        }
    }

    private List<JsonObject> Read(string file)
    {
        List<JsonObject> rows = [];
        if (RelaxedJson.Read(file, problems) is { } list)
        {
            // Starts with nothing shared; Flatten adds the shared columns as it goes down into
            // groups.
            Flatten(list, [], rows, Path.GetFileName(file));
        }

        return rows;
    }

    // Replaces { "with": { shared columns }, "rows": [ ... ] } by its rows.
    private void Flatten(JsonNode? list, JsonObject shared, List<JsonObject> rows, string file)
    {
        if (list is not JsonArray)
        {
            problems.Add(file, $"a list of rows is needed, not {list?.ToJsonString()}.");
        }

        foreach (var each in list as JsonArray ?? [])
        {
            if (each is not JsonObject row)
            {
                problems.Add(file, $"a row is needed, not {each?.ToJsonString()}.");
                continue;
            }

            bool isGroup = row.ContainsKey("rows");
            foreach (string odd in isGroup ? row.Select(member => member.Key).Except(["with", "rows"]) : [])
            {
                problems.Add($"{file}:{odd}", "belongs into \"with\".");
            }

            // Starts from a copy of the shared columns, so that later changes to one row don't
            // reach its neighbours. What is written closer to the row wins: its own columns over
            // its group's, and an inner group's over an outer one's.
            var whole = (JsonObject)shared.DeepClone();
            foreach (var (column, value) in isGroup ? row["with"] as JsonObject ?? [] : row)
            {
                whole[column] = value?.DeepClone();
            }

            if (isGroup)
            {
                // Groups can contain groups. The columns gathered so far become the shared ones of
                // the next level.
                Flatten(row["rows"], whole, rows, file);
            }
            else
            {
                rows.Add(whole);
            }
        }
    }

    /// <summary>
    /// A missing column gives an empty part: 3 and null become "3,".
    /// </summary>
    private static string JoinValues(JsonObject row, string[] columns) => string.Join(',', columns.Select(column => row[column]));
}
