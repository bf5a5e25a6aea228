/*
 * Checks the tasks of the chapters, of the day, of the first week, of goals and of growing up, and
 * the achievements. ReportDeed is the way in: it tells the server what the player did, and the
 * info requests then show the counts. Most tests skip the playing and write a finished task into
 * the player's data, claim it and look at the task that follows, for which After and PaysOnce are
 * the helpers. A request that isn't allowed throws Refused. The order matters, since claiming
 * creates the next task and fixes what it starts with.
 */
using GameExpand;
using Google.Protobuf;
using MergeItem;
using Vantry.Config;
using Vantry.Server;
using COORD = CommonMap.COORD;
using RESOURCE = CommonMap.RESOURCE;

namespace Vantry.Tests.Server;

/// <summary>What players do counts for their tasks, and each reward is paid once.</summary>
public sealed class TasksTest() : PlayerTest(99)
{
    private const int c_Journey = 251199;
    private const int c_Day = 251348;
    private const int c_Home = 250004;

    [Fact]
    public void The_main_road_goes_on_from_task_to_task()
    {
        var first = Ask<S_CHAPTER_INFO>(new C_CHAPTER_INFO()).MergeChapterTaskInfo;
        Assert.Equal((250001, false, 0), (first.TaskId, first.Check, first.Completed));
        // Nothing has been merged yet, so there is nothing to claim.
        Assert.Throws<Refused>(() => Ask<S_GET_CHAPTER_REWARD>(new C_GET_CHAPTER_REWARD { MapId = 1 }));

        m_Player.ReportDeed(Condition.Match, 210101, 2);
        m_Player.ReportDeed(Condition.Match, 210201);
        // Two reports leave a single package among the pushes, and it holds the sum: 2 + 1 = 3.
        var counted = Assert.Single(m_Player.Pushes.OfType<S_TASK_COMPLETED_COUNT_PACKAGE>()).List.Single(static each => each.Type == 1);
        Assert.Equal((250001, 3), (counted.TaskId, counted.Count));

        var reply = Ask<S_GET_CHAPTER_REWARD>(new C_GET_CHAPTER_REWARD { MapId = 1 });
        Assert.NotEqual(0, reply.Resource.CalculateSize());
        Assert.Equal((250002, 0), (reply.TaskId, reply.NextTaskCompleted));
        // The next task only counts eggs of one kind, and no merges from before.
        m_Player.ReportDeed(Condition.Match, ThingId.AcornbyEgg);
        Assert.False(Ask<S_CHAPTER_INFO>(new C_CHAPTER_INFO()).MergeChapterTaskInfo.Check);
        m_Player.ReportDeed(Condition.Match, ThingId.PetalpipEgg);
        // The pattern gives the reply a name within the expression, so one claim provides both
        // numbers. A second request would claim the next task.
        Assert.Equal(
            (250007, 0),
            Ask<S_GET_CHAPTER_REWARD>(new C_GET_CHAPTER_REWARD { MapId = 1 }) is var next ? (next.TaskId, next.NextTaskCompleted) : default
        );
        // What the player has reached counts for a task about it.
        Assert.Equal(99, After(250038).NextTaskCompleted);
    }

    [Theory]
    [InlineData(4, 0)]
    [InlineData(7, 1)]
    [InlineData(9, 1)]
    [InlineData(10, 2)]
    public void Five_at_once_are_five_whatever_comes_of_the_rest(int things, int fives)
    {
        m_Player.Get<ChapterTasksData>().Island = new TaskData { TaskId = 250105 };
        // The merge is reported as not being one of five, and still each full five counts: 4 gives
        // none, 7 and 9 give one, and 10 gives two.
        Merging.ReportMerge(m_Player, 210101, things, isMerge5: false);
        Assert.Equal(fives, m_Player.Get<ChapterTasksData>().Island.Count);
    }

    /// <param name="pine">A grove, or the festive pine that is made from groves.</param>
    [Theory]
    [InlineData(210705)]
    [InlineData(210706)]
    public void What_was_just_made_neednt_be_made_again(int pine)
    {
        const int task = 250045;
        // Tasks form a chain through NextTask. To receive a certain task, the one that leads to it
        // is made the current one, with its goal reached, and claimed.
        int before = World.Tables.DTChapterMission.DataList.First(static row => row.NextTask == task).ID;
        m_Player.Get<ChapterTasksData>().Island = new TaskData { TaskId = before, Count = Tasks.GoalOf(before) };
        // Looks for a tile that is healed, with no healing points left to pay, and has nothing
        // standing on it.
        var land = m_Player.Data.Tiles.First(tile =>
            tile.HealingPoint is null or 0 && m_Player.Island.ItemAt(tile.X!.Value, tile.Y!.Value) == null
        );
        m_Player.Island.Create(pine, new COORD { X = land.X!.Value, Y = land.Y!.Value });
        var reply = Ask<S_GET_CHAPTER_REWARD>(new C_GET_CHAPTER_REWARD { MapId = 1 });
        // The new task starts with 1. A pine made from groves counts as well as a grove, since a
        // grove was needed for it.
        Assert.Equal((task, 1), (reply.TaskId, reply.NextTaskCompleted));
    }

