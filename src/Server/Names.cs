using System.Collections.Concurrent;

namespace Vantry.Server;

/// <summary>What players are called. It is searched while others act, because with many of them that takes a while.</summary>
internal sealed class Names
{
    private readonly ConcurrentDictionary<int, string> m_Names;

    // The same numbers, to choose among them at random.
    private readonly List<int> m_Ids;

    public Names(IEnumerable<KeyValuePair<int, string>> names)
    {
        m_Names = new(names);
        m_Ids = [.. m_Names.Keys];
    }

    /// <summary>Whoever has a number, or something like a name. The shortest names come first, because they say least besides.</summary>
    public int[] Find(string text, int most)
    {
        int number = int.TryParse(text, CultureInfo.InvariantCulture, out int id) ? id : 0;
        return [.. m_Names.Where(each => each.Key == number || each.Value.Contains(text, StringComparison.OrdinalIgnoreCase))
            .OrderBy(static each => each.Value.Length).Take(most).Select(static each => each.Key)];
    }

    /// <summary>So many at random; fewer if there are no more. Only for whoever has the turn.</summary>
    public IEnumerable<int> Some(int count) =>
        m_Ids.Count <= count ? m_Ids : Enumerable.Range(0, count).Select(_ => m_Ids[Random.Shared.Next(m_Ids.Count)]).Distinct();

    /// <summary>Somebody has a name now, or another one. Only for whoever has the turn.</summary>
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
