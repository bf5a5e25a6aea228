/*
 * Opens the fair's container form and checks its pages, booths and red dots while the clock is
 * moved and server data is changed. Open clears away other windows before it shows the fair, and
 * SkipTo stops shortly before a moment so that it passes while the game runs. AssertWeek compares
 * the booths on screen with expected lists and then with a freshly opened fair, reading them
 * through Booths and In. The long test walks through eight weeks and gathers text faults from the
 * pages it opens, reporting them together at the end.
 */
using Vantry.Config;
using Vantry.Game;
using Vantry.Server;

namespace Vantry.Tests.Game;

/// <summary>The fair by hand: pages that are left too early, and events that begin and end while it is open.</summary>
public sealed class FairTest : PlayTest
{
    private static int FreeChests => World.Tables.DTGlobalConstant.Data.AFKChestAdsCount;

    [Fact]
    public void Whoever_leaves_while_a_chest_opens_has_what_was_in_it_and_finds_everything_in_its_place()
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = Levels.Of(GameFunctionType.AFKChest);
            var chests = player.Get<TideChestsData>();
            // One more is free today.
            chests.HasBegun = true;
            chests.StartAt = World.Now - 9000;
            chests.Day = World.Today;
            // Leaves one free chest, so a single tap brings the count to FreeChests and the page
            // has to change its button.
            chests.OpenedToday = FreeChests - 1;
        });
        Open(GameFunctionType.AFKChest);
        Hand.WaitForNode(Texts.Get("UI/Overview/MagnetTips1", 1, FreeChests));
        // Remembered to compare with the advert button, which must stand somewhere else once the
        // free chests are gone.
        float free = Hand.WaitForNode("getRewardBtn").AnchoredPosition.X;
        Hand.Tap("getRewardBtn");
        // The count shows that the opening has been booked. The page is closed a second later, and
        // the reward window has to come up without it.
        Hand.WaitFor("the chest", static () => ActivityMgr.Instance.Get<AFKChestActivity>().ActivityInfo!.TodayCount == FreeChests);
        Hand.Wait(1);
        GameEntry.UI.CloseUIForm(UIFormId.ActivityRegularContainerForm);
        Hand.WaitForNode("RewardInfoForm");
        Open(GameFunctionType.AFKChest);
        // Leaving midway must not leave anything shifted or shrunk: on the reopened page Bottom is
        // back at height 0 and Below at its full scale.
        Assert.Equal((0, 1), (Hand.WaitForNode("Bottom").AnchoredPosition.Y, Hand.WaitForNode("Below").LocalScale.X));
        // Adverts begin elsewhere, so that nobody who taps on sees one.
        Assert.NotEqual(free, Hand.WaitForNode("adBtn").AnchoredPosition.X);
        // Midnight passes while the page is open, and the free button must come back without
        // reopening it.
        SkipTo((int)TimeUtility.GetNextDayZeroTimeStamp());
        Hand.WaitForNode("getRewardBtn");
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_booth_opens_and_closes_with_its_event()
    {
        EnterIslandAfter(static player => (player.Data.Level, player[CurrencyType.Power]) = (Levels.Of(GameFunctionType.LimitTask), 400));
        var power = ActivityMgr.Instance.Get<PowerGetActivity>();
        var steps = power.RedDot!.GetChild("PowerGet")!;
        Assert.Equal(2, steps.Value);
        power.ReceiveReward();
        Hand.WaitFor("what brave elves bring", () => steps.Value == 0);
        var tasks = ActivityMgr.Instance.Get<LimitTaskActivity>();
        // If the event is already running, its end is passed first. The wait also asks for a start
        // in the future, because the later skip uses StartTime and the finished run's start would
        // lie behind the clock.
        if (tasks.IsUnlock)
        {
            SkipTo(tasks.Info!.EndTime);
            Hand.WaitFor("the next time", () => !tasks.IsUnlock && tasks.Info!.StartTime > TimeUtility.GetClientEpochTimestamp());
        }

        Open(null);
        string name = Texts.Get("Function/LimitTask");
        // The booth must be missing first, or finding it later would prove nothing about the open
        // fair.
        Assert.Null(Hand.Find(name));
        SkipTo(tasks.Info!.StartTime);
        Hand.WaitFor("its booth", () => Hand.Find(name) != null);
        // The mark for the new event stands at 1 until its page is opened, and at 0 afterwards.
        Assert.Equal(1, tasks.RedDot!.GetChild("Unlock")!.Value);
        Open(GameFunctionType.LimitTask);
        Assert.True(GameEntry.UISubView.HasUISubView(UISubViewId.LimitTaskView));
        Assert.Equal(0, tasks.RedDot.GetChild("Unlock")!.Value);
        // Its first list is done, and paid with one tap.
        ActOnServer(static player =>
        {
            // Grouping by row and taking the first group fills one list and leaves the others as
            // they are. The counts are set straight to their goals, so nothing has to be played.
            foreach (var task in player.Get<LimitTasksData>().Tasks.GroupBy(static task => task.RowId).First())
            {
                task.Count = Tasks.GoalOf(task.TaskId);
            }
        });
        // The counts were changed on the server, and the red dot follows once the client has asked
        // for them.
        tasks.Refresh();
        Hand.WaitFor("its mark", () => FirstList() == 1);
        Hand.Tap("Take it");
        Hand.WaitForNode("RewardInfoForm");
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        Hand.WaitFor("a list without one", () => FirstList() == 0);
        Assert.All(tasks.ActivityInfo!.LotteryInfo[0].TaskInfo, static task => Assert.Equal(LimitTaskActivity.Claimed, task.Status));
        SkipTo(tasks.Info.EndTime);
        Hand.WaitFor("its end", () => !tasks.IsUnlock);
        Hand.Wait(1);
        // The page has to go by itself when the event ends; nothing here closes it.
        Assert.False(GameEntry.UISubView.HasUISubView(UISubViewId.LimitTaskView));
        Assert.Empty(Errors);

        // Reads the info anew at every call, so it follows a refresh. A missing dot counts as 0,
        // which means that waiting for 0 is also met when the dot has been removed.
        int FirstList() => tasks.RedDot?.GetChild($"{tasks.ActivityInfo!.LotteryInfo[0].TaskGroupId}")?.Value ?? 0;
    }

    [Fact]
    public void A_page_that_gives_way_to_the_next_goes_with_the_fair()
    {
        EnterIslandAfter(static player => player.Data.Level = 40);
        Open(GameFunctionType.AFKChest);
        Assert.True(GameEntry.UISubView.HasUISubView(UISubViewId.AFKChestView));
        var fair = (ActivityContainerForm)GameEntry.UI.GetUIForm(UIFormId.ActivityRegularContainerForm)!;
        // The next one is still on its way.
        fair.CloseViewOrFormByActivityType(GameFunctionType.AFKChest);
        // There is no wait between the two calls. A pause here would let the next page arrive, and
        // the case of closing the fair in between would no longer be tested.
        fair.Close();
        Open(GameFunctionType.ThirtyDaysSignIn);
        // A view left over from the closed fair would still be registered here.
        Assert.False(GameEntry.UISubView.HasUISubView(UISubViewId.AFKChestView));
        Assert.Empty(Errors);
    }

    [Fact]
    public void Whoever_lets_go_of_the_third_lantern_can_make_another_kind()
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = 30;
            // With two released, the one let go below is the third. A round lantern has to be
            // among those made, since that is the one given away.
            player.Get<LanternsData>().Released = 2;
            player.Get<LanternsData>().Made.Add(ThingId.RoundLantern);
        });
        Hand.WaitFor("lanterns", static () => LanternManager.Instance.LanternMadeIDList.Contains(ThingId.RoundLantern));
        // Checked beforehand, so that the wait at the end proves that the release unlocked it.
        Assert.DoesNotContain(ThingId.PumpkinLantern, LanternManager.Instance.LanternUnlockIDList);
        LanternManager.Instance.C_FESTIVE_LANTERN_EXILE(ThingId.RoundLantern, "A chair", static () => { });
        Hand.WaitFor("another kind", static () => LanternManager.Instance.LanternUnlockIDList.Contains(ThingId.PumpkinLantern));
    }

    [Fact]
    public void On_monday_the_old_week_folds_up_and_the_new_one_opens_while_somebody_looks()
    {
        EnterIslandAfter(static player => player.Data.Level = 40);
        const int week = 7 * World.Day;
        int monday = Calendar.RunOf(GameFunctionType.ThemedEventGame)!.Start;
        // A run that has begun or begins within the hour leaves no room to see the week before it.
        // Four weeks are added then: a start two days ago becomes one 26 days ahead, which relies
        // on the same event coming round after four weeks.
        if (monday < World.Now + World.Hour)
        {
            monday += 4 * week;
        }

        // SkipTo takes off three more seconds, so this lands 63 seconds before the change, with
        // time to look at the old week.
        SkipTo(monday - 60);
        Hand.WaitFor("the old week", static () => ActivityMgr.Instance.Get<BingoActivity>().IsUnlock);
        Open(null);
        AssertWeek(
            [
                GameFunctionType.WeeklyNormalActivity,
                GameFunctionType.RankActivity,
                GameFunctionType.BingoOrder,
                GameFunctionType.CumulativeRecharge,
            ],
            [GameFunctionType.SevenDaysTaskActivity, GameFunctionType.ThemedEventGame]
        );
        SkipTo(monday);
        // The skip ends three seconds before the change. Eight seconds let it pass and leave five
        // for the fair to rebuild itself.
        Hand.Wait(8);
        AssertWeek(
            [GameFunctionType.SevenDaysTaskActivity, GameFunctionType.ThemedEventGame],
            [
                GameFunctionType.WeeklyNormalActivity,
                GameFunctionType.RankActivity,
                GameFunctionType.BingoOrder,
                GameFunctionType.CumulativeRecharge,
            ]
        );

        // The next time in a booth that closes.
        SkipTo(monday + week - 60);
        Hand.Wait(3);
        // This time the page of an ending event is open during the change, and the way back from
        // it must lead to the new week.
        Open(GameFunctionType.ThemedEventGame);
        SkipTo(monday + week);
        Hand.Wait(8);
        Hand.Tap("BtnBack");
        AssertWeek(
            [GameFunctionType.WeeklyNormalActivity, GameFunctionType.RankActivity, GameFunctionType.FourteenDaysSignIn],
            [
                GameFunctionType.ThemedEventGame,
                GameFunctionType.SevenDaysTaskActivity,
                GameFunctionType.LimitTask,
                GameFunctionType.ClawMachine,
            ]
        );
        Assert.Empty(Errors);
    }

    [Fact]
    public void Whoever_leafs_through_the_tabs_comes_to_the_one_in_the_middle()
    {
        EnterIslandAfter(static player => player.Data.Level = 40);
        Open(GameFunctionType.AFKChest);
        int first = Chosen();
        Hand.Drag(Hand.ScreenPointOf("0.85,0.07"), Hand.ScreenPointOf("0.35,0.07"));
        // FindIndex gives -1 while no tab is on, as can happen during a change. Asking for 0 or
        // more keeps that from counting as another page.
        Hand.WaitFor("another page", () => Chosen() is >= 0 and var now && now != first);
        Assert.Empty(Errors);

        int Chosen()
        {
            List<Vantry.Engine.Choice> tabs = [];
            Hand.WaitForNode("Bottom").GetAllInChildren(tabs);
            return tabs.FindIndex(static tab => tab.IsOn);
        }
    }

    [Fact]
    public void Every_page_of_eight_weeks_can_be_read()
    {
        EnterIslandAfter(static player => player.Data.Level = 40);
        // Keyed by type and start, so a later run of the same event is read again. The set of
        // recorded types is keyed by type alone, so the diary holds one picture of each.
        HashSet<(GameFunctionType, int?)> seen = [];
        HashSet<GameFunctionType> recorded = [];
        List<string> faults = [];
        var diary = new DaySnapshot("Fair", () => Hand);
        // The shortest events take two days.
        for (int day = 0; day < 56; day += 2)
        {
            // Adding to the set is itself the filter: Add returns false for a run that was seen
            // before, and its page is skipped.
            foreach (
                var each in ActivityMgr
                    .Instance.GetActivities(GameFunctionType.RegularActivity)
                    .Where(each => seen.Add((each.ActivityType, each.Info?.StartTime)))
            )
            {
                GameEntry.UI.CloseUIForm(UIGroupId.Default, UIGroupId.Dialog);
                GameEntry.UI.OpenUIForm(UIFormId.ActivityRegularContainerForm, new ActivityBaseViewParam(each.ActivityType));
                Hand.Wait(1);
                if (recorded.Add(each.ActivityType))
                {
                    diary.RecordForm($"{each.ActivityType} on day {day}", UIFormId.ActivityRegularContainerForm);
                }

                // Faults are gathered instead of asserted at once, so one run of the test names
                // them for all the pages it read.
                faults.AddRange(
                    FindUnreadableTexts(Hand.Find("ActivityRegularContainerForm")!).Select(fault => $"{each.ActivityType}: {fault}")
                );
            }

            WallClock.Skip(TimeSpan.FromDays(2));
            Hand.Wait(3);
        }

        Assert.True(faults.Count == 0, string.Join('\n', faults.Distinct()));
        // Guards against a calendar that offers next to nothing, with which the loop would find no
        // faults and pass. The message gives the count.
        Assert.True(seen.Count > 30, $"{seen.Count}");
        diary.AssertSame();
        Assert.Empty(Errors);
    }

    private static GameFunctionType[] Booths =>
        [.. In(GameEntry.UI.GetUIForm(UIFormId.ActivityRegularContainerForm)!).Select(static booth => booth.Model.ActivityType)];

    /// <summary>
    /// Walks down the tree depth first and stops at a booth, without looking inside it. The booths
    /// come in the order of the tree, which AssertWeek relies on when it compares two readings.
    /// </summary>
    private static IEnumerable<ActivityCollect_ActivityItem> In(Vantry.Engine.Node node) =>
        node is ActivityCollect_ActivityItem booth ? [booth] : node.Children.SelectMany(In);

    // The fair shows what it would show if it were opened now.
    private void AssertWeek(HashSet<GameFunctionType> begun, HashSet<GameFunctionType> ended)
    {
        // Read before the fair is opened again below, because this is what the player has seen
        // change.
        GameFunctionType[] shown = Booths;
        // Superset takes the expected part first: all that has begun must be shown, and other
        // booths may stand beside it. Whatever must be gone is checked separately.
        Assert.Superset(begun, shown.ToHashSet());
        Assert.Empty(shown.Intersect(ended));
        // The board leads to what is open.
        Assert.All(
            PopUpEventMgr.Instance.PopItemGrideModelList,
            static banner =>
                Assert.Equal(FunctionUnlockMgr.Instance.IsUnlocked((GameFunctionType)banner.Channel.UnlockCondition!.C), banner.isUnlock)
        );
        Open(null);
        // Compares order as well as content. The fair stays open afterwards, and the next steps of
        // the test build on that.
        Assert.Equal(Booths, shown);
    }

    private void Open(GameFunctionType? activity)
    {
        // Closing one window can let another come up, so this is done three times with a pause
        // after each, about two seconds in all.
        for (int i = 0; i < 3; i++)
        {
            GameEntry.UI.CloseUIForm(UIGroupId.Default, UIGroupId.Dialog);
            Hand.Wait(0.7f);
        }

        // Without an activity the form gets no parameter and chooses for itself what to show.
        GameEntry.UI.OpenUIForm(UIFormId.ActivityRegularContainerForm, activity is { } type ? new ActivityBaseViewParam(type) : null);
        Hand.Wait(1.5f);
    }

    /// <summary>
    /// Stops three seconds early: with the client's clock at 4000 and a time of 10000 it skips 5997
    /// seconds, to 9997. The moment then passes in play, so callers have to wait for it before they
    /// check anything.
    /// </summary>
    private static void SkipTo(int time) => WallClock.Skip(TimeSpan.FromSeconds(time - TimeUtility.GetClientEpochTimestamp() - 3));
}
