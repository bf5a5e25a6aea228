/*
 * Runs the island's machines without a timer: what they have made is worked out from the time
 * passed whenever a request or a visit needs it. Most of the state is in the machine's ITEM:
 * AutoStartTime is where the current period began, BreedCd its length in seconds and
 * BreedMaxQuantity the room. Ordinary machines need a master item, kept in MachinesData under the
 * machine's id, and count equal products in BreedQuantity. Weather machines need no master and
 * list their products in BreedConfigIds. Handlers find the machine through Get, and those that
 * take something out or add room call UpdateProducts first.
 */
using MergeItem;
using COORD = CommonMap.COORD;

namespace Vantry.Server;

/// <summary>Machines on the island. They make one thing after another until they are full, also while the player is away.</summary>
internal sealed class Machines : Feature
{
    public Machines()
    {
        OnCommand<C_AUTO_ITEM_SET_MASTER, S_AUTO_ITEM_SET_MASTER>(Fill);
        OnCommand<C_AUTO_ITEM_GET_MASTER, S_AUTO_ITEM_GET_MASTER>(Clear);
        OnCommand<C_AUTO_ITEM_GET_BREED, S_AUTO_ITEM_GET_BREED>(TakeOut);
        OnCommand<C_AUTO_ITEM_ADD_MAX_COUNT, S_AUTO_ITEM_ADD_MAX_COUNT>(Expand);
        OnCommand<C_AUTO_ITEM_ADD_WEATHER_BREED, S_AUTO_ITEM_ADD_WEATHER_BREED>(AddWeatherProduct);
    }

    private static S_AUTO_ITEM_ADD_WEATHER_BREED AddWeatherProduct(Player player, C_AUTO_ITEM_ADD_WEATHER_BREED request)
    {
        var machine = Get(player, request.ItemId);
        // CatchWeather only appends to the list, so skipping the old count leaves exactly the new
        // products for the reply. For a machine of another kind it does nothing, and no ids are
        // added.
        int known = machine.BreedConfigIds.Count;
        // The tolerance lets a client whose clock runs slightly ahead ask for a product that is
        // just about to be ready.
        CatchWeather(player, machine, World.Now + World.ClockTolerance);
        return new S_AUTO_ITEM_ADD_WEATHER_BREED
        {
            ItemId = machine.ItemId,
            AddBreedConfigIds = { machine.BreedConfigIds.Skip(known) },
            BreedLastAt = machine.AutoStartTime,
            NextBreedConfigId = machine.NextBreedConfigId,
        };
    }

    /// <summary>Sets the size of a new machine. One that catches the weather starts at once.</summary>
    public static void Prepare(Player player, ITEM item)
    {
        var row = World.ItemDefOf(item.ConfigId);
        if (!MachineRules.IsMachine(row.CustomFunction))
        {
            return;
        }

        item.MachineCreateTime = World.Now;
        // The size is stored with the item because Expand raises it later; BoughtRoomOf finds the
        // bought part by subtracting the size of the kind again.
        item.BreedMaxQuantity = row.InteractStorageCount;
        // Other machines get their start time and period in Fill, because the period also depends
        // on the master. Here there is none, hence the null.
        if (row.CustomFunction == Categories.TianQiJi)
        {
            item.AutoStartTime = World.Now;
            item.BreedCd = MachineRules.SecondsPerProduct(World.Tables.DTGlobalConstant.Data, row, null);
            item.NextBreedConfigId = Sky.WeatherOf(player)?.TianQiJiCreation ?? 0;
        }
    }

    /// <summary>Adds what the weather brought to machines while the player was away.</summary>
    public static void CatchUp(Player player)
    {
        foreach (
            var item in player
                .Island.Items.Where(static item =>
                    item.Location == ItemLocation.OnLand && MachineRules.IsMachine(World.ItemDefOf(item.ConfigId).CustomFunction)
                )
                .ToArray()
        )
        {
            // The start can lie slightly in the future, because updates with the clock tolerance
            // count periods that end a little after World.Now. It is pulled back to the present
            // before time is counted from it.
            item.AutoStartTime = Math.Min(item.AutoStartTime, World.Now);
            // Does nothing for machines with a master, whose products are counted when a request
            // needs them.
            CatchWeather(player, item, World.Now);
        }
    }

