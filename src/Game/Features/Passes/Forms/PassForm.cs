/*
 * Runs the window shared by the passes, with a gifts page and a tasks page under one showcase.
 * Build creates the nodes once, OnOpen resets the state and fills the showcase, and Show then
 * redraws everything that depends on progress, whether called by an event, a change of page or a
 * subclass. Subclasses provide the data through abstract properties and send the claims. The lists
 * draw from m_RewardModels and m_TaskModels, so Show replaces those before it sets the row counts.
 * OnClose removes the showcase nodes that OnOpen added.
 */
using Activity;

namespace Vantry.Game;

/// <summary>The base class of passes: a road with rewards on both sides, and the tasks that bring progress.</summary>
public abstract class PassForm : UGuiForm
{
    private const float c_Height = 800;
    private const float c_RowHeight = BattlePassRewardHolder.c_Height;
    private const float c_FooterHeight = 124;
    private const float c_HeaderHeight = 154;
    private const float c_WaveWidth = 8;
    private const float c_ScrollTime = 0.5f;
    private const float c_LeapTime = 0.5f;
    /// <summary>
    /// The page numbers double as child indices of m_Tabs, so they must follow the order in which
    /// Build passes the tabs.
    /// </summary>
    private const int c_Gifts = 0;
    private const int c_Tasks = 1;

    private readonly string m_Pass;
    private ScenePage m_ScenePage = null!;
    private LinearBox m_Tabs = null!;
    private UINode m_Behind = null!;
    private UINode m_Shown = null!;
    private UINode BPPageObj = null!;
    private UINode taskPageObj = null!;
    private Button m_Bought = null!;
    private Text timeTxt = null!;
    private Text m_TxtBought = null!;
    private LevelStar rewardIndex = null!;
    private Bar rewardProgress = null!;
    private ListView m_Rewards = null!;
    private ListView m_Tasks = null!;
    private TextButton m_BtnPay = null!;
    private TextButton m_BtnTake = null!;
    private ProgressPath? m_Road;
    private List<BattlePassRewardModel> m_RewardModels = [];
    private List<ACTIVITY_BP_TASK> m_TaskModels = [];
    private int m_Page;
    /// <summary>
    /// Row that the reward list was last scrolled to; -1 after opening, which makes the first
    /// scroll immediate.
    /// </summary>
    private int m_Stop;
    /// <summary>
    /// Level at the last refresh. Show compares it with Level to notice a level gained while the
    /// form is open.
    /// </summary>
    private int m_ShownLevel;

    /// <param name="pass">The function of the pass, which is also the root of its red dots.</param>
    protected PassForm(GameFunctionType pass) => m_Pass = pass.ToString();

    protected static BattlePassMgr Passes => BattlePassMgr.Instance;
    protected static Tables Tables => GameEntry.ConfigTable.Tables;

    protected RedDotNode PassRedDot => GameEntry.RedDot.GetOrAddNode(m_Pass);

    /// <summary>The header of the pass: its title, a line of text, the main reward, and others.</summary>
    protected abstract (string Title, string Line, int Hero, (int Id, string Caption)[] Others) Showcase { get; }

    protected abstract UINode Scene { get; }

    /// <summary>Which version of the pass the player owns.</summary>
    protected abstract int Tier { get; }
    protected abstract int Level { get; }
    protected abstract int Exp { get; }
    protected abstract long EndAt { get; }

    /// <summary>The products of the pass and of its luxury version.</summary>
    protected abstract (int Paid, int Luxury) Products { get; }

    protected abstract List<BattlePassRewardModel> Rewards { get; }

    /// <summary>The tasks that are shown.</summary>
    protected abstract IEnumerable<ACTIVITY_BP_TASK> Tasks { get; }

    /// <summary>The red dots of the tasks.</summary>
    protected abstract string[] TaskRedDotPaths { get; }

