/*
 * Offers one reward for each row of DTPowerGet and remembers the claimed rows by ID in the
 * player's Taken. The query lists the unclaimed rows, reached or not, and a single claim pays all
 * that are reached.
 */
using Activity;

namespace Vantry.Server;

/// <summary>Rewards for the power of the player's elves, once for each step.</summary>
internal sealed class PowerRewards : Feature
{
    public PowerRewards()
    {
        OnQuery<C_ACTIVITY_POWER_GET_EVENT_INFO, S_ACTIVITY_POWER_GET_EVENT_INFO>(
            static (player, _) =>
                new S_ACTIVITY_POWER_GET_EVENT_INFO
                {
                    RewardList = { UnclaimedRows(player).Select(static row => new ACTIVITY_POWER_GET_EVENT_INFO { Id = row.ID }) },
                }
        );
        OnCommand<C_ACTIVITY_POWER_GET_EVENT_REWARD, S_ACTIVITY_POWER_GET_EVENT_REWARD>(ClaimPowerRewards, GameFunctionType.PowerGetEvent);
    }

    private static S_ACTIVITY_POWER_GET_EVENT_REWARD ClaimPowerRewards(Player player, C_ACTIVITY_POWER_GET_EVENT_REWARD _)
    {
        // The rows are fixed in an array before anything is given, so a gift that raises the power
        // can't add rows to this claim. Equality is enough: with steps at 100, 200 and 300, the
        // first one taken and a power of 200, only the second is paid.
        DRPowerGet[] reached = [.. UnclaimedRows(player).Where(row => row.UnlockCondition!.C <= Purses.PowerOf(player))];
        Refused.Unless(reached.Length > 0, Refusal.NotNow, "The power of the elves reaches no further reward.");
        var reply = new S_ACTIVITY_POWER_GET_EVENT_REWARD { Resource = new RESOURCE() };
        foreach (var row in reached)
        {
            player.Get<PowerRewardsData>().Taken.Add(row.ID);
            player.Give(row.Reward, 1, reply.Resource);
            reply.RewardList.Add(new ACTIVITY_POWER_GET_EVENT_INFO { Id = row.ID });
        }

        return reply;
    }

    private static IEnumerable<DRPowerGet> UnclaimedRows(Player player) =>
        World.Tables.DTPowerGet.DataList.Where(row => !player.Get<PowerRewardsData>().Taken.Contains(row.ID));
}
