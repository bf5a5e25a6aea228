namespace Vantry.Game;

/// <summary>Finds the next item to carry, and where to, so that enough items of a kind merge at once.</summary>
internal static class MergePlanner
{
    private const float c_SecondMoveEffort = 6;
    private const int c_RowLength = 5;

    private static readonly (int X, int Y)[] s_Around = [(0, 0), (1, 0), (0, 1), (-1, 0), (0, -1)];

    // Three items that touch merge at once, so for larger merges pairs wait with a gap. No gap is needed if items merge only when dropped
    // onto another.
    private static int[] Slots => SettingManager.Instance.Cover_MergerSetting ? [0, 1, 2, 3] : [0, 1, 3, 4];

    public static Vector2 PlaceOf(ItemCtrl item) => item.Entity!.Node.Position.ToVector2();

    /// <summary>As many items as are needed, of those of a kind, that lie close together and near the middle of the view.</summary>
    public static ItemCtrl[] FindNearest(ItemCtrl[] kind, int enough) =>
        kind.Select(first => kind.OrderBy(item => DistanceBetween(first, item)).Take(enough).ToArray()).MinBy(EffortOf)!;

    /// <summary>
    /// Estimates the effort to merge these items: their distance from each other and from the middle of the view. A second move counts
    /// extra.
    /// </summary>
    public static float EffortOf(ItemCtrl[] items) =>
        items.Sum(item => DistanceBetween(items[0], item))
        + Vector2.Distance(PlaceOf(items[0]), GameEntry.CameraManager.Position2D)
        + (FindFinalMove(items, items.Length) == null ? c_SecondMoveEffort : 0);

    public static (ItemCtrl Carried, TileCtrl To)? FindNextMove(ItemCtrl[] items, int enough)
    {
        var kind = GetItemsByPlace(items);
        return FindFinalMove(items, enough)
            ?? (
                enough > 3
                    ? FindPossible(FindRowMoves(kind, items, SettingManager.Instance.Cover_MergerSetting))
                    : FindPossible(
                        MovesOf(items).Where(move => !kind.ContainsKey(move.Place)).OrderBy(move => IsOccupiedByOther(kind, move.Place))
                    )
            );
    }

    /// <summary>The move after which they merge; null if more than one is needed.</summary>
    public static (ItemCtrl Carried, TileCtrl To)? FindFinalMove(ItemCtrl[] items, int enough)
    {
        var kind = GetItemsByPlace(items);
        bool isOnto = SettingManager.Instance.Cover_MergerSetting;
        // A move onto an equal item is easier to understand than one beside it.
        return FindPossible(
            MovesOf(items)
                .Where(move => (!isOnto || kind.ContainsKey(move.Place)) && CountJoining(kind, move.Carried, move.Place) >= enough - 1)
                .OrderBy(move => !kind.ContainsKey(move.Place))
                .ThenBy(move => IsOccupiedByOther(kind, move.Place))
        );
    }

    // All items of the kind take part in a merge, not only those that the hint shows. Those on grey land do, too, although they can't be
    // carried.
    private static Dictionary<(int X, int Y), ItemCtrl> GetItemsByPlace(ItemCtrl[] items) =>
        ItemMgr
            .Instance.ItemConfigDic[items[0].ItemDef]
            .Where(static item =>
                TaskHint.IsUsable(item) || item is { Entity: not null, Info.Dead: true, MetaTile.Tiles: [{ IsHidden: false }, ..] }
            )
            .ToDictionary(static item => (item.X, item.Y));

    // The moves of each item onto and beside the others, the shortest first.
    private static IEnumerable<(ItemCtrl Carried, (int X, int Y) Place)> MovesOf(ItemCtrl[] items) =>
        items
            .SelectMany(carried =>
                items
                    .Where(other => other != carried)
                    .SelectMany(static other => s_Around.Select(step => (other.X + step.X, other.Y + step.Y)))
                    .Distinct()
                    .Where(place => place != (carried.X, carried.Y))
                    .Select(place => (Carried: carried, Place: place))
            )
            .OrderBy(static move => DistanceOf(move.Carried, move.Place));

    private static (ItemCtrl, TileCtrl)? FindPossible(IEnumerable<(ItemCtrl Carried, (int X, int Y) Place)> moves)
    {
        foreach (var (carried, (x, y)) in moves)
        {
            if (TileMgr.Instance.GetTile(x, y) is { } tile && tile.OccupantsCanBePushedOutAndOccupiedBy(carried))
            {
                return (carried, tile);
            }
        }

        return null;
    }

