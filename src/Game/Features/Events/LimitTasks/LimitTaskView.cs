/*
 * Shows the task lists of LimitTaskActivity, one tab for each, with the remaining time above.
 * OnOpen builds the tabs anew from the activity's data and selects the first list; OnToggle then
 * sorts that list into m_Shown, from which the list view fills its rows through Show. A claim goes
 * to the activity, and RefreshView shows the selected list again with the changed states.
 */
using Activity;

namespace Vantry.Game;

/// <summary>The page with the lists of tasks.</summary>
public sealed class LimitTaskView : ActivityUISubView
{
    private readonly ScenePage m_Page;
    private readonly ListView m_Tasks;
    private LinearBox? m_Tabs;
    /// <summary>
    /// The tasks of the selected list in display order. The list view's row numbers are positions
    /// in this array, so it must be replaced before the rows are bound.
    /// </summary>
    private LIMITED_TIME_QUALIFY_TASK_INFO[] m_Shown = [];
    private int m_SelectedGroupId;

    public LimitTaskView()
    {
        m_Page = Add(
            new ScenePage(Texts.Get("Function/LimitTask"), Scenery.Parlour with { HorizonHeight = 300 }, 740 + Foot) { Close = CloseForm }
        );
        m_Page.Scene.With(
            new Rays(Theme.Lamp).FromTopLeft(175, 60, 400),
            Ui.Picture("Activity/Icon/LimitTask", 210).CenteredAt(375, 260),
            new ElfView(Species.Finnikin, ElfBody.Cute, 200).StandingAt(150, 416),
            new ElfView(Species.Petalpip, ElfBody.Gather, 200).StandingAt(600, 416)
        );
        m_Tasks = new ListView(static () => new TaskRow(), (row, index) => Show((TaskRow)row, m_Shown[index]))
        {
            CellSize = new Vector2(0, TaskRow.c_Height),
        };
        m_Page.Sheet.With(TimeLeft(Ui.Text("", Role.Soft, 0.5f)).FromTopLeft(30, 22, 690, 32), m_Tasks.FromTopLeft(30, 130, 690, 600));
    }

    private static LimitTaskActivity Activity => ActivityMgr.Instance.Get<LimitTaskActivity>();

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        Activity.SetSeen();
        var groups = Activity.ActivityInfo!.LotteryInfo;
        // The tabs of the last opening are removed first, since the lists may be others now.
        m_Tabs?.Destroy();
        m_Tabs = m_Page.Sheet.Add(
            Ui.Tabs(
                    index => OnToggle(groups[index].TaskGroupId),
                    [.. groups.Select(static group => Texts.Get(GameEntry.ConfigTable.Tables.DTLimitTask[group.TaskGroupId].LabelName))]
                )
                .FromTopLeft(30, 60, 690, 64)
        );
        // Pairs tabs and lists by order, which holds because the tabs were made from the same
        // groups just above.
        foreach (var (tab, group) in m_Tabs.Children.OfType<UINode>().Zip(groups))
        {
            WhileOpen.OpenUISubView(
                UISubViewId.CommonRedDotUI,
                new CommonRedDotUIParam(tab, $"{group.TaskGroupId}") { StartNode = Activity.RedDot, Corner = new Vector2(2, 2) }
            );
        }

        m_Tasks.SetCount(0);
        // Without any list the id is 0, for which OnToggle normally finds no tasks and shows an
        // empty page.
        OnToggle(groups.FirstOrDefault()?.TaskGroupId ?? 0);
    }

    protected override void RefreshView() => OnToggle(m_SelectedGroupId);

    private void OnToggle(int group)
    {
        m_SelectedGroupId = group;
        // Claimable tasks come first, then open and finally claimed ones. Sorting by Status itself
        // would put Claimed (1) before Open (2). Tasks of equal state keep the server's order, and
        // a missing list gives an empty array.
        m_Shown =
        [
            .. (Activity.ActivityInfo?.LotteryInfo.FirstOrDefault(each => each.TaskGroupId == group)?.TaskInfo ?? []).OrderBy(static task =>
                task.Status switch
                {
                    LimitTaskActivity.Done => 0,
                    LimitTaskActivity.Open => 1,
                    _ => 2,
                }
            ),
        ];
        m_Tasks.ShowRowsOf(group, m_Shown.Length);
        // After a claim the number of rows is the same but their states and order differ, so the
        // rows must be filled again.
        m_Tasks.Rebind();
    }

    private void Show(TaskRow row, LIMITED_TIME_QUALIFY_TASK_INFO task)
    {
        var def = GameEntry.ConfigTable.Tables.DTTaskDef[task.TaskId];
        var progress = task.Status switch
        {
            LimitTaskActivity.Done => RewardState.Claimable,
            LimitTaskActivity.Claimed => RewardState.Claimed,
            _ => RewardState.Open,
        };
        // Copied so that the button claims the list for which the row was filled, even if
        // m_SelectedGroupId changes later. The claim covers the whole list, not this task alone.
        int group = m_SelectedGroupId;
        row.Show(
            def,
            task.Count,
            progress,
            TaskRewards.Of(def.TaskReward).Select(static reward => (reward.ID, reward.Num)),
            () => Activity.C_ACTIVITY_LIMITED_TIME_QUALIFY_REWARD(group),
            def.JumpID > 0 ? () => GameTaskMgr.Instance.TaskJump(def, TaskOwner.LimitTask) : null
        );
    }
}
