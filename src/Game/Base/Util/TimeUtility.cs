namespace Vantry.Game;

/// <summary>The server's time, in the time zone of this device. Times are in seconds since 1970 unless they are dates.</summary>
public static partial class TimeUtility
{
    private static readonly string[] s_Patterns = ["yyyy/MM/d HH:mm:ss", "yyyy/MM/dd HH:mm:ss", "yyyy/MM/d H:mm:ss", "yyyy/MM/dd H:mm:ss"];

    public static DateTime GetEpoch => DateTime.UnixEpoch;

    public static DateTime GetClientCurrentDate() => SyncServerTimeMgr.Now;

    /// <summary>The present time, for all timers and expirations.</summary>
    public static long GetClientEpochTimestamp() => ToEpochSeconds(SyncServerTimeMgr.UtcNow);

    public static long ToEpochSeconds(DateTime timestamp) =>
        (long)Math.Floor((WallClock.ToUtc(timestamp) - DateTime.UnixEpoch).TotalSeconds);

    public static DateTime FromEpochSeconds(long totalSeconds) => WallClock.ToLocal(DateTime.UnixEpoch.AddSeconds(totalSeconds));

    public static DateTime ConvertTimestampToDateTime(int unixTimestamp) => FromEpochSeconds(unixTimestamp);

    public static DateTime GetDateTime(string timeStamp) => FromEpochSeconds(long.Parse(timeStamp, CultureInfo.InvariantCulture));

    public static long ConvertDateTimeToInt(DateTime time) => ToEpochSeconds(time);

    public static string GetTimeStamp(DateTime time) => ConvertDateTimeToInt(time).ToString(CultureInfo.InvariantCulture);

    /// <summary>Reads seconds (10 digits) or milliseconds (13 digits). Everything else gives the default date.</summary>
    public static DateTime ConvertToDateTime(string timestamp) =>
        timestamp.Length switch
        {
            10 => WallClock.ToLocal(DateTime.UnixEpoch.AddSeconds(double.Parse(timestamp, CultureInfo.InvariantCulture))),
            13 => WallClock.ToLocal(DateTime.UnixEpoch.AddMilliseconds(double.Parse(timestamp, CultureInfo.InvariantCulture))),
            _ => default,
        };

    public static long ConvertToTimestamp(string dateTimeStr) =>
        ToEpochSeconds(DateTime.ParseExact(dateTimeStr, s_Patterns, CultureInfo.InvariantCulture));

    public static long ConvertToTimestampMs(string dateTimeStr) =>
        ToEpochSeconds(DateTime.ParseExact(dateTimeStr, s_Patterns[3], CultureInfo.CurrentCulture)) * 1000;

    public static bool IsSameDay(DateTime time1, DateTime time2) => time1.Date == time2.Date;

    public static bool IsSameDay(int time1, int time2) => IsSameDay(FromEpochSeconds(time1), FromEpochSeconds(time2));

    /// <summary>Whether a new day has begun since this time.</summary>
    public static bool IsNewDayFromOldTime(long time) => !IsSameDay(GetClientCurrentDate(), FromEpochSeconds(time));

    public static bool IsSameMonth(DateTime time1, DateTime time2) => (time1.Year, time1.Month) == (time2.Year, time2.Month);

    public static bool IsSameHour(DateTime time1, DateTime time2) => IsSameDay(time1, time2) && time1.Hour == time2.Hour;

    /// <summary>Weeks begin on Monday.</summary>
    public static bool IsSameWeek(DateTime time1, DateTime time2) =>
        time1 == time2 || time1 != default && time2 != default && MondayOf(time1) == MondayOf(time2);

    public static bool IsWeekend(DateTime time) => time.DayOfWeek is DayOfWeek.Friday or DayOfWeek.Saturday or DayOfWeek.Sunday;

    public static bool IsPlayTime(DateTime time) => IsWeekend(time) && time.Hour == 20;

    public static bool IsWeekendMonday(DateTime time) => time.DayOfWeek == DayOfWeek.Monday;

    public static bool IsMonthday(DateTime time) => time.Day == 1;

    public static int IsIntervalWeekendDay() => IsIntervalWeekendDay(GetClientCurrentDate());

    /// <summary>The remaining days of the week, including this one.</summary>
    public static int IsIntervalWeekendDay(DateTime time) => time.DayOfWeek == DayOfWeek.Sunday ? 1 : 8 - (int)time.DayOfWeek;

    /// <summary>Whether a time is in the future.</summary>
    public static bool JudgeTime(long time) => time > GetClientEpochTimestamp();

    /// <summary>The next midnight, with which everything starts again that is limited to a day.</summary>
    public static long GetNextDayZeroTimeStamp() => ToEpochSeconds(GetClientCurrentDate().Date.AddDays(1));

    public static long GetNextMondayZeroTimeStamp() => ToEpochSeconds(MondayOf(GetClientCurrentDate()).AddDays(7));

    // Calculated in UTC, because local time jumps by an hour twice a year.
    public static TimeSpan GetPastTimeToNow(long totalSeconds) => SyncServerTimeMgr.UtcNow - DateTime.UnixEpoch.AddSeconds(totalSeconds);

    public static TimeSpan GetFutureTimeFromNow(long totalSeconds) => -GetPastTimeToNow(totalSeconds);

    public static int GetTimeToNewTimeSpane(long firstTime, long nextTime) =>
        (FromEpochSeconds(nextTime).Date - FromEpochSeconds(firstTime).Date).Days;

    /// <summary>The number of midnights between two dates; 0 if the second one is earlier.</summary>
    public static int IntervalDay(DateTime d1, DateTime d2) => Math.Max(0, (d2.Date - d1.Date).Days);

    public static int IntervalDay(string d1s, string d2s) => IntervalDay(ConvertToDateTime(d1s), ConvertToDateTime(d2s));

    public static int IntervalDay(long d1s, long d2s) =>
        IntervalDay(Math.Min(d1s, d2s).ToString(CultureInfo.InvariantCulture), Math.Max(d1s, d2s).ToString(CultureInfo.InvariantCulture));

    /// <summary>The number of new minutes between two dates.</summary>
    public static int IntervalMinutes(DateTime d1, DateTime d2) =>
        (int)Math.Max(0, d2.Ticks / TimeSpan.TicksPerMinute - d1.Ticks / TimeSpan.TicksPerMinute);

    public static int IntervalMinutes(string d1s, string d2s) => IntervalMinutes(ConvertToDateTime(d1s), ConvertToDateTime(d2s));

    private static DateTime MondayOf(DateTime time) => time.Date.AddDays(time.DayOfWeek == DayOfWeek.Sunday ? -6 : 1 - (int)time.DayOfWeek);
}
