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
    public void Add(Sprite ground) =>
        m_Pieces.Add(
            m_Scene.Add(
                new SpriteNode(ground, "Snow")
                {
                    Layer = SortingLayers.Tile,
                    IsSilhouette = true,
                    LocalPosition = new Vector3(0, 0, c_SnowZ),
                    ActiveSelf = false,
                }
            )
        );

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
}
