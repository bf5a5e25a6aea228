using Activity;

namespace Vantry.Game;

/// <summary>The reason why the player can't sell anything more.</summary>
public enum SocialTradeProductCannotSellType
{
    None,

    /// <summary>The player has visited too many stalls, or can't trade at this one.</summary>
    VisitTimes,

    /// <summary>The stall has had its maximum of visitors.</summary>
    RecieveTimes,

    /// <summary>The stall doesn't buy anything more.</summary>
    SellTotalTimes,

    /// <summary>The stall doesn't buy more of this item.</summary>
    ProductSellTimes,
}

/// <summary>An item that a stall buys, with its price and how many more it takes.</summary>
public sealed class SocialTradeProductItem : UINode
{
    public const float c_Width = 163;
    public const float c_Height = 290;

    private readonly Text itemName = Ui.Text("", Role.Tiny, 0.5f);
    private readonly Text remainTxt = Ui.Text("", Role.Soft, 0.5f);
    private readonly UINode itemParent = Ui.Box(96, 96);
    private readonly Badge moreObj = new("", Theme.Stop);
    private readonly Badge lessObj = new("", Theme.Title);
    private readonly TextButton sellObj;
    private readonly TextButton sellOutObj;
    private Func<ACTIVITY_SOCIAL_MERCHANT_PRODUCT, int> m_LeftOf = static _ => 0;
    private SocialTradeProductCannotSellType _type;
    private SocialTradeProductCannotSellType m_StallType;

    public SocialTradeProductItem(Action<SocialTradeProductItem> callback)
        : base(nameof(SocialTradeProductItem), c_Width, c_Height)
    {
        Preferred = SizeDelta;
        string seal = UIExtension.GetUIEntityAssetName((int)CurrencyType.YuanBao);
        sellObj = Ui.Button("", Theme.Buy, () => callback(this), seal);
        sellOutObj = Ui.Button("", Theme.Off, GrayBtnOnClick, seal);
        this.With(
            new Surface("Slip", PageSurfaces.Slip, 24).Stretched(),
            itemParent.AtAnchor(0.5f, 1, 0, -24),
            itemName.Sized(c_Width - 16, 28).AtAnchor(0.5f, 1, 0, -126),
            remainTxt.Sized(c_Width - 16, 28).AtAnchor(0.5f, 1, 0, -156),
            moreObj.Sized(64, 32).AtAnchor(1, 1, 6, 6),
            lessObj.Sized(64, 32).AtAnchor(1, 1, 6, 6),
            sellObj.Named("sellObj").Sized(139, 56).AtAnchor(0.5f, 0, 0, 30),
            sellOutObj.Named("sellOutObj").Sized(139, 56).AtAnchor(0.5f, 0, 0, 30)
        );
    }

    public ACTIVITY_SOCIAL_MERCHANT_PRODUCT ProductInfo { get; private set; } = new();

    /// <param name="leftOf">Returns how many more of an item the player may sell here.</param>
    /// <param name="type">The reason why the stall buys nothing at all, if there is one.</param>
    public void InitItem(
        ACTIVITY_SOCIAL_MERCHANT_PRODUCT product,
        Func<ACTIVITY_SOCIAL_MERCHANT_PRODUCT, int> leftOf,
        SocialTradeProductCannotSellType type
    )
    {
        ProductInfo = product;
        m_LeftOf = leftOf;
        m_StallType = type;
        itemName.Value = GameResourceMgr.GetResourceName(product.ItemId);
        sellObj.Label = sellOutObj.Label = $"+{product.Price}";
        int standard = GameEntry.ConfigTable.Tables.DTSocialProduct.GetOrDefault(product.ProductId)?.StandardPrice ?? product.Price;
        moreObj.ActiveSelf = product.Price > standard;
        lessObj.ActiveSelf = product.Price < standard;
        moreObj.Label.Value = lessObj.Label.Value = Texts.Get("UI/SocialTrade/Rate", product.PriceRate);
        Refresh();
    }

    /// <summary>Updates the item after a sale or a new level of the stall.</summary>
    public void Refresh()
    {
        itemParent.DestroyChildren();
        itemParent.Add(UIExtension.Gift(new CommonRewardInfo(ProductInfo.ItemId, ProductInfo.HaveCount), 96).AtAnchor(0.5f, 0.5f));
        int left = m_LeftOf(ProductInfo);
        _type =
            m_StallType == SocialTradeProductCannotSellType.None && left < 1
                ? SocialTradeProductCannotSellType.ProductSellTimes
                : m_StallType;
        remainTxt.Value = left < 1 ? Texts.Get("UI/SocialTrade/Enough") : Texts.Get("UI/SocialTrade/SellCount", left);
        bool canSell = _type == SocialTradeProductCannotSellType.None;
        sellObj.ActiveSelf = canSell;
        sellOutObj.ActiveSelf = !canSell;
    }

    private void GrayBtnOnClick() =>
        GameEntry.SystemPrompt.ShowSystemPrompt(
            _type switch
            {
                SocialTradeProductCannotSellType.VisitTimes => Prompt.EnoughVisits,
                SocialTradeProductCannotSellType.RecieveTimes => Prompt.StallCrowded,
                _ => Prompt.StallHasEnough,
            }
        );
}
