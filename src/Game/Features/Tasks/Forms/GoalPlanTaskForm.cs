namespace Vantry.Game;

/// <summary>A goal with its main prize: the tasks that bring points, grouped by kind, and chests for a number of points.</summary>
public sealed class GoalPlanTaskForm : UGuiForm
{
    private List<Activity.ACTIVITY_GOAL_PLAN_INFO_TAG_TASK> m_Tasks = [];
    private ChestRow m_Chests = null!;
    private Bar m_ProgressImg = null!;
    private UIEntityAnchoring m_BigReward = null!;
    private Text m_TimeTxt = null!;
    private Text m_SecTitle = null!;
    private UINode m_TimeObj = null!;
    private LinearBox m_Toggles = null!;
    private UINode m_Tags = null!;
    private UINode m_AllDone = null!;
    private ListView m_List = null!;
    private Activity.ACTIVITY_GOAL_PLAN_INFO_TAG? m_Goal;
    private int m_Page;
    private int m_Kind;
    private int m_Prize;

    private static Tables Tables => GameEntry.ConfigTable.Tables;

    private static GoalPlanTaskMgr Plan => GoalPlanTaskMgr.Instance;

    private IEnumerable<Activity.ACTIVITY_GOAL_PLAN_INFO_TAG_TASK> OpenTasks =>
        m_Goal?.TaskTypeList.FirstOrDefault(kind => kind.TaskType == m_Kind)?.TaskList ?? [];

    protected override UINode Build()
    {
        var scenePage = new ScenePage(Texts.Get("Function/GoalPlan"), Scenery.Evening with { Moon = -1 }, 600) { Close = Close };
        scenePage.Scene.Add(new Surface("Shelf", PageSurfaces.Shelf, 16).FromTopLeft(24, 262, 702, 52));
        m_Chests = scenePage.Overlay.Add(new ChestRow().FromTopLeft(34, 110, 682, 210));
        m_ProgressImg = scenePage.Overlay.Add(new Bar(Theme.Buy).FromTopLeft(34, 322, 682, 34));
        scenePage.Scene.With(
            Ui.Glow(360).CenteredAt(230, 520),
            Ui.Hero(new UIEntityAnchoring().As(out m_BigReward).Sized(200, 200), 4, 290).StandingAt(230, 688)
        );
        m_SecTitle = scenePage.Overlay.Add(Ui.OutlinedText("", 30, Theme.Ink).WithBackground().FromTopLeft(330, 392, 400, 46));
        m_TimeObj = scenePage.Overlay.Add(new Surface("Speech", PageSurfaces.SpeechBubble, 34).FromTopLeft(400, 460, 320, 84));
        m_TimeTxt = m_TimeObj.Add(Ui.Paragraph("", Role.Note, 0.5f).Stretched(18, 12, 18, 10));
        scenePage.Overlay.Add(HelpButton.To(nameof(GameFunctionType.GoalPlan)).FromTopLeft(22, 382));
        m_Toggles = scenePage.Overlay.Add(
            Ui.SheetTabs(
                    0,
                    ShowPage,
                    ("MainUI/Function/OperateMap", Texts.Get("Function/OperateMap")),
                    ("MainUI/Function/ElfList", Texts.Get("Function/ElfList"))
                )
                .FromTopLeft(392, 652, 320, 88)
        );
        for (int i = 0; i < m_Toggles.ChildCount; i++)
        {
            ((UINode)m_Toggles.Children[i]).WithRedDot(2, 2, Plan.StartNode, $"{i + 1}");
        }

        m_Tags = scenePage.Sheet.Add(new UINode("Tags").FromTopLeft(44, 40, 662, 64));
        m_List = scenePage.Sheet.Add(
            new ListView(static () => new TaskRow(), Bind)
            {
                CellSize = new Vector2(0, TaskRow.c_Height),
                Gap = 12,
                ContentPadding = new Padding(4, 6, 10, 6),
            }.Stretched(28, 20, 22, 112)
        );
        m_AllDone = scenePage.Sheet.Add(
            Ui.EmptyState(new ElfView(Species.Petalpip, ElfBody.Cute, 220), Texts.Get("UI/TaskForm/AllDone")).Stretched(30, 30, 30, 100)
        );
        return scenePage;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        ((Toggle)m_Toggles.Children[0]).SetSilently(true);
        ShowPage(0);
        Follow<TasksCountedEventArgs>(() =>
        {
            if (m_Goal == Plan.GetGoalInfo(m_Page))
            {
                m_List.Rebind();
            }
            else
            {
                // The goals were read anew after a lost connection.
                RefreshView();
            }
        });
        WhileOpen.Subscribe<GameTimerTickingEventArgs>(_ => RefreshTimeShow());
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_List.SetCount(0);
        m_Tags.DestroyChildren();
        m_BigReward.Clear();
        m_Prize = 0;
        base.OnClose(isShutdown, userData);
    }

    private void ShowPage(int page)
    {
        m_Page = page;
        m_Tags.DestroyChildren();
        if (Plan.GetGoalInfo(page) is { TaskTypeList.Count: > 0 } goal && Tables.DTGoalPlanType.GetOrDefault(goal.TableId) is { } row)
        {
            var names = row
                .TaskType.Select(static kind => kind.Split(',', 2))
                .GroupBy(static kind => kind[0])
                .ToDictionary(static kind => kind.Key, static kind => kind.First()[^1]);
            m_Kind = goal.TaskTypeList[0].TaskType;
            var tags = m_Tags.Add(
                Ui.Tabs(
                        tag =>
                        {
                            m_Kind = goal.TaskTypeList[tag].TaskType;
                            RefreshView();
                        },
                        [.. goal.TaskTypeList.Select(kind => Texts.Get(names.GetValueOrDefault($"{kind.TaskType}")))]
                    )
                    .Stretched()
            );
            for (int i = 0; i < goal.TaskTypeList.Count; i++)
            {
                ((UINode)tags.Children[i]).WithRedDot(4, 4, Plan.StartNode, $"{goal.TableId}.task.{goal.TaskTypeList[i].TaskType}");
            }

            m_SecTitle.Value = Texts.Get($"UI/GoalPlan/Title{page + 1}");
        }

        RefreshView();
    }

