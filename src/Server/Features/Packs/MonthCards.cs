/*
 * Sells cards that give a reward per day until EndAt, and lends them for trials until LentUntil. A
 * player's cards are kept in MonthCardsData under the card type, which is the row's SubscribeID,
 * while products are found by the row's ID. Extend runs when a purchase is delivered and moves
 * both ends, whereas Lend moves only the trial's end. Describe shows the client the later of the
 * two ends, but HasGift looks at EndAt alone, so a trial brings no gifts.
 */
using Pack;

namespace Vantry.Server;

/// <summary>Cards that bring daily rewards, and rights for as long as they are valid.</summary>
internal sealed class MonthCards : Feature
{
    public MonthCards()
    {
        OnQuery<C_GET_SUBSCRIBE_CARD_INFO, S_GET_SUBSCRIBE_CARD_INFO>(
            static (player, _) =>
                new S_GET_SUBSCRIBE_CARD_INFO { CardList = { World.Tables.DTSubscribePack.DataList.Select(row => Describe(player, row)) } }
        );
        OnCommand<C_GET_MONTH_CARD_DAILY_REWARD, S_GET_MONTH_CARD_DAILY_REWARD>(ClaimDailyReward);
        OnCommand<C_MONTH_CARD_READ_PAST, S_MONTH_CARD_READ_PAST>(MarkExpirationSeen);
        // A product without a row is not offered, since the comparison with true fails on null.
        // The last function replaces product.Count with FirstPrize as long as IsFirst holds.
        AddProducts(
            ProductType.SubscribePack,
            static (player, product) =>
                Conditions.IsOpen(player, GameFunctionType.MonthCard)
                && World
                    .Tables.DTSubscribePack.GetOrDefault(product.ID)
                    ?.UnlockCondition.TrueForAll(condition => Conditions.IsMet(player, condition)) == true,
            Extend,
            static (player, product) => IsFirst(player, product) ? World.Tables.DTSubscribePack[product.ID].FirstPrize : product.Count
        );
        // Cards that were bought while the clock was ahead are moved to the present time, and last as long as they should.
        Schedule(
            static player => FutureDated(player).Any() ? 1 : 0,
            static player =>
            {
                foreach (var card in FutureDated(player).ToArray())
                {
                    // Shifting both times by the same amount keeps the length. A card with
                    // BoughtAt 1000 and EndAt 1500, seen at 400, is 600 ahead and becomes 400 to
                    // 900. Its BoughtAt is then no longer in the future, so the schedule has
                    // nothing left to do for it.
                    int ahead = card.BoughtAt - World.Now;
                    card.EndAt -= ahead;
                    card.BoughtAt -= ahead;
                    // A LentUntil of 0 means that there is no trial, so the shift must not take it
                    // below 0.
                    card.LentUntil = Math.Max(0, card.LentUntil - ahead);
                }
            }
        );
    }

    private static S_GET_MONTH_CARD_DAILY_REWARD ClaimDailyReward(Player player, C_GET_MONTH_CARD_DAILY_REWARD request)
    {
        // For a type the player never had, Find returns a blank card that HasGift turns down, so
        // TakenOn is only written to a stored card.
        var card = Find(player, request.Type);
        Refused.Unless(HasGift(player, card), Refusal.NotNow, $"Card {request.Type} isn't valid, or today's reward was claimed.");
        card.TakenOn = player.Today;
        var reply = new S_GET_MONTH_CARD_DAILY_REWARD { Type = request.Type, Resource = new RESOURCE() };
        World.Tables.DTSubscribe[request.Type].DailyReward.ForEach(gift => player.Give(gift, 1, reply.Resource));
        return reply;
    }

    private static S_MONTH_CARD_READ_PAST MarkExpirationSeen(Player player, C_MONTH_CARD_READ_PAST request)
    {
        Refused.Unless(
            player.Get<MonthCardsData>().Cards.TryGetValue(request.Type, out var card),
            Refusal.Mismatch,
            $"The player never had card {request.Type}."
        );
        card!.IsRead = true;
        return new S_MONTH_CARD_READ_PAST { Type = request.Type };
    }

