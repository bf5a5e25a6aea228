/*
 * Streams one row as a JSON object into a writer that belongs to the caller; nothing here flushes
 * it. Write starts Record on the row, Record passes its columns to Value in schema order, and
 * Value calls itself for list items and Record for nested records. Values are converted by casts
 * that throw on a wrong type, and Record turns these exceptions into problems. Defaults play no
 * part, so the row must have them already.
 */
using System.Reflection;
using System.Text.Json;
using System.Text.Json.Nodes;
using Vantry.Config;

namespace Vantry.Packing;

/// <summary>
/// Writes one row whole, column by column. Enumerations may be given by name, a record by its values in a list, and a text may mention other
/// columns: "Item/{ID}".
/// </summary>
internal sealed class RowWriter(Utf8JsonWriter json, string place, JsonObject row, Problems problems, RowChecks checks)
{
    private static readonly Assembly s_Config = typeof(Schema).Assembly;

    public void Write(List<ColumnSchema> columns) => Record(row, columns, "");

    private void Record(JsonObject record, List<ColumnSchema> columns, string path)
    {
        foreach (string key in record.Select(member => member.Key).Except(columns.Select(column => column.Key)))
        {
            problems.Add($"{place}, column {path}{key}", "there is no such column.");
        }
        json.WriteStartObject();
        foreach (var column in columns)
        {
            var value = record[column.Key];
            // A missing column and a JSON null look the same here. Optional ones are left out,
            // required ones are written with the empty value of their type.
            if (value == null && column.IsOptional)
            {
                continue;
            }
            json.WritePropertyName(column.Key);
            try
            {
                // A nested record has a try of its own for its columns, so the innermost column is
                // the one reported. A scalar is converted before it is written, so after a failure
                // null can still follow the property name.
                Value(value, column.Type, column, path + column.Key);
            }
            catch (Exception error) when (error is InvalidOperationException or FormatException or ArgumentException)
            {
                problems.Add($"{place}, column {path}{column.Key}", $"{value?.ToJsonString()} is no {column.Type}.");
                json.WriteNullValue();
            }
        }
        json.WriteEndObject();
    }

    private void Value(JsonNode? value, string type, ColumnSchema column, string path)
    {
        switch (type)
        {
            case "int":
                int number = (int?)value ?? 0;
                checks.Number(place, path, column, number);
                json.WriteNumberValue(number);
                return;
            case "float":
                json.WriteNumberValue((double?)value ?? 0);
                return;
            case "bool":
                json.WriteBooleanValue((bool?)value ?? false);
                return;
            case "string":
                string text = Filled((string?)value ?? "");
                // The check comes after the placeholders are filled, so it sees the text that is
                // written.
                checks.Text(place, path, text);
                json.WriteStringValue(text);
                return;
            case "Vector2" or "Vector3":
                json.WriteStartObject();
                for (int i = 0; i < (type == "Vector2" ? 2 : 3); i++)
                {
                    // Takes the parts by position: [1, 2] as a Vector2 becomes x 1 and y 2.
                    // Without a value they are 0.
                    json.WriteNumber("xyz"[i].ToString(), (double?)value?[i] ?? 0);
                }
                json.WriteEndObject();
                return;
        }
        if (type.StartsWith("List<", StringComparison.Ordinal))
        {
            json.WriteStartArray();
            foreach (var each in value?.AsArray() ?? [])
            {
                // Drops "List<" and ">" from the type, so "List<int>" reads its items as "int".
                Value(each, type[5..^1], column, path);
            }
            json.WriteEndArray();
        }
        else if (Schema.HasRow(type))
        {
            var inner = Schema.Row(type).Columns;
            Record(value as JsonObject ?? Named(value as JsonArray, inner), inner, path + ".");
        }
        else
        {
            // A text is looked up as a member of the enumeration and written as its number. An
            // unknown name throws an ArgumentException, which Record reports.
            json.WriteNumberValue(value?.GetValueKind() == JsonValueKind.String ? (int)Enum.Parse(s_Config.GetType("Vantry.Config." + type)!, (string)value!) : (int?)value ?? 0);
        }
    }

    private static JsonObject Named(JsonArray? values, List<ColumnSchema> columns)
    {
        var record = new JsonObject();
        // Without a list the count is null, the comparison is false and the record stays empty. A
        // list longer than the columns throws an ArgumentOutOfRangeException, which Record catches
        // as an ArgumentException before the inner object is begun.
        for (int i = 0; i < values?.Count; i++)
        {
            // Cloned because a JsonNode can't have a second parent.
            record[columns[i].Key] = values[i]?.DeepClone();
        }
        return record;
    }

    // "{ID}" stands for another column of the row; "{0}" belongs to the text.
    private string Filled(string text)
    {
        // The column is looked up in the outermost row, not in the nested record. With ID 7,
        // "Item/{ID}" becomes "Item/7".
        for (int at = text.IndexOf('{'); at >= 0; at = text.IndexOf('{', at + 1))
        {
            int end = text.IndexOf('}', at);
            if (end > at && row[text[(at + 1)..end]] is JsonValue value)
            {
                text = text[..at] + (value.GetValueKind() == JsonValueKind.String ? (string)value! : value.ToString()) + text[(end + 1)..];
            }
        }
        return text;
    }
}
