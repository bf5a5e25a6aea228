using Google.Protobuf;
using Vantry.Config;
using Vantry.Game;
using Vantry.Protocol;
using Vantry.Server;

namespace Vantry.Tests.Game;

/// <summary>The player's stall, as long as the market is there.</summary>
internal sealed class TradePromises : Promises
{
    private const int c_Market = 36000;
    private const int c_Selling = 6000;
    private const int c_Friend = 900001;

    private static SocialTradeMgr Trade => SocialTradeMgr.Instance;
    private static Tables Tables => World.Tables;

    public TradePromises()
    {
        Begins(static player =>
        {
            WallClock.Skip(TimeSpan.FromSeconds(c_Market - World.Now % c_Market + c_Selling));
            player.Of<StallData>().Gained = 600;
            player[CurrencyType.YuanBao] = 900;
            foreach (var part in PurseRules.PriceOf(Tables, Tables.DTSocialLevel[1].ConsumedItem))
            {
                player.Give(part.ID, part.Num, new CommonMap.RESOURCE());
            }
        });
        Follows(UIFormId.SocialTradeForm, static (player, gains) => player.Give(Tables.DTSocialProduct[player.Of<MarketData>().Wishes[0]].ItemID, 1, gains));
        Follows(UIFormId.SocialTradeVisitorForm, static (player, _) =>
        {
            var friend = player.People[c_Friend];
            int wish = player.Of<MarketData>().Wishes[0];
            Friends.Tie(player, c_Friend).Since = Friends.Tie(friend, player.UserId).Since = 1;
            friend.Of<BagData>().Things.Add(new PackedData { Item = new CommonMap.ITEM { ItemId = friend.NewId(), ConfigId = (uint)Tables.DTSocialProduct[wish].ItemID } });
            Vantry.Server.Feature.Answer(friend, ProtoDef.ACTIVITY_SOCIAL_MERCHANT_SELL,
                new Activity.C_ACTIVITY_SOCIAL_MERCHANT_SELL { MerchantUserId = player.UserId, ProductId = wish, Count = 1 }.ToByteArray());
        });
        // Whoever has sold above has left a share.
        Retries(UIFormId.SocialTradeVisitorForm, "Receive", static () => Trade.LogList.Count(static guest => guest.SocialMerchantServeBonusStatus == 1));
        Follows(UIFormId.SocialTradeForm, static () => Trade.C_ACTIVITY_SOCIAL_MERCHANT_EXCHANGE_BUY(
            Trade.CurProductList.First(static goods => goods.Level <= Trade.Level && goods.Limit - goods.BuyCount > 1).Id, 1, static (_, _) => { }), "Exchange");
        Retries(UIFormId.SocialTradeLevelForm, "BtnLevelUp", static () => Trade.Level);
        Does(static () =>
        {
            var wish = Trade.SelfInfo!.ProductList.First(static wish => wish.HaveCount > 0);
            Trade.C_ACTIVITY_SOCIAL_MERCHANT_SELL(UserDataManager.Instance.GetUserId(), wish.ProductId, 1, () => Trade.Gain(wish.Price));
        });
        // Between two markets nothing is known of it.
        Keeps("the stall", static () => Trade.isInPreview || Trade.isOpen
            ? new[] { Trade.Level, Trade.SelfInfo!.SellCount, UserDataManager.Instance.GetCurrencyCumulativeValue(CurrencyType.YuanBao) }.Select(static (value, i) => (i, value)) : []);
    }
}
