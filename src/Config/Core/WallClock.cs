namespace Vantry.Config;

/// <summary>The time of day, for client and server alike. Whoever plays without a window lets it run ahead: then a night passes in a moment.</summary>
public static class WallClock
{
    private static long s_Ahead;

    public static DateTime UtcNow => DateTime.UtcNow.AddTicks(Interlocked.Read(ref s_Ahead));
    public static DateTime Now => UtcNow.ToLocalTime();

    public static void Skip(TimeSpan time) => Interlocked.Add(ref s_Ahead, time.Ticks);

    /// <summary>From now on it is that late.</summary>
    public static void Set(DateTime time) => Skip(time.ToUniversalTime() - UtcNow);
}
