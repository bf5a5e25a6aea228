/*
 * Registers the map's services with the framework and tells the template service how to build what
 * lies at each asset path. Folders are registered with one shared factory for their contents,
 * while scenes are registered one by one. A handler on the static click event plays the sound of a
 * button.
 */
namespace Vantry.Game;

public static partial class GameEntry
{
    public static InputManager InputManager { get; private set; } = null!;
    public static CameraManager CameraManager { get; private set; } = null!;
    public static GameEntityMoverManager GameEntityMoverManager { get; private set; } = null!;
    /// <summary>
    /// Null until InitMapComponents has run. The other three are null until then as well, but their
    /// types don't show it.
    /// </summary>
    public static SpineLODManager? SpineLODManager { get; private set; }

    // In the order in which they are updated: the fingers are read first, then entities are moved, and then the camera.
    private static void InitMapComponents()
    {
        InputManager = Framework.Register(new InputManager());
        GameEntityMoverManager = Framework.Register(new GameEntityMoverManager());
        CameraManager = Framework.Register(new CameraManager());
        SpineLODManager = Framework.Register(new SpineLODManager());
        EntityGroups.AddTo(Entity);
    }

    private static void RegisterTemplates()
    {
        Template.RegisterFolder(AssetUtility.GetUIFormAssetPath(""), Templates.Create);
        Template.RegisterFolder(AssetUtility.GetUISubViewAssetPath(""), Templates.Create);
        Template.RegisterFolder(AssetUtility.GetUIEntityAssetPath(""), Templates.CreatePicture);
        Template.RegisterFolder(AssetUtility.GetEntityAssetPath(""), EntityTemplates.Create);
        Template.Register(AssetUtility.GetSceneAssetPath("Login"), MapScene.CreateEmpty);
        Template.Register(AssetUtility.GetSceneAssetPath("Stage"), MapScene.CreateEmpty);
        Template.Register(AssetUtility.GetSceneAssetPath("Merge"), static () => new MapScene("GardenMap"));
        Template.Register(AssetUtility.GetSceneAssetPath("Mock"), static () => new StreetScene());
        Template.Register(AssetUtility.GetSceneAssetPath("Renovate"), static () => new RenovateScene());
        // The event is static, so the handler is removed first: attached twice, it would play each
        // sound twice.
        Button.AnyClicked -= OnAnyClicked;
        Button.AnyClicked += OnAnyClicked;
    }

    private static void OnAnyClicked(Button button)
    {
        // A button with Sound 0 is silent, and the sound also waits until the tables reach a
        // Progress of 1.
        if (button.Sound != 0 && ConfigTable.Progress >= 1)
        {
            Sound.PlayUISound(button.Sound);
        }
    }
}
