using System.Text.Json;
using System.Text.Json.Serialization;

namespace Vantry.Engine;

/// <summary>One file that a server offers.</summary>
public sealed record ResourceEntry(string Path, long Length, string Hash);

/// <summary>What a server offers: its version, and every file with its length and SHA-256.</summary>
public sealed record ResourceList(string Version, List<ResourceEntry> Files)
{
    public const string FileName = "resources.json";

    /// <summary>The version as servers announce it.</summary>
    [JsonIgnore]
    public int InternalResourceVersion => Convert.ToInt32(Version[..7], 16);

    /// <summary>Reads the list and refuses hashes that could be anything else, since files are named after them.</summary>
    public static ResourceList Parse(ReadOnlySpan<byte> json)
    {
        var list = JsonSerializer.Deserialize(json, ResourceListJson.Default.ResourceList) ?? throw new InvalidDataException("The list of files is empty.");
        if (list.Files.Find(static file => file.Hash.Length != 64 || !file.Hash.All(char.IsAsciiHexDigitLower)) is { } odd)
        {
            throw new InvalidDataException($"{odd.Path} has no proper hash.");
        }
        return list;
    }
}

// Made by the compiler: reading the first JSON of a program by reflection takes longer than all of this list.
[JsonSerializable(typeof(ResourceList))]
internal sealed partial class ResourceListJson : JsonSerializerContext;
