using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

internal static partial class Gallery
{
    [Sample(UIFormId.ShopForm)]
    private static object? Mall()
    {
        ShopManager.Instance.UnlockShop();
        return null;
    }

    [Sample(UIFormId.ShopPreviewForm)]
    private static object PackPreview() => new ShopPreviewParam(new SeverShopData(20015, 0) { Image = "Crate" }, null);

    [Sample(UIFormId.PackShopForm)]
    private static object PackShop() =>
        new PackShopFormParam(
            Texts.Get("Function/Shop"),
            (int)TimeUtility.GetClientEpochTimestamp() + 90000,
            [
                .. new[] { 58001, 58002, 58003, 20001 }.Select(
                    static (id, i) => new SeverShopData(id, i / 3) { Image = i > 1 ? "Parcel" : "" }
                ),
            ],
            null,
            "",
            "",
            static (_, _) => { }
        );

    [Sample(UIFormId.UserPrivilegeVipLevelUpgradeForm)]
    private static object GuestBook() => 2;

    [Sample(UIFormId.CurUserPrivilegeVipDetailForm)]
    private static object? OwnRights()
    {
        UserDataManager.Instance.UserPrivilegeVipLevelUpdate(3);
        return null;
    }

    [Sample(UIFormId.StoreForm)]
    private static object? Market()
    {
        var tables = GameEntry.ConfigTable.Tables;
        foreach (var stall in tables.DTStoreField.DataList.GroupBy(static row => row.StoreType))
        {
            StoreManager.Instance.Dic_ShopField[stall.Key] =
            [
                .. stall
                    .OrderBy(static row => row.SortOrder)
                    .Take(7)
                    .Select(
                        (row, i) =>
                            i < 6
                            && (
                                tables.DTStoreGoods.GetOrDefault(row.StoreItem)
                                ?? tables.DTStoreGoods.DataList.FindAll(goods => goods.StoreType == row.StoreType)[i]
                            )
                                is { } goods
                                ? new GameExpand.SHOP_FIELD
                                {
                                    FieldId = row.ID,
                                    GoodsId = goods.ID,
                                    Status = StallRules.OnSale,
                                    Price = goods.CostFirst,
                                    CostCurrency = goods.CostCurrency,
                                    BuyCount = i == 1 ? goods.BuyLimit : 0,
                                }
                                : new GameExpand.SHOP_FIELD
                                {
                                    FieldId = row.ID,
                                    Status = row.ConsumeNum > 0 ? StallRules.Openable : StallRules.Locked,
                                }
                    ),
            ];
        }

        return null;
    }

    [Sample(UIFormId.ExchangeShopForm)]
    private static object RankingStores() =>
        new ExchangeShopFormParam
        {
            StoreInfos =
            [
                .. GameEntry
                    .ConfigTable.Tables.DTStoreLabel.DataList.Where(static label => label.Type == 4)
                    .Select(static label =>
                        ExchangeShopInfo.Of(
                            new GameExpand.S_GET_STORE_SHOP_INFO
                            {
                                ShopId = label.ID,
                                EndAt = (int)TimeUtility.GetClientEpochTimestamp() + 200000,
                                GoodsList =
                                {
                                    GameEntry
                                        .ConfigTable.Tables.DTStoreProduct.DataList.Where(row => row.ShopID == label.ID)
                                        .Select(
                                            static (row, i) =>
                                                new GameExpand.STORE_SHOP_GOODS
                                                {
                                                    GoodsId = row.ID,
                                                    PurchaseQuantity = i == 1 ? row.Max : 0,
                                                }
                                        ),
                                },
                            }
                        )
                    ),
            ],
        };
}
