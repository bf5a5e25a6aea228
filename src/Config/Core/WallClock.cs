namespace Vantry.Config;

/// <summary>The current time for client and server. Tests and scripts can set it ahead instead of waiting.</summary>
public static class WallClock
{
    // Both are ticks. The clock runs while the second is 0.
    private static long s_Ahead;
    private static long s_StoppedAt;

    public static DateTime UtcNow
    {
        get
        {
            long stoppedAt = Interlocked.Read(ref s_StoppedAt);
            return stoppedAt > 0 ? new DateTime(stoppedAt, DateTimeKind.Utc) : DateTime.UtcNow.AddTicks(Interlocked.Read(ref s_Ahead));
        }
    }

    public static DateTime Now => ToLocal(UtcNow);

    /// <summary>The time zone in which days begin and hours are shown: that of this machine. Tests move to others.</summary>
    public static TimeZoneInfo Zone { get; set; } = TimeZoneInfo.Local;

    public static void Skip(TimeSpan time) => Interlocked.Add(ref s_Ahead, time.Ticks);

    public static void Set(DateTime time) => Skip(ToUtc(time) - UtcNow);

    public static DateTime ToLocal(DateTime utc) => TimeZoneInfo.ConvertTimeFromUtc(utc, Zone);

    /// <summary>The UTC time of a local one. An hour that is skipped when summer time begins counts as winter time.</summary>
    public static DateTime ToUtc(DateTime time) =>
        time.Kind == DateTimeKind.Utc ? time : DateTime.SpecifyKind(time - Zone.GetUtcOffset(time), DateTimeKind.Utc);

    /// <summary>Stops the time until <see cref="Resume"/>.</summary>
    public static void Stop() => Interlocked.Exchange(ref s_StoppedAt, UtcNow.Ticks);

    public static void Resume()
    {
        long stoppedAt = Interlocked.Exchange(ref s_StoppedAt, 0);
        if (stoppedAt > 0)
        {
            Set(new DateTime(stoppedAt, DateTimeKind.Utc));
        }
    }
}
