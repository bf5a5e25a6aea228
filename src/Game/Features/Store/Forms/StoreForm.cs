/*
 * Shows the stalls of one market at a time and lets the player switch stalls, move to another
 * market or pay for a refresh. Choose sets the current stall and redraws what belongs to it, then
 * hands over to Show, which rebuilds tabs, shelves and countdown from the goods that StoreManager
 * holds. Read asks for those goods and passes Show as the callback, and events and the timer lead
 * back to the same two methods. A sought item, taken over in OnOpen, decides the first stall, is
 * scrolled to once and is passed on to the wares for their pointing hand.
 */
using GameExpand;

namespace Vantry.Game;

/// <summary>The market: a tab for each stall, and buttons to the markets of the street and the harbour.</summary>
public sealed class StoreForm : UGuiForm
{
    private const float c_Height = 930;
    private const float c_TwoShelvesHeight = 750;

    /// <summary>
    /// Pairs each market with the function that unlocks it. The function's name also forms the
    /// picture and text keys of the market's button.
    /// </summary>
    private static readonly (MapType Map, GameFunctionType Function)[] s_Markets =
    [
        (MapType.Merge, GameFunctionType.MainMap),
        (MapType.Mock, GameFunctionType.OperateMap),
        (MapType.Travel, GameFunctionType.Travel),
    ];

    /// <summary>
    /// Choose picks from this list by the number of the stall, so the order decides who stands at
    /// which stall.
    /// </summary>
    private static readonly string[] s_Keepers =
    [
        Species.Acornby,
        Species.Skeinlet,
        Species.Honeybop,
        Species.Sootsel,
        Species.Petalpip,
        Species.Buttonby,
        Species.Ladlekin,
        Species.Puddlepip,
        Species.Shellaby,
        Species.Flurrykin,
    ];

    private UINode m_ToggleGroup = null!;
    private UINode m_Keeper = null!;
    private UINode m_Words = null!;
    private UINode m_Markets = null!;
    private Shelves m_Adapter = null!;
    private Text m_TxtCountdown = null!;
    private TextButton m_BtnRefresh = null!;
    /// <summary>
    /// The stall on display. Market, countdown and goods are all derived from it, and it is the
    /// last resort when OnOpen finds no other stall to start with.
    /// </summary>
    private TukStoreType m_CurrStoreType = TukStoreType.Quibbit;
    /// <summary>
    /// The shelves read this list by index whenever they bind a ware, so it must be replaced before
    /// their count is raised.
    /// </summary>
    private List<SHOP_FIELD> ListModel = [];
    /// <summary>
    /// The item the player is looking for, or 0 for none. ShowSought clears it when the task no
    /// longer needs it.
    /// </summary>
    private int m_Sought;

    // The stall that still has to scroll to the sought item. Afterwards it stays where the player leaves it.
    private TukStoreType? m_SoughtStall;

    private static StoreManager Stalls => StoreManager.Instance;
    private static Tables Tables => GameEntry.ConfigTable.Tables;

    private MapType m_CurrMapTypeStore => Tables.DTStoreList[m_CurrStoreType].MapType;

    /// <summary>
    /// The Friends, Special, MockSpecial and PerfectFood stalls have refresh times of their own;
    /// the others share one. A value of 0 or less means that there is no countdown.
    /// </summary>
    private int RefreshAt =>
        m_CurrStoreType switch
        {
            TukStoreType.Friends => Stalls.FriendShopRefreshAt,
            TukStoreType.Special => Stalls.DiscountShopRefreshAt,
            TukStoreType.MockSpecial => Stalls.MockDiscountShopRefreshAt,
            TukStoreType.PerfectFood => Stalls.PerfectFoodRefreshAt,
            _ => Stalls.ShopRefreshAt,
        };

