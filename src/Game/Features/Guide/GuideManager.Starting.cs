namespace Vantry.Game;

// The conditions under which guides start.
public partial class GuideManager
{
    private const int c_NewUserIdStart = 10000;
    private const int c_HouseIdStart = 20000;
    private const float c_RetrySeconds = 0.5f;

    // Guides whose buttons aren't there yet, or only on the other map.
    private readonly List<GuideID> m_WaitGuideID = [];
    private Owned? m_GoingOn;

    public override void Init()
    {
        Scope.Subscribe<PlayerInfoInitCompleteEventArgs>(_ => Scope.Run(QueueLevelGuides()));
        Scope.Subscribe(OpenUIFormSuccessEventArgs.EventId, (_, args) => OnFormOpened(((OpenUIFormSuccessEventArgs)args).UIForm));
    }

    public override GuideID CheckGuide(GuideID guide, GuideID ignored = GuideID.None)
    {
        // The guides for new players aren't interrupted by others, such as one for an item that was just picked up.
        if (
            MapMgr.Instance.isFriendMap
            || closeGuide
            || IsGuideRunning && currentGuideId is > (GuideID)c_NewUserIdStart and < (GuideID)c_HouseIdStart
            || ignored != GuideID.None && IsGuideRunning && currentGuideId != ignored && currentGuideId != GuideID.Trigger_MainTask
        )
        {
            return GuideID.None;
        }

        if (currentGuideId == GuideID.Trigger_MainTask)
        {
            CutDone(needNext: true, doNotDone: false);
        }

        if (!IsLevelInRange(guide))
        {
            return GuideID.None;
        }

        var next = Resolve(guide);
        if (next == GuideID.None || GetConfig(next)!.steps is [{ isScreenMask: true } first, ..] && !CanBegin(first))
        {
            return GuideID.None;
        }

        ShowGuide(next);
        return next;
    }

    /// <summary>
    /// Starts a guide after the current one has ended, since the tap that calls this may still belong to the current one.
    /// </summary>
    /// <param name="scope">If this scope ends first, the guide doesn't start.</param>
    public void CheckGuideAfterCurrent(GuideID guide, Scope? scope = null)
    {
        (scope ?? Scope).Run(Follow());

        IEnumerator<Wait> Follow()
        {
            yield return Wait.Until(() => !IsGuideRunning);
            CheckGuide(guide);
        }
    }

    /// <summary>Starts the first guide of a new player, or shows the main form if there is none.</summary>
    public void CheckNewUserGuide_FirstOpenMainForm(MainForm mainForm, Action done)
    {
        if (closeGuide || UserDataManager.Instance.GetLevel() >= 2 || !MapMgr.Instance.IsInGardenMap || MapMgr.Instance.isFriendMap)
        {
            done();
            return;
        }

        if (!MapMgr.Instance.MapDataLoadComplete)
        {
            MapMgr.Instance.AddNewUserGuideCheck(() => CheckNewUserGuide_FirstOpenMainForm(mainForm, done));
            return;
        }

        m_MainForm = mainForm;
        m_HasOpened = true;
        ReadOnlySpan<GuideID> beginnings = [GuideID.NewUser_1, GuideID.NewUser_6, GuideID.NewUser_11, GuideID.NewUser_14];
        foreach (var guide in beginnings)
        {
            if (CheckNewUserGuide(guide) != GuideID.None)
            {
                return;
            }
        }

        done();
    }

    /// <summary>Called when a new player has closed the form that introduces an elf.</summary>
    public void CheckNewUserGuide_CloseDiscoverNewElfForm()
    {
        if (UserDataManager.Instance.GetLevel() <= 1)
        {
            CheckNewUserGuide(GuideID.NewUser_6);
        }
    }

    public override void CheckNewUserGuide_CloseRewardInfoForm()
    {
        if (UserDataManager.Instance.GetLevel() <= 1 && !IsGuideRunning && CheckNewUserGuide(GuideID.NewUser_11) == GuideID.None)
        {
            CheckGuide(GuideID.NewUser_14);
        }
    }

    /// <summary>Stores a guide whose button isn't visible yet, to start it later.</summary>
    public void SetWaitGuide(GuideID guide)
    {
        if (!m_WaitGuideID.Contains(guide))
        {
            m_WaitGuideID.Add(guide);
        }

        GameEntry.UIPopupMgr.RemovePopup(guide);
        ClearGuide();
        GameEntry.UIPopupMgr.TryShowNextPopup(false);
    }

    public override IReadOnlyList<GuideID> ResetWaitGuide()
    {
        var ready = m_WaitGuideID.FindAll(HasButtons);
        m_WaitGuideID.RemoveAll(HasButtons);
        return ready;

        bool HasButtons(GuideID guide) =>
            GetConfig(guide)!
                .steps.TrueForAll(step =>
                    step.FunctionType == 0 || m_MainForm?.EntranceBtnSerialIdDic.ContainsKey(step.FunctionType) == true
                );
    }

