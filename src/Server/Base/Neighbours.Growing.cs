/*
 * Places a neighbour on the Growth table by a day count and derives level, power, comfort and the
 * like from it. GrowthOf turns the starting level and the hours since registration into that day,
 * and At reads the table there. Grow writes the results into the neighbour's data, so it has to
 * run before that data is used.
 */
namespace Vantry.Server;

// How neighbours make progress. It depends on the time since a player on this server first met them.
internal sealed partial class Neighbours
{
    /// <summary>What a neighbour has reached by now.</summary>
    public static Growth GrowthOf(Player neighbour)
    {
        var row = RowOf(neighbour.UserId);
        var rows = World.Rows<Growth>();
        // Only changes each hour. Otherwise the neighbour's data would be saved after each request.
        float age = (World.Now / World.Hour - neighbour.Data.RegisteredAt / World.Hour) * row.Pace * World.Hour / World.Day;
        // The inner call finds the day that belongs to the starting level. With rows for day 0,
        // level 1 and day 10, level 11, level 6 starts at day 5. Five days at pace 0.5 make it
        // 7.5, so the level is 8.5, cut to 8.
        return At(rows, static each => each.Day, At(rows, static each => each.Level, row.Level).Day + Math.Max(0, age));
    }

    /// <summary>Updates a neighbour's data before it is used.</summary>
    public static void Grow(Player neighbour)
    {
        var row = RowOf(neighbour.UserId);
        var data = neighbour.Data;
        // Has to come before GrowthOf, which would otherwise count the age from time 0.
        if (data.RegisteredAt == 0)
        {
            data.RegisteredAt = World.Now;
        }

        var now = GrowthOf(neighbour);
        data.Level = now.Level;
        neighbour[CurrencyType.Power] = (int)(now.Power * (row.Power > 0 ? row.Power : 1));
        neighbour[CurrencyType.Comfort] = now.Comfort;
        neighbour[CurrencyType.HandbookPoint] = now.Handbook;
        data.ShownElfs.Clear();
        data.ShownElfs.AddRange(row.Elves.Select(chain => ElfOf(chain, now.Elf)));
        if (!IsOnline(neighbour.UserId, World.Now))
        {
            // Goes back hour by hour, beginning with the current one. At 10:40, with 30 minutes
            // awake per hour, 10:00 matches and the result is 10:30.
            int last = Enumerable
                .Range(0, 7 * 24)
                .Select(static hours => (World.Now / World.Hour - hours) * World.Hour)
                .FirstOrDefault(hour => IsOnline(neighbour.UserId, hour));
            data.LastSeenAt = last + (row.Minutes > 0 ? row.Minutes * 60 : World.Hour);
        }
    }

    // Values between two rows are interpolated.
    private static Growth At(IReadOnlyList<Growth> rows, Func<Growth, float> by, float value)
    {
        // Rows must ascend. Below the first row or past the last, both ends are the same row, so
        // nothing is interpolated.
        var from = rows.Last(row => by(row) <= value || row == rows[0]);
        var to = rows.FirstOrDefault(row => by(row) > value, from);
        float part = to == from ? 0 : Math.Clamp((value - by(from)) / (by(to) - by(from)), 0, 1);
        int Part(Func<Growth, int> of) => (int)(of(from) + (of(to) - of(from)) * part);
        return new Growth(
            Part(static row => row.Level),
            from.Day + (to.Day - from.Day) * part,
            Part(static row => row.Power),
            Part(static row => row.Handbook),
            Part(static row => row.Comfort),
            Part(static row => row.Favour),
            Part(static row => row.Plots),
            Part(static row => row.Areas),
            Part(static row => row.Thing),
            Part(static row => row.Elf),
            Part(static row => row.Hut),
            Part(static row => row.Tree),
            Part(static row => row.Stall)
        );
    }

    private static int ElfOf(int chain, int level) =>
        World
            .Tables.DTElfConfig.DataList.Where(row => row.KeyChain == chain && row.Level <= Math.Max(1, level))
            .MaxBy(static row => row.Level)
            ?.ID
        ?? 0;
}
