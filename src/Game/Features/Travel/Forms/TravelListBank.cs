namespace Vantry.Game;

/// <param name="Content">What a cell shows; none where there is nothing.</param>
public sealed record LoopListBankData(int? Content = null, string UniqueID = "");

/// <summary>What a strip without an end shows: after the last one comes the first.</summary>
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

    /// <summary>Two kinds of cells take turns as their contents do.</summary>
    public int GetCellPreferredTypeIndex(int index) => Math.Abs(GetLoopListBankData(index).Content ?? 0) % 2;

    public Vector2 GetCellPreferredSize(int index) => m_CellSizes[GetCellPreferredTypeIndex(index)];
}
