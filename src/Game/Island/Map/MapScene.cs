using System.Text;

namespace Vantry.Game;

/// <summary>What lies around the tiles: the sea, the painted island, and what stands on its shores.</summary>
public sealed class MapScene : Node
{
    /// <summary>How far the view goes out to sea, in units.</summary>
    private const float c_Sea = 10;
    private const float c_Seam = 0.1f;

    // A picture that is one unit wide and high.
    private static readonly SKRect s_Unit = new(-10, -10, 10, 10);

    public MapScene(string map) : base("Scene")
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
        area.Inflate(c_Sea, c_Sea);
        AddSea(area, solid);
        var life = new MapLife(this);
        // The view ends at the outermost waves.
        Attach(new SceneBackMapBoundsMgr(AddWave(area.Left, area.Top), AddWave(area.Right, area.Bottom)));
        // What drifts by has a little way to go out of sight.
        Attach(new HideByBoundary(SKRect.Inflate(area, c_Sea, c_Sea)));
        string list = Encoding.UTF8.GetString(GameEntry.Resource.Read($"Pictures/{map}.tsv") ?? []);
        foreach (string line in list.Split('\n', StringSplitOptions.RemoveEmptyEntries))
        {
            string[] thing = line.Split('\t');
            float Number(int column) => float.Parse(thing[column], CultureInfo.InvariantCulture);
            // Fog banks lie between the trees, and whatever is played with before them.
            var node = Add(new SpriteNode(Sprites.Get(thing[0]), thing[0])
            {
                Layer = SortingLayers.Tile, Order = 1,
                LocalPosition = GameUtility.GetPosZUpdate(new Vector2(Number(1), Number(2))),
                LocalScale = new Vector3(Number(3), Number(3), 1)
            });
            if (Glow.Of(thing[0]) is { } glow)
            {
                node.Attach(glow.ToLight());
            }
            life.Add(node, thing[0]);
        }
    }

    /// <summary>Begins to read the pictures of a map that is to be built soon, and of what its fog hides, while something else still shows.</summary>
    public static void Prepare(string map, DTMap cells)
    {
        Sprites.Prepare($"Ground/{map}/", "Sea/");
        foreach (var cell in cells.DataList)
        {
            if (cell.ItemId != 0)
            {
                Sprites.Find(UIExtension.GetUIEntityAssetName(cell.ItemId));
            }
        }
    }

    /// <summary>Nothing to see but the sea: behind the loading form.</summary>
    public static Node Empty() => new("Scene");

    private SpriteNode AddWave(float x, float y) =>
        Add(new SpriteNode(Sprites.Get("Sea/wave14")) { Layer = SortingLayers.Ground, LocalPosition = new Vector3(x, y, 0) });

    // Wider than the map: a view that is larger shows more of it. Where the land hides it, it would only cost time.
    private void AddSea(SKRect area, List<SKRect> solid)
    {
        Display.Background = Theme.SeaDeep;
        float left = area.MidX - area.Width * 1.5f, right = area.MidX + area.Width * 1.5f, y = area.Top;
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
            if (right - left < c_Seam || top - bottom < c_Seam)
            {
                return;
            }
            // It grows deeper from the top of the map to its lower end. Neighbours overlap, or lines would show between them.
            (left, bottom, right, top) = (left - c_Seam, MathF.Max(area.Top, bottom - c_Seam), right + c_Seam, MathF.Min(area.Bottom, top + c_Seam));
            var whole = Sprites.Get("Sea/water");
            float Down(float y) => (area.Bottom - y) / area.Height * whole.Source.Height;
            var part = new Sprite(whole, new SKRect(0, Down(top), whole.Source.Width, Down(bottom)), s_Unit);
            Add(new SpriteNode(part)
            {
                Layer = SortingLayers.Sky, LocalPosition = new Vector3((left + right) / 2, (top + bottom) / 2, 0),
                LocalScale = new Vector3(right - left, top - bottom, 1)
            });
        }
    }
}