    [Fact]
    public void What_works_in_a_machine_neednt_be_made_again()
    {
        // The thing isn't on the island but in a machine, where a search of the island's items
        // alone would miss it.
        m_Player.Get<MachinesData>().Masters["picker"] = new CommonMap.ITEM { ConfigId = 210109 };
        Assert.Equal(1, After(250091).NextTaskCompleted);
    }

    /// <param name="thing">A tin or a coin. Both are gone after the tap.</param>
    [Theory]
    [InlineData(230101, 1)]
    [InlineData(200101, 0)]
    public void What_gives_things_counts_as_tapped(int thing, int taps)
    {
        m_Player.Get<ChapterTasksData>().Island = new TaskData { TaskId = 250012 };
        var land = m_Player.Data.Tiles.First(tile =>
            tile.HealingPoint is null or 0 && m_Player.Island.ItemAt(tile.X!.Value, tile.Y!.Value) == null
        );
        m_Player.Island.Create(thing, new COORD { X = land.X!.Value, Y = land.Y!.Value });
        // The deleted ids show that the thing has gone with the tap. The count below must
        // therefore not depend on finding it on the island afterwards.
        Assert.NotEmpty(
            Ask<S_ITEM_CLICK_GENERATE>(new C_ITEM_CLICK_GENERATE { X = land.X!.Value, Y = land.Y!.Value }).Resource.DeleteItemIds
        );
        Assert.Equal(taps, m_Player.Get<ChapterTasksData>().Island.Count);
    }

    [Fact]
    public void What_was_bought_counts_for_the_next_task_about_buying_unless_it_asks_for_something_else()
    {
        const int twoThings = 251196;
        const int beforeTwoEggs = 250004;
        m_Player.ReportDeed(Condition.Buy, 220901, 5);
        // Five were bought earlier, but the task starts with 2, which is all it asks for.
        Assert.Equal(2, After(twoThings).NextTaskCompleted);
        // A claimed task makes the next request for the chapter move on by itself, without a
        // claim. The task that follows wants eggs, so the five other things don't help it.
        m_Player.Get<ChapterTasksData>().Island = new TaskData { TaskId = beforeTwoEggs, IsClaimed = true };
        Assert.Equal(
            (250006, 0),
            Ask<S_CHAPTER_INFO>(new C_CHAPTER_INFO()).MergeChapterTaskInfo is var next ? (next.TaskId, next.Completed) : default
        );
    }

    /// <summary>A journey that has just ended, and the day's tasks, of which there may be none left today.</summary>
    [Theory]
    [InlineData(Condition.Travel, c_Journey)]
    [InlineData(Condition.FinishDailyMission, c_Day)]
    public void What_comes_seldom_counts_for_the_next_task_about_it(Condition kind, int task)
    {
        // The deed is reported before the task exists, in exactly the amount that it will ask for.
        m_Player.ReportDeed(kind, 101, Tasks.GoalOf(task));
        Assert.Equal(Tasks.GoalOf(task), After(task).NextTaskCompleted);
        // It counts for one task only.
        Ask<S_GET_CHAPTER_REWARD>(new C_GET_CHAPTER_REWARD { MapId = 1 });
        // The same task is given once more and starts with 0, because the first one has used up
        // the deed.
        Assert.Equal(0, After(task).NextTaskCompleted);
    }

    /// <param name="house">An elf home, or a coin box, which can be built at any time.</param>
    [Theory]
    [InlineData(ThingId.ElfHouse, 1)]
    [InlineData(220201, 0)]
    public void An_elf_home_that_was_just_built_neednt_be_built_again(int house, int built)
    {
        // Built before the task is given. The coin box counts for nothing, since the player can
        // build another whenever it is asked for.
        m_Player.ReportDeed(Condition.Build, house);
        Assert.Equal(built, After(c_Home).NextTaskCompleted);
    }

    [Fact]
    public void Who_is_asked_to_travel_finds_elves_who_can_go()
    {
        // The elf has to be of a kind that may travel, or waking it wouldn't help with the task.
        var row = World.Tables.DTElfConfig.DataList.First(static row => row is { Level: 1, TravelUnenable: false });
        m_Player.Give(row.ID, 3, new RESOURCE());
        // All elves are put to bed first, so any that have strength afterwards got it with the new
        // task.
        foreach (var elf in m_Player.Data.Elfs)
        {
            ElfHomes.SendToBed(m_Player, elf, new RESOURCE());
        }

        var told = After(c_Journey).Resource;
        Assert.Equal(2, m_Player.Data.Elfs.Count(static elf => elf.Capacity > 0));
        // The reply has to name the two elves that were woken, since the client learns of the
        // change from it.
        Assert.Equal(2, told.ChangeElfs.Count);
    }

