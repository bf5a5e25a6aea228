namespace Vantry.Engine;

/// <summary>The things of one sorting layer. The batch with those in sight is kept until one of them changes.</summary>
/// <param name="isStill">Whether the layer covers much and seldom changes. While it doesn't, it is drawn from a copy of the whole.</param>
internal sealed class WorldLayer(bool isStill) : DrawableList
{
    // The number of draws without a change after which a copy is made.
    private const int c_DrawsBeforeCopy = 2;

    private static (ulong Key, Drawable Thing)[] s_Visible = new (ulong, Drawable)[256];

    private readonly QuadBatch m_Batch = new();
    private SKRect m_Sight;
    private GRContext? m_Gpu;
    private int m_Moves;
    private bool m_IsChanged;
    private SKImage? m_Copy;
    private SKPoint m_CopyAt;
    private float m_Scale;
    private int m_UnchangedDraws;

    public int Pictures => m_Batch.Count;
    public int Calls => m_Batch.Calls;

    public override void Add(Drawable thing)
    {
        base.Add(thing);
        m_IsChanged |= m_Sight.IntersectsWith(thing.WorldBounds);
    }

    public override void Remove(Drawable thing)
    {
        base.Remove(thing);
        m_IsChanged |= m_Sight.IntersectsWith(thing.WorldBounds);
    }

    public void Draw(SKCanvas canvas, SKRect sight)
    {
        var view = canvas.TotalMatrix;
        // Pages are lost with the window in which they were drawn.
        bool isChanged = m_IsChanged || m_Gpu != Display.Gpu || m_Moves != Sprites.MoveCount;
        bool isElsewhere = sight != m_Sight;
        if (isChanged || isElsewhere)
        {
            m_IsChanged = false;
            m_Sight = sight;
            m_Gpu = Display.Gpu;
            m_Moves = Sprites.MoveCount;
            Collect();
        }

        m_UnchangedDraws = isChanged || m_Scale != view.ScaleX ? 0 : m_UnchangedDraws + 1;
        m_Scale = view.ScaleX;
        if (m_UnchangedDraws == 0 || isElsewhere)
        {
            m_Copy?.Dispose();
            m_Copy = null;
        }

        if (isStill && m_UnchangedDraws >= c_DrawsBeforeCopy && m_Batch is { Count: > 0, HasPainters: false })
        {
            m_Copy ??= Copy(view);
            canvas.ResetMatrix();
            canvas.DrawImage(m_Copy, m_CopyAt.X + view.TransX, m_CopyAt.Y + view.TransY, SKSamplingOptions.Default);
            canvas.SetMatrix(view);
        }
        else
        {
            m_Batch.Draw(canvas);
        }
    }

    /// <summary>Draws all things, including those out of sight.</summary>
    public void DrawEach(SKCanvas canvas)
    {
        // Drawing a thing may change it, which removes it from this list.
        for (int i = Count - 1; i >= 0; i--)
        {
            if (i < Count)
            {
                (Things[i] as FigureNode)?.Figure.Skin.MarkUsed();
                QuadBatch.Shared.Begin(Things[i].WorldBounds);
                Things[i].AddToBatch(QuadBatch.Shared);
                QuadBatch.Shared.Draw(canvas);
            }
        }
    }

    private SKImage Copy(SKMatrix view)
    {
        // The view moves by whole pixels, so it may show one more at each side.
        var place = SKRectI.Inflate(SKRectI.Round(view.MapRect(m_Sight)), 1, 1);
        using var surface = Display.CreateSurface(place.Width, place.Height);
        surface.Canvas.SetMatrix(view.PostConcat(SKMatrix.CreateTranslation(-place.Left, -place.Top)));
        m_Batch.Draw(surface.Canvas);
        m_CopyAt = new SKPoint(place.Left - view.TransX, place.Top - view.TransY);
        return surface.Snapshot();
    }

    private void Collect()
    {
        int count = 0;
        foreach (var thing in Things)
        {
            if (!thing.WorldBounds.IntersectsWith(m_Sight))
            {
                continue;
            }

            if (count == s_Visible.Length)
            {
                Array.Resize(ref s_Visible, count * 2);
            }

            s_Visible[count++] = (thing.DrawOrder.Key, thing);
        }

        var visible = s_Visible.AsSpan(0, count);
        visible.Sort(static (a, b) => a.Key != b.Key ? a.Key.CompareTo(b.Key) : DrawOrder.Compare(a.Thing.DrawOrder, b.Thing.DrawOrder));
        m_Batch.Begin(m_Sight);
        foreach (var (_, thing) in visible)
        {
            thing.AddToBatch(m_Batch);
        }

        // The array must not keep things in memory that have left the map.
        visible.Clear();
    }
}
