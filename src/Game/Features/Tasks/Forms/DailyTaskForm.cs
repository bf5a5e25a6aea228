namespace Vantry.Game;

/// <summary>The daily tasks as a path to a chest, and the achievements on another tab.</summary>
public sealed partial class DailyTaskForm : UGuiForm
{
    private const int c_Achievements = 3;
    private const float c_ListTop = 52;
    private const float c_WalkTime = 0.3f;

    private static readonly Scenery s_Morning = Scenery.Garden with
    {
        HorizonHeight = 300,
        Props =
            "Thing/AppleTree@0.07,318*1.7 Thing/Bush@0.3,316*1.1 Thing/Mill@0.52,336*1.3 Thing/Flowers@0.06,130*1.4 Thing/Bush@0.95,140*1.5",
    };

    private readonly LinearBox[] m_Toggles = new LinearBox[2];
    private readonly UINode[] m_ObjDailyTaskToggleTips = new UINode[2];
    private readonly UINode[] m_ObjAchievementToggleTips = new UINode[2];
    private readonly UINode[] m_AchieveGrays = new UINode[2];
    private int[] m_DailyTasks = [];
    private ScenePage m_DailyPage = null!;
    private ScenePage m_AchievementPage = null!;
    private UINode m_TransfTimeCountdown = null!;
    private UINode m_ExtraReward = null!;
    private UINode m_Way = null!;
    private Text m_TxtDailyTaskExtraRewardProgress = null!;
    private ListView m_DailyTaskPartLoopScrollInit = null!;
    private bool m_CanReceiveDailyTaskExtraReward;
    private int m_Reached;
    private (int Claimed, bool IsReceived) m_ShownDay;

    private static Tables Tables => GameEntry.ConfigTable.Tables;

    private static (int Claimed, bool IsReceived) Day => (DailyTaskMgr.Instance.ClaimedCount, DailyTaskMgr.Instance.IsExtraRewardReceived);

    protected override UINode Build()
    {
        var form = new UINode("Daily");
        form.Stretch();
        m_DailyPage = form.Add(BuildDaily());
        m_AchievementPage = form.Add(BuildAchievements());
        return form;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        CommonTimeView? countdown = null;
        WhileOpen.OpenUISubView(
            UISubViewId.CommonTimeView,
            new CommonTimeViewParam(
                DailyTaskMgr.Instance.DailyTaskNextRefreshTimeStamp,
                view => (countdown = view).AttachToParent(m_TransfTimeCountdown),
                Texts.Get("Common/RefreshTime")
            )
        );
        ShowPage(userData is c_Achievements);
        Follow<TasksCountedEventArgs>(() =>
        {
            ShowCounts();
            // The clock may have been set back.
            countdown?.UpdateTimeStamp(DailyTaskMgr.Instance.DailyTaskNextRefreshTimeStamp, Texts.Get("Common/RefreshTime"));
        });
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        base.OnClose(isShutdown, userData);
        if (!isShutdown)
        {
            // This updates the entrance on the main form.
            FunctionUnlockMgr.Instance.UnlockFunction(GameFunctionType.DailyTask, isUnlockEntrance: false);
        }
    }

    private ScenePage BuildDaily()
    {
        var scenePage = new ScenePage(Texts.Get("Function/DailyTask"), s_Morning, 736) { Close = Close };
        m_Way = scenePage.Scene.Add(new UINode("Way").Stretched());
        m_ExtraReward = scenePage.Scene.Add(
            new Button().OnClicked(ClickReceiveDailyTaskExtraReward).Named("BtnExtraReward").FromTopLeft(500, 180, 240, 240)
        );
        m_TransfTimeCountdown = scenePage.Overlay.Add(new UINode("Time").FromTopLeft(22, 126, 300, 44));
        scenePage
            .Overlay.Add(new Surface("Pill", PageSurfaces.Pill).FromTopLeft(548, 126, 180, 44))
            .Add(Ui.Text("", Role.Note, 0.5f).As(out m_TxtDailyTaskExtraRewardProgress).Stretched(12, 0));
        m_Toggles[0] = Bookmarks(scenePage, 0, 516);
        m_DailyTaskPartLoopScrollInit = scenePage.Sheet.Add(
            new ListView(static () => new TaskRow(), BindDaily)
            {
                CellSize = new Vector2(0, TaskRow.c_Height),
                Gap = 10,
                ContentPadding = new Padding(4, 6, 10, 6),
            }.Stretched(28, 20, 22, c_ListTop)
        );
        return scenePage;
    }

