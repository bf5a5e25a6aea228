/*
 * Starts the server as a task in OnEnter and polls it in OnUpdate until it has finished. A failed
 * start ends in a problem message that restarts the game, and a result of true in a notice that
 * the player must confirm. After that the resource mode decides which phase comes next.
 */
namespace Vantry.Game;

/// <summary>Waits for the game's own server, and chooses where the game's files come from.</summary>
public sealed class ProcedureSplash : ProcedureBase
{
    /// <summary>
    /// Matters only when no other resource mode applies: the version check waits until this is
    /// true.
    /// </summary>
    private bool b_CheckVer;
    /// <summary>
    /// Null while a message is shown, which makes OnUpdate idle until the player has answered.
    /// </summary>
    private Task<bool>? m_Server;

    public override bool UseNativeDialog => true;

    protected override void OnEnter(Fsm<ProcedureComponent> procedureOwner)
    {
        base.OnEnter(procedureOwner);
        Log.Info("--ProcedureSplash---OnEnter--------");
        EntranceForm.SetProgress(0, Texts.Get("UI/Connection/Connecting"));
        m_Server = GameEntry.BuiltinData.StartServer();
        // The player may be logged in to the channel already.
        b_CheckVer = GameEntry.QuickSDKMgr.loginSuccess;
        Scope.Subscribe<QuickYSEventArgs>(_ =>
        {
            Log.Info("可更新模式");
            b_CheckVer = true;
        });
    }

    protected override void OnUpdate(Fsm<ProcedureComponent> procedureOwner, float elapseSeconds, float realElapseSeconds)
    {
        if (m_Server is not { IsCompleted: true } server)
        {
            return;
        }

        // Checked before Result, which would throw for a failed task. GetBaseException takes the
        // real error out of the task's AggregateException, so that its type can be tested below.
        if (server.Exception?.GetBaseException() is { } error)
        {
            m_Server = null;
            // File errors explain themselves by their message; others are logged in full, with the
            // stack trace.
            Log.Error(error is IOException or UnauthorizedAccessException ? error.Message : $"The game server: {error}");
            string reason = error is IslandLostException lost ? Texts.Get("UI/SavedGame/Damaged", lost.KeptAs) : error.Message;
            EntranceForm.ShowProblem(reason, static () => GameEntry.Shutdown(ShutdownType.Restart));
            return;
        }

        if (server.Result)
        {
            // Cleared first, or the notice would be shown again in each frame. Its button puts in
            // a finished task with the result false, so the next update passes this branch and
            // goes on.
            m_Server = null;
            EntranceForm.ShowNotice(
                Texts.Get("UI/SavedGame/Older"),
                Texts.Get("UI/SavedGame/OlderText"),
                Texts.Get("Common/Btn/GoOn"),
                () => m_Server = Task.FromResult(false)
            );
            return;
        }

        ChooseNextProcedure();
    }

    protected override void OnLeave(Fsm<ProcedureComponent> procedureOwner, bool isShutdown)
    {
        base.OnLeave(procedureOwner, isShutdown);
        Log.Info("--ProcedureSplash---OnLeave--------");
    }

    /// <summary>
    /// If no branch applies, nothing changes and the finished task stays, so OnUpdate calls this
    /// again each frame until the login sets b_CheckVer.
    /// </summary>
    private void ChooseNextProcedure()
    {
        if (GameEntry.Resource.EditorResourceMode)
        {
            Log.Info("Editor resource mode detected.");
            ChangeProcedure<ProcedurePreload>();
        }
        else if (GameEntry.Resource.Mode == ResourceMode.Package)
        {
            Log.Info("Package resource mode detected.");
            ChangeProcedure<ProcedureInitResources>();
        }
        else if (GameEntry.Resource.Mode == ResourceMode.Cdn)
        {
            Log.Info($"Updatable resource mode detected.{Time}");
            ChangeProcedure<ProcedureLoadPackage>();
        }
        else if (b_CheckVer)
        {
            Log.Info("Updatable resource mode detected.");
            ChangeProcedure<ProcedureCheckVersion>();
        }
    }
}
