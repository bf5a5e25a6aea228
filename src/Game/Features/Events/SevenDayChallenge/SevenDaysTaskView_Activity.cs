/*
 * Lays out a seven-day challenge as a page with day tabs, a reward bar and one list that holds
 * either the tasks or the packs of the chosen day. OnOpen, the tabs and RefreshView all lead to
 * Show, which rebuilds the tabs and the bar and refills m_Rows; Bind then reads m_Rows by index.
 * Claims and purchases only send requests, and the page shows their results at the next Show. The
 * two sealed classes at the end differ only in title and scene.
 */
using Activity;

namespace Vantry.Game;

/// <summary>
/// The page of a seven-day challenge: a tab with tasks and packs for each day, and rewards for the total number of tasks.
/// </summary>
public abstract class SevenDaysTaskView_Activity : ActivityUISubView
{
    private const int c_Days = 7;
    private const float c_SheetHeight = 700;

    private readonly ScenePage m_Page;
    private readonly UINode m_SecTitle;
    private readonly ListView m_List;
    private readonly LinearBox m_Pages;
    private readonly RedDot m_TaskDot;
    private UINode? m_DayTabs;
    private UINode? m_Rewards;
    /// <summary>
    /// The ids in the order shown: product ids when curChoosePage is 1, task ids otherwise.
    /// </summary>
    private List<int> m_Rows = [];
    /// <summary>
    /// Counts from 1; OnOpen sets it to 0 so that the first Show never counts as a repeat.
    /// </summary>
    private int curChooseDay;
    private int curChoosePage;

    protected SevenDaysTaskView_Activity(string title, string scene)
    {
        m_Page = Add(
            new ScenePage(Texts.Get(title), EventScenes.Above(scene, c_SheetHeight + Foot), c_SheetHeight + Foot) { Close = CloseForm }
        );
        m_Page.Add(TimeLeft(Ui.OutlinedText("", 24, Theme.Ink)).FromTopLeft(18, 96, 330, 36));
        m_Page.Add(new UINode("Speech").As(out m_SecTitle).FromTopLeft(400, 100, 330, 136));
        // The callback reads curChooseDay at the time of the tap, so changing between tasks and
        // packs keeps the day.
        m_Pages = Ui.Tabs(page => Show(curChooseDay, page), Texts.Get("Common/Task"), Texts.Get("Pack/Title"));
        m_TaskDot = ((UINode)m_Pages.Children[0]).Add(new RedDot().AtAnchor(1, 1, -6, -2));
        m_List = new ListView(static () => new TaskRow(), Bind) { CellSize = new Vector2(0, TaskRow.c_Height), Gap = 10 };
        m_Page.Sheet.With(m_Pages.FromTopLeft(37, 204, 676, 62), m_List.FromTopLeft(30, 276, 690, c_SheetHeight - 282));
    }

