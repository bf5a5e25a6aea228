/*
 * Runs a market stall with two pages: one to sell items to the merchant, one to exchange the
 * currency for goods. Build creates the nodes, then OnOpen decides whose stall it is, draws it and
 * subscribes to changes for as long as the form is open. Nearly everything reads _info, which
 * SetFormTxt takes anew from SocialTradeMgr, so SetFormTxt must run before anything that draws or
 * counts down. A sale goes from a product's button through ProductItemOnClick and the item form to
 * Sell, whose reply updates the product and calls Show. Server replies may come late, so they
 * check Available before touching the nodes.
 */
using Activity;

namespace Vantry.Game;

/// <summary>A stall of the market: the player's own with all its buttons, or that of the friend whose island is shown.</summary>
public sealed class SocialTradeForm : UGuiForm
{
    private const float c_SheetHeight = 760;

    /// <summary>
    /// Runs parallel to _info.ProductList: the item at index i shows the product at index i.
    /// </summary>
    private readonly List<SocialTradeProductItem> itemArray = [];
    /// <summary>
    /// The list's row callback reads this by index, so it must be refilled before SetCount is
    /// called on ExchangeAdapter.
    /// </summary>
    private readonly List<SocialTradeExchangeGroupModel> modelList = [];
    private Text m_Heading = null!;
    private Text CountDownTxt = null!;
    private Text VisitTimesTxt = null!;
    private Text ReceiveTimesTxt = null!;
    private Text SellTimesTxt = null!;
    private Text m_Earned = null!;
    private UINode VisitorBtnObj = null!;
    private UINode CanVisitBtnObj = null!;
    private UINode ShaterBtnObj = null!;
    private UINode UngradeBtnObj = null!;
    private LinearBox m_Tabs = null!;
    private LinearBox MainPageObj = null!;
    private LinearBox m_Goods = null!;
    private LinearBox m_Guests = null!;
    private ListView ExchangeAdapter = null!;
    private ScenePage m_Page = null!;
    /// <summary>
    /// The stall on show. It is never null: when the manager has no data, an empty message takes
    /// its place, and its end time of 0 makes the next tick close the form.
    /// </summary>
    private S_ACTIVITY_SOCIAL_MERCHANT_INFO _info = new();

    // The form of the player's own stall stays open but hidden during a visit, while another one shows the friend's.
    private bool m_IsOwn;
    /// <summary>
    /// Set when the form is disabled, so that OnEnable skips the first showing, which OnOpen
    /// handles, and refreshes only on a return.
    /// </summary>
    private bool needRefreshItems;

    private static SocialTradeMgr Trade => SocialTradeMgr.Instance;

