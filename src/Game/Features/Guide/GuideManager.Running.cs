namespace Vantry.Game;

// A guide from its first step to its end.
public partial class GuideManager
{
    private readonly Onlookers m_Onlookers = new();
    private GuideForm? m_GuidePanel;
    private ElfEntity? m_GuideElf;

    /// <summary>The frame of the map, which guides show and hide.</summary>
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
            // Whoever came last while it was loading.
            if (GetConfig(currentGuideId) is { } latest)
            {
                IsGuideRunning = true;
                form.ShowNewGuide(latest);
            }
        }));
    }

    /// <summary>Ends the running guide.</summary>
    /// <param name="needNext">Lets the next pop-up come.</param>
    /// <param name="doNotDone">It may come again.</param>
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

    /// <summary>The last step is over.</summary>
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

    /// <summary>The player has reached what a guide was for, although it still runs.</summary>
    public void GuideDoneBeforeDelay(GuideID guide)
    {
        SaveAtEnd(guide);
        ThinkingAnalyticsMgr.Guide(guide, -1);
    }

    /// <summary>Nothing is shown any more, and everything may be touched.</summary>
    public void ClearGuide()
    {
        m_GuidePanel?.Clear();
        (IsGuideRunning, currentGuideId) = (false, GuideID.None);
    }

    /// <summary>What a step asks of the rest of the game.</summary>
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

    /// <summary>Shows the frame of the map, or leaves the map alone.</summary>
    internal void NotifySetMainForm(bool isShown)
    {
        if (m_MainForm is { Available: true } form && form.ActiveSelf != isShown)
        {
            form.UpdateGuideCheck(isShown);
        }
    }

    /// <summary>Nobody stands before what the step shows on the map.</summary>
    internal void ClearView(GuideStepConfig step) =>
        m_Onlookers.Fade([.. step.ScreenMaskListPos.Append(step.ScreenFingerStartPos).Append(step.ScreenFingerEndPos)
            .Select(static cell => GameUtility.GetTileV2PosByCoord(cell.X, cell.Y))], step.ScreenFingerType == c_ElfToWork);

    /// <summary>The finger shows the way from now on.</summary>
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

    /// <summary>The player did what the finger showed.</summary>
    public void FingerCheckGuideSuccess() => m_GuidePanel?.CheckAutoNext();

    /// <summary>Whichever elf the player takes is the one that the finger means.</summary>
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

    /// <summary>The finger points at this elf.</summary>
    public bool GuideElfCheckSelected(ElfEntity elf) => m_StartFinger && m_GuideElf == elf;

    internal bool IsGuideElfAtWork => m_GuideElf is { Available: true, IsElfWorkState: true };

    /// <summary>Whether the guide's finger points at one of these tiles; without a guide everything may be touched.</summary>
    public bool CheckGuideSelectEnd(MetaTile? metaTile) =>
        !IsScreenGuideFingerEnable || !m_StartFinger || metaTile?.Tiles.Any(tile => CheckGuideSelectEnd((tile.X, tile.Y))) == true;

    /// <summary>The same for a thing that has a place of its own.</summary>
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
