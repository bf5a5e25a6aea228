using GameExpand;

namespace Vantry.Game;

/// <summary>An item or an elf that was drawn.</summary>
/// <param name="m_specialshow">Whether it is presented in a form of its own.</param>
/// <param name="IsNew">Whether the player gets it for the first time.</param>
public readonly record struct ResItem(int ConfigId, int m_ItemCount, bool m_specialshow, bool IsNew);

/// <summary>The prize pools: which of them are open, their free draws, and the last result. The server draws.</summary>
public sealed partial class DrawCardManager : MonoSingLeton<DrawCardManager>
{
    private const string c_Skip = "DrawcardIsSkip";

    // When the next pool closes, or the next free draw becomes available.
    private int m_ChangesAt;

    public Dictionary<int, PRIZE_POOL_INFO> prizePoolInfo { get; private set; } = [];

    /// <summary>The pools of each tab.</summary>
    public SortedDictionary<int, List<DRPrizePool>> TogPoolInfo { get; } = [];

    /// <summary>The selected pool.</summary>
    public int CurrentPoolId { get; set; }

    /// <summary>Whether a draw is on its way. Until its answer arrives, no other is sent.</summary>
    public bool IsDrawing { get; private set; }

    /// <summary>Whether the player skips the animation of draws.</summary>
    public static bool IsAma
    {
        get => DataFolder.Preferences.GetInt(c_Skip) == 1;
        set => DataFolder.Preferences.Set(c_Skip, value ? 1 : 0);
    }

    public List<ResItem> CurrentRewardList { get; } = [];

    private static Tables Tables => GameEntry.ConfigTable.Tables;
    private static int Now => (int)TimeUtility.GetClientEpochTimestamp();

    public override void Init()
    {
        Scope.Subscribe<GameTimerTickingEventArgs>(_ =>
        {
            if (m_ChangesAt > 0 && Now >= m_ChangesAt)
            {
                Refresh();
            }
        });
        Scope.Subscribe<PaymentSuccessResourceEventArgs>(args => SetPackCount(args.Clean.ProductId, args.Clean.BuyCount));
    }

    public void Initialization() =>
        FunctionUnlockMgr.Instance.UnlockWhenMet(GameFunctionType.DrawCard, () => Scope.KeepUpToDate(Refresh, isDaily: true));

    public static DRPrizePool? GetPool(int id) => Tables.DTPrizePool.GetOrDefault(id);

    /// <summary>Loads the open pools and the player's progress in them.</summary>
    public void C_PRIZE_POOL_INFO(Action? then = null) =>
        Scope.Ask(
            new C_PRIZE_POOL_INFO(),
            (S_PRIZE_POOL_INFO reply) =>
            {
                Show(reply.PrizePoolList);
                // The tasks are reset every week, or when their pool opens again. Finished ones mark the way to their pool.
                prizePoolInfo.Keys.ToList().ForEach(C_PRIZE_POOL_TASK_DATA);
                then?.Invoke();
            }
        );

    public void Show(IEnumerable<PRIZE_POOL_INFO> pools)
    {
        var before = prizePoolInfo;
        prizePoolInfo = pools.Where(static info => GetPool(info.PrizePoolId) != null).ToDictionary(static info => info.PrizePoolId);
        foreach (int gone in before.Keys.Except(prizePoolInfo.Keys))
        {
            GameEntry.RedDot.ResetValue(PathOf(gone));
            GameEntry.Event.Fire(this, DrawCardTimeUpdateEntityEventArgs.Create(GetPool(gone)!.ShopID));
        }

        TogPoolInfo.Clear();
        foreach (
            var tab in prizePoolInfo
                .Values.Where(IsPoolOpen)
                .Select(static info => GetPool(info.PrizePoolId)!)
                .GroupBy(static pool => pool.Tab)
        )
        {
            TogPoolInfo[tab.Key] = [.. tab];
        }

        OnChanged();
    }

    /// <summary>When the next free single draw of a pool is available; null if none is left today.</summary>
    public int? FreeAt(DRPrizePool pool) =>
        prizePoolInfo.TryGetValue(pool.ID, out var info) ? DrawRules.FreeAt(pool, info.NewFreeDrawCount, info.LastFreeDrawAt) : null;

