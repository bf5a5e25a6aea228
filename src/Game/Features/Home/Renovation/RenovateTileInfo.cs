namespace Vantry.Game;

/// <summary>A cell of a grid, and what stands on it.</summary>
public sealed class RenovateTileInfo : IReference
{
    public bool Available { get; private set; }
    public int CoordX { get; private set; }
    public int CoordY { get; private set; }
    public RenovateItemCtrl? Occupant { get; private set; }

    /// <summary>An item that overlaps the owner of the cell.</summary>
    public RenovateItemCtrl? OverlapOccupant { get; private set; }

    public bool Occupied => Occupant != null;
    public bool OverlapOccupied => OverlapOccupant != null;

    public void Init(int x, int y)
    {
        CoordX = x;
        CoordY = y;
        Available = true;
    }

    public void SetOccupant(RenovateItemCtrl item) => Occupant = item;

    public void ClearOccupant() => Occupant = null;

    public void SetOverlapOccupant(RenovateItemCtrl item) => OverlapOccupant = item;

    public void ClearOverlapOccupant() => OverlapOccupant = null;

    public bool CanBeOccupiedBy(RenovateItemCtrl item) => !Occupied;

    public bool CanBeOverlapOccupiedBy(RenovateItemCtrl item) => !OverlapOccupied;

    public void Clear()
    {
        Available = false;
        Occupant = null;
        OverlapOccupant = null;
    }
}
