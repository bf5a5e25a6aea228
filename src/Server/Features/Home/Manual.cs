/*
 * Tracks goals per building page and pays rewards for single goals and for the number of goals
 * reached. Goals come from the tables through ManualRules; ManualData keeps a TaskData for each
 * goal and the last reward claimed for each page. The constructor also registers these records
 * with Tasks, whose CountOf supplies the progress. The whole street is treated as one more page,
 * with the key ManualRules.Street, so both kinds of progress reward share the same code.
 */
using HomeBuild;

namespace Vantry.Server;

/// <summary>The book of goals for workshops. It rewards each goal, a number of goals on one page, and a number of goals on the whole street.</summary>
internal sealed class Manual : Feature
{
    private const int c_Taken = 1;

    public Manual()
    {
        OnQuery<C_HOME_TARGET_MANUAL_INFO, S_HOME_TARGET_MANUAL_INFO>(Describe);
        OnCommand<C_HOME_TARGET_MANUAL_PROGRESS_REWARD, S_HOME_TARGET_MANUAL_PROGRESS_REWARD>(TakeProgressReward);
        OnCommand<C_HOME_TARGET_MANUAL_TASK_REWARD, S_HOME_TARGET_MANUAL_TASK_REWARD>(TakeTaskReward);
        // The first function lists the player's records, creating missing ones through DataOf. The
        // second leads from a record back to its condition, by splitting the TaskId into building
        // and sort number; it gives null if there is no such goal.
        Tasks.AddOwner(
            TaskOwner.ProductionManual,
            static player => Rows.Select(row => DataOf(player, row)),
            static task => RowOf(ManualRules.Split(task.TaskId))?.TaskCondition
        );
    }

    /// <summary>
    /// Worked out anew from the building table at each use; buildings without a page are left out.
    /// </summary>
    private static IEnumerable<int> Pages =>
        World.Tables.DTBuildDef.DataList.Select(static house => house.BuildID).Where(static id => ManualRules.HasPage(World.Tables, id));

    private static IEnumerable<DRProductTask> Rows => Pages.SelectMany(static id => ManualRules.TasksOf(World.Tables, id));

    /// <summary>
    /// Goals without progress are left out unless claimed, and pages without a reached goal are
    /// left out too.
    /// </summary>
    private static S_HOME_TARGET_MANUAL_INFO Describe(Player player, C_HOME_TARGET_MANUAL_INFO request) =>
        new()
        {
            TaskList =
            {
                Rows.Select(row => new TARGET_MANUAL_TASK_LIST
                    {
                        BuildID = row.BuildID,
                        SortID = row.SortID,
                        Count = CountOf(player, row),
                        Status = DataOf(player, row).IsClaimed ? c_Taken : 0,
                    })
                    .Where(static task => task.Count > 0 || task.Status == c_Taken),
            },
            OverallProgress = ReachedGoalCount(player, ManualRules.Street),
            OverallProgressRewardSortID = LastClaimedReward(player, ManualRules.Street),
            SmallProgressList =
            {
                Pages
                    .Select(id => new TARGET_MANUAL_SMALL_PROGRESS_LIST
                    {
                        BuildID = id,
                        RewardSortID = LastClaimedReward(player, id),
                        Count = ReachedGoalCount(player, id),
                    })
                    .Where(static page => page.Count > 0),
            },
        };

    /// <summary>
    /// A goal pays once. It is marked as claimed even if its row has no reward to give.
    /// </summary>
    private static S_HOME_TARGET_MANUAL_TASK_REWARD TakeTaskReward(Player player, C_HOME_TARGET_MANUAL_TASK_REWARD request)
    {
        var row = RowOf((request.BuildId, request.SortId));
        Refused.Unless(
            row != null && !DataOf(player, row).IsClaimed && IsReached(player, row),
            Refusal.NotNow,
            $"Goal {request.SortId} of {request.BuildId} has no reward now."
        );
        DataOf(player, row!).IsClaimed = true;
        var reply = new S_HOME_TARGET_MANUAL_TASK_REWARD
        {
            BuildId = request.BuildId,
            SortId = request.SortId,
            Resource = new RESOURCE(),
        };
        if (row!.TaskReward is { } reward)
        {
            player.Give(reward.ID, reward.Num, reply.Resource);
        }

        return reply;
    }