    public bool IsFree(DRPrizePool pool, int count) =>
        count == 1 ? FreeAt(pool) <= Now : prizePoolInfo.TryGetValue(pool.ID, out var info) && info.IsCanFirstFree10;

    /// <summary>Draws a number of times from the selected pool, or offers the tickets that are missing.</summary>
    /// <returns>False if a draw is on its way, or if no more draws are possible today.</returns>
    public bool Drawcard(int count)
    {
        if (IsDrawing || GetPool(CurrentPoolId) is not { } pool || !IsDayLimit(pool, count))
        {
            return false;
        }

        bool isFree = IsFree(pool, count);
        int missing = count - UserDataManager.Instance.GetCurrencyOrProps(pool.Tickets);
        if (isFree || missing < 1)
        {
            C_PRIZE_POOL_DRAW(pool, count, isFree);
            return true;
        }

        if (pool.Special)
        {
            GameEntry.UI.OpenItemAccessForm(pool.Tickets);
            return true;
        }

        int price = Tables.DTGlobalConstant.Data.DrawCardPrize * missing;
        GameEntry.UI.OpenDialog(
            new DialogParams
            {
                ContentMode = DialogContent.Price,
                TitleItemEntityID = pool.Tickets,
                Title = Texts.Get("Common/Insufficient"),
                Message = Texts.Get("Common/ExChange?"),
                Amount = price.ToString(CultureInfo.InvariantCulture),
                ItemEntityID = (int)CurrencyType.Diamond,
                OnClickConfirm = _ =>
                {
                    if (UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.Diamond) < price)
                    {
                        GameEntry.UI.OpenItemAccessForm((int)CurrencyType.Diamond);
                        TipsForm.ShowMessage(Texts.Get("Tips/YuBiInsufficient"));
                    }
                    else
                    {
                        C_PRIZE_POOL_BUY_TICKET(pool, missing, count);
                    }
                },
            }
        );
        return true;
    }

    /// <summary>Opens the shops for the currencies that draws give.</summary>
    public static void C_PRIZE_POOL_SHOP() =>
        ExchangeMgr.Instance.C_GET_STORE_SHOP(StoreId.Draws, static () => GameEntry.UI.OpenUIForm(UIFormId.ExChangeStoreForm));

    /// <summary>Buys a pack of a pool, with currency or by watching an advert.</summary>
    public void ShopCallBuyPack(int productId, int quantity) =>
        ShopManager.Instance.C_PRODUCT_BUY(
            CurrencyShopType.DrawCard,
            productId,
            quantity,
            (_, product, count) => SetPackCount(product, count)
        );

    private static string PathOf(int pool) => $"{nameof(GameFunctionType.DrawCard)}.{GetPool(pool)?.Tab}.{pool}";

    private static void SetRedDot(int pool, string mark, bool isLit) =>
        GameEntry.RedDot.GetOrAddNode($"{PathOf(pool)}.{mark}").ChangeValue(isLit ? 1 : 0);

    // A pool without times is open permanently.
    private static bool IsPoolOpen(PRIZE_POOL_INFO info) =>
        info is { StartTime: < 0, EndTime: < 0 } || info.StartTime > 0 && info.EndTime > Now;

    private bool IsDayLimit(DRPrizePool pool, int count)
    {
        bool mayDraw = prizePoolInfo.TryGetValue(pool.ID, out var info) && DrawRules.MayDraw(pool, info.DayCount, count);
        if (!mayDraw)
        {
            TipsForm.ShowMessage(Texts.Get("UITips/DrawCardLimit"));
        }

        return mayDraw;
    }

    private void Refresh()
    {
        m_ChangesAt = 0;
        if (FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.DrawCard))
        {
            C_PRIZE_POOL_INFO();
        }
    }

    private void C_PRIZE_POOL_BUY_TICKET(DRPrizePool pool, int quantity, int count)
    {
        IsDrawing = true;
        Scope.Claim(
            new C_PRIZE_POOL_BUY_TICKET { Quantity = quantity, PrizePoolId = pool.ID },
            (S_PRIZE_POOL_BUY_TICKET _) => C_PRIZE_POOL_DRAW(pool, count, isFree: false),
            OnFailed,
            isShown: false
        );
    }

    private void C_PRIZE_POOL_DRAW(DRPrizePool pool, int count, bool isFree)
    {
        IsDrawing = true;
        // The gains are added to the handbook before the answer is handled, so the list of known things is copied first.
        HashSet<int> met = [.. IllustratedManager.Instance.m_HandbookCollectedConfigIds];
        Scope.Claim(
            new C_PRIZE_POOL_DRAW
            {
                PrizePoolId = pool.ID,
                Count = count,
                IsFree = isFree ? DrawRules.Free : DrawRules.Paid,
            },
            (S_PRIZE_POOL_DRAW reply) =>
            {
                IsDrawing = false;
                // The player may have selected another pool before the answer came.
                CurrentPoolId = reply.PrizePoolId;
                if (prizePoolInfo.TryGetValue(reply.PrizePoolId, out var info))
                {
                    info.DrawCardNum = reply.DrawCardNum;
                    info.NewFreeDrawCount = reply.NewFreeDrawCount;
                    info.LastFreeDrawAt = reply.LastFreeDrawAt;
                    info.DayCount = reply.DayCount;
                    info.IsCanFirstFree10 = reply.IsCanFirstFree10;
                }

                CurrentRewardList.Clear();
                CurrentRewardList.AddRange(
                    reply
                        .PrizeIds.Select(Tables.DTPrizeList.GetOrDefault)
                        .OfType<DRPrizeList>()
                        .Select(prize => new ResItem(
                            prize.ItemID,
                            prize.ItemCount,
                            prize.SpecialShow,
                            IllustratedManager.CheckIllustratedCanShow(prize.ItemID) && met.Add(prize.ItemID)
                        ))
                );
                ElfListManager.Instance.Shown.UnionWith(CurrentRewardList.Select(static each => each.ConfigId));
                OnChanged();
                GameEntry.Event.Fire(this, DrawCardUpdateLuckEventArgs.Create(pool));
                if (!GameEntry.UI.HasUIForm(UIFormId.DrawCardMainForm))
                {
                    // If the player has left the form, the result opens without the animation.
                    GameEntry.UI.OpenUIForm(UIFormId.DrawCardRewardForm);
                }

                ThinkingAnalyticsMgr.DrawCard(
                    pool.ID,
                    [
                        .. reply.Resource.AddElf.Select(static elf => elf.ConfigId ?? 0),
                        .. reply.Resource.WaitPlaceItems.Select(static item => (int)item.ConfigId),
                    ],
                    $"{reply.Count}",
                    reply.IsTriggerLuckyPoint == 1
                );
            },
            OnFailed,
            isShown: false
        );
    }

    // The client's count of free draws may be wrong, so the pools are loaded again.
    private void OnFailed()
    {
        IsDrawing = false;
        Refresh();
    }

    private void SetPackCount(int productId, int count)
    {
        foreach (var pack in prizePoolInfo.Values.SelectMany(static info => info.PackList).Where(pack => pack.PackId == productId))
        {
            pack.BuyCount = count;
        }

        OnChanged();
    }

    private void OnChanged()
    {
        List<int> changes = [];
        foreach (var (id, info) in prizePoolInfo)
        {
            var pool = GetPool(id)!;
            changes.AddRange([FreeAt(pool) ?? 0, info.EndTime]);
            SetRedDot(id, "1", IsFree(pool, 1));
            SetRedDot(id, "10", IsFree(pool, DrawRules.LargeDrawCount));
            GameEntry.RedDot.GetOrAddNode($"{PathOf(id)}.Shop");
            foreach (var pack in info.PackList)
            {
                SetRedDot(
                    id,
                    $"Shop.{pack.PackId}",
                    Tables.DTProduct.GetOrDefault(pack.PackId) is { PurchaseType: PurchaseType.AdsType, BuyLimit: > 0 } row
                        && pack.BuyCount < row.BuyLimit
                );
            }
        }

        m_ChangesAt = changes.Where(static time => time > Now).DefaultIfEmpty().Min();
        GameEntry.Event.Fire(this, PrizePoolsUpdateEventArgs.Create());
    }
}
