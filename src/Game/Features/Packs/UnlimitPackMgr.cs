using Activity;

namespace Vantry.Game;

/// <summary>Endless packs. When a step is taken, the next one opens.</summary>
public sealed class UnlimitPackMgr : MonoSingLeton<UnlimitPackMgr>
{
    private readonly PackConditionWatcher m_Watch;
    private int m_Open;

    public UnlimitPackMgr() =>
        m_Watch = new PackConditionWatcher(GameFunctionType.UnlimitPack, pack => CheckPack(pack, EndlessPackSource.Table));

    public Dictionary<int, ACTIVITY_UNLIMIT> unlimitInfoDic { get; } = [];
    public Dictionary<int, List<ACTIVITY_UNLIMIT_REWARD>> allUnlimitPackReward { get; } = [];

    private static Tables Tables => GameEntry.ConfigTable.Tables;

    public override void Init()
    {
        Scope.Subscribe<GameTimerTickingEventArgs>(_ => UpdateTimeUI());
        // The step may have been paid before this login.
        Scope.Subscribe<PaymentSuccessResourceEventArgs>(args =>
        {
            foreach (var (pack, steps) in allUnlimitPackReward)
            {
                if (steps.Find(step => step.ProductId == args.Clean.ProductId) is { IsGetReward: false } paid)
                {
                    AdvanceProgress(pack, paid.RewardId);
                }
            }
        });
        Scope.Subscribe<MapLoadingStatusEventArgs>(args =>
        {
            if (args.IsLoadingComplete)
            {
                m_Watch.VerifyAll();
            }
        });
    }

    public void Initialization(Action onComplete) => Scope.KeepUpToDate(Read, onComplete, GameFunctionType.UnlimitPack);

    public void RequestSync() => ReadPacks(new C_ACTIVITY_UNLIMIT_INFO(), null);

    /// <summary>Asks for a pack after one of its conditions was met.</summary>
    public void CheckPack(int packId, int source) => ReadPacks(new C_ACTIVITY_UNLIMIT_INFO { PackId = packId, Source = source }, null);

    public void VerifyTask(Condition kind) => m_Watch.Verify(kind);

    public void VerifyTaskByServer(int packId) => m_Watch.AskForPack(packId);

    /// <summary>Whether the pack hasn't ended and still has a step to take.</summary>
    public bool PackIsOpen(int packId) =>
        unlimitInfoDic.TryGetValue(packId, out var info) && info.EndAt >= TimeUtility.GetClientEpochTimestamp() && !IsAllDone(packId);

    public bool IsAllDone(int packId) => StepsOf(packId).TrueForAll(static step => step.IsGetReward);

    /// <summary>The number of the next step, from 1 on; -1 if all are taken.</summary>
    public int CurUnlimitIndex(int packId)
    {
        int index = StepsOf(packId).FindIndex(static step => !step.IsGetReward);
        return index < 0 ? -1 : index + 1;
    }

    public List<ACTIVITY_UNLIMIT_REWARD> StepsOf(int packId) => allUnlimitPackReward.GetValueOrDefault(packId, []);

    /// <summary>Whether a step is free or costs only an advert.</summary>
    public static bool IsFreeOrAdvert(int productId) =>
        productId == 0 || Tables.DTProduct.GetOrDefault(productId)?.PurchaseType == PurchaseType.AdsType;

    /// <summary>When the last pack ends.</summary>
    public int GetEarliestPack() => unlimitInfoDic.Values.Select(static info => info.EndAt).DefaultIfEmpty().Max();

    /// <summary>Notes that the player has seen the pack, so that it isn't shown before it is offered again.</summary>
    public static void SaveTriggerPackShowStatus(ACTIVITY_UNLIMIT info)
    {
        if (Tables.DTUnlimitPackList.GetOrDefault(info.PackId) is { } row)
        {
            PackPopUps.HideUntil($"UNLIMITPACK{info.PackId}", row.RepeatEnble ? info.EndAt + row.IntervalTime : 0);
        }
    }

    public static bool CheckCanShowTriggerPackById(int packId) => PackPopUps.MayShow($"UNLIMITPACK{packId}");

