/*
 * Turns the money a player spends in a day into draws from weighted drums. A daily schedule notes
 * the sum of orders so far in PaidBefore, and the growth since then, divided by a drum's price,
 * gives its draws. Draw uses them up and counts the draws since the last grand prize, which
 * becomes certain at the drum's Sure. Settle carries that count over to the next run through
 * GrandPrizesData, while the rest of the data belongs to one run.
 */
using Activity;

namespace Vantry.Server;

/// <summary>Lottery drums that are paid with the money spent today. Each has a prize that is certain after a number of draws.</summary>
internal sealed class RechargeDrums : Event<RechargeDrumsData>
{
    public RechargeDrums()
        : base(GameFunctionType.CumulativeRecharge)
    {
        OnQuery<C_ACTIVITY_RECHARGE_LOTTERY_INFO, S_ACTIVITY_RECHARGE_LOTTERY_INFO>((player, _) => Describe(player));
        OnCommand<C_ACTIVITY_RECHARGE_LOTTERY_LOTTERY, S_ACTIVITY_RECHARGE_LOTTERY_LOTTERY>(Draw);
        // Each day begins before its first purchase, so that this purchase counts.
        Schedule(
            player =>
            {
                // While the noted day lasts, the next one is waited for. Without data, or once
                // that day is over, the work is due at once, but only if the event is on.
                if (player.PeriodOf<RechargeDrumsData>() != null)
                {
                    int day = player.Get<RechargeDrumsData>().Day;
                    if (!player.IsDayOver(day))
                    {
                        return player.NextDailyTime(day);
                    }
                }

                return IsOn(player) ? 1 : 0;
            },
            player =>
            {
                // Asked again, because the event may have ended since the due time was worked out,
                // and RequireData would then refuse.
                if (IsOn(player))
                {
                    var data = RequireData(player);
                    data.Day = player.Today;
                    // From here on only later orders count as paid today. The loop below clears
                    // the draws used today but leaves SinceGrand, which runs on across days.
                    data.PaidBefore = player.Get<OrdersData>().Sum;
                    data.Drums.Values.ToList().ForEach(static drum => drum.Today = 0);
                }
            }
        );
        OnDeed(
            (player, deed) =>
            {
                if (
                    deed.Kind == Condition.Buy
                    && World.Tables.DTProduct.GetOrDefault(deed.ConfigId) is { } product
                    && Purchases.IsForMoney(product)
                    && IsOn(player)
                )
                {
                    // The purchase may have opened new draws, so the client is sent the new state
                    // without asking.
                    player.Pushes.Add(Describe(player));
                }
            }
        );
    }

    // The draws since the last grand prize are kept until the drums come again, because players have paid for them.
    protected override void Settle(Player player, RechargeDrumsData data)
    {
        foreach (var (drum, drawn) in data.Drums)
        {
            // The count replaces the older one and isn't added to it, because Draw has already
            // started from EarlierDraws. Drums that weren't used in this run keep their earlier
            // count.
            player.Get<GrandPrizesData>().Since[drum] = drawn.SinceGrand;
        }
    }

    private IEnumerable<Drum> Drums => World.Rows<Drum>().Where(drum => Run!.RowIds.Contains(drum.ID));

    // The draws since the last grand prize, at the end of the last run.
    private static int EarlierDraws(Player player, Drum drum) => player.Get<GrandPrizesData>().Since.GetValueOrDefault(drum.ID);

    /// <summary>
    /// With a sum of 130 now and 100 at the start of the day, 30 was paid today.
    /// </summary>
    private static int PaidToday(Player player, RechargeDrumsData data) => player.Get<OrdersData>().Sum - data.PaidBefore;

    /// <summary>
    /// Each drum is measured against the whole sum of the day, so money used for one still counts
    /// for the others. With 30 paid, a price of 6 and at most 3 draws, the lesser of 3 and 5 is 3;
    /// after one draw 2 are left.
    /// </summary>
    private static int LeftOf(Player player, RechargeDrumsData data, Drum drum) =>
        Math.Min(drum.Draws, PaidToday(player, data) / drum.Price) - (data.Drums.GetValueOrDefault(drum.ID)?.Today ?? 0);

