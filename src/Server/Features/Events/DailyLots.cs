/*
 * Lets players draw one weighted lot a day, catch up on missed days for diamonds and claim gifts
 * for the number of lots drawn. DailyLotsData holds the days drawn, the gifts taken and the row of
 * the run. DrawLot adds days, IsReady compares their number with a gift's goal, and ClaimDaysGift
 * and Settle give out what is ready. Days are kept as World's day numbers and turned into dates
 * only for the client.
 */
using Activity;

namespace Vantry.Server;

/// <summary>A lot for each day of four weeks. Missed lots can be drawn later for diamonds.</summary>
internal sealed class DailyLots : Event<DailyLotsData>
{
    public DailyLots()
        : base(GameFunctionType.DailyLottery)
    {
        // RunFor may also give a run that isn't on, for which RequireData would refuse, so the
        // query only peeks at the data.
        OnQuery<C_ACTIVITY_ROUTINE_SIGN_INFO, S_ACTIVITY_ROUTINE_SIGN_INFO>(
            (player, _) => RunFor(player) is { } run ? Describe(run, PeekData(player)) : new S_ACTIVITY_ROUTINE_SIGN_INFO()
        );
        OnCommand<C_ACTIVITY_ROUTINE_SIGN_DRAW_LOTS, S_ACTIVITY_ROUTINE_SIGN_DRAW_LOTS>(DrawLot);
        OnCommand<C_ACTIVITY_ROUTINE_SIGN_CUMULATIVE_REWARD, S_ACTIVITY_ROUTINE_SIGN_CUMULATIVE_REWARD>(ClaimDaysGift);
    }

    private S_ACTIVITY_ROUTINE_SIGN_DRAW_LOTS DrawLot(Player player, C_ACTIVITY_ROUTINE_SIGN_DRAW_LOTS request)
    {
        var data = RequireData(player);
        var resource = new RESOURCE();
        int day = player.Today;
        if (request.Type == DailyLotKind.Missed)
        {
            // The range covers the start up to yesterday, and the earliest day not drawn is taken.
            // With a start on day 100, today 104 and 100 and 102 drawn, this is 101. If nothing is
            // left, FirstOrDefault gives 0, which is refused before anything is paid.
            day = Enumerable.Range(World.DayOf(Run!.Start), World.Today - World.DayOf(Run.Start)).Except(data.Drawn).FirstOrDefault();
            Refused.Unless(day > 0, Refusal.NotNow, "No day was missed.");
            player.Pay(CurrencyType.Diamond, World.Tables.DTGlobalConstant.Data.ReSignInPrize, resource);
        }

        // The type must be one of the two, and the day not yet drawn. A missed day has passed both
        // by now, so diamonds are never paid for a draw that is refused here.
        Refused.Unless(
            request.Type is DailyLotKind.Today or DailyLotKind.Missed && !data.Drawn.Contains(day),
            Refusal.NotNow,
            $"The lot of this day was drawn, or there is no type {request.Type}."
        );
        data.Drawn.Add(day);
        // Settle needs the row to find the gifts and can't rely on Run for it.
        data.Row = Run!.RowId;
        var lots = RowOf(Run!.RowId).Lots;
        // A lot's chance is its weight among all lots of the row; lots aren't used up by drawing.
        var lot = lots[Chance.PickIndex(lots, static lot => lot.Weight)];
        player.Give(lot.Thing, lot.Count, resource);
        // The draw counts for conditions on this very lot as well as for those on its group.
        player.ReportDeed(Condition.DailyLottery, lot.ID);
        player.ReportDeed(Condition.DailyLotteryGroup, World.Tables.DTDailyLottery[lot.ID].GroupID);
        return new S_ACTIVITY_ROUTINE_SIGN_DRAW_LOTS
        {
            LotteryId = lot.ID,
            SignDate = ToClientDate(day),
            Resource = resource,
        };
    }

    /// <summary>
    /// Gifts are found by the number of lots they need, which is also how taken ones are
    /// remembered. Lots drawn later for missed days count as well.
    /// </summary>
    private S_ACTIVITY_ROUTINE_SIGN_CUMULATIVE_REWARD ClaimDaysGift(Player player, C_ACTIVITY_ROUTINE_SIGN_CUMULATIVE_REWARD request)
    {
        var data = RequireData(player);
        var gift = RowOf(Run!.RowId).Days.Find(gift => gift.Lots == request.DayNum);
        Refused.Unless(
            gift != null && IsReady(data, gift),
            Refusal.NotNow,
            $"The reward for {request.DayNum} lots isn't reached, or was claimed."
        );
        data.Taken.Add(gift.Lots);
        var resource = new RESOURCE();
        player.Give(gift.Thing, gift.Count, resource);
        return new S_ACTIVITY_ROUTINE_SIGN_CUMULATIVE_REWARD { DayNum = gift.Lots, Resource = resource };
    }

    /// <summary>
    /// Mails the gifts that were reached but not claimed. Without a draw Row was never set by
    /// DrawLot, and RowOf would find no row to go by, so the list is empty then.
    /// </summary>
    protected override void Settle(Player player, DailyLotsData data) =>
        Mail.SendUnclaimed(
            player,
            LetterId.LotsOver,
            data.Drawn.Count == 0
                ? []
                : RowOf(data.Row).Days.Where(gift => IsReady(data, gift)).Select(static gift => new Goods(gift.Thing, gift.Count))
        );

    /// <summary>
    /// A gift is checked for being taken first, then for being ready; otherwise its status is 0,
    /// for not reached.
    /// </summary>
    private static S_ACTIVITY_ROUTINE_SIGN_INFO Describe(Run run, DailyLotsData data) =>
        new()
        {
            RoutineSignInfo = new ROUTINE_SIGN_INFO { StartAt = run.Start, EndAt = run.End },
            SignList = { data.Drawn.Select(static day => (uint)ToClientDate(day)) },
            RoutineSignCumulativeList =
            {
                RowOf(run.RowId)
                    .Days.Select(gift => new ROUTINE_SIGN_CUMULATIVE_LIST
                    {
                        DayNum = gift.Lots,
                        RewardItemId = gift.Thing,
                        RewardItemQuantity = gift.Count,
                        Status =
                            data.Taken.Contains(gift.Lots) ? DaysGiftState.Taken
                            : IsReady(data, gift) ? DaysGiftState.Ready
                            : 0,
                    }),
            },
            RoutineSignData =
            {
                RowOf(run.RowId)
                    .Lots.Select(static lot => new ROUTINE_SIGN_LIST
                    {
                        RewardId = lot.ID,
                        RewardItemId = lot.Thing,
                        RewardItemQuantity = lot.Count,
                        RewardWeight = lot.Weight,
                        IsShow = lot.IsShown,
                    }),
            },
        };

    /// <summary>
    /// First throws if no row has the id, so callers must pass the row of a run.
    /// </summary>
    private static DailyLotsRow RowOf(int id) => World.Rows<DailyLotsRow>().First(row => row.ID == id);

    /// <summary>
    /// Reaching more than the goal is fine: with 9 lots drawn, gifts for 5 and 7 are both ready
    /// until they are taken.
    /// </summary>
    private static bool IsReady(DailyLotsData data, LotGift gift) => data.Drawn.Count >= gift.Lots && !data.Taken.Contains(gift.Lots);

    // The date in the client's format, as in 20240131.
    private static int ToClientDate(int day)
    {
        var date = World.DateOf(day);
        // Month and day get two digits each: 2024 * 10000 + 1 * 100 + 31 = 20240131.
        return date.Year * 10000 + date.Month * 100 + date.Day;
    }
}
