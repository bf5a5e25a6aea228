namespace Vantry.Game;

// When a guide may begin.
public partial class GuideManager
{
    private const int c_NewUser = 10000, c_Houses = 20000, c_ElfToWork = 5;

    private readonly List<GuideID> m_WaitGuideID = [];
    private const float c_Rest = 3;
    private float m_TimeElapsed;
    private bool m_HasOpened;

    public override void Init() => Scope.Subscribe<PlayerInfoInitCompleteEventArgs>(_ => QueueLevelGuides());

    /// <summary>Begins a guide, or the next one in its chain, unless another one than the ignored is in the way.</summary>
    public GuideID CheckGuide(GuideID guide, GuideID ignored = GuideID.None)
    {
        // A new player who picks something up isn't led away from the first steps.
        if (MapMgr.Instance.isFriendMap || closeGuide || IsGuideRunning && currentGuideId is > (GuideID)c_NewUser and < (GuideID)c_Houses
            || ignored != GuideID.None && IsGuideRunning && currentGuideId != ignored && currentGuideId != GuideID.Trigger_MainTask)
        {
            return GuideID.None;
        }
        if (currentGuideId == GuideID.Trigger_MainTask)
        {
            CutDone(true, false);
        }
        if (!FitsLevel(guide))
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

    /// <summary>The same as soon as the guide that has led here is over: its last press is still being followed.</summary>
    /// <param name="scope">When it ends, nothing more is shown.</param>
    public void CheckGuideNext(GuideID guide, Scope? scope = null)
    {
        (scope ?? Scope).Run(Follow());

        IEnumerator<Wait> Follow()
        {
            yield return Wait.Until(() => !IsGuideRunning);
            CheckGuide(guide);
        }
    }

    /// <summary>The guide that would begin now, or none.</summary>
    public GuideID JustCheckGuide(GuideID guide, GuideID ignored = GuideID.None) =>
        closeGuide || ignored != GuideID.None && IsGuideRunning && currentGuideId != ignored ? GuideID.None : Resolve(guide);

    /// <summary>The player is as far as a guide is meant for, and wasn't shown it yet.</summary>
    public bool IsDue(GuideID guide) => !closeGuide && !IsGuidePlayed(guide) && FitsLevel(guide);

    public static GuideConfig? GetConfig(GuideID guide) => GameEntry.ConfigTable.Tables.DTGuide.GetOrDefault(guide);

    /// <summary>Begins what a new player is shown first, or lets the frame of the map come in.</summary>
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
        (m_MainForm, m_HasOpened) = (mainForm, true);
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

    /// <summary>A new player has seen who came.</summary>
    public void CheckNewUserGuide_CloseDiscoverNewElfForm()
    {
        if (UserDataManager.Instance.GetLevel() <= 1)
        {
            CheckNewUserGuide(GuideID.NewUser_6);
        }
    }

    /// <summary>A new player has seen what there was to get.</summary>
    public void CheckNewUserGuide_CloseRewardInfoForm()
    {
        if (UserDataManager.Instance.GetLevel() <= 1 && !IsGuideRunning && CheckNewUserGuide(GuideID.NewUser_11) == GuideID.None)
        {
            CheckGuide(GuideID.NewUser_14);
        }
    }

    /// <summary>A guide whose button isn't there waits for a quiet moment.</summary>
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

    /// <summary>Hands over the guides that wait for a quiet moment.</summary>
    public IReadOnlyList<GuideID> ResetWaitGuide()
    {
        GuideID[] waiting = [.. m_WaitGuideID];
        m_WaitGuideID.Clear();
        return waiting;
    }

    /// <summary>Looks for guides that belong to the map that is up.</summary>
    public void CheckWaitChangeMap()
    {
        if (IsGuideRunning || closeGuide || MapMgr.Instance.isFriendMap)
        {
            return;
        }
        if (Waits(GameFunctionType.FriendTree, GuideID.ModelGuide_FriendTree_Plot))
        {
            FriendManager.Instance.ShowGuideUI();
        }
        else if (Waits(GameFunctionType.Lantern, GuideID.ModelGuide_Lantern_Plot))
        {
            LanternManager.Instance.ShowGuideUI();
        }

        // Each stands on a map of its own.
        bool Waits(GameFunctionType function, GuideID guide) =>
            MapMgr.Instance.GetEntrance(function) != null && FunctionUnlockMgr.Instance.IsUnlocked(function) && Resolve(guide) != GuideID.None;
    }

    /// <summary>Nothing was touched for a moment.</summary>
    public bool IsPlayerAtRest => m_TimeElapsed > c_Rest;

    /// <summary>The player is busy: whoever rests for a while may be shown what to do next.</summary>
    public void RestInterval()
    {
        m_TimeElapsed = 0;
        GameEntry.Event.Fire(this, ScreenInputEventArgs.Create());
    }

    public void Update()
    {
        m_TimeElapsed += Clock.Delta;
        if (m_TimeElapsed < GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.GuideTriggerMainTaskTime || !GameEntry.UIPopupMgr.CanPopup
            || UIEntityGuideEntity.IsAnyoneSpeaking)
        {
            return;
        }
        m_TimeElapsed = 0;
        if (GameEntry.UI.IsIdle(UIGroupId.Default) && GameEntry.UI.IsIdle(UIGroupId.Dialog) && m_MainForm is { Available: true, MainTaskTrans.Active: true })
        {
            CheckGuide(GuideID.Trigger_MainTask);
        }
    }

    // Levels that were reached while a function was still closed, or on another device.
    private void QueueLevelGuides()
    {
        int level = UserDataManager.Instance.GetLevel();
        foreach (var guide in GameEntry.ConfigTable.Tables.DTPlayerLevel.DataList.Where(row => row.PlayerLevel <= level).SelectMany(static row => row.UnlockGuide))
        {
            GameEntry.UIPopupMgr.AddPopup(guide, isCheck: false);
        }
    }

    private static bool FitsLevel(GuideID guide) =>
        GetConfig(guide) is { } config && UserDataManager.Instance.GetLevel() is var level && level >= config.level && level < config.overLevel;

    // What a finger points at in a form is only there while that is open. The form itself begins such a guide.
    private static bool IsFormThere(GuideConfig config) => config.steps is not [{ isFinger: true } first, ..]
        || !Enum.TryParse(first.ListenBtnTag.Split('/')[0], out UIFormId form) || GameEntry.UI.IsOpenOrLoading(form);

    // The first guide of the chain that the player hasn't been through; none while it points at what isn't there.
    private GuideID Resolve(GuideID guide)
    {
        HashSet<GuideID> visited = [];
        while (guide != GuideID.None && visited.Add(guide) && GetConfig(guide) is { } config)
        {
            if (!m_Cache.Contains(guide))
            {
                return IsFormThere(config) && config.steps.TrueForAll(static step => step.FunctionType == 0 || FunctionUnlockMgr.Instance.IsUnlocked(step.FunctionType))
                    ? guide : GuideID.None;
            }
            guide = config.NextID;
        }
        return GuideID.None;
    }

    // New players are shown only what still lies as it did: whoever is further goes on with the next.
    private GuideID CheckNewUserGuide(GuideID guide)
    {
        HashSet<GuideID> visited = [];
        while (!closeGuide && guide != GuideID.None && visited.Add(guide) && GetConfig(guide) is { } config)
        {
            if (!m_Cache.Contains(guide) && config.steps is [var first, ..] && CanBegin(first))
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
        if (!step.isScreenMask)
        {
            return !step.IsNeedCheckMainTaskClickReceiveReward || MainTaskMgr.Instance.GetTaskInfo(MapType.Merge) is { TaskCompleteCheck: true };
        }
        if (!MapMgr.Instance.IsInGardenMap || MapMgr.Instance.isFriendMap)
        {
            return false;
        }
        var cells = step.ScreenMaskListPos.Zip(step.ScreenTileDataIDListID);
        return step.IsNeedCheckScreenTileData
            ? cells.All(static each => ThingAt(each.First) == each.Second) && (step.ScreenFingerType != c_ElfToWork || ElfMgr.Instance.GetTotalElfsCount() > 0)
            : !step.IsNeedCheckScreenFogData || cells.All(static each => FogAt(each.First) == each.Second);
    }

    /// <summary>Whether what the finger shows can still be done.</summary>
    internal static bool CanFinish(GuideStepConfig step) => MapMgr.Instance is { IsInGardenMap: true, isFriendMap: false } && step.ScreenFingerType switch
    {
        1 => ThingAt(step.ScreenFingerStartPos) != 0,
        c_FogSign => FogAt(step.ScreenFingerEndPos) != 0,
        _ => ThingAt(step.ScreenFingerEndPos) != 0
    };

    private static int ThingAt(GuideCell cell) => TileMgr.Instance.GetTile(cell.X, cell.Y)?.Occupant?.Info.ItemDef.ID ?? 0;

    private static int FogAt(GuideCell cell) =>
        MapMgr.Instance.MapData?.Get(cell.X, cell.Y) is { } place && FogMgr.Instance.HasFogArea(place.FogAreaId) ? place.FogAreaId : 0;
}