    private static SevenDaysTaskActivity Activity => ActivityMgr.Instance.Get<SevenDaysTaskActivity>();
    /// <summary>
    /// Null while the activity has no data, so an entry point that may run then must check first,
    /// as RefreshView does.
    /// </summary>
    private static SevenDaysTaskActivityInfo_Activity Info => Activity.ActivityInfo!;

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_SecTitle.DestroyChildren();
        m_SecTitle.Add(Ui.SpeechBubble(Info.Told.Describe, 330, 136));
        // Prefers the last day with a reward to claim, then the last with an open task, then the
        // number of listed days. With four days listed and finished tasks on days 2 and 3, the
        // page opens on day 3.
        int day = LastDayWith(TaskState.Done) ?? LastDayWith(TaskState.Open) ?? Info.Told.DayList.Count;
        ((Toggle)m_Pages.Children[0]).SetSilently(true);
        ((Toggle)m_Pages.Children[1]).SetSilently(false);
        // No day is shown yet, so its tasks are sorted.
        curChooseDay = 0;
        Show(day, 0);
    }

    protected override void RefreshView()
    {
        if (Activity.ActivityInfo != null)
        {
            Show(curChooseDay, curChoosePage);
        }
    }

    private static int? LastDayWith(int status) =>
        Info.Told.DayList.LastOrDefault(day => day.DayTaskList.Any(task => task.Status == status))?.DayId;

    private void Show(int day, int page)
    {
        // Must be worked out before the two fields are overwritten, or each call would look like a
        // repeat.
        bool isSame = (day, page) == (curChooseDay, curChoosePage);
        curChooseDay = day;
        curChoosePage = page;
        m_DayTabs?.Destroy();
        // The toggle row counts from 0 and days count from 1, hence day - 1 here and index + 1 in
        // the callback. The row is built anew because locks and red dots depend on the current
        // data.
        m_DayTabs = m_Page.Sheet.Add(
            Ui.ToggleRow(day - 1, index => Show(index + 1, curChoosePage), [.. Enumerable.Range(1, c_Days).Select(Tab)])
                .FromTopLeft(22, -42, 706, 116)
        );
        m_Rewards?.Destroy();
        m_Rewards = m_Page.Sheet.Add(Rewards().FromTopLeft(54, 92, 640, 90));
        m_TaskDot.ActiveSelf = Activity.isDayHaveReward(day);

        // The old order is handed over only for the same day and page, so that a row needn't move
        // when its task is claimed. With an empty list the order from RowsOf stands.
        m_Rows = RowsOf(day, page).KeepPlaces(isSame ? m_Rows : [], static id => id);
        m_List.SetCount(m_Rows.Count, isSame);
        // States can change while the number of rows stays the same, so the cells are bound again.
        m_List.Rebind();
    }

    // The ids of the day's packs, or of its tasks: first those that can be claimed, then the open ones.
    private static int[] RowsOf(int day, int page)
    {
        var list = Info.Day(day);
        if (list == null)
        {
            return [];
        }

        if (page == 1)
        {
            return [.. list.DailyPack];
        }

        // OrderBy is stable, so tasks of equal rank keep the server's order: Claimed, Open, Done,
        // Open becomes Done, Open, Open, Claimed.
        return
        [
            .. list
                .DayTaskList.OrderBy(static task =>
                    task.Status switch
                    {
                        TaskState.Done => 0,
                        TaskState.Open => 1,
                        _ => 2,
                    }
                )
                .Select(static task => task.TaskId),
        ];
    }

    private static Toggle Tab(int day)
    {
        bool isOpen = Info.Day(day) != null;
        var tab = new Choice(
            isOpen ? Ui.OutlinedText($"{day}", 40, Theme.Buy.Darken(0.6f)).Sized(60, 54) : Ui.Padlock(42),
            Texts.Get("Common/DaysCount", day),
            92,
            112
        )
        {
            IsEnabled = isOpen,
        };
        // The tab itself is disabled while the day is locked, so a button stretched over it takes
        // the tap and shows the message.
        if (!isOpen)
        {
            tab.Add(
                new Button("Locked")
                    .OnClicked(static () => TipsForm.ShowMessage(Texts.Get("UI/SevenDaysTask/CurrentTabUnlock")))
                    .Stretched()
            );
        }

        if (Activity.isDayHaveReward(day))
        {
            tab.Add(new RedDot().AtAnchor(1, 1, 4, 4));
        }

        return tab;
    }

    // The rewards stand along a bar, each at its number of tasks.
    private static UINode Rewards()
    {
        var steps = Info.Told.CumulativeList;
        // The last step stands for the full bar, so the list must ascend. The minimum of 1
        // prevents a division by zero, and the float keeps fractions: 10 of 40 tasks fill 0.25.
        float last = Math.Max(1, steps.LastOrDefault()?.SevenDayTaskCumulativeDayCount ?? 1);
        var bar = new UINode("Rewards").With(
            new Bar(Theme.Buy) { FillAmount = Math.Min(1, Info.FinishTaskCount / last) }.FromTopLeft(0, 62, 640, 24),
            Ui.OutlinedText($"{Info.FinishTaskCount}", 32, Theme.Ink).FromTopLeft(-20, 8, 70, 44)
        );
        foreach (var step in steps)
        {
            int count = step.SevenDayTaskCumulativeDayCount;
            bool isTaken = Info.ProcessIds.Contains(count);
            bool isReady = !isTaken && Info.FinishTaskCount >= count;
            // With a last step of 40, the step at 10 stands at 640 * 10 / 40 = 160.
            float x = 640 * count / last;
            var gift = UIExtension.Gift(
                new CommonRewardInfo(step.SevenDayTaskCumulativeRewardItemId, step.SevenDayTaskCumulativeRewardItemQuantity),
                72,
                isTaken ? RewardState.Claimed
                    : isReady ? RewardState.Claimable
                    : RewardState.Open,
                showsOne: false
            );
            bar.With(gift.FromTopLeft(x - 60, -8, 72), Ui.OutlinedText($"{count}", 20, Theme.Ink).FromTopLeft(x - 64, 62, 80, 24));
            if (isReady)
            {
                // Lies over the gift, so a tap claims the step. It exists only for a ready step;
                // otherwise the tap is left to the gift.
                bar.Add(new Button($"Step{count}").FromTopLeft(x - 60, -8, 72, 72)).Clicked += () =>
                    Activity.C_ACTIVITY_SEVEN_DAY_TASK_CUMULATIVE_REWARD(count);
            }
        }

        return bar;
    }

    private void Bind(UINode cell, int index)
    {
        var row = (TaskRow)cell;
        int id = m_Rows[index];
        // RowsOf gives no rows for a day that isn't open, which is why the day is taken as present
        // here.
        var day = Info.Day(curChooseDay)!;
        var tables = GameEntry.ConfigTable.Tables;
        if (curChoosePage == 1)
        {
            // A subtitle belongs to the pack at the same index, so the packs must stay in the
            // order of DailyPack. A missing subtitle becomes an empty text.
            var product = tables.DTProduct[id];
            row.ShowPack(
                Texts.Get(product.KeyName),
                $"{day.Subtitles.ElementAtOrDefault(index)}",
                RewardInfoManager.GetRewardInfoByRewardGroupIdList(product.ItemReward),
                product,
                Info.ProductIds.Contains(id),
                () => Buy(product)
            );
            return;
        }

        var task = tables.DTTaskDef[id];
        // Found by id, because the sorted rows don't follow the order of DayTaskList.
        var state = day.DayTaskList.First(each => each.TaskId == id);
        var progress = state.Status switch
        {
            TaskState.Claimed => RewardState.Claimed,
            TaskState.Done => RewardState.Claimable,
            _ => RewardState.Open,
        };
        // The claim callback takes the whole chosen day, not just this task. Without a positive
        // JumpID the row gets null instead of a jump.
        row.Show(
            task,
            state.Completed,
            progress,
            TaskRewards.Of(task.TaskReward).Select(static reward => (reward.ID, reward.Num)),
            () => Activity.C_ACTIVITY_SEVEN_DAY_TASK_ALL_REWARD(curChooseDay),
            task.JumpID > 0 ? () => GameTaskMgr.Instance.TaskJump(task, TaskOwner.SevenDaysTaskActivity) : null
        );
    }

    private void Buy(DRProduct product)
    {
        // This type of pack goes through a payment order. For the others the balance is checked
        // first, so too little currency ends in a message and sends nothing.
        if (product.PurchaseType == PurchaseType.YuanType)
        {
            PaymentManager.Instance.C_PACK_CREATE_ORDER(product.ID);
        }
        else if (UserDataManager.Instance.GetCurrencyOrProps(product.CurrencyType) < product.Count)
        {
            TipsForm.ShowMessage(Texts.Get("UITips/1101002"));
        }
        else
        {
            Activity.C_ACTIVITY_SEVEN_DAY_TASK_BUY_PRODUCT(product.ID);
        }
    }
}

public sealed class SevenDaysTaskActivityView_1() : SevenDaysTaskView_Activity("Function/SevenDaysTaskActivity_1", "ZarIrIzezaZov/week4");

public sealed class SevenDaysTaskActivityView_2() : SevenDaysTaskView_Activity("Function/SevenDaysTaskActivity_2", "ZarIrIzezaZov/week8");
