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
    Entrance,
}

/// <summary>Something that still has to be shown while a map is loading.</summary>
/// <param name="Type">The kind of thing.</param>
/// <param name="DRMap">Its cell in the map's table; null for things that float.</param>
/// <param name="Data">The server's data of a thing that floats.</param>
public readonly record struct MapLoadData(MapLoadDataType Type, DRMap? DRMap = null, object? Data = null);
