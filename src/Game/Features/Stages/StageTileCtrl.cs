using CommonMap;

namespace Vantry.Game;

/// <summary>One tile of a stage: its cell in the map's file, its state on the server, and the item for which it waits.</summary>
public sealed class StageTileCtrl(DRStageMap cell) : BoardTile(cell.CoordX, cell.CoordY)
{
    private const uint c_Living = 1;

    public DRStageMap Cell => cell;

    /// <summary>The server's data; null if the tile isn't open yet.</summary>
    public STAGE_MAP? Info { get; private set; }
    public bool IsLocation => Info == null;

    /// <summary>The outline that lies over this tile.</summary>
    public StageLayout.Standing<DRStageItemDef>? Outline { get; init; }

    /// <summary>The item for which the tile waits.</summary>
    public DRStageItemDef? FillDef => Outline?.Row;

    /// <summary>The item whose outline begins at this tile.</summary>
    public DRStageItemDef? OutlineDef => Outline is { Place: var place } && (place.X, place.Y) == (X, Y) ? FillDef : null;

    /// <summary>The tree that begins at this tile, and the one that stands there now.</summary>
    public DRStageCollectDef? TreeDef { get; init; }
    public StageTreeItemCtrl? TreeCtrl { get; private set; }

    /// <summary>Whether the tile still waits for its item.</summary>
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

    /// <summary>Whether items can be put here automatically. Tiles with an outline are only filled by the player.</summary>
    public override bool IsFree => base.IsFree && FillDef == null;

    public override EntityInteractive? InteractiveComponent
    {
        get
        {
            if (Occupant != null)
            {
                return base.InteractiveComponent;
            }

            if (Clouded)
            {
                return StageCloudMgr.Instance.GetCloudArea(cell.CloudAreaId)?.Sign?.InteractiveComponent;
            }

            EntityInteractive? fogSign = Fogged ? StageFogMgr.Instance.GetFogArea(cell.FogAreaId)?.Sign?.InteractiveComponent : null;
            return fogSign ?? Entity?.Interactive;
        }
    }

    public override void Release()
    {
        GameEntry.Entity.TryHideEntity(EntityId);
        EntityId = 0;
        Entity = null;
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
            GameEntry.Entity.ShowEntity<StageTileEntity>(
                "Tile/TileEntity",
                "Tile",
                110,
                new StageTileEntityData(EntityId, Pos) { Ctrl = this, OnShow = entity => Entity = entity }
            );
        }
    }

    /// <summary>Creates or removes the tree, as the server's data says. It disappears when the land is healed.</summary>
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
            TreeCtrl.Entity?.UpdateInfo(false);
        }
        else if (StageTileMgr.Instance.GetMetaTile(X, Y, TreeDef.W, TreeDef.H) is { Occupied: false } place)
        {
            TreeCtrl = new StageTreeItemCtrl(TreeDef, Info, place);
        }
    }

    protected override bool Admits(BoardItem item) => FillDef == null || CanFill && !Occupied && FillDef == item.ItemDef;

    /// <summary>Whether the tile waits for this item.</summary>
    public bool CanfillingStageFinishItem(BoardItem item) => CanFill && !IsHidden && !Occupied && !IsSubscriber && FillDef == item.ItemDef;
}
