/*
 * Finds rectangles of tiles for things to stand on, at an exact corner or by searching outwards
 * from a place. Both GetNearbyEmptyMetaTile methods turn their argument into the anchor of
 * GetNearbyMetaTile, which tests candidates with Fits and builds the winner with GetMetaTile. A
 * search changes no tile: a caller that wants several places must reserve each with
 * SubscribeMetaTile before it looks for the next.
 */
namespace Vantry.Game;

public partial class TileMgr
{
    /// <summary>The place of this size, or none when a tile is missing, hidden, or held by something that can't move.</summary>
    public MetaTile? GetMetaTile(int coordX, int coordY, int width, int height)
    {
        var tiles = new TileCtrl[width * height];
        // The index runs up one column before it starts the next: at height 3, i = 4 is column 1,
        // row 1. MetaTile relies on this order when it looks for neighbours.
        for (int i = 0; i < tiles.Length; i++)
        {
            if (GetTile(coordX + i / height, coordY + i % height) is not { DRMap.IsPierced: false, Fogged: false } tile || tile.Occupant is { Info.ItemDef.Unmovable: true })
            {
                return null;
            }
            tiles[i] = tile;
        }
        return new MetaTile(tiles, coordX, coordY, width, height);
    }

    /// <summary>
    /// Searches in rings around a place, of any size: its own corner first, then outwards. The first fit wins, or the nearest of its ring. A
    /// negative radius reaches the whole map.
    /// </summary>
    public MetaTile? GetNearbyMetaTile(
        int anchorX, int anchorY, int anchorWidth, int anchorHeight, int searchRadius, int metaWidth, int metaHeight,
        bool allowOccupiedTile = false, bool allowDeadTile = false, bool isFindNearest = false)
    {
        if (Fits(anchorX, anchorY))
        {
            return GetMetaTile(anchorX, anchorY, metaWidth, metaHeight);
        }
        // Width plus height of the grid carries the rings past its far edges from any anchor
        // inside it; coordinates outside give no tile and never fit.
        int last = searchRadius >= 0 ? searchRadius : m_Tiles.GetLength(0) + m_Tiles.GetLength(1);
        // Negative radii cover places that lie within a large anchor: a 4x4 one starts at -(4 + 1)
        // / 2 = -2.
        for (int radius = -(Math.Min(anchorWidth, anchorHeight) + 1) / 2; radius <= last; radius++)
        {
            (int X, int Y)? best = null;
            float bestDistance = float.MaxValue;
            foreach (var (x, y) in Ring(radius))
            {
                if (!Fits(x, y))
                {
                    continue;
                }
                if (!isFindNearest)
                {
                    return GetMetaTile(x, y, metaWidth, metaHeight);
                }
                float distance = Vector2.DistanceSquared(
                    new Vector2(x + metaWidth / 2f, y + metaHeight / 2f), new Vector2(anchorX + anchorWidth / 2f, anchorY + anchorHeight / 2f));
                // On a tie the first place in the walk stays. A 2x2 place around a 1x1 anchor at
                // (5,5) has four candidates at radius 0, all at squared distance 0.5, so (4,4)
                // wins.
                if (distance < bestDistance)
                {
                    (best, bestDistance) = ((x, y), distance);
                }
            }
            if (best is { } found)
            {
                return GetMetaTile(found.X, found.Y, metaWidth, metaHeight);
            }
        }
        return null;

        // The border of all places that touch the anchor, grown by the radius, walked from the lower left against the clock.
        IEnumerable<(int, int)> Ring(int radius)
        {
            int minX = anchorX - radius - metaWidth + 1, maxX = anchorX + anchorWidth - 1 + radius;
            int minY = anchorY - radius - metaHeight + 1, maxY = anchorY + anchorHeight - 1 + radius;
            int x = minX, y = minY;
            // Each side leaves its last corner to the next side, so a full ring names no corner
            // twice.
            for (; x < maxX; x++)
            {
                yield return (x, y);
            }
            for (; y < maxY; y++)
            {
                yield return (x, y);
            }
            for (; x > minX; x--)
            {
                yield return (x, y);
            }
            for (; y > minY; y--)
            {
                yield return (x, y);
            }
        }

        bool Fits(int x, int y)
        {
            for (int i = 0; i < metaWidth * metaHeight; i++)
            {
                // IsFree also turns down reserved tiles. The test for unmovable things matters
                // only when occupied tiles are allowed.
                if (GetTile(x + i / metaHeight, y + i % metaHeight) is not { } tile || !tile.IsFree(allowOccupiedTile, allowDeadTile)
                    || tile.Occupant is { Info.ItemDef.Unmovable: true })
                {
                    return false;
                }
            }
            return true;
        }
    }

    /// <summary>
    /// A null anchor gives no place, so the result of a failed search can be passed straight into
    /// the next one.
    /// </summary>
    public MetaTile? GetNearbyEmptyMetaTile(MetaTile? searchAnchor, int searchRadius, int metaWidth, int metaHeight) => searchAnchor == null
        ? null
        : GetNearbyMetaTile(searchAnchor.CoordXLowerLeft, searchAnchor.CoordYLowerLeft, searchAnchor.Width, searchAnchor.Height, searchRadius, metaWidth, metaHeight);

    public MetaTile? GetNearbyEmptyMetaTile(Vector2 pos, int metaWidth, int metaHeight)
    {
        var (x, y) = GameUtility.GetCoordByTilePos(pos);
        return GetNearbyMetaTile(x, y, 1, 1, -1, metaWidth, metaHeight);
    }
}