    // Claims the task before this one, and returns the answer with the next task.
    private S_GET_CHAPTER_REWARD After(int task)
    {
        // First throws if no task leads to the one wanted, so this works only for tasks on the
        // chapters' road.
        int before = World.Tables.DTChapterMission.DataList.First(row => row.NextTask == task).ID;
        // The count is higher than any goal, so the claim can't fail for want of progress.
        m_Player.Get<ChapterTasksData>().Island = new TaskData { TaskId = before, Count = int.MaxValue };
        return Ask<S_GET_CHAPTER_REWARD>(new C_GET_CHAPTER_REWARD { MapId = 1 });
    }

    [Theory]
    [InlineData(250038, 11)]
    [InlineData(250047, 16)]
    [InlineData(251598, 20)]
    public void Who_waits_for_a_level_or_for_fog_has_errands_until_it_comes(int milestone, int level)
    {
        // The milestone can't be reached at this level, so claiming the task before it must lead
        // to something else first.
        int before = World.Tables.DTChapterMission.DataList.First(row => row.NextTask == milestone).ID;
        m_Player.Data.Level = level;
        m_Player.Data.OpenFogAreas.AddRange([1, 2, 3, 4, 5, 7, 9, 11]);
        m_Player.Get<ChapterTasksData>().Island = new TaskData { TaskId = before, Count = Tasks.GoalOf(before) };
        int first = Finish();
        int second = Finish();
        // Errands aren't rows of the chapters' table, which is how they are told from tasks of the
        // road. Two in a row must differ.
        Assert.All([first, second], static id => Assert.DoesNotContain(World.Tables.DTChapterMission.DataList, row => row.ID == id));
        Assert.NotEqual(first, second);
        // Two levels more and enough power meet what the milestone waits for. For the first case
        // this means level 13 instead of 11. Finishing the second errand then leads back to the
        // road.
        m_Player.Data.Level += 2;
        m_Player[CurrencyType.Power] = 7000;
        Assert.Equal(milestone, Finish());

        // Fills the current task up to its goal, claims it and returns the id of the one that
        // follows. The first call finishes the task before the milestone, the second and third
        // finish the errands.
        int Finish()
        {
            var task = m_Player.Get<ChapterTasksData>().Island;
            task.Count = Tasks.GoalOf(task.TaskId);
            return Ask<S_GET_CHAPTER_REWARD>(new C_GET_CHAPTER_REWARD { MapId = 1 }).TaskId;
        }
    }

    [Fact]
    public void Who_is_asked_to_make_something_has_most_of_what_it_takes()
    {
        var tables = World.Tables;
        m_Player.Data.Level = 98;
        foreach (
            var row in tables.DTChapterMission.DataList.Where(static row =>
                Tasks.RowOf(row.NextTask)?.TaskCondition is { Condition: Condition.Create }
            )
        )
        {
            // Emptied for each task, so that things given for an earlier one can't make this one
            // pass.
            ClearIsland();
            m_Player.Get<ChapterTasksData>().Island = new TaskData { TaskId = row.ID, Count = int.MaxValue };
            // Passes over tasks that this player can't do, and those that aren't done by a count
            // alone, since they couldn't be claimed here.
            if (!Tasks.CanDo(m_Player, row.ID) || !Tasks.IsDone(m_Player, m_Player.Get<ChapterTasksData>().Island))
            {
                continue;
            }

            Assert.Equal(row.NextTask, Ask<S_GET_CHAPTER_REWARD>(new C_GET_CHAPTER_REWARD { MapId = 1 }).TaskId);
            int asked = Tasks.RowOf(row.NextTask)!.TaskCondition!.A ?? 0;
            // Finds the thing that becomes the wanted one when it is merged. It is 0 if there is
            // none, and then there is nothing to check.
            int part = tables.DTItemDef.DataList.Find(each => each.CombosObj1 == asked)?.ID ?? 0;
            // ItemConfigId is compared too, because a thing can be held in another one, as a house
            // is in its building site.
            Assert.True(
                part == 0 || m_Player.Island.Items.Count(item => item.ConfigId == part || item.ItemConfigId == part) >= 2,
                $"{row.NextTask} lacks {part}"
            );
        }
    }

    [Theory]
    [InlineData(251237)]
    [InlineData(251202)]
    public void Who_is_asked_to_open_a_box_has_one(int task)
    {
        // On an empty island the box can only have come with the task.
        ClearIsland();
        Assert.Equal(task, After(task).TaskId);
        Assert.Contains(m_Player.Island.Items, static item => World.ItemDefOf(item.ConfigId).Categories.Contains(Categories.TreasureChest));
    }

