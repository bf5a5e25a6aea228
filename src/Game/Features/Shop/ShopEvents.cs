using Pack;

namespace Vantry.Game;

/// <summary>Goods that were bought for money have arrived.</summary>
public sealed class PaymentSuccessResourceEventArgs : ValueEvent<PaymentSuccessResourceEventArgs, S_PACK_ORDER_DELIVER>
{
    public S_PACK_ORDER_DELIVER Clean => Value;
}

/// <summary>A payment wasn't confirmed in time.</summary>
public sealed class PaymentFailEventArgs : ValueEvent<PaymentFailEventArgs, int>
{
    public int ProductId => Value;
}

/// <summary>The mall has changed: something was bought or opened, or the server has sent a new description.</summary>
public sealed class ShopUpdateEventArgs : PlainEvent<ShopUpdateEventArgs>;

/// <summary>The number of purchases of a product has changed. All cards that show the product subscribe, in any shop.</summary>
public sealed class RefreshShopItemEventArgs : GameEvent<RefreshShopItemEventArgs>
{
    public int ProductId { get; private set; }
    public int BuyCount { get; private set; }

    public static RefreshShopItemEventArgs Create(int productId, int buyCount)
    {
        var args = Acquire();
        args.ProductId = productId;
        args.BuyCount = buyCount;
        return args;
    }
}
