namespace Vantry.Game;

/// <summary>Fetches whichever of the server's files are missing here, all before the game goes on.</summary>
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
