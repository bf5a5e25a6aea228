/*
 * Counts a player's progress in achievements and gives out the rewards. The handlers get their
 * data through Of, which first adds a counter for any achievement in the tables that has none. A
 * counter's Count keeps the highest count seen, and the steps are task ids whose goals are
 * compared with it. Claim pays one reached step, and ClaimProgressReward pays for the number of
 * steps claimed over all achievements. UpdateHighestCount has to run before FindNextStep where a
 * fresh answer is needed, because FindNextStep reads only the saved Count.
 */
using GameExpand;

namespace Vantry.Server;

/// <summary>Achievements. Each has one count since the player's first day, and several steps to reach.</summary>
internal sealed class TasksAchievements : Feature
{
    public TasksAchievements()
    {
        OnQuery<C_ACHIEVEMENT_INFO, S_ACHIEVEMENT_INFO>(
            static (player, _) =>
                new S_ACHIEVEMENT_INFO
                {
                    AchievementList = { Of(player).Counters.Select(counter => Describe(player, counter)) },
                    FinishTaskCount = Of(player).ClaimedTasks.Count,
                    ExtraRewardList = { Of(player).ClaimedRewards },
                }
        );
        OnQuery<C_ACHIEVEMENT_ONE_INFO, S_ACHIEVEMENT_ONE_INFO>(
            static (player, request) => new S_ACHIEVEMENT_ONE_INFO { Info = Describe(player, CounterOf(player, request.AchievementId)) }
        );
        OnCommand<C_GET_ACHIEVEMENT_REWARD, S_GET_ACHIEVEMENT_REWARD>(Claim, GameFunctionType.Achievement);
        OnCommand<C_GET_ACHIEVEMENT_PROGRESS_REWARD, S_GET_ACHIEVEMENT_PROGRESS_REWARD>(ClaimProgressReward, GameFunctionType.Achievement);
        // TaskId is set anew at each call, so that the task system works with the current step and
        // its condition. The counters are the player's own objects, not copies, so the change
        // stays in the saved data.
        Tasks.AddOwner(
            TaskOwner.Achievement,
            static player =>
            {
                var counters = Of(player).Counters;
                foreach (var counter in counters)
                {
                    // The current step. After the last one counting goes on, because steps may be added later.
                    int step = FindNextStep(counter);
                    // FindNextStep gives 0 when every step is reached, and 0 is no task id, so the
                    // last step stands in.
                    counter.TaskId = step > 0 ? step : StepsOf(counter)[^1];
                }

                return counters;
            }
        );
        OnDeed(
            static (player, deed) =>
            {
                if (deed.Kind == Condition.ElfLevel)
                {
                    // Elves disappear when they merge, so the highest counts are saved whenever one comes.
                    foreach (var counter in Of(player).Counters)
                    {
                        UpdateHighestCount(player, counter);
                    }
                }
            }
        );
    }

    private static S_GET_ACHIEVEMENT_PROGRESS_REWARD ClaimProgressReward(Player player, C_GET_ACHIEVEMENT_PROGRESS_REWARD request)
    {
        var data = Of(player);
        // RewardIndex starts at 1, the list at 0. Index 0 becomes -1, for which ElementAtOrDefault
        // gives null, and the request is refused like one past the end.
        var row = World.Tables.DTAchievementReward.DataList.ElementAtOrDefault(request.RewardIndex - 1);
        Refused.Unless(
            row != null && !data.ClaimedRewards.Contains(request.RewardIndex) && data.ClaimedTasks.Count >= row.AchievementNum,
            Refusal.NotNow,
            $"Reward {request.RewardIndex} was claimed, or needs more than the {data.ClaimedTasks.Count} steps that the player has claimed."
        );
        data.ClaimedRewards.Add(request.RewardIndex);
        var reply = new S_GET_ACHIEVEMENT_PROGRESS_REWARD { RewardIndex = request.RewardIndex, Resource = new RESOURCE() };
        row!.Reward.ForEach(group => player.Give(group, 1, reply.Resource));
        return reply;
    }

