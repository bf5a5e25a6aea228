namespace Vantry.Game;

// Places or removes many items of a kind, one with each tap.
public sealed partial class OperateMgr
{
    /// <summary>The kind of item that a tap on a free tile places; null while a tap removes items.</summary>
    public DRItemDef? PavingItem { get; private set; }

    /// <summary>Whether a tap removes an item.</summary>
    public bool IsDismantling { get; private set; }

    public void ChoosePavingItem(DRItemDef? itemDef, bool isDismantling)
    {
        PavingItem = itemDef;
        IsDismantling = isDismantling;
    }

    private void OnLandTapped(TileCtrl tile)
    {
        if (GameEntry.GameEntityMoverManager.PreviousObject is MockItemEntityInteractive selected)
        {
            selected.OnLandTapped(tile.X, tile.Y);
        }
        else if (EnabledPaving && PavingItem is { } row)
        {
            Pave(tile, row);
        }
    }

    // Places an item from the first store that has one, if there is room for it.
    private void Pave(TileCtrl tile, DRItemDef row)
    {
        if (!TileMgr.Instance.TileMeetsOccupyRequirements(tile.X, tile.Y, row.W, row.H, allowOccupiedTile: false, allowDeadTile: false))
        {
            // A double click has just placed the item that stands there.
            if (tile.Occupant?.ItemDef != row)
            {
                GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.NoRoomHere);
            }

            return;
        }

        if (FindStored(row) is { } stored)
        {
            ItemPlace(stored, TileMgr.Instance.GetMetaTile(tile.X, tile.Y, row.W, row.H)!, isSelected: false);
            SaveEditStep();
        }

        if (FindStored(row) == null)
        {
            // There are no more of them, so a tap can take something up again.
            ChoosePavingItem(null, isDismantling: false);
        }
    }

    private StorageItemInfo? FindStored(DRItemDef row) =>
        m_StorageItemInfos.Values.Select(store => store.GetValueOrDefault(row.ID)).FirstOrDefault(static stored => stored != null);
}
