using CommonMap;

namespace Vantry.Game;

/// <summary>One tile of a map: its record, its neighbours, what stands on it, and what shows it.</summary>
public class TileCtrl
{
    private ItemCtrl? m_OverlapOccupant;
    private int m_GuideScreenMaskId;

    protected TileCtrl(TileInfo tileInfo)
    {
        Info = tileInfo;
        Pos = GameUtility.GetTileV3PosByCoord(tileInfo.X, tileInfo.Y, true);
    }

    public TileInfo Info { get; }
    public int X => Info.X;
    public int Y => Info.Y;
    public Vector3 Pos { get; }

    public TileEntity? Entity { get; private set; }

    /// <summary>The view's id from the moment when it is asked for; 0 without one.</summary>
    public int EntityId { get; private set; }
    public TileCtrl? Left { get; private set; }
    public TileCtrl? Right { get; private set; }
    public TileCtrl? Up { get; private set; }
    public TileCtrl? Down { get; private set; }

    /// <summary>The tile takes only what opens a fog area, until it has.</summary>
    public bool IsKeyhole { get; set; }
    public bool IsUnlocked { get; set; }
    public int KeyedFogAreaId { get; set; }

    public ItemCtrl? Occupant { get; private set; }

    /// <summary>Laid over the tile while the home is edited.</summary>
    public ItemCtrl? OverlapOccupant => m_OverlapOccupant;

    /// <summary>Kept free for something on its way.</summary>
    public bool IsSubscriber { get; private set; }

    /// <summary>False once the map is gone.</summary>
    public bool Available { get; private set; } = true;

    public bool Occupied => Occupant != null;
    public bool OverlapOccupied => m_OverlapOccupant != null;
    public bool Fogged => Info.IsLocation && FogMgr.Instance.HasFogArea(Info.DRMap?.FogAreaId ?? 0);
    public bool Clouded => Info.IsLocation && CloudMgr.Instance.HasCloudArea(Info.DRMap?.CloudAreaId ?? 0);
    public FogArea? FogArea => FogMgr.Instance.GetFogArea(Info.DRMap?.FogAreaId ?? 0);
    public CloudArea? CloudArea => CloudMgr.Instance.GetCloudArea(Info.DRMap?.CloudAreaId ?? 0);
    public bool Decorated => MapMgr.Instance.HasDecorate(X, Y);

    /// <summary>The land is dead, or what stands on it.</summary>
    public bool Dead => Info.Status == TileInfo.Dead || Occupant is { Info.Dead: true };

    /// <summary>A hole in the board: nothing can stand here.</summary>
    public bool IsPierced => Info.DRMap?.IsPierced ?? false;
    public bool Walkable => Info.DRMap?.Walkable ?? false;
    public bool EmptyAndAlive => Occupant == null && !Dead;
    public bool OccupantUnmovable => Occupant is { Info.ItemDef.Unmovable: true };

    private bool IsHidden => IsPierced || Fogged || Clouded;

    public static TileCtrl Create(TileInfo tileInfo) => new(tileInfo);

    /// <summary>The map is torn down. Who still holds the tile finds it empty.</summary>
    public void Release()
    {
        Available = false;
        HideEntity();
        SetDirectionalLink(null, null, null, null);
        (IsKeyhole, IsUnlocked, KeyedFogAreaId) = (false, false, 0);
        (Occupant, m_OverlapOccupant, IsSubscriber) = (null, null, false);
    }

    public virtual void UpdateInfo(MAP serverTileInfo)
    {
        Info.UpdateInfo(serverTileInfo);
        Entity?.UpdateInfo();
    }

    public void SetDirectionalLink(TileCtrl? left, TileCtrl? right, TileCtrl? up, TileCtrl? down) =>
        (Left, Right, Up, Down) = (left, right, up, down);

    /// <summary>Without asking what was there; <see cref="TileMgr.OccupyTile"/> does.</summary>
    public void SetOccupant(ItemCtrl occupant) => (Occupant, Info.OccupantItemId) = (occupant, occupant.Info.ItemId);

    public void ClearOccupant() => (Occupant, Info.OccupantItemId) = (null, "");

