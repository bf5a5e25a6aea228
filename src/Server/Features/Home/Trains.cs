/*
 * Runs the trains from loading to unpacking, with one order per track, kept in TrainsData.Orders
 * under the track number. GetOrAddOrder draws an order, LoadCarriage or LetNeighbourHelp fills its
 * carriages through FillCarriage, and the last full carriage sets DepartInfo. Once IsBack holds,
 * Unpack gives the rewards and puts a new order on the track. CallHelp marks a carriage for
 * friends and notes in Neighbours when a neighbour steps in if nobody else does. Code that reads
 * the figures of the day goes through Of, which resets them and corrects times first.
 */
using GameExpand;
using Home;
using HomeBuild;

namespace Vantry.Server;

/// <summary>The snail trains: what they are loaded with, how long they are away, and what they bring back.</summary>
internal sealed class Trains : Facility
{
    // If no other player helps, a neighbour does after this many seconds.
    private const int c_NeighbourDelaySeconds = 180;
    /// <summary>
    /// However large the bonuses are, about a tenth of the travel time is left: 3600 seconds never
    /// fall below about 360.
    /// </summary>
    private const float c_MaxTimeReduction = 0.9f;

    public Trains()
        : base(BuildType.Train)
    {
        // Reads through Of, so that the first login of a day reports zeros and not the figures of
        // the day before.
        OnLogin(
            static (player, info) =>
            {
                var data = Of(player);
                info.TodayApplyOrderHelpCount = data.HelpToday;
                info.TradeLadingCouponPropCount = data.CouponsToday;
            }
        );
        OnCommand<C_HOME_TRAIN_ORDER_CREATE, S_HOME_TRAIN_ORDER_CREATE>(Create);
        OnCommand<C_HOME_TRAIN_ORDER_LADING, S_HOME_TRAIN_ORDER_LADING>(LoadCarriage);
        OnCommand<C_HOME_TRAIN_ORDER_REWARD, S_HOME_TRAIN_ORDER_REWARD>(Unpack);
        OnCommand<C_CHAT_HELP_ORDER_STATUS, S_CHAT_HELP_ORDER_STATUS>(CallHelp);
        // The earliest entry decides when the neighbour is due, and 0 stands for no entry. Of is
        // called only if there is one, as Min fails on an empty sequence.
        Schedule(
            static player => player.Get<TrainsData>().Neighbours.Count == 0 ? 0 : Of(player).Neighbours.Values.Min(),
            LetNeighbourHelp
        );
        Conditions.AddMeasure(Condition.Train, static (player, _) => player.Get<TrainsData>().Finished);
    }

    /// <summary>The player's trains. The figures of the day are reset at midnight.</summary>
    public static TrainsData Of(Player player)
    {
        var data = player.Get<TrainsData>();
        // There is no timer for the reset: it happens at the first call on a new day. Finished
        // isn't among the figures, because it counts over all days.
        if (player.IsDayOver(data.Day))
        {
            data.Day = player.Today;
            data.SentToday = 0;
            data.CouponsToday = 0;
            data.HelpToday = 0;
        }

        // DeliveryTime is the departure. If it lay in the future, the train would be away longer
        // than its WaitTime. Trains still being loaded have no DepartInfo, and OfType leaves them
        // out.
        foreach (var trip in data.Orders.Values.Select(static order => order.DepartInfo).OfType<DEPART_INFO>())
        {
            trip.DeliveryTime = World.CapAtNow(trip.DeliveryTime);
        }

        // CallHelp never sets a time further ahead than the delay, so a later one means the clock
        // went back. At 1000, an entry of 1500 becomes 1180. ToArray finishes the search before
        // the entries are changed.
        foreach (var (track, _) in data.Neighbours.Where(static each => each.Value > World.Now + c_NeighbourDelaySeconds).ToArray())
        {
            data.Neighbours[track] = World.Now + c_NeighbourDelaySeconds;
        }

        return data;
    }

    public override void Describe(House house, BUILD_INFO info) => info.TrainInfo = DescribeRepaired(house);

