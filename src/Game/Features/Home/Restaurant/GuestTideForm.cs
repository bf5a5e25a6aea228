namespace Vantry.Game;

/// <summary>The rush of guests: first while it waits at the door, then the guests at the counter, one after the other.</summary>
public sealed class GuestTideForm : UGuiForm
{
    private const int c_Places = 2;
    private const float c_SheetHeight = 440;
    private const float c_Ground = 880;
    private const float c_FirstGuestX = 250;
    private const float c_Step = 250;
    private const float c_EntranceX = 800;
    private const float c_ExitX = -260;
    private const float c_LeaveSeconds = 0.2f;
    private const float c_FollowSeconds = 0.2f;
    private const float c_BubbleSeconds = 0.15f;

    private readonly List<UINode> m_OrderElfUIEntityAnchorings = [];
    private UINode m_AwaitingPickupStatus = null!;
    private UINode m_ServingCustomersStatus = null!;
    private UINode m_Stage = null!;
    private UINode m_Guests = null!;
    private UINode m_OrderNeedItemBubble = null!;
    private UINode m_Countdown = null!;
    private UINode? m_Speech;
    private Text m_TxtWaitEndTime = null!;
    private Text m_TxtReceptionNum = null!;
    private Text m_TxtCurrencyRewardNum = null!;
    private Text m_TxtRandomRewardNum = null!;
    private Text m_TxtRate = null!;
    private Text m_TxtNextGift = null!;
    private Bar m_ImgRatePaogress = null!;
    private Bar m_OrdersProgress = null!;
    private TextButton m_BtnRestaurant = null!;
    private TextButton m_BtnWaiting = null!;
    private TextButton m_BtnPickup = null!;
    private TextButton m_BtnSubmit = null!;
    private DROrderDef? m_CurrOrderDef;
    private RequiredItem? m_Need;
    private int m_CurrOrderNeedItemNum;

    // The end of the rush to which the current order belongs.
    private int m_OrderGameEndTime;
    private bool m_IsPlayingAnim;
    private bool m_IsWaiting;

    private static GuestTideMgr Tide => GuestTideMgr.Instance;

