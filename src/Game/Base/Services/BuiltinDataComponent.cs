using System.Text.Json;
using System.Text.Json.Serialization;

namespace Vantry.Game;

/// <summary>What this build knows of itself.</summary>
public sealed record BuildInfo
{
    public string GameVersion { get; init; } = "";
    public int InternalGameVersion { get; init; }

    /// <summary>Where the game server tells its addresses; where files are updated step by step, {0} stands for the platform.</summary>
    public string CheckPackageUrl { get; init; } = "";

    public string WindowsAppUrl { get; init; } = "";
    public string MacOSAppUrl { get; init; } = "";
    public string IOSAppUrl { get; init; } = "";
    public string AndroidAppUrl { get; init; } = "";
    public string GameId { get; init; } = "";

    /// <summary>The web chat with people who help, with its query; "" where nobody does.</summary>
    public string CustomerServiceUrl { get; init; } = "";

    /// <summary>The page that tells others of the game; "" where there is none.</summary>
    public string LandingPageUrl { get; init; } = "";

    [JsonConverter(typeof(JsonStringEnumConverter<ResourceMode>))]
    public ResourceMode ResourceMode { get; init; } = ResourceMode.Cdn;

    /// <summary>Those that testers choose from: for tests, before the release, the players' own, and the designers'.</summary>
    public ServerAddresses[] TestServers { get; init; } = [];
}

/// <summary>Both end with a slash.</summary>
public sealed record ServerAddresses(string SocketUrl, string HttpUrl);

/// <summary>What the program ships with, so that its first screen needs no server: build information, texts and pictures.</summary>
public sealed class BuiltinDataComponent(GameOptions options) : FrameworkComponent
{
    private GameEntranceForm? m_GameEntranceForm;

    public BuildInfo BuildInfo { get; private set; } = new();

    /// <summary>Testers log in by hand.</summary>
    public bool AsksWhoPlays => options.AsksWhoPlays;

    /// <summary>Done when the game server can be asked; one on another machine always can.</summary>
    public Task StartServer() => options.StartServer?.Invoke() ?? Task.CompletedTask;

    /// <summary>In its addresses, {server} and {socket} stand for the server that the program was started for.</summary>
    public void InitBuildInfo()
    {
        using var file = new StreamReader(typeof(BuiltinDataComponent).Assembly.GetManifestResourceStream("BuildInfo.json")!);
        string server = JsonEncodedText.Encode(options.Server).Value, socket = "ws" + server["http".Length..];
        var text = new System.Text.StringBuilder(file.ReadToEnd()).Replace("{server}", server).Replace("{socket}", socket);
        BuildInfo = JsonSerializer.Deserialize<BuildInfo>(text.ToString())!;
        GameEntry.Resource.Mode = BuildInfo.ResourceMode;
        var package = PackageConfigurationManager.Instance;
        package.SetVer(BuildInfo.GameVersion);
        // Where no server is asked for its addresses, this one stays.
        GameEntry.WebSocket.m_address = package.GetSocketUrl(PackageConfigurationManager.ServerTog) + "ws/";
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

    /// <summary>The first screen; there is one.</summary>
    public GameEntranceForm GetGameEntranceForm() => m_GameEntranceForm ??= Roots.UI.Add(new GameEntranceForm());
}
