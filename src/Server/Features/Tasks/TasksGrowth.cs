/*
 * Pays rewards for the steps of the growth path and for the last pages of courses. The two parts
 * share no data: each keeps its own list of claimed ids, and progress is measured from the
 * player's state when it is needed. GetGrowthPath and ClaimStop both use IsShown and CountOf, so
 * what is shown and what can be claimed follow the same rules.
 */
using GameExpand;

namespace Vantry.Server;

/// <summary>The growth path with rewards for functions that open, and the how-to book with rewards for reading its courses.</summary>
internal sealed class TasksGrowth : Feature
{
    public TasksGrowth()
    {
        OnQuery<C_USER_GROW_UP_INFO, S_USER_GROW_UP_INFO>(GetGrowthPath);
        OnCommand<C_GET_USER_GROW_UP_REWARD, S_GET_USER_GROW_UP_REWARD>(ClaimStop, GameFunctionType.GrowthPath);
        OnQuery<C_COURSE_INFO, S_COURSE_INFO>(
            static (player, _) => new S_COURSE_INFO { CourseBranchIds = { player.Get<CoursesData>().Claimed } }
        );
        OnCommand<C_COURSE_REWARD, S_COURSE_REWARD>(ClaimCourse, GameFunctionType.Course);
    }

    private static S_GET_USER_GROW_UP_REWARD ClaimStop(Player player, C_GET_USER_GROW_UP_REWARD request)
    {
        var claimed = player.Get<GrowthPathData>().Claimed;
        var row = World.Tables.DTGrowthPath.GetOrDefault(request.UnlockId);
        // A hidden step is refused even if its count is reached. The null check has to stay first,
        // because the other conditions read the row.
        Refused.Unless(
            row != null && IsShown(row) && !claimed.Contains(row.ID) && CountOf(player, row) >= row.Count,
            Refusal.NotNow,
            $"Step {request.UnlockId} isn't reached, or its reward was claimed."
        );
        // The saved list is changed directly, and the id in it is what stops a second claim.
        claimed.Add(row!.ID);
        var reply = new S_GET_USER_GROW_UP_REWARD { UnlockId = row.ID, Resource = new RESOURCE() };
        row.RewardType.ForEach(id => player.Give(id, 1, reply.Resource));
        return reply;
    }

    private static S_COURSE_REWARD ClaimCourse(Player player, C_COURSE_REWARD request)
    {
        var claimed = player.Get<CoursesData>().Claimed;
        var row = World.Tables.DTCourse.DataList.Find(row => row.ID == request.CourseBranchId);
        // Pages of a course share TableID and CourseID, and their order in the table decides which
        // is last. If a course has pages 11, 12 and 13 in that order, only 13 can be claimed. Last
        // finds at least the row itself, so it doesn't fail.
        bool isLast =
            row != null && World.Tables.DTCourse.DataList.Last(page => page.TableID == row.TableID && page.CourseID == row.CourseID) == row;
        // isLast is false when the row is missing, so the conditions after it can read the row.
        Refused.Unless(
            isLast && !claimed.Contains(row!.ID) && player.Data.Level >= row.LevelLimit,
            Refusal.NotNow,
            $"Page {request.CourseBranchId} isn't the last of its course, is for a higher level, or its reward was claimed."
        );
        claimed.Add(row!.ID);
        var reply = new S_COURSE_REWARD { CourseBranchId = row.ID, Resource = new RESOURCE() };
        row.Reward.ForEach(group => player.Give(group, 1, reply.Resource));
        return reply;
    }

    /// <summary>
    /// RewardStatus tells only whether the reward was claimed. A step that is reached but unclaimed
    /// also has 0, and the client can tell it by Count. A step for level 10 that leads to a
    /// function opening at level 12 is left out by IsShown, while one opening at level 10 or lower
    /// is sent.
    /// </summary>
    private static S_USER_GROW_UP_INFO GetGrowthPath(Player player, C_USER_GROW_UP_INFO _) =>
        new()
        {
            GrowUpList =
            {
                World
                    .Tables.DTGrowthPath.DataList.Where(IsShown)
                    .Select(row => new USER_GROW_UP_INFO
                    {
                        UnlockId = row.ID,
                        Count = CountOf(player, row),
                        RewardStatus = player.Get<GrowthPathData>().Claimed.Contains(row.ID) ? 1 : 0,
                    }),
            },
        };

    // Leaves out steps whose function opens only at a higher level than the step itself.
    private static bool IsShown(DRGrowthPath row) =>
        row.UnlockConditions != Condition.Level
        || World.Tables.DTChannelList.GetOrDefault(row.JumpID)?.UnlockCondition is not { Condition: Condition.UnlockFunction } channel
        || World.Tables.DTFunctionUnlock.GetOrDefault((GameFunctionType)channel.C)?.UnlockCondition
            is not { Condition: Condition.Level } function
        || function.C <= row.Count;

    /// <summary>How far the player has come towards a step of the growth path.</summary>
    public static int CountOf(Player player, DRGrowthPath row) =>
        row.UnlockConditions is { } kind ? Conditions.Measure(player, new ConditionParam(kind, row.TargetItemID, 0, row.Count)) : 0;
}
