namespace Vantry.Game;

/// <summary>Describes when a player was last online, and marks characters of the game.</summary>
public static class LastSeen
{
    private const int c_MinutesPerHour = 60;
    private const int c_MinutesPerDay = 24 * c_MinutesPerHour;
    private const int c_DaysPerWeek = 7;

    /// <param name="offlineTime">When the player went offline; 0 if the player is online.</param>
    public static string DescribeOnline(int offlineTime) =>
        offlineTime == 0
            ? $"<color=#4E9A3F>{Texts.Get("UI/Friends/Online")}</color>"
            : DescribeElapsed(
                offlineTime,
                static () => Texts.Get("UI/Friends/RecentlyOnline"),
                static hours => Texts.Get("UI/Friends/OnlineHours", hours),
                static days => Texts.Get("UI/Friends/OnlineDay", days)
            );

    public static string DescribeVisit(int time) =>
        DescribeElapsed(
            time,
            static () => Texts.Get("UI/Friends/VisitedNow"),
            static hours => Texts.Get("UI/Friends/VisitedHours", hours),
            static days => Texts.Get("UI/Friends/VisitedDays", days)
        );

    public static string DescribeGift(int time) =>
        DescribeElapsed(
            time,
            static () => Texts.Get("UI/SocialTrade/Just"),
            static hours => Texts.Get("UI/SocialTrade/Hourago", hours),
            static days => Texts.Get("UI/SocialTrade/Dayago", days)
        );

    /// <summary>The badge that marks characters of the game among the players.</summary>
    public static Badge CreateNeighbourBadge(int userId) =>
        new Badge(Texts.Get("UI/Friends/GameCharacter"), Theme.Quality[2]).Sized(160, 30).Hidden(!FriendRules.IsNeighbour(userId));

    private static string DescribeElapsed(int time, Func<string> lately, Func<int, string> hours, Func<int, string> days)
    {
        DateTime then = TimeUtility.ConvertToDateTime(time.ToString(CultureInfo.InvariantCulture));
        DateTime now = TimeUtility.GetClientCurrentDate();
        int minutes = TimeUtility.IntervalMinutes(then, now);
        return minutes switch
        {
            < c_MinutesPerHour => lately(),
            < c_MinutesPerDay => hours(minutes / c_MinutesPerHour),
            _ => days(Math.Min(minutes / c_MinutesPerDay, c_DaysPerWeek)),
        };
    }
}