    protected override UINode Build()
    {
        m_Page = new ScenePage(Texts.Get("Function/SocialTrade"), SocialPlaces.Harbour.Stretched(0, c_SheetHeight - 70), c_SheetHeight)
        {
            MinHeight = 380,
            Close = Close,
        };
        m_Page.Scene.Add(Raft.Create(2.15f).FromTopLeft(17, 0));
        m_Page.Add(HelpButton.To(nameof(GameFunctionType.SocialTrade)).AtAnchor(0, 1, 22, -124));
        m_Page.Overlay.With(
            new RoundButton("MainUI/Function/WorldChat", Texts.Get("UI/Chat/Share"), Theme.Calm)
                .OnClicked(static () => GameEntry.UI.OpenUIForm(UIFormId.ShareToChatForm, new ShareToChatParam(ShareModel.SocialTrade)))
                .Named("ShareBtn")
                .As(out ShaterBtnObj)
                .FromTopLeft(640, 280),
            new RoundButton("MainUI/Function/Friends", Texts.Get("UI/Friends/Visit"), Theme.Calm)
                .OnClicked(static () => GameEntry.UI.OpenUIForm(UIFormId.FriendsForm))
                .Named("FriendBtn")
                .As(out CanVisitBtnObj)
                .FromTopLeft(640, 404)
        );
        m_Tabs = m_Page.AddTabs(
            0,
            ShowPage,
            ("MainUI/Function/SocialTrade", Texts.Get("UI/ItemInterface/Sell")),
            (CurrencyType.YuanBao.Picture, Texts.Get("Common/Btn/Exchange"))
        );
        ExchangeAdapter = new ListView(
            static () => new SocialTradeExchangeGroupHolder(),
            (row, i) => ((SocialTradeExchangeGroupHolder)row).UpdataData(modelList[i])
        )
        {
            CellSize = new Vector2(0, ExChangeItemBase.c_Height),
            Gap = 14,
            ContentPadding = new Padding(6, 14, 6, 6),
            EmptyState = Ui.EmptyState(Ui.Picture(CurrencyType.YuanBao.Picture, 130), Texts.Get("UI/StoreType/Nothing")),
        };
        m_Page.SetContent(
            Ui.Column(
                Ui.Row(
                        Ui.Text("", Role.Heading).As(out m_Heading).Flexible(),
                        Ui.Text("", Role.Soft, 1).As(out CountDownTxt).Sized(320, 40)
                    )
                    .Sized(0, 42),
                BuildMainPage(),
                ExchangeAdapter.Flexible()
            )
        );
        return m_Page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        // Must be set before Show, which uses it to choose between the player's stall and the
        // friend's. Tabs, sharing, visiting, the guest log and upgrades appear only at the
        // player's own stall.
        m_IsOwn = !MapMgr.Instance.isFriendMap;
        ((Toggle)m_Tabs.Children[0]).SetSilently(true);
        ((Toggle)m_Tabs.Children[1]).SetSilently(false);
        m_Tabs.ActiveSelf =
            UngradeBtnObj.ActiveSelf =
            VisitorBtnObj.ActiveSelf =
            CanVisitBtnObj.ActiveSelf =
            ShaterBtnObj.ActiveSelf =
                m_IsOwn;
        // Show loads _info, and ShowPage then ticks the countdown. In the other order the tick
        // would test the end time of an old or empty stall and could close the form.
        Show();
        ShowPage(0);
        Trade.RefreshLevelUpDot();
        foreach (var (parent, mark) in ((UINode, string)[])[(VisitorBtnObj, "Visitor"), (UngradeBtnObj, "LevelUp")])
        {
            WhileOpen.OpenUISubView(
                UISubViewId.CommonRedDotUI,
                new CommonRedDotUIParam(parent, mark) { StartNode = Trade.StartNode, Corner = new Vector2(-2, -2) }
            );
        }

        WhileOpen.Repeat(1, SetTicking);
        WhileOpen.Subscribe<SocialTradeLevelUpdateEventArgs>(_ => Show());
        Follow<SocialTradeChangedEventArgs>(Show);
        Follow<GainsAppliedEventArgs>(RefreshItemOnEnable);
        // Asks for the goods again after a reconnection, since a reply may have been lost with the
        // old connection. The answer is ignored unless the exchange page is showing.
        Follow<WebSocketConnectSuccessEventArgs>(AskGoods);
    }

    // After a visit or another form, the player may have fewer items.
    protected override void OnEnable()
    {
        base.OnEnable();
        if (needRefreshItems && Available)
        {
            needRefreshItems = false;
            SetFormTxt();
            RefreshItemOnEnable();
        }
    }

    protected override void OnDisable()
    {
        needRefreshItems = true;
        base.OnDisable();
    }

    /// <summary>
    /// Finds the reason that blocks the whole stall. The player's own stall has just one limit:
    /// with a MaxSellCount of 10, a SellCount of 10 gives SellTotalTimes. At a friend's stall
    /// IsVisitUser is tested first, so such a player may sell even when the stall is full.
    /// Otherwise a ServeCount of 5 out of 5 gives RecieveTimes, and 3 out of 5 gives VisitTimes.
    /// Limits of a single product are left to SocialTradeProductItem.
    /// </summary>
    private SocialTradeProductCannotSellType TypeOf(S_ACTIVITY_SOCIAL_MERCHANT_INFO stall)
    {
        if (m_IsOwn)
        {
            return stall.SellCount >= Trade.MaxSellCount
                ? SocialTradeProductCannotSellType.SellTotalTimes
                : SocialTradeProductCannotSellType.None;
        }

        if (stall.IsVisitUser)
        {
            return SocialTradeProductCannotSellType.None;
        }

        return stall.ServeCount >= Trade.ReceiveCount
            ? SocialTradeProductCannotSellType.RecieveTimes
            : SocialTradeProductCannotSellType.VisitTimes;
    }

    /// <summary>
    /// Uses the row of the player's own level, even at a friend's stall, and m_IsOwn tells
    /// TradeRules which case applies. A level without a row gives 0, which shows the product as
    /// sold out.
    /// </summary>
    private int RemainingOf(ACTIVITY_SOCIAL_MERCHANT_PRODUCT product) =>
        GameEntry.ConfigTable.Tables.DTSocialLevel.GetOrDefault(Trade.Level) is { } own
            ? TradeRules.SalesLeft(own, m_IsOwn, product.Count, _info.SellCount)
            : 0;

