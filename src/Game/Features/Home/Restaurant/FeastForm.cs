namespace Vantry.Game;

/// <summary>Lists the guests who want a feast, and how many feasts can still be given.</summary>
public sealed class FeastForm : UGuiForm
{
    private const int c_Slots = 3;
    private const float c_CardHeight = 214;

    private readonly List<FeastFormItem> m_Feasts = [];
    private RestaurantBuildItemCtrl m_RestaurantBuild = null!;
    private Text m_TxtRemainingFeastNum = null!;
    private Text m_TxtTip = null!;
    private UINode m_Nobody = null!;

    protected override UINode Build()
    {
        var page = new ScenePage(Texts.Get("Function/Feast"), Backdrops.Country("house", 1.38f), 930, SheetStyle.Wood)
        {
            MinHeight = 300,
            Close = Close,
        };
        page.Scene.Add(new SpriteView(Sprites.Get("House/600003/feast"), 3.4f).CenteredAt(375, 330));
        var cards = Ui.Column();
        for (int i = 0; i < c_Slots; i++)
        {
            m_Feasts.Add(cards.Add(new FeastFormItem().Sized(0, c_CardHeight)));
        }

        page.SetContent(
            Ui.Column(
                Ui.Row(
                        Ui.Column(Ui.Text("", Role.Heading).As(out m_TxtRemainingFeastNum), Ui.Text("", Role.Soft).As(out m_TxtTip))
                            .Flexible(),
                        Ui.Button("", Theme.Buy, OnBtnAddFeastNum)
                            .ShowPrice("+", (int)CurrencyType.FeastTicket, 1)
                            .Named("BtnAddFeastNum")
                            .Sized(140, 70)
                    )
                    .Sized(0, 84),
                Ui.Stack(
                        cards.Stretched(),
                        new UINode("Nobody")
                            .As(out m_Nobody)
                            .Stretched()
                            .With(
                                Ui.Paragraph(Texts.Get("UI/Feast/Nobody"), Role.Soft, 0.5f).Sized(570, 80).FromCenter(0, -60),
                                Ui.Button(
                                        Texts.Get("UI/Feast/ToKitchen"),
                                        Theme.Go,
                                        static () => ChannelListManager.Instance.JumpUIForm(UIFormId.KitchenForm)
                                    )
                                    .Named("BtnKitchen")
                                    .Sized(420, 90)
                                    .FromCenter(0, 50)
                            )
                    )
                    .Sized(0, (c_CardHeight + 12) * c_Slots)
            )
        );
        return page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_RestaurantBuild =
            BuildingMgr.Instance.GetBuild<RestaurantBuildItemCtrl>(BuildType.Restaurant) ?? (RestaurantBuildItemCtrl)userData!;
        ShowOrders();
        RefreshRemainingFeteNum();
        WhileOpen.Subscribe<FeastOrderUpdateEventArgs>(OnFeastOrderUpdate);
        WhileOpen.Subscribe<HomePropUpdateEventArgs>(_ => m_Feasts.ForEach(static feast => feast.Refresh()));
        WhileOpen.Repeat(
            0.5f,
            () =>
            {
                RefreshRemainingFeteNum();
                ShowOrders();
                m_Feasts.ForEach(static feast => feast.RefreshWait());
            }
        );
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_Feasts.ForEach(static feast => feast.ClearOrder());
        base.OnClose(isShutdown, userData);
    }

    // The server may have sent all orders again, so they are read from the record.
    private void ShowOrders()
    {
        var orders = m_RestaurantBuild.RestaurantInfo.FeastOrders;
        for (int i = 0; i < c_Slots; i++)
        {
            if (orders.GetValueOrDefault(i + 1) is { } order && order != m_Feasts[i].FeastOrder)
            {
                m_Feasts[i].Open(order, m_RestaurantBuild, WhileOpen);
            }
        }

        m_Nobody.ActiveSelf = m_Feasts.TrueForAll(static feast => feast.FeastOrder == null);
    }

    private void OnFeastOrderUpdate(FeastOrderUpdateEventArgs e)
    {
        if (e.Action == FeastOrderUpdateEventArgs.Served)
        {
            Close();
        }
        else
        {
            m_Feasts.Find(feast => feast.FeastOrder?.OrderId == e.FeastOrder?.OrderId)?.Refresh();
        }
    }

