namespace Vantry.Game;

/// <summary>The speaker of a line: an elf with a facial expression and a moving mouth, or a picture of an item.</summary>
internal sealed class Speaker : UINode
{
    private const string c_Talk = "Talk";
    private const string c_DefaultMood = "awake";
    private const float c_Size = 640;
    private const float c_ThingSize = 300;

    private static readonly Dictionary<string, FigureData> s_FiguresByMood = [];

    private readonly Figure? m_Figure;

    /// <param name="configId">The id of an elf or item.</param>
    /// <param name="mood">The facial expression, by the name of its picture, such as "sad" or "sly".</param>
    public Speaker(int configId, string mood, bool isLookingRight)
        : base("Speaker", c_Size, c_Size)
    {
        string picture = UIExtension.GetUIEntityAssetName(configId);
        if (!picture.StartsWith("Elf/", StringComparison.Ordinal))
        {
            Add(Ui.Picture(picture, c_ThingSize).AtAnchor(0.5f, 0.42f));
            return;
        }

        mood = mood == "" ? c_DefaultMood : mood;
        if (!s_FiguresByMood.TryGetValue(mood, out var build))
        {
            build = BuildFor(mood);
            s_FiguresByMood.Add(mood, build);
        }

        m_Figure = new Figure(build, ElfBody.SkinOf(build, picture["Elf/".Length..], "Face")) { ScaleX = isLookingRight ? -1 : 1 };
        m_Figure.SetAnimation(ElfBody.Idle, loops: true, 0);
        Add(new FigureView(m_Figure).Stretched());
    }

    public void SetTalking(bool isTalking) => m_Figure?.SetAnimation(isTalking ? c_Talk : ElfBody.Idle, loops: true);

    // The face is a separate part over a plain head. Its second variant has an open mouth.
    private static FigureData BuildFor(string mood)
    {
        string[] atNight = ["pillow", "blanket", "dream"];
        var bones = ElfBody
            .Data.Bones.Where(bone => !atNight.Contains(bone.Name))
            .SelectMany(bone => bone.Name == "head" ? (Bone[])[bone, new Bone(mood, "head", 0, 0)] : [bone]);
        return new FigureData(
            [.. bones],
            new FigureAnimation(
                ElfBody.Idle,
                2.4f,
                "plain",
                new Hops("root.y", 1),
                new Swing("head", 0, 2, 0.1f),
                new Swing("hair", 0, 3, 0.2f),
                new Swing("armF", 12, 4),
                new Swing("armB", -12, -4),
                new Swing("wings", 0, 5)
            ),
            new FigureAnimation(
                c_Talk,
                0.36f,
                "plain",
                new Hops("root.y", 0.7f),
                new Swing("head", 0, 1.2f),
                new Swing("armF", 26, 3),
                new Swing("armB", -12, -2)
            )
            {
                Blink = (mood, "talk", 0.5f),
            }
        );
    }
}
