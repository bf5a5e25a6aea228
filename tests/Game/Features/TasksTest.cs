/*
 * Drives tasks through the running game, from the main road and the daily ones to the first week,
 * the goals and the growth path. A test first shapes the player on the server with
 * EnterIslandAfter or ActOnServer, then acts through Hand or a manager, and at last reads what the
 * managers, forms and guides show. Where "Go" is tried, success means that a form is open or that
 * an available guide is pointing. Answers come later than the taps, so results are mostly awaited
 * with WaitFor, and WallClock.Skip moves the time for what depends on the day. What was set up
 * must be in place before the island is entered, for the client learns it on entry.
 */
using System.Numerics;
using CommonMap;
using Google.Protobuf;
using Vantry.Config;
using Vantry.Game;
using Vantry.Server;
using Vantry.Workbench;

namespace Vantry.Tests.Game;

/// <summary>Tasks as the player meets them: done on the island, told around the map, paid at a tap.</summary>
public sealed class TasksTest : PlayTest
{
    private const int c_LastFog = 250090;

    [Fact]
    public void Merging_brings_the_main_task_to_its_end_and_a_tap_brings_its_reward()
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = 5;
            // The island is emptied so that no other thing can merge or be in the way. ToArray
            // makes a copy, as Remove changes the items while the loop runs.
            foreach (var item in player.Island.Items.ToArray())
            {
                player.Island.Remove(item);
            }

