namespace Vantry.Game;

/// <summary>A list of tiles. Only the visible ones are open.</summary>
public class CommonEntityUIItemListAdapter()
    : ListView(
        static () => new CommonEntityUIItemListItemViewsHolder(),
        static (cell, index) => ((CommonEntityUIItemListItemViewsHolder)cell).Open(index)
    )
{
    private readonly List<CommonEntityUIItemParams> m_Data = [];

    public IReadOnlyList<CommonEntityUIItemParams> Data => m_Data;

    public void SetItems(IEnumerable<CommonEntityUIItemParams> items, bool keepsPlace = false)
    {
        m_Data.Clear();
        m_Data.AddRange(items);
        SetCount(m_Data.Count, keepsPlace);
    }

    public void AddItemsAt(int index, IReadOnlyCollection<CommonEntityUIItemParams> items)
    {
        m_Data.InsertRange(index, items);
        Insert(index, items.Count);
    }

    public void RemoveItemsFrom(int index, int count)
    {
        m_Data.RemoveRange(index, count);
        RemoveAt(index, count);
    }

    // The tiles were closed when the list was hidden, so they are opened again.
    protected override void OnEnable()
    {
        base.OnEnable();
        Rebind();
    }
}

/// <summary>A grid of tiles. It is updated when the player's amount of a currency changes.</summary>
public sealed class CommonEntityUIItemGridAdapter : CommonEntityUIItemListAdapter
{
    private readonly Scope m_WhileAlive = new(nameof(CommonEntityUIItemGridAdapter));

    public CommonEntityUIItemGridAdapter()
    {
        Columns = 0;
        CellSize = new Vector2(136, 133);
        m_WhileAlive.Subscribe<CurrencyUpdateEventArgs>(e =>
        {
            foreach (var item in Data.Where(item => item.ConfigId == (int)e.CurrencyType))
            {
                item.EntityNum = UserDataManager.Instance.GetCurrencyOrProps(item.ConfigId);
            }
        });
    }

    protected override void OnDestroy()
    {
        m_WhileAlive.End();
        base.OnDestroy();
    }
}

/// <summary>A cell of the list, which holds a tile.</summary>
public sealed class CommonEntityUIItemListItemViewsHolder() : UINode("Cell")
{
    private int m_CommonEntityUIItemId;

    public void Open(int index)
    {
        Close();
        var item = GetInParent<CommonEntityUIItemListAdapter>()!.Data[index];
        item.Parent = this;
        m_CommonEntityUIItemId = GameEntry.UISubView.OpenUISubView(UISubViewId.CommonEntityUIItem, item);
    }

    protected override void OnDisable() => Close();

    private void Close()
    {
        GameEntry.UISubView.TryCloseUISubView(m_CommonEntityUIItemId);
        m_CommonEntityUIItemId = 0;
    }
}
