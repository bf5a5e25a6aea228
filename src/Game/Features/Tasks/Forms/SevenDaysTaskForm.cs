/*
 * Shows the first week's tasks and packs by day, above them the chests for the total of finished
 * tasks. OnOpen picks the most useful day, then ShowProgress fills the chests and the bar while
 * Show rebuilds the day tabs and fills the list through FillList, RowsOf and Bind. Claims and
 * purchases go to SevenDaysTaskMgr or PaymentManager and come back through Refresh, which repeats
 * both steps for the same day and page. The chosen day is a zero-based index here, whereas the
 * tables and the manager's dictionary count days from 1. A timer closes the form when the week
 * ends.
 */
namespace Vantry.Game;

/// <summary>The tasks of the first week: a tab for each day with its tasks and packs, and chests for the number of tasks in all.</summary>
public sealed class SevenDaysTaskForm : UGuiForm
{
    private const float c_DayWidth = 94;

    private ChestRow m_Chests = null!;
    private Bar m_FinishTaskProgress = null!;
    private Text m_FinishTaskCountTxt = null!;
    private Text m_TxtCountdown = null!;
    private UINode m_Days = null!;
    private UINode m_DayTaskRedPoint = null!;
    private LinearBox m_Pages = null!;
    private ListView m_List = null!;
    /// <summary>
    /// The ids in the order shown: products on the pack page, otherwise tasks. Bind looks up its
    /// index here, so it must be set before the list gets its count.
    /// </summary>
    private List<int> m_Rows = [];
    private bool m_IsProductPage;
    /// <summary>
    /// Zero-based, so add 1 for a key of the tables or of SevenDaysTaskDicts. It is -1 for a moment
    /// in OnOpen.
    /// </summary>
    private int m_CurChooseDay;
    /// <summary>
    /// The counts that ShowProgress last drew. The handler in OnOpen compares them with the present
    /// ones to see whether the chests are out of date.
    /// </summary>
    private (int Tasks, int Chests) m_Shown;

    private static Tables Tables => GameEntry.ConfigTable.Tables;
    private static SevenDaysTaskMgr Week => SevenDaysTaskMgr.Instance;
    private static (int Tasks, int Chests) ClaimedCounts => (Week.FinishTaskCount, Week.ProcessIds.Count);

    protected override UINode Build()
    {
        var page = new ScenePage(Texts.Get("Function/SevenDaysTask"), Scenery.Shore with { HorizonHeight = 250 }, 850)
        {
            MinHeight = 470,
            Close = Close,
        };
        page.Overlay.With(
            new ElfView(Species.Petalpip, ElfBody.Cute, 190).StandingAt(610, 310),
            new Surface("Shelf", PageSurfaces.Shelf, 16).FromTopLeft(24, 300, 702, 52)
        );
        m_Chests = page.Overlay.Add(new ChestRow().FromTopLeft(34, 148, 682, 210));
        m_FinishTaskProgress = page.Overlay.Add(new Bar(Theme.Buy).FromTopLeft(34, 360, 682, 26));
        var count = page.Overlay.Add(Ui.Pill("MainUI/Function/SevenDaysTask", "0000", 54).FromTopLeft(24, 112));
        // Relies on the pill having its text as the last child.
        m_FinishTaskCountTxt = (Text)count.Children[^1];
        page.Overlay.Add(new Surface("Pill", PageSurfaces.Pill).FromTopLeft(200, 116, 280, 44))
            .Add(Ui.Text("", Role.Note, 0.5f).As(out m_TxtCountdown).Stretched(12, 0));
        m_Pages = page.Overlay.Add(
            Ui.SheetTabs(
                    0,
                    index => Show(m_CurChooseDay, index == 1),
                    ("MainUI/Function/DailyTask", Texts.Get("Common/Task")),
                    ("MainUI/Function/FirstTimeTopUp", Texts.Get("Pack/Title"))
                )
                .FromTopLeft(392, 400, 320, 88)
        );
        m_DayTaskRedPoint = m_Pages.Children[0].Add(new RedDot().AtAnchor(1, 1, 2, 2));
        page.SetContent(
            Ui.Column(
                new UINode("Days").As(out m_Days).Sized(0, 84),
                new ListView(static () => new TaskRow(), Bind)
                {
                    CellSize = new Vector2(0, TaskRow.c_Height),
                    Gap = 10,
                    ContentPadding = new Padding(0, 6, 8, 6),
                }
                    .As(out m_List)
                    .Flexible()
            )
        ).MainAlign = Align.Start;
        return page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        SettingManager.SevenDaysTaskRedTipInfo = Math.Max(1, SettingManager.SevenDaysTaskRedTipInfo);
        // Days count from 1 here. A reward to claim comes first, then an open task, then the
        // latest day sent. If days 2 and 3 have rewards, day is 3 and index 2 is shown; if no day
        // has been sent, Math.Max below turns -1 into 0.
        int day = LastDayWith(TaskState.Done) ?? LastDayWith(TaskState.Open) ?? Week.SevenDaysTaskDicts.Count;
        ((Toggle)m_Pages.Children[0]).SetSilently(true);
        ShowProgress(true);
        // Matches no day, so Show treats the day as new and the list doesn't keep the place from
        // an earlier opening.
        m_CurChooseDay = -1;
        Show(Math.Max(0, day - 1), isProductPage: false);
        Follow<TasksCountedEventArgs>(() =>
        {
            // A reward may have been claimed although its answer was lost with the connection.
            if (m_Shown != ClaimedCounts)
            {
                ShowProgress(false);
            }

            Show(m_CurChooseDay, m_IsProductPage);
        });
        Follow<PaymentSuccessResourceEventArgs>(Refresh);
        // Fills the countdown now instead of leaving it empty until the first tick.
        UpdateTimeUI();
        WhileOpen.Subscribe<GameTimerTickingEventArgs>(_ => UpdateTimeUI());
    }

