using User;

namespace Vantry.Server;

/// <summary>A player and the island: what stands where, and what may change.</summary>
internal sealed class Player
{
    public const int OnLand = 1, Waiting = 4, OnDeadLand = 6;
    private const uint c_Living = 1, c_Dead = 2;
    private const int c_GoldRoom = 3000, c_WoodRoom = 1500;
    private readonly Dictionary<(int, int), MAP> m_Tiles;
    private readonly Dictionary<string, ITEM> m_Items;
    private readonly Dictionary<(int, int), ITEM> m_Standing = [];

    public Player(int userId, PlayerData data)
    {
        (UserId, Data) = (userId, data);
        m_Tiles = data.Tiles.ToDictionary(static tile => (tile.X!.Value, tile.Y!.Value));
        m_Items = data.Items.ToDictionary(static item => item.ItemId);
        foreach (var item in data.Items.Where(static item => item.Location != Waiting))
        {
            Stand(item);
        }
    }

    public int UserId { get; }
    public PlayerData Data { get; }

    /// <summary>What goes out after the reply.</summary>
    public List<IMessage> Pushes { get; } = [];

    public int this[CurrencyType type]
    {
        get => Data.Amounts.GetValueOrDefault((int)type);
        set => Data.Amounts[(int)type] = value;
    }

    /// <summary>The most that the player ever had.</summary>
    public int MostOf(CurrencyType type) => Math.Max(this[type], Data.Maxima.GetValueOrDefault((int)type));

    public static int RoomFor(CurrencyType type) => type switch
    {
        CurrencyType.Gold => c_GoldRoom,
        CurrencyType.Wood => c_WoodRoom,
        _ => int.MaxValue
    };

    public string NewId() => (++Data.LastId).ToString(System.Globalization.CultureInfo.InvariantCulture);

    public ITEM Get(string itemId) => m_Items.GetValueOrDefault(itemId) ?? throw new Refused(Refused.Mismatch, $"There is no item '{itemId}'.");
    public ITEM? At(int x, int y) => m_Standing.GetValueOrDefault((x, y));
    public ITEM At(COORD coord) => At(coord.X ?? 0, coord.Y ?? 0) ?? throw new Refused(Refused.Mismatch, $"Nothing stands at {coord}.");

    /// <summary>A new thing. It stands on free land, or waits until the player has found a place.</summary>
    public ITEM Create(int configId, COORD? place = null)
    {
        var row = World.ItemOf((uint)configId);
        int now = World.Now;
        var item = new ITEM
        {
            ItemId = NewId(), ConfigId = (uint)configId, MapId = 1, Location = Waiting, CreateAt = now, ResidueClickCount = row.TapMaxCount,
            CanClickCount = (uint)row.TapStorageCount, LastClickTime = (uint)now, HarvestResidueCount = row.HarvestMaxCount,
            NearbyCreateResidueCount = row.NearbyMaxCount, NearbyCreateLastTime = now, DieTime = row.Lifetime > 0 ? now + row.Lifetime : 0
        };
        Data.Items.Add(item);
        m_Items.Add(item.ItemId, item);
        if (place != null)
        {
            Place(item, place.X ?? 0, place.Y ?? 0);
        }
        return item;
    }

    public void Remove(ITEM item)
    {
        Lift(item);
        Data.Items.Remove(item);
        m_Items.Remove(item.ItemId);
    }

    /// <summary>Off its land, but still the player's.</summary>
    public void Lift(ITEM item)
    {
        foreach (var cell in Cells(item))
        {
            if (m_Standing.GetValueOrDefault(cell) == item)
            {
                m_Standing.Remove(cell);
            }
        }
    }

    public void Place(ITEM item, int x, int y)
    {
        item.Coord = new COORD { X = x, Y = y };
        Refused.Unless(Cells(item).All(cell => m_Tiles.TryGetValue(cell, out var tile) && tile.Status == c_Living && !m_Standing.ContainsKey(cell)),
            Refused.Place, $"No room at {x}, {y}.");
        item.Location = OnLand;
        Stand(item);
    }

    public void Heal(int x, int y, int power)
    {
        var tile = m_Tiles.GetValueOrDefault((x, y)) ?? throw new Refused(Refused.Place, $"No land at {x}, {y}.");
        tile.HealingPoint = (uint)Math.Max(0, (int)(tile.HealingPoint ?? 0) - power);
        if (tile.HealingPoint == 0)
        {
            tile.Status = c_Living;
        }
        if (At(x, y) is { Location: OnDeadLand } item && Cells(item).All(cell => m_Tiles[cell].Status == c_Living))
        {
            item.Location = OnLand;
        }
    }

