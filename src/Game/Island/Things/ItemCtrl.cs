using CommonMap;

namespace Vantry.Game;

/// <summary>
/// One thing on a map: its record, the tiles it stands on, what shows it, and its part in a merge. Each map has its own kinds.
/// </summary>
public abstract partial class ItemCtrl(ItemInfo info)
{
    private static readonly Dictionary<MapType, Func<ItemInfo, ItemCtrl>> s_Makers = new() { [MapType.Merge] = CreateForMerge };

    public ItemInfo Info => info;

    /// <summary>None while it isn't seen.</summary>
    public ItemEntity? Entity { get; private set; }

    /// <summary>From the moment when it is asked for; 0 without one.</summary>
    public int EntityId { get; protected set; }
    public StarUpCtrl? StarUp { get; private set; }

    /// <summary>It has to do something each second.</summary>
    public bool NeedUpdate { get; protected set; }

    /// <summary>Until it leaves the map. Replies and events may still hold it after that.</summary>
    public bool Available { get; private set; }

    /// <summary>The player could take it, or push it aside.</summary>
    public bool IsInADraggableState => Entity?.IsInADraggableState == true;

    public Action? OnEntityShow { get; set; }
    public Action? OnEntityHide { get; set; }
    public Action? OnClick { get; set; }

    /// <summary>Makes what stands on maps of a type.</summary>
    public static void Add(MapType map, Func<ItemInfo, ItemCtrl> make) => s_Makers.Add(map, make);

    /// <summary>The controller that the thing needs on its map, the given one or the record's.</summary>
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

    /// <summary>It leaves its map: nobody counts on it any more.</summary>
    public void Release()
    {
        if (Available)
        {
            Clear();
        }
    }

    /// <summary>The server tells anew where it stands and what it does: whatever was under way no longer counts.</summary>
    public virtual void Forget()
    {
        ClearMergePartners(true);
        VacateMetaTile();
        IsMerging = false;
    }

    /// <summary>What shows it.</summary>
    public virtual Type GetEntityType() => typeof(ItemEntity);

    public virtual void ShowEntity(bool isInit, Action<ItemEntity>? onComplete = null)
    {
    }

    public virtual void HideEntity()
    {
        OnEntityHide?.Invoke();
        GameEntry.Entity.TryHideEntity(EntityId);
        (EntityId, Entity) = (0, null);
    }

    public virtual void SetEntity(ItemEntity? entity) => Entity = entity;

    /// <summary>Once a second, if it needs that.</summary>
    public virtual void Update(int now)
    {
    }

    /// <summary>What the server says of it now; without a record it only looks after itself.</summary>
    public virtual void UpdateInfo(ITEM? server)
    {
        bool wasDead = info.Dead;
        info.UpdateInfo(server);
        // An answer may be older than the last move.
        (info.CoordX, info.CoordY) = MetaTile == null ? info.Coord : (X, Y);
        Entity?.UpdateInfo(false);
        if (server != null && wasDead && !info.Dead)
        {
            TellRevived();
        }
    }

    /// <summary>The land under it lives at once, and so does it.</summary>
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

    /// <summary>The land under it lives again.</summary>
    public void Revive()
    {
        if (info.Dead)
        {
            info.SetDead(false);
            TellRevived();
        }
    }

    public override string ToString() => info.ToString();

    protected virtual void Init(bool notNew)
    {
        Available = true;
        StarUp = info.ItemDef.Star > 0 ? StarUpCtrl.Create(this) : null;
    }

    protected virtual void Clear()
    {
        Available = false;
        HideEntity();
        m_MergeRequestor?.RemoveMergePartner(this);
        ClearMergePartners(true);
        StarUp?.Release();
        (OnClick, OnEntityShow, OnEntityHide, StarUp) = (null, null, null, null);
        (IsMerging, NeedUpdate) = (false, false);
        VacateMetaTile();
    }

    // What lives again counts as new.
    private void TellRevived()
    {
        GameEntry.Event.Fire(this, CreatItemDefEventArgs.Create(this));
        GameEntry.Event.Fire(this, GameTaskEventArgs.CreateByCondition(Condition.Have));
    }

    private static MergeItemCtrl CreateForMerge(ItemInfo info) => info.DefCustomFunction switch
    {
        Categories.CaiJiJi or Categories.ZhouWeiJi or Categories.DianJiJi or Categories.TianQiJi => new AutoMachineItemCtrl(info),
        Categories.UniversalMerge => new UniversalMergeItemCtrl(info),
        Categories.TianQiZhaoHuan => new WeatherSummonCtrl(info),
        _ => new MergeItemCtrl(info)
    };
}
