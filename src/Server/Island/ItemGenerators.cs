/*
 * Runs the production of items from times and counters stored on each ITEM, without a timer here.
 * Recharge refills taps and Produce adds what an elf has made; both work out how many whole
 * periods have passed and move the start time on by them. They must therefore run before the
 * counters are read, and CatchUp runs both for all items on land. The handlers check the item,
 * change it, give the output into the reply's Resource, and then report deeds from what that
 * Resource holds.
 */
using MergeItem;
using COORD = CommonMap.COORD;

namespace Vantry.Server;

/// <summary>Items that produce others: when tapped, after some time, when an elf works with them, or when their life ends.</summary>
internal sealed class ItemGenerators : Feature
{
    // Elves may fill a few bubbles while a tap is on its way.
    private const int c_ExtraBubbles = 3;

    public ItemGenerators()
    {
        OnCommand<C_ITEM_CLICK_GENERATE, S_ITEM_CLICK_GENERATE>(Tap);
        OnCommand<C_ITEM_NEARBY_CREATE, S_ITEM_NEARBY_CREATE>(CreateNearby);
        OnCommand<C_ITEM_DIE_TIME, S_ITEM_DIE_TIME>(Die);
        OnCommand<C_ELF_INTERACT, S_ELF_INTERACT>(Interact);
        OnCommand<C_ELF_INTERACT_CANCEL, S_ELF_INTERACT_CANCEL>(CancelInteraction);
        OnCommand<C_ELF_INTERACT_GET_ITEM, S_ELF_INTERACT_GET_ITEM>(Collect);
        OnCommand<C_USE_OVERFLOW_CURRENCY, S_USE_OVERFLOW_CURRENCY>(PickUp);
    }

    private static S_ELF_INTERACT_CANCEL CancelInteraction(Player player, C_ELF_INTERACT_CANCEL request)
    {
        var item = player.Island.Get(request.ItemId);
        // The elves are collected before ReleaseElf clears the id by which they are found. If no
        // elf matches, only the item is released.
        ELF[] elves = [.. player.Data.Elfs.Where(elf => elf.ElfId == item.InteractElfId)];
        Array.ForEach(elves, static elf => elf.Action = Elves.Idle);
        ReleaseElf(item);
        return new S_ELF_INTERACT_CANCEL
        {
            Resource = new RESOURCE { ChangeItems = { item }, ChangeElfs = { elves } },
        };
    }

    /// <summary>Produces everything that became ready while the player was away.</summary>
    public static void CatchUp(Player player)
    {
        foreach (var item in player.Island.Items.Where(static item => item.Location == ItemLocation.OnLand))
        {
            // Recharge goes first because it also caps the item's times, including the
            // InteractStartTime that Produce reads next.
            Recharge(player, item, World.Now);
            Produce(item, World.Now);
        }
    }

    /// <summary>Called when an elf goes away. Returns the items that it was using.</summary>
    public static ITEM[] ReleaseItemsOf(Player player, ELF elf)
    {
        // The array fixes the result before the ids are cleared; a query evaluated later would
        // find nothing. The caller has to report these items to the client.
        ITEM[] left = [.. player.Island.Items.Where(item => item.InteractElfId == elf.ElfId)];
        Array.ForEach(left, ReleaseElf);
        return left;
    }

    /// <summary>Lets an item without its elf. What the elf has produced so far stays in the item.</summary>
    public static void ReleaseElf(ITEM item)
    {
        if (item.InteractElfId != "")
        {
            // This must come before the id is cleared, because Produce adds nothing to an item
            // without an elf. An unfinished period is lost.
            Produce(item, World.Now);
            item.InteractElfId = "";
        }
    }

    /// <summary>Gives the player what an elf has produced in an item that is about to be removed.</summary>
    public static void GiveContents(Player player, ITEM item, RESOURCE resource)
    {
        // Settles the elf's work first, so that periods finished since the last request are paid
        // out too. The count isn't lowered afterwards, so call this once per item, just before its
        // removal.
        ReleaseElf(item);
        if (item.InteractItemCount > 0)
        {
            player.Give(World.ItemDefOf(item.ConfigId).InteractCreate, item.InteractItemCount, resource);
        }
    }

