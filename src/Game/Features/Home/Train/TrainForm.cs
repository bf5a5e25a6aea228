using CommonMap;

namespace Vantry.Game;

/// <summary>The form of the station: what each carriage wants, how far each train is, and the presents that it brings.</summary>
public sealed class TrainForm : BuildForm
{
    private const int c_Tracks = 3;
    private const float c_Height = 690;
    private const float c_TipWidth = 520;
    private const float c_SmallTipWidth = 380;
    private const float c_TipHeight = 132;
    private const float c_HelpPadding = 50;
    private const float c_AboveCarriage = 74;

    private readonly List<TrainFormTrain> m_Trains = [];
    private Surface m_TipObj = null!;
    private LinearBox m_TipButtons = null!;
    private TextButton m_BtnLading = null!;
    private TextButton m_BtnDetails = null!;
    private TextButton m_BtnHelp = null!;
    private RoundButton m_BtnUseCoupon = null!;
    private RoundButton m_BtnSeekHelp = null!;
    private TrainOrder? m_SelectedOrderInfo;
    private OrderItemInfo? m_SelectedOrderItemInfo;
    private TrainFormTrainCarriage? m_SelectedCarriage;
    private TrainBuildItemCtrl m_TrainBuildCtrl = null!;

    protected override float m_CameraZoomFactor => 21;

    private static int MaxHelpRequests => GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.DailyOrderApplyTimes;
    private static int MaxCoupons => GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.DailyTrainTicketTimes;

    protected override UINode Build()
    {
        var page = CreatePage(c_Height, Theme.Title);
        var tracks = Ui.Column();
        tracks.Gap = 6;
        for (int i = 1; i <= c_Tracks; i++)
        {
            m_Trains.Add(tracks.Add(new TrainFormTrain(i)));
        }

        page.SetContent(tracks);
        m_TipObj = page.Overlay.Add(
            new Surface("m_TipObj", PageSurfaces.SpeechBubble, 34) { Variant = 2, IsPressTarget = true }
                .Sized(c_TipWidth, c_TipHeight)
                .AtAnchor(0, 0)
        );
        m_TipButtons = Ui.Row(
            Ui.Button(Texts.Get("UI/TrainForm/Load"), Theme.Go, OnBtnLading).As(out m_BtnLading).Named("BtnLading").Sized(186, 70),
            Ui.Button(Texts.Get("UI/TrainForm/FindSome"), Theme.Calm, OnBtnDetails).As(out m_BtnDetails).Named("BtnDetails").Sized(186, 70),
            Ui.Button(Texts.Get("UI/TrainForm/HelpLoad"), Theme.Go, OnBtnHelp).As(out m_BtnHelp).Named("BtnHelp").Sized(186, 70),
            new RoundButton(UIExtension.GetUIEntityAssetName((int)CurrencyType.TrainTicket), "", Theme.Buy, 70)
                .As(out m_BtnUseCoupon)
                .Named("BtnUseCoupon")
                .OnClicked(OnBtnUseCoupon),
            new RoundButton("EntityUI/help", "", Theme.Calm, 70).As(out m_BtnSeekHelp).Named("BtnSeekHelp").OnClicked(OnBtnSeekHelp)
        );
        m_TipButtons.Gap = 44;
        m_TipButtons.MainAlign = Align.Center;
        m_BtnSeekHelp.Label.Sized(180, 30);
        m_TipObj.Add(m_TipButtons.Stretched(16, 40, 16, 16));
        m_TipObj.Attach(new UIOutAreaClickButton()).OnOutAreaClick += OnBtnHideTip;
        return page;
    }

    protected override void OnOpen(object? userData)
    {
        m_TrainBuildCtrl = BuildingMgr.Instance.GetBuild<TrainBuildItemCtrl>(BuildType.Train) ?? (TrainBuildItemCtrl)userData!;
        base.OnOpen(m_TrainBuildCtrl);
        OnBtnHideTip();
        for (int i = 0; i < m_Trains.Count; i++)
        {
            m_Trains[i].OnOpen(m_TrainBuildCtrl, m_TrainBuildCtrl.TrainInfo.Orders.ElementAtOrDefault(i), OnBtnCarriage, OnBtnSpeedUp);
        }

        WhileOpen.Subscribe<TrainBuildUpdateEventArgs>(OnTrainBuildUpdate);
        WhileOpen.Subscribe<HomePropUpdateEventArgs>(_ => m_Trains.ForEach(static train => train.RefreshCarriageText()));
        CheckBuildGuide();
        SettingManager.SetTrainOpenTimes();
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        if (!isShutdown)
        {
            OnBtnHideTip();
            m_Trains.ForEach(static train => train.OnClose());
        }

        base.OnClose(isShutdown, userData);
    }