    /// <summary>
    /// Null if no day has such a task, which lets OnOpen go on to its next choice.
    /// </summary>
    private static int? LastDayWith(int status)
    {
        int[] days =
        [
            .. Week.SevenDaysTaskDicts.Where(day => day.Value.Exists(task => task.Status == status)).Select(static day => day.Key),
        ];
        return days.Length > 0 ? days.Max() : null;
    }

    private void UpdateTimeUI()
    {
        // The end itself already counts as over. This also closes a form that is opened too late,
        // since OnOpen calls it.
        if (TimeUtility.GetClientEpochTimestamp() >= Week.EndTime)
        {
            Close();
            return;
        }

        m_TxtCountdown.Value = TimeUtility.FormatTimeLeft(Week.EndTime);
    }

    // A count above the last chest's is only shown right after a claim, not when the form opens.
    private void ShowProgress(bool isOpening)
    {
        m_Shown = ClaimedCounts;
        var rows = Tables.DTSevenDaysTotal.DataList;
        int count = Week.FinishTaskCount;
        // The last row's threshold is the full length of the bar, so the rows must be in ascending
        // order. Without rows, 1 avoids a division by zero.
        int last = rows.Count > 0 ? rows[^1].DaysCount : 1;
        m_FinishTaskCountTxt.Value = $"{(isOpening ? Math.Min(count, last) : count)}";
        m_FinishTaskProgress.FillAmount = Math.Min(1, (float)count / last);
        // Claimed is tested before the count, because a claimed chest still meets its threshold
        // and would otherwise look claimable again. The place that comes back is an index into the
        // same rows.
        m_Chests.Show(
            [
                .. rows.Select(row =>
                    (
                        row.DaysCount,
                        row.TotalRewardItem,
                        Week.ProcessIds.Contains(row.ID) ? RewardState.Claimed
                        : count >= row.DaysCount ? RewardState.Claimable
                        : RewardState.Open
                    )
                ),
            ],
            place => Week.Notify_GET_USER_7DAY_TASK_PROCESS_REWARD(rows[place].ID, Refresh)
        );
    }

    // A day is open if the server has sent its tasks.
    private void Show(int day, bool isProductPage)
    {
        // Must be compared before the fields are overwritten. Only a repeated day and page keeps
        // the order and scroll position of the list.
        bool isSame = (day, isProductPage) == (m_CurChooseDay, m_IsProductPage);
        m_CurChooseDay = day;
        m_IsProductPage = isProductPage;
        m_Days.DestroyChildren();
        for (int i = 0; i < Tables.DTSevenDaysTask.DataList.Count; i++)
        {
            // The click handler needs its own copy. It would otherwise see the loop variable's
            // final value, whichever tab is clicked.
            int index = i;
            bool isOpen = Week.SevenDaysTaskDicts.ContainsKey(i + 1);
            bool isChosen = i == day;
            // Tabs are 97 apart, so the third starts at 194. The chosen one is taller and begins 6
            // higher, which makes it stand out.
            var tab = m_Days.Add(
                new Button()
                    .OnClicked(
                        isOpen
                            ? () => Show(index, m_IsProductPage)
                            : static () => TipsForm.ShowMessage(Texts.Get("UI/SevenDaysTask/CurrentTabUnlock"))
                    )
                    .Named($"Day{i + 1}")
                    .FromTopLeft(i * (c_DayWidth + 3), isChosen ? 0 : 6, c_DayWidth, isChosen ? 84 : 72)
            );
            tab.Add(new Surface("Tab", Surfaces.Tab, 4) { Variant = isChosen ? 1 : 0 }.Stretched());
            tab.Add<UINode>(
                isOpen
                    ? Ui.OutlinedText($"{i + 1}", 34, isChosen ? Theme.Buy.Darken(0.6f) : Theme.FrameDark).Stretched(4, 8, 4, 8)
                    : Ui.Padlock(38).AtAnchor(0.5f, 0.5f)
            );
            // The manager is given the zero-based index here, unlike the dictionary's key above.
            if (isOpen && Week.isDayHaveReward(i))
            {
                tab.Add(new RedDot().AtAnchor(1, 1, 2, 2));
            }
        }

        // The dot on the task tab speaks for the chosen day alone; other days have their own dots.
        m_DayTaskRedPoint.ActiveSelf = Week.isDayHaveReward(day);
        FillList(isSame);
    }

