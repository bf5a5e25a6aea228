namespace Vantry.Config;

/// <summary>The current time for client and server. Tests and scripts can set it ahead instead of waiting.</summary>
public static class WallClock
{
    private static long s_Ahead, s_Stopped;

    public static DateTime UtcNow => Interlocked.Read(ref s_Stopped) is > 0 and var time ? new DateTime(time, DateTimeKind.Utc) : DateTime.UtcNow.AddTicks(Interlocked.Read(ref s_Ahead));
    public static DateTime Now => UtcNow.ToLocalTime();

    public static void Skip(TimeSpan time) => Interlocked.Add(ref s_Ahead, time.Ticks);

    public static void Set(DateTime time) => Skip(time.ToUniversalTime() - UtcNow);

    /// <summary>Stands still until <see cref="GoOn"/>.</summary>
    public static void Stop() => Interlocked.Exchange(ref s_Stopped, UtcNow.Ticks);

    public static void GoOn()
    {
        if (Interlocked.Exchange(ref s_Stopped, 0) is > 0 and var time)
        {
            Set(new DateTime(time, DateTimeKind.Utc));
        }
    }
}