    /// <summary>Lends a card for a trial: the player gets its rights, but no daily rewards.</summary>
    public static void Lend(Player player, int type, int until)
    {
        var card = GetOrAddCard(player, type);

        // If the player never bought the card, its end isn't announced.
        card.IsRead |= card.EndAt == 0;
        // A shorter trial can't cut off a longer one that is still running.
        card.LentUntil = Math.Max(card.LentUntil, until);
    }

    private static IEnumerable<MonthCardData> FutureDated(Player player) =>
        player.Get<MonthCardsData>().Cards.Values.Where(static card => card.BoughtAt > World.Now);

    /// <summary>
    /// The blank card for an unknown type isn't stored, so looking at cards leaves the player's
    /// data unchanged. Code that wants to keep its changes has to use GetOrAddCard.
    /// </summary>
    private static MonthCardData Find(Player player, int type) =>
        player.Get<MonthCardsData>().Cards.TryGetValue(type, out var card) ? card : new MonthCardData();

    private static MonthCardData GetOrAddCard(Player player, int type)
    {
        var card = Find(player, type);
        player.Get<MonthCardsData>().Cards[type] = card;
        return card;
    }

    private static bool HasGift(Player player, MonthCardData card) => card.EndAt > World.Now && player.IsDayOver(card.TakenOn);

    /// <summary>
    /// Orders that are still to be delivered count as purchases, so the first-time amount isn't
    /// granted again while one is waiting.
    /// </summary>
    private static bool IsFirst(Player player, DRProduct product) =>
        World.Tables.DTSubscribePack.GetOrDefault(product.ID) is { FirstPrize: > 0 }
        && Purchases.CountOf(player, product) + Orders.UndeliveredCount(player, product.ID) == 0;

    private static SUBSCRIBE_CARD Describe(Player player, DRSubscribePack row)
    {
        var card = Find(player, row.SubscribeID);
        var product = World.Tables.DTProduct[row.ID];
        int end = Math.Max(card.EndAt, card.LentUntil);
        return new SUBSCRIBE_CARD
        {
            Type = row.SubscribeID,
            EndAt = end,
            IsCanGetDailyReward = HasGift(player, card),
            Price = Purchases.PriceOf(player, product),
            IsFirst = IsFirst(player, product),
            IsValid = end > World.Now,
            ProductId = row.ID,
            IsReadPast = card.IsRead,
        };
    }

    /// <summary>
    /// Adds the bought days after the paid time that is left. On day 10, with EndAt on day 15,
    /// LentUntil on day 18 and a SubscribeTime of 30, start is day 15 and lent is 3 days. The card
    /// then ends on day 45, and the trial and the rights on day 48.
    /// </summary>
    private static void Extend(Player player, DRProduct product, RESOURCE resource)
    {
        var row = World.Tables.DTSubscribePack[product.ID];
        var card = GetOrAddCard(player, row.SubscribeID);
        int start = Math.Max(World.Now, card.EndAt);
        int lent = Math.Max(0, card.LentUntil - start);
        card.EndAt = start + row.SubscribeTime * World.Day;
        card.BoughtAt = World.Now;
        // The card has a new end, which counts as unseen until the client sends
        // C_MONTH_CARD_READ_PAST.
        card.IsRead = false;
        // What is left of a trial follows after the card.
        card.LentUntil = lent > 0 ? card.EndAt + lent : 0;
        Rights.Grant(player, World.Tables.DTSubscribe[row.SubscribeID].SubscribeRights, card.EndAt + lent);
        // Describe reads the card, so the push has to come after all the changes above.
        player.Pushes.Add(new S_PUSH_PACK_SUBSCRIBE_CARD_INFO { CardData = Describe(player, row) });
    }
}