    /// <summary>A node above the tasks, if the pass has one.</summary>
    protected virtual UINode? TaskHead => null;

    protected override UINode Build()
    {
        m_ScenePage = new ScenePage(" ", new UINode("Behind").As(out m_Behind).Stretched(), c_Height) { Close = Close };
        m_ScenePage.Scene.Add(new UINode("Showcase").As(out m_Shown).Stretched());
        var time = m_ScenePage.Add(Ui.Pill(CurrencyType.SpeedUpTime.Picture, "", 40).Named("Time").Sized(164, 40).FromTopLeft(20, 34));
        timeTxt = time.GetInChildren<Text>()!;
        m_Tabs = m_ScenePage.Overlay.Add(
            Ui.SheetTabs(
                    c_Gifts,
                    ShowPage,
                    ("Item/230104", Texts.Get("Pass/Gifts")),
                    ("MainUI/Function/DailyTask", Texts.Get("Pass/Tasks"))
                )
                .AtAnchor(0, 0, 56, c_Height - 6)
        );
        var sheet = m_ScenePage.Sheet;
        sheet.With(
            new LevelStar("", 66).As(out rewardIndex).FromTopLeft(34, 30, 66),
            new Bar(Theme.Go).As(out rewardProgress).FromTopLeft(112, 46, 270, 34),
            new UINode("BPPage").As(out BPPageObj).Stretched(),
            new UINode("TaskPage").As(out taskPageObj).Stretched()
        );
        BPPageObj.With(
            Ui.Text(Texts.Get("Pass/Season/Free"), Role.Soft, 0.5f).FromTopLeft(34, 112, 244, 30),
            Ui.Button("", Theme.Buy, OpenPayPage, "Common/unlocked").As(out m_BtnPay).Named("BtnPay").FromTopLeft(388, 96, 308, 54),
            new Button("Bought").As(out m_Bought).OnClicked(OpenPayPage).FromTopLeft(386, 102, 312, 46),
            new ListView(
                () => new BattlePassRewardHolder(RewardOnClick, OpenPayPage),
                (cell, i) => ((BattlePassRewardHolder)cell).UpdateData(m_RewardModels[i])
            )
            {
                CellSize = new Vector2(BattlePassRewardHolder.c_Width, c_RowHeight),
                Gap = 0,
            }
                .As(out m_Rewards)
                .Stretched(30, c_FooterHeight, 30, c_HeaderHeight)
        );
        var bought = m_Bought.Add(Ui.Row(Ui.Tick(30), Ui.Text("", Role.Soft).As(out m_TxtBought)).Stretched());
        bought.MainAlign = Align.Center;
        float head = 106;
        // TaskHead is read once, since a subclass may create new nodes on each read. With a head
        // the list starts at 176 instead of 106, which leaves room for its height of 64 and a gap
        // of 6.
        if (TaskHead is { } above)
        {
            taskPageObj.Add(above.FromTopLeft(30, head, 690, 64));
            head += 70;
        }

        taskPageObj.Add(
            new ListView(static () => new TaskRow(), BindTask)
            {
                CellSize = new Vector2(0, TaskRow.c_Height),
                Gap = 10,
                ContentPadding = new Padding(0, 6, 14, 6),
                EmptyState = Ui.EmptyState(new ElfView(Species.Petalpip, ElfBody.Cute, 200), Texts.Get("UI/TaskForm/AllDone")),
            }
                .As(out m_Tasks)
                .Stretched(30, c_FooterHeight, 24, head)
        );
        m_BtnTake = m_ScenePage.SetButtons(Ui.Button("", Theme.Go, OnTake).Named("BtnTake"));
        BuildSides(sheet);
        // Red dots on the tabs repeat those of the page behind them: the gifts tab follows the
        // rewards, and the tasks tab gets one for each task path, so it can signal while the other
        // page is shown.
        AddRedDot((UINode)m_Tabs.Children[c_Gifts], "Reward");
        Array.ForEach(TaskRedDotPaths, mark => AddRedDot((UINode)m_Tabs.Children[c_Tasks], mark));
        return m_ScenePage;
    }

