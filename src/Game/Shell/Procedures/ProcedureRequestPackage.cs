namespace Vantry.Game;

/// <summary>The base of phases that ask a server for its configuration.</summary>
public abstract class ProcedureRequestPackage : ProcedureBase
{
    public override bool UseNativeDialog => true;

    /// <summary>The part of the files that has come.</summary>
    protected float Fetched { get; private set; }

    protected void Request(string address) => Http.Get(address, OnWebRequestSuccess, OnWebRequestFailure);

    /// <summary>Called when the server has answered. The address of its files is known then.</summary>
    protected abstract void OnPackage(PackageConfiguration configuration);

    /// <summary>Uses this server for the game from now on.</summary>
    protected static void UseServer(PackageConfiguration configuration)
    {
        PackageConfigurationManager.Instance.Setm_PackageConfiguration(configuration);
        Log.Info($"m_PackageConfiguration.Version = {configuration.Version} time = {Time}");
        DataFolder.Preferences.Set("CurrentVerSion", configuration.Version ?? "");
    }

    protected void ShowFetched(float progress, string description)
    {
        Fetched = progress;
        EntranceForm.SetProgress(progress, Texts.Get("UI/Loading/Unpacking", $"{progress:P0}"));
    }

    private void OnWebRequestSuccess(string text)
    {
        if (PackageConfiguration.Parse(text) is not { UpdatePrefixUri: { } prefix } configuration)
        {
            Log.Error("Parse VersionInfo failure.");
            RetryFrom(GetType());
            return;
        }

        GameEntry.DataNode.SetData("LatestGameVersion", configuration.LatestGameVersion);
        Fetched = 0;
        GameEntry.Resource.UpdatePrefixUri = prefix.Replace('\\', '/');
        OnPackage(configuration);
    }

    private void OnWebRequestFailure(string message)
    {
        Log.Warning($"Check version failure, error message is '{message}'.");
        RetryFrom(GetType());
    }
}