    /// <summary>The client doesn't ask for the first trains, so they are described as soon as the station is repaired.</summary>
    public override TRAIN_INFO DescribeRepaired(House house) =>
        new()
        {
            BuildItemId = house.Item.ItemId,
            ConfigId = house.Row.BuildID,
            Location = house.Item.Location,
            Level = house.Data.Level,
            ElfId = house.Data.ElfId,
            AllOrderCount = Of(house.Player).Finished,
            TradeOrderInfo = { Of(house.Player).Orders.Values.OrderBy(static order => order.OrderId) },
        };

    public override void OnRepaired(House house, RESOURCE resource)
    {
        // Tracks count from 1, and the loop ends at the first closed one, so a track open beyond a
        // gap would get no order. Tracks that already have an order keep it.
        for (int track = 1; HomeRules.IsSlotOpen(World.Tables, house.Row.BuildID, track, house.Level); track++)
        {
            GetOrAddOrder(house, track);
        }
    }

    public override void SpeedUp(House house, C_HOME_ACCELERATE_TIME request, S_HOME_ACCELERATE_TIME reply)
    {
        // A train counts as back a little early, by the clock tolerance, and can't be sped up from
        // then on.
        Refused.Unless(
            Of(house.Player).Orders.TryGetValue(request.OrderId, out var order) && order!.DepartInfo != null && !IsBack(order),
            Refusal.NotNow,
            $"No train {request.OrderId} is under way."
        );
        var trip = order!.DepartInfo!;
        // Of has just capped the departure at the present, so the time passed isn't negative. The
        // departure stays as it is and only the wait gets shorter.
        trip.WaitTime = HomeRules.SecondsAfterSpeedUp(trip.WaitTime, request.ConsumeTime, World.Now - trip.DeliveryTime);
        reply.WaitTime = trip.WaitTime;
    }

    private static S_HOME_TRAIN_ORDER_CREATE Create(Player player, C_HOME_TRAIN_ORDER_CREATE request)
    {
        var house = House.RequireRepaired(player, request.BuildItemId, BuildType.Train);
        Refused.Unless(
            HomeRules.IsSlotOpen(World.Tables, house.Row.BuildID, request.OrderId, house.Level),
            Refusal.Condition,
            $"Track {request.OrderId} isn't open at level {house.Level}."
        );
        // Asking again for the same track returns the order already there, so the client can't
        // draw a better one by repeating the request.
        var order = GetOrAddOrder(house, request.OrderId);
        return new S_HOME_TRAIN_ORDER_CREATE
        {
            BuildItemId = request.BuildItemId,
            OrderId = order.OrderId,
            ItemList = { order.ItemList },
            OrderReward = { order.OrderReward },
        };
    }

