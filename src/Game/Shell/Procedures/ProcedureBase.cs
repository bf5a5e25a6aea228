namespace Vantry.Game;

/// <summary>A phase of the program.</summary>
public abstract class ProcedureBase : Procedure
{
    protected const string NextSceneId = "NextSceneId";

    private const float c_Patience = 1;

    private static readonly long s_Start = Environment.TickCount64;

    /// <summary>Set while the phase lasts.</summary>
    protected Fsm<ProcedureComponent>? Owner { get; private set; }

    /// <summary>What the phase starts ends with it.</summary>
    protected Scope Scope { get; } = new();

    /// <summary>Nobody can be asked anything yet: questions are answered with yes.</summary>
    public abstract bool UseNativeDialog { get; }

    /// <summary>The player isn't in yet: what breaks here ends the way to the game.</summary>
    public virtual bool IsOnTheWayIn => false;

    /// <summary>Seconds since the program began, for the log.</summary>
    protected static string Time => ((Environment.TickCount64 - s_Start) / 1000f).ToString("0.000", CultureInfo.InvariantCulture);

    protected static GameEntranceForm EntranceForm => GameEntry.BuiltinData.GetGameEntranceForm();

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
    }

    protected override void OnLeave(Fsm<ProcedureComponent> procedureOwner, bool isShutdown)
    {
        Scope.End();
        Owner = null;
    }

    protected void ChangeProcedure<T>() where T : ProcedureBase => Owner!.ChangeState<T>();

    /// <summary>A server that starts at this moment, or comes back, is found without starting anew.</summary>
    protected void TryAgainFrom(Type procedure)
    {
        EntranceForm.SetProgress(0, Texts.Say("连接不上小岛，正在重试..."));
        Scope.Delay(c_Patience, () => Owner!.ChangeState(procedure)).UsesRealTime = true;
    }
}

public static class ProcedureExtension
{
    /// <summary>The phase that the program is in, if it is one of the game's own.</summary>
    public static ProcedureBase? GetCurrentProcedure(this ProcedureComponent procedureComponent) =>
        procedureComponent.CurrentProcedure as ProcedureBase;
}