    private static S_ITEM_CLICK_GENERATE Tap(Player player, C_ITEM_CLICK_GENERATE request)
    {
        var item = player.Island.ItemAt(new COORD { X = request.X, Y = request.Y });
        var row = World.ItemDefOf(item.ConfigId);
        int now = World.Now;
        // The tolerance is added to the time so that a tap sent slightly before the refill by the
        // server's clock still finds it ready.
        Recharge(player, item, now + World.ClockTolerance);
        Refused.Unless(
            row.TapCreate != 0 && item is { Location: ItemLocation.OnLand, CanClickCount: > 0 },
            Refusal.NotNow,
            $"{item} has no taps left now."
        );
        // Other taps on a locked item are allowed.
        Refused.Unless(
            item.Lock != true || !row.IsLastTap(item.ResidueClickCount),
            Refusal.NotNow,
            $"{item} is locked, and its last tap would remove it."
        );
        // What a group gives is drawn at random, so lack of room is only checked for items that always give the same.
        Refused.Unless(
            World.Tables.DTItemDef.GetOrDefault(row.TapCreate) is not { } thing || player.Island.HasRoomFor(thing, c_ExtraBubbles),
            Refusal.Place,
            $"There is no room for {row.TapCreate}."
        );
        // The time to refill starts with the first tap on a full store.
        if (item.CanClickCount >= row.TapStorageCount)
        {
            // Recharge leaves the unfinished part of a period in LastClickTime. With a period of
            // 60 and 50 seconds passed, the first refill after this tap would otherwise come after
            // 10 seconds.
            item.LastClickTime = (uint)now;
        }

        item.CanClickCount--;
        var reply = new S_ITEM_CLICK_GENERATE { OperationCode = request.OperationCode, Resource = new RESOURCE() };
        // The order matters: the remaining taps are only lowered for items with a limit, and for
        // those even if the item stays when they run out.
        if (row.TapMaxCount > 0 && --item.ResidueClickCount <= 0 && row.TapMaxThenDie)
        {
            player.Island.Remove(item);
            reply.Resource.DeleteItemIds.Add(item.ItemId);
        }
        else
        {
            reply.Resource.ChangeItems.Add(item);
        }

        // A TapCreationCount of 0 still gives one.
        player.Give(row.TapCreate, Math.Max(1, row.TapCreationCount), reply.Resource);
        // A tap that removes the item counts as using it. It also counts as a tap, except if the item only gave a currency.
        bool isUsed = reply.Resource.DeleteItemIds.Count > 0;
        if (isUsed)
        {
            player.ReportDeed(Condition.Use, row.ID, place: item.Coord);
        }

        // A tap that leaves the item in place is reported as TapCreate even if it gave a currency.
        // One that removes it is reported as Use, and as TapCreate too unless it gave a currency.
        if (!isUsed || World.Tables.GetConfigIdType(row.TapCreate) != ConfigIdType.CurrencyId)
        {
            player.ReportDeed(Condition.TapCreate, row.ID, place: item.Coord);
        }

        // Must follow Give, because it reads what Give has entered in the resource.
        ReportCreated(player, reply.Resource);
        return reply;
    }

    // Limits the item's times after the clock was set back, so that the player doesn't have to wait for them.
    private static void CapTimesAtNow(ITEM item, int now)
    {
        var row = World.ItemDefOf(item.ConfigId);
        item.LastClickTime = Math.Min(item.LastClickTime, (uint)now);
        item.NearbyCreateLastTime = Math.Min(item.NearbyCreateLastTime, now);
        item.InteractStartTime = Math.Min(item.InteractStartTime, now);
        // Start times are capped at now, but end times at now plus their full length: with now at
        // 1000 and a lifetime of 600, a DieTime of 5000 becomes 1600. An end time of 0 stays 0.
        item.ChargeCdTime = Math.Min(item.ChargeCdTime, now + row.ChargingCD);
        item.DieTime = Math.Min(item.DieTime, now + row.Lifetime);
        item.ExpireTime = Math.Min(item.ExpireTime, (uint)(now + Merging.CopyLifeSeconds));
    }

    // For tasks, what items give counts as created, like the products of merges.
    private static void ReportCreated(Player player, RESOURCE resource)
    {
        // Each thing is reported singly, so two equal items make two reports. Currencies aren't in
        // these lists and don't count.
        foreach (
            int id in resource
                .WaitPlaceItems.Concat(resource.AddItems)
                .Select(static item => (int)item.ConfigId)
                .Concat(resource.AddElf.Select(static elf => elf.ConfigId ?? 0))
                .ToArray()
        )
        {
            player.ReportDeed(Condition.Create, id);
        }
    }

