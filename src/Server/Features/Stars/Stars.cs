/*
 * Rewards the stars of buildings, raises buildings with others of their kind, and runs the effects
 * that stars unlock. StarsData remembers what was already given, so that rewards aren't repeated.
 * Raise only swaps the building and gives no star rewards itself: the schedule finds the new
 * building through NewStars, and GiveStarRewards pays for it. UseEffect chooses one effect by the
 * star's table row, and leaves mini games to Rate.
 */
using GameExpand;
using MergeItem;
using COORD = CommonMap.COORD;

namespace Vantry.Server;

/// <summary>Star buildings. The player uses up others of their kind to raise them to the next star, and each star brings something.</summary>
internal sealed class Stars : Feature
{
    /// <summary>
    /// The least time between two gifts of the mirror house, compared with World.Now.
    /// </summary>
    private const int c_BetweenCatches = 600;
    private const int c_ArrivalSeconds = 8;
    /// <summary>
    /// Compared with the first entry of a star's InteractButton.
    /// </summary>
    private const string c_OwnPlay = "2";

    public Stars()
    {
        OnCommand<C_ITEM_STAR_UP, S_ITEM_STAR_UP>(Raise);
        OnQuery<C_ITEM_STAR_UP_EFFECT_INFO, S_ITEM_STAR_UP_EFFECT_INFO>(static (player, _) => Describe(player.Get<StarsData>()));
        OnCommand<C_ITEM_STAR_UP_EFFECT, S_ITEM_STAR_UP_EFFECT>(UseEffect);
        // The player can get star buildings in many ways, so this looks for new ones regularly. After a login it waits until the player sees the island.
        Schedule(static player => NewStars(player).Any() ? player.Data.LastLoginAt + c_ArrivalSeconds : 0, GiveStarRewards);
    }

    /// <summary>
    /// Finds buildings on land whose star has a table row but no reward yet. Two equal buildings
    /// appear twice, so the caller must check Reached again. The query is lazy and reads Reached
    /// while it runs.
    /// </summary>
    private static IEnumerable<DRItemDef> NewStars(Player player)
    {
        var reached = player.Get<StarsData>().Reached;
        return player
            .Island.Items.Where(static item => item.Location == ItemLocation.OnLand)
            .Select(static item => World.ItemDefOf(item.ConfigId))
            .Where(row => row.Star > 0 && !reached.Contains(row.ID) && World.Tables.DTStarUpDef.GetOrDefault(row.ID) != null);
    }

    /// <summary>
    /// Table rows without an item reference never match a chain, because null isn't equal to any
    /// number.
    /// </summary>
    private static IEnumerable<DRStarUpDef> StarsOf(int chain) =>
        World.Tables.DTStarUpDef.DataList.Where(row => row.ID_Ref?.KeyChain == chain);

    // A building that is new with three stars brings the rewards of all three.
    private static void GiveStarRewards(Player player)
    {
        var reached = player.Get<StarsData>().Reached;
        var push = new S_RESOURCE_PUSH { Resource = new RESOURCE(), WhetherPopUp = true };
        // Copied first, because the loop changes Reached, and gifts may change the island's items
        // while the query would still be reading both.
        foreach (var row in NewStars(player).ToArray())
        {
            // Checking Reached again here keeps a second equal building from paying twice. If a
            // building has three stars and star 1 was rewarded before, stars 2 and 3 are paid.
            foreach (var star in StarsOf(row.KeyChain).Where(each => each.Star <= row.Star && !reached.Contains(each.ID)).ToArray())
            {
                reached.Add(star.ID);
                star.RewardItem.ForEach(reward => player.Give(reward, 1, push.Resource));
                Rights.Grant(player, star.RewardRights);
            }
        }

        player.Pushes.Add(push);
    }

