namespace Vantry.Game;

/// <summary>A phase of the program.</summary>
public abstract class ProcedureBase : Procedure
{
    protected const string NextSceneId = "NextSceneId";

    /// <summary>Set while the phase lasts.</summary>
    protected Fsm<ProcedureComponent>? Owner { get; private set; }

    /// <summary>What the phase starts ends with it.</summary>
    protected Scope Scope { get; } = new();

    /// <summary>Nobody can be asked anything yet: questions are answered with yes.</summary>
    public abstract bool UseNativeDialog { get; }

    /// <summary>Leaves for another scene, and the phase that its row names.</summary>
    public void ChangeScene(int sceneId)
    {
        Owner!.SetData(NextSceneId, sceneId);
        Owner.ChangeState<ProcedureChangeScene>();
    }

    protected override void OnEnter(Fsm<ProcedureComponent> procedureOwner)
    {
        Owner = procedureOwner;
        Scope.Name = GetType().Name;
        Scope.Restart();
        Log.Info($"{GetType().Name} {Environment.TickCount64 - s_Start} ms");
    }

    protected override void OnLeave(Fsm<ProcedureComponent> procedureOwner, bool isShutdown)
    {
        Scope.End();
        Owner = null;
    }

    protected void ChangeProcedure<T>() where T : ProcedureBase => Owner!.ChangeState<T>();

    private static readonly long s_Start = Environment.TickCount64;
}
