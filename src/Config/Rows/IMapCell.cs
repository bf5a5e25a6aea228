namespace Vantry.Config;

/// <summary>What boards ask of a cell, on whichever map it lies.</summary>
public interface IMapCell
{
    int CoordX { get; }
    int CoordY { get; }

    /// <summary>What hides it: fog, or in stages clouds, whose areas count below zero.</summary>
    int FogAreaId { get; }

    /// <summary>What lies there from the start, or 0.</summary>
    int ItemId { get; }
    int HealingPoint { get; }
    bool IsPierced { get; }
}

// Columns are fields, which can't stand for members of an interface.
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
