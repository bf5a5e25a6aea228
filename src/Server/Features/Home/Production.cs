/*
 * Runs each workshop as a queue of timed batches, kept in ProductionData under the building's
 * BuildID. A batch stores only its start and its length, and whether it is done is worked out from
 * the clock when somebody asks, so no timer runs. Make appends a batch behind the last one, and
 * CollectGoods hands over finished ones and removes them. The queue's order in the list is the
 * order of work, and RescheduleBatches relies on it to close gaps after SpeedUp or Retime changed
 * a length.
 */
using Home;
using HomeBuild;

namespace Vantry.Server;

/// <summary>Workshops, which make goods in batches, one after the other.</summary>
internal sealed class Production : Facility
{
    public Production()
        : base(BuildType.ProductBuild)
    {
        OnCommand<C_HOME_BUILD_PRODUCT, S_HOME_BUILD_PRODUCT>(Make);
        OnCommand<C_HOME_GET_PRODUCT, S_HOME_GET_PRODUCT>(CollectGoods);
        OnCommand<C_HOME_UNLOCK_PRODUCT_QUEUE, S_HOME_UNLOCK_PRODUCT_QUEUE>(BuySlot);
    }

    /// <summary>The goods that the player's repaired workshops can make.</summary>
    public static IEnumerable<int> FormulasOf(Player player) =>
        House
            .All(player)
            .Where(static house => !house.IsRuin && house.Row.BuildType == BuildType.ProductBuild)
            .SelectMany(static house => HomeRules.Formulas(World.Tables, house.Row, house.Level).Keys);

    /// <summary>Adapts all batches after the speed of work has changed. Returns the workshops with changed batches.</summary>
    public static IEnumerable<PRODUCT_BUILD> RetimeAll(Player player) =>
        [
            .. House
                .All(player)
                .Where(static house => house.Row.BuildType == BuildType.ProductBuild)
                .Select(static house => new PRODUCT_BUILD { BuildItemId = house.Item.ItemId, ProductQueue = { Retime(house) } })
                .Where(static house => house.ProductQueue.Count > 0),
        ];

    public override void Describe(House house, BUILD_INFO info)
    {
        // Start times are brought up to date first, because the batches are only copied into the
        // message below.
        RescheduleBatches(house);
        info.ProductBuildInfo.Add(
            new PRODUCT_BUILD
            {
                BuildItemId = house.Item.ItemId,
                ConfigId = house.Row.BuildID,
                Location = house.Item.Location,
                Level = house.Data.Level,
                ElfId = house.Data.ElfId,
                ProductQueueMax = SlotsOf(house),
                ProductQueueCount = WorkshopOf(house).Batches.Count,
                ProductQueue = { WorkshopOf(house).Batches.Select(Describe) },
            }
        );
    }

    // The elf can't be changed while something is being made.
    public override void OnWorkerChanged(House house, S_HOME_BUILD_SET_ELF reply) =>
        Refused.Unless(
            WorkshopOf(house).Batches.Count == 0,
            Refusal.NotNow,
            "The elf can't be changed while goods are being made, or wait to be collected."
        );

    /// <summary>
    /// Only a batch that has begun and isn't done can be sped up. One that still waits has a start
    /// in the future and is refused.
    /// </summary>
    public override void SpeedUp(House house, C_HOME_ACCELERATE_TIME request, S_HOME_ACCELERATE_TIME reply)
    {
        var batch = WorkshopOf(house).Batches.FirstOrDefault(each => each.Key == request.Key);
        Refused.Unless(
            batch != null && batch.StartAt <= World.Now + World.ClockTolerance && !IsDone(batch),
            Refusal.NotNow,
            $"Batch {request.Key} isn't being made."
        );
        // StartAt stays as it is, so a smaller length brings the end nearer. The reschedule below
        // then pulls the waiting batches forward.
        batch!.Seconds = HomeRules.SecondsAfterSpeedUp(batch.Seconds, request.ConsumeTime, World.Now - batch.StartAt);
        reply.WaitTime = batch.Seconds;
        RescheduleBatches(house);
        // The batch that was sped up is sent even if it is done now. Other finished batches are
        // left out, as their times didn't change.
        reply.ProductQueue.Add(WorkshopOf(house).Batches.Where(each => each == batch || !IsDone(each)).Select(Describe));
    }

