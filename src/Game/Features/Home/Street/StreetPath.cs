/*
 * Joins the start, the planks and the end with shortest paths over free cells. Find removes the
 * cells under buildings, runs FindPath for each pair of successive stops and merges the results.
 */
namespace Vantry.Game;

/// <summary>Finds the path through the street: from plank to plank, around the sites of the buildings.</summary>
internal static class StreetPath
{
    private static readonly (int X, int Y) s_Start = (-1, 1);
    private static readonly (int X, int Y) s_End = (39, 34);
    private static readonly (int X, int Y)[] s_Sides = [(1, 0), (0, 1), (-1, 0), (0, -1)];

    /// <summary>The tiles of the path, without the planks.</summary>
    public static IEnumerable<(int X, int Y)> Find(IReadOnlyCollection<DRMap> cells, IReadOnlyCollection<(int X, int Y)> planks)
    {
        HashSet<(int X, int Y)> free = [.. cells.Select(static cell => (cell.CoordX, cell.CoordY))];
        foreach (var house in cells.Where(static cell => cell.ItemId != 0))
        {
            var row = GameEntry.ConfigTable.Tables.DTItemDef[house.ItemId];
            free.ExceptWith(new Footprint(house.CoordX, house.CoordY, row.W, row.H).Cells);
        }

        // Planks are visited by rising X + Y, so (5, 2) comes before (4, 6). The set keeps a cell
        // that two legs share only once.
        HashSet<(int X, int Y)> way = [];
        (int X, int Y)[] stops = [s_Start, .. planks.OrderBy(static plank => plank.X + plank.Y), s_End];
        for (int i = 1; i < stops.Length; i++)
        {
            way.UnionWith(FindPath(free, stops[i - 1], stops[i]));
        }

        return way.Except(planks);
    }

    // A breadth-first search. Returns the cells from the end back to the start, without the start.
    private static List<(int X, int Y)> FindPath(HashSet<(int X, int Y)> free, (int X, int Y) from, (int X, int Y) to)
    {
        var previousCells = new Dictionary<(int X, int Y), (int X, int Y)> { [from] = from };
        var next = new Queue<(int X, int Y)>([from]);
        while (next.TryDequeue(out var cell) && cell != to)
        {
            foreach (var (x, y) in s_Sides)
            {
                var neighbour = (cell.X + x, cell.Y + y);
                // The target is accepted even if it isn't free, so a leg can end on a cell outside
                // the map data. TryAdd keeps the first way to a cell, which is a shortest one.
                if ((free.Contains(neighbour) || neighbour == to) && previousCells.TryAdd(neighbour, cell))
                {
                    next.Enqueue(neighbour);
                }
            }
        }

        List<(int X, int Y)> way = [];
        // A target that wasn't reached has no entry, so the leg is empty and the other legs still
        // count. The start leads to itself, so the loop must stop there.
        for (var cell = to; previousCells.TryGetValue(cell, out var previous) && cell != from; cell = previous)
        {
            way.Add(cell);
        }

        return way;
    }
}