    private static void Recharge(Player player, ITEM item, int now)
    {
        CapTimesAtNow(item, now);
        var row = World.ItemDefOf(item.ConfigId);
        int period = DRItemDef.ReducedSeconds(row.TapRechargeCD, Rights.ValueOf(player, RightsType.ReduceTapCreateCD));
        // A period of 0 means that taps don't refill, and the check also avoids a division by
        // zero.
        int ready = period > 0 ? (now - (int)item.LastClickTime) / period : 0;
        if (ready > 0)
        {
            // For items with limited taps the store can't hold more than the taps that remain.
            int most = row.TapMaxCount > 0 ? Math.Min(row.TapStorageCount, item.ResidueClickCount) : row.TapStorageCount;
            // With 1 tap stored, 5 ready, room for 4 and 3 remaining, the result is 3. The outer
            // Max keeps a count that is already above the limit from being lowered.
            item.CanClickCount = (uint)Math.Max((int)item.CanClickCount, Math.Min(most, (int)item.CanClickCount + ready));
            // Moves on by whole periods only, so the rest counts towards the next one: after 150
            // seconds with a period of 60, 2 taps are ready and 30 seconds are kept. Periods
            // beyond a full store are used up as well.
            item.LastClickTime += (uint)(ready * period);
        }
    }

    private static S_ITEM_NEARBY_CREATE CreateNearby(Player player, C_ITEM_NEARBY_CREATE request)
    {
        var reply = new S_ITEM_NEARBY_CREATE { OperationCode = request.OperationCode, Resource = new RESOURCE() };
        int now = World.Now;
        foreach (var batch in request.Batch)
        {
            var item = player.Island.Get(batch.ItemId);
            var row = World.ItemDefOf(item.ConfigId);
            CapTimesAtNow(item, now);
            // A NearbyMaxCount of 0 means no limit. The client chooses the places and may send
            // fewer than NearbyCreationNum; the waiting time starts again all the same.
            Refused.Unless(
                row.NearbyCreate != 0
                    && item.Location == ItemLocation.OnLand
                    && (row.NearbyMaxCount == 0 || item.NearbyCreateResidueCount > 0)
                    && now + World.ClockTolerance
                        >= item.NearbyCreateLastTime
                            + DRItemDef.ReducedSeconds(row.NearbyCreateCD, Rights.ValueOf(player, RightsType.ReduceNearbyCreateCD))
                    && batch.NewItemCoords.Count <= row.NearbyCreationNum,
                Refusal.NotNow,
                $"{item} can't create {batch.NewItemCoords.Count} items around it now."
            );
            // The distance is measured from the item's whole footprint, not from one corner. A
            // negative radius means no limit.
            Refused.Unless(
                row.NearbyCreateRadius < 0
                    || batch.NewItemCoords.All(coord =>
                        Board.FootprintOf(item).RingDistanceTo(new Footprint(coord.X ?? 0, coord.Y ?? 0, 1, 1)) <= row.NearbyCreateRadius
                    ),
                Refusal.Place,
                $"{item} only creates items up to {row.NearbyCreateRadius} tiles away."
            );
            // Set to now rather than moved on by one period, so waiting for several periods still
            // allows only one batch, unlike with taps.
            item.NearbyCreateLastTime = now;
            item.NearbyCreateResidueCount -= row.NearbyMaxCount > 0 ? 1 : 0;
            reply.Resource.ChangeItems.Add(item);
            reply.Resource.AddItems.AddRange(
                batch.NewItemCoords.Select(coord => player.Island.Create(row.NearbyCreate, new COORD { X = coord.X, Y = coord.Y }))
            );
            player.ReportDeed(Condition.NearbyCreate, row.ID);
        }

        // Called once after the loop, because the resource holds the items of all batches; inside
        // the loop earlier ones would be reported again.
        ReportCreated(player, reply.Resource);
        return reply;
    }

    private static S_ITEM_DIE_TIME Die(Player player, C_ITEM_DIE_TIME request)
    {
        var reply = new S_ITEM_DIE_TIME { OperationCode = request.OperationCode, Resource = new RESOURCE() };
        foreach (var batch in request.Batch)
        {
            var item = player.Island.Get(batch.ItemId);
            // A DieTime of 0 means that the item doesn't end by time, so it is refused however
            // long it has stood there.
            Refused.Unless(
                item.DieTime > 0 && World.Now + World.ClockTolerance >= item.DieTime,
                Refusal.NotNow,
                $"The time of {item} isn't over yet."
            );
            player.Island.Remove(item);
            reply.Resource.DeleteItemIds.Add(item.ItemId);
            // DieCreate is a text that may name several rewards, each with its own count.
            foreach (var (id, count) in RewardText.Parse(World.ItemDefOf(item.ConfigId).DieCreate))
            {
                player.Give(id, count, reply.Resource);
            }

            player.ReportDeed(Condition.WaitForDie, (int)item.ConfigId);
        }

        ReportCreated(player, reply.Resource);
        return reply;
    }