            // Two merges were done before.
            player.Get<ChapterTasksData>().Island = new TaskData { TaskId = 250001, Count = 2 };
            // The integer division leaves a gap after the first shell: i = 0, 1, 2 gives X = -14,
            // -12 and -11, all at Y = 13. So nothing lies together as three until a shell is
            // moved.
            for (int i = 0; i < 3; i++)
            {
                player.Island.Create(ThingId.Shell, new COORD { X = -14 + i * 2 - i / 2, Y = 13 });
            }
        });
        // If there is no task at all, the default (0, 0) makes the assertion fail with both values
        // shown, in place of a null exception.
        Assert.Equal(
            (250001, 2),
            MainTaskMgr.Instance.GetTaskInfo(MapType.Merge) is { } info ? (info.TaskDef.ID, info.TaskCompletedNum) : default
        );
        Hand.Wait(1);
        Hand.WaitForNode("m_Bottom_MainTaskButton_Jump");
        // The shell from -14 goes to -13, where it closes the gap to those at -12 and -11.
        Hand.Drag(ScreenPointOf(-14, 13), ScreenPointOf(-13, 13), 0.3f);
        Hand.Drag(ScreenPointOf(-11, 13), ScreenPointOf(-12, 13), 0.3f);
        // The two merges counted before and this one make three, which is the goal.
        Hand.WaitFor("the end of the task", static () => MainTaskMgr.Instance.GetTaskInfo(MapType.Merge)!.TaskCompleteCheck);
        Hand.WaitFor("the banner", static () => GameEntry.UI.HasUIForm(UIFormId.TaskTipForm));
        Hand.Tap("Banner");
        Hand.WaitFor("what it tells of", static () => GameEntry.UI.HasUIForm(UIFormId.MainTaskForm));
        Hand.WaitForNode("BtnReceive");
        // The form is closed without taking the reward there, so that the button on the main
        // screen can be tried for it.
        GameEntry.UI.CloseUIForm(UIFormId.MainTaskForm);
        Hand.Tap("m_Bottom_MainTaskCompleteButton");
        Hand.WaitFor("the reward", static () => GameEntry.UI.HasUIForm(UIFormId.RewardInfoForm));
        // The next task is already there while the reward is still being shown.
        Assert.Equal(250002, MainTaskMgr.Instance.GetTaskInfo(MapType.Merge)!.TaskDef.ID);
        Hand.Wait(3);
        TapMap(ScreenPointOf(-16, 13));
        Hand.WaitFor("the island", static () => !GameEntry.UI.HasUIForm(UIFormId.RewardInfoForm));
        // When it comes again, so does its banner.
        Assert.DoesNotContain("250001", SettingManager.TaskTipsInfo.Split('|'));
        Assert.Empty(Errors);
    }

    [Fact]
    public void Rewards_of_tasks_that_are_done_already_are_taken_one_right_after_the_other()
    {
        // The next one asks for a level.
        int task = 251130;
        EnterIslandAfter(player =>
        {
            player.Data.Level = 20;
            player.Get<ChapterTasksData>().Island = new TaskData { TaskId = task, Count = 4 };
        });
        // In each round, the row of the task just paid names the one that must follow. The second
        // round pays that one, which level 20 has fulfilled without any deed in between.
        for (int time = 0; time < 2; time++)
        {
            Hand.Tap("m_Bottom_MainTaskCompleteButton");
            WaitForAnswers();
            task = GameEntry.ConfigTable.Tables.DTChapterMission[task].NextTask;
            Assert.Equal(task, MainTaskMgr.Instance.GetTaskInfo(MapType.Merge)!.TaskDef.ID);
            // The test doesn't close the reward before the next tap, so the button has to work
            // while the last reward has just been shown.
            Hand.WaitForNode(nameof(UIFormId.RewardInfoForm));
            Hand.Wait(2);
        }

        Assert.Empty(Errors);
    }

    /// <summary>
    /// Neither count comes from a deed: the strength is told by a message of the server and the
    /// level by the client's own data. Both must reach the open task without a new entry.
    /// </summary>
    [Fact]
    public void What_the_player_has_reached_counts_as_soon_as_it_is_known()
    {
        const int power = 250072;
        const int level = 250078;
        HasSamples = true;
        EnterIslandAfter(static player =>
        {
            player.Data.Level = 30;
            player.Get<ChapterTasksData>().Island = new TaskData { TaskId = power };
        });
        Assert.False(MainTaskMgr.Instance.GetTaskInfo(MapType.Merge)!.TaskCompleteCheck);
        // The message carries nothing but the greatest strength. 1600 is enough for the task,
        // which was not yet complete the line before.
        SocketDispatcher.Instance.Dispatch(Vantry.Protocol.ProtoDef.UPDATE_MAX, new User.S_UPDATE_MAX { Power = 1600 }.ToByteArray());
        Hand.Wait(0.2f);
        Assert.True(MainTaskMgr.Instance.GetTaskInfo(MapType.Merge)!.TaskCompleteCheck);

        // Puts a task for a level in place on the client with a count of 30, and asks that it not
        // be taken as complete. Raising the level to 33 must then finish it.
        MainTaskMgr.Instance.JumpTask((int)MapType.Merge, level, 30, taskCompleteCheck: false);
        UserDataManager.Instance.SetLevel(33);
        Hand.Wait(0.2f);
        Assert.True(MainTaskMgr.Instance.GetTaskInfo(MapType.Merge)!.TaskCompleteCheck);
    }

    [Fact]
    public void Each_count_reaches_the_feature_that_has_the_task()
    {
        HasSamples = true;
        EnterIsland();
        // Sends an empty count, with neither task nor number, since what matters here is just who
        // is asked to take it.
        void Tell(TaskOwner owner) =>
            SocketDispatcher.Instance.Dispatch(
                Vantry.Protocol.ProtoDef.TASK_COMPLETED_COUNT_PACKAGE,
                new GameExpand.S_TASK_COMPLETED_COUNT_PACKAGE
                {
                    List = { new GameExpand.S_TASK_COMPLETED_COUNT { Type = (int)owner } },
                }.ToByteArray()
            );
        // Goes through the declared owners, so a new one without a registered feature makes this
        // test fail.
        Array.ForEach(Enum.GetValues<TaskOwner>(), Tell);
        Assert.DoesNotContain(Errors, static line => line.Contains("No feature", StringComparison.Ordinal));
        // A number outside the enum has to be reported. This also proves that the check above
        // looks for the words that are really logged.
        Tell((TaskOwner)99);
        Assert.Contains(Errors, static line => line.Contains("No feature has registered the tasks of 99", StringComparison.Ordinal));
    }

    [Fact]
    public void Go_leads_over_to_Cloudrow_and_on_to_the_house_that_is_meant()
    {
        const int firstGuest = 250202;
        EnterIslandAfter(static player => player.Data.Level = 12);
        // The jump starts on the island and goes on by itself after the change of map, so the wait
        // spans the whole journey.
        GameTaskMgr.Instance.TaskJump(GameEntry.ConfigTable.Tables.DTTaskDef[firstGuest]);
        // The restaurant is still in ruins.
        Hand.WaitFor("what it takes to open it", static () => GameEntry.UI.HasUIForm(UIFormId.BuildingRestorationForm));
        Assert.Empty(Errors);
    }

    [Fact]
    public void On_Cloudrow_every_Go_ends_at_a_house_or_in_a_form()
    {
        EnterIslandAfter(static player => LateGame.PrepareStreet(player, 1));
        Hand.GoTo(Map.Cloudrow);
        Hand.CloseForms();
        // Failures are gathered and compared at the end, so that one run names all the tasks that
        // lead nowhere.
        List<string> vain = [];
        // A task whose JumpID has no channel is left out by GetOrDefault, as are tasks that end on
        // another map and those for MockLandUnlock.
        var tables = GameEntry.ConfigTable.Tables;
        // Of tasks that differ only by their number, one is enough.
        foreach (
            var task in tables
                .DTTaskDef.DataList.Where(task =>
                    tables.DTChannelList.GetOrDefault(task.JumpID)?.SceneId == Map.Cloudrow
                    && task.TaskCondition!.Condition != Condition.MockLandUnlock
                )
                .DistinctBy(static task => (task.JumpID, task.TaskCondition!.Condition, task.TaskCondition.A, task.GuideTargetID.Count))
        )
        {
            GameTaskMgr.Instance.TaskJump(task);
            Hand.Wait(0.8f);
            // A task is in vain when both fail: no form stands in the default group, and no
            // available guide is pointing. A toast by itself doesn't count, but its text goes into
            // the report.
            if (
                GameEntry.UI.IsIdle(UIGroupId.Default)
                && !GameEntry.Entity.All.OfType<UIEntityGuideEntity>().Any(static each => each is { Available: true, IsPointing: true })
            )
            {
                vain.Add($"{task.ID} {task.TaskCondition}: {FormText.Of(Hand.Find("Toast"))}");
            }

            // A form left open would make the next task look as if it had led somewhere.
            GameEntry.UI.CloseUIForm(UIGroupId.Default, UIGroupId.Dialog);
            Hand.Wait(0.3f);
        }

        Assert.Empty(vain);
    }

    // Where tasks end that are done on another map. What has no page is pointed at there.
    private static readonly Dictionary<int, UIFormId> s_EndsOnCloudrow = new()
    {
        [320007] = UIFormId.ProductForm,
        [320008] = UIFormId.RestaurantForm,
        [320012] = UIFormId.TrainForm,
        [250203] = UIFormId.OperateMapEditorForm,
        [250205] = UIFormId.BuildingRestorationForm,
        [250212] = UIFormId.KitchenForm,
        [250204] = UIFormId.None,
        [251408] = UIFormId.None,
    };

    /// <summary>
    /// Used for the way from Cloudrow to the island. None means that a guide has to point at
    /// something, any other value that this form has to open.
    /// </summary>
    private static readonly Dictionary<int, UIFormId> s_EndsOnIsland = new()
    {
        [250044] = UIFormId.LanternForm,
        [250072] = UIFormId.StoreForm,
        [250008] = UIFormId.None,
        [320001] = UIFormId.None,
        [320003] = UIFormId.None,
        [320011] = UIFormId.None,
    };

    [Theory]
    [InlineData(Map.Island, 0)]
    [InlineData(Map.Cloudrow, 0)]
    [InlineData(Map.Stage, 320001)]
    [InlineData(Map.Stage, 320008)]
    public void Go_leads_over_to_the_other_map_and_on_to_where_the_task_is_done(int from, int only)
    {
        // The stages before 101 must be won so that 101 can be entered below, and the street must
        // be far enough along for the houses the tasks lead to.
        EnterIslandAfter(static player =>
        {
            LateGame.WinStagesBefore(player, 101);
            LateGame.PrepareStreet(player, 3);
        });
        var ends = from == Map.Island ? s_EndsOnCloudrow : s_EndsOnIsland;
        // With 0, the whole table for the starting map is tried. Another number picks that one
        // task from both tables, as a stage can lead to either map: 320001 ends at a pointing
        // guide, 320008 in the form of the restaurant.
        foreach (var (task, end) in only == 0 ? ends : s_EndsOnCloudrow.Concat(s_EndsOnIsland).Where(each => each.Key == only))
        {
            // Each round starts by going back to the map of departure, because the task before has
            // led away from it.
            if (from == Map.Stage)
            {
                StageChapterMgr.Instance.C_STAGE_MAP(101, [.. ElfMgr.Instance.AllElfDic.Keys.Take(2)]);
                new StagePlayer(Hand).WaitForBoard();
            }
            else
            {
                Hand.GoTo(from);
            }

            Hand.CloseForms();
            GameTaskMgr.Instance.TaskJump(GameEntry.ConfigTable.Tables.DTTaskDef[task]);
            // The map must have changed first. Otherwise a guide or a form from before the journey
            // could pass for its end.
            Hand.WaitFor(
                $"the end of {task}",
                () =>
                    MapMgr.Instance.MapId != from
                    && (
                        end == UIFormId.None
                            ? GameEntry
                                .Entity.All.OfType<UIEntityGuideEntity>()
                                .Any(static each => each is { Available: true, IsPointing: true })
                            : GameEntry.UI.HasUIForm(end)
                    )
            );
        }

        Assert.Empty(Errors);
    }

    /// <summary>One thing points at itself, an elf is picked out, or a form opens.</summary>
    [Fact]
    public void Go_ends_on_one_thing_that_is_worth_a_tap()
    {
        EnterIslandAfter(static player =>
        {
            LateGame.PrepareIsland(player, 9);
            player.Give(100501, 3, new RESOURCE());
        });
        List<string> vain = [];
        var tables = GameEntry.ConfigTable.Tables;
        // Follows the chain of the main road by NextTask. It stops before the first task for
        // Travel or at the row with no successor, and that row itself is not tried.
        for (
            var row = tables.DTChapterMission[250001];
            row.NextTask != 0 && row.ID_Ref!.TaskCondition!.Condition != Condition.Travel;
            row = tables.DTChapterMission[row.NextTask]
        )
        {
            // The toast of the last task must be gone, for a toast seen in this round is taken as
            // an answer to this one.
            Hand.WaitFor("no words", static () => Hand.Find("Toast") == null);
            MainTaskMgr.Instance.JumpTask((int)MapType.Merge, row.ID, 0, taskCompleteCheck: false);
            Hand.Wait(0.1f);
            Hand.Tap("m_Bottom_MainTaskButton_Jump");
            // Keeps the greatest number of hands seen at one time, so that two hands are noticed
            // even if one soon goes away.
            int pointing = 0;
            bool isWorthIt = false;
            bool isSaid = false;
            // The map may have to move first, and an elf may come and pick at once what was pointed at.
            for (int i = 0; i < 30 && (i < 8 || !isWorthIt); i++)
            {
                // One round takes 0.1 seconds. At least eight are run, so a second hand has 0.8
                // seconds to show up, and at most thirty, which gives a slow move of the map three
                // seconds.
                Hand.Wait(0.1f);
                int now = GameEntry.Entity.All.OfType<UIEntityGuideEntity>().Count(static each => each.Available && each.IsPointing);
                pointing = Math.Max(pointing, now);
                isSaid |= Hand.Find("Toast") != null;
                // Once true, it stays true, since a hand may be gone again in the next round. As
                // && binds more tightly than ||, a weather flotage must exist for a task that asks
                // to tap one, and a toast is enough only when the place to jump to is not open
                // yet.
                isWorthIt |=
                    now == 1
                    || !GameEntry.UI.IsIdle(UIGroupId.Default)
                    || GameEntry.GameEntityMoverManager.PreviousObject is ElfEntityInteractive
                    || row.ID_Ref.TaskCondition.Condition == Condition.TapWeatherFlotage && FlotageMgr.Instance.All.Any()
                    || isSaid && !ChannelListManager.IsOpen(row.ID_Ref.JumpID);
            }

            // Two hands at one time count as a failure even if some round was worth it.
            if (pointing > 1 || !isWorthIt)
            {
                vain.Add($"{row.ID} {row.ID_Ref!.TaskCondition!.Condition} {pointing} {isSaid}");
            }

            GameEntry.UI.CloseUIForm(UIGroupId.Default, UIGroupId.Dialog);
            // An elf that stays picked out would be taken for the success of the next task.
            GameEntry.GameEntityMoverManager.DeSelect();
            Hand.Wait(0.5f);
        }

        Assert.Empty(vain);
        Assert.Empty(Errors);
    }

    /// <param name="shells">So many lie at the edge of the land.</param>
    /// <param name="merging">A task of the main road, or of a pass.</param>
    [Theory]
    [InlineData(4, 250001)]
    [InlineData(2, 370001)]
    public void Go_shows_all_of_which_there_are_most_and_brings_one_of_them_to_the_middle(int shells, int merging)
    {
        const int shell = 210101;
        const int coin = 200101;
        EnterIsland();
        var middle = GameEntry.CameraManager.Position2D;
        // Sorted from the middle of the view outwards: the coins go near the start of the list,
        // the shells to its end. The first entry is needed to know the tiles and where the camera
        // stands.
        BoardTile[] land =
        [
            .. TileMgr.Instance.LivingTiles.OrderBy(tile => System.Numerics.Vector2.Distance(tile.Pos.ToVector2(), middle)),
        ];
        // Four shells outnumber the three coins, so the far shells must be shown and the camera
        // has to move. With two shells, the coins are the most. The steps through the sorted land
        // keep things of a kind from being put on neighbouring entries.
        EnterIslandWith([
            .. new[] { land[^1], land[^5], land[^9], land[^13] }.Take(shells).Select(static tile => (shell, tile.X, tile.Y)),
            .. new[] { land[0], land[5], land[10] }.Select(static tile => (coin, tile.X, tile.Y)),
        ]);
        GameTaskMgr.Instance.TaskJump(GameEntry.ConfigTable.Tables.DTTaskDef[merging]);
        Hand.Wait(1);
        UIEntityGuideEntity[] shown = [.. GameEntry.Entity.All.OfType<UIEntityGuideEntity>().Where(static each => each.Available)];
        // One guide is shown for each thing of the larger group: four for four shells against
        // three coins, three when there are two shells.
        Assert.Equal(Math.Max(shells, 3), shown.Length);
        var speaker = Assert.Single(shown, static each => each.IsPointing);
        // Dividing by the size of the screen gives a place between 0 and 1 on both axes, with the
        // middle at (0.5, 0.5). A speaker at (0.6, 0.7) is about 0.22 away and passes; the limit
        // is 0.25.
        var seen = Camera.Main.WorldToScreen(speaker.Node.Position.ToVector2()) / new System.Numerics.Vector2(Screen.Width, Screen.Height);
        Assert.InRange(System.Numerics.Vector2.Distance(seen, new System.Numerics.Vector2(0.5f)), 0, 0.25f);
    }

    /// <summary>
    /// Four shells would do for a merge of three, but whoever has set merging by five needs one
    /// more. The words of the bucket, which ask for a tap, show that he is led to get it.
    /// </summary>
    [Fact]
    public void Who_merges_by_five_is_led_to_more_while_there_are_four()
    {
        const int shell = 210101;
        const int merging = 250001;
        EnterIslandWith((shell, -14, 10), (shell, -12, 10), (shell, -14, 14), (shell, -12, 14), (ThingId.SandBucket, -16, 12));
        SettingManager.Instance.SetMerge5(true);
        // The changed setting must be through before the jump, which decides by it.
        WaitForAnswers();
        GameTaskMgr.Instance.TaskJump(GameEntry.ConfigTable.Tables.DTTaskDef[merging]);
        Hand.Wait(1);
        Assert.Contains(Texts.Get("TaskTip/Tap"), VisibleSpeech());
    }

    [Fact]
    public void What_Go_has_shown_is_still_there_after_a_story()
    {
        const int coin = 200101;
        const int five = 250009;
        const int label = 270801;
        // Makes two rows of three with a free row between them: i = 0 to 2 lie at Y = 11, i = 3 to
        // 5 at Y = 13, both from X = -15 to -13. Six coins are enough for the merge of five that
        // the task asks for.
        EnterIslandWith(Enumerable.Range(0, 6).Select(static i => (coin, -15 + i % 3, 11 + i / 3 * 2)));
        GameTaskMgr.Instance.TaskJump(GameEntry.ConfigTable.Tables.DTTaskDef[five]);
        // The story opens right after the jump, so it covers the island while the hand is coming
        // up or has just come.
        GameEntry.UI.OpenUIForm(UIFormId.PlotStoryForm, new PlotStoryParams(PlotStoryMode.OverMap, label));
        Hand.WaitForNode(nameof(PlotStoryForm));
        // The number of taps depends on the length of the story, so they go on until its form is
        // gone.
        while (GameEntry.UI.HasUIForm(UIFormId.PlotStoryForm))
        {
            Hand.TapAt(new(375, 640));
            Hand.Wait(0.5f);
        }

        Hand.Wait(3);
        Assert.Contains(GameEntry.Entity.All.OfType<UIEntityGuideEntity>(), static each => each is { Available: true, IsPointing: true });
    }

    [Theory]
    [InlineData(20, 6)]
    [InlineData(21, 7)]
    public void Land_is_cleared_with_power_until_it_is_sold(int level, int next)
    {
        // The level is set after PrepareIsland, so that the one of the test row holds and not the
        // one the preparation brings.
        EnterIslandAfter(player =>
        {
            LateGame.PrepareIsland(player, 15);
            player.Data.Level = level;
        });
        // At level 21 area 6 is no longer next to clear and 7 takes its place, while tasks are led
        // to 7 at both levels. A missing area gives null and fails the comparison.
        Assert.Equal(next, FogMgr.Instance.NextToClear?.DRFogArea.Id);
        // What a pack will sell doesn't help the task.
        Assert.Equal(7, FogMgr.Instance.NextForTasks?.DRFogArea.Id);
    }

    /// <param name="task">Asks to tap springs, or whatever gives things.</param>
    /// <param name="other">A spring of another kind; or somebody to pick from, which doesn't count.</param>
    [Theory]
    [InlineData(251317, ThingId.SandBucket)]
    [InlineData(251278, 210104)]
    public void Go_leads_to_the_spring_that_is_meant_even_if_it_has_run_dry(int task, int other)
    {
        EnterIslandWith((210401, -14, 12), (other, -12, 10));
        // The number of taps is read once at the start, so the loop ends even though the item's
        // own number falls with each tap. Waiting for the answer each time keeps a tap from being
        // lost.
        for (int left = ItemAt(-14, 12)!.Info.ClickableNum; left > 0; left--)
        {
            TapMap(ScreenPointOf(-14, 12));
            WaitForAnswers();
        }

        Assert.Equal(0, ItemAt(-14, 12)!.Info.ClickableNum);
        GameTaskMgr.Instance.TaskJump(GameEntry.ConfigTable.Tables.DTTaskDef[task]);
        // The other thing was not tapped, so the words that ask for patience belong to the spring
        // that was emptied. They tell which one the hand is at without comparing places.
        Hand.WaitFor(
            "the spring",
            static () =>
                GameEntry
                    .Entity.All.OfType<UIEntityGuideEntity>()
                    .Any(static each =>
                        each is { Available: true, IsPointing: true }
                        && FormText
                            .Of(((WorldCanvas)each.Node).Content, isWhole: false)
                            .Contains(Texts.Get("TaskTip/Patience"), StringComparison.Ordinal)
                    )
        );
        Assert.Empty(Errors);
    }

    [Fact]
    public void Whoever_is_to_pick_anything_isnt_led_to_a_gift_box()
    {
        const int picking = 320003;
        const int giftBox = 290301;
        const int shell = 210104;
        const int tooHot = 211106;
        const int crumbkin = 100101;
        // There must be an elf who can do the picking, or the task would lead to getting one
        // first.
        EnterIslandAfter(static player => Vantry.Server.Elves.Add(player, crumbkin, new CommonMap.RESOURCE()));
        // Three things lie there, and the shell alone is right: the gift box isn't meant by the
        // task, and the one called tooHot must be passed over as well.
        EnterIslandWith((giftBox, -14, 12), (tooHot, -16, 12), (shell, -12, 10));
        GameTaskMgr.Instance.TaskJump(GameEntry.ConfigTable.Tables.DTTaskDef[picking]);
        Hand.Wait(1);
        Assert.Contains(Texts.Get("TaskTip/Pick"), VisibleSpeech());
        // Single fails if a second guide is shown, so the other two things have no sign either.
        // Just X is compared, with a margin of 0.1.
        Assert.Equal(
            ItemAt(-12, 10)!.Entity!.Node.Position.X,
            GameEntry.Entity.All.OfType<UIEntityGuideEntity>().Single(static each => each.Available).Node.Position.X,
            0.1f
        );
    }

    [Fact]
    public void Whoever_looks_for_marbles_is_led_to_marbles_but_not_to_eggs()
    {
        const int greenMarble = 310101;
        const int violetMarble = 310103;
        const int blueEgg = 400002;
        // Three of each kind lie there, so the number of things can't be what decides between eggs
        // and marbles.
        EnterIslandWith(
            (blueEgg, -14, 13),
            (blueEgg, -14, 12),
            (blueEgg, -15, 11),
            (greenMarble, -12, 10),
            (greenMarble, -12, 12),
            (greenMarble, -12, 13)
        );
        EnterIslandAfter(static player => player.Data.Level = 14);
        // There is no violet marble on the island. The way to one leads over the green ones, which
        // can be merged.
        GameTaskMgr.Instance.ShowWayTo(violetMarble);
        Hand.WaitFor("a hand", static () => VisibleSpeech().Length > 0);
        Assert.All([(-14, 13), (-14, 12), (-15, 11)], static egg => Assert.False(IsPointedAt(egg)));
        // One marble with the hand is enough here, while not a single egg may have it.
        Assert.Contains([(-12, 10), (-12, 12), (-12, 13)], IsPointedAt);
        // They are still shown after a look at something else.
        ChannelListManager.Follow(Way.Shop, 0, 0);
        Hand.WaitForNode(nameof(StoreForm));
        GameEntry.UI.CloseUIForm(UIFormId.StoreForm);
        Hand.Wait(1);
        // Opening and closing the shop must not have taken the hand away. No new way was asked for
        // in between.
        Assert.Contains([(-12, 10), (-12, 12), (-12, 13)], IsPointedAt);
        // Marbles aren't the way to gold.
        GameTaskMgr.Instance.ShowWayTo((int)CurrencyType.Gold);
        // Checked at once after the new request, without a wait: asking for something else has to
        // clear the old hand right away.
        Assert.DoesNotContain([(-12, 10), (-12, 12), (-12, 13)], IsPointedAt);

        // Expects something on the tile and throws if the place is empty, so the marbles must not
        // be merged while this is asked.
        static bool IsPointedAt((int X, int Y) place) => ItemAt(place.X, place.Y)!.Entity!.AsMergeItem!.IsPointedAt;
    }

    /// <summary>
    /// Two requests are kept apart here: a task for fog leads to its sign whether or not the
    /// strength is enough, while asking for strength leads to elves, and to their list when those
    /// that merge are at home.
    /// </summary>
    [Fact]
    public void Whoever_needs_power_is_led_to_elves_that_merge_and_Go_to_the_fog_in_any_case()
    {
        EnterIslandAfter(static player =>
        {
            LateGame.PrepareIsland(player, 40);
            LateGame.FinishFirstMonth(player);
        });
        var task = GameEntry.ConfigTable.Tables.DTTaskDef[c_LastFog];
        GameTaskMgr.Instance.TaskJump(task);
        Hand.WaitFor("the sign", IsSignSeen);
        Assert.Contains("The fog fears brave elves. Three alike merge into a far braver one.", VisibleSpeech());
        // Those that merge are all at home.
        GameTaskMgr.Instance.ShowWayTo((int)CurrencyType.Power);
        Hand.WaitFor("their list", static () => GameEntry.UI.HasUIForm(UIFormId.ElfListForm));
        Hand.CloseForms();

        // The new limit takes effect through the check that follows. The elves then come out, and
        // the wait ends when some that merge can be picked out on the island.
        SettingManager.Elf_LimitCountSetting = 2;
        ElfMgr.Instance.ElfWorkerLimitCheck();
        Hand.WaitFor("the elves", static () => ElfMgr.Instance.SelectMergableElf(0, 0));
        GameTaskMgr.Instance.ShowWayTo((int)CurrencyType.Power);
        Hand.Tap("Merge 3");
        Hand.Tap("BtnCard");
        // The merge has to raise the strength so far that the next fog could be cleared.
        Hand.WaitFor("the power", static () => FogMgr.Instance.NextToClear!.FitsUnlockCondition());
        // The sign must be out of view before the second jump. Otherwise seeing it afterwards
        // would not show that "Go" had moved the camera there.
        Assert.False(IsSignSeen());
        GameTaskMgr.Instance.TaskJump(task);
        Hand.WaitFor("the sign", IsSignSeen);

        // Needs a next area with a sign on the island and throws if there is none.
        static bool IsSignSeen() =>
            GameEntry.CameraManager.IsWellInView(FogMgr.Instance.NextToClear!.UIFogUnlockSignEntity!.Node.Position.ToVector2());
    }

    [Fact]
    public void Go_leads_to_homes_that_are_still_to_be_built_rather_than_to_the_shop()
    {
        const int hut = 250071;
        const int cottage = 220102;
        // The player owns three cottages that still have to be built, so the task can be done
        // without buying anything.
        EnterIslandAfter(static player =>
        {
            LateGame.PrepareIsland(player, 9);
            player.Give(cottage, 3, new RESOURCE());
        });
        GameTaskMgr.Instance.TaskJump(GameEntry.ConfigTable.Tables.DTTaskDef[hut]);
        Hand.Wait(1);
        // These are the words of a home that waits for an elf. They show that the hand is on a
        // plot and that the shop was not chosen.
        Assert.Contains("Carry an elf here, and it builds me.", VisibleSpeech());
    }

    [Fact]
    public void What_items_say_leaves_the_sign_of_open_fog_free()
    {
        EnterIslandAfter(static player => LateGame.PrepareIsland(player, 7));
        var sign = FogMgr.Instance.ClearableSign!;
        var place = sign.Node.Position.ToVector2();
        GameEntry.CameraManager.SetCenterAt(place);
        // The four things nearest to the sign are the ones whose words could cover it. Items
        // without an entity, or with one that doesn't merge, are left out.
        var items = ItemMgr
            .Instance.ItemDic.Values.Select(static item => item.Entity?.AsMergeItem)
            .OfType<MergeItemEntity>()
            .OrderBy(item => System.Numerics.Vector2.Distance(item.Node.Position.ToVector2(), place))
            .Take(4)
            .ToArray();
        foreach (var item in items)
        {
            item.CheckGuideShowUI("Put three of us together.", 5);
            Hand.Wait(0.3f);
            // Single demands that one guide is pointing, so the words of the item before must have
            // given way to the new ones.
            var speaker = GameEntry
                .Entity.All.OfType<UIEntityGuideEntity>()
                .Single(static each => each is { Available: true, IsPointing: true });
            var words = (UINode)((WorldCanvas)speaker.Node).Content.Find("GuideText/Text")!;
            // Texts get their size when they are drawn.
            LayoutBox.Refresh(((WorldCanvas)speaker.Node).Content);
            Hand.Wait(0.1f);
            // The first refresh came before the text was drawn and had its size. After the wait,
            // the layout is worked out once more, so that the rectangle below is the one on the
            // screen.
            LayoutBox.Refresh(((WorldCanvas)speaker.Node).Content);
            // Both rectangles are measured on the screen with the camera centred on the sign,
            // which is where a player would look at it.
            Assert.False(
                EntityUI.GetScreenRect(words).IntersectsWith(sign.BoardOnScreen),
                $"{item.Ctrl!.Info.ItemDef.Name} covers the sign."
            );
        }
    }

    [Theory]
    [InlineData(Condition.LandUnlock)]
    [InlineData(Condition.HaveHealedLand)]
    public void Cleared_fog_counts_at_once_and_while_the_player_is_on_Cloudrow(Condition asked)
    {
        EnterIslandAfter(static player =>
        {
            LateGame.PrepareIsland(player, 24);
            // More than enough strength, so that the area chosen below can be opened.
            player[CurrencyType.Power] = 9999;
        });
        // Takes the first task of the main road with this condition, so the test doesn't hang on a
        // fixed ID. If the table had none, the lookup would throw here.
        int task = GameEntry.ConfigTable.Tables.DTChapterMission.DataList.Find(row => row.ID_Ref?.TaskCondition?.Condition == asked)!.ID;
        MainTaskMgr.Instance.JumpTask((int)MapType.Merge, task, 0, taskCompleteCheck: false);
        // Looks for an area that is opened with strength and not sold. OfType drops the rows for
        // which FogMgr has no area.
        FogMgr.UnlockFogArea(
            GameEntry
                .ConfigTable.Tables.DTFogArea.DataList.Where(static row =>
                    row is { BuyProduct: null or 0, UnlockCondition: Condition.Power }
                )
                .Select(static row => FogMgr.Instance.GetFogArea(row.Id))
                .OfType<FogArea>()
                .First()
        );
        Hand.WaitFor("what the task asks for", static () => MainTaskMgr.Instance.GetTaskInfo(MapType.Merge)!.TaskCompleteCheck);
        Hand.GoTo(Map.Cloudrow);
        // On Cloudrow the task is measured anew, away from the island whose land it asks about.
        // The count must not fall back because of that.
        MainTaskMgr.VerifyTask(asked);
        Assert.True(MainTaskMgr.Instance.GetTaskInfo(MapType.Merge)!.TaskCompleteCheck);
    }

    [Fact]
    public void Go_shows_the_sign_before_the_next_cloud_of_Cloudrow()
    {
        EnterIslandAfter(static player => LateGame.PrepareIsland(player, 12));
        Hand.GoTo(Map.Cloudrow);
        Hand.CloseForms();
        GameTaskMgr.Instance.ShowFog("");
        Hand.WaitFor(
            "a hand",
            static () =>
                GameEntry.Entity.All.OfType<UIEntityGuideEntity>().Any(static each => each is { Available: true, IsPointing: true })
        );
        // A pointing hand alone could be at something else, so the sign of the next cloud has to
        // be in view as well.
        Assert.True(GameEntry.CameraManager.IsWellInView(FogMgr.Instance.NextOnCloudrow!.UIFogUnlockSignEntity!.Node.Position.ToVector2()));
    }

    [Fact]
    public void Go_points_past_what_a_bubble_or_a_cloud_hides()
    {
        EnterIslandAfter(static player => LateGame.PrepareIsland(player, 9));
        int task = GameEntry
            .ConfigTable.Tables.DTChapterMission.DataList.Find(static row => row.ID_Ref?.TaskCondition?.Condition == Condition.HarvestFrom)!
            .ID;
        MainTaskMgr.Instance.JumpTask((int)MapType.Merge, task, 0, taskCompleteCheck: false);
        // The place that "Go" chooses with nothing in the way. The bubble is then laid on it, and
        // the next "Go" has to choose another.
        var place = Pointed();
        BubbleMgr.Instance.CreateBubble(new CommonMap.BUBBLE { BubbleId = "before it" });
        BubbleEntity? bubble = null;
        Hand.WaitFor(
            "the bubble",
            () => (bubble = GameEntry.Entity.All.OfType<BubbleEntity>().FirstOrDefault(static each => each.Available)) != null
        );
        // It drifts away from where it came up.
        Hand.Wait(2);
        // The bubble is moved after its drift has ended; placed earlier, it would have left the
        // spot again.
        bubble!.SetLocalPos(place.ToVector3());
        Assert.NotEqual(place, Pointed());

        // Moves the bubble far off the island, so that the second half tests the cloud alone. The
        // free choice is then taken again as the new place to cover.
        bubble.SetLocalPos(new System.Numerics.Vector3(200, 200, 0));
        place = Pointed();
        FlyItemMgr.Instance.CreateFlyItem(new FLY_ITEM { FlyItemId = "before it", ConfigId = 830002 }, isInit: true, static () => { });
        Hand.WaitFor("the cloud", static () => FlyItemMgr.Instance.GetFlyItem("before it") != null);
        var cloud = FlyItemMgr.Instance.GetFlyItem("before it")!;
        // Shifted by the distance between its Middle and its shadow position, so that the middle
        // of the cloud, and not its origin, covers the place.
        cloud.Node.LocalPosition = (place - cloud.Middle + cloud.GetShadowPos()).ToVector3();
        Assert.NotEqual(place, Pointed());

        // Returns the position of the item nearest to the hand instead of that of the hand, which
        // may float beside it. The same item then gives exactly the same value, so two choices can
        // be compared directly.
        System.Numerics.Vector2 Pointed()
        {
            Hand.Tap("m_Bottom_MainTaskButton_Jump");
            UIEntityGuideEntity? hand = null;
            Hand.WaitFor(
                "a hand",
                () =>
                    (
                        hand = GameEntry
                            .Entity.All.OfType<UIEntityGuideEntity>()
                            .FirstOrDefault(static each => each.Available && each.IsPointing)
                    ) != null
            );
            return ItemMgr
                .Instance.ItemDic.Values.Select(static item => item.Entity!.Node.Position.ToVector2())
                .MinBy(each => System.Numerics.Vector2.Distance(each, hand!.Node.Position.ToVector2()));
        }
    }

    [Fact]
    public void Whoever_plays_past_midnight_finds_a_new_day_of_tasks_and_the_next_one_of_the_week_open()
    {
        const string newDay = "DailyTask.ShowTime";
        // The level that opens the tasks of the first week, so that both they and the daily tasks
        // are there. One day of the week is open at the start.
        EnterIslandAfter(static player => player.Data.Level = Levels.Of(GameFunctionType.SevenDaysTask));
        Assert.Single(SevenDaysTaskMgr.Instance.SevenDaysTaskDicts);
        ChannelListManager.Instance.JumpUIForm(UIFormId.DailyTaskForm);
        Hand.WaitFor("the tasks of the day", static () => GameEntry.UI.HasUIForm(UIFormId.DailyTaskForm));
        Assert.Equal(0, GameEntry.RedDot.GetValue(newDay));
        WallClock.Skip(TimeSpan.FromDays(1));
        // At midnight the open form has to close by itself, and the new tasks get their mark
        // because the player hasn't seen them.
        Hand.WaitFor(
            "the mark of a new day",
            static () => GameEntry.RedDot.GetValue(newDay) == 1 && !GameEntry.UI.HasUIForm(UIFormId.DailyTaskForm)
        );
        Hand.WaitFor("the second day", static () => SevenDaysTaskMgr.Instance.SevenDaysTaskDicts.Count == 2);
        ChannelListManager.Instance.JumpUIForm(UIFormId.DailyTaskForm);
        // Opening the form counts as looking, which takes the mark away.
        Hand.WaitFor("no mark any more", static () => GameEntry.RedDot.GetValue(newDay) == 0);

        ChannelListManager.Instance.JumpUIForm(UIFormId.SevenDaysTaskForm);
        Hand.WaitForNode("Day3");
        WallClock.Skip(TimeSpan.FromDays(1));
        // The button for the third day exists beforehand, but has no text among its children until
        // that day opens. Here it must change while the form stays open.
        Hand.WaitFor("the third day in the open form", static () => Hand.Find("Day3")?.Children.OfType<Text>().Any() == true);
        // With the two days skipped before, this makes eight since the start, so the week is over.
        WallClock.Skip(TimeSpan.FromDays(6));
        Hand.WaitFor(
            "the end of the week",
            static () => !SevenDaysTaskMgr.Instance.IsUnlocked && !GameEntry.UI.HasUIForm(UIFormId.SevenDaysTaskForm)
        );
        Assert.False(FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.SevenDaysTask));
        // Nor does anybody wait for the old midnight after the clock was set back.
        foreach (int days in (int[])[-1, 1])
        {
            // First a day back, then a day forward. Each time the refresh must be reckoned from
            // the clock as it is now, not from the midnight awaited before.
            WallClock.Skip(TimeSpan.FromDays(days));
            Hand.WaitFor(
                "the next midnight",
                static () => DailyTaskMgr.Instance.DailyTaskNextRefreshTimeStamp == TimeUtility.GetNextDayZeroTimeStamp()
            );
        }
    }

    /// <summary>
    /// The mark must outlive logins and go just when the form was opened, even though the first
    /// login of a new player shows none.
    /// </summary>
    [Fact]
    public void A_new_day_of_tasks_keeps_its_mark_over_logins_until_the_player_looks()
    {
        const string newDay = "DailyTask.ShowTime";
        EnterIslandAfter(static player => player.Data.Level = Levels.Of(GameFunctionType.DailyTask));
        Assert.Equal(0, GameEntry.RedDot.GetValue(newDay));
        // The day changes before the next login, so the mark has to come from comparing days on
        // entry. The second login on the same day must not remove it.
        WallClock.Skip(TimeSpan.FromDays(1));
        EnterIsland();
        Assert.Equal(1, GameEntry.RedDot.GetValue(newDay));
        EnterIsland();
        Assert.Equal(1, GameEntry.RedDot.GetValue(newDay));
        ChannelListManager.Instance.JumpUIForm(UIFormId.DailyTaskForm);
        Hand.WaitForNode(nameof(UIFormId.DailyTaskForm));
        EnterIsland();
        Assert.Equal(0, GameEntry.RedDot.GetValue(newDay));
    }

    [Fact]
    public void A_day_is_worked_through_in_its_form()
    {
        EnterIslandAfter(static player =>
        {
            // The deeds come after the level, as they have to count for tasks that are open at it.
            player.Data.Level = Levels.Of(GameFunctionType.DailyTask);
            player.ReportDeed(Condition.DayLogin);
            player.ReportDeed(Condition.Match, ThingId.Shell, 200);
            // One more, and there is enough for a chest.
            foreach (var task in player.Get<DailyTasksData>().Tasks.Where(static task => task.TaskId > 250101).Take(5))
            {
                // Five are claimed here. With the one that is tapped later, ClaimedCount becomes
                // six, which opens the chest.
                task.IsClaimed = true;
            }

            // Marks the achievements 1 to 4 as paid. This is where the count of four further down
            // comes from.
            player.Get<AchievementsData>().ClaimedTasks.AddRange(Enumerable.Range(1, 4));
        });
        int diamonds = UserDataManager.Instance.GetDiamond();
        GameEntry.UI.OpenUIForm(UIFormId.DailyTaskForm);
        Hand.Wait(1);
        // What is ready is also taken by a tap on it.
        Assert.True(Hand.TryTap(((UINode)Hand.WaitForNode("BtnReceive").Parent!).GetInChildren<LinearBox>()!.GetInChildren<Button>()!));
        Hand.WaitFor("the reward", static () => GameEntry.UI.HasUIForm(UIFormId.RewardInfoForm));
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        Hand.Wait(1);
        // The task pays two diamonds. The variable keeps the old amount here; it is raised at the
        // chest below.
        Assert.Equal((6, diamonds + 2), (DailyTaskMgr.Instance.ClaimedCount, UserDataManager.Instance.GetDiamond()));
        Hand.Tap("BtnExtraReward");
        Hand.WaitFor("what is in the chest", static () => GameEntry.UI.HasUIForm(UIFormId.RewardInfoForm));
        // The sum is counted from the start, and the assignment makes it the new base. With 100 at
        // first, there are 102 after the task and 106 after the chest, so the chest itself pays
        // four.
        Assert.Equal((true, diamonds += 6), (DailyTaskMgr.Instance.IsExtraRewardReceived, UserDataManager.Instance.GetDiamond()));
        Assert.Equal(0, GameEntry.RedDot.GetValue("DailyTask.dailytask"));
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);

        // Its other page pays for ever.
        ActOnServer(static player => player.ReportDeed(Condition.Match5, ThingId.Shell, 60));
        // The form is opened anew with 3, which brings up its other page.
        GameEntry.UI.CloseUIForm(UIFormId.DailyTaskForm);
        Hand.Wait(1);
        GameEntry.UI.OpenUIForm(UIFormId.DailyTaskForm, 3);
        Hand.Wait(1);
        // It stays below the finger until all that is due was taken, and then, too.
        string[] rows = Rows();
        // Starts with the four that were paid before entering and goes up with each tap, to be
        // compared with the manager's count.
        int claimed = 4;
        // It is the first row each time: while something is due there, its button is active. The
        // loop ends when the button is hidden or missing. Waiting for the new count keeps a second
        // tap from hitting before the row has changed.
        while (Cells()[0].Find("BtnReceive") is UINode { ActiveSelf: true } button)
        {
            Hand.TapAt(Hand.ScreenPointOf(button));
            claimed++;
            Hand.WaitFor("what it pays", () => AchievementMgr.Instance.CurrentCompletedAchievementTaskCount == claimed);
        }

        // Without this, the test would also pass if the button had not been there even once.
        Assert.True(claimed > 4);
        // Payment must neither sort the rows anew nor remove them.
        Assert.Equal(rows, Rows());
        Assert.True(UserDataManager.Instance.GetDiamond() > diamonds);
        Hand.Tap("Chest1");
        Hand.WaitFor("what so many pay", static () => AchievementMgr.Instance.CurrentReceivedExtraRewardIndexLists is [1]);
        Assert.Empty(Errors);

        // Cells are kept by their index, so they are sorted by key to get them from top to bottom.
        UINode[] Cells() =>
            [
                .. Hand.WaitForNode(nameof(DailyTaskForm))
                    .GetInChildren<ListView>()!
                    .Cells.OrderBy(static cell => cell.Key)
                    .Select(static cell => cell.Value),
            ];
        string[] Rows() => [.. Cells().Select(static cell => cell.GetInChildren<Text>()!.Value)];
    }

    [Fact]
    public void Quick_hands_take_what_they_saw()
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = Levels.Of(GameFunctionType.DailyTask);
            player.ReportDeed(Condition.DayLogin);
            foreach (
                var task in player
                    .Get<DailyTasksData>()
                    .Tasks.Where(static task => !TaskRules.IsState(Tasks.RowOf(task.TaskId)!.TaskCondition!.Condition))
                    .Take(4)
            )
            {
                // Counts can be set just for tasks that count deeds. Those that ask for a state
                // are measured from the player, so they were filtered out above.
                task.Count = Tasks.GoalOf(task.TaskId);
            }
        });
        GameEntry.UI.OpenUIForm(UIFormId.DailyTaskForm);
        Hand.Wait(1);
        // Both the tasks and the places of their buttons are noted before the first tap. From then
        // on, the test taps where the player saw them and doesn't look again.
        int[] seen = [.. ConfigDataManager.Instance.DailyTaskList.Take(4)];
        System.Numerics.Vector2[] places =
        [
            .. Hand.WaitForNode(nameof(DailyTaskForm))
                .GetInChildren<ListView>()!
                .Cells.OrderBy(static cell => cell.Key)
                .Take(4)
                .Select(static cell => Hand.ScreenPointOf((UINode)cell.Value.Find("BtnReceive")!)),
        ];
        // Three of the four are taken, half a second apart, while the list would have reason to
        // close up after each payment. The last place is kept for the tap after the rest.
        foreach (var place in places.SkipLast(1))
        {
            Hand.TapAt(place);
            Hand.Wait(0.5f);
        }

        WaitForAnswers();
        // What was claimed leaves the dictionary. If a row had slid under the finger, another task
        // than the fourth would be left, or more than one.
        Assert.Equal([seen[3]], seen.Where(DailyTaskMgr.Instance.DayTaskDicts.ContainsKey));
        // However long they rest, the next one waits where it was.
        Hand.Wait(6);
        Hand.TapAt(places[^1]);
        // Three quick ones and this one make four.
        Hand.WaitFor("what it brings", static () => DailyTaskMgr.Instance.ClaimedCount == 4);
        Assert.Empty(Errors);
    }

    [Theory]
    [InlineData(UIFormId.DailyTaskForm, 0)]
    [InlineData(UIFormId.DailyTaskForm, 3)]
    [InlineData(UIFormId.SevenDaysTaskForm, 0)]
    [InlineData(UIFormId.CourseForm, 0)]
    public void An_open_page_knows_what_was_claimed_as_the_connection_broke(UIFormId form, int page)
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = Levels.Of(GameFunctionType.SevenDaysTask);
            // What the new level makes due has to run before the deed is reported, so that the
            // tasks it brings can count the merges.
            Vantry.Server.Feature.RunDueEvents(player);
            player.ReportDeed(Condition.Match, ThingId.Shell, 200);
        });
        // The connection must go through the proxy before the page opens, for it is the proxy that
        // later holds back the answer.
        using var proxy = ConnectThroughProxy();
        Open();
        string before = Page();
        // The claim is sent, but its answer doesn't arrive. The page can learn of it just through
        // what comes after the connection is back.
        LoseAnswer(
            proxy,
            () =>
            {
                Hand.Tap("BtnReceive");
                Hand.Wait(0.5f);
            }
        );
        WaitForAnswers();
        Hand.Wait(3);
        string now = Page();
        // The page has to change while it stays open. The comparison further down then shows that
        // it changed to the right thing, by holding it against a page opened afresh.
        Assert.NotEqual(before, now);
        GameEntry.UI.CloseUIForm(form);
        Hand.Wait(1);
        Open();
        Assert.Equal(Page(), now);

        string Page() => FormText.WithAllRows(Hand.WaitForNode($"{form}"));

        void Open()
        {
            GameEntry.UI.OpenUIForm(form, page);
            Hand.WaitForNode($"{form}");
            Hand.Wait(1);
            // The course opens on some page of several, so it is turned to the last one each time.
            // For the other forms the condition is false at once.
            while (form == UIFormId.CourseForm && Hand.Find("BtnPageRight") is { Active: true })
            {
                Hand.Tap("BtnPageRight");
                Hand.Wait(0.3f);
            }
        }
    }

    [Fact]
    public void Each_stop_of_the_growth_path_has_its_present()
    {
        EnterIslandAfter(static player => player.Data.Level = 19);
        var path = GrowthPathMgr.Instance;
        ChannelListManager.Instance.JumpUIForm(UIFormId.GrowthPathForm);
        Hand.WaitForNode(nameof(GrowthPathForm));
        // The stops are sorted by SortID, as they stand along the path. The list of the manager
        // may be in another order, and both the first and the last one are needed below.
        int[] reached =
        [
            .. path
                .GROW_Info_List.Where(GrowthPathMgr.IsReached)
                .Select(static info => info.UnlockId)
                .OrderBy(static id => World.Tables.DTGrowthPath[id].SortID),
        ];
        int waiting = reached.Length;
        // The part with the finger held down uses the second stop too, and there must be several
        // presents to take one after the other.
        Assert.True(waiting > 2);
        foreach (int stop in reached)
        {
            Hand.Tap($"Stop{stop}");
            Hand.Wait(1);
            // The first present is taken by a tap on the gift itself, the others with the button,
            // so both ways are tried.
            Hand.Tap(stop == reached[0] ? "GiftTap" : "BtnGetGift");
            // The page stays.
            Hand.WaitForNode(Texts.Get(World.Tables.DTGrowthPath[stop].FunctionName));
        }

        // A present that was taken has the status 1. When their count equals the number of stops
        // reached, no tap was lost.
        Hand.WaitFor("the last one", () => path.GROW_Info_List.Count(static info => info.RewardStatus == 1) == waiting);
        // Finds the stop for level 20, one above the player's 19. It is opened while its present
        // can't be taken yet.
        Hand.Tap(
            $"Stop{path.GROW_Info_List.Find(static info => World.Tables.DTGrowthPath[info.UnlockId] is { UnlockConditions: Condition.Level, Count: 20 })!.UnlockId}"
        );
        Hand.Wait(1);
        // The form is open when the player gets there.
        ActOnServer(static player => player.Give((int)CurrencyType.Exp, World.Tables.DTPlayerLevel[19].Exp, new CommonMap.RESOURCE()));
        // The level came while this page was open. The button has to work without turning the page
        // or opening the form again.
        Hand.Tap("BtnGetGift");
        Hand.WaitFor("one more", () => path.GROW_Info_List.Count(static info => info.RewardStatus == 1) == waiting + 1);
        // It is closed while a page turns.
        Hand.Tap($"Stop{reached[^1]}");
        // Twelve frames are too few for the page to finish turning, so the form is closed in the
        // middle of it.
        RunFrames(12);
        GameEntry.UI.CloseUIForm(UIFormId.GrowthPathForm);
        ChannelListManager.Instance.JumpUIForm(UIFormId.GrowthPathForm);
        Hand.WaitForNode(nameof(GrowthPathForm));
        // The animation that was cut off must not leave the reward faint when the form opens
        // again.
        Assert.Equal(1, Hand.WaitForNode("m_RewardItem").Alpha);
        // The way can be pulled and turned to all stops.
        var first = Hand.WaitForNode($"Stop{reached[0]}");
        Hand.Wait(1);
        Assert.True(Hand.IsTappable(first));
        // The finger is on the next stop while the page of the first one turns.
        Hand.Tap(first.Name);
        var next = Hand.ScreenPointOf(Hand.WaitForNode($"Stop{reached[1]}"));
        // Start and end are the same point, so this is a finger put down without moving. It stays
        // there while the page turns, and the release afterwards must still count as a tap on the
        // second stop.
        Hand.DragAndHold(next, next);
        Hand.Wait(0.5f);
        Input.Release(0, next);
        Hand.WaitForNode(Texts.Get(World.Tables.DTGrowthPath[reached[1]].FunctionName));
        Hand.Wait(1);
        // The node is looked up again, since the page has changed since it was found.
        first = Hand.WaitForNode(first.Name);
        var place = Hand.ScreenPointOf(first);
        Hand.Drag(place, place - new Vector2(150, 0));
        Hand.Wait(1);
        // The path must have followed the finger by more than 100 of the 150 pixels it was pulled.
        Assert.True(Hand.ScreenPointOf(first).X < place.X - 100);
        Hand.TurnWheel(-50);
        Hand.Wait(1);
        // The last stop is the one with the highest SortID, whether reached or not. The wheel must
        // have brought it to where it can be tapped.
        int last = path.GROW_Info_List.Select(static info => info.UnlockId).MaxBy(static id => World.Tables.DTGrowthPath[id].SortID);
        Assert.True(Hand.IsTappable(Hand.WaitForNode($"Stop{last}")));
        Assert.Empty(Errors);
    }

    [Fact]
    public void The_game_measures_what_tasks_ask_for_as_its_server_does()
    {
        EnterIslandAfter(static player => LateGame.PrepareStreet(player, 2));
        var tasks = GameEntry.ConfigTable.Tables.DTTaskDef.DataList.Select(static row => row.TaskCondition!);
        // One entry for each condition that describes a state and can be counted. It is taken from
        // a task in the table where there is one, so that its parameters are real; otherwise a
        // plain one with a goal of 1 is made.
        ConditionParam[] states =
        [
            .. Enum.GetValues<Condition>()
                .Where(static kind => TaskRules.IsState(kind) && TaskRules.CanCount(kind))
                .Select(kind => tasks.FirstOrDefault(asked => asked.Condition == kind) ?? new ConditionParam(kind, 0, Categories.None, 1)),
        ];
        Dictionary<Condition, int> measured = [];
        Dictionary<Condition, int> known = [];
        foreach (var asked in states)
        {
            // Add throws if the same condition is reported twice. One that isn't reported at all
            // is missing from the dictionary, so the comparison at the end fails.
            GameTaskMgr.Instance.VerifyTask(asked, (_, count) => measured.Add(asked.Condition, count));
        }

        // The server measures the same player with the same parameters, so a difference comes from
        // how the two sides count.
        ActOnServer(player => known = states.ToDictionary(static asked => asked.Condition, asked => Conditions.Measure(player, asked)));
        Assert.Equal(known, measured);
    }

    [Fact]
    public void The_first_week_the_goals_and_the_growth_path_pay_in_their_forms()
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = Levels.Of(GameFunctionType.SevenDaysTask);
            player.ReportDeed(Condition.Match, ThingId.Shell, 1);
            // Tasks that aren't done are marked as claimed, so that just the finished ones have
            // something to pay. The merge must be reported before, as IsDone depends on it.
            foreach (var task in player.Get<FirstWeekData>().Tasks.Where(task => !Tasks.IsDone(player, task)))
            {
                task.IsClaimed = true;
            }

            // Exactly as many points as the first chest asks for, so the first is due and the
            // second is not.
            player[CurrencyType.GoalPlanPoints1] = World.Tables.DTGoalPlanType[1].ProgressReward[0].Num;
        });
        // Each entry brings its form, the button that pays there and how to tell that it has paid.
        // Both go through the same steps.
        foreach (
            var (form, button, isPaid) in new (UIFormId, string, Func<bool>)[]
            {
                (UIFormId.SevenDaysTaskForm, "BtnReceive", static () => SevenDaysTaskMgr.Instance.FinishTaskCount > 0),
                (
                    UIFormId.GrowthPathForm,
                    "BtnGetGift",
                    static () => GrowthPathMgr.Instance.GROW_Info_List.Exists(static info => info.RewardStatus == 1)
                ),
            }
        )
        {
            ChannelListManager.Instance.JumpUIForm(form);
            Hand.WaitFor($"{form}", () => GameEntry.UI.HasUIForm(form));
            Hand.Wait(1);
            Hand.Tap(button);
            Hand.WaitFor($"what {form} pays", isPaid);
            Hand.WaitForNode("RewardInfoForm");
            GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
            Hand.Wait(0.5f);
            GameEntry.UI.CloseUIForm(form);
        }

        // Chests for so many.
        ChannelListManager.Instance.JumpUIForm(UIFormId.SevenDaysTaskForm);
        Hand.Tap("Chest1");
        // The chests of the week are recorded by numbers from 1, those of the goals below by an
        // index from 0. So "Chest1" gives [1] here and [0] there.
        Hand.WaitFor("what so many tasks pay", static () => SevenDaysTaskMgr.Instance.ProcessIds is [1]);
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        ChannelListManager.Instance.JumpUIForm(UIFormId.GoalPlanTaskForm);
        Assert.Equal(1, GameEntry.RedDot.GetValue("GoalPlan.1.progress"));
        Hand.Tap("Chest1");
        Hand.WaitFor("what so many points pay", static () => GoalPlanTaskMgr.Instance.GetGoalInfo(0)!.GetRewards is [0]);
        // The mark goes with the chest, as there are not enough points for a second one yet.
        Assert.Equal(0, GameEntry.RedDot.GetValue("GoalPlan.1.progress"));
        Hand.WaitForNode("BtnJumpGo");
        // The open page knows what came while the connection was lost.
        GameEntry.WebSocket.ChangeConnected(false);
        // The points rise on the server while the client is cut off, so no message can tell the
        // page of them. They are just enough for the second chest.
        ActOnServer(static player => player[CurrencyType.GoalPlanPoints1] = World.Tables.DTGoalPlanType[1].ProgressReward[1].Num);
        GameEntry.WebSocket.OnConnected();
        Hand.Wait(2);
        // The tap works only if the page has fetched the new points after the connection came
        // back, without being opened again.
        Hand.Tap("Chest2");
        Hand.WaitFor("the next chest", static () => GoalPlanTaskMgr.Instance.GetGoalInfo(0)!.GetRewards is [0, 1]);
        // On the plinth stands what can still be won.
        Assert.Equal(World.Tables.DTGoalPlanType[1].GrandPrizeShow, Prize());
        WallClock.Skip(TimeSpan.FromDays(8));
        // After eight days the great prize is over, and the page shows diamonds instead while it
        // stays open.
        Hand.WaitFor("the usual prize", static () => Prize() == (int)CurrencyType.Diamond);
        Assert.Empty(Errors);

        // Null when the form or its item isn't there, which the comparisons then take as a wrong
        // prize and not as an error.
        static int? Prize() => Hand.Find(nameof(GoalPlanTaskForm))?.GetInChildren<UIEntityItem>()?.ConfigId;
    }

    [Fact]
    public void The_page_of_long_term_goals_opens_at_its_top()
    {
        EnterIslandAfter(static player => LateGame.PrepareIsland(player, 30));
        Hand.CloseForms();
        // Higher than they are, so that they can be scrolled.
        OpenList().CellSize = new System.Numerics.Vector2(0, 400);
        Close();
        // The list is scrolled by 100 and closed that way. The next opening has to start at 0 and
        // not where the player left it.
        var list = OpenList();
        list.Offset = 100;
        Close();
        Assert.Equal(0, OpenList().Offset);

        // Returns the list after a second, when the form has had time to set its place. An offset
        // read at once could still be changed by the opening.
        ListView OpenList()
        {
            GameEntry.UI.OpenUIForm(UIFormId.GoalPlanTaskForm);
            Hand.Wait(1);
            return Hand.WaitForNode(nameof(GoalPlanTaskForm)).GetInChildren<ListView>()!;
        }

        void Close()
        {
            GameEntry.UI.CloseUIForm(UIFormId.GoalPlanTaskForm);
            Hand.Wait(1);
        }
    }
}
