using System.Text;

namespace Vantry.Game;

/// <summary>Loads the tables: first those that the loading form needs, and then all others behind it.</summary>
public sealed class ProcedurePreload : ProcedureBase
{
    public override bool UseNativeDialog => true;

    protected override void OnEnter(Fsm<ProcedureComponent> procedureOwner)
    {
        base.OnEnter(procedureOwner);
        EntranceForm.ActiveSelf = true;
        ReadCommonFiles();
        PreloadResources();
    }

    protected override void OnUpdate(Fsm<ProcedureComponent> procedureOwner, float elapseSeconds, float realElapseSeconds) =>
        LoadingManager.Instance.ShowAtLeast(GameEntry.ConfigTable.Progress * 0.2f, Texts.Get("UI/Loading/ReadingTables"));

    // Read again, because the downloaded files may be newer than those in the program.
    private static void ReadCommonFiles()
    {
        var resource = GameEntry.Resource;
        GameEntry.Localization.Load(Encoding.UTF8.GetString(resource.Read($"Texts/{GameEntry.Localization.LanguageCode}.tsv") ?? []));
        Switch.Words = (Texts.Get("Common/On"), Texts.Get("Common/Off"));
        Effects.Register([.. EffectFile.Read(resource.Read("Effects.json"))]);
        SpriteFile.Read(resource.Read(SpriteFile.Index), resource.Read);
    }

    private void PreloadResources()
    {
        Log.Info($"PreloadResources1 time = {Time}");
        try
        {
            GameEntry.ConfigTable.LoadEarlyTables();
        }
        catch (ConfigException error)
        {
            OnFailed(error);
            return;
        }

        Log.Info($"配置表加载完成 time = {Time}");
        LoadingManager.Instance.LoadingShow(LoadAllTable);
    }

    private void LoadAllTable()
    {
        Log.Info($" PreloadResources2 ------{Time}");
        GameEntry.ConfigTable.InitTables(OnAllTablesLoaded, OnFailed);
    }

    private void OnAllTablesLoaded()
    {
        Log.Info($"配置表加载完成 time2 = {Time}");
        TipsForm.Startup();
        ChangeScene(GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.SceneLoginId);
    }

    // The game needs its tables. The message names the place of the error, so that it can be corrected before the next attempt.
    private void OnFailed(ConfigException error)
    {
        Log.Error(error.Message);
        GameEntry.UI.CloseUIForm(UIFormId.LoadingResourceForm);
        EntranceForm.ShowProblem(error.Message, PreloadResources);
    }
}
