using System.Text.Json;
using System.Text.Json.Serialization;

namespace Vantry.Game;

/// <summary>The configuration of this build.</summary>
public sealed record BuildInfo
{
    public string GameVersion { get; init; } = "";
    public int InternalGameVersion { get; init; }

    /// <summary>The address where the server describes its files. In mode Updatable, {0} stands for the platform.</summary>
    public string CheckPackageUrl { get; init; } = "";

    public string WindowsAppUrl { get; init; } = "";
    public string MacOSAppUrl { get; init; } = "";
    public string IOSAppUrl { get; init; } = "";
    public string AndroidAppUrl { get; init; } = "";
    public string GameId { get; init; } = "";

    /// <summary>The web chat for customer service, with a query; "" if there is none.</summary>
    public string CustomerServiceUrl { get; init; } = "";

    /// <summary>The web page about the game, for sharing; "" if there is none.</summary>
    public string LandingPageUrl { get; init; } = "";

    [JsonConverter(typeof(JsonStringEnumConverter<ResourceMode>))]
    public ResourceMode ResourceMode { get; init; } = ResourceMode.Cdn;

    /// <summary>The servers that testers can choose: for tests, for the next release, for players, and for game designers.</summary>
    public ServerAddresses[] TestServers { get; init; } = [];
}

/// <summary>The addresses of a server. Both end with a slash.</summary>
public sealed record ServerAddresses(string SocketUrl, string HttpUrl);

/// <summary>The data that are part of the program, so that the first screen needs no server: configuration, texts and pictures.</summary>
public sealed class BuiltinDataComponent(GameOptions options) : FrameworkComponent
{
    private GameEntranceForm? m_GameEntranceForm;

    public BuildInfo BuildInfo { get; private set; } = new();

    /// <summary>Whether the login form for testers is shown.</summary>
    public bool AsksWhoPlays => options.AsksWhoPlays;

    /// <summary>Completed when the game server can be used. For a server on another machine that is at once. See <see cref="GameOptions"/>.</summary>
    public Task<bool> StartServer() => options.StartServer?.Invoke() ?? Task.FromResult(false);

    /// <summary>In its addresses, {server} and {socket} are replaced by the server for which the program was started.</summary>
    public void InitBuildInfo()
    {
        using var file = new StreamReader(typeof(BuiltinDataComponent).Assembly.GetManifestResourceStream("BuildInfo.json")!);
        string server = JsonEncodedText.Encode(options.Server).Value;
        string socket = "ws" + server["http".Length..];
        var text = new System.Text.StringBuilder(file.ReadToEnd()).Replace("{server}", server).Replace("{socket}", socket);
        BuildInfo = JsonSerializer.Deserialize<BuildInfo>(text.ToString())!;
        GameEntry.Resource.Mode = BuildInfo.ResourceMode;
        var package = PackageConfigurationManager.Instance;
        package.SetVer(BuildInfo.GameVersion);
        // This address is used unless a server sends another one.
        GameEntry.WebSocket.m_address = package.GetSocketUrl(PackageConfigurationManager.TestServerIndex) + "ws/";
    }

    public static void InitDefaultDictionary()
    {
        string file = Path.Combine(ContentFolder.Path, "Texts", GameEntry.Localization.LanguageCode + ".tsv");
        if (!File.Exists(file))
        {
            Log.Info("Default dictionary can not be found or empty.");
            return;
        }

        GameEntry.Localization.Load(File.ReadAllText(file));
    }

    public static void InitDefaultPictures()
    {
        var folder = new ResourceComponent(ContentFolder.Path);
        SpriteFile.Read(folder.Read(SpriteFile.Index), folder.Read);
    }

    /// <summary>The first screen, which is created only once.</summary>
    public GameEntranceForm GetGameEntranceForm() => m_GameEntranceForm ??= Roots.UI.Add(new GameEntranceForm());
}
