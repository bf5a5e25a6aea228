namespace Vantry.Game;

public enum MapLoadDataType
{
    Tile,
    Margin,
    Decorate,
    DecorateEffect,
    Fog,
    Cloud,
    FlyItem,
    Bubble,
    Entrance
}

/// <summary>One thing that a loading map still has to show.</summary>
/// <param name="Type">What it is.</param>
/// <param name="DRMap">Its cell, for what lies on one.</param>
/// <param name="Data">The server's record of what floats.</param>
public readonly record struct MapLoadData(MapLoadDataType Type, DRMap? DRMap = null, object? Data = null);