    protected override UINode Build()
    {
        var page = new ScenePage(Texts.Get("Function/ItemShop"), Scenery.Garden, c_Height, SheetStyle.Wood)
        {
            MinHeight = c_TwoShelvesHeight,
            MaxZoom = 1.12f,
            Close = Close,
        };
        page.Scene.With(
            new UINode("Keeper", 262, 262).As(out m_Keeper).StandingAt(150, 438),
            new UINode("Words").As(out m_Words).FromTopLeft(260, 196, 330, 104)
        );
        page.Sheet.Add(
            new Surface("Awning", PageSurfaces.Awning, 24) { Color = Theme.Stop, IsWindowWide = true }
                .Sized(750, 86)
                .AtAnchor(0.5f, 1, 0, 4)
        );
        // The binding lambda reads ListModel and m_Sought at the moment of binding, so a new list
        // needs no new Shelves.
        page.SetContent(
            Ui.Column(
                new UINode("ToggleGroup").As(out m_ToggleGroup).Sized(0, 64),
                new Shelves(static () => new StoreWare(), (ware, i) => ((StoreWare)ware).OnInit(ListModel[i], m_Sought))
                {
                    EmptyState = Ui.EmptyState(new ElfView(Species.Sootsel, ElfBody.Idle, 150), Texts.Get("UI/StoreType/Nothing")),
                }
                    .As(out m_Adapter)
                    .Flexible(),
                Ui.Row(
                        new Surface("Pill", PageSurfaces.Pill)
                            .With(Ui.Text("", Role.Note, 0.5f).As(out m_TxtCountdown).Stretched(14, 0, 14))
                            .Sized(390, 44),
                        Ui.Spacer(),
                        Ui.Button(Texts.Get("Common/Refresh"), Theme.Calm, OnRefreshTime)
                            .Named("BtnRefresh")
                            .As(out m_BtnRefresh)
                            .Sized(260, 58)
                    )
                    .Sized(0, 58)
            )
        ).Padding = new Padding(8, 56, 8, 0);
        return page.With(new UINode("Markets").As(out m_Markets).FromTopLeft(632, 118, 110, 250));
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        // The sought item, its stall and the running guide are settled before Choose, because they
        // decide the first stall and the first Show already scrolls to the item.
        int sought = ChannelListManager.Instance.SoughtItem;
        m_Sought = sought > 0 ? StoreManager.WareFor(sought) : 0;
        // The first number of a jump names the stall. It is also passed to StallOf along with the
        // sought item.
        TukStoreType? named = UICurrentListJump.Count > 0 ? (TukStoreType)UICurrentListJump[0] : null;
        m_SoughtStall = m_Sought > 0 ? StoreManager.StallOf(m_Sought, named) : null;
        var guides = GuideManager.Instance;
        var guide = guides.IsGuideRunning ? guides.currentGuideId : GuideID.None;
        Choose(FindFirstStall(guide, named));
        // After the clock was set back, other goods come by the new time.
        WhileOpen.KeepUpToDate(Read);
        // The guide noted before the stall was chosen decides the pair: Trigger_GoldOverflow_1 is
        // passed on with Trigger_GoldOverflow_2, and wood likewise. Any other guide, or none,
        // leads to the pair of the shop's own guide.
        guides.CheckGuide(
            guide switch
            {
                GuideID.Trigger_GoldOverflow_1 => GuideID.Trigger_GoldOverflow_2,
                GuideID.Trigger_WoodOverflow_1 => GuideID.Trigger_WoodOverflow_2,
                _ => GuideID.ModelGuide_ItemShop_Plot,
            },
            guide is GuideID.Trigger_GoldOverflow_1 or GuideID.Trigger_WoodOverflow_1 ? guide : GuideID.ModelGuide_ItemShop
        );
        // Changes of goods or gains only redraw. The two events that go to ShowSought also check
        // whether the sought item is still needed.
        Follow<StoreUpdateLoopScrollEventArgs>(Show);
        Follow<StoreUpdatePureEventArgs>(ShowSought);
        Follow<GainsAppliedEventArgs>(Show);
        Follow<TasksCountedEventArgs>(ShowSought);
        // Some shelves open with a level.
        Follow<UserLevelUpdateEventArgs>(Read);
        WhileOpen.Subscribe<GameTimerTickingEventArgs>(_ => OnTick());
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_Adapter.SetCount(0);
        base.OnClose(isShutdown, userData);
    }

    private TukStoreType FindFirstStall(GuideID guide, TukStoreType? named)
    {
        // The guides about a full purse lead to the stall with eggs.
        if (guide is GuideID.Trigger_GoldOverflow_1 or GuideID.Trigger_WoodOverflow_1)
        {
            return TukStoreType.Quibbit;
        }

        // The sought item's stall outranks the one named by the jump, then comes the first stall
        // of the map the player is on. A jump that names one stall for an item sold at another
        // therefore opens the stall that StallOf returned.
        return m_SoughtStall ?? named ?? FirstOf(MapMgr.Instance.MapDef?.MapType ?? MapType.Merge) ?? m_CurrStoreType;
    }

    /// <summary>
    /// The first stall of a market is the row with SortID 1. Without such a row the result is null,
    /// and callers fall back or do nothing.
    /// </summary>
    private static TukStoreType? FirstOf(MapType map) =>
        Tables.DTStoreList.DataList.Find(row => row.SortID == 1 && row.MapType == map)?.StoreType;

    /// <summary>
    /// The answer may come after the form was closed, which is why Show checks Available first.
    /// </summary>
    private void Read() => Stalls.C_USER_SHOP_INFO(Show);

