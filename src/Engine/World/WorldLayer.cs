namespace Vantry.Engine;

/// <summary>The things of one sorting layer, and the picture of those in sight, which is kept until one of them changes.</summary>
internal sealed class WorldLayer : DrawableList
{
    private static (ulong Key, Drawable Thing)[] s_Seen = new (ulong, Drawable)[256];

    private readonly QuadBatch m_Batch = new();
    private SKRect m_Sight;
    private GRContext? m_Gpu;
    private int m_Moves;
    private bool m_IsChanged;

    public int Pictures => m_Batch.Count;
    public int Calls => m_Batch.Calls;

    public override void Add(Drawable thing)
    {
        base.Add(thing);
        m_IsChanged |= m_Sight.IntersectsWith(thing.Area);
    }

    public override void Remove(Drawable thing)
    {
        base.Remove(thing);
        m_IsChanged |= m_Sight.IntersectsWith(thing.Area);
    }

    public void Draw(SKCanvas canvas, SKRect sight)
    {
        // Pages go with the window that they were drawn in.
        if (m_IsChanged || sight != m_Sight || m_Gpu != Display.Gpu || m_Moves != Sprites.Moves)
        {
            (m_IsChanged, m_Sight, m_Gpu, m_Moves) = (false, sight, Display.Gpu, Sprites.Moves);
            Collect();
        }
        m_Batch.Draw(canvas);
    }

    private void Collect()
    {
        int count = 0;
        foreach (var thing in Things)
        {
            if (!thing.Area.IntersectsWith(m_Sight))
            {
                continue;
            }
            if (count == s_Seen.Length)
            {
                Array.Resize(ref s_Seen, count * 2);
            }
            s_Seen[count++] = (thing.DrawOrder.Key, thing);
        }
        var seen = s_Seen.AsSpan(0, count);
        seen.Sort(static (a, b) => a.Key != b.Key ? a.Key.CompareTo(b.Key) : DrawOrder.Compare(a.Thing.DrawOrder, b.Thing.DrawOrder));
        m_Batch.Begin(m_Sight);
        foreach (var (_, thing) in seen)
        {
            thing.Emit(m_Batch);
        }
        // What leaves the map must not be held here.
        seen.Clear();
    }
}