    private LinearBox Bookmarks(ScenePage scenePage, int page, float top)
    {
        var toggles = scenePage.Overlay.Add(
            Ui.SheetTabs(
                    page,
                    index => ShowPage(index == 1, isClick: true),
                    ("MainUI/Function/DailyTask", Texts.Get("Function/DailyTask")),
                    ("MainUI/Function/Achievement", Texts.Get("Function/Achievement"))
                )
                .FromTopLeft(392, top, 320, 88)
        );
        m_ObjDailyTaskToggleTips[page] = toggles.Children[0].Add(new RedDot().AtAnchor(1, 1, 2, 2));
        m_ObjAchievementToggleTips[page] = toggles.Children[1].Add(new RedDot().AtAnchor(1, 1, 2, 2));
        m_AchieveGrays[page] = toggles.Children[1].Add(Ui.Padlock(36).AtAnchor(1, 1, 4, -2));
        return toggles;
    }

    private void ShowPage(bool isAchievement, bool isClick = false)
    {
        if (isAchievement && isClick && !AchievementMgr.Instance.IsUnlocked)
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.AchievementsClosed);
            isAchievement = false;
        }

        m_DailyPage.ActiveSelf = !isAchievement;
        m_AchievementPage.ActiveSelf = isAchievement;
        foreach (var toggles in m_Toggles)
        {
            ((Toggle)toggles.Children[isAchievement ? 1 : 0]).SetSilently(true);
        }

        if (isAchievement)
        {
            ShowAchievementUI();
        }
        else
        {
            ShowDailyTaskUI();
        }

        UpdateTips();
    }

    private void UpdateTips()
    {
        for (int i = 0; i < m_Toggles.Length; i++)
        {
            m_ObjDailyTaskToggleTips[i].ActiveSelf = DailyTaskMgr.Instance.IsHaveRedTip;
            m_ObjAchievementToggleTips[i].ActiveSelf = AchievementMgr.Instance is { IsUnlocked: true, IsHaveRedTip: true };
            m_AchieveGrays[i].ActiveSelf = !AchievementMgr.Instance.IsUnlocked;
        }
    }

    private void ShowDailyTaskUI()
    {
        m_DailyTasks = [.. ConfigDataManager.Instance.DailyTaskList];
        m_DailyTaskPartLoopScrollInit.SetCount(m_DailyTasks.Length);
        UpdateDailyTaskExtraRewardUI(true);
        GuideManager.Instance.CheckGuide(GuideID.ModelGuide_DailyTask_Plot, GuideID.ModelGuide_DailyTask);
    }

    // The tasks keep their places, so that the next tap hits the one for which it is meant.
    private void RebindDaily()
    {
        m_DailyTaskPartLoopScrollInit.Rebind();
        // A reward may have been claimed although its answer was lost with the connection.
        if (m_ShownDay != Day)
        {
            UpdateDailyTaskExtraRewardUI(false);
        }
    }

    private void BindDaily(UINode cell, int index)
    {
        int id = m_DailyTasks[index];
        var task = Tables.DTTaskDef[id];
        var state = DailyTaskMgr.Instance.DayTaskDicts.GetValueOrDefault(id);
        var progress =
            state == null ? RewardState.Claimed
            : state.Status == TaskState.Done ? RewardState.Claimable
            : RewardState.Open;
        ((TaskRow)cell).Show(
            task,
            state?.Completed ?? 0,
            progress,
            TaskRewards.Of(task.TaskReward).Select(static reward => (reward.ID, reward.Num)),
            () => DailyTaskMgr.Instance.Notify_GET_DAY_TASK_REWARD(id, RefreshDaily),
            task.JumpID > 0 ? () => GameTaskMgr.Instance.TaskJump(task) : null
        );
    }

    private void ShowCounts()
    {
        if (m_DailyPage.ActiveSelf)
        {
            RebindDaily();
        }
        else
        {
            m_AchievementPartTaskLoopScrollInit.Rebind();
            ShowKinds();
            if (m_ShownMilestones != Milestones)
            {
                ShowMilestones(false);
            }
        }

        UpdateTips();
    }

    private void RefreshDaily()
    {
        if (Available)
        {
            RebindDaily();
            // After a refusal the chest can be tapped again.
            m_CanReceiveDailyTaskExtraReward = DailyTaskMgr.Instance.CanReceiveExtraReward;
            UpdateTips();
        }
    }

    // A stepping stone for each task that the chest needs. The elf stands on the last one that was reached, and walks to the next.
    private void UpdateDailyTaskExtraRewardUI(bool noAnima)
    {
        m_ShownDay = Day;
        var (claimed, isReceived) = m_ShownDay;
        int need = DailyTaskMgr.NeededCount;
        int reached = Math.Min(claimed, need);
        m_CanReceiveDailyTaskExtraReward = DailyTaskMgr.Instance.CanReceiveExtraReward;
        m_TxtDailyTaskExtraRewardProgress.Value = Texts.Get("UI/TaskForm/CurrentProgress", claimed, need);
        Vector2[] stops = [.. Enumerable.Range(0, need + 1).Select(i => PositionOnRoad((float)i / need))];
        m_Way.DestroyChildren();
        var road = m_Way.Add(new ProgressPath(stops) { Breadth = 40 }.Stretched());
        for (int i = 0; i < need; i++)
        {
            m_Way.Add(
                new Surface("Stone", PaintStone, 6) { Color = i <= reached ? Theme.Gold : Theme.Stone }
                    .FromTopLeft(stops[i].X - 28, stops[i].Y - 20, 56, 40)
                    .With(Ui.OutlinedText($"{i}", 24, i <= reached ? Theme.Buy.Darken(0.6f) : Theme.Ink).Stretched())
            );
        }

        var elf = m_Way.Add(new ElfView(Species.Petalpip, ElfBody.Idle, 160));
        void Stand(float at)
        {
            var place = PositionOnRoad(Math.Min(at, need - 1) / need);
            elf.StandingAt(place.X, place.Y + 4);
            // Rounded down, so that the path isn't painted anew for every frame.
            road.Reached = MathF.Floor(at);
        }

        int from = noAnima ? reached : Math.Min(m_Reached, reached);
        m_Reached = reached;
        Stand(from);
        if (from < reached)
        {
            elf.Figure.SetAnimation(ElfBody.Walk, loops: true);
            elf.Scope.Tween(from, reached, c_WalkTime, Stand)
                .SetEase(Eases.InSine)
                .OnComplete(() => elf.Figure.SetAnimation(ElfBody.Idle, loops: true));
        }

        m_ExtraReward.DestroyChildren();
        if (m_CanReceiveDailyTaskExtraReward)
        {
            m_ExtraReward.Add(Ui.Glow(340).AtAnchor(0.5f, 0.5f));
        }

        var progress =
            isReceived ? RewardState.Claimed
            : m_CanReceiveDailyTaskExtraReward ? RewardState.Claimable
            : RewardState.Open;
        m_ExtraReward.Add(Ui.Chest(progress, Theme.Quality[3], 220).AtAnchor(0.5f, 0));
        if (m_CanReceiveDailyTaskExtraReward)
        {
            m_ExtraReward.Add(new RedDot().AtAnchor(1, 1, -20, -50));
        }
    }

    private static Vector2 PositionOnRoad(float share) =>
        new(66 + share * 560, share > 0.62f ? 500 - (share - 0.62f) * 330 : 528 + MathF.Cos(share * 17) * 30);

    private static void PaintStone(SKCanvas canvas, SKRect rect, PaintCache.Key key) =>
        canvas.DrawShaded(Pen.Oval(rect.MidX, rect.MidY, rect.Width / 2, rect.Height / 2), key.Color, 3, 4);

    private void ClickReceiveDailyTaskExtraReward()
    {
        if (m_CanReceiveDailyTaskExtraReward)
        {
            m_CanReceiveDailyTaskExtraReward = false;
            DailyTaskMgr.Instance.Notify_GET_DAY_TASK_PROGRESS_REWARD(RefreshDaily);
        }
        else
        {
            ChestRow.Preview([Tables.DTGlobalConstant.Data.DailyMissionReward]);
        }
    }
}
