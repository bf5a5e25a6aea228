namespace Vantry.Game;

/// <summary>The services of the map, beside those that <see cref="GameEntry"/> has itself.</summary>
public static class MapServices
{
    private static InputManager s_InputManager = null!;
    private static CameraManager s_CameraManager = null!;
    private static GameEntityMoverManager s_GameEntityMoverManager = null!;
    private static SpineLODManager? s_SpineLODManager;

    extension(GameEntry)
    {
        public static InputManager InputManager => s_InputManager;
        public static CameraManager CameraManager => s_CameraManager;
        public static GameEntityMoverManager GameEntityMoverManager => s_GameEntityMoverManager;
        public static SpineLODManager? SpineLODManager => s_SpineLODManager;
    }

    /// <summary>Creates them in the order in which they are updated: the fingers are read first, then entities are moved, and then the camera.</summary>
    public static void Create()
    {
        s_InputManager = Framework.Register(new InputManager());
        s_GameEntityMoverManager = Framework.Register(new GameEntityMoverManager());
        s_CameraManager = Framework.Register(new CameraManager());
        s_SpineLODManager = Framework.Register(new SpineLODManager());
        EntityGroups.AddTo(GameEntry.Entity);
    }
}
