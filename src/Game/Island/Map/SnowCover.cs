namespace Vantry.Game;

/// <summary>Snow that covers grass and shore while it is snowing, below everything that stands there.</summary>
internal sealed class SnowCover
{
    private const float c_MaxAlpha = 0.72f;
    private const float c_CoverSeconds = 12;
    private const float c_SnowZ = -40;
    private const string c_Snow = "Weather/Snow";

    private static readonly SKColor s_Color = Colors.Rgb(0xEAF4FF);

    private readonly Node m_Scene;
    private readonly List<SpriteNode> m_Pieces = [];
    private float m_Depth;

    public SnowCover(Node scene)
    {
        m_Scene = scene;
        scene.Scope.EachFrame(Update);
    }

    /// <summary>Adds a picture of the ground that snow can cover.</summary>
    public void Add(Sprite ground) => Add(m_Scene, ground, 0, c_SnowZ);

    /// <summary>Adds a hill. It hides the ground's snow, and has some of its own, behind the trees in front of it.</summary>
    public void Add(SpriteNode hill) => Add(hill, hill.Sprite!, hill.Order, 0);

    private void Update()
    {
        float direction = WeatherMgr.Instance.CurrDRWeather?.FrontEffect == c_Snow ? 1 : -1;
        float depth = Math.Clamp(m_Depth + direction * Clock.Delta / c_CoverSeconds, 0, 1);
        if (depth != m_Depth)
        {
            m_Depth = depth;
            foreach (var piece in m_Pieces)
            {
                piece.ActiveSelf = depth > 0;
                piece.Color = s_Color.Fade(depth * c_MaxAlpha);
            }
        }
    }

    private void Add(Node parent, Sprite picture, int order, float z) =>
        m_Pieces.Add(
            parent.Add(
                new SpriteNode(picture, "Snow")
                {
                    Layer = SortingLayers.Tile,
                    Order = order,
                    IsSilhouette = true,
                    LocalPosition = new Vector3(0, 0, z),
                    ActiveSelf = false,
                }
            )
        );
}
