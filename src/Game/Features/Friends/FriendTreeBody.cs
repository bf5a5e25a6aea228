namespace Vantry.Game;

/// <summary>The tree of friends in its tub. Its four looks are skins, so that only the one in sight is read.</summary>
public static class FriendTreeBody
{
    public const string Entrance = "Entrance/FriendTree";

    // What it covers on the map, ropes and all.
    private static readonly SKRect s_Reach = new(-140, -330, 140, 80);

    private const string c_Folder = "FriendTree";
    private const int c_Looks = 4;
    private const float c_OnMap = 0.33f;

    private static readonly FigureData s_Large = Build(1), s_Small = Build(c_OnMap);

    // It swings in from above, tips over and is gone.
    private static readonly FigureData s_Can = new([new("can", "", 0, -120)], new FigureAnimation("Pour", 2.2f, "",
        new Keys("can.y", 0, -90, 0.16f, 0, 0.8f, 0, 1, -110),
        new Keys("can", 0, -24, 0.16f, 0, 0.32f, 44, 0.42f, 38, 0.52f, 45, 0.62f, 39, 0.78f, 44, 0.92f, -12),
        new Keys("can.width", 0, -1, 0.12f, 0.08f, 0.18f, 0, 0.88f, 0, 1, -1), new Keys("can.height", 0, -1, 0.12f, 0.08f, 0.18f, 0, 0.88f, 0, 1, -1)));

    /// <summary>The way to it, on the map.</summary>
    public static Node CreateEntrance()
    {
        var tree = Create(s_Small, 1);
        var entrance = EntranceBody.Stand(tree, s_Reach, s_Reach);
        entrance.Attach(new EntranceFriendTreeListener(tree));
        return entrance;
    }

    /// <summary>Shows another look.</summary>
    public static void Wear(Figure figure, int look)
    {
        figure.Skin = SkinOf(figure.Data, look);
        figure.SetAnimation($"Idle{look}", true, 0);
    }

    /// <summary>In a form, with the foot of its trunk in the middle of the lower edge.</summary>
    /// <param name="look">From 1 to 4, as the row of its level says.</param>
    public static FigureView CreateView(int look = 1, float height = 860) => new(Create(s_Large, look), height * 0.86f, height) { FigureHeight = 860 };

    /// <summary>A can that waters it when its "Pour" is played; the water itself is the effect "FriendTree/WaterEff".</summary>
    public static FigureView CreateCan() => new(Figure.OfThing(s_Can, c_Folder), 280, 280) { FigureHeight = 280 };

    private static Figure Create(FigureData data, int look)
    {
        var figure = Figure.OfThing(data);
        Wear(figure, look);
        return figure;
    }

    private static FigureSkin SkinOf(FigureData data, int look)
    {
        string folder = data == s_Small ? Entrance : c_Folder;
        return new FigureSkin(data, folder, $"{folder}/{look}");
    }

    private static FigureData Build(float size) => new(
        [
            new("ropeL", "", -322 * size, 4 * size), new("ropeR", "", 322 * size, 4 * size), new("base", "", 0, 0), new("swing", "", 164 * size, -300 * size),
            new("trunk", "", 0, 0), new("crown", "", 0, -325 * size)
        ],
        // The older, the calmer.
        [.. Enumerable.Range(1, c_Looks).Select(static look => new FigureAnimation($"Idle{look}", 4 + look, "", new Swing("crown", 0, 1.9f - look * 0.35f),
            new Swing("crown.width", 0, 0.008f, 0.2f), new Swing("crown.height", 0, 0.012f, 0.7f), new Swing("swing", 0, 8 - look, 0.1f)))]);
}