    private LinearBox BuildMainPage()
    {
        VisitorBtnObj = new Button("VisitorBtn")
            .Sized(0, 172)
            .With(
                Ui.Card().Stretched(),
                Ui.Text(Texts.Get("UI/SocialTrade/TheySold"), Role.Body).FromTopLeft(24, 14, 460, 34),
                Ui.Text("", Role.Body, 1).As(out m_Earned).FromTopLeft(500, 14, 158, 34),
                Ui.Row().As(out m_Guests).FromTopLeft(24, 58, 634, 96)
            );
        ((Button)VisitorBtnObj).Clicked += static () =>
            Trade.C_ACTIVITY_SOCIAL_MERCHANT_VISIT_LOG(static () => GameEntry.UI.OpenUIForm(UIFormId.SocialTradeVisitorForm));
        UngradeBtnObj = Ui.Row(
                Ui.Text("", Role.Heading, 0.5f).As(out SellTimesTxt).Flexible(),
                Ui.Button(Texts.Get("Common/LevelUp"), Theme.Calm, static () => GameEntry.UI.OpenUIForm(UIFormId.SocialTradeLevelForm))
                    .Named("UpgradeBtn")
                    .Sized(320, 86)
            )
            .Sized(0, 92);
        return Ui.Column(
                Ui.Row().As(out m_Goods).Sized(0, SocialTradeProductItem.c_Height),
                Ui.Row(
                        Ui.Text("", Role.Soft).As(out VisitTimesTxt).Flexible(),
                        Ui.Text("", Role.Soft, 1).As(out ReceiveTimesTxt).Flexible()
                    )
                    .Sized(0, 32),
                VisitorBtnObj,
                UngradeBtnObj
            )
            .As(out MainPageObj);
    }

    /// <summary>
    /// Redraws the whole stall from the manager's current data. It is called on opening, after a
    /// sale, and on level or market changes.
    /// </summary>
    private void Show()
    {
        SetFormTxt();
        m_Page.Sign.SetTitle(Texts.Get("Function/SocialTrade"), _info.Level);
        var products = _info.ProductList;
        var type = TypeOf(_info);
        // Items are rebuilt only when the number of products changes. Otherwise they are reused,
        // which works because InitItem replaces the product, the limits and the labels.
        if (itemArray.Count != products.Count)
        {
            m_Goods.DestroyChildren();
            itemArray.Clear();
            itemArray.AddRange(products.Select(_ => m_Goods.Add(new SocialTradeProductItem(ProductItemOnClick))));
        }

        for (int i = 0; i < products.Count; i++)
        {
            itemArray[i].InitItem(products[i], RemainingOf, type);
        }
    }

    private void SetFormTxt()
    {
        // Replaces _info, so callbacks that must stay with one stall keep their own reference to
        // it.
        _info = (m_IsOwn ? Trade.SelfInfo : Trade.CurFriendInfo) ?? new S_ACTIVITY_SOCIAL_MERCHANT_INFO();
        // The message holds what has been used, while the text shows what is left: 2 visits out of
        // 5 read as "3/5". The two lines below work the same way.
        VisitTimesTxt.Value = Texts.Get("UI/SocialTrade/VisitCount", $"{Trade.VisitCount - _info.VisitCount}/{Trade.VisitCount}");
        ReceiveTimesTxt.Value = Texts.Get("UI/SocialTrade/EntertainCount", $"{Trade.ReceiveCount - _info.ServeCount}/{Trade.ReceiveCount}");
        SellTimesTxt.Value = Texts.Get("UI/SocialTrade/SalesLeft", $"{Trade.MaxSellCount - _info.SellCount}/{Trade.MaxSellCount}");
        ShowGuests();
    }

    private void ShowGuests()
    {
        m_Guests.DestroyChildren();
        // Shows at most six heads, one per user, taken from the first log entry of each.
        foreach (var guest in Trade.LogList.DistinctBy(static guest => guest.UserId).Take(6))
        {
            m_Guests.Add(new PlayerHead(88) { IsPressTarget = false }.Show(guest.HeadId, guest.HeadFrameId, guest.Level));
        }

        if (Trade.LogList.Count == 0)
        {
            m_Guests.Add(Ui.Text(Texts.Get("UI/SocialTrade/NobodySold"), Role.Soft));
        }

        // Sums over the whole log, not just the heads shown, and counts only entries whose status
        // is 0. Two such entries of 30 give "+60", and a sum of 0 leaves the text empty.
        int open = Trade
            .LogList.Where(static guest => guest.SocialMerchantServeBonusStatus == 0)
            .Sum(static guest => guest.SocialMerchantServeBonus);
        m_Earned.Value = open > 0 ? $"+{open}" : "";
    }

    /// <summary>
    /// Page 0 is the sale and page 1 the exchange. The goods are requested on each switch to page
    /// 1, after the list is active, because AskGoods drops its reply when the list is hidden.
    /// </summary>
    private void ShowPage(int page)
    {
        MainPageObj.ActiveSelf = page == 0;
        ExchangeAdapter.ActiveSelf = page == 1;
        m_Heading.Value = Texts.Get(page == 0 ? "UI/SocialTrade/TheyWant" : "Common/Btn/Exchange");
        SetTicking();
        if (page == 1)
        {
            AskGoods();
        }
    }

