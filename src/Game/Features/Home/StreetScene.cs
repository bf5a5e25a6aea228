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
        var area = AddGround();
        var cells = GameEntry.ConfigTable.LoadOtherMapData(c_Map).DataList;
        var planks = AddDecoration(cells);
        AddPath(cells, planks);
        area.Inflate(c_SkyMargin, c_SkyMargin);
        Attach(new SceneBackMapBoundsMgr(AddCloud(area.Left, area.Top), AddCloud(area.Right, area.Bottom)));
        Attach(new StreetSky());
    }

    /// <summary>Starts loading the pictures while another scene is still visible.</summary>
    public static void Prepare() => Sprites.Preload("Ground/Cloudrow/", "Sky/", "Street/");

    /// <returns>The area that the ground covers.</returns>
    private SKRect AddGround()
    {
        var area = SKRect.Empty;
        foreach (string name in Sprites.Names.Where(static name => name.StartsWith("Ground/Cloudrow/", StringComparison.Ordinal)))
        {
            var piece = Add(new SpriteNode(Sprites.Get(name)) { Layer = SortingLayers.Ground });
            area = area.IsEmpty ? piece.LocalBounds : SKRect.Union(area, piece.LocalBounds);
        }

        return area;
    }

    /// <returns>The cells that are covered by planks.</returns>
    private HashSet<(int X, int Y)> AddDecoration(List<DRMap> cells)
    {
        HashSet<(int X, int Y)> planks = [];
        string list = Encoding.UTF8.GetString(GameEntry.Resource.Read("Pictures/Cloudrow.tsv") ?? []);
        foreach (string line in list.Split('\n', StringSplitOptions.RemoveEmptyEntries))
        {
            string[] columns = line.Split('\t');
            string picture = columns[0];
            var position = new Vector2(Number(1), Number(2));
            bool isPlank = picture == "Street/plank";
            var node = Add(
                new SpriteNode(Sprites.Get(picture), picture)
                {
                    Layer = isPlank ? SortingLayers.Tile : SortingLayers.ItemAndElf,
                    FlipX = columns[4] == "1",
                    LocalPosition = GameUtility.GetPosZUpdate(position),
                }
            );
            if (isPlank)
            {
                node.LocalPosition = node.LocalPosition with { Z = c_PlankZ };
                var place = GameUtility.GetCoordByTilePos(node.LocalPosition.ToVector2());
                planks.Add(place);
                AddLantern(node, place, cells);
            }

            float Number(int column) => float.Parse(columns[column], CultureInfo.InvariantCulture);
        }

        return planks;
    }

    // The lantern on the post of a plank. It would shine through the fog, so it is lit only when that has gone.
    private static void AddLantern(SpriteNode plank, (int X, int Y) place, List<DRMap> cells)
    {
        var lantern = plank.Attach(new Light { Offset = new Vector2(0, 1.5f) });
        int[] fogAreaIds =
        [
            .. cells
                .Where(cell => Math.Abs(cell.CoordX - place.X) < 2 && Math.Abs(cell.CoordY - place.Y) < 2)
                .Select(static cell => cell.FogAreaId)
                .Distinct(),
        ];
        plank.Scope.EachFrame(() =>
            lantern.Radius = Array.Exists(fogAreaIds, static id => FogMgr.Instance.HasFogArea(id)) ? 0 : c_LanternRadius
        );
    }

    private void AddPath(List<DRMap> cells, HashSet<(int X, int Y)> planks)
    {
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
    }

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
