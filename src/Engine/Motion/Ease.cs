/*
 * Supplies the curves through which tweens pass their progress. Many of the Out and InOut curves
 * are built from an In curve by two helpers that mirror it. Static fields are initialised from top
 * to bottom, so a curve must stand above those derived from it, or the helper would capture null.
 */
namespace Vantry.Engine;

/// <summary>How a tween gets from 0 to 1. Any method that maps one to the other will do, such as an animation curve.</summary>
public delegate float Ease(float t);

public static class Eases
{
    private const float c_Overshoot = 1.70158f;

    public static readonly Ease Linear = t => t;
    public static readonly Ease InSine = t => 1 - MathF.Cos(t * MathF.PI / 2);
    public static readonly Ease OutSine = t => MathF.Sin(t * MathF.PI / 2);
    public static readonly Ease InOutSine = t => (1 - MathF.Cos(t * MathF.PI)) / 2;
    public static readonly Ease InQuad = t => t * t;
    public static readonly Ease OutQuad = Out(InQuad);
    public static readonly Ease InOutQuad = InOut(InQuad);
    public static readonly Ease InCubic = t => t * t * t;
    public static readonly Ease OutCubic = Out(InCubic);
    public static readonly Ease InQuart = t => t * t * t * t;
    public static readonly Ease OutQuart = Out(InQuart);
    /// <summary>
    /// Without the special case the curve would start at 2^-10, about 0.001, instead of 0.
    /// </summary>
    public static readonly Ease InExpo = t => t <= 0 ? 0 : MathF.Pow(2, 10 * (t - 1));
    public static readonly Ease InBack = t => t * t * ((c_Overshoot + 1) * t - c_Overshoot);
    public static readonly Ease OutBack = Out(InBack);
    public static readonly Ease InOutBack = InOut(InBack);
    public static readonly Ease InElastic = t =>
        t is <= 0 or >= 1 ? Math.Clamp(t, 0, 1) : -MathF.Pow(2, 10 * (t - 1)) * MathF.Sin((t - 1.075f) * MathF.Tau / 0.3f);
    public static readonly Ease OutElastic = Out(InElastic);

    private static Ease Out(Ease ease) => t => 1 - ease(1 - t);

    /// <summary>
    /// With InQuad, 0.25 gives 0.25 / 2 = 0.125, and 0.75 gives 1 - 0.125 = 0.875.
    /// </summary>
    private static Ease InOut(Ease ease) => t => t < 0.5f ? ease(t * 2) / 2 : 1 - ease(2 - t * 2) / 2;
}
