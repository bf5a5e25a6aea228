namespace Vantry.Game;

/// <summary>What moves by itself on a map: waves, trees in the wind, the mill, light on the water. Only what is in sight does.</summary>
internal sealed class MapLife
{
    private const float c_Reach = 6, c_MillHub = 3.7f;
    private const int c_Glints = 20;

    private readonly List<(SpriteNode Node, Vector3 Place, Action<SpriteNode, Vector3, float> Move)> m_Moving = [];
    private readonly Glint[] m_Glints;

    public MapLife(Node scene)
    {
        m_Glints = [.. Enumerable.Range(0, c_Glints).Select(i => new Glint(scene, i))];
        scene.Scope.EachFrame(Update);
    }

    /// <param name="thing">The name of its picture.</param>
    public void Add(SpriteNode node, string thing)
    {
        Action<SpriteNode, Vector3, float>? move = thing.Split('/') switch
        {
            ["Sea", _] => Drift,
            [_, "Boat"] => Rock,
            [_, "AppleTree" or "PinkTree" or "FirTree" or "Bush" or "Flowers"] => Sway,
            _ => null
        };
        if (thing == "Thing/Mill")
        {
            node.Sprite = Sprites.Get("Thing/MillHouse");
            node = node.Add(new SpriteNode(Sprites.Get("Thing/MillSails"), "Sails")
            {
                Layer = node.Layer, Order = node.Order, LocalPosition = new Vector3(0, c_MillHub, 0)
            });
            move = Turn;
        }
        if (move != null)
        {
            m_Moving.Add((node, node.LocalPosition, move));
        }
    }

    private void Update()
    {
        var view = Camera.Main.View;
        view.Inflate(c_Reach, c_Reach);
        // Whole turns of everything that repeats lie in an hour, so that numbers stay small enough to be exact.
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
    }

    private static void Drift(SpriteNode wave, Vector3 place, float now) =>
        wave.LocalPosition = place + new Vector3(0.5f * Wave(now, 5, place.X + place.Y), 0.12f * Wave(now, 3, place.X), 0);

    private static void Rock(SpriteNode boat, Vector3 place, float now) => boat.LocalEulerAngles = new Vector3(0, 0, 2 * Wave(now, 3.6f, place.X));

    // A breeze goes over the island from left to right.
    private static void Sway(SpriteNode plant, Vector3 place, float now) =>
        plant.LocalEulerAngles = new Vector3(0, 0, 0.9f * Wave(now, 4, -place.X * 0.12f) + 0.5f * Wave(now, 2.25f, place.Y));

    private static void Turn(SpriteNode sails, Vector3 place, float now) => sails.LocalEulerAngles = new Vector3(0, 0, -now * 20 % 360);

    private static float Wave(float now, float seconds, float phase) => MathF.Sin(now / seconds * MathF.Tau + phase);

    /// <summary>A spark on the water. It lies below the land, and after each glow somewhere else.</summary>
    private sealed class Glint
    {
        private const float c_Life = 1.6f, c_Size = 0.8f;

        private readonly SpriteNode m_Node;
        private float m_Age;

        public Glint(Node scene, int number)
        {
            m_Node = scene.Add(new SpriteNode(Sprites.Get("Particle/spark"), "Glint") { Layer = SortingLayers.Ground, Order = -1, Color = SKColors.Transparent });
            m_Age = -c_Life * number / c_Glints;
        }

        public void Update(SKRect view)
        {
            m_Age += Clock.Delta;
            if (m_Age >= c_Life)
            {
                m_Age -= c_Life;
                var random = Random.Shared;
                m_Node.LocalPosition = new Vector3(view.Left + view.Width * random.NextSingle(), view.Top + view.Height * random.NextSingle(), 0);
            }
            float glow = m_Age <= 0 ? 0 : MathF.Sin(m_Age / c_Life * MathF.PI);
            m_Node.LocalScale = new Vector3(c_Size * glow, c_Size * glow, 1);
            m_Node.Color = SKColors.White.Fade(glow);
        }
    }
}
