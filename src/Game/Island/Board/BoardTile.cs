namespace Vantry.Game;

/// <summary>One tile of a board: its neighbours, what stands on it, and whether something may. What covers or kills it, each map says.</summary>
public abstract class BoardTile(int x, int y)
{
    private BoardItem? m_Occupant, m_OverlapOccupant;

    public int X => x;
    public int Y => y;
    public Vector3 Pos { get; } = GameUtility.GetTileV3PosByCoord(x, y, true);
    public BoardTile? Left { get; private set; }
    public BoardTile? Right { get; private set; }
    public BoardTile? Up { get; private set; }
    public BoardTile? Down { get; private set; }

    public virtual BoardItem? Occupant => m_Occupant;

    /// <summary>Laid over the tile while the home is edited.</summary>
    public virtual BoardItem? OverlapOccupant => m_OverlapOccupant;

    /// <summary>Kept free for something on its way.</summary>
    public bool IsSubscriber { get; private set; }

    /// <summary>False once the map is gone.</summary>
    public bool Available { get; private set; } = true;

    public bool Occupied => m_Occupant != null;
    public bool OverlapOccupied => m_OverlapOccupant != null;

    /// <summary>A hole in the board: nothing can stand here.</summary>
    public abstract bool IsPierced { get; }
    public abstract bool Walkable { get; }

    /// <summary>Grey: of no use until it lives.</summary>
    public abstract bool Dead { get; }

    /// <summary>Open land that isn't dead.</summary>
    public abstract bool IsLiving { get; }

    /// <summary>Fog or clouds lie over it.</summary>
    public virtual bool IsHidden => false;

    /// <summary>Nothing finds a place here as things are, whatever may be pushed aside.</summary>
    public virtual bool IsTaken => false;

    /// <summary>Nothing stands here, or is known to as soon as it is made.</summary>
    public virtual bool IsFree => !Occupied;

    /// <summary>What a tap here reaches.</summary>
    public virtual EntityInteractive? InteractiveComponent => m_Occupant?.Entity?.InteractiveComponent;

    /// <summary>The map is torn down. Who still holds the tile finds it empty.</summary>
    public virtual void Release()
    {
        Available = false;
        SetDirectionalLink(null, null, null, null);
        (m_Occupant, m_OverlapOccupant, IsSubscriber) = (null, null, false);
    }

    public void SetDirectionalLink(BoardTile? left, BoardTile? right, BoardTile? up, BoardTile? down) =>
        (Left, Right, Up, Down) = (left, right, up, down);

    /// <summary>Without asking what was there; <see cref="Board.OccupyTile"/> does.</summary>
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

    public bool CanBeOccupiedBy(BoardItem item) =>
        IsOpen && Admits(item) && (m_Occupant == null || m_Occupant == item);

    public bool CanBeOverlapOccupiedBy(BoardItem item) =>
        IsOpen && Admits(item)
        && (m_Occupant == null || m_Occupant is { IsLock: false, IsMerging: false } && m_Occupant.ItemDef.ID == item.ItemDef.ID)
        && (m_OverlapOccupant == null || m_OverlapOccupant == item);

    /// <summary>What stands here may be pushed aside.</summary>
    public bool OccupantsCanBePushedOutAndOccupiedBy(BoardItem item) =>
        IsOpen && AdmitsPushing(item)
        && (m_Occupant == null || m_Occupant == item || m_Occupant.IsInADraggableState && item.IsInADraggableState);

    /// <summary>
    /// One step of the search for partners: what stands here joins if it is of the kind and free, and the search goes on around it.
    /// </summary>
    public void RecursiveFindMergePartners(int itemTypeId, List<BoardItem> partners, BoardItem? requestor)
    {
        if (m_Occupant is { } item && item.ItemDef.ID == itemTypeId && item.TryClaimForMerge(requestor))
        {
            partners.Add(item);
            item.MetaTile?.RecursiveFindMergePartners(itemTypeId, partners, requestor);
        }
    }

    public override string ToString() => $"地块[{X},{Y}]";

    /// <summary>Living land in sight, for which nothing else is on its way.</summary>
    protected bool IsOpen => !IsPierced && !IsHidden && !Dead && !IsSubscriber;

    /// <summary>Some tiles wait for one certain thing.</summary>
    protected virtual bool Admits(BoardItem item) => true;

    protected virtual bool AdmitsPushing(BoardItem item) => Admits(item);
}