    /// <summary>The room that a machine has besides that of its kind, because it was bought; 0 for other items.</summary>
    public static int BoughtRoomOf(ITEM item)
    {
        var row = World.ItemDefOf(item.ConfigId);
        // With a size of 15 and 10 for the kind, 5 were bought. Max keeps the result from going
        // below 0 if the table's size is larger than the stored one.
        return MachineRules.IsMachine(row.CustomFunction) ? Math.Max(0, item.BreedMaxQuantity - row.InteractStorageCount) : 0;
    }

    /// <summary>The kinds of the items that were put into machines, which make products of them.</summary>
    public static IEnumerable<int> MastersOf(Player player) =>
        player.Get<MachinesData>().Masters.Values.Select(static master => (int)master.ConfigId);

    /// <summary>Gives the player what is in a machine that is about to be removed.</summary>
    public static void GiveContents(Player player, ITEM machine, RESOURCE resource)
    {
        if (!MachineRules.IsMachine(World.ItemDefOf(machine.ConfigId).CustomFunction))
        {
            return;
        }

        // The order matters: products that became ready since the last update must be counted
        // first, and they must be given before TakeMaster, which resets the count and the master
        // that ProductOf needs.
        UpdateProducts(player, machine);
        foreach (var (id, count) in ProductsOf(machine))
        {
            player.Give(id, count, resource);
        }

        // An empty machine and a weather machine have no stored master, so nothing is added for
        // them. Otherwise the master goes back to the player as an item that waits for a place.
        if (TakeMaster(player, machine) is { } master)
        {
            player.Island.AddWaiting(master);
            resource.WaitPlaceItems.Add(master);
        }
    }

    /// <summary>
    /// Finds the machine that a request names, and refuses items that aren't machines or aren't on
    /// land, so the handlers needn't check this again.
    /// </summary>
    private static ITEM Get(Player player, string id)
    {
        var machine = player.Island.Get(id);
        Refused.Unless(
            machine.Location == ItemLocation.OnLand && MachineRules.IsMachine(World.ItemDefOf(machine.ConfigId).CustomFunction),
            Refusal.Mismatch,
            $"{machine} isn't a machine on living land."
        );
        return machine;
    }

    private static bool IsForWeather(ITEM machine) => World.ItemDefOf(machine.ConfigId).CustomFunction == Categories.TianQiJi;

    /// <summary>
    /// The product follows from the kind of the machine and of its master together; 0 means that
    /// there is no master.
    /// </summary>
    private static int ProductOf(ITEM machine) =>
        machine.MasterConfigId == 0
            ? 0
            : MachineRules.ProductOf(World.ItemDefOf(machine.ConfigId).CustomFunction, World.ItemDefOf((uint)machine.MasterConfigId));

    /// <summary>
    /// Lists what is ready as kinds with their counts. A weather list of 7, 7, 9 gives (7, 2) and
    /// (9, 1); another machine gives one pair, or nothing at a count of 0. ToArray fixes the
    /// result, so later changes to the list don't affect it.
    /// </summary>
    private static IEnumerable<(int Id, int Count)> ProductsOf(ITEM machine) =>
        IsForWeather(machine) ? machine.BreedConfigIds.GroupBy(static id => id).Select(static same => (same.Key, same.Count())).ToArray()
        : machine.BreedQuantity > 0 ? [(ProductOf(machine), machine.BreedQuantity)]
        : [];

