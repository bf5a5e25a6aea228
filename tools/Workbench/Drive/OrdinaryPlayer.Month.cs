using System.Numerics;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

// Plays days on which everything is open. The player comes twice a day, and the program is closed in between.
public sealed partial class OrdinaryPlayer
{
    private const int c_MaxInvitations = 16;
    private const int c_MaxRepeatedTaps = 5;
    private const int c_MaxBalls = 12;
    private const int c_DaysPerWeek = 7;
    private const int c_Stubborn = 3;
    private const int c_PayDay = 6;
    private const int c_MaxStuckMinutes = 12;
    private const int c_MaxTold = 8;
    private const int c_MaxJourneyMinutes = 5;
    private const float c_OpeningSeconds = 1.5f;
    private const float c_ClawSeconds = 14;
    private const float c_BallSeconds = 2;

    // Every other evening continues past midnight.
    private static readonly TimeSpan[][] s_VisitTimes =
    [
        [new(8, 0, 0), new(20, 0, 0)],
        [new(9, 0, 0), new(23, 55, 0)],
    ];
    private static readonly GameFunctionType[] s_MapEntrances =
    [
        GameFunctionType.MainMap,
        GameFunctionType.OperateMap,
        GameFunctionType.Stage,
        GameFunctionType.Travel,
        GameFunctionType.Edit,
    ];

    private readonly Dictionary<string, int> m_Seen = [];
    private readonly Dictionary<string, int> m_RedDotDays = [];
    private readonly Dictionary<string, int> m_Paid = [];
    private readonly Dictionary<string, int> m_Today = [];
    private readonly Dictionary<string, int> m_Pressed = [];
    private HashSet<GameFunctionType> m_GoingOn = [];
    private readonly List<int> m_FreeTileCounts = [];
    private int m_Day;
    private int m_Areas;
    private int m_Stuck;
    private int m_StuckAt;

    /// <summary>Prints for each day what was new, what was done, which red dots remain, and all errors.</summary>
    /// <param name="minutes">The minutes of each visit, in addition to the tour of all forms.</param>
    /// <param name="leave">Closes the game for some time, changes the player on the server meanwhile, and starts it again.</param>
    /// <param name="pictures">The folder for a picture of each form and page when it is first seen; empty for none.</param>
    internal void PlayMonth(int days, int minutes, Action<TimeSpan, Action<Server.Player>> leave, string pictures = "")
    {
        m_PictureFolder = pictures;
        Log.Written += OnLogWritten;
        UpdateAreaCount();
        m_Known.UnionWith(ListDiscoveries());
        for (m_Day = 1; m_Day <= days; m_Day++)
        {
            m_Today.Clear();
            m_FreeTileCounts.Clear();
            int level = UserDataManager.Instance.GetLevel();
            foreach (var time in s_VisitTimes[m_Day % 2])
            {
                var before = CurrencyAmounts();
                var now = WallClock.Now;
                leave(now.Date.AddDays(now.TimeOfDay >= time ? 1 : 0) + time - now, GiveMissingCoins);
                foreach (var (id, count) in CurrencyAmounts().Where(purse => purse.Value < before[purse.Key]))
                {
                    Console.WriteLine($"   FAULT {before[id]} {GameResourceMgr.GetResourceName(id)} are {count} after a pause");
                }

                CheckEvents();
                if (time == s_VisitTimes[m_Day % 2][0])
                {
                    m_Outings.StartJourneyNext();
                }

                PlayMinutes(1);
                for (int i = 0; i < c_MaxJourneyMinutes && TravelMgr.Instance.DestinationId != 0; i++)
                {
                    PlayMinutes(1);
                }

                ExploreEntrances();
                UpdateAreaCount();
                if (FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.OperateMap))
                {
                    // The mornings are spent on the island, the evenings on Cloudrow.
                    RunSafely("the way", () => hand.GoTo(time == s_VisitTimes[m_Day % 2][0] ? Map.Island : Map.Cloudrow));
                }

                PlayMinutes(minutes);
            }

            var player = UserDataManager.Instance;
            HashSet<GameFunctionType> goingOn =
            [
                .. ActivityMgr.Instance.GetActivities(GameFunctionType.RegularActivity).Select(static each => each.ActivityType),
            ];
            Console.WriteLine(
                $"{m_Day, 3} {WallClock.Now:ddd d MMM HH:mm}  level {level} to {player.GetLevel()}, power {player.GetElfPower()}, "
                    + $"gold {player.GetGold()} of {player.GetMaxGold()}, diamonds {player.GetDiamond()}, "
                    + $"{m_Areas} areas; begun: {string.Join(", ", goingOn.Except(m_GoingOn))}; ended: {string.Join(", ", m_GoingOn.Except(goingOn))}"
            );
            Console.WriteLine($"   free tiles in each minute on the island: {string.Join(' ', m_FreeTileCounts)}");
            Console.WriteLine($"   NEW: {DescribeNewDiscoveries()}");
            Console.WriteLine("   " + string.Join(", ", m_Today.Select(static deed => $"{deed.Value} {deed.Key}")));
            m_GoingOn = goingOn;
            PrintRedDots();
        }

