using CommonMap;

namespace Vantry.Game;

/// <summary>One tile of the map: what the table and the server say about it, its neighbours, and what stands on it.</summary>
public sealed class TileCtrl(DRMap row)
{
    private const uint c_Living = 1, c_Dead = 2;

    public DRMap DRMap => row;
    public int X => row.CoordX;
    public int Y => row.CoordY;
    public Vector3 Pos { get; } = GameUtility.GetTileV3PosByCoord(row.CoordX, row.CoordY, true);

    /// <summary>Known from the table alone; the server tells only of land that is open.</summary>
    public bool IsLocation { get; private set; } = true;
    /// <summary>What dead land still needs: after all that is on its way, and as it is seen.</summary>
    public int CurrHealingPoint { get; set; }
    public int DisplayedHealingPoint { get; set; }
    public int MaxHealingPoint { get; private set; }
    public TileCtrl? Left { get; private set; }
    public TileCtrl? Right { get; private set; }
    public TileCtrl? Up { get; private set; }
    public TileCtrl? Down { get; private set; }
    public ItemCtrl? Occupant { get; set; }
    public TileEntity? Entity { get; set; }

    /// <summary>Kept free for something on its way.</summary>
    public bool IsSubscriber { get; set; }

    public bool IsDead { get; private set; }
    /// <summary>In fog or below a cloud: nothing can stand here yet.</summary>
    public bool Fogged => IsLocation && (FogMgr.Instance.HasFogArea(row.FogAreaId) || CloudMgr.Instance.HasCloudArea(row.CloudAreaId));

    public void ShowEntity()
    {
        if (Entity == null && !row.IsPierced && !Fogged)
        {
            Entity = MapMgr.Instance.Root.Add(new TileEntity(this));
        }
    }

    public void SetDirectionalLink(TileCtrl? left, TileCtrl? right, TileCtrl? up, TileCtrl? down) => (Left, Right, Up, Down) = (left, right, up, down);

    public void UpdateInfo(MAP server)
    {
        (IsLocation, IsDead, IsSubscriber) = (false, server.Status == c_Dead, false);
        CurrHealingPoint = DisplayedHealingPoint = (int)(server.HealingPoint ?? 0);
        MaxHealingPoint = (int)(server.AllHealingPoint ?? 0);
        Entity?.UpdateInfo();
    }

    public void Heal()
    {
        (IsDead, CurrHealingPoint, DisplayedHealingPoint) = (false, 0, 0);
        Entity?.UpdateInfo();
    }

    public bool CanBeOccupiedBy(ItemCtrl item) => IsUsable && !IsDead && !IsSubscriber && (Occupant == null || Occupant == item);

    /// <summary>What stands here may be pushed aside.</summary>
    public bool OccupantsCanBePushedOutAndOccupiedBy(ItemCtrl item) =>
        IsUsable && !IsDead && !IsSubscriber && (Occupant == null || Occupant == item || Occupant.IsInADraggableState && item.IsInADraggableState);

    public bool IsFree(bool allowOccupiedTile, bool allowDeadTile) => IsUsable && !IsSubscriber && (allowOccupiedTile || Occupant == null) && (allowDeadTile || !IsDead);

    public override string ToString() => $"地块[{X},{Y}]";

    private bool IsUsable => !row.IsPierced && !Fogged;
}