    // Updates what a machine has made. A full machine starts anew as soon as there is room.
    private static void UpdateProducts(Player player, ITEM machine, int toleranceSeconds = World.ClockTolerance)
    {
        // A positive tolerance already counts products that end a little after the server's time;
        // Clear passes a negative one to leave out those that have only just become ready.
        int now = World.Now + toleranceSeconds;
        if (IsForWeather(machine))
        {
            CatchWeather(player, machine, now);
            return;
        }

        if (machine.MasterConfigId == 0)
        {
            return;
        }

        machine.AutoStartTime = Math.Min(machine.AutoStartTime, World.Now);
        // At least 1, because the lines below divide by it.
        int period = Math.Max(1, machine.BreedCd);
        int past = now - machine.AutoStartTime;
        machine.BreedQuantity = MachineRules.ReadyCount(machine.BreedQuantity, past, period, machine.BreedMaxQuantity);
        // Only whole periods move the start, so the time already spent on the next product is
        // kept. With a start of 1000, a period of 60 and 150 seconds past, the new start is 1120
        // and 30 seconds remain. A full machine starts from World.Now instead, so time spent full
        // earns nothing.
        machine.AutoStartTime =
            machine.BreedQuantity >= machine.BreedMaxQuantity ? World.Now : machine.AutoStartTime + past / period * period;
    }

    // Adds one thing for each period, by the weather at its end.
    private static void CatchWeather(Player player, ITEM machine, int now)
    {
        // CatchUp and AddWeatherProduct pass machines of either kind and rely on this check.
        if (!IsForWeather(machine))
        {
            return;
        }

        // A period of 0 would keep the loop below from ending whenever the weather brings nothing,
        // since neither the time nor the list would move on.
        int period = Math.Max(1, machine.BreedCd);
        // Goes through the periods one by one, because each can have another weather. With a start
        // of 0, a period of 60 and now at 150, it asks for the weather at 60 and at 120. Weather
        // without a product uses up its period all the same.
        while (machine.BreedConfigIds.Count < machine.BreedMaxQuantity && machine.AutoStartTime + period <= now)
        {
            machine.AutoStartTime += period;
            int caught = Sky.WeatherAt(player, machine.AutoStartTime)?.TianQiJiCreation ?? 0;
            if (caught > 0)
            {
                machine.BreedConfigIds.Add(caught);
            }
        }

        // While the machine is full its start moves along with the present, so the first product
        // after it is emptied takes a full period.
        if (machine.BreedConfigIds.Count >= machine.BreedMaxQuantity)
        {
            machine.AutoStartTime = World.Now;
        }

        // This is a forecast from the present weather; what is really added depends on the weather
        // when the period ends.
        machine.NextBreedConfigId = Sky.WeatherOf(player)?.TianQiJiCreation ?? 0;
    }

    private static S_AUTO_ITEM_SET_MASTER Fill(Player player, C_AUTO_ITEM_SET_MASTER request)
    {
        var machine = Get(player, request.AutoItemId);
        var master = player.Island.Get(request.MasterItemId);
        var machineRow = World.ItemDefOf(machine.ConfigId);
        var masterRow = World.ItemDefOf(master.ConfigId);
        // A machine holds one master at a time. A Lock that isn't set counts as unlocked.
        Refused.Unless(
            machine.MasterConfigId == 0
                && master is { Location: ItemLocation.OnLand, Lock: not true }
                && MachineRules.Takes(machineRow, masterRow),
            Refusal.Mismatch,
            $"{machine} isn't empty, or doesn't take {master}."
        );
        // The master leaves the board but isn't lost: the same item is kept under the machine's id
        // until TakeMaster hands it back.
        player.Island.Remove(master);
        player.Get<MachinesData>().Masters[machine.ItemId] = master;
        machine.MasterConfigId = masterRow.ID;
        machine.AutoStartTime = World.Now;
        machine.BreedQuantity = 0;
        // The period is worked out once, here, and stays with the machine until the master is
        // taken out.
        machine.BreedCd = MachineRules.SecondsPerProduct(World.Tables.DTGlobalConstant.Data, machineRow, masterRow);
        return new S_AUTO_ITEM_SET_MASTER { MasterItemId = master.ItemId, AutoItem = machine };
    }

