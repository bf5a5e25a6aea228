/*
 * Requests the package configuration for this platform and has its resource version checked
 * against the local list. If an update is needed, ProcedureUpdateVersion gets the length and hash
 * of the new list through the state machine's data; otherwise ProcedureCheckResources comes next.
 * A configuration that yields no version info is logged and retried from this same phase.
 */
namespace Vantry.Game;

/// <summary>Asks the server for the version of its files.</summary>
public sealed class ProcedureCheckVersion : ProcedureRequestPackage
{
    private static string Platform
    {
        get
        {
            if (OperatingSystem.IsWindows())
            {
                return "Windows";
            }

            // Any system that is neither Windows nor macOS counts as Linux.
            return OperatingSystem.IsMacOS() ? "MacOS" : "Linux";
        }
    }

    protected override void OnEnter(Fsm<ProcedureComponent> procedureOwner)
    {
        base.OnEnter(procedureOwner);
        // Replace touches only the literal {0}, so an address without the placeholder, or with
        // other braces, passes unchanged, where string.Format could throw.
        Request(GameEntry.BuiltinData.BuildInfo.CheckPackageUrl.Replace("{0}", Platform, StringComparison.Ordinal));
    }

    protected override void OnPackage(PackageConfiguration configuration)
    {
        UseServer(configuration);
        if (VersionInfo.CreateVersionInfo(configuration) is not { } version)
        {
            Log.Error("Parse VersionInfo failure.");
            RetryFrom(GetType());
            return;
        }

        var build = GameEntry.BuiltinData.BuildInfo;
        Log.Info(
            $"Latest game version is '{configuration.LatestGameVersion} ({version.InternalGameVersion})', "
                + $"local game version is '{build.GameVersion} ({build.InternalGameVersion})'."
        );
        bool needsUpdate = GameEntry.Resource.CheckVersionList(version.InternalResourceVersion);
        Log.Info($"ProcedureCheckVersion {(needsUpdate ? 0 : 1)} . = {needsUpdate}");
        if (needsUpdate)
        {
            Owner!.SetData(ProcedureUpdateVersion.VersionListLength, version.VersionListLength);
            Owner.SetData(ProcedureUpdateVersion.VersionListHashCode, version.VersionListHashCode);
            ChangeProcedure<ProcedureUpdateVersion>();
        }
        else
        {
            ChangeProcedure<ProcedureCheckResources>();
        }
    }
}
