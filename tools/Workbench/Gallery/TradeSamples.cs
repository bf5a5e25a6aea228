using Activity;
using CommonMap;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

internal static partial class Gallery
{
    private static object? Market(int open)
    {
        int now = (int)TimeUtility.GetClientEpochTimestamp();
        int self = UserDataManager.Instance.GetUserId();
        var trade = SocialTradeMgr.Instance;
        (int Product, int Price, string Rate, int Sold, int Have)[] goods =
        [
            (4, 10, "1.3", 1, 6),
            (6, 16, "0.8", 0, 2),
            (12, 17, "1.5", 0, 0),
            (1, 8, "1", 3, 9),
        ];
        trade.S_ACTIVITY_SOCIAL_MERCHANT_INFO(
            new S_ACTIVITY_SOCIAL_MERCHANT_INFO
            {
                StartTime = now - 10000,
                PreviewEndTime = now - open,
                MerchantEndTime = now + 22360,
                MerchantUserId = self,
                Level = 2,
                SellCount = 4,
                ServeCount = 2,
                VisitCount = 1,
                CopperTotalGain = 1640,
                ProductList =
                {
                    goods.Select(static each => new ACTIVITY_SOCIAL_MERCHANT_PRODUCT
                    {
                        ProductId = each.Product,
                        ItemId = GameEntry.ConfigTable.Tables.DTSocialProduct[each.Product].ItemID,
                        Price = each.Price,
                        PriceRate = each.Rate,
                        Count = each.Sold,
                        HaveCount = each.Have,
                        TextA = Localize("Left feet", "左脚的"),
                        TextB = Localize("We have a crate of right ones.", "右脚的我们有一整箱。"),
                    }),
                },
            }
        );
        trade.LogList.Clear();
        trade.LogList.AddRange(
            ClubMembers.Select(
                static (guest, i) =>
                    new USER_LIST_PROFILE_INFO(guest)
                    {
                        Id = i + 1,
                        OfflineTime = (int)TimeUtility.GetClientEpochTimestamp() - i * 5000,
                        SocialMerchantSellProductId = i + 1,
                        SocialMerchantSellCount = 1 + i % 2,
                        SocialMerchantServeBonus = 2 + i,
                        SocialMerchantServeBonusStatus = i % 2,
                    }
            )
        );
        return null;
    }

    [Sample(UIFormId.SocialTradeForm)]
    private static object? Stall() => Market(3000);

    [Sample(UIFormId.SocialTradePreviewForm)]
    private static object? BeforeTheMarket() => Market(-4000);

    [Sample(UIFormId.SocialTradeVisitorForm)]
    private static object? Shares() => Market(3000);

    [Sample(UIFormId.SocialTradeLevelForm)]
    private static object? StallGrows() => Market(3000);

    [Sample(UIFormId.SocialTradeSettleForm)]
    private static object AfterTheMarket() =>
        new S_ACTIVITY_SOCIAL_MERCHANT_SETTLE
        {
            TotalSelfSell = 132,
            TotalVisitSell = 84,
            TotalServeBonus = 9,
            Total = 225,
        };
}
