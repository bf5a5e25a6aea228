namespace Vantry.Game;

/// <summary>
/// What a finger on the map means: the foremost picture below it, as if small gaps were painted too. An item that is nearly hidden can
/// still be touched in the middle of its tile.
/// </summary>
public static class Picking
{
    private const int c_MaxItemRows = 5;
    private const int c_MinVisiblePoints = 5;
    private const float c_MiddleRadius = 0.3f;
    private const float c_SmallGap = 0.6f;
    private const float c_LargeGap = 1.6f;
    private const float c_Step = 0.1f;

    // The tiles before another one from which an item can reach up to it, the foremost first.
    private static readonly (int Left, int Down)[] s_TilesInFront =
    [
        .. Enumerable
            .Range(1, c_MaxItemRows)
            .Reverse()
            .SelectMany(static rows => Enumerable.Range(0, rows + 1).Select(left => (Left: left, Down: rows - left)))
            .Where(static offset => Math.Abs(offset.Left - offset.Down) < 3),
    ];

    // Places all over the picture of an item, from the middle of its tile.
    private static readonly Vector2[] s_PicturePoints =
    [
        .. Enumerable.Range(-2, 12).SelectMany(static row => Enumerable.Range(-4, 9).Select(column => new Vector2(column, row) * 0.6f)),
    ];

    /// <summary>
    /// What the player sees at a place. The first of these counts: an item that no elf hides, the elf, the picture of an item that has to
    /// be put on land, what is on the tile.
    /// </summary>
    /// <param name="elf">The elf at this place.</param>
    public static EntityInteractive? Find(Vector2 world, ElfEntity? elf)
    {
        var (x, y) = GameUtility.GetCoordByTilePos(world);
        var behind = OnTile(x, y);
        var item = FindItem(world);
        if (
            behind is TileEntityInteractive { AwaitedPicture: not null }
            && (item == null || IsMiddle(world, x, y) || !IsPainted(item, world))
        )
        {
            return behind;
        }

        if (elf != null && (item == null || !IsPainted(item, world) || !elf.IsWorking && elf.Covers(item.Owner!, world)))
        {
            return elf.InteractiveComponent;
        }

        return item != null && (item != behind || IsMiddle(world, x, y)) ? item : FindWaiting(world) ?? behind;
    }

    /// <summary>
    /// The item for which a tap at this place is meant. An item with a hole there is found only if there is no other one.
    /// </summary>
    public static BoardItemInteractive? FindItem(Vector2 world)
    {
        var (x, y) = GameUtility.GetCoordByTilePos(world);
        var behind = OnTile(x, y) as BoardItemInteractive;
        if (behind != null && IsMiddle(world, x, y) && IsHidden(behind, x, y))
        {
            return behind;
        }

        // What a hand points at is drawn before all others.
        BoardItemInteractive[] shown =
        [
            .. GetItemsInFront(x, y).Where(CanBeTaken).Concat(behind == null ? [] : [behind]).OrderByDescending(IsPointedAt),
        ];
        return Array.Find(shown, item => Covers(item, world, c_SmallGap))
            ?? behind
            ?? Array.Find(shown, item => Covers(item, world, c_LargeGap));
    }

    /// <summary>The item that is painted before a figure at a place; null if the figure is seen there.</summary>
    internal static BoardItemInteractive? FindBefore(Node figure, Vector2 world)
    {
        var (x, y) = GameUtility.GetCoordByTilePos(world);
        return GetItemsInFront(x, y)
            .Append(OnTile(x, y) as BoardItemInteractive)
            .OfType<BoardItemInteractive>()
            .FirstOrDefault(item => CanBeTaken(item) && IsPainted(item, world) && DepthOf(item.Node).CompareTo(DepthOf(figure)) > 0);
    }

    /// <summary>What is meant while the street is furnished: the foremost picture, or else what is on the tile.</summary>
    public static EntityInteractive? FindFurniture(Vector2 world)
    {
        if (GameEntityMoverManager.GetEditMode().IsOfLand)
        {
            return FindLand(world);
        }

        var (x, y) = GameUtility.GetCoordByTilePos(world);
        return GameEntry
                .Entity.All.OfType<BoardItemEntity>()
                .Select(static item => item.InteractiveComponent)
                .OfType<ItemEntityInteractive>()
                .OrderByDescending(static item => DepthOf(item.Node))
                .FirstOrDefault(item => Covers(item, world, c_SmallGap))
            ?? OnTile(x, y);
    }

    /// <summary>Another item of the same kind that is seen at a place, though it stands on a tile before it.</summary>
    internal static BoardItem? FindEqual(BoardItem item, Vector2 world)
    {
        var (x, y) = GameUtility.GetCoordByTilePos(world);
        return GetItemsInFront(x, y)
            .FirstOrDefault(before =>
                before.Owner?.Ctrl is { } other && other != item && other.ItemDef.ID == item.ItemDef.ID && Covers(before, world, c_SmallGap)
            )
            ?.Owner!.Ctrl;
    }

