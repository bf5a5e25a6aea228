/*
 * Builds and refreshes two pages of the map editor: the stored items, filtered by store and
 * sorted, and the items for paving, gathered from all stores. Both read the editor's storage
 * afresh and hand row models to a grid adapter. On the storage page a tab or a storage event sets
 * the source, RefreshStorageAdapter rebuilds m_CurrStorageModels, and Sort passes the rows on.
 * OnStorageItemUpdate picks the cheapest update that still keeps the visible page right. On the
 * paving page the choice lives in the editor, so each change is followed by a refresh.
 */
namespace Vantry.Game;

// The pages that list the stores and the items for paving.
public sealed partial class OperateMapEditorForm
{
    /// <summary>
    /// The list is filled with empty places up to this count; 3 real rows get 17 more, 25 get none.
    /// </summary>
    private const int MinShowSpaceItemNum = 20;

    /// <summary>
    /// Holds the real rows and the empty places, which are the models whose ItemDef is null.
    /// </summary>
    private readonly List<OperateMapEditorFormGridItemModel> m_CurrStorageModels = [];
    /// <summary>
    /// ItemSource.None stands for all stores.
    /// </summary>
    private ItemSource m_StorageItemSource;
    private Toggle[] m_ToggleStorageSorts = [];
    private TextButton m_BtnStorageTypeOrder = null!;
    private TextButton m_BtnStorageQualityOrder = null!;
    private EditTool m_BtnDismantle = null!;
    private OperateMapEditorFormGridAdapter m_StorageAdapter = null!;
    private OperateMapEditorFormGridAdapter m_PavingAdapter = null!;
    private Surface m_Empty = null!;
    private Text m_InBubbles = null!;

    private UINode BuildStorage()
    {
        // The tab's index is cast to ItemSource and back, so the order of the tabs must match the
        // values of that enum.
        var sources = Ui.Tabs(
            index => OnToggleStorageSortChanged((ItemSource)index),
            Texts.Get("UI/Warehouse/All"),
            Texts.Get("Function/Backpack"),
            Texts.Get("UI/Furnish/Houses"),
            Texts.Get("Function/MainMap")
        );
        m_ToggleStorageSorts = [.. sources.Children.OfType<Toggle>()];
        return Ui.Stack(
                Ui.Row(
                        sources.Flexible(),
                        Ui.Button(Texts.Get("UI/Furnish/ByKind"), Theme.Calm, OnBtnStorageTypeOrder)
                            .As(out m_BtnStorageTypeOrder)
                            .Sized(130, 58),
                        Ui.Button(Texts.Get("UI/Furnish/ByQuality"), Theme.Calm, OnBtnStorageQualityOrder)
                            .As(out m_BtnStorageQualityOrder)
                            .Sized(130, 58)
                            .Hidden()
                    )
                    .Stretched(26, 284, 26, 26),
                Ui.Column(
                        Ui.Text(Texts.Get("UI/Furnish/InBubbles"), Role.Note, 0.5f).As(out m_InBubbles),
                        new OperateMapEditorFormGridAdapter().As(out m_StorageAdapter).Flexible()
                    )
                    .Stretched(22, 24, 12, 94),
                Ui.SpeechBubble(Texts.Get("UI/Furnish/Empty"), 430, 104).As(out m_Empty).AtAnchor(0.5f, 1, 0, -150)
            )
            .As(out m_StorageObj)
            .Stretched();
    }

    private void OnToggleStorageSortChanged(ItemSource source)
    {
        m_StorageItemSource = source;
        // This method is also called from a storage event, when no tab was tapped. Setting the
        // toggle silently keeps it from calling back here.
        m_ToggleStorageSorts[(int)source].SetSilently(true);
        RefreshStorageAdapter();
        // Further down there may be only empty places.
        m_StorageAdapter.ScrollToRow(0, seconds: 0);
    }

    private void RefreshStorageAdapter()
    {
        m_CurrStorageModels.Clear();
        m_CurrStorageModels.AddRange(
            Editor
                .GetAllStorageItemInfos()
                .Where(store => m_StorageItemSource == ItemSource.None || store.Key == m_StorageItemSource)
                .SelectMany(static store => store.Value.Values)
                .Select(Describe)
        );
        // Has to be checked before the empty places are added, since after that the count is never
        // zero.
        m_Empty.ActiveSelf = m_CurrStorageModels.Count == 0;
        // The hint appears only on the page of all stores or that of ItemSource.Merge, and only if
        // a bubble holds an item with a non-zero PlacementType.
        m_InBubbles.ActiveSelf =
            m_StorageItemSource is ItemSource.None or ItemSource.Merge && BubbleMgr.Instance.Holds(static item => item.PlacementType != 0);
        while (m_CurrStorageModels.Count < MinShowSpaceItemNum)
        {
            m_CurrStorageModels.Add(new OperateMapEditorFormGridItemModel());
        }

        Sort();
    }

    private OperateMapEditorFormGridItemModel Describe(StorageItemInfo stored) =>
        new()
        {
            ItemDef = stored.ItemDef,
            Source = stored.Source,
            Num = stored.ItemIds.Count,
            OnClick = Editor.ItemPlace,
        };

