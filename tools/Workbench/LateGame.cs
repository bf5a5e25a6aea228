/*
 * Changes a server-side player directly, so that a new one looks like someone far into the game.
 * GameSession hangs these methods on World.OnNewPlayer and then opens the island. For an island of
 * a given level the order is PrepareIsland, MergeTriples, FinishFirstMonth, because the later
 * steps work on the level, items and elves that the first one sets up. WinStagesBefore calls
 * PrepareIsland itself, while PrepareStreet stands alone. All amounts are read from or checked
 * against World.Tables.
 */
using System.Globalization;
using CommonMap;
using Vantry.Config;
using Vantry.Server;

namespace Vantry.Workbench;

/// <summary>Fills maps for tests and demonstrations of what players see late in the game.</summary>
internal static class LateGame
{
    /// <summary>
    /// The player's level in PrepareStreet, where the level parameter is meant for houses and
    /// recipes instead.
    /// </summary>
    private const int c_PlayerLevel = 40;
    private const int c_GoodsPerKind = 30;
    private const int c_CoinsAndDiamonds = 50000;
    private const int c_SpeedUpSeconds = 36000;
    private const int c_LevelsForArea = 3;
    private const int c_ElfLevel = 3;
    private const int c_GoldAndWood = 5000;
    /// <summary>
    /// Added on top of any shortage in the cupboard. If the goods overfill it by 120, the room
    /// grows by 620; if 80 places are still free, it grows by just these 500.
    /// </summary>
    private const int c_MoreRoom = 500;
    private const int c_ItemsPerMerge = 3;
    private const int c_DaysPlayed = 30;

    /// <summary>An island of a player of this level: for every three levels an area is open and healed, and its elves live there.</summary>
    public static void PrepareIsland(Player player, int level)
    {
        var nobody = new RESOURCE();
        player.Data.Level = level;
        // Takes areas in table order: level 10 opens three, and levels below 3 still open one. The
        // array is used twice, for opening and for the power needed.
        var areas = World
            .Tables.DTFogArea.DataList.Where(static area => area.UnlockCondition == Condition.Power)
            .Take(Math.Max(1, level / c_LevelsForArea))
            .ToArray();
        foreach (var area in areas)
        {
            player.Island.OpenArea(area.Id, []);
        }

        // Covers all tiles the player has, not just those of the areas opened above.
        foreach (var tile in player.Data.Tiles)
        {
            tile.Status = 1;
            tile.HealingPoint = 0;
        }

        // The land under these items is healed now. MergeTriples looks at items on land only and
        // would pass over them otherwise.
        foreach (var item in player.Island.Items.Where(static item => item.Location == ItemLocation.OnDeadLand))
        {
            item.Location = ItemLocation.OnLand;
        }

        int power = areas.Max(PowerFor);
        // TakeWhile runs lazily, so it sees the power after each gift. If 100 is needed and each
        // elf adds 40, elves are given at 0, 40 and 80, and the loop ends at 120. Collecting the
        // elves into an array first would check them all against the starting power. Each table
        // row is used once at most, so the power can stay lower if the rows run out.
        foreach (
            var elf in World
                .Tables.DTElfConfig.DataList.Where(static elf => elf is { Level: c_ElfLevel, TravelUnenable: false })
                .TakeWhile(_ => player[CurrencyType.Power] < power)
        )
        {
            player.Give(elf.ID, 1, nobody);
        }

        player.Give((int)CurrencyType.Gold, c_GoldAndWood, nobody);
        player.Give((int)CurrencyType.Wood, c_GoldAndWood, nobody);
        // Drops whatever the steps above have queued for the player.
        player.PushesBeforeReply.Clear();
        player.Pushes.Clear();
    }

