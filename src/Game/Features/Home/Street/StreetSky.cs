namespace Vantry.Game;

/// <summary>Draws the sky behind the street. Distant parts follow the view more closely, all clouds drift, and stars appear at night.</summary>
internal sealed class StreetSky : Behaviour
{
    // The view size at which the sky is drawn unscaled. At other sizes it is scaled, so that it looks equally large on the screen.
    private const float c_ReferenceSize = 32;

    // The size of the area that repeats in both directions, and the speed of the drift.
    private const float c_Width = 40;
    private const float c_Height = 68;
    private const float c_Drift = 0.15f;
    private const int c_Columns = 3;

    // The place and size of each part, and how closely it follows the view.
    private static readonly (string Name, float X, float Y, float Scale, float Follow, int Order, bool Flips)[] s_Parts =
    [
        ("bank0", -10, 14, 1, 0.85f, 1, false),
        ("bank1", 12, 2, 1.1f, 0.85f, 1, false),
        ("bank2", -13, -12, 1, 0.85f, 1, true),
        ("bank1", 10, -24, 1.2f, 0.85f, 1, true),
        ("bank2", 9, 24, 0.9f, 0.85f, 1, false),
        ("neighbour0", 14, 12, 0.8f, 0.65f, 2, false),
        ("neighbour1", -15, 4, 0.7f, 0.65f, 2, false),
        ("neighbour2", 15, -8, 0.8f, 0.65f, 2, false),
        ("puff0", -13, -20, 0.9f, 0.4f, 3, false),
        ("puff1", 14, -14, 0.8f, 0.4f, 3, false),
        ("puff2", -14, 20, 0.9f, 0.4f, 3, false),
    ];

    private static readonly (string Name, float X, float Y, float Scale, bool Flips)[] s_NightParts =
    [
        ("stars", -8, 18, 0.8f, false),
        ("stars", 10, 4, 0.8f, true),
        ("stars", -10, -10, 0.8f, true),
        ("moon", 15.2f, 22.5f, 0.8f, false),
    ];

    private readonly List<(SpriteNode Node, Vector2 Place, float Scale, float Follow)> m_Parts = [];
    private readonly List<SpriteNode> m_NightParts = [];
    private SpriteNode m_Air = null!;
    private SpriteNode m_NightAir = null!;

    /// <summary>How far it is night, up to 1. On the street that follows its light, which changes later than the clock.</summary>
    public Func<float> GetNight { get; init; } = static () => 1 - WorldRenderer.Filter.Daylight;

    protected override void OnAttach()
    {
        Display.Background = Colors.Rgb(0xBFE6F7);
        m_Air = Add("air", 0);
        m_NightAir = Add("nightair", 1);
        m_NightParts.Add(m_NightAir);
        for (int column = 0; column < c_Columns; column++)
        {
            float x = (column - (c_Columns - 1) / 2) * c_Width;
            foreach (var part in s_Parts)
            {
                m_Parts.Add((Add(part.Name, 3 + part.Order, part.Flips), new Vector2(part.X + x, part.Y), part.Scale, part.Follow));
            }

            foreach (var part in s_NightParts)
            {
                // The moon is the only part that doesn't repeat.
                if (part.Name != "moon" || x == 0)
                {
                    var node = Add(part.Name, 2, part.Flips);
                    m_NightParts.Add(node);
                    m_Parts.Add((node, new Vector2(part.X + x, part.Y), part.Scale, 1));
                }
            }
        }

        Node.Scope.EachFrame(Update);
    }

    private SpriteNode Add(string name, int order, bool flips = false) =>
        Node.Add(
            new SpriteNode(Sprites.Get("Sky/" + name))
            {
                Layer = SortingLayers.Sky,
                Order = order,
                FlipX = flips,
            }
        );

    private void Update()
    {
        var camera = Camera.Main;
        var middle = camera.Position.ToVector2();
        var view = camera.View;
        float zoom = camera.OrthographicSize / c_ReferenceSize;
        float drift = (float)(Clock.Now % 36000) * c_Drift;
        foreach (var air in (ReadOnlySpan<SpriteNode>)[m_Air, m_NightAir])
        {
            var size = air.LocalBounds;
            air.LocalPosition = new Vector3(middle, 0);
            air.LocalScale = new Vector3(view.Width * 1.3f / size.Width, view.Height * 1.3f / size.Height, 1);
        }

        foreach (var (node, place, scale, follow) in m_Parts)
        {
            var away = place * zoom - middle * (1 - follow) + new Vector2(follow < 1 ? drift * (1.2f - follow) : 0, 0);
            node.LocalPosition = new Vector3(middle + Wrap(away, new Vector2(c_Width * c_Columns, c_Height) * zoom), 0);
            node.LocalScale = new Vector3(scale * zoom, scale * zoom, 1);
        }

        float night = GetNight();
        foreach (var part in m_NightParts)
        {
            part.Color = SKColors.White.Fade(night);
        }
    }

    // A part that leaves the area on one side comes back on the other.
    private static Vector2 Wrap(Vector2 place, Vector2 window) =>
        new(place.X - window.X * MathF.Round(place.X / window.X), place.Y - window.Y * MathF.Round(place.Y / window.Y));
}
