using CommonMap;

namespace Vantry.Game;

/// <summary>A tile of the merge map or of the home, with its data and its entity.</summary>
public class TileCtrl : BoardTile
{
    private int m_GuideScreenMaskId;

    protected TileCtrl(TileInfo tileInfo)
        : base(tileInfo.X, tileInfo.Y) => Info = tileInfo;

    public TileInfo Info { get; }
    public TileEntity? Entity { get; private set; }

    /// <summary>The id of the entity, known before it has loaded; 0 if there is none.</summary>
    public int EntityId { get; private set; }

    /// <summary>Whether the tile accepts only the key to a fog area, until that is cleared.</summary>
    public bool IsKeyhole { get; set; }
    public bool IsUnlocked { get; set; }
    public int KeyedFogAreaId { get; set; }

    public override ItemCtrl? Occupant => (ItemCtrl?)base.Occupant;
    public override ItemCtrl? OverlapOccupant => (ItemCtrl?)base.OverlapOccupant;

    public bool Fogged => Info.IsLocation && FogMgr.Instance.HasFogArea(Info.DRMap?.FogAreaId ?? 0);
    public bool Clouded => Info.IsLocation && CloudMgr.Instance.HasCloudArea(Info.DRMap?.CloudAreaId ?? 0);
    public FogArea? FogArea => FogMgr.Instance.GetFogArea(Info.DRMap?.FogAreaId ?? 0);
    public CloudArea? CloudArea => CloudMgr.Instance.GetCloudArea(Info.DRMap?.CloudAreaId ?? 0);
    public bool Decorated => MapMgr.Instance.HasDecorate(X, Y);

    /// <summary>Whether the land or the item on it is dead.</summary>
    public override bool Dead => Info.Status == TileInfo.Dead || Occupant is { Info.Dead: true };
    public override bool IsLiving => !Dead && Info.IsNormalStatus;
    public override bool IsPierced => Info.DRMap?.IsPierced ?? false;
    public override bool Walkable => Info.DRMap?.Walkable ?? false;
    public override bool IsHidden => Fogged || Clouded;
    public override bool IsBlocked => IsKeyhole && !IsUnlocked;
    public override EntityInteractive? InteractiveComponent => Entity?.GetInteractiveComponent();
    public override bool IsFree => base.IsFree && !Info.Occupied;

    /// <summary>Whether the tile is part of a bridge between two floats of the home island, where no grass grows.</summary>
    public bool IsPlank =>
        MapMgr.Instance.IsInHomeMap && (Left, Right, Up, Down) is (not null, not null, null, null) or (null, null, not null, not null);

    public static TileCtrl Create(TileInfo tileInfo) => new(tileInfo);

    public override void Release()
    {
        HideEntity();
        IsKeyhole = false;
        IsUnlocked = false;
        KeyedFogAreaId = 0;
        base.Release();
    }

    public virtual void UpdateInfo(MAP serverTileInfo)
    {
        Info.UpdateInfo(serverTileInfo);
        Entity?.UpdateInfo();
    }

    public override void SetOccupant(BoardItem occupant)
    {
        base.SetOccupant(occupant);
        Info.OccupantItemId = occupant.ItemId;
    }

    public override void ClearOccupant()
    {
        base.ClearOccupant();
        Info.OccupantItemId = "";
    }

    public bool CanfillingAutoMachine(ItemCtrl item) =>
        Occupant is AutoMachineItemCtrl machine && machine != item && IsOpen && Admits(item) && machine.CanfillingAutoMachine(item.ItemDef);

    public void ShowEntity(Action<TileEntity>? onShow = null)
    {
        if (EntityId != 0)
        {
            return;
        }

        EntityId = GameEntry.Entity.GenerateSerialId();
        string template = Info.DRMap is { Tile: not "" } cell ? cell.Tile : "TileEntity";
        GameEntry.Entity.ShowEntity<TileEntity>(
            "Tile/" + template,
            "Tile",
            110,
            new TileEntityData(EntityId, Pos)
            {
                Ctrl = this,
                OnShow = entity =>
                {
                    Entity = entity;
                    onShow?.Invoke(entity);
                },
            }
        );
    }

    public void HideEntity()
    {
        HideGuideBoardMask();
        GameEntry.Entity.TryHideEntity(EntityId);
        EntityId = 0;
        Entity = null;
    }

    /// <summary>Keeps the tile bright while a guide darkens the map.</summary>
    public void TryShowGuideBoardMask(bool isCircle, Vector2 circleOffset, Vector2 circleScale)
    {
        HideGuideBoardMask();
        m_GuideScreenMaskId = GameEntry.Entity.GenerateSerialId();
        GameEntry.Entity.ShowEntity<GuideScreenMaskEntity>(
            "Tile/GuideScreenMaskEntity",
            "Tile",
            110,
            new GuideScreenMaskEntityData(m_GuideScreenMaskId, Pos)
            {
                CoordX = X,
                CoordY = Y,
                IsCircle = isCircle,
                CircleOffset = circleOffset,
                CircleScale = circleScale,
            }
        );
    }

    public void HideGuideBoardMask()
    {
        GameEntry.Entity.TryHideEntity(m_GuideScreenMaskId);
        m_GuideScreenMaskId = 0;
    }

    protected override bool Admits(BoardItem item) => !IsBlocked || FogMgr.Instance.FitsKeyhole(KeyedFogAreaId, item.ItemDef.ID);

    protected override bool AdmitsPushing(BoardItem item) => !IsBlocked;
}
