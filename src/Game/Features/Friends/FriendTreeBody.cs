namespace Vantry.Game;

/// <summary>The figure of the friendship tree in its tub. Its four looks are skins, so that only the visible one is loaded.</summary>
public static class FriendTreeBody
{
    public const string Entrance = "Entrance/FriendTree";

    // The bounds of the tree on the map, including the ropes.
    private static readonly SKRect s_Bounds = new(-140, -330, 140, 80);

    private const string c_Folder = "FriendTree";
    private const int c_Looks = 4;
    private const float c_MapScale = 0.33f;

    private static readonly FigureData s_Large = Build(1);
    private static readonly FigureData s_Small = Build(c_MapScale);

    // The watering can swings in from above, tips over and disappears.
    private static readonly FigureData s_Can = new(
        [new("can", "", 0, -120)],
        new FigureAnimation(
            "Pour",
            2.2f,
            "",
            new Keyframes("can.y", 0, -90, 0.16f, 0, 0.8f, 0, 1, -110),
            new Keyframes("can", 0, -24, 0.16f, 0, 0.32f, 44, 0.42f, 38, 0.52f, 45, 0.62f, 39, 0.78f, 44, 0.92f, -12),
            new Keyframes("can.width", 0, -1, 0.12f, 0.08f, 0.18f, 0, 0.88f, 0, 1, -1),
            new Keyframes("can.height", 0, -1, 0.12f, 0.08f, 0.18f, 0, 0.88f, 0, 1, -1)
        )
    );

    /// <summary>Creates the tree on the map, which leads to its form.</summary>
    public static Node CreateEntrance()
    {
        var tree = Create(s_Small, 1);
        var entrance = EntranceBody.Stand(tree, s_Bounds, s_Bounds);
        entrance.Attach(new EntranceFriendTreeListener(tree));
        return entrance;
    }

    /// <summary>Sets the look of a tree.</summary>
    public static void SetLook(Figure figure, int look)
    {
        figure.Skin = SkinOf(figure.Data, look);
        figure.SetAnimation($"Idle{look}", loops: true, 0);
    }

    /// <summary>Creates the tree for a form. The foot of its trunk is in the middle of the lower edge.</summary>
    /// <param name="look">The look, from 1 to 4, as in the row of the tree's level.</param>
    public static FigureView CreateView(int look = 1, float height = 860) =>
        new(Create(s_Large, look), height * 0.86f, height) { FigureHeight = 860 };

    /// <summary>Creates a watering can with the animation "Pour". The water is the effect "FriendTree/WaterEff".</summary>
    public static FigureView CreateCan() => new(Figure.OfThing(s_Can, c_Folder), 280, 280) { FigureHeight = 280 };

    private static Figure Create(FigureData data, int look)
    {
        var figure = Figure.OfThing(data);
        SetLook(figure, look);
        return figure;
    }

    private static FigureSkin SkinOf(FigureData data, int look)
    {
        string folder = data == s_Small ? Entrance : c_Folder;
        return new FigureSkin(data, folder, $"{folder}/{look}");
    }

    private static FigureData Build(float size) =>
        new(
            [
                new("ropeL", "", -322 * size, 4 * size),
                new("ropeR", "", 322 * size, 4 * size),
                new("base", "", 0, 0),
                new("swing", "", 164 * size, -300 * size),
                new("trunk", "", 0, 0),
                new("crown", "", 0, -325 * size),
            ],
            // Older trees swing less.
            [
                .. Enumerable
                    .Range(1, c_Looks)
                    .Select(static look => new FigureAnimation(
                        $"Idle{look}",
                        4 + look,
                        "",
                        new Swing("crown", 0, 1.9f - look * 0.35f),
                        new Swing("crown.width", 0, 0.008f, 0.2f),
                        new Swing("crown.height", 0, 0.012f, 0.7f),
                        new Swing("swing", 0, 8 - look, 0.1f)
                    )),
            ]
        );
}