    private static S_GET_ACHIEVEMENT_REWARD Claim(Player player, C_GET_ACHIEVEMENT_REWARD request)
    {
        var data = Of(player);
        var counter = CounterOf(player, request.AchievementId);
        // Updated first, because the goals below are compared with the highest count and not with
        // the present one.
        int most = UpdateHighestCount(player, counter);
        // Takes the first step in table order that is reached and unclaimed, so one request pays
        // one step. With goals 10, 20 and 50, a highest count of 25 and the first step claimed, it
        // finds the step for 20. Find gives 0 if there is none.
        int step = StepsOf(counter).Find(id => !data.ClaimedTasks.Contains(id) && Tasks.GoalOf(id) <= most);
        Refused.Unless(
            step != 0 && IsListed(player, counter.AchievementId),
            Refusal.NotNow,
            $"Achievement {request.AchievementId} has no step that was reached and not claimed."
        );
        // Must come before Describe, which lists the claimed steps in the reply. The entry also
        // counts towards the rewards of ClaimProgressReward.
        data.ClaimedTasks.Add(step);
        var resource = Tasks.GiveReward(player, step);
        return new S_GET_ACHIEVEMENT_REWARD { Info = Describe(player, counter), Resource = resource };
    }

    // Whether an achievement is shown: the one before it is finished.
    private static bool IsListed(Player player, int achievementId)
    {
        var missions = World.Tables.DTAchievementMission;
        var claimed = player.Get<AchievementsData>().ClaimedTasks;
        // An id that isn't in the tables is not listed. An achievement whose PreviousID leads to
        // no row is the first of its chain and is listed at once. Otherwise the last step of the
        // previous one must be claimed; reaching it isn't enough.
        return missions.GetOrDefault(achievementId) is { } row
            && (missions.GetOrDefault(row.PreviousID) is not { } previous || claimed.Contains(previous.AchievementMission[^1]));
    }

    /// <summary>
    /// Gets the saved data and completes it from the tables, so achievements that are added later
    /// appear for existing players too. Counters are not removed here, which is why StepsOf has to
    /// cope with an achievement that has no row.
    /// </summary>
    private static AchievementsData Of(Player player)
    {
        var data = player.Get<AchievementsData>();
        foreach (var row in World.Tables.DTAchievementMission.DataList)
        {
            // A row without steps gets no counter, because the first step is needed as TaskId. The
            // check by id keeps one counter for each achievement, however often this runs.
            if (row.AchievementMission.Count > 0 && data.Counters.All(counter => counter.AchievementId != row.ID))
            {
                data.Counters.Add(new TaskData { AchievementId = row.ID, TaskId = row.AchievementMission[0] });
            }
        }

        return data;
    }

    /// <summary>
    /// An id that has no counter is refused, so callers don't need to check for null.
    /// </summary>
    private static TaskData CounterOf(Player player, int achievementId) =>
        Of(player).Counters.FirstOrDefault(each => each.AchievementId == achievementId)
        ?? throw new Refused(Refusal.Mismatch, $"There is no achievement {achievementId}.");

    // An achievement that is no longer in the tables has only its last step.
    private static List<int> StepsOf(TaskData counter) =>
        World.Tables.DTAchievementMission.GetOrDefault(counter.AchievementId)?.AchievementMission is { Count: > 0 } steps
            ? steps
            : [counter.TaskId];

    // Updates and returns the highest count so far. What was reached can be claimed, even if the player has less now.
    private static int UpdateHighestCount(Player player, TaskData counter)
    {
        counter.Count = Math.Max(counter.Count, Tasks.CountOf(player, counter));
        return counter.Count;
    }

    // The first step that isn't reached; 0 if there is none.
    private static int FindNextStep(TaskData counter) => StepsOf(counter).Find(id => Tasks.GoalOf(id) > counter.Count);

    /// <summary>
    /// TaskId is 0 in the reply when every step is reached, and the goal shown is then that of the
    /// last step. Completed is the present count, which can be lower than the saved one: after a
    /// highest count of 20, a player who now has 15 is shown 15, while the step for 20 stays
    /// claimable.
    /// </summary>
    private static ACHIEVEMENT_TASK Describe(Player player, TaskData counter)
    {
        var steps = StepsOf(counter);
        var claimed = Of(player).ClaimedTasks;
        UpdateHighestCount(player, counter);
        int step = FindNextStep(counter);
        return new ACHIEVEMENT_TASK
        {
            AchievementId = counter.AchievementId,
            TaskId = step,
            ConditionParam = Tasks.GoalOf(step != 0 ? step : steps[^1]),
            Completed = Tasks.CountOf(player, counter),
            GetRewardTaskId = { steps.Where(claimed.Contains) },
        };
    }
}