    private void FillList(bool keepsPlace)
    {
        // A day without a row gives an empty list. The previous order is passed on for the same
        // day and page, so that a row doesn't jump away when its reward is claimed.
        var row = Tables.DTSevenDaysTask.GetOrDefault(m_CurChooseDay + 1);
        m_Rows = (row == null ? [] : RowsOf(row)).KeepPlaces(keepsPlace ? m_Rows : [], static id => id);
        m_List.SetCount(m_Rows.Count, keepsPlace);
    }

    // The ids of the day's packs, or of its tasks: first those that can be claimed, then the open ones.
    private List<int> RowsOf(DRSevenDaysTask row)
    {
        if (m_IsProductPage)
        {
            return row.DailyPack;
        }

        // The sort is stable, so tasks of equal rank stay in the table's order. Tasks with the
        // states none, open and Done come out as Done, open, none.
        return
        [
            .. row.DailyTask.OrderBy(id =>
                StateOf(id)?.Status switch
                {
                    TaskState.Done => 0,
                    null => 2,
                    _ => 1,
                }
            ),
        ];
    }

    /// <summary>
    /// Null if the day hasn't been sent or doesn't contain the task. RowsOf puts such a task last,
    /// and Bind shows it as claimed.
    /// </summary>
    private GameExpand.S_USER_7DAY_TASK_INFO_DAY_TASK? StateOf(int taskId) =>
        Week.SevenDaysTaskDicts.GetValueOrDefault(m_CurChooseDay + 1)?.Find(task => task.TaskId == taskId);

    private void Bind(UINode cell, int index)
    {
        int id = m_Rows[index];
        if (m_IsProductPage)
        {
            var product = Tables.DTProduct[id];
            var row = Tables.DTSevenDaysTask[m_CurChooseDay + 1];
            ((TaskRow)cell).ShowPack(
                Texts.Get(product.KeyName),
                index == 0 ? row.Subtitles1 : row.Subtitles2,
                RewardInfoManager.GetRewardInfoByRewardGroupIdList(product.ItemReward),
                product,
                Week.ProductIds.Contains(id),
                () => Buy(product)
            );
            return;
        }

        var task = Tables.DTTaskDef[id];
        var state = StateOf(id);
        // A missing state stands for a claimed reward. The claim below names the day and not the
        // task, and reads the day when it is clicked.
        var progress =
            state == null ? RewardState.Claimed
            : state.Status == TaskState.Done ? RewardState.Claimable
            : RewardState.Open;
        ((TaskRow)cell).Show(
            task,
            state?.Completed ?? 0,
            progress,
            TaskRewards.Of(task.TaskReward).Select(static reward => (reward.ID, reward.Num)),
            () => Week.Notify_GET_USER_7DAY_ALL_TASK_REWARD(m_CurChooseDay + 1, Refresh),
            task.JumpID > 0 ? () => GameTaskMgr.Instance.TaskJump(task) : null
        );
    }

    private void Buy(DRProduct product)
    {
        if (product.PurchaseType == PurchaseType.YuanType)
        {
            PaymentManager.Instance.C_PACK_CREATE_ORDER(product.ID);
            // The button works again at once, because the player may cancel the payment and try again.
            Refresh();
            return;
        }

        // Having exactly the price is enough: 50 buys what costs 50.
        if (UserDataManager.Instance.GetCurrencyOrProps(product.CurrencyType) < product.Count)
        {
            TipsForm.ShowMessage(Texts.Get("UITips/1101002"));
            // Nothing was sent, so no answer will refresh the row; this makes its button usable
            // again.
            Refresh();
            return;
        }

        Week.C_USER_7DAY_TASK_PRODUCT(product.ID, Refresh);
    }

    /// <summary>
    /// Serves as a callback for answers that may arrive after the form has closed, hence the check.
    /// </summary>
    private void Refresh()
    {
        if (Available)
        {
            ShowProgress(false);
            Show(m_CurChooseDay, m_IsProductPage);
        }
    }
}