    private void AskGoods() =>
        Trade.C_ACTIVITY_SOCIAL_MERCHANT_EXCHANGE(_ =>
        {
            // The player may have closed the form or gone back to the sale page before the reply
            // came.
            if (!Available || !ExchangeAdapter.ActiveSelf)
            {
                return;
            }

            modelList.Clear();
            modelList.AddRange(Trade.GetModelList());
            ExchangeAdapter.SetCount(modelList.Count, keepsPlace: true);
        });

    /// <summary>
    /// Runs every second and on each page change. The end time is read from _info each time, so a
    /// newly loaded stall changes the countdown without a restart.
    /// </summary>
    private void SetTicking()
    {
        if (TimeUtility.GetClientEpochTimestamp() >= _info.MerchantEndTime)
        {
            // Both tables leave with the market.
            Close();
        }
        else
        {
            CountDownTxt.Value = Texts.Get("UI/SocialTrade/LeaveTime", TimeUtility.FormatNowLeftTime_DayCh(_info.MerchantEndTime));
        }
    }

    private void ProductItemOnClick(SocialTradeProductItem item)
    {
        var product = item.ProductInfo;
        // With nothing to sell, the click leads to the ways to get the item instead of the sale.
        if (product.HaveCount < 1)
        {
            GameEntry.UI.OpenItemAccessForm(product.ItemId);
            return;
        }

        // Both limits apply: if the stall takes 5 more and the player has 3, at most 3 can be
        // chosen. The sell button shows only while at least 1 is left, so the maximum starts from
        // 1 here.
        int maxCount = Math.Min(RemainingOf(product), product.HaveCount);
        GameEntry.UI.OpenUIForm(
            UIFormId.ItemInterfaceForm,
            new ItemInterfaceFormParam(
                product.ItemId,
                ItemInterfaceFormParam.Sells,
                CurrencyConfigId: (int)CurrencyType.YuanBao,
                ExchangeBuyUnitPrice: product.Price,
                MaxExchangeBuyNum: maxCount,
                OnSell: count => Sell(item, count),
                HaveCount: product.HaveCount
            )
        );
    }

    private void Sell(SocialTradeProductItem item, int count)
    {
        // Stall and product are kept now, because Show may replace _info or give the item another
        // product before the reply arrives.
        var stall = _info;
        var product = item.ProductInfo;
        Trade.C_ACTIVITY_SOCIAL_MERCHANT_SELL(
            stall.MerchantUserId,
            product.ProductId,
            count,
            () =>
            {
                // The reply's callback brings no new data, so the message is adjusted by hand:
                // selling 3 raises Count by 3, lowers HaveCount by 3 and, at a price of 20, adds
                // 60 seals. This happens even if the form has closed, and only the redraw needs it
                // open.
                product.Count = product.Count + count;
                product.HaveCount = product.HaveCount - count;
                Trade.AddSeals(count * product.Price);
                // The rate arrives as text and is parsed independently of the device's language.
                // Text that isn't a number is reported as 0.
                _ = float.TryParse(product.PriceRate, CultureInfo.InvariantCulture, out float rate);
                ThinkingAnalyticsMgr.SocialTradeSell(stall.MerchantUserId, product.ProductId, count, rate);
                if (Available)
                {
                    Show();
                }
            }
        );
    }

    // Counts the player's items for sale, which may be on another map.
    private void RefreshItemOnEnable()
    {
        // Keeps the stall that was asked about, so the counts are written to its products even if
        // _info changes meanwhile.
        var stall = _info;
        // Only IDs of the item type are asked for here. Other resources get their number from
        // GameResourceMgr below.
        ItemMgr.Instance.CountElsewhere(
            stall
                .ProductList.Select(static product => product.ItemId)
                .Where(static id => GameEntry.ConfigTable.Tables.GetConfigIdType(id) == ConfigIdType.ItemId),
            elsewhere =>
            {
                foreach (var product in stall.ProductList)
                {
                    // A count from the reply wins. An ID missing from it falls back to the local
                    // number.
                    product.HaveCount = elsewhere.TryGetValue(product.ItemId, out int count)
                        ? count
                        : GameResourceMgr.GetResourceNum(product.ItemId);
                }

                if (Available)
                {
                    // Refresh is enough, since only the owned counts changed. The items hold the
                    // same product objects, so they see the new values.
                    itemArray.ForEach(static item => item.Refresh());
                }
            }
        );
    }
}
