using GameExpand;

namespace Vantry.Game;

/// <summary>The stalls of the market, as the server describes them. Their goods change, and prices rise with each purchase.</summary>
public sealed class StoreManager : MonoSingLeton<StoreManager>
{
    private const string c_LookedAt = "Store_Update_Time";

    /// <summary>When the goods change.</summary>
    public int ShopRefreshAt { get; private set; }
    public int DiscountShopRefreshAt { get; private set; }
    public int MockDiscountShopRefreshAt { get; private set; }
    public int FriendShopRefreshAt { get; private set; }
    public int PerfectFoodRefreshAt { get; private set; }

    /// <summary>The shelves of each stall, first those from which the player can buy.</summary>
    public Dictionary<TukStoreType, List<SHOP_FIELD>> Dic_ShopField { get; } = [];

    public RedDotNode RedDot { get; } = GameEntry.RedDot.GetOrAddNode(nameof(GameFunctionType.ItemShop));

    /// <summary>The shelf that was opened last.</summary>
    public int CurrenetField { get; private set; }

    public bool IsUnlocked { get; private set; }

    /// <summary>Whether the stalls are being read. They may soon have other goods than the player sees.</summary>
    public static bool IsBeingRead => Request.IsPending(new C_USER_SHOP_INFO());

    private static Tables Tables => GameEntry.ConfigTable.Tables;

    /// <summary>The shelf that always sells an item, if it is open to the player.</summary>
    public static DRStoreField? ShelfOf(int itemId) =>
        Tables.DTStoreField.DataList.Find(field =>
            ConditionMgr.Instance.IsMeetCondition(field.UnlockCondition)
            && field.UnlockConsume == 0
            && Tables.DTStoreGoods.GetOrDefault(field.StoreItem)?.ItemID == itemId
        );

    /// <summary>The stall that sells an item: always, on a place that the player has to open first, or now and then.</summary>
    /// <param name="named">The stall to which the way leads. It goes before others, unless only they have the item within reach.</param>
    public static TukStoreType? StallOf(int itemId, TukStoreType? named = null)
    {
        var shelves = Tables.DTStoreField.DataList.FindAll(field =>
            Tables.DTStoreGoods.GetOrDefault(field.StoreItem)?.ItemID == itemId && IsOpen(field.StoreType)
        );
        var shelf =
            shelves.Find(field => field.StoreType == named && ConditionMgr.Instance.IsMeetCondition(field.UnlockCondition))
            ?? ShelfOf(itemId)
            ?? shelves.Find(field => field.StoreType == named)
            ?? shelves.FirstOrDefault();
        return shelf?.StoreType ?? Tables.DTStoreGoods.DataList.Find(goods => goods.ItemID == itemId && IsOpen(goods.StoreType))?.StoreType;
    }

    /// <summary>What the stalls sell for whoever looks for an item: the item itself or another of its chain, preferably what is always there.</summary>
    public static int WareFor(int itemId)
    {
        int chain = Tables.DTItemDef.GetOrDefault(itemId)?.KeyChain ?? 0;
        var others = Tables.DTItemDef.DataList.Where(row => chain > 0 && row.KeyChain == chain).Select(static row => row.ID);
        return others
            .Prepend(itemId)
            .MinBy(static id =>
                ShelfOf(id) != null ? 0
                : StallOf(id) != null ? 1
                : 2
            );
    }

    private static bool IsOpen(TukStoreType stall) =>
        Tables.DTStoreList.GetOrDefault(stall) is { } row && ConditionMgr.Instance.IsMeetCondition(row.UnlockCondition);

    public void Initialization() => FunctionUnlockMgr.Instance.BeginWhenMet(GameFunctionType.ItemShop, UnlockStore);

    public void UnlockStore()
    {
        IsUnlocked = true;
        FunctionUnlockMgr.Instance.UnlockFunction(GameFunctionType.ItemShop);
        RefreshRedDot();
        Scope.Subscribe<GameTimerNewDayEventArgs>(_ => RefreshRedDot());
    }

    public void C_USER_SHOP_INFO(Action? callback = null)
    {
        Scope.Ask(
            new C_USER_SHOP_INFO(),
            (S_USER_SHOP_INFO reply) =>
            {
                UpdateStalls(reply);
                callback?.Invoke();
            }
        );
        DataFolder.Settings.Set(c_LookedAt, (int)TimeUtility.GetClientEpochTimestamp());
        RefreshRedDot();
    }

    /// <summary>Buys goods, unless their shelf has other goods by now.</summary>
    /// <param name="shelf">The shelf as the player saw it.</param>
    public void C_USER_SHOP_BUY(SHOP_FIELD shelf, int quantity)
    {
        if (IsBeingRead)
        {
            // Answers come in the order of their requests, so this one is the newest. Waiting until no request is pending wouldn't work,
            // because two purchases would wait for each other.
            C_USER_SHOP_INFO(() => Buy(shelf, quantity));
        }
        else
        {
            Buy(shelf, quantity);
        }
    }

