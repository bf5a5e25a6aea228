namespace Vantry.Game;

/// <summary>
/// Runs guides, one step after another. No step holds the player for good: what can't be done any more is given up, and after a while a button ends
/// whatever takes presses away.
/// </summary>
public sealed partial class GuideForm : UGuiForm
{
    private const float c_Placing = 0.75f, c_Patience = 2, c_Rescue = 8;

    // What is started for a guide ends with it.
    private readonly Scope m_Run = new(nameof(GuideForm));
    private GuideConfig? m_Config;
    private GuideStepConfig? m_Step;
    private int m_StepIndex;
    private bool m_IsShown, m_IsPressed, m_IsPressedRight;
    private float m_Stuck;

    private static GuideManager Guides => GuideManager.Instance;

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        GameEntry.InputManager.PlotStoryInputLock = false;
        WhileOpen.Subscribe<TryHideGuideEventArgs>(_ =>
        {
            if (m_Step is { FingerForced: true })
            {
                Guides.CutDone(false, true);
            }
        });
        (userData as Action<GuideForm>)?.Invoke(this);
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        if (!isShutdown)
        {
            Guides.ClearGuide();
        }
        m_Run.End();
        base.OnClose(isShutdown, userData);
    }

    public void ShowNewGuide(GuideConfig config)
    {
        Clear();
        (m_Config, m_StepIndex) = (config, 0);
        ActiveSelf = true;
        if (config is { NeedSave: true, NeedPlayDone: false })
        {
            Guides.GuideSave(config.GuideID, config.FrontID);
        }
        CheckAutoNext();
        Fire(GuideMonment.GuideStart, 0);
    }

    /// <summary>Leaves the current step and goes on after its pause.</summary>
    public void CheckAutoNext()
    {
        float pause = MathF.Max(0, m_Step?.HideDelayTime ?? 0);
        bool isFrameHidden = m_Step is { isFinishGuideShowMainForm: true };
        HideStep();
        if (!isFrameHidden)
        {
            Guides.NotifySetMainForm(true);
        }
        m_Between.ActiveSelf = true;
        m_Run.Delay(pause, StartNext);
    }

    /// <summary>Forgets the guide, whatever it was doing.</summary>
    public void Clear()
    {
        m_Run.Restart();
        HideStep();
        Guides.NotifySetMainForm(true);
        (m_Config, m_Between.ActiveSelf, ActiveSelf) = (null, false, false);
    }

    protected override void OnUpdate(float elapseSeconds, float realElapseSeconds)
    {
        base.OnUpdate(elapseSeconds, realElapseSeconds);
        if (m_Between.ActiveSelf && (m_Stuck += elapseSeconds) > c_Rescue)
        {
            // Whatever was to come isn't coming.
            Guides.CutDone(true, false);
        }
        if (m_Step is not { } step || !m_IsShown)
        {
            return;
        }
        // What has opened over the map comes first.
        bool isCovered = step.isScreenMask && !(GameEntry.UI.IsIdle(UIGroupId.Default) && GameEntry.UI.IsIdle(UIGroupId.Dialog));
        m_Shown.ActiveSelf = !isCovered;
        if (isCovered)
        {
            return;
        }
        Point();
        if (step.isScreenMask)
        {
            Guides.ClearView(step);
        }
        else if (m_Target is { Active: true } && step.GuideExtraGameObjct == "")
        {
            Follow(step);
        }
        if (step.isFinger || m_Mask.Trigger != null)
        {
            WatchPresses();
        }
        if (step.isFinger || m_Step != step)
        {
            return;
        }
        // Something else may have come up, or gone away, that nobody planned.
        m_Stuck = CanGoOn(step) ? 0 : m_Stuck + (Input.Touches.Count > 0 ? 0 : elapseSeconds);
        if (m_Stuck > c_Patience)
        {
            Log.Info($"{m_Config?.GuideID}: step {m_StepIndex} can't be done any more.");
            Guides.CutDone(true, false);
        }
    }

    private void Fire(GuideMonment moment, int step) => GameEntry.Event.Fire(this, GuideEventArgs.Create(moment, m_Config!.GuideID, step));

    private void StartNext()
    {
        var config = m_Config!;
        if (m_StepIndex >= config.steps.Count)
        {
            Guides.ClearGuide();
            Guides.GuideDone(config.GuideID);
            return;
        }
        var step = m_Step = config.steps[m_StepIndex];
        Fire(GuideMonment.StartStep, m_StepIndex);
        ThinkingAnalyticsMgr.Guide(config.GuideID, m_StepIndex);
        Guides.BeginStep(step);
        if (step is { isPlot: true, PlotID: > 0 })
        {
            m_Run.Run(TellInPeace(step));
        }
        else if (step.delayTime > 0)
        {
            m_Run.Delay(step.delayTime, () =>
            {
                GameEntry.UIPopupMgr.RemovePopup(config.GuideID);
                ShowStep(step);
            });
        }
        else
        {
            ShowStep(step);
        }
    }

    // What the player has just got is looked at first.
    private IEnumerator<Wait> TellInPeace(GuideStepConfig step)
    {
        m_Between.ActiveSelf = false;
        yield return Wait.Until(static () => !GameEntry.UI.IsOpenOrLoading(UIFormId.RewardInfoForm));
        Tell(step);
    }

    private void Tell(GuideStepConfig step)
    {
        // A guide that has taken over meanwhile goes its own way.
        bool isCurrent = true;
        m_Run.OnEnd(() => isCurrent = false);
        m_Between.ActiveSelf = ActiveSelf = false;
        int? story = GameEntry.UI.OpenUIForm(UIFormId.PlotStoryForm, new PlotStoryParams(step.PlotMode == 3 ? 1 : step.PlotMode, step.PlotID)
        {
            OnCloseComplete = () =>
            {
                if (isCurrent)
                {
                    ActiveSelf = true;
                    m_StepIndex++;
                    Fire(GuideMonment.NextStep, m_StepIndex);
                    CheckAutoNext();
                }
            }
        });
        if (story == null)
        {
            // Another story is being told.
            Guides.CutDone(false, true);
        }
    }

    private void GoOn()
    {
        Fire(GuideMonment.NextStep, m_StepIndex);
        if (m_Step is { isFinger: false })
        {
            ThinkingAnalyticsMgr.Guide(m_Config!.GuideID, m_StepIndex);
        }
        CheckAutoNext();
    }

    // Where a finger only points, everything stays free. A press on what it means leads on, any other one ends the guide.
    private void WatchPresses()
    {
        if (Input.WentDown)
        {
            (m_IsPressed, m_IsPressedRight) = (true, m_Target is { Active: true } && m_Mask.PlaceOf(m_Target).Contains(PressPlace().X, -PressPlace().Y));
        }
        if (!m_IsPressed || !Input.WentUp)
        {
            return;
        }
        m_IsPressed = false;
        if (m_IsPressedRight)
        {
            GoOn();
        }
        else if (m_Step!.isFinger)
        {
            Guides.CutDone(false, m_Step.FingerForced);
        }
    }

    private Vector2 PressPlace() => m_Mask.ToLocal(Screen.ToUI(GameEntry.InputManager.MouseFingerPosition));

    private bool CanGoOn(GuideStepConfig step)
    {
        if (step.isScreenMask)
        {
            return !step.isScreenFinger || GuideManager.CanFinish(step);
        }
        // Something to press must be there, and nothing before it.
        return !step.Forced || m_Target is { Active: true } target && Framework.Get<Pointers>().Pick(Screen.FromUI(MiddleOf(target))) is { } top
            && (IsIn(top, target) || IsIn(target, top));
    }

    private static bool IsIn(Node? node, UINode above)
    {
        while (node != null && node != above)
        {
            node = node.Parent;
        }
        return node != null;
    }
}