    protected override UINode Build()
    {
        var page = new ScenePage(Texts.Get("Function/GuestTide"), Backdrops.Country("house", 1.38f), c_SheetHeight, SheetStyle.Wood)
        {
            MinHeight = 250,
            MaxZoom = 1,
            Close = Close,
        };
        m_Stage = page.Scene.Add(new UINode("Host").Stretched());
        m_Guests = page.Scene.Add(new UINode("Guests").Stretched());
        m_OrderNeedItemBubble = page.Overlay.Add(new Surface("Speech", PageSurfaces.SpeechBubble, 34).Sized(340, 190).CenteredAt(430, 420));
        // Only one of these two nodes is visible at a time, and decides the height of the counter.
        m_AwaitingPickupStatus = new UINode("Waiting", 690, 206).With(
            Ui.Text("", Role.Heading, 0.5f).As(out m_TxtWaitEndTime).FromTopLeft(10, 28, 670, 46),
            new Bar(Theme.Go)
                .As(out m_OrdersProgress)
                .FromTopLeft(75, 24, 540, 44)
                .With(
                    Ui.Picture("MainUI/Function/Order", 84).AtAnchor(0, 0.5f, -46),
                    Ui.Picture("MainUI/Function/GuestTide", 84).AtAnchor(1, 0.5f, 46)
                ),
            Ui.Button(Texts.Get("UI/GuestTiede/ToRestaurant"), Theme.Go, OnBtnRestaurant)
                .As(out m_BtnRestaurant)
                .FromTopLeft(135, 112, 420, 90),
            Ui.Button(Texts.Get("UI/GuestTiede/LetWait"), Theme.Calm, Close).As(out m_BtnWaiting).FromTopLeft(6, 112, 300, 90),
            Ui.Button(Texts.Get("UI/GuestTiede/OpenDoor"), Theme.Go, OnBtnPickup)
                .Costly()
                .As(out m_BtnPickup)
                .FromTopLeft(324, 112, 360, 90)
        );
        m_ServingCustomersStatus = new UINode("Serving", 690, 352).With(
            new UINode("Countdown").As(out m_Countdown).FromTopLeft(175, 0, 340, 46),
            Ui.Row(
                    Ui.Text("", Role.Heading).As(out m_TxtReceptionNum).Flexible(),
                    Ui.Picture(UIExtension.GetUIEntityAssetName((int)CurrencyType.CopperCoin), 44),
                    Ui.Text("", Role.Heading).As(out m_TxtCurrencyRewardNum),
                    Ui.Picture("EntityUI/wp_jdt_shz", 44),
                    Ui.Text("", Role.Heading).As(out m_TxtRandomRewardNum)
                )
                .FromTopLeft(10, 66, 670, 50),
            new Bar(Theme.Buy).As(out m_ImgRatePaogress).FromTopLeft(10, 138, 560, 38),
            Ui.Text("", Role.Heading, 0.5f).As(out m_TxtRate).FromTopLeft(580, 134, 110, 46),
            Ui.Text("", Role.Note, 0.5f).As(out m_TxtNextGift).FromTopLeft(10, 182, 670, 32),
            Ui.Text(Texts.Get("UI/GuestTiede/PaidLater"), Role.Soft, 0.5f).FromTopLeft(10, 214, 670, 32),
            Ui.Button(Texts.Get("UI/GuestTiede/OtherGuest"), Theme.Calm, OnBtnChange).Named("BtnChange").FromTopLeft(6, 258, 300, 90),
            Ui.Button(Texts.Get("UI/Restaurant/Serve"), Theme.Go, OnBtnSubmit)
                .As(out m_BtnSubmit)
                .Named("BtnSubmit")
                .FromTopLeft(324, 258, 360, 90)
        );
        page.SetContent(Ui.Column(m_AwaitingPickupStatus, m_ServingCustomersStatus));
        return page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        Tide.SetSeen();
        (GameEntry.UI.GetUIForm(UIFormId.RestaurantForm) as RestaurantForm)?.OnBtnHideOrder();
        bool isServing = Tide is { CurrGearGameCount: > 0, GameEndTime: > 0 };
        m_AwaitingPickupStatus.ActiveSelf = !isServing;
        m_ServingCustomersStatus.ActiveSelf = isServing;
        m_OrderNeedItemBubble.ActiveSelf = isServing;
        if (isServing)
        {
            OpenServingCustomersStatus();
        }
        else
        {
            OpenAwaitingPickupStatus();
        }
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_Stage.DestroyChildren();
        m_Guests.DestroyChildren();
        m_OrderNeedItemBubble.DestroyChildren();
        m_OrderElfUIEntityAnchorings.Clear();
        m_Speech?.Destroy();
        m_Speech = null;
        m_IsPlayingAnim = false;
        base.OnClose(isShutdown, userData);
    }

    private static string Host => GameEntry.ConfigTable.Tables.DTElfConfig[Elf.Ladlekin5].FigureName;

    private static ElfView View(string elf) => new(elf, ElfBody.Idle, 330);