    /// <summary>
    /// Loads a carriage of the player's own train or of a friend's. The carriage belongs to the
    /// owner, while the goods or the ticket come from the player who sent the request.
    /// </summary>
    private static S_HOME_TRAIN_ORDER_LADING LoadCarriage(Player player, C_HOME_TRAIN_ORDER_LADING request)
    {
        var owner = request.FriendUserId == 0 ? player : PublicProfile.GetPlayer(player, request.FriendUserId);
        // A friend's house arrives with a prefixed id. The owner's data know it without the
        // prefix, and the helper's reply gets the prefixed one back below.
        string house = owner == player ? request.BuildItemId : ForeignIds.RemovePrefix(request.BuildItemId, owner.UserId);
        var (order, carriage) = RequireCarriage(
            owner,
            house,
            request.OrderId,
            request.ProdId,
            owner == player ? Refusal.NotNow : Refusal.TooLate
        );
        Refused.Unless(owner == player || Chat.CanAsk(owner, player), Refusal.NotNow, $"{owner.UserId} can't ask the player for help.");
        // A friend may load only the carriage that the owner asked about, not just any one with
        // room.
        Refused.Unless(
            owner == player || order.AllFriendCanLadingStatusProdId == carriage.ProdId,
            Refusal.TooLate,
            $"{owner.UserId} doesn't ask for help with carriage {carriage.ProdId} any more."
        );
        var data = Of(player);
        var resource = new RESOURCE();
        // One ticket stands for all goods still missing and counts against the limit of the day.
        // Otherwise only the missing part is paid: of 10 with 4 installed, 6.
        if (request.IsUseCoupon == 1)
        {
            Refused.Unless(
                data.CouponsToday < World.Tables.DTGlobalConstant.Data.DailyTrainTicketTimes,
                Refusal.Tomorrow,
                $"Tickets: {data.CouponsToday} of {World.Tables.DTGlobalConstant.Data.DailyTrainTicketTimes} today."
            );
            player.Pay(CurrencyType.TrainTicket, 1, resource);
            data.CouponsToday++;
        }
        else
        {
            player.Pay(carriage.ItemId, carriage.Quantity - carriage.InstalledNum, resource);
        }

        // A player who loads the carriage before anybody has helped gets back one of the day's requests for help.
        if (order.AllFriendCanLadingStatusProdId == carriage.ProdId && Of(owner).Neighbours.Remove(order.OrderId) && owner == player)
        {
            data.HelpToday = Math.Max(0, data.HelpToday - 1);
        }

        var reply = FillCarriage(owner, house, order, carriage, resource, World.Now);
        if (owner != player)
        {
            // The owner gets a copy with an empty resource, since the helper paid. It is made
            // before the reply is changed to suit the helper.
            owner.Pushes.Add(new S_HOME_TRAIN_ORDER_LADING(reply) { Resource = new RESOURCE() });
            // The reply holds this same resource object, so the reward shows up in it although the
            // reply was built earlier.
            RewardHelper(player, owner, resource);
            reply.BuildItemId = request.BuildItemId;
            reply.FriendUserId = owner.UserId;
            // FillCarriage wrote the owner's count into the reply; the helper's client needs its
            // own.
            reply.TodayApplyOrderHelpCount = data.HelpToday;
        }

        reply.IsUseCoupon = request.IsUseCoupon;
        return reply;
    }

    private static void RewardHelper(Player helper, Player owner, RESOURCE resource)
    {
        var constants = World.Tables.DTGlobalConstant.Data;
        helper.Give(constants.FriendsHelpOrderReward, 1, resource);
        Friends.BringCloser(helper, owner, constants.FriendsHelpOrderLike);
    }

    private static S_HOME_TRAIN_ORDER_REWARD Unpack(Player player, C_HOME_TRAIN_ORDER_REWARD request)
    {
        var house = House.RequireRepaired(player, request.BuildItemId, BuildType.Train);
        var data = Of(player);
        // IsBack is false for a train that hasn't left, so an order still being loaded can't be
        // unpacked.
        Refused.Unless(
            data.Orders.TryGetValue(request.OrderId, out var order) && IsBack(order!),
            Refusal.NotNow,
            $"Train {request.OrderId} isn't back yet."
        );
        var reply = new S_HOME_TRAIN_ORDER_REWARD
        {
            BuildItemId = request.BuildItemId,
            DeleteOrderId = request.OrderId,
            Resource = new RESOURCE(),
        };
        foreach (var reward in order!.OrderReward)
        {
            // Doubling was drawn at the departure and applies to every reward of the train, copper
            // included: 50 become 100.
            player.Give(reward.ConfigId, reward.Num * (order.DepartInfo.RewardDoubleStatus == 1 ? 2 : 1), reply.Resource);
        }

        data.Finished++;
        // The old order has to go first, or GetOrAddOrder would return it again with its rewards.
        data.Orders.Remove(request.OrderId);
        reply.AddOrderData = GetOrAddOrder(house, request.OrderId);
        player.ReportDeed(Condition.Train, house.Row.BuildID);
        return reply;
    }

