/*
 * Moves the clock into a market, stocks the player's stall, and registers checks on selling,
 * exchanging, levelling up and the share left by guests. Changes on the server are made directly
 * on Player data or, for a neighbour, through the server's request handler. The player's own
 * actions go through SocialTradeMgr. Outside the preview and the open market, the stall check
 * returns an empty result.
 */
using Google.Protobuf;
using Vantry.Config;
using Vantry.Game;
using Vantry.Protocol;
using Vantry.Server;

namespace Vantry.Tests.Game;

/// <summary>The player's stall, as long as the market is there.</summary>
internal sealed class TradePromises : Promises
{
    private const int c_MarketSeconds = 36000;
    private const int c_SellingSeconds = 6000;
    private const int c_Friend = 900001;

    private static SocialTradeMgr Trade => SocialTradeMgr.Instance;
    private static Tables Tables => World.Tables;

    public TradePromises()
    {
        AddSetup(static player =>
        {
            // Goes to 6000 seconds into the next period of 36000. At 100000 the remainder is
            // 28000, so the skip is 8000 + 6000 and ends at 114000, which is 3 * 36000 + 6000. On
            // an exact multiple it skips a whole period and 6000 more, so the clock moves forward
            // in either case.
            WallClock.Skip(TimeSpan.FromSeconds(c_MarketSeconds - World.Now % c_MarketSeconds + c_SellingSeconds));
            player.Get<StallData>().Gained = 600;
            player[CurrencyType.YuanBao] = 900;
            // Hands over what the first level's row asks for, so that BtnLevelUp can be paid.
            foreach (var part in PurseRules.PriceOf(Tables, Tables.DTSocialLevel[1].ConsumedItem))
            {
                player.Give(part.ID, part.Num, new CommonMap.RESOURCE());
            }
        });
        // Gives the very item that the first wish names, so the stall has something to show as
        // owned.
        ExpectFormUpdate(
            UIFormId.SocialTradeForm,
            static (player, gains) => player.Give(Tables.DTSocialProduct[player.Get<MarketData>().Wishes[0]].ItemID, 1, gains)
        );
        ExpectFormUpdate(
            UIFormId.SocialTradeVisitorForm,
            static (player, _) =>
            {
                var friend = player.People[c_Friend];
                int wish = player.Get<MarketData>().Wishes[0];
                // A tie is kept on both sides, so both get the same Since.
                Friends.TieOf(player, c_Friend).Since = Friends.TieOf(friend, player.UserId).Since = 1;
                // The friend can't sell what they don't have, so the wished item goes into their
                // bag first, under an id of their own.
                friend
                    .Get<BagData>()
                    .Things.Add(
                        new PackedData
                        {
                            Item = new CommonMap.ITEM { ItemId = friend.NewId(), ConfigId = (uint)Tables.DTSocialProduct[wish].ItemID },
                        }
                    );
                // The friend is the one who asks, and the player is the merchant. The request is
                // turned into bytes because the handler takes it in that form.
                Vantry.Server.Feature.Answer(
                    friend,
                    ProtoDef.ACTIVITY_SOCIAL_MERCHANT_SELL,
                    new Activity.C_ACTIVITY_SOCIAL_MERCHANT_SELL
                    {
                        MerchantUserId = player.UserId,
                        ProductId = wish,
                        Count = 1,
                    }.ToByteArray()
                );
            }
        );
        // Whoever has sold above has left a share.
        ExpectRetryWorks(
            UIFormId.SocialTradeVisitorForm,
            "Receive",
            static () => Trade.LogList.Count(static guest => guest.SocialMerchantServeBonusStatus == 1)
        );
        // Picks goods within the stall's level with at least two purchases left. A limit of 3 with
        // 1 bought qualifies, with 2 bought it doesn't. First throws if nothing qualifies.
        ExpectFormUpdate(
            UIFormId.SocialTradeForm,
            static () =>
                Trade.C_ACTIVITY_SOCIAL_MERCHANT_EXCHANGE_BUY(
                    Trade.CurProductList.First(static goods => goods.Level <= Trade.Level && goods.Limit - goods.BuyCount > 1).Id,
                    1,
                    static (_, _) => { }
                ),
            "Exchange"
        );
        ExpectRetryWorks(UIFormId.SocialTradeLevelForm, "BtnLevelUp", static () => Trade.Level);
        AddPlayerAction(static () =>
        {
            // Needs a wish that the player can serve from their own things, otherwise First
            // throws.
            var wish = Trade.SelfInfo!.ProductList.First(static wish => wish.HaveCount > 0);
            // The merchant is the player, so this sells to their own stall. The callback adds the
            // seals for the wish's price.
            Trade.C_ACTIVITY_SOCIAL_MERCHANT_SELL(
                UserDataManager.Instance.GetUserId(),
                wish.ProductId,
                1,
                () => Trade.AddSeals(wish.Price)
            );
        });
        // Between two markets nothing is known of it.
        ExpectStateKept(
            "the stall",
            static () =>
                Trade.isInPreview || Trade.isOpen
                    ? new[]
                    {
                        Trade.Level,
                        Trade.SelfInfo!.SellCount,
                        UserDataManager.Instance.GetCurrencyCumulativeValue(CurrencyType.YuanBao),
                    }.Select(static (value, i) => (i, value))
                    : []
        );
    }
}
