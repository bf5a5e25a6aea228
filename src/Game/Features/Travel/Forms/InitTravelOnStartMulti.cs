namespace Vantry.Game;

/// <summary>
/// An endless strip of cells. A cell that leaves it at one side comes back at the other. Each kind of cell has a pool of its own.
/// </summary>
public sealed class InitTravelOnStartMulti : UINode
{
    private readonly TravelListBank m_LoopListBank;
    private readonly Func<TravelingCallback_Custom>[] m_ItemList;
    private readonly Stack<TravelingCallback_Custom>[] m_Pool_Type;
    private readonly LinkedList<TravelingCallback_Custom> m_Cells = [];

    // The position of the first cell's left edge.
    private float m_Start;

    /// <param name="templates">Functions that create a cell, one for each kind that the bank names.</param>
    public InitTravelOnStartMulti(TravelListBank bank, params ReadOnlySpan<Func<TravelingCallback_Custom>> templates)
        : base("LoopList")
    {
        m_LoopListBank = bank;
        m_ItemList = templates.ToArray();
        ClipsChildren = true;
        IsPressTarget = true;
        m_Pool_Type = [.. m_ItemList.Select(static _ => new Stack<TravelingCallback_Custom>())];
    }

    /// <summary>Raised with the index of a cell that was tapped.</summary>
    public event Action<int>? Clicked;

    /// <summary>Refills the strip, with the first cell at the left.</summary>
    public void RefillCells()
    {
        while (m_Cells.First is { } first)
        {
            ReturnObject(first.Value);
        }

        m_Start = 0;
        Move(0);
    }

    /// <summary>Returns the cell with this index; null if it isn't visible.</summary>
    public TravelingCallback_Custom? GetScrollIndexCallbackByIndex(int index) => m_Cells.FirstOrDefault(cell => cell.Index == index);

    /// <summary>Moves the strip to the right, or with a negative step to the left.</summary>
    public void Move(float step)
    {
        m_Start += step;
        if (m_LoopListBank.GetListLength() == 0)
        {
            return;
        }

        while (m_Start > 0)
        {
            int index = (m_Cells.First?.Value.Index ?? 0) - 1;
            if (GetObject(index) is not { } cell)
            {
                return;
            }

            m_Cells.AddFirst(cell);
            m_Start -= cell.Width;
        }

        while (m_Cells.First is { } first && m_Start + first.Value.Width < 0)
        {
            m_Start += first.Value.Width;
            ReturnObject(first.Value);
        }

        float end = m_Start + m_Cells.Sum(static cell => cell.Width);
        while (end < Width)
        {
            if (GetObject((m_Cells.Last?.Value.Index ?? -1) + 1) is not { } cell)
            {
                return;
            }

            m_Cells.AddLast(cell);
            end += cell.Width;
        }

        while (m_Cells.Last is { } last && end - last.Value.Width > Width)
        {
            end -= last.Value.Width;
            ReturnObject(last.Value);
        }

        float x = m_Start;
        foreach (var cell in m_Cells)
        {
            cell.AnchoredPosition = new Vector2(x, 0);
            x += cell.Width;
        }
    }

    protected override bool HandlesDrag(PointerEvent e) => e.IsHorizontal;

    protected override void OnDrag(PointerEvent e) => Move(e.Delta.X);

    private TravelingCallback_Custom? GetObject(int index)
    {
        int type = m_LoopListBank.GetCellPreferredTypeIndex(index);
        if (type >= m_ItemList.Length)
        {
            Log.Warning($"TempPrefab is null! CellTypeIndex: {type}");
            return null;
        }

        if (!m_Pool_Type[type].TryPop(out var cell))
        {
            cell = Add(m_ItemList[type]());
            cell.Type = type;
            cell.Clicked += () => Clicked?.Invoke(cell.Content);
        }

        var size = m_LoopListBank.GetCellPreferredSize(index);
        cell.Sized(size.X, size.Y).AtAnchor(0, 0.5f);
        cell.ActiveSelf = true;
        cell.ScrollCellIndex(index, m_LoopListBank.GetLoopListBankData(index));
        return cell;
    }

    private void ReturnObject(TravelingCallback_Custom cell)
    {
        m_Cells.Remove(cell);
        cell.ActiveSelf = false;
        m_Pool_Type[cell.Type].Push(cell);
    }
}

/// <summary>A cell of an endless strip.</summary>
/// <param name="show">Shows the content of the index in the cell.</param>
public sealed class TravelingCallback_Custom(Action<TravelingCallback_Custom, int> show) : Button("Cell")
{
    public int Index { get; private set; }
    public int Type { get; set; }
    public int Content { get; private set; }
    public string UniqueID { get; private set; } = "";

    public void ScrollCellIndex(int index, LoopListBankData data)
    {
        Index = index;
        Content = data.Content ?? 0;
        UniqueID = data.UniqueID;
        Motions.EndAll(this);
        show(this, Content);
    }

    /// <summary>Fills the bar named "check" to the given share.</summary>
    public void SetProgress(float amount, Action? callback = null, float duration = 1) =>
        Scope
            .Tween(0, amount, duration, value => ((Bar)Find("check")!).FillAmount = value)
            .SetTarget(this)
            .OnComplete(() => callback?.Invoke());
}
