/*
 * Shows either the daily rewards or a slip with the order of one table, and passes the player's
 * choices to the building's controller. OnOpen fetches the controller and fills the form; after
 * that, timers and events keep it current. OpenOrder selects an order and slides the slip in,
 * while CloseOrder drops the selection, slides the slip out and may then open the next order.
 * After a guest is served, OnServed can hold the form in a phase of thanks, in which m_IsThanking
 * blocks the other actions on the slip. ShowPanel switches between the two views.
 */
using HomeBuild;

namespace Vantry.Game;

/// <summary>The form of the restaurant: the daily rewards, and the order of the selected table.</summary>
public sealed partial class RestaurantForm : BuildForm
{
    private const int c_MaxDishes = 4;
    private const float c_CounterHeight = 250;
    private const float c_SlipY = 40;
    /// <summary>
    /// Further below the bottom anchor than the slip's height of 424. The slide in starts here and
    /// the slide out ends here.
    /// </summary>
    private const float c_HiddenSlipY = -500;
    private const float c_SlideSeconds = 0.4f;
    private const float c_PopSeconds = 0.2f;
    private const float c_TipSeconds = 2.8f;
    private const float c_DialogSeconds = 1.5f;
    private const float c_GiftSeconds = 1.8f;
    private const float c_RefreshSeconds = 0.5f;
    private const float c_IdleSeconds = 3;
    private const float c_IdleSecondsAtTable = 5;

    private RestaurantBuildItemCtrl m_RestaurantBuildCtrl = null!;
    /// <summary>
    /// Null while the daily rewards are shown and while the slip slides out. RestaurantOrder
    /// defines no equality of its own, so comparisons with this field are by reference: a new
    /// object for the same table counts as a different order.
    /// </summary>
    private RestaurantOrder? m_CurrSelectOrder;
    /// <summary>
    /// Set by Refresh from the number of guests served today; null means that there is no revenue
    /// tip to show.
    /// </summary>
    private DROrderReduce? m_DROrderReduce;
    private Owned? m_Slide;
    private UINode m_DailyTask = null!;
    private UINode m_OrderDetails = null!;
    private UINode m_Guest = null!;
    private UINode m_OrderNormalStatus = null!;
    private UINode m_OrderWaitStatus = null!;
    private UINode? m_Speech;
    private LinearBox m_OrderNeedItems = null!;
    private Text m_TxtElfName = null!;
    private Text m_TxtOrderPrice = null!;
    private Text m_TxtCountdown = null!;
    private LevelStar m_TxtElfFavorLevel = null!;
    private Bar m_ImgElfFavorProgress = null!;
    private RoundButton m_BtnFeast = null!;
    private RoundButton m_BtnGuestTide = null!;
    private TextButton m_BtnRefresh = null!;
    private TextButton m_BtnSubmit = null!;
    /// <summary>
    /// True for c_GiftSeconds after a guest was served with a gain of favor. Opening, hiding,
    /// serving and sending away all check it.
    /// </summary>
    private bool m_IsThanking;
    /// <summary>
    /// Grows by c_RefreshSeconds per timer tick, so it counts ticks of half a second and isn't
    /// measured from a clock.
    /// </summary>
    private float m_IdleTime;

    // The guests and their bubbles stay visible behind the form.
    protected override bool m_IsShowBuildEntityUI => true;
    protected override float m_CameraZoomFactor => 17;
    protected override Vector2 m_CameraOffset => new(1.4f, -2.8f);

