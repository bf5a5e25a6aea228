using System.Numerics;

namespace Vantry.Engine;

/// <summary>
/// A scrolling list of any length. Only the cells in sight exist, and they are used again for other rows. Rows may be grids, have heights of
/// their own, grow and shrink, and be inserted while one edge of the list stays in place.
/// </summary>
public class ListView : ScrollView
{
    private readonly Func<UINode> m_Create;
    private readonly Action<UINode, int> m_Bind;
    private readonly Dictionary<int, UINode> m_Cells = [];
    private readonly Stack<UINode> m_FreeCells = [];

    // While a finger is down, rows get back their former cells. Otherwise the pressed cell might show another row when the finger is lifted.
    private readonly Dictionary<int, UINode> m_FormerCells = [];
    private readonly List<float> m_LineOffsets = [0];
    private readonly List<int> m_ReleasedRows = [];
    private readonly Dictionary<int, float> m_Heights = [];
    private UINode? m_EmptyState;
    private int m_Count;
    private float m_BuiltWidth;

    // What the rows are of, see ShowRowsOf.
    private object? m_Shown;

    // The row that has to come into sight when the list has its size.
    private int? m_SoughtRow;

    // The number of rows for which NearEnd was called.
    private int m_NearEndCount = -1;

    /// <param name="create">Builds a cell.</param>
    /// <param name="bind">Fills a cell for the row with this index.</param>
    public ListView(Func<UINode> create, Action<UINode, int> bind)
        : base(true, new UINode("Content"))
    {
        m_Create = create;
        m_Bind = bind;
        Name = "ListView";
    }

    /// <summary>The cells per row, or 0 for as many as fit.</summary>
    public int Columns { get; set; } = 1;

    public Vector2 CellSize { get; set; } = new(0, 100);
    public float Gap { get; set; } = 12;
    public Padding ContentPadding { get; set; }

    /// <summary>The height of each row, if rows differ.</summary>
    public Func<int, float>? HeightOf { get; set; }

    /// <summary>What is shown while the list has no rows, see <see cref="Ui.EmptyState"/>.</summary>
    public UINode EmptyState
    {
        init => m_EmptyState = Add(value.Stretched());
    }

    /// <summary>Called before a cell is used for another row or hidden.</summary>
    public Action<UINode>? Recycled { get; set; }

    /// <summary>Called when the last rows come into sight, at most once for each number of rows, so that more can be loaded.</summary>
    public Action? NearEnd { get; set; }

    public int Count => m_Count;
    public IReadOnlyDictionary<int, UINode> Cells => m_Cells;

    protected override float ContentLength =>
        m_Count == 0 && m_EmptyState != null
            ? m_EmptyState.Measure(Width).Y
            : m_LineOffsets[^1] + ContentPadding.Top + ContentPadding.Bottom - (m_Count > 0 ? Gap : 0);

    private int RealColumns =>
        Columns > 0 ? Columns : Math.Max(1, (int)((Width - ContentPadding.Left - ContentPadding.Right + Gap + 0.5f) / (CellSize.X + Gap)));

    /// <summary>Shows this many rows from the first one on, or keeps the scroll position if told so.</summary>
    public virtual void SetCount(int count, bool keepsPlace = false)
    {
        float place = Offset;
        if (!keepsPlace)
        {
            Stop();
            m_SoughtRow = null;
            m_Shown = null;
        }

        ReleaseAll();
        m_Count = count;
        m_BuiltWidth = Width;
        m_EmptyState?.ActiveSelf = count == 0;
        m_Heights.Clear();
        Motions.EndAll(m_Heights);
        m_NearEndCount = -1;
        Measure();
        Offset = keepsPlace ? Math.Clamp(place, 0, MaxOffset) : 0;
        Refresh();
    }

    /// <summary>For lists that show one thing or another, such as those of tabs: keeps the scroll position only while the same is shown.</summary>
    /// <param name="shown">What the rows are of, such as the id of a group.</param>
    /// <param name="count">The number of rows.</param>
    public void ShowRowsOf(object shown, int count)
    {
        SetCount(count, Shows(shown));
        m_Shown = shown;
    }

    /// <summary>Whether the list shows rows of the same thing, see <see cref="ShowRowsOf"/>.</summary>
    public bool Shows(object shown) => shown.Equals(m_Shown);

