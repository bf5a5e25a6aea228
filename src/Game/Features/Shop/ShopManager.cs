using Activity;
using Pack;

namespace Vantry.Game;

/// <summary>The shops whose goods are paid with coins or adverts.</summary>
public enum CurrencyShopType
{
    BattlePass = 1,
    WeeklyRoutine,
    Weather,
    DrawCard,
    Unlimit,
}

/// <summary>The mall, as the server describes it. Its funds and VIP levels are in files of their own.</summary>
public sealed partial class ShopManager : MonoSingLeton<ShopManager>
{
    private Dictionary<int, ACTIVITY_LABEL> m_Labels = [];

    public bool IsUnlocked { get; private set; }

    /// <summary>The type and the label that are shown.</summary>
    public int CurrentTog { get; private set; }
    public int CurrentTab { get; private set; }

    /// <summary>The types that are open, in their order.</summary>
    public IReadOnlyList<DRMallType> Types =>
        [
            .. Tables
                .DTMallType.DataList.Where(type => IsUnlockedByMallType(type.ID) && LabelsOf(type.ID).Count > 0)
                .OrderBy(static type => type.Priority),
        ];

    /// <summary>Gifts that wait in the mall, by type and label.</summary>
    public RedDotNode RedDot { get; } = GameEntry.RedDot.GetOrAddNode(nameof(GameFunctionType.Shop));

    private static Tables Tables => GameEntry.ConfigTable.Tables;

    public override void Init()
    {
        Scope.Subscribe<PaymentSuccessResourceEventArgs>(args => DeLiveer(args.Clean.ProductId, args.Clean.BuyCount));
        Scope.Subscribe<UserLevelUpdateEventArgs>(_ => Open());
        Scope.Subscribe<ElfPowerUpdateEventArgs>(_ => Open());
        Scope.Subscribe<ComfortUpdateEventArgs>(_ => Open());
        // Purchase limits are reset at midnight.
        Scope.Subscribe<GameTimerNewDayEventArgs>(_ =>
        {
            SetUserPrivilegeVipLevelDailyReceivedStatus(false);
            Refresh();
        });
        Scope.Subscribe<WebSocketConnectSuccessEventArgs>(_ => Refresh());
        Scope.Subscribe<GameFunctionLockStateUpdateEventArgs>(args =>
        {
            if (args.FunctionType is GameFunctionType.MonthCard or GameFunctionType.Fund or GameFunctionType.VIP)
            {
                Refresh();
            }
        });
        // Clothes and stickers that the player has got elsewhere aren't sold any more.
        Scope.Subscribe<GainsAppliedEventArgs>(args =>
        {
            if (args.Gains.AddUserDress.Count + args.Gains.AddElfDress.Count + args.Gains.AddUserEmoji.Count > 0)
            {
                Refresh();
            }
        });
        PrivilegeVipInit();
    }

    public void Initialization() => FunctionUnlockMgr.Instance.UnlockWhenMet(GameFunctionType.Shop, UnlockShop);

    public bool IsUnlockedByMallType(int type) => IsUnlocked && (type != MallTab.Vip || IsPrivilegeVipUnlocked);

    /// <summary>The labels of a type that are open, in their order.</summary>
    public List<DRMallLabel> LabelsOf(int type) =>
        [
            .. m_Labels
                .Keys.Select(Tables.DTMallLabel.GetOrDefault)
                .OfType<DRMallLabel>()
                .Where(label => label.Mall == type && ConditionMgr.Instance.IsMeetCondition(label.UnlockCondition))
                .OrderBy(static label => label.Priority),
        ];

