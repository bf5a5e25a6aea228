namespace Vantry.Game;

/// <summary>
/// The figures of packs and draws, by the names of their effects: a scroll, clouds, a stamp, baskets on a line, a piggy bank.
/// </summary>
public static class PackFigures
{
    public const string PiggyBank = "PiggyBank";

    private static readonly FigureData s_Scroll = new(
        [new("light", "", 0, -340), new("paper", "top", 0, 0), new("bottom", "top", 0, 600), new("top", "", 0, -690)],
        new FigureAnimation(
            "Idle",
            1.2f,
            "",
            new Keyframes("top.y", 0, -500, 0.24f, 26, 0.34f, 0),
            new Keyframes("paper.height", 0.3f, -1, 0.72f, 0.03f, 0.82f, 0),
            new Keyframes("bottom.y", 0.3f, -590, 0.72f, 20, 0.82f, 0),
            new Keyframes("light.width", 0.4f, -1, 0.95f, 0),
            new Keyframes("light.height", 0.4f, -1, 0.95f, 0)
        )
    );
    private static readonly FigureData s_Clouds = new(
        [new("light", "", 0, -170), new("back", "", 0, -120), new("left", "", -190, -70), new("right", "", 190, -64)],
        new(
            "Appear",
            0.6f,
            "",
            new Keyframes("light.width", 0, -1, 1, 0),
            new Keyframes("light.height", 0, -1, 1, 0),
            new Keyframes("back.width", 0, -0.6f, 0.7f, 0.06f, 1, 0),
            new Keyframes("back.height", 0, -0.6f, 0.7f, 0.06f, 1, 0),
            new Keyframes("left.x", 0, 170, 0.8f, -10, 1, 0),
            new Keyframes("right.x", 0, -170, 0.8f, 10, 1, 0)
        ),
        new(
            "Idle",
            6,
            "",
            new Swing("back.y", 0, 5),
            new Swing("left.x", 0, 9),
            new Swing("right.x", 0, -9, 0.2f),
            new Swing("light.width", 0, 0.06f),
            new Swing("light.height", 0, 0.06f)
        )
    );
    private static readonly FigureData s_Board = new(
        [new("ropes", "", 0, -60), new("one", "ropes", 0, 0), new("two", "ropes", 0, 0)],
        [.. Planks("", "two"), .. Planks("2", "one")]
    );
    private static readonly FigureData s_Stamp = new(
        [new("mark", "", 0, -100), new("stamp", "", 0, -60)],
        new("Idle2", 1.6f, "", new Swing("mark.width", -1), new Swing("stamp.y", -46, 9), new Swing("stamp", -6, 2)),
        new(
            "Effect",
            1.5f,
            "",
            new Keyframes("stamp.y", 0, -46, 0.18f, -90, 0.3f, 0, 0.42f, 0, 0.66f, -260),
            new Keyframes("stamp", 0, -6, 0.3f, 0),
            new Keyframes("stamp.height", 0.28f, 0, 0.32f, -0.14f, 0.4f, 0),
            new Keyframes("stamp.width", 0.58f, 0, 0.68f, -1),
            new Keyframes("mark.width", 0.29f, -1, 0.3f, 0)
        ),
        new("Idle1", 2, "", new Swing("stamp.width", -1), new Swing("mark", 0, 1))
    );
    private static readonly FigureData s_Baskets = new(
        [
            // The strings that hold the line are just outside a narrow window.
            new("string1", "line", -339, -24),
            new("string2", "line", 339, -24),
            new("line", "", 0, -236),
            .. Enumerable
                .Range(1, 3)
                .SelectMany(static day =>
                    (Bone[])
                        [
                            new($"light{day}", $"basket{day}", 0, 70),
                            new($"gift{day}", $"basket{day}", 0, 104),
                            new($"basket{day}", "line", (day - 2) * 205, day == 2 ? 10 : -3),
                            new($"cloth{day}", $"basket{day}", 0, 96),
                        ]
                ),
        ],
        [.. Enumerable.Range(0, 7).SelectMany(Days)]
    );
    private static readonly FigureData s_Book = new(
        [new("book", "", 0, -50), new("far", "", 0, -92), new("left", "", -196, -64), new("right", "", 196, -64), new("near", "", 0, -34)],
        StandUp("Effect"),
        StandUp("Appear"),
        new("Idle", 4, "", new Swing("left", 0, 2), new Swing("right", 0, 2, 0.3f), new Swing("far.height", 0, 0.008f))
    );
    private static readonly FigureData s_Pig = new(
        [
            new("root", "", 0, 0),
            new("light", "root", 0, -130),
            new("tail", "root", 146, -132),
            new("legs", "root", 0, -8),
            new("coin", "root", 20, -232),
            new("body", "root", 0, -8),
            new("earL", "body", -112, -188),
            new("earR", "body", -40, -206),
        ],
        new(
            "Idle",
            3,
            "",
            new Swing("tail", 0, 6),
            new Swing("light.width", -0.3f, 0.04f),
            new Swing("light.height", -0.3f, 0.04f),
            new Keyframes("coin.y", 0.1f, -96, 0.2f, -80, 0.36f, 50),
            new Keyframes("coin.width", 0, -1, 0.1f, 0, 0.36f, 0, 0.37f, -1),
            new Keyframes("coin.height", 0, -1, 0.1f, 0),
            new Keyframes("body.height", 0.34f, 0, 0.4f, -0.03f, 0.5f, 0.012f, 0.6f, 0),
            new Keyframes("earL", 0.34f, 0, 0.4f, -12, 0.5f, 4, 0.6f, 0),
            new Keyframes("earR", 0.34f, 0, 0.4f, 12, 0.5f, -4, 0.6f, 0)
        ),
        new(
            "Full",
            1,
            "",
            new Hops("root.y", 16),
            new Swing("root", 0, 3),
            new Swing("tail", 0, 18),
            new Swing("earL", -4, 8),
            new Swing("earR", 4, 8, 0.5f),
            new Swing("coin.width", -1),
            new Swing("light.width", 0, 0.08f),
            new Swing("light.height", 0, 0.08f)
        )
    );

