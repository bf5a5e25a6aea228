using Activity;

namespace Vantry.Game;

/// <summary>A stall at the market: the player's own with all that belongs to it, or that of the friend whose island is up.</summary>
public sealed class SocialTradeForm : UGuiForm
{
    private const float c_Sheet = 760;

    private readonly List<SocialTradeProductItem> itemArray = [];
    private readonly List<SocialTradeExchangeGroupModel> modelList = [];
    private Text CountDownTxt = null!, VisitTimesTxt = null!, ReceiveTimesTxt = null!, SellTimesTxt = null!, m_Earned = null!;
    private UINode MainPageObj = null!, ExchangePageObj = null!, m_Goods = null!, m_Guests = null!, VisitorBtnObj = null!, CanVisitBtnObj = null!, ShaterBtnObj = null!;
    private FaceButton UngradeBtnObj = null!;
    private ListView ExchangeAdapter = null!;
    private LinearBox m_Tabs = null!;
    private Place m_Place = null!;
    private S_ACTIVITY_SOCIAL_MERCHANT_INFO _info = new();
    private long countDownTagetTime;
    private bool needRefreshItems;

    private static SocialTradeMgr Trade => SocialTradeMgr.Instance;
    private static bool IsOwn => !MapMgr.Instance.isFriendMap;

    protected override UINode Build()
    {
        m_Place = new Place(Texts.Say("集市"), SocialPlaces.Harbour.Over(0, c_Sheet - 70), c_Sheet) { Close = Close };
        m_Place.Stage.With(Ui.Box(750, 600, new Standee(Sprites.Get("Entrance/TradeRaft/base"), 2.15f).Put(392, 470),
            new FigureView(MerchantBody.Create(), 230, 230).Stand(392, 506)).Put(0, 0).Afloat(4, 2.6f));
        m_Place.Float.With(new RoundButton("UserInfo/help", "", Theme.PaperLine, 56)
                .OnClicked(static () => GameEntry.UI.OpenUIForm(UIFormId.GameplayDetailsForm, "SocialTrade")).Named("BtnGameplayDetails").Put(22, 150),
            (CanVisitBtnObj = new RoundButton("MainUI/Function/Friends", Texts.Say("拜访"), Theme.Calm)
                .OnClicked(static () => GameEntry.UI.OpenUIForm(UIFormId.FriendsForm)).Named("FriendBtn")).Put(640, 304),
            (ShaterBtnObj = new RoundButton("MainUI/Function/WorldChat", Texts.Get("UI/Chat/Share"), Theme.Calm)
                .OnClicked(static () => GameEntry.UI.OpenUIForm(UIFormId.ShareToChatForm, new ShareToChatParam(ShareModel.SocialTrade))).Named("ShareBtn")).Put(640, 180));
        m_Tabs = m_Place.Tabs(0, ShowPage, ("MainUI/Function/SocialTrade", Texts.Say("出售")), ("Item/Currency/22", Texts.Say("兑换")));
        m_Place.Sheet.Add(CountDownTxt = Ui.Text("", Role.Soft, 1).Put(400, 40, 306, 32));
        BuildMainPage();
        ExchangePageObj = m_Place.Sheet.Add(new UINode("ExchangePageObj").Over(24, 24, 24, 84));
        ExchangePageObj.Add((ExchangeAdapter = new ListView(static () => new SocialTradeExchangeGroupHolder(),
            (row, i) => ((SocialTradeExchangeGroupHolder)row).UpdataData(modelList[i])) { Cell = new Vector2(0, ExChangeItemBase.c_Height), Gap = 14, Inner = new Padding(6, 14, 6, 6) }).Over());
        return m_Place;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        ((Toggle)m_Tabs.Children[0]).SetSilently(true);
        ((Toggle)m_Tabs.Children[1]).SetSilently(false);
        m_Tabs.ActiveSelf = UngradeBtnObj.ActiveSelf = VisitorBtnObj.ActiveSelf = CanVisitBtnObj.ActiveSelf = ShaterBtnObj.ActiveSelf = IsOwn;
        Show();
        ShowPage(0);
        Trade.MarkLevelUp();
        foreach (var (parent, mark) in ((UINode, string)[])[(VisitorBtnObj, "Visitor"), (UngradeBtnObj, "LevelUp")])
        {
            WhileOpen.OpenUISubView(UISubViewId.CommonRedDotUI, new CommonRedDotUIParam(parent, mark) { StartNode = Trade.StartNode, Corner = new Vector2(-2, -2) });
        }
        WhileOpen.Repeat(1, SetTicking);
        WhileOpen.Subscribe<SocialTradeLevelUpdateEventArgs>(_ => Show());
        Follow<SocialTradeChangedEventArgs>(Show);
        Follow<GainsTakenEventArgs>(RefreshItemOnEnable);
    }

