namespace Vantry.Game;

/// <summary>Runs guides step by step. A player can't get stuck in a step: a guide ends when its step can't be done any more.</summary>
public sealed partial class GuideForm : UGuiForm
{
    private const float c_OpeningSeconds = 0.75f;
    private const float c_Patience = 2;
    private const float c_MaxSecondsBetweenSteps = 8;

    // Everything that was started for a guide ends with this scope.
    private readonly Scope m_Run = new(nameof(GuideForm));
    private GuideConfig? m_Config;
    private GuideStepConfig? m_Step;
    private int m_StepIndex;
    private bool m_IsShown;
    private bool m_IsPressed;
    private bool m_IsPressedRight;
    private float m_Stuck;

    private static GuideManager Guides => GuideManager.Instance;

    // If the player doesn't have to do anything, the form below can be closed during the guide.
    protected override bool IsHint => m_Config?.steps.TrueForAll(static step => step is { Forced: false, isScreenMask: false }) == true;

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        GameEntry.InputManager.PlotStoryInputLock = false;
        WhileOpen.Subscribe<TryHideGuideEventArgs>(_ =>
        {
            if (m_Step is { FingerForced: true })
            {
                Guides.CutDone(needNext: false, doNotDone: true);
            }
        });
        EndWithFormBelow(() =>
        {
            if (m_Target is not CloseButton)
            {
                Guides.CutDone(needNext: false, m_Step is { FingerForced: true });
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
        m_Config = config;
        m_StepIndex = 0;
        ActiveSelf = true;
        if (config is { NeedSave: true, NeedPlayDone: false })
        {
            Guides.GuideSave(config.GuideID, config.FrontID);
        }

        CheckAutoNext();
        if (config.steps is [var first, ..])
        {
            // Otherwise the buttons around the map would appear for a frame between two lessons that hide them.
            Guides.NotifySetMainForm(first.isShowMainForm);
        }

        Fire(GuideMonment.GuideStart, 0);
    }

    /// <summary>Ends the current step, and begins the next one after a pause.</summary>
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
        m_Run.Run(GoOn(pause));
    }

    /// <summary>Ends the guide and hides everything that it shows.</summary>
    public void Clear()
    {
        m_Run.Restart();
        HideStep();
        Guides.NotifySetMainForm(true);
        m_Config = null;
        m_Between.ActiveSelf = false;
        ActiveSelf = false;
    }

    protected override void OnUpdate(float elapseSeconds, float realElapseSeconds)
    {
        base.OnUpdate(elapseSeconds, realElapseSeconds);
        if (m_Between.ActiveSelf)
        {
            m_Stuck += elapseSeconds;
            if (m_Stuck > c_MaxSecondsBetweenSteps)
            {
                // The next step should have begun by now, so the guide is given up.
                Guides.CutDone(needNext: true, doNotDone: false);
            }
        }

        if (m_Step is not { } step || !m_IsShown)
        {
            return;
        }

        // The guide waits while anything lies above it and while rewards are shown. On the map it also waits for all other forms, and for
        // the elf that does what the guide has asked for.
        bool isWaiting =
            GameEntry.UI.HasUIForm(UIFormId.RewardInfoForm)
            || !(GameEntry.UI.IsIdle(UIGroupId.Loading) && GameEntry.UI.IsIdle(UIGroupId.Dialog))
            || step.isScreenMask && (Guides.IsGuideElfAtWork || !GameEntry.UI.IsIdle(UIGroupId.Default));
        m_Shown.ActiveSelf = !isWaiting;
        if (isWaiting)
        {
            Guides.ResetView();
            if (m_IsPressed)
            {
                // Clouds or a dialog may appear in the same frame in which the finger leaves the target.
                WatchPresses();
            }

            return;
        }

        Point();
        if (step.isScreenMask)
        {
            Guides.ClearView(step);
        }
        else if (m_Target is { Active: true })
        {
            FollowTarget(step);
        }

        if (step.isFinger || m_Mask.TapTarget != null)
        {
            WatchPresses();
        }

        if (!step.isFinger && m_Step == step)
        {
            EndIfStuck(step, elapseSeconds);
        }
    }

    private void EndIfStuck(GuideStepConfig step, float elapseSeconds)
    {
        // Something unexpected may have made the step impossible, such as another form or a target that is gone.
        m_Stuck = CanFinishStep(step) ? 0 : m_Stuck + (Input.Touches.Count > 0 ? 0 : elapseSeconds);
        if (m_Stuck > c_Patience)
        {
            Log.Info($"{m_Config?.GuideID}: step {m_StepIndex} can't be done any more.");
            Guides.CutDone(needNext: true, doNotDone: false);
        }
    }

    private void Fire(GuideMonment moment, int step) => GameEntry.Event.Fire(this, GuideEventArgs.Create(moment, m_Config!.GuideID, step));

    private IEnumerator<Wait> GoOn(float pause)
    {
        // The next lesson may be about what a merge brings, and a busy server takes a while to confirm it.
        double end = Clock.Now + pause;
        yield return Wait.Until(() =>
            Clock.Now >= end && !ItemMgr.Instance.IsReplaying && !ItemMgr.Instance.ItemDic.Values.Any(static item => item.IsMerging)
        );
        StartNext();
    }

    private void StartNext()
    {
        var config = m_Config!;
        if (m_StepIndex >= config.steps.Count)
        {
            Guides.ClearGuide();
            Guides.GuideDone(config.GuideID);
            return;
        }

        var step = config.steps[m_StepIndex];
        m_Step = step;
        Fire(GuideMonment.StartStep, m_StepIndex);
        ThinkingAnalyticsMgr.Guide(config.GuideID, m_StepIndex);
        Guides.BeginStep(step);
        if (step is { isPlot: true, PlotID: > 0 })
        {
            m_Run.Run(PlayStoryWhenIdle(step));
        }
        else if (step.delayTime > 0)
        {
            m_Run.Delay(
                step.delayTime,
                () =>
                {
                    GameEntry.UIPopupMgr.RemovePopup(config.GuideID);
                    ShowStep(step);
                }
            );
        }
        else
        {
            ShowStep(step);
        }
    }

    // The story begins after the player has closed the form with the rewards.
    private IEnumerator<Wait> PlayStoryWhenIdle(GuideStepConfig step)
    {
        m_Between.ActiveSelf = false;
        yield return Wait.Until(static () => !GameEntry.UI.IsOpenOrLoading(UIFormId.RewardInfoForm));
        PlayStory(step);
    }

    private void PlayStory(GuideStepConfig step)
    {
        // Another guide may have started by the time that the story ends.
        bool isCurrent = true;
        m_Run.OnEnd(() => isCurrent = false);
        m_Between.ActiveSelf = ActiveSelf = false;
        int? story = GameEntry.UI.OpenUIForm(
            UIFormId.PlotStoryForm,
            new PlotStoryParams(step.PlotMode == 3 ? PlotStoryMode.OverMap : step.PlotMode, step.PlotID)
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
                },
            }
        );
        if (story == null)
        {
            // The story couldn't open because another one is running. The guide may start again later.
            Guides.CutDone(needNext: false, doNotDone: true);
        }
    }

    private void FinishStep()
    {
        Fire(GuideMonment.NextStep, m_StepIndex);
        if (m_Step is { isFinger: false })
        {
            ThinkingAnalyticsMgr.Guide(m_Config!.GuideID, m_StepIndex);
        }

        CheckAutoNext();
    }

    // A step with only a finger blocks no input. A tap on its target continues the guide, any other tap ends it.
    private void WatchPresses()
    {
        if (Input.WasPressedThisFrame)
        {
            m_IsPressedRight =
                m_Target is { Active: true }
                && m_Mask.BoundsOf(m_Target).Contains(PressPlace().X, -PressPlace().Y)
                && !Framework.Get<Pointers>().IsSecondClick(GameEntry.InputManager.MouseFingerPosition);
            // The second click of a double click was meant for what was there before.
            m_IsPressed = m_IsPressedRight || !Framework.Get<Pointers>().HasJustClicked;
        }

        if (!m_IsPressed || !Input.WasReleasedThisFrame)
        {
            return;
        }

        m_IsPressed = false;
        if (m_IsPressedRight)
        {
            FinishStep();
        }
        else if (m_Step!.isFinger)
        {
            Guides.CutDone(needNext: false, m_Step.FingerForced);
        }
    }

    private Vector2 PressPlace() => m_Mask.ToLocal(Screen.ToUI(GameEntry.InputManager.MouseFingerPosition));

    private bool CanFinishStep(GuideStepConfig step)
    {
        if (step.isScreenMask)
        {
            return !step.isScreenFinger || GuideManager.CanFinish(step);
        }

        // A forced step needs a visible target that isn't covered by anything else.
        return !step.Forced
            || m_Target is { Active: true } target
                && Framework.Get<Pointers>().Pick(Screen.FromUI(MiddleOf(target))) is { } top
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
