/*
 * Turns one loosely written row into a complete JSON object with its columns in the schema's
 * order. Fill starts FillRecord on the row, which calls ReadValue for its columns; ReadValue calls
 * itself for list items and FillRecord for nested records. A value of the wrong type goes to
 * problems and an empty one takes its place, so that one run can report many mistakes and the
 * result keeps its shape. Numbers and finished texts also go to checks.
 */
using System.Text.Json;
using System.Text.Json.Nodes;
using Vantry.Config;

namespace Vantry.Packing;

/// <summary>
/// Fills a row column by column. Enumerations can be written by name, a record as a list of its values, and a text can refer to other columns of the
/// row, such as "Item/{ID}".
/// </summary>
internal sealed class RowFiller(string place, JsonObject row, JsonObject defaults, RowChecks checks, Problems problems)
{
    public JsonObject Fill(RowSchema schema) => FillRecord(row, schema, "");

    private JsonObject FillRecord(JsonObject record, RowSchema schema, string path)
    {
        foreach (string key in record.Select(member => member.Key).Except(schema.Columns.Select(column => column.Key)))
        {
            problems.Add($"{place}:{path}{key}", "there is no such column.");
        }

        string owner = schema.Name.StartsWith("DR", StringComparison.Ordinal) ? schema.Name[2..] : schema.Name;
        var whole = new JsonObject();
        // These defaults are found by the record's type, so they reach nested records too. A JSON
        // null reads like a missing column here and falls back on them as well.
        var usual = defaults[schema.Name];
        foreach (var column in schema.Columns)
        {
            var value = record[column.Key] ?? usual?[column.Key];
            // An optional column without a value is left out. A required one is added even then,
            // with the empty value of its type.
            if (value != null || !column.IsOptional)
            {
                whole.Add(column.Key, ReadValue(value, column.Type, new Cell(place, path + column.Key, owner, column)));
            }
        }

        return whole;
    }

    private JsonNode? ReadValue(JsonNode? value, string type, Cell cell)
    {
        switch (type)
        {
            case "int":
                int number = ReadScalar(value, type, cell, 0);
                checks.AddNumber(cell, number);
                return number;
            case "float":
                return ReadScalar(value, type, cell, 0.0);
            case "bool":
                return ReadScalar(value, type, cell, none: false);
            case "string":
                string text = FillPlaceholders(ReadScalar(value, type, cell, ""));
                checks.AddText(cell, text);
                return text;
            case "Vector2":
                return ReadVector(value, type, "xy", cell);
            case "Vector3":
                return ReadVector(value, type, "xyz", cell);
        }

        if (type.StartsWith("List<", StringComparison.Ordinal))
        {
            // Cuts out the item type: "List<List<int>>" gives "List<int>" and then "int". All
            // items share the column's cell, so a problem names the column but not the position in
            // the list.
            return new JsonArray([.. ReadList(value, type, cell).Select(each => ReadValue(each, type[5..^1], cell))]);
        }

        if (Schema.HasRow(type))
        {
            var schema = Schema.Row(type);
            // A list may hold fewer values than the record has columns, and the rest count as
            // missing. A longer one is reported, since NameValues would find no column for the
            // surplus.
            return FillRecord(
                value as JsonObject ?? NameValues(ReadList(value, type, cell, schema.Columns.Count), schema),
                schema,
                cell.Path + "."
            );
        }

        // A name becomes the number of its enumeration member. A number is taken as it is, without
        // a test that such a member exists.
        return value?.GetValueKind() == JsonValueKind.String
            ? Enum.TryParse(typeof(Schema).Assembly.GetType("Vantry.Config." + type)!, (string?)value, out object? member)
                ? (int)member
                : ReportWrongType(value, type, cell, 0)
            : ReadScalar(value, type, cell, 0);
    }

    private T ReadScalar<T>(JsonNode? value, string type, Cell cell, T none) =>
        value == null ? none
        : value is JsonValue scalar && scalar.TryGetValue(out T? read) ? read
        : ReportWrongType(value, type, cell, none);

    private JsonArray ReadList(JsonNode? value, string type, Cell cell, int most = int.MaxValue) =>
        value == null ? []
        : value is JsonArray list && list.Count <= most ? list
        : ReportWrongType<JsonArray>(value, type, cell, []);

    private JsonObject ReadVector(JsonNode? value, string type, string parts, Cell cell)
    {
        var list = ReadList(value, type, cell);
        if (list.Count != 0 && list.Count != parts.Length)
        {
            list = ReportWrongType<JsonArray>(list, type, cell, []);
        }

        return new JsonObject(
            parts.Select(
                (part, i) => KeyValuePair.Create<string, JsonNode?>($"{part}", ReadScalar(list.ElementAtOrDefault(i), "float", cell, 0.0))
            )
        );
    }

    private T ReportWrongType<T>(JsonNode value, string type, Cell cell, T none)
    {
        problems.Add(cell.Place, $"{value.ToJsonString()} is no {type}.");
        return none;
    }

    /// <summary>
    /// The values are cloned because a JsonNode can have just one parent, and these still belong to
    /// their list.
    /// </summary>
    private static JsonObject NameValues(JsonArray values, RowSchema schema) =>
        new(values.Select((value, i) => KeyValuePair.Create(schema.Columns[i].Key, value?.DeepClone())));

    // "{ID}" refers to another column of the row, but "{0}" is a part of the text.
    private string FillPlaceholders(string text)
    {
        // Looks in the outermost row, even for a text inside a nested record. With ID 7,
        // "Item/{ID}" becomes "Item/7". Braces that name no column of the row stay, and the search
        // goes on behind them.
        for (int at = text.IndexOf('{'); at >= 0; at = text.IndexOf('{', at + 1))
        {
            int end = text.IndexOf('}', at);
            if (end > at && row[text[(at + 1)..end]] is JsonValue value)
            {
                text = text[..at] + value + text[(end + 1)..];
            }
        }

        return text;
    }
}