    protected override UINode Build()
    {
        var page = CreatePage(c_CounterHeight, front: SheetStyle.Wood);
        m_DailyTask = page.Sheet.Add(new UINode("m_DailyTask").Stretched(0, 0, 0, 30));
        m_DailyTask.With(
            new RoundButton("MainUI/Function/Feast", Texts.Get("Function/Feast"), Theme.Buy, 92)
                .As(out m_BtnFeast)
                .OnClicked(OnBtnFeast)
                .Named("BtnFeast")
                .FromTopLeft(38, 42),
            new RoundButton("MainUI/Function/GuestTide", Texts.Get("Function/GuestTide"), Theme.Calm, 92)
                .As(out m_BtnGuestTide)
                .OnClicked(OnBtnGuestTide)
                .Named("BtnGuestTide")
                .FromTopLeft(620, 42),
            new UINode("Bar").As(out m_DailyTaskBar).FromTopLeft(185, 34, 380, 100),
            Ui.Text("", Role.Heading, 0.5f).As(out m_TxtDailyTaskProgress).FromTopLeft(175, 156, 400, 40)
        );
        page.Scene.Add(new Tables(OnStreet).Stretched());
        m_Guest = page.Scene.Add(new UINode("Guest").Stretched());
        m_OrderDetails = page
            .Overlay.Add(
                new Surface("m_OrderDetails", PageSurfaces.Slip, 20) { IsPressTarget = true }
                    .Sized(410, 424)
                    .AtAnchor(1, 0, -26, c_SlipY)
            )
            .OnEscape(OnBtnHideOrder);
        m_OrderDetails.Add(new CloseButton().OnClicked(OnBtnHideOrder).Named("BtnHideOrder").AtAnchor(1, 1, 14, 14));
        // The normal and the wait view fill the same slip, and OpenOrder activates exactly one of
        // them.
        m_OrderNormalStatus = m_OrderDetails.Add(new UINode("Normal").Stretched());
        m_OrderNormalStatus.With(
            Ui.Text("", Role.Heading, 0.5f).As(out m_TxtElfName).FromTopLeft(60, 22, 290, 40),
            new LevelStar("1", 48, Theme.Buy).As(out m_TxtElfFavorLevel).FromTopLeft(34, 70),
            new Bar(Theme.Stop).As(out m_ImgElfFavorProgress).FromTopLeft(92, 82, 280, 26),
            new UINode("Favor").FromTopLeft(34, 68, 342, 54).Explained("UI/Restaurant/Favor"),
            Ui.Row().As(out m_OrderNeedItems).FromTopLeft(12, 134, 386, 126),
            Ui.Row(
                    Ui.Spacer(),
                    Ui.Picture(UIExtension.GetUIEntityAssetName((int)CurrencyType.CopperCoin), 46),
                    Ui.Text("", Role.Heading).As(out m_TxtOrderPrice),
                    Ui.Spacer()
                )
                .FromTopLeft(20, 272, 370, 48),
            Ui.Button(Texts.Get("UI/Restaurant/Serve"), Theme.Go, OnBtnSubmit)
                .As(out m_BtnSubmit)
                .Named("BtnSubmit")
                .FromTopLeft(60, 330, 290, 74)
        );
        m_OrderNeedItems.MainAlign = Align.Center;
        m_OrderWaitStatus = m_OrderDetails.Add(new UINode("Wait").Stretched());
        m_OrderWaitStatus.Add(Ui.Paragraph("", Role.Heading, 0.5f).As(out m_TxtCountdown).Stretched(36, 120, 36, 120));
        m_BtnRefresh = page.Overlay.Add(
            Ui.Button(Texts.Get("UI/Restaurant/SendAway"), Theme.Calm, OnBtnRefresh)
                .Costly()
                .Named("BtnRefresh")
                .Sized(160, 66)
                .AtAnchor(0, 0, 136, 70)
        );
        return page;
    }