    // Back from a visit or another form, much may have been used up.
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

    private static SocialTradeProductCannotSellType TypeOf(S_ACTIVITY_SOCIAL_MERCHANT_INFO stall) =>
        !IsOwn && !stall.IsVisitUser ? stall.ServeCount >= Trade.ReceiveCount ? SocialTradeProductCannotSellType.RecieveTimes : SocialTradeProductCannotSellType.VisitTimes
        : IsOwn && stall.SellCount >= Trade.MaxSellCount ? SocialTradeProductCannotSellType.SellTotalTimes : SocialTradeProductCannotSellType.None;

    private int LeftOf(ACTIVITY_SOCIAL_MERCHANT_PRODUCT product) =>
        GameEntry.ConfigTable.Tables.DTSocialLevel.GetOrDefault(Trade.Level) is { } own ? TradeRules.Left(own, IsOwn, product.Count, _info.SellCount) : 0;

    private void BuildMainPage()
    {
        MainPageObj = m_Place.Sheet.Add(new UINode("MainPageObj").Over(0, 0, 0, 0));
        MainPageObj.With(Ui.Text(Texts.Say("他们想要"), Role.Heading).Put(44, 34, 330, 40),
            (m_Goods = Ui.Row()).Put(34, 88, 682, SocialTradeProductItem.c_Height),
            (VisitTimesTxt = Ui.Text("", Role.Soft)).Put(44, 392, 330, 30), (ReceiveTimesTxt = Ui.Text("", Role.Soft, 1)).Put(376, 392, 330, 30));
        var card = new Button("VisitorBtn");
        card.Clicked += static () => Trade.C_ACTIVITY_SOCIAL_MERCHANT_VISIT_LOG(static () => GameEntry.UI.OpenUIForm(UIFormId.SocialTradeVisitorForm));
        VisitorBtnObj = MainPageObj.Add(card.Put(34, 436, 682, 176).With(Ui.Card().Over(), Ui.Text(Texts.Say("他们在你这儿卖过"), Role.Body).Put(24, 16, 460, 34),
            (m_Earned = Ui.Text("", Role.Body, 1)).Put(500, 16, 158, 34), (m_Guests = Ui.Row()).Put(24, 62, 634, 96)));
        UngradeBtnObj = Ui.Button(Texts.Get("Common/LevelUp"), Theme.Calm, static () => GameEntry.UI.OpenUIForm(UIFormId.SocialTradeLevelForm)).Named("UpgradeBtn");
        MainPageObj.With(UngradeBtnObj.Sized(300, 86).At(0.5f, 0, 160, 30), (SellTimesTxt = Ui.Text("", Role.Heading, 0.5f)).Sized(320, 60).At(0.5f, 0, -170, 42));
    }

    private void Show()
    {
        SetFormTxt();
        m_Place.Sign.Set(Texts.Say("集市"), _info.Level);
        var (products, type) = (_info.ProductList, TypeOf(_info));
        if (itemArray.Count != products.Count)
        {
            m_Goods.DestroyChildren();
            itemArray.Clear();
            itemArray.AddRange(products.Select(_ => m_Goods.Add(new SocialTradeProductItem(ProductItemOnClick))));
        }
        for (int i = 0; i < products.Count; i++)
        {
            itemArray[i].InitItem(products[i], LeftOf, type);
        }
    }

    private void SetFormTxt()
    {
        _info = (IsOwn ? Trade.SelfInfo : Trade.CurFriendInfo) ?? new S_ACTIVITY_SOCIAL_MERCHANT_INFO();
        VisitTimesTxt.Value = Texts.Get("UI/SocialTrade/VisitCount", $"{Trade.VisitCount - _info.VisitCount}/{Trade.VisitCount}");
        ReceiveTimesTxt.Value = Texts.Get("UI/SocialTrade/EntertainCount", $"{Trade.ReceiveCount - _info.ServeCount}/{Trade.ReceiveCount}");
        SellTimesTxt.Value = Texts.Say("还能卖 {0}", $"{Trade.MaxSellCount - _info.SellCount}/{Trade.MaxSellCount}");
        SellTimesTxt.ActiveSelf = IsOwn;
        ShowGuests();
    }

