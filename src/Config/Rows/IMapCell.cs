namespace Vantry.Config;

/// <summary>What boards need to know about a cell of any map.</summary>
public interface IMapCell
{
    int CoordX { get; }
    int CoordY { get; }

    /// <summary>The area of fog over the cell. In stages, areas of clouds have negative numbers.</summary>
    int FogAreaId { get; }

    /// <summary>The item that lies there from the start, or 0.</summary>
    int ItemId { get; }
    int HealingPoint { get; }
    bool IsPierced { get; }
}

// The columns are fields, which can't implement an interface.
public sealed partial class DRMap : IMapCell
{
    int IMapCell.CoordX => CoordX;
    int IMapCell.CoordY => CoordY;
    int IMapCell.FogAreaId => FogAreaId;
    int IMapCell.ItemId => ItemId;
    int IMapCell.HealingPoint => HealingPoint;
    bool IMapCell.IsPierced => IsPierced;
}

public sealed partial class DRStageMap : IMapCell
{
    int IMapCell.CoordX => CoordX;
    int IMapCell.CoordY => CoordY;
    int IMapCell.FogAreaId => CloudAreaId != 0 ? -CloudAreaId : FogAreaId;
    int IMapCell.ItemId => ItemId;
    int IMapCell.HealingPoint => HealingPoint;
    bool IMapCell.IsPierced => IsPierced;
}
