using System.Runtime.CompilerServices;
using Google.Protobuf.Collections;
using Microsoft.Extensions.Caching.Memory;

namespace Vantry.Server;

/// <summary>Players who compete, as the town remembers them.</summary>
internal interface IRanked
{
    /// <summary>In the order in which they joined.</summary>
    RepeatedField<int> Players { get; }

    /// <summary>What they had at the end. They may forget it before all prizes are sent.</summary>
    MapField<int, int> Scores { get; }

    /// <summary>How many of the players have been sent their prize.</summary>
    int Paid { get; set; }
}

internal static class Ranked
{
    private const int c_Few = 10;
    private const int c_Out = -1;
    private const int c_Shown = 100;
    private const int c_Remembered = 600;

    private static readonly ConditionalWeakTable<People, MemoryCache> s_Saved = [];

    /// <param name="saved">The scores of those who aren't in memory: see <see cref="SavedScores"/>.</param>
    public static IEnumerable<(int Id, int Score)> ScoresOf(this IRanked list, People people, Func<Player, int?> score, Dictionary<int, int>? saved) => list.Players
        .Select(id => (Id: id, Score: list.Scores.TryGetValue(id, out int last) ? last
            : people.Recall(id) is { } player ? score(player) ?? c_Out
            : saved?.TryGetValue(id, out last) == true ? last : score(people.See(id)) ?? c_Out)).Where(static each => each.Score != c_Out);

    /// <summary>All scores as last saved. They are read before a player's turn, with the cards of the first, because it takes long if many compete.</summary>
    /// <param name="key">Tells the list from all others.</param>
    public static Dictionary<int, int> SavedScores(this IRanked list, People people, string key, Func<Player, int?> score)
    {
        var (saved, first) = s_Saved.GetValue(people, static _ => new MemoryCache(new MemoryCacheOptions())).GetOrCreate((key, people.Releases), entry =>
        {
            entry.SetAbsoluteExpiration(TimeSpan.FromSeconds(c_Remembered));
            var scores = list.Players.Where(id => !list.Scores.ContainsKey(id)).Distinct().ToDictionary(static id => id, id => score(people.Read(id)) ?? c_Out);
            return (scores, scores.Concat(list.Scores).OrderByDescending(static each => each.Value).Take(c_Shown).Select(static each => each.Key).ToArray());
        });
        // Cards are remembered for a time of their own, which may end before that of the scores.
        Array.ForEach(first, id => Friends.SketchOf(people, id));
        return saved;
    }

    /// <summary>Sends prizes to a few players, after all scores are taken down, which are a few at a time as well. Returns whether some are left.</summary>
    /// <param name="score">A player's score; null for somebody who doesn't take part any more.</param>
    public static bool Pay(this IRanked list, People people, Func<Player, int?> score, Action<Player> pay)
    {
        int[] left = [.. list.Players.Where(id => !list.Scores.ContainsKey(id))];
        foreach (int id in left.Take(c_Few))
        {
            list.Scores[id] = score(people.See(id)) ?? c_Out;
        }

        if (left.Length > c_Few)
        {
            return true;
        }

        foreach (int id in list.Players.Skip(list.Paid).Take(c_Few).ToArray())
        {
            if (list.Scores[id] != c_Out)
            {
                pay(people[id]);
            }

            list.Paid++;
        }

        return list.Paid < list.Players.Count;
    }
}

public sealed partial class RankedListData : IRanked;

public sealed partial class BallPlayersData : IRanked;
