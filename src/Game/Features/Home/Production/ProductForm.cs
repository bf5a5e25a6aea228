/*
 * Lets the player run a production building: choose a formula, start batches, collect or speed
 * them up, and buy more places. Build creates the nodes, and OnOpen binds them to one building and
 * fills them. RefreshProduct fills the places for batches, while RefreshFormula rebuilds the list
 * of formulas and ends in RefreshMaterial, which draws the cards, materials and start button for
 * the selected index. Taps go to the building's controller, and its update events bring the form
 * up to date again. The formula list must be filled before a formula is selected.
 */
namespace Vantry.Game;

/// <summary>The form of a building that makes goods: its batches, its products, and the materials of the selected product.</summary>
public sealed partial class ProductForm : BuildForm
{
    private const float c_Height = 640;
    private const float c_Gap = 10;

    // How many formulas are visible to the left of one in the middle.
    private const int c_FormulasLeftOfMiddle = 2;

    private readonly List<ProductFormItemModel> m_FormulaModels = [];
    /// <summary>
    /// Grows when a building needs more places and is kept when the form closes. Surplus places are
    /// hidden, not removed.
    /// </summary>
    private readonly List<ProductFormItem> m_ProductQueue = [];
    private ProductBuildItemCtrl m_ProductBuildCtrl = null!;
    private LinearBox m_Slots = null!;
    private LinearBox m_Materials = null!;
    private ScrollView m_Adapter = null!;
    private Text m_TxtDesc = null!;
    private Text m_TxtExistingNum = null!;
    private TextButton m_BtnProduction = null!;
    /// <summary>
    /// An index into m_FormulaModels. It goes back to 0 when the form opens or the building's level
    /// changes, because the rebuilt list may hold another formula at the same index.
    /// </summary>
    private int m_LastFormulaIndex;

    /// <summary>
    /// Null if the list is empty or the formula at the index is still locked; then nothing can be
    /// started.
    /// </summary>
    private ProductFormItemModel? Selected =>
        m_FormulaModels.ElementAtOrDefault(m_LastFormulaIndex) is { IsUnlock: true } model ? model : null;

    protected override UINode Build()
    {
        CreatePage(c_Height, Theme.Calm);
        var content = Ui.Column(
            Ui.Row().As(out m_Slots).Sized(0, 140),
            new Surface("Shelf", PageSurfaces.Shelf, 16).Sized(0, 14),
            new ScrollView(false).As(out m_Adapter).Sized(0, 124),
            Ui.Row(
                    Ui.Column(
                            Ui.Row(
                                Ui.Picture("MainUI/Function/Warehouse", 38),
                                Ui.Text("", Role.Heading).As(out m_TxtExistingNum).Flexible()
                            ),
                            Ui.Paragraph("", Role.Note).As(out m_TxtDesc).Sized(0, 76)
                        )
                        .Flexible(),
                    Ui.Row().As(out m_Materials)
                )
                .Sized(0, 124)
        );
        content.Gap = 12;
        m_Slots.Gap = 8;
        m_Slots.MainAlign = Align.Center;
        m_Materials.Gap = 8;
        ((LinearBox)m_Adapter.Content).Gap = c_Gap;
        Page.SetContent(content);
        m_BtnProduction = Page.SetButtons(Ui.Button("", Theme.Go, OnBtnProduction).Named("BtnProduction"));
        return Page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_ProductBuildCtrl = (ProductBuildItemCtrl)m_BuildItemCtrl;
        m_LastFormulaIndex = 0;
        RefreshProduct();
        // Must come before the search below, because OnClose emptied the list.
        RefreshFormula();
        int sought = m_FormulaModels.FindIndex(static model => model.ConfigId == ChannelListManager.Instance.SoughtItem);
        // FindIndex gives -1 if the item isn't in the list, which becomes 0. Index 0 is already
        // selected, so OnClickFormula returns before it reads the list, which may be empty. A
        // locked item is not selected either.
        OnClickFormula(Math.Max(0, sought));
        // Index 5 gives (5 - 2) * (122 + 10) = 396, cut to MaxOffset if the list is shorter. An
        // index of -1 gives a negative number and so 0. A locked item is scrolled into view
        // although the selection stays on the first formula.
        m_Adapter.Offset = Math.Clamp((sought - c_FormulasLeftOfMiddle) * (ProductFormItemModel.CardWidth + c_Gap), 0, m_Adapter.MaxOffset);
        WhileOpen.Subscribe<ProductBuildUpdateEventArgs>(OnProductBuildUpdate);
        // The start button depends on how many places are taken, so it has to follow the queue as
        // well as the stock.
        Follow<ProductBuildUpdateEventArgs>(RefreshMaterial, e => e.BuildCtrl == m_ProductBuildCtrl);
        Follow<HomePropUpdateEventArgs>(RefreshMaterial);
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_FormulaModels.Clear();
        // The places stay in the list but forget their batches, so the next opening draws them
        // anew, even for another building.
        m_ProductQueue.ForEach(static slot => slot.OnClose());
        base.OnClose(isShutdown, userData);
    }

