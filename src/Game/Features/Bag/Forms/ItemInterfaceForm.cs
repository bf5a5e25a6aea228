namespace Vantry.Game;

/// <summary>Describes an item, and lets the player use, buy or sell a number of it.</summary>
public sealed class ItemInterfaceForm : UGuiForm
{
    private const float c_Width = 600;
    private const float c_HeightWithoutActions = 300;
    private const float c_HeightWithActions = 502;

    private static int s_LastBoughtId;

    private readonly UIEntityAnchoring m_Currency = new();
    private ItemInterfaceFormParam m_Param;
    private Window m_Window = null!;
    private UINode m_Parent = null!;
    private UINode m_Actions = null!;
    private Text m_TxtDesc = null!;
    private Text m_TxtNum = null!;
    private Text m_TxtSelectNum = null!;
    private Text m_TxtPrice = null!;
    private Text m_TxtIncrease = null!;
    private AmountPicker m_SelectNum = null!;
    private LinearBox m_Price = null!;
    private TextButton m_BtnUse = null!;
    private TextButton m_BtnExchangeBuy = null!;
    private TextButton m_BtnSell = null!;
    private bool m_IsClosing;

    public override void Close()
    {
        // What the player has just paid may arrive while the form is closing.
        if (!m_IsClosing)
        {
            m_IsClosing = true;
            base.Close();
        }
    }

    protected override UINode Build()
    {
        m_Window = Ui.Window(
            " ",
            c_Width,
            c_HeightWithActions,
            Ui.Column(
                Ui.Row(
                        Ui.Box(136, 133).As(out m_Parent),
                        Ui.Column(Ui.Paragraph().As(out m_TxtDesc), Ui.Text("", Role.Soft).As(out m_TxtNum)).Flexible()
                    )
                    .Sized(0, 180),
                Ui.Column(
                        Ui.Row(
                                new AmountPicker().As(out m_SelectNum).Flexible(),
                                Ui.Text("", Role.Heading, 0.5f).As(out m_TxtSelectNum).Sized(70, 52)
                            )
                            .Sized(0, 60),
                        Ui.Row(
                                Ui.Box(48, 48, m_Currency.Stretched()),
                                Ui.Text("", Role.Heading).As(out m_TxtPrice),
                                Ui.Text("", Role.Soft).As(out m_TxtIncrease)
                            )
                            .As(out m_Price)
                            .Sized(0, 52),
                        Ui.Stack(
                                Ui.Button(Texts.Get("Common/Btn/Use"), Theme.Go, OnBtnUse).As(out m_BtnUse).Stretched(),
                                Ui.Button(Texts.Get("UI/ItemInterface/Buy"), Theme.Buy, OnBtnExchangeBuy)
                                    .Costly()
                                    .Named("BtnExchangeBuy")
                                    .As(out m_BtnExchangeBuy)
                                    .Stretched(),
                                Ui.Button(Texts.Get("UI/ItemInterface/Sell"), Theme.Buy, OnBtnSell)
                                    .Costly()
                                    .Named("BtnSell")
                                    .As(out m_BtnSell)
                                    .Stretched()
                            )
                            .Sized(0, 74)
                    )
                    .As(out m_Actions)
            ),
            Close
        );
        m_Price.MainAlign = Align.Center;
        m_SelectNum.Changed += OnCount;
        return AnimatePanel(m_Window.AtAnchor(0.5f, 0.5f));
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_Param = (ItemInterfaceFormParam)userData!;
        m_IsClosing = false;
        m_BtnExchangeBuy.Offer = m_BtnSell.Offer = $"{m_Param.ConfigId}";
        m_Actions.ActiveSelf = false;
        m_Window.SizeDelta = new Vector2(c_Width, c_HeightWithoutActions);
        // Only the thing that was bought last can still show its old price.
        if (m_Param.Mode == ItemInterfaceFormParam.Buys && m_Param.ConfigId == s_LastBoughtId)
        {
            WhileOpen.OnPaid(m_Param.CurrencyConfigId, Close);
        }

        if (FindFacts() is not { } facts)
        {
            return;
        }

        m_Window.Title = facts.Name.TrimEnd();
        m_TxtDesc.Value = facts.Desc;
        m_TxtNum.Value = facts.Count;
        m_TxtNum.ActiveSelf = !m_Param.doNotShowHaveCount;
        if (m_Param is { Mode: ItemInterfaceFormParam.Buys, HaveCount: null, doNotShowHaveCount: false })
        {
            AddItemsElsewhere(facts.Num);
        }

        WhileOpen.OpenUISubView(
            UISubViewId.CommonEntityUIItem,
            new CommonEntityUIItemParams
            {
                ConfigId = m_Param.ConfigId,
                EntityNum = m_Param.Pieces > 1 ? m_Param.Pieces : 0,
                Parent = m_Parent,
                IsShowQualityBg = true,
                IsClickable = true,
                OnClick = _ => GameEntry.UI.OpenItemAccessForm(m_Param.ConfigId),
            }
        );
        if (m_Param.Mode is >= ItemInterfaceFormParam.Uses and <= ItemInterfaceFormParam.Sells)
        {
            ShowActions(m_Param.Mode, facts.Num);
        }
    }

