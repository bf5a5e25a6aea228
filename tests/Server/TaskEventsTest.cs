/*
 * Takes the player through three events on the calendar: tasks of a few days, small games, and a
 * challenge that lasts a week. GoTo moves the clock until the event runs and starts what is due.
 * The tests then claim rewards, twice where they may be had only once, and move the clock past the
 * end to see which letters come. Progress is mostly written straight into the player's data, as in
 * Do, so the tests needn't play.
 */
using Activity;
using CommonMap;
using Vantry.Config;
using Vantry.Server;

namespace Vantry.Tests.Server;

/// <summary>Events with tasks: they count from the beginning, pay once, and send what was left.</summary>
public sealed class TaskEventsTest() : PlayerTest(30)
{
    [Fact]
    public void Tasks_of_a_few_days_count_from_their_beginning_and_what_is_left_comes_by_letter()
    {
        // Far more merges than a task asks for, but before the event begins. The counts of 0 below
        // show that they are forgotten.
        m_Player.ReportDeed(Condition.Match, 0, 999);
        GoTo(GameFunctionType.LimitTask);
        var groups = Ask<S_ACTIVITY_LIMITED_TIME_QUALIFY_INFO>(new C_ACTIVITY_LIMITED_TIME_QUALIFY_INFO()).LimitedTimeQualifyTaskInfo;
        Assert.Equal(Calendar.RunOf(GameFunctionType.LimitTask)!.RowIds, groups.Select(static group => group.TaskGroupId));
        // Tasks about a state are left out, because they may start with what the player has
        // already reached.
        Assert.All(
            groups
                .SelectMany(static group => group.TaskInfo)
                .Where(static task => !TaskRules.IsState(World.Tables.DTTaskDef[task.TaskId].TaskCondition!.Condition)),
            static task => Assert.Equal((0, 0), (task.Count, task.Status))
        );
        AssertRefused(new C_ACTIVITY_LIMITED_TIME_QUALIFY_REWARD { TaskGroupId = groups[0].TaskGroupId });
        var tasks = m_Player.Get<LimitTasksData>().Tasks;
        // The player may still have a task, or a list of tasks, that an update has removed.
        tasks.Add([
            new TaskData { TaskId = 1, RowId = groups[0].TaskGroupId },
            new TaskData { TaskId = groups[0].TaskInfo[0].TaskId, RowId = 99 },
        ]);
        // The answer must be the same as before: the unknown task and the unknown list are both
        // passed over.
        Assert.Equal(
            groups,
            Ask<S_ACTIVITY_LIMITED_TIME_QUALIFY_INFO>(new C_ACTIVITY_LIMITED_TIME_QUALIFY_INFO()).LimitedTimeQualifyTaskInfo
        );
        // Picks two tasks of the first group that can be finished by counting. The entries added
        // above stand at the end, and Take stops before it reaches the one with task id 1, which
        // may have no row.
        int[] done =
        [
            .. tasks
                .Where(task =>
                    task.RowId == groups[0].TaskGroupId && !TaskRules.IsState(Tasks.RowOf(task.TaskId)!.TaskCondition!.Condition)
                )
                .Take(2)
                .Select(static task => task.TaskId),
        ];
        Do(done[0]);
        var reply = AssertBrings<S_ACTIVITY_LIMITED_TIME_QUALIFY_REWARD>(
            new C_ACTIVITY_LIMITED_TIME_QUALIFY_REWARD { TaskGroupId = groups[0].TaskGroupId },
            _ => Mail.GoodsOf([.. Tasks.RowOf(done[0])!.TaskReward])
        );
        Assert.Equal((uint)done[0], Assert.Single(reply.CompletedTaskIds));
        AssertRefused(new C_ACTIVITY_LIMITED_TIME_QUALIFY_REWARD { TaskGroupId = groups[0].TaskGroupId });
        // This second task is done but deliberately not claimed, so that something is left for the
        // letter.
        Do(done[1]);
        int letters = m_Player.Get<MailData>().Letters.Count;
        World.ClockOffset += 4 * World.Day;
        Feature.RunDueEvents(m_Player);
        // Letters from before the end are skipped, so only one that came with the end can pass.
        Assert.Contains(
            m_Player.Get<MailData>().Letters.Skip(letters),
            static letter => letter.Reward.Count > 0 && letter.Title == "Done, but not collected"
        );
        Assert.Empty(Ask<S_ACTIVITY_LIMITED_TIME_QUALIFY_INFO>(new C_ACTIVITY_LIMITED_TIME_QUALIFY_INFO()).LimitedTimeQualifyTaskInfo);
    }

