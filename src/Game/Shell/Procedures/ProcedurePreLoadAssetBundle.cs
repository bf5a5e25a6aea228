namespace Vantry.Game;

/// <summary>Downloads the files of another version of the game. A scene can name this phase in its row.</summary>
public sealed class ProcedurePreLoadAssetBundle : ProcedureRequestPackage
{
    protected override void OnEnter(Fsm<ProcedureComponent> procedureOwner)
    {
        base.OnEnter(procedureOwner);
        Request(PackageConfigurationManager.Instance.CDNUrl + "Version.txt");
    }

    protected override void OnPackage(PackageConfiguration configuration)
    {
        Log.Info($"Start CDN update resources...{Time}");
        GameEntry.Resource.InitCdnResources(OnInitResourcesComplete, ShowFetched);
    }

    private void OnInitResourcesComplete()
    {
        Log.Info($"----------Init CDN resources complete.------------ {Time}");
        ChangeProcedure<ProcedurePreload>();
    }
}
