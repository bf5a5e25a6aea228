namespace Vantry.Game;

/// <summary>The options with which the program was started.</summary>
/// <param name="Server">The HTTP address of the game server, which ends with a slash.</param>
/// <param name="IsSilent">Whether there is no sound, for tests and tools.</param>
/// <param name="AsksWhoPlays">Whether the login form for testers is shown.</param>
/// <param name="StartServer">
/// Starts the server that is part of this program, unless it is running. No request is sent before. Returns whether the player goes on with the copy of the
/// last start, which he must be told; that is returned once.
/// </param>
public sealed record GameOptions(string Server, bool IsSilent = false, Func<Task<bool>>? StartServer = null, bool AsksWhoPlays = false);

/// <summary>The services of the program, and its restart and end.</summary>
public static class GameEntry
{
    public static EventPool Event { get; private set; } = null!;
    public static DataNodeComponent DataNode { get; private set; } = null!;
    public static ProcedureComponent Procedure { get; private set; } = null!;
    public static TemplateComponent Template { get; private set; } = null!;
    public static ResourceComponent Resource { get; private set; } = null!;
    public static LocalizationComponent Localization { get; private set; } = null!;
    public static SceneComponent Scene { get; private set; } = null!;
    public static SoundComponent Sound { get; private set; } = null!;
    public static EntityComponent Entity { get; private set; } = null!;
    public static UIComponent UI { get; private set; } = null!;
    public static WebRequestComponent WebRequest { get; private set; } = null!;

    public static BuiltinDataComponent BuiltinData { get; private set; } = null!;
    public static ConfigTableComponent ConfigTable { get; private set; } = null!;
    public static UISubViewComponent UISubView { get; private set; } = null!;
    public static UIEntityComponent UIEntity { get; private set; } = null!;
    public static WebSocketComponent WebSocket { get; private set; } = null!;
    public static OperationComponent Operation { get; private set; } = null!;
    public static SyncServerTimeMgr SyncServerTimeMgr { get; private set; } = null!;
    public static SystemPromptComponent SystemPrompt { get; private set; } = null!;
    public static RedDotComponent RedDot { get; private set; } = null!;
    public static UIPopupMgr UIPopupMgr { get; private set; } = null!;
    public static QuickSDKMgr QuickSDKMgr { get; private set; } = null!;
    public static ServiceLinkManager ServiceLinkManager { get; private set; } = null!;
    public static AttributionBridge AttributionBridge { get; private set; } = null!;
    public static ToolsManager ToolsManager { get; private set; } = null!;
    public static AdMgr AdMgr { get; private set; } = null!;
    public static AdvertisementMgr AdvertisementMgr { get; private set; } = null!;

    /// <summary>Creates the services. Called at the start, and after each restart.</summary>
    public static void CreateServices(GameOptions options)
    {
        // Registered first, so that it is shut down last, because managers may use the services until their end.
        Framework.Register(new Managers());
        InitBuiltinComponents(options);
        InitCustomComponents(options);
    }

    /// <summary>Ends or restarts the program at the end of this frame.</summary>
    public static void Shutdown(ShutdownType shutdownType) => Framework.Shutdown(shutdownType);

    /// <summary>Releases all managers, so that nothing of the last player is left at the next login.</summary>
    public static void InstanceRealse()
    {
        Singletons.ReleaseAll();
        SocketDispatcher.Release();
        Config.ConfigDataManager.Instance.ClearConfigData();
    }

    private static void InitBuiltinComponents(GameOptions options)
    {
        Event = Framework.Register(new EventPool());
        DataNode = Framework.Register(new DataNodeComponent());
        Framework.Register(new Motions());
        Template = Framework.Register(new TemplateComponent());
        Resource = Framework.Register(new ResourceComponent(ContentFolder.Path));
        Localization = Framework.Register(new LocalizationComponent());
        WebRequest = Framework.Register(new WebRequestComponent(Event));
        Sound = Framework.Register(new SoundComponent(Resource, options.IsSilent));
        Scene = Framework.Register(new SceneComponent(Template, Event));
        Entity = Framework.Register(new EntityComponent(Template));
        UI = Framework.Register(new UIComponent(Template, Event));
        Framework.Register(new Pointers());
        Procedure = Framework.Register(new ProcedureComponent());
        Http.SubscribeReplies(Event, WebRequest);
        // The loading form is below dialogs and messages, because some loading continues only after the player's answer. Guides are below all of them, because
        // their dark mask would hide the message that the connection is lost or the game is closed, and the player couldn't answer it.
        int depth = 0;
        ReadOnlySpan<UIGroupId> groups =
        [
            UIGroupId.Main,
            UIGroupId.Default,
            UIGroupId.Guide,
            UIGroupId.Loading,
            UIGroupId.Dialog,
            UIGroupId.Tips,
        ];
        foreach (var group in groups)
        {
            UI.AddUIGroup(group.ToString(), depth++);
        }
    }

    private static void InitCustomComponents(GameOptions options)
    {
        BuiltinData = Framework.Register(new BuiltinDataComponent(options));
        ConfigTable = Framework.Register(new ConfigTableComponent());
        UISubView = Framework.Register(new UISubViewComponent(Template));
        UIEntity = Framework.Register(new UIEntityComponent(Template));
        WebSocket = Framework.Register(new WebSocketComponent());
        Operation = Framework.Register(new OperationComponent());
        SyncServerTimeMgr = Framework.Register(new SyncServerTimeMgr(Event));
        SystemPrompt = Framework.Register(new SystemPromptComponent());
        RedDot = Framework.Register(new RedDotComponent());
        UIPopupMgr = Framework.Register(new UIPopupMgr());
        QuickSDKMgr = Framework.Register(new QuickSDKMgr());
        ServiceLinkManager = Framework.Register(new ServiceLinkManager());
        AttributionBridge = Framework.Register(new AttributionBridge());
        ToolsManager = Framework.Register(new ToolsManager());
        AdMgr = Framework.Register(new AdMgr());
        AdvertisementMgr = Framework.Register(new AdvertisementMgr());
    }

    private sealed class Managers : FrameworkComponent
    {
        protected override void OnShutdown() => InstanceRealse();
    }
}
