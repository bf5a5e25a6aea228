using System.Numerics;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

// Plays days on which everything is open. The player comes twice a day, and the program is closed in between.
public sealed partial class OrdinaryPlayer
{
    private const int c_MostSteps = 16;
    private const int c_Again = 5;
    private const int c_MostBalls = 12;
    private const int c_Forgotten = 7;
    private const int c_Stubborn = 3;
    private const int c_PayDay = 6;
    private const int c_Patience = 12;
    private const int c_MostTold = 8;
    private const int c_LongestJourney = 5;
    private const float c_Opening = 1.5f;
    private const float c_Claw = 14;
    private const float c_Ball = 2;

    // Every other evening continues past midnight.
    private static readonly TimeSpan[][] s_Times = [[new(8, 0, 0), new(20, 0, 0)], [new(9, 0, 0), new(23, 55, 0)]];
    private static readonly GameFunctionType[] s_Maps = [GameFunctionType.MainMap, GameFunctionType.OperateMap, GameFunctionType.Stage, GameFunctionType.Travel, GameFunctionType.Edit];

    private readonly Dictionary<string, int> m_Seen = [];
    private readonly Dictionary<string, int> m_Lit = [];
    private readonly Dictionary<string, int> m_Paid = [];
    private readonly Dictionary<string, int> m_Today = [];
    private readonly Dictionary<string, int> m_Pressed = [];
    private HashSet<GameFunctionType> m_GoingOn = [];
    private readonly List<int> m_Free = [];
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
        m_Album = pictures;
        Log.Written += Listen;
        CountAreas();
        m_Known.UnionWith(News());
        for (m_Day = 1; m_Day <= days; m_Day++)
        {
            m_Today.Clear();
            m_Free.Clear();
            int level = UserDataManager.Instance.GetLevel();
            foreach (var time in s_Times[m_Day % 2])
            {
                var before = Purses();
                var now = WallClock.Now;
                leave(now.Date.AddDays(now.TimeOfDay >= time ? 1 : 0) + time - now, Lend);
                foreach (var (id, count) in Purses().Where(purse => purse.Value < before[purse.Key]))
                {
                    Console.WriteLine($"   FAULT {before[id]} {GameResourceMgr.GetResourceName(id)} are {count} after a pause");
                }

                CheckEvents();
                if (time == s_Times[m_Day % 2][0])
                {
                    m_Outings.Pack();
                }

                Live(1);
                for (int i = 0; i < c_LongestJourney && TravelMgr.Instance.DestinationId != 0; i++)
                {
                    Live(1);
                }

                LookAround();
                CountAreas();
                if (FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.OperateMap))
                {
                    // The mornings are spent on the island, the evenings on Cloudrow.
                    Try("the way", () => hand.GoTo(time == s_Times[m_Day % 2][0] ? Map.Island : Map.Cloudrow));
                }

                Live(minutes);
            }