    private void ShowGuests()
    {
        m_Guests.DestroyChildren();
        foreach (var guest in Trade.LogList.DistinctBy(static guest => guest.UserId).Take(6))
        {
            m_Guests.Add(new PlayerHead(88) { IsTarget = false }.Show(guest.HeadId, guest.HeadFrameId, guest.Level));
        }
        if (Trade.LogList.Count == 0)
        {
            m_Guests.Add(Ui.Text(Texts.Say("还没有好友来卖过东西。"), Role.Soft));
        }
        int open = Trade.LogList.Where(static guest => guest.SocialMerchantServeBonusStatus == 0).Sum(static guest => guest.SocialMerchantServeBonus);
        m_Earned.Value = open > 0 ? $"+{open}" : "";
    }

    private void ShowPage(int page)
    {
        (MainPageObj.ActiveSelf, ExchangePageObj.ActiveSelf) = (page == 0, page == 1);
        if (page == 0)
        {
            countDownTagetTime = _info.MerchantEndTime;
            SetTicking();
        }
        else
        {
            AskGoods();
        }
    }

    private void AskGoods() => Trade.C_ACTIVITY_SOCIAL_MERCHANT_EXCHANGE(end =>
    {
        if (!Available || !ExchangePageObj.ActiveSelf)
        {
            return;
        }
        countDownTagetTime = end;
        modelList.Clear();
        modelList.AddRange(Trade.GetModelList());
        ExchangeAdapter.SetCount(modelList.Count, true);
        SetTicking();
    });

    private void SetTicking()
    {
        if (TimeUtility.GetClientEpochTimestamp() < countDownTagetTime)
        {
            CountDownTxt.Value = Texts.Get(MainPageObj.ActiveSelf ? "UI/SocialTrade/LeaveTime" : "UI/SocialTrade/RefreshTime",
                TimeUtility.FormatNowLeftTime_DayCh((int)countDownTagetTime));
        }
        else if (MainPageObj.ActiveSelf)
        {
            Close();
        }
        else if (countDownTagetTime > 0)
        {
            // Once; the answer says when again.
            countDownTagetTime = 0;
            AskGoods();
        }
    }

    private void ProductItemOnClick(SocialTradeProductItem item)
    {
        var product = item.ProductInfo;
        GameEntry.UI.OpenUIForm(UIFormId.ItemInterfaceForm, new ItemInterfaceFormParam(product.ItemId, ItemInterfaceFormParam.Sells,
            CurrencyConfigId: (int)CurrencyType.YuanBao, ExchangeBuyUnitPrice: product.Price, MaxExchangeBuyNum: Math.Min(LeftOf(product), product.HaveCount),
            OnSell: count =>
            {
                if (count > 0)
                {
                    Sell(item, count);
                }
            }));
    }

    private void Sell(SocialTradeProductItem item, int count)
    {
        var (stall, product) = (_info, item.ProductInfo);
        Trade.C_ACTIVITY_SOCIAL_MERCHANT_SELL(stall.MerchantUserId, product.ProductId, count, () =>
        {
            (product.Count, product.HaveCount) = (product.Count + count, product.HaveCount - count);
            Trade.Gain(count * product.Price);
            _ = float.TryParse(product.PriceRate, CultureInfo.InvariantCulture, out float rate);
            ThinkingAnalyticsMgr.SocialTradeSell(stall.MerchantUserId, product.ProductId, count, rate);
            if (Available)
            {
                Show();
            }
        });
    }

    // What the player has of everything, wherever the player is.
    private void RefreshItemOnEnable()
    {
        var stall = _info;
        ItemMgr.Instance.CountElsewhere(stall.ProductList.Select(static product => product.ItemId)
            .Where(static id => GameEntry.ConfigTable.Tables.GetConfigIdType(id) == ConfigIdType.ItemId), elsewhere =>
        {
            foreach (var product in stall.ProductList)
            {
                product.HaveCount = elsewhere.TryGetValue(product.ItemId, out int count) ? count : GameResourceMgr.GetResourceNum(product.ItemId);
            }
            if (Available)
            {
                itemArray.ForEach(static item => item.Refresh());
            }
        });
    }
}