    // The visible button shows the current order.
    private void Sort()
    {
        // The sort keys read ItemDef, which empty places lack, so those are kept out of the sort
        // and appended at the end.
        var real = m_CurrStorageModels.Where(static model => model.ItemDef != null);
        var sorted = m_BtnStorageTypeOrder.ActiveSelf
            ? real.OrderByDescending(static model => model.ItemDef!.SortOrder).ThenByDescending(static model => model.ItemDef!.Quality)
            : real.OrderByDescending(static model => model.ItemDef!.Quality).ThenBy(static model => model.ItemDef!.ID);
        m_StorageAdapter.SetItems([.. sorted, .. m_CurrStorageModels.Where(static model => model.ItemDef == null)]);
    }

    /// <summary>
    /// Each button switches to the other order: tapping the one for kind sorts by quality.
    /// </summary>
    private void OnBtnStorageTypeOrder() => SetOrder(false);

    private void OnBtnStorageQualityOrder() => SetOrder(true);

    private void SetOrder(bool isByType)
    {
        m_BtnStorageTypeOrder.ActiveSelf = isByType;
        m_BtnStorageQualityOrder.ActiveSelf = !isByType;
        // Must come after the visibility change, because Sort reads the order from the button.
        Sort();
    }

    private void OnStorageItemUpdate(StorageItemUpdateEventArgs e)
    {
        // A paving row adds up all stores, so a change in any one of them rebuilds that page.
        if (m_PavingObj.ActiveSelf)
        {
            RefreshPavingAdapter();
            return;
        }

        // A storage operation switches to its store even from the page of all stores. Other events
        // from a different store matter only on that page and are dropped elsewhere.
        if (m_StorageItemSource != e.Source)
        {
            if (e.IsStorageOperation)
            {
                // Switches to the store that the item went into, so that the player sees it.
                OnToggleStorageSortChanged(e.Source);
                return;
            }

            if (m_StorageItemSource != ItemSource.None)
            {
                return;
            }
        }

        // Adding or removing a kind changes the number of rows and needs a rebuild. A mere change
        // of count updates the one row in place.
        if (e.IsAdd || e.IsRemove)
        {
            // Unlike a change of tab, this does not scroll back to the top.
            RefreshStorageAdapter();
        }
        else if (m_CurrStorageModels.Find(model => model.ItemDef?.ID == e.ConfigId && model.Source == e.Source) is { } model)
        {
            // The row was matched by store as well as by id, because the page of all stores can
            // list the same item once for each store.
            model.Num = e.Count;
            m_StorageAdapter.RefreshNum(model);
        }
    }

    private UINode BuildPaving()
    {
        m_BtnDismantle = new EditTool("EntityUI/wp_jdt_jjz", Texts.Get("UI/Furnish/TakeUp"), OnBtnDismantle).Sized(118, 100);
        return Ui.Stack(
                Ui.Paragraph(Texts.Get("UI/Furnish/InRowsHint"), Role.Body).Stretched(30, 262, 170, 34),
                m_BtnDismantle.AtAnchor(1, 1, -30, -30),
                new OperateMapEditorFormGridAdapter().As(out m_PavingAdapter).Stretched(22, 24, 12, 134)
            )
            .As(out m_PavingObj)
            .Stretched();
    }

    // Paving uses the items of all stores.
    private void RefreshPavingAdapter()
    {
        // The editor holds the real state; the button only mirrors it, silently, so that
        // OnBtnDismantle is not triggered.
        m_BtnDismantle.SetSilently(Editor.IsDismantling);
        // One row per kind: 3 pieces in one store and 2 in another become a single row with 5.
        // Buildings are left out, and small footprints come first.
        var kinds = Editor
            .GetAllStorageItemInfos()
            .Values.SelectMany(static store => store.Values)
            .GroupBy(static stored => stored.ItemDef)
            .Where(static kind => !FurnishRules.IsBuilding(kind.Key))
            .OrderBy(static kind => kind.Key.OccupiedTileCount)
            .ThenBy(static kind => kind.Key.ID);
        // The row keeps the source of the first store found, although its count covers all of
        // them.
        m_PavingAdapter.SetItems([
            .. kinds.Select(kind => new OperateMapEditorFormGridItemModel
            {
                ItemDef = kind.Key,
                Source = kind.First().Source,
                Num = kind.Sum(static stored => stored.ItemIds.Count),
                IsChosen = kind.Key == Editor.PavingItem,
                OnClick = (row, _) => ChoosePavingItem(row, isDismantling: false),
            }),
        ]);
    }

    /// <summary>
    /// Passing null drops the chosen item both ways, so switching the tool off leaves neither an
    /// item nor the tool chosen.
    /// </summary>
    private void OnBtnDismantle(bool isOn) => ChoosePavingItem(null, isOn);

    private void ChoosePavingItem(DRItemDef? row, bool isDismantling)
    {
        // The selected item is put down before the editor's paving choice changes.
        GameEntry.GameEntityMoverManager.DeSelect();
        Editor.ChoosePavingItem(row, isDismantling);
        // The marked row and the button are read from the editor, so the refresh has to follow the
        // new choice.
        RefreshPavingAdapter();
    }
}
