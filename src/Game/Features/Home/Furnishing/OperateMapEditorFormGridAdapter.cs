/*
 * Shows the items of a store as a grid whose cells are reused. SetItems takes over the models, and
 * a cell that comes into use is bound to the model at its index through OnOpen, which opens a sub
 * view with the item's picture and number. Recycling or disabling the cell closes that sub view
 * again. A changed number goes straight to the visible cell through RefreshNum, without binding it
 * anew.
 */
namespace Vantry.Game;

/// <summary>All items of a kind in a store, or an empty cell.</summary>
public sealed class OperateMapEditorFormGridItemModel
{
    public ItemSource Source { get; init; }
    public DRItemDef? ItemDef { get; init; }
    public int Num { get; set; }

    /// <summary>Whether this is the kind that the next tap places.</summary>
    public bool IsChosen { get; init; }
    public Action<DRItemDef, ItemSource>? OnClick { get; init; }
}

/// <summary>A grid of the items in a store.</summary>
public sealed class OperateMapEditorFormGridAdapter : ListView
{
    private readonly List<OperateMapEditorFormGridItemModel> m_Data = [];

    /// <summary>
    /// The base constructor gets these functions before the adapter can refer to itself, so binding
    /// finds the adapter through the parents of the cell. A cell must therefore be inside the grid
    /// before it is bound.
    /// </summary>
    public OperateMapEditorFormGridAdapter()
        : base(
            static () => new OperateMapEditorFormGridItemViewsHolder(),
            static (cell, index) =>
                ((OperateMapEditorFormGridItemViewsHolder)cell).OnOpen(cell.GetInParent<OperateMapEditorFormGridAdapter>()!.Data[index])
        )
    {
        // Six cells of 110 with five gaps of 6 take a width of 690, before the padding.
        Columns = 6;
        CellSize = new Vector2(110, 110);
        Gap = 6;
        ContentPadding = new Padding(4, 6);
        Recycled = static cell => ((OperateMapEditorFormGridItemViewsHolder)cell).OnRecycle();
    }

    public IReadOnlyList<OperateMapEditorFormGridItemModel> Data => m_Data;

    public void SetItems(IReadOnlyCollection<OperateMapEditorFormGridItemModel> items)
    {
        // The models are copied into the adapter's own list, so the caller may reuse its
        // collection. It must not pass Data itself, which is emptied here first.
        m_Data.Clear();
        m_Data.AddRange(items);
        SetCount(m_Data.Count, keepsPlace: true);
    }

    /// <summary>Updates the number of a cell, if the cell is visible.</summary>
    public void RefreshNum(OperateMapEditorFormGridItemModel model)
    {
        // Models are compared by reference. One that is no longer listed gives -1, an index
        // without a cell.
        if (Cells.TryGetValue(m_Data.IndexOf(model), out var cell))
        {
            ((OperateMapEditorFormGridItemViewsHolder)cell).RefreshNum();
        }
    }
}

public sealed class OperateMapEditorFormGridItemViewsHolder : UINode
{
    private readonly UINode m_EntityParent;
    private readonly Image m_ImgSource;
    private int m_EntityUIItemId;
    private CommonEntityUIItem? m_CommonEntityUIItem;
    private OperateMapEditorFormGridItemModel? m_Model;

    public OperateMapEditorFormGridItemViewsHolder()
        : base("Cell")
    {
        m_EntityParent = Add(new UINode("EntityParent").Stretched());
        m_ImgSource = Add(new Image().Named("ImgSource").Sized(30).AtAnchor(0, 1, 2, -2));
    }

    public void OnOpen(OperateMapEditorFormGridItemModel model)
    {
        // Closes the sub view of the previous model. It must come before m_Model is set, because
        // it clears that field.
        OnRecycle();
        m_Model = model;
        m_ImgSource.ActiveSelf = model.ItemDef != null;
        m_ImgSource.Sprite = model.ItemDef == null ? null : Sprites.Get(UIExtension.GetItemSourceIcon(model.Source));
        m_EntityUIItemId = GameEntry.UISubView.OpenUISubView(
            UISubViewId.CommonEntityUIItem,
            new CommonEntityUIItemParams
            {
                Parent = m_EntityParent,
                ConfigId = model.ItemDef?.ID ?? 0,
                EntityNum = model.Num,
                IsClickable = model.ItemDef != null,
                IgnoresDoubleClick = true,
                ItemTransfDeltaSize = new Vector2(108, 106),
                IsShowQualityBg = model.ItemDef != null,
                IsShowHighlightBg = model.IsChosen,
                TxtEntityNumFontSize = 22,
                TxtEntityNumOffestMax = new Vector2(-8, 0),
                TxtEntityNumOffsetMin = new Vector2(10, 6),
                OnClick = _ => model.OnClick?.Invoke(model.ItemDef!, model.Source),
                OnOpen = item =>
                {
                    // The number is set again from the model once the sub view is there, as it may
                    // have changed since the parameters were filled.
                    m_CommonEntityUIItem = item;
                    RefreshNum();
                },
            }
        );
    }

    /// <summary>
    /// Does nothing until the sub view has opened.
    /// </summary>
    public void RefreshNum() => m_CommonEntityUIItem?.SetNum(m_Model?.Num ?? 0);

    /// <summary>
    /// Can run several times in a row, from the grid, from OnDisable and from OnOpen, so it resets
    /// each field to its unbound state.
    /// </summary>
    public void OnRecycle()
    {
        GameEntry.UISubView.TryCloseUISubView(m_EntityUIItemId);
        m_EntityUIItemId = 0;
        m_CommonEntityUIItem = null;
        m_Model = null;
    }

    protected override void OnDisable() => OnRecycle();
}