    // The data of each figure, its height in pixels, and its skins.
    private static readonly Dictionary<string, (FigureData Data, float Height, string[] Skins)> s_Figures = new()
    {
        ["Gacha/ResultSingleEff"] = (s_Scroll, 820, ["Gacha/Scroll"]),
        ["Trigger/LandparcelAppear"] = (s_Clouds, 380, ["Trigger/Land"]),
        ["Trigger/LandparcelAppearFrame"] = (s_Board, 300, ["Trigger/Plank"]),
        ["MonthCard/UIMonthCardGetEff"] = (s_Stamp, 320, ["MonthCard/Stamp"]),
        ["MockFirstRechargePack/MockFirstRechargePack"] = (s_Baskets, 330, ["FirstPack"]),
        ["TimeLimitPack/Garden"] = (s_Book, 430, ["Offer", "Offer/Garden"]),
        ["TimeLimitPack/Clouds"] = (s_Book, 430, ["Offer", "Offer/Clouds"]),
        ["TimeLimitPack/Night"] = (s_Book, 430, ["Offer", "Offer/Night"]),
        ["TimeLimitPack/Closet"] = (s_Book, 430, ["Offer", "Offer/Closet"]),
        ["TimeLimitPack/Endless"] = (s_Book, 430, ["Offer", "Offer/Endless"]),
        [PiggyBank] = (s_Pig, 330, [PiggyBank]),
    };

    public static IEnumerable<string> All => s_Figures.Keys;

    public static FigureView Create(string effect)
    {
        var (data, height, skins) = s_Figures[effect];
        return new FigureView(Figure.OfThing(data, skins)) { FigureHeight = height };
    }

    private static IEnumerable<FigureAnimation> Planks(string kind, string hidden) =>
        [
            new(
                "Appear" + kind,
                0.8f,
                "",
                new Swing(hidden + ".width", -1),
                new Keyframes("ropes.y", 0, -320, 0.5f, 14, 0.7f, -5, 0.85f, 0),
                new Keyframes("ropes", 0.4f, 0, 0.6f, 3, 0.8f, -2, 1, 0)
            ),
            new("Idle" + kind, 4, "", new Swing(hidden + ".width", -1), new Swing("ropes", 0, 1.4f)),
        ];

    // 1 to 3: the basket of that day is open; 4: the first two are, 5: the last two, 6: all.
    private static IEnumerable<FigureAnimation> Days(int kind)
    {
        string number = kind == 0 ? "" : $"{kind}";
        int[] open = kind switch
        {
            0 => [],
            4 => [1, 2],
            5 => [2, 3],
            6 => [1, 2, 3],
            _ => [kind],
        };
        IEnumerable<Curve> Contents(int day, bool isIdle)
        {
            if (!open.Contains(day))
            {
                return [new Swing($"light{day}.width", -1), new Swing($"gift{day}.width", -1)];
            }

            return isIdle
                ?
                [
                    new Swing($"gift{day}.y", 4, 5, day * 0.2f),
                    new Swing($"light{day}.height", 0, 0.08f),
                    new Swing($"cloth{day}.y", 20),
                    new Swing($"cloth{day}.height", -0.4f),
                ]
                :
                [
                    new Keyframes($"gift{day}.y", 0.6f, 90, 0.85f, -16, 1, 4),
                    new Keyframes($"light{day}.width", 0.6f, -1, 1, 0),
                    new Keyframes($"cloth{day}.y", 0.6f, 0, 0.8f, 20),
                    new Keyframes($"cloth{day}.height", 0.6f, 0, 0.8f, -0.4f),
                ];
        }

        int[] days = [1, 2, 3];
        yield return new FigureAnimation(
            "appear" + number,
            1.2f,
            "",
            [
                .. days.SelectMany(day =>
                    (Curve[])
                        [
                            new Keyframes($"basket{day}.y", day * 0.08f, -420, 0.3f + day * 0.08f, 16, 0.4f + day * 0.08f, 0),
                            .. Contents(day, isIdle: false),
                        ]
                ),
            ]
        );
        yield return new FigureAnimation(
            "Idle" + number,
            3.2f,
            "",
            [.. days.SelectMany(day => (Curve[])[new Swing($"basket{day}", 0, 2.4f, day * 0.17f), .. Contents(day, isIdle: true)])]
        );
    }

    private static FigureAnimation StandUp(string name) =>
        new(
            name,
            1,
            "",
            new Keyframes("book.width", 0, -0.9f, 0.2f, 0.04f, 0.3f, 0),
            new Keyframes("far.height", 0.1f, -1, 0.45f, 0.08f, 0.6f, 0),
            new Keyframes("left.height", 0.3f, -1, 0.6f, 0.12f, 0.75f, 0),
            new Keyframes("right.height", 0.4f, -1, 0.7f, 0.12f, 0.85f, 0),
            new Keyframes("near.height", 0.5f, -1, 0.8f, 0.2f, 0.95f, 0)
        );
}
