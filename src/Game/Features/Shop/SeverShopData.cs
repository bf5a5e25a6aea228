namespace Vantry.Game;

/// <summary>Something for sale, as its shop's server tells it. What isn't told stands in the row of the product.</summary>
public sealed record SeverShopData(int Id, int BuyCount)
{
    private readonly string? m_Subtitles;
    private readonly float? m_Price;
    private readonly List<CommonRewardInfo>? m_Gains;

    /// <summary>A picture below "Shop/"; without one the things themselves are shown.</summary>
    public string Image { get; init; } = "";

    /// <summary>What it is worth, in percent of its price.</summary>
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

    /// <summary>Everything that it brings.</summary>
    public List<CommonRewardInfo> Gains
    {
        get => m_Gains ?? ShopManager.Instance.GainsOf(Product);
        init => m_Gains = value;
    }

    /// <summary>On a flag, in place of what it is worth.</summary>
    public string Flag { get; init; } = "";

    /// <summary>What opens it, if it can't be bought yet.</summary>
    public string Lock { get; init; } = "";

    public bool IsRecommended { get; init; }

    /// <summary>To which part of the mall it belongs.</summary>
    public int ActivityId { get; init; }

    public DRProduct Product => GameEntry.ConfigTable.Tables.DTProduct[Id];
    public int Left => ShopRules.Left(Product.LimitType, Product.BuyLimit, BuyCount);

    /// <summary>Single things of which one may want several.</summary>
    public bool IsByCount => Image == "" && Left > 1 && !IsForAdvert && !IsForMoney && Gains is [{ Count: 1 }];

    public bool IsForAdvert => Product.PurchaseType == PurchaseType.AdsType || Product.Count < 1;
    public bool IsForMoney => !IsForAdvert && Product.PurchaseType == PurchaseType.YuanType;

    /// <summary>So many are left of so many, and for how long; "" where there is no end of them.</summary>
    public string Quota => Product.BuyLimit < 1 ? "" : Texts.Get(Product.LimitType switch
    {
        PurchaseLimitType.DayPurchase => "UI/Shop/DayLimit",
        PurchaseLimitType.WeekPurchase => "UI/Shop/WeekLimit",
        PurchaseLimitType.MonthPurchase => "UI/Shop/MonthLimit",
        _ => "UI/Shop/ForeverLimit"
    }, Left, Product.BuyLimit);

    /// <summary>Writes on a button what it asks: money, which is always said to be simulated, coins, or an advert.</summary>
    public void ShowPrice(FaceButton button)
    {
        button.Color = IsForAdvert ? Theme.Go : Theme.Buy;
        if (IsForAdvert || IsForMoney)
        {
            (button.Icon, button.Ink, button.Label) = (null, default, IsForAdvert ? Texts.Get("Common/Btn/WatchADs") : Texts.Get("Common/YuanCount", Price));
        }
        else
        {
            button.ShowPrice(Product.CurrencyType, Price);
        }
    }
}