    /// <summary>Adds further nodes to the top of the sheet.</summary>
    protected virtual void BuildSides(UINode sheet) { }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        ShowShowcase();
        m_Page = c_Gifts;
        // These resets must come before Show. Setting m_ShownLevel to the present level keeps
        // levels gained while the form was closed from playing the sound and the leap.
        m_Stop = -1;
        m_ShownLevel = Level;
        ((Toggle)m_Tabs.Children[c_Gifts]).SetSilently(true);
        Show(false);
        // Later updates keep the player's place in the lists, unlike the first fill above.
        Follow<BattlePassUpdateEventArgs>(() => Show(true));
        Follow<TasksCountedEventArgs>(() => Show(true));
        ShowTimeUI();
        WhileOpen.Subscribe<GameTimerTickingEventArgs>(_ => ShowTimeUI());
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        // OnOpen adds the scenery and the showcase anew each time, so without this cleanup a
        // reopened form would stack them on top of each other.
        m_Shown.DestroyChildren();
        m_Behind.DestroyChildren();
        base.OnClose(isShutdown, userData);
    }

    protected abstract void RewardOnClick();
    protected abstract void OpenPayPage();
    protected abstract void OnClickTask();

    protected void AddRedDot(UINode node, string path) => node.WithRedDot(-4, -4, PassRedDot, path);

    /// <summary>
    /// Redraws both pages from current data, including the hidden one. With keepsPlace the lists
    /// hold their position and the tasks their earlier order; without it they start afresh.
    /// </summary>
    protected void Show(bool keepsPlace)
    {
        // When the pass ends, the next tick of the clock closes the form.
        if (!Available || EndAt == 0)
        {
            return;
        }

        // The rows read this list by index while they are bound, so it has to be replaced before
        // SetCount runs below.
        m_RewardModels = Rewards;
        int top = m_RewardModels.Count;
        int length = Tables.DTGlobalConstant.Data.BPLevelUp;
        bool isAtTop = Level >= top;
        rewardIndex.Level = $"{Math.Min(Level, top)}";
        if (Level > m_ShownLevel)
        {
            PlayUISound(SoundId.PassStep);
            rewardIndex.LocalScale = new Vector3(2, 2, 1);
            rewardIndex.ScaleTo(1, c_LeapTime).SetEase(Eases.OutBack);
        }

        m_ShownLevel = Level;
        if (isAtTop)
        {
            rewardProgress.Caption = Texts.Get("Common/LevelMax");
            rewardProgress.FillAmount = 1;
        }
        else
        {
            // Only the progress within the level is shown. With 1000 points per level, an Exp of
            // 3250 reads 250/1000 and fills a quarter of the bar. BPLevelUp must not be zero,
            // because an integer remainder by zero throws.
            rewardProgress.Caption = $"{Exp % length}/{length}";
            rewardProgress.FillAmount = Exp % length / (float)length;
        }

        // One of the two takes the place above the paid rewards: the price button on the free
        // tier, the name of the owned product on higher tiers. Both open the pay page.
        m_BtnPay.ActiveSelf = Tier == PassRules.Free;
        m_Bought.ActiveSelf = Tier > PassRules.Free;
        var paid = Tables.DTProduct[Products.Paid];
        m_BtnPay.Label = $"{Texts.Get(paid.KeyName)}  {Texts.Get("Common/YuanCount", paid.Count)}";
        m_TxtBought.Value = Texts.Get(Tables.DTProduct[Tier == PassRules.Luxury ? Products.Luxury : Products.Paid].KeyName);
        // Combines whole levels and the part of the next one: level 3 with 250 of 1000 points
        // gives 3.25. At the top level the fraction is dropped, so the value ends at top.
        ShowRoad(top, isAtTop ? top : Level + Exp % length / (float)length);
        m_Rewards.SetCount(top, keepsPlace);
        ShowStop();
        // Tasks without a definition are dropped first, because BindTask looks each one up by id.
        // Claimable tasks come first, then open ones, then claimed ones, and OrderBy leaves equal
        // ones in their given order. The previous list goes to KeepPlaces so that rows needn't
        // jump when a task changes its state.
        m_TaskModels = Tasks
            .Where(static task => Tables.DTTaskDef.GetOrDefault(task.TaskId) != null)
            .OrderBy(static task =>
                task.Status == PassTaskState.Claimed ? 2
                : BattlePassMgr.IsReady(task) ? 0
                : 1
            )
            .KeepPlaces(keepsPlace ? m_TaskModels : [], static task => task.TaskId);
        m_Tasks.SetCount(m_TaskModels.Count, keepsPlace);
        BPPageObj.ActiveSelf = m_Page == c_Gifts;
        taskPageObj.ActiveSelf = m_Page == c_Tasks;
        ShowAction();
    }

    // Scrolls to the first level with a reward to claim, or else to the current level, with the one before it visible.
    private void ShowStop()
    {
        // Scrolling happens only when the target differs from the last one, so a refresh that
        // changes nothing relevant doesn't pull the player away from the rows being read.
        int before = m_Stop;
        int waiting = m_RewardModels.FindIndex(static row => row.IsReady);
        // Levels count from 1 and rows from 0: at level 7 with nothing to claim the target is row
        // 6. Max keeps level 0 at row 0.
        m_Stop = waiting >= 0 ? waiting : Math.Max(0, Level - 1);
        // The second condition skips targets past the last row, which also covers an empty list.
        if (m_Stop != before && m_Stop < m_RewardModels.Count)
        {
            m_Rewards.ScrollToRow(m_Stop, 0.2f, before < 0 ? 0 : c_ScrollTime);
        }
    }

    private bool HasGifts => m_RewardModels.Exists(static row => row.IsReady);

    // The button claims the finished rewards or tasks. If there are none, it leads to the other page.
    private void ShowAction()
    {
        // Must test the same conditions as OnTake, or the label would promise something other than
        // what a click does.
        bool isReady = m_Page == c_Gifts ? HasGifts : m_TaskModels.Exists(BattlePassMgr.IsReady);
        if (isReady)
        {
            m_BtnTake.Label = Texts.Get("Pass/TakeReady");
            m_BtnTake.Color = Theme.Go;
        }
        else
        {
            m_BtnTake.Label = m_Page == c_Gifts ? Texts.Get("Pass/ToTasks") : Texts.Get("Pass/ToGifts");
            m_BtnTake.Color = Theme.Calm;
        }
    }

    /// <summary>
    /// Decides again at the time of the click from the current models. Setting IsOn on the other
    /// tab, rather than calling ShowPage, keeps the highlighted tab in step with the page; 1 -
    /// m_Page works because the pages are 0 and 1.
    /// </summary>
    private void OnTake()
    {
        if (m_Page == c_Gifts && HasGifts)
        {
            RewardOnClick();
        }
        else if (m_Page == c_Tasks && m_TaskModels.Exists(BattlePassMgr.IsReady))
        {
            OnClickTask();
        }
        else
        {
            ((Toggle)m_Tabs.Children[1 - m_Page]).IsOn = true;
        }
    }

    private void ShowPage(int page)
    {
        m_Page = page;
        // Emptied so that Show has no earlier order to preserve: tasks claimed meanwhile sink to
        // the end when the player changes pages.
        m_TaskModels = [];
        Show(true);
    }

    private void ShowShowcase()
    {
        var (title, line, hero, others) = Showcase;
        m_ScenePage.Sign.SetTitle(title);
        m_Behind.Add(Scene);
        int quality = (int)Tables.GetItemQuality(hero);
        var picture = new UIEntityAnchoring().Sized(320, 320);
        m_Shown.With(
            new Rays(Theme.Lamp).FromTopLeft(330, 60, 460),
            Ui.Hero(picture, quality, 240).StandingAt(560, 436),
            Ui.QualityBadge(quality, 40).FromTopLeft(668, 150),
            Ui.OutlinedText(GameResourceMgr.GetResourceName(hero), 28, Theme.Quality[quality].Darken(0.6f)).FromTopLeft(420, 462, 280, 40),
            Ui.SpeechBubble(line, 300, 84, 1).FromTopLeft(66, 130)
        );
        picture.Show(hero);
        for (int i = 0; i < others.Length; i++)
        {
            // Side prizes stand 160 apart, at 70, 230 and so on. Their captions are wider than the
            // pictures and start 22 further left to stay centred: 156 is 112 plus 22 on both
            // sides.
            float x = 70 + i * 160;
            m_Shown.With(
                UIExtension.Gift(new CommonRewardInfo(others[i].Id, 1), 112, showsOne: false).FromTopLeft(x, 250, 112),
                Ui.OutlinedText(others[i].Caption, 19, Theme.Ink).WithBackground().FromTopLeft(x - 22, 366, 156, 28)
            );
        }
    }

    // The road behind the levels, which winds a little.
    private void ShowRoad(int top, float reached)
    {
        // The path is built on the first call, from the number of levels at that time; later calls
        // only move Reached. It lives in the content of the list, so it scrolls along with the
        // rows.
        if (m_Road == null)
        {
            // Point i lies at the middle of the row for level i: with rows of 138, level 1 is at
            // 69 and level 2 at 207. Point 0 and point top + 1 lie half a row outside the list, so
            // the road runs past both ends. Even and odd points shift to opposite sides, which
            // makes the bends.
            m_Road = m_Rewards.Content.Add(
                new ProgressPath([
                    .. Enumerable
                        .Range(0, top + 2)
                        .Select(i => new Vector2(
                            BattlePassRewardHolder.RoadX + (i % 2 == 0 ? c_WaveWidth : -c_WaveWidth),
                            (i - 0.5f) * c_RowHeight
                        )),
                ])
                {
                    Breadth = 30,
                }
            );
            m_Road.FromTopLeft(0, 0, BattlePassRewardHolder.c_Width, top * c_RowHeight);
            // As the first sibling, the road is drawn behind the rows and their stars.
            m_Road.SiblingIndex = 0;
        }

        m_Road.Reached = reached;
    }

    /// <summary>
    /// Fills a task row from the model and its definition. Claiming uses OnClickTask, the same
    /// request as the large button, which takes no task id. Tasks without a jump target get null
    /// instead of a jump action.
    /// </summary>
    private void BindTask(UINode cell, int index)
    {
        var task = m_TaskModels[index];
        var row = Tables.DTTaskDef[task.TaskId];
        ((TaskRow)cell).Show(
            row,
            task.Completed,
            task.Status == PassTaskState.Claimed ? RewardState.Claimed
                : BattlePassMgr.IsReady(task) ? RewardState.Claimable
                : RewardState.Open,
            TaskRewards.Of(row.TaskReward).Select(static reward => (reward.ID, reward.Num)),
            OnClickTask,
            row.JumpID > 0 ? () => GameTaskMgr.Instance.TaskJump(row) : null
        );
    }

    /// <summary>
    /// Runs on opening and on each tick of the game timer. The form closes once less than one unit
    /// is left: a difference of 1 keeps it open, 0 closes it. An EndAt of 0, for which Show draws
    /// nothing, also ends here.
    /// </summary>
    private void ShowTimeUI()
    {
        timeTxt.Value = TimeUtility.FormatNowLeftTime_DayCh((int)EndAt);
        if (EndAt - TimeUtility.GetClientEpochTimestamp() < 1)
        {
            Close();
        }
    }
}