    /// <summary>Binds all cells in sight again.</summary>
    public void Rebind()
    {
        foreach (var (index, cell) in m_Cells)
        {
            cell.ActiveSelf = true;
            Bind(cell, index);
        }
    }

    /// <summary>Inserts rows. Those in sight stay in place, unless the list is at its end and has to stay there.</summary>
    public void Insert(int index, int count, bool holdsEnd = false)
    {
        bool wasAtEnd = Offset >= MaxOffset - 1;
        float before = m_LineOffsets[^1];
        float offset = Offset;
        bool isAbove = index < m_Count && StartOf(index) < offset;
        MoveRows(index, count);
        m_Count += count;
        Measure();
        if (holdsEnd && wasAtEnd)
        {
            Offset = MaxOffset;
        }
        else
        {
            Offset = isAbove ? offset + m_LineOffsets[^1] - before : offset;
        }

        Refresh();
    }

    public void RemoveAt(int index, int count = 1)
    {
        float before = m_LineOffsets[^1];
        float offset = Offset;
        bool isAbove = StartOf(index + count) <= offset;
        MoveRows(index, -count);
        m_Count = Math.Max(0, m_Count - count);
        Measure();
        Offset = Math.Clamp(isAbove ? offset + m_LineOffsets[^1] - before : offset, 0, MaxOffset);
        Refresh();
    }

    /// <summary>Changes the height of one row smoothly. If it grows, it stays in sight.</summary>
    public void Resize(int index, float height, float seconds = 0.2f)
    {
        float from = HeightAt(index);
        Scope
            .Tween(
                from,
                height,
                seconds,
                now =>
                {
                    m_Heights[index] = now;
                    Measure();
                    if (height > from)
                    {
                        BringRowsIntoSight(index, index, 0);
                    }

                    Refresh();
                }
            )
            .SetTarget(m_Heights)
            .SetEase(Eases.OutCubic)
            .RunInRealTime();
    }

    /// <summary>Scrolls so that the row is at this part of the window's height: 0 is the top, 1 the bottom.</summary>
    public void ScrollToRow(int index, float place = 0, float seconds = 0.3f)
    {
        float offset = StartOf(index) - (ViewportLength - HeightAt(index)) * place;
        if (seconds > 0)
        {
            ScrollTo(offset, seconds);
        }
        else
        {
            Offset = Math.Clamp(offset, 0, MaxOffset);
            Refresh();
        }
    }

    /// <summary>Scrolls only as far as needed until these rows are in sight, such as those that were just unfolded.</summary>
    public void BringRowsIntoSight(int first, int last, float seconds = 0.3f) =>
        BringIntoSight(ContentPadding.Top + StartOf(first), ContentPadding.Top + StartOf(last) + HeightAt(last), seconds);

    /// <summary>Shows a row in the middle of the list, once: as soon as the layout has given the list its size.</summary>
    public void ShowRow(int index) => m_SoughtRow = index;

    /// <summary>Creates or reuses a cell for each row in sight. Called when the layout has given the list its size.</summary>
    internal void UpdateCells()
    {
        if (m_BuiltWidth != Width)
        {
            m_BuiltWidth = Width;
            ReleaseAll();
            Measure();
        }

        UpdateContentLength();
        if (m_SoughtRow is { } sought && ViewportLength > 0)
        {
            m_SoughtRow = null;
            ScrollToRow(sought, 0.5f, 0);
        }

        Refresh();
    }

    // When rows are inserted or removed, the others keep the heights that were set for them, and their cells, of which one may be pressed.
    private void MoveRows(int from, int by)
    {
        for (int index = from; index < from - by; index++)
        {
            m_Heights.Remove(index);
            if (m_Cells.ContainsKey(index))
            {
                Release(index);
            }
        }

        Renumber(m_Cells, from, by);
        Renumber(m_Heights, from, by);
    }

    private static void Renumber<T>(Dictionary<int, T> rows, int from, int by)
    {
        var oldRows = rows.ToArray();
        rows.Clear();
        foreach (var (index, row) in oldRows)
        {
            rows[index < from ? index : index + by] = row;
        }
    }

    private float HeightAt(int index) => m_Heights.TryGetValue(index, out float height) ? height : HeightOf?.Invoke(index) ?? CellSize.Y;