    /// <summary>Removes items that could merge: at most two of each kind are left, as with real players.</summary>
    public static void MergeTriples(Player player)
    {
        // Searches anew after each merge, since a new item can complete a triple of its own: nine
        // of one kind become three of the next, and these become one if that kind merges too.
        // Kinds whose CombosObj1 is 0 have no successor and are left alone.
        while (
            player
                .Island.Items.Where(static item =>
                    item.Location == ItemLocation.OnLand
                    && World.ItemDefOf(item.ConfigId) is { IsElfHouse: false, IsEgg: false, CombosObj1: > 0 }
                )
                .GroupBy(static item => item.ConfigId)
                .FirstOrDefault(static kind => kind.Count() >= c_ItemsPerMerge)
                is { } kind
        )
        {
            // The new item takes the place of the first one, which is free only once the three are
            // removed.
            var place = kind.First().Coord;
            foreach (var item in kind.Take(c_ItemsPerMerge).ToArray())
            {
                player.Island.Remove(item);
            }

            player.Island.Create(World.ItemDefOf(kind.Key).CombosObj1, place);
        }
    }

    /// <summary>Makes a furnished player one who has played for a month: most main tasks, all guides, courses and the first week are done.</summary>
    public static void FinishFirstMonth(Player player)
    {
        var tables = World.Tables;
        var main = tables.DTChapterMission.DataList;
        // The last main task that asks for a level the player has reached, or -1 if there is none.
        int milestone = main.FindLastIndex(row =>
            Tasks.RowOf(row.ID)?.TaskCondition is { Condition: Condition.Level } asked && asked.C <= player.Data.Level
        );
        // The main tasks go on after the last one that would take days on a new island.
        int done = Math.Max(
            0,
            main.FindLastIndex(Math.Max(0, milestone), static row => Tasks.RowOf(row.ID)?.TaskCondition is { Condition: Condition.Create })
        );
        player.Get<ChapterTasksData>().Island = new TaskData { TaskId = main[done].ID, IsClaimed = true };
        player.Get<GuideData>().Done.AddRange(Enum.GetValues<GuideID>().Select(static id => (int)id).Where(static id => id != 0));
        // Claims just the rows whose count this player has reached, so it depends on the island
        // prepared before.
        player
            .Get<GrowthPathData>()
            .Claimed.AddRange(
                tables.DTGrowthPath.DataList.Where(row => TasksGrowth.CountOf(player, row) >= row.Count).Select(static row => row.ID)
            );
        player.Get<CoursesData>().Claimed.AddRange(tables.DTCourse.DataList.Select(static row => row.ID));
        player.Get<NewsData>().IsTold = true;
        player.Data.RegisteredAt = World.StartOf(World.Today - c_DaysPlayed);
        player.Get<FirstWeekData>().BegunOn = World.Today - c_DaysPlayed;
        player
            .Get<FirstSignInsData>(new Run(1, Run.Never, []))
            .Taken.AddRange(
                tables
                    .DTDaysSignIn.DataList.Where(static row => row.SignInID == (int)GameFunctionType.NoviceSevenDaysSignIn)
                    .Select(static row => row.ID)
            );
        // The second search runs after the first store is placed, so it sees the tiles that one
        // takes up. Last throws if no tile has room for the footprint.
        foreach (int store in (int[])[ThingId.Strongbox, ThingId.OldBarn])
        {
            var row = World.ItemDefOf((uint)store);
            var place = player.Data.Tiles.Last(tile => player.Island.HasRoomAt(new Footprint(tile.X ?? 0, tile.Y ?? 0, row.W, row.H)));
            player.Island.Create(store, new COORD { X = place.X, Y = place.Y });
        }

        AddDoubles(player);
    }

    // Doubles of strong elves: once some of them have merged, the next fog clears.
    private static void AddDoubles(Player player)
    {
        // The lowest power above the player's own that a closed area asks for: with 500 and areas
        // at 600 and 900 it is 600. If none is left it is 0, and the check below then gives
        // nothing.
        int fog = World
            .Tables.DTFogArea.DataList.Where(area => area.UnlockCondition == Condition.Power && !player.Data.OpenFogAreas.Contains(area.Id))
            .Select(PowerFor)
            .Where(power => power > player[CurrencyType.Power])
            .DefaultIfEmpty()
            .Min();
        // Copied to an array first, because giving elves changes the list being read. The
        // strongest come first, and weaker ones fill the gap that remains.
        foreach (
            var elf in player
                .Data.Elfs.Select(static elf => World.Tables.DTElfConfig.Get(elf.ConfigId ?? 0))
                .OrderByDescending(static elf => elf.Power)
                .ToArray()
        )
        {
            // Two more make three with the one already there, but the power must stay below the
            // fog. With 500 of 600, an elf of 30 is doubled (560), one of 25 is not (610), and one
            // of 10 still is (580).
            if (player[CurrencyType.Power] + (c_ItemsPerMerge - 1) * elf.Power < fog)
            {
                player.Give(elf.ID, c_ItemsPerMerge - 1, new RESOURCE());
            }
        }
    }

