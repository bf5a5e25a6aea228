/*
 * Tells which of the two entrance rewards a player has received, and pays them out. Both handlers
 * use the player's Paid collection: the query only reads it, and a claim adds its type, which
 * blocks the next claim of that type.
 */
using GameExpand;

namespace Vantry.Server;

/// <summary>Rewards players once for adding the game to their favourites, and once for adding it to the home screen.</summary>
internal sealed class AddedEntrances : Feature
{
    private const int c_Favourites = 1;
    private const int c_HomeScreen = 2;

    public AddedEntrances()
    {
        OnQuery<C_ADD_GAME_ENTRANCE_INFO, S_ADD_GAME_ENTRANCE_INFO>(
            static (player, _) =>
                new S_ADD_GAME_ENTRANCE_INFO
                {
                    CollectFreeRewardsStatus = player.Get<AddedEntrancesData>().Paid.Contains(c_Favourites),
                    HomeFreeRewardsStatus = player.Get<AddedEntrancesData>().Paid.Contains(c_HomeScreen),
                }
        );
        OnCommand<C_ADD_GAME_ENTRANCE_REWARD, S_ADD_GAME_ENTRANCE_REWARD>(ClaimEntranceReward);
    }

    private static S_ADD_GAME_ENTRANCE_REWARD ClaimEntranceReward(Player player, C_ADD_GAME_ENTRANCE_REWARD request)
    {
        var paid = player.Get<AddedEntrancesData>().Paid;
        // The type must be one of the two, and not paid yet. Type 1 passes the first time and is
        // refused the second time, while 3 is refused even if nothing was paid.
        Refused.Unless(
            request.Type is c_Favourites or c_HomeScreen && !paid.Contains(request.Type),
            Refusal.NotNow,
            $"There is no reward for entrance {request.Type}, or it was claimed."
        );
        paid.Add(request.Type);
        var constants = World.Tables.DTGlobalConstant.Data;
        var resource = new RESOURCE();
        player.Give(request.Type == c_Favourites ? constants.AddCollectFreeRewards : constants.AddHomeFreeRewards, 1, resource);
        return new S_ADD_GAME_ENTRANCE_REWARD { Type = request.Type, Resource = resource };
    }
}
