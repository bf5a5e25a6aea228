namespace Vantry.Game;

/// <summary>A shop that any feature can open with goods of its own.</summary>
/// <param name="EndTime">It closes then; 0 for never.</param>
/// <param name="OnBuyPack">Asks for so many of a product that is paid with coins or an advert.</param>
public sealed record PackShopFormParam(string Title, int EndTime, IReadOnlyList<SeverShopData> ShopDatas, RedDotNode? StartNode, string RedDotPath, string AdKey,
    Action<int, int> OnBuyPack);

/// <param name="OnBuy">The player has seen everything, and wants it.</param>
public sealed record ShopPreviewParam(SeverShopData Goods, Action? OnBuy);
