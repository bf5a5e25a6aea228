using System.Numerics;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

/// <summary>
/// Plays the island like most people: follows guides, reads forms, claims rewards, merges, taps producers, and follows the main task when nothing else is
/// to be done. Now and then leaves the island if other places are open.
/// </summary>
/// <param name="isSlow">Whether the player pauses before each action, sometimes stays in a form, and does only what is visible on the screen.</param>
public sealed partial class OrdinaryPlayer(Hand hand, bool isSlow = false)
{
    private const float c_LookSeconds = 1;
    private const float c_DefaultPause = 20;
    private const int c_QuietSteps = 6;
    private const int c_Island = 1;

    // The forms with rewards to claim, and the buttons that claim them.
    private static readonly (GameFunctionType Function, UIFormId Form, object? UserData)[] s_Errands =
    [
        (GameFunctionType.DailyTask, UIFormId.DailyTaskForm, null),
        (GameFunctionType.DailyTask, UIFormId.DailyTaskForm, 3),
        (GameFunctionType.GrowthPath, UIFormId.GrowthPathForm, null),
        (GameFunctionType.SevenDaysTask, UIFormId.SevenDaysTaskForm, null),
        (GameFunctionType.GoalPlan, UIFormId.GoalPlanTaskForm, null),
        (GameFunctionType.Course, UIFormId.CourseForm, null),
        (GameFunctionType.Illustrated, UIFormId.IllustratedForm, null),
        (GameFunctionType.ElfList, UIFormId.ElfListForm, null),
    ];
    private static readonly string[] s_ClaimButtons = ["BtnReceive", "BtnGetGift"];

    private readonly Dictionary<string, int> m_Done = [];
    private readonly Dictionary<string, DateTime> m_RetryTimes = [];
    private readonly Outings m_Outings = new(hand);
    private readonly HashSet<string> m_Forms = [];
    private string m_PictureFolder = "";
    private Vector2 m_Away;
    private int m_Errand;

    public GuideFollower Guide { get; } = new(hand);

    /// <summary>Prints for each minute what there was to do.</summary>
    /// <param name="pictures">The folder for pictures of each minute and of each new form; empty for none.</param>
    public void Play(int minutes, string pictures = "")
    {
        m_PictureFolder = pictures;
        for (int minute = 1; minute <= minutes; minute++)
        {
            int idle = PlayMinute();
            var player = UserDataManager.Instance;
            string task = MainTaskMgr.Instance.GetTaskInfo() is { } info
                ? $"task {info.TaskDef.ID} {info.TaskCompletedNum}/{info.TaskDef.TaskCondition?.C}"
                : "no task";
            Console.WriteLine(
                $"{minute, 3}  free {TileMgr.Instance.EmptyLivingTiles.Count, 2} of {TileMgr.Instance.LivingTiles.Count, 3}, bubbles {FloatingBubbleCount}, elves out {ElfMgr.Instance.OutsideCount}"
                    + $"  level {player.GetLevel(), 2}  power {player.GetElfPower(), 4}  gold {player.GetGold(), 5}  {task, -22} "
                    + string.Join(", ", m_Done.Select(static deed => $"{deed.Value} {deed.Key}"))
                    + (idle > 0 ? $", {idle} s with nothing to do" : "")
            );
            if (pictures != "")
            {
                hand.SavePicture(Path.Combine(pictures, $"{minute:000}.png"));
            }
        }
    }

    // The number of bubbles, without those that elves carry.
    private static int FloatingBubbleCount =>
        GameEntry
            .Entity.All.OfType<BubbleEntity>()
            .Except(GameEntry.Entity.All.OfType<ElfEntity>().Select(static elf => elf.HarvestBubbleEntity))
            .Count();

    /// <summary>Plays a minute. Returns the seconds without anything to do.</summary>
    public int PlayMinute()
    {
        var end = WallClock.UtcNow.AddMinutes(1);
        float idle = 0;
        m_Done.Clear();
        m_Errand = 0;
        while (WallClock.UtcNow < end)
        {
            if (DoNextAction() is { } deed)
            {
                m_Done[deed] = m_Done.GetValueOrDefault(deed) + 1;
                hand.Wait(c_LookSeconds);
                TakePicture();
                PauseLikePlayer();
            }
            else
            {
                idle += c_LookSeconds;
                hand.Wait(c_LookSeconds);
            }
        }

        return (int)idle;
    }

    /// <summary>Follows guides and forms until none is shown for a moment. Returns false if that didn't happen within the given steps.</summary>
    public bool FollowGuides(int steps = 150)
    {
        for (int quiet = 0; steps > 0 && quiet < c_QuietSteps; steps--)
        {
            quiet = Guide.Follow() || CloseTopForm() != null ? 0 : quiet + 1;
            if (quiet == c_QuietSteps / 2)
            {
                // More may wait until the player has touched the map again, at its edge where nothing stands.
                hand.TapAt(
                    Enumerable
                        .Range(1, 9)
                        .Select(static tenth => new Vector2(Screen.Width - 1, Screen.Height * tenth / 10f))
                        .FirstOrDefault(static place =>
                            GameEntry.InputManager.GetObjectUnderScreenPoint((int)place.X, (int)place.Y) == null
                        )
                );
            }

            hand.Wait(c_LookSeconds);
        }

        return steps > 0;
    }

