namespace Vantry.Engine;

/// <summary>The time of the current frame. Game time can be slowed and paused; real time can't.</summary>
public static class Clock
{
    /// <summary>The longest step of game time in one frame. Without it, things would jump across the map after a stall.</summary>
    public const float MaxDelta = 0.1f;

    /// <summary>Game seconds since the last frame.</summary>
    public static float Delta { get; private set; }

    /// <summary>Real seconds since the last frame.</summary>
    public static float RealDelta { get; private set; }

    public static double Now { get; private set; }
    public static double RealNow { get; private set; }
    public static long Frame { get; private set; }

    /// <summary>How fast game time runs: 1 is normal, 0 paused.</summary>
    public static float TimeScale { get; set; } = 1;

    internal static void Advance(float realSeconds)
    {
        RealDelta = realSeconds;
        Delta = MathF.Min(realSeconds, MaxDelta) * TimeScale;
        RealNow += RealDelta;
        Now += Delta;
        Frame++;
    }
}