    protected override void OnUpdate(float elapseSeconds, float realElapseSeconds)
    {
        base.OnUpdate(elapseSeconds, realElapseSeconds);
        if (AccountCtrl.Instance.IsOpenGM && Input.Keys.Any(static key => key.Text == " "))
        {
            GameEntry.UI.OpenUIForm(UIFormId.GMForm);
        }
    }

    protected override void Tick() => m_Trains.ForEach(static train => train.Tick());

    private void OnBtnCarriage(TrainOrder order, OrderItemInfo? item, TrainFormTrainCarriage carriage)
    {
        OnBtnHideTip();
        m_SelectedOrderInfo = order;
        m_SelectedOrderItemInfo = item;
        m_SelectedCarriage = carriage;
        if (!order.IsDepart && item != null)
        {
            ShowTip(item, carriage);
        }
        else if (order.IsComplete && !MapMgr.Instance.isFriendMap)
        {
            m_TrainBuildCtrl.ClaimOrderReward(order.Id);
        }
    }

    private void OnBtnSpeedUp(TrainOrder order) => m_TrainBuildCtrl.SpeedUp(order.Id);

    private void ShowTip(OrderItemInfo item, TrainFormTrainCarriage carriage)
    {
        bool isOwn = !MapMgr.Instance.isFriendMap;
        bool isEnough = item.IsMeet;
        if (!isOwn && !item.IsCallHelp)
        {
            return;
        }

        m_BtnLading.ActiveSelf = isOwn && isEnough;
        m_BtnDetails.ActiveSelf = !isEnough;
        m_BtnHelp.ActiveSelf = !isOwn && isEnough;
        m_BtnUseCoupon.Label.Value = Texts.Get("UI/Shop/DayLimit", UserDataManager.Instance.TrainLadingCouponPropCount, MaxCoupons);
        m_BtnSeekHelp.ActiveSelf = isOwn && (item.IsCallHelp || !isEnough && !item.IsTrainCallHelp);
        m_BtnSeekHelp.Label.Value = item.IsCallHelp
            ? Texts.Get("UI/Operate/TrainBtn/ShareHelp")
            : Texts.Get("UI/Operate/TrainBtn/Help", UserDataManager.Instance.TodayApplyOrderHelpCount, MaxHelpRequests);
        var above =
            Page.Overlay.ToLocal(carriage.ToWorld(new Vector2(carriage.Rect.MidX, c_AboveCarriage)))
            + Page.Overlay.Pivot * Page.Overlay.Size;
        // The text below the button that asks for help is wider than the button.
        float width = m_BtnSeekHelp.ActiveSelf ? c_TipWidth : c_SmallTipWidth;
        float rightPadding = m_BtnSeekHelp.ActiveSelf ? c_HelpPadding : 0;
        m_TipObj.SizeDelta = new Vector2(width, c_TipHeight);
        m_TipButtons.Padding = new Padding(0, 0, rightPadding, 0);
        float x = Math.Clamp(above.X - width / 2, 10, Page.Overlay.Width - width - 10);
        m_TipObj.AnchoredPosition = new Vector2(x, above.Y);
        m_TipObj.ActiveSelf = carriage.IsChosen = true;
    }

    private void OnBtnHideTip()
    {
        m_TipObj.ActiveSelf = false;
        m_SelectedCarriage?.IsChosen = false;
    }

    private void OnBtnLading() => Lading(0, isUseCoupon: false);

    private void OnBtnHelp() => Lading(FriendManager.Instance.curFriendID, isUseCoupon: false);

    private void OnBtnUseCoupon()
    {
        if (UserDataManager.Instance.TrainLadingCouponPropCount >= MaxCoupons)
        {
            TipsForm.ShowMessage(Texts.Get("Tips/NoGoodsTickets"));
            return;
        }

        if (GameResourceMgr.SatisfyResourceNum((int)CurrencyType.TrainTicket, 1, isShowTip: true, isShowItemAccess: true))
        {
            GameEntry.UI.OpenDialog(
                new DialogParams
                {
                    Mode = DialogButtons.CancelConfirm,
                    ContentMode = DialogContent.Price,
                    Title = Texts.Get("Common/Tips"),
                    Message = Texts.Get("UI/TrainForm/AskFill"),
                    Amount = "1",
                    ItemEntityID = (int)CurrencyType.TrainTicket,
                    OnClickConfirm = _ => Lading(MapMgr.Instance.isFriendMap ? FriendManager.Instance.curFriendID : 0, isUseCoupon: true),
                }
            );
        }

        OnBtnHideTip();
    }

