/*
 * Holds what the game server says about itself and serves it to the rest of the program. Parse
 * turns JSON text into a PackageConfiguration, and the manager keeps one current instance, with
 * defaults for some of the values that may be missing. Setting a new configuration also changes
 * the address of the socket.
 */
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Vantry.Game;

/// <summary>What a game server tells of itself before anything else.</summary>
public sealed class PackageConfiguration
{
    private static readonly JsonSerializerOptions s_Options = new() { PropertyNameCaseInsensitive = true, NumberHandling = JsonNumberHandling.AllowReadingFromString };

    public string? Version { get; set; }
    public string? CDNUrl { get; set; }

    /// <summary>The base addresses end with a slash.</summary>
    public string? SocketUrl { get; set; }
    public string? HttpUrl { get; set; }

    public string? LatestGameVersion { get; set; }
    public string? UpdatePrefixUri { get; set; }
    public string? GameId { get; set; }

    /// <summary>Testers choose the server themselves.</summary>
    public bool IsOpenTestView { get; set; } = true;

    /// <summary>Null when the text is no configuration.</summary>
    public static PackageConfiguration? Parse(string json)
    {
        try
        {
            // The JSON literal null gives null here without an exception, so a null result covers
            // that case too.
            return JsonSerializer.Deserialize<PackageConfiguration>(json, s_Options);
        }
        catch (JsonException)
        {
            return null;
        }
    }
}

public sealed class PackageConfigurationManager : SingLeton<PackageConfigurationManager>
{
    private PackageConfiguration m_PackageConfiguration = new();

    /// <summary>
    /// Needs GameEntry.WebSocket to exist. The "ws/" is appended directly, which relies on the
    /// slash at the end of the base address.
    /// </summary>
    public void Setm_PackageConfiguration(PackageConfiguration packageconfiguration)
    {
        m_PackageConfiguration = packageconfiguration;
        GameEntry.WebSocket.m_address = GetSocketUrl() + "ws/";
    }

    public string GetSocketUrl() => m_PackageConfiguration.SocketUrl ?? "";
    public string GetHttpUrl() => m_PackageConfiguration.HttpUrl ?? "";
    public string? GetVer() => m_PackageConfiguration.Version;
    /// <summary>
    /// Turns "1_2_3" into "1.2.3", and a missing version into an empty text.
    /// </summary>
    public string GetVer_Ex() => m_PackageConfiguration.Version?.Replace('_', '.') ?? "";
    public void SetVer(string value) => m_PackageConfiguration.Version = value;
    public bool GetIsOpenTestView() => m_PackageConfiguration.IsOpenTestView;

    /// <summary>
    /// The text "12" gives 12. Text that is missing or not a whole number gives a warning and 3.
    /// </summary>
    public int GetGameId()
    {
        if (int.TryParse(m_PackageConfiguration.GameId, CultureInfo.InvariantCulture, out int id))
        {
            return id;
        }
        Log.Warning($"GameId = {m_PackageConfiguration.GameId ?? "NULL"}");
        return 3;
    }
}