    [Fact]
    public void Who_has_an_errand_with_eggs_has_three_alike()
    {
        const int hatch = 251912;
        m_Player.Data.Level = 13;
        ClearIsland();
        m_Player.Get<ChapterTasksData>().Island = new TaskData
        {
            TaskId = hatch - 1,
            RowId = 251597,
            Count = Tasks.GoalOf(hatch - 1),
        };
        // The task before is an errand as well, with its count at the goal, and the claim has to
        // lead from it to the one about hatching.
        Assert.Equal(hatch, Ask<S_GET_CHAPTER_REWARD>(new C_GET_CHAPTER_REWARD { MapId = 1 }).TaskId);
        // Three eggs of one kind are needed, because eggs of different kinds can't be merged with
        // each other.
        Assert.True(m_Player.Island.Items.Count(static item => item.ConfigId == ThingId.PetalpipEgg) >= 3);
    }

    [Fact]
    public void Who_is_asked_for_the_first_present_has_one()
    {
        ClearIsland();
        Assert.Equal(Condition.Gift, Tasks.RowOf(After(250020).TaskId)!.TaskCondition!.Condition);
        // The list pattern needs a first value above 0, so things with an empty list don't pass as
        // presents.
        Assert.Contains(m_Player.Island.Items, static item => World.ItemDefOf(item.ConfigId).FavorPoint is [> 0, ..]);
    }

    [Fact]
    public void Who_cant_be_closer_to_any_elf_has_given_enough()
    {
        const int present = 250020;
        const int twentyForPass = 370123;
        m_Player.Give(World.Tables.DTElfConfig.DataList.First(static row => row.Level == 1).ID, 1, new RESOURCE());
        Assert.Equal(0, After(present).NextTaskCompleted);
        // The keys are copied before the loop, because a change to the map while it is being
        // enumerated would throw.
        foreach (int chain in m_Player.Get<ElvesData>().Species.Keys.ToArray())
        {
            // Checked before each species is filled up, so the task must stay open as long as a
            // single one can still become closer.
            Assert.False(Ask<S_CHAPTER_INFO>(new C_CHAPTER_INFO()).MergeChapterTaskInfo.Check);
            // Half of the largest int goes beyond any step of friendship and leaves room for the
            // points that are already there.
            ElfFriends.AddFavor(m_Player, chain, int.MaxValue / 2);
        }

        // The task is done now although no present was given. A task of this kind could otherwise
        // never be finished and would block the road.
        Assert.True(Ask<S_CHAPTER_INFO>(new C_CHAPTER_INFO()).MergeChapterTaskInfo.Check);
        Assert.NotEqual(present, Ask<S_GET_CHAPTER_REWARD>(new C_GET_CHAPTER_REWARD { MapId = 1 }).TaskId);
        Assert.Equal(1, After(present).NextTaskCompleted);
        // The same holds for a task outside the road, even with a count of 0.
        Assert.True(Tasks.IsDone(m_Player, new TaskData { TaskId = twentyForPass }));
    }

    [Fact]
    public void Who_cleared_land_before_it_was_asked_for_neednt_wait_for_more()
    {
        const int oneArea = 250207;
        const int twoAreas = 250214;
        m_Player.Get<HomeData>().OpenFogAreas.Add([0, 101]);
        // Two areas are open but only one of them counts, so the task for two areas also starts
        // with 1.
        Assert.Equal((1, 1), (Tasks.CreateTask(m_Player, oneArea).Count, Tasks.CreateTask(m_Player, twoAreas).Count));
    }

    [Fact]
    public void Who_knows_a_recipe_neednt_work_it_out_again_but_one_in_the_cupboard_has_to_be()
    {
        const int recipes = 252029;
        const int soup = 721001;
        const int pie = 721003;
        m_Player.Get<HomeData>().Goods.Add(soup, 1);
        m_Player.Get<HomeData>().Goods.Add(pie, 1);
        m_Player.Get<KitchensData>().Recipes.Add(pie, new RecipeData { Stars = 1 });
        // Both dishes lie in the cupboard, but only the pie has an entry among the recipes. The
        // count is therefore 1 and not 2.
        Assert.Equal(1, Tasks.CreateTask(m_Player, recipes).Count);
    }

    [Fact]
    public void Closed_features_never_stop_the_road()
    {
        int last = 0;
        // Walks the road without doing any task: each is marked as claimed, and the next request
        // gives the following one. It ends when no task is left, or after 200.
        for (int i = 0; i < 200 && Ask<S_CHAPTER_INFO>(new C_CHAPTER_INFO()).MergeChapterTaskInfo is { } task; i++)
        {
            last = task.TaskId;
            var row = World.Tables.DTTaskDef[last];
            // A task whose JumpID is 0 leads to no feature and needs no check. For the others the
            // feature must be open to this player, or the task would stop the road.
            Assert.True(
                row.JumpID == 0 || Conditions.IsMet(m_Player, World.Tables.DTChannelList[row.JumpID].UnlockCondition),
                $"{last} can't be done."
            );
            m_Player.Get<ChapterTasksData>().Island.IsClaimed = true;
        }

        Assert.True(last >= 250080, $"The road ends at {last}.");
    }

