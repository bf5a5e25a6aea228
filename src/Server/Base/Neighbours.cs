namespace Vantry.Server;

/// <summary>
/// The people around the players who aren't played by anybody. They have the same data and rules as players; only their actions are decided here. Features
/// register what neighbours do with <see cref="AddHabit"/>.
/// </summary>
internal sealed partial class Neighbours : Feature
{
    /// <summary>The highest number of a neighbour. Those of players are higher.</summary>
    public const int LastId = FriendRules.LastNeighbour;

    private const int c_StepSeconds = 600;
    private static readonly List<(Func<Temper, float> Rate, Action<Player, Player> Act, string When)> s_Habits = [];

    [ThreadStatic]
    private static int s_Time;

    public Neighbours() =>
        Schedule(
            static player =>
            {
                int next = player.Get<NeighboursData>().Next;
                // If the next time is too far ahead, the clock was set back.
                return player.AdjustDueTime(next > World.Now + World.Day ? 1 : Math.Max(1, next));
            },
            SimulateNeighbours
        );

    /// <summary>The time of a neighbour's action. It is earlier than now if the action is made up for the time when the player was away.</summary>
    public static int ActionTime => s_Time > 0 ? s_Time : World.Now;

    public static IEnumerable<int> Ids => World.Rows<NeighbourRow>().Select(static row => row.ID);

    public static bool Contains(int id) => FriendRules.IsNeighbour(id);

    public static NeighbourRow RowOf(int id) => World.Rows<NeighbourRow>().First(row => row.ID == id);

    /// <summary>How a neighbour behaves: as the row of their temper says, with exceptions in their own row.</summary>
    public static Temper TemperOf(int id)
    {
        var row = RowOf(id);
        var temper = World.Rows<Temper>().First(temper => temper.ID == row.Temper);
        return new Temper(
            temper.ID,
            row.Reply.Count > 0 ? row.Reply : temper.Reply,
            row.Answers ?? temper.Answers,
            row.Water ?? temper.Water,
            row.Write ?? temper.Write,
            row.Visit ?? temper.Visit,
            row.Gives ?? temper.Gives,
            row.Returns ?? temper.Returns,
            row.Stalls ?? temper.Stalls,
            row.Loots ?? temper.Loots,
            row.Asks ?? temper.Asks,
            row.Helps.Count > 0 ? row.Helps : temper.Helps,
            row.Willing ?? temper.Willing,
            row.Donates ?? temper.Donates,
            row.Tasks ?? temper.Tasks,
            row.Talks ?? temper.Talks,
            row.Wishes ?? temper.Wishes
        );
    }

    /// <summary>Registers an action of neighbours towards players. It follows the rules for players, and is skipped if these refuse it.</summary>
    /// <param name="rate">How often a neighbour does it a day.</param>
    /// <param name="when">The name of the action in the neighbours' rows, where some have certain hours for it.</param>
    public static void AddHabit(Func<Temper, float> rate, Action<Player, Player> act, string when = "") => s_Habits.Add((rate, act, when));

    /// <summary>
    /// Lets a neighbour act at a time, which may be over: see <see cref="ActionTime"/>. If the rules for players refuse the action, nothing happens.
    /// </summary>
    public static void Act(int time, Action act)
    {
        try
        {
            s_Time = time;
            act();
        }
        catch (Refused)
        {
            // Somebody else may have done it before.
        }
        finally
        {
            s_Time = 0;
        }
    }

    /// <summary>Whether a neighbour is awake at a time.</summary>
    public static bool IsOnline(int id, int time)
    {
        var row = RowOf(id);
        var clock = ClockAt(time);
        return (row.Days.Count == 0 || row.Days.Contains((int)clock.DayOfWeek))
            && row.Up.Exists(hours => IsWithin(hours, clock.Hour))
            && (row.Minutes == 0 || clock.Minute < row.Minutes);
    }

    /// <summary>When a neighbour is awake next: at the given time, or at a full hour after it.</summary>
    public static int NextOnline(int id, int time) =>
        IsOnline(id, time)
            ? time
            : Enumerable
                .Range(1, 7 * 24)
                .Select(hours => (time / World.Hour + hours) * World.Hour)
                .FirstOrDefault(hour => IsOnline(id, hour), time);

    /// <summary>A random generator that depends only on the seeds. Its results can be repeated, so they don't have to be saved.</summary>
    public static Random SeededRandom(params ReadOnlySpan<int> seeds)
    {
        uint seed = 2166136261;
        foreach (int part in seeds)
        {
            seed = (seed ^ (uint)part) * 16777619 ^ seed >> 13;
        }

        return new Random((int)seed);
    }

    /// <summary>A random number in a range, including both ends.</summary>
    public static int RandomInRange(List<int> range, params ReadOnlySpan<int> seeds) => SeededRandom(seeds).Next(range[0], range[1] + 1);

    private static DateTime ClockAt(int time) => WallClock.ToLocal(DateTime.UnixEpoch.AddSeconds(time));

    // Whether an hour is in a range, which may go over midnight.
    public static bool IsWithin(List<int> hours, int hour) =>
        hours[0] < hours[1] ? hours[0] <= hour && hour < hours[1] : hours[0] <= hour || hour < hours[1];

    // How many hours a range has. One that ends where it begins has the whole day.
    private static int LengthOf(List<int> hours)
    {
        int length = (hours[1] - hours[0] + 24) % 24;
        return length > 0 ? length : 24;
    }

    // Every ten minutes, each neighbour who is awake may do something. If the player was away, the last day at most is made up for.
    private static void SimulateNeighbours(Player player)
    {
        var data = player.Get<NeighboursData>();
        int step = (data.Next == 0 ? World.Now : Math.Max(World.CapAtNow(data.Next), World.Now - World.Day)) / c_StepSeconds;
        int time = step * c_StepSeconds;
        if (data.Next > 0)
        {
            foreach (int id in Ids.Where(id => IsOnline(id, time)))
            {
                var row = RowOf(id);
                var temper = TemperOf(id);
                for (int habit = 0; habit < s_Habits.Count; habit++)
                {
                    var (rate, act, when) = s_Habits[habit];
                    var hours = row.When.TryGetValue(when, out var own) ? [own] : row.Up;
                    float steps = hours.Sum(LengthOf) * World.Hour / c_StepSeconds;
                    if (
                        hours.Exists(each => IsWithin(each, ClockAt(time).Hour))
                        && SeededRandom(player.UserId, id, habit, step).NextSingle() < rate(temper) / steps
                    )
                    {
                        Act(time, () => act(player.People[id], player));
                    }
                }
            }
        }

        data.Next = (step + 1) * c_StepSeconds;
    }
}
