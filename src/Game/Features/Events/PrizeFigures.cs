/*
 * Describes jointed figures as data and builds them with a factory method for each. A FigureData
 * lists parts, each with a name, a parent and an offset from that parent, followed by named
 * animations with a length in seconds. The key times of Keyframes are fractions of that length. A
 * plain part name turns the part, while y, width and height move or stretch it, with -1 for width
 * or height shrinking it to nothing. Each factory method pairs one such description with the
 * folder of its pictures.
 */
namespace Vantry.Game;

/// <summary>Animated figures for rewards: the bags of the first week, a covered dish, a bun steamer and a lottery drum.</summary>
public static class PrizeFigures
{
    /// <summary>
    /// Callers have to pick a name that the figure has. Day and Bun put a number after Idle and
    /// Effect, as in Idle1, so the plain Idle names no animation there.
    /// </summary>
    public const string Idle = "Idle";
    public const string Click = "Click";
    public const string Empty = "Empty";
    public const string Spin = "Spin";
    public const string Effect = "Effect";
    /// <summary>
    /// The day bag has a single Exit for its three states, which lifts bag and pegs by 420 with the
    /// light hidden.
    /// </summary>
    public const string Exit = "Exit";

    // The numbers of the animations: 1 for a day that can be taken, 2 for a later one, 3 for one that was taken.
    private static readonly FigureData s_Day = new(
        [new("light", "", 0, -104), new("bag", "", 0, -206), new("pegs", "", 0, -210)],
        [
            .. Enumerable.Range(1, 3).SelectMany(Day),
            new(
                Exit,
                0.3f,
                "",
                new Keyframes("bag.y", 0, 0, 1, -420),
                new Keyframes("pegs.y", 0, 0, 1, -420),
                new Swing("light.width", -1)
            ),
        ]
    );

    // The cover rattles until the dish is opened.
    private static readonly FigureData s_Dish = new(
        [
            new("shadow", "", 0, 2),
            new("plate", "", 0, -12),
            new("crumbs", "plate", 0, -4),
            new("light", "plate", 0, -58),
            new("cover", "plate", 0, -4),
        ],
        new(
            Idle,
            2.4f,
            "",
            new Swing("crumbs.width", -1),
            new Swing("light.width", -1),
            new Keyframes("cover.y", 0.5f, 0, 0.57f, -15, 0.64f, 0, 0.7f, -7, 0.76f, 0),
            new Keyframes("cover", 0.5f, 0, 0.57f, -6, 0.64f, 4, 0.7f, -2, 0.76f, 0)
        ),
        new(
            Click,
            0.9f,
            "",
            new Swing("crumbs.width", -1),
            new Keyframes("cover.y", 0, 0, 0.14f, 5, 0.5f, -190, 1, -420),
            new Keyframes("cover", 0.1f, 0, 1, 64),
            new Keyframes("light.width", 0.1f, -1, 0.45f, 0.5f, 0.8f, 0, 1, -1),
            new Keyframes("light.height", 0.1f, -1, 0.45f, 0.5f, 0.8f, 0, 1, -1)
        ),
        new(Empty, 4, "", new Swing("cover.width", -1), new Swing("light.width", -1))
    );

    /// <summary>
    /// The baskets are nested, low holding middle and middle holding high, so each offset counts
    /// from the basket below: the lid rests at -16 - 62 - 60 - 128 = -266. A basket that falls in
    /// Effect carries those above it, and their own falls end later, at 0.3, 0.46 and 0.62. The
    /// moving parts end Effect at 0, where Idle takes over. In Idle each puff of steam has shrunk
    /// to no width before the loop starts again, which hides its jump from -40 back to 30.
    /// </summary>
    private static readonly FigureData s_Buns = new(
        [
            new("shadow", "", 0, 0),
            new("light", "", 0, -250),
            new("low", "", 0, -16),
            new("middle", "low", 0, -62),
            new("high", "middle", 0, -60),
            new("steam1", "high", -54, -128),
            new("steam2", "high", 60, -120),
            new("buns", "high", 0, -52),
            new("lid", "high", 0, -128),
        ],
        new(
            Effect,
            0.65f,
            "",
            new Keyframes("low.y", 0, -700, 0.3f, 0, 0.38f, -10, 0.46f, 0),
            new Keyframes("middle.y", 0.1f, -500, 0.46f, 0, 0.54f, -12, 0.62f, 0),
            new Keyframes("high.y", 0.2f, -500, 0.62f, 0, 0.7f, -14, 0.78f, 0),
            new Keyframes("buns.height", 0.62f, -1, 0.8f, 0.16f, 0.9f, 0),
            new Keyframes("lid.y", 0.3f, -500, 0.86f, 40, 0.94f, -16, 1, 0),
            new Swing("light.width", -1),
            new Swing("steam1.width", -1),
            new Swing("steam2.width", -1)
        ),
        new(
            Idle,
            3.2f,
            "",
            new Keyframes("lid.y", 0, 0, 0.3f, 0, 0.36f, -26, 0.44f, 0, 0.5f, -12, 0.56f, 0),
            new Keyframes("lid", 0.3f, 0, 0.36f, -5, 0.44f, 3, 0.5f, -2, 0.56f, 0),
            new Keyframes("steam1.height", 0.1f, -1, 0.4f, 0, 0.7f, 0.3f, 0.8f, 0.3f),
            new Keyframes("steam1.width", 0.5f, 0, 0.85f, -1),
            new Keyframes("steam1.y", 0.1f, 30, 0.85f, -40),
            new Keyframes("steam2.height", 0.3f, -1, 0.6f, 0, 0.9f, 0.3f),
            new Keyframes("steam2.width", 0.6f, 0, 1, -1),
            new Keyframes("steam2.y", 0.3f, 30, 1, -40),
            new Swing("buns.height", 0, 0.02f),
            new Swing("light.width", 0, 0.05f),
            new Swing("light.height", 0, 0.05f)
        )
    );

