/*
 * Finds rectangles of tiles where something can stand, each given by its lower left coordinate and
 * its size. The GetNearbyEmptyMetaTile overloads lead to GetNearbyMetaTile, which tries the
 * anchor's own corner and then takes one ring after another from GetMetaTileRing. Each candidate
 * passes TileMeetsOccupyRequirements, which rests on AllTilesMatch and so on GetTile. Nothing here
 * reserves or occupies a tile, so a result holds only until the board changes.
 */
namespace Vantry.Game;

public partial class Board
{
    /// <summary>A place of this size; null if one of its tiles is missing, hidden, or occupied by something that can't move.</summary>
    public MetaTile? GetMetaTile(int coordX, int coordY, int width, int height) =>
        WouldMetaTileBeOutOfBoundsOrOverNullTile(coordX, coordY, width, height) ? null : new MetaTile(this, coordX, coordY, width, height);

    /// <summary>
    /// Two opposite corners are enough for the bounds, since the tiles between them then lie inside
    /// too.
    /// </summary>
    public bool WouldMetaTileBeOutOfBoundsOrOverNullTile(int coordX, int coordY, int width, int height) =>
        IsOutside(coordX, coordY)
        || IsOutside(coordX + width - 1, coordY + height - 1)
        || WouldMetaTileBeOverNullTile(coordX, coordY, width, height);

    /// <summary>
    /// Holes count as missing, because GetTile returns null for them by default. A movable occupant
    /// doesn't matter here; whoever needs free land must ask TileMeetsOccupyRequirements.
    /// </summary>
    public bool WouldMetaTileBeOverNullTile(int coordX, int coordY, int width, int height) =>
        !AllTilesMatch(coordX, coordY, width, height, static tile => !tile.IsHidden && tile.Occupant is not { IsUnmovable: true });

    /// <summary>
    /// The two flags lift only the tests for free and for living land. Subscribed, blocked and
    /// hidden tiles and unmovable occupants still rule a place out.
    /// </summary>
    public bool TileMeetsOccupyRequirements(
        int coordX,
        int coordY,
        int metaWidth,
        int metaHeight,
        bool allowOccupiedTile,
        bool allowDeadTile
    ) =>
        !WouldMetaTileBeOutOfBoundsOrOverNullTile(coordX, coordY, metaWidth, metaHeight)
        && AllTilesMatch(
            coordX,
            coordY,
            metaWidth,
            metaHeight,
            tile => !tile.IsSubscriber && !tile.IsBlocked && (allowOccupiedTile || tile.IsFree) && (allowDeadTile || !tile.Dead)
        );

