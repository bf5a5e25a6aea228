/*
 * Checks the rules for trains at the station, both through requests and through the server's state
 * behind them. The constructor prepares the player and sends the request to build, whose answer
 * yields First, the order that the tests work with. Loading and CallingHelp only build messages,
 * while Load, CallHelp and Unpack send them as well, so a forged request can be changed before it
 * goes out. The tests don't wait for time to pass but move stored moments into the past.
 */
using CommonMap;
using GameExpand;
using Google.Protobuf;
using Home;
using HomeBuild;
using Vantry.Config;
using Vantry.Server;

namespace Vantry.Tests.Server;

/// <summary>Snail trains: what they ask for, when they leave, and what they bring back.</summary>
public sealed class TrainsTest : PlayerTest
{
    private const int c_Float = 102;
    private readonly string m_Id;

    public TrainsTest()
        : base(99)
    {
        Feature.RunDueEvents(m_Player);
        Street.OpenArea(m_Player.Street, c_Float);
        House.Find(m_Player, HouseId.Hut)!.Value.Data.Level = 3;
        m_Id = House.Find(m_Player, HouseId.Halt)!.Value.Item.ItemId;
        Give((int)CurrencyType.CopperCoin, 120);
        Give(702001, 4);
        // First is parsed from the JSON in the answer, so it is a copy that keeps its values while
        // the server's order changes or is replaced. The constructor, and with it every test,
        // fails if the answer holds more or fewer than one changed building or one order.
        First = TRAIN_INFO
            .Parser.ParseJson(
                Ask<S_HOME_BUILD_MAKE>(new C_HOME_BUILD_MAKE { BuildItemId = m_Id }).Resource.ChangeHomeItems.Single().BuildInfoJson
            )
            .TradeOrderInfo.Single();
    }

    /// <summary>The first train, which comes with the repair of the station.</summary>
    private TRAIN_ORDER_INFO First { get; }

    [Fact]
    public void A_loaded_train_leaves_comes_back_and_pays_more_than_its_load_would()
    {
        // This is what the load would fetch at warehouse prices: 3 things at 10 and 2 at 20 would
        // make 70, and the reward has to be higher.
        int worth = First.ItemList.Sum(static item => World.Tables.DTHomeItemDef[item.ItemId].WareHousePrice * item.Quantity);
        Assert.True(First.OrderReward[0].Num > worth);
        DEPART_INFO? trip = null;
        // As long as nobody has called for help, the check for helpers refuses the carriage. That
        // is why this comes before CallHelp.
        Assert.Throws<Refused>(() => Trains.RequireHelpCarriage(m_Player, m_Id, 1, 1));
        Assert.Equal(1, CallHelp(1).TodayApplyOrderHelpCount);
        foreach (var carriage in First.ItemList)
        {
            // The answers must carry no departure until the last carriage is full. The check
            // stands before the load, so only the last answer may set it.
            Assert.Null(trip);
            // One more than asked for is given, so exactly one must remain. This relies on a
            // different item in each carriage, as a second one with the same item would leave two.
            Give(carriage.ItemId, carriage.Quantity + 1);
            trip = Load(carriage.ProdId).DepartInfo;
            Assert.Equal(1, m_Player.CountOf(carriage.ItemId));
        }

        Assert.True(trip!.WaitTime > 600);
        // The request for help wasn't answered, so it doesn't count for the daily limit.
        Assert.Equal(0, Trains.Of(m_Player).HelpToday);
        // The train is still under way, so there is nothing to unpack yet.
        Assert.Throws<Refused>(Unpack);
        Give((int)CurrencyType.SpeedUpTime, 100);
        Assert.Equal(
            trip.WaitTime - 100,
            Ask<S_HOME_ACCELERATE_TIME>(
                new C_HOME_ACCELERATE_TIME
                {
                    ConsumeType = 2,
                    ItemId = m_Id,
                    OrderId = 1,
                    ConsumeTime = 100,
                }
            ).WaitTime
        );
        var order = Trains.Of(m_Player).Orders[1];
        // DeliveryTime is the moment of departure, so setting it back by the whole wait ends the
        // trip without touching the clock. The order is the server's own object, and therefore
        // Unpack sees the change.
        order.DepartInfo.DeliveryTime -= order.DepartInfo.WaitTime;
        order.DepartInfo.RewardDoubleStatus = 1;
        int copper = m_Player[CurrencyType.CopperCoin];
        var next = Unpack().AddOrderData;
        // With the double status set, a reward of 50 coins has to bring 100.
        Assert.Equal(copper + 2 * First.OrderReward[0].Num, m_Player[CurrencyType.CopperCoin]);
        Assert.Equal((1, null), (next.OrderId, next.DepartInfo));
        Assert.Equal(1, Conditions.Measure(m_Player, new ConditionParam(Condition.Train, 0, Categories.None, 1)));
        // The new train has taken over number 1 but hasn't left, so the same request is refused
        // now.
        Assert.Throws<Refused>(Unpack);
    }

