namespace Vantry.Game;

/// <summary>The bones and animations of all elves. Their looks come from their skins.</summary>
public static class ElfBody
{
    public const string Idle = "Idle";
    public const string Walk = "Walk";
    public const string Gather = "Gather";
    public const string Cute = "Cute";
    public const string Sleep = "Sleep";
    public const string Interact = "Interact";
    public const string InteractLoop = "Interact_Loop";
    public const string Appear = "Appear";
    public const string Disappear = "Disappear";
    public const string ClothChange = "ClothChange";
    public const string Worship = "Worship";
    public const string Fly = "Fly";
    public const string Hover = "Hover";
    public const string Carry = "Carry";
    public const string Held = "Held";

    private static readonly Keyframes s_Flutter = new(
        "wings.width",
        0,
        0,
        0.125f,
        -0.6f,
        0.25f,
        0,
        0.375f,
        -0.6f,
        0.5f,
        0,
        0.625f,
        -0.6f,
        0.75f,
        0,
        0.875f,
        -0.6f,
        1,
        0
    );

    public static readonly FigureData Data = new(
        [
            new("pillow", "", 0, 0),
            new("root", "", 0, 0),
            new("body", "root", 0, -36),
            new("wings", "body", -2, -32),
            new("hair", "head", 0, 0),
            new("armB", "body", 17, -36),
            new("legB", "root", 9, -38),
            new("legF", "root", -9, -38),
            new("torso", "body", 0, 0),
            new("head", "body", 0, -42),
            new("mark", "head", 0, 0),
            new("armF", "body", -18, -36),
            new("blanket", "", 0, 0),
            new("dream", "", 0, 0),
        ],
        new(
            Idle,
            2,
            "awake",
            new Hops("root.y", 1.5f),
            new Swing("head", 0, 3, 0.1f),
            new Swing("hair", 0, 4, 0.2f),
            new Swing("armF", 12, 5),
            new Swing("armB", -12, -5),
            new Swing("wings", 0, 5)
        )
        {
            Blink = ("head", "asleep", 0.94f),
        },
        new(
            Walk,
            0.7f,
            "awake",
            new Hops("root.y", 6),
            new Swing("body", 5, 2),
            new Swing("head", -3, 3, 0.25f),
            new Swing("hair", 0, 5, 0.4f),
            new Swing("armF", 0, 38),
            new Swing("armB", 0, -38),
            new Swing("legF", 0, -32),
            new Swing("legB", 0, 32)
        )
        {
            Blink = ("head", "asleep", 0.9f),
        },
        new(
            Gather,
            0.6f,
            "awake",
            new Hops("root.y", 2),
            new Swing("body", 7, 5, 0.1f),
            new Swing("head", 2, 4, 0.3f),
            new Swing("armB", -88, 44),
            new Swing("armF", -42, 12, 0.2f),
            new Swing("legF", 10),
            new Swing("legB", -10)
        ),
        new(
            Cute,
            1.2f,
            "happy",
            new Hops("root.y", 12),
            new Swing("head", 0, 6, 0.2f),
            new Swing("armF", 118, 14),
            new Swing("armB", -118, -14),
            new Swing("legF", 12, 8),
            new Swing("legB", -12, -8),
            new Swing("wings", 0, 12)
        ),
        new(
            Sleep,
            3,
            "asleep",
            new Swing("root", -80),
            new Swing("root.x", 75),
            new Swing("body", 0, 1.5f),
            new Swing("head", 6, 2),
            new Swing("armF", 24, 2),
            new Swing("armB", -20),
            new Swing("legF", 4),
            new Swing("legB", -6),
            new Swing("dream.y", 0, 5)
        ),
        // The elf bends down, pats something, and looks up again.
        new(
            Interact,
            1.2f,
            "happy",
            new Keyframes("body", 0, 0, 0.25f, 24, 0.75f, 24, 1, 0),
            new Keyframes("head", 0, 0, 0.25f, 8, 0.75f, 4, 1, 0),
            new Keyframes("armF", 0, 12, 0.25f, -95, 0.4f, -70, 0.55f, -95, 0.7f, -70, 1, 12),
            new Keyframes("armB", 0, -12, 0.25f, -80, 0.75f, -80, 1, -12),
            new Keyframes("legB", 0, 0, 0.25f, -14, 0.75f, -14, 1, 0)
        ),
        new(
            InteractLoop,
            0.8f,
            "happy",
            new Hops("root.y", 3),
            new Swing("body", 12, 5, 0.1f),
            new Swing("head", 0, 5, 0.3f),
            new Swing("armF", -78, 26),
            new Swing("armB", -78, 26, 0.5f),
            new Swing("legF", 8),
            new Swing("legB", -10)
        ),
        new(
            Appear,
            0.6f,
            "happy",
            new Keyframes("root.width", 0, -1, 0.5f, 0.15f, 0.75f, -0.06f, 1, 0),
            new Keyframes("root.height", 0, -1, 0.5f, 0.2f, 0.75f, -0.08f, 1, 0),
            new Keyframes("root.y", 0, 0, 0.4f, -40, 0.8f, 0),
            new Keyframes("armF", 0, 120, 0.6f, 120, 1, 12),
            new Keyframes("armB", 0, -120, 0.6f, -120, 1, -12)
        ),
        new(
            Disappear,
            0.45f,
            "happy",
            new Keyframes("root.width", 0, 0, 0.3f, 0.12f, 1, -1),
            new Keyframes("root.height", 0, 0, 0.3f, -0.12f, 0.6f, 0.2f, 1, -1),
            new Keyframes("root.y", 0.3f, 0, 1, -60)
        ),
        // The elf turns around once: its picture becomes narrower until it is mirrored, and then wider again.
        new(
            ClothChange,
            0.9f,
            "happy",
            new Keyframes("root.width", 0, 0, 0.25f, -1, 0.5f, -2, 0.75f, -1, 1, 0),
            new Keyframes("root.y", 0, 0, 0.5f, -34, 1, 0),
            new Keyframes("armF", 0, 12, 0.4f, 70, 1, 12),
            new Keyframes("armB", 0, -12, 0.4f, -70, 1, -12)
        ),
        new(
            Worship,
            2,
            "happy",
            new Keyframes("body", 0, 0, 0.3f, -6, 0.5f, 34, 0.75f, 34, 1, 0),
            new Keyframes("head", 0, 0, 0.5f, 16, 0.75f, 16, 1, 0),
            new Keyframes("armF", 0, 12, 0.3f, -150, 0.5f, -70, 0.75f, -70, 1, 12),
            new Keyframes("armB", 0, -12, 0.3f, -150, 0.5f, -70, 0.75f, -70, 1, -12)
        ),
        new(
            Fly,
            0.8f,
            "awake",
            new Swing("root.y", -18, 4),
            new Swing("body", 12, 2),
            new Swing("head", -7, 2, 0.25f),
            new Swing("hair", 8, 5, 0.4f),
            new Swing("armF", 34, 8),
            new Swing("armB", -34, -8),
            new Swing("legF", 24, 8),
            new Swing("legB", 16, -8),
            s_Flutter
        )
        {
            Blink = ("head", "asleep", 0.9f),
        },
        new(
            Hover,
            1.2f,
            "awake",
            new Swing("root.y", -16, 4),
            new Swing("head", 0, 3, 0.1f),
            new Swing("hair", 0, 4, 0.2f),
            new Swing("armF", 30, 6),
            new Swing("armB", -30, -6),
            new Swing("legF", 8, 6),
            new Swing("legB", -4, -6),
            s_Flutter
        )
        {
            Blink = ("head", "asleep", 0.94f),
        },
        // These two are played over others: the elf holds something up, or hangs in the air and kicks.
        new(Carry, 0.7f, "awake", new Swing("armF", 160, 4), new Swing("armB", -160, -4)),
        new(
            Held,
            0.8f,
            "awake",
            new Hops("root.y", 4),
            new Swing("body.y", -16),
            new Swing("legF", 4, 26),
            new Swing("legB", -4, -26),
            new Swing("armF", 70, 16),
            new Swing("armB", -70, 16)
        )
    );

    /// <summary>Creates an elf by the name of its pictures, such as "1005", or "1005-3" with the wings and flowers of the third level.</summary>
    public static Figure Create(string species)
    {
        var figure = new Figure(Data, SkinOf(Data, species, "Bed"));
        figure.SetAnimation(Idle, loops: true, 0);
        return figure;
    }

    /// <summary>The looks of an elf on bones like those of all elves, and what one of these bones has besides.</summary>
    public static FigureSkin SkinOf(FigureData data, string species, string besides)
    {
        string[] names = species.Split('-');
        return new FigureSkin(data, $"Elf/{names[0]}", $"ElfLevel/{names[^1]}", besides);
    }
}
