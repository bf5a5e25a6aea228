using System.Text;

namespace Vantry.Game;

/// <summary>The surroundings of the tiles of Cloudrow: floating pieces of land on strings, planks between them, and the sky.</summary>
public sealed class StreetScene : Node
{
    /// <summary>How far the view can move beyond the tiles, in units.</summary>
    private const float c_SkyMargin = 14;

    // The path is drawn above the grass and below the fog.
    private const float c_PathZ = -50;
    private const float c_PlankZ = -60;
    private const float c_LanternRadius = 6;
    private const string c_Map = "Cloudrow";

    public StreetScene()
        : base("Scene")
    {
        var area = SKRect.Empty;
        foreach (string name in Sprites.Names.Where(static name => name.StartsWith("Ground/Cloudrow/", StringComparison.Ordinal)))
        {
            var piece = Add(new SpriteNode(Sprites.Get(name)) { Layer = SortingLayers.Ground });
            area = area.IsEmpty ? piece.LocalBounds : SKRect.Union(area, piece.LocalBounds);
        }

        HashSet<(int X, int Y)> planks = [];
        var cells = GameEntry.ConfigTable.LoadOtherMapData(c_Map).DataList;
        string list = Encoding.UTF8.GetString(GameEntry.Resource.Read("Pictures/Cloudrow.tsv") ?? []);
        foreach (string line in list.Split('\n', StringSplitOptions.RemoveEmptyEntries))
        {
            string[] thing = line.Split('\t');
            float Number(int column) => float.Parse(thing[column], CultureInfo.InvariantCulture);
            bool isPlank = thing[0] == "Street/plank";
            var node = Add(
                new SpriteNode(Sprites.Get(thing[0]), thing[0])
                {
                    Layer = isPlank ? SortingLayers.Tile : SortingLayers.ItemAndElf,
                    FlipX = thing[4] == "1",
                    LocalPosition = GameUtility.GetPosZUpdate(new Vector2(Number(1), Number(2))),
                }
            );
            if (isPlank)
            {
                node.LocalPosition = node.LocalPosition with { Z = c_PlankZ };
                var place = GameUtility.GetCoordByTilePos(node.LocalPosition.ToVector2());
                planks.Add(place);
                // The lanterns on the posts. They would shine through the fog, so they are lit when it is gone.
                var lantern = node.Attach(new Light { Offset = new Vector2(0, 1.5f) });
                int[] fogs =
                [
                    .. cells
                        .Where(cell => Math.Abs(cell.CoordX - place.X) < 2 && Math.Abs(cell.CoordY - place.Y) < 2)
                        .Select(static cell => cell.FogAreaId)
                        .Distinct(),
                ];
                node.Scope.EachFrame(() =>
                    lantern.Radius = Array.Exists(fogs, static fog => FogMgr.Instance.HasFogArea(fog)) ? 0 : c_LanternRadius
                );
            }
        }

        foreach (var (x, y) in StreetPath.Find(cells, planks))
        {
            Add(
                new SpriteNode(Sprites.Get("Street/path"))
                {
                    Layer = SortingLayers.Tile,
                    LocalPosition = GameUtility.GetTileV3PosByCoord(x, y) with { Z = c_PathZ },
                }
            );
        }

        area.Inflate(c_SkyMargin, c_SkyMargin);
        Attach(new SceneBackMapBoundsMgr(AddCloud(area.Left, area.Top), AddCloud(area.Right, area.Bottom)));
        Attach(new StreetSky());
    }

    /// <summary>Starts loading the pictures while another scene is still visible.</summary>
    public static void Prepare() => Sprites.Preload("Ground/Cloudrow/", "Sky/", "Street/");

    // The outermost clouds mark the bounds of the view.
    private SpriteNode AddCloud(float x, float y) =>
        Add(
            new SpriteNode(Sprites.Get("Sky/puff0"))
            {
                Layer = SortingLayers.Ground,
                Order = -1,
                LocalPosition = new Vector3(x, y, 0),
            }
        );
}
