/*
 * Most methods here cut a duration into days, hours, minutes and seconds and join the numbers to
 * translated unit words. They differ in which units they show, whether zeros stay, and what they
 * say when no time is left. Those that take the timestamp of a deadline first get the remaining
 * time from GetFutureTimeFromNow, which can be zero or negative, so each handles that case. The
 * rest write points in time as dates.
 */
namespace Vantry.Game;

// Durations and dates as texts in the player's language.
public static partial class TimeUtility
{
    /// <summary>About the longest time that is left for anything. Labels that count down are made as wide as its text.</summary>
    public const double LongSeconds = ((20 * 24 + 20) * 60 + 20) * 60;

    /// <summary>
    /// The unit words are looked up on each read and not stored, so they follow a change of
    /// language.
    /// </summary>
    private static string D => TimeLoclization("d");

    private static string H => TimeLoclization("h");

    private static string M => TimeLoclization("m");

    private static string S => TimeLoclization("s");

    // Korean sets two units apart.
    private static string Gap => Framework.Get<LocalizationComponent>().Language == Language.Korean ? " " : "";

    /// <summary>
    /// Any key other than "h", "m" and "s" gives the word for days, without an error.
    /// </summary>
    public static string TimeLoclization(string dhms) =>
        Texts.Get(
            dhms switch
            {
                "h" => "Time/Hour",
                "m" => "Time/Minute",
                "s" => "Time/Second",
                _ => "Time/Day",
            }
        );

    /// <summary>A duration like "05:07:09", without whole days.</summary>
    public static string FormatSecToHMS(double duration) => FormatTimeSpanToHMS(TimeSpan.FromSeconds(duration));

    /// <summary>
    /// Hours is only the part from 0 to 23, so 25 hours read "01:00:00".
    /// </summary>
    public static string FormatTimeSpanToHMS(TimeSpan timeSpan) =>
        timeSpan <= TimeSpan.Zero ? "00:00:00" : $"{timeSpan.Hours:00}:{timeSpan.Minutes:00}:{timeSpan.Seconds:00}";

    public static string FormatSecToHMS_Ch(double duration)
    {
        var time = TimeSpan.FromSeconds(duration);
        // Units that are zero are left out: 3605 seconds give one hour and five seconds, with no
        // minutes. Each part ends with the gap, so the last one has to be trimmed.
        string text = Part(time.Days, D) + Part(time.Hours, H) + Part(time.Minutes, M) + Part(time.Seconds, S);
        return time <= TimeSpan.Zero ? "0" + S : text.TrimEnd();

        static string Part(int value, string word) => value >= 1 ? $"{value}{word}{Gap}" : "";
    }

    public static string FormatTimeSpanToDayCh(double duration) => FormatTimeSpanToDayCh(TimeSpan.FromSeconds(duration));

    /// <summary>
    /// Zeros stay here: 3599 seconds give 59 minutes and 59 seconds, 3600 give 1 hour and 0
    /// minutes.
    /// </summary>
    public static string FormatTimeSpanToDayCh(TimeSpan timeSpan) =>
        timeSpan switch
        {
            { Ticks: <= 0 } => $"0{M}0{S}",
            { TotalHours: < 1 } => $"{timeSpan.Minutes}{M}{timeSpan.Seconds}{S}",
            _ => $"{timeSpan.Hours}{H}{timeSpan.Minutes}{M}",
        };

    /// <summary>The largest unit of the duration, and the next one unless it is zero.</summary>
    public static string SecondToHHMMSS(double timeStamp) => FormatLargestUnits(TimeSpan.FromSeconds(timeStamp));

    public static string FormatTime(double currentSencond)
    {
        var time = TimeSpan.FromSeconds(currentSencond);
        // The first match wins, so the case for hours is reached only below one day. Numbers have
        // two digits, and 90 seconds read as 01 minutes and 30 seconds.
        return time switch
        {
            { Ticks: <= 0 } => $"00{M}00{S}",
            { Days: >= 1 } => $"{time.Days:00}{D}{time.Hours:00}{H}",
            { Hours: >= 1 } => $"{time.Hours:00}{H}{time.Minutes:00}{M}",
            _ => $"{time.Minutes:00}{M}{time.Seconds:00}{S}",
        };
    }

    public static string FormatNowLeftTime_DayCh(int timeStamp)
    {
        var left = GetFutureTimeFromNow(timeStamp);
        return left > TimeSpan.Zero ? FormatLargestUnits(left) : "0" + S;
    }

