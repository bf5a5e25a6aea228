namespace Vantry.Game;

/// <param name="Content">The content of a cell; null for an empty one.</param>
public sealed record LoopListBankData(int? Content = null, string UniqueID = "");

/// <summary>The content of an endless strip. The first entry follows the last.</summary>
public sealed class TravelListBank
{
    private static readonly Vector2[] m_CellSizes = [new(120, 120), new(170, 120), new(220, 120)];

    private readonly List<LoopListBankData> m_Datas = [];

    public int GetListLength() => m_Datas.Count;

    public LoopListBankData GetLoopListBankData(int index) =>
        m_Datas.Count == 0 ? new LoopListBankData() : m_Datas[(index % m_Datas.Count + m_Datas.Count) % m_Datas.Count];

    public int FindUniqueID(string id) => id == "" ? -1 : m_Datas.FindIndex(data => data.UniqueID == id);

    public void SetContents(IEnumerable<int> contents)
    {
        m_Datas.Clear();
        foreach (int content in contents)
        {
            AddContent(content);
        }
    }

    public void AddContent(int content) => m_Datas.Add(new LoopListBankData(content, Guid.NewGuid().ToString()));

    public void DelContentByIndex(int index)
    {
        if (index >= 0 && index < m_Datas.Count)
        {
            m_Datas.RemoveAt(index);
        }
    }

    /// <summary>There are two kinds of cells, for even and for odd contents.</summary>
    public int GetCellPreferredTypeIndex(int index) => Math.Abs(GetLoopListBankData(index).Content ?? 0) % 2;

    public Vector2 GetCellPreferredSize(int index) => m_CellSizes[GetCellPreferredTypeIndex(index)];
}