    /// <summary>
    /// The formula and the free place are checked before the player pays, and the batch is added
    /// last, so a refused request leaves the queue as it was.
    /// </summary>
    private static S_HOME_BUILD_PRODUCT Make(Player player, C_HOME_BUILD_PRODUCT request)
    {
        var house = House.RequireRepaired(player, request.BuildItemId, BuildType.ProductBuild);
        Refused.Unless(
            HomeRules.Formulas(World.Tables, house.Row, house.Level).TryGetValue(request.MakeConfigId, out int quantity),
            Refusal.Condition,
            $"This workshop can't make {request.MakeConfigId} at level {house.Level}."
        );
        var batches = WorkshopOf(house).Batches;
        Refused.Unless(batches.Count < SlotsOf(house), Refusal.Busy, $"All {batches.Count} places of the workshop are taken.");
        var reply = new S_HOME_BUILD_PRODUCT { BuildItemId = request.BuildItemId, Resource = new RESOURCE() };
        player.Pay(World.Tables.DTHomeItemDef[request.MakeConfigId].ProductNeeded, reply.Resource);
        // The length is stored twice. Seconds is what the batch really takes and may shrink
        // through SpeedUp, while FullSeconds keeps the length at the speed of work it was set for,
        // which Retime needs as its base.
        int seconds = SecondsOf(house, request.MakeConfigId);
        // Keys count up from the highest in the queue. An empty queue yields 0, so its first batch
        // gets key 1, and 0 stays free to mean all batches in CollectGoods. The start is the
        // latest end in the queue, but not before now: with ends at 100 and 160, a batch ordered
        // at 130 starts at 160.
        var batch = new BatchData
        {
            Key = batches.Select(static each => each.Key).DefaultIfEmpty().Max() + 1,
            ConfigId = request.MakeConfigId,
            Quantity = quantity + (int)player.Bonuses.Of(AttrType.XXProductionAdd, request.MakeConfigId).Amount,
            StartAt = Math.Max(World.Now, batches.Select(EndOf).DefaultIfEmpty().Max()),
            Seconds = seconds,
            FullSeconds = seconds,
        };
        batches.Add(batch);
        reply.AddProductQueue = Describe(batch);
        return reply;
    }

    /// <summary>
    /// Key 0 collects all finished batches, another key just that one. The space is checked for all
    /// of them together, so either everything asked for is handed over or nothing.
    /// </summary>
    private static S_HOME_GET_PRODUCT CollectGoods(Player player, C_HOME_GET_PRODUCT request)
    {
        var house = House.RequireRepaired(player, request.BuildItemId, BuildType.ProductBuild);
        var data = WorkshopOf(house);
        // This has to be an array of its own, because the loop below removes batches from the list
        // that is filtered here.
        BatchData[] done = [.. data.Batches.Where(batch => IsDone(batch) && (request.Key == 0 || batch.Key == request.Key))];
        Refused.Unless(done.Length > 0, Refusal.NotNow, "No batch is done yet.");
        // Goods that take up no space don't count. Batches of 3 and 5 that need space and one of 4
        // that doesn't make 8.
        int neededSpace = done.Where(static batch => World.Tables.DTHomeItemDef[batch.ConfigId].TakeUpSpace)
            .Sum(static batch => batch.Quantity);
        int freeSpace = Warehouse.FreeSpaceOf(player);
        Refused.Unless(neededSpace <= freeSpace, Refusal.Place, $"The warehouse has room for {freeSpace} more goods, not {neededSpace}.");
        var reply = new S_HOME_GET_PRODUCT
        {
            BuildItemId = request.BuildItemId,
            Key = request.Key,
            Resource = new RESOURCE(),
        };
        foreach (var batch in done)
        {
            player.Give(batch.ConfigId, batch.Quantity, reply.Resource);
            player.ReportDeed(Condition.MockProduct, batch.ConfigId, batch.Quantity);
            data.Batches.Remove(batch);
        }

        // A request for a single batch has its key in the reply already, so the list of keys is
        // only filled when all were asked for.
        if (request.Key == 0)
        {
            reply.KeyIds.Add(done.Select(static batch => (uint)batch.Key));
            // The client shows the market's coins that were found here as coming out of the house.
            reply.Count = player.Pushes.OfType<Activity.S_ACTIVITY_WEEK_NORMAL_DROP>().Sum(static drop => drop.Count);
        }

        return reply;
    }