    protected override void OnOpen(object? userData)
    {
        // The registered building takes precedence; userData is only the fallback and then has to
        // be the controller itself, or the cast throws.
        m_RestaurantBuildCtrl =
            BuildingMgr.Instance.GetBuild<RestaurantBuildItemCtrl>(BuildType.Restaurant) ?? (RestaurantBuildItemCtrl)userData!;
        base.OnOpen(m_RestaurantBuildCtrl);
        // Lets the controller reach the open form. OnClose takes the reference back.
        m_RestaurantBuildCtrl.RestaurantForm = this;
        m_CurrSelectOrder = null;
        // The delay that ends the thanks runs in WhileOpen, so a form closed during the thanks
        // must not start with the flag still set.
        m_IsThanking = false;
        HideOrder();
        // Has to come before the branches below, because both ShowRevenueDecayTip and RefreshPrice
        // read the m_DROrderReduce that it sets.
        Refresh();
        // A pending guide for the building wins over a jump to a table. A jump needs at least two
        // entries, the second being the table number, and opens nothing if that table is still
        // waiting for a guest.
        if (
            m_BuildItemCtrl.ItemDef is DRItemDef { FirstGetGuide: not GuideID.None and var guide }
            && GuideManager.Instance.JustCheckGuide(guide) != GuideID.None
        )
        {
            ShowRevenueDecayTip();
            CheckBuildGuide();
        }
        else if (UICurrentListJump is [_, var table, ..] && m_RestaurantBuildCtrl.GetOrder(table) is { WaitRefreshing: false } order)
        {
            OpenOrder(order, playAnim: false);
        }
        else
        {
            ShowRevenueDecayTip();
        }

        ShowWhatIsOpen();
        Follow<GameFunctionLockStateUpdateEventArgs>(ShowWhatIsOpen);
        WhileOpen.Subscribe<RestaurantOrderUpdateEventArgs>(OnRestaurantOrderUpdate);
        // Dishes may be gained or spent elsewhere while the slip is open, which changes the counts
        // and the colour of the serve button.
        WhileOpen.Subscribe<HomePropUpdateEventArgs>(_ => RefreshNeeds());
        WhileOpen.Repeat(c_RefreshSeconds, RefreshCountdown);
        WhileOpen.Repeat(c_RefreshSeconds, ShowTideWhenIdle);
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_RestaurantBuildCtrl.RestaurantForm = null;
        HideDailyTaskReward();
        m_Speech?.Destroy();
        m_CurrSelectOrder = null;
        m_Speech = null;
        m_Guest.DestroyChildren();
        base.OnClose(isShutdown, userData);
    }

    /// <summary>Shows the order of a table instead of the daily rewards.</summary>
    public void OpenOrder(RestaurantOrder orderInfo, bool playAnim)
    {
        // Opening the shown order again would restart its slide and the guest's words. During the
        // thanks the current slip has to stay until ShowNext replaces it.
        if (orderInfo == m_CurrSelectOrder || m_IsThanking)
        {
            return;
        }

        HideDailyTaskReward();
        // Set before the refresh methods below, which take the order from this field and not as a
        // parameter.
        m_CurrSelectOrder = orderInfo;
        ShowPanel(true);
        // Without animation both ends are equal, so the slip is only put in place.
        Slide(playAnim ? c_HiddenSlipY : c_SlipY, c_SlipY);
        m_OrderNormalStatus.ActiveSelf = !orderInfo.WaitRefreshing;
        m_OrderWaitStatus.ActiveSelf = orderInfo.WaitRefreshing;
        // Has to follow ShowPanel, which switches the button on for every order. While a table
        // waits there is no guest to send away.
        m_BtnRefresh.ActiveSelf = !orderInfo.WaitRefreshing;
        m_Guest.DestroyChildren();
        m_Speech?.Destroy();
        // A waiting table has no guest to draw, so only the countdown is filled in, at once
        // instead of at the next tick.
        if (orderInfo.WaitRefreshing)
        {
            RefreshCountdown();
            return;
        }

        var elf = GameEntry.ConfigTable.Tables.DTElfConfig[orderInfo.ElfConfigId];
        // The guest is a button, so a tap on it repeats its words.
        var guest = m_Guest.Add(new Button("Guest").OnClicked(ShowElfDialog).Sized(340, 420).StandingAt(170, 1240));
        guest.Add(new ElfView(elf.KeyChain.ToString(CultureInfo.InvariantCulture), ElfBody.Idle, 420, isTurned: true).AtAnchor(0.5f, 0));
        m_TxtElfName.Value = elf.Name;
        RfreshElfFavor(elf.KeyChain);
        RefreshNeeds();
        RefreshPrice();
        ShowElfDialog();
        GuideManager.Instance.CheckGuide(GuideID.BuildGuide_CanTing2, GuideID.None);
    }

    /// <summary>Returns to the daily rewards.</summary>
    public void OnBtnHideOrder()
    {
        if (m_CurrSelectOrder != null && !m_IsThanking)
        {
            CloseOrder(null);
        }
    }