    public void HealUnder(ITEM item)
    {
        foreach (var (x, y) in Cells(item).ToArray())
        {
            Heal(x, y, int.MaxValue);
        }
    }

    /// <summary>Packs things into a bubble; none for no things.</summary>
    public BUBBLE? Pack(IReadOnlyCollection<ITEM> items)
    {
        if (items.Count == 0)
        {
            return null;
        }
        var bubble = new BubbleData { BubbleId = NewId() };
        foreach (var item in items)
        {
            if (m_Items.ContainsKey(item.ItemId))
            {
                Remove(item);
            }
            item.Location = Waiting;
            bubble.Items.Add(bubble.Items.Count, item);
        }
        Data.Bubbles.Add(bubble);
        return Describe(bubble);
    }

    public void Unpack(ITEM item, COORD place)
    {
        Data.Items.Add(item);
        m_Items.Add(item.ItemId, item);
        Place(item, place.X ?? 0, place.Y ?? 0);
    }

    public static BUBBLE Describe(BubbleData bubble)
    {
        var info = new BUBBLE { BubbleId = bubble.BubbleId, BubbleType = bubble.Healing > 0 ? 1 : 0, Quantity = (uint)bubble.Healing };
        info.Items.AddRange(bubble.Items.OrderBy(static each => each.Key)
            .Select(static each => new BUBBLE_ITEM { Index = each.Key, ConfigId = each.Value.ConfigId, Quantity = 1 }));
        return info;
    }

    /// <summary>Clears the fog of an area: its land is known from now on, with what stands on it.</summary>
    public void OpenArea(int area, List<ITEM> found)
    {
        foreach (var cell in World.Tables.DTMap.DataList.Where(cell => cell.FogAreaId == area && !cell.IsPierced))
        {
            var tile = new MAP { X = cell.CoordX, Y = cell.CoordY, Status = cell.HealingPoint > 0 ? c_Dead : c_Living,
                HealingPoint = (uint)cell.HealingPoint, AllHealingPoint = (uint)cell.HealingPoint };
            Data.Tiles.Add(tile);
            m_Tiles.Add((cell.CoordX, cell.CoordY), tile);
        }
        foreach (var cell in World.Tables.DTMap.DataList.Where(cell => cell.FogAreaId == area && cell.ItemId != 0))
        {
            var item = Create(cell.ItemId);
            item.Coord = new COORD { X = cell.CoordX, Y = cell.CoordY };
            item.Location = Cells(item).All(each => m_Tiles[each].Status == c_Living) ? OnLand : OnDeadLand;
            Stand(item);
            found.Add(item);
        }
        if (area != 0)
        {
            Data.OpenFogAreas.Add(area);
        }
    }

    public IEnumerable<MAP> TilesOf(int area) =>
        World.Tables.DTMap.DataList.Where(cell => cell.FogAreaId == area).Select(cell => m_Tiles.GetValueOrDefault((cell.CoordX, cell.CoordY))).OfType<MAP>();

    public static bool CanGet(int configId) => World.Tables.GetConfigIdType(configId) is ConfigIdType.CurrencyId or ConfigIdType.RewardGroupId or ConfigIdType.ItemId
        or ConfigIdType.UserPersonalityId or ConfigIdType.EmojiId;

    /// <summary>Gives anything that a configuration id names, and writes down what the client has to hear.</summary>
    public void Give(int configId, int count, RESOURCE resource)
    {
        switch (World.Tables.GetConfigIdType(configId))
        {
            case ConfigIdType.CurrencyId when (CurrencyType)configId == CurrencyType.HealPower:
                resource.HealPowerId = NewId();
                resource.HealPower = Data.Heals[resource.HealPowerId] = count;
                break;
            case ConfigIdType.CurrencyId when (CurrencyType)configId == CurrencyType.ChargingPower:
                resource.ChargeId = NewId();
                Data.Charges[resource.ChargeId] = count;
                resource.ChangeProps.Add(new PROP { PropId = configId, Quantity = count });
                break;
            case ConfigIdType.CurrencyId when (CurrencyType)configId == CurrencyType.Exp:
                AddExp(count, resource);
                break;
            case ConfigIdType.CurrencyId:
                GiveCurrency((CurrencyType)configId, count, resource);
                break;
            case ConfigIdType.RewardGroupId:
                Draw(configId, count, resource);
                break;
            case ConfigIdType.ItemId:
                for (int i = 0; i < count; i++)
                {
                    resource.WaitPlaceItems.Add(Create(configId));
                }
                break;
            case ConfigIdType.UserPersonalityId:
                resource.AddUserPersonality.Add(PlayerMarks.Add(Data, configId));
                break;
            case ConfigIdType.EmojiId when !Data.Emojis.Contains(configId):
                Data.Emojis.Add(configId);
                resource.AddUserEmoji.Add(configId);
                break;
        }
    }

