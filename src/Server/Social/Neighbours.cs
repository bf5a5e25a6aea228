namespace Vantry.Server;

/// <summary>
/// Those who live around the players without being played by anybody. They are people like all others, and what happens to them goes by the same rules;
/// only their hands are moved here. A feature says what they do by <see cref="Do"/>.
/// </summary>
internal sealed class Neighbours : Feature
{
    /// <summary>The numbers of players are higher.</summary>
    public const int Last = 999999;

    private const int c_First = 900001, c_Day = 86400, c_Hour = 3600;
    private static readonly List<(Func<Temper, float> Rate, Action<Player, Player> Act)> s_Habits = [];

    public Neighbours() => Due(static player => player.Of<NeighboursData>().Next is var next && next > World.Now + c_Hour ? 1 : Math.Max(1, next), Live);

    public static IEnumerable<int> Ids => World.Rows<NeighbourRow>().Select(static row => row.ID);

    public static bool Are(int id) => id is >= c_First and <= Last;

    public static NeighbourRow RowOf(int id) => World.Rows<NeighbourRow>().First(row => row.ID == id);

    public static Temper TemperOf(int id) => World.Rows<Temper>().First(temper => temper.ID == RowOf(id).Temper);

    /// <summary>Says what neighbours do to players, as if they had asked for it themselves. Nothing is too rude: what the rules refuse doesn't happen.</summary>
    /// <param name="rate">How often on a day on which they are up.</param>
    public static void Do(Func<Temper, float> rate, Action<Player, Player> act) => s_Habits.Add((rate, act));

    /// <summary>Whether one is up at a time.</summary>
    public static bool IsUp(int id, int time)
    {
        var row = RowOf(id);
        var clock = DateTime.UnixEpoch.AddSeconds(time).ToLocalTime();
        return (row.Days.Count == 0 || row.Days.Contains((int)clock.DayOfWeek)) && row.Up.Exists(hours => hours[0] <= clock.Hour && clock.Hour < hours[1]);
    }

    /// <summary>The same throw for the same people at the same time, so that nothing has to be remembered of it.</summary>
    public static Random Dice(params ReadOnlySpan<int> seeds)
    {
        uint seed = 2166136261;
        foreach (int each in seeds)
        {
            seed = (seed ^ (uint)each) * 16777619 ^ seed >> 13;
        }
        return new Random((int)seed);
    }

    /// <summary>They get on in their own time.</summary>
    public static void Grow(Player neighbour)
    {
        var row = RowOf(neighbour.UserId);
        var (data, rows) = (neighbour.Data, World.Rows<Growth>());
        if (data.RegisteredAt == 0)
        {
            data.RegisteredAt = World.Now;
            foreach (int mark in (ReadOnlySpan<int>)[row.Head, row.Frame, row.Epithet])
            {
                PlayerMarks.Add(data, mark);
                PlayerMarks.PutOn(data, mark);
            }
        }
        float day = rows.Last(each => each.Level <= row.Level).Day + Math.Max(0, World.Now - data.RegisteredAt) * row.Pace / c_Day;
        var now = rows.Last(each => each.Day <= day || each == rows[0]);
        data.Level = Math.Max(row.Level, now.Level);
        (neighbour[CurrencyType.Power], neighbour[CurrencyType.Comfort], neighbour[CurrencyType.HandbookPoint]) = (now.Power, now.Comfort, now.Handbook);
        if (!IsUp(neighbour.UserId, World.Now))
        {
            // Whole hours: what changed with every question would be written each time.
            data.LastSeenAt = Enumerable.Range(0, 7 * 24).Select(static hours => (World.Now / c_Hour - hours) * c_Hour).FirstOrDefault(time => IsUp(neighbour.UserId, time - 1));
        }
    }

    // Each hour everybody who is up may do each thing; a day is made up for at most.
    private static void Live(Player player)
    {
        var data = player.Of<NeighboursData>();
        int hour = (data.Next == 0 ? World.Now : Math.Max(World.Past(data.Next), World.Now - c_Day)) / c_Hour;
        if (data.Next > 0)
        {
            foreach (int id in Ids.Where(id => IsUp(id, hour * c_Hour)))
            {
                float hours = RowOf(id).Up.Sum(static each => each[1] - each[0]);
                for (int habit = 0; habit < s_Habits.Count; habit++)
                {
                    if (Dice(player.UserId, id, habit, hour).NextSingle() < s_Habits[habit].Rate(TemperOf(id)) / hours)
                    {
                        try
                        {
                            s_Habits[habit].Act(player.People[id], player);
                        }
                        catch (Refused)
                        {
                            // They may do no more than players.
                        }
                    }
                }
            }
        }
        data.Next = (hour + 1) * c_Hour;
    }
}
