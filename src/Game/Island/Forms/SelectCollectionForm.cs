namespace Vantry.Game;

public enum OverItemType : byte
{
    /// <summary>The player chooses what elves harvest first. The present choice is ticked.</summary>
    SelectCollection,

    /// <summary>The player chooses what a machine works on.</summary>
    AutoMe,
}

/// <param name="ShowWaitSelectEntityDicts">The items that can be chosen, by kind.</param>
/// <param name="OnSelectedChange">Gets one item of the chosen kind, or null if none is chosen.</param>
public sealed record SelectCollectionFormParam(
    Dictionary<DRItemDef, List<ItemCtrl>> ShowWaitSelectEntityDicts,
    Action<ItemCtrl?> OnSelectedChange,
    OverItemType overItemType = OverItemType.AutoMe
);

/// <summary>Lets the player choose a kind of item among those on the island, listed by merge chains.</summary>
public sealed class SelectCollectionForm : UGuiForm
{
    private const float c_CellSize = 130;
    private const float c_Gap = 12;

    private readonly List<Surface> m_Ticks = [];
    private SelectCollectionFormParam m_Param = null!;
    private ScrollView m_Categories = null!;
    private Text m_TxtNothing = null!;

    private static SelectCollectionManager Choice => SelectCollectionManager.Instance;

    protected override UINode Build() =>
        AnimatePanel(
            Ui.Window(
                    Texts.Get("UI/Overview/Choose"),
                    680,
                    960,
                    Ui.Column(
                        Ui.Stack(
                                Ui.Scroll().As(out m_Categories).Stretched(),
                                Ui.Paragraph(Texts.Get("UI/Overview/NothingFits"), Role.Soft, 0.5f)
                                    .As(out m_TxtNothing)
                                    .Stretched(40, 0, 40)
                            )
                            .Flexible(),
                        Ui.Button(Texts.Get("Common/Btn/Confirm"), Theme.Go, ClickOkFunc).Named("BtnOk").Sized(0, 78)
                    ),
                    Close
                )
                .AtAnchor(0.5f, 0.5f)
        );

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_Param = (SelectCollectionFormParam)userData!;
        Choice.CurrentSelectItemInfoLists = [];

        // Kinds without a chain have no heading to stand under.
        var rows = m_Param.ShowWaitSelectEntityDicts.Keys.Where(static row => row.KeyChain != 0).OrderBy(static row => row.ID).ToArray();
        foreach (var chain in rows.GroupBy(static row => row.KeyChain))
        {
            AddCategory(Texts.Get(GameEntry.ConfigTable.Tables.DTChainConfig.GetOrDefault(chain.Key)?.ChainName), [.. chain]);
        }

        // Choosing a kind removes the tick from all others.
        WhileOpen.Subscribe<SelectCollectItemEventArgs>(e =>
        {
            for (int i = 0; i < m_Ticks.Count; i++)
            {
                m_Ticks[i].ActiveSelf &= i == e.ItemIndex;
            }
        });

        m_Categories.Offset = 0;
        m_TxtNothing.ActiveSelf = rows.Length == 0;
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_Categories.Content.DestroyChildren();
        m_Ticks.Clear();
        base.OnClose(isShutdown, userData);
    }

    private void AddCategory(string name, DRItemDef[] rows)
    {
        var cells = Ui.Grid(c_CellSize, c_CellSize);
        cells.Gap = c_Gap;
        foreach (var row in rows)
        {
            AddCell(cells, row, m_Param.ShowWaitSelectEntityDicts[row]);
        }

        var mark = Ui.FoldArrow(isOpen: true, 36);
        var header = new Button("BtnPullDown").Sized(0, 56);
        header.With(Ui.Card().Stretched(), Ui.Text(name, Role.Heading).Stretched(20, 0, 60), mark.AtAnchor(1, 0.5f, -18));
        header.Clicked += () =>
        {
            cells.ActiveSelf = !cells.ActiveSelf;
            mark.Variant = cells.ActiveSelf ? 1 : 0;
            m_Categories.BringIntoSight(header, cells.ActiveSelf ? cells : null);
        };
        m_Categories.Content.Add(header);
        m_Categories.Content.Add(cells);
    }

    private void AddCell(GridBox cells, DRItemDef row, List<ItemCtrl> items)
    {
        var place = cells.Add(Ui.Box(c_CellSize, c_CellSize));
        var tick = Ui.Tick(44).Named("Gou").AtAnchor(1, 1, 2, 2).Hidden();
        int index = m_Ticks.Count;
        m_Ticks.Add(tick);
        WhileOpen.OpenUISubView(
            UISubViewId.CommonEntityUIItem,
            new CommonEntityUIItemParams
            {
                ConfigId = row.ID,
                Parent = place,
                IsShowQualityBg = true,
                IsClickable = true,
                ItemTransfDeltaSize = new Vector2(c_CellSize, c_CellSize - 3),
                EntityNum = items.Count,
                OnClick = _ => ToggleChoice(index, items),
                OnOpen = _ => tick.SiblingIndex = place.ChildCount - 1,
            }
        );

        place.Add(tick);

        // The present choice is kept if the player confirms without a change.
        if (m_Param.overItemType == OverItemType.SelectCollection && row.ID == Choice.FOCUS_ConfigId)
        {
            ToggleChoice(index, items);
        }
    }

    // A second tap on a kind removes its tick.
    private void ToggleChoice(int index, List<ItemCtrl> items)
    {
        bool isChosen = !m_Ticks[index].ActiveSelf;
        m_Ticks[index].ActiveSelf = isChosen;
        Choice.CurrentSelectItemInfoLists = isChosen ? [.. items] : [];
        if (isChosen)
        {
            GameEntry.Event.Fire(this, SelectCollectItemEventArgs.Create(index));
        }
    }

    private void ClickOkFunc()
    {
        m_Param.OnSelectedChange(Choice.CurrentSelectItemInfoLists.FirstOrDefault());
        Close();
    }
}
