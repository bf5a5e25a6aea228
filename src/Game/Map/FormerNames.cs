/*
 * Extension members that offer further names and shorter signatures for tiles, tile managers,
 * items and entities. They hold no state: each one reads or forwards to the object it extends, so
 * a change of behaviour belongs there.
 */
namespace Vantry.Game;

internal static class FormerNames
{
    extension(TileCtrl tile)
    {
        public bool IsDead => tile.Dead;
        public int CurrHealingPoint => tile.Entity?.DeathComponent?.CurrHP ?? 0;
        // A subscriber tile is never free, whatever the two flags allow.
        public bool IsFree(bool allowOccupiedTile, bool allowDeadTile) => !tile.IsSubscriber && (allowOccupiedTile || !tile.Occupied) && (allowDeadTile || !tile.Dead);
    }

    extension(MetaTile metaTile)
    {
        public bool IsSameAs(MetaTile? other) => metaTile.Equals(other);
    }

    extension(TileMgr mgr)
    {
        // Without living land the answer is the origin, which a caller can't tell from a real
        // place.
        public Vector3 GetRandomLivingPos() => mgr.GetRandomLivingTile()?.Pos ?? Vector3.Zero;
        public MetaTile? GetNearbyEmptyMetaTile(Vector2 pos, int metaWidth, int metaHeight) => mgr.GetNearbyEmptyMetaTile(pos, 1, 1, -1, metaWidth, metaHeight);
    }

    extension(ItemMgr mgr)
    {
        // The count includes the house asked about: with two living houses it is 2, and the answer
        // is false for either.
        public bool IsLastOneElfHouse(string itemId) => mgr.Items.Count(static item => item.Info is { Dead: false, ItemDef.IsElfHouse: true }) <= 1
            && mgr.GetItem(itemId) is { Info.ItemDef.IsElfHouse: true };
    }

    extension(TileEntity entity)
    {
        public void ShowHighlight(string? picture) => entity.ShowMark(picture);
    }
}