    /// <summary>The packs of the current label: first those that can be bought, and among them first the recommended ones.</summary>
    public List<ACTIVITY_PACK> GetTabData()
    {
        var packs = m_Labels.GetValueOrDefault(CurrentTab)?.PackList ?? [];
        if (CurrentTog == MallTab.Diamonds)
        {
            return [.. packs];
        }

        return
        [
            .. packs
                .Select(static pack => (Pack: pack, Row: Tables.DTMallPack.GetOrDefault(pack.PackId)))
                .OrderByDescending(static each => each.Pack.IsUnLock)
                .ThenBy(static each => RemainingOf(each.Pack.Product) < 1)
                .ThenByDescending(static each => each.Row?.RecommendEnble == true)
                .ThenBy(static each => each.Row?.Priority)
                .ThenBy(static each => each.Pack.Product.ProductId)
                .Select(static each => each.Pack),
        ];
    }

    /// <param name="type">0 for the first one, and so the label.</param>
    public void SelectTab(int type, int label)
    {
        CurrentTog = type;
        CurrentTab = label;
    }

    /// <summary>Selects the type and label where an item is sold, preferably in a pack of its own.</summary>
    public void SelectTabSelling(int configId)
    {
        const int byItself = 100;
        int sought = SoldFor(configId);
        int Rate(DRMallLabel label) =>
            m_Labels[label.ID]
                .PackList.Select(pack => GainsOf(Tables.DTProduct[pack.Product.ProductId]))
                .Sum(gains =>
                    !gains.Exists(gain => gain.configId == sought) ? 0
                    : gains.Count == 1 ? byItself
                    : 1
                );
        if (Types.SelectMany(type => LabelsOf(type.ID)).MaxBy(Rate) is { } label && Rate(label) > 0)
        {
            SelectTab(label.Mall, label.ID);
        }
    }

    /// <summary>The index of the pack with an item, preferably of one that has nothing else; -1 if there is none.</summary>
    public int FindPackWith(int configId, List<ACTIVITY_PACK> packs)
    {
        int sought = SoldFor(configId);
        var gains = packs.ConvertAll(pack => GainsOf(Tables.DTProduct[pack.Product.ProductId]).ConvertAll(static gain => gain.configId));
        int alone = gains.FindIndex(each => each is [var only] && only == sought);
        return alone >= 0 ? alone : gains.FindIndex(each => each.Contains(sought));
    }

    /// <summary>Pieces of clothes are sold as whole suits.</summary>
    public static int SoldFor(int configId) => Tables.DTClothItem.GetOrDefault(configId)?.SuitID ?? configId;

    /// <summary>How many more the player can buy.</summary>
    public static int RemainingOf(CommonMap.PRODUCT product) =>
        ShopRules.PurchasesLeft((PurchaseLimitType)product.LimitType, product.LimitCount, product.BuyCount);

    /// <summary>All rewards that a purchase would bring now.</summary>
    public List<CommonRewardInfo> GainsOf(DRProduct product)
    {
        bool isFirst =
            m_Labels
                .Values.SelectMany(static label => label.PackList)
                .FirstOrDefault(pack => pack.Product.ProductId == product.ID)
                ?.IsFirstDouble == true;
        return RewardInfoManager.Merge(
            RewardInfoManager.GetRewardInfoByRewardGroupIdList(
                product.ItemReward.Concat(
                    Tables.DTYubiPack.GetOrDefault(product.ID) is { } row ? ShopRules.ExtraOf(row, product, isFirst) : []
                )
            )
        );
    }

    /// <summary>Asks the server for the description of the mall.</summary>
    public void C_ACTIVITY_MALL_INFO(Action? onReply = null) =>
        Scope.Ask(
            new C_ACTIVITY_MALL_INFO(),
            (S_ACTIVITY_MALL_INFO reply) =>
            {
                m_Labels = reply.List.SelectMany(static type => type.LabelList).ToDictionary(static label => label.LabelId);
                OnChanged();
                onReply?.Invoke();
            }
        );

    /// <summary>Buys a product of the mall with coins, or for an advert.</summary>
    public void C_ACTIVITY_MALL_BUY_PRODUCT(int productId, int activityId, int count) =>
        Scope.Claim(
            new C_ACTIVITY_MALL_BUY_PRODUCT
            {
                ProductId = productId,
                ActivityId = activityId,
                Count = count,
            },
            (S_ACTIVITY_MALL_BUY_PRODUCT reply) => DeLiveer(reply.ProductId, reply.BuyCount),
            check: CheckOf(productId)
        );