    private float StartOf(int index) => m_LineOffsets[Math.Clamp(index / RealColumns, 0, m_LineOffsets.Count - 1)];

    // Stores where each line of cells begins, and where the last one ends.
    private void Measure()
    {
        m_LineOffsets.Clear();
        m_LineOffsets.Add(0);
        int columns = RealColumns;
        float at = 0;
        for (int i = 0; i < m_Count; i += columns)
        {
            float height = 0;
            for (int k = i; k < Math.Min(i + columns, m_Count); k++)
            {
                height = MathF.Max(height, HeightAt(k));
            }

            at += height + Gap;
            m_LineOffsets.Add(at);
        }
    }

    private void Refresh()
    {
        int lines = m_LineOffsets.Count - 1;
        float top = Offset - ContentPadding.Top;
        float bottom = top + ViewportLength;
        int first = Math.Max(0, LineAt(top));
        int last = Math.Min(lines - 1, LineAt(bottom));

        ReleaseCellsOutside(first, last);
        for (int line = first; line <= last; line++)
        {
            PlaceLine(line);
        }

        foreach (var cell in m_FormerCells.Values)
        {
            m_FreeCells.Push(cell);
        }

        m_FormerCells.Clear();

        if (NearEnd != null && m_Count > 0 && last >= lines - 2 && m_NearEndCount != m_Count)
        {
            m_NearEndCount = m_Count;
            NearEnd();
        }
    }

    private void ReleaseCellsOutside(int firstLine, int lastLine)
    {
        int columns = RealColumns;
        foreach (int index in m_Cells.Keys)
        {
            int line = index / columns;
            if (line < firstLine || line > lastLine || index >= m_Count)
            {
                m_ReleasedRows.Add(index);
            }
        }

        foreach (int index in m_ReleasedRows)
        {
            Release(index);
        }

        m_ReleasedRows.Clear();
    }

    private void PlaceLine(int line)
    {
        int columns = RealColumns;
        float width = columns == 1 && CellSize.X <= 0 ? Width - ContentPadding.Left - ContentPadding.Right : CellSize.X;
        for (int index = line * columns; index < Math.Min((line + 1) * columns, m_Count); index++)
        {
            bool isNew = !m_Cells.TryGetValue(index, out var cell);
            if (isNew)
            {
                cell = TakeCell(index);
                cell.ActiveSelf = true;
                m_Cells.Add(index, cell);
            }

            cell!.PlaceInParent(
                ContentPadding.Left + index % columns * (width + Gap),
                ContentPadding.Top + m_LineOffsets[line],
                width,
                HeightAt(index)
            );
            if (isNew)
            {
                Bind(cell, index);
                // The cell is arranged at once, because rows are also created between two layouts and their places may be needed.
                LayoutBox.Refresh(cell);
            }
        }
    }

    private UINode TakeCell(int index)
    {
        if (m_FormerCells.Remove(index, out var formerCell))
        {
            return formerCell;
        }

        return m_FreeCells.TryPop(out var freeCell) ? freeCell : Content.Add(m_Create());
    }

    // A row that can't be filled stays blank, so that the others are still shown.
    private void Bind(UINode cell, int index)
    {
        try
        {
            m_Bind(cell, index);
        }
        catch (Exception error)
        {
            Log.Error(error, $"{FullPath} {index}");
            cell.ActiveSelf = false;
        }
    }

    private int LineAt(float offset)
    {
        int line = m_LineOffsets.BinarySearch(offset);
        return line >= 0 ? line : ~line - 1;
    }

    private void ReleaseAll()
    {
        // A finger counts as down until its click is handled, because messages from the server are handled before the clicks of the same frame.
        bool isPressed = Framework.Find<Pointers>() is { IsAnyFingerDown: true };
        m_ReleasedRows.AddRange(m_Cells.Keys);
        foreach (int index in m_ReleasedRows)
        {
            Release(index);
            if (isPressed)
            {
                m_FormerCells[index] = m_FreeCells.Pop();
            }
        }

        m_ReleasedRows.Clear();
    }

    private void Release(int index)
    {
        m_Cells.Remove(index, out var cell);
        Recycled?.Invoke(cell!);
        cell!.ActiveSelf = false;
        m_FreeCells.Push(cell);
    }
}