    /// <summary>
    /// A running place turns to finished by itself here, without waiting for an event.
    /// </summary>
    protected override void Tick() => m_ProductQueue.ForEach(static slot => slot.Tick());

    protected override void OnBuildLevelUpdate()
    {
        base.OnBuildLevelUpdate();
        m_LastFormulaIndex = 0;
        RefreshFormula();
    }

    protected override void OnBuildWorkElfUpdate()
    {
        base.OnBuildWorkElfUpdate();
        RefreshMaterial();
        if (IsPatch)
        {
            Guides.CheckGuideAfterCurrent(GuideID.BuildGuide_HuaPu5, WhileOpen);
        }
    }

    // Shows all places that the building can ever have: first the batches in their order, then the free places, then those that can be bought.
    // A batch that is already shown keeps its place, so that the next tap hits the batch it is meant for.
    private void RefreshProduct()
    {
        var info = m_ProductBuildCtrl.ProductInfo;
        // With a MaxQueue of 6 and 3 owned places, six are shown: 0 to 2 for batches, 3 for sale
        // if it has a price, 4 and 5 locked.
        int count = Math.Max(m_ProductBuildCtrl.BuildDef.MaxQueue, info.ProductQueueCount);
        while (m_ProductQueue.Count < count)
        {
            m_ProductQueue.Add(m_Slots.Add(new ProductFormItem()));
        }

        // Looks up by key what each owned place showed last. If places held A, B and C and A was
        // collected, this gives null, B and C, and a new batch D then moves into the first place.
        ProductQueueItem?[] shownBatches =
        [
            .. m_ProductQueue.Take(info.ProductQueueCount).Select(slot => info.ProductQueue.GetValueOrDefault(slot.ProductItem?.Key ?? 0)),
        ];
        // Batches without a place yet, earliest start first. On opening no place holds a batch, so
        // all of them come through here and appear in order of their start.
        var otherBatches = new Queue<ProductQueueItem>(
            info.ProductQueue.Values.Except(shownBatches).OfType<ProductQueueItem>().OrderBy(static batch => batch.RequestTime)
        );
        // Runs over surplus places too, so that those left from a building with more places are
        // hidden and lose their batch.
        for (int i = 0; i < m_ProductQueue.Count; i++)
        {
            var slot = m_ProductQueue[i];
            slot.ActiveSelf = i < count;
            var batch = i < info.ProductQueueCount ? shownBatches[i] : null;
            if (batch == null && i < info.ProductQueueCount)
            {
                // Leaves the batch null when no more are waiting, and the place then shows as
                // empty.
                otherBatches.TryDequeue(out batch);
            }

            slot.OnOpen(StatusOf(i, batch), batch, m_ProductBuildCtrl, OnBtnReap, OnBtnUnlockProducItem, OnBtnAccelerate);
        }
    }

    private int StatusOf(int index, ProductQueueItem? batch)
    {
        if (batch != null)
        {
            // Compares times instead of reading IsComplete, which is set later and is cleared
            // whenever the server's data is refreshed. A batch that still waits for its start also
            // counts as running.
            return TimeUtility.GetClientEpochTimestamp() < batch.EndTime ? ProductFormItem.Running : ProductFormItem.Finished;
        }

        int ownedSlots = m_ProductBuildCtrl.ProductInfo.ProductQueueCount;
        if (index < ownedSlots)
        {
            return ProductFormItem.Empty;
        }

        // Only the next place can be bought.
        bool isBuyable = index == ownedSlots && HomeRules.NextSlotPrice(m_ProductBuildCtrl.BuildDef, index) != null;
        return isBuyable ? ProductFormItem.Buyable : ProductFormItem.Locked;
    }

