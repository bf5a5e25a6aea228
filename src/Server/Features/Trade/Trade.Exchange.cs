using Activity;

namespace Vantry.Server;

// What players can buy for trade seals while the market is there.
internal sealed partial class Trade
{
    // Clothes that the player already has are left out, unless they were bought here: those are shown as sold out.
    private IEnumerable<MarketGood> GoodsFor(Player player)
    {
        HashSet<int> looks = [.. Wardrobe.Collected(Wardrobe.Of(player))];
        return World.Rows<MarketGood>().Where(row => !looks.Contains(row.ConfigId) || PeekData(player).Bought.ContainsKey(row.ID));
    }

    private static ACTIVITY_SOCIAL_MERCHANT_EXCHANGE_PRODUCT Describe(MarketGood row, MarketData data) =>
        new()
        {
            Id = row.ID,
            ConfigId = row.ConfigId,
            Count = row.Count,
            Price = row.Price,
            Limit = row.Limit,
            Level = row.Level,
            BuyCount = data.Bought.GetValueOrDefault(row.ID),
        };

    private S_ACTIVITY_SOCIAL_MERCHANT_EXCHANGE_BUY Buy(Player player, C_ACTIVITY_SOCIAL_MERCHANT_EXCHANGE_BUY request)
    {
        var row = GoodsFor(player).FirstOrDefault(row => row.ID == request.Id);
        Refused.Unless(row != null, Refusal.Mismatch, $"The market doesn't sell {request.Id} to the player.");
        Refused.Unless(row.Level <= StallOf(player).ID, Refusal.Condition, $"{row.ID} is for stalls of level {row.Level}.");
        return new S_ACTIVITY_SOCIAL_MERCHANT_EXCHANGE_BUY
        {
            Id = row.ID,
            BuyCount = request.Count,
            Resource = Exchanges.Sell(player, row.Ware, row.ID, request.Count, (int)CurrencyType.YuanBao, EnsureMarketData(player).Bought),
        };
    }
}
