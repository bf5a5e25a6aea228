using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Util;

public sealed class TimeUtilityTest
{
    [Theory]
    [InlineData("2026-12-21", 7)]
    [InlineData("2026-12-22", 6)]
    [InlineData("2026-12-26", 2)]
    [InlineData("2026-12-27", 1)]
    public void A_week_ends_on_sunday(string day, int left) => Assert.Equal(left, TimeUtility.IsIntervalWeekendDay(DateTime.Parse(day)));

    [Theory]
    [InlineData("2026-12-27", "2026-12-21", true)]
    [InlineData("2026-12-27", "2026-12-28", false)]
    [InlineData("2026-12-31", "2027-01-01", true)]
    public void Weeks_cross_years(string a, string b, bool isSame) =>
        Assert.Equal(isSame, TimeUtility.IsSameWeek(DateTime.Parse(a), DateTime.Parse(b)));

    [Fact]
    public void Times_go_there_and_back()
    {
        var time = new DateTime(2026, 12, 22, 8, 30, 5);
        Assert.Equal(time, TimeUtility.FromEpochSeconds(TimeUtility.ToEpochSeconds(time)));
        Assert.Equal(TimeUtility.ToEpochSeconds(time), TimeUtility.ConvertToTimestamp("2026/12/22 08:30:05"));
        Assert.Equal(default, TimeUtility.ConvertToDateTime("12345"));
        Assert.Equal(1, TimeUtility.IntervalDay(time, time.AddHours(16)));
        Assert.Equal(0, TimeUtility.IntervalDay(time, time.AddDays(-2)));
    }

    [Fact]
    public void Days_and_weeks_begin_at_midnight()
    {
        var now = TimeUtility.GetClientCurrentDate();
        DateTime day = TimeUtility.FromEpochSeconds(TimeUtility.GetNextDayZeroTimeStamp());
        DateTime monday = TimeUtility.FromEpochSeconds(TimeUtility.GetNextMondayZeroTimeStamp());
        Assert.Equal((now.Date.AddDays(1), TimeSpan.Zero, DayOfWeek.Monday), (day, monday.TimeOfDay, monday.DayOfWeek));
        Assert.InRange((monday - now).TotalDays, 0, 7);
        Assert.Equal(
            [false, true, true, true],
            ((int[])[24, 25, 26, 27]).Select(static day => TimeUtility.IsWeekend(new DateTime(2026, 12, day)))
        );
    }

    [Theory]
    [InlineData("08:00:59", "08:01:00", 1)]
    [InlineData("08:00:00", "08:01:59", 1)]
    [InlineData("08:00:00", "07:00:00", 0)]
    public void Minutes_count_as_they_begin(string a, string b, int minutes) =>
        Assert.Equal(minutes, TimeUtility.IntervalMinutes(DateTime.Parse(a), DateTime.Parse(b)));

    [Theory]
    [InlineData(0, "00:00:00")]
    [InlineData(59, "00:00:59")]
    [InlineData(3661, "01:01:01")]
    [InlineData(-5, "00:00:00")]
    public void Durations_read_as_clocks(int seconds, string text) => Assert.Equal(text, TimeUtility.FormatSecToHMS(seconds));

    [Theory]
    [InlineData("2027-07-01 12:00", "2027-07-01 10:00")]
    [InlineData("2027-12-01 12:00", "2027-12-01 11:00")]
    // The clock skips it that night.
    [InlineData("2027-03-28 02:30", "2027-03-28 01:30")]
    public void Every_time_on_the_wall_is_some_time(string wall, string utc)
    {
        TestTime.SetTimeZone("Europe/Berlin");
        try
        {
            Assert.Equal(DateTime.Parse(utc), WallClock.ToUtc(DateTime.Parse(wall)));
        }
        finally
        {
            TestTime.SetTimeZone("UTC");
        }
    }

    [Theory]
    [InlineData("2027-03-28T00:45:00Z")]
    [InlineData("2027-10-31T00:45:00Z")]
    public void Half_an_hour_lasts_as_long_when_the_clocks_are_changed(string now)
    {
        var away = DateTimeOffset.Parse(now).UtcDateTime - WallClock.UtcNow;
        TestTime.SetTimeZone("Europe/Berlin");
        WallClock.Skip(away);
        try
        {
            Assert.Equal(30, TimeUtility.GetFutureTimeFromNow(TimeUtility.GetClientEpochTimestamp() + 1800).TotalMinutes, 0.1);
            Assert.Equal(-30, TimeUtility.GetPastTimeToNow(TimeUtility.GetClientEpochTimestamp() + 1800).TotalMinutes, 0.1);
        }
        finally
        {
            WallClock.Skip(-away);
            TestTime.SetTimeZone("UTC");
        }
    }
}
