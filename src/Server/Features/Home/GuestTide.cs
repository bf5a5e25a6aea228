/*
 * Runs the rush of guests, whose state is a list of the day's tides and the end, served orders and
 * copper of the current game. Asking for the info is what triggers a tide, once the restaurant has
 * served enough guests that day. Start then opens a game, Serve takes goods and adds up copper
 * without paying it, and End pays the sum with its gifts. EndAt leads through these steps: it is 0
 * when no game is open, and stays set after the time is up until End has paid.
 */
using HomeBuild;

namespace Vantry.Server;

/// <summary>When enough guests were served on a day, a rush of guests begins: a short game that pays at its end.</summary>
internal sealed class GuestTide : Feature
{
    private const int c_GamesPerTide = 2;

    public GuestTide()
    {
        OnCommand<C_HOME_GUEST_TIDE_INFO, S_HOME_GUEST_TIDE_INFO>(GetTideInfo, GameFunctionType.GuestTide);
        OnCommand<C_HOME_GUEST_TIDE_START, S_HOME_GUEST_TIDE_START>(Start);
        OnCommand<C_HOME_GUEST_TIDE_ORDER_SUBMIT, S_HOME_GUEST_TIDE_ORDER_SUBMIT>(Serve);
        OnCommand<C_HOME_GUEST_TIDE_END, S_HOME_GUEST_TIDE_END>(End);
    }

    private static S_HOME_GUEST_TIDE_INFO GetTideInfo(Player player, C_HOME_GUEST_TIDE_INFO request)
    {
        var data = Of(player);
        var constants = World.Tables.DTGlobalConstant.Data;
        int today = Restaurant.Of(player).ServedToday;
        // The number of tides so far is also the index of the next threshold. With thresholds of
        // 10 and 30 and one tide behind, the second begins at 30 guests. No tide begins while a
        // game is open, the last one can still be started for free, or there is nothing to order.
        int reached = data.Gears.Count;
        if (
            data.EndAt == 0
            && !CanStartGame(data)
            && reached < constants.GuestTideCondition.Count
            && today >= constants.GuestTideCondition[reached]
            && OrdersOf(player).Any()
        )
        {
            data.TriggeredAt = World.Now;
            data.Gears.Add(
                new GUEST_TIDE_GAME_LIST { GearOrderId = reached + 1, GearTriggerEndAt = World.Now + constants.GuestTideKeepTime }
            );
        }

        // The tides are cloned, because the times set to 0 below are meant for the client only.
        // CanStartGame still needs the stored ones.
        var info = new S_HOME_GUEST_TIDE_INFO
        {
            GuestTideGameList = { data.Gears.Select(static gear => gear.Clone()) },
            OrderCount = data.Served,
            RewardCount = data.Copper,
            GameEndAt = data.EndAt,
            GuestTideCount = today,
            TriggerAt = data.TriggeredAt,
            OrderIds = { OrdersOf(player) },
        };
        // With a time in the past the client would ask again and again.
        foreach (var gear in info.GuestTideGameList.Where(static gear => gear.GearTriggerEndAt <= World.Now))
        {
            gear.GearTriggerEndAt = 0;
        }

        return info;
    }

    // The first game of each tide is free, a second one costs diamonds.
    private static S_HOME_GUEST_TIDE_START Start(Player player, C_HOME_GUEST_TIDE_START request)
    {
        var data = Of(player);
        var constants = World.Tables.DTGlobalConstant.Data;
        // Only the latest tide can be played. Its free game must begin before the trigger time
        // ends, but the second has no such limit: a count of exactly 1 is enough, as long as the
        // tide is still listed.
        Refused.Unless(
            data.EndAt == 0
                && data.Gears.LastOrDefault() is { } gear
                && gear.GearOrderId == request.GearOrderId
                && (CanStartGame(data, World.ClockTolerance) || gear.GuestTideCount is > 0 and < c_GamesPerTide),
            Refusal.NotNow,
            $"Tide {request.GearOrderId} isn't the current one, or has no games left."
        );
        // The pattern sets gear only where the condition holds, which can't be relied on after the
        // call, so the tide is read again.
        gear = data.Gears[^1];
        var reply = new S_HOME_GUEST_TIDE_START { Resource = new RESOURCE(), TriggerAt = data.TriggeredAt };
        // The count is still that of the games before this one, so it must be checked before it
        // grows.
        if (gear.GuestTideCount > 0)
        {
            player.Pay(CurrencyType.Diamond, constants.GuestTideAgainCost, reply.Resource);
        }

        gear.GuestTideCount++;
        data.EndAt = World.Now + constants.GuestTideLimitTime;
        data.Served = 0;
        data.Copper = 0;
        reply.CurrentGearGameCount = gear.GuestTideCount;
        reply.GameEndAt = data.EndAt;
        return reply;
    }

