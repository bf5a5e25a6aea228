using Activity;

namespace Vantry.Game;

/// <summary>
/// The season's pass and the newcomer's pass, as the server describes them. Progress in the season's pass is also counted here.
/// </summary>
public sealed partial class BattlePassMgr : MonoSingLeton<BattlePassMgr>
{
    private const string c_RewardDot = "Reward";
    private const string c_DailyTaskDot = "DailyTask";
    private const string c_BPTaskDot = "BPTask";
    private const string c_TaskDot = "Task";
    private const float c_ClockToleranceSeconds = 2;

    // The times at which a pass begins or ends next.
    private int m_ChangesAt;
    private int m_NewChangesAt;

    /// <summary>The season's pass; null if there is none for the player.</summary>
    public ACTIVITY_BP1? BPData { get; private set; }

    public int BP1_Level => BPData?.Bp1Level ?? 0;
    public int BP1_MaxLevel => BPData?.Bp1RewardList.Count ?? 0;
    public bool BP1_IsPay => BPData?.Bp1PayType > PassRules.Free;
    public RedDotNode StartNode_BP => GameEntry.RedDot.GetOrAddNode(nameof(GameFunctionType.BattlePass));

    private static Tables Tables => GameEntry.ConfigTable.Tables;
    private static int Now => (int)TimeUtility.GetClientEpochTimestamp();

    public override void Init()
    {
        Scope.Subscribe<WebSocketConnectSuccessEventArgs>(_ => Refresh());
        // Tasks are shown as soon as their feature is open to the player.
        Scope.Subscribe<UserLevelUpdateEventArgs>(_ => Refresh());
        // The next day begins at midnight.
        Scope.Subscribe<GameTimerNewDayEventArgs>(_ => CrossDayRefresh());
        Scope.Subscribe<GameTimerTickingEventArgs>(_ =>
        {
            CheckSeasonChange(ref m_ChangesAt, GameFunctionType.BattlePass, RequestSync_BattlePass);
            CheckSeasonChange(ref m_NewChangesAt, GameFunctionType.NewBattlePass, RequestSync_NewBattlePass);
        });
        Scope.Subscribe<PaymentSuccessResourceEventArgs>(args => OnPaymentSuccess(args.Clean.ProductId, args.Clean.BuyCount));
    }

    public void Initialization_BattlePass() => FunctionUnlockMgr.Instance.BeginWhenMet(GameFunctionType.BattlePass, RequestSync_BattlePass);

    public void RequestSync_BattlePass() => C_ACTIVITY_BP_INFO();

    /// <summary>Asks the server for the season's pass.</summary>
    /// <param name="then">Called only if there is a pass.</param>
    public void C_ACTIVITY_BP_INFO(Action? then = null) =>
        Scope.Ask(
            new C_ACTIVITY_BP_INFO(),
            (S_ACTIVITY_BP_INFO reply) =>
            {
                Show(reply.Bp1);
                if (BPData != null)
                {
                    then?.Invoke();
                }
            }
        );

    public void Show(ACTIVITY_BP1? season)
    {
        BPData = season;
        m_ChangesAt = UpdateAvailability(GameFunctionType.BattlePass, season?.Bp1StartAt ?? 0, season?.Bp1EndAt ?? 0);
        OnChanged();
    }

    /// <summary>Claims all rewards of the levels that were reached.</summary>
    public void C_ACTIVITY_BP_GET_REWARD() =>
        Scope.Claim(
            new C_ACTIVITY_BP_GET_REWARD(),
            (S_ACTIVITY_BP_GET_REWARD reply) =>
            {
                if (BPData != null)
                {
                    BPData.Bp1FreeRewardLevel = reply.GetFreeRewardLevel;
                    BPData.Bp1PayRewardLevel = reply.GetPayRewardLevel;
                    OnChanged();
                }
            }
        );

    /// <summary>Buys something with coins in the season's shop.</summary>
    public void C_ACTIVITY_BP_SHOP_BUY(int goodsId, int quantity) =>
        Scope.Claim(
            new C_ACTIVITY_BP_SHOP_BUY
            {
                BpType = PassRules.Season,
                GoodsId = goodsId,
                Quantity = quantity,
            },
            (S_ACTIVITY_BP_SHOP_BUY reply) =>
            {
                if (BPData?.Bp1ShopList.FirstOrDefault(ware => ware.Id == reply.GoodsId) is { } ware)
                {
                    ware.BuyQuantity += reply.Quantity;
                }

                GameEntry.Event.Fire(this, BPExchangeStoreUpdatePureEventArgs.Create(reply.GoodsId, reply.Quantity));
            }
        );