    private void RefreshFormula()
    {
        // Formulas that can be made now come first, followed by those of higher levels in rising
        // order. At level 2 of 4, the loop adds the items of levels 3 and 4, each with a tip
        // naming its level. A level without a table row adds nothing.
        m_FormulaModels.Clear();
        m_FormulaModels.AddRange(
            m_ProductBuildCtrl.ProductInfo.Formulas.Keys.Select(static id => new ProductFormItemModel(id, IsUnlock: true))
        );
        for (int level = m_ProductBuildCtrl.BuildInfo.Level + 1; level <= m_ProductBuildCtrl.BuildDef.MaxLevel; level++)
        {
            foreach (int id in GameEntry.ConfigTable.Tables.DTBuildLevel.Get(m_ProductBuildCtrl.BuildDef.BuildID, level)?.UnlockItem ?? [])
            {
                m_FormulaModels.Add(
                    new ProductFormItemModel(
                        id,
                        IsUnlock: false,
                        Texts.Get("UI/Operate/OpensAtLevel", m_ProductBuildCtrl.ItemDef.Name, level)
                    )
                );
            }
        }

        RefreshMaterial();
    }

    private void RefreshMaterial()
    {
        // All cards are rebuilt, because both the selection and the stock shown on them may have
        // changed.
        m_Adapter.Content.DestroyChildren();
        for (int i = 0; i < m_FormulaModels.Count; i++)
        {
            // Each handler needs its own copy. The loop variable is shared, so every card would
            // otherwise pass the final count, which lies outside the list.
            int index = i;
            m_Adapter.Content.Add(m_FormulaModels[i].Card(i == m_LastFormulaIndex).OnClicked(() => OnClickFormula(index)));
        }

        m_Materials.DestroyChildren();
        // Without a selection the button is hidden and the texts are cleared; the materials are
        // already gone at this point.
        m_BtnProduction.ActiveSelf = Selected != null;
        if (Selected is not { } selected)
        {
            m_TxtDesc.Value = "";
            m_TxtExistingNum.Value = "";
            return;
        }

        var row = selected.Row;
        foreach (var need in row.ProductNeeded)
        {
            m_Materials.Add(Needs.Create(need.ID, CountOf(need.ID), need.Num, 92));
        }

        m_TxtDesc.Value = $"<color=#736354>{Texts.Get("Common/NameAndValue", row.Name, $"<color=#B89E8B>{row.Desc}</color>")}</color>";
        m_TxtExistingNum.Value = $"{CountOf(row.ID)}";
        var info = m_ProductBuildCtrl.ProductInfo;
        // Finished batches hold their place until they are collected, so 3 batches in 3 places are
        // full even if all are done.
        bool isFull = info.ProductQueue.Count >= info.ProductQueueCount;
        int seconds = HomeRules.BatchSeconds(row, m_ProductBuildCtrl.BuildDef.BuildID, m_ProductBuildCtrl.BuildInfo.Bonuses);
        m_BtnProduction.Color = isFull ? Theme.Off : Theme.Go;
        m_BtnProduction.Label = isFull
            ? Texts.Get("UI/Operate/PlacesTaken")
            : $"{Texts.Get("UI/Overview/Make")} · {TimeUtility.SecondToHHMMSS(seconds)}";
    }

    /// <summary>
    /// Zero as long as there is no warehouse record.
    /// </summary>
    private static int CountOf(int id) => BuildingMgr.Instance.WarehouseInfo?.GetPropCount(id) ?? 0;

    private void OnClickFormula(int index)
    {
        // A tap on the selected card or a locked one changes nothing, which also saves a rebuild
        // of the list.
        if (index != m_LastFormulaIndex && m_FormulaModels[index].IsUnlock)
        {
            m_LastFormulaIndex = index;
            RefreshMaterial();
        }
    }

    private void OnBtnProduction()
    {
        // The resource check is told to show the tip and the ways to get missing items, so nothing
        // more is shown here when it fails.
        if (
            Selected is { } selected
            && GameResourceMgr.SatisfyResourceNum(selected.Row.ProductNeeded, isShowTip: true, isShowItemAccess: true)
        )
        {
            m_ProductBuildCtrl.Production(selected.ConfigId);
            PlayUISound(SoundId.StartWork);
        }
    }

