namespace Vantry.Game;

/// <summary>A goal with its grand prize: the tasks that bring points, and chests for so many points.</summary>
public sealed class GoalPlanTaskForm : UGuiForm
{
    private readonly List<Activity.ACTIVITY_GOAL_PLAN_INFO_TAG_TASK> m_Tasks = [];
    private readonly UINode[] m_ToggleRedDots = new UINode[2];
    private ChestRow m_Chests = null!;
    private Bar m_ProgressImg = null!;
    private UIEntityAnchoring m_BigReward = null!;
    private Text m_TimeTxt = null!, m_AllDone = null!, m_SecTitle = null!;
    private UINode m_TimeObj = null!;
    private LinearBox m_Toggles = null!;
    private ListView m_List = null!;
    private int m_Page;

    private static Tables Tables => GameEntry.ConfigTable.Tables;

    private static GoalPlanTaskMgr Plan => GoalPlanTaskMgr.Instance;

    protected override UINode Build()
    {
        var place = new Place(Texts.Get("Function/GoalPlan"), Scenery.Evening with { Moon = -1 }, 600) { Close = Close };
        place.Stage.Add(new Surface("Shelf", Furniture.Shelf, 16).Put(24, 262, 702, 52));
        m_Chests = place.Float.Add(new ChestRow().Put(34, 110, 682, 210));
        m_ProgressImg = place.Float.Add(new Bar(Theme.Buy).Put(34, 322, 682, 34));
        place.Stage.With(Ui.Glow(360).Mid(230, 520), Ui.Hero(new UIEntityAnchoring().As(out m_BigReward).Sized(230, 230), 4, 290).Stand(230, 688));
        m_SecTitle = place.Float.Add(Ui.Shout("", 30, Theme.Ink).Put(330, 392, 400, 46));
        m_TimeObj = place.Float.Add(new Surface("Speech", Furniture.Speech, 34).Put(400, 460, 320, 84));
        m_TimeTxt = m_TimeObj.Add(Ui.Paragraph("", Role.Note, 0.5f).Over(18, 12, 18, 10));
        m_Toggles = place.Float.Add(Ui.Bookmarks(0, index => RefreshView(index), ("MainUI/Function/OperateMap", Texts.Get("Function/OperateMap")),
            ("MainUI/Function/ElfList", Texts.Get("Function/ElfList"))).Put(392, 652, 320, 88));
        for (int i = 0; i < m_ToggleRedDots.Length; i++)
        {
            m_ToggleRedDots[i] = m_Toggles.Children[i].Add(new RedDot().At(1, 1, 2, 2));
        }
        m_List = place.Sheet.Add(new ListView(static () => new TaskRow(), Bind)
        {
            Cell = new Vector2(0, TaskRow.c_Height), Gap = 12, Inner = new Padding(4, 6, 20, 6)
        }.Over(28, 20, 12, 48));
        m_AllDone = place.Sheet.Add(Ui.Paragraph(Texts.Say("这里的任务都做完了。小岛在想下一件。"), Role.Body, 0.5f).Put(87, 200, 576, 120));
        return place;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        ((Toggle)m_Toggles.Children[0]).SetSilently(true);
        RefreshView(0);
        WhileOpen.Subscribe<GameTimerTickingEventArgs>(_ => RefreshTimeShow());
        GuideManager.Instance.CheckGuide(GuideID.ModelGuide_GoalPlan_Plot, GuideID.ModelGuide_GoalPlan);
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_BigReward.Clear();
        base.OnClose(isShutdown, userData);
    }

    private void RefreshView(int page)
    {
        m_Page = page;
        m_Tasks.Clear();
        for (int i = 0; i < m_ToggleRedDots.Length; i++)
        {
            m_ToggleRedDots[i].ActiveSelf = GameEntry.RedDot.GetValue($"{i + 1}", Plan.StartNode) > 0;
        }
        if (Plan.GetGoalInfo(page) is { } goal && Tables.DTGoalPlanType.GetOrDefault(goal.TableId) is { } row)
        {
            int points = GoalPlanTaskMgr.PointsOf(row), most = row.ProgressReward[^1].Num;
            (m_ProgressImg.Value, m_ProgressImg.Caption) = (Math.Min(1, (float)points / most), $"{points}/{most}");
            bool isOffered = TimeUtility.GetClientEpochTimestamp() <= goal.CreatedAt + row.Limit;
            m_Chests.Show([.. row.ProgressReward.Select((step, i) => (step.Num,
                new List<int> { isOffered && i == row.ProgressReward.Count - 1 ? row.GrandPrizeReward : step.ID },
                goal.GetRewards.Contains(i) ? Progress.Claimed : points >= step.Num ? Progress.Ready : Progress.Open))],
                place => Plan.C_ACTIVITY_GOAL_PLAN_PROGRESS_REWARD(goal.TableId, place, Refresh));
            m_SecTitle.Value = Texts.Get($"UI/GoalPlan/Title{page + 1}");
            m_BigReward.Show(row.GrandPrizeShow);
            m_Tasks.AddRange(goal.TaskTypeList.SelectMany(static type => type.TaskList));
        }
        RefreshTimeShow();
        m_List.SetCount(m_Tasks.Count);
        m_AllDone.ActiveSelf = m_Tasks.Count == 0;
    }

    private void Refresh()
    {
        if (Available)
        {
            RefreshView(m_Page);
        }
    }

    private void RefreshTimeShow()
    {
        var goal = Plan.GetGoalInfo(m_Page);
        int end = goal == null ? 0 : goal.CreatedAt + (Tables.DTGoalPlanType.GetOrDefault(goal.TableId)?.Limit ?? 0);
        m_TimeObj.ActiveSelf = end >= TimeUtility.GetClientEpochTimestamp();
        m_TimeTxt.Value = Texts.Get("UI/GoalPlan/Time", TimeUtility.FormatNowLeftTime_DayCh(end));
    }

    private void Bind(UINode cell, int index)
    {
        var state = m_Tasks[index];
        var task = Tables.DTTaskDef[state.TaskId];
        var row = (TaskRow)cell;
        row.Show(task, state.Completed, state.Completed >= (task.TaskCondition?.C ?? 0) ? Progress.Ready : Progress.Open,
            TaskRewards.Of(task.TaskReward).Select(static reward => (reward.ID, reward.Num)), () =>
            {
                var start = Roots.UI.ToLocal(row.Position.ToVector2());
                Plan.C_ACTIVITY_GOAL_PLAN_REWARD(state.GoalPlanTaskId, gains =>
                {
                    CurrencyOrPropAcquisitionEffectForm.Instance?.PlayIncomeAnim(start, gains);
                    Refresh();
                });
            }, task.JumpID > 0 ? () => GameTaskMgr.Instance.TaskJump(task) : null);
    }
}