    [Fact]
    public void A_day_has_its_tasks_and_pays_each_once()
    {
        m_Player.ReportDeed(Condition.DayLogin);
        var day = Ask<S_DAY_TASK_INFO>(new C_DAY_TASK_INFO());
        // The login is reported before the list is first asked for, and still counts: the task has
        // the status 2, done but not claimed.
        Assert.Equal(
            (2, 1),
            day.DayTaskList.Single(static task => task.TaskId == 250101) is var login ? (login.Status, login.Completed) : default
        );
        Ask<S_GET_DAY_TASK_REWARD>(new C_GET_DAY_TASK_REWARD { TaskId = 250101 });
        Assert.Throws<Refused>(() => Ask<S_GET_DAY_TASK_REWARD>(new C_GET_DAY_TASK_REWARD { TaskId = 250101 }));
        Assert.Throws<Refused>(() => Ask<S_GET_DAY_TASK_PROGRESS_REWARD>(new C_GET_DAY_TASK_PROGRESS_REWARD()));
        // The extra reward needs all tasks of the day to be claimed. It was refused above with
        // only one, so the others are marked here.
        foreach (var task in m_Player.Get<DailyTasksData>().Tasks)
        {
            task.IsClaimed = true;
        }

        Ask<S_GET_DAY_TASK_PROGRESS_REWARD>(new C_GET_DAY_TASK_PROGRESS_REWARD());
        Assert.Throws<Refused>(() => Ask<S_GET_DAY_TASK_PROGRESS_REWARD>(new C_GET_DAY_TASK_PROGRESS_REWARD()));

        // Makes the stored tasks yesterday's, so that the next request has to replace them. The
        // new ones have status 1 and count 0, and the extra reward is open again too.
        m_Player.Get<DailyTasksData>().Day--;
        var next = Ask<S_DAY_TASK_INFO>(new C_DAY_TASK_INFO());
        Assert.All(next.DayTaskList, static task => Assert.Equal((1, 0), (task.Status, task.Completed)));
        Assert.Equal(0, next.ExtraRewardStatus);
    }

    [Fact]
    public void Achievements_pay_step_after_step()
    {
        var steps = World.Tables.DTAchievementMission[101].AchievementMission;
        int second = Tasks.GoalOf(steps[1]);
        // Enough merges for the second step are also enough for the first, so two steps are done
        // at once.
        m_Player.ReportDeed(Condition.Match, 210101, second);
        var state = Info(101);
        // The task shown is already the third, though nothing has been claimed yet. The count goes
        // on from step to step and doesn't begin anew.
        Assert.Equal((steps[2], second, Tasks.GoalOf(steps[2])), (state.TaskId, state.Completed, state.ConditionParam));
        var claim = new C_GET_ACHIEVEMENT_REWARD { AchievementId = 101 };
        // One claim pays one step, the lowest first, even though two are waiting. The third claim
        // is refused because the third step isn't done.
        Assert.Equal([steps[0]], Ask<S_GET_ACHIEVEMENT_REWARD>(claim).Info.GetRewardTaskId);
        Assert.Equal([steps[0], steps[1]], Ask<S_GET_ACHIEVEMENT_REWARD>(claim).Info.GetRewardTaskId);
        Assert.Throws<Refused>(() => Ask<S_GET_ACHIEVEMENT_REWARD>(claim));
        Assert.Throws<Refused>(() => Ask<S_GET_ACHIEVEMENT_PROGRESS_REWARD>(new C_GET_ACHIEVEMENT_PROGRESS_REWARD { RewardIndex = 1 }));
        Assert.Equal(2, Ask<S_ACHIEVEMENT_INFO>(new C_ACHIEVEMENT_INFO()).FinishTaskCount);
    }

    [Fact]
    public void Elves_who_were_there_at_once_count_after_they_have_merged()
    {
        const int elves = 203;
        const int least = 6;
        const int next = 250328;
        int petalpip = World.Tables.DTElfConfig.DataList.First(static row => row is { Level: 1, Mergable: true }).ID;
        // Fills up to exactly six elves, whatever the player had at the start.
        m_Player.Give(petalpip, least - m_Player.Data.Elfs.Count, new RESOURCE());
        Ask(new MergeElf.C_ELF_MERGE { ConfigId = petalpip, Quantity = 3 });
        // Merging three into one leaves 6 - 2 = 4. The step for six stays reached and the next
        // task is shown, while the count tells how many elves there are now.
        Assert.Equal((next, least - 2), (Info(elves).TaskId, Info(elves).Completed));
        var claim = new C_GET_ACHIEVEMENT_REWARD { AchievementId = elves };
        Assert.Equal(next, Ask<S_GET_ACHIEVEMENT_REWARD>(claim).Info.TaskId);
        // The first claim paid for six elves. The next step hasn't been reached, so there is
        // nothing more to claim.
        Assert.Throws<Refused>(() => Ask(claim));
    }