    // Friends can be asked to load one carriage of each train.
    private static S_CHAT_HELP_ORDER_STATUS CallHelp(Player player, C_CHAT_HELP_ORDER_STATUS request)
    {
        var (order, carriage) = RequireCarriage(player, request.BuildItemId, request.OrderId, request.ProdId);
        var data = Of(player);
        // The mark is 0 until help is asked for and stays set after the carriage is full, which
        // keeps it to one request per train.
        Refused.Unless(
            order.AllFriendCanLadingStatusProdId == 0,
            Refusal.Busy,
            $"Help was already asked for with carriage {order.AllFriendCanLadingStatusProdId}."
        );
        // Compares with what is still missing: of 10 with 4 installed, a player who has 6 can load
        // it alone and is refused.
        Refused.Unless(
            player.CountOf(carriage.ItemId) < carriage.Quantity - carriage.InstalledNum,
            Refusal.NotNow,
            $"The player has enough of {carriage.ItemId} for the carriage."
        );
        Refused.Unless(
            data.HelpToday < World.Tables.DTGlobalConstant.Data.DailyOrderApplyTimes,
            Refusal.Tomorrow,
            $"Requests for help: {data.HelpToday} of {World.Tables.DTGlobalConstant.Data.DailyOrderApplyTimes} today."
        );
        // Counted only after all checks have passed, so a refused request doesn't use up one of
        // the day's.
        data.HelpToday++;
        order.AllFriendCanLadingStatusProdId = carriage.ProdId;
        data.Neighbours[order.OrderId] = World.Now + c_NeighbourDelaySeconds;
        return new S_CHAT_HELP_ORDER_STATUS
        {
            BuildItemId = request.BuildItemId,
            OrderId = order.OrderId,
            AllFriendCanLadingStatusProdId = carriage.ProdId,
            TodayApplyOrderHelpCount = data.HelpToday,
        };
    }

    /// <summary>
    /// Needs at least one entry in Neighbours, which the schedule ensures, because MinBy throws on
    /// an empty sequence here. Each run handles the earliest entry.
    /// </summary>
    private static void LetNeighbourHelp(Player player)
    {
        var data = Of(player);
        var (track, at) = data.Neighbours.MinBy(static each => each.Value);
        // Removed before the checks, so that an entry whose house, order or carriage is gone
        // doesn't come due again and again.
        data.Neighbours.Remove(track);
        if (
            House.Find(player, BuildType.Train) is { } house
            && data.Orders.TryGetValue(track, out var order)
            && order.ItemList.FirstOrDefault(each => each.ProdId == order.AllFriendCanLadingStatusProdId) is { } carriage
        )
        {
            // Passes the time at which the help was due and not the present. A train filled while
            // the player was away has thus been travelling since then.
            player.Pushes.Add(FillCarriage(player, house.Item.ItemId, order, carriage, new RESOURCE(), at));
        }
    }

    /// <summary>The carriage that others were asked to load. Refuses if it is another one.</summary>
    public static ORDER_ITEM_LIST RequireHelpCarriage(Player player, string house, int orderId, int carriageId)
    {
        var (order, carriage) = RequireCarriage(player, house, orderId, carriageId);
        Refused.Unless(
            order.AllFriendCanLadingStatusProdId == carriageId,
            Refusal.Condition,
            $"The player hasn't asked for help with carriage {carriageId}."
        );
        return carriage;
    }

    private static (TRAIN_ORDER_INFO Order, ORDER_ITEM_LIST Carriage) RequireCarriage(
        Player player,
        string house,
        int orderId,
        int carriageId,
        int ifFull = Refusal.NotNow
    )
    {
        // A missing train, an unknown carriage and a full one all end in the same refusal, whose
        // code the caller chooses. A carriage that was found implies an order, so neither result
        // is null.
        House.RequireRepaired(player, house, BuildType.Train);
        var order = Of(player).Orders.GetValueOrDefault(orderId);
        var carriage = order?.ItemList.FirstOrDefault(each => each.ProdId == carriageId);
        Refused.Unless(
            carriage != null && carriage.InstalledNum < carriage.Quantity,
            ifFull,
            $"Train {orderId} has no room in carriage {carriageId}."
        );
        return (order!, carriage!);
    }

