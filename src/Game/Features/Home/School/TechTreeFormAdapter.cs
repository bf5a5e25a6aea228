namespace Vantry.Game;

/// <summary>One row of the board, with up to three technologies.</summary>
public sealed class TechTreeFormItemModel(int layer, Action<TechTreeNode> onClick)
{
    public int Layer => layer;
    public TechTreeFormCellModel[] Cells { get; } = [new(), new(), new()];
    public Action<TechTreeNode> OnClick => onClick;
}

public sealed class TechTreeFormCellModel
{
    /// <summary>The technology; null for an empty cell.</summary>
    public TechTreeNode? TechTreeNode { get; set; }

    /// <summary>Whether the cell has no line to the next technology.</summary>
    public bool IsNotShowLine { get; set; }
}

/// <summary>The list of technologies on the school's board. Only visible rows have content.</summary>
public sealed class TechTreeFormAdapter : UINode
{
    private readonly ListView m_List;
    private IReadOnlyList<TechTreeFormItemModel> m_Data = [];

    // The last row has no lines to a next one.
    public TechTreeFormAdapter()
        : base("Techs") =>
        m_List = Add(
            new ListView(static () => new Row(), (row, index) => ((Row)row).OnOpen(m_Data[index]))
            {
                HeightOf = index => TechTreeFormCell.Length - (index == m_Data.Count - 1 ? TechTreeFormCell.Way : 0),
                Gap = 0,
                ShowsBar = false,
                Recycled = static row => ((Row)row).OnClose(),
            }.Stretched()
        );

    /// <param name="keepsPlace">Whether the list keeps its scroll position, because it shows the same technologies as before.</param>
    public void SetItems(IReadOnlyList<TechTreeFormItemModel> items, bool keepsPlace = false)
    {
        m_Data = items;
        m_List.SetCount(items.Count, keepsPlace);
    }

    public void Refresh() => EachCell(static cell => cell.Refresh());

    public void Tick() => EachCell(static cell => cell.Tick());

    private void EachCell(Action<TechTreeFormCell> action)
    {
        foreach (var row in m_List.Cells.Values)
        {
            Array.ForEach(((Row)row).Cells, action);
        }
    }

    private sealed class Row : UINode
    {
        public Row()
            : base("Row")
        {
            for (int i = 0; i < Cells.Length; i++)
            {
                Add(Cells[i].FromTopLeft(TechTreeFormCell.Breadth * i, 0, TechTreeFormCell.Breadth, TechTreeFormCell.Length));
            }
        }

        public TechTreeFormCell[] Cells { get; } = [new("Cell1"), new("Cell2"), new("Cell3")];

        public void OnOpen(TechTreeFormItemModel model)
        {
            for (int i = 0; i < Cells.Length; i++)
            {
                Cells[i].OnOpen(model.Cells[i], model.OnClick);
            }
        }

        public void OnClose() => Array.ForEach(Cells, static cell => cell.OnClose());
    }
}
