namespace Vantry.Game;

/// <summary>Describes when a player was last online, and marks characters of the game.</summary>
public static class WhenSeen
{
    private const int c_Hour = 60;
    private const int c_Week = 7;

    /// <param name="offlineTime">When the player went offline; 0 if the player is online.</param>
    public static string Tell(int offlineTime) => offlineTime == 0
        ? $"<color=#4E9A3F>{Texts.Get("UI/Friends/Online")}</color>"
        : Since(offlineTime, static () => Texts.Get("UI/Friends/RecentlyOnline"), static hours => Texts.Get("UI/Friends/OnlineHours", hours),
            static days => Texts.Get("UI/Friends/OnlineDay", days));

    public static string TellVisit(int time) => Since(time, static () => Texts.Say("刚刚访问"), static hours => Texts.Say("{0}小时前访问", hours),
        static days => Texts.Say("{0}天前访问", days));

    public static string TellGift(int time) => Since(time, static () => Texts.Get("UI/SocialTrade/Just"), static hours => Texts.Get("UI/SocialTrade/Hourago", hours),
        static days => Texts.Get("UI/SocialTrade/Dayago", days));

    /// <summary>The badge that marks characters of the game among the players.</summary>
    public static Badge Mark(int userId) => new Badge(Texts.Say("游戏角色"), Theme.Quality[2]).Sized(128, 30).Hidden(!FriendRules.IsNeighbour(userId));

    private static string Since(int time, Func<string> lately, Func<int, string> hours, Func<int, string> days)
    {
        DateTime then = TimeUtility.ConvertToDateTime(time.ToString(CultureInfo.InvariantCulture));
        DateTime now = TimeUtility.GetClientCurrentDate();
        int minutes = TimeUtility.IntervalMinutes(then, now);
        int passed = TimeUtility.IntervalDay(then, now);
        return passed > 0 ? days(Math.Min(passed, c_Week)) : minutes < c_Hour ? lately() : hours(minutes / c_Hour);
    }
}
