using CommonMap;
using Merge;
using COORD = CommonMap.COORD;

namespace Vantry.Game;

/// <summary>An item on the merge map or the home island, with the server's data. Each of the two has classes of its own.</summary>
public abstract class ItemCtrl(ItemInfo info) : BoardItem
{
    private const uint c_Pushed = 1;
    private const uint c_Packed = 2;
    private static readonly Dictionary<MapType, Func<ItemInfo, ItemCtrl>> s_Makers = new() { [MapType.Merge] = CreateForMerge };

    public ItemInfo Info => info;
    public StarUpCtrl? StarUp { get; private set; }

    /// <summary>Whether <see cref="Update"/> is needed each second.</summary>
    public bool NeedUpdate { get; protected set; }

    public override string ItemId => info.ItemId;
    public override DRItemDef ItemDef => info.ItemDef;
    public override int MergeKind => MergeRules.KindOf(ItemDef, info.ConstructionSitePostConstructionItemConfigId);
    public override int W => info.W;
    public override int H => info.H;
    public override bool IsFlip => info.IsFlip;
    public override bool IsLock => info.IsLock;
    public override bool IsUnmovable => info.Unmovable;
    public override ItemEntity? Entity => (ItemEntity?)base.Entity;

    public override Vector3 Pos
    {
        get => info.Pos;
        set => info.Pos = value;
    }

    public override Vector3 Scale
    {
        get => info.Scale;
        set => info.Scale = value;
    }

    protected override Merging Merging => ItemMgr.Instance.Merging;

    /// <summary>Sets how items are created on maps of a type.</summary>
    public static void Add(MapType map, Func<ItemInfo, ItemCtrl> make) => s_Makers.Add(map, make);

    /// <summary>Creates the object for an item on a map. If <c>mapId</c> is 0, the map is the one in the item's data.</summary>
    public static ItemCtrl? Create(ItemInfo info, int mapId, bool notNew)
    {
        if (GameEntry.ConfigTable.Tables.DTMapDef.GetOrDefault(mapId == 0 ? info.MapId : mapId) is not { } map)
        {
            Log.Error($"不存在地图id为{info.MapId}的地图配置信息");
            return null;
        }

        var item = s_Makers.GetValueOrDefault(map.MapType)?.Invoke(info);
        item?.Init(notNew);
        return item;
    }

    /// <summary>Forgets everything that was going on, because the server sends the item's place and state again.</summary>
    public virtual void ResetPending()
    {
        ClearMergePartners(true);
        VacateMetaTile();
        SetIsMerging(false);
        Entity?.EndFlight();
        info.PendingCollections = 0;
    }

    /// <summary>Called once a second.</summary>
    public virtual void Update(int now) { }

    /// <summary>Takes over the server's data. With null only the display is updated.</summary>
    public virtual void UpdateInfo(ITEM? server)
    {
        bool wasDead = info.Dead;
        var place = info.Coord;
        bool isFlip = info.IsFlip;
        bool isLock = info.IsLock;
        info.UpdateInfo(server);
        if (MetaTile != null)
        {
            // The reply may be older than what the player did last, so the item keeps its present place and its padlock.
            (info.CoordX, info.CoordY) = place;
            info.IsFlip = isFlip;
            info.IsLock = isLock;
        }

        Entity?.UpdateInfo(false);
        if (server != null && wasDead && !info.Dead)
        {
            SendRevived();
        }
    }

    /// <summary>Heals the item and the land below it at once.</summary>
    public void ImmediateHealingDeath()
    {
        if (Entity is MergeItemEntity { Dead: true } entity)
        {
            entity.ImmediateHealingDeath();
        }
        else
        {
            MetaTile?.ImmediateHealingDeath();
            Revive();
        }
    }

    /// <summary>Makes the item living, because the land below it is.</summary>
    internal void Revive()
    {
        if (info.Dead)
        {
            info.SetDead(false);

            // A merge that heals an item may have used it up already.
            if (ItemMgr.Instance.GetItem(ItemId) == this)
            {
                ItemMgr.Instance.AddHarvestableItem(this);
            }

            SendRevived();
        }
    }

    public override void Unregister() => ItemMgr.Instance.RemoveItem(this, GameActionType.Merge, isRelease: false);

    /// <summary>A merge on dead land heals the land.</summary>
    public override void OnMergeReached()
    {
        if (info.Dead)
        {
            ImmediateHealingDeath();
        }
    }

    public override string ToString() => info.ToString();

    protected virtual void Init(bool notNew)
    {
        MarkAvailable();
        StarUp = info.ItemDef.Star > 0 ? StarUpCtrl.Create(this) : null;
    }

    protected override void Clear()
    {
        StarUp?.Release();
        StarUp = null;
        NeedUpdate = false;
        base.Clear();
    }

    protected override void OnPlaced()
    {
        info.CoordX = X;
        info.CoordY = Y;
        Entity?.AsMergeItem?.TryAddDeathComponent();
    }

    protected override void Leave() => ItemMgr.Instance.RemoveItem(this, GameActionType.ItemMove, isRelease: true);

    protected override void SendMove(MetaTile from, MetaTile to, IReadOnlyList<Pushed> pushed)
    {
        var request = new C_MERGE_ITEM_MOVE
        {
            MoveItem = new C_MERGE_ITEM_MOVE_ITEM { BeforeCoord = CoordOf(from), AfterCoord = CoordOf(to) },
            ForcedItem =
            {
                pushed.Select(static item => new C_MERGE_ITEM_MOVE_FORCED_ITEM
                {
                    BeforeCoord = CoordOf(item.From),
                    AfterCoord = item.To == null ? null : CoordOf(item.To),
                    Type = item.To == null ? c_Packed : c_Pushed,
                }),
            },
        };
        if (pushed.Any(static item => item.To == null))
        {
            request.OperationCode = GameEntry.Operation.Store(BubbleStart.CreateNear(to.Center));
        }

        ItemMgr.SendOptimistic(request);
    }

    private static COORD CoordOf(MetaTile metaTile) => new() { X = metaTile.CoordXLowerLeft, Y = metaTile.CoordYLowerLeft };

    // For tasks and guides, an item that was healed is a new one.
    private void SendRevived()
    {
        GameEntry.Event.Fire(this, CreatItemDefEventArgs.Create(this));
        GameEntry.Event.Fire(this, GameTaskEventArgs.CreateByCondition(Condition.Have));
    }

    private static MergeItemCtrl CreateForMerge(ItemInfo info) =>
        info.DefCustomFunction switch
        {
            Categories.CaiJiJi or Categories.ZhouWeiJi or Categories.DianJiJi or Categories.TianQiJi => new AutoMachineItemCtrl(info),
            Categories.UniversalMerge => new UniversalMergeItemCtrl(info),
            Categories.TianQiZhaoHuan => new WeatherSummonCtrl(info),
            _ => new MergeItemCtrl(info),
        };
}

/// <summary>The place from which a new bubble comes.</summary>
public sealed record BubbleStart(Vector3 Position)
{
    /// <summary>A random place nearby, so that several bubbles don't cover each other.</summary>
    public static BubbleStart CreateNear(Vector3 place) =>
        new(place + new Vector3(Random.Shared.NextSingle() - 0.5f, Random.Shared.NextSingle() - 0.5f, 0));
}