    private void OnBtnMapType(MapType map, GameFunctionType function)
    {
        // A locked market leaves the current stall as it is; the call asks for a tip that tells
        // the player about it.
        if (FunctionUnlockMgr.Instance.IsUnlocked(function, isShowTip: true) && FirstOf(map) is { } stall)
        {
            Choose(stall);
        }
    }

    private void Choose(TukStoreType stall)
    {
        // Set first, since Show and the properties derived from the stall read this field.
        m_CurrStoreType = stall;
        var row = Tables.DTStoreList[stall];
        m_Keeper.DestroyChildren();
        // Stall numbers start at 1, while the list starts at 0. With ten keepers, stall 3 gets
        // index 2, and stall 11 would start over at index 0.
        m_Keeper.Add(new ElfView(s_Keepers[((int)stall - 1) % s_Keepers.Length], ElfBody.Idle, 262).AtAnchor(0.5f, 0));
        m_Words.DestroyChildren();
        m_Words.Add(Ui.SpeechBubble(Texts.Get("UI/StoreType/Words/" + stall), 330, 104));
        m_Markets.DestroyChildren();
        // The market on display gets no button. Each button's offset comes from the number already
        // added, so the first stands at 0 and the second at 128.
        foreach (var (map, function) in s_Markets.Where(each => each.Map != row.MapType))
        {
            var market = new RoundButton($"MainUI/Function/{function}", Texts.Get($"Function/{function}"), Theme.Calm);
            // A locked market is only greyed and can still be clicked, so that OnBtnMapType can
            // show why it is closed.
            market.Picture.IsGray = !FunctionUnlockMgr.Instance.IsUnlocked(function);
            m_Markets.Add(
                market.OnClicked(() => OnBtnMapType(map, function)).Named($"{map}").FromTopLeft(0, m_Markets.Children.Count * 128)
            );
        }

        ClearCurrencyDisplay();
        SetCurrencyDisplay(
            row.CurrencyDisplay,
            DRUIForm.AnchorMin ?? default,
            DRUIForm.AnchorMax ?? default,
            DRUIForm.OffsetCoordinate ?? default
        );
        // The count drops to 0 before the list is emptied, so no ware is bound to an index that is
        // gone. The empty list also keeps places of the former stall from being matched with those
        // of the new one.
        m_Adapter.SetCount(0);
        ListModel = [];
        Show();
    }

    // The hand disappears as soon as the task is fulfilled, or has a building site, which needs only an elf.
    private void ShowSought()
    {
        // Without a task, or with a completed one, the pattern fails and the item counts as no
        // longer needed. A Build task needs it only while FindBuildable returns null.
        bool isNeeded =
            MainTaskMgr.Instance.GetTaskInfo() is { TaskCompleteCheck: false, TaskDef: var task }
            && (task.TaskCondition?.Condition != Condition.Build || TaskHint.FindBuildable(task) == null);
        if (!isNeeded)
        {
            m_Sought = 0;
        }

        Show();
    }

    private void Show()
    {
        // Answers to requests can arrive when the form is already closed.
        if (!Available)
        {
            return;
        }

        // Only stalls of the current market whose unlock condition is met get a tab. This is
        // worked out at each redraw, so a stall unlocked while the form is open appears too.
        TukStoreType[] stalls =
        [
            .. Tables
                .DTStoreList.DataList.Where(row =>
                    row.MapType == m_CurrMapTypeStore && ConditionMgr.Instance.IsMeetCondition(row.UnlockCondition)
                )
                .OrderBy(static row => row.SortID)
                .Select(static row => row.StoreType),
        ];
        m_ToggleGroup.DestroyChildren();
        if (stalls.Length > 0)
        {
            // The tabs are new at each redraw, so the current one has to be marked again. It is
            // set silently because a reported change would call Choose, which calls Show again. A
            // stall without a tab gives -1, which is raised to 0 to keep the index valid.
            var tabs = m_ToggleGroup.Add(
                Ui.Tabs(i => Choose(stalls[i]), [.. stalls.Select(static stall => Texts.Get("UI/StoreType/Tab/" + stall))]).Stretched()
            );
            ((Toggle)tabs.Children[Math.Max(0, Array.IndexOf(stalls, m_CurrStoreType))]).SetSilently(true);
        }

        // A stall without data gives an empty list. The former list is handed over with FieldId as
        // the key, so that a place is recognised even when its goods have changed.
        ListModel = (Stalls.Dic_ShopField.GetValueOrDefault(m_CurrStoreType) ?? []).KeepPlaces(ListModel, static field => field.FieldId);
        m_Adapter.SetCount(ListModel.Count, keepsPlace: true);
        // Scrolling comes after SetCount, since the shelves must already know the places of the
        // new list.
        ShowSoughtShelf();
        m_BtnRefresh.ActiveSelf = m_CurrStoreType is TukStoreType.Special or TukStoreType.MockSpecial;
        SetTimer();
    }