        m_Runs.ForEach(PrintEvent);
        Console.WriteLine(
            "All gifts: "
                + string.Join(
                    ", ",
                    m_Paid.OrderByDescending(static paid => paid.Value).Select(static paid => $"{paid.Value} of {paid.Key}")
                )
        );
        Log.Written -= OnLogWritten;
    }

    private void PlayMinutes(int minutes) =>
        RunSafely(
            "the map",
            () =>
            {
                for (int i = 0; i < minutes; i++)
                {
                    PlayMinute();
                    EndFriendVisit();
                    if (MapMgr.Instance.IsInGardenMap)
                    {
                        m_FreeTileCounts.Add(TileMgr.Instance.EmptyLivingTiles.Count);
                    }

                    foreach (var (deed, times) in m_Done)
                    {
                        IncreaseCount(m_Today, deed, times);
                    }

                    SkipStuckTask();
                }
            }
        );

    private static void IncreaseCount(Dictionary<string, int> counts, string what, int more) =>
        counts[what] = counts.GetValueOrDefault(what) + more;

    // A main task on which the player is stuck for long is skipped.
    private void SkipStuckTask()
    {
        int task =
            MainTaskMgr.Instance.GetTaskInfo() is { TaskCompleteCheck: false } info && MapMgr.Instance.MapId == Map.Island
                ? info.TaskDef.ID
                : 0;
        m_Stuck = task != 0 && task == m_StuckAt ? m_Stuck + 1 : 0;
        m_StuckAt = task == 0 ? m_StuckAt : task;
        if (m_Stuck >= c_MaxStuckMinutes && GameEntry.ConfigTable.Tables.DTChapterMission.GetOrDefault(task)?.NextTask is > 0 and var next)
        {
            Console.WriteLine($"   HELPED with task {task}");
            m_Stuck = 0;
            GMManager.Startup();
            GMManager.C_GM_JUMP_CHAPTER_TASK((int)MapType.Merge, next);
        }
    }

    // Opens all activities, and every entrance that has a red dot or wasn't opened for a week.
    private void ExploreEntrances()
    {
        foreach (var activity in ActivityMgr.Instance.GetActivities(GameFunctionType.RegularActivity))
        {
            ExploreForm(
                $"{activity.ActivityType}",
                () => GameEntry.UI.OpenUIForm(UIFormId.ActivityRegularContainerForm, new ActivityBaseViewParam(activity.ActivityType))
            );
        }

        foreach (
            var row in Rows
                .DTEntranceList.DataList.Where(row =>
                    row.MainMapUIStr + row.OperateMapUIStr + row.EntrancePrefeb != ""
                    && !s_MapEntrances.Contains(row.ID)
                    && EntranceMgr.Instance.IsUnlockEntrance(row.ID)
                    && (
                        GameEntry.RedDot.GetValue($"{row.ID}") > 0
                        || m_Day - m_Seen.GetValueOrDefault($"{row.ID}", -c_DaysPerWeek) >= c_DaysPerWeek
                    )
                )
                .ToArray()
        )
        {
            ExploreForm($"{row.ID}", () => EntranceMgr.Instance.OpenUIForm(row.ID));
        }

        if (GameEntry.RedDot.GetValue("Mail") > 0)
        {
            ExploreForm("Mail", static () => MailManager.Instance.RequestSync(static () => GameEntry.UI.OpenUIForm(UIFormId.MailForm)));
        }
    }

    private void ExploreForm(string place, Action open) =>
        RunSafely(
            place,
            () =>
            {
                ReturnToMap();
                open();
                hand.Wait(c_OpeningSeconds);
                if (m_PictureFolder != "" && m_Forms.Add(place))
                {
                    hand.SavePicture(Path.Combine(m_PictureFolder, $"{place}.png"));
                }

                m_Seen[place] = m_Day;
                m_GiftCount = 0;
                var run = RecordEventPage(place);
                ClaimAll();
                int once = m_GiftCount;
                if (run != null && ClaimAll() > 0 && m_GiftCount > once)
                {
                    Console.WriteLine($"   FAULT {place} pays {m_GiftCount - once} again");
                }

                m_Pressed.Clear();
                for (int step = 0; step < c_MaxInvitations && TapNextButton(); step++) { }

                if (m_GiftCount > 0)
                {
                    IncreaseCount(m_Today, $"gifts of {place}", m_GiftCount);
                    IncreaseCount(m_Paid, place, m_GiftCount);
                    if (run != null)
                    {
                        run.Gifts += m_GiftCount;
                    }
                }

                ReturnToMap();
            }
        );

    // Taps the next button with a red dot, and follows where it leads.
    private bool TapNextButton()
    {
        if (TopForm is not { } form)
        {
            return false;
        }

        switch (form)
        {
            case ActivityContainerForm when PlayClaw(form):
                return true;
            case MiniGameFormBase:
                new MiniGamePlayer(hand).Play();
                return true;
            case AdvertForm:
                hand.Tap("m_BtnBack");
                hand.Wait(c_LookSeconds);
                return true;
            case SyntheticBigWatermelonForm:
                DropBalls();
                GameEntry.UI.CloseUIForm(form);
                hand.Wait(c_LookSeconds);
                return true;
            case RewardInfoForm or GetRegularSignInRewardForm:
                m_GiftCount++;
                break;
            case PaymentForm:
                hand.Tap(m_Day % c_DaysPerWeek == c_PayDay ? "BtnPay" : "BtnCancel");
                hand.Wait(c_LookSeconds);
                return true;
        }

        LayoutBox.Refresh(Roots.UI);
        if (
            DescendantsOf(form)
                .OfType<TextButton>()
                .FirstOrDefault(button =>
                    button.IsEnabled
                    && (button.Color == Theme.Go || button.Color == Theme.Buy)
                    && Hand.ScreenPointOf(button) is { X: > 0, Y: > 0 } at
                    && at.X < Screen.Width
                    && at.Y < Screen.Height
                    && m_Pressed.GetValueOrDefault($"{form.Name}/{button.Name}/{button.Label}")
                        < (form is ActivityContainerForm ? c_MaxRepeatedTaps : 1)
                ) is
            { } inviting
        )
        {
            IncreaseCount(m_Pressed, $"{form.Name}/{inviting.Name}/{inviting.Label}", 1);
            hand.TapAt(Hand.ScreenPointOf(inviting));
            hand.Wait(inviting.Name == "m_BtnGet" ? c_ClawSeconds : c_OpeningSeconds);
            return true;
        }

        CloseTopForm();
        hand.Wait(c_LookSeconds);
        return TopForm != null && TopForm != form;
    }

    private void DropBalls()
    {
        var dice = new Random(m_Day);
        for (int i = 0; i < c_MaxBalls && GameEntry.UI.HasUIForm(UIFormId.SyntheticBigWatermelonForm); i++)
        {
            hand.Wait(c_BallSeconds);
            hand.TapAt(new Vector2(0.2f + 0.6f * dice.NextSingle(), 0.4f) * new Vector2(Screen.Width, Screen.Height));
        }
    }

    private static UGuiForm? TopForm =>
        (GameEntry.UI.GetUIGroup(UIGroupId.Dialog).CurrentUIForm ?? GameEntry.UI.GetUIGroup(UIGroupId.Default).CurrentUIForm) as UGuiForm;

    private void ReturnToMap()
    {
        // The button may lead to another map, where a form opens after it has loaded.
        for (int i = 0; i < c_Stubborn && (TopForm != null || MapMgr.Instance.IsLoading); i++)
        {
            hand.WaitFor("the map", static () => !MapMgr.Instance.IsLoading);
            hand.Wait(c_LookSeconds);
            GameEntry.UI.CloseUIForm(UIGroupId.Default, UIGroupId.Dialog);
            hand.Wait(c_LookSeconds);
        }

        EndFriendVisit();
    }

    // Ends the visit to a friend.
    private bool EndFriendVisit()
    {
        if (!MapMgr.Instance.isFriendMap)
        {
            return false;
        }

        if (!TryTap("BackSelfMap"))
        {
            // The button was closed with all other forms, or something covers it.
            GameEntry.UI.CloseUIForm(UIFormId.FriendMapForm);
            FriendManager.Instance.BackSelfMap();
        }

        hand.Wait(c_MapChangeSeconds);
        return true;
    }

    // Failures are printed, and the day goes on.
    private void RunSafely(string place, Action act)
    {
        try
        {
            act();
        }
        catch (Exception error) when (error is TimeoutException or InvalidOperationException)
        {
            Console.WriteLine($"   FAULT {place}: {error.Message}");
            if (m_PictureFolder != "")
            {
                Hand.SaveScreenshot(Path.Combine(m_PictureFolder, $"fault-{m_Day}-{place}.png"));
            }

            ReturnToMap();
        }
    }

    // Counts red dots that stay for days although everything was tapped.
    private void PrintRedDots()
    {
        Dictionary<string, int> marks = [];
        GameEntry.RedDot.Root.GetAllLeafNodeValue(marks);
        foreach (string gone in m_RedDotDays.Keys.Where(mark => marks.GetValueOrDefault(mark) == 0).ToArray())
        {
            m_RedDotDays.Remove(gone);
        }

        foreach (string mark in marks.Where(static mark => mark.Value > 0).Select(static mark => mark.Key))
        {
            IncreaseCount(m_RedDotDays, mark, 1);
        }

        Console.WriteLine(
            "   marks left: "
                + string.Join(
                    ", ",
                    m_RedDotDays
                        .Where(static mark => mark.Value >= c_Stubborn)
                        .GroupBy(static mark => string.Join('.', mark.Key.Split('.')[..^1]))
                        .GroupBy(static same => same.Key.Split('.')[0])
                        .Select(static same => $"{same.Sum(static each => each.Count())} of {same.First().Key}")
                )
        );
    }

    private static Dictionary<int, int> CurrencyAmounts() =>
        Rows.DTItemCurrencyDef.DataList.ToDictionary(
            static row => row.ID,
            static row => UserDataManager.Instance.GetCurrencyOrProps(row.ID)
        );
}