    // A bun for each day. The numbers of the animations: 1 for one that is ready, 2 for a later one.
    private static readonly FigureData s_Bun = new(
        [new("light", "", 0, -74), new("tray", "", 0, -8), new("bun", "tray", 0, -24), new("lid", "tray", 0, -36)],
        new(
            "Effect1",
            0.65f,
            "",
            [
                .. Landing,
                new Keyframes("lid.y", 0.5f, 0, 0.8f, -74, 1, -62),
                new Keyframes("lid", 0.5f, 0, 1, 14),
                new Keyframes("bun.height", 0.5f, -0.5f, 0.8f, 0.14f, 1, 0),
                new Keyframes("light.width", 0.5f, -1, 1, 0),
            ]
        ),
        new(
            "Idle1",
            2,
            "",
            new Swing("lid.y", -62, 6),
            new Swing("lid", 14, 3),
            new Swing("bun.height", 0, 0.04f),
            new Swing("light.width", 0, 0.08f),
            new Swing("light.height", 0, 0.08f)
        ),
        new("Effect2", 0.65f, "", [.. Landing, new Swing("bun.width", -1), new Swing("light.width", -1)]),
        new("Idle2", 3, "", new Swing("bun.width", -1), new Swing("light.width", -1), new Keyframes("lid.y", 0.6f, 0, 0.66f, -6, 0.72f, 0))
    );

    /// <summary>
    /// The crank rests at 24 degrees, so Spin takes it from 24 to 384, a full turn like the
    /// wheel's, and both end in the pose around which Idle swings. The gleam has the wheel's
    /// position but isn't its child, so it stays still while the wheel turns.
    /// </summary>
    private static readonly FigureData s_Drum = new(
        [new("legs", "", 0, 0), new("wheel", "", 0, -226), new("gleam", "", 0, -226), new("crank", "", 0, -226), new("step", "", 0, 0)],
        new(Idle, 5, "", new Swing("wheel", 0, 5), new Swing("crank", 24, 5)),
        new(Spin, 1.3f, "", new Keyframes("wheel", 0, 0, 1, 360), new Keyframes("crank", 0, 24, 1, 384))
    );

    /// <summary>
    /// The tray falls by 300 until 0.34, hops up by 12 and rests from 0.52 on. This is a property
    /// and not a field because static fields are initialised in the order of the text: a field here
    /// would still be null when s_Bun, above, spreads it.
    /// </summary>
    private static Curve[] Landing => [new Keyframes("tray.y", 0, -300, 0.34f, 0, 0.44f, -12, 0.52f, 0)];

    /// <summary>
    /// The bag of a day of the first week, in one of four colours from 0. It is 240 high with its pegs, and has room for a gift 124 wide.
    /// </summary>
    public static Figure SignInDay(int color) => Figure.OfThing(s_Day, "SignIn/Day", $"SignIn/Day/{color % 4 + 1}");

    /// <summary>
    /// Idle hides the crumbs and the light. Click throws the cover up to -420 and lets the light
    /// flare and fade, and Empty leaves the plate with its crumbs, without cover or light.
    /// </summary>
    public static Figure Dish() => Figure.OfThing(s_Dish, "Event/Dish");

    public static Figure Drum() => Figure.OfThing(s_Drum, "Event/Drum");

    /// <summary>The steamer of the first-purchase pack.</summary>
    public static Figure Buns() => Figure.OfThing(s_Buns, "FirstPack/Buns");

    /// <summary>
    /// Effect1 ends with the lid at -62 and turned by 14, the values around which Idle1 swings, so
    /// one can follow the other without a jump. Effect2 and Idle2 keep the bun and the light at no
    /// width under a closed lid.
    /// </summary>
    public static Figure Bun() => Figure.OfThing(s_Bun, "FirstPack/Bun");

    /// <summary>
    /// Gives two animations for a state from 1 to 3, so s_Day has six of these and Exit.
    /// </summary>
    private static IEnumerable<FigureAnimation> Day(int state)
    {
        // Only state 1 has a light that pulses. The others hold its width at -1, which hides it.
        Curve[] light =
            state == 1 ? [new Swing("light.width", 0, 0.08f), new Swing("light.height", 0, 0.08f)] : [new Swing("light.width", -1)];
        // A bag that was taken is flat.
        Curve[] bag = state == 3 ? [new Swing("bag.height", -0.06f), new Swing("bag.width", -0.05f)] : [];
        // The light and bag curves go into both animations, so the look of a state doesn't change
        // when Effect gives way to Idle. Bag and pegs fall together, but the bag sinks to 14 and
        // the pegs only to 8, so the bag seems to pull at them. Both rest from 0.85 on, after
        // about 0.6 seconds.
        yield return new FigureAnimation(
            $"Effect{state}",
            0.7f,
            "",
            [
                .. light,
                .. bag,
                new Keyframes("bag.y", 0, -500, 0.5f, 14, 0.7f, -6, 0.85f, 0),
                new Keyframes("pegs.y", 0, -500, 0.5f, 8, 0.7f, -3, 0.85f, 0),
            ]
        );
        // A bag that can be taken sways by 1.6, more than twice the 0.7 of the others.
        yield return new FigureAnimation(
            $"Idle{state}",
            3,
            "",
            [.. light, .. bag, new Swing("bag", 0, state == 1 ? 1.6f : 0.7f), new Swing("pegs", 0, 0.5f)]
        );
    }
}