    /// <summary>The remaining time, with words before it.</summary>
    public static string FormatTimeLeft(int timeStamp) => Texts.Get("Common/RemainTime") + FormatNowLeftTime_DayCh(timeStamp);

    /// <summary>
    /// From one hour on a single unit is shown, rounded down: 47 hours read as one day. Only the
    /// last hour shows two units.
    /// </summary>
    public static string FormatNowLeftTime_Day(int timeStamp)
    {
        var left = GetFutureTimeFromNow(timeStamp);
        return left switch
        {
            { Ticks: <= 0 } => "0" + M,
            { Days: >= 1 } => left.Days + D,
            { Hours: >= 1 } => left.Hours + H,
            _ => $"{left.Minutes}{M}{left.Seconds}{S}",
        };
    }

    public static string FormatNowLeftTime_Day_Plus(int timeStamp)
    {
        var left = GetFutureTimeFromNow(timeStamp);
        // Three units are shown, zeros included. From one day on the seconds give way to the days.
        return left switch
        {
            { Ticks: <= 0 } => $"0{H}{Gap}0{M}{Gap}0{S}",
            { TotalDays: >= 1 } => $"{left.Days}{D}{Gap}{left.Hours}{H}{Gap}{left.Minutes}{M}",
            _ => $"{left.Hours}{H}{Gap}{left.Minutes}{M}{Gap}{left.Seconds}{S}",
        };
    }

    /// <summary>The remaining days, rounded up.</summary>
    public static string FormatNowLeftTime_Day_Ultra(int timeStamp) =>
        Math.Max(0, (int)Math.Ceiling(GetFutureTimeFromNow(timeStamp).TotalDays)) + D;

    public static string FormatNowLeftTime_zh(int timeStamp)
    {
        var left = GetFutureTimeFromNow(timeStamp);
        // The parts of a negative TimeSpan are negative too, so a time that is over has to become
        // zero before it is formatted.
        left = left < TimeSpan.Zero ? TimeSpan.Zero : left;
        return $"{left.Hours:00}{H}{left.Minutes:00}{M}{left.Seconds:00}{S}";
    }

    public static string GetDHTimer(DateTime targetDateTime)
    {
        // Both sides have to be in UTC, or the difference would be off by the time zone.
        var left = WallClock.ToUtc(targetDateTime) - SyncServerTimeMgr.UtcNow;
        // The last hour counts as a full one, so 30 minutes read as 0 days and 1 hour, not as
        // nothing left. Longer times are rounded down.
        int hours = left is { Days: < 1, Hours: < 1 } && (left.Minutes > 0 || left.Seconds > 0) ? 1 : left.Hours;
        return $"{left.Days}{D}{hours}{H}";
    }

    public static string FormatTimestamp(int timestamp, bool needToday)
    {
        var time = FromEpochSeconds(timestamp);
        // Compares calendar days, so shortly after midnight a time from just before it gets its
        // full date. The order of the values is fixed by the translated texts: the hour is value 0
        // in the first and value 3 in the second.
        return needToday && time.Date == WallClock.Now.Date
            ? Texts.Get("Time/TodayAt", time.Hour, time.Minute)
            : Texts.Get("Time/DateAndHour", time.Year, time.Month, time.Day, time.Hour, time.Minute);
    }

    public static string FormatM_D(int timestamp)
    {
        var time = FromEpochSeconds(timestamp);
        return Texts.Get("Time/MonthAndDay", time.Month, time.Day);
    }

    /// <summary>
    /// The invariant culture keeps separators and month names independent of the device's settings.
    /// </summary>
    public static string FormatDate(long timeStamp, string format) =>
        FromEpochSeconds(timeStamp).ToString(format, CultureInfo.InvariantCulture);

    /// <summary>
    /// The second unit is always the one right below the first: a day and five minutes read as one
    /// day, because the hours are zero.
    /// </summary>
    private static string FormatLargestUnits(TimeSpan time) =>
        time switch
        {
            { Days: >= 1 } => FormatTwoUnits(time.Days, D, time.Hours, H),
            { Hours: >= 1 } => FormatTwoUnits(time.Hours, H, time.Minutes, M),
            { Minutes: >= 1 } => FormatTwoUnits(time.Minutes, M, time.Seconds, S),
            _ => time.Seconds + S,
        };

    private static string FormatTwoUnits(int first, string firstWord, int second, string secondWord) =>
        second == 0 ? $"{first}{firstWord}" : $"{first}{firstWord}{Gap}{second}{secondWord}";
}
