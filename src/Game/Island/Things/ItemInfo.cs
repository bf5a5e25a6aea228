using CommonMap;

namespace Vantry.Game;

/// <summary>The server's data of an item. Between two updates the client counts some values itself.</summary>
public sealed partial class ItemInfo(string itemId, DRItemDef itemDef)
{
    private const int c_Flipped = 2;

    private bool m_IsElfHouseEffective;

    public string ItemId => itemId;
    public DRItemDef ItemDef => itemDef;
    public int MapId { get; private set; }

    /// <summary>The lower left tile of the item; <see cref="int.MaxValue"/> while it has no place.</summary>
    public int CoordX { get; set; } = int.MaxValue;
    public int CoordY { get; set; } = int.MaxValue;

    /// <summary>The position and the scale with which the item appears.</summary>
    public Vector3 Pos { get; set; }
    public Vector3 Scale { get; set; } = Vector3.One;
    public int Location { get; set; }
    public GameActionType CreateGameActionType { get; init; }
    public int CreateTime { get; private set; }
    public bool IsLock { get; set; }
    public bool IsFlip { get; set; }
    public ItemSource Source { get; private set; }

    /// <summary>
    /// The taps that are ready, and those that are left in all. The next tap recharges from <see cref="LastClickTime"/> on.
    /// </summary>
    public int ClickableNum { get; set; }
    public int RemainingClickNum { get; set; }
    public int LastClickTime { get; set; }
    public int RemainingNearbyGenerationNum { get; set; }
    public int LastNearbyGenerationTime { get; set; }
    public int RemainingHarvestNum { get; private set; }

    /// <summary>The id of the elf that plays with the item, since when, and the number of finished products.</summary>
    public string CurInteractElfId { get; private set; } = "";
    public int CurInteractStartTime { get; private set; }
    public int RemainingInteractStorageCount { get; set; }

    /// <summary>How many of them the player has taken that the server hasn't counted yet.</summary>
    internal int PendingCollections { get; set; }

    /// <summary>When the item disappears; 0 for never.</summary>
    public int TimeToDie { get; private set; }
    public int CurrStarLevelExp { get; private set; }
    public int ChargedValue { get; set; }

    /// <summary>The charge that is missing beyond the power that is already on its way.</summary>
    public int VirtualChargedValue { get; private set; }
    public int ChargeCoolingEndTime { get; private set; }
    public int CurrCultivateValue { get; set; }
    public int CurrCultivateResidueCount { get; set; }
    public int GlassPotContentConfigId { get; private set; }
    public int GlassPotExpireTime { get; private set; }
    public uint ElfHouseStartSleepTime { get; private set; }
    public int ElfSleepCount { get; private set; }
    public string ElfHouseWaitWakeUpElfId { get; private set; } = "";

    /// <summary>The elves of a house. The server sends either all of them, or only the changes.</summary>
    public List<string> ElfHouseAllElfs { get; private set; } = [];
    public List<string> ElfHouseNewAddElfs { get; private set; } = [];
    public List<string> ElfHouseNeedDelElfs { get; private set; } = [];
    public int AutoMachineMainItemId { get; private set; }
    public int AutoMachineStartTime { get; set; }
    public int AutoMachineSpawnCD { get; private set; }
    public int AutoMachineCapacity { get; private set; }
    public int AutoMachinePreviousSpawnCount { get; private set; }
    public List<int> AutoMachinePreviousSpawnConfigIds { get; private set; } = [];
    public int AutoMachineNextBreedConfigId { get; set; }
    public int ConstructionSiteCurrBuildValue { get; private set; }
    public int ConstructionSitePostConstructionItemConfigId { get; private set; }
    public int CurrencyOverflowNum { get; private set; }

    /// <summary>For a subscription card, the right that it grants, and the number of days.</summary>
    public int SubscribeId { get; private set; }
    public int SubscribeDay { get; private set; }
    public string BuildInfoJson { get; private set; } = "";

    /// <summary>An item that the player takes out of the store and puts onto the home island. The server isn't told yet.</summary>
    public static ItemInfo CreatePlaced(string itemId, DRItemDef itemDef, ItemSource source) =>
        new(itemId, itemDef)
        {
            MapId = Map.Cloudrow,
            Location = ItemLocation.OnLand,
            Source = source,
        };

