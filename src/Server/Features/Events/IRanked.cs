using Google.Protobuf.Collections;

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

    public static IEnumerable<(int Id, int Score)> ScoresOf(this IRanked list, People people, Func<Player, int?> score) =>
        list
            .Players.Select(id => (Id: id, Score: list.Scores.TryGetValue(id, out int final) ? final : score(people.Peek(id)) ?? c_NoScore))
            .Where(static entry => entry.Score != c_NoScore);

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