    private void RefreshRemainingFeteNum()
    {
        var info = m_RestaurantBuild.RestaurantInfo;
        int remaining = info.RemainingFeastNum;
        int max = GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.MaxFeastTimes;
        m_TxtRemainingFeastNum.Value = Texts.Get("UI/Feast/FeastNum", remaining, max);
        m_TxtTip.Value =
            info.NextAddFeastNumTime < 1 || remaining >= max
                ? ""
                : Texts.Get("UI/Feast/Tip", TimeUtility.FormatNowLeftTime_DayCh(info.NextAddFeastNumTime));
    }

    private void OnBtnAddFeastNum()
    {
        const int ticket = (int)CurrencyType.FeastTicket;
        if (GameResourceMgr.SatisfyResourceNum(ticket, 1, isShowTip: true, isShowItemAccess: true))
        {
            GameEntry.UI.OpenUIForm(
                UIFormId.ItemInterfaceForm,
                new ItemInterfaceFormParam(
                    ticket,
                    ItemInterfaceFormParam.Uses,
                    num =>
                        m_RestaurantBuild.AddFeastNum(
                            num,
                            () =>
                            {
                                if (Available)
                                {
                                    RefreshRemainingFeteNum();
                                }
                            }
                        )
                )
            );
        }
    }
}

/// <summary>A guest who wants a feast, or is on the way.</summary>
internal sealed class FeastFormItem() : UINode("Feast")
{
    private RestaurantBuildItemCtrl m_RestaurantBuild = null!;
    private Scope m_WhileOpen = null!;
    private Text? m_TxtCountDown;

    public FeastOrder? FeastOrder { get; private set; }

    private bool IsWaiting => FeastOrder!.WaitEndTime > TimeUtility.GetClientEpochTimestamp();

    /// <summary>Clears the row.</summary>
    public void ClearOrder()
    {
        DestroyChildren();
        FeastOrder = null;
        m_TxtCountDown = null;
    }

    public void Open(FeastOrder order, RestaurantBuildItemCtrl restaurant, Scope whileOpen)
    {
        FeastOrder = order;
        m_RestaurantBuild = restaurant;
        m_WhileOpen = whileOpen;
        Refresh();
    }

    public void Refresh()
    {
        DestroyChildren();
        m_TxtCountDown = null;
        if (FeastOrder is not { } order)
        {
            return;
        }

        if (IsWaiting)
        {
            m_TxtCountDown = Ui.Text("", Role.Heading, 0.5f).Flexible();
            Add(Ui.Card().Stretched())
                .Add(
                    Ui.Row(
                            m_TxtCountDown,
                            new RoundButton(UIExtension.GetUIEntityAssetName((int)CurrencyType.SpeedUpTime), "", Theme.Buy, 92)
                                .OnClicked(() => m_RestaurantBuild.FeastOrderRefreshSpeedUp(order.OrderId))
                                .Named("BtnSpeedUp")
                        )
                        .Stretched(30, 40, 30, 40)
                );
            RefreshWait();
            return;
        }

        var card = Add(
            new Button($"Feast{order.OrderId}").OnClicked(() => GameEntry.UI.OpenUIForm(UIFormId.FeastDetailsForm, order)).Stretched()
        );
        card.Add(Ui.Card(order.IsMeet).Stretched());
        card.Add(
            new Portrait($"Elf/{GameEntry.ConfigTable.Tables.DTElfConfig[order.ElfConfigId].KeyChain}").Sized(150).AtAnchor(0, 0.5f, 16, 0)
        );
        card.Add(Ui.Text(order.OrderName, Role.Heading).FromTopLeft(184, 18, 480, 40));
        var dishes = Ui.Row([
            .. order.OrderItemInfos.Select(static dish => new RequiredItem(
                UIExtension.GetUIEntityAssetName(dish.DRCookbook.FoodID),
                dish.CurrNum,
                dish.NeedNum,
                108
            )
            {
                IsPressTarget = false,
            }),
        ]);
        card.Add(dishes.FromTopLeft(184, 70, 470, 128));
        m_WhileOpen.OpenUISubView(
            UISubViewId.CommonRedDotUI,
            new CommonRedDotUIParam(card, $"CanSubmitOrder.{order.OrderId}")
            {
                StartNode = m_RestaurantBuild.FeastRedDot,
                Pos = new Vector2(320, 90),
            }
        );
    }

    /// <summary>Updates the remaining time. No event tells when the wait is over.</summary>
    public void RefreshWait()
    {
        if (m_TxtCountDown == null)
        {
            return;
        }

        if (IsWaiting)
        {
            m_TxtCountDown.Value = Texts.Get("Common/CountDown") + TimeUtility.FormatNowLeftTime_DayCh(FeastOrder!.WaitEndTime);
        }
        else
        {
            Refresh();
        }
    }
}