    private void Buy(SHOP_FIELD shelf, int quantity)
    {
        if (Find(shelf.FieldId)?.GoodsId != shelf.GoodsId)
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.SoldOut);
            return;
        }

        Scope.Claim(
            new C_USER_SHOP_BUY { FieldId = shelf.FieldId, Quantity = quantity },
            (S_USER_SHOP_BUY reply) =>
            {
                if (Find(reply.FieldId) is { } field && Tables.DTStoreGoods.GetOrDefault(field.GoodsId) is { } goods)
                {
                    SetShopField(
                        new SHOP_FIELD(field)
                        {
                            BuyCount = reply.BuyCount,
                            Price = StallRules.PriceAfter(goods.CostFirst, reply.BuyCount, goods.CostIncrease, goods.CostLimit),
                        }
                    );
                }

                GameEntry.Event.Fire(this, StoreUpdatePureEventArgs.Create(reply.FieldId, reply.BuyCount));
            },
            Reload,
            check: shelf.CostCurrency < 1 ? AdMgr.RetryCheck : ProtoCheckType.None
        );
    }

    public void C_USER_SHOP_UNLOCK(int fieldId)
    {
        CurrenetField = fieldId;
        Scope.Claim(
            new C_USER_SHOP_UNLOCK { FieldId = fieldId },
            (S_USER_SHOP_UNLOCK _) =>
            {
                GameEntry.Sound.PlayUISound(SoundId.Bought);
                // The next shelves may have become available.
                Reload();
            },
            Reload
        );
    }

    /// <summary>Replaces the goods before their time.</summary>
    /// <param name="type">How the refresh is paid: see <see cref="StallRules"/>.</param>
    public void C_USER_SHOP_REFRESH(int type, MapType map) =>
        Scope.Claim(
            new C_USER_SHOP_REFRESH { Type = type, MapId = (int)map },
            (S_USER_SHOP_REFRESH reply) =>
            {
                switch ((MapType)reply.MapId)
                {
                    case MapType.Merge:
                        DiscountShopRefreshAt = reply.DiscountShopRefreshAt;
                        break;
                    case MapType.Mock:
                        MockDiscountShopRefreshAt = reply.MockSpecialDiscountShopRefreshAt;
                        break;
                }

                foreach (var field in reply.ShopFieldList)
                {
                    SetShopField(field);
                }

                OnChanged();
            },
            Reload
        );

    /// <summary>Replaces the description of a shelf.</summary>
    public void SetShopField(SHOP_FIELD field)
    {
        if (Dic_ShopField.Values.FirstOrDefault(fields => fields.Exists(each => each.FieldId == field.FieldId)) is { } fields)
        {
            fields[fields.FindIndex(each => each.FieldId == field.FieldId)] = field;
        }
    }

    /// <summary>The red dot appears once a day, until the player has looked at the market.</summary>
    public void RefreshRedDot() => RedDot.ChangeValue(TimeUtility.IsNewDayFromOldTime(DataFolder.Settings.GetInt(c_LookedAt)) ? 1 : 0);

    private SHOP_FIELD? Find(int fieldId) =>
        Dic_ShopField.Values.SelectMany(static fields => fields).FirstOrDefault(field => field.FieldId == fieldId);

    // If an answer was lost, the new description shows whether the request was carried out.
    private void Reload() => C_USER_SHOP_INFO(OnChanged);

    private void OnChanged() => GameEntry.Event.Fire(this, StoreUpdateLoopScrollEventArgs.Create());

    private void UpdateStalls(S_USER_SHOP_INFO reply)
    {
        ShopRefreshAt = reply.ShopRefreshAt;
        DiscountShopRefreshAt = reply.DiscountShopRefreshAt;
        MockDiscountShopRefreshAt = reply.MockSpecialDiscountShopRefreshAt;
        FriendShopRefreshAt = reply.FriendShopRefreshAt;
        PerfectFoodRefreshAt = reply.PerfectFoodRefreshAt;
        Dic_ShopField.Clear();
        foreach (
            var stall in reply
                .Shop.SelectMany(static shop => shop.ShopFieldList)
                .Select(static field => (Field: field, Row: Tables.DTStoreField.GetOrDefault(field.FieldId)))
                .Where(static each => each.Row != null)
                .GroupBy(static each => each.Row!.StoreType)
        )
        {
            Dic_ShopField[stall.Key] =
            [
                .. stall
                    .OrderBy(static each => each.Field.Status)
                    .ThenBy(static each => each.Row!.SortOrder)
                    .Select(static each => each.Field),
            ];
        }
    }
}