    /// <summary>Takes or buys a step.</summary>
    /// <param name="type">0: free; 1: for coins, or an advert that was seen; 2: for money.</param>
    /// <param name="callback">Called at once with the numbers of the old and of the next step, so that a form doesn't offer the next one at
    /// the old price.</param>
    public void GetOrBuyReward(int type, int packId, int source, int rewardId, int productId, Action<int, int>? callback = null)
    {
        int before = CurUnlimitIndex(packId);
        void Take()
        {
            AdvanceProgress(packId, rewardId);
            ThinkingAnalyticsMgr.UnlimitPackResult(packId, rewardId);
            callback?.Invoke(before, CurUnlimitIndex(packId));
        }

        switch (type)
        {
            case 0:
                C_ACTIVITY_UNLIMIT_GET_REWARD(packId, source, rewardId, Take);
                break;
            case 1:
                ShopManager.Instance.C_PRODUCT_BUY(CurrencyShopType.Unlimit, productId, 1, (_, _, _) => Take());
                break;
            case 2:
                PaymentManager.Instance.C_PACK_CREATE_ORDER(
                    productId,
                    isBought =>
                    {
                        if (isBought)
                        {
                            Take();
                        }
                    }
                );
                break;
        }
    }

    /// <summary>Takes a free step.</summary>
    public void C_ACTIVITY_UNLIMIT_GET_REWARD(int packId, int source, int rewardId, Action onTaken) =>
        Scope.Claim(
            new C_ACTIVITY_UNLIMIT_GET_REWARD
            {
                PackId = packId,
                Source = source,
                RewardId = rewardId,
            },
            (S_ACTIVITY_UNLIMIT_GET_REWARD _) => onTaken()
        );

    /// <summary>Marks a step as taken.</summary>
    public void AdvanceProgress(int packId, int rewardId)
    {
        if (StepsOf(packId).Find(step => step.RewardId == rewardId) is { } taken)
        {
            taken.IsGetReward = true;
        }

        CheckRedDot();
    }

    private void Read(Action onComplete) => ReadPacks(new C_ACTIVITY_UNLIMIT_INFO(), onComplete);

    private void ReadPacks(C_ACTIVITY_UNLIMIT_INFO question, Action? then) =>
        Scope.Ask(
            question,
            (S_ACTIVITY_UNLIMIT_INFO reply) =>
            {
                if (GeneralInformationManager.GetIOSOpenPay)
                {
                    S_ACTIVITY_UNLIMIT_INFO(reply, question.PackId);
                }

                then?.Invoke();
            },
            () =>
            {
                m_Watch.AllowRetry(question.PackId);
                then?.Invoke();
            }
        );

    // Packs that the answer doesn't contain have ended.
    private void S_ACTIVITY_UNLIMIT_INFO(S_ACTIVITY_UNLIMIT_INFO reply, int requestedPack)
    {
        unlimitInfoDic.Clear();
        allUnlimitPackReward.Clear();
        GameEntry.RedDot.GetOrAddNode(nameof(GameFunctionType.UnlimitPack)).ResetAllChild();
        foreach (var info in reply.List.Where(static info => info.RewardList.Count > 0))
        {
            unlimitInfoDic[info.PackId] = info;
            allUnlimitPackReward[info.PackId] = [.. info.RewardList];
        }

        m_Watch.SetPacks(
            Tables
                .DTUnlimitPackList.DataList.Where(row => !unlimitInfoDic.ContainsKey(row.ID))
                .Select(static row => (row.ID, row.TriggerScript)),
            requestedPack
        );
        // Once a day, the newest pack is shown.
        if (
            PackPopUps.IsAnotherDay(SettingManager.GetUnlimitPackPopTimestamp())
            && unlimitInfoDic.Values.LastOrDefault(static info => TimeUtility.JudgeTime(info.EndAt)) is { } shown
        )
        {
            PackPopUps.TryAdd(new UIPopupParams(UIFormId.UnlimitPackForm) { IsStillNeeded = () => PackIsOpen(shown.PackId) }, shown.PackId);
            SettingManager.SetUnlimitPackPopTimestamp();
        }

        CheckRedDot();
        FunctionUnlockMgr.Instance.UnlockFunction(GameFunctionType.UnlimitPack, isUnlockEntrance: false);
    }

    private void CheckRedDot()
    {
        foreach (var (pack, steps) in allUnlimitPackReward)
        {
            var next = PackIsOpen(pack) ? steps.Find(static step => !step.IsGetReward) : null;
            GameEntry
                .RedDot.GetOrAddNode($"{nameof(GameFunctionType.UnlimitPack)}.{pack}")
                .ChangeValue(next != null && IsFreeOrAdvert(next.ProductId) ? 1 : 0);
        }
    }

    private void UpdateTimeUI()
    {
        int open = unlimitInfoDic.Keys.Count(PackIsOpen);
        if (open != m_Open)
        {
            m_Open = open;
            CheckRedDot();
        }

        if (open == 0)
        {
            FunctionUnlockMgr.Instance.LockFunction(GameFunctionType.UnlimitPack, isLockEntrance: true, forcedLock: true);
        }
    }
}
