namespace Vantry.Game;

/// <summary>
/// A tile of a board: its neighbours, the item on it, and whether another one may stand there. Each kind of map adds fog or dead land.
/// </summary>
public abstract class BoardTile(int x, int y)
{
    private BoardItem? m_Occupant;
    private BoardItem? m_OverlapOccupant;

    public int X => x;
    public int Y => y;
    public Vector3 Pos { get; } = GameUtility.GetTileV3PosByCoord(x, y, needPrecise: true);
    public BoardTile? Left { get; private set; }
    public BoardTile? Right { get; private set; }
    public BoardTile? Up { get; private set; }
    public BoardTile? Down { get; private set; }

    public virtual BoardItem? Occupant => m_Occupant;

    /// <summary>The item laid over the tile while the home is edited.</summary>
    public virtual BoardItem? OverlapOccupant => m_OverlapOccupant;

    /// <summary>Whether the tile is kept free for an item that is still coming.</summary>
    public bool IsSubscriber { get; private set; }

    /// <summary>Whether the map still exists.</summary>
    public bool Available { get; private set; } = true;

    public bool Occupied => m_Occupant != null;
    public bool OverlapOccupied => m_OverlapOccupant != null;

    /// <summary>Whether there is a hole in the board, where nothing can stand.</summary>
    public abstract bool IsPierced { get; }
    public abstract bool Walkable { get; }

    /// <summary>Whether the land is dead. Items can't be moved there.</summary>
    public abstract bool Dead { get; }

    /// <summary>Whether the land is neither dead nor hidden.</summary>
    public abstract bool IsLiving { get; }

    /// <summary>Whether fog or clouds cover the tile.</summary>
    public virtual bool IsHidden => false;

    /// <summary>Whether no item can be placed here, even by pushing others aside.</summary>
    public virtual bool IsBlocked => false;

    /// <summary>Whether nothing stands here, and nothing that will do so is being created.</summary>
    public virtual bool IsFree => !Occupied;

    /// <summary>What a tap on the tile touches.</summary>
    public virtual EntityInteractive? InteractiveComponent => m_Occupant?.Entity?.InteractiveComponent;

    /// <summary>
    /// Whether items can be moved here as far as the land is concerned: it is living, visible and not kept free for another one.
    /// </summary>
    protected bool IsOpen => !IsPierced && !IsHidden && !Dead && !IsSubscriber;

    /// <summary>Called when the map is removed. References to the tile find it empty afterwards.</summary>
    public virtual void Release()
    {
        Available = false;
        SetDirectionalLink(null, null, null, null);
        m_Occupant = null;
        m_OverlapOccupant = null;
        IsSubscriber = false;
    }

    public void SetDirectionalLink(BoardTile? left, BoardTile? right, BoardTile? up, BoardTile? down)
    {
        Left = left;
        Right = right;
        Up = up;
        Down = down;
    }

    /// <summary>Sets the item without checking whether the tile is free. <see cref="Board.OccupyTile"/> checks it.</summary>
    public virtual void SetOccupant(BoardItem occupant) => m_Occupant = occupant;

    public virtual void ClearOccupant() => m_Occupant = null;

    public void SetOverlapOccupant(BoardItem occupant)
    {
        if (m_OverlapOccupant != null)
        {
            Log.Error($"地块已经被重叠占用了，占用者：{m_OverlapOccupant.ItemDef.Name}，试图重叠占用地块的：{occupant.ItemDef.Name}");
            return;
        }

        m_OverlapOccupant = occupant;
    }

    public void ClearOverlapOccupant() => m_OverlapOccupant = null;

    public void Subscribe() => IsSubscriber = true;

    public void Unsubscribe() => IsSubscriber = false;

    public bool CanBeOccupiedBy(BoardItem item) => IsOpen && Admits(item) && (m_Occupant == null || m_Occupant == item);

    public bool CanBeOverlapOccupiedBy(BoardItem item) =>
        IsOpen
        && Admits(item)
        && (m_Occupant == null || m_Occupant is { IsLock: false, IsMerging: false } && m_Occupant.MergeKind == item.MergeKind)
        && (m_OverlapOccupant == null || m_OverlapOccupant == item);

    /// <summary>Whether an item can be moved here if the present one is pushed aside.</summary>
    public bool OccupantsCanBePushedOutAndOccupiedBy(BoardItem item) =>
        IsOpen
        && AdmitsPushing(item)
        && (m_Occupant == null || m_Occupant == item || m_Occupant.IsInADraggableState && item.IsInADraggableState);

    /// <summary>
    /// Adds the item on this tile to the partners if it is of the kind and free, and goes on searching around it.
    /// </summary>
    public void RecursiveFindMergePartners(int kind, List<BoardItem> partners, BoardItem? requestor)
    {
        if (m_Occupant is { } item && item.MergeKind == kind && item.TryClaimForMerge(requestor))
        {
            partners.Add(item);
            item.MetaTile?.RecursiveFindMergePartners(kind, partners, requestor);
        }
    }

    public override string ToString() => $"地块[{X},{Y}]";

    /// <summary>Whether the tile accepts this item. Some tiles accept only a certain one.</summary>
    protected virtual bool Admits(BoardItem item) => true;

    protected virtual bool AdmitsPushing(BoardItem item) => Admits(item);
}
