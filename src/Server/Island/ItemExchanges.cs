/*
 * Answers requests about single items of a player, once Register has connected the handlers.
 * Handlers that change something load the items, refuse what isn't allowed, and only then touch
 * the player's data. What they remove, create or pay is collected in the Resource of the reply, so
 * a new step that changes items must be entered there too. Counting only reads.
 */
using GameExpand;
using MergeItem;
using COORD = CommonMap.COORD;

namespace Vantry.Server;

/// <summary>What the player does with single things: locks, sells and counts them, buys copies, and raises their stars.</summary>
internal static class ItemExchanges
{
    private const int c_ForVideo = 2;

    public static void Register()
    {
        Exchange.On<C_ITEM_LOCK, S_ITEM_LOCK>(static (player, request) =>
        {
            var item = player.Get(request.ItemId);
            Refused.Unless(!World.ItemOf(item.ConfigId).CantLock, Refused.NotNow, $"{item} can't be locked.");
            // A request without a Lock value unlocks the item.
            item.Lock = request.Lock ?? false;
            return new S_ITEM_LOCK();
        });
        Exchange.On<C_ITEM_SELL, S_ITEM_SELL>(Sell);
        Exchange.On<C_ITEM_STAR_UP, S_ITEM_STAR_UP>(RaiseStar);
        Exchange.On<C_GET_ITEM_NUM, S_GET_ITEM_NUM>(Count);
        Exchange.On<C_UNLOCK_COPY_ITEM, S_UNLOCK_COPY_ITEM>(UnlockCopy);
        Exchange.On<C_DELETE_COPY_ITEM, S_DELETE_COPY_ITEM>(static (player, request) =>
        {
            var pot = player.Get(request.ItemId);
            // An ExpireTime of 0 means there is no time limit to run out, so such an item can't be
            // deleted this way. The patience lets a request come slightly early.
            Refused.Unless(pot.ExpireTime > 0 && World.Now + World.Patience >= pot.ExpireTime, Refused.NotNow, "The copy has time left.");
            player.Remove(pot);
            return new S_DELETE_COPY_ITEM();
        });
    }

    private static S_UNLOCK_COPY_ITEM UnlockCopy(Player player, C_UNLOCK_COPY_ITEM request)
    {
        var pot = player.At(request.BeforeCoord);
        // The patience here works the other way: the copy can still be bought for that long after
        // ExpireTime.
        Refused.Unless(pot.ConfigId == World.Tables.DTGlobalConstant.Data.CopyJarID && World.Now <= pot.ExpireTime + World.Patience,
            Refused.NotNow,
            "There is no copy any more.");
        Refused.Unless(request.Type != c_ForVideo, Refused.NotNow, "Nobody has seen a video here.");
        // The price belongs to the item inside the pot, not to the pot itself.
        int cost = World.ItemOf(pot.ItemConfigId).CopyCost;
        Refused.Unless(player[CurrencyType.Diamond] >= cost, Refused.NotEnough, "Too few diamonds.");
        var reply = new S_UNLOCK_COPY_ITEM { OperationCode = request.OperationCode, Resource = new RESOURCE() };
        player.Remove(pot);
        reply.Resource.DeleteItemIds.Add(pot.ItemId);
        player.Give((int)CurrencyType.Diamond, -cost, reply.Resource);
        var copy = player.Create((int)pot.ItemConfigId, request.AfterCoord);
        // With a target place the copy is reported as an item on its own. Without one it is
        // packed, and only the bubble is reported.
        if (request.AfterCoord != null)
        {
            reply.Resource.AddItems.Add(copy);
        }
        else
        {
            reply.Resource.AddBubble.Add(player.Pack([copy]));
        }
        return reply;
    }

    private static S_ITEM_SELL Sell(Player player, C_ITEM_SELL request)
    {
        var item = player.Get(request.ItemId);
        var row = World.ItemOf(item.ConfigId);
        Refused.Unless(row.CouldSell && item is { Location: Player.OnLand, Lock: not true }, Refused.NotNow, $"{item} can't be sold.");
        // The item is on land, as checked above, and is still counted here. So a count of 1 means
        // that it is the only house, while with 2 houses either can be sold.
        bool isLastHouse = row.IsElfHouse && player.Data.Items.Count(static each =>
            each.Location == Player.OnLand && World.ItemOf(each.ConfigId).IsElfHouse) <= 1;
        Refused.Unless(!isLastHouse, Refused.NotNow, "The elves need one home.");
        player.Remove(item);
        var reply = new S_ITEM_SELL { Resource = new RESOURCE() };
        reply.Resource.DeleteItemIds.Add(item.ItemId);
        // With a full purse it is thrown away.
        if (player[CurrencyType.Gold] < Player.RoomFor(CurrencyType.Gold))
        {
            player.Give((int)CurrencyType.Gold, row.SellValue, reply.Resource);
        }
        return reply;
    }

    private static S_ITEM_STAR_UP RaiseStar(Player player, C_ITEM_STAR_UP request)
    {
        var item = player.Get(request.ItemId);
        var row = World.ItemOf(item.ConfigId);
        // Distinct keeps an id that is sent twice from adding its experience twice.
        ITEM[] materials = [.. request.Materials.Select(static material => material.ItemId).Distinct().Select(player.Get)];
        // The item itself must meet the same conditions as its materials: on land, not locked, and
        // in the same KeyChain. It can't be its own material.
        Refused.Unless(row.UpgradeableStar && materials.Length > 0 && !materials.Contains(item)
            && materials.Append(item)
                .All(each => each is { Location: Player.OnLand, Lock: not true } && World.ItemOf(each.ConfigId).KeyChain == row.KeyChain),
            Refused.Mismatch, $"These don't raise {item}.");
        var reply = new S_ITEM_STAR_UP { OperationCode = request.OperationCode, Resource = new RESOURCE() };
        int exp = item.StarUpExp;
        foreach (var material in materials)
        {
            // A material brings the value from its table row and what it has collected itself. An
            // item with 3 and a material with 2 in its row and 1 collected make 6.
            exp += World.ItemOf(material.ConfigId).StarUpExp + material.StarUpExp;
            player.Remove(material);
            reply.Resource.DeleteItemIds.Add(material.ItemId);
        }
        item.StarUpExp = exp;
        if (exp < row.StarUpExpNeeded)
        {
            reply.Resource.ChangeItems.Add(item);
            return reply;
        }
        player.Remove(item);
        reply.Resource.DeleteItemIds.Add(item.ItemId);
        // The place is passed as a COORD even if the request has none; X and Y are then unset.
        var next = player.Create(row.StarObj, new COORD { X = request.NewCoord?.X, Y = request.NewCoord?.Y });
        // The surplus moves on to the new item: 25 with 10 needed leaves 15. One request raises
        // one star at most, even if the rest would be enough for another.
        next.StarUpExp = exp - row.StarUpExpNeeded;
        reply.Resource.AddItems.Add(next);
        return reply;
    }

    // The asker finds its question by the first id, so every id is answered.
    private static S_GET_ITEM_NUM Count(Player player, C_GET_ITEM_NUM request) => new()
    {
        MergeMap = { request.ConfigIds.Select(id => new ITEM_NUM_INFO
        {
            ConfigId = id, Num = player.Data.Items.Count(item => item.ConfigId == id && item.Location == Player.OnLand)
        }) }
    };
}