    /// <summary>
    /// Finds the places of a size in a ring around the anchor, counterclockwise from the lower left. With radius 1 they touch the anchor
    /// from outside.
    /// A ring that has only one place yields none.
    /// </summary>
    public IEnumerable<MetaTile> GetMetaTileRing(
        int anchorLowerLeftCoordX,
        int anchorLowerLeftCoordY,
        int anchorWidth,
        int anchorHeight,
        int radius,
        int metaWidth,
        int metaHeight,
        bool allowOccupiedTile,
        bool allowDeadTile
    )
    {
        // These limit the lower left corner of a place, so its size is subtracted only on the low
        // side. For a 2x2 anchor at (0,0), radius 1 and 2x2 places, x runs from -2 to 2: the place
        // at -2 covers -2 and -1, the one at 2 covers 2 and 3.
        int minX = anchorLowerLeftCoordX - radius - metaWidth + 1;
        int maxX = anchorLowerLeftCoordX + anchorWidth - 1 + radius;
        int minY = anchorLowerLeftCoordY - radius - metaHeight + 1;
        int maxY = anchorLowerLeftCoordY + anchorHeight - 1 + radius;
        // The query is lazy: tiles are tested while the caller enumerates, so taking the first
        // place leaves the rest of the ring untested.
        return Border()
            .Where(corner => TileMeetsOccupyRequirements(corner.X, corner.Y, metaWidth, metaHeight, allowOccupiedTile, allowDeadTile))
            .Select(corner => new MetaTile(this, corner.X, corner.Y, metaWidth, metaHeight));

        IEnumerable<(int X, int Y)> Border()
        {
            // All four loops share x and y, and each stops short of its last corner, which the
            // next loop yields. Limits of -1 and 1 thus give 8 corners, none twice.
            int x = minX;
            int y = minY;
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
    }

    /// <summary>
    /// Finds a place of a size near the anchor: first at its lower left corner, then in rings around it. Takes the first place of a ring,
    /// or the one nearest to the anchor with <c>isFindNearest</c>. A negative radius searches the whole map.
    /// </summary>
    public MetaTile? GetNearbyMetaTile(
        int anchorLowerLeftCoordX,
        int anchorLowerLeftCoordY,
        int anchorWidth,
        int anchorHeight,
        int searchRadius,
        int metaWidth,
        int metaHeight,
        bool allowOccupiedTile = false,
        bool allowDeadTile = false,
        bool isFindNearest = false
    )
    {
        if (
            TileMeetsOccupyRequirements(
                anchorLowerLeftCoordX,
                anchorLowerLeftCoordY,
                metaWidth,
                metaHeight,
                allowOccupiedTile,
                allowDeadTile
            )
        )
        {
            return new MetaTile(this, anchorLowerLeftCoordX, anchorLowerLeftCoordY, metaWidth, metaHeight);
        }

        int last = searchRadius >= 0 ? searchRadius : GetMaxSearchTileRadius(anchorLowerLeftCoordX, anchorLowerLeftCoordY);
        // Negative radii look inside a large anchor first. With a 4x4 anchor and 1x1 places the
        // loop starts at -2, where the limits cross and yield nothing; -1 gives the inner 2x2
        // tiles and 0 the anchor's edge.
        for (int radius = -(Math.Min(anchorWidth, anchorHeight) + 1) / 2; radius <= last; radius++)
        {
            var ring = GetMetaTileRing(
                anchorLowerLeftCoordX,
                anchorLowerLeftCoordY,
                anchorWidth,
                anchorHeight,
                radius,
                metaWidth,
                metaHeight,
                allowOccupiedTile,
                allowDeadTile
            );
            // Both calls give null for a ring without a fitting place, and the search goes on.
            // Distance is compared only within one ring, so a smaller ring wins even if a place in
            // the next is nearer.
            if ((isFindNearest ? ring.MinBy(DistanceToAnchor) : ring.FirstOrDefault()) is { } found)
            {
                return found;
            }
        }

        return null;

        // Measures between centres, so that size doesn't favour a side: around a 1x1 anchor at
        // (0,0), 2x2 places at (1,0) and (-2,0) both get 2.5.
        float DistanceToAnchor(MetaTile place) =>
            Vector2.DistanceSquared(
                new Vector2(place.CoordXLowerLeft + metaWidth / 2f, place.CoordYLowerLeft + metaHeight / 2f),
                new Vector2(anchorLowerLeftCoordX + anchorWidth / 2f, anchorLowerLeftCoordY + anchorHeight / 2f)
            );
    }

    /// <summary>The distance in tiles from a tile to the furthest edge of the map.</summary>
    public int GetMaxSearchTileRadius(int coordX, int coordY)
    {
        // Coordinates become array indices first. On a 10x8 map with its centre at index (5,4),
        // tile (2,-1) has column 7 and row 3, so the result is 7.
        int column = coordX + m_CenterXIndex;
        int row = coordY + m_CenterYIndex;
        return Math.Max(Math.Max(row, MapHeight - row), Math.Max(column, MapWidth - column));
    }

    public MetaTile? GetNearbyEmptyMetaTile(MetaTile? searchAnchor, int searchRadius, int metaWidth, int metaHeight) =>
        searchAnchor == null
            ? null
            : GetNearbyEmptyMetaTile(
                searchAnchor.CoordXLowerLeft,
                searchAnchor.CoordYLowerLeft,
                searchAnchor.Width,
                searchAnchor.Height,
                searchRadius,
                metaWidth,
                metaHeight
            );

    /// <summary>
    /// The tile under the position becomes the lower left corner of the anchor, not its middle.
    /// </summary>
    public MetaTile? GetNearbyEmptyMetaTile(Vector2 pos, int anchorWidth, int anchorHeight, int searchRadius, int metaWidth, int metaHeight)
    {
        var (x, y) = GameUtility.GetCoordByTilePos(pos);
        return GetNearbyEmptyMetaTile(x, y, anchorWidth, anchorHeight, searchRadius, metaWidth, metaHeight);
    }

    /// <summary>
    /// Leaves the optional flags false, so it takes the first fitting place that is both free and
    /// living.
    /// </summary>
    public MetaTile? GetNearbyEmptyMetaTile(
        int anchorLowerLeftCoordX,
        int anchorLowerLeftCoordY,
        int anchorWidth,
        int anchorHeight,
        int searchRadius,
        int metaWidth,
        int metaHeight
    ) => GetNearbyMetaTile(anchorLowerLeftCoordX, anchorLowerLeftCoordY, anchorWidth, anchorHeight, searchRadius, metaWidth, metaHeight);

    /// <summary>
    /// Coordinates count from the centre tile and may be negative; the bounds check needs array
    /// indices.
    /// </summary>
    private bool IsOutside(int coordX, int coordY) =>
        GameUtility.CheckCoordOutofBounds(MapWidth, MapHeight, coordX + m_CenterXIndex, coordY + m_CenterYIndex);

    private bool AllTilesMatch(int coordX, int coordY, int width, int height, Predicate<BoardTile> isFit)
    {
        for (int i = 0; i < width * height; i++)
        {
            // Goes up each column in turn: with height 3, i = 4 is column 1, row 1. A missing tile
            // fails the whole place before isFit sees it.
            if (GetTile(coordX + i / height, coordY + i % height) is not { } tile || !isFit(tile))
            {
                return false;
            }
        }

        return true;
    }
}
