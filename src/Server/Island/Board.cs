using Google.Protobuf.Collections;

namespace Vantry.Server;

/// <summary>One map of a player: its land, the items on it, and the rules for changing them.</summary>
internal sealed class Board
{
    private const int c_Flipped = 2;
    private readonly Player m_Player;
    private readonly int m_MapId;
    private readonly IReadOnlyList<IMapCell> m_Cells;
    private readonly RepeatedField<MAP> m_Land;
    private readonly RepeatedField<int> m_OpenAreas;
    private readonly Dictionary<(int, int), MAP> m_Tiles;
    private readonly Dictionary<string, ITEM> m_Items;
    private readonly Action<Player, int> m_OnMet;
    private readonly Dictionary<(int, int), ITEM> m_ItemsByTile = [];

    /// <param name="onMet">Called for each item that stands on living land, also if it did so before.</param>
    public Board(
        Player player,
        int mapId,
        IReadOnlyList<IMapCell> cells,
        RepeatedField<MAP> land,
        RepeatedField<ITEM> items,
        RepeatedField<BubbleData> bubbles,
        RepeatedField<int> openAreas,
        Action<Player, int> onMet
    )
    {
        m_Player = player;
        m_MapId = mapId;
        m_Cells = cells;
        m_Land = land;
        Items = items;
        Bubbles = bubbles;
        m_OpenAreas = openAreas;
        m_OnMet = onMet;
        m_Tiles = land.ToDictionary(static tile => (tile.X!.Value, tile.Y!.Value));
        SetAsideUnknownItems();
        m_Items = items.ToDictionary(static item => item.ItemId);
        foreach (var item in items.Where(static item => item.Location != ItemLocation.Waiting))
        {
            OccupyTiles(item);
        }

        foreach (var item in player.UnknownItems.Where(item => item.MapId == mapId && IsKnown(item)).ToArray())
        {
            player.UnknownItems.Remove(item);
            AddWaiting(item);
        }
    }

    public RepeatedField<ITEM> Items { get; }
    public RepeatedField<BubbleData> Bubbles { get; }

    /// <summary>The number of healed tiles, and of those where nothing stands.</summary>
    public int LivingTileCount => m_Land.Count(static tile => tile.Status == TileState.Living);
    public int FreeTileCount => m_Tiles.Keys.Count(IsFree);

    public ITEM Get(string itemId) =>
        m_Items.GetValueOrDefault(itemId) ?? throw new Refused(Refusal.Mismatch, $"There is no item '{itemId}'.");

    public bool Has(string itemId) => m_Items.ContainsKey(itemId);

    public ITEM? ItemAt(int x, int y) => m_ItemsByTile.GetValueOrDefault((x, y));

    public ITEM ItemAt(COORD? coord) =>
        (coord == null ? null : ItemAt(coord.X ?? 0, coord.Y ?? 0)) ?? throw new Refused(Refusal.Mismatch, $"Nothing stands at {coord}.");

    /// <summary>Creates an item. Without a place it waits until the player has found one.</summary>
    public ITEM Create(int configId, COORD? place = null)
    {
        int now = World.Now;
        var item = new ITEM
        {
            ItemId = m_Player.NewId(),
            ConfigId = (uint)configId,
            MapId = m_MapId,
            Location = ItemLocation.Waiting,
            CreateAt = now,
        };
        if (World.ItemRowOf((uint)configId) is DRItemDef row)
        {
            item.ResidueClickCount = row.TapMaxCount;
            item.CanClickCount = (uint)row.TapStorageCount;
            item.LastClickTime = (uint)now;
            item.HarvestResidueCount = row.HarvestMaxCount;
            item.CultivateResidueCount = row.CultivateMaxCount;
            item.NearbyCreateResidueCount = row.NearbyMaxCount;
            item.NearbyCreateLastTime = now;
            item.DieTime = row.Lifetime > 0 ? now + row.Lifetime : 0;
            Machines.Prepare(m_Player, item);
            TrialCards.Prepare(item, row);
        }

        Items.Add(item);
        m_Items.Add(item.ItemId, item);
        if (place != null)
        {
            Place(item, place.X ?? 0, place.Y ?? 0);
        }

        return item;
    }

    /// <summary>Adds an item that was elsewhere. It waits until the player has found a place for it.</summary>
    public void AddWaiting(ITEM item)
    {
        item.Location = ItemLocation.Waiting;
        item.Coord = null;
        AddFromElsewhere(item);
    }

    public void Remove(ITEM item)
    {
        ItemGenerators.ReleaseElf(item);
        Lift(item);
        Items.Remove(item);
        m_Items.Remove(item.ItemId);
    }

    /// <summary>Takes an item off its tiles. It stays on this board.</summary>
    public void Lift(ITEM item)
    {
        foreach (var cell in Cells(item))
        {
            if (m_ItemsByTile.GetValueOrDefault(cell) == item)
            {
                m_ItemsByTile.Remove(cell);
            }
        }
    }