            var player = UserDataManager.Instance;
            HashSet<GameFunctionType> goingOn = [.. ActivityMgr.Instance.GetActivities(GameFunctionType.RegularActivity).Select(static each => each.ActivityType)];
            Console.WriteLine($"{m_Day,3} {WallClock.Now:ddd d MMM HH:mm}  level {level} to {player.GetLevel()}, power {player.GetElfPower()}, "
                + $"gold {player.GetGold()} of {player.GetMaxGold()}, diamonds {player.GetDiamond()}, "
                + $"{m_Areas} areas; begun: {string.Join(", ", goingOn.Except(m_GoingOn))}; ended: {string.Join(", ", m_GoingOn.Except(goingOn))}");
            Console.WriteLine($"   free tiles in each minute on the island: {string.Join(' ', m_Free)}");
            Console.WriteLine($"   NEW: {TellNews()}");
            Console.WriteLine("   " + string.Join(", ", m_Today.Select(static deed => $"{deed.Value} {deed.Key}")));
            m_GoingOn = goingOn;
            CountMarks();
        }

        m_Runs.ForEach(Tell);
        Console.WriteLine("All gifts: " + string.Join(", ", m_Paid.OrderByDescending(static paid => paid.Value).Select(static paid => $"{paid.Value} of {paid.Key}")));
        Log.Written -= Listen;
    }

    private void Live(int minutes) => Try("the map", () =>
    {
        for (int i = 0; i < minutes; i++)
        {
            PlayMinute();
            ComeHome();
            if (MapMgr.Instance.IsInGardenMap)
            {
                m_Free.Add(TileMgr.Instance.EmptyLivingTiles.Count);
            }

            foreach (var (deed, times) in m_Done)
            {
                Add(m_Today, deed, times);
            }

            PassOverTask();
        }
    });

    private static void Add(Dictionary<string, int> counts, string what, int more) => counts[what] = counts.GetValueOrDefault(what) + more;

    // A main task on which the player is stuck for long is skipped.
    private void PassOverTask()
    {
        int task = MainTaskMgr.Instance.GetTaskInfo() is { TaskCompleteCheck: false } info && MapMgr.Instance.MapId == Map.Island ? info.TaskDef.ID : 0;
        m_Stuck = task != 0 && task == m_StuckAt ? m_Stuck + 1 : 0;
        m_StuckAt = task == 0 ? m_StuckAt : task;
        if (m_Stuck >= c_Patience && GameEntry.ConfigTable.Tables.DTChapterMission.GetOrDefault(task)?.NextTask is > 0 and var next)
        {
            Console.WriteLine($"   HELPED with task {task}");
            m_Stuck = 0;
            GMManager.Startup();
            GMManager.C_GM_JUMP_CHAPTER_TASK((int)MapType.Merge, next);
        }
    }

    // Opens all activities, and every entrance that has a red dot or wasn't opened for a week.
    private void LookAround()
    {
        foreach (var activity in ActivityMgr.Instance.GetActivities(GameFunctionType.RegularActivity))
        {
            LookInto($"{activity.ActivityType}", () => GameEntry.UI.OpenUIForm(UIFormId.ActivityRegularContainerForm, new ActivityBaseViewParam(activity.ActivityType)));
        }

        foreach (var row in Rows.DTEntranceList.DataList.Where(row => row.MainMapUIStr + row.OperateMapUIStr + row.EntrancePrefeb != ""
            && !s_Maps.Contains(row.ID) && EntranceMgr.Instance.IsUnlockEntrance(row.ID)
            && (GameEntry.RedDot.GetValue($"{row.ID}") > 0 || m_Day - m_Seen.GetValueOrDefault($"{row.ID}", -c_Forgotten) >= c_Forgotten)).ToArray())
        {
            LookInto($"{row.ID}", () => EntranceMgr.Instance.OpenUIForm(row.ID));
        }

        if (GameEntry.RedDot.GetValue("Mail") > 0)
        {
            LookInto("Mail", static () => MailManager.Instance.RequestSync(static () => GameEntry.UI.OpenUIForm(UIFormId.MailForm)));
        }
    }

    private void LookInto(string place, Action open) => Try(place, () =>
    {
        Clear();
        open();
        hand.Wait(c_Opening);
        if (m_Album != "" && m_Forms.Add(place))
        {
            Hand.Picture(Path.Combine(m_Album, $"{place}.png"));
        }

        m_Seen[place] = m_Day;
        m_Gifts = 0;
        var run = TakeNote(place);
        TakeAll();
        int once = m_Gifts;
        if (run != null && TakeAll() > 0 && m_Gifts > once)
        {
            Console.WriteLine($"   FAULT {place} pays {m_Gifts - once} again");
        }

        m_Pressed.Clear();
        for (int step = 0; step < c_MostSteps && FollowInvitation(); step++)
        {
        }

        if (m_Gifts > 0)
        {
            Add(m_Today, $"gifts of {place}", m_Gifts);
            Add(m_Paid, place, m_Gifts);
            if (run != null)
            {
                run.Gifts += m_Gifts;
            }
        }

        Clear();
    });

    // Taps the next button with a red dot, and follows where it leads.
    private bool FollowInvitation()
    {
        if (Top is not { } form)
        {
            return false;
        }

        switch (form)
        {
            case ActivityContainerForm when PlayClaw(form):
                return true;
            case MiniGameFormBase:
                new GamePlayer(hand).Play();
                return true;
            case AdvertForm:
                hand.Tap("m_BtnBack");
                hand.Wait(c_Look);
                return true;
            case SyntheticBigWatermelonForm:
                DropBalls();
                GameEntry.UI.CloseUIForm(form);
                hand.Wait(c_Look);
                return true;
            case RewardInfoForm or GetRegularSignInRewardForm:
                m_Gifts++;
                break;
            case PaymentForm:
                hand.Tap(m_Day % c_Forgotten == c_PayDay ? "BtnPay" : "BtnCancel");
                hand.Wait(c_Look);
                return true;
        }

        LayoutBox.Refresh(Roots.UI);
        if (Below(form).OfType<FaceButton>().FirstOrDefault(button => button.IsEnabled && (button.Color == Theme.Go || button.Color == Theme.Buy)
            && Hand.PlaceOf(button) is { X: > 0, Y: > 0 } at && at.X < Screen.Width && at.Y < Screen.Height
            && m_Pressed.GetValueOrDefault($"{form.Name}/{button.Name}/{button.Label}") < (form is ActivityContainerForm ? c_Again : 1)) is { } inviting)
        {
            Add(m_Pressed, $"{form.Name}/{inviting.Name}/{inviting.Label}", 1);
            hand.TapAt(Hand.PlaceOf(inviting));
            hand.Wait(inviting.Name == "m_BtnGet" ? c_Claw : c_Opening);
            return true;
        }

        Read();
        hand.Wait(c_Look);
        return Top != null && Top != form;
    }

    private void DropBalls()
    {
        var dice = new Random(m_Day);
        for (int i = 0; i < c_MostBalls && GameEntry.UI.HasUIForm(UIFormId.SyntheticBigWatermelonForm); i++)
        {
            hand.Wait(c_Ball);
            hand.TapAt(new Vector2(0.2f + 0.6f * dice.NextSingle(), 0.4f) * new Vector2(Screen.Width, Screen.Height));
        }
    }

    private static UGuiForm? Top => (GameEntry.UI.GetUIGroup(UIGroupId.Dialog).CurrentUIForm ?? GameEntry.UI.GetUIGroup(UIGroupId.Default).CurrentUIForm) as UGuiForm;

    private void Clear()
    {
        // The button may lead to another map, where a form opens after it has loaded.
        for (int i = 0; i < c_Stubborn && (Top != null || MapMgr.Instance.IsLoading); i++)
        {
            hand.WaitFor("the map", static () => !MapMgr.Instance.IsLoading);
            hand.Wait(c_Look);
            GameEntry.UI.CloseUIForm(UIGroupId.Default, UIGroupId.Dialog);
            hand.Wait(c_Look);
        }

        ComeHome();
    }

    // Ends the visit to a friend.
    private bool ComeHome()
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

        hand.Wait(c_Visit);
        return true;
    }

    // Failures are printed, and the day goes on.
    private void Try(string place, Action act)
    {
        try
        {
            act();
        }
        catch (Exception error) when (error is TimeoutException or InvalidOperationException)
        {
            Console.WriteLine($"   FAULT {place}: {error.Message}");
            if (m_Album != "")
            {
                Hand.Picture(Path.Combine(m_Album, $"fault-{m_Day}-{place}.png"));
            }

            Clear();
        }
    }

    // Counts red dots that stay for days although everything was tapped.
    private void CountMarks()
    {
        Dictionary<string, int> marks = [];
        GameEntry.RedDot.Root.GetAllLeafNodeValue(marks);
        foreach (string gone in m_Lit.Keys.Where(mark => marks.GetValueOrDefault(mark) == 0).ToArray())
        {
            m_Lit.Remove(gone);
        }

        foreach (string mark in marks.Where(static mark => mark.Value > 0).Select(static mark => mark.Key))
        {
            Add(m_Lit, mark, 1);
        }

        Console.WriteLine("   marks left: " + string.Join(", ", m_Lit.Where(static mark => mark.Value >= c_Stubborn).GroupBy(static mark => string.Join('.', mark.Key.Split('.')[..^1]))
            .GroupBy(static same => same.Key.Split('.')[0]).Select(static same => $"{same.Sum(static each => each.Count())} of {same.First().Key}")));
    }

    private static Dictionary<int, int> Purses() => Rows.DTItemCurrencyDef.DataList.ToDictionary(static row => row.ID, static row => UserDataManager.Instance.GetCurrencyOrProps(row.ID));
}
