/*
 * Draws what surrounds the tiles: repeated ground, extra ground pictures of the map, faint cloud
 * shadows and a list of decorations. The constructor measures the tiles once and adds the layers.
 * Fit depends on the window's shape, so it runs there and again on each resize, when it also
 * renews the bounds of the map and the camera.
 */
using System.Text;

namespace Vantry.Game;

/// <summary>The surroundings of a stage's tiles: the ground of its chapter from edge to edge, and the decoration on it.</summary>
public sealed class StageScenery : Node
{
    // The margin above and below the outermost tiles.
    private const float c_ViewMargin = 25;

    // Shadows of clouds on the ground. The clouds themselves aren't visible.
    private const float c_CloudBreadth = 11;
    private const float c_CloudShade = 0.07f;
    private const float c_CloudHeight = 0.25f;
    /// <summary>
    /// The vertical distance between two shadows. Tiles from y 0 to 60 get shadows at 0, 26 and 52.
    /// </summary>
    private const float c_BetweenClouds = 26;

    private readonly Node m_Ground;
    private readonly Sprite m_GroundPicture;
    private readonly SKRect m_Tiles;

    public StageScenery(DRStageList stage)
        : base("Scenery")
    {
        string map = stage.StageMap;
        m_Ground = Add(new Node("Ground"));
        m_GroundPicture = Sprites.Get("Ground/" + stage.ChapterID_Ref!.Icon[0]);
        m_Tiles = GetBounds(GameEntry.ConfigTable.LoadStageMapData(map));
        // Fit reads m_Ground, m_GroundPicture and m_Tiles, so it can't run before they are set.
        Fit();
        Screen.Resized += Fit;
        // The slash at the end keeps a map "a1" from also taking the pictures of "a10".
        foreach (string name in Sprites.Names.Where(name => name.StartsWith($"Ground/{map}/", StringComparison.Ordinal)))
        {
            Add(new SpriteNode(Sprites.Get(name)) { Layer = SortingLayers.Ground, Order = 1 });
        }

        for (float y = m_Tiles.Top; y < m_Tiles.Bottom; y += c_BetweenClouds)
        {
            Add(
                    new SpriteNode(Sprites.Get("Map/shadow"), "CloudShadow")
                    {
                        Layer = SortingLayers.Fly,
                        Color = Theme.Plum.Fade(c_CloudShade),
                        LocalScale = new Vector3(c_CloudBreadth),
                        LocalPosition = new Vector3(m_Tiles.MidX + MathF.Sin(y) * 8, y, 0),
                    }
                )
                .Attach(new ParallaxBackground(new Vector2(-c_CloudHeight)));
        }

        // A map without a list simply gets no decoration. The columns are name, x, y and scale; a
        // line with fewer columns makes the constructor throw.
        string list = Encoding.UTF8.GetString(GameEntry.Resource.Read($"Pictures/{map}.tsv") ?? []);
        foreach (string[] columns in list.Split('\n', StringSplitOptions.RemoveEmptyEntries).Select(static line => line.Split('\t')))
        {
            // The invariant culture reads "1.5" alike under any system language.
            float Number(int column) => float.Parse(columns[column], CultureInfo.InvariantCulture);
            Add(
                new SpriteNode(Sprites.Get(columns[0]), columns[0])
                {
                    Layer = SortingLayers.ItemAndElf,
                    LocalPosition = GameUtility.GetPosZUpdate(new Vector2(Number(1), Number(2))),
                    LocalScale = new Vector3(Number(3), Number(3), 1),
                }
            );
        }
    }

    protected override void OnDestroy()
    {
        // Otherwise the event would keep this node alive and call Fit after its end.
        Screen.Resized -= Fit;
        base.OnDestroy();
    }

    /// <summary>
    /// Spans the positions of the cells, with the smallest y as Top, as the loops over y expect.
    /// Min and Max throw if the map has no cells.
    /// </summary>
    private static SKRect GetBounds(DTStageMap cells)
    {
        var places = cells.DataList.ConvertAll(static cell => GameUtility.GetTileV2PosByCoord(cell.CoordX, cell.CoordY));
        return new SKRect(
            places.Min(static place => place.X),
            places.Min(static place => place.Y),
            places.Max(static place => place.X),
            places.Max(static place => place.Y)
        );
    }

    // The ground is wide enough for any shape of the window.
    private void Fit()
    {
        // The side margin grows with the aspect ratio: a 1600x900 window gets 25 * 1600 / 900,
        // about 44, on each side and 25 above and below.
        var area = SKRect.Inflate(m_Tiles, c_ViewMargin * Screen.Width / Screen.Height, c_ViewMargin);
        MapMgr.Instance.SetSceneBackMapBounds(area);
        GameEntry.CameraManager.SetBounds(area);
        m_Ground.DestroyChildren();
        var size = new SpriteNode(m_GroundPicture).LocalBounds;
        // Runs up to one picture size past the far edge, so the last row and column leave no gap.
        // The picture must have a size above zero, or the loops wouldn't end.
        for (float y = area.Top; y < area.Bottom + size.Height; y += size.Height)
        {
            for (float x = area.Left; x < area.Right + size.Width; x += size.Width)
            {
                m_Ground.Add(new SpriteNode(m_GroundPicture) { Layer = SortingLayers.Ground, LocalPosition = new Vector3(x, y, 0) });
            }
        }
    }
}