    /// <summary>
    /// Throws if the parameter isn't a whole number, so callers filter for areas with the Power
    /// condition first.
    /// </summary>
    private static int PowerFor(DRFogArea area) => int.Parse(area.ConditionParam, CultureInfo.InvariantCulture);

    /// <summary>Wins all stages before this one.</summary>
    public static void WinStagesBefore(Player player, int stage)
    {
        // The island gets the level at which the stage function unlocks.
        PrepareIsland(player, World.Tables.DTFunctionUnlock[GameFunctionType.Stage].UnlockCondition!.C);
        var data = player.Get<StagesData>();
        data.IsOpen = true;
        data.Keys.AddRange(StageRules.Keys);
        // The keys are recorded in the stage data above, so their items leave the island. The copy
        // is needed because Remove changes the list.
        foreach (var key in player.Island.Items.Where(static item => StageRules.Keys.Contains((int)item.ConfigId)).ToArray())
        {
            player.Island.Remove(key);
        }

        // Compares ids, not positions in the table, and leaves the given stage itself unwon.
        data.Won.AddRange(World.Tables.DTStageList.DataList.Select(static row => row.ID).Where(id => id < stage));
        player[CurrencyType.StageTicket] = StageRules.MaxTickets;
    }

    /// <summary>Opens all areas of Cloudrow, repairs all houses, lets an elf work in each, and fills the cupboard.</summary>
    public static void PrepareStreet(Player player, int level)
    {
        var nobody = new RESOURCE();
        player.Data.Level = c_PlayerLevel;
        Feature.RunDueEvents(player);
        foreach (var area in World.Tables.DTFogArea.DataList.Where(static area => area.UnlockCondition == Condition.Comfort1))
        {
            Server.Street.OpenArea(player.Street, area.Id);
        }

        player.Get<HomeData>().IsGreeted = true;
        foreach (var house in House.All(player).ToArray())
        {
            if (house.IsRuin)
            {
                house.Item.Location = ItemLocation.OnLand;
                Houses.GrantLevelBonuses(house);
                Facility.Of(house)?.OnRepaired(house, nobody);
            }

            // Goes up one level at a time so that the bonuses of each level are granted. A house
            // at level 1 with a maximum of 4 gets three rounds when 5 is asked for. Houses already
            // higher are not lowered.
            while (house.Data.Level < Math.Min(level, house.Row.MaxLevel))
            {
                house.Data.Level++;
                Houses.GrantLevelBonuses(house);
            }

            if (World.Tables.DTElfConfig.DataList.Find(elf => elf.WorkPlace == house.Row.BuildID) is { } worker)
            {
                player.Give(worker.ID, 2, nobody);
                var elf = player.Data.Elfs.Last(each => each.ConfigId == worker.ID);
                // Elf and house point at each other, so both ids must be set together.
                elf.Action = Elves.Working;
                elf.BuildItemId = house.Item.ItemId;
                house.Data.ElfId = elf.ElfId;
            }
        }

        foreach (var good in World.Tables.DTHomeItemDef.DataList)
        {
            player.Give(good.ID, c_GoodsPerKind, nobody);
        }

        // Enlarges the cupboard, so that there is room for more goods.
        player.RaiseAttributes([(AttributeId.CupboardRoom, Math.Max(0, -Warehouse.FreeSpaceOf(player)) + c_MoreRoom)]);
        Recipes.DiscoverAllRecipes(player, level);
        Server.Street.RefreshComfort(player, nobody);
        player.Give((int)CurrencyType.CopperCoin, c_CoinsAndDiamonds, nobody);
        player.Give((int)CurrencyType.SpeedUpTime, c_SpeedUpSeconds, nobody);
        player.Give((int)CurrencyType.Diamond, c_CoinsAndDiamonds, nobody);
        player.PushesBeforeReply.Clear();
        player.Pushes.Clear();
    }
}