    private static S_ITEM_STAR_UP Raise(Player player, C_ITEM_STAR_UP request)
    {
        var item = player.Island.Get(request.ItemId);
        var row = World.ItemDefOf(item.ConfigId);
        var bag = player.Get<BagData>().Things;
        string[] ids = [.. request.Materials.Select(static material => material.ItemId)];
        // Materials are looked for in the bag first, and the IDs not found there must be on the
        // island.
        var packed = bag.Where(each => ids.Contains(each.Item.ItemId)).ToArray();
        ITEM[] placed = [.. ids.Where(id => !Array.Exists(packed, each => each.Item.ItemId == id)).Select(player.Island.Get)];
        // An ID named twice would add its value twice, and the building itself would be used up if
        // it were among its own materials. Both are refused before anything is removed.
        Refused.Unless(
            row.UpgradeableStar
                && ids.Length > 0
                && ids.Distinct().Count() == ids.Length
                && !ids.Contains(item.ItemId)
                && item.Location == ItemLocation.OnLand
                && placed
                    .Concat(packed.Select(static each => each.Item))
                    .All(each =>
                        each is { Location: ItemLocation.OnLand, Lock: not true } && World.ItemDefOf(each.ConfigId).KeyChain == row.KeyChain
                    ),
            Refusal.Mismatch,
            $"Item '{item.ItemId}' can only be raised with items of its kind that aren't locked, and are on land or in the bag."
        );
        var reply = new S_ITEM_STAR_UP
        {
            OperationCode = request.OperationCode,
            Resource = new RESOURCE { DeleteItemIds = { ids } },
        };
        // Buildings from the bag count only with the value of their kind, as the client has shown.
        int exp =
            item.StarUpExp
            + packed.Sum(static each => World.ItemDefOf(each.Item.ConfigId).StarUpExp)
            + placed.Sum(static each => World.ItemDefOf(each.ConfigId).StarUpExp + each.StarUpExp);
        Array.ForEach(placed, player.Island.Remove);
        Array.ForEach(packed, each => bag.Remove(each));
        var raised = row;
        // One request can bring several stars. With 70 points and needs of 20 and then 40, the
        // building rises twice and keeps 10. At the last star the loop stops, and what is left
        // stays as points.
        while (raised.UpgradeableStar && exp >= raised.StarUpExpNeeded)
        {
            exp -= raised.StarUpExpNeeded;
            raised = World.ItemDefOf((uint)raised.StarObj);
        }

        // No star was gained, so the same item stays and only its points change.
        if (raised == row)
        {
            item.StarUpExp = exp;
            reply.Resource.ChangeItems.Add(item);
            return reply;
        }

        // A new star is a different kind of item, so the building is replaced and gets a new ID.
        // The remaining points and the lock have to be carried over by hand.
        player.Island.Remove(item);
        reply.Resource.DeleteItemIds.Add(item.ItemId);
        var next = player.Island.Create(raised.ID, new COORD { X = request.NewCoord?.X, Y = request.NewCoord?.Y });
        next.StarUpExp = exp;
        next.Lock = item.Lock;
        reply.Resource.AddItems.Add(next);
        player.ReportDeed(Condition.Create, raised.ID);
        return reply;
    }

    private static S_ITEM_STAR_UP_EFFECT_INFO Describe(StarsData data)
    {
        var info = new S_ITEM_STAR_UP_EFFECT_INFO { RewardInteractConfigIds = { data.Thanked }, RewardConfigId = { data.Reached } };
        foreach (var (chain, best) in data.Best)
        {
            // Chains without a mini game are left out. RewardRank is 0 if nothing was paid yet,
            // whereas Rate starts from the worst rating in that case.
            if (StarsOf(chain).FirstOrDefault(static row => row.MiniGame != null) is { } star)
            {
                info.InteractInfo.Add(
                    new ITEM_STAR_UP_EFFECT_INTERACT_INFO
                    {
                        ConfigId = star.ID,
                        Rank = best,
                        RewardRank = data.Paid.GetValueOrDefault(chain),
                    }
                );
            }
        }

        return info;
    }

