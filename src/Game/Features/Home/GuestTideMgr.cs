using HomeBuild;

namespace Vantry.Game;

/// <summary>
/// The rush of guests at the restaurant. It comes after enough guests were served on a day, and waits at the door for a while; its reward is paid at its end.
/// </summary>
public sealed class GuestTideMgr : MonoSingLeton<GuestTideMgr>
{
    private const float c_RetrySeconds = 5;

    // The server's id for the rush, which requests have to repeat.
    private int m_TriggerTime;
    private bool m_IsKnown;

    // Whether the next state from the server may lead to the offer of another round. Set when a round is requested, since that request may
    // fail, and when the request that ends a rush has failed.
    private bool m_MayOfferReplay;

    // The end of the rush, or of the wait, that the player has seen.
    private int m_SeenEndTime;

    /// <summary>How many rushes there have been today, which is also the index of the next one's condition.</summary>
    public int GearId { get; private set; }
    public int TodayOrderCount { get; private set; }

    /// <summary>The guests served in the current rush, and the copper that they paid.</summary>
    public int OrderCompleteNum { get; private set; }
    public int CopperCoinRewardNum { get; private set; }
    public int CurrGearGameCount { get; private set; }

    /// <summary>What the guests of the rush may order.</summary>
    public List<int> OrderIds { get; } = [];

    /// <summary>When the current rush or the wait at the door ends; 0 if there is neither.</summary>
    public int GameEndTime { get; private set; }
    public int WaitEndTime { get; private set; }

    private int EndTime => Math.Max(GameEndTime, WaitEndTime);
    private static int Now => (int)TimeUtility.GetClientEpochTimestamp();

    private bool CanReplay => CurrGearGameCount == 1 && GameEndTime == 0;

    // Whether enough guests were served for the next rush. Only the server knows whether it comes.
    private bool IsNextDue
    {
        get
        {
            var conditions = GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.GuestTideCondition;
            return WaitEndTime == 0 && GameEndTime == 0 && GearId < conditions.Count && TodayOrderCount >= conditions[GearId];
        }
    }

    public override void Init()
    {
        Scope.Subscribe<RestaurantOrderCompleteEventArgs>(_ => OnRestaurantOrderComplete());
        Scope.EachFrame(Update);
    }

    /// <summary>Asks for the state of the tide. As soon as the end of a rush is known, <see cref="Update"/> collects its reward.</summary>
    public void Initialization() => Scope.KeepUpToDate(InitInfo, GameFunctionType.GuestTide, isDaily: true);

    /// <summary>Called when the form of the rush opens. After that, the form needn't open by itself any more.</summary>
    public void SetSeen() => m_SeenEndTime = EndTime;

    /// <summary>Starts the rush that waits at the door, or pays for another round of the one that has just ended.</summary>
    public void PickupGuestTide() =>
        BuildingMgr.Instance.Claim<S_HOME_GUEST_TIDE_START>(
            new C_HOME_GUEST_TIDE_START { GearOrderId = GearId, TriggerAt = m_TriggerTime },
            OnHOME_GUEST_TIDE_START,
            InitInfo
        );

