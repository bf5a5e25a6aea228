namespace Vantry.Game;

/// <summary>Asks the server for its addresses, and fetches the files that are missing here.</summary>
public sealed class ProcedureLoadPackage : ProcedureBase
{
    private const float c_Patience = 1;

    private Task? m_Server;

    public override bool UseNativeDialog => true;

    protected override void OnEnter(Fsm<ProcedureComponent> procedureOwner)
    {
        base.OnEnter(procedureOwner);
        GameEntry.BuiltinData.GetGameEntranceForm().SetProgress(0, Texts.Say("正在连接小岛..."));
        m_Server = GameEntry.BuiltinData.StartServer();
    }

    protected override void OnUpdate(Fsm<ProcedureComponent> procedureOwner, float elapseSeconds, float realElapseSeconds)
    {
        if (m_Server is not { IsCompleted: true } server)
        {
            return;
        }
        m_Server = null;
        if (server.Exception?.GetBaseException() is { } error)
        {
            Log.Error(error, "The game server");
            GameEntry.BuiltinData.GetGameEntranceForm().ShowProblem(
                error.Message, static () => GameEntry.Shutdown(ShutdownType.Restart), static () => GameEntry.Shutdown(ShutdownType.Quit));
            return;
        }
        RequestPackage();
    }

    private void RequestPackage() => Http.Get(GameEntry.BuiltinData.BuildInfo.CheckPackageUrl, OnReply, OnFailed);

    private void OnReply(string text)
    {
        if (PackageConfiguration.Parse(text) is not { HttpUrl: not null, SocketUrl: not null } configuration)
        {
            OnFailed("Parse VersionInfo failure.");
            return;
        }
        PackageConfigurationManager.Instance.Setm_PackageConfiguration(configuration);
        DataFolder.Prefs.Set("CurrentVerSion", configuration.Version ?? "");
        GameEntry.DataNode.SetData("LatestGameVersion", configuration.LatestGameVersion);
        GameEntry.Resource.UpdatePrefixUri = (configuration.UpdatePrefixUri ?? "").Replace('\\', '/');
        var screen = GameEntry.BuiltinData.GetGameEntranceForm();
        GameEntry.Resource.InitCdnResources(OnInitResourcesComplete, (progress, _) => screen.SetProgress(progress, Texts.Say("资源加载中：{0}", $"{progress:P0}")));
    }

    // A server that starts at this moment, or comes back, is found without starting anew.
    private void OnFailed(string message)
    {
        Log.Warning($"Check version failure, error message is '{message}'.");
        GameEntry.BuiltinData.GetGameEntranceForm().SetProgress(0, Texts.Say("连接不上小岛，正在重试..."));
        Scope.Delay(c_Patience, RequestPackage).UsesRealTime = true;
    }

    private void OnInitResourcesComplete()
    {
        var resource = GameEntry.Resource;
        GameEntry.Localization.Load(System.Text.Encoding.UTF8.GetString(resource.Read($"Texts/{GameEntry.Localization.LanguageCode}.tsv") ?? []));
        Effects.Register([.. EffectFile.Read(resource.Read("Effects.json"))]);
        SpriteFile.Read(resource.Read(SpriteFile.Index), resource.Read);
        ChangeProcedure<ProcedurePreload>();
    }
}
