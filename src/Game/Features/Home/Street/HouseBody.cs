/*
 * Builds the nodes of a building from its picture and its HousePlan, and animates them. Create
 * makes the root with its collider and the AnimTarget node that holds the picture; unless it is a
 * ruin, it also attaches a HouseBody, whose OnAttach adds the lights and moving parts. The moving
 * sprites share one clock, m_Time, which runs faster while the building works. SetLevel and
 * SetWorking replace the marks and the pulse, and return at once if their value hasn't changed.
 */
namespace Vantry.Game;

/// <summary>The parts of a building's picture: its walls, the parts that move, and the marks of its level.</summary>
internal sealed class HouseBody : Behaviour
{
    private const string c_RuinSuffix = "/ruin";
    private const float c_WorkingSpeed = 2.5f;
    private const float c_PulseSeconds = 0.45f;
    private static readonly Vector3 s_Stretched = new(0.985f, 1.025f, 1);

    private readonly List<Node> m_Marks = [];
    private readonly string m_House;
    private readonly HousePlan m_Plan;
    /// <summary>
    /// Starts at 0, so SetLevel(0) on a new building returns early, which is harmless because no
    /// marks exist below level 3.
    /// </summary>
    private int m_Level;
    private float m_Time;
    private bool m_IsWorking;

    private HouseBody(string house, HousePlan plan)
    {
        m_House = house;
        m_Plan = plan;
    }

    /// <summary>The top of the roof, relative to the centre of its tiles.</summary>
    public Vector2 Top => m_Plan.Top;

    /// <summary>
    /// Found by name on each use, so the name must stay the same as in Create.
    /// </summary>
    private Node Target => Node.Find("AnimTarget")!;

    /// <summary>Creates a building by its id, or its ruin if the id is followed by "/ruin".</summary>
    public static Node? Create(string name)
    {
        bool isRuin = name.EndsWith(c_RuinSuffix, StringComparison.Ordinal);
        // For "mill/ruin" the plan is that of "mill", but the picture is looked up under the full
        // name. If either is missing, Create returns null before it makes any node.
        string house = isRuin ? name[..^c_RuinSuffix.Length] : name;
        if (HousePlan.Of(house) is not { } plan || Sprites.Find("House/" + name) is not { } picture)
        {
            return null;
        }

        var root = new Node();
        var target = root.Add(new Node("AnimTarget"));
        target.Add(new SpriteNode(picture, "Body"));
        float width = picture.Bounds.Width * WorldRenderer.UnitsPerPixel;
        float height = picture.Bounds.Height * WorldRenderer.UnitsPerPixel;
        // The offset keeps the lower edge of the box at 0.13 of the height below the centre,
        // whatever Touch.Y is. With height 10 and Touch.Y 0.7, the box is 7 high, its middle is at
        // 2.2, and it reaches from -1.3 to 5.7.
        root.Attach(
            new BoxCollider { Size = new Vector2(width, height) * plan.Touch, Offset = new Vector2(0, height * (plan.Touch.Y / 2 - 0.13f)) }
        );
        if (!isRuin)
        {
            target.Add(new Node("Worker") { LocalPosition = new Vector3(plan.Elf, 0) }).Attach(new MountPoint());
            root.Attach(new HouseBody(house, plan));
        }

        return root;
    }

    public void SetLevel(int level)
    {
        if (level == m_Level)
        {
            return;
        }

        m_Level = level;
        // ForEachMark puts every mark due at the level, not just the new ones: level 7 gives two
        // flags and two lamps. Marks left from before would therefore be doubled.
        m_Marks.ForEach(static mark => mark.Destroy());
        m_Marks.Clear();
        HouseMarks.ForEachMark(
            m_Plan,
            level,
            (mark, place, order, flips) =>
            {
                var node = Target.Add(
                    new SpriteNode(Sprites.Get($"House/level{mark}"))
                    {
                        Order = order,
                        FlipX = flips,
                        LocalPosition = new Vector3(place, 0),
                    }
                );
                if (mark == HouseMarks.Lamps)
                {
                    node.Attach(new Light { Offset = new Vector2(0, 3.8f), Radius = 4 });
                }

                m_Marks.Add(node);
            }
        );
    }

    /// <summary>Sets whether something is being made. Then the building pulses, and its moving parts turn faster.</summary>
    public void SetWorking(bool isWorking)
    {
        if (isWorking == m_IsWorking)
        {
            return;
        }

        m_IsWorking = isWorking;
        var walls = Target.Find("Body")!;
        // The pulse loops without end and can be stopped at any point of its stretch, so it is
        // ended and the scale reset before the new state applies.
        Motions.EndAll(walls);
        walls.LocalScale = Vector3.One;
        if (isWorking)
        {
            walls.ScaleTo(s_Stretched, c_PulseSeconds).SetEase(Eases.InOutSine).SetLoops(-1, LoopType.Yoyo);
        }
    }

    protected override void OnAttach()
    {
        // The clock is needed only by moving parts, so a building without them registers no
        // callback for it.
        if (m_Plan.Moves.Length > 0)
        {
            // All animations repeat within an hour, so the time can start again at 0 without a jump.
            Node.Scope.EachFrame(() => m_Time = (m_Time + Clock.Delta * (m_IsWorking ? c_WorkingSpeed : 1)) % 3600);
        }

        foreach (var (place, radius) in m_Plan.Lights)
        {
            Node.Attach(new Light { Offset = place, Radius = radius });
        }

        foreach (var (picture, place, motion) in m_Plan.Moves)
        {
            // Smoke is an effect, not a sprite, so it skips the picture lookup and the motion
            // below.
            if (picture == "smokes")
            {
                Effects.Play("House/Smoke", Target, new Vector3(place, 0))?.Layer = SortingLayers.ItemAndElf;
                continue;
            }

            var part = Target.Add(
                new SpriteNode(Sprites.Get($"House/{m_House}/{picture}")) { Order = 2, LocalPosition = new Vector3(place, 0) }
            );
            if (MotionOf(motion) is { } move)
            {
                part.Scope.EachFrame(() =>
                {
                    // A part moves only while a square of 10 by 10 units around it meets the view.
                    // Skipped frames do no harm, because each motion sets its pose from m_Time and
                    // not from the previous pose.
                    if (
                        Camera.Main.View.IntersectsWith(
                            new SKRect(part.Position.X - 5, part.Position.Y - 5, part.Position.X + 5, part.Position.Y + 5)
                        )
                    )
                    {
                        move(part, place, m_Time);
                    }
                });
            }
        }
    }

    /// <summary>
    /// The motions repeat after 12, 3, 6 and 0.3 seconds, which all divide 3600. A new motion must
    /// do so too, or it jumps when m_Time wraps. An unknown or empty name gives null, and the part
    /// stays still.
    /// </summary>
    private static Action<SpriteNode, Vector2, float>? MotionOf(string name) =>
        name switch
        {
            "turns" => static (part, _, now) => part.LocalEulerAngles = new Vector3(0, 0, -now * 30 % 360),
            "swings" => static (part, _, now) => part.LocalEulerAngles = new Vector3(0, 0, 6 * MathF.Sin(now / 3 * MathF.Tau)),
            "lifts" => static (part, place, now) =>
                part.LocalPosition = new Vector3(place.X, place.Y + 1 + MathF.Sin(now / 6 * MathF.Tau), 0),
            "flickers" => static (part, _, now) => part.LocalScale = new Vector3(1, 1 + 0.1f * MathF.Sin(now / 0.3f * MathF.Tau), 1),
            _ => null,
        };
}
