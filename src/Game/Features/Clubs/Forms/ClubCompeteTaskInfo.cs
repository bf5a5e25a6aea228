/*
 * Shows one contest task in a window over the board, with buttons that depend on who holds it.
 * InitItem stores the task, rebuilds the page and the buttons, and makes the node visible. Paid
 * changes and giving up go through a dialog to Change, which checks again before it sends the
 * request; Submit hands in a finished task. A timer tick keeps the remaining time current and
 * calls _onClose once when a held task runs out.
 */
namespace Vantry.Game;

/// <summary>Shows one task of the contest, with the buttons for it.</summary>
internal sealed class ClubCompeteTaskInfo : UINode
{
    private readonly LinearBox m_Page;
    private readonly LinearBox m_Actions;
    private readonly Text timeText;
    private readonly Action _onClose;
    private ClubCompeteTaskData? _data;
    /// <summary>
    /// The deadline that the timer watches. 0 means there is none, either because the task is free
    /// or because its end has already been handled.
    /// </summary>
    private int _endTime;

    private static SocialClubMgr Clubs => SocialClubMgr.Instance;
    private static DRGlobalConstant Constants => GameEntry.ConfigTable.Tables.DTGlobalConstant.Data;

    /// <param name="onClose">Called after a tap beside the task, and when its time is over.</param>
    public ClubCompeteTaskInfo(Action onClose)
        : base(nameof(ClubCompeteTaskInfo))
    {
        _onClose = onClose;
        Add(new Button("Beside").OnClicked(onClose).StretchedOverWindow())
            .Add(new Surface("Veil", static (canvas, rect, _) => canvas.DrawRect(rect, Pen.Fill(Theme.Veil.Fade(0.5f))), 0).Stretched());
        m_Page = Ui.Column();
        timeText = Ui.Text("", Role.Soft, 0.5f);
        m_Actions = new LinearBox(false)
        {
            Name = "Actions",
            Gap = 10,
            CrossAlign = Align.Stretch,
        };
        Add(
            Ui.Window(Texts.Get("UI/GuildCompete/Board"), 620, 640, Ui.Column(m_Page, timeText.Sized(0, 32), m_Actions), onClose)
                .FitHeight(320)
                .AtAnchor(0.5f, 0.5f)
        );
        // The ticks also arrive while the node is hidden or has no task yet, which is why
        // SetTimeText checks for both.
        Scope.Subscribe<GameTimerTickingEventArgs>(_ => SetTimeText());
    }

    /// <summary>The place of the task that is shown; 0 for none.</summary>
    public int FieldId => ActiveSelf ? _data?.taskInfo.FieldId ?? 0 : 0;

    public void InitItem(ClubCompeteTaskData data)
    {
        _data = data;
        var task = data.taskInfo;
        // Reward lists the points first and the coins second, so these two indexes depend on that
        // order.
        var points = data.Reward[0];
        var coins = data.Reward[1];
        m_Page.DestroyChildren();
        var facts = Ui.Row(
            Ui.Pill(UIExtension.GetUIEntityAssetName(points.ID), $"+{points.Num}", 44),
            Ui.Pill(UIExtension.GetUIEntityAssetName(coins.ID), $"+{coins.Num}", 44)
        );
        facts.MainAlign = Align.Center;
        m_Page.With(
            Ui.Box(0, 128, Ui.Picture(data.Picture, 120).AtAnchor(0.5f, 0.5f)),
            Ui.Paragraph(Texts.Get(data.config.TaskDescription, task.TaskCompleted, data.Goal), Role.Body, 0.5f),
            facts.Sized(0, 48)
        );
        if (task.UserId > 0)
        {
            var head = new PlayerHead(64).Show(task.HeadId, task.HeadFrameId);
            head.IsPressTarget = false;
            var holder = Ui.Row(head, Ui.Text(Markup.Escape(task.NickName), Role.Body));
            holder.MainAlign = Align.Center;
            m_Page.Add(holder.Sized(0, 70));
        }

        ShowActions(data);
        // An end that is already past is stored as 0. Otherwise the next tick would take it for a
        // task that has just run out and close the window at once.
        _endTime = TimeUtility.JudgeTime(task.ExpirationAt) ? task.ExpirationAt : 0;
        SetTimeText();
        ActiveSelf = true;
    }

