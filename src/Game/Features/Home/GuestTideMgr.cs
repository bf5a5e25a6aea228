using HomeBuild;

namespace Vantry.Game;

/// <summary>
/// The rush of guests at the restaurant. It comes after enough guests were served on a day, and waits at the door for a while; its reward is paid at its end.
/// </summary>
public sealed class GuestTideMgr : MonoSingLeton<GuestTideMgr>
{
    private const float c_AskAgain = 5;

    // The server's id for the rush, which requests have to repeat.
    private int m_TriggerTime;
    private bool m_IsKnown;

    // The rush that could have come once more, but for too few diamonds or a broken connection.
    private int? m_Missed;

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

    private static DRGlobalConstant Constants => GameEntry.ConfigTable.Tables.DTGlobalConstant.Data;

    private static int Now => (int)TimeUtility.GetClientEpochTimestamp();

    public override void Init()
    {
        Scope.Subscribe<RestaurantOrderCompleteEventArgs>(_ => OnRestaurantOrderComplete());
        // A rush may have ended while there was no connection. As soon as its end is known, Update collects the reward.
        Scope.Subscribe<WebSocketConnectSuccessEventArgs>(_ =>
        {
            if (m_IsKnown)
            {
                InitInfo();
            }
        });
        Scope.Subscribe<GameTimerNewDayEventArgs>(_ =>
        {
            if (m_IsKnown)
            {
                InitInfo();
            }
        });
        Scope.Subscribe<CurrencyUpdateEventArgs>(_ => AskAgain());
        Scope.EachFrame(Update);
    }

    public void Initialization() => FunctionUnlockMgr.Instance.BeginWhenMet(GameFunctionType.GuestTide, InitInfo);

    /// <summary>Starts the rush that waits at the door, or pays for another round of the one that has just ended.</summary>
    public void PickupGuestTide(Action? onFailed = null) => BuildingMgr.Instance.Claim<S_HOME_GUEST_TIDE_START>(
        new C_HOME_GUEST_TIDE_START { GearOrderId = GearId, TriggerAt = m_TriggerTime }, OnHOME_GUEST_TIDE_START, onFailed + InitInfo);

