namespace Vantry.Game;

/// <summary>Moves decorations of a map while they are in view: waves, trees, the mill, smoke, gulls, and light on the water.</summary>
internal sealed class MapLife
{
    private const float c_ViewMargin = 6;
    private const float c_MillHubHeight = 3.7f;
    private const float c_GaleStrength = 2.8f;
    private const float c_GaleLean = 1.6f;
    private const float c_WindChangeRate = 0.4f;
    private const int c_Glints = 20;
    private const int c_Gulls = 2;
    private const string c_GaleEffect = "Weather/Leaves";

    private static readonly Vector3 s_Chimney = new(-1.3f, 6.3f, 0);

    // The place of the moon's reflection in the view, as a share of its size.
    private static readonly Vector2 s_Moon = new(0.74f, 0.2f);

    private readonly List<(SpriteNode Node, Vector3 Place, Action<SpriteNode, Vector3, float> Move)> m_Moving = [];
    private readonly Glint[] m_Glints;
    private readonly Gull[] m_Gulls;
    private readonly SpriteNode m_Moon;
    private readonly EffectNode? m_Butterflies;
    private float m_Wind = 1;

    public MapLife(Node scene)
    {
        m_Glints = [.. Enumerable.Range(0, c_Glints).Select(i => new Glint(scene, i))];
        m_Gulls = [.. Enumerable.Range(0, c_Gulls).Select(i => new Gull(scene, i))];
        m_Butterflies = Effects.Play("Sky/Butterflies", scene, (MapMgr.Instance.MapDef?.DefaultCameraPos ?? default).ToVector3());
        m_Moon = scene.Add(
            new SpriteNode(Sprites.Get("Thing/Moon"), "Moon")
            {
                Layer = SortingLayers.Sky,
                Order = 1,
                Color = SKColors.Transparent,
            }
        );

        scene.Scope.EachFrame(Update);
    }

    /// <param name="thing">The name of the picture.</param>
    public void Add(SpriteNode node, string thing)
    {
        Action<SpriteNode, Vector3, float>? move = thing.Split('/') switch
        {
            ["Sea", _] => Drift,
            [_, "Boat"] => Rock,
            [_, "AppleTree" or "PinkTree" or "FirTree" or "Bush" or "Flowers"] => Sway,
            _ => null,
        };
        if (thing == "Thing/Mill")
        {
            node.Sprite = Sprites.Get("Thing/MillHouse");
            node = node.Add(
                new SpriteNode(Sprites.Get("Thing/MillSails"), "Sails")
                {
                    Layer = node.Layer,
                    Order = node.Order,
                    LocalPosition = new Vector3(0, c_MillHubHeight, 0),
                }
            );

            move = TurnSails;
        }

        if (thing == "Thing/Cottage")
        {
            Effects.Play("Sky/Smoke", node, s_Chimney);
        }

        if (move != null)
        {
            m_Moving.Add((node, node.LocalPosition, move));
        }
    }

    private void Update()
    {
        var view = Camera.Main.View;
        view.Inflate(c_ViewMargin, c_ViewMargin);

        // An hour contains a whole number of each movement's periods, so the time can start again without a jump.
        float now = (float)(Clock.Now % 3600);
        foreach (var (node, place, move) in m_Moving)
        {
            var at = node.Position;
            if (view.Contains(at.X, at.Y))
            {
                move(node, place, now);
            }
        }

        foreach (var glint in m_Glints)
        {
            glint.Update(view);
        }

        float dark = 1 - WorldRenderer.Filter.Daylight;
        foreach (var gull in m_Gulls)
        {
            gull.Update(view, dark == 0);
        }

        // Weathers have butterflies of their own.
        m_Butterflies?.Particles.Density = WeatherMgr.Instance.CurrDRWeather == null ? 1 : 0;
        ShineMoon(dark);
        bool isGale = WeatherMgr.Instance.CurrDRWeather?.FrontEffect == c_GaleEffect;
        m_Wind += ((isGale ? c_GaleStrength : 1) - m_Wind) * MathF.Min(1, Clock.Delta * c_WindChangeRate);
    }

    // The moon's reflection keeps its place on the screen. It is hidden where there is no water.
    private void ShineMoon(float dark)
    {
        m_Moon.Color = SKColors.White.Fade(dark);
        if (dark > 0)
        {
            var view = Camera.Main.View;
            m_Moon.LocalPosition = new Vector3(view.Left + view.Width * s_Moon.X, view.Top + view.Height * s_Moon.Y, 0);
        }
    }

    private static void Drift(SpriteNode wave, Vector3 place, float now) =>
        wave.LocalPosition = place + new Vector3(0.5f * Wave(now, 5, place.X + place.Y), 0.12f * Wave(now, 3, place.X), 0);

    private static void Rock(SpriteNode boat, Vector3 place, float now) =>
        boat.LocalEulerAngles = new Vector3(0, 0, 2 * Wave(now, 3.6f, place.X));

    // Lets a plant sway in a breeze from left to right. In a gale it also leans over.
    private void Sway(SpriteNode plant, Vector3 place, float now) =>
        plant.LocalEulerAngles = new Vector3(
            0,
            0,
            m_Wind * (0.9f * Wave(now, 4, -place.X * 0.12f) + 0.5f * Wave(now, 2.25f, place.Y)) - c_GaleLean * (m_Wind - 1)
        );

    private static void TurnSails(SpriteNode sails, Vector3 place, float now) =>
        sails.LocalEulerAngles = new Vector3(0, 0, -now * 20 % 360);

    private static float Wave(float now, float seconds, float phase) => MathF.Sin(now / seconds * MathF.Tau + phase);

    /// <summary>A spark on the water, which reappears at another place each time.</summary>
    private sealed class Glint
    {
        private const float c_LifeSeconds = 1.6f;
        private const float c_Size = 0.8f;

        private readonly SpriteNode m_Node;
        private float m_Age;

        public Glint(Node scene, int number)
        {
            m_Node = scene.Add(
                new SpriteNode(Sprites.Get("Particle/spark"), "Glint")
                {
                    Layer = SortingLayers.Sky,
                    Order = 1,
                    Color = SKColors.Transparent,
                }
            );

            m_Age = -c_LifeSeconds * number / c_Glints;
        }

        public void Update(SKRect view)
        {
            m_Age += Clock.Delta;
            if (m_Age >= c_LifeSeconds)
            {
                m_Age -= c_LifeSeconds;
                var random = Random.Shared;
                m_Node.LocalPosition = new Vector3(
                    view.Left + view.Width * random.NextSingle(),
                    view.Top + view.Height * random.NextSingle(),
                    0
                );
            }

            float glow = m_Age <= 0 ? 0 : MathF.Sin(m_Age / c_LifeSeconds * MathF.PI);
            m_Node.LocalScale = new Vector3(c_Size * glow, c_Size * glow, 1);
            m_Node.Color = SKColors.White.Fade(glow);
        }
    }
}
