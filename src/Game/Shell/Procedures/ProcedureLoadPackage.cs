namespace Vantry.Game;

/// <summary>Downloads all files of the server that are missing here, before the game goes on.</summary>
public sealed class ProcedureLoadPackage : ProcedureRequestPackage
{
    protected override void OnEnter(Fsm<ProcedureComponent> procedureOwner)
    {
        base.OnEnter(procedureOwner);
        Log.Info($"ProcedureLoadPackage OnEnter =  time = {Time}");
        Request(GameEntry.BuiltinData.BuildInfo.CheckPackageUrl);
    }

    protected override void OnPackage(PackageConfiguration configuration)
    {
        UseServer(configuration);
        Log.Info($"Start CDN update resources...{Time}");
        GameEntry.Resource.InitCdnResources(ChangeProcedure<ProcedurePreload>, ShowFetched);
    }
}
