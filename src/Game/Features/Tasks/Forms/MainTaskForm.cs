/*
 * Shows the current main task of one map at a time, with its target, progress and rewards. Build
 * creates the nodes once, and Show fills them from MainTaskMgr whenever the form opens, a tab is
 * chosen or the shown map's task is updated. The chosen map is kept in m_CurrMapType, which both
 * buttons read when they are clicked. The target's entity and the reward items belong to m_Shown,
 * so each Show drops those of the previous one before it opens new ones.
 */
namespace Vantry.Game;

/// <summary>The main task of the island or of the home, with its reward.</summary>
public sealed class MainTaskForm : UGuiForm
{
    private const string c_IslandElf = Species.Petalpip;
    private const string c_HomeElf = Species.Hammerbob;
    private const float c_Gap = 18;
    private const float c_MaxRewardsWidth = 656;
    /// <summary>
    /// Index 0 speaks for the island and 1 for the home. Both stand on the same spot, so Show must
    /// keep exactly one of them active.
    /// </summary>
    private readonly UINode[] m_Speakers = new UINode[2];
    private ScenePage m_Page = null!;
    private UINode m_UncompletedState = null!;
    private UINode m_TransfTaskTarget = null!;
    private LinearBox m_TransfRewardContent = null!;
    private Text m_TxtDesc = null!;
    private Text m_TxtTaskProgress = null!;
    private Text m_CompleteState = null!;
    private Bar m_Bar = null!;
    private LinearBox m_ToggleMapTypes = null!;
    private TextButton m_ObjReceiveBtn = null!;
    private TextButton m_ObjJumpGoBtn = null!;
    private MapType m_CurrMapType;
    /// <summary>
    /// Holds what a single Show has opened. It ends with the form, in OnClose, and restarts with
    /// each Show.
    /// </summary>
    private readonly Scope m_Shown = new(nameof(MainTaskForm));