    /// <summary>
    /// Buys a product in another feature's shop. Both callbacks get the shop, the product, and how many the player has bought.
    /// </summary>
    /// <param name="onRewarded">Called when the player has seen the rewards.</param>
    public void C_PRODUCT_BUY(
        CurrencyShopType shopType,
        int productId,
        int quantity,
        Action<int, int, int>? onBought = null,
        Action<int, int, int>? onRewarded = null
    )
    {
        int buyCount = 0;
        Scope.Claim(
            new C_PRODUCT_BUY
            {
                ShopType = (int)shopType,
                ProductId = productId,
                Quantity = quantity,
            },
            (S_PRODUCT_BUY reply) =>
            {
                buyCount = reply.BuyCount;
                onBought?.Invoke(reply.ShopType, reply.ProductId, buyCount);
                DeLiveer(reply.ProductId, buyCount);
            },
            onSeen: () => onRewarded?.Invoke((int)shopType, productId, buyCount),
            check: CheckOf(productId)
        );
    }

    /// <summary>Notes that a product was delivered, and how many the player has bought now.</summary>
    public void DeLiveer(int productId, int buyCount)
    {
        switch (Tables.DTProduct.GetOrDefault(productId)?.Type)
        {
            case ProductType.FirstTimeTopUpPack or ProductType.MockFirstChargePack:
                FirstTimeTopUpMgr.Instance.GetFirstTimeTopUpInfo();
                break;
            case ProductType.SubscribePack:
                MonthCardMgr.Instance.GET_SUBSCRIBE_CARD_INFO();
                break;
            case ProductType.FundPack:
                Refresh();
                break;
            case ProductType.Normal when Levels.Any(row => row.ExclusivePack == productId):
                GetVIPServerInfo();
                break;
        }

        foreach (var pack in m_Labels.Values.SelectMany(static label => label.PackList).Where(pack => pack.Product.ProductId == productId))
        {
            pack.Product.BuyCount = buyCount;
            pack.IsFirstDouble = false;
        }

        GameEntry.Event.Fire(this, RefreshShopItemEventArgs.Create(productId, buyCount));
        OnChanged();
    }

    /// <summary>Opens the mall for the player.</summary>
    public void UnlockShop()
    {
        IsUnlocked = true;
        C_ACTIVITY_MALL_INFO();
        FunctionUnlockMgr.Instance.UnlockWhenMet(GameFunctionType.Fund);
        GetVIPServerInfo(true);
    }

    // Only what an advert pays for may be asked for twice.
    private static ProtoCheckType CheckOf(int productId) =>
        Tables.DTProduct.GetOrDefault(productId) is { Count: <= 0 } ? AdMgr.RetryCheck : ProtoCheckType.None;

    private void Refresh()
    {
        if (IsUnlocked)
        {
            C_ACTIVITY_MALL_INFO();
            GetVIPServerInfo();
        }
    }

    // Packs and steps of funds open as the player progresses. The server checks the same conditions.
    private void Open()
    {
        foreach (var pack in m_Labels.Values.SelectMany(static label => label.PackList).Where(static pack => !pack.IsUnLock))
        {
            pack.IsUnLock = ConditionMgr.Instance.IsMeetCondition(Tables.DTMallPack.GetOrDefault(pack.PackId)?.UnlockCondition);
        }

        OpenFunds();
        OnChanged();
    }

    private void OnChanged()
    {
        foreach (var label in Types.SelectMany(type => LabelsOf(type.ID)))
        {
            bool hasGift = label.Mall == MallTab.Vip ? HasVipGift : m_Labels[label.ID].GrowthFund is { } fund && HasGift(fund);
            RedDot.GetOrAddChild($"{label.Mall}").GetOrAddChild($"{label.ID}").ChangeValue(hasGift ? 1 : 0);
        }

        GameEntry.Event.Fire(this, ShopUpdateEventArgs.Create());
    }
}