    [Fact]
    public void Nothing_pays_before_it_is_open_to_the_player()
    {
        m_Player.Data.Level = 4;
        m_Player.ReportDeed(Condition.DayLogin);
        m_Player.ReportDeed(Condition.Match, 210101, 100000);
        // The login and the 100000 merges would be plenty for these tasks, so the low level is
        // what has to stop the claims.
        foreach (
            IMessage claim in (IMessage[])
                [
                    new C_GET_DAY_TASK_REWARD { TaskId = 250101 },
                    new C_GET_ACHIEVEMENT_REWARD { AchievementId = 101 },
                    new C_GET_USER_GROW_UP_REWARD { UnlockId = 2 },
                    new C_GET_USER_7DAY_ALL_TASK_REWARD { DayId = 1 },
                ]
        )
        {
            Assert.Throws<Refused>(() => Ask(claim));
        }
    }

    [Fact]
    public void The_first_week_opens_day_by_day_and_ends()
    {
        // This first request also begins the week, so it must come before the merges for them to
        // count.
        var week = Ask<S_USER_7DAY_TASK_INFO>(new C_USER_7DAY_TASK_INFO());
        Assert.Equal([1], week.DayList.Select(static day => day.DayId));
        m_Player.ReportDeed(Condition.Match, 210101, 60);
        // The tasks about levels and land are either done already or can't be done yet.
        var claimed = Ask<S_GET_USER_7DAY_ALL_TASK_REWARD>(new C_GET_USER_7DAY_ALL_TASK_REWARD { DayId = 1 });
        Assert.Equal([250411, 250413], claimed.TaskIds);
        Assert.Throws<Refused>(() => Ask<S_GET_USER_7DAY_ALL_TASK_REWARD>(new C_GET_USER_7DAY_ALL_TASK_REWARD { DayId = 1 }));
        Assert.Throws<Refused>(() => Ask<S_GET_USER_7DAY_TASK_PROCESS_REWARD>(new C_GET_USER_7DAY_TASK_PROCESS_REWARD { ProcessId = 1 }));

        m_Player[CurrencyType.Diamond] = 100;
        // This pack belongs to a later day and is refused, although there are enough diamonds for
        // a pack.
        Assert.Throws<Refused>(() => Ask<S_USER_7DAY_TASK_PRODUCT>(new C_USER_7DAY_TASK_PRODUCT { ProductId = 57003 }));
        Ask<S_USER_7DAY_TASK_PRODUCT>(new C_USER_7DAY_TASK_PRODUCT { ProductId = 57001 });
        Assert.Throws<Refused>(() => Ask<S_USER_7DAY_TASK_PRODUCT>(new C_USER_7DAY_TASK_PRODUCT { ProductId = 57001 }));
        // Only the one accepted purchase was paid for, with 30 of the 100 diamonds.
        Assert.Equal(70, m_Player[CurrencyType.Diamond]);

        // Moves the start back instead of the clock forward: two days earlier means that the third
        // day is open.
        m_Player.Get<FirstWeekData>().BegunOn -= 2;
        Assert.Equal(3, Ask<S_USER_7DAY_TASK_INFO>(new C_USER_7DAY_TASK_INFO()).DayList.Count);
        // A stage can be won only once.
        m_Player.Get<StagesData>().Won.AddRange([1, 2, 3]);
        m_Player.Get<FirstWeekData>().BegunOn -= 2;
        // With the start moved back by four days, the fifth day is open, at index 4. The stages
        // were won before its tasks existed, and the first task still gets its 2.
        Assert.Equal(
            [2, 0, 0, 0, 0],
            Ask<S_USER_7DAY_TASK_INFO>(new C_USER_7DAY_TASK_INFO()).DayList[4].DayTaskList.Select(static task => task.Completed)
        );
        // Eight days after the start the week is over and no day is shown.
        m_Player.Get<FirstWeekData>().BegunOn -= 4;
        Assert.Empty(Ask<S_USER_7DAY_TASK_INFO>(new C_USER_7DAY_TASK_INFO()).DayList);
    }

    [Fact]
    public void What_the_first_week_has_brought_comes_by_letter_once()
    {
        const int matches = 250411;
        const int level = 250413;
        Ask(new C_USER_7DAY_TASK_INFO());
        m_Player.ReportDeed(Condition.Match, 210101, 60);
        // Everything but two known tasks is marked as claimed, so the letter's reward can be
        // compared with fixed numbers.
        foreach (var task in m_Player.Get<FirstWeekData>().Tasks.Where(static task => task.TaskId is not (matches or level)))
        {
            task.IsClaimed = true;
        }

        World.ClockOffset += 8 * World.Day;
        // The second round is a day later. It finds the same single letter only if the first run
        // didn't leave the rewards to be sent again.
        for (int day = 0; day < 2; day++)
        {
            Feature.RunDueEvents(m_Player);
            Assert.Equal((200, 20), (Sent(CurrencyType.Gold), Sent(CurrencyType.Diamond)));
            World.ClockOffset += World.Day;
        }

        // Adds up one currency in the letter about the first week. Single fails if there is no
        // such letter, and also if there are two.
        int Sent(CurrencyType currency) =>
            Assert
                .Single(m_Player.Get<MailData>().Letters, letter => letter.Title == m_Player.Text("Letters/61"))
                .Reward.Where(gift => gift.ConfigId == (int)currency)
                .Sum(static gift => gift.Quantity);
    }

