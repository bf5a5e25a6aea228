namespace Vantry.Game;

public enum OverItemType : byte
{
    /// <summary>What elves harvest first; the present choice is ticked.</summary>
    SelectCollection,
    /// <summary>What a machine works on.</summary>
    AutoMe
}

/// <param name="ShowWaitSelectEntityDicts">What can be chosen.</param>
/// <param name="OnSelectedChange">Gets one of the chosen kind, or none.</param>
public sealed record SelectCollectionFormParam(
    Dictionary<DRItemDef, List<ItemCtrl>> ShowWaitSelectEntityDicts, Action<ItemCtrl?> OnSelectedChange, OverItemType overItemType = OverItemType.AutoMe);

/// <summary>Chooses one kind of the things on the land, chain by chain.</summary>
public sealed class SelectCollectionForm : UGuiForm
{
    private const float c_Cell = 130, c_Gap = 12;

    private readonly List<Surface> m_Ticks = [];
    private SelectCollectionFormParam m_Param = null!;
    private ScrollView m_Categories = null!;
    private Text m_TxtNothing = null!;

    private static SelectCollectionManager Choice => SelectCollectionManager.Instance;

    protected override UINode Build() => PopUp(Ui.Window(Texts.Get("UI/Overview/Choose"), 680, 960, Ui.Column(
        Ui.Stack(Ui.Scroll().As(out m_Categories).Over(), Ui.Paragraph(Texts.Get("UI/Overview/NothingFits"), Role.Soft, 0.5f).As(out m_TxtNothing).Over(40, 0, 40))
            .Growing(),
        Ui.Button(Texts.Get("Common/Btn/Confirm"), Theme.Go, ClickOkFunc).Named("BtnOk").Sized(0, 78)), Close).At(0.5f, 0.5f));

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_Param = (SelectCollectionFormParam)userData!;
        Choice.CurrentSelectItemInfoLists = [];
        // Whatever has no chain comes last, and isn't shown.
        var rows = m_Param.ShowWaitSelectEntityDicts.Keys.OrderBy(static row => row.ID).TakeWhile(static row => row.KeyChain != 0).ToArray();
        foreach (var chain in rows.GroupBy(static row => row.KeyChain))
        {
            AddCategory(Texts.Get(GameEntry.ConfigTable.Tables.DTChainConfig.GetOrDefault(chain.Key)?.ChainName), [.. chain]);
        }
        // Only one is ticked.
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
        var cells = Ui.Grid(c_Cell, c_Cell);
        cells.Gap = c_Gap;
        foreach (var row in rows)
        {
            AddCell(cells, row, m_Param.ShowWaitSelectEntityDicts[row]);
        }
        var mark = Ui.Unfold(true, 36);
        var header = new Button("BtnPullDown").Sized(0, 56);
        header.With(Ui.Card().Over(), Ui.Text(name, Role.Heading).Over(20, 0, 60), mark.At(1, 0.5f, -18));
        header.Clicked += () =>
        {
            cells.ActiveSelf = !cells.ActiveSelf;
            mark.Variant = cells.ActiveSelf ? 1 : 0;
        };
        m_Categories.Content.Add(header);
        m_Categories.Content.Add(cells);
    }

    private void AddCell(GridBox cells, DRItemDef row, List<ItemCtrl> items)
    {
        var place = cells.Add(Ui.Box(c_Cell, c_Cell));
        var tick = Ui.Tick(44).Named("Gou").At(1, 1, 2, 2).Hidden();
        int index = m_Ticks.Count;
        m_Ticks.Add(tick);
        WhileOpen.OpenUISubView(UISubViewId.CommonEntityUIItem, new CommonEntityUIItemParams
        {
            ConfigId = row.ID, Parent = place, IsShowQualityBg = true, IsClickable = true, ItemTransfDeltaSize = new Vector2(c_Cell, c_Cell - 3),
            EntityNum = items.Count, OnClick = _ => Choose(index, items), OnOpen = _ => tick.SiblingIndex = place.ChildCount - 1
        });
        place.Add(tick);
        // Whoever changes nothing keeps what was chosen.
        if (m_Param.overItemType == OverItemType.SelectCollection && row.ID == Choice.FOCUS_ConfigId)
        {
            Choose(index, items);
        }
    }

    // A second tap takes the choice back.
    private void Choose(int index, List<ItemCtrl> items)
    {
        bool isChosen = m_Ticks[index].ActiveSelf = !m_Ticks[index].ActiveSelf;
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
