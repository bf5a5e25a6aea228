namespace Vantry.Game;

/// <summary>Downloads the list of the server's files.</summary>
public sealed class ProcedureUpdateVersion : ProcedureBase
{
    internal const string VersionListLength = "VersionListLength";
    internal const string VersionListHashCode = "VersionListHashCode";

    public override bool UseNativeDialog => true;

    protected override void OnEnter(Fsm<ProcedureComponent> procedureOwner)
    {
        base.OnEnter(procedureOwner);
        procedureOwner.TakeData(VersionListLength, out int length);
        procedureOwner.TakeData(VersionListHashCode, out int hashCode);
        GameEntry.Resource.UpdateVersionList(length, hashCode, OnSuccess, OnFailure);
    }

    private void OnSuccess(string address)
    {
        Log.Info($"Update version list from '{address}' success.");
        ChangeProcedure<ProcedureVerifyResources>();
    }

    // The server may have a new list by now, so its version is asked for again.
    private void OnFailure(string address, string message)
    {
        Log.Warning($"Update version list from '{address}' failure, error message is '{message}'.");
        RetryFrom(typeof(ProcedureCheckVersion));
    }
}