    // Whoever taps beside all guests has finished with the one that is shown.
    private void OnStreet(Vector2 point)
    {
        // The point is in world coordinates, already converted by the Tables node.
        if (m_RestaurantBuildCtrl.RestaurantEntity?.TableAt(point) is { } table)
        {
            table.OnClick();
        }
        else
        {
            OnBtnHideOrder();
        }
    }

    // The next order appears after the current one has slid out.
    private void CloseOrder(RestaurantOrder? next)
    {
        // Cleared before the slide, so that the buttons and refreshes do nothing for an order that
        // is leaving, and so that the callback may open the same object again.
        m_CurrSelectOrder = null;
        m_Guest.DestroyChildren();
        m_Speech?.Destroy();
        // Starts from the current height and not from c_SlipY, so a slip that is still sliding in
        // turns round without a jump.
        Slide(
            m_OrderDetails.AnchoredPosition.Y,
            c_HiddenSlipY,
            () =>
            {
                HideOrder();
                // Checked after the slide, since the order may have changed meanwhile. If it has
                // no guest, the form stays on the daily rewards.
                if (next is { WaitRefreshing: false })
                {
                    OpenOrder(next, playAnim: true);
                }
            }
        );
    }

    private void HideOrder()
    {
        m_Slide?.End();
        ShowPanel(false);
    }

    // The form of a rush has its button "Open the door" where an order has "Serve". So that no tap hits the wrong one, the form opens only
    // while no order is shown, or after the player hasn't used the order for a while.
    private void ShowTideWhenIdle()
    {
        // A popup that can't be interrupted, another form on top or an open dialog also counts as
        // busy.
        bool isBusy =
            m_IsThanking || !GameEntry.UIPopupMgr.CanInterrupt || UIGroup.CurrentUIForm != this || !GameEntry.UI.IsIdle(UIGroupId.Dialog);
        // Being busy starts the count anew. At 0.5 per tick, the sixth idle tick reaches the limit
        // of 3 without an order and the tenth reaches 5 with one.
        m_IdleTime = isBusy ? 0 : m_IdleTime + c_RefreshSeconds;
        if (m_IdleTime >= (m_OrderDetails.ActiveSelf ? c_IdleSecondsAtTable : c_IdleSeconds))
        {
            GuestTideMgr.ShowInRestaurant();
        }
    }

    private void ShowPanel(bool isOrder)
    {
        // Switching the view counts as activity, so the full idle time has to pass again.
        m_IdleTime = 0;
        m_OrderDetails.ActiveSelf = isOrder;
        m_BtnRefresh.ActiveSelf = isOrder;
        m_DailyTask.ActiveSelf = !isOrder;
        Attributes.ActiveSelf = !isOrder;
        if (isOrder)
        {
            // These buttons belong to the daily view. On the way back they aren't simply switched
            // on: their own refresh methods decide whether they appear.
            m_BtnLevelUp!.ActiveSelf = false;
            m_BtnChangeElf!.ActiveSelf = false;
            ShowCurrencyDisplay();
        }
        else
        {
            ClearCurrencyDisplay();
            RefreshBtnLevelUp();
            RefreshBtnChangeElf();
        }
    }

    /// <summary>
    /// Ends a running slide first, so that two tweens never move the slip at once. If both ends are
    /// equal, no tween starts and onDone isn't called.
    /// </summary>
    private void Slide(float from, float to, Action? onDone = null)
    {
        // Replaces only Y, which keeps the horizontal place given in Build.
        void Move(float y) => m_OrderDetails.AnchoredPosition = m_OrderDetails.AnchoredPosition with { Y = y };
        m_Slide?.End();
        Move(from);
        if (from != to)
        {
            m_Slide = WhileOpen.Tween(from, to, c_SlideSeconds, Move).SetEase(Eases.OutQuad).OnComplete(() => onDone?.Invoke());
        }
    }

    private void ShowRevenueDecayTip()
    {
        if (m_DROrderReduce != null)
        {
            ShowSpeech(Texts.Get(m_DROrderReduce.Desc), 420, 375, c_TipSeconds);
        }
    }

    private void ShowElfDialog()
    {
        if (m_CurrSelectOrder is { OrderDialog: not "" } order)
        {
            ShowSpeech(order.OrderDialog, 330, 195, c_DialogSeconds);
        }
    }

