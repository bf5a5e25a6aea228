namespace Vantry.Config;

/// <summary>The current time for client and server. Tests and scripts can set it ahead instead of waiting.</summary>
public static class WallClock
{
    private static long s_Ahead;
    private static long s_Stopped;

    public static DateTime UtcNow =>
        Interlocked.Read(ref s_Stopped) is > 0 and var time
            ? new DateTime(time, DateTimeKind.Utc)
            : DateTime.UtcNow.AddTicks(Interlocked.Read(ref s_Ahead));
    public static DateTime Now => ToLocal(UtcNow);

    /// <summary>The time zone in which days begin and hours are shown: that of this machine. Tests move to others.</summary>
    public static TimeZoneInfo Zone { get; set; } = TimeZoneInfo.Local;

    public static void Skip(TimeSpan time) => Interlocked.Add(ref s_Ahead, time.Ticks);

    public static void Set(DateTime time) => Skip(ToUtc(time) - UtcNow);

    public static DateTime ToLocal(DateTime utc) => TimeZoneInfo.ConvertTimeFromUtc(utc, Zone);

    /// <summary>The UTC time of a local one. One that the clock skips in spring counts as if it hadn't been set yet.</summary>
    public static DateTime ToUtc(DateTime time) =>
        time.Kind == DateTimeKind.Utc ? time : DateTime.SpecifyKind(time - Zone.GetUtcOffset(time), DateTimeKind.Utc);

    /// <summary>Stands still until <see cref="Resume"/>.</summary>
    public static void Stop() => Interlocked.Exchange(ref s_Stopped, UtcNow.Ticks);

    public static void Resume()
    {
        if (Interlocked.Exchange(ref s_Stopped, 0) is > 0 and var time)
        {
            Set(new DateTime(time, DateTimeKind.Utc));
        }
    }
}
