using System.Text.Json;
using System.Text.Json.Serialization;

namespace Vantry.Game;

/// <summary>What a game server says about itself, before anything else is asked.</summary>
public sealed class PackageConfiguration
{
    private static readonly JsonSerializerOptions s_Options = new() { PropertyNameCaseInsensitive = true, Converters = { new AnyText() } };

    /// <summary>The parts of the version are separated by "." or "_".</summary>
    public string? Version { get; set; }
    public string? CDNUrl { get; set; }
    public string? CheckPackageUri { get; set; }

    /// <summary>The base addresses of the server. Both end with a slash.</summary>
    public string? SocketUrl { get; set; }
    public string? HttpUrl { get; set; }

    public string? ForceUpdateGame { get; set; }
    public string? LatestGameVersion { get; set; }
    public string? InternalGameVersion { get; set; }
    public string? InternalResourceVersion { get; set; }
    public string? UpdatePrefixUri { get; set; }
    public string? VersionListLength { get; set; }
    public string? VersionListHashCode { get; set; }
    public string? VersionListCompressedLength { get; set; }
    public string? VersionListCompressedHashCode { get; set; }
    public string? GameId { get; set; }

    /// <summary>Whether testers choose the server themselves.</summary>
    public bool IsOpenTestView { get; set; } = true;

    /// <summary>Null if the text isn't a valid configuration.</summary>
    public static PackageConfiguration? Parse(string json)
    {
        try
        {
            return JsonSerializer.Deserialize<PackageConfiguration>(json, s_Options);
        }
        catch (JsonException)
        {
            return null;
        }
    }

    // Accepts numbers with and without quotation marks, because servers write both.
    private sealed class AnyText : JsonConverter<string>
    {
        public override string? Read(ref Utf8JsonReader reader, Type typeToConvert, JsonSerializerOptions options) =>
            reader.TokenType == JsonTokenType.String ? reader.GetString() : System.Text.Encoding.UTF8.GetString(reader.ValueSpan);

        public override void Write(Utf8JsonWriter writer, string value, JsonSerializerOptions options) => writer.WriteStringValue(value);
    }
}

/// <summary>The server's files, as the configuration describes them.</summary>
/// <param name="InternalResourceVersion">The first seven hexadecimal digits of the files' version.</param>
/// <param name="VersionListHashCode">The first four bytes of the list's SHA-256, little-endian.</param>
public sealed record VersionInfo(int InternalGameVersion, int InternalResourceVersion, int VersionListLength, int VersionListHashCode)
{
    /// <summary>Null if the configuration doesn't describe any files.</summary>
    public static VersionInfo? CreateVersionInfo(PackageConfiguration configuration) =>
        Number(configuration.InternalGameVersion) is { } game
        && Number(configuration.InternalResourceVersion) is { } resources
        && Number(configuration.VersionListLength) is { } length
        && Number(configuration.VersionListHashCode) is { } hash
            ? new VersionInfo(game, resources, length, hash)
            : null;

    private static int? Number(string? text) => int.TryParse(text, CultureInfo.InvariantCulture, out int number) ? number : null;
}

public sealed class PackageConfigurationManager : SingLeton<PackageConfigurationManager>
{
    private PackageConfiguration m_PackageConfiguration = new();

    /// <summary>The index of the test server that this device uses.</summary>
    public static int TestServerIndex => DataFolder.Preferences.GetInt("ServerTog");

    /// <summary>The address of the server's files. The version is in "Version.txt" below it.</summary>
    public string CDNUrl => m_PackageConfiguration.CDNUrl ?? "";

    public void Setm_PackageConfiguration(PackageConfiguration packageconfiguration)
    {
        m_PackageConfiguration = packageconfiguration;
        GameEntry.WebSocket.m_address = GetSocketUrl(0) + "ws/";
    }

    public string GetSocketUrl(int toggleindex)
    {
        if (!m_PackageConfiguration.IsOpenTestView)
        {
            Log.Info($" m_PackageConfiguration.SocketUrl ==->>{m_PackageConfiguration.SocketUrl}");
            return m_PackageConfiguration.SocketUrl ?? "";
        }

        string address = TestServer(toggleindex).SocketUrl;
        Log.Info($"{toggleindex} {address}");
        return address;
    }

    public string GetHttpUrl(int toggleindex) =>
        m_PackageConfiguration.IsOpenTestView ? TestServer(toggleindex).HttpUrl : m_PackageConfiguration.HttpUrl ?? "";

    public string? GetVer() => m_PackageConfiguration.Version;

    public string GetVer_Ex() => m_PackageConfiguration.Version?.Replace('_', '.') ?? "";

    public void SetVer(string value) => m_PackageConfiguration.Version = value;

    public bool GetIsOpenTestView() => m_PackageConfiguration.IsOpenTestView;

    public int GetGameId()
    {
        Log.Info($"GameId = {m_PackageConfiguration.GameId ?? "NULL "}");
        return int.TryParse(m_PackageConfiguration.GameId, CultureInfo.InvariantCulture, out int id) ? id : 3;
    }

    private static ServerAddresses TestServer(int index)
    {
        var servers = GameEntry.BuiltinData.BuildInfo.TestServers;
        return servers.ElementAtOrDefault(index) ?? servers[0];
    }
}
