using System.Text;

namespace Vantry.Game;

/// <summary>The scenery around the tiles: the sea, the painted island, and the objects on its shores.</summary>
public sealed class MapScene : Node
{
    /// <summary>How far the camera can move out to sea, in units.</summary>
    private const float c_SeaMargin = 10;
    private const float c_Overlap = 0.1f;

    // The bounds of a picture that is one unit wide and high.
    private static readonly SKRect s_UnitBounds = new(-10, -10, 10, 10);

    public MapScene(string map)
        : base("Scene")
    {
        var area = SKRect.Empty;
        List<SKRect> solid = [];
        var snow = new SnowCover(this);
        foreach (string name in Sprites.Names.Where(name => name.StartsWith($"Ground/{map}/", StringComparison.Ordinal)))
        {
            var piece = Add(new SpriteNode(Sprites.Get(name)) { Layer = SortingLayers.Ground });
            area = area.IsEmpty ? piece.LocalBounds : SKRect.Union(area, piece.LocalBounds);
            snow.Add(piece.Sprite!);
            if (name.EndsWith("/solid", StringComparison.Ordinal))
            {
                solid.Add(piece.LocalBounds);
            }
        }

        area.Inflate(c_SeaMargin, c_SeaMargin);

        // Wider than the map, for very wide windows.
        var sea = SKRect.Inflate(area, area.Width, 0);
        AddSea(sea, solid);
        var life = new MapLife(this);

        // The camera's bounds end at the outermost waves.
        Attach(new SceneBackMapBoundsMgr(AddWave(area.Left, area.Top), AddWave(area.Right, area.Bottom)));

        // Things that drift over the map are hidden only when they are out of sight.
        Attach(new HideByBoundary(SKRect.Inflate(sea, c_SeaMargin, c_SeaMargin)));
        AddObjects(map, life, snow);
    }

    /// <summary>Starts to load the pictures of the next map, and of the items in its fog, while the present one is still visible.</summary>
    internal static void PreloadPictures(string map, DTMap cells)
    {
        Sprites.Preload($"Ground/{map}/", "Sea/");
        foreach (var cell in cells.DataList)
        {
            if (cell.ItemId != 0)
            {
                Sprites.Find(UIExtension.GetUIEntityAssetName(cell.ItemId));
            }
        }
    }

    /// <summary>An empty scene with only the sea, for the time behind the loading form.</summary>
    public static Node CreateEmpty() => new("Scene");

    // Each line of the map's list has a picture, its place and its scale.
    private void AddObjects(string map, MapLife life, SnowCover snow)
    {
        string list = Encoding.UTF8.GetString(GameEntry.Resource.Read($"Pictures/{map}.tsv") ?? []);
        foreach (string line in list.Split('\n', StringSplitOptions.RemoveEmptyEntries))
        {
            string[] columns = line.Split('\t');
            string picture = columns[0];
            float Number(int column) => float.Parse(columns[column], CultureInfo.InvariantCulture);

            // Drawn between the pieces of fog by depth, and below everything that can be touched.
            var node = Add(
                new SpriteNode(Sprites.Get(picture), picture)
                {
                    Layer = SortingLayers.Tile,
                    Order = 1,
                    LocalPosition = GameUtility.GetPosZUpdate(new Vector2(Number(1), Number(2))),
                    LocalScale = new Vector3(Number(3), Number(3), 1),
                }
            );

            if (Glow.Of(picture) is { } glow)
            {
                node.Attach(glow.ToLight());
            }

            life.Add(node, picture);
            if (picture == "Thing/Hill")
            {
                snow.Add(node);
            }
        }
    }

    private SpriteNode AddWave(float x, float y) =>
        Add(new SpriteNode(Sprites.Get("Sea/wave14")) { Layer = SortingLayers.Ground, LocalPosition = new Vector3(x, y, 0) });

    // The sea isn't drawn where land covers it, to save time.
    private void AddSea(SKRect area, List<SKRect> solid)
    {
        Display.Background = Theme.SeaDeep;
        float left = area.Left;
        float right = area.Right;
        float y = area.Top;
        foreach (var row in solid.GroupBy(static piece => (piece.Top, piece.Bottom)).OrderBy(static row => row.Key.Top))
        {
            AddWater(left, y, right, row.Key.Top);
            float x = left;
            foreach (var piece in row.OrderBy(static piece => piece.Left))
            {
                AddWater(x, row.Key.Top, piece.Left, row.Key.Bottom);
                x = piece.Right;
            }

            AddWater(x, row.Key.Top, right, row.Key.Bottom);
            y = row.Key.Bottom;
        }

        AddWater(left, y, right, area.Bottom);

        void AddWater(float left, float bottom, float right, float top)
        {
            if (right - left < c_Overlap || top - bottom < c_Overlap)
            {
                return;
            }

            // The water becomes darker from the top of the map to the bottom. The pieces overlap, because gaps would be visible as lines.
            left -= c_Overlap;
            bottom = MathF.Max(area.Top, bottom - c_Overlap);
            right += c_Overlap;
            top = MathF.Min(area.Bottom, top + c_Overlap);
            var whole = Sprites.Get("Sea/water");
            float Down(float y) => (area.Bottom - y) / area.Height * whole.Source.Height;
            var part = new Sprite(whole, new SKRect(0, Down(top), whole.Source.Width, Down(bottom)), s_UnitBounds);
            Add(
                new SpriteNode(part)
                {
                    Layer = SortingLayers.Sky,
                    LocalPosition = new Vector3((left + right) / 2, (top + bottom) / 2, 0),
                    LocalScale = new Vector3(right - left, top - bottom, 1),
                }
            );
        }
    }
}