    private S_ACTIVITY_RECHARGE_LOTTERY_INFO Describe(Player player)
    {
        var info = new S_ACTIVITY_RECHARGE_LOTTERY_INFO { StartAt = RunFor(player)?.Start ?? 0, EndAt = RunFor(player)?.End ?? 0 };
        // Before the start the reply has only the times, since RequireData would refuse.
        if (IsOn(player))
        {
            var data = RequireData(player);
            info.TodayRechargeTotal = PaidToday(player, data);
            // GrandPrizeCount says within how many draws the grand prize is certain, the last of
            // them included. A drum not yet used in this run takes its count from the earlier one.
            // RewardId is the place in Prizes from 1 on, and Draw must number them alike.
            info.LotteryInfo.AddRange(
                Drums.Select(
                    (drum, i) =>
                        new RECHARGE_LOTTERY_INFO
                        {
                            GearId = drum.ID,
                            Sort = i,
                            SingleDrawPrice = drum.Price,
                            DrawCount = drum.Draws,
                            UsageCount = data.Drums.GetValueOrDefault(drum.ID)?.Today ?? 0,
                            RemainingAttempts = LeftOf(player, data, drum),
                            FloorsCount = drum.Sure,
                            GrandPrizeId = drum.Grand,
                            GrandPrizeCount = drum.Sure - (data.Drums.GetValueOrDefault(drum.ID)?.SinceGrand ?? EarlierDraws(player, drum)),
                            WeightGroup = string.Join('|', drum.Groups.Select(static group => $"{group.ID},{group.Weight}")),
                            RewardData =
                            {
                                drum.Prizes.Select(
                                    static (prize, i) =>
                                        new RECHARGE_LOTTERY_REWARD_INFO
                                        {
                                            RewardId = i + 1,
                                            WeightGroupId = prize.Group,
                                            ItemId = prize.ConfigID,
                                            ItemCount = prize.Count,
                                            ItemWeight = prize.Weight,
                                        }
                                ),
                            },
                        }
                )
            );
        }

        return info;
    }

    private S_ACTIVITY_RECHARGE_LOTTERY_LOTTERY Draw(Player player, C_ACTIVITY_RECHARGE_LOTTERY_LOTTERY request)
    {
        var data = RequireData(player);
        var drum = Drums.FirstOrDefault(drum => drum.ID == request.GearId);
        Refused.Unless(drum != null && LeftOf(player, data, drum) > 0, Refusal.NotNow, $"Drum {request.GearId} has no draws left today.");
        // The first draw of the run makes the drum's record and takes over the draws from the last
        // run, so the way to the certain prize goes on.
        if (!data.Drums.TryGetValue(drum!.ID, out var drawn))
        {
            drawn = new DrumData { SinceGrand = EarlierDraws(player, drum) };
            data.Drums.Add(drum.ID, drawn);
        }

        // With a Sure of 10 and 9 draws since the last grand prize, 9 + 1 reaches 10 and this draw
        // is certain. The grand prize has to be among the drum's Prizes for this. An ordinary draw
        // may also hit it, and then the count starts again from 0.
        var prize = drawn.SinceGrand + 1 >= drum.Sure ? drum.Prizes.Find(prize => prize.ConfigID == drum.Grand)! : DrawPrize(drum);
        drawn.Today++;
        drawn.SinceGrand = prize.ConfigID == drum.Grand ? 0 : drawn.SinceGrand + 1;
        var reply = new S_ACTIVITY_RECHARGE_LOTTERY_LOTTERY
        {
            GearId = drum.ID,
            RemainingAttempts = LeftOf(player, data, drum),
            UsageCount = drawn.Today,
            GrandPrizeCount = drum.Sure - drawn.SinceGrand,
            RewardId = drum.Prizes.IndexOf(prize) + 1,
            Resource = new RESOURCE(),
        };
        player.Give(prize.ConfigID, prize.Count, reply.Resource);
        return reply;
    }

    /// <summary>
    /// Picks a group first and then a prize within it, so a prize's weight is compared only with
    /// those of its own group. Each group needs at least one prize.
    /// </summary>
    private static DrumPrize DrawPrize(Drum drum)
    {
        int group = drum.Groups[Chance.PickIndex(drum.Groups, static group => group.Weight)].ID;
        var prizes = drum.Prizes.FindAll(prize => prize.Group == group);
        return prizes[Chance.PickIndex(prizes, static prize => prize.Weight)];
    }
}