    private static S_AUTO_ITEM_GET_MASTER Clear(Player player, C_AUTO_ITEM_GET_MASTER request)
    {
        var machine = Get(player, request.AutoItemId);
        // A product that became ready while the request was on its way doesn't count yet.
        UpdateProducts(player, machine, -World.ClockTolerance);
        // TakeMaster sets the count to 0, so products still inside would be lost; they have to be
        // taken out first. A machine without a master is refused too, as there would be nothing to
        // return.
        Refused.Unless(
            machine is { MasterConfigId: not 0, BreedQuantity: 0 },
            Refusal.NotNow,
            $"{machine} is empty, or still holds products."
        );
        var master = TakeMaster(player, machine)!;
        player.Island.AddAt(master, new COORD { X = request.X, Y = request.Y });
        return new S_AUTO_ITEM_GET_MASTER { AutoItem = machine, MasterItem = master };
    }

    /// <summary>
    /// Takes the master out and resets the machine, and returns null if none was stored. Products
    /// that are still counted are dropped, so callers must have dealt with them before.
    /// </summary>
    private static ITEM? TakeMaster(Player player, ITEM machine)
    {
        player.Get<MachinesData>().Masters.Remove(machine.ItemId, out var master);
        machine.MasterConfigId = 0;
        machine.BreedQuantity = 0;
        // A weather machine runs without a master, so it keeps its start time and period.
        if (!IsForWeather(machine))
        {
            machine.AutoStartTime = 0;
            machine.BreedCd = 0;
        }

        return master;
    }

    private static S_AUTO_ITEM_GET_BREED TakeOut(Player player, C_AUTO_ITEM_GET_BREED request)
    {
        var machine = Get(player, request.AutoItemId);
        UpdateProducts(player, machine);
        // The type must be one of the three and something must be ready. UpdateProducts has to run
        // before this, or products finished since the last request would be missed.
        Refused.Unless(
            request.Type is MachineTaking.OneProduct or MachineTaking.AllProducts or MachineTaking.AllMerged && ProductsOf(machine).Any(),
            Refusal.NotNow,
            $"{machine} has nothing ready."
        );
        Refused.Unless(
            request.Type != MachineTaking.AllMerged || Rights.Has(player, RightsType.AutomaticMachineFive),
            Refusal.Condition,
            $"The player doesn't have the right {RightsType.AutomaticMachineFive}."
        );
        Refused.Unless(
            request.Type != MachineTaking.OneProduct || request.BreedItemsList.Count == 1,
            Refusal.Mismatch,
            $"The request names {request.BreedItemsList.Count} products instead of one."
        );
        var reply = new S_AUTO_ITEM_GET_BREED
        {
            OperationCode = request.OperationCode,
            Resource = new RESOURCE { ChangeItems = { machine } },
        };
        bool isMerged = request.Type == MachineTaking.AllMerged;
        // Merged products aren't placed one by one, so any places named with them are ignored.
        // Without merging, a request that names products gets just those at their places, and one
        // that names none gets everything.
        int taken =
            isMerged || request.BreedItemsList.Count == 0
                ? TakeAll(player, machine, isMerged, reply.Resource)
                : TakePlaced(player, machine, request.BreedItemsList, reply.Resource);
        player.ReportDeed(Condition.CollectMachine, (int)machine.ConfigId, taken);
        return reply;
    }

    // Gives everything that the machine has made, and returns how many products that were. If the player isn't on the island, the things wait there.
    private static int TakeAll(Player player, ITEM machine, bool isMerged, RESOURCE resource)
    {
        int taken = 0;
        foreach (var (id, count) in ProductsOf(machine))
        {
            // Counts what the machine made, before drawing and merging change the number. Ten
            // products that merge into four still count as ten for the deed.
            taken += count;
            // Rewards are drawn before merging, because merging needs the kinds of the items
            // themselves and not the id of a reward group.
            foreach (
                var (givenId, givenCount) in Draw(id, count).SelectMany(drawn => isMerged ? MergeFives(drawn.Id, drawn.Count) : [drawn])
            )
            {
                Give(player, givenId, givenCount, resource);
            }
        }

        // Each kind of machine uses one of these two stores; resetting both empties either.
        machine.BreedConfigIds.Clear();
        machine.BreedQuantity = 0;
        return taken;
    }

