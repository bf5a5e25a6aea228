/*
 * Carries a late-game player's save across a change of the config tables, in both directions, and
 * checks that an elf or a thing with an unknown id is set aside and comes back. AllTables wraps
 * the live lists and maps in Table objects that remember their rows, and Fill empties and refills
 * them in place. Play runs the due events and the reading requests and gathers what they throw.
 * The tables are shared with the code under test, so the large test has to put them back when it
 * ends.
 */
using System.Collections;
using Google.Protobuf;
using Vantry.Config;
using Vantry.Protocol;
using Vantry.Server;

namespace Vantry.Tests.Server;

/// <summary>Players of every age go on after an update that adds rows to all tables, or takes some away.</summary>
public sealed class VersionsTest : PlayerTest
{
    private const int c_Week = 7 * World.Day;
    private const int c_Weeks = 8;
    private const int c_Level = 40;
    private const int c_EachThird = 3;

    // Other tables or the calendar refer to rows of these tables, so single rows can't be removed.
    private static readonly HashSet<string> s_ReferencedTables =
    [
        "DTElfConfig",
        "DTItemDef",
        "DTProduct",
        "DTUserPersonality",
        "DTCompeteRankReward",
        "DTHomeItemDef",
        "DTRewardGroup",
        "DTLimitTask",
        "DTRankConfig",
        "DTThemedEventGame",
        nameof(NeighbourRow),
        nameof(Temper),
        nameof(Letter),
        nameof(RankingRow),
        nameof(FortnightLook),
        nameof(DailyLotsRow),
        nameof(SevenDaysRow),
    ];

    [Theory]
    [InlineData("adds")]
    [InlineData("removes")]
    public void Whoever_played_before_an_update_plays_on(string update)
    {
        // AllTables is lazy and a Table remembers the rows it finds when it is made, so all of
        // them must be made here, before the first Fill thins anything out.
        var tables = AllTables().ToArray();
        // Guards the reflection in AllTables: if it matched nothing, the test would pass without
        // having changed a table.
        Assert.True(tables.Length > 100);
        List<string> faults = [];
        try
        {
            // Each week has other events.
            for (int week = 0; week < c_Weeks; week++)
            {
                // Assigned, not added, which drops the days the inner loop has moved on: week 3
                // starts at day 21, wherever week 2 ended.
                World.ClockOffset = week * c_Week;
                // For "adds" the player begins with thinned tables and later gets whole ones; for
                // "removes" it is the other way round.
                Array.ForEach(tables, table => table.Fill(update == "removes"));
                var before = new Player(1, World.NewPlayerData());
                LateGame.PrepareIsland(before, c_Level);
                // These faults go into lists nobody reads, as only play after the update counts.
                // The second pass meets the state that the first one left.
                Play(before, []);
                Play(before, []);
                Array.ForEach(tables, table => table.Fill(update == "adds"));
                // Going through bytes leaves the new player with just what the save format holds,
                // and no object shared with the old one.
                var player = new Player(1, PlayerData.Parser.ParseFrom(before.GetSaveData().ToByteArray()));
                // The same day, the next one, and when most events have ended.
                foreach (int time in (int[])[0, World.Day, 2 * c_Week, 2 * c_Week])
                {
                    // The steps add up: play happens 0, 1, 15 and 29 days after the start of the
                    // week.
                    World.ClockOffset += time;
                    Play(player, faults);
                }
            }
        }
        finally
        {
            Array.ForEach(tables, static table => table.Fill(true));
        }

        Assert.True(faults.Count == 0, string.Join('\n', faults));
    }

    [Fact]
    public void An_elf_that_only_another_version_has_stays_away_until_then()
    {
        var elf = m_Player.Data.Elfs[0];
        (int? known, int all) = (elf.ConfigId, m_Player.Data.Elfs.Count);
        elf.ConfigId = 199999;
        var here = new Player(1, m_Player.GetSaveData().Clone()).Data;
        Assert.Equal(all - 1, here.Elfs.Count);
        // Single also proves that the elf was set aside and not dropped. With its old id back, the
        // next Player counts it among the elfs again.
        here.UnknownElfs.Single().ConfigId = known;
        Assert.Equal(all, new Player(1, here).Data.Elfs.Count);
    }