    public void UpdateInfo(ITEM? server)
    {
        if (server?.ItemId != itemId)
        {
            return;
        }

        MapId = server.MapId;
        if (server.Coord is { X: { } x, Y: { } y })
        {
            CoordX = x;
            CoordY = y;
        }

        // The server may not know yet that the item has found its place.
        int location = IsNormalStatus && server.Location == ItemLocation.Waiting ? Location : server.Location;
        Location = location;
        CreateTime = server.CreateAt;
        IsLock = server.Lock ?? IsLock;
        IsFlip = server.IsFlip == c_Flipped;
        Source = (ItemSource)(byte)server.Source;
        if (Source == ItemSource.None)
        {
            Source = MapId switch
            {
                1 => ItemSource.Merge,
                2 => ItemSource.Operate,
                _ => ItemSource.None,
            };
        }

        ClickableNum = (int)server.CanClickCount;
        RemainingClickNum = server.ResidueClickCount;
        LastClickTime = (int)server.LastClickTime;

        RemainingNearbyGenerationNum = server.NearbyCreateResidueCount;
        LastNearbyGenerationTime = server.NearbyCreateLastTime;

        RemainingHarvestNum = server.HarvestResidueCount;
        TimeToDie = server.DieTime;
        CurrStarLevelExp = server.StarUpExp;

        CurInteractElfId = server.InteractElfId;
        CurInteractStartTime = server.InteractStartTime;
        RemainingInteractStorageCount = Math.Max(0, server.InteractItemCount - PendingCollections);

        ChargedValue = server.Charge;
        ChargeCoolingEndTime = server.ChargeCdTime;

        CurrCultivateValue = server.CultivateValue;
        CurrCultivateResidueCount = server.CultivateResidueCount;

        UpdateKinds(server);
    }

    /// <summary>Adds new products of a machine, which are kept sorted.</summary>
    public void AddAutoMachinePreviousSpawnConfigIds(IEnumerable<int> configIds)
    {
        AutoMachinePreviousSpawnConfigIds.AddRange(configIds);
        AutoMachinePreviousSpawnConfigIds.Sort();
    }

    public void SetVirtualChargedValue(int value) => VirtualChargedValue = value;

    public override string ToString() => $"物品：{itemDef.Name}，id：{itemId}，配置id：{itemDef.ID}，位置[{CoordX},{CoordY}]";

    // Data that only some kinds of items have.
    private void UpdateKinds(ITEM server)
    {
        GlassPotContentConfigId = (int)server.ItemConfigId;
        GlassPotExpireTime = (int)server.ExpireTime;

        ElfHouseStartSleepTime = server.StartSleepTime;
        ElfSleepCount = server.SleepElfCount;
        ElfHouseWaitWakeUpElfId = server.FirstRecoverElfId;
        m_IsElfHouseEffective = server.IsFailure == 0;
        ElfHouseAllElfs = [.. server.ElfIds];
        if (ElfHouseAllElfs.Count == 0)
        {
            ElfHouseNewAddElfs = [.. server.AddElfIds];
            ElfHouseNeedDelElfs = [.. server.DelElfIds];
        }

        AutoMachineMainItemId = server.MasterConfigId;
        AutoMachineStartTime = server.AutoStartTime;
        AutoMachineSpawnCD = server.BreedCd;
        AutoMachineCapacity = server.BreedMaxQuantity;
        AutoMachinePreviousSpawnCount = server.BreedQuantity;
        AutoMachineNextBreedConfigId = server.NextBreedConfigId;
        AutoMachinePreviousSpawnConfigIds = [.. server.BreedConfigIds.Order()];

        ConstructionSitePostConstructionItemConfigId = (int)server.ItemConfigId;
        ConstructionSiteCurrBuildValue = (int)server.BuildValue;

        CurrencyOverflowNum = server.OverflowCurrencyQuantity;
        SubscribeId = server.TrialRightsId;
        SubscribeDay = server.TrialRightsDay;

        BuildInfoJson = server.BuildInfoJson;
    }
}
