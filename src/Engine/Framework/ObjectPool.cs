namespace Vantry.Engine;

/// <summary>
/// Keeps unused instances by key. The next sweep removes those beyond the capacity and those unused for too long, the oldest first.
/// </summary>
public sealed class ObjectPool<TKey, T>(Action<T> destroy)
    where TKey : notnull
    where T : class
{
    private const float c_SweepSeconds = 60;

    private readonly List<(TKey Key, T Instance, double Since)> m_Free = [];
    private double m_NextSweep;

    public int Capacity { get; set; } = 32;
    public float ExpireTime { get; set; } = 30;

    /// <summary>The instance of this key that was returned last, or null.</summary>
    public T? Spawn(TKey key)
    {
        for (int i = m_Free.Count - 1; i >= 0; i--)
        {
            if (EqualityComparer<TKey>.Default.Equals(m_Free[i].Key, key))
            {
                var instance = m_Free[i].Instance;
                m_Free.RemoveAt(i);
                return instance;
            }
        }

        return null;
    }

    public void Unspawn(TKey key, T instance) => m_Free.Add((key, instance, Clock.RealNow));

    /// <summary>Sweeps if the interval has passed. Call it every frame.</summary>
    public void Update()
    {
        if (Clock.RealNow < m_NextSweep)
        {
            return;
        }

        m_NextSweep = Clock.RealNow + c_SweepSeconds;
        while (m_Free.Count > 0 && (m_Free.Count > Capacity || Clock.RealNow - m_Free[0].Since > ExpireTime))
        {
            var oldest = m_Free[0].Instance;
            m_Free.RemoveAt(0);
            destroy(oldest);
        }
    }

    public void Clear()
    {
        foreach (var (_, instance, _) in m_Free)
        {
            destroy(instance);
        }

        m_Free.Clear();
    }
}
