namespace Vantry.Server;

/// <summary>
/// Protects minors where the law asks for it (<see cref="IsOn"/>): only players with a known identity may play, and minors only an hour on three evenings a
/// week. This stands in for the authority that checks identities: it accepts every valid number.
/// </summary>
internal static class MinorProtection
{
    private const int c_Unknown = -1;
    private const int c_Verified = 0;
    private const int c_UnderWay = 1;
    private const int c_NotReal = 2;
    private const int c_DecisionSeconds = 3;
    private const int c_AdultAge = 18;
    private const int c_PlaytimeHour = 20;

    public static bool IsOn { get; set; }

    public static void VerifyIdentity(Player player, string name, string number)
    {
        var data = player.Get<MinorsData>();
        if (data.IsReal)
        {
            // An identity that was accepted can't be changed, or minors could make themselves older.
            return;
        }

        data.IsReal = IDCardValidator.CheckName(name) && IDCardValidator.Validate(number);
        data.GrownUpAt = data.IsReal
            ? (long)(WallClock.ToUtc(IDCardValidator.BirthDateOf(number)!.Value.AddYears(c_AdultAge)) - DateTime.UnixEpoch).TotalSeconds
            : 0;
        data.DecidedAt = World.Now + c_DecisionSeconds;
    }

    public static Status StatusOf(Player player)
    {
        var data = player.Get<MinorsData>();
        data.DecidedAt = Math.Min(data.DecidedAt, World.Now + c_DecisionSeconds);
        return !IsOn ? new Status(c_Verified, 1, 0)
            : data.DecidedAt == 0 ? new Status(c_Unknown, 0, 0)
            : World.Now < data.DecidedAt ? new Status(c_UnderWay, 0, 0)
            : !data.IsReal ? new Status(c_NotReal, 0, Refusal.NumberIsWrong)
            : World.Now >= data.GrownUpAt ? new Status(c_Verified, 1, 0)
            : IsPlaytime() ? new Status(c_Verified, 2, 0)
            : new Status(c_Verified, 0, Refusal.MinorNotNow);
    }

    private static bool IsPlaytime()
    {
        var now = WallClock.ToLocal(DateTime.UnixEpoch.AddSeconds(World.Now));
        return now.Hour == c_PlaytimeHour && now.DayOfWeek is (DayOfWeek.Friday or DayOfWeek.Saturday or DayOfWeek.Sunday);
    }

    /// <summary>The names are those that the client reads.</summary>
    public sealed record Status(int verifyStatus, int userAntiAddictionStatus, int messageCode)
    {
        public bool MayPlay() => verifyStatus == c_Verified && userAntiAddictionStatus > 0;
    }
}