    private static S_ELF_INTERACT Interact(Player player, C_ELF_INTERACT request)
    {
        var item = player.Island.Get(request.ItemId);
        // An empty InteractElfId marks an item as unused, so one elf at a time can work with it.
        Refused.Unless(
            item is { Location: ItemLocation.OnLand, InteractElfId: "" } && World.ItemDefOf(item.ConfigId).CanProduceInteractive,
            Refusal.NotNow,
            $"No elf can work with {item} now."
        );
        var elf = Elves.Get(player, request.ElfId);
        Refused.Unless(Elves.IsFree(elf), Refusal.Mismatch, $"Elf '{request.ElfId}' isn't free.");
        // The elf's Action and the item's InteractElfId belong together. Whoever ends the work
        // must reset both, as CancelInteraction does; ReleaseElf only clears the item's side.
        elf.Action = Elves.Interacting;
        item.InteractElfId = request.ElfId;
        // The first period starts now, so time before the elf came produces nothing.
        item.InteractStartTime = World.Now;
        return new S_ELF_INTERACT
        {
            Resource = new RESOURCE { ChangeItems = { item }, ChangeElfs = { elf } },
        };
    }

    private static S_ELF_INTERACT_GET_ITEM Collect(Player player, C_ELF_INTERACT_GET_ITEM request)
    {
        var item = player.Island.Get(request.ItemId);
        // Brings the count up to date before it is checked. Things made by an elf that has since
        // left can be collected too, as they stay in the count.
        Produce(item, World.Now + World.ClockTolerance);
        Refused.Unless(item is { Location: ItemLocation.OnLand, InteractItemCount: > 0 }, Refusal.NotNow, $"{item} has nothing ready.");
        // One request takes one thing, and the elf goes on working.
        item.InteractItemCount--;
        var reply = new S_ELF_INTERACT_GET_ITEM { Resource = new RESOURCE { ChangeItems = { item } } };
        player.Give(World.ItemDefOf(item.ConfigId).InteractCreate, 1, reply.Resource);
        player.ReportDeed(Condition.HarvestFrom, (int)item.ConfigId, place: item.Coord);
        ReportCreated(player, reply.Resource);
        return reply;
    }

    // An elf that works with an item produces one thing in each period, up to the item's limit.
    private static void Produce(ITEM item, int now)
    {
        var row = World.ItemDefOf(item.ConfigId);
        // Without an elf, a product or a period nothing is ready; the check on InteractTime also
        // prevents a division by zero.
        int ready =
            item.InteractElfId != "" && row is { InteractCreate: not 0, InteractTime: > 0 }
                ? (now - item.InteractStartTime) / row.InteractTime
                : 0;
        if (ready > 0)
        {
            // An InteractStorageCount of 0 or less means no limit.
            int most = row.InteractStorageCount > 0 ? row.InteractStorageCount : int.MaxValue;
            // With a period of 30, a start at 100 and now at 175, 2 are ready. If 3 are stored and
            // the limit is 4, the count becomes 4 and one is lost; the start moves to 160, which
            // keeps 15 seconds.
            item.InteractItemCount = Math.Min(most, item.InteractItemCount + ready);
            item.InteractStartTime += ready * row.InteractTime;
        }
    }

    // Takes coins from a pile on the island. They lie there because the purse was full.
    private static S_USE_OVERFLOW_CURRENCY PickUp(Player player, C_USE_OVERFLOW_CURRENCY request)
    {
        var pile = player.Island.Get(request.ItemId);
        var currency = World.ItemDefOf(pile.ConfigId).OverflowCurrencyType;
        // The purse only has to have some room; the pile's quantity isn't compared with it.
        Refused.Unless(
            currency != CurrencyType.None && pile is { Location: ItemLocation.OnLand, Lock: not true } && !Purses.IsFull(player, currency),
            Refusal.NotNow,
            $"{pile} holds no currency, is locked, or doesn't fit into the purse."
        );
        player.Island.Remove(pile);
        var reply = new S_USE_OVERFLOW_CURRENCY
        {
            OperationCode = request.OperationCode,
            Resource = new RESOURCE { DeleteItemIds = { pile.ItemId } },
        };
        // The pile is already off the island here, but its object still holds the quantity, which
        // is given in one go.
        player.Give((int)currency, pile.OverflowCurrencyQuantity, reply.Resource);
        return reply;
    }
}