    [Fact]
    public void Small_games_of_an_event_are_won_in_their_order_and_no_quicker_than_they_can_be_played()
    {
        GoTo(GameFunctionType.ThemedEventGame);
        var row = World.Tables.DTThemedEventGame[Calendar.RunOf(GameFunctionType.ThemedEventGame)!.RowId];
        AssertRefused(Win(row.EasyGameList[1]));
        AssertRefused(Win(row.HardGameList[0]));
        Ask(Win(row.EasyGameList[0]));
        // Refused although it is now this game's turn, because no time has passed since the last
        // win. In the loop a minute goes by before each game.
        AssertRefused(Win(row.EasyGameList[1]));
        foreach (int game in row.EasyGameList.Skip(1).Append(row.HardGameList[0]))
        {
            World.ClockOffset += 60;
            // The hard games open once all easy ones are won, so this is true only in the last
            // round, just before the first hard game.
            Assert.Equal(game == row.HardGameList[0], ThemedGameRules.IsHardOpen(row, m_Player.Get<ThemedGameData>().Won));
            Ask(Win(game));
        }

        Assert.Equal(
            [.. row.EasyGameList, row.HardGameList[0]],
            Ask<S_ACTIVITY_THEMED_EVENT_GAME_INFO>(new C_ACTIVITY_THEMED_EVENT_GAME_INFO()).UnlockGameIds
        );
        var paid = Ask<S_ACTIVITY_THEMED_EVENT_GAME_REWARD>(new C_ACTIVITY_THEMED_EVENT_GAME_REWARD());
        Assert.NotEmpty(paid.FinishTaskIds);
        AssertRefused(new C_ACTIVITY_THEMED_EVENT_GAME_REWARD());
    }