    /// <summary>
    /// The price depends on how many places there are now, and no price means that the limit is
    /// reached. MoreSlots holds only the bought places; SlotsOf adds those the building starts
    /// with.
    /// </summary>
    private static S_HOME_UNLOCK_PRODUCT_QUEUE BuySlot(Player player, C_HOME_UNLOCK_PRODUCT_QUEUE request)
    {
        var house = House.RequireRepaired(player, request.BuildItemId, BuildType.ProductBuild);
        var price = HomeRules.NextSlotPrice(house.Row, SlotsOf(house));
        Refused.Unless(price != null, Refusal.NotNow, $"The workshop can't have more than {SlotsOf(house)} places.");
        var reply = new S_HOME_UNLOCK_PRODUCT_QUEUE { BuildItemId = request.BuildItemId, Resource = new RESOURCE() };
        player.Pay([price], reply.Resource);
        WorkshopOf(house).MoreSlots++;
        reply.ProductQueueMax = SlotsOf(house);
        return reply;
    }

    // Sets the time of all batches that aren't done yet, by the current speed.
    private static IEnumerable<HOME_ITEM_PRODUCT_QUEUE> Retime(House house)
    {
        // The array fixes which batches are reported before any time changes, so one that becomes
        // done through the new speed is still in the answer.
        BatchData[] waiting = [.. WorkshopOf(house).Batches.Where(static batch => !IsDone(batch))];
        foreach (var batch in waiting)
        {
            int full = SecondsOf(house, batch.ConfigId);
            // A batch that hasn't begun has a start in the future, which would give a negative
            // number here. It counts as 0 seconds gone.
            int gone = Math.Clamp(World.Now - batch.StartAt, 0, batch.Seconds);
            if (full != batch.FullSeconds)
            {
                // Only the rest of the work is scaled, and rounded up. With 100 seconds at the old
                // speed, 40 of them gone and 80 at the new speed, the rest of 60 becomes 48 and
                // the batch takes 88 in all. The lower limit of 1 avoids a division by zero.
                batch.Seconds = gone + (int)Math.Ceiling((batch.Seconds - gone) * (double)full / Math.Max(1, batch.FullSeconds));
                batch.FullSeconds = full;
            }
        }

        RescheduleBatches(house);
        return waiting.Select(Describe);
    }

    // Sets when each batch begins: after the one before it, the first one at once.
    private static void RescheduleBatches(House house)
    {
        // The earliest time at which the next batch in the list can begin.
        int free = World.Now;
        foreach (var batch in WorkshopOf(house).Batches)
        {
            // A batch that has begun keeps its start, or its progress would be lost. If it is 100
            // now and the first batch ends at 120, a second one set for 150 moves to 120, and a
            // third follows the second's new end.
            if (batch.StartAt > World.Now)
            {
                batch.StartAt = free;
            }

            free = Math.Max(free, EndOf(batch));
        }
    }

    /// <summary>
    /// Reads the bonuses that the house has at this moment, so the result for the same product can
    /// change. Stored batches don't follow by themselves; that is what RetimeAll is for.
    /// </summary>
    private static int SecondsOf(House house, int product) =>
        HomeRules.BatchSeconds(World.Tables.DTHomeItemDef[product], house.Row.BuildID, house.Bonuses);

    private static int SlotsOf(House house) => house.Row.InitQueue + WorkshopOf(house).MoreSlots;

    private static int EndOf(BatchData batch) => batch.StartAt + batch.Seconds;

    /// <summary>
    /// The tolerance lets a batch count as done slightly before its end: with a tolerance of 2, one
    /// that ends at 102 is done at 100.
    /// </summary>
    private static bool IsDone(BatchData batch) => EndOf(batch) <= World.Now + World.ClockTolerance;

    /// <summary>
    /// RequestTime is the start of the work, not the moment of the order, and lies in the future
    /// for a batch that waits.
    /// </summary>
    private static HOME_ITEM_PRODUCT_QUEUE Describe(BatchData batch) =>
        new()
        {
            Key = batch.Key,
            ConfigId = batch.ConfigId,
            ProductQuantity = batch.Quantity,
            RequestTime = batch.StartAt,
            WaitTime = batch.Seconds,
        };

    /// <summary>
    /// Adds an empty entry at the first access, so callers never have to handle a missing workshop,
    /// and even a mere look can create one.
    /// </summary>
    private static WorkshopData WorkshopOf(House house)
    {
        var all = house.Player.Get<ProductionData>().Workshops;
        if (!all.TryGetValue(house.Row.BuildID, out var data))
        {
            data = new WorkshopData();
            all.Add(house.Row.BuildID, data);
        }

        return data;
    }
}
