/*
 * Lets players hand in goods for the orders on a bingo card and rewards full rows, columns and
 * cards. GetCards shows the current card, and HandIn takes orders for it. BingoCardsData keeps the
 * number of full cards and the orders done on the current one, so the current card is FullCards +
 * 1. When a card is full, its orders are cleared and the next card begins.
 */
using Activity;

namespace Vantry.Server;

/// <summary>Cards of orders, played one after another. Full rows, full columns and full cards bring rewards.</summary>
internal sealed class BingoCards : Event<BingoCardsData>
{
    public BingoCards()
        : base(GameFunctionType.BingoOrder)
    {
        OnQuery<C_ACTIVITY_BINGO_INFO, S_ACTIVITY_BINGO_INFO>(GetCards);
        OnCommand<C_ACTIVITY_ORDER_SUBMIT, S_ACTIVITY_ORDER_SUBMIT>(HandIn);
    }

    /// <summary>
    /// Without a run the times and the id are 0. The card is only filled in while the event is on,
    /// since RequireData refuses otherwise.
    /// </summary>
    private S_ACTIVITY_BINGO_INFO GetCards(Player player, C_ACTIVITY_BINGO_INFO _)
    {
        var info = new S_ACTIVITY_BINGO_INFO
        {
            StartAt = RunFor(player)?.Start ?? 0,
            EndAt = RunFor(player)?.End ?? 0,
            BingoId = RunFor(player)?.RowId ?? 0,
        };
        if (IsOn(player))
        {
            info.LayerCount = RequireData(player).FullCards + 1;
            info.BingoOrderIds.AddRange(RequireData(player).Orders);
        }

        return info;
    }

    private S_ACTIVITY_ORDER_SUBMIT HandIn(Player player, C_ACTIVITY_ORDER_SUBMIT request)
    {
        var data = RequireData(player);
        var cards = World.Tables.DTBingoList[Run!.RowId];
        int layer = data.FullCards + 1;
        // Only orders of the current card that are requested and not yet done remain. Beyond the
        // last card no row fits, so nothing can be handed in.
        DRBingoOrder[] orders =
        [
            .. World.Tables.DTBingoOrder.DataList.Where(row =>
                row.BingoID == cards.ID
                && row.Layer == layer
                && request.BingoOrderIds.Contains(row.OrderID)
                && !data.Orders.Contains(row.OrderID)
            ),
        ];
        // The equal count refuses the whole request if one id is unknown, done or on another card.
        // It also catches duplicates: ids 3 and 3 find one row but count as two. An empty request
        // fails the first part.
        Refused.Unless(
            orders.Length > 0 && orders.Length == request.BingoOrderIds.Count,
            Refusal.Mismatch,
            $"{orders.Length} of the {request.BingoOrderIds.Count} orders are open on card {layer}."
        );
        var reply = new S_ACTIVITY_ORDER_SUBMIT
        {
            LayerCount = layer,
            Resource = new RESOURCE(),
            ExpendResource = new RESOURCE(),
        };
        // The state before this request, needed to tell lines that have just become full from
        // those rewarded earlier.
        int[] before = [.. data.Orders];
        foreach (var order in orders)
        {
            Bag.Pay(player, order.ItemID, order.ItemCount, reply.ExpendResource);
            data.Orders.Add(order.OrderID);
            reply.BingoOrderIds.Add(order.OrderID);
        }

        // Lines must be rewarded before a full card clears the orders below. An order that
        // completes both a row and a column brings both rewards.
        RewardFullLines(BingoRules.RowCount, BingoRules.IsRowFull, cards.HorizontalReward);
        RewardFullLines(BingoRules.ColumnCount, BingoRules.IsColumnFull, cards.VerticalReward);
        // The card's own reward comes on top of its lines, and special rewards are added if their
        // number is that of this card.
        if (data.Orders.Count == BingoRules.OrderCount)
        {
            player.Give(cards.LayerReward, 1, reply.Resource);
            foreach (var special in cards.SpecialRewards.Where(special => special.Num == layer))
            {
                player.Give(special.ID, 1, reply.Resource);
            }

            data.FullCards++;
            data.Orders.Clear();
        }

        return reply;

        // Gives the reward once for each line, counted from 1, that is full now and wasn't in the
        // earlier state. With row 1 full before and rows 1 and 2 full now, only row 2 is rewarded.
        void RewardFullLines(int lineCount, Func<int, ICollection<int>, bool> isFull, int reward)
        {
            for (int line = 1; line <= lineCount; line++)
            {
                if (isFull(line, data.Orders) && !isFull(line, before))
                {
                    player.Give(reward, 1, reply.Resource);
                }
            }
        }
    }
}