    // What comes only later stands behind the place that the player can open next.
    private void ShowSoughtShelf()
    {
        // Without a sought item, on another stall, or after the scroll was done, the player's own
        // position is left alone.
        if (m_Sought == 0 || m_SoughtStall != m_CurrStoreType)
        {
            return;
        }

        int place = ListModel.FindIndex(shelf => ItemOn(shelf) == m_Sought);
        // If no place holds the item now or later, the first place without goods is used. When
        // there is none either, for instance because the list is still empty, m_SoughtStall stays
        // set and the next Show tries again.
        place = place >= 0 ? place : ListModel.FindIndex(static shelf => shelf.GoodsId == 0);
        if (place >= 0)
        {
            // Cleared so that later redraws, which come with each event, don't pull the shelves
            // back.
            m_SoughtStall = null;
            m_Adapter.ShowProduct(place);
        }
    }

    // Also what a place will have when the player has opened it.
    private static int? ItemOn(SHOP_FIELD shelf) =>
        Tables.DTStoreGoods.GetOrDefault(shelf.GoodsId > 0 ? shelf.GoodsId : Tables.DTStoreField[shelf.FieldId].StoreItem)?.ItemID;

    private void SetTimer()
    {
        // The parent is the pill behind the text, so the whole pill disappears when there is no
        // refresh time.
        m_TxtCountdown.Parent!.ActiveSelf = RefreshAt > 0;
        m_TxtCountdown.Value = Texts.Get("Common/RefreshTime") + TimeUtility.FormatNowLeftTime_DayCh(RefreshAt);
    }

    // When the countdown ends, the new goods appear. If the server's clock is behind, it is asked again at the next tick.
    private void OnTick()
    {
        SetTimer();
        // IsBeingRead holds back further requests while one is under way, as this runs at each
        // tick.
        if (RefreshAt > 0 && !TimeUtility.JudgeTime(RefreshAt) && !StoreManager.IsBeingRead)
        {
            Read();
        }
    }

    // A refresh is paid with a privilege if there is one, else with a ticket, else with diamonds.
    private void OnRefreshTime()
    {
        // The MockSpecial stall has its own right for free refreshes and takes no tickets.
        bool isHome = m_CurrStoreType == TukStoreType.MockSpecial;
        // Noted before the dialog opens, so that the confirmation refreshes the market the player
        // was asked about.
        var map = m_CurrMapTypeStore;
        var right = UserDataManager.Instance.GetRightsInfo((isHome ? RightsType.FreeRefreshMockStore : RightsType.FreeRefreshStore, 0));
        if (right is { Status: 1, Count: > 0 })
        {
            GameEntry.UI.OpenDialog(
                new DialogParams
                {
                    Mode = DialogButtons.CancelConfirm,
                    Title = Texts.Get("Common/Tips"),
                    Message = $"{Texts.Get("Common/VIPRefresh")}\n{Texts.Get("Common/VIPRefreshTips")}{right.Count}",
                    OnClickConfirm = _ =>
                    {
                        // The message comes before the request, so it subtracts the use itself:
                        // with 3 refreshes left it says 2.
                        TipsForm.ShowMessage(Texts.Get("UI/StoreRefreshFree", right.Count - 1));
                        Stalls.C_USER_SHOP_REFRESH(StallRules.ForRight, map);
                    },
                }
            );
            return;
        }

        bool isTicket = !isHome && UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.StoreRefreshTicket) > 0;
        // One ticket pays for a refresh; the price in diamonds comes from the global constants.
        int price = isTicket ? 1 : Tables.DTGlobalConstant.Data.SpecialRefreshCost;
        GameEntry.UI.OpenDialog(
            new DialogParams
            {
                ContentMode = DialogContent.Price,
                Title = Texts.Get("Common/Refresh"),
                Amount = $"{price}",
                Message = Texts.Get("Common/ManualRefresh"),
                ItemEntityID = (int)(isTicket ? CurrencyType.StoreRefreshTicket : CurrencyType.Diamond),
                OnClickConfirm = _ =>
                {
                    // The balance is looked up on confirmation, because it can have changed while
                    // the dialog was open. Too few diamonds end it here without a request.
                    if (!isTicket && UserDataManager.Instance.GetDiamond() < price)
                    {
                        TipsForm.ShowMessage(Texts.Get("Tips/YuBiInsufficient"));
                        return;
                    }

                    Stalls.C_USER_SHOP_REFRESH(isTicket ? StallRules.ForTicket : StallRules.ForDiamonds, map);
                },
            }
        );
    }
}