    private static S_HOME_GUEST_TIDE_ORDER_SUBMIT Serve(Player player, C_HOME_GUEST_TIDE_ORDER_SUBMIT request)
    {
        var data = Of(player);
        // An EndAt of 0 lies in the past, so this also refuses orders when no game was started.
        Refused.Unless(data.EndAt + World.ClockTolerance > World.Now, Refusal.NotNow, "The time of the game is over.");
        Refused.Unless(
            OrdersOf(player).Contains(request.OrderId) && World.Tables.DTOrderDef[request.OrderId].CountRange.Contains(request.Quantity),
            Refusal.Mismatch,
            $"There is no order {request.OrderId} for {request.Quantity}."
        );
        var reply = new S_HOME_GUEST_TIDE_ORDER_SUBMIT { Resource = new RESOURCE(), TriggerAt = data.TriggeredAt };
        var restaurant = House.Find(player, BuildType.Restaurant)!.Value;
        int item = World.Tables.DTOrderDef[request.OrderId].ItemID;
        player.Pay(item, request.Quantity, reply.Resource);
        // The copper is only added up here. The player gets it in End, where the multiplier is
        // applied to the whole sum.
        data.Copper += Restaurant.PriceOf(restaurant, World.Tables.DTHomeItemDef[item].WareHousePrice * request.Quantity);
        data.Served++;
        reply.OrderCount = data.Served;
        reply.RewardCount = data.Copper;
        // Only the main tasks count these guests as orders of the restaurant, because thirty of them come in minutes.
        Tasks.CountDeed(player, new Deed(Condition.Order, restaurant.Row.BuildID, 1, null), TaskOwner.MainTask);
        return reply;
    }

    private static S_HOME_GUEST_TIDE_END End(Player player, C_HOME_GUEST_TIDE_END request)
    {
        var data = Of(player);
        // The client's clock may run ahead, so the end is accepted a little early, by the same
        // tolerance that lets Serve run a little late.
        Refused.Unless(
            data.EndAt > 0 && data.EndAt <= World.Now + World.ClockTolerance,
            Refusal.NotNow,
            "No game was played, or it isn't over yet."
        );
        var reply = new S_HOME_GUEST_TIDE_END { Resource = new RESOURCE(), TriggerAt = data.TriggeredAt };
        var (multiplier, gifts) = HomeRules.TideRewards(World.Tables, data.Served);
        if (data.Copper > 0)
        {
            // Fractions are rounded up for the player: 101 copper with a multiplier of 1.5 gives
            // 152.
            player.Give((int)CurrencyType.CopperCoin, (int)MathF.Ceiling(data.Copper * multiplier), reply.Resource);
        }

        foreach (int gift in gifts)
        {
            player.Give(gift, 1, reply.Resource);
        }

        // With EndAt at 0 a repeated request gets no second reward, and the next game or tide may
        // begin.
        data.EndAt = 0;
        data.Served = 0;
        data.Copper = 0;
        return reply;
    }

    private static bool CanStartGame(GuestTideData data, int toleranceSeconds = 0) =>
        data.Gears.LastOrDefault() is { GuestTideCount: 0 } gear && gear.GearTriggerEndAt + toleranceSeconds > World.Now;

    private static IEnumerable<int> OrdersOf(Player player) =>
        OrderGenerator.AvailableOrders(player, BuildType.GuestTide).Select(static row => row.ID);

    // The tides of a day are removed on the next one, except while a game or its reward still waits.
    private static GuestTideData Of(Player player)
    {
        var data = player.Get<GuestTideData>();
        // No game lasts longer than the limit from now, even if the stored end is later. An EndAt
        // of 0 stays 0.
        data.EndAt = Math.Min(data.EndAt, World.Now + World.Tables.DTGlobalConstant.Data.GuestTideLimitTime);
        if (player.IsDayOver(data.Day) && data.EndAt == 0 && !CanStartGame(data))
        {
            data.Day = player.Today;
            data.Gears.Clear();
        }

        return data;
    }
}
