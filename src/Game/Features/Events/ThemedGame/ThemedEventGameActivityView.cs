/*
 * Shows one of two shelves of stages, chosen by the tabs: 0 for easy, 1 for hard. OnOpen prepares
 * the red dots, the scene and the prizes, then selects the first shelf. OnToggle does the drawing
 * of stages and play button, and RefreshView repeats it for the shelf on show. Taps on a stage or
 * on the play button go through Start to the activity, which launches the game.
 */
namespace Vantry.Game;

/// <summary>The page of the small games, on two shelves. The second one opens when all games of the first were won.</summary>
public sealed class ThemedEventGameActivityView : ActivityUISubView
{
    private const float c_SheetHeight = 620 + Foot;
    private const float c_PrizeSize = 62;
    /// <summary>
    /// These three state numbers are also the endings of the picture names, as in zthd_yyxz_bg_6,
    /// so they cannot be renumbered without matching pictures.
    /// </summary>
    private const int c_Locked = 6;
    private const int c_Current = 5;
    private const int c_Passed = 4;
    private const int c_Columns = 3;
    /// <summary>
    /// With the factor below it gives the week of the scene: group 11 gives (11 - 11 + 1) * 4 = 4,
    /// and group 12 gives 8.
    /// </summary>
    private const int c_FirstGroupId = 11;
    private const int c_WeeksBetweenScenes = 4;

    private readonly ScenePage m_Page;
    private readonly UINode m_Behind;
    private readonly GridBox m_Levels;
    private readonly LinearBox m_ToggleBtns;
    private readonly LinearBox m_Prizes;
    private readonly TextButton m_BtnPlay;
    private readonly TextButton m_BtnReward;
    /// <summary>
    /// Holds the index of the open tab, 0 or 1, and not the group id from the server.
    /// </summary>
    private int m_SelectedGroupId;
    /// <summary>
    /// The stage that is highlighted and that the play button starts; 0 when the shelf is closed or
    /// has no game left.
    /// </summary>
    private int m_CurGameId;

    public ThemedEventGameActivityView()
    {
        m_Page = Add(
            new ScenePage(Texts.Get("Function/ThemedEventGame"), new UINode("Behind").As(out m_Behind).Stretched(), c_SheetHeight)
            {
                Close = CloseForm,
            }
        );
        m_Levels = Ui.Grid(176, 176);
        // Three stages of 176 and two gaps of 26 take 580 of the 588 units of width.
        m_Levels.Columns = c_Columns;
        m_Levels.Gap = 26;
        m_ToggleBtns = m_Page.AddTabs(
            0,
            OnToggle,
            ("Activity/Icon/ThemedEventGame", Texts.Get("UI/ThemedActivityGame/Easy")),
            ("HUD/star", Texts.Get("UI/ThemedActivityGame/Hard"))
        );
        // The handler of the play button reads m_CurGameId at the tap, so it follows the shelf
        // without being replaced.
        m_Page.Sheet.With(
            TimeLeft(Ui.Text("", Role.Soft, 0.5f)).FromTopLeft(30, 24, 690, 30),
            m_Levels.FromTopLeft(81, 58, 588, 390),
            Ui.Button("", Theme.Go, () => Start(m_CurGameId, isCurrent: true)).As(out m_BtnPlay).FromTopLeft(270, 452, 380, 90),
            Ui.Button(Texts.Get("Common/Task"), Theme.Buy, ClickRewardBtn).As(out m_BtnReward).FromTopLeft(90, 452, 160, 90),
            Ui.Row().As(out m_Prizes).FromTopLeft(30, 550, 690, c_PrizeSize)
        );
        m_Prizes.MainAlign = Align.Center;
    }

    private static ThemedEventGameActivity Activity => ActivityMgr.Instance.Get<ThemedEventGameActivity>();

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        // The paths must equal the child names that the activity's RefreshRedDot sets. The group
        // id comes from the info, which must be there when the page opens.
        foreach (
            var (node, path) in ((UINode, string)[])
                [
                    (m_BtnReward, $"{Activity.ActivityInfo!.ThemedEventGameGroupGameId}"),
                    ((UINode)m_ToggleBtns.Children[0], "0"),
                    ((UINode)m_ToggleBtns.Children[1], "1"),
                ]
        )
        {
            WhileOpen.OpenUISubView(
                UISubViewId.CommonRedDotUI,
                new CommonRedDotUIParam(node, path) { StartNode = Activity.RedDot, Corner = new Vector2(2, 2) }
            );
        }