    /// <summary>
    /// The first matching case wins, so the order matters: an own finished task must be caught
    /// before the general own case, and tasks held by others before the cases for a free one. What
    /// is left at the end is a free task seen by a member who already has another.
    /// </summary>
    private void ShowActions(ClubCompeteTaskData data)
    {
        m_Actions.DestroyChildren();
        var task = data.taskInfo;
        if (data.IsOwn && data.IsDone)
        {
            AddActions(Action("UI/GuildCompete/HandIn", Theme.Buy, Submit));
        }
        else if (data.IsOwn)
        {
            AddActions(
                Pay("UI/GuildCompete/RefreshTask", Constants.CommonRefreshTaskCost, ClubRules.ReplaceTask).Named("RefreshBtn"),
                Pay("UI/GuildCompete/Btn/AdvancedRefresh", Constants.AdvancedRefreshTaskCost, ClubRules.ReplaceByRareTask)
                    .Named("SeniorRefreshBtn")
            );
            // An upgraded task can't be upgraded again, so it gets no such button.
            if (task.IsUpgrade != 1)
            {
                AddActions(Pay("UI/GuildCompete/UpgradeTask", Constants.UpgradeTaskCost, ClubRules.UpgradeTask).Named("UpgradeBtn"));
            }

            AddActions(Action("UI/GuildCompete/PutBack", Theme.Stop, GiveUp));
            if (data.config.JumpID > 0)
            {
                // The button joins the row added last, next to the one for putting the task back.
                // Adding another row in between would move it there.
                m_Actions
                    .Children[^1]
                    .Add(
                        Action(
                            "Common/Btn/HaveALook",
                            Theme.Go,
                            () =>
                            {
                                _onClose();
                                GameTaskMgr.Instance.TaskJump(data.config, TaskOwner.SocialClub, data.Goal);
                            }
                        )
                    );
            }
        }
        else if (task.UserId > 0)
        {
            m_Actions.Add(Ui.Text(Texts.Get("UI/GuildCompete/TakenByOther"), Role.Soft, 0.5f).Sized(0, 40));
        }
        else if (Clubs.SelfClubCompeteInfo is { TaskCount: < 1 })
        {
            // Reached when the club has no tasks left to take. Missing contest info doesn't match
            // the pattern, so that case goes on to the next check.
            m_Actions.Add(
                Ui.Text(Texts.Get("UI/GuildCompete/RankTask/LastNum", $"0/{Constants.CompeteTaskNum}"), Role.Soft, 0.5f).Sized(0, 40)
            );
        }
        else if (Clubs.CurSelfTask is null or { UserId: 0 })
        {
            // Both a null task and one with user 0 count as having none, so either lets the member
            // take this one.
            AddActions(
                Action(
                    "UI/GuildCompete/TakeTask",
                    Theme.Go,
                    () => Clubs.C_CLUB_COMPETE_TAKE_TASK(task.FieldId, task.TaskId, static () => { })
                )
            );
        }
        else
        {
            m_Actions.Add(Ui.Text(Texts.Get("UI/GuildCompete/OneAtATime"), Role.Soft, 0.5f).Sized(0, 40));
        }
    }

    /// <summary>
    /// Each call makes a row of its own, in which the flexible buttons share the width. Two buttons
    /// in one call stand side by side; two calls put them one above the other.
    /// </summary>
    private void AddActions(params ReadOnlySpan<UINode> buttons) => m_Actions.Add(Ui.Row(buttons).Sized(0, 72));

    private static TextButton Action(string term, SKColor color, Action clicked) =>
        Ui.Button(Texts.Get(term), color, clicked).Named(term).Sized(0, 66).Flexible();

    /// <summary>
    /// The button only asks. The request is sent from the dialog's confirmation, and the same cost
    /// is used for the price shown and for the check in Change.
    /// </summary>
    private TextButton Pay(string term, int cost, int type) =>
        Ui.Button(
                Texts.Get(term),
                Theme.Calm,
                () =>
                    GameEntry.UI.OpenDialog(
                        new DialogParams
                        {
                            ContentMode = DialogContent.Price,
                            Title = Texts.Get(term),
                            Message = Texts.Get("UI/ModifyName/Ask", Texts.Get(term)),
                            Amount = cost.ToString(CultureInfo.InvariantCulture),
                            ItemEntityID = (int)CurrencyType.Diamond,
                            OnClickConfirm = _ => Change(type, cost),
                        }
                    )
            )
            .Sized(0, 66)
            .Flexible();

    private void GiveUp() =>
        GameEntry.UI.OpenDialog(
            new DialogParams
            {
                Title = Texts.Get("Common/Tips"),
                Message = Texts.Get("UI/GuildCompete/GiveUpTips"),
                OnClickConfirm = _ => Change(ClubRules.GiveUpTask, 0, _onClose),
            }
        );

    // If the task has been done behind the question, it stays, and can be handed in.
    private void Change(int type, int cost, Action? onChanged = null)
    {
        // IsDone is worked out anew at the moment of confirming, since the dialog may have been
        // open for a while. A finished task is neither replaced nor charged for. InitItem has set
        // _data by then, as the buttons exist only after it. Giving up passes a cost of 0.
        if (!_data!.IsDone && Prices.EnsureCanPay((int)CurrencyType.Diamond, cost))
        {
            Clubs.C_CLUB_COMPETE_TASK_REFRESH(type, _data.taskInfo.FieldId, onChanged);
        }
    }

    private void Submit()
    {
        // The window closes without waiting for the answer. The request names no task.
        _onClose();
        Clubs.C_CLUB_COMPETE_TASK_FINISH(static () => { });
    }

    // For a free task the text shows how much time a member would have for it.
    private void SetTimeText()
    {
        if (!ActiveSelf || _data == null)
        {
            return;
        }

        bool isRunning = TimeUtility.JudgeTime(_endTime);
        string time;
        if (isRunning)
        {
            time = TimeUtility.FormatNowLeftTime_DayCh(_endTime);
        }
        else
        {
            // Without a running deadline, the time is worked out as if the task were taken now,
            // from its own limit and the end of the contest. If the club is unknown, int.MaxValue
            // serves as the contest's end. A negative result is shown as zero.
            int now = (int)TimeUtility.GetClientEpochTimestamp();
            int contestEnd = Clubs.SelfClubInfo?.CompetitionEndTime ?? int.MaxValue;
            int end = ClubRules.EndOf(now, _data.competeTaskConfig.TimeLimit, contestEnd);
            time = TimeUtility.SecondToHHMMSS(Math.Max(0, end - now));
        }

        timeText.Value = Texts.Get("Common/RemainTime2", time);
        if (!isRunning && _endTime > 0)
        {
            // Cleared before the callback, so that later ticks find no deadline and don't close
            // the window a second time.
            _endTime = 0;
            _onClose();
        }
    }
}
