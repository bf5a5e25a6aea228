using System.Numerics;

namespace Vantry.Engine;

/// <summary>A joint. The parts that belong to it turn about it.</summary>
/// <param name="X">The place within the parent, in pixels with y pointing down.</param>
public sealed record Bone(string Name, string Parent, float X, float Y);

/// <summary>
/// The joints and animations that figures of one build share. Skins give them their looks. Animations name a bone to turn it by degrees, or one of its
/// properties: "head.x" and "head.y" move it by pixels, "head.width" and "head.height" add to its size, where 1 doubles it, and "head.lean" moves its top
/// aside by a share of its height, while its foot stays flat.
/// </summary>
public sealed class FigureData
{
    internal const int PropertyCount = 6;
    private static readonly string[] s_PropertySuffixes = ["", ".x", ".y", ".width", ".height", ".lean"];

    private readonly Dictionary<string, Clip> m_Clips;

    /// <param name="bones">In the order of drawing. A parent may come after its children.</param>
    public FigureData(Bone[] bones, params FigureAnimation[] animations)
    {
        Bones = bones;
        Parents = [.. bones.Select(bone => Array.FindIndex(bones, other => other.Name == bone.Parent))];
        ParentsFirst = [.. Enumerable.Range(0, bones.Length).OrderBy(Depth)];
        Faces = [.. animations.SelectMany(static animation => (string[])["", animation.Face, animation.Blink.Face]).Distinct()];
        m_Clips = animations.ToDictionary(static animation => animation.Name, ClipOf);
    }

    public Bone[] Bones { get; }
    public IEnumerable<string> AnimationNames => m_Clips.Keys;
    public IEnumerable<FigureAnimation> Animations => m_Clips.Values.Select(static clip => clip.Animation);

    /// <summary>All faces that the animations show. The first is "", which stands for the usual pictures.</summary>
    public string[] Faces { get; }

    internal int[] Parents { get; }

    /// <summary>The bones in an order in which parents come before their children.</summary>
    internal int[] ParentsFirst { get; }

    /// <summary>The place of a joint of a resting figure, in pixels from its feet with y pointing down.</summary>
    public Vector2 PlaceOf(string bone)
    {
        var place = Vector2.Zero;
        for (int i = IndexOf(bone); i >= 0; i = Parents[i])
        {
            place += new Vector2(Bones[i].X, Bones[i].Y);
        }

        return place;
    }

    internal Clip? Find(string name) => m_Clips.GetValueOrDefault(name);

    private Clip ClipOf(FigureAnimation animation) =>
        new(animation, [.. animation.Curves.Select(curve => PropertyOf(curve.Target))])
        {
            Face = Array.IndexOf(Faces, animation.Face),
            BlinkingBone = IndexOf(animation.Blink.Bone),
            BlinkingFace = Array.IndexOf(Faces, animation.Blink.Face),
        };

    private int IndexOf(string bone) => Array.FindIndex(Bones, joint => joint.Name == bone);

    private int Depth(int bone) => Parents[bone] < 0 ? 0 : Depth(Parents[bone]) + 1;

    private int PropertyOf(string target)
    {
        string[] parts = target.Split('.', 2);
        int bone = IndexOf(parts[0]);
        int side = Array.IndexOf(s_PropertySuffixes, target[parts[0].Length..]);
        return bone >= 0 && side >= 0 ? bone * PropertyCount + side : throw new ArgumentException($"No bone has '{target}'.");
    }

    /// <summary>An animation with the numbers that this build uses: the property of a bone that each curve drives, and its faces.</summary>
    internal sealed record Clip(FigureAnimation Animation, int[] Targets)
    {
        public int Face;
        public int BlinkingBone;
        public int BlinkingFace;

        public int FaceOf(int bone, float progress) => bone == BlinkingBone && progress >= Animation.Blink.From ? BlinkingFace : Face;
    }
}
