namespace Vantry.Game;

// Many things of a kind are laid out, one with each tap on free land, and taken up again.
public sealed partial class OperateMgr
{
    /// <summary>What a tap on free land puts there; none takes things up instead.</summary>
    public DRItemDef? PavingItem { get; private set; }

    /// <summary>A tap takes a thing up again.</summary>
    public bool IsDismantling { get; private set; }

    public void ChoosePavingItem(DRItemDef? itemDef, bool isDismantling) => (PavingItem, IsDismantling) = (itemDef, isDismantling);

    private void OnLandTapped(TileCtrl tile)
    {
        if (GameEntry.GameEntityMoverManager.PreviousObject is MockItemEntityInteractive selected)
        {
            selected.OnLandTapped(tile.X, tile.Y);
        }
        else if (EnabledPaving && PavingItem is { } row && TileMgr.Instance.TileMeetsOccupyRequirements(tile.X, tile.Y, row.W, row.H, false, false)
            && m_StorageItemInfos.Values.Select(store => store.GetValueOrDefault(row.ID)).FirstOrDefault(static stored => stored != null) is { } stored)
        {
            ItemPlace(stored, TileMgr.Instance.GetMetaTile(tile.X, tile.Y, row.W, row.H)!, false);
            SaveEditStep();
        }
    }
}
