using System.Text;

namespace Vantry.Game;

/// <summary>What lies around the tiles: the sea, the painted island, and what stands on its shores.</summary>
public sealed class MapScene : Node
{
    /// <summary>How far the view goes out to sea, in units.</summary>
    private const float c_Sea = 10;

    /// <summary>Windows and lamps that shine at night: how high above the foot, and how far.</summary>
    private static readonly Dictionary<string, (float Height, float Radius)> s_Lights = new()
    {
        ["Thing/Cottage"] = (1.6f, 6.5f), ["Thing/Mill"] = (1, 5), ["Thing/BirdHouse"] = (3.4f, 5), ["Thing/Lighthouse"] = (6.2f, 12),
    };

    public MapScene(string map) : base("Scene")
    {
        var area = SKRect.Empty;
        foreach (string name in Sprites.Names.Where(name => name.StartsWith($"Ground/{map}/", StringComparison.Ordinal)))
        {
            var piece = Add(new SpriteNode(Sprites.Get(name)) { Layer = SortingLayers.Ground });
            area = area.IsEmpty ? piece.LocalBounds : SKRect.Union(area, piece.LocalBounds);
        }
        area.Inflate(c_Sea, c_Sea);
        AddSea(area);
        // The view ends at the outermost waves.
        Attach(new SceneBackMapBoundsMgr(AddWave(area.Left, area.Top), AddWave(area.Right, area.Bottom)));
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
            if (s_Lights.TryGetValue(thing[0], out var light))
            {
                node.Attach(new Light { Offset = new Vector2(0, light.Height), Radius = light.Radius });
            }
            if (thing[0] == "Thing/Boat")
            {
                node.Scope.Tween(-2, 2, 1.8f, angle => node.LocalEulerAngles = new Vector3(0, 0, angle)).SetEase(Eases.InOutSine)
                    .SetLoops(-1, LoopType.Yoyo);
            }
        }
    }

    /// <summary>Begins to read the pictures of a map that is to be built soon, and of what its fog hides, while something else still shows.</summary>
    public static void Prepare(string map, DTMap cells)
    {
        Sprites.Prepare($"Ground/{map}/", "Sea/", "Thing/", "HUD/", "MainUI/");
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

    // Wider than the map: a view that is larger shows more of it.
    private void AddSea(SKRect area)
    {
        var sea = Add(new SpriteNode(Sprites.Get("Sea/water")) { Layer = SortingLayers.Ground, Order = -1,
            LocalPosition = new Vector3(area.MidX, area.MidY, 0) });
        var size = sea.LocalBounds;
        sea.LocalScale = new Vector3(area.Width * 3 / size.Width, area.Height / size.Height, 1);
        Display.Background = Theme.SeaDeep;
    }
}
