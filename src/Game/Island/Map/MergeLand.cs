namespace Vantry.Game;

/// <summary>Functions for places on the merge map, whose land can be dead and can have machines on it.</summary>
public static class MergeLand
{
    /// <summary>How much dew the dead land of a place needed at first.</summary>
    public static int GetTotalMaxDeathHP(this MetaTile place) => place.DeadTiles().Sum(static tile => tile.Info.DRMap?.HealingPoint ?? 0);

    /// <summary>How much dew it still needs.</summary>
    public static int GetTotalCurrDeathHP(this MetaTile place) => place.DeadTiles().Sum(static tile => tile.Info.CurrHealingPoint);

    /// <summary>How much dew it still needs, as far as the player has seen it land.</summary>
    public static int GetTotalDisplayedCurrDeathHP(this MetaTile place) =>
        place.DeadTiles().Sum(static tile => tile.Entity?.DeathComponent?.DisplayedCurrHP ?? 0);

    public static void ImmediateHealingDeath(this MetaTile place)
    {
        foreach (var tile in place.Tiles.OfType<TileCtrl>())
        {
            TileMgr.Instance.ImmediateHealingDeadTile(tile);
        }
    }

    /// <summary>Whether a machine at this place can work on the item. If so, the machine shows that.</summary>
    public static bool CanfillingAutoMachine(this MetaTile place, MergeItemEntity item)
    {
        if (
            place.Tiles.OfType<TileCtrl>().FirstOrDefault(tile => tile.CanfillingAutoMachine(item.Ctrl))?.Occupant?.Entity
            is not MergeItemEntity machine
        )
        {
            return false;
        }

        item.SetAutoMachinePrepare(machine);
        return true;
    }

    private static IEnumerable<TileCtrl> DeadTiles(this MetaTile place) => place.Tiles.OfType<TileCtrl>().Where(static tile => tile.Dead);
}
