/*
 * Builds the running program in a fixed order: template types, features, core services, map
 * services, the debugger, the templates and at last the phases. Start can run more than once in
 * one process, so what it attaches to a static event has to be detached first. The phases change
 * to one another by type, so each one that can be reached needs an instance in the list given to
 * Initialize.
 */
namespace Vantry.Game;

/// <summary>Puts the program together from all that the layers below have.</summary>
public static class GameStart
{
    /// <summary>All types of the client, whichever layer they are in.</summary>
    public static readonly Type[] Types =
    [
        .. new[] { typeof(GameEntry), typeof(MapServices), typeof(Feature), typeof(GameStart) }.SelectMany(static type =>
            type.Assembly.GetTypes()
        ),
    ];

    /// <summary>Creates all services and phases. Called at the start, and after each restart.</summary>
    public static void Start(GameOptions options)
    {
        Templates.Init(Types);
        Feature.CreateAll();
        GameEntry.CreateServices(options);
        MapServices.Create();
        Framework.Register(new DebuggerComponent());
        RegisterTemplates();
        // A phase that a scene's row names must be in this list, because ProcedureChangeScene asks
        // HasState and refuses any other.
        GameEntry.Procedure.Initialize(
            new ProcedureLaunch(),
            new ProcedureSplash(),
            new ProcedureLoadPackage(),
            new ProcedureInitResources(),
            new ProcedureCheckVersion(),
            new ProcedureUpdateVersion(),
            new ProcedureVerifyResources(),
            new ProcedureCheckResources(),
            new ProcedureUpdateResources(),
            new ProcedurePreLoadAssetBundle(),
            new ProcedurePreload(),
            new ProcedureChangeScene(),
            new ProcedureLogin(),
            new ProcedureMain(),
            new ProcedureStageLevel(),
            new ProcedureRenovate()
        );
    }

    /// <summary>
    /// Must follow CreateServices, since it needs GameEntry.Template.
    /// </summary>
    private static void RegisterTemplates()
    {
        var template = GameEntry.Template;
        template.RegisterFolder(AssetUtility.GetUIFormAssetPath(""), Templates.Create);
        template.RegisterFolder(AssetUtility.GetUISubViewAssetPath(""), Templates.Create);
        template.RegisterFolder(AssetUtility.GetUIEntityAssetPath(""), Templates.CreatePicture);
        template.RegisterFolder(AssetUtility.GetEntityAssetPath(""), EntityTemplates.Create);
        template.Register(AssetUtility.GetSceneAssetPath("Login"), MapScene.CreateEmpty);
        template.Register(AssetUtility.GetSceneAssetPath("Stage"), MapScene.CreateEmpty);
        template.Register(AssetUtility.GetSceneAssetPath("Merge"), static () => new MapScene("GardenMap"));
        template.Register(AssetUtility.GetSceneAssetPath("Mock"), static () => new StreetScene());
        template.Register(AssetUtility.GetSceneAssetPath("Renovate"), static () => new RenovateScene());
        // Taken off before it is put on: Start runs again after a restart, and a second copy on
        // the static event would play the sound of a click twice.
        Button.AnyClicked -= OnAnyClicked;
        Button.AnyClicked += OnAnyClicked;
    }

    private static void OnAnyClicked(Button button)
    {
        // Until the config tables reach a Progress of 1, clicks make no sound, whatever the button
        // has set.
        if (button.Sound != 0 && GameEntry.ConfigTable.Progress >= 1)
        {
            GameEntry.Sound.PlayUISound(button.Sound);
        }
    }
}
