namespace Vantry.Game;

/// <summary>How the land and what hides it are put together, by the names under which they are shown.</summary>
internal static class MapTemplates
{
    public static Node? Create(string name) => name switch
    {
        "Tile/TileEntity" => new Node(),
        "Tile/CheckerboardEntity" => CheckerboardEntity.Build(),
        "Tile/GuideScreenMaskEntity" => GuideScreenMaskEntity.Build(),
        _ when Sprites.Find(name) is { } picture => name.Split('/')[0] switch
        {
            "Fog" => FogEntity.Build(picture),
            "Cloud" => CloudEntity.Build(picture),
            _ => null
        },
        _ => EntranceBody.Create(name)
    };
}
