/*
 * Counts a player's deeds during a calendar run and pays them out as points when the piggy bank is
 * opened. UpdatePiggyBank, called by the schedule, sets up a new piggy bank when a run is on and
 * settles the one before. The deed handler adds to Deeds, PointsOf turns them into points whenever
 * these are needed, and GiveSavings pays at delivery and moves on to the next pack. All of them
 * share PiggyBankData, where a Pack of 0 means that there is no piggy bank and Deeds belongs to
 * the current Pack alone.
 */
using Activity;

namespace Vantry.Server;

/// <summary>A piggy bank that saves diamonds for what the player does. It can be opened once it holds enough.</summary>
internal sealed class PiggyBanks : Feature
{
    private const int c_RetrySeconds = 60;

    public PiggyBanks()
    {
        OnDeed(
            static (player, deed) =>
            {
                var data = player.Get<PiggyBankData>();
                // Without a piggy bank the left side is null, which differs from any kind of deed,
                // so this test also covers a Pack of 0.
                if (RowOf(data)?.SaveCondition?.Condition != deed.Kind || !IsHere(player, data))
                {
                    return;
                }

                // Points are rounded down after 0.001 is added, which makes up for products that
                // fall just short of a whole number. With an ExchangeFactor of 0.1, nine deeds
                // give 0 points and the tenth gives 1, so only the tenth causes a push. At the
                // limit of FinalReward the pushes stop.
                int before = PointsOf(data);
                data.Deeds += deed.Count;
                int points = PointsOf(data);
                if (points != before)
                {
                    player.Pushes.Add(new S_ACTIVITY_PIGGY_BANK_POINTS_PUSH { ActivityId = Settings.Pack, NewPoints = points });
                }
            }
        );
        OnQuery<C_ACTIVITY_PIGGY_BANK_INFO, S_ACTIVITY_PIGGY_BANK_INFO>(
            static (player, _) => new S_ACTIVITY_PIGGY_BANK_INFO { PiggyBankActivityList = { Describe(player) } }
        );
        OnCommand<C_ACTIVITY_PIGGY_BANK_BUY_PRODUCT, S_ACTIVITY_PIGGY_BANK_BUY_PRODUCT>(OpenPiggyBank);
        AddProducts(
            ProductType.PiggyBankPack,
            static (player, product) =>
            {
                var data = player.Get<PiggyBankData>();
                // The product must be the very pack the player has now. An earlier or later pack
                // of the same run isn't offered.
                return data.Pack == product.ID && IsHere(player, data) && PointsOf(data) >= RowOf(data)!.BaseReward;
            },
            GiveSavings,
            since: static (player, _) => player.Get<PiggyBankData>().PackSince
        );
        Schedule(
            static player =>
            {
                // Times in the future were set while the clock was ahead.
                var data = player.Get<PiggyBankData>();
                // A result of 1 is a time long past, so the update is due at once. Math.Max makes
                // that happen for a new player too, whose NextLook is still 0.
                return Math.Max(data.PackSince, data.LookedAt) > World.Now ? 1 : Math.Max(1, data.NextLook);
            },
            UpdatePiggyBank
        );
    }

    private static S_ACTIVITY_PIGGY_BANK_BUY_PRODUCT OpenPiggyBank(Player player, C_ACTIVITY_PIGGY_BANK_BUY_PRODUCT request)
    {
        var product = Purchases.RequireOffered(player, request.ProductId);
        // Only piggy banks may be bought with this request, because it takes no price.
        Refused.Unless(product.Type == ProductType.PiggyBankPack, Refusal.Mismatch, $"Product {product.ID} isn't a piggy bank.");
        // Resource stays empty for a piggy bank that costs money, because nothing is delivered
        // during this request.
        var reply = new S_ACTIVITY_PIGGY_BANK_BUY_PRODUCT
        {
            ProductId = product.ID,
            ActivityId = request.ActivityId,
            Resource = new RESOURCE(),
        };
        // A piggy bank that costs money is delivered when it is paid.
        if (!Purchases.IsForMoney(product))
        {
            Purchases.Deliver(player, product, 1, reply.Resource);
        }

        return reply;
    }

    private static PiggyBankTime Settings => World.Rows<PiggyBankTime>()[0];

    private static Run? NextRun =>
        Calendar.Next(Settings.Weeks.Select(static week => (week, Settings.Day, Settings.Days, new List<int>())));

    private static DRPiggyBankPack? RowOf(PiggyBankData data) => World.Tables.DTPiggyBankPack.GetOrDefault(data.Pack);