    public void Place(ITEM item, int x, int y)
    {
        item.Coord = new COORD { X = x, Y = y };
        Refused.Unless(Cells(item).All(IsFree), Refusal.Place, $"There is no free land for {item.ConfigId} at {x}, {y}.");
        item.Location = ItemLocation.OnLand;
        OccupyTiles(item);
    }

    /// <summary>Moves items at once. All are lifted first, because one may take the place that another has left.</summary>
    /// <returns>A bubble with the items that found no place; null if there are none.</returns>
    public BUBBLE? Move(IReadOnlyCollection<(ITEM Item, COORD? Place)> moves)
    {
        // An item that is named twice would be there twice afterwards.
        Refused.Unless(
            moves.Select(static move => move.Item).Distinct().Count() == moves.Count,
            Refusal.Mismatch,
            "The moves name an item twice."
        );
        foreach (var (item, _) in moves)
        {
            Refused.Unless(
                item is { Location: ItemLocation.OnLand, Lock: not true }
                    && World.ItemRowOf(item.ConfigId) is not DRItemDef { Unmovable: true },
                Refusal.Place,
                $"{item} is locked, immovable, or not on living land."
            );
            Lift(item);
        }

        foreach (var (item, place) in moves)
        {
            if (place != null)
            {
                Place(item, place.X ?? 0, place.Y ?? 0);
            }
        }

        return PackIntoBubble([.. moves.Where(static move => move.Place == null).Select(static move => move.Item)]);
    }

    public void Heal(int x, int y, int power)
    {
        var tile = m_Tiles.GetValueOrDefault((x, y)) ?? throw new Refused(Refusal.Place, $"There is no land at {x}, {y}.");
        tile.HealingPoint = (uint)Math.Max(0, (int)(tile.HealingPoint ?? 0) - power);
        if (tile.HealingPoint == 0 && tile.Status != TileState.Living)
        {
            tile.Status = TileState.Living;
            m_Player.ReportDeed(Condition.HealLand);
        }

        if (ItemAt(x, y) is { Location: ItemLocation.OnDeadLand } item && Cells(item).All(cell => m_Tiles[cell].Status == TileState.Living))
        {
            item.Location = ItemLocation.OnLand;
            OccupyTiles(item);
        }
    }

    public void HealUnder(ITEM item)
    {
        foreach (var (x, y) in Cells(item).ToArray())
        {
            Heal(x, y, int.MaxValue);
        }
    }

    /// <summary>Packs items into a bubble; null if there are no items. If the limit of bubbles is reached, they are added to the oldest one.</summary>
    /// <param name="isCarried">Whether an elf carries the items. They always get a bubble of their own.</param>
    public BUBBLE? PackIntoBubble(IReadOnlyCollection<ITEM> items, bool isCarried = false)
    {
        if (items.Count == 0)
        {
            return null;
        }

        Refused.Unless(items.Distinct().Count() == items.Count, Refusal.Mismatch, "An item is named twice for a bubble.");
        var bubble =
            isCarried || Bubbles.Count < World.Tables.DTGlobalConstant.Data.BubbleLimit
                ? null
                : Bubbles.FirstOrDefault(static each => each.Healing == 0);
        if (bubble == null)
        {
            bubble = new BubbleData { BubbleId = m_Player.NewId() };
            Bubbles.Add(bubble);
        }

        int index = bubble.Items.Keys.DefaultIfEmpty(-1).Max();
        foreach (var item in items)
        {
            if (m_Items.ContainsKey(item.ItemId))
            {
                Remove(item);
            }

            item.Location = ItemLocation.Waiting;
            bubble.Items.Add(++index, item);
        }

        return Describe(bubble);
    }

    /// <summary>Places an item that wasn't on this board before.</summary>
    public void AddAt(ITEM item, COORD place)
    {
        AddFromElsewhere(item);
        Place(item, place.X ?? 0, place.Y ?? 0);
    }

    /// <summary>Takes items out of a bubble, by their index in it. An empty bubble is removed.</summary>
    public (BUBBLE Left, List<ITEM> Items) OpenBubble(string bubbleId, IEnumerable<(int? Index, COORD Place)> places)
    {
        var bubble =
            Bubbles.FirstOrDefault(bubble => bubble.BubbleId == bubbleId)
            ?? throw new Refused(Refusal.Mismatch, $"There is no bubble '{bubbleId}'.");
        List<ITEM> items = [];
        foreach (var (index, place) in places)
        {
            Refused.Unless(bubble.Items.Remove(index ?? -1, out var item), Refusal.Mismatch, $"Bubble '{bubbleId}' has no item {index}.");
            AddAt(item!, place);
            items.Add(item!);
        }

        if (bubble.Items.Count == 0)
        {
            Bubbles.Remove(bubble);
        }

        return (Describe(bubble), items);
    }