    private static S_ITEM_STAR_UP_EFFECT UseEffect(Player player, C_ITEM_STAR_UP_EFFECT request)
    {
        var item = player.Island.Get(request.ItemId);
        var row = World.ItemDefOf(item.ConfigId);
        // The client may ask for any star up to the building's own, so a building with three stars
        // keeps the effects of the first two.
        var star = StarsOf(row.KeyChain).FirstOrDefault(each => each.Star == request.Star);
        Refused.Unless(
            item.Location == ItemLocation.OnLand && star != null && row.Star >= star.Star,
            Refusal.Condition,
            $"Item '{item.ItemId}' doesn't have {request.Star} stars, or isn't on land."
        );
        var reply = new S_ITEM_STAR_UP_EFFECT
        {
            ItemId = item.ItemId,
            Star = request.Star,
            Resource = new RESOURCE(),
        };
        var data = player.Get<StarsData>();
        // A star with a mini game gets here only if the request carries a rating. Otherwise the
        // branches below are tried in turn.
        if (star!.MiniGame is { } game && (request.Rank > 0 || request.RewardRank > 0))
        {
            Rate(player, row.KeyChain, game, request, reply);
        }
        else if (star.WeatherCall_Ref is { } call)
        {
            var called = WeatherCalls.Call(player, call, reply.Resource);
            reply.WeatherId = called.WeatherId;
            reply.WeatherStartTime = called.Start;
            reply.WeatherEndTime = called.End;
        }
        else if (star.InteractButton.Exists(static button => button[0] == c_OwnPlay))
        {
            // The gift comes once per star. Later uses succeed with an empty resource.
            if (!data.Thanked.Contains(star.ID))
            {
                data.Thanked.Add(star.ID);
                player.Give(RewardId.ThanksForCompany, 1, reply.Resource);
            }
        }
        else
        {
            // Only the first star of the mirror house is left as a valid case.
            Refused.Unless(
                row.KeyChain == Chain.MirrorHouse && star.Star == 1,
                Refusal.Mismatch,
                $"Star {request.Star} of item '{item.ItemId}' has no effect that can be used."
            );
            // The mirror house gives something only after a while.
            data.CaughtAt = World.CapAtNow(data.CaughtAt);
            // Coming too early isn't refused, but brings nothing. After a gift at 1000, a use at
            // 1599 is empty, and one at 1600 gives again and restarts the wait.
            if (World.Now >= data.CaughtAt + c_BetweenCatches)
            {
                data.CaughtAt = World.Now;
                player.Give(RewardId.RascalsPockets, 1, reply.Resource);
            }
        }

        return reply;
    }

    // Ratings begin with 1, the best. The server trusts the client about the rating, but pays each only once.
    private static void Rate(Player player, int chain, MiniGameType game, C_ITEM_STAR_UP_EFFECT request, S_ITEM_STAR_UP_EFFECT reply)
    {
        const int worst = (int)MiniGameRating.D;
        var data = player.Get<StarsData>();
        // Lower numbers are better, so a chain without an entry starts at the worst rating, both
        // for the best result and for the last one paid.
        int best = data.Best.GetValueOrDefault(chain, worst);
        int paid = data.Paid.GetValueOrDefault(chain, worst);
        // A reported result only updates the best one and pays nothing. The reply holds the best
        // so far: with 2 on record, a result of 3 returns 2.
        if (request.Rank > 0)
        {
            reply.Rank = Math.Min(best, request.Rank);
            data.Best[chain] = reply.Rank;
            return;
        }

        // Claims must go from worse to better. With a best of 2, the player can claim 3 and then
        // 2, but after claiming 2 the reward for 3 is lost. The worst rating can't be claimed,
        // since paid starts there.
        Refused.Unless(
            request.RewardRank >= best && request.RewardRank < paid,
            Refusal.Condition,
            $"Rating {request.RewardRank} wasn't reached, or its reward was claimed: the best so far is {best}."
        );
        data.Paid[chain] = request.RewardRank;
        reply.RewardRank = request.RewardRank;
        var reward = World
            .Tables.DTBuildingGameReward.GetOrDefault(game)
            ?.Rank.Find(each => (int)each.MiniGameRating == request.RewardRank);
        player.Give(reward?.ID ?? 0, 1, reply.Resource);
    }
}