    /// <summary>Serves one guest. The next guest may order the same before this request is answered.</summary>
    public void SubmitOrder(int orderId, int itemNum, Action? onSubmitOrder) => Scope.Ask(
        new C_HOME_GUEST_TIDE_ORDER_SUBMIT { OrderId = orderId, Quantity = itemNum, TriggerAt = m_TriggerTime }, (S_HOME_GUEST_TIDE_ORDER_SUBMIT reply) =>
        {
            AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource);
            (OrderCompleteNum, CopperCoinRewardNum, m_TriggerTime) = (reply.OrderCount, reply.RewardCount, reply.TriggerAt);
            onSubmitOrder?.Invoke();
        });

    private void InitInfo() => BuildingMgr.Instance.Claim<S_HOME_GUEST_TIDE_INFO>(new C_HOME_GUEST_TIDE_INFO(), OnHOME_GUEST_TIDE_INFO);

    private void OnHOME_GUEST_TIDE_INFO(S_HOME_GUEST_TIDE_INFO reply)
    {
        var (game, wait) = (GameEndTime, WaitEndTime);
        (TodayOrderCount, OrderCompleteNum, CopperCoinRewardNum, GameEndTime) = (reply.GuestTideCount, reply.OrderCount, reply.RewardCount, reply.GameEndAt);
        OrderIds.Clear();
        OrderIds.AddRange(reply.OrderIds);
        if (reply.GuestTideGameList is [.., var gear])
        {
            (GearId, CurrGearGameCount, WaitEndTime, m_TriggerTime) =
                (gear.GearOrderId, gear.GuestTideCount, gear.GuestTideCount < 1 ? gear.GearTriggerEndAt : 0, reply.TriggerAt);
        }
        else
        {
            (GearId, CurrGearGameCount, WaitEndTime) = (0, 0, 0);
        }
        // A rush from before the login, or one whose beginning wasn't heard, although it may have been paid for.
        if (GameEndTime != game && Now < GameEndTime)
        {
            GameEntry.UIPopupMgr.AddPopup(new UIPopupParams(UIFormId.GuestTideForm) { Holds = () => Now < GameEndTime });
        }
        if (!m_IsKnown)
        {
            m_IsKnown = true;
            FunctionUnlockMgr.Instance.UnlockFunction(GameFunctionType.GuestTide);
        }
        else if (WaitEndTime != wait && Now < WaitEndTime)
        {
            GameEntry.UI.OpenUIForm(UIFormId.GuestTideForm);
        }
        AskAgain();
    }

    private void OnHOME_GUEST_TIDE_START(S_HOME_GUEST_TIDE_START reply)
    {
        (CurrGearGameCount, GameEndTime, WaitEndTime, m_TriggerTime) = (reply.CurrentGearGameCount, reply.GameEndAt, 0, reply.TriggerAt);
        (OrderCompleteNum, CopperCoinRewardNum) = (0, 0);
        GameEntry.UI.CloseUIForm(UIFormId.GuestTideForm);
        GameEntry.UI.OpenUIForm(UIFormId.GuestTideForm);
        // While the guests waited, the player may have learnt to make more.
        InitInfo();
    }

    private void OnHOME_GUEST_TIDE_END(S_HOME_GUEST_TIDE_END reply)
    {
        bool isOfToday = !TimeUtility.IsNewDayFromOldTime(reply.TriggerAt);
        // An earlier day's rush without any guest isn't worth a word.
        if (isOfToday || OrderCompleteNum > 0)
        {
            GameEntry.UIPopupMgr.AddPopup(new UIPopupParams(UIFormId.GuestTideSettlementForm), new GuestTideSettlementFormParam(
                OrderCompleteNum, RewardInfoManager.GetRewardInfo(reply.Resource), isOfToday && CurrGearGameCount <= 1 ? () => OpenOnceAgainForm(reply.TriggerAt) : null));
        }
        (OrderCompleteNum, CopperCoinRewardNum, GameEndTime, WaitEndTime, m_TriggerTime) = (0, 0, 0, 0, reply.TriggerAt);
        if (!isOfToday)
        {
            // The rush ended after midnight: it can't be repeated, and the counts of the new day begin at 0.
            InitInfo();
        }
    }

    // Whether a rush can come once more. Another one may have followed it.
    private bool IsOffered(int? rush) => rush == m_TriggerTime && CurrGearGameCount == 1 && GameEndTime == 0;

    private void OpenOnceAgainForm(int rush)
    {
        if (IsOffered(rush))
        {
            GameEntry.UI.OpenDialog(OnceAgain(() => m_Missed = rush));
        }
    }

    /// <param name="onMissed">Called if the player agrees, but the rush can't come.</param>
    private DialogParams OnceAgain(Action? onMissed)
    {
        const int diamond = (int)CurrencyType.Diamond;
        return new DialogParams
        {
            Mode = 2, Title = Texts.Get("Common/Tips"),
            Message = Texts.Get("UI/GuestTiede/AgainTip", Constants.GuestTideAgainCost, GameResourceMgr.GetResourceName(diamond)),
            OnClickConfirm = _ =>
            {
                if (GameResourceMgr.SatisfyResourceNum(diamond, Constants.GuestTideAgainCost, true, true))
                {
                    PickupGuestTide(onMissed);
                }
                else
                {
                    onMissed?.Invoke();
                }
            },
            OnClickCancel = _ => CheckAndTriggerGuestTide(), OnBtnClickClose = _ => CheckAndTriggerGuestTide()
        };
    }

    // Whoever has missed the rush is asked a second time when it can come, and not again.
    private void AskAgain()
    {
        int? rush = m_Missed;
        if (CanCome())
        {
            m_Missed = null;
            GameEntry.UIPopupMgr.AddPopup(new UIPopupParams(UIFormId.DialogForm) { Holds = CanCome }, OnceAgain(null));
        }

        bool CanCome() => IsOffered(rush) && GameResourceMgr.SatisfyResourceNum((int)CurrencyType.Diamond, Constants.GuestTideAgainCost);
    }

    private void OnRestaurantOrderComplete()
    {
        if (m_IsKnown)
        {
            TodayOrderCount++;
            CheckAndTriggerGuestTide();
        }
    }

    // Only the server knows whether a rush comes, so it is asked once enough guests were served.
    private void CheckAndTriggerGuestTide()
    {
        var conditions = Constants.GuestTideCondition;
        if (WaitEndTime == 0 && GameEndTime == 0 && GearId < conditions.Count && TodayOrderCount >= conditions[GearId])
        {
            InitInfo();
        }
    }

    private void Update()
    {
        if (CurrGearGameCount > 0 && GameEndTime > 0 && Now >= GameEndTime)
        {
            (GameEndTime, m_Missed) = (0, null);
            // If there is no answer, the server still holds the reward, and is asked again later.
            BuildingMgr.Instance.Claim<S_HOME_GUEST_TIDE_END>(new C_HOME_GUEST_TIDE_END { GearOrderId = GearId, TriggerAt = m_TriggerTime },
                OnHOME_GUEST_TIDE_END, () =>
                {
                    m_Missed = m_TriggerTime;
                    Scope.Delay(c_AskAgain, InitInfo);
                });
        }
        if (WaitEndTime > 0 && Now >= WaitEndTime)
        {
            WaitEndTime = 0;
            // If the guests had come yesterday, those of today begin to count anew.
            InitInfo();
        }
    }
}