    /// <summary>
    /// Rewards of a page are taken in order: only the one that follows the last claimed is open. A
    /// page request must name its SortID, while a street request must send 0. The SortID of next is
    /// read only after CanTake has passed.
    /// </summary>
    private static S_HOME_TARGET_MANUAL_PROGRESS_REWARD TakeProgressReward(Player player, C_HOME_TARGET_MANUAL_PROGRESS_REWARD request)
    {
        bool isStreet = request.BuildId == ManualRules.Street;
        int taken = LastClaimedReward(player, request.BuildId);
        var next = ManualRules.Next(World.Tables, request.BuildId, taken);
        Refused.Unless(
            ManualRules.CanTake(next, taken, ReachedGoalCount(player, request.BuildId)) && request.SortId == (isStreet ? 0 : next!.SortID),
            Refusal.NotNow,
            $"Page {request.BuildId} has no reward {request.SortId} now."
        );
        // Remembering the new SortID moves the page on to its next reward. It comes before the
        // reply is built, so that a street reward shows up in OverallProgressRewardSortID.
        player.Get<ManualData>().Rewards[request.BuildId] = next!.SortID;
        var reply = new S_HOME_TARGET_MANUAL_PROGRESS_REWARD
        {
            BuildId = request.BuildId,
            SortId = request.SortId,
            OverallProgressRewardSortID = LastClaimedReward(player, ManualRules.Street),
            Resource = new RESOURCE(),
        };
        player.Give(next.Reward, 1, reply.Resource);
        return reply;
    }

    /// <summary>
    /// HasPage is asked first, so an id from the client that has no page gives null and never
    /// reaches TasksOf.
    /// </summary>
    private static DRProductTask? RowOf((int BuildId, int SortId) task) =>
        ManualRules.HasPage(World.Tables, task.BuildId)
            ? ManualRules.TasksOf(World.Tables, task.BuildId).FirstOrDefault(row => row.SortID == task.SortId)
            : null;

    /// <summary>
    /// 0 as long as nothing was claimed on the page.
    /// </summary>
    private static int LastClaimedReward(Player player, int page) => player.Get<ManualData>().Rewards.GetValueOrDefault(page);

    /// <summary>
    /// Nothing is stored here: goals are counted afresh, over all pages for the street.
    /// </summary>
    private static int ReachedGoalCount(Player player, int page) =>
        Rows.Count(row => (page == ManualRules.Street || row.BuildID == page) && IsReached(player, row));

    // A goal whose reward was claimed stays reached.
    private static bool IsReached(Player player, DRProductTask row) =>
        DataOf(player, row).IsClaimed || CountOf(player, row) >= (row.TaskCondition?.C ?? 0);

    /// <summary>
    /// Capped at the goal's target, the condition's C: 14 done of 10 shows as 10. A row without a
    /// condition has the target 0.
    /// </summary>
    private static int CountOf(Player player, DRProductTask row) =>
        Math.Min(Tasks.CountOf(player, row.TaskCondition, DataOf(player, row)), row.TaskCondition?.C ?? 0);

    /// <summary>
    /// Creates the record on first use, also during a query. The stored object is returned, so
    /// setting IsClaimed on it is kept.
    /// </summary>
    private static TaskData DataOf(Player player, DRProductTask row)
    {
        var tasks = player.Get<ManualData>().Tasks;
        int id = ManualRules.IdOf(row);
        if (!tasks.TryGetValue(id, out var data))
        {
            data = new TaskData { TaskId = id };
            tasks.Add(id, data);
        }

        return data;
    }
}