    private ThingFacts? FindFacts()
    {
        var facts = ThingFacts.Of(m_Param.ConfigId);
        if (facts == null || GameEntry.ConfigTable.Tables.DTItemDef.GetOrDefault(m_Param.ConfigId) is not { } item)
        {
            return facts;
        }

        // Items in the bag usually don't count, because they can't be used from here. Before a purchase, items in bubbles count too,
        // because new items wait there if the island is full.
        int owned =
            m_Param.HaveCount
            ?? ItemMgr.Instance.GetUsableCount(item.ID)
                + (m_Param.Mode == ItemInterfaceFormParam.Buys ? BubbleMgr.Instance.CountOf(item.ID) : 0);
        return facts with
        {
            Name = item.Level > 0 ? $"{item.Name} {Texts.Get("Common/Level1", item.Level)}" : item.Name,
            Num = owned,
            Count = Texts.Get("Common/HaveCount", owned),
        };
    }

    // What is bought on Cloudrow goes to the island, where only the server can count it.
    private void AddItemsElsewhere(int owned)
    {
        int id = m_Param.ConfigId;
        if (GameEntry.ConfigTable.Tables.GetConfigIdType(id) != ConfigIdType.ItemId)
        {
            return;
        }

        ItemMgr.Instance.CountElsewhere(
            [id],
            counts =>
            {
                // The form may show another item by now.
                if (m_Param.ConfigId == id && counts.TryGetValue(id, out int count))
                {
                    m_TxtNum.Value = Texts.Get("Common/HaveCount", owned + count);
                }
            }
        );
    }

    private void ShowActions(int mode, int owned)
    {
        m_Window.SizeDelta = new Vector2(c_Width, mode == ItemInterfaceFormParam.Uses ? c_HeightWithActions - 64 : c_HeightWithActions);
        m_Actions.ActiveSelf = true;
        m_Price.ActiveSelf = mode != ItemInterfaceFormParam.Uses;
        m_BtnUse.ActiveSelf = mode == ItemInterfaceFormParam.Uses;
        m_BtnExchangeBuy.ActiveSelf = mode == ItemInterfaceFormParam.Buys;
        m_BtnExchangeBuy.IsTooDear = () =>
            GameResourceMgr.GetResourceNum(m_Param.CurrencyConfigId) < m_Param.PriceOf(Math.Max(1, m_SelectNum.Count));
        m_BtnSell.ActiveSelf = mode == ItemInterfaceFormParam.Sells;
        m_BtnUse.IsEnabled = owned > 0;
        if (mode != ItemInterfaceFormParam.Uses)
        {
            m_Currency.Show(m_Param.CurrencyConfigId);
            m_TxtIncrease.ActiveSelf = m_Param.IsCostIncrease && m_Param.MaxExchangeBuyNum > 1;
            m_TxtIncrease.Value = Texts.Get("UI/ItemInterface/NextIsDearer", m_Param.CostIncrease);
        }

        m_SelectNum.Set(mode == ItemInterfaceFormParam.Uses ? owned : m_Param.MaxExchangeBuyNum, 1, 1);
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_Currency.Clear();
        m_Param = default;
        base.OnClose(isShutdown, userData);
    }

    private void OnCount(int count)
    {
        m_TxtSelectNum.Value = count.ToString(CultureInfo.InvariantCulture);
        m_TxtPrice.Value = GameUtility.ConversionUnitOfQuantity(m_Param.PriceOf(count), 4);
    }

    private void OnBtnUse() => Finish(m_Param.OnUse);

    private void OnBtnExchangeBuy()
    {
        s_LastBoughtId = m_Param.ConfigId;
        Finish(m_Param.OnExchangeBuy);
    }

    private void OnBtnSell() => Finish(m_Param.OnSell);

    private void Finish(Action<int>? act)
    {
        act?.Invoke(m_SelectNum.Count);
        Close();
    }
}