    public override void CheckWaitChangeMap()
    {
        m_GoingOn?.End();
        if (IsGuideRunning || closeGuide || MapMgr.Instance.isFriendMap || !GameEntry.UIPopupMgr.CanPopup)
        {
            return;
        }

        if (!GameEntry.UIPopupMgr.CanInterrupt || !GameEntry.UI.IsIdle(UIGroupId.Dialog))
        {
            // The view doesn't leave for the tree while the player is in the middle of a move or a dialog is open, so it is tried again later.
            m_GoingOn = Scope.Delay(c_RetrySeconds, CheckWaitChangeMap);
            return;
        }

        if (IsWaiting(GameFunctionType.FriendTree, GuideID.ModelGuide_FriendTree_Plot))
        {
            FriendManager.Instance.ShowGuideUI();
        }
        else if (IsWaiting(GameFunctionType.Lantern, GuideID.ModelGuide_Lantern_Plot))
        {
            LanternManager.Instance.ShowGuideUI();
        }

        // The entrances of these guides are on different maps.
        bool IsWaiting(GameFunctionType function, GuideID guide) =>
            MapMgr.Instance.GetEntrance(function) != null && FunctionUnlockMgr.Instance.IsUnlocked(function) && IsDue(guide);
    }

    public override void Update()
    {
        m_TimeElapsed += Clock.Delta;
        if (
            m_TimeElapsed < GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.GuideTriggerMainTaskTime
            || !GameEntry.UIPopupMgr.CanPopup
            || UIEntityGuideEntity.IsAnyoneSpeaking
        )
        {
            return;
        }

        m_TimeElapsed = 0;
        if (
            GameEntry.UI.IsIdle(UIGroupId.Default)
            && GameEntry.UI.IsIdle(UIGroupId.Dialog)
            && m_MainForm is { Available: true, MainTaskTrans.Active: true }
        )
        {
            CheckGuide(GuideID.Trigger_MainTask);
        }
    }

    // The guide that has led to the form may still be running, but no other one.
    private void OnFormOpened(UIForm form)
    {
        if (
            form is UGuiForm { Available: true, UIFormId: var id }
            && GameEntry.ConfigTable.Tables.DTGuide.DataList.Find(row => row.Form == id) is { } guide
        )
        {
            CheckGuide(guide.GuideID, guide.FrontID == GuideID.None ? guide.GuideID : guide.FrontID);
        }
    }

    // Includes levels that were reached while a function was locked, or on another device.
    private static IEnumerator<Wait> QueueLevelGuides()
    {
        // Some functions open only with the map's data.
        yield return Wait.Until(static () => MapMgr.Instance is { MapDataLoadComplete: true, IsLoading: false });
        int level = UserDataManager.Instance.GetLevel();
        foreach (
            var guide in GameEntry
                .ConfigTable.Tables.DTPlayerLevel.DataList.Where(row => row.PlayerLevel <= level)
                .SelectMany(static row => row.UnlockGuide)
        )
        {
            GameEntry.UIPopupMgr.AddPopup(guide, isCheck: false);
        }
    }

    // Starts the first unfinished guide of a chain for new players whose target still exists on the map.
    private GuideID CheckNewUserGuide(GuideID guide)
    {
        HashSet<GuideID> visited = [];
        while (!closeGuide && guide != GuideID.None && visited.Add(guide) && GetConfig(guide) is { } config)
        {
            if (!IsGuidePlayed(guide) && config.steps is [var first, ..] && CanBegin(first))
            {
                Log.Info($"检测引导{guide}成功");
                ShowGuide(guide);
                return guide;
            }

            guide = config.NextID;
        }

        return GuideID.None;
    }

    private static bool CanBegin(GuideStepConfig step)
    {
        if (step.isScreenMask && (!MapMgr.Instance.IsInGardenMap || MapMgr.Instance.isFriendMap))
        {
            return false;
        }

        // Not every step on the map is about particular tiles.
        if (
            !step.isScreenMask
            || step.ScreenTileDataIDListID.Count == 0
            || step.ScreenTileDataIDListID.Count != step.ScreenMaskListPos.Count
        )
        {
            return !step.IsNeedCheckMainTaskClickReceiveReward
                || MainTaskMgr.Instance.GetTaskInfo(MapType.Merge) is { TaskCompleteCheck: true };
        }

        var cells = step.ScreenMaskListPos.Zip(step.ScreenTileDataIDListID);
        return step.IsNeedCheckScreenTileData
            ? cells.All(static each => ThingAt(each.First) == each.Second)
                && (step.ScreenFingerType != GuideFinger.ElfToWork || ElfMgr.Instance.GetTotalElfsCount() > 0)
            : !step.IsNeedCheckScreenFogData || cells.All(static each => FogAt(each.First) == each.Second);
    }
}