    [Fact]
    public void A_goal_has_three_tasks_of_a_kind_and_pays_the_grand_prize_in_time()
    {
        var goal = Ask<Activity.S_ACTIVITY_GOAL_PLAN_INFO>(new Activity.C_ACTIVITY_GOAL_PLAN_INFO()).TagList[0];
        Assert.All(goal.TaskTypeList, static type => Assert.InRange(type.TaskList.Count, 1, 3));
        var first = goal.TaskTypeList[1].TaskList[0];
        var claim = new Activity.C_ACTIVITY_GOAL_PLAN_REWARD { GoalPlanTaskId = first.GoalPlanTaskId };
        Assert.Throws<Refused>(() => Ask<Activity.S_ACTIVITY_GOAL_PLAN_REWARD>(claim));
        var asked = World.Tables.DTTaskDef[first.TaskId].TaskCondition!;
        // Reports just what the task asks for, with its own condition, parameter and amount, so
        // the test works for whichever task stands first.
        m_Player.ReportDeed(asked.Condition, asked.GetConditionParamA, asked.C);
        m_Player[CurrencyType.GoalPlanPoints1] = 170;
        // Tasks of a kind stand in parallel rows of three, so the one that follows has an id three
        // higher. The claim also adds 10 points to the 170.
        Assert.Equal(first.GoalPlanTaskId + 3, Ask<Activity.S_ACTIVITY_GOAL_PLAN_REWARD>(claim).Task.GoalPlanTaskId);
        Assert.Equal(180, m_Player[CurrencyType.GoalPlanPoints1]);

        // The prize is taken after the end.
        m_Player.Get<GoalPlanData>().Goals[0].CreatedAt -= World.Tables.DTGoalPlanType[goal.TableId].Limit + 1;
        // The form opens on the first kind, so one that is done comes last.
        int kind = goal.TaskTypeList[0].TaskType;
        var tasks = m_Player.Get<GoalPlanData>().Goals[0].Tasks;
        // Replaces the tasks by all of one kind, each claimed, so that this kind is finished and
        // has to move from the first place to the last.
        tasks.Clear();
        tasks.AddRange(
            World
                .Tables.DTGoalPlanTask.DataList.Where(row => row.TableID == goal.TableId && row.TaskType == kind)
                .Select(static row => new TaskData
                {
                    RowId = row.ID,
                    TaskId = row.Task,
                    IsClaimed = true,
                })
        );
        Assert.Equal(
            kind,
            Ask<Activity.S_ACTIVITY_GOAL_PLAN_INFO>(new Activity.C_ACTIVITY_GOAL_PLAN_INFO()).TagList[0].TaskTypeList[^1].TaskType
        );

        var last = new Activity.C_ACTIVITY_GOAL_PLAN_PROGRESS_REWARD { TableId = 1, RewardIndex = 4 };
        // The grand prize is still paid after the end, because the points for it were reached in
        // time.
        Assert.Contains(
            Ask<Activity.S_ACTIVITY_GOAL_PLAN_PROGRESS_REWARD>(last).Resource.WaitPlaceItems,
            static item => item.ConfigId == 500101
        );
        Assert.Throws<Refused>(() => Ask<Activity.S_ACTIVITY_GOAL_PLAN_PROGRESS_REWARD>(last));
    }

    [Fact]
    public void So_many_in_all_pay_once_more()
    {
        // Five ids are enough for the first reward. Whether such achievements exist doesn't
        // matter, since only their number is looked at.
        m_Player.Get<AchievementsData>().ClaimedTasks.AddRange(Enumerable.Range(1, 5));
        PaysOnce(new C_GET_ACHIEVEMENT_PROGRESS_REWARD { RewardIndex = 1 });
        AssertRefused(new C_GET_ACHIEVEMENT_PROGRESS_REWARD { RewardIndex = 2 });

        Ask(new C_USER_7DAY_TASK_INFO());
        foreach (var task in m_Player.Get<FirstWeekData>().Tasks)
        {
            task.IsClaimed = true;
        }

        PaysOnce(new C_GET_USER_7DAY_TASK_PROCESS_REWARD { ProcessId = 1 });
        AssertRefused(new C_GET_USER_7DAY_TASK_PROCESS_REWARD { ProcessId = 2 });

        // After the time limit the usual last reward is given.
        Ask(new Activity.C_ACTIVITY_GOAL_PLAN_INFO());
        var goal = World.Tables.DTGoalPlanType[1];
        m_Player.Get<GoalPlanData>().Goals[0].CreatedAt -= goal.Limit + 1;
        // Here the points come only after the time limit. The last reward is paid, but it must not
        // contain the thing that the grand prize brings.
        m_Player[CurrencyType.GoalPlanPoints1] = goal.ProgressReward[^1].Num;
        int last = goal.ProgressReward.Count - 1;
        Assert.DoesNotContain(
            (
                (Activity.S_ACTIVITY_GOAL_PLAN_PROGRESS_REWARD)PaysOnce(
                    new Activity.C_ACTIVITY_GOAL_PLAN_PROGRESS_REWARD { TableId = 1, RewardIndex = last }
                )
            )
                .Resource
                .WaitPlaceItems,
            static item => item.ConfigId == 500101
        );

        // TakeWhile stops at the first row of another course, so the pages of the first course
        // have to stand together at the start of the table.
        var pages = World.Tables.DTCourse.DataList.TakeWhile(static page => page.CourseID == 1).ToArray();
        // A course pays with its last page and not with its first.
        AssertRefused(new C_COURSE_REWARD { CourseBranchId = pages[0].ID });
        PaysOnce(new C_COURSE_REWARD { CourseBranchId = pages[^1].ID });
    }