    /// <summary>The land that waits for an item and shows it at a place. The picture reaches up over the land behind.</summary>
    public static TileEntityInteractive? FindWaiting(Vector2 world)
    {
        var (x, y) = GameUtility.GetCoordByTilePos(world);
        return OnTile(x, y) is TileEntityInteractive { AwaitedPicture: not null } here
            ? here
            : s_TilesInFront
                .Select(offset => OnTile(x - offset.Left, y - offset.Down))
                .OfType<TileEntityInteractive>()
                .FirstOrDefault(land => land.AwaitedPicture is { } picture && IsPainted(picture, world));
    }

    public static EntityInteractive? OnTile(int x, int y) => GameEntry.InputManager.Board.GetTile(x, y)?.InteractiveComponent;

    // What lies behind a house can't be seen or tapped, so its picture means the land below it.
    private static EntityInteractive? FindLand(Vector2 world)
    {
        var (x, y) = GameUtility.GetCoordByTilePos(world);
        float depth = GameUtility.GetTileV2PosByCoord(x, y).Y;
        var house = GameEntry
            .Entity.All.OfType<BoardItemEntity>()
            .FirstOrDefault(item =>
                item.ItemDef is DRItemDef row
                && FurnishRules.IsBuilding(row)
                && item.Node.Position.Y < depth
                && IsPainted(item.AnimComponent.AnimTarget, world)
            )
            ?.Ctrl;
        return TileMgr.Instance.GetTile(house?.X ?? x, house?.Y ?? y)?.Entity?.Land;
    }

    private static (int Layer, int Order, float Nearness) DepthOf(Node node) =>
        node.Get<SortingGroup>() is { } group ? (group.Layer, group.Order, -node.Position.Z) : default;

    private static bool IsMiddle(Vector2 world, int x, int y) =>
        Vector2.Distance(world, GameUtility.GetTileV2PosByCoord(x, y)) < c_MiddleRadius;

    private static bool IsHidden(BoardItemInteractive item, int x, int y) =>
        s_PicturePoints
            .Select(part => GameUtility.GetTileV2PosByCoord(x, y) + part)
            .Count(place => IsPainted(item, place) && !IsCovered(item, place)) < c_MinVisiblePoints;

    // Whether another item before this one is painted at the place.
    private static bool IsCovered(BoardItemInteractive item, Vector2 place)
    {
        var (x, y) = GameUtility.GetCoordByTilePos(place);
        return GetItemsInFront(x, y).TakeWhile(before => before != item).Any(before => CanBeTaken(before) && IsPainted(before, place));
    }

    private static IEnumerable<BoardItemInteractive> GetItemsInFront(int x, int y) =>
        s_TilesInFront.Select(offset => OnTile(x - offset.Left, y - offset.Down)).OfType<BoardItemInteractive>();

    private static bool CanBeTaken(BoardItemInteractive item) =>
        item.IsInASelectableState && (item.IsInADraggableState || item.Owner is { Ctrl: { IsUnmovable: true } or { IsLock: true } });

    private static bool IsPointedAt(BoardItemInteractive item) => item.Owner is ItemEntity { AsMergeItem.IsPointedAt: true };

    // A finger in a small gap of the picture, such as between two rungs or two petals, still touches the item.
    private static bool Covers(ItemEntityInteractive item, Vector2 world, float gap) =>
        IsPainted(item, world)
        || DistanceToPaint(item, world, Vector2.UnitX, gap) + DistanceToPaint(item, world, -Vector2.UnitX, gap) <= gap
        || DistanceToPaint(item, world, Vector2.UnitY, gap) + DistanceToPaint(item, world, -Vector2.UnitY, gap) <= gap;

    private static float DistanceToPaint(ItemEntityInteractive item, Vector2 world, Vector2 direction, float most)
    {
        float distance = c_Step;
        while (distance < most && !IsPainted(item, world + distance * direction))
        {
            distance += c_Step;
        }

        return distance;
    }

    // An elf that plays with an item belongs to it.
    private static bool IsPainted(ItemEntityInteractive item, Vector2 world) =>
        IsPainted(item.Owner!.AnimComponent.AnimTarget, world)
        || item.Owner is ItemEntity { InteractiveProduceWorker.SpineAnim.skeletonAnimation: { } elf } && elf.IsPaintedAt(world);

    public static bool IsPainted(Node shown, Vector2 world)
    {
        List<SpriteNode> pictures = [];
        shown.GetAllInChildren(pictures);
        return shown.Active && pictures.Exists(picture => picture.IsPaintedAt(world));
    }
}