    private void OpenAwaitingPickupStatus()
    {
        m_IsWaiting = Tide.WaitEndTime > 0;
        // Three of the player's elves stand in as guests.
        string[] guests =
        [
            .. ElfMgr.Instance.AllElfDic.Values.DistinctBy(static elf => elf.DRElf.Prefab).Take(3).Select(static elf => elf.Figure),
        ];
        for (int i = guests.Length - 1; i >= 0; i--)
        {
            m_Stage.Add(
                new ElfView(guests[i], m_IsWaiting ? ElfBody.Cute : ElfBody.Idle, 250, isTurned: true).StandingAt(
                    400 + i * 130,
                    c_Ground - 30 + (i == 1 ? 0 : 22)
                )
            );
        }

        m_Stage.Add(View(Host).StandingAt(205, c_Ground + 34));
        bool isOpen = FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.GuestTide);
        m_Speech = m_Stage.Add(
            Ui.SpeechBubble(GetTip(), isOpen ? 420 : 500, isOpen ? 130 : 170, 0, Role.Body).CenteredAt(420, isOpen ? 470 : 450)
        );
        m_BtnRestaurant.ActiveSelf = !m_IsWaiting;
        m_BtnWaiting.ActiveSelf = m_IsWaiting;
        m_BtnPickup.ActiveSelf = m_IsWaiting;
        m_TxtWaitEndTime.Value = "";
        // Shows how many guests have been served since the last rush, and how many it takes until the next one.
        var conditions = GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.GuestTideCondition;
        m_OrdersProgress.ActiveSelf =
            !m_IsWaiting && Tide.GearId < conditions.Count && FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.GuestTide);
        if (m_OrdersProgress.ActiveSelf)
        {
            int former = Tide.GearId > 0 ? conditions[Tide.GearId - 1] : 0;
            int needed = conditions[Tide.GearId] - former;
            int served = Math.Clamp(Tide.TodayOrderCount - former, 0, needed);
            m_OrdersProgress.FillAmount = (float)served / needed;
            m_OrdersProgress.Caption = $"{served}/{needed}";
        }

        if (m_IsWaiting)
        {
            RefreshWaitTime();
            WhileOpen.Repeat(0.5f, RefreshWaitTime);
        }
    }

    private static string GetTip()
    {
        if (!FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.GuestTide))
        {
            // The tip is meant to follow a name. Here it begins the sentence, so its first letter is made a capital.
            string tip = FunctionUnlockMgr
                .Instance.GetUnlockConditionUnmetTip(GameFunctionType.GuestTide, isshowfunctionname: false)
                .Trim();
            return tip == "" ? tip : FunctionUnlockMgr.AddPurpose(char.ToUpperInvariant(tip[0]) + tip[1..], GameFunctionType.GuestTide);
        }

        if (Tide.WaitEndTime > 0)
        {
            return Texts.Get("UI/GuestTiede/StartDesc");
        }

        var conditions = GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.GuestTideCondition;
        return Tide.GearId < conditions.Count
            ? Texts.Get("UI/GuestTiede/UnlockCondition", Math.Max(1, conditions[Tide.GearId] - Tide.TodayOrderCount))
            : Texts.Get("UI/GuestTiede/NoServeNumDesc");
    }

    private void RefreshWaitTime()
    {
        if (Tide.WaitEndTime > TimeUtility.GetClientEpochTimestamp())
        {
            m_TxtWaitEndTime.Value = Texts.Get("UI/GuestTiede/WaitTime", TimeUtility.FormatNowLeftTime_DayCh(Tide.WaitEndTime));
        }
        else
        {
            Close();
        }
    }

    private void OpenServingCustomersStatus()
    {
        RefreshOrderCompleteNum();
        WhileOpen.OpenUISubView(
            UISubViewId.CommonTimeView,
            new CommonTimeViewParam(
                Tide.GameEndTime,
                view =>
                {
                    view.AttachToParent(m_Countdown);
                    view.AtAnchor(0.5f, 0.5f);
                },
                Texts.Get("Common/CountDown"),
                null,
                Close
            )
        );
        for (int place = 0; place < c_Places; place++)
        {
            AddGuest(c_FirstGuestX + place * c_Step);
        }

        if (m_OrderGameEndTime != Tide.GameEndTime)
        {
            m_OrderGameEndTime = Tide.GameEndTime;
            m_CurrOrderDef = null;
        }

        ShowOrderNeedItem(null);
        WhileOpen.Subscribe<HomePropUpdateEventArgs>(e =>
        {
            if (e.HomeItemDef!.ID == m_CurrOrderDef?.ItemID)
            {
                RefreshStock();
            }
        });
    }

    private void RefreshOrderCompleteNum()
    {
        var tables = GameEntry.ConfigTable.Tables;
        var (multiplier, gifts) = HomeRules.TideRewards(tables, Tide.OrderCompleteNum);
        m_TxtReceptionNum.Value = Texts.Get("UI/GuestTiede/ServeCount", Tide.OrderCompleteNum);
        m_TxtCurrencyRewardNum.Value = $"x{Tide.CopperCoinRewardNum}";
        m_TxtRandomRewardNum.Value = $"x{gifts.Count}";
        m_TxtRate.Value = Texts.Get("UI/GuestTiede/RewardRate", multiplier);
        m_ImgRatePaogress.FillAmount = (float)Tide.OrderCompleteNum / tables.DTGuestTideReward.DataList[^1].ID;
        var next = tables.DTGuestTideReward.DataList.Find(row => row.ID > Tide.OrderCompleteNum && row.RandomReward > 0);
        m_TxtNextGift.Value = next == null ? "" : Texts.Get("UI/GuestTiede/NextGift", next.ID - Tide.OrderCompleteNum);
    }

    private void ShowOrderNeedItem(Action? onShow)
    {
        if (Tide.OrderIds.Count == 0)
        {
            return;
        }

        // If the form was closed during the rush, the guest at the counter still has the same order.
        if (m_CurrOrderDef is not { } order)
        {
            order = m_CurrOrderDef = GameEntry.ConfigTable.Tables.DTOrderDef[Tide.OrderIds[Random.Shared.Next(Tide.OrderIds.Count)]];
            m_CurrOrderNeedItemNum = order.CountRange[Random.Shared.Next(order.CountRange.Count)];
        }

        m_OrderNeedItemBubble.DestroyChildren();
        int stock = GameResourceMgr.GetResourceNum(order.ItemID);
        m_Need = Needs.Create(order.ItemID, stock, m_CurrOrderNeedItemNum, 108);
        ShowStock(stock);
        m_OrderNeedItemBubble.Add(m_Need.FromTopLeft(22, 20));
        m_OrderNeedItemBubble.Add(
            Ui.Paragraph(GameResourceMgr.GetResourceName(order.ItemID), Role.Heading, 0.5f).FromTopLeft(140, 20, 184, 130)
        );
        m_OrderNeedItemBubble.LocalScale = Vector3.Zero;
        m_OrderNeedItemBubble.ScaleTo(1, c_BubbleSeconds).OnComplete(() => onShow?.Invoke());
    }

    private void RefreshStock()
    {
        if (m_CurrOrderDef is { } order)
        {
            ShowStock(GameResourceMgr.GetResourceNum(order.ItemID));
        }
    }

    private void ShowStock(int count)
    {
        m_Need?.Show(count, m_CurrOrderNeedItemNum);
        m_BtnSubmit.Color = count >= m_CurrOrderNeedItemNum ? Theme.Go : Theme.Off;
    }

    private void AddGuest(float x)
    {
        string[] elves = [.. ElfMgr.Instance.AllElfDic.Values.Select(static elf => elf.Figure)];
        var guest = m_Guests.Add(View(elves.Length == 0 ? Host : elves[Random.Shared.Next(elves.Length)]).StandingAt(x, c_Ground + 34));
        // Guests who come later are drawn behind the others.
        guest.SiblingIndex = 0;
        m_OrderElfUIEntityAnchorings.Add(guest);
    }

    private static Tween Move(UINode guest, float x, float seconds)
    {
        float from = guest.AnchoredPosition.X;
        return guest.Scope.Tween(
            from,
            x - guest.SizeDelta.X / 2,
            seconds,
            to => guest.AnchoredPosition = guest.AnchoredPosition with { X = to }
        );
    }

    private void ServeNextGuest(float leaveTo)
    {
        m_IsPlayingAnim = true;
        m_CurrOrderDef = null;
        m_OrderNeedItemBubble.ScaleTo(0, c_BubbleSeconds);
        var front = m_OrderElfUIEntityAnchorings[0];
        m_OrderElfUIEntityAnchorings.RemoveAt(0);
        Move(front, leaveTo, c_LeaveSeconds)
            .OnComplete(() =>
            {
                front.Destroy();
                Move(m_OrderElfUIEntityAnchorings[0], c_FirstGuestX, c_FollowSeconds)
                    .OnComplete(() => ShowOrderNeedItem(() => m_IsPlayingAnim = false));
                AddGuest(c_EntranceX);
                Move(m_OrderElfUIEntityAnchorings[^1], c_FirstGuestX + c_Step, c_BubbleSeconds);
            });
    }

    private void OnBtnChange()
    {
        if (!m_IsPlayingAnim)
        {
            ServeNextGuest(c_EntranceX + c_Step);
        }
    }

    private void OnBtnSubmit()
    {
        if (
            m_IsPlayingAnim
            || m_CurrOrderDef is not { } order
            || !GameResourceMgr.SatisfyResourceNum(order.ItemID, m_CurrOrderNeedItemNum, isShowTip: true)
        )
        {
            return;
        }

        int count = m_CurrOrderNeedItemNum;
        ServeNextGuest(c_ExitX);
        Tide.SubmitOrder(
            order.ID,
            count,
            () =>
            {
                if (Available && m_ServingCustomersStatus.ActiveSelf)
                {
                    RefreshOrderCompleteNum();
                    RefreshStock();
                }
            }
        );
    }

    private void OnBtnRestaurant()
    {
        Close();
        if (!GameEntry.UI.HasUIForm(UIFormId.RestaurantForm))
        {
            GameTaskMgr.Instance.Follow(FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.GuestTide) ? Way.Orders : Way.Restaurant);
        }
    }

    private void OnBtnPickup() => Tide.PickupGuestTide();
}