    [Fact]
    public void A_day_of_the_challenge_opens_each_morning_and_its_rewards_and_packs_are_had_once()
    {
        // Skip a week, so that the challenge begins with its first day.
        World.ClockOffset = 7 * World.Day;
        GoTo(GameFunctionType.SevenDaysTaskActivity);
        World.ClockOffset += 2 * World.Day;
        Feature.RunDueEvents(m_Player);
        var info = Ask<S_ACTIVITY_SEVEN_DAY_TASK_INFO>(new C_ACTIVITY_SEVEN_DAY_TASK_INFO());
        // Two days after the first, three days are open, since the first day counts as well.
        Assert.Equal([1, 2, 3], info.DayList.Select(static day => day.DayId));
        var data = m_Player.Get<SevenDayChallengeData>();
        data.Tasks.Insert(0, new TaskData { TaskId = 1, DayId = 1 });
        // A task without a row in the tables must not show in the answer. It is removed again
        // before the loop below asks for the goal of each task.
        Assert.Equal(info, Ask<S_ACTIVITY_SEVEN_DAY_TASK_INFO>(new C_ACTIVITY_SEVEN_DAY_TASK_INFO()));
        data.Tasks.RemoveAt(0);
        foreach (var task in data.Tasks)
        {
            task.Count = Tasks.GoalOf(task.TaskId);
        }

        // The reward for five tasks can be claimed after the fifth, and not before.
        foreach (var task in data.Tasks.Take(5).ToArray())
        {
            // Tried after 0, 1, 2, 3 and 4 claims, and refused each time although all tasks are
            // done: claimed tasks count here, not finished ones.
            AssertRefused(new C_ACTIVITY_SEVEN_DAY_TASK_CUMULATIVE_REWARD { ProcessId = 5 });
            Ask(new C_ACTIVITY_SEVEN_DAY_TASK_REWARD { DayId = task.DayId, TaskId = task.TaskId });
        }

        var step = info.CumulativeList.Single(static step => step.SevenDayTaskCumulativeDayCount == 5);
        AssertBrings<S_ACTIVITY_SEVEN_DAY_TASK_CUMULATIVE_REWARD>(
            new C_ACTIVITY_SEVEN_DAY_TASK_CUMULATIVE_REWARD { ProcessId = 5 },
            _ => [new Goods(step.SevenDayTaskCumulativeRewardItemId, step.SevenDayTaskCumulativeRewardItemQuantity)]
        );
        AssertRefused(new C_ACTIVITY_SEVEN_DAY_TASK_CUMULATIVE_REWARD { ProcessId = 5 });
        Assert.NotEmpty(Ask<S_ACTIVITY_SEVEN_DAY_TASK_ALL_REWARD>(new C_ACTIVITY_SEVEN_DAY_TASK_ALL_REWARD { DayId = 3 }).TaskIds);
        AssertRefused(new C_ACTIVITY_SEVEN_DAY_TASK_ALL_REWARD { DayId = 3 });
        m_Player[CurrencyType.Diamond] = 99;
        int pack = info.DayList[0].DailyPack[0];
        Assert.Equal(
            (uint)pack,
            Assert.Single(
                Ask<S_ACTIVITY_SEVEN_DAY_TASK_BUY_PRODUCT>(
                    new C_ACTIVITY_SEVEN_DAY_TASK_BUY_PRODUCT { ProductId = pack }
                ).PurchasedProductList
            )
        );
        AssertRefused(new C_ACTIVITY_SEVEN_DAY_TASK_BUY_PRODUCT { ProductId = pack });
        // The packs of the fourth day aren't sold yet.
        AssertRefused(new C_ACTIVITY_SEVEN_DAY_TASK_BUY_PRODUCT { ProductId = 57107 });
        // Tasks that are done but not claimed count for the reward for ten tasks too.
        Assert.Equal(9, data.Tasks.Count(static task => task.IsClaimed));
        var ten = info.CumulativeList.Single(static step => step.SevenDayTaskCumulativeDayCount == 10);
        World.ClockOffset += 7 * World.Day;
        Feature.RunDueEvents(m_Player);
        Assert.Contains(
            m_Player.Get<MailData>().Letters,
            letter => letter.Reward.Any(gift => gift.ConfigId == ten.SevenDayTaskCumulativeRewardItemId)
        );
        // In the next challenge the pack can be bought again.
        GoTo(GameFunctionType.SevenDaysTaskActivity);
        // The purchase was refused as a second one before, so it succeeds now only if the new
        // challenge has forgotten the old purchases.
        Ask(new C_ACTIVITY_SEVEN_DAY_TASK_BUY_PRODUCT { ProductId = pack });
    }

    private static C_ACTIVITY_THEMED_EVENT_GAME_SUCCESS Win(int game) => new() { MiniGameId = game };

    private void Do(int task)
    {
        var asked = Tasks.RowOf(task)!.TaskCondition!;
        // Writes the goal into the count. First finds the real task, because the copy with the
        // unknown list was added behind it.
        m_Player.Get<LimitTasksData>().Tasks.First(each => each.TaskId == task).Count = asked.C;
    }

    private void GoTo(GameFunctionType kind)
    {
        // Goes on in steps of six hours and doesn't move if the event is already on. RunOf may
        // return null between events, which the pattern treats like an event that isn't on. The
        // calendar must hold a later run, or the loop won't end.
        while (Calendar.RunOf(kind) is not { IsOn: true })
        {
            World.ClockOffset += 6 * World.Hour;
        }

        Feature.RunDueEvents(m_Player);
    }
}
