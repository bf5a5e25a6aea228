namespace Vantry.Game;

/// <summary>Runs a guide from its first step to its last.</summary>
public sealed partial class GuideManager : MapGuides
{
    private GuideForm? m_GuidePanel;

    public static new GuideManager Instance => SingletonHolder<GuideManager>.Instance;
    public static bool HasInstance => SingletonHolder<GuideManager>.HasInstance;

    /// <summary>The main form of the map, which guides show and hide.</summary>
    public MainForm? m_MainForm { get; set; }

    public void ShowGuide(GuideID guide)
    {
        if (GetConfig(guide) is not { } config)
        {
            return;
        }

        Log.Info("新手引导Show:" + guide);
        ClearGuide();
        currentGuideId = guide;
        if (m_GuidePanel is { Available: true })
        {
            IsGuideRunning = true;
            m_GuidePanel.ShowNewGuide(config);
            return;
        }

        GameEntry.UI.OpenUIForm(
            UIFormId.GuideForm,
            (Action<GuideForm>)(
                form =>
                {
                    m_GuidePanel = form;
                    // Another guide may have been requested while the form was loading. The last one starts.
                    if (GetConfig(currentGuideId) is { } latest)
                    {
                        IsGuideRunning = true;
                        form.ShowNewGuide(latest);
                    }
                }
            )
        );
    }

    /// <summary>Ends the current guide.</summary>
    /// <param name="needNext">Whether the next popup in the queue may open.</param>
    /// <param name="doNotDone">Whether the guide stays unfinished, so that it can start again.</param>
    public void CutDone(bool needNext, bool doNotDone)
    {
        var guide = currentGuideId;
        bool wasRunning = IsGuideRunning;
        ClearGuide();
        if (!wasRunning)
        {
            return;
        }

        if (doNotDone)
        {
            GameEntry.UIPopupMgr.AddPopup(guide, isCheck: false, isTryShowNext: needNext);
            return;
        }

        SaveAtEnd(guide);
        if (needNext)
        {
            GameEntry.UIPopupMgr.TryShowNextPopup();
        }
    }

    /// <summary>Called after the last step of a guide.</summary>
    public void GuideDone(GuideID guide)
    {
        GuideDoneBeforeDelay(guide);
        GameEntry.Event.Fire(this, GuideEventArgs.Create(GuideMonment.GuideDone, guide));
        var next = GetConfig(guide) is { NeedSave: true } ? Resolve(guide) : GuideID.None;
        if (next > (GuideID)c_NewUserIdStart)
        {
            next = CheckNewUserGuide(next);
        }
        else if (next != GuideID.None)
        {
            ShowGuide(next);
        }

        if (next == GuideID.None)
        {
            GameEntry.UIPopupMgr.TryShowNextPopup();
        }
    }

    /// <summary>Marks a guide as finished while it is still running, because the player has reached its goal.</summary>
    public void GuideDoneBeforeDelay(GuideID guide)
    {
        SaveAtEnd(guide);
        ThinkingAnalyticsMgr.Guide(guide, -1);
    }

    /// <summary>Hides everything that a guide shows, and allows all input.</summary>
    public void ClearGuide()
    {
        m_GuidePanel?.Clear();
        IsGuideRunning = false;
        currentGuideId = GuideID.None;
    }

    /// <summary>Stores the current step, and shows or hides the main form for it.</summary>
    internal void BeginStep(GuideStepConfig step)
    {
        CurrentGuideStep = step;
        NotifySetMainForm(step.isShowMainForm);
    }

    /// <summary>Shows or hides the main form of the map.</summary>
    internal void NotifySetMainForm(bool isShown)
    {
        if (m_MainForm is { Available: true } form && form.ActiveSelf != isShown)
        {
            form.UpdateGuideCheck(isShown);
        }
    }

    public override void GuideHideFinger() => m_GuidePanel?.HideFinger();

    public override void GuideRepeat() => m_GuidePanel?.Repeat();

    public override void FingerCheckGuideSuccess() => m_GuidePanel?.CheckAutoNext();

    private void SaveAtEnd(GuideID guide)
    {
        if (GetConfig(guide) is { NeedPlayDone: true, NeedSave: true } config)
        {
            GuideSave(guide, config.FrontID);
        }
    }
}