    // Gives the products that the request names, at the places it names, and returns their number.
    private static int TakePlaced(Player player, ITEM machine, IReadOnlyCollection<C_AUTO_ITEM_GET_BREED_ITEMS> products, RESOURCE resource)
    {
        foreach (var wanted in products)
        {
            // Each named product is taken out as it is checked, so naming one twice needs two of
            // them. For other machines the kind is compared first, so a wrong id doesn't lower the
            // count, and the count is compared before it is lowered, so the last product still
            // passes at 1.
            bool isThere = IsForWeather(machine)
                ? machine.BreedConfigIds.Remove(wanted.ItemConfigId)
                : wanted.ItemConfigId == ProductOf(machine) && machine.BreedQuantity-- > 0;
            Refused.Unless(isThere, Refusal.Mismatch, $"{machine} has no {wanted.ItemConfigId}.");
            // Only items can stand on the board at the named place. Anything else, such as a
            // reward group, is drawn and given without one. Create doesn't go through Give, so the
            // deed is reported separately.
            if (World.Tables.GetConfigIdType(wanted.ItemConfigId) == ConfigIdType.ItemId)
            {
                resource.AddItems.Add(player.Island.Create(wanted.ItemConfigId, new COORD { X = wanted.X, Y = wanted.Y }));
                player.ReportDeed(Condition.Create, wanted.ItemConfigId);
            }
            else
            {
                foreach (var (id, count) in Draw(wanted.ItemConfigId, 1))
                {
                    Give(player, id, count, resource);
                }
            }
        }

        return products.Count;
    }

    // What a machine makes may be a group of rewards, from which things are drawn.
    private static IEnumerable<(int Id, int Count)> Draw(int id, int count) =>
        World.Tables.GetConfigIdType(id) != ConfigIdType.RewardGroupId
            ? [(id, count)]
            : Purses
                .DrawRewards(id, count)
                .GroupBy(static thing => thing.ID)
                .Select(static same => (same.Key, same.Sum(static thing => thing.Num)));

    private static void Give(Player player, int id, int count, RESOURCE resource)
    {
        player.Give(id, count, resource);
        player.ReportDeed(Condition.Create, id, count);
    }

    // Merges by five as often as possible: five things become two of the next level.
    private static IEnumerable<(int Id, int Count)> MergeFives(int id, int count)
    {
        // Goes up a level per round, as long as there are enough for a group and the next kind
        // exists in the table. From 28 things, 3 are left over and 25 become 10 of the next level;
        // these become 4 of the one after, which are too few to go on and are returned last.
        while (
            World.Tables.DTItemDef.GetOrDefault(id) is { HasCombosObj1: true } row
            && count >= MergeRules.LargeGroup
            && World.Tables.DTItemDef.GetOrDefault(row.CombosObj1) != null
        )
        {
            if (count % MergeRules.LargeGroup > 0)
            {
                yield return (id, count % MergeRules.LargeGroup);
            }

            id = row.CombosObj1;
            count = count / MergeRules.LargeGroup * 2;
        }

        yield return (id, count);
    }

    private static S_AUTO_ITEM_ADD_MAX_COUNT Expand(Player player, C_AUTO_ITEM_ADD_MAX_COUNT request)
    {
        var machine = Get(player, request.ItemId);
        var (ticket, price, room) = MachineRules.ExpansionOf(
            World.Tables.DTGlobalConstant.Data,
            World.ItemDefOf(machine.ConfigId).CustomFunction
        );
        // Must come before the room grows. A full machine gets its start set to the present here;
        // with the new room added first, the time it stood full would turn into products.
        UpdateProducts(player, machine);
        // The changes that Pay records aren't sent; the reply gives the new number of tickets in
        // TicketItem instead.
        player.Pay(ticket, price, new RESOURCE());
        machine.BreedMaxQuantity += room;
        return new S_AUTO_ITEM_ADD_MAX_COUNT
        {
            Resource = new RESOURCE { ChangeItems = { machine } },
            TicketItem = new PROP { PropId = (int)ticket, Quantity = player[ticket] },
        };
    }
}
