using System.Text.Json;
using System.Text.Json.Serialization;

namespace Vantry.Engine;

/// <summary>A file that a server offers.</summary>
public sealed record ResourceEntry(string Path, long Length, string Hash);

/// <summary>The list of a server's files: its version, and each file with its length and SHA-256.</summary>
public sealed record ResourceList(string Version, List<ResourceEntry> Files)
{
    public const string FileName = "resources.json";

    /// <summary>The room that a server's files may take, a dozen times that of the game's own.</summary>
    public const long MaxBytes = 1 << 30;

    /// <summary>The version in the form in which servers announce it.</summary>
    [JsonIgnore]
    public int InternalResourceVersion => Convert.ToInt32(Version[..7], 16);

    /// <summary>
    /// Reads a list. It refuses anything but SHA-256 hashes, because files are named after them, and what would fill the disk of whoever joins a server.
    /// </summary>
    public static ResourceList Parse(ReadOnlySpan<byte> json)
    {
        var list =
            JsonSerializer.Deserialize(json, ResourceListJson.Default.ResourceList)
            ?? throw new InvalidDataException("The list of files is empty.");
        if (list.Files.Find(static file => file.Hash.Length != 64 || !file.Hash.All(char.IsAsciiHexDigitLower)) is { } odd)
        {
            throw new InvalidDataException($"{odd.Path} has no proper hash.");
        }

        if (list.Files.Exists(static file => file.Length is < 0 or > MaxBytes) || list.Files.Sum(static file => file.Length) > MaxBytes)
        {
            throw new InvalidDataException("The server's files are too large.");
        }

        return list;
    }
}

// Generated at compile time, because reading JSON by reflection would take longer than the whole list at the program's start.
[JsonSerializable(typeof(ResourceList))]
internal sealed partial class ResourceListJson : JsonSerializerContext;