    [Fact]
    public void A_neighbour_loads_what_was_asked_for_also_while_nobody_plays()
    {
        // Only the first carriage stays empty, so the neighbour's load is the one that lets the
        // train leave.
        foreach (var carriage in First.ItemList.Skip(1))
        {
            Give(carriage.ItemId, carriage.Quantity);
            Load(carriage.ProdId);
        }

        Assert.Equal(1, CallHelp(1).TodayApplyOrderHelpCount);
        Assert.Throws<Refused>(() => CallHelp(1));
        int came = World.Now - 900;
        // The visit is put 900 into the past, as if it had come due while the player was away. The
        // departure has to count from that moment, not from the run that notices it.
        Trains.Of(m_Player).Neighbours[1] = came;
        Feature.RunDueEvents(m_Player);
        var push = Assert.Single(m_Player.Pushes.OfType<S_HOME_TRAIN_ORDER_LADING>());
        Assert.Equal((1, came, 0), (push.ProdId, push.DepartInfo.DeliveryTime, push.IsUseCoupon));
        // The first run has used up the visit, so a second one finds nothing to do.
        Assert.False(Feature.RunDueEvents(m_Player));
    }

    /// <summary>
    /// Each function may change the test's state first and then returns a request without sending
    /// it. The theory has already given 50 of the first carriage's item, so that a plain Loading
    /// isn't refused for want of goods.
    /// </summary>
    private static readonly Dictionary<string, Func<TrainsTest, IMessage>> s_Forgeries = new()
    {
        ["loads without goods"] = static test =>
        {
            test.m_Player.Get<HomeData>().Goods.Clear();
            return test.Loading();
        },
        ["loads what is full"] = static test =>
        {
            test.Load(1);
            return test.Loading();
        },
        ["loads a carriage that isn't there"] = static test => test.Loading(static load => load.ProdId = 9),
        ["loads at the hut"] = static test =>
            test.Loading(load => load.BuildItemId = House.Find(test.m_Player, HouseId.Hut)!.Value.Item.ItemId),
        ["loads somebody else's train"] = static test => test.Loading(static load => load.FriendUserId = 100002),
        ["fills it without a ticket"] = static test => test.Loading(static load => load.IsUseCoupon = 1),
        ["uses one ticket too many"] = static test =>
        {
            // The ticket is in hand, so the used-up daily number is left as the reason for the
            // refusal.
            test.Give((int)CurrencyType.TrainTicket, 1);
            Trains.Of(test.m_Player).CouponsToday = World.Tables.DTGlobalConstant.Data.DailyTrainTicketTimes;
            return test.Loading(static load => load.IsUseCoupon = 1);
        },
        ["asks for a track that is closed"] = static test => new C_HOME_TRAIN_ORDER_CREATE { BuildItemId = test.m_Id, OrderId = 2 },
        ["unpacks what hasn't left"] = static test => new C_HOME_TRAIN_ORDER_REWARD { BuildItemId = test.m_Id, OrderId = 1 },
        ["hurries what hasn't left"] = static test => new C_HOME_ACCELERATE_TIME
        {
            ConsumeType = 2,
            ItemId = test.m_Id,
            OrderId = 1,
            ConsumeTime = 1,
        },
        ["asks for help without need"] = static test => test.CallingHelp(1),
        ["asks for help too often"] = static test =>
        {
            // Without goods there is a real need for help, which leaves the daily limit as the
            // reason.
            test.m_Player.Get<HomeData>().Goods.Clear();
            Trains.Of(test.m_Player).HelpToday = World.Tables.DTGlobalConstant.Data.DailyOrderApplyTimes;
            return test.CallingHelp(1);
        },
    };

    public static TheoryData<string> Forgeries => [.. s_Forgeries.Keys];

    [Theory]
    [MemberData(nameof(Forgeries))]
    public void Who_cheats_gets_nothing(string forgery)
    {
        Give(First.ItemList[0].ItemId, 50);
        var request = s_Forgeries[forgery](this);
        // The copy is taken after the forgery has run, because some cases change the trains
        // themselves, for example by loading a carriage. Only what the refused request does may
        // count.
        var before = Trains.Of(m_Player).Clone();
        Assert.Throws<Refused>(() => Ask(request));
        Assert.Equal(before, Trains.Of(m_Player));
    }

    private void Give(int id, int count) => m_Player.Give(id, count, new RESOURCE());

    private S_HOME_TRAIN_ORDER_LADING Load(int carriage) => Ask<S_HOME_TRAIN_ORDER_LADING>(Loading(load => load.ProdId = carriage));

    /// <summary>
    /// The defaults ask for carriage 1 of the first train. The change runs last, so it can
    /// overwrite each of them.
    /// </summary>
    private C_HOME_TRAIN_ORDER_LADING Loading(Action<C_HOME_TRAIN_ORDER_LADING>? change = null)
    {
        var load = new C_HOME_TRAIN_ORDER_LADING
        {
            BuildItemId = m_Id,
            OrderId = 1,
            ProdId = 1,
        };
        change?.Invoke(load);
        return load;
    }

    private S_HOME_TRAIN_ORDER_REWARD Unpack() =>
        Ask<S_HOME_TRAIN_ORDER_REWARD>(new C_HOME_TRAIN_ORDER_REWARD { BuildItemId = m_Id, OrderId = 1 });

    private S_CHAT_HELP_ORDER_STATUS CallHelp(int carriage) => Ask<S_CHAT_HELP_ORDER_STATUS>(CallingHelp(carriage));

    private C_CHAT_HELP_ORDER_STATUS CallingHelp(int carriage) =>
        new()
        {
            BuildItemId = m_Id,
            OrderId = 1,
            ProdId = carriage,
        };
}
