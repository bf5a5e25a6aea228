namespace Vantry.Config;

/// <summary>The current time for client and server. Tests and scripts can set it ahead instead of waiting.</summary>
public static class WallClock
{
    private static long s_Ahead;

    public static DateTime UtcNow => DateTime.UtcNow.AddTicks(Interlocked.Read(ref s_Ahead));
    public static DateTime Now => UtcNow.ToLocalTime();

    public static void Skip(TimeSpan time) => Interlocked.Add(ref s_Ahead, time.Ticks);

    public static void Set(DateTime time) => Skip(time.ToUniversalTime() - UtcNow);
}
