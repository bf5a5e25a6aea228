/*
 * Takes the scene id that ChangeScene left in the state machine's data, clears sounds, entities
 * and loaded scenes, and requests the new scene. The name of the next phase travels with the
 * request as user data and comes back in the load event. OnLoadScene turns it into a type in
 * m_Next, and the next OnUpdate makes the change.
 */
namespace Vantry.Game;

/// <summary>Empties the world, loads another scene, and enters the phase that belongs to it.</summary>
public sealed class ProcedureChangeScene : ProcedureBase
{
    private Type? m_Next;

    public override bool UseNativeDialog => false;

    protected override void OnEnter(Fsm<ProcedureComponent> procedureOwner)
    {
        base.OnEnter(procedureOwner);
        // The same phase object serves each change of scene, so the type from the last one must
        // go, or OnUpdate would leave at once.
        m_Next = null;
        procedureOwner.TakeData(NextSceneId, out int sceneId);
        // Subscribed before LoadScene, so that its result can't be missed.
        GameEntry.Event.Subscribe(LoadSceneEventArgs.EventId, OnLoadScene);
        GameEntry.Sound.StopEverySound();
        GameEntry.Entity.HideAllLoadingEntities();
        GameEntry.Entity.HideAllLoadedEntities();
        foreach (string scene in GameEntry.Scene.LoadedSceneAssetNames)
        {
            GameEntry.Scene.UnloadScene(scene);
        }
        Clock.Speed = 1;
        if (GameEntry.ConfigTable.Tables.DTScene.GetOrDefault(sceneId) is not { } row)
        {
            Log.Warning($"Can not load scene '{sceneId}' from data table.");
            return;
        }
        GameEntry.Scene.LoadScene(AssetUtility.GetSceneAssetPath(row.AssetName), 0, row.ProcedureStr);
    }

    protected override void OnUpdate(Fsm<ProcedureComponent> procedureOwner, float elapseSeconds, float realElapseSeconds)
    {
        if (m_Next is { } next)
        {
            procedureOwner.ChangeState(next);
        }
    }

    protected override void OnLeave(Fsm<ProcedureComponent> procedureOwner, bool isShutdown)
    {
        GameEntry.Event.Unsubscribe(LoadSceneEventArgs.EventId, OnLoadScene);
        base.OnLeave(procedureOwner, isShutdown);
    }

    private void OnLoadScene(object? sender, GameEventArgs args)
    {
        var e = (LoadSceneEventArgs)args;
        if (e.What == SceneEvent.Failure)
        {
            Log.Error($"Load scene '{e.SceneAssetName}' failure, error message '{e.ErrorMessage}'.");
        }
        if (e.What != SceneEvent.Success || e.UserData is not string procedure)
        {
            return;
        }
        // Needs the full name with its namespace, as in "Vantry.Game.ProcedureMain". An unknown
        // name gives null, not an exception.
        m_Next = typeof(ProcedureChangeScene).Assembly.GetType(procedure);
        if (m_Next == null || !Owner!.HasState(m_Next))
        {
            Log.Error($"没有对应的流程--->>{procedure}");
            m_Next = null;
        }
        // The login goes on behind the loading form.
        if (m_Next != typeof(ProcedureLogin))
        {
            // A null m_Next gets here too, so the loading form also closes after an unknown phase.
            LoadingManager.Instance.Close();
        }
    }
}
