namespace Vantry.Game;

/// <summary>Loads the tables: first those that the loading form needs, then, behind it, all.</summary>
public sealed class ProcedurePreload : ProcedureBase
{
    public override bool UseNativeDialog => true;

    protected override void OnEnter(Fsm<ProcedureComponent> procedureOwner)
    {
        base.OnEnter(procedureOwner);
        Load();
    }

    protected override void OnUpdate(Fsm<ProcedureComponent> procedureOwner, float elapseSeconds, float realElapseSeconds) =>
        LoadingManager.Instance.ShowAtLeast(GameEntry.ConfigTable.Progress * 0.2f, Texts.Say("配置加载中..."));

    private void Load()
    {
        try
        {
            GameEntry.ConfigTable.LoadEarlyTables();
        }
        catch (ConfigException error)
        {
            OnFailed(error);
            return;
        }
        LoadingManager.Instance.LoadingShow(() => GameEntry.ConfigTable.InitTables(() => ChangeScene(GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.SceneLoginId), OnFailed));
    }

    // The game can't run without its tables: the message names the place, and the player may try again after mending it.
    private void OnFailed(ConfigException error)
    {
        Log.Error(error.Message);
        GameEntry.UI.CloseUIForm(UIFormId.LoadingResourceForm);
        GameEntry.BuiltinData.GetGameEntranceForm().ShowProblem(error.Message, Load, static () => GameEntry.Shutdown(ShutdownType.Quit));
    }
}
