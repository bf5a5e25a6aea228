using System.Numerics;

namespace Vantry.Engine;

/// <summary>
/// Cells side by side, of which the one in the middle is chosen. After a drag it always stops at a cell. A tap to the left or right moves it by one.
/// </summary>
public sealed class Carousel : ScrollView
{
    // A thrown carousel stops at the cell that it would reach in this time.
    private const float c_ThrowSeconds = 0.3f;

    private readonly List<UINode> m_Cells = [];
    private float m_WheelRemainder;

    public Carousel()
        : base(false, new UINode("Content"))
    {
        Name = "Carousel";
        Scrolled += Arrange;
    }

    /// <summary>Raised when another cell has come to the middle.</summary>
    public event Action<int>? Chosen;

    public Vector2 CellSize { get; set; } = new(200, 300);

    /// <summary>The gap between cells. They overlap if it is below 0.</summary>
    public float Gap { get; set; } = 10;

    /// <summary>The size of the cells at the edge, relative to the one in the middle.</summary>
    public float EdgeScale { get; set; } = 0.7f;

    public int Index { get; private set; } = -1;

    protected override float ContentLength => ViewportLength + Step * Math.Max(0, m_Cells.Count - 1);
    protected internal override bool HandlesClick => true;

    private float Step => CellSize.X + Gap;

    /// <summary>Replaces all cells and chooses one.</summary>
    public void SetCells(IEnumerable<UINode> cells, int index = 0)
    {
        m_Cells.ForEach(static cell => cell.Destroy());
        m_Cells.Clear();
        m_Cells.AddRange(cells.Select(cell => Content.Add(cell.Sized(CellSize.X, CellSize.Y).AtAnchor(0, 0.5f))));
        m_Cells.ForEach(static cell => cell.Pivot = new Vector2(0.5f));
        Index = -1;
        Choose(index, isSmooth: false);
    }

    /// <summary>Brings a cell to the middle. An index without a cell changes nothing.</summary>
    public void Choose(int index, bool isSmooth = true)
    {
        if (index < 0 || index >= m_Cells.Count)
        {
            return;
        }

        if (isSmooth)
        {
            ScrollTo(index * Step);
            return;
        }

        Offset = index * Step;
        Arrange();
    }

    protected internal override void OnClick(PointerEvent e)
    {
        float place = ToLocal(Screen.ToUI(e.Position)).X / Width + Pivot.X;
        int step = 0;
        if (place < 1 / 3f)
        {
            step = -1;
        }
        else if (place > 2 / 3f)
        {
            step = 1;
        }

        Choose(Index + step);
    }

    protected internal override void OnDragEnd(PointerEvent e)
    {
        float landing = Offset + Velocity * c_ThrowSeconds;
        base.OnDragEnd(e);
        Choose(NearestTo(landing));
    }

    protected internal override void OnWheel(float notches)
    {
        // Some wheels report parts of a notch, so the rest is kept for the next turn.
        m_WheelRemainder -= notches;
        int cells = (int)MathF.Round(m_WheelRemainder);
        m_WheelRemainder -= cells;
        if (cells != 0)
        {
            Choose(Math.Clamp(NearestTo(WheelStart) + cells, 0, m_Cells.Count - 1));
        }
    }

    protected override void OnMoved()
    {
        base.OnMoved();
        Arrange();
    }

    private void Arrange()
    {
        for (int i = 0; i < m_Cells.Count; i++)
        {
            float distance = MathF.Min(1, MathF.Abs(i * Step - Offset) / MathF.Max(1, Width / 2));
            m_Cells[i].AnchoredPosition = new Vector2(ViewportLength / 2 + i * Step, 0);
            m_Cells[i].LocalScale = new Vector3(1 - (1 - EdgeScale) * distance);
        }

        int index = NearestTo(Offset);
        if (index != Index)
        {
            Index = index;
            Chosen?.Invoke(index);
        }
    }

    // The index of the nearest cell, or -1 if there are none.
    private int NearestTo(float offset) => Math.Min(m_Cells.Count - 1, Math.Max(0, (int)MathF.Round(offset / Step)));
}
