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
        GameEntry.Resource.InitCdnResources(ChangeProcedure<ProcedurePreload>, ShowFetched, ShowFailure);
    }

    // The bar stays where it is, since what has come isn't fetched again.
    private void ShowFailure(Exception error) =>
        EntranceForm.SetProgress(
            Fetched,
            Texts.Get("UI/Loading/FilesMissing"),
            error switch
            {
                IOException => Texts.Get("UI/Loading/DiskFull", DataFolder.Root),
                TaskCanceledException or HttpRequestException { StatusCode: null } => Http.GetUnreachableText(
                    new Uri(GameEntry.Resource.UpdatePrefixUri).GetLeftPart(UriPartial.Authority)
                ),
                _ => Markup.Escape(error.Message),
            }
        );
}
