namespace Vantry.Engine;

/// <summary>A joint: what hangs on it turns about it.</summary>
/// <param name="X">Within its parent, in pixels, y down.</param>
public sealed record Bone(string Name, string Parent, float X, float Y);

/// <summary>How one bone swings: its angle at rest, how far it swings from there, and when within the turn.</summary>
public readonly record struct Swing(string Bone, float Angle, float Width, float Phase = 0);

/// <summary>
/// One movement. Bones that it doesn't name rest. The bone "bob" lifts the whole figure by so many pixels, "size" adds so many percent to it.
/// </summary>
public sealed record FigureAnimation(string Name, float Duration, string Face, params Swing[] Swings);

/// <summary>The joints and movements that figures of one build share; skins give them their looks.</summary>
public sealed class FigureData
{
    private readonly Dictionary<string, FigureAnimation> m_Animations;

    /// <param name="bones">In the order of drawing, parents anywhere.</param>
    public FigureData(Bone[] bones, params FigureAnimation[] animations)
    {
        Bones = bones;
        Parents = [.. bones.Select(bone => Array.FindIndex(bones, each => each.Name == bone.Parent))];
        m_Animations = animations.ToDictionary(animation => animation.Name);
    }

    public Bone[] Bones { get; }
    internal int[] Parents { get; }
    public IEnumerable<string> AnimationNames => m_Animations.Keys;

    public FigureAnimation? Find(string name) => m_Animations.GetValueOrDefault(name);
    public int IndexOf(string bone) => Array.FindIndex(Bones, each => each.Name == bone);
}
