namespace Vantry.Game;

/// <summary>A product for sale, as the server of its shop describes it. Values that it doesn't send come from the product's row.</summary>
public sealed record SeverShopData(int Id, int BuyCount)
{
    private readonly string? m_Subtitles;
    private readonly float? m_Price;
    private readonly List<CommonRewardInfo>? m_Gains;

    /// <summary>A picture below "Shop/". Without one, the rewards themselves are shown.</summary>
    public string Image { get; init; } = "";

    /// <summary>The worth in percent of the price.</summary>
    public string Subtitles
    {
        get => m_Subtitles ?? GameEntry.ConfigTable.Tables.DTServerPack.GetOrDefault(Id)?.Subtitles ?? "";
        init => m_Subtitles = value;
    }

    public float Price
    {
        get => m_Price ?? Product.Count;
        init => m_Price = value;
    }

    /// <summary>All rewards of the product.</summary>
    public List<CommonRewardInfo> Gains
    {
        get => m_Gains ?? ShopManager.Instance.GainsOf(Product);
        init => m_Gains = value;
    }

    /// <summary>The text on a flag, which replaces the worth.</summary>
    public string Flag { get; init; } = "";

    /// <summary>The condition that opens the product, in words; "" if it can be bought.</summary>
    public string Lock { get; init; } = "";

    public bool IsRecommended { get; init; }

    /// <summary>The part of the mall to which the product belongs.</summary>
    public int ActivityId { get; init; }

    public DRProduct Product => GameEntry.ConfigTable.Tables.DTProduct[Id];
    public int Left => ShopRules.PurchasesLeft(Product.LimitType, Product.BuyLimit, BuyCount);

    /// <summary>Whether the player can choose how many to buy.</summary>
    public bool CanChooseCount => Image == "" && Left > 1 && !IsForAdvert && !IsForMoney && Gains is [{ Count: 1 }];

    public bool IsForAdvert => Product.PurchaseType == PurchaseType.AdsType || Product.Count < 1;
    public bool IsForMoney => !IsForAdvert && Product.PurchaseType == PurchaseType.YuanType;

    /// <summary>
    /// How many are left, of how many, and for which period; "" if there is no limit. Of a dress, which is sold once, the elves that it
    /// fits.
    /// </summary>
    public string Quota
    {
        get
        {
            var dress = Gains.Count == 1 ? GameEntry.ConfigTable.Tables.DTElfCloth.GetOrDefault(Gains[0].configId) : null;
            if (dress != null)
            {
                return ThingFacts.WearersOf(dress);
            }

            if (Product.BuyLimit < 1)
            {
                return "";
            }

            string text = Product.LimitType switch
            {
                PurchaseLimitType.DayPurchase => "UI/Shop/DayLimit",
                PurchaseLimitType.WeekPurchase => "UI/Shop/WeekLimit",
                PurchaseLimitType.MonthPurchase => "UI/Shop/MonthLimit",
                _ => "UI/Shop/ForeverLimit",
            };
            return Texts.Get(text, Left, Product.BuyLimit);
        }
    }

    /// <summary>Writes the price on a button: money, which is always marked as simulated, coins, or an advert.</summary>
    public void ShowPrice(TextButton button)
    {
        button.Color = IsForAdvert ? Theme.Go : Theme.Buy;
        if (IsForAdvert || IsForMoney)
        {
            button.ShowWord(
                IsForAdvert ? Texts.Get("Common/Btn/WatchADs") : Texts.Get("Common/YuanCount", Price),
                IsForAdvert ? Sprites.Get(AdMgr.Sign) : null
            );
        }
        else
        {
            button.ShowPrice(Product.CurrencyType, Price);
        }
    }
}
