namespace Vantry.Game;

/// <summary>A product of a market stall that was shared in a chat, with its price.</summary>
public sealed class SocialClubChatTradeItem : UINode
{
    private const float c_NormalPriceRate = 1;

    public SocialClubChatTradeItem()
        : base(nameof(SocialClubChatTradeItem), 112, 150) => Preferred = SizeDelta;

    /// <param name="priceRate">The price relative to the usual one; below 1 is cheaper.</param>
    public void InitItem(int itemId, int price, float priceRate)
    {
        DestroyChildren();
        this.With(
            UIExtension.Gift(new CommonRewardInfo(itemId, 0), 86, showsOne: false).AtAnchor(0.5f, 1, 0, -8),
            Ui.Pill(UIExtension.GetUIEntityAssetName((int)CurrencyType.YuanBao), $"{price}", 40).AtAnchor(0.5f, 0)
        );
        if (priceRate != c_NormalPriceRate)
        {
            bool isLess = priceRate < c_NormalPriceRate;
            Add(
                new Badge(Texts.Get("UI/SocialTrade/Rate", priceRate), isLess ? Theme.Title : Theme.Stop)
                    .Named(isLess ? "lessObj" : "moreObj")
                    .AtAnchor(1, 1, 4, 6)
            );
        }
    }
}
