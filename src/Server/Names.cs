using System.Collections.Concurrent;

namespace Vantry.Server;

/// <summary>The names of all players. Searching them takes long if there are many, so it is done while others act.</summary>
internal sealed class Names
{
    private const int c_SampleSeconds = 600;
    private readonly ConcurrentDictionary<int, string> m_Names;

    // The keys of m_Names as a list, to pick some at random.
    private readonly List<int> m_Ids;

    public Names(IEnumerable<KeyValuePair<int, string>> names)
    {
        m_Names = new(names);
        m_Ids = [.. m_Names.Keys];
    }

    /// <summary>Players with this number, or with the text in their name. The shortest names come first, because they match best.</summary>
    public int[] Find(string text, int most)
    {
        int number = int.TryParse(text, CultureInfo.InvariantCulture, out int id) ? id : 0;
        return
        [
            .. m_Names
                .Where(each => each.Key == number || each.Value.Contains(text, StringComparison.OrdinalIgnoreCase))
                .OrderBy(static each => each.Value.Length)
                .Take(most)
                .Select(static each => each.Key),
        ];
    }

    /// <summary>
    /// Up to so many random players. They stay the same for a while, because whoever looks at them has their records read. Call it only in a player's turn.
    /// </summary>
    public IEnumerable<int> Sample(int count)
    {
        var dice = new Random(World.Now / c_SampleSeconds);
        return m_Ids.Count <= count ? m_Ids : Enumerable.Range(0, count).Select(_ => m_Ids[dice.Next(m_Ids.Count)]).Distinct();
    }

    /// <summary>Remembers a player's new name. Call it only in a player's turn.</summary>
    public void Learn(int id, string name)
    {
        if (name != "" && m_Names.TryAdd(id, name))
        {
            m_Ids.Add(id);
        }
        else if (name != "")
        {
            m_Names[id] = name;
        }
    }
}