    // Chooses the row of tiles that needs the shortest moves and pushes the fewest things aside, and the first place in it that is still
    // empty.
    private static IEnumerable<(ItemCtrl Carried, (int X, int Y) Place)> FindRowMoves(
        Dictionary<(int X, int Y), ItemCtrl> kind,
        ItemCtrl[] items,
        bool isOnto
    )
    {
        List<(ItemCtrl Carried, (int X, int Y) Place, float Effort)> moves = [];
        foreach (var row in FindFreeRows(items[0]))
        {
            (int X, int Y)[] places = [.. Slots.Select(i => row[i])];
            (int X, int Y)[] missing = [.. places.Where(place => !kind.ContainsKey(place))];
            if (missing.Length == 0)
            {
                continue;
            }

            int pushed = row.Count(place => IsOccupiedByOther(kind, place));
            ItemCtrl[] free = [.. items.Where(item => !places.Contains((item.X, item.Y)))];
            var nearest = free.MinBy(item => DistanceOf(item, missing[0]))!;
            moves.Add((nearest, missing[0], pushed * c_SecondMoveEffort + WorkOf(missing, free)));
        }

        return moves
            .OrderBy(static move => move.Effort)
            .Select(static move => (move.Carried, move.Place))
            .Where(move => isOnto || CountJoining(kind, move.Carried, move.Place) < 2);
    }

    // Finds all straight rows of tiles on which the item can be put, because whatever lies there can be pushed aside.
    private static IEnumerable<(int X, int Y)[]> FindFreeRows(ItemCtrl item)
    {
        foreach (var tile in TileMgr.Instance.LivingTiles)
        {
            foreach (var (stepX, stepY) in ((int, int)[])[(1, 0), (0, 1)])
            {
                (int X, int Y)[] row = [.. Enumerable.Range(0, c_RowLength).Select(i => (tile.X + i * stepX, tile.Y + i * stepY))];
                if (Array.TrueForAll(row, place => CanBeOccupiedBy(item, place)))
                {
                    yield return row;
                }
            }
        }
    }

    private static bool CanBeOccupiedBy(ItemCtrl item, (int X, int Y) place) =>
        TileMgr.Instance.GetTile(place.X, place.Y) is { Fogged: false } tile && tile.OccupantsCanBePushedOutAndOccupiedBy(item);

    // Each item fills only one of the places. If the nearest item counted for all of them, every row near it would seem cheap, and the hand
    // would carry the same item to and fro.
    private static int WorkOf((int X, int Y)[] places, ItemCtrl[] items)
    {
        List<ItemCtrl> left = [.. items];
        int work = 0;
        foreach (var place in places)
        {
            if (left.MinBy(item => DistanceOf(item, place)) is { } nearest)
            {
                work += 3 + DistanceOf(nearest, place);
                left.Remove(nearest);
            }
        }

        return work;
    }

    // Whether something else stands there, and would be pushed aside.
    private static bool IsOccupiedByOther(Dictionary<(int X, int Y), ItemCtrl> kind, (int X, int Y) place) =>
        !kind.ContainsKey(place) && TileMgr.Instance.GetTile(place.X, place.Y) is { Occupied: true };

    // Counts the items that would join a merge at this place.
    private static int CountJoining(Dictionary<(int X, int Y), ItemCtrl> kind, ItemCtrl carried, (int X, int Y) place)
    {
        HashSet<(int, int)> seen = [(carried.X, carried.Y)];
        Stack<(int X, int Y)> open = new([place]);
        int count = 0;
        while (open.TryPop(out var at))
        {
            foreach (var (x, y) in s_Around)
            {
                var next = (at.X + x, at.Y + y);
                if (kind.ContainsKey(next) && seen.Add(next))
                {
                    open.Push(next);
                    count++;
                }
            }
        }

        return count;
    }

    private static float DistanceBetween(ItemCtrl one, ItemCtrl other) => Vector2.Distance(PlaceOf(one), PlaceOf(other));

    private static int DistanceOf(ItemCtrl item, (int X, int Y) place) => Math.Abs(item.X - place.X) + Math.Abs(item.Y - place.Y);
}