    [Fact]
    public void A_thing_that_only_another_version_has_keeps_nobody_out_and_comes_back_with_it()
    {
        var thing = m_Player.Island.Items[0];
        (uint known, int all) = (thing.ConfigId, m_Player.Island.Items.Count);
        thing.ConfigId = 299999;
        var here = new Player(1, m_Player.GetSaveData().Clone());
        Assert.Equal(all - 1, here.Island.Items.Count);
        here.UnknownItems.Single().ConfigId = known;
        // The thing returns under its old ItemId but not to its old place: it is expected among
        // the waiting ones.
        var back = new Player(1, here.GetSaveData().Clone()).Island;
        Assert.Equal((all, ItemLocation.Waiting), (back.Items.Count, back.Get(thing.ItemId).Location));
    }

    // Lets everything happen that is due, and asks everything that only reads.
    private static void Play(Player player, List<string> faults)
    {
        var due = Feature.DueEvents.Select(static due => (due.Name, new Action<Player>(player => due.CatchUp(player))));
        var questions = Feature.Queries.Select(static id =>
            (MessageTypes.RequestOf(id)!.Name, new Action<Player>(player => Feature.Answer(player, id, [])))
        );
        // Due events go first, then the requests. A refusal is accepted from requests alone, whose
        // names begin with C_; from a due event it counts as a fault. Going on after a fault lets
        // one run report them all.
        foreach (var (name, act) in due.Concat(questions))
        {
            try
            {
                act(player);
            }
            catch (Refused) when (name.StartsWith("C_", StringComparison.Ordinal))
            {
                // Some functions aren't open to the player.
            }
            catch (Exception error)
            {
                faults.Add($"{name}: {error}");
            }
        }
    }

    private static IEnumerable<Table> AllTables()
    {
        foreach (
            var property in typeof(Tables)
                .GetProperties()
                .Where(static each => each.Name.StartsWith("DT", StringComparison.Ordinal) && !s_ReferencedTables.Contains(each.Name))
        )
        {
            object table = property.GetValue(World.Tables)!;
            // Properties without both a map and a list are passed over, since Fill has to change
            // the two together.
            if (
                table.GetType().GetProperty("DataMap")?.GetValue(table) is IDictionary map
                && table.GetType().GetProperty("DataList")!.GetValue(table) is IList rows
            )
            {
                yield return new Table(rows, map);
            }
        }

        foreach (var type in ServerRows.Types.Where(static type => !s_ReferencedTables.Contains(type.Name)))
        {
            // Rows is generic, so it is called by reflection for each row type. These rows come
            // without a map, and an empty one stands in.
            yield return new Table(
                (IList)typeof(World).GetMethod(nameof(World.Rows))!.MakeGenericMethod(type).Invoke(null, [])!,
                new Hashtable()
            );
        }
    }

    /// <summary>All rows of a table, so that some can be taken away and put back.</summary>
    private sealed class Table(IList rows, IDictionary map)
    {
        private readonly object[] m_Rows = [.. rows.Cast<object>()];
        private readonly (object Key, object Row)[] m_Keys = [.. map.Keys.Cast<object>().Select(key => (key, map[key]!))];

        public void Fill(bool isWhole)
        {
            rows.Clear();
            map.Clear();
            // Leaves out the rows at 1, 4, 7 and so on: of seven rows, 0, 2, 3, 5 and 6 stay. A
            // table with a single row keeps it.
            HashSet<object> left = [.. isWhole ? [] : m_Rows.Where(static (_, i) => i % c_EachThird == 1)];
            foreach (object row in m_Rows.Where(row => !left.Contains(row)))
            {
                rows.Add(row);
            }

            // Chosen by row and not by key, so that the map loses the same rows as the list.
            foreach (var (key, row) in m_Keys.Where(each => !left.Contains(each.Row)))
            {
                map.Add(key, row);
            }
        }
    }
}
