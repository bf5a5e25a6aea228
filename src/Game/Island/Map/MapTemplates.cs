namespace Vantry.Game;

/// <summary>Builds the nodes of tiles, fog and decorations by the names of their templates.</summary>
internal static class MapTemplates
{
    private const char c_SizeSeparator = '*';
    private const byte c_FrameAlpha = 150;

    public static Node? Create(string name) =>
        name switch
        {
            "Tile/TileEntity" => new Node(),
            "Tile/CheckerboardEntity" => CheckerboardEntity.Build(),
            "Tile/GuideScreenMaskEntity" => GuideScreenMaskEntity.Build(),
            _ when name.Split(c_SizeSeparator) is [var mark, var size] => CreateFill(mark, size),
            _ when Sprites.Find(name) is { } picture => name.Split('/')[0] switch
            {
                "Fog" => FogEntity.Build(picture),
                "Cloud" => CloudEntity.Build(picture),
                _ => null,
            },
            _ => EntranceBody.Create(name),
        };

    // Repeats a picture on each tile of an area with the given size, such as "2x1". When the mark is hidden, a pale frame remains.
    private static Node CreateFill(string picture, string size)
    {
        int[] sides = [.. size.Split('x').Select(static side => int.Parse(side, CultureInfo.InvariantCulture))];
        var root = new Node();
        Node mark = root.Add(new Node("Mark"));
        Node frame = root.Add(new Node("Frame"));
        for (int i = 0; i < sides[0] * sides[1]; i++)
        {
            var place = GameUtility.GetTileV2PosByCoord(i % sides[0] - (sides[0] - 1) / 2f, i / sides[0] - (sides[1] - 1) / 2f).ToVector3();
            mark.Add(new SpriteNode(Sprites.Get(picture)) { Layer = SortingLayers.Tile, LocalPosition = place });
            frame.Add(
                new SpriteNode(Sprites.Get(picture))
                {
                    Layer = SortingLayers.Tile,
                    LocalPosition = place,
                    Color = SKColors.White.WithAlpha(c_FrameAlpha),
                }
            );
        }

        return root;
    }
}
