using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Util;

/// <summary>Amounts and times as players read them.</summary>
public sealed class AmountTextsTest : Engine.EngineTest
{
    private const int c_Minute = 60;

    private readonly LocalizationComponent m_Texts;

    public AmountTextsTest()
    {
        m_Texts = Framework.Register(new LocalizationComponent { Language = Language.ChineseSimplified });
        // One text to a line, with a tab between key and text. Single letters keep the expected
        // strings short.
        m_Texts.Load("Time/Day\td\nTime/Hour\th\nTime/Minute\tm\nTime/Second\ts\nCommon/Unit/Small\t万\nCommon/Unit/Large\t亿");
    }

    [Fact]
    public void A_server_that_lacks_a_sentence_takes_none_away()
    {
        // Loading again replaces the keys it names and leaves the others, so Time/Hour survives.
        m_Texts.Load("Time/Day\tday");
        Assert.Equal(("day", "h"), (m_Texts.Get("Time/Day"), m_Texts.Get("Time/Hour")));
    }

    /// <summary>
    /// The room counts characters, the unit included. 123456 is 12.3万 in five and 12万 in four; in
    /// two not even that fits, so all digits are written. 199600 is 19.96万, which becomes 20万 and
    /// not 20.0万.
    /// </summary>
    [Theory]
    [InlineData(9999, 4, "9999")]
    [InlineData(12500, 4, "1.2万")]
    [InlineData(123456, 5, "12.3万")]
    [InlineData(123456, 4, "12万")]
    [InlineData(123456, 2, "123456")]
    [InlineData(199600, 5, "20万")]
    [InlineData(100_000_000, 6, "1亿")]
    [InlineData(150_000_000, 6, "1.5亿")]
    [InlineData(-123456, 3, "-123456")]
    public void Amounts_fit_their_place(int amount, int room, string text) =>
        Assert.Equal(text, GameUtility.ConversionUnitOfQuantity(amount, room));

    [Theory]
    [InlineData(1500, 3, "1万")]
    [InlineData(12_345, 4, "12万")]
    [InlineData(2_500_000, 6, "2.5亿")]
    public void English_counts_in_thousands(int amount, int room, string text)
    {
        // Only the steps change, not the loaded unit texts: here 万 stands for a thousand and 亿 for
        // a million. 1500 would be 1.5万, but that takes four characters and there is room for
        // three.
        m_Texts.Language = Language.English;
        Assert.Equal(text, GameUtility.ConversionUnitOfQuantity(amount, room));
    }

    // Each way to say a time: its parts, the largest two, two with leading zeros, and hours.
    [Theory]
    [InlineData(0, "0s", "0s", "00m00s", "0m0s")]
    [InlineData(59, "59s", "59s", "00m59s", "0m59s")]
    [InlineData(2 * c_Minute, "2m", "2m", "02m00s", "2m0s")]
    [InlineData(World.Hour + 2 * c_Minute + 3, "1h2m3s", "1h2m", "01h02m", "1h2m")]
    [InlineData(2 * World.Day + 3, "2d3s", "2d", "02d00h", "0h0m")]
    [InlineData(World.Day + 5 * World.Hour + c_Minute, "1d5h1m", "1d5h", "01d05h", "5h1m")]
    public void Durations_are_told(int seconds, string whole, string largest, string padded, string hours) =>
        Assert.Equal(
            (whole, largest, padded, hours),
            (
                TimeUtility.FormatSecToHMS_Ch(seconds),
                TimeUtility.SecondToHHMMSS(seconds),
                TimeUtility.FormatTime(seconds),
                TimeUtility.FormatTimeSpanToDayCh(seconds)
            )
        );

    [Fact]
    public void Korean_sets_units_apart()
    {
        // The unit texts stay the same, so the spaces come from the language alone.
        m_Texts.Language = Language.Korean;
        const int c_Duration = World.Day + 5 * World.Hour + c_Minute;
        Assert.Equal(("1d 5h 1m", "1d 5h"), (TimeUtility.FormatSecToHMS_Ch(c_Duration), TimeUtility.SecondToHHMMSS(c_Duration)));
    }

    // Half a second of it passes at most.
    [Theory]
    [InlineData(-5, "0s", "0m", "0h0m0s", "0d", "00h00m00s")]
    [InlineData(5 * c_Minute + 3, "5m2s", "5m2s", "0h5m2s", "1d", "00h05m02s")]
    [InlineData(3 * World.Hour + 1, "3h", "3h", "3h0m0s", "1d", "03h00m00s")]
    [InlineData(2 * World.Day + World.Hour + 1, "2d1h", "2d", "2d1h0m", "3d", "01h00m00s")]
    public void What_is_left_is_told(int seconds, string largest, string one, string three, string days, string clock)
    {
        // In the middle of a second, so that the next one doesn't begin meanwhile.
        var half = TimeSpan.FromSeconds(1.5) - TimeSpan.FromTicks(SyncServerTimeMgr.UtcNow.Ticks % TimeSpan.TicksPerSecond);
        // The clock stops short of no boundary: at 0.2 seconds into a second it skips 1.3 and
        // stands in the middle of the next one.
        WallClock.Skip(half);
        // The cast drops the half second, so 303 seconds ahead is really 302.5 away and reads
        // 5m2s.
        int end = (int)TimeUtility.GetClientEpochTimestamp() + seconds;
        // The fourth form counts a day that has begun as a whole one, so 3 hours are 1d. The last
        // leaves days out: 2 days and 1 hour read 01h00m00s.
        string[] told =
        [
            TimeUtility.FormatNowLeftTime_DayCh(end),
            TimeUtility.FormatNowLeftTime_Day(end),
            TimeUtility.FormatNowLeftTime_Day_Plus(end),
            TimeUtility.FormatNowLeftTime_Day_Ultra(end),
            TimeUtility.FormatNowLeftTime_zh(end),
        ];
        // Moved back before the comparison, so that a failing assertion doesn't leave the clock
        // shifted.
        WallClock.Skip(-half);
        Assert.Equal([largest, one, three, days, clock], told);
    }
}
