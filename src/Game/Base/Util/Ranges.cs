/*
 * Two ranges with different upper limits: from 1 to 4, RangeF contains 4, while RangeI ends at 3.
 * The limits can be changed from outside, and the other values are computed from them on each
 * read. The constructors don't put the limits in order.
 */
namespace Vantry.Game;

/// <summary>A range of numbers, with both limits.</summary>
public sealed class RangeF(float min, float max)
{
    public float Min = min;
    public float Max = max;

    public float Span => MathF.Abs(Max - Min);
    public float Midpoint => Min + (Max - Min) * 0.5f;

    public float Random() => GetValueAtPercentOfRange(System.Random.Shared.NextSingle());

    public float GetValueAtPercentOfRange(float percent) => Min + (Max - Min) * percent;

    /// <summary>
    /// An empty range gives 0 instead of dividing by zero. The result isn't clamped: from 10 to 20,
    /// the value 25 gives 1.5.
    /// </summary>
    public float GetPercentOfRangeAtValue(float value) => Span > 0 ? (value - Min) / Span : 0;

    public void ClampMinAt(float clamp) => Min = MathF.Max(Min, clamp);

    public bool Contains(float f) => Min <= f && f <= Max;

    public float ClampF(float f)
    {
        if (f < Min)
        {
            return Min;
        }

        return f > Max ? Max : f;
    }

    public override string ToString() => string.Create(CultureInfo.InvariantCulture, $"RangeF: ({Min}, {Max})");
}

/// <summary>A range of whole numbers, with the lower limit but without the upper one.</summary>
public sealed class RangeI(int min, int max)
{
    public int Min = min;
    public int Max = max;

    public float Midpoint => (Max - Min) * 0.5f + Min;

    /// <summary>
    /// The cast cuts off the fraction: from 0 to 10, 0.59 gives 5.
    /// </summary>
    public int GetValueAtPercentOfRange(float percent) => Min + (int)((Max - Min) * percent);

    public bool Contains(int val) => Min <= val && val < Max;

    /// <summary>
    /// Equal limits give Min, but a Min above Max throws.
    /// </summary>
    public int Random() => System.Random.Shared.Next(Min, Max);

    public override string ToString() => $"RangeI: [{Min}, {Max}]";

    public string ToReadableString() => Min == Max ? $"{Min}" : $"{Min}-{Max}";
}
