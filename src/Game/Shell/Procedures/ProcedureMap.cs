namespace Vantry.Game;

/// <summary>A phase on a map: fingers and camera belong to it, and the map's forms leave with it.</summary>
public abstract class ProcedureMap : ProcedureBase
{
    private const int c_MainFormPriority = 120;
    private const float c_ZoomTime = 0.5f, c_Rest = 0.5f;
    private const int c_Much = 48;
    private const double c_Greetings = 60;

    private static readonly UIGroupId[] s_Over = [UIGroupId.Default, UIGroupId.Dialog, UIGroupId.Guide, UIGroupId.Loading];

    public override bool UseNativeDialog => false;

    protected static DRMapDef MapDef => MapMgr.Instance.MapDef!;

    private Owned? m_Tidying;
    private double m_Arrived;

    private static bool IsIdle => Array.TrueForAll(s_Over, GameEntry.UI.IsIdle);

    protected override void OnEnter(Fsm<ProcedureComponent> procedureOwner)
    {
        base.OnEnter(procedureOwner);
        m_Arrived = Clock.RealNow;
        Scope.Subscribe(CloseUIFormCompleteEventArgs.EventId, (_, _) =>
        {
            m_Tidying?.End();
            m_Tidying = Scope.Delay(c_Rest, () => m_Tidying = Scope.Run(TidyUp()));
        });
    }

    /// <summary>Whoever wants to go back from a map wants to leave.</summary>
    protected override void OnUpdate(Fsm<ProcedureComponent> fsm, float elapseSeconds, float realElapseSeconds)
    {
        if (Input.Keys.Any(static key => key.Key == Key.Escape) && IsIdle)
        {
            GameEntry.QuickSDKMgr.Exit();
        }
    }

    protected override void OnLeave(Fsm<ProcedureComponent> procedureOwner, bool isShutdown)
    {
        LeaveLevel();
        if (!isShutdown)
        {
            CloseForms();
        }
        base.OnLeave(procedureOwner, isShutdown);
    }

    protected virtual void LeaveLevel()
    {
        GameEntry.InputManager.LeaveInput();
        GameEntry.GameEntityMoverManager.LeaveGameEntityMover();
        GameEntry.CameraManager.LeaveCamera();
    }

    protected virtual void CloseForms() => GameEntry.UI.CloseUIForm(UIGroupId.Main, UIGroupId.Default, UIGroupId.Dialog);

    /// <param name="nearest">The smallest size of the camera.</param>
    /// <param name="farthest">The largest.</param>
    /// <param name="board">The tiles, where they aren't those of the merge map or the home.</param>
    protected static void EnterLevel(float nearest, float farthest, Board? board = null)
    {
        GameEntry.InputManager.EnterInput(MapDef.MapType, board);
        GameEntry.GameEntityMoverManager.EnterGameEntityMover(MapDef.MapType);
        GameEntry.CameraManager.EnterCamera(nearest, farthest);
    }

    protected static void LockCamera(bool isLocked) =>
        GameEntry.CameraManager.IsLocked = GameEntry.CameraManager.ProhibitZooming = isLocked;

    // What forms leave behind goes while nothing is open or touched: that of the greetings at once, later only when it is much. No frame does all of it.
    private IEnumerator<Wait> TidyUp()
    {
        if (!IsIdle || Input.IsDown || Clock.RealNow - m_Arrived > c_Greetings && NativeMemory.Growth < c_Much)
        {
            yield break;
        }
        for (var steps = Sprites.Gather(); steps.MoveNext();)
        {
            yield return steps.Current;
        }
        // The pages that are left go with the next picture.
        yield return Wait.Frame;
        if (IsIdle)
        {
            NativeMemory.TidyUp();
        }
    }

    protected static void PlaceCamera(Vector2 position, float size)
    {
        GameEntry.CameraManager.UpdateMainCameraOrthographicSize(size);
        GameEntry.CameraManager.SetCamera(position);
    }

    /// <summary>Opens the clouds, if they are closed, and goes on when they are gone.</summary>
    protected static void TakeDownTransition(Action next)
    {
        if (GameEntry.UI.GetUIForm(UIFormId.ChangeTransitionForm) is ChangeTransitionForm clouds)
        {
            clouds.Close(next);
        }
        else
        {
            next();
        }
    }

    /// <summary>Opens the map's main form, or lets one that is still open come in again, and brings the map nearer.</summary>
    protected void OpenMainForm(UIFormId form, float size, object? userData = null)
    {
        if (GameEntry.UI.OpenUIFormAndSetPriority(form, c_MainFormPriority, userData) == null)
        {
            GameEntry.Event.Fire(this, PlayOpenAnimEventArgs.Create());
        }
        GameEntry.CameraManager.PlayCameraZoomAnim(size, c_ZoomTime);
        // Something on the map may call the view away before it is near.
        Scope.Delay(c_ZoomTime, static () => LockCamera(false));
    }
}
