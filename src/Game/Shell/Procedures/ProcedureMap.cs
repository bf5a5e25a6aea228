using System.Numerics;

namespace Vantry.Game;

/// <summary>The base of phases on a map. It controls touches and the camera, and closes the map's forms at the end.</summary>
public abstract class ProcedureMap : ProcedureBase
{
    private const int c_MainFormPriority = 120;
    private const float c_ZoomTime = 0.5f;
    private const double c_RestSeconds = 3;
    private const int c_MaxGrowthMegabytes = 48;
    private const double c_ArrivalSeconds = 60;

    private static readonly UIGroupId[] s_UpperGroups = [UIGroupId.Default, UIGroupId.Dialog, UIGroupId.Loading];

    private Owned? m_MemoryRelease;
    private double m_ArrivedAt;

    public override bool UseNativeDialog => false;

    protected static DRMapDef MapDef => MapMgr.Instance.MapDef!;

    private static bool IsIdle => !GuideManager.Instance.IsGuideRunning && Array.TrueForAll(s_UpperGroups, GameEntry.UI.IsIdle);

    private static UGuiForm? TopForm
    {
        get
        {
            if (GuideManager.Instance.IsGuideRunning)
            {
                return null;
            }

            var topGroup = Array.FindLast(s_UpperGroups, static group => !GameEntry.UI.IsIdle(group));
            return topGroup is UIGroupId.Default or UIGroupId.Dialog ? GameEntry.UI.GetUIGroup(topGroup).CurrentUIForm as UGuiForm : null;
        }
    }

    protected override void OnEnter(Fsm<ProcedureComponent> procedureOwner)
    {
        base.OnEnter(procedureOwner);
        m_ArrivedAt = Clock.RealNow;
        Scope.Subscribe(
            CloseUIFormCompleteEventArgs.EventId,
            (_, _) =>
            {
                m_MemoryRelease?.End();
                m_MemoryRelease = Scope.Run(ReleaseMemory());
            }
        );
    }

    /// <summary>Escape closes what is open on a form or the map, then the topmost form, and then the game.</summary>
    protected override void OnUpdate(Fsm<ProcedureComponent> fsm, float elapseSeconds, float realElapseSeconds)
    {
        if (!Input.Keys.Any(static key => key.Key == Key.Escape))
        {
            return;
        }

        if (TopForm is { IsModeless: true, ClosesOnEscape: true } card)
        {
            // The card is above everything else that is open, but doesn't cover the close buttons there, so it is closed first.
            card.UIMaskClose();
        }
        else if (EscapeHandler.FindTopmost() is { } handler)
        {
            handler.Invoke();
        }
        else if (IsIdle)
        {
            if (!GameEntry.GameEntityMoverManager.TryDeSelect())
            {
                GameEntry.QuickSDKMgr.Exit();
            }
        }
        else if (FindCloseButton() is { } closeButton)
        {
            Pointers.Click(closeButton);
        }
        else if (TopForm is { ClosesOnEscape: true } form)
        {
            form.UIMaskClose();
        }
        else if (GuideManager.Instance is { IsGuideRunning: true, CurrentGuideStep: { isFinger: true } step })
        {
            // A guide that only points at something ends, as after a tap beside it.
            GuideManager.Instance.CutDone(needNext: false, step.FingerForced);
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
    /// <param name="farthest">The largest size of the camera.</param>
    /// <param name="board">The tiles of the map; null for those of the merge map or the home.</param>
    protected static void EnterLevel(float nearest, float farthest, Board? board = null)
    {
        GameEntry.InputManager.EnterInput(MapDef.MapType, board);
        GameEntry.GameEntityMoverManager.EnterGameEntityMover(MapDef.MapType);
        GameEntry.CameraManager.EnterCamera(nearest, farthest);
    }

    protected static void LockCamera(bool isLocked) =>
        GameEntry.CameraManager.IsLocked = GameEntry.CameraManager.ProhibitZooming = isLocked;

    // Only a close button that the player could tap counts, because guides and loading forms cover it to keep the player in a form.
    private static CloseButton? FindCloseButton()
    {
        List<CloseButton> buttons = [];
        Roots.UI.GetAllInChildren(buttons);
        var pointers = Framework.Get<Pointers>();
        return buttons.FindLast(button =>
            pointers.Pick(Screen.FromUI(button.ToWorld((new Vector2(0.5f) - button.Pivot) * button.Size))) == button
        );
    }

    // Releases the memory of closed forms, one small step a frame, while nothing is open or touched. It waits for a rest, because just after a page has closed
    // the player reaches for the next thing. In the first minute on a map it always does so, later only if much memory is used.
    private IEnumerator<Wait> ReleaseMemory()
    {
        double restsSince = Clock.RealNow;
        yield return Wait.Until(() =>
        {
            restsSince = Input.IsDown ? Clock.RealNow : restsSince;
            return Clock.RealNow - restsSince >= c_RestSeconds;
        });
        if (!Display.IsRendering || Clock.RealNow - m_ArrivedAt > c_ArrivalSeconds && NativeMemory.Growth < c_MaxGrowthMegabytes)
        {
            yield break;
        }

        foreach (var steps in (IEnumerator<Wait>[])[Sprites.CompactPages(), NativeMemory.FreeUnusedMemoryInSteps()])
        {
            while (IsIdle && steps.MoveNext())
            {
                yield return steps.Current;
                yield return Wait.Until(static () => !Input.IsDown);
            }
        }
    }

    protected static void PlaceCamera(Vector2 position, float size)
    {
        GameEntry.CameraManager.UpdateMainCameraOrthographicSize(size);
        GameEntry.CameraManager.SetCamera(position);
    }

    /// <summary>Opens the clouds, and then calls <c>next</c>; at once if there are no clouds.</summary>
    protected static void CloseTransition(Action next)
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

    /// <summary>Opens the map's main form, or lets an open one slide in again, and moves the camera nearer.</summary>
    protected void OpenMainForm(UIFormId form, float size, object? userData = null)
    {
        if (GameEntry.UI.OpenUIFormAndSetPriority(form, c_MainFormPriority, userData) == null)
        {
            GameEntry.Event.Fire(this, PlayOpenAnimEventArgs.Create());
        }

        GameEntry.CameraManager.PlayCameraZoomAnim(size, c_ZoomTime);
        // A timer, because the zoom may be interrupted and then doesn't call back.
        Scope.Delay(c_ZoomTime, static () => LockCamera(false));
    }
}
