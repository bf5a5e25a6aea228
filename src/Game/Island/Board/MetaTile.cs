namespace Vantry.Game;

/// <summary>The rectangle of tiles on which an item stands. It is named by its lower left tile.</summary>
public sealed class MetaTile : IEquatable<MetaTile>
{
    private readonly Board m_Board;
    private readonly BoardTile[] m_Tiles;

    /// <summary>All tiles must exist. <see cref="Board.GetMetaTile"/> checks that.</summary>
    public MetaTile(Board board, int coordX, int coordY, int width, int height)
    {
        if (width < 1 || height < 1)
        {
            Log.Error("元地块的宽或者高不能小于1");
        }

        m_Board = board;
        CoordXLowerLeft = coordX;
        CoordYLowerLeft = coordY;
        Width = width;
        Height = height;
        Center = GameUtility.GetTileV3PosByCoord(coordX + width / 2f - 0.5f, coordY + height / 2f - 0.5f, needPrecise: true);
        m_Tiles =
        [
            .. Enumerable.Range(0, Math.Max(0, width * height)).Select(i => board.GetTile(coordX + i / height, coordY + i % height)!),
        ];
    }

    /// <summary>Column by column from the left, each from bottom to top.</summary>
    public IReadOnlyList<BoardTile> Tiles => m_Tiles;
    public int CoordXLowerLeft { get; }
    public int CoordYLowerLeft { get; }
    public Footprint Footprint => new(CoordXLowerLeft, CoordYLowerLeft, Width, Height);
    public int CoordXLowerRight => CoordXLowerLeft + Width - 1;
    public int Width { get; }
    public int Height { get; }
    public Vector3 Center { get; }

    /// <summary>The corners of the diamond that the tiles form. The upper and the lower one are slightly nearer to the camera.</summary>
    public Vector3 TopPoint => m_Tiles[^1].Pos + new Vector3(0, GameUtility.GetTileYMargins(), -0.001f);
    public Vector3 BottomPoint => m_Tiles[0].Pos + new Vector3(0, -GameUtility.GetTileYMargins(), -0.001f);
    public Vector3 LeftPoint => m_Tiles[Height - 1].Pos - new Vector3(GameUtility.GetTileXMargins(), 0, 0);
    public Vector3 RightPoint => m_Tiles[^Height].Pos + new Vector3(GameUtility.GetTileXMargins(), 0, 0);

    public bool Occupied => Array.Exists(m_Tiles, static tile => tile.Occupied);
    public bool OverlapOccupied => Array.Exists(m_Tiles, static tile => tile.OverlapOccupied);
    public bool IsSubscriber => Array.Exists(m_Tiles, static tile => tile.IsSubscriber);
    public bool Dead => Array.Exists(m_Tiles, static tile => tile.Dead);

    /// <param name="item">The item that may stand here.</param>
    /// <param name="requireSizeCheck">Whether the result is false for an item of another size.</param>
    /// <param name="requireOverlapOccupiedCheck">Whether an item that is only laid over a tile counts too.</param>
    public bool IsFullyOccupiedBy(BoardItem item, bool requireSizeCheck, bool requireOverlapOccupiedCheck = false) =>
        (!requireSizeCheck || VerifySizesMatch(item))
        && Array.TrueForAll(m_Tiles, tile => tile.Occupant == item || requireOverlapOccupiedCheck && tile.OverlapOccupant == item);

    public bool IsOverlapOccupiedBy(BoardItem item) => Array.Exists(m_Tiles, tile => tile.OverlapOccupant == item);

    public List<BoardItem> GetOccupants() => [.. m_Tiles.Select(static tile => tile.Occupant).OfType<BoardItem>().Distinct()];

    public bool VerifySizesMatch(BoardItem item, bool showErrorOnMatch = true)
    {
        bool isMatch = (Width, Height) == (item.W, item.H);
        if (!isMatch && showErrorOnMatch)
        {
            Log.Error("尺寸不匹配");
        }

        return isMatch;
    }

    public bool CanBeOccupiedBy(BoardItem item) => VerifySizesMatch(item) && Array.TrueForAll(m_Tiles, tile => tile.CanBeOccupiedBy(item));

    public bool CanBeOverlapOccupiedBy(BoardItem item) =>
        VerifySizesMatch(item) && Array.TrueForAll(m_Tiles, tile => tile.CanBeOverlapOccupiedBy(item));

    public bool OccupantsCanBePushedOutAndOccupiedBy(BoardItem item) =>
        VerifySizesMatch(item) && Array.TrueForAll(m_Tiles, tile => tile.OccupantsCanBePushedOutAndOccupiedBy(item));

    public void OccupyTile(BoardItem item)
    {
        if (VerifySizesMatch(item))
        {
            Array.ForEach(m_Tiles, tile => m_Board.OccupyTile(tile, item));
        }
    }

    public void OverlapOccupyTile(BoardItem item)
    {
        if (VerifySizesMatch(item))
        {
            Array.ForEach(m_Tiles, tile => tile.SetOverlapOccupant(item));
        }
    }

    public void Vacate(BoardItem item, bool isShowError = true)
    {
        VerifySizesMatch(item);
        foreach (var tile in m_Tiles)
        {
            if (tile.Occupant == item)
            {
                m_Board.ClearTileOccupant(tile);
            }
            else if (tile.OverlapOccupant == item)
            {
                tile.ClearOverlapOccupant();
            }
            else if (isShowError && (tile.Occupied || tile.OverlapOccupied))
            {
                Log.Error(
                    $"{item} 正在尝试清空元地块{this}，但是他没有占用这里，反而 {tile.Occupant} 占用了这里， {tile.OverlapOccupant} 重叠占用了这里"
                );
            }
        }
    }

    /// <summary>Keeps the tiles free for an item that is still coming.</summary>
    public void SubscribeMetaTile() => Array.ForEach(m_Tiles, static tile => tile.Subscribe());

    public void UnsubscribeMetaTile() => Array.ForEach(m_Tiles, static tile => tile.Unsubscribe());

    /// <summary>
    /// Finds all items of a kind that are connected with this place by their edges, depth first: left, right, below, above. Each item found
    /// is reserved, so that it can't take part in another merge.
    /// </summary>
    public void RecursiveFindMergePartners(int kind, List<BoardItem> partners, BoardItem? requestor)
    {
        for (int i = 0; i < m_Tiles.Length; i++)
        {
            var tile = m_Tiles[i];
            int column = i / Height;
            int row = i % Height;
            Visit(column == 0 ? tile.Left : null);
            Visit(column == Width - 1 ? tile.Right : null);
            Visit(row == 0 ? tile.Down : null);
            Visit(row == Height - 1 ? tile.Up : null);
        }

        void Visit(BoardTile? tile) => tile?.RecursiveFindMergePartners(kind, partners, requestor);
    }

    public bool Equals(MetaTile? other) =>
        other != null
        && (CoordXLowerLeft, CoordYLowerLeft, Width, Height) == (other.CoordXLowerLeft, other.CoordYLowerLeft, other.Width, other.Height);

    public override bool Equals(object? obj) => Equals(obj as MetaTile);

    public override int GetHashCode() => HashCode.Combine(CoordXLowerLeft, CoordYLowerLeft, Width, Height);

    public override string ToString() =>
        Width == 1 && Height == 1
            ? $"-=MetaTile=- 大小 1, Tile 坐标: [{CoordXLowerLeft}, {CoordYLowerLeft}]"
            : $"-=MetaTile=- 大小({Width} x {Height}) 左下角坐标: [{CoordXLowerLeft}, {CoordYLowerLeft}]";
}
