using System.Text.Json;
using System.Text.Json.Nodes;

namespace Vantry.Packing;

/// <summary>Reads JSON with comments and trailing commas.</summary>
internal static class RelaxedJson
{
    private static readonly JsonDocumentOptions s_Options = new()
    {
        CommentHandling = JsonCommentHandling.Skip,
        AllowTrailingCommas = true,
        AllowDuplicateProperties = false,
    };

    /// <summary>Reads a file. If it isn't valid JSON, it reports a problem and returns null.</summary>
    public static JsonNode? Read(string file, Problems problems)
    {
        try
        {
            return JsonNode.Parse(File.ReadAllText(file), null, s_Options);
        }
        catch (JsonException error)
        {
            // The message ends with a line number that counts from 0, so it is replaced.
            string message = error.Message;
            int end = message.IndexOf(" LineNumber:", StringComparison.Ordinal);
            problems.Add(
                error.LineNumber is { } line ? $"{Path.GetFileName(file)}:line {line + 1}" : Path.GetFileName(file),
                end < 0 ? message : message[..end]
            );
            return null;
        }
    }
}
