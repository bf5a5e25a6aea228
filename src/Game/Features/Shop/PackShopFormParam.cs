namespace Vantry.Game;

/// <summary>A shop that a feature opens with goods of its own.</summary>
/// <param name="EndTime">When the shop closes; 0 for never.</param>
/// <param name="OnBuyPack">Buys a product (id, count) that is paid with coins or an advert.</param>
public sealed record PackShopFormParam(
    string Title,
    int EndTime,
    IReadOnlyList<SeverShopData> ShopDatas,
    RedDotNode? StartNode,
    string RedDotPath,
    string AdKey,
    Action<int, int> OnBuyPack
);

/// <param name="OnBuy">Called when the player decides to buy.</param>
public sealed record ShopPreviewParam(SeverShopData Goods, Action? OnBuy);
