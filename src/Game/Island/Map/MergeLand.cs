namespace Vantry.Game;

/// <summary>What only the land of the merge map does: it dies, heals, and has machines on it.</summary>
public static class MergeLand
{
    /// <summary>What the dead land here needed in all, still needs, and is seen to need.</summary>
    public static int GetTotalMaxDeathHP(this MetaTile place) => place.DeadTiles().Sum(static tile => tile.Info.DRMap?.HealingPoint ?? 0);
    public static int GetTotalCurrDeathHP(this MetaTile place) => place.DeadTiles().Sum(static tile => tile.Info.CurrHealingPoint);
    public static int GetTotalDisplayedCurrDeathHP(this MetaTile place) =>
        place.DeadTiles().Sum(static tile => tile.Entity?.DeathComponent?.DisplayedCurrHP ?? 0);

    public static void ImmediateHealingDeath(this MetaTile place)
    {
        foreach (var tile in place.Tiles.OfType<TileCtrl>())
        {
            TileMgr.Instance.ImmediateHealingDeadTile(tile);
        }
    }

    /// <summary>A machine here would work on it, and waits for it from now on.</summary>
    public static bool CanfillingAutoMachine(this MetaTile place, MergeItemEntity item)
    {
        if (place.Tiles.OfType<TileCtrl>().FirstOrDefault(tile => tile.CanfillingAutoMachine(item.Ctrl))?.Occupant?.Entity
            is not MergeItemEntity machine)
        {
            return false;
        }
        item.SetAutoMachinePrepare(machine);
        return true;
    }

    private static IEnumerable<TileCtrl> DeadTiles(this MetaTile place) => place.Tiles.OfType<TileCtrl>().Where(static tile => tile.Dead);
}