    /// <summary>Serves one guest. The next guest may order the same before this request is answered.</summary>
    /// <param name="onSubmitOrder">Called with the answer, or if there is none.</param>
    public void SubmitOrder(int orderId, int itemNum, Action? onSubmitOrder) =>
        Scope.Ask(
            new C_HOME_GUEST_TIDE_ORDER_SUBMIT
            {
                OrderId = orderId,
                Quantity = itemNum,
                TriggerAt = m_TriggerTime,
            },
            (S_HOME_GUEST_TIDE_ORDER_SUBMIT reply) =>
            {
                AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource);
                OrderCompleteNum = reply.OrderCount;
                CopperCoinRewardNum = reply.RewardCount;
                m_TriggerTime = reply.TriggerAt;
                onSubmitOrder?.Invoke();
            },
            onSubmitOrder,
            price: new ItemNumGroup(GameEntry.ConfigTable.Tables.DTOrderDef[orderId].ItemID, itemNum)
        );

    /// <summary>Shows the results or the form of a rush that waits among the pop-ups, although the restaurant's form is open.</summary>
    public static void ShowInRestaurant()
    {
        if (!GameEntry.UIPopupMgr.PreShowPopup(new UIPopupParams(UIFormId.GuestTideSettlementForm)))
        {
            GameEntry.UIPopupMgr.PreShowPopup(new UIPopupParams(UIFormId.GuestTideForm));
        }
    }

    private void InitInfo() => BuildingMgr.Instance.Claim<S_HOME_GUEST_TIDE_INFO>(new C_HOME_GUEST_TIDE_INFO(), OnHOME_GUEST_TIDE_INFO);

    private void OnHOME_GUEST_TIDE_INFO(S_HOME_GUEST_TIDE_INFO reply)
    {
        int formerGameEndTime = GameEndTime;
        int formerWaitEndTime = WaitEndTime;
        TodayOrderCount = reply.GuestTideCount;
        OrderCompleteNum = reply.OrderCount;
        CopperCoinRewardNum = reply.RewardCount;
        GameEndTime = reply.GameEndAt;
        OrderIds.Clear();
        OrderIds.AddRange(reply.OrderIds);
        if (reply.GuestTideGameList is [.., var gear])
        {
            GearId = gear.GearOrderId;
            CurrGearGameCount = gear.GuestTideCount;
            WaitEndTime = gear.GuestTideCount < 1 ? gear.GearTriggerEndAt : 0;
            m_TriggerTime = reply.TriggerAt;
        }
        else
        {
            GearId = 0;
            CurrGearGameCount = 0;
            WaitEndTime = 0;
        }

        // A rush is new here if it began before the login, or if the answer to its start was lost.
        bool isNewRush = GameEndTime != formerGameEndTime && Now < GameEndTime;
        bool isNewWait = m_IsKnown && WaitEndTime != formerWaitEndTime && Now < WaitEndTime;
        if (isNewRush || isNewWait)
        {
            // An open form shows the former state.
            GameEntry.UI.CloseUIForm(UIFormId.GuestTideForm);
            // The pop-up isn't needed any more if the player opens the form, or starts the rush, before its turn comes.
            int end = EndTime;
            GameEntry.UIPopupMgr.AddPopup(
                new UIPopupParams(UIFormId.GuestTideForm) { IsStillNeeded = () => end == EndTime && end != m_SeenEndTime }
            );
        }

        if (!m_IsKnown)
        {
            m_IsKnown = true;
            FunctionUnlockMgr.Instance.UnlockFunction(GameFunctionType.GuestTide);
        }

        if (m_MayOfferReplay && CanReplay)
        {
            QueueReplayDialog();
        }

        m_MayOfferReplay = false;
    }

    private void OnHOME_GUEST_TIDE_START(S_HOME_GUEST_TIDE_START reply)
    {
        CurrGearGameCount = reply.CurrentGearGameCount;
        GameEndTime = reply.GameEndAt;
        WaitEndTime = 0;
        m_TriggerTime = reply.TriggerAt;
        OrderCompleteNum = 0;
        CopperCoinRewardNum = 0;
        GameEntry.UI.CloseUIForm(UIFormId.GuestTideForm);
        GameEntry.UI.OpenUIForm(UIFormId.GuestTideForm);
        // While the guests waited, the player may have learnt to make more.
        InitInfo();
    }

    private void OnHOME_GUEST_TIDE_END(S_HOME_GUEST_TIDE_END reply)
    {
        bool isOfToday = !TimeUtility.IsNewDayFromOldTime(reply.TriggerAt);
        // A rush of an earlier day in which no guest was served has no results to show.
        if (isOfToday || OrderCompleteNum > 0)
        {
            GameEntry.UIPopupMgr.AddPopup(
                new UIPopupParams(UIFormId.GuestTideSettlementForm),
                new GuestTideSettlementFormParam(
                    OrderCompleteNum,
                    RewardInfoManager.GetRewardInfo(reply.Resource),
                    isOfToday ? OnResultsClosed : null
                )
            );
        }

        OrderCompleteNum = 0;
        CopperCoinRewardNum = 0;
        GameEndTime = 0;
        WaitEndTime = 0;
        m_TriggerTime = reply.TriggerAt;
        if (!isOfToday)
        {
            // The rush ended after midnight: it can't be repeated, and the counts of the new day begin at 0.
            InitInfo();
        }
    }

    // Nobody is asked to pay for former guests while new ones are about to come for nothing.
    private void OnResultsClosed(bool hasLeft)
    {
        if (IsNextDue)
        {
            m_MayOfferReplay = true;
            InitInfo();
        }
        else if (hasLeft)
        {
            QueueReplayDialog();
        }
        // Another rush or a new day may have followed.
        else if (CanReplay)
        {
            GameEntry.UI.OpenDialog(CreateReplayDialog());
        }
    }

    // Offers another round again after a lack of diamonds or a lost connection, as soon as other forms are closed.
    private void QueueReplayDialog() =>
        GameEntry.UIPopupMgr.AddPopup(new UIPopupParams(UIFormId.DialogForm) { IsStillNeeded = () => CanReplay }, CreateReplayDialog());

    private DialogParams CreateReplayDialog()
    {
        const int diamond = (int)CurrencyType.Diamond;
        int cost = GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.GuestTideAgainCost;
        return new DialogParams
        {
            Mode = DialogButtons.CancelConfirm,
            Title = Texts.Get("Common/Tips"),
            Message = Texts.Get("UI/GuestTiede/AgainTip", cost, GameResourceMgr.GetResourceName(diamond)),
            HasPriceInText = true,
            OnClickConfirm = _ =>
            {
                if (GameResourceMgr.SatisfyResourceNum(diamond, cost, isShowTip: true, isShowItemAccess: true))
                {
                    m_MayOfferReplay = true;
                    PickupGuestTide();
                }
                else
                {
                    QueueReplayDialog();
                }
            },
            OnClickCancel = _ => CheckAndTriggerGuestTide(),
            OnBtnClickClose = _ => CheckAndTriggerGuestTide(),
        };
    }

    private void OnRestaurantOrderComplete()
    {
        if (m_IsKnown)
        {
            TodayOrderCount++;
            CheckAndTriggerGuestTide();
        }
    }

    private void CheckAndTriggerGuestTide()
    {
        if (IsNextDue)
        {
            InitInfo();
        }
    }

    private void Update()
    {
        if (CurrGearGameCount > 0 && GameEndTime > 0 && Now >= GameEndTime)
        {
            GameEndTime = 0;
            // If there is no answer, the server still holds the reward, and is asked again later.
            BuildingMgr.Instance.Claim<S_HOME_GUEST_TIDE_END>(
                new C_HOME_GUEST_TIDE_END { GearOrderId = GearId, TriggerAt = m_TriggerTime },
                OnHOME_GUEST_TIDE_END,
                () =>
                {
                    m_MayOfferReplay = true;
                    Scope.Delay(c_RetrySeconds, InitInfo);
                }
            );
        }

        if (WaitEndTime > 0 && Now >= WaitEndTime)
        {
            WaitEndTime = 0;
            // If the guests came yesterday, the counts of today begin at 0.
            InitInfo();
        }
    }
}
