using GameExpand;
using MergeItem;

namespace Vantry.Server;

/// <summary>Requests for single items: locking, selling, counting, and buying copies.</summary>
internal sealed class SingleThings : Feature
{
    public SingleThings()
    {
        OnGive(
            ConfigIdType.ItemId,
            static (player, id, count, resource) =>
            {
                for (int i = 0; i < count; i++)
                {
                    if (World.Tables.DTLanternDef.GetOrDefault(id) != null)
                    {
                        Lanterns.Give(player, id, resource);
                    }
                    else
                    {
                        resource.WaitPlaceItems.Add(CreateItemOrSite(player, id));
                    }
                }
            }
        );
        OnCommand<C_ITEM_LOCK, S_ITEM_LOCK>(SetLock);
        OnCommand<C_ITEM_SELL, S_ITEM_SELL>(Sell);
        OnQuery<C_GET_ITEM_NUM, S_GET_ITEM_NUM>(Count);
        OnCommand<C_UNLOCK_COPY_ITEM, S_UNLOCK_COPY_ITEM>(UnlockCopy);
        OnCommand<C_DELETE_COPY_ITEM, S_DELETE_COPY_ITEM>(DeleteCopy);
    }

    private static S_ITEM_LOCK SetLock(Player player, C_ITEM_LOCK request)
    {
        var item = player.Island.Get(request.ItemId);
        Refused.Unless(!World.ItemDefOf(item.ConfigId).CantLock, Refusal.NotNow, $"{item} can't be locked.");
        item.Lock = request.Lock ?? false;
        return new S_ITEM_LOCK();
    }

    private static S_DELETE_COPY_ITEM DeleteCopy(Player player, C_DELETE_COPY_ITEM request)
    {
        var jar = player.Island.Get(request.ItemId);
        Refused.Unless(
            jar.ExpireTime > 0 && World.Now + World.ClockTolerance >= jar.ExpireTime,
            Refusal.NotNow,
            "The time of the copy isn't over yet."
        );
        player.Island.Remove(jar);
        return new S_DELETE_COPY_ITEM();
    }

    /// <summary>Gives the player what is in a thing that is about to be removed: what was made there, and what it was charged with.</summary>
    public static void GiveContents(Player player, ITEM item, RESOURCE resource)
    {
        Machines.GiveContents(player, item, resource);
        ItemGenerators.GiveContents(player, item, resource);
        Charging.GiveContents(player, item, resource);
    }

    // Houses that elves have to build are created as a building site.
    private static ITEM CreateItemOrSite(Player player, int id)
    {
        int site = World.ItemDefOf((uint)id).BuildSitePrefab ?? 0;
        var item = player.Island.Create(site != 0 ? site : id);
        item.ItemConfigId = site != 0 ? (uint)id : 0;
        return item;
    }

    private static S_UNLOCK_COPY_ITEM UnlockCopy(Player player, C_UNLOCK_COPY_ITEM request)
    {
        var jar = player.Island.ItemAt(request.BeforeCoord);
        Refused.Unless(
            jar.ConfigId == World.Tables.DTGlobalConstant.Data.CopyJarID && World.Now <= jar.ExpireTime + World.ClockTolerance,
            Refusal.NotNow,
            $"{jar} holds no copy, or its time is over."
        );
        int cost = World.ItemDefOf(jar.ItemConfigId).CopyCost;
        var reply = new S_UNLOCK_COPY_ITEM { OperationCode = request.OperationCode, Resource = new RESOURCE() };
        player.Island.Remove(jar);
        reply.Resource.DeleteItemIds.Add(jar.ItemId);
        if (request.Type == GlassPotPayment.Advert)
        {
            Refused.Unless(
                cost <= World.Tables.DTGlobalConstant.Data.CopyAds,
                Refusal.NotNow,
                $"The copy costs {cost} diamonds, too many for an advert."
            );
            Adverts.ConsumeView(player);
        }
        else
        {
            player.Pay(CurrencyType.Diamond, cost, reply.Resource);
        }

        var copy = player.Island.Create((int)jar.ItemConfigId, request.AfterCoord);
        if (request.AfterCoord != null)
        {
            reply.Resource.AddItems.Add(copy);
        }
        else
        {
            reply.Resource.AddBubble.Add(player.Island.PackIntoBubble([copy]));
        }

        return reply;
    }

    private static S_ITEM_SELL Sell(Player player, C_ITEM_SELL request)
    {
        var item = player.Island.Get(request.ItemId);
        var row = World.ItemDefOf(item.ConfigId);
        bool maySell = row.CouldSell && (row.CustomFunction != Categories.GlassPot || Rights.Has(player, RightsType.GlassSellEnble));
        Refused.Unless(maySell && item is { Location: ItemLocation.OnLand, Lock: not true }, Refusal.NotNow, $"{item} can't be sold.");
        bool isLastHouse =
            row.IsElfHouse
            && player.Island.Items.Count(static each => each.Location == ItemLocation.OnLand && World.ItemDefOf(each.ConfigId).IsElfHouse)
                <= 1;
        Refused.Unless(!isLastHouse, Refusal.NotNow, "The last home of the elves can't be sold.");
        player.Island.Remove(item);
        var reply = new S_ITEM_SELL { Resource = new RESOURCE() };
        GiveContents(player, item, reply.Resource);
        reply.Resource.DeleteItemIds.Add(item.ItemId);
        // If the purse is full, the player gets no gold for it.
        if (!Purses.IsFull(player, CurrencyType.Gold))
        {
            player.Give((int)CurrencyType.Gold, row.SellValue, reply.Resource);
        }

        return reply;
    }

    // The client recognizes the answer to its request by the first id in it, so every id is answered, even with 0.
    private static S_GET_ITEM_NUM Count(Player player, C_GET_ITEM_NUM request)
    {
        return new S_GET_ITEM_NUM
        {
            MergeMap = { CountEach(Bag.UsableIslandItems(player)) },
            Backpack = { CountEach(player.Get<BagData>().Things.Select(static packed => packed.Item)) },
        };

        IEnumerable<ITEM_NUM_INFO> CountEach(IEnumerable<ITEM> items)
        {
            var counts = items.CountBy(static item => (int)item.ConfigId).ToDictionary();
            return request.ConfigIds.Distinct().Select(id => new ITEM_NUM_INFO { ConfigId = id, Num = counts.GetValueOrDefault(id) });
        }
    }
}