    private void ShowSpeech(string text, float width, float x, float seconds)
    {
        m_Speech?.Destroy();
        // The position follows from the speaker: a guest's words at x = 195 are centred at 755,
        // the revenue tip at x = 375 at 980.
        var speech = m_Speech = Page.Overlay.Add(Ui.SpeechBubble(text, width, 96).CenteredAt(x, x < 300 ? 755 : 980));
        speech.LocalScale = Vector3.Zero;
        speech.ScaleTo(1, c_PopSeconds).SetEase(Eases.InQuad);
        // The time to pop up is added, so a guest's words last 0.2 + 1.5 = 1.7 seconds. The delay
        // runs in the bubble's own scope and destroys that bubble, not a later one held by
        // m_Speech.
        speech.Scope.Delay(c_PopSeconds + seconds, speech.Destroy);
    }

    private void RefreshNeeds()
    {
        // During the thanks the dishes stay as they were served, although the stock has changed.
        if (m_CurrSelectOrder is not { WaitRefreshing: false } order || m_IsThanking)
        {
            return;
        }

        m_OrderNeedItems.DestroyChildren();
        foreach (var item in order.OrderItemInfos.Take(c_MaxDishes))
        {
            // The row is 386 wide: three dishes of 104 take 312, but four would take 416, so four
            // shrink to 84 and take 336.
            m_OrderNeedItems.Add(Needs.Create(item.ConfigId, item.CurrNum, item.NeedNum, order.OrderItemInfos.Count > 3 ? 84 : 104));
        }

        // Only the colour changes here. OnBtnSubmit checks again and then shows what is missing.
        m_BtnSubmit.Color = order.OrderItemInfos.TrueForAll(static item =>
            GameResourceMgr.SatisfyResourceNum(item.ConfigId, item.RemainingNeedNum)
        )
            ? Theme.Go
            : Theme.Off;
    }

    private void RefreshPrice()
    {
        if (m_CurrSelectOrder is { } order)
        {
            m_TxtOrderPrice.Value = Texts.Get("UI/Restaurant/OrderPrice", HomeRules.OrderPrice(order.RewardInfo.Count, m_DROrderReduce));
        }
    }

    private void RfreshElfFavor(int chain)
    {
        var elves = ElfListManager.Instance;
        // A species without server data counts as level 1 with no favor.
        var species = elves.ChainElfFavorServerData.GetValueOrDefault(chain);
        int favor = species?.Favor ?? 0;
        int level = species?.FavorLevel ?? 1;
        // The list starts with level 1, hence level - 1. A missing chain or a level past the end
        // gives 0, which the lines below show as a full bar with the caption for the highest
        // level.
        int needed = elves.ChainElfFavorLevelDicts.GetValueOrDefault(chain)?.ElementAtOrDefault(level - 1)?.Favor ?? 0;
        m_TxtElfFavorLevel.Level = $"{level}";
        // With a favor of 30 and 120 needed, the bar is a quarter full and reads "30/120". The
        // test for 0 also avoids the division by zero.
        m_ImgElfFavorProgress.FillAmount = needed > 0 ? Math.Clamp(favor / (float)needed, 0, 1) : 1;
        m_ImgElfFavorProgress.Caption = favor < needed ? $"{favor}/{needed}" : Texts.Get("UI/LevelExplain/LevelMax");
    }

    private void RefreshCountdown()
    {
        // The timer calls this all the time, so it has to do nothing for the daily view and for
        // tables with a guest.
        if (m_CurrSelectOrder is { WaitRefreshing: true } order)
        {
            m_TxtCountdown.Value = Texts.Get("UI/Restaurant/NextGuest", TimeUtility.FormatNowLeftTime_DayCh(order.WaitEndTime));
        }
    }

    private void OnBtnRefresh()
    {
        if (m_CurrSelectOrder is { } order && !m_IsThanking)
        {
            m_RestaurantBuildCtrl.RefreshOrder(order.OrderId);
            CloseOrder(null);
        }
    }

