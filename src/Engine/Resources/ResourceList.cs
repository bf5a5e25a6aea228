using System.Text.Json;
using System.Text.Json.Serialization;

namespace Vantry.Engine;

/// <summary>A file that a server offers.</summary>
public sealed record ResourceEntry(string Path, long Length, string Hash);

/// <summary>The list of a server's files: its version, and each file with its length and SHA-256.</summary>
public sealed record ResourceList(string Version, List<ResourceEntry> Files)
{
    public const string FileName = "resources.json";

    /// <summary>The version in the form in which servers announce it.</summary>
    [JsonIgnore]
    public int InternalResourceVersion => Convert.ToInt32(Version[..7], 16);

    /// <summary>Reads a list. It refuses anything but SHA-256 hashes, because files are named after them.</summary>
    public static ResourceList Parse(ReadOnlySpan<byte> json)
    {
        var list =
            JsonSerializer.Deserialize(json, ResourceListJson.Default.ResourceList)
            ?? throw new InvalidDataException("The list of files is empty.");
        if (list.Files.Find(static file => !IsHash(file.Hash)) is { } odd)
        {
            throw new InvalidDataException($"{odd.Path} has no proper hash.");
        }

        return list;
    }

    /// <summary>Whether this may be the SHA-256 of a file.</summary>
    public static bool IsHash(string text) => text.Length == 64 && text.All(char.IsAsciiHexDigitLower);
}

// Generated at compile time, because reading JSON by reflection would take longer than the whole list at the program's start.
[JsonSerializable(typeof(ResourceList))]
internal sealed partial class ResourceListJson : JsonSerializerContext;