    // Does the first thing that there is to do, and says what it was.
    private string? DoNextAction() =>
        DoFirstPossible(("steps of guides", Guide.Follow))
        ?? m_Outings.ContinueOuting()
        ?? DoFirstPossible(("ends of visits", EndFriendVisit))
        ?? (CloseTopForm() is { } form ? $"{form} read" : null)
        ?? DoFirstPossible(("tasks claimed", ClaimMainTask))
        ?? (MapMgr.Instance.IsInHomeMap ? DoFirstPossible(("fog", OpenFog)) ?? ActOnStreet() : StartOuting() ?? ActOnIsland());

    private string? StartOuting() =>
        TileMgr.Instance.EmptyLivingTiles.Count < c_EnoughFreeTiles
            ? null
            : m_Outings.StartOuting(MainTaskMgr.Instance.GetTaskInfo()?.TaskDef.TaskCondition?.Condition);

    private string? ActOnIsland() =>
        DoFirstPossible(
            ("keys", UseKey),
            ("fog", OpenFog),
            ("elves merged", MergeElves),
            ("caught", TapFlyingThing),
            ("presents given", () => IsTaskCondition(Condition.Gift) && GiveGift()),
            ("walks to Cloudrow", () => (IsTaskCondition(Condition.Order) || IsTaskCondition(Condition.MockProduct)) && VisitStreet()),
            ("visits", VisitNeighbour),
            ("tasks with help", SkipUnplayedTask),
            ("homes built", BuildHome),
            ("eggs bought", BuyEggs)
        )
        ?? DoRandomAction()
        ?? DoFirstPossible(
            ("things pointed at", FollowTaskPointer),
            ("coins picked up", TapGrownCoins),
            ("magnets", UseMagnet),
            ("merges", MergeItems),
            ("strolls", MoveCamera),
            ("things sold", SellItem),
            ("taps", () => TapProducer()),
            ("elves woken", WakeElf)
        )
        ?? ClaimFormRewards()
        ?? DoFirstPossible(("presents given", GiveGift), ("walks to Cloudrow", VisitStreet), ("looked for the task", JumpToMainTask));

    private static string? DoFirstPossible(params ReadOnlySpan<(string Name, Func<bool> Try)> deeds)
    {
        foreach (var (name, isDone) in deeds)
        {
            if (isDone())
            {
                return name;
            }
        }

        return null;
    }

    private static bool IsTaskCondition(Condition condition) =>
        MainTaskMgr.Instance.GetTaskInfo() is { TaskCompleteCheck: false } task && task.TaskDef.TaskCondition?.Condition == condition;

    private void TakePicture()
    {
        if (
            m_PictureFolder != ""
            && (GameEntry.UI.GetUIGroup(UIGroupId.Dialog).CurrentUIForm ?? GameEntry.UI.GetUIGroup(UIGroupId.Default).CurrentUIForm)
                is { } form
            && m_Forms.Add(form.Name)
        )
        {
            hand.SavePicture(Path.Combine(m_PictureFolder, $"{form.Name}.png"));
        }
    }

    // Reads and closes the topmost form: by its button, by a tap outside, or by its cross. Returns its name.
    private string? CloseTopForm()
    {
        if (GameEntry.UI.IsIdle(UIGroupId.Default) && GameEntry.UI.IsIdle(UIGroupId.Dialog))
        {
            m_Away = new Vector2(0.5f, 0.06f);
            return null;
        }

        hand.Wait(c_LookSeconds);
        string name =
            (GameEntry.UI.GetUIGroup(UIGroupId.Dialog).CurrentUIForm ?? GameEntry.UI.GetUIGroup(UIGroupId.Default).CurrentUIForm)?.Name
            ?? "form";
        hand.TapAt(new Vector2(m_Away.X * Screen.Width, m_Away.Y * Screen.Height));
        m_Away.Y = m_Away.Y > 0.9f ? 0.06f : m_Away.Y + 0.12f;
        if (!TryTap("BtnClose") && Hand.Find("Actions")?.Children.OfType<TextButton>().LastOrDefault() is { } only)
        {
            hand.TapAt(Hand.ScreenPointOf(only));
        }

        return name;
    }

    private bool ClaimMainTask() =>
        MainTaskMgr.Instance.GetTaskInfo() is { TaskCompleteCheck: true } && TryTap("m_Bottom_MainTaskCompleteButton");

    // Whether something may be tried, because it hasn't failed recently.
    private bool CanTry(string what) => m_RetryTimes.GetValueOrDefault(what) < WallClock.UtcNow;

    private void PostponeRetry(string what, float seconds = c_DefaultPause) => m_RetryTimes[what] = WallClock.UtcNow.AddSeconds(seconds);

    private bool TryTap(string name)
    {
        if (Hand.Find(name) is not { } found)
        {
            return false;
        }

        // The button may close meanwhile, so the tap goes to its place and reaches what is behind it, as a player's would.
        hand.TapAt(Hand.ScreenPointOf(found));
        return true;
    }
}
