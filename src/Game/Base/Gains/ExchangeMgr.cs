using GameExpand;

namespace Vantry.Game;

/// <summary>The player has bought something in a store.</summary>
public sealed class ExchangeStoreUpdatePureEventArgs : GameEvent<ExchangeStoreUpdatePureEventArgs>
{
    public int m_CurrentStoreGoodsId { get; private set; }
    public int m_CurrentStoreGoodsIdPure { get; private set; }

    public static ExchangeStoreUpdatePureEventArgs Create(int goodsId, int quantity)
    {
        var e = Acquire();
        e.m_CurrentStoreGoodsId = goodsId;
        e.m_CurrentStoreGoodsIdPure = quantity;
        return e;
    }
}

/// <summary>Exchanges items, also in stores that take the currency of a single feature.</summary>
public sealed class ExchangeMgr : MonoSingLeton<ExchangeMgr>
{
    /// <summary>The stores of each type, as the server has sent them last.</summary>
    public Dictionary<int, List<S_GET_STORE_SHOP_INFO>> ShopInfo { get; } = [];

    public S_GET_STORE_SHOP_INFO? GetShopInfoByShopId(int storeType, int shopId) =>
        ShopInfo.GetValueOrDefault(storeType)?.Find(shop => shop.ShopId == shopId);

    /// <summary>The goods of a store; null if it has none.</summary>
    public IReadOnlyList<STORE_SHOP_GOODS>? ShopGoods(int shopId) =>
        ShopInfo.Values.SelectMany(static shops => shops).FirstOrDefault(shop => shop.ShopId == shopId)
            is { GoodsList: { Count: > 0 } goods }
            ? goods
            : null;

    public void C_GET_STORE_SHOP(int storeType, Action? callback) =>
        Scope.Ask(
            new C_GET_STORE_SHOP { Type = storeType },
            (S_GET_STORE_SHOP reply) =>
            {
                ShopInfo[reply.Type] = [.. reply.List];
                callback?.Invoke();
            }
        );

    public void C_GET_STORE_SHOP_BUY(int goodsId, int quantity) =>
        Scope.Claim(
            new C_GET_STORE_SHOP_BUY { GoodsId = goodsId, Quantity = quantity },
            (S_GET_STORE_SHOP_BUY reply) =>
            {
                foreach (
                    var goods in ShopInfo
                        .Values.SelectMany(static shops => shops)
                        .SelectMany(static shop => shop.GoodsList)
                        .Where(goods => goods.GoodsId == reply.GoodsId)
                )
                {
                    goods.PurchaseQuantity += reply.Quantity;
                }

                GameEntry.Event.Fire(this, ExchangeStoreUpdatePureEventArgs.Create(reply.GoodsId, reply.Quantity));
            }
        );

    /// <summary>Buys missing items for diamonds.</summary>
    public void C_FAST_BUY_ITEM(int configId, int num, Action onBought) =>
        Scope.Claim(new C_FAST_BUY_ITEM { ConfigId = configId, Num = num }, (S_FAST_BUY_ITEM _) => onBought());

    /// <summary>Redeems a gift code. The caller shows the gains.</summary>
    public void C_GET_CODE_REWARD(string code, Action<S_GET_CODE_REWARD> onReply) =>
        Scope.Claim(new C_GET_CODE_REWARD { Code = code }, onReply, isShown: false);
}
