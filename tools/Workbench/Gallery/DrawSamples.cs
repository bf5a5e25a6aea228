/*
 * Prepares the forms for drawing prizes: the pools, the results of a draw, the odds and the
 * stores. LoadPools builds the pools from the config table, hands them to DrawCardManager and
 * chooses the current one, and SetDrawnPrizes puts a result in place for the reward form. The
 * samples for stores and odds write to other managers in the same way. What a sample returns goes
 * with its form; null means that the state in the managers is enough.
 */
using GameExpand;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

internal static partial class Gallery
{
    [Sample(UIFormId.DrawCardMainForm)]
    private static object? Pools()
    {
        LoadPools();
        return null;
    }

    /// <summary>
    /// Ten prizes as from a draw of ten. Prize 107 is listed twice on purpose of the data: each id
    /// becomes an item of its own, so repeated prizes stay separate.
    /// </summary>
    [Sample(UIFormId.DrawCardRewardForm)]
    private static object? DrawnTen()
    {
        LoadPools(3);
        SetDrawnPrizes(107, 121, 122, 301, 113, 104, 109, 128, 116, 107);
        return null;
    }

    [Sample(UIFormId.DrawCardQualityDisplayForm)]
    private static object DrawnSpecial()
    {
        LoadPools(1);
        return new SpecialShowDrawcardParam(new ResItem(150001, 1, m_specialshow: true, IsNew: true), static _ => { });
    }

    [Sample(UIFormId.DrawCardPoolDetailsForm)]
    private static object PoolOdds() => PoolDetails.Of(GameEntry.ConfigTable.Tables.DTPrizePool[2]);

    [Sample(UIFormId.DrawCardShopForm)]
    private static object? PoolPacks()
    {
        LoadPools(5);
        return null;
    }

    /// <summary>
    /// Makes one shop for each label of this store type, where Store makes a single one. The goods
    /// are counted anew in each shop, so the second item of each one is sold out. The refresh is
    /// 90000 seconds or 25 hours away.
    /// </summary>
    [Sample(UIFormId.ExChangeStoreForm)]
    private static object? PoolStore()
    {
        LoadPools(3);
        ExchangeMgr.Instance.ShopInfo[StoreId.Draws] =
        [
            .. GameEntry
                .ConfigTable.Tables.DTStoreLabel.DataList.Where(static row => row.Type == StoreId.Draws)
                .Select(static row => new S_GET_STORE_SHOP_INFO
                {
                    ShopId = row.ID,
                    StartAt = -1,
                    EndAt = -1,
                    RefreshAt = (int)TimeUtility.GetClientEpochTimestamp() + 90000,
                    GoodsList =
                    {
                        GameEntry
                            .ConfigTable.Tables.DTStoreProduct.DataList.Where(goods => goods.ShopID == row.ID)
                            .Select(
                                static (goods, i) => new STORE_SHOP_GOODS { GoodsId = goods.ID, PurchaseQuantity = i == 1 ? goods.Max : 0 }
                            ),
                    },
                }),
        ];
        return null;
    }

    /// <summary>
    /// The odds belong to item ids and add up to 1: 0.05 + 0.125 + 0.1 + 0.4 + 0.325. Keep that sum
    /// when changing an entry.
    /// </summary>
    [Sample(UIFormId.PrizePoolDetailsForm)]
    private static object? LotOdds()
    {
        RegularSignInMgr.Instance.ShowSignInRewardDicts.Clear();
        foreach (var (id, chance) in new[] { (3, 0.05f), (8, 0.125f), (400003, 0.1f), (1, 0.4f), (210405, 0.325f) })
        {
            RegularSignInMgr.Instance.ShowSignInRewardDicts[id] = chance;
        }

        return null;
    }

    /// <summary>
    /// Pools are handed over in ascending priority. Those on tab 1 get -1 for both times, while the
    /// others began two and a half hours ago and end in about four and a half days. Special pools
    /// carry the four packs 54001 to 54004; for the rest the range has length 0 and the list stays
    /// empty.
    /// </summary>
    private static void LoadPools(int current = 0)
    {
        int now = (int)TimeUtility.GetClientEpochTimestamp();
        DrawCardManager.Instance.Show(
            GameEntry
                .ConfigTable.Tables.DTPrizePool.DataList.OrderBy(static pool => pool.Priority)
                .Select(pool => new PRIZE_POOL_INFO
                {
                    PrizePoolId = pool.ID,
                    DrawCardNum = 28,
                    StartTime = pool.Tab == 1 ? -1 : now - 9000,
                    EndTime = pool.Tab == 1 ? -1 : now + 400000,
                    DayCount = 3,
                    IsCanFirstFree10 = pool.ID == 1,
                    PackList =
                    {
                        Enumerable
                            .Range(54001, pool.Special ? 4 : 0)
                            .Select(
                                static (id, i) =>
                                    new PRIZE_POOL_PACK_LIST
                                    {
                                        PackId = id,
                                        Image = i == 0 ? "" : ((string[])["", "Frames", "Row", "Wall"])[i],
                                    }
                            ),
                    },
                })
        );
        DrawCardManager.Instance.CurrentPoolId = current;
    }

    /// <summary>
    /// Refills the manager's own list in place, in the order of the ids given. Each id has to have
    /// a row in the prize table, which supplies the item and its count.
    /// </summary>
    private static void SetDrawnPrizes(params int[] prizes)
    {
        var drawn = DrawCardManager.Instance.CurrentRewardList;
        drawn.Clear();
        drawn.AddRange(
            prizes
                .Select(static id => GameEntry.ConfigTable.Tables.DTPrizeList[id])
                .Select(static row => new ResItem(row.ItemID, row.ItemCount, m_specialshow: false, IsNew: false))
        );
    }
}
