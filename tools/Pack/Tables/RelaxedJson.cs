using System.Text.Json;
using System.Text.Json.Nodes;

namespace Vantry.Packing;

/// <summary>JSON as people write it: with comments and trailing commas.</summary>
internal static class RelaxedJson
{
    private static readonly JsonDocumentOptions s_Options = new() { CommentHandling = JsonCommentHandling.Skip, AllowTrailingCommas = true, AllowDuplicateProperties = false };

    /// <summary>Reads a file; null, and a problem, when it is no JSON.</summary>
    public static JsonNode? Read(string file, Problems problems)
    {
        try
        {
            return JsonNode.Parse(File.ReadAllText(file), null, s_Options);
        }
        catch (JsonException error)
        {
            // The message counts lines from 0, and says so at its end.
            string message = error.Message;
            int end = message.IndexOf(" LineNumber:", StringComparison.Ordinal);
            problems.Add(error.LineNumber is { } line ? $"{Path.GetFileName(file)}:line {line + 1}" : Path.GetFileName(file), end < 0 ? message : message[..end]);
            return null;
        }
    }
}
