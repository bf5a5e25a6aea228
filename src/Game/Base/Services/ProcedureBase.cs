namespace Vantry.Game;

/// <summary>The base of all phases of the program.</summary>
public abstract class ProcedureBase : Procedure
{
    protected const string NextSceneId = "NextSceneId";

    private const float c_RetrySeconds = 1;

    private static readonly long s_StartMilliseconds = Environment.TickCount64;

    /// <summary>Null when the phase has ended.</summary>
    protected Fsm<ProcedureComponent>? Owner { get; private set; }

    /// <summary>Ends with the phase, and with it everything that was started in it.</summary>
    protected Scope Scope { get; } = new();

    /// <summary>Whether forms can't be shown yet. Questions are then answered with "confirm".</summary>
    public abstract bool UseNativeDialog { get; }

    /// <summary>Whether the player is still on the way into the game. If the connection breaks then, the game has to restart.</summary>
    public virtual bool IsEnteringGame => false;

    /// <summary>The seconds since the start of the program, for the log.</summary>
    protected static string Time =>
        ((Environment.TickCount64 - s_StartMilliseconds) / 1000f).ToString("0.000", CultureInfo.InvariantCulture);

    protected static GameEntranceForm EntranceForm => GameEntry.BuiltinData.GetGameEntranceForm();

    /// <summary>Goes to another scene, and to the phase in the scene's row.</summary>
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

    protected void ChangeProcedure<T>()
        where T : ProcedureBase => Owner!.ChangeState<T>();

    /// <summary>Repeats a phase, because the server may just be starting.</summary>
    protected void RetryFrom(Type procedure)
    {
        string server = new Uri(GameEntry.BuiltinData.BuildInfo.CheckPackageUrl).GetLeftPart(UriPartial.Authority);
        EntranceForm.SetProgress(0, Texts.Get("UI/Connection/TryingAgain"), Http.GetUnreachableText(server));
        Scope.Delay(c_RetrySeconds, () => Owner!.ChangeState(procedure)).UsesRealTime = true;
    }
}

public static class ProcedureExtension
{
    /// <summary>The present phase; null if it isn't one of the game's.</summary>
    public static ProcedureBase? GetCurrentProcedure(this ProcedureComponent procedureComponent) =>
        procedureComponent.CurrentProcedure as ProcedureBase;
}