    public void SetOverlapOccupant(ItemCtrl occupant)
    {
        if (m_OverlapOccupant != null)
        {
            Log.Error($"地块已经被重叠占用了，占用者：{m_OverlapOccupant.Info.ItemDef.Name}，试图重叠占用地块的：{occupant.Info.ItemDef.Name}");
            return;
        }
        m_OverlapOccupant = occupant;
    }

    public void ClearOverlapOccupant() => m_OverlapOccupant = null;

    public void Subscribe() => IsSubscriber = true;
    public void Unsubscribe() => IsSubscriber = false;

    public bool CanBeOccupiedBy(ItemCtrl item) =>
        !IsHidden && !Dead && !IsLockedFor(item) && (Occupant == null || Occupant == item) && !IsSubscriber;

    public bool CanBeOverlapOccupiedBy(ItemCtrl item) =>
        !IsHidden && !Dead && !IsLockedFor(item)
        && (Occupant == null || Occupant is { Info.IsLock: false, IsMerging: false } && Occupant.Info.DefId == item.Info.DefId)
        && (m_OverlapOccupant == null || m_OverlapOccupant == item) && !IsSubscriber;

    /// <summary>What stands here may be pushed aside.</summary>
    public bool OccupantsCanBePushedOutAndOccupiedBy(ItemCtrl item) =>
        !IsHidden && !Dead && !(IsKeyhole && !IsUnlocked) && !IsSubscriber
        && (Occupant == null || Occupant == item || Occupant.IsInADraggableState && item.IsInADraggableState);

    public bool CanfillingAutoMachine(ItemCtrl item) =>
        Occupant is AutoMachineItemCtrl machine && machine != item && !IsHidden && !Dead && !IsSubscriber && !IsLockedFor(item)
        && machine.CanfillingAutoMachine(item.Info.ItemDef);

    /// <summary>
    /// One step of the search for partners: what stands here joins if it is of the kind and free, and the search goes on around it.
    /// </summary>
    public void RecursiveFindMergePartners(int itemTypeId, List<ItemCtrl> partners, ItemCtrl? requestor)
    {
        if (Occupant is { } item && item.Info.DefId == itemTypeId && item.TryClaimForMerge(requestor))
        {
            partners.Add(item);
            item.MetaTile?.RecursiveFindMergePartners(itemTypeId, partners, requestor);
        }
    }

    public void ShowEntity(Action<TileEntity>? onShow = null)
    {
        if (EntityId != 0)
        {
            return;
        }
        EntityId = GameEntry.Entity.GenerateSerialId();
        string look = Info.DRMap is { Tile: not "" } cell ? cell.Tile : "TileEntity";
        GameEntry.Entity.ShowEntity<TileEntity>("Tile/" + look, "Tile", 110, new TileEntityData(EntityId, Pos)
        {
            Ctrl = this, OnShow = entity =>
            {
                Entity = entity;
                onShow?.Invoke(entity);
            }
        });
    }

    public void HideEntity()
    {
        HideGuideBoardMask();
        GameEntry.Entity.TryHideEntity(EntityId);
        (EntityId, Entity) = (0, null);
    }

    /// <summary>Leaves the tile bright while a guide darkens the map.</summary>
    public void TryShowGuideBoardMask(bool isCircle, Vector2 circleOffset, Vector2 circleScale)
    {
        HideGuideBoardMask();
        m_GuideScreenMaskId = GameEntry.Entity.GenerateSerialId();
        GameEntry.Entity.ShowEntity<GuideScreenMaskEntity>("Tile/GuideScreenMaskEntity", "Tile", 110,
            new GuideScreenMaskEntityData(m_GuideScreenMaskId, Pos)
        {
            CoordX = X, CoordY = Y, IsCircle = isCircle, CircleOffset = circleOffset, CircleScale = circleScale
        });
    }

    public void HideGuideBoardMask()
    {
        GameEntry.Entity.TryHideEntity(m_GuideScreenMaskId);
        m_GuideScreenMaskId = 0;
    }

    public override string ToString() => $"地块[{X},{Y}]";

    private bool IsLockedFor(ItemCtrl item) => IsKeyhole && !IsUnlocked && !FogMgr.Instance.FitsKeyhole(KeyedFogAreaId, item.Info.DefId);
}
