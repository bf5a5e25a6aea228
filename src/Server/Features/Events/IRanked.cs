using System.Runtime.CompilerServices;
using Google.Protobuf.Collections;
using Microsoft.Extensions.Caching.Memory;

namespace Vantry.Server;

/// <summary>Players who compete, as the town remembers them.</summary>
internal interface IRanked
{
    /// <summary>In the order in which they joined.</summary>
    RepeatedField<int> Players { get; }

    /// <summary>Their scores at the end. They are kept here, because the players' own data may change before all prizes are sent.</summary>
    MapField<int, int> Scores { get; }

    /// <summary>How many of the players have been sent their prize.</summary>
    int Paid { get; set; }
}

internal static class Ranked
{
    private const int c_BatchSize = 10;
    private const int c_NoScore = -1;
    private const int c_ShownPlaces = 100;
    private const int c_CacheSeconds = 600;

    private static readonly ConditionalWeakTable<People, MemoryCache> s_ScoreCaches = [];

    /// <param name="saved">The scores of those who aren't in memory: see <see cref="SavedScores"/>.</param>
    public static IEnumerable<(int Id, int Score)> ScoresOf(
        this IRanked list,
        People people,
        Func<Player, int?> score,
        Dictionary<int, int>? saved
    )
    {
        return list.Players.Select(id => (Id: id, Score: ScoreOf(id))).Where(static entry => entry.Score != c_NoScore);

        int ScoreOf(int id)
        {
            if (list.Scores.TryGetValue(id, out int finalScore))
            {
                return finalScore;
            }

            if (people.PeekCached(id) is { } player)
            {
                return score(player) ?? c_NoScore;
            }

            return saved != null && saved.TryGetValue(id, out int savedScore) ? savedScore : score(people.Peek(id)) ?? c_NoScore;
        }
    }

    /// <summary>
    /// All scores as last saved. Call it outside a player's turn, because it takes long if many compete. It also reads what lists show of the first players.
    /// </summary>
    /// <param name="key">Tells the list from all others.</param>
    public static Dictionary<int, int> SavedScores(this IRanked list, People people, string key, Func<Player, int?> score)
    {
        var (saved, first) = s_ScoreCaches
            .GetValue(people, static _ => new MemoryCache(new MemoryCacheOptions()))
            .GetOrCreate(
                (key, people.EvictionCount),
                entry =>
                {
                    entry.SetAbsoluteExpiration(TimeSpan.FromSeconds(c_CacheSeconds));
                    var scores = list
                        .Players.Where(id => !list.Scores.ContainsKey(id))
                        .Distinct()
                        .ToDictionary(static id => id, id => score(people.ReadSaved(id)) ?? c_NoScore);
                    return (
                        scores,
                        scores
                            .Concat(list.Scores)
                            .OrderByDescending(static entry => entry.Value)
                            .Take(c_ShownPlaces)
                            .Select(static entry => entry.Key)
                            .ToArray()
                    );
                }
            );
        // What lists show of players is cached for a time of its own, which may end before that of the scores.
        Array.ForEach(first, id => Friends.SnapshotOf(people, id));
        return saved;
    }

    /// <summary>
    /// Writes down the final scores of a few players, and after those of all players sends prizes to a few. Returns whether something is left.
    /// </summary>
    /// <param name="score">A player's score; null for somebody who doesn't take part any more.</param>
    public static bool SendPrizes(this IRanked list, People people, Func<Player, int?> score, Action<Player> pay)
    {
        int[] left = [.. list.Players.Where(id => !list.Scores.ContainsKey(id))];
        foreach (int id in left.Take(c_BatchSize))
        {
            list.Scores[id] = score(people.Peek(id)) ?? c_NoScore;
        }

        if (left.Length > c_BatchSize)
        {
            return true;
        }

        foreach (int id in list.Players.Skip(list.Paid).Take(c_BatchSize).ToArray())
        {
            if (list.Scores[id] != c_NoScore)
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
