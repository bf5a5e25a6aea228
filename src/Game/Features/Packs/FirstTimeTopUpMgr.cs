/*
 * Keeps the first-purchase packs with their daily rewards: Product.HouseWarming in a slot of its
 * own, other products in a dictionary. Initialization checks the unlock conditions and asks the
 * server; the reply fills both stores, locks or unlocks the two functions, updates the red dots
 * and fires FirstTimeTopUpUpdateEventArgs. A new day or a reconnect repeats the request. Claiming
 * a reward changes the stored days in place and locks the entrance of a group whose packs are used
 * up.
 */
using Pack;

namespace Vantry.Game;

/// <summary>First purchases, which bring rewards on several days. The island has some, Cloudrow has one.</summary>
public sealed class FirstTimeTopUpMgr : MonoSingLeton<FirstTimeTopUpMgr>
{
    private const int c_Finished = 2;
    /// <summary>
    /// True if the condition was met at Initialization, or once UpdateOffer has queued the popup.
    /// From then on UpdateOffer queues it again only at the first login of a day.
    /// </summary>
    private bool m_IsUnlocked;
    private bool m_IsUnlockedMock;

    /// <summary>The packs of the island, by product.</summary>
    public Dictionary<int, SIGN_PACK> PackDic { get; } = [];
    public SIGN_PACK? MockPack { get; private set; }

    public RedDotNode RedDot { get; } = GameEntry.RedDot.GetOrAddNode(nameof(GameFunctionType.FirstTimeTopUp));
    public RedDotNode MockRedDot { get; } = GameEntry.RedDot.GetOrAddNode(nameof(GameFunctionType.MockFirstChargePack));

    public override void Init()
    {
        // The next day's reward opens at midnight.
        Scope.Subscribe<GameTimerNewDayEventArgs>(_ => Refresh());
        Scope.Subscribe<WebSocketConnectSuccessEventArgs>(_ => Refresh());
    }

    public void Initialization(Action onComplete)
    {
        var functions = FunctionUnlockMgr.Instance;
        if (GeneralInformationManager.GetIOSOpenPay)
        {
            m_IsUnlocked = IsMet(GameFunctionType.FirstTimeTopUp);
            m_IsUnlockedMock = IsMet(GameFunctionType.MockFirstChargePack);
        }

        // The packs are always read, because the player may have bought one while it was offered.
        ReadPacks(onComplete);

        bool IsMet(GameFunctionType function)
        {
            bool isMet = functions.IsMeetUnlockCondition(function);
            if (!isMet)
            {
                // A condition that is met later causes a new request, so that UpdateOffer runs
                // again with fresh packs.
                functions.AddUnlockConditionMeetListener(function, GetFirstTimeTopUpInfo);
            }

            return isMet;
        }
    }

    /// <summary>Asks for the packs and for what was taken from them.</summary>
    public void GetFirstTimeTopUpInfo() => ReadPacks(null);

    /// <summary>Takes all rewards of a pack that are ready today.</summary>
    public void ReceiveAward(int productId, Action? onReceiveAward = null) =>
        Scope.Claim(
            new C_PACK_FIRST_GET_SIGN_REWARD { ProductId = productId },
            (S_PACK_FIRST_GET_SIGN_REWARD reply) =>
            {
                // The reply is matched by its own product id against both stores. An unknown
                // product gives null, and the loop then runs over an empty list.
                var pack = MockPack?.ProductId == reply.ProductId ? MockPack : PackDic.GetValueOrDefault(reply.ProductId);
                foreach (var day in (pack?.SignList ?? []).Where(day => reply.Days.Contains(day.Day)))
                {
                    day.Status = FirstPurchaseDayState.Taken;
                }

                // The days are marked as taken before this, so the dots, the callback and the
                // completeness checks below see the new state.
                RefreshRedDot();
                onReceiveAward?.Invoke();
                if (CheckFirstTimeTopUpComplete())
                {
                    EntranceMgr.Instance.LockEntrance(GameFunctionType.FirstTimeTopUp, forcedLock: true);
                }

                if (CheckMockFirstTimeTopUpComplete())
                {
                    EntranceMgr.Instance.LockEntrance(GameFunctionType.MockFirstChargePack, forcedLock: true);
                }
            }
        );

