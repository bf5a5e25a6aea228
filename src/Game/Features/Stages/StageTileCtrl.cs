using CommonMap;

namespace Vantry.Game;

/// <summary>One tile of a stage: its cell, what the server says of it, and what it waits for.</summary>
public sealed class StageTileCtrl(DRStageMap cell) : BoardTile(cell.CoordX, cell.CoordY)
{
    private const uint c_Living = 1;

    public DRStageMap Cell => cell;

    /// <summary>None while only the map's file knows it: the server tells of land that is open.</summary>
    public STAGE_MAP? Info { get; private set; }
    public bool IsLocation => Info == null;

    /// <summary>What the tile asks to be filled with.</summary>
    public DRStageItemDef? FillDef { get; set; }

    /// <summary>The same, where an outline begins.</summary>
    public DRStageItemDef? OutlineDef { get; init; }

    /// <summary>What elves take apart, where it begins, and what stands there of it.</summary>
    public DRStageCollectDef? TreeDef { get; init; }
    public StageTreeItemCtrl? TreeCtrl { get; private set; }

    /// <summary>It still waits for that.</summary>
    public bool CanFill => FillDef != null && IsLocation;

    public bool Fogged => IsLocation && StageFogMgr.Instance.HasFogArea(cell.FogAreaId);
    public bool Clouded => IsLocation && StageCloudMgr.Instance.HasCloudArea(cell.CloudAreaId);

    public StageTileEntity? Entity { get; private set; }
    public int EntityId { get; private set; }

    public override bool IsPierced => cell.IsPierced;
    public override bool Walkable => cell.Walkable;
    public override bool Dead => IsLocation && FillDef == null;
    public override bool IsLiving => Info?.Status == c_Living && FillDef == null;
    public override bool IsHidden => Fogged || Clouded;

    /// <summary>Nothing is put onto an outline but by hand.</summary>
    public override bool IsFree => base.IsFree && FillDef == null;

    public override EntityInteractive? InteractiveComponent => Occupant != null ? base.InteractiveComponent
        : Clouded ? StageCloudMgr.Instance.GetCloudArea(cell.CloudAreaId)?.Sign?.InteractiveComponent
        : Fogged ? StageFogMgr.Instance.GetFogArea(cell.FogAreaId)?.Sign?.InteractiveComponent as EntityInteractive ?? Entity?.Interactive
        : Entity?.Interactive;

    public override void Release()
    {
        GameEntry.Entity.TryHideEntity(EntityId);
        (EntityId, Entity) = (0, null);
        TreeCtrl?.Release();
        TreeCtrl = null;
        base.Release();
    }

    public void UpdateInfo(STAGE_MAP server)
    {
        Info = server;
        TryUpdateCollectTile();
        Entity?.TryAddFillTile();
    }

    public void ShowEntity()
    {
        if (EntityId == 0)
        {
            EntityId = GameEntry.Entity.GenerateSerialId();
            GameEntry.Entity.ShowEntity<StageTileEntity>("Tile/TileEntity", "Tile", 110, new StageTileEntityData(EntityId, Pos)
            {
                Ctrl = this, OnShow = entity => Entity = entity
            });
        }
    }

    /// <summary>A tree stands where the server says so, and falls when the land lives.</summary>
    public void TryUpdateCollectTile()
    {
        if (TreeDef == null || Info == null)
        {
            return;
        }
        if (Info.Status == c_Living)
        {
            TreeCtrl?.Fall();
            TreeCtrl = null;
        }
        else if (TreeCtrl != null)
        {
            TreeCtrl.Info = Info;
        }
        else if (StageTileMgr.Instance.GetMetaTile(X, Y, TreeDef.W, TreeDef.H) is { Occupied: false } place)
        {
            TreeCtrl = new StageTreeItemCtrl(TreeDef, Info, place);
        }
    }

    protected override bool Admits(BoardItem item) => FillDef == null || CanFill && !Occupied && FillDef == item.ItemDef;

    /// <summary>It waits for this very thing.</summary>
    public bool CanfillingStageFinishItem(BoardItem item) => CanFill && !IsHidden && !Occupied && !IsSubscriber && FillDef == item.ItemDef;
}
