/*
 * Carries the program from one scene to the next in two steps. OnEnter takes the scene id that
 * ChangeScene stored, clears sounds, entities and loaded scenes, and requests the scene named in
 * the id's table row. The load events then reach OnLoadScene, which only sets a flag on success.
 * OnUpdate sees the flag and switches to the phase named in the same row.
 */
namespace Vantry.Game;

/// <summary>Removes the present scene, loads the next one, and starts the phase that belongs to it.</summary>
public sealed class ProcedureChangeScene : ProcedureBase
{
    private int m_SceneId;
    private bool m_IsChangeSceneComplete;
    private string ProcedurStr = "";

    public override bool UseNativeDialog => false;

    private bool IsLogin => m_SceneId == GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.SceneLoginId;

    protected override void OnEnter(Fsm<ProcedureComponent> procedureOwner)
    {
        // Must come first, because it restarts the Scope that holds the subscription below;
        // OnLeave ends that Scope again.
        base.OnEnter(procedureOwner);
        m_IsChangeSceneComplete = false;
        procedureOwner.TakeData(NextSceneId, out m_SceneId);
        Scope.Subscribe(LoadSceneEventArgs.EventId, OnLoadScene);
        GameEntry.Sound.StopEverySound();
        GameEntry.Entity.HideAllLoadingEntities();
        GameEntry.Entity.HideAllLoadedEntities();
        foreach (string scene in GameEntry.Scene.LoadedSceneAssetNames)
        {
            GameEntry.Scene.UnloadScene(scene);
        }

        Clock.TimeScale = 1;
        if (GameEntry.ConfigTable.Tables.DTScene.GetOrDefault(m_SceneId) is not { } row)
        {
            Log.Warning($"Can not load scene '{m_SceneId}' from data table.");
            return;
        }

        ProcedurStr = row.ProcedureStr;
        GameEntry.Scene.LoadScene(AssetUtility.GetSceneAssetPath(row.AssetName), 0, this);
    }

    protected override void OnUpdate(Fsm<ProcedureComponent> procedureOwner, float elapseSeconds, float realElapseSeconds)
    {
        if (m_IsChangeSceneComplete)
        {
            // Cleared before the switch, so a name without a matching phase is logged once and not
            // in each update.
            m_IsChangeSceneComplete = false;
            ChangeProcedure(procedureOwner);
        }
    }

    private void ChangeProcedure(Fsm<ProcedureComponent> procedureOwner)
    {
        // The row must hold the full type name with its namespace, such as
        // "Vantry.Game.ProcedureChangeScene", and the phase must be among the machine's states.
        if (procedureOwner.States.FirstOrDefault(state => state.GetType().FullName == ProcedurStr) is { } next)
        {
            procedureOwner.ChangeState(next.GetType());
        }
        else
        {
            Log.Error($"没有对应的流程--->>{ProcedurStr}");
        }
    }

    private void OnLoadScene(object? sender, GameEventArgs args)
    {
        var e = (LoadSceneEventArgs)args;
        // LoadScene was given this phase as user data, so events of loads requested elsewhere are
        // ignored.
        if (e.UserData != this)
        {
            return;
        }

        switch (e.What)
        {
            case SceneEvent.Success:
                Log.Info($"Load scene '{e.SceneAssetName}' OK.");
                LoadingManager.Instance.SetProgress(1, Texts.Get("UI/Loading/Ready"));
                m_IsChangeSceneComplete = true;
                // The loading form stays open during the login.
                if (!IsLogin)
                {
                    LoadingManager.Instance.Close();
                }

                break;
            case SceneEvent.Update:
                if (!IsLogin)
                {
                    // The bar stays at 0.2 while loading; the real progress goes only to the log.
                    LoadingManager.Instance.SetProgress(0.2f, Texts.Get("UI/Loading/GoesOn"));
                }

                Log.Info($"Load scene '{e.SceneAssetName}' update, progress '{e.Progress:P2}'.");
                break;
            default:
                Log.Error($"Load scene '{e.SceneAssetName}' failure, error message '{e.ErrorMessage}'.");
                break;
        }
    }
}