    private void OnBtnDetails()
    {
        OnBtnHideTip();
        if (m_SelectedOrderItemInfo is { } item)
        {
            GameEntry.UI.OpenItemAccessForm(item.ConfigId, isShowExchange: true, item.NeedNum - item.CurrNum);
        }
    }

    private void OnBtnSeekHelp()
    {
        OnBtnHideTip();
        if (m_SelectedOrderInfo is not { } order || m_SelectedOrderItemInfo is not { } item)
        {
            return;
        }

        string house = m_TrainBuildCtrl.Info.ItemId;
        if (item.IsCallHelp)
        {
            ShareHelpRequest(house, order.Id, item.Id);
        }
        else if (item.IsTrainCallHelp)
        {
            TipsForm.ShowMessage(Texts.Get("UI/Operate/Train/Tips/HelpNumMax"));
        }
        else if (UserDataManager.Instance.TodayApplyOrderHelpCount >= MaxHelpRequests)
        {
            TipsForm.ShowMessage(Texts.Get("UI/Operate/Train/Tips/TodayHelpNumMax"));
        }
        else
        {
            // The player may select another carriage or leave before the answer comes, so these values are kept.
            ChatManager.Instance.C_CHAT_HELP_ORDER_STATUS(
                house,
                order.Id,
                item.Id,
                () =>
                {
                    BuildingMgr.Instance.OnHOME_TRAIN_HELP_ORDER_STATUS(house, order.Id, item.Id);
                    TipsForm.ShowMessage(Texts.Get("UI/TrainForm/NeighbourLoads"));
                }
            );
        }
    }

    // While the chat is locked, the call for help isn't posted.
    private void ShareHelpRequest(string house, int orderId, int prodId)
    {
        if (!FunctionUnlockMgr.Instance.IsMeetUnlockCondition(GameFunctionType.WorldChat))
        {
            TipsForm.ShowMessage(Texts.Get("UI/TrainForm/NeighbourLoads"));
            return;
        }

        GameEntry.UI.OpenUIForm(
            UIFormId.ShareToChatForm,
            new ShareToChatParam(ShareModel.HomeTrain)
            {
                BuildItemId = house,
                OrderId = orderId,
                ProdId = prodId,
                Callback = tag =>
                {
                    BuildingMgr.Instance.OnHOME_TRAIN_CALL_HELP(house, orderId, prodId, tag);
                    if (Available)
                    {
                        Close();
                    }
                },
            }
        );
    }

    private void Lading(int userId, bool isUseCoupon)
    {
        OnBtnHideTip();
        if (m_SelectedOrderInfo is { } order && m_SelectedOrderItemInfo is { } item)
        {
            m_TrainBuildCtrl.Lading(order.Id, item.Id, userId, isUseCoupon, PlayIncome);
        }
    }

    // This also runs when friends load a carriage later, maybe after the form was closed.
    private void PlayIncome(RESOURCE gains)
    {
        if (Available)
        {
            CurrencyOrPropAcquisitionEffectForm.Instance?.PlayIncomeAnim(
                m_TipObj.ToWorld(Vector2.Zero),
                RewardInfoManager.GetResourceInfo(gains)
            );
        }
    }

    private void OnTrainBuildUpdate(TrainBuildUpdateEventArgs e)
    {
        if (e.OrderInfo is not { } order)
        {
            return;
        }

        var changed = m_Trains.Find(train => train.OrderInfo == null || train.OrderInfo.Id == order.Id);
        changed?.OnOpen(m_TrainBuildCtrl, order, OnBtnCarriage, OnBtnSpeedUp);
        foreach (var other in m_Trains.Where(train => train != changed))
        {
            other.RefreshCarriageText();
        }

        if (order == m_SelectedOrderInfo && m_TipObj.ActiveSelf)
        {
            OnBtnHideTip();
            if (!order.IsDepart && m_SelectedOrderItemInfo is { Filled: false } item)
            {
                ShowTip(item, m_SelectedCarriage!);
            }
        }
    }
}