    /// <summary>Whether all packs of the island are bought and emptied.</summary>
    public bool CheckFirstTimeTopUpComplete() => PackDic.Values.All(IsEmpty);

    /// <summary>
    /// No pack counts as complete, just as All is true for an empty PackDic above.
    /// </summary>
    public bool CheckMockFirstTimeTopUpComplete() => MockPack == null || IsEmpty(MockPack);

    /// <summary>
    /// One day that isn't taken keeps a pack from being empty, and so does a pack that wasn't
    /// bought.
    /// </summary>
    private static bool IsEmpty(SIGN_PACK pack) => pack.IsBuy && pack.SignList.All(static day => day.Status == FirstPurchaseDayState.Taken);

    private void Refresh()
    {
        // Before the first reply both stores are empty, so an early connect or new-day event sends
        // nothing.
        if (PackDic.Count > 0 || MockPack != null)
        {
            GetFirstTimeTopUpInfo();
        }
    }

    private void ReadPacks(Action? then) =>
        Scope.Ask(
            new C_PACK_FIRST_INFO(),
            (S_PACK_FIRST_INFO reply) =>
            {
                // Entries are replaced one by one and the stores aren't cleared, so a pack that is
                // missing from a reply keeps its last known state.
                foreach (var pack in reply.List)
                {
                    if (pack.ProductId == Product.HouseWarming)
                    {
                        MockPack = pack;
                    }
                    else
                    {
                        PackDic[pack.ProductId] = pack;
                    }
                }

                // One pack in the reply that isn't finished is enough to keep the island's
                // function offered.
                UpdateOffer(
                    GameFunctionType.FirstTimeTopUp,
                    UIFormId.FirstTimeTopUpForm,
                    reply.List.Any(static pack => pack.ProductId != Product.HouseWarming && pack.Status != c_Finished),
                    ref m_IsUnlocked
                );
                UpdateOffer(
                    GameFunctionType.MockFirstChargePack,
                    UIFormId.MockFirstChargePackForm,
                    MockPack is { Status: not c_Finished },
                    ref m_IsUnlockedMock
                );
                RefreshRedDot();
                // Runs after the stores, the offers and the dots are up to date, so the caller can
                // read them at once.
                then?.Invoke();
                GameEntry.Event.Fire(this, FirstTimeTopUpUpdateEventArgs.Create());
            },
            then
        );

    // The form opens by itself when the packs are new, and at the first login of each day.
    private static void UpdateOffer(GameFunctionType function, UIFormId form, bool isOffered, ref bool wasUnlocked)
    {
        var functions = FunctionUnlockMgr.Instance;
        if (!isOffered)
        {
            functions.LockFunction(function);
        }
        else if (!functions.IsUnlocked(function))
        {
            functions.UnlockFunction(function);
            // Reached only while the function is still locked, so later replies for an unlocked
            // function don't queue the popup again.
            if (!wasUnlocked || UserDataManager.Instance.IsFirstLoginToday())
            {
                wasUnlocked = true;
                // The lambda reads the lock state when it is called, not now, so it notices a
                // function that was locked while the popup waited.
                PackPopUps.TryAdd(new UIPopupParams(form) { IsStillNeeded = () => functions.IsUnlocked(function) });
            }
        }
    }

    /// <summary>
    /// Sets a value for each day, not just for ready ones, because a dot that was on must go back
    /// to 0 once its reward is taken.
    /// </summary>
    private void RefreshRedDot()
    {
        foreach (var pack in PackDic.Values)
        {
            foreach (var day in pack.SignList)
            {
                // The product is part of the path to keep equal days of different packs apart: day
                // 3 of product 7 becomes "7.3". The single pack below needs only the day.
                Mark(RedDot, $"{pack.ProductId}.{day.Day}", day);
            }
        }

        foreach (var day in MockPack?.SignList ?? [])
        {
            Mark(MockRedDot, $"{day.Day}", day);
        }

        static void Mark(RedDotNode root, string path, CommonMap.SIGN day) =>
            GameEntry.RedDot.GetOrAddNode(path, root).ChangeValue(day.Status == FirstPurchaseDayState.Ready ? 1 : 0);
    }
}
