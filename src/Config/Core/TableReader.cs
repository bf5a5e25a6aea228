using System.Text.Json;

namespace Vantry.Config;

/// <summary>Reads the file of a table, an array of objects.</summary>
internal static class TableReader
{
    private static readonly JsonReaderOptions s_Options = new() { CommentHandling = JsonCommentHandling.Skip, AllowTrailingCommas = true };

    /// <summary>Calls the function with each row as soon as it is read.</summary>
    public static void Read<TRow>(string file, ReadOnlyMemory<byte> json, Action<TRow> onRow)
        where TRow : IRecord<TRow>
    {
        var reader = new Utf8JsonReader(json.Span, s_Options);
        int row = 0;
        try
        {
            if (!reader.Read() || reader.TokenType != JsonTokenType.StartArray)
            {
                throw new ConfigException("a list of rows is needed.");
            }

            while (reader.Read() && reader.TokenType != JsonTokenType.EndArray)
            {
                row++;
                var record = new RecordReader(reader);
                try
                {
                    onRow(TRow.Deserialize(ref record));
                }
                catch (ConfigException error)
                {
                    error.Row = $"{row} ({FirstValue(reader)})";
                    error.PrependColumn(record.Column);
                    throw;
                }

                reader = record.Position;
            }

            // Throws if anything follows the list, because rows there would be ignored.
            reader.Read();
        }
        catch (ConfigException error)
        {
            error.File = file;
            throw;
        }
        catch (JsonException error)
        {
            throw new ConfigException(error.Message, file, row > 0 ? $"{row}" : "");
        }
    }

    // Messages name a row by the value of its first column.
    private static string FirstValue(Utf8JsonReader row)
    {
        if (row.TokenType != JsonTokenType.StartObject || !row.Read() || row.TokenType != JsonTokenType.PropertyName)
        {
            return "no columns";
        }

        string name = System.Text.Encoding.UTF8.GetString(row.ValueSpan);
        return row.Read() ? $"{name} {System.Text.Encoding.UTF8.GetString(row.ValueSpan)}" : name;
    }
}