    // Fills a carriage. The last one sends the train off; a neighbour may fill it while the player is away.
    private static S_HOME_TRAIN_ORDER_LADING FillCarriage(
        Player player,
        string house,
        TRAIN_ORDER_INFO order,
        ORDER_ITEM_LIST carriage,
        RESOURCE resource,
        int at
    )
    {
        var data = Of(player);
        // Fills the carriage completely whatever was in it. The callers must have checked that it
        // has room and taken any payment.
        carriage.InstalledNum = carriage.Quantity;
        Chat.CompleteCarriageCard(player, order.OrderId, carriage.ProdId);
        if (order.ItemList.All(static each => each.InstalledNum >= each.Quantity))
        {
            var station = House.Get(player, house);
            // The wait depends on the trains sent earlier today, so SentToday is raised only
            // afterwards and the first one counts as 0. With 3600 seconds and a reduction of 0.25,
            // 2700 are left. The bonuses are those at departure; later changes don't touch this
            // trip.
            order.DepartInfo = new DEPART_INFO
            {
                DeliveryTime = at,
                WaitTime = (int)(
                    OrderGenerator.WaitSeconds(BuildType.Train, data.SentToday)
                    * (1 - Math.Clamp(station.ShareOf(AttrType.TrainCDReduce), 0, c_MaxTimeReduction))
                ),
                RewardDoubleStatus = Random.Shared.NextSingle() < station.ShareOf(AttrType.TrainRewardDouble) ? 1 : 0,
            };
            data.SentToday++;
        }

        return new S_HOME_TRAIN_ORDER_LADING
        {
            BuildItemId = house,
            OrderId = order.OrderId,
            ProdId = carriage.ProdId,
            ItemId = carriage.ItemId,
            Quantity = carriage.Quantity,
            InstalledNum = carriage.InstalledNum,
            DepartInfo = order.DepartInfo,
            Resource = resource,
            TodayApplyOrderHelpCount = data.HelpToday,
        };
    }

    // The train on a track, or a new one if the track is empty.
    private static TRAIN_ORDER_INFO GetOrAddOrder(House house, int track)
    {
        var player = house.Player;
        var orders = Of(house.Player).Orders;
        if (orders.TryGetValue(track, out var known))
        {
            return known;
        }

        var order = new TRAIN_ORDER_INFO { OrderId = track, ItemList = { OrderGenerator.DrawItems(player, BuildType.Train) } };
        var rows = World.Tables.DTTrainReward.DataList;
        var copper = World.Tables.DTTrainReward[TrainGift.Copper];
        // The copper reward follows from the warehouse prices of the goods demanded, so a costlier
        // load pays more.
        int worth = order.ItemList.Sum(static item => World.Tables.DTHomeItemDef[item.ItemId].WareHousePrice * item.Quantity);
        // The drawn count is a percentage of the worth, and the result is rounded up: a worth of
        // 250 at 33 percent is 82.5, which gives 83 without a bonus.
        order.OrderReward.Add(
            new RESTAURANT_ORDER_REWARD
            {
                ConfigId = (int)CurrencyType.CopperCoin,
                Num = (int)MathF.Ceiling(worth * PickRandom(copper.CountRange) / 100f * (1 + house.ShareOf(AttrType.TrainCopperCoin))),
            }
        );
        // Copper has its own reward above, so it is left out of the draw, as are gifts whose
        // conditions the player doesn't meet yet.
        DRTrainReward[] gifts =
        [
            .. rows.Where(row => row.ID != TrainGift.Copper && row.UnlockCondition.All(condition => Conditions.IsMet(player, condition))),
        ];
        // Rows are drawn by their Chance. A drawn row without an item is a blank, and the train
        // then brings only copper.
        if (gifts[Chance.PickIndex(gifts, static row => row.Chance)] is { ItemID: { } gift } drawn)
        {
            order.OrderReward.Add(new RESTAURANT_ORDER_REWARD { ConfigId = gift, Num = PickRandom(drawn.CountRange) });
        }

        orders[track] = order;
        return order;
    }

    /// <summary>
    /// The tolerance accepts a client whose clock runs slightly ahead of the server's.
    /// </summary>
    private static bool IsBack(TRAIN_ORDER_INFO order) =>
        order.DepartInfo is { } trip && trip.DeliveryTime + trip.WaitTime <= World.Now + World.ClockTolerance;

    /// <summary>
    /// Picks one of the listed values, not a number between them: 3 and 5 never give 4. A value
    /// listed twice comes up twice as often, and an empty list fails.
    /// </summary>
    private static int PickRandom(List<int> counts) => counts[Random.Shared.Next(counts.Count)];
}
