namespace Vantry.Game;

// Runs a guide from its first step to its last.
public partial class GuideManager
{
    private readonly Onlookers m_Onlookers = new();
    private GuideForm? m_GuidePanel;
    private ElfEntity? m_GuideElf;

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
        GameEntry.UI.OpenUIForm(UIFormId.GuideForm, (Action<GuideForm>)(form =>
        {
            m_GuidePanel = form;
            // Another guide may have been requested while the form was loading. The last one starts.
            if (GetConfig(currentGuideId) is { } latest)
            {
                IsGuideRunning = true;
                form.ShowNewGuide(latest);
            }
        }));
    }

    /// <summary>Ends the current guide.</summary>
    /// <param name="needNext">Whether the next popup in the queue may open.</param>
    /// <param name="doNotDone">Whether the guide stays unfinished, so that it can start again.</param>
    public void CutDone(bool needNext, bool doNotDone)
    {
        var (guide, wasRunning) = (currentGuideId, IsGuideRunning);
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
        if (next > (GuideID)c_NewUser)
        {
            next = CheckNewUserGuide(next);
        }
        else if (next != GuideID.None)
        {
            ShowGuide(next);
        }
        if (next == GuideID.None)
        {
            m_GuidePanel?.ReturnView();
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
        (IsGuideRunning, currentGuideId) = (false, GuideID.None);
    }

    /// <summary>Stores the current step, and shows or hides the main form for it.</summary>
    internal void BeginStep(GuideStepConfig step)
    {
        CurrentGuideStep = step;
        NotifySetMainForm(step.isShowMainForm);
    }

    internal void EndStep()
    {
        if (CurrentGuideStep is not { } step)
        {
            return;
        }
        m_GuideElf?.HideGuideMask();
        (CurrentGuideStep, m_StartFinger, m_GuideElf) = (null, false, null);
        m_FinishGuideElfAutoCollect = step.isFinishGuideElfAutoCollect;
        m_Onlookers.ShowAll();
        foreach (var cell in step.ScreenMaskListPos)
        {
            TileMgr.Instance.GetTile(cell.X, cell.Y)?.HideGuideBoardMask();
        }
        GameEntry.CameraManager.ProhibitZooming = false;
    }

    /// <summary>Shows or hides the main form of the map.</summary>
    internal void NotifySetMainForm(bool isShown)
    {
        if (m_MainForm is { Available: true } form && form.ActiveSelf != isShown)
        {
            form.UpdateGuideCheck(isShown);
        }
    }

    /// <summary>Fades out elves and the player's figure where they cover what the step shows on the map.</summary>
    internal void ClearView(GuideStepConfig step) =>
        m_Onlookers.Fade([.. step.ScreenMaskListPos.Append(step.ScreenFingerStartPos).Append(step.ScreenFingerEndPos)
            .Select(static cell => GameUtility.GetTileV2PosByCoord(cell.X, cell.Y))], m_GuideElf);

    /// <summary>Shows the map as usual while the guide waits.</summary>
    internal void ResetView()
    {
        m_Onlookers.ShowAll();
        m_GuideElf?.HideGuideMask();
    }

    /// <summary>Shows the finger, and selects the elf that it points at.</summary>
    internal void StartFinger()
    {
        m_StartFinger = true;
        if (CurrentGuideStep is not { ScreenFingerType: c_ElfToWork, ScreenFingerStartPos: var start } step)
        {
            return;
        }
        ElfMgr.Instance.NotifyGuideElfEnable(() =>
        {
            if (CurrentGuideStep == step)
            {
                m_GuideElf = ElfMgr.Instance.SetGuideElf(GameUtility.GetTileV3PosByCoord(start.X, start.Y, true));
            }
        });
    }

    public void GuideHideFinger() => m_GuidePanel?.HideFinger();

    /// <summary>Shows again what to do, for a player who has tried something else.</summary>
    public void GuideRepeat() => m_GuidePanel?.Repeat();

    /// <summary>Called when the player has done what the finger shows.</summary>
    public void FingerCheckGuideSuccess() => m_GuidePanel?.CheckAutoNext();

    /// <summary>If the player takes another elf than the finger points at, the guide continues with that one.</summary>
    public void TakeGuideElf(ElfEntity elf)
    {
        if (m_StartFinger && CurrentGuideStep is { ScreenFingerType: c_ElfToWork } && m_GuideElf is { } other && other != elf && !other.IsElfWorkState)
        {
            other.HideGuideMask();
            other.ToIdle(-1);
            elf.GuidePos = other.GuidePos;
            elf.TryShowGuideMask();
            m_GuideElf = elf;
        }
    }

    /// <summary>Whether a step begins with an elf that stands on this tile.</summary>
    internal static bool BeginsWithElf(GuideStepConfig step, GuideCell cell) =>
        step.ScreenFingerType == c_ElfToWork && IsAt(step.ScreenFingerStartPos, (cell.X, cell.Y));

    /// <summary>Whether the finger points at this elf.</summary>
    public bool GuideElfCheckSelected(ElfEntity elf) => m_StartFinger && m_GuideElf == elf;

    internal bool IsGuideElfAtWork => m_GuideElf is { Available: true, IsElfWorkState: true };

    /// <summary>Whether the guide allows these tiles as a target. Without a guide all tiles are allowed.</summary>
    public bool CheckGuideSelectEnd(MetaTile? metaTile) =>
        !IsScreenGuideFingerEnable || !m_StartFinger || metaTile?.Tiles.Any(tile => CheckGuideSelectEnd((tile.X, tile.Y))) == true;

    /// <summary>Whether the guide allows this item or elf as a target.</summary>
    public bool CheckGuideSelectEntityInteractive(EntityInteractive interactive) => CurrentGuideStep?.ScreenFingerType switch
    {
        c_ElfToWork => interactive is ElfEntityInteractive,
        c_FogSign => interactive is UIButtonEntityInteractive,
        _ => false
    };

    private void SaveAtEnd(GuideID guide)
    {
        if (GetConfig(guide) is { NeedPlayDone: true, NeedSave: true } config)
        {
            GuideSave(guide, config.FrontID);
        }
    }
}