    private void OnBtnReap(ProductFormItem slot)
    {
        // Taken before the request, because the place may already show something else when the
        // products arrive. The batch can't be null, since only a finished place calls this.
        var place = slot.ToWorld(Vector2.Zero);
        m_ProductBuildCtrl.ReapProduct(
            slot.ProductItem!.Key,
            products => CurrencyOrPropAcquisitionEffectForm.Instance?.PlayIncomeAnim(place, products)
        );
        PlayUISound(SoundId.Basket);
    }

    private void OnBtnAccelerate(ProductQueueItem batch) => m_ProductBuildCtrl.SpeedUp(batch.Key);

    private void OnBtnUnlockProducItem()
    {
        // Places count from 0, so the number of owned ones is the index of the next: with 3 owned,
        // this asks for the price of the fourth. No price means that there is nothing to buy.
        if (HomeRules.NextSlotPrice(m_ProductBuildCtrl.BuildDef, m_ProductBuildCtrl.ProductInfo.ProductQueueCount) is not { } price)
        {
            return;
        }

        GameEntry.UI.OpenDialog(
            new DialogParams
            {
                ContentMode = DialogContent.Price,
                Title = Texts.Get("UI/Operate/UnlockProductQueue"),
                Amount = $"{price.Num}",
                Message = Texts.Get("Common/Unlock?"),
                ItemEntityID = price.ID,
                OnClickConfirm = _ =>
                {
                    // Checked on confirming rather than on opening, as the balance may change
                    // while the dialog is up.
                    if (UserDataManager.Instance.GetCurrencyOrProps(price.ID) < price.Num)
                    {
                        TipsForm.ShowMessage(Texts.Get("Tips/YuBiInsufficient"));
                        return;
                    }

                    m_ProductBuildCtrl.UnlockProductQueue();
                    PlayUISound(SoundId.Unlock);
                },
            }
        );
    }

    private void OnProductBuildUpdate(ProductBuildUpdateEventArgs e)
    {
        // Updates of other buildings arrive here too.
        if (e.BuildCtrl != m_ProductBuildCtrl)
        {
            return;
        }

        // Comes before OnStarted, so that the guide finds the new batch in its place.
        RefreshProduct();
        RefreshBtnChangeElf();
        if (e.Action == ProductBuildUpdateEventArgs.Started)
        {
            OnStarted();
        }
    }
}

/// <summary>A product that the building can make now or at a higher level.</summary>
internal sealed record ProductFormItemModel(int ConfigId, bool IsUnlock, string UnlockTip = "")
{
    // Narrow enough to show the edge of a sixth one, so that players see that the list scrolls.
    public const float CardWidth = 122;

    /// <summary>
    /// Looked up on each access; an id without a row in the table fails here.
    /// </summary>
    public DRHomeItemDef Row => GameEntry.ConfigTable.Tables.DTHomeItemDef[ConfigId];

    public Button Card(bool isSelected)
    {
        var card = new Button("Formula").Sized(CardWidth, 116);
        card.Add(Ui.Card(isSelected).Stretched(0, 6));
        var picture = card.Add(
            Ui.Picture(UIExtension.GetUIEntityAssetName(ConfigId), IsUnlock ? 88 : 50).AtAnchor(0.5f, 1, 0, IsUnlock ? -10 : -4)
        );
        if (IsUnlock)
        {
            int count = BuildingMgr.Instance.WarehouseInfo?.GetPropCount(ConfigId) ?? 0;
            // An unlocked card shows the stock, left blank at zero. A locked one shows a smaller
            // silhouette and the unlock tip instead.
            card.Add(Ui.Text(count > 0 ? $"{count}" : "", Role.Label, 1).Sized(80, 30).AtAnchor(1, 0, -12, 6));
        }
        else
        {
            picture.IsSilhouette = true;
            picture.Color = Ui.UnknownColor;
            var tip = card.Add(Ui.Paragraph(UnlockTip, Role.Tiny, 0.5f).Sized(106, 60).AtAnchor(0.5f, 0, 0, 10));
            tip.Style = tip.Style with { LineSpacing = 1.1f };
        }

        return card;
    }
}