    private void GiveCurrency(CurrencyType type, int count, RESOURCE resource)
    {
        // The last gain that finds room comes in whole, however much it is; what comes to a full purse waits on the land.
        if (count > 0 && this[type] >= RoomFor(type))
        {
            Spill(type, count, resource);
            count = 0;
        }
        this[type] += count;
        if (type is CurrencyType.Power or CurrencyType.Comfort && MostOf(type) > Data.Maxima.GetValueOrDefault((int)type))
        {
            Data.Maxima[(int)type] = this[type];
            Pushes.Add(new S_UPDATE_MAX { Power = MostOf(CurrencyType.Power), Comfort = MostOf(CurrencyType.Comfort) });
        }
        var change = resource.ChangeCurrency ??= new CURRENCY();
        switch (type)
        {
            case CurrencyType.Gold: change.Gold = (change.Gold ?? 0) + count; break;
            case CurrencyType.Wood: change.Wood = (change.Wood ?? 0) + count; break;
            case CurrencyType.Diamond: change.Diamond = (change.Diamond ?? 0) + count; break;
            case CurrencyType.Power: change.Power = (change.Power ?? 0) + count; break;
            default: resource.ChangeProps.Add(new PROP { PropId = (int)type, Quantity = count }); break;
        }
    }

    private void Spill(CurrencyType type, int count, RESOURCE resource)
    {
        if (Data.Items.FirstOrDefault(item => item.Location == OnLand && World.ItemOf(item.ConfigId).OverflowCurrencyType == type) is { } pile)
        {
            resource.ChangeItems.Add(pile);
        }
        else if (World.Tables.DTItemDef.DataList.FirstOrDefault(row => row.OverflowCurrencyType == type) is { } kind)
        {
            resource.WaitPlaceItems.Add(pile = Create(kind.ID));
        }
        else
        {
            return;
        }
        pile.OverflowCurrencyQuantity += count;
    }

    private void Draw(int group, int times, RESOURCE resource)
    {
        for (int i = 0; i < times; i++)
        {
            foreach (var draw in World.Tables.DTRewardGroup.GetOrDefault(group)?.RewardList ?? [])
            {
                double place = Random.Shared.NextDouble() * draw.Sum(static reward => reward.Chance);
                var chosen = draw.Find(reward => (place -= reward.Chance) <= 0) ?? draw[^1];
                Give(chosen.ID, chosen.Num, resource);
            }
        }
    }

    private void AddExp(int count, RESOURCE resource)
    {
        int exp = this[CurrencyType.Exp] + count;
        var ups = new S_USER_LEVEL_UP();
        while (World.Tables.DTPlayerLevel.GetOrDefault(Data.Level) is { Exp: > 0 } row && exp >= row.Exp
            && World.Tables.DTPlayerLevel.GetOrDefault(Data.Level + 1) is { } next)
        {
            exp -= row.Exp;
            var one = new USER_LEVEL_UP_ONE { Level = Data.Level++, Resource = new RESOURCE() };
            foreach (int reward in next.Reward)
            {
                Give(reward, 1, one.Resource);
            }
            ups.LevelUpList.Add(one);
        }
        this[CurrencyType.Exp] = ups.Exp = exp;
        (resource.AllCurrency ??= new CURRENCY()).Exp = exp;
        if (ups.LevelUpList.Count > 0)
        {
            Pushes.Add(ups);
        }
    }

    private static IEnumerable<(int, int)> Cells(ITEM item)
    {
        var row = World.ItemOf(item.ConfigId);
        int x = item.Coord?.X ?? 0, y = item.Coord?.Y ?? 0;
        for (int i = 0; i < row.W * row.H; i++)
        {
            yield return (x + i / row.H, y + i % row.H);
        }
    }

    private void Stand(ITEM item)
    {
        foreach (var cell in Cells(item))
        {
            m_Standing[cell] = item;
        }
    }
}