    /// <summary>
    /// Says whether the run the player takes part in still goes on. It doesn't tell whether there
    /// is a piggy bank, since Pack may be 0 during a run.
    /// </summary>
    private static bool IsHere(Player player, PiggyBankData data) =>
        World.Now < data.End && Conditions.IsOpen(player, GameFunctionType.PiggyBank);

    // The points that were saved, up to the limit of the piggy bank.
    private static int PointsOf(PiggyBankData data) =>
        RowOf(data) is { } row ? (int)Math.Min(row.FinalReward, data.Deeds * (double)row.ExchangeFactor + 0.001) : 0;

    /// <summary>
    /// The order matters: an undelivered order blocks everything else, then the old piggy bank is
    /// settled, and only then may a new one overwrite its Pack and Deeds.
    /// </summary>
    private static void UpdatePiggyBank(Player player)
    {
        var data = player.Get<PiggyBankData>();
        data.LookedAt = World.Now;
        // A piggy bank that is paid but not delivered yet must not be replaced.
        if (Orders.UndeliveredCount(player, data.Pack) > 0)
        {
            data.NextLook = World.Now + c_RetrySeconds;
        }
        else if (NextRun is { } run)
        {
            // If the player could have opened the piggy bank and didn't in time, and it costs no money, its diamonds are sent by letter.
            if (
                World.Now >= data.End
                && RowOf(data) is { } row
                && PointsOf(data) >= row.BaseReward
                && !Purchases.IsForMoney(World.Tables.DTProduct[row.ID])
            )
            {
                // The letter must be sent before Pack is cleared, because PointsOf gives 0 without
                // a pack. Clearing it keeps a later update from sending the same savings again.
                Mail.Send(player, LetterId.PiggyBank, [new Goods(row.RewardCurrency, PointsOf(data))]);
                data.Pack = 0;
            }

            // Start is kept when the last piggy bank of a run has been opened, so the same run
            // doesn't begin a second time for the player.
            if (run.IsOn && !run.HasStart(data.Start) && !player.IsRunOver(run, data.Start))
            {
                data.Start = run.Start;
                data.End = run.End;
                data.LastFollowsUntil = run.Start + Settings.StopUpshift * World.Day;
                data.Pack = Settings.Pack;
                data.PackSince = World.Now;
                data.Deeds = 0;
            }

            data.PackSince = World.CapAtNow(data.PackSince);
            // The next change comes when the current run ends or, between runs, when the next one
            // starts.
            data.NextLook = run.IsOn ? run.End : run.Start;
        }
    }

    private static IEnumerable<PIGGY_BANK_ACTIVITY_LIST> Describe(Player player)
    {
        var data = player.Get<PiggyBankData>();
        // During the player's run the list shows the player's own piggy bank, or nothing once the
        // last one was opened. After it, the coming run is announced without points.
        if (World.Now < data.End)
        {
            return data.Pack == 0
                ? []
                :
                [
                    new PIGGY_BANK_ACTIVITY_LIST
                    {
                        // ActivityId remains the first pack of the run even after NextPack has
                        // taken over, just as in the push about points. GearPackId names the
                        // current pack.
                        ActivityId = Settings.Pack,
                        Points = PointsOf(data),
                        GearPackId = data.Pack,
                        StartAt = data.Start,
                        EndAt = data.End,
                        StopUpshiftAt = data.LastFollowsUntil,
                    },
                ];
        }

        return NextRun is not { } next
            ? []
            :
            [
                new PIGGY_BANK_ACTIVITY_LIST
                {
                    ActivityId = Settings.Pack,
                    GearPackId = Settings.Pack,
                    StartAt = next.Start,
                    EndAt = next.End,
                    StopUpshiftAt = next.Start + Settings.StopUpshift * World.Day,
                },
            ];
    }

    private static void GiveSavings(Player player, DRProduct product, RESOURCE resource)
    {
        var data = player.Get<PiggyBankData>();
        var row = World.Tables.DTPiggyBankPack[product.ID];
        // It may be delivered so late that the player already has another.
        bool isCurrent = data.Pack == row.ID;
        // At least BaseReward is paid. With a BaseReward of 100 and 250 points, the player gets
        // 250 if the piggy bank is still the current one, and 100 if another has taken its place.
        // The points must be read before Deeds is reset below.
        player.Give(row.RewardCurrency, isCurrent ? Math.Max(row.BaseReward, PointsOf(data)) : row.BaseReward, resource);
        if (isCurrent)
        {
            // From LastFollowsUntil on, an opened piggy bank has no successor, and a Pack of 0
            // stops the counting for the rest of the run.
            data.Pack = World.Now < data.LastFollowsUntil ? row.NextPack : 0;
            data.PackSince = World.Now;
            data.Deeds = 0;
        }
    }
}
