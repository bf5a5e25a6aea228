namespace Vantry.Game;

/// <summary>How the land and what hides it are put together, by the names under which they are shown.</summary>
internal static class MapTemplates
{
    public static Node? Create(string name) => name switch
    {
        "Tile/TileEntity" => new Node(),
        "Tile/CheckerboardEntity" => CheckerboardEntity.Build(),
        "Tile/GuideScreenMaskEntity" => GuideScreenMaskEntity.Build(),
        _ when name.StartsWith("Tile/Fill", StringComparison.Ordinal) => CreateFill(name["Tile/Fill".Length..]),
        _ when Sprites.Find(name) is { } picture => name.Split('/')[0] switch
        {
            "Fog" => FogEntity.Build(picture),
            "Cloud" => CloudEntity.Build(picture),
            _ => null
        },
        _ => EntranceBody.Create(name)
    };

    // Called by the land that it takes, such as "2x1".
    private static Node? CreateFill(string size)
    {
        if (FootprintTemplate.Create($"Tile/TileViewGrid{size}Entity") is not { } land)
        {
            return null;
        }
        (land.Name, land.Layer) = ("Mark", SortingLayers.Tile);
        var root = new Node();
        root.Add(land);
        return root;
    }
}