    private void RefreshView()
    {
        m_Goal = Plan.GetGoalInfo(m_Page);
        if (m_Goal is { } goal && Tables.DTGoalPlanType.GetOrDefault(goal.TableId) is { } row)
        {
            int points = GoalPlanTaskMgr.PointsOf(row);
            int maxProgress = row.ProgressReward[^1].Num;
            m_ProgressImg.FillAmount = Math.Min(1, (float)points / maxProgress);
            m_ProgressImg.Caption = $"{points}/{maxProgress}";
            bool isOffered = TimeUtility.GetClientEpochTimestamp() <= goal.CreatedAt + row.Limit;
            ShowPrize(
                isOffered ? row.GrandPrizeShow : RewardInfoManager.GetRewardInfoByRewardGroupId(row.ProgressReward[^1].ID)[0].configId
            );
            m_Chests.Show(
                [
                    .. row.ProgressReward.Select(
                        (step, i) =>
                            (
                                step.Num,
                                new List<int> { isOffered && i == row.ProgressReward.Count - 1 ? row.GrandPrizeReward : step.ID },
                                goal.GetRewards.Contains(i) ? RewardState.Claimed
                                : points >= step.Num ? RewardState.Claimable
                                : RewardState.Open
                            )
                    ),
                ],
                place => Plan.C_ACTIVITY_GOAL_PLAN_PROGRESS_REWARD(goal.TableId, place, Refresh)
            );
        }

        // Claimed tasks stay until the list is opened again.
        List<Activity.ACTIVITY_GOAL_PLAN_INFO_TAG_TASK> shown = m_List.Shows((m_Page, m_Kind)) ? m_Tasks : [];
        m_Tasks = OpenTasks.UnionBy(shown, static task => task.GoalPlanTaskId).KeepPlaces(shown, static task => task.GoalPlanTaskId);
        RefreshTimeShow();
        m_List.ShowRowsOf((m_Page, m_Kind), m_Tasks.Count);
        m_AllDone.ActiveSelf = m_Tasks.Count == 0;
    }

    // Shows the content of the last chest.
    private void ShowPrize(int prize)
    {
        if (m_Prize != prize)
        {
            m_Prize = prize;
            m_BigReward.Show(prize);
        }
    }

    private void Refresh()
    {
        if (Available)
        {
            RefreshView();
        }
    }

    private void RefreshTimeShow()
    {
        var goal = Plan.GetGoalInfo(m_Page);
        int end = goal == null ? 0 : goal.CreatedAt + (Tables.DTGoalPlanType.GetOrDefault(goal.TableId)?.Limit ?? 0);
        bool isOffered = end >= TimeUtility.GetClientEpochTimestamp();
        if (m_TimeObj.ActiveSelf && !isOffered)
        {
            // The offer for a limited time is over, so the last chest shows its usual content.
            m_TimeObj.ActiveSelf = false;
            RefreshView();
            return;
        }

        // When the bar is full, the limited time doesn't matter any more.
        m_TimeObj.ActiveSelf = isOffered && m_ProgressImg.FillAmount < 1;
        m_TimeTxt.Value = Texts.Get("UI/GoalPlan/Time", TimeUtility.FormatNowLeftTime_DayCh(end));
    }

    private void Bind(UINode cell, int index)
    {
        var state = m_Tasks[index];
        var task = Tables.DTTaskDef[state.TaskId];
        var row = (TaskRow)cell;
        row.Show(
            task,
            state.Completed,
            !OpenTasks.Contains(state) ? RewardState.Claimed
                : state.Completed >= (task.TaskCondition?.C ?? 0) ? RewardState.Claimable
                : RewardState.Open,
            TaskRewards.Of(task.TaskReward).Select(static reward => (reward.ID, reward.Num)),
            () =>
            {
                var start = Roots.UI.ToLocal(row.Position.ToVector2());
                Plan.C_ACTIVITY_GOAL_PLAN_REWARD(
                    state.GoalPlanTaskId,
                    gains =>
                    {
                        TaskRewards.Fly(gains, start);
                        if (Available && gains.Count > 0)
                        {
                            FlyPoints(start);
                        }

                        Refresh();
                    }
                );
            },
            task.JumpID > 0 ? () => GameTaskMgr.Instance.TaskJump(task) : null
        );
    }

    private void FlyPoints(Vector2 start)
    {
        void Fly(UIEffectItem item)
        {
            if (item.Particles is { } particles)
            {
                // The y axis of particles points down.
                particles.Target = item.ToLocal(m_ProgressImg.Position.ToVector2()) * new Vector2(1, -1);
                particles.Arrived = () =>
                {
                    particles.Arrived = null;
                    GameEntry.Sound.PlayUISound(SoundId.Arrive);
                };
            }
        }

        WhileOpen.OpenUIEffect(
            "Effect/Common/ItemReceiveEff",
            new UIEffectItemParam
            {
                parent = this,
                LocPos = start,
                OnOpen = Fly,
            }
        );
    }
}
