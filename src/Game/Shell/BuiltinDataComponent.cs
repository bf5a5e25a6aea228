using System.Text.Json;

namespace Vantry.Game;

/// <summary>What this build knows of itself.</summary>
public sealed record BuildInfo
{
    public string GameVersion { get; init; } = "";
    public int InternalGameVersion { get; init; }

    /// <summary>Where the game server tells its addresses; {0} stands for the server that the program was started for.</summary>
    public string CheckPackageUrl { get; init; } = "";

    public string WindowsAppUrl { get; init; } = "";
    public string MacOSAppUrl { get; init; } = "";
    public string IOSAppUrl { get; init; } = "";
    public string AndroidAppUrl { get; init; } = "";
    public string GameId { get; init; } = "";
}

/// <summary>What the program ships with, so that its first screen needs no server: build information, texts and pictures.</summary>
public sealed class BuiltinDataComponent(GameOptions options) : FrameworkComponent
{
    private GameEntranceForm? m_GameEntranceForm;

    public BuildInfo BuildInfo { get; private set; } = new();

    /// <summary>Done when the game server can be asked; one on another machine always can.</summary>
    public Task StartServer() => options.StartServer?.Invoke() ?? Task.CompletedTask;

    public void InitBuildInfo()
    {
        using var file = typeof(BuiltinDataComponent).Assembly.GetManifestResourceStream("BuildInfo.json")!;
        var info = JsonSerializer.Deserialize<BuildInfo>(file)!;
        BuildInfo = info with { CheckPackageUrl = info.CheckPackageUrl.Replace("{0}", options.Server, StringComparison.Ordinal) };
        PackageConfigurationManager.Instance.SetVer(BuildInfo.GameVersion);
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
        string folder = ContentFolder.Path;
        SpriteFile.Read(File.ReadAllBytes(Path.Combine(folder, SpriteFile.Index)), path => File.ReadAllBytes(Path.Combine(folder, path)));
    }

    /// <summary>The first screen; there is one.</summary>
    public GameEntranceForm GetGameEntranceForm() => m_GameEntranceForm ??= Roots.UI.Add(new GameEntranceForm());
}