    protected override UINode Build()
    {
        m_Page = new ScenePage(Texts.Get("Function/Name/MainTask"), Scenery.Garden, 500)
        {
            MinHeight = 330,
            MaxZoom = 1,
            Close = Close,
        };
        m_Speakers[0] = m_Page.Scene.Add(new ElfView(c_IslandElf, ElfBody.Cute, 430).StandingAt(210, 770));
        m_Speakers[1] = m_Page.Scene.Add(new ElfView(c_HomeElf, ElfBody.Cute, 430).StandingAt(210, 770));
        var speech = m_Page.Overlay.Add(Ui.SpeechBubble("", 440, 110).FromTopLeft(270, 144, 440, 110));
        m_TxtDesc = speech.Add(Ui.Paragraph("", Role.Body, 0.5f).Stretched(22, 16, 22, 12));
        m_UncompletedState = m_Page.Scene.Add(
            new UINode("UncompletedState")
                .Stretched()
                .With(
                    Ui.Glow(400).CenteredAt(560, 510),
                    Ui.Hero(new UINode("Target", 240, 240).As(out m_TransfTaskTarget), 3, 290).StandingAt(560, 690)
                )
        );
        m_Bar = m_Page.Overlay.Add(new Bar(Theme.Go).FromTopLeft(446, 724, 220, 36));
        // A tab's index is its MapType minus one, here and in OnOpen. The order of the tabs must
        // therefore match the values of the enum.
        m_ToggleMapTypes = m_Page.AddTabs(
            0,
            index => Show((MapType)(index + 1)),
            ("MainUI/Function/MainMap", Texts.Get("Function/MainMap")),
            ("MainUI/Function/OperateMap", Texts.Get("Function/OperateMap"))
        );
        m_Page.SetContent(
            Ui.Column(
                Ui.Paragraph("", Role.Heading, 0.5f).As(out m_TxtTaskProgress),
                new LinearBox(true)
                {
                    Name = "Rewards",
                    Gap = c_Gap,
                    MainAlign = Align.Center,
                }
                    .As(out m_TransfRewardContent)
                    .Sized(0, 150),
                Ui.Paragraph(Texts.Get("UI/TaskForm/AllDone"), Role.Body, 0.5f).As(out m_CompleteState)
            )
        );
        m_ObjReceiveBtn = m_Page.SetButtons(Ui.Button(Texts.Get("Common/Btn/TakeIt"), Theme.Buy, ClickReceiveBtn).Named("BtnReceive"));
        // Shares the sheet with the receive button. Show activates one of the two at most, and
        // neither if there is no task or the open task has no jump.
        m_ObjJumpGoBtn = m_Page.Sheet.Add(
            Ui.Button(Texts.Get("Common/Btn/Go"), Theme.Go, ClickJumpGoBtn)
                .LeadingAway()
                .Named("BtnJumpGo")
                .Sized(420, 90)
                .AtAnchor(0.5f, 0, 0, 30)
        );
        return m_Page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_ToggleMapTypes.ActiveSelf = FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.OperateMap);
        // Without a loaded map, or on one of another type, the island's task is shown.
        var map = MapMgr.Instance.MapDef?.MapType == MapType.Mock ? MapType.Mock : MapType.Merge;
        ((Toggle)m_ToggleMapTypes.Children[(int)map - 1]).SetSilently(true);
        Show(map);
        // Updates for the map that isn't shown can be ignored, because Show reads the task afresh
        // when its tab is chosen.
        Follow<MainTaskUpdateEventArgs>(() => Show(m_CurrMapType), e => e.MapType == m_CurrMapType);
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_Shown.End();
        base.OnClose(isShutdown, userData);
    }

    private void Show(MapType mapType)
    {
        bool isHome = mapType == MapType.Mock;
        var info = MainTaskMgr.Instance.GetTaskInfo(mapType);
        m_CurrMapType = mapType;
        m_Page.Sign.SetTitle(Texts.Get(isHome ? "Function/Name/MockMainTask" : "Function/Name/MainTask"));
        m_TxtDesc.Value = Texts.Get(isHome ? "UI/MainTask/MockDesc" : "UI/MainTask/MergeDesc");
        m_Speakers[0].ActiveSelf = !isHome;
        m_Speakers[1].ActiveSelf = isHome;
        // No task info means that no task is left for this map, so the closing text replaces
        // target, progress and rewards.
        m_CompleteState.ActiveSelf = info == null;
        m_UncompletedState.ActiveSelf = m_TxtTaskProgress.ActiveSelf = m_TransfRewardContent.ActiveSelf = m_Bar.ActiveSelf = info != null;
        m_ObjReceiveBtn.ActiveSelf = info is { TaskCompleteCheck: true };
        m_ObjJumpGoBtn.ActiveSelf = info is { TaskCompleteCheck: false, TaskDef.JumpID: > 0 };
        // Comes before the early return, so that the entities of the previous task also go when
        // this map has none.
        m_Shown.Restart();
        if (info == null)
        {
            return;
        }

        int goal = info.TaskDef.TaskCondition?.C ?? 0;
        // The count may exceed the goal: 7 of 5 is shown as 5/5.
        int done = Math.Min(info.TaskCompletedNum, goal);
        m_TxtTaskProgress.Value = TaskRewards.Describe(info.TaskDef, info.TaskCompleteCheck ? null : done);
        if (info.TaskCompleteCheck)
        {
            m_Bar.FillAmount = 1;
            m_Bar.Caption = $"{goal}/{goal}";
        }
        else
        {
            // A task without a condition has goal 0. The divisor 1 then gives an empty bar instead
            // of a division by zero.
            m_Bar.FillAmount = (float)done / Math.Max(1, goal);
            m_Bar.Caption = $"{done}/{goal}";
        }

        ShowTarget(info.TaskDef);
        m_TransfRewardContent.DestroyChildren();
        ItemChanceReward[] rewards = [.. TaskRewards.Of(info.TaskDef.TaskReward)];
        // n cells have n - 1 gaps, so one gap is added to the width before dividing and taken off
        // each share. Four rewards would get 674 / 4 - 18 = 150.5 and are capped at 136; five get
        // 116.8 each, which with four gaps fills the 656 exactly.
        float size = MathF.Min(136, (c_MaxRewardsWidth + c_Gap) / Math.Max(1, rewards.Length) - c_Gap);
        foreach (var reward in rewards)
        {
            m_Shown.OpenUISubView(
                UISubViewId.CommonEntityUIItem,
                new CommonEntityUIItemParams
                {
                    ConfigId = reward.ID,
                    EntityNum = reward.Num,
                    Parent = m_TransfRewardContent.Add(new UINode("Reward", size, 150)),
                    IsClickable = true,
                    IsShowQualityBg = true,
                    TxtEntityNumFontSize = 26,
                    ItemTransfDeltaSize = new Vector2(size, size * 0.98f),
                }
            );
        }
    }

    private void ShowTarget(DRTaskDef task)
    {
        m_TransfTaskTarget.DestroyChildren();
        // A task without its own icon whose condition names a thing shows that thing as an entity,
        // which m_Shown owns. Otherwise a picture is used, inset by 30 at the sides if it is the
        // task's own icon. Must run after m_Shown has restarted, or the entity would be ended at
        // once.
        if (task is { Icon: "", TaskCondition: { HaveConditionParamA: true } asked })
        {
            m_Shown.OpenUIEntity(asked.GetConditionParamA, m_TransfTaskTarget);
        }
        else
        {
            m_TransfTaskTarget.Add(
                new Image(Sprites.Get(TaskRewards.PictureOf(task))).Stretched(task.Icon == "" ? 0 : 30, 0, task.Icon == "" ? 0 : 30)
            );
        }
    }

    /// <summary>
    /// Close is handed over as the callback and not called here, so the form stays open until the
    /// manager calls it.
    /// </summary>
    private void ClickReceiveBtn() => MainTaskMgr.Instance.Notify_GET_CHAPTER_REWARD(m_CurrMapType, Close);

    private void ClickJumpGoBtn()
    {
        // Asks for the task again, since it may have changed or run out since the form was filled.
        if (MainTaskMgr.Instance.GetTaskInfo(m_CurrMapType) is { } info)
        {
            GameTaskMgr.Instance.TaskJump(info.TaskDef);
        }
    }
}