    /// <summary>Buys something with diamonds or for an advert in the season's shop.</summary>
    public void BPShopCallBuyPack(int productId, int quantity) =>
        ShopManager.Instance.C_PRODUCT_BUY(
            CurrencyShopType.BattlePass,
            productId,
            quantity,
            (_, product, count) => SetPackCount(product, count)
        );

    /// <summary>Adds progress to the season's pass.</summary>
    public void OnCurrencyUpdate(int addCount)
    {
        if (BPData == null)
        {
            return;
        }

        int before = BPData.Bp1Level;
        (BPData.Bp1Level, BPData.Bp1Exp) = PassRules.AddSteps(Tables, before, BPData.Bp1Exp, addCount, BP1_MaxLevel);
        if (BPData.Bp1Level > before)
        {
            ThinkingAnalyticsMgr.BPRewardResult(PassRules.Season, BPData.Bp1Level);
        }

        OnChanged();
    }

    // When a pass has begun or ended, it is read again, a little later than the server's clock needs.
    private void CheckSeasonChange(ref int changesAt, GameFunctionType function, Action ask)
    {
        if (changesAt > 0 && Now >= changesAt)
        {
            changesAt = 0;
            FunctionUnlockMgr.Instance.LockFunction(function, isLockEntrance: true, forcedLock: true);
            Scope.Delay(c_ClockToleranceSeconds, ask);
        }
    }

    // Opens or closes the function, and returns when that changes next.
    private static int UpdateAvailability(GameFunctionType function, int start, int end)
    {
        bool isOn = start <= Now && Now < end;
        if (!isOn)
        {
            FunctionUnlockMgr.Instance.LockFunction(function, isLockEntrance: true, forcedLock: true);
        }
        else if (!FunctionUnlockMgr.Instance.IsUnlocked(function))
        {
            FunctionUnlockMgr.Instance.UnlockFunction(function);
        }

        return isOn ? end
            : start > Now ? start
            : 0;
    }

    private void Refresh()
    {
        if (BPData != null)
        {
            RequestSync_BattlePass();
        }

        if (NewBPData != null)
        {
            RequestSync_NewBattlePass();
        }
    }

    private void CrossDayRefresh()
    {
        if (BPData != null)
        {
            C_ACTIVITY_BP_INFO(() => GameEntry.Event.Fire(this, BattlePassCrossDayEventArgs.Create()));
        }
    }

    // Only the server knows which level a bought pass brings.
    private void OnPaymentSuccess(int productId, int count)
    {
        void FireEvent() => GameEntry.Event.Fire(this, BattlePassUnlockEventArgs.Create(productId));
        if (productId == BPData?.Bp1UpgradePackId || productId == BPData?.Bp1LuxuryPackId || productId == BPData?.Bp1PriceDiffPackId)
        {
            C_ACTIVITY_BP_INFO(FireEvent);
        }
        else if (productId is Product.NewcomerPass or Product.NewcomerPassInGold or Product.NewcomerToGold)
        {
            C_ACTIVITY_BP_NEW_INFO(FireEvent);
        }

        SetPackCount(productId, count);
    }

    private void SetPackCount(int productId, int count)
    {
        if (BPData?.Bp1PackList.FirstOrDefault(pack => pack.Id == productId) is { } pack)
        {
            pack.BuyCount = count;
            OnChanged();
        }
    }

    private void OnChanged()
    {
        CheckTaskRedDot();
        SetRedDot(StartNode_BP, c_RewardDot, HasGifts(BP1_Level, BPData?.Bp1FreeRewardLevel, BP1_IsPay ? BPData?.Bp1PayRewardLevel : null));
        foreach (var pack in BPData?.Bp1PackList ?? [])
        {
            SetRedDot(
                StartNode_BP,
                $"Shop.{pack.Id}",
                Tables.DTProduct.GetOrDefault(pack.Id) is { PurchaseType: PurchaseType.AdsType, BuyLimit: > 0 } row
                    && pack.BuyCount < row.BuyLimit
            );
        }

        SetRedDot(
            StartNode_NewBP,
            c_RewardDot,
            HasGifts(NewBP_Level, NewBPData?.BpNewFreeRewardLevel, NewBP_IsPay ? NewBPData?.BpNewPayRewardLevel : null)
        );
        GameEntry.Event.Fire(this, BattlePassUpdateEventArgs.Create(true));
    }

    private static bool HasGifts(int level, int? freeTaken, int? paidTaken) => freeTaken < level || paidTaken < level;

    private static void SetRedDot(RedDotNode start, string path, bool isLit) =>
        GameEntry.RedDot.GetOrAddNode(path, start).ChangeValue(isLit ? 1 : 0);
}
