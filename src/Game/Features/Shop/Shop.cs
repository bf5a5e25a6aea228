/*
 * Turns a pack sent by the server into the SeverShopData that the base card draws, and sends its
 * purchases back to the server. OnInit passes the result of Describe to the base card, which
 * handles taps and calls CallBuyHandle for coins or a watched advert. Purchases for real money
 * don't come through here.
 */
using Activity;

namespace Vantry.Game;

/// <summary>A card in the mall.</summary>
public sealed class Shop : ShopBaseItem
{
    private static Tables Tables => GameEntry.ConfigTable.Tables;

    public void OnInit(ACTIVITY_PACK pack) => OnInit("ShopAds", Describe(pack));

    protected override void CallBuyHandle(SeverShopData pack, int count) =>
        ShopManager.Instance.C_ACTIVITY_MALL_BUY_PRODUCT(pack.Id, pack.ActivityId, count);

    private static SeverShopData Describe(ACTIVITY_PACK pack)
    {
        var goods = new SeverShopData(pack.Product.ProductId, pack.Product.BuyCount)
        {
            Price = pack.Product.Price,
            ActivityId = pack.ActivityId,
        };
        // The mall table is searched by pack id and the diamond table by product id. With a row in
        // neither, Image stays empty, so the card shows the rewards themselves.
        if (Tables.DTMallPack.GetOrDefault(pack.PackId) is { } row)
        {
            return goods with
            {
                Image = row.Icon,
                Subtitles = row.Subtitles,
                IsRecommended = row.RecommendEnble,
                Lock = pack.IsUnLock ? "" : LockOf(row),
            };
        }

        // Packs of diamonds have tables of their own.
        if (Tables.DTYubiPack.GetOrDefault(goods.Id) is { } diamonds)
        {
            return goods with { Image = diamonds.Icon, Flag = pack.IsFirstDouble ? Texts.Get(diamonds.Subtitles) : "" };
        }

        return goods;
    }

    /// <summary>
    /// The first unmet condition gives the text. If all are met but the server still keeps the pack
    /// locked, a general text is returned, because an empty Lock would open it.
    /// </summary>
    private static string LockOf(DRMallPack row) =>
        row.UnlockCondition.Find(static condition => !ConditionMgr.Instance.IsMeetCondition(condition)) switch
        {
            null => Texts.Get("Common/NotOpenYet"),
            { Condition: Condition.Level, C: var level } => Texts.Get("StoreForm/Unlock/Level", level),
            { Condition: Condition.Power, C: var power } => Texts.Get("StoreForm/Unlock/Enegry", power),
            { Condition: Condition.KitchenLevel, C: var level } => Texts.Get("UI/Kitchen/KitchenLevel", level),
            var other => ConditionMgr.Instance.GetConditionUnmetTip(other, ""),
        };
}
