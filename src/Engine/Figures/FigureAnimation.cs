namespace Vantry.Engine;

/// <summary>An animation. Bones that it doesn't name rest.</summary>
/// <param name="Duration">The seconds of one turn.</param>
/// <param name="Face">The face that is shown by all parts that have it.</param>
public sealed record FigureAnimation(string Name, float Duration, string Face, params Curve[] Curves)
{
    /// <summary>Another face for one bone from this part of the turn on, such as closed eyes.</summary>
    public (string Bone, string Face, float From) Blink { get; init; } = ("", "", 1);
}

/// <summary>How one property of a bone changes during a turn, which goes from 0 to 1.</summary>
public abstract record Curve(string Target)
{
    internal abstract float At(float progress);
}

/// <summary>Swings to and fro about a middle.</summary>
/// <param name="Phase">The part of the turn by which the swing is ahead.</param>
public sealed record Swing(string Target, float Middle, float Width = 0, float Phase = 0) : Curve(Target)
{
    internal override float At(float progress) => Middle + Width * MathF.Sin((progress + Phase) * MathF.Tau);
}

/// <summary>Two hops per turn, up from the ground.</summary>
public sealed record Hops(string Target, float Height) : Curve(Target)
{
    internal override float At(float progress) => -Height * MathF.Abs(MathF.Sin(progress * MathF.Tau));
}

/// <summary>Moves smoothly from value to value.</summary>
/// <param name="Points">Pairs of a part of the turn, in rising order, and the value at it.</param>
public sealed record Keyframes(string Target, params float[] Points) : Curve(Target)
{
    internal override float At(float progress)
    {
        int next = 0;
        while (next < Points.Length && Points[next] <= progress)
        {
            next += 2;
        }

        if (next == 0 || next == Points.Length)
        {
            return Points[Math.Max(next - 1, 1)];
        }

        float t = (progress - Points[next - 2]) / (Points[next] - Points[next - 2]);
        return float.Lerp(Points[next - 1], Points[next + 1], t * t * (3 - 2 * t));
    }
}
