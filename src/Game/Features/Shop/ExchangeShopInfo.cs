using GameExpand;

namespace Vantry.Game;

/// <summary>A store that takes the coins of one feature.</summary>
public sealed class ExchangeShopInfo
{
    private readonly string? m_Title;
    private readonly IReadOnlyList<int>? m_Purse;

    /// <summary>The id of the store's label; 0 if it has none.</summary>
    public int Id { get; init; }

    public string Title
    {
        get => m_Title ?? Texts.Get(Label?.KeyName ?? "Common/Btn/Exchange");
        init => m_Title = value;
    }

    /// <summary>The currencies that are shown above the store: those of its label, and whatever else its products cost.</summary>
    public IReadOnlyList<int> Purse
    {
        get => m_Purse ?? [.. (Label?.CurrencyDisplay ?? []).Union(ProductInfos.Select(static product => (int)product.CurrencyType))];
        init => m_Purse = value;
    }

    /// <summary>When the purchase limits are reset, and what is called then.</summary>
    public int RefreshTime { get; init; }
    public Action? RefreshAction { get; init; }

    /// <summary>When the store closes; below 1 it stays open.</summary>
    public int EndTime { get; init; }

    public List<ExchangeShopProductInfo> ProductInfos { get; set; } = [];

    public DRStoreLabel? Label => GameEntry.ConfigTable.Tables.DTStoreLabel.GetOrDefault(Id);

    /// <summary>Creates the description of a store from the server's message.</summary>
    public static ExchangeShopInfo Of(S_GET_STORE_SHOP_INFO store)
    {
        var rows = store
            .GoodsList.Select(static goods =>
                (Row: GameEntry.ConfigTable.Tables.DTStoreProduct.GetOrDefault(goods.GoodsId), goods.PurchaseQuantity)
            )
            .Where(static each => each.Row != null)
            .ToArray();
        return new ExchangeShopInfo
        {
            Id = store.ShopId,
            RefreshTime = store.RefreshAt,
            EndTime = store.EndAt,
            ProductInfos =
            [
                .. rows.Select(static each => new ExchangeShopProductInfo(
                    each.Row!.ID,
                    each.Row.ItemID,
                    1,
                    each.Row.Max,
                    each.Row.CostCount
                )
                {
                    CurrencyType = (CurrencyType)each.Row.CostCurrency,
                    PurchaseNum = each.PurchaseQuantity,
                }),
            ],
        };
    }
}

/// <summary>A product of an exchange store.</summary>
/// <param name="Num">How many things one purchase brings.</param>
/// <param name="Limit">How often the product can be bought; below 1 there is no limit.</param>
public sealed record ExchangeShopProductInfo(int Id, int ConfigId, int Num, int Limit, int Price)
{
    /// <summary>What the product costs.</summary>
    public CurrencyType CurrencyType { get; init; }

    public int PurchaseNum { get; set; }
    public int CanBuyNum => ShopRules.PurchasesLeft(Limit, PurchaseNum);

    public bool Brings(int configId) =>
        ConfigId == configId
        || GameEntry.ConfigTable.Tables.GetConfigIdType(ConfigId) == ConfigIdType.RewardGroupId
            && RewardInfoManager.GetRewardInfoByRewardGroupId(ConfigId).Exists(reward => reward.configId == configId);
}
