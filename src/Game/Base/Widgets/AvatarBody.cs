namespace Vantry.Game;

/// <summary>The figures of players. They are built like elves, without wings, and have a bone for each piece of clothes.</summary>
public static class AvatarBody
{
    public const string IdleToClap = "IdleToClap";
    public const string Clap = "Clap";
    public const string Disappoint = "Disappoint";

    private const string c_Base = "Cloth/Base";

    // Animations that elves don't have.
    private static readonly FigureAnimation[] s_Moods =
    [
        new(
            IdleToClap,
            0.4f,
            "happy",
            new Keyframes("root.y", 0, 0, 0.5f, -16, 1, 0),
            new Keyframes("armF", 0, 12, 1, 118),
            new Keyframes("armB", 0, -64, 1, -112)
        ),
        new(
            Clap,
            0.5f,
            "happy",
            new Hops("root.y", 5),
            new Swing("head", 0, 4, 0.2f),
            new Swing("armF", 118, 14),
            new Swing("armB", -112, -14)
        ),
        new(
            Disappoint,
            2.4f,
            "asleep",
            new Swing("body", 8, 2),
            new Swing("head", 14, 3, 0.1f),
            new Swing("armF", 3, 2),
            new Swing("armB", -3, 2)
        ),
    ];

    public static readonly FigureData Data = new(
        [
            .. ElfBody.Data.Bones.SelectMany(static bone =>
                (Bone[])(
                    bone.Name switch
                    {
                        "armB" => [On("tool", bone), bone, On("handB", bone)],
                        "armF" => [bone, On("handF", bone)],
                        "legB" => [bone, On("shoeB", bone)],
                        "legF" => [bone, On("shoeF", bone)],
                        // Last, because the face changes during animations.
                        "head" => [On("skull", bone), On("fringe", bone), On("hat", bone), bone],
                        _ => [bone],
                    }
                )
            ),
        ],
        [
            .. ElfBody.Data.Animations.Select(static move =>
                move.Name != ElfBody.Idle
                    ? move
                    : move with
                    {
                        // One arm is raised, to show what the figure is holding.
                        Curves = [.. move.Curves.Where(static curve => curve.Target != "armB"), new Swing("armB", -64, 4)],
                    }
            ),
            .. s_Moods,
        ]
    );

    /// <param name="parts">The ids of the clothes. Unknown ones are ignored.</param>
    public static Figure Create(IEnumerable<int> parts, bool isBaseIncluded = true)
    {
        var figure = new Figure(Data, SkinOf(parts, isBaseIncluded));
        figure.SetAnimation(ElfBody.Idle, loops: true, 0);
        return figure;
    }

    /// <summary>Later clothes cover earlier ones.</summary>
    public static FigureSkin SkinOf(IEnumerable<int> parts, bool isBaseIncluded = true)
    {
        var rows = GameEntry.ConfigTable.Tables.DTClothItem;
        return new FigureSkin(
            Data,
            [
                .. isBaseIncluded ? (string[])[c_Base] : [],
                .. parts.Select(rows.GetOrDefault).OfType<DRClothItem>().Select(static row => $"Cloth/{row.Prefab}"),
            ]
        );
    }

    /// <summary>The ids of the clothes in a suit.</summary>
    public static IReadOnlyCollection<int> PartsOf(int suit) =>
        ConfigDataManager.Instance.RoleDressConfigDic.GetValueOrDefault(suit, []).Values;

    private static Bone On(string name, Bone bone) => new(name, bone.Name, 0, 0);
}
