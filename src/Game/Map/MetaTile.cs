namespace Vantry.Game;

/// <summary>The tiles under one thing: a rectangle, named by its lower left tile.</summary>
public sealed class MetaTile(TileCtrl[] tiles, int x, int y, int width, int height)
{
    /// <summary>Column by column from the left, each from below.</summary>
    public IReadOnlyList<TileCtrl> Tiles => tiles;
    public int CoordXLowerLeft => x;
    public int CoordYLowerLeft => y;
    public int Width => width;
    public int Height => height;
    public Vector3 Center { get; } = GameUtility.GetTileV3PosByCoord(x + width / 2f - 0.5f, y + height / 2f - 0.5f, true);
    public bool Occupied => Array.Exists(tiles, static tile => tile.Occupant != null);
    public bool Dead => Array.Exists(tiles, static tile => tile.IsDead);

    /// <summary>What the dead land here still needs.</summary>
    public int GetTotalCurrDeathHP() => tiles.Where(static tile => tile.IsDead).Sum(static tile => tile.CurrHealingPoint);

    public List<ItemCtrl> GetOccupants() => [.. tiles.Select(static tile => tile.Occupant).OfType<ItemCtrl>().Distinct()];

    public bool IsSameAs(MetaTile? other) => other != null && (x, y, width, height) == (other.CoordXLowerLeft, other.CoordYLowerLeft, other.Width, other.Height);

    public bool CanBeOccupiedBy(ItemCtrl item) => Array.TrueForAll(tiles, tile => tile.CanBeOccupiedBy(item));
    public bool OccupantsCanBePushedOutAndOccupiedBy(ItemCtrl item) => Array.TrueForAll(tiles, tile => tile.OccupantsCanBePushedOutAndOccupiedBy(item));

    public void OccupyTile(ItemCtrl item)
    {
        foreach (var tile in tiles)
        {
            TileMgr.Instance.OccupyTile(tile, item);
        }
    }

    public void Vacate(ItemCtrl item)
    {
        foreach (var tile in tiles)
        {
            if (tile.Occupant == item)
            {
                TileMgr.Instance.ClearTileOccupant(tile);
            }
        }
    }

    public void SubscribeMetaTile() => Array.ForEach(tiles, static tile => tile.IsSubscriber = true);
    public void UnsubscribeMetaTile() => Array.ForEach(tiles, static tile => tile.IsSubscriber = false);

    public void ImmediateHealingDeath() => Array.ForEach(tiles, static tile => TileMgr.Instance.ImmediateHealingDeadTile(tile));

    /// <summary>
    /// Gathers all things of a kind that touch this place or each other, edge to edge, depth first: left, right, below, above. What joins is
    /// claimed, so that nobody else takes it.
    /// </summary>
    public void RecursiveFindMergePartners(int itemTypeId, List<ItemCtrl> partners, ItemCtrl requestor)
    {
        for (int i = 0; i < tiles.Length; i++)
        {
            int column = i / height, row = i % height;
            Visit(column == 0 ? tiles[i].Left : null, itemTypeId, partners, requestor);
            Visit(column == width - 1 ? tiles[i].Right : null, itemTypeId, partners, requestor);
            Visit(row == 0 ? tiles[i].Down : null, itemTypeId, partners, requestor);
            Visit(row == height - 1 ? tiles[i].Up : null, itemTypeId, partners, requestor);
        }
    }

    public override string ToString() => $"[{x},{y}] {width}x{height}";

    private static void Visit(TileCtrl? tile, int itemTypeId, List<ItemCtrl> partners, ItemCtrl requestor)
    {
        if (tile?.Occupant is { } item && item.Info.DefId == itemTypeId && item.TryClaimForMerge(requestor))
        {
            partners.Add(item);
            item.MetaTile?.RecursiveFindMergePartners(itemTypeId, partners, requestor);
        }
    }
}