    [Fact]
    public void Growing_pays_at_every_stop()
    {
        m_Player.Data.Level = 8;
        var reached = Ask<S_USER_GROW_UP_INFO>(new C_USER_GROW_UP_INFO())
            .GrowUpList.Where(static info => info.Count >= World.Tables.DTGrowthPath[info.UnlockId].Count);
        // At level 8 four stops have been reached. The ids don't follow the order in which stops
        // are reached, so 3 is missing and is refused below.
        Assert.Equal([2, 4, 6, 9], reached.Select(static info => info.UnlockId).Order());
        Ask<S_GET_USER_GROW_UP_REWARD>(new C_GET_USER_GROW_UP_REWARD { UnlockId = 2 });
        Assert.Throws<Refused>(() => Ask<S_GET_USER_GROW_UP_REWARD>(new C_GET_USER_GROW_UP_REWARD { UnlockId = 2 }));
        Assert.Throws<Refused>(() => Ask<S_GET_USER_GROW_UP_REWARD>(new C_GET_USER_GROW_UP_REWARD { UnlockId = 3 }));

        // The school waits for the Hut, whatever the player's level.
        m_Player.Data.Level = 60;
        var school = World.Tables.DTGrowthPath.DataList.Find(static row => row.FeatureIllustration == nameof(GameFunctionType.TechTree))!;
        Assert.Equal(Levels.Of(GameFunctionType.TechTree), school.Count);
        Assert.Throws<Refused>(() => Ask<S_GET_USER_GROW_UP_REWARD>(new C_GET_USER_GROW_UP_REWARD { UnlockId = school.ID }));
        Street.OpenArea(m_Player.Street, 0);
        // The claim works once the Hut itself has the level that the stop asks for. The area was
        // opened first, so that there is a Hut to find.
        House.Find(m_Player, HouseId.Hut)!.Value.Data.Level = school.Count;
        Ask<S_GET_USER_GROW_UP_REWARD>(new C_GET_USER_GROW_UP_REWARD { UnlockId = school.ID });
    }

    [Fact]
    public void Merging_tapping_and_healing_are_told()
    {
        ClearIsland();
        // Each thing that a spring gives counts.
        var spring = World.Tables.DTItemDef.DataList.First(static row =>
            row is { TapCreate: not 0, TapMaxCount: 0, TapStorageCount: > 0, W: 1, H: 1 }
        );
        var item1 = m_Player.Island.Create(spring.ID, new COORD { X = -14, Y = 13 });
        // Uses the coordinates of the created item. They are optional in the message, and one that
        // isn't set means 0.
        Ask<S_ITEM_CLICK_GENERATE>(new C_ITEM_CLICK_GENERATE { X = item1.Coord.X ?? 0, Y = item1.Coord.Y ?? 0 });
        Assert.Equal(1, Ask<S_DAY_TASK_INFO>(new C_DAY_TASK_INFO()).DayTaskList.Single(static task => task.TaskId == 250104).Completed);
    }

    /// <summary>
    /// Sends a claim that must bring something and then sends it again, which must be refused. The
    /// replies have different types, so the goods are read by the field name resource, which each
    /// of them needs to have. A size of 0 would mean an empty reward.
    /// </summary>
    private IMessage PaysOnce(IMessage request)
    {
        var reply = Ask(request);
        Assert.NotEqual(0, ((CommonMap.RESOURCE)reply.Descriptor.FindFieldByName("resource").Accessor.GetValue(reply)).CalculateSize());
        AssertRefused(request);
        return reply;
    }

    private ACHIEVEMENT_TASK Info(int id) =>
        Ask<S_ACHIEVEMENT_INFO>(new C_ACHIEVEMENT_INFO()).AchievementList.Single(each => each.AchievementId == id);
}
