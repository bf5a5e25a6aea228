using Activity;

namespace Vantry.Game;

/// <summary>Up to three products in a row of the exchange table.</summary>
public sealed class SocialTradeExchangeGroupModel
{
    public List<ACTIVITY_SOCIAL_MERCHANT_EXCHANGE_PRODUCT> models { get; } = [];

    public void ItemGrideModel(ACTIVITY_SOCIAL_MERCHANT_EXCHANGE_PRODUCT goods) => models.Add(goods);
}

// The exchange table, where the player pays with trade seals.
public sealed partial class SocialTradeMgr
{
    public const int c_GoodsPerRow = 3;

    public List<ACTIVITY_SOCIAL_MERCHANT_EXCHANGE_PRODUCT> CurProductList { get; } = [];

    /// <param name="callback">Called with the time at which the market leaves.</param>
    public void C_ACTIVITY_SOCIAL_MERCHANT_EXCHANGE(Action<long> callback) =>
        Scope.Ask(
            new C_ACTIVITY_SOCIAL_MERCHANT_EXCHANGE(),
            (S_ACTIVITY_SOCIAL_MERCHANT_EXCHANGE reply) =>
            {
                CurProductList.Clear();
                CurProductList.AddRange(reply.List);
                callback(reply.EndTime);
            }
        );

    /// <param name="callback">Called with the product and the number of purchases.</param>
    public void C_ACTIVITY_SOCIAL_MERCHANT_EXCHANGE_BUY(int id, int count, Action<int, int> callback) =>
        Scope.Claim(
            new C_ACTIVITY_SOCIAL_MERCHANT_EXCHANGE_BUY { Id = id, Count = count },
            (S_ACTIVITY_SOCIAL_MERCHANT_EXCHANGE_BUY reply) =>
            {
                CurProductList.Find(goods => goods.Id == reply.Id)?.BuyCount += reply.BuyCount;
                callback(reply.Id, reply.BuyCount);
                GameEntry.Event.Fire(this, ExchangeStoreUpdatePureEventArgs.Create(reply.Id, reply.BuyCount));
            }
        );

    /// <summary>Sorts the products that can be bought first, then those that need a higher stall, then those that are sold out.</summary>
    public List<SocialTradeExchangeGroupModel> GetModelList()
    {
        ACTIVITY_SOCIAL_MERCHANT_EXCHANGE_PRODUCT[] goods =
        [
            .. CurProductList.Where(each => each.Level <= Level && each.BuyCount < each.Limit),
            .. CurProductList.Where(each => each.Level > Level).OrderBy(static each => each.Level),
            .. CurProductList.Where(each => each.Level <= Level && each.BuyCount >= each.Limit),
        ];
        CurProductList.Clear();
        CurProductList.AddRange(goods);
        return
        [
            .. goods
                .Chunk(c_GoodsPerRow)
                .Select(static row =>
                {
                    var group = new SocialTradeExchangeGroupModel();
                    Array.ForEach(row, group.ItemGrideModel);
                    return group;
                }),
        ];
    }
}
