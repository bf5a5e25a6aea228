namespace Vantry.Game;

/// <summary>Builds the nodes of entrances: a base with a moving figure on it.</summary>
public static class EntranceBody
{
    private const string c_Folder = "Entrance/";

    private static readonly Dictionary<string, FigureData> s_All = new()
    {
        ["PaintedDoor"] = CreateData(3.2f, [new("swing", "", 0, -78)], new Swing("swing", 0, 7)),
        ["CloudLift"] = CreateData(
            5,
            [new("swing", "top", 0, 10), new("top", "", 0, -142)],
            new Swing("swing", 0, 3),
            new Swing("top.y", 0, 4, 0.2f)
        ),
        ["TradeRaft"] = CreateData(
            4,
            [new("swing", "base", 6, -141)],
            new Swing("base.y", 0, 2),
            new Swing("base", 0, 1, 0.3f),
            new Swing("swing", 4, 10, 0.1f)
        ),
        ["LanternTree"] = CreateData(
            3.6f,
            [new("swing", "", -38, -84), new("other", "", 38, -76)],
            new Swing("swing", 0, 5),
            new Swing("other", 0, 6, 0.35f)
        ),
    };

    public static Node? Create(string name)
    {
        if (!name.StartsWith(c_Folder, StringComparison.Ordinal) || !s_All.TryGetValue(name[c_Folder.Length..], out var data))
        {
            return null;
        }

        var figure = Figure.OfThing(data, name);
        figure.SetAnimation(ElfBody.Idle, loops: true, 0);
        return Stand(figure, new SKRect(-130, -230, 130, 50), GetExtent(name, data));
    }

    /// <param name="reach">The area that the figure covers, in its own pixels.</param>
    /// <param name="touched">The area that reacts to touches.</param>
    public static Node Stand(Figure figure, SKRect reach, SKRect touched)
    {
        const float unit = WorldRenderer.UnitsPerPixel;
        var root = new Node();
        root.Attach(
            new BoxCollider
            {
                Size = new Vector2(touched.Width, touched.Height) * unit,
                Offset = new Vector2(touched.MidX, -touched.MidY) * unit,
            }
        );

        root.Add(new Node("AnimTarget")).Add(new FigureNode(figure) { Reach = reach });
        return root;
    }

    private static SKRect GetExtent(string name, FigureData data) =>
        data
            .Bones.Select(bone =>
            {
                var picture = Sprites.Get($"{name}/{bone.Name}").Bounds;
                var place = data.PlaceOf(bone.Name);
                picture.Offset(place.X, place.Y);
                return picture;
            })
            .Aggregate(SKRect.Union);

    private static FigureData CreateData(float seconds, Bone[] parts, params Curve[] curves) =>
        new([new Bone("base", "", 0, 0), .. parts], new FigureAnimation(ElfBody.Idle, seconds, "", curves));
}