        // The scene depends on the group in the info, so it is chosen at each opening and the
        // former one is removed.
        m_Behind.DestroyChildren();
        // The scenes of weeks 4 and 8 belong to the two sets of games.
        m_Behind.Add(
            EventScenes.Above(
                $"ZarIrIzezaZov/week{(Activity.ActivityInfo.ThemedEventGameGroupGameId - c_FirstGroupId + 1) * c_WeeksBetweenScenes}",
                c_SheetHeight
            )
        );
        m_Prizes.DestroyChildren();
        // Adds up the rewards of all tasks, claimed ones included, by item: 10 and 20 of the same
        // item become one gift of 30.
        m_Prizes.With([
            Ui.Text(Texts.Get("UI/ThemedActivityGame/TasksBring"), Role.Soft),
            .. TaskRewards
                .Of([.. Activity.ActivityInfo.TaskData.SelectMany(static task => task.TaskDef.TaskReward)])
                .GroupBy(static prize => prize.ID)
                .Select(static prize => UIExtension.Gift(new CommonRewardInfo(prize.Key, prize.Sum(static each => each.Num)), c_PrizeSize)),
        ]);
        // A first win can move the current stage on or open the second shelf, so the page is drawn
        // again.
        WhileOpen.Follow<ThemedEventGamePassEventArgs>(RefreshView);
        ((Toggle)m_ToggleBtns.Children[0]).SetSilently(true);
        // Called by hand because the tab was set silently. It also puts m_SelectedGroupId back to
        // 0 if the page was left on the hard shelf.
        OnToggle(0);
    }

    protected override void RefreshView() => OnToggle(m_SelectedGroupId);

    private void OnToggle(int index)
    {
        if (Activity.ActivityInfo is not { } info)
        {
            return;
        }

        m_SelectedGroupId = index;
        bool isHard = index == 1;
        bool isOpen = !isHard || ThemedGameRules.IsHardOpen(info.Row, info.UnlockGameIds);
        var games = isHard ? info.Row.HardGameList : info.Row.EasyGameList;
        // On a closed shelf no stage is current, so those not yet won are all drawn as locked.
        m_CurGameId = isOpen ? ThemedGameRules.Next(games, info.UnlockGameIds) : 0;
        m_Levels.DestroyChildren();
        foreach (var (place, id) in games.Index())
        {
            // A won stage is tested first and stays passed. If 21 of the games 21, 22 and 23 is
            // won and Next gives 22, they are drawn as passed, current and locked.
            var level = m_Levels.Add(
                Level(
                    id,
                    place + 1,
                    info.UnlockGameIds.Contains(id) ? c_Passed
                        : id == m_CurGameId ? c_Current
                        : c_Locked
                )
            );
            // The stage shares the red dot path of its tab, so both dots go out together once the
            // game was started.
            if (id == m_CurGameId)
            {
                level.WithRedDot(0, 0, Activity.RedDot, $"{index}");
            }
        }

        // The number is the place on the shelf, not the game id: the game at index 2 is number 3.
        // Without a current game, isOpen tells a finished shelf from a closed one.
        m_BtnPlay.Label =
            m_CurGameId != 0
                ? Texts.Get("UI/ThemedActivityGame/PlayNumber", games.IndexOf(m_CurGameId) + 1)
                : Texts.Get(isOpen ? "UI/ThemedActivityGame/AllWon" : "UI/ThemedActivityGame/EasyFirst");
        m_BtnPlay.IsEnabled = m_CurGameId != 0;
    }

    private static Button Level(int id, int number, int state)
    {
        // Passed stages stay enabled, so a won game can be played again.
        var level = new Button("Level") { IsEnabled = state != c_Locked };
        if (state == c_Current)
        {
            level.Add(Ui.Glow(270, Theme.Buy).AtAnchor(0.5f, 0.5f));
        }

        level.With(
            Ui.Picture($"ZarIrIzezaZov/zthd_yyxz_bg_{state}", 172).Stretched(),
            state == c_Locked
                ? Ui.Padlock(60).AtAnchor(0.5f, 0.5f, 0, 2)
                : Ui.OutlinedText(
                        Texts.Get("UI/ThemedActivityGame/Stage", number),
                        38,
                        state == c_Passed ? Theme.Go.Darken(0.55f) : Theme.Buy.Darken(0.55f)
                    )
                    .Sized(130, 60)
                    .AtAnchor(0.5f, 0.5f, 0, 2)
        );
        if (state == c_Passed)
        {
            level.Add(Ui.Tick(46).AtAnchor(1, 1));
        }

        // A replay passes false here, so the activity does not store it as the newest game seen.
        level.Clicked += () => Start(id, state == c_Current);
        return level;
    }

    private static void Start(int id, bool isCurrent) => Activity.OnGameStart(id, isCurrent);

    /// <summary>
    /// The form gets the activity's own task list, so changes made in place reach it. The first
    /// argument of OnReceive is ignored, because one request claims for all tasks.
    /// </summary>
    private static void ClickRewardBtn() =>
        GameEntry.UI.OpenUIForm(
            UIFormId.CommonTaskForm,
            new CommonTaskFormParam
            {
                Title = "UI/ThemedActivityGame/Title",
                Desc1 = "UI/ThemedActivityGame/Details",
                Desc2 = "UI/ThemedActivityGame/Refresh",
                EndTime = Activity.ActivityInfo!.EndTime,
                TaskInfos = Activity.ActivityInfo.TaskData,
                OnReceive = static (_, onDone) => Activity.C_ACTIVITY_THEMED_EVENT_GAME_REWARD(onDone),
            }
        );
}