    public static BUBBLE Describe(BubbleData bubble)
    {
        var info = new BUBBLE
        {
            BubbleId = bubble.BubbleId,
            BubbleType = bubble.Healing > 0 ? 1 : 0,
            Quantity = (uint)bubble.Healing,
        };
        info.Items.AddRange(
            bubble
                .Items.OrderBy(static each => each.Key)
                .Select(static each => new BUBBLE_ITEM
                {
                    Index = each.Key,
                    ConfigId = each.Value.ConfigId,
                    Quantity = 1,
                })
        );
        return info;
    }

    /// <summary>Clears the fog of an area, and adds its land with the items on it.</summary>
    public void OpenArea(int area, List<ITEM> found)
    {
        foreach (var cell in m_Cells.Where(cell => cell.FogAreaId == area && !cell.IsPierced))
        {
            AddLand(cell.CoordX, cell.CoordY, cell.HealingPoint);
        }

        foreach (var cell in m_Cells.Where(cell => cell.FogAreaId == area && cell.ItemId != 0))
        {
            var item = Create(cell.ItemId);
            item.Coord = new COORD { X = cell.CoordX, Y = cell.CoordY };
            item.Location = Cells(item).All(each => m_Tiles[each].Status == TileState.Living)
                ? ItemLocation.OnLand
                : ItemLocation.OnDeadLand;
            OccupyTiles(item);
            found.Add(item);
        }

        if (area != 0)
        {
            m_OpenAreas.Add(area);
        }
    }

    /// <summary>Adds a tile of land.</summary>
    public void AddLand(int x, int y, int healingPoint = 0)
    {
        var tile = new MAP
        {
            X = x,
            Y = y,
            Status = healingPoint > 0 ? TileState.Dead : TileState.Living,
            HealingPoint = (uint)healingPoint,
            AllHealingPoint = (uint)healingPoint,
        };
        m_Land.Add(tile);
        m_Tiles.Add((x, y), tile);
    }

    /// <summary>
    /// Whether the board has room for one more thing: free land that is large enough, or a bubble below the limit. Of a group of rewards only the first
    /// is checked.
    /// </summary>
    public bool HasRoomFor(int configId)
    {
        if (World.Tables.DTRewardGroup.GetOrDefault(configId) is { RewardList: [[var first, ..], ..] })
        {
            configId = first.ID;
        }

        return World.Tables.DTItemDef.GetOrDefault(configId) is not { } row || HasRoomFor(row);
    }

    /// <param name="row">The row of the item to come.</param>
    /// <param name="late">How many bubbles more than the limit are allowed, because some may have filled while the request was on its way.</param>
    public bool HasRoomFor(IItemRow row, int late = 0) =>
        Bubbles.Count < World.Tables.DTGlobalConstant.Data.BubbleLimit + late
        || m_Tiles.Keys.Any(place => new Footprint(place.Item1, place.Item2, row.W, row.H).Cells.All(IsFree));

    public bool HasRoomAt(Footprint place) => place.Cells.All(IsFree);

    public static Footprint FootprintOf(ITEM item)
    {
        var row = World.ItemRowOf(item.ConfigId);
        var (width, height) = item.IsFlip == c_Flipped ? (row.H, row.W) : (row.W, row.H);
        return new Footprint(item.Coord?.X ?? 0, item.Coord?.Y ?? 0, width, height);
    }

    public IEnumerable<MAP> TilesOf(int area) =>
        m_Cells.Where(cell => cell.FogAreaId == area).Select(cell => m_Tiles.GetValueOrDefault((cell.CoordX, cell.CoordY))).OfType<MAP>();

    private static bool IsKnown(ITEM item) => World.Tables.GetItemRow((int)item.ConfigId) != null;

    // Items may come from another version with more kinds of them. They are set aside until a version knows them again.
    private void SetAsideUnknownItems()
    {
        foreach (var item in Items.Where(static item => !IsKnown(item)).ToArray())
        {
            ServerLog.Write($"Player {m_Player.UserId}: this version has no item {item.ConfigId}; it is set aside.");
            Items.Remove(item);
            item.MapId = m_MapId;
            m_Player.UnknownItems.Add(item);
        }
    }

    // Adds an item from elsewhere. An elf that was busy with it has stayed on the other map, and elves that lived in it may have moved out.
    private void AddFromElsewhere(ITEM item)
    {
        item.MapId = m_MapId;
        item.InteractElfId = "";
        ElfHomes.RemoveFormerElves(m_Player, item);
        Items.Add(item);
        m_Items.Add(item.ItemId, item);
    }

    private bool IsFree((int, int) cell) =>
        m_Tiles.TryGetValue(cell, out var tile) && tile.Status == TileState.Living && !m_ItemsByTile.ContainsKey(cell);

    private static IEnumerable<(int, int)> Cells(ITEM item) => FootprintOf(item).Cells;

    private void OccupyTiles(ITEM item)
    {
        if (item.Location == ItemLocation.OnLand)
        {
            m_OnMet(m_Player, (int)item.ConfigId);
        }

        foreach (var cell in Cells(item))
        {
            m_ItemsByTile[cell] = item;
        }
    }
}
