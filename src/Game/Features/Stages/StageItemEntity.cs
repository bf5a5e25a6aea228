using Stage;

namespace Vantry.Game;

/// <summary>The view of an item in a stage. It can be put onto an outline that waits for it.</summary>
public class StageItemEntity : BoardItemEntity
{
    private StageTileCtrl? m_TargetFillTile;

    public override StageItemCtrl Ctrl => (StageItemCtrl)base.Ctrl;
    public override DRStageItemDef ItemDef => Ctrl.ItemDef;
    public override bool HasReceiver => m_TargetFillTile != null;

    public override (int X, int Y)? FindReceiver(Vector2 finger) =>
        Picking.FindWaiting(finger) is StageTileEntityInteractive { Tile: { Outline.Place: var place } tile }
        && tile.CanfillingStageFinishItem(Ctrl)
            ? (place.X, place.Y)
            : null;

    public override void PutIntoReceiver()
    {
        var tile = m_TargetFillTile!;
        var item = Ctrl;
        m_TargetFillTile = null;
        // The player can't move the item again until the server has answered.
        item.SetIsMerging(true);
        StageMapMgr.Instance.Ask<S_STAGE_FILL_ITEM>(
            new C_STAGE_FILL_ITEM
            {
                X = tile.X,
                Y = tile.Y,
                ItemId = item.ItemId,
            },
            StageMapMgr.Instance.OnSTAGE_FILL_ITEM
        );
    }

    protected override bool TrySetReceiver(MetaTile target)
    {
        m_TargetFillTile = target.Tiles.OfType<StageTileCtrl>().FirstOrDefault(tile => tile.CanfillingStageFinishItem(Ctrl));
        return HasReceiver;
    }

    protected override void ClearReceiver() => m_TargetFillTile = null;

    protected override void OnHide(bool isShutdown, object? userData)
    {
        m_TargetFillTile = null;
        base.OnHide(isShutdown, userData);
    }
}
