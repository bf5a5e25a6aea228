/*
 * Builds a throwaway copy of a neighbour whose island and street match their current growth.
 * CreateHome clones the save data, lets Plant lay out land and things from a drawing, lets Furnish
 * open and fill the street once there is a hut, and then adds the elves. Both fill boards through
 * ThingOf, which picks a thing by chain and level, and Put, which skips what doesn't fit. Random
 * levels are seeded, so each visit shows the same home.
 */
namespace Vantry.Server;

// The islands and streets of neighbours. They are derived from the neighbour's progress, so they don't have to be saved.
internal sealed partial class Neighbours
{
    private const int c_ComfortPerDecoration = 60;
    private const int c_LevelSpread = 4;

    /// <summary>A copy of a neighbour with island and street, only to be looked at.</summary>
    public static Player CreateHome(Player neighbour)
    {
        var row = RowOf(neighbour.UserId);
        var now = GrowthOf(neighbour);
        // The clone keeps everything added below out of the neighbour's own data. Only People is
        // shared.
        var home = new Player(neighbour.UserId, neighbour.GetSaveData().Clone()) { People = neighbour.People };
        Plant(home, row, now);
        if (now.Hut > 0)
        {
            Furnish(home, row, now);
        }

        // ShownElfs comes with the clone, so these are the elves that the last Grow chose.
        home.Data.Elfs.AddRange(
            home.Data.ShownElfs.Select(id => new ELF
            {
                ElfId = home.NewId(),
                ConfigId = id,
                Capacity = World.Tables.DTElfConfig.Get(id).WorkCapacity,
                Action = Elves.Idle,
                Home = Map.Island,
                Position = Map.Island,
            })
        );
        return home;
    }

    private static void Plant(Player home, NeighbourRow row, Growth now)
    {
        var cells = World.Tables.DTMap.DataList;
        // The bounds take in all cells, even locked ones, so that the drawing stays in place as
        // more areas open.
        int left = cells.Min(static cell => cell.CoordX);
        int right = cells.Max(static cell => cell.CoordX);
        int bottom = cells.Min(static cell => cell.CoordY);
        int top = cells.Max(static cell => cell.CoordY);
        DRMap[] land = [.. cells.Where(cell => !cell.IsPierced && cell.FogAreaId <= now.Areas)];
        foreach (var cell in land)
        {
            home.Island.AddLand(cell.CoordX, cell.CoordY);
        }

        home.Data.OpenFogAreas.AddRange(Enumerable.Range(1, now.Areas));
        var drawing = World.Rows<IslandRow>().First(island => island.ID == row.Island).Drawing;
        // Every second neighbour has the drawing turned round. Signs for the best things come first, because these are large.
        bool isTurned = row.ID % 2 == 0;
        char SignAt(DRMap cell)
        {
            int line = isTurned ? cell.CoordY - bottom : top - cell.CoordY;
            int column = isTurned ? right - cell.CoordX : cell.CoordX - left;
            return line < drawing.Count && column < drawing[line].Length ? drawing[line][column] : ' ';
        }

        foreach (
            var (cell, sign) in land.Select(cell => (Cell: cell, Sign: SignAt(cell)))
                .Where(static each => char.IsLetter(each.Sign))
                .OrderByDescending(static each => char.IsUpper(each.Sign))
        )
        {
            // Both 'b' and 'B' mean Things[1], so the row needs an entry for each letter that its
            // drawing uses, except 'o'.
            int chain = sign == 'o' ? Chain.ElfHomes : row.Things[char.ToLowerInvariant(sign) - 'a'];
            // The upper bound of Next is exclusive: small things get levels 6 to 9 if now.Thing is
            // 10. It has to be at least 1, or Next throws.
            int level =
                sign == 'o' ? now.Elf
                : char.IsUpper(sign) ? now.Thing
                : SeededRandom(row.ID, cell.CoordX, cell.CoordY).Next(Math.Max(1, now.Thing - c_LevelSpread), now.Thing);
            Put(home.Island, ThingOf(chain, level), cell.CoordX, cell.CoordY);
        }
    }

    private static void Furnish(Player home, NeighbourRow row, Growth now)
    {
        var street = home.Street;
        // Area 0 is opened first, whatever the comfort.
        foreach (
            var area in World
                .Tables.DTFogArea.DataList.Where(area =>
                    area.UnlockCondition == Condition.Comfort1
                    && int.Parse(area.ConditionParam, CultureInfo.InvariantCulture) <= now.Comfort
                )
                .Select(static area => area.Id)
                .Prepend(0)
        )
        {
            Street.OpenArea(street, area);
        }

        foreach (var house in House.All(home))
        {
            // A house that asks for hut level 3 is a ruin while now.Hut is 2.
            bool isRuin = house.Row.UnlockCondition.Exists(asked =>
                asked.Condition == Condition.MockBuildLevel && asked.GetConditionParamA == HouseId.Hut && asked.C > now.Hut
            );
            house.Item.Location = isRuin ? ItemLocation.ToBeRepaired : ItemLocation.OnLand;
            house.Data.Level = Math.Clamp(now.Hut, 1, Math.Max(1, house.Row.MaxLevel));
        }

        if (House.Find(home, BuildType.Train) is { IsRuin: false } station)
        {
            Facility.Of(station)!.OnRepaired(station, new RESOURCE());
        }

        int number = 0;
        // Comfort 150 fills the first two cells. Things and levels go round separately: with three
        // kinds and now.Elf 2, the levels run 1, 2, 1 while the kinds run through all three.
        foreach (var place in World.Rows<StreetRow>().First(each => each.ID == row.Street).Cells.Take(now.Comfort / c_ComfortPerDecoration))
        {
            Put(street, ThingOf(row.Decor[number % row.Decor.Count], 1 + number % Math.Max(1, now.Elf)), place[0], place[1]);
            number++;
        }
    }

    /// <summary>
    /// The highest level of the chain that isn't above the given one, which counts as at least 1.
    /// Null if the chain has none, and Put then places nothing.
    /// </summary>
    private static DRItemDef? ThingOf(int chain, int level) =>
        World
            .Tables.DTItemDef.DataList.Where(thing => thing.KeyChain == chain && thing.Level <= Math.Max(1, level))
            .MaxBy(static thing => thing.Level);

    // Places a thing, unless a larger one beside it has taken the land.
    private static void Put(Board board, DRItemDef? thing, int x, int y)
    {
        if (thing != null && board.HasRoomAt(new Footprint(x, y, thing.W, thing.H)))
        {
            board.Create(thing.ID, new COORD { X = x, Y = y });
        }
    }
}