    private void OnBtnSubmit()
    {
        m_IdleTime = 0;
        // TrueForAll stops at the first dish that is short, so the player gets a tip for that one
        // and not for all at once.
        if (
            m_CurrSelectOrder is not { } order
            || m_IsThanking
            || !order.OrderItemInfos.TrueForAll(static item =>
                GameResourceMgr.SatisfyResourceNum(item.ConfigId, item.RemainingNeedNum, isShowTip: true, isShowItemAccess: true)
            )
        )
        {
            return;
        }

        // Read before the request, because UpdateInfo can put another guest into the same order
        // object before the reply is handled.
        int chain = GameEntry.ConfigTable.Tables.DTElfConfig[order.ElfConfigId].KeyChain;
        m_RestaurantBuildCtrl.SubmitOrder(order.OrderId, reply => OnServed(reply, chain));
    }

    private void OnServed(S_HOME_RESTAURANT_ORDER_REWARD reply, int chain)
    {
        // The form may have closed, or the player may have moved to another table, before the
        // reply came. A null selection also differs from any OrderId.
        if (!Available || m_CurrSelectOrder?.OrderId != reply.OrderId)
        {
            return;
        }

        m_BtnSubmit.Color = Theme.Off;
        m_BtnRefresh.ActiveSelf = false;
        // Without species data there is no favor to celebrate, so the next order follows directly.
        if (reply.ElfSpeciesData == null)
        {
            ShowNext();
            return;
        }

        m_IsThanking = true;
        RfreshElfFavor(chain);
        Effects.PlayInForm("FavorUp/FavorUpEff", m_ImgElfFavorProgress);
        Effects.PlayInForm("FavorUp/GiftEff", m_Guest, new Vector2(-205, -360));
        GameEntry.Sound.PlayUISound(SoundId.Favour);
        WhileOpen.Delay(
            c_GiftSeconds,
            () =>
            {
                // Has to be cleared before the next order slides in, since OpenOrder returns at
                // once while it is set.
                m_IsThanking = false;
                ShowNext();
            }
        );
    }

    private void ShowNext() => CloseOrder(m_RestaurantBuildCtrl.RestaurantEntity?.FirstWaitingOrder);

    private void OnRestaurantOrderUpdate(RestaurantOrderUpdateEventArgs e)
    {
        // Comes first, because it renews the reduction that RefreshPrice uses.
        Refresh();
        if (e.OrderInfo == null)
        {
            // The price depends on the number of guests served today, which is reset at midnight.
            RefreshPrice();
        }

        if (m_CurrSelectOrder is { } shown && m_RestaurantBuildCtrl.GetOrder(shown.OrderId) is { } known && known != shown && !m_IsThanking)
        {
            // The server has sent all orders again, so the form needs the new object.
            OpenOrder(known, playAnim: false);
        }
        else if (e.OrderInfo is { WaitRefreshing: false } order && order == m_CurrSelectOrder && m_OrderWaitStatus.ActiveSelf)
        {
            // The wait for this table is over while its countdown is still shown. The slip closes,
            // and the new guest can be opened with a tap.
            CloseOrder(null);
        }
    }

    private void ShowWhatIsOpen()
    {
        m_BtnFeast.Color = FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.Feast) ? Theme.Buy : Theme.Off;
        m_BtnGuestTide.Color = FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.GuestTide) ? Theme.Calm : Theme.Off;
    }

    private void OnBtnGuestTide() => GameEntry.UI.OpenUIForm(UIFormId.GuestTideForm);

    private void OnBtnFeast()
    {
        // With a box in the restaurant the button acts like a tap on that box; otherwise it goes
        // through the general entrance of the function.
        if (m_RestaurantBuildCtrl.RestaurantEntity?.Box is { } box)
        {
            box.OnClick();
        }
        else
        {
            EntranceMgr.Instance.OpenUIForm(GameFunctionType.Feast);
        }
    }

    /// <summary>The visible part of the map behind the form, where the player can tap other guests.</summary>
    private sealed class Tables(Action<Vector2> onClick) : UINode("Tables")
    {
        public override bool IsPressTarget => true;
        protected override bool HandlesClick => true;

        protected override void OnClick(PointerEvent e) => onClick(Camera.Main.ScreenToWorld(e.Position));
    }
}
