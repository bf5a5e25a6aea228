/*
 * Plays the train station on the street, from loading the carriages to fetching the presents, and
 * checks the client's order next to what the forms show. Most tests start with GoToHalt, which
 * changes the player before the island is entered and returns once the train's entity exists. The
 * test of ruins enters by itself, since its house has to be repaired first. Trips are ended by
 * skipping WallClock or by the speed-up form.
 */
using System.Numerics;
using Vantry.Config;
using Vantry.Game;
using Vantry.Server;

namespace Vantry.Tests.Game;

/// <summary>A snail train, from the tap on its station to the presents that it brings.</summary>
public sealed class TrainTest : PlayTest
{
    /// <summary>
    /// Looked up on each read, so it also finds the station again after a visit to another island.
    /// It needs the street to be loaded.
    /// </summary>
    private static TrainBuildItemCtrl Halt => BuildingMgr.Instance.GetBuild<TrainBuildItemCtrl>(HouseId.Halt)!;

    [Fact]
    public void A_train_is_loaded_leaves_the_street_and_comes_back_with_presents()
    {
        GoToHalt(static player => LateGame.PrepareStreet(player, 1));
        // This one order is watched to the end of the test, through loading, trip and reward,
        // while the player stays on the street.
        var order = Halt.GetOrderInfo(1)!;
        var snail = Halt.TrainEntity!.Node.Find("AnimTarget/Track1/Train/Snail")!;
        // The camera has to be on the train before its place is turned into a screen point, or the
        // tap could fall outside the view.
        GameEntry.CameraManager.SetCamera(Halt.TrainEntity.Node.Position.ToVector2());
        Hand.Wait(1);
        Hand.TapAt(Camera.Main.WorldToScreen(Halt.TrainEntity.Node.Position.ToVector2() + new Vector2(0, 3)));
        Hand.WaitForNode(nameof(TrainForm));
        Hand.Wait(1);
        Hand.WaitForNode($"{order.RewardInfos[0].Count}");
        // Carriages are named from 1 but the list counts from 0, so Carriage1 fills item 0. The
        // order must not have departed before the last load.
        for (int i = 1; i <= order.OrderItemInfos.Count; i++)
        {
            Assert.False(order.IsDepart);
            Hand.Tap($"Train1/Rails/Carriage{i}");
            Hand.Tap("BtnLading");
            Hand.WaitFor("the load", () => order.OrderItemInfos[i - 1].Filled);
        }

        // Nothing else is tapped to send the train off: filling the last carriage does it.
        Assert.True(order.IsDepart);
        Hand.WaitFor("the departure", () => !snail.Active);
        Hand.Tap("BtnClose");
        Hand.WaitFor("the street", static () => GameEntry.UI.GetUIForm(UIFormId.TrainForm) == null);
        WallClock.Skip(TimeSpan.FromHours(1));
        Hand.WaitFor("the return", () => order.IsComplete && snail.Active);
        // Taken before the reward, so only a rise in copper can end the wait below.
        int copper = UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.CopperCoin);
        Halt.OpenBuildForm();
        Hand.Wait(1);
        Hand.Tap("BtnReward");
        Hand.WaitFor("the copper", () => UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.CopperCoin) > copper);
        // Fetching the reward counts the order and empties the same object for the next trip.
        Assert.Equal((1, false, false), (Halt.TrainInfo.AllOrderCount, order.IsDepart, order.OrderItemInfos[0].Filled));
        Assert.Empty(Errors);
    }

    [Fact]
    public void Equal_bonuses_say_who_brings_them_and_how_much()
    {
        GoToHalt(static player => LateGame.PrepareStreet(player, 3));
        Halt.OpenBuildForm();
        // Both bonuses come to 6%, so only the name in front tells them apart.
        Hand.WaitForNode("Level Bonus 6%");
        Hand.WaitForNode("Elf Bonus 6%");
    }

    /// <summary>
    /// Runs once on the street and once on a visit, as the clock may jump back while the station's
    /// map is not the one shown.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void After_the_clock_was_set_back_nobody_waits_for_the_old_time(bool isOnVisit)
    {
        GoToHalt(static player =>
        {
            LateGame.PrepareStreet(player, 1);
            var order = Trains.Of(player).Orders[1];
            // Fills every carriage and sets the departure directly, so the train is already under
            // way on entering, with 600 seconds to go.
            order.ItemList.ToList().ForEach(static carriage => carriage.InstalledNum = carriage.Quantity);
            order.DepartInfo = new CommonMap.DEPART_INFO { DeliveryTime = World.Now, WaitTime = 600 };
        });
        Assert.False(Halt.GetOrderInfo(1)!.IsComplete);
        if (isOnVisit)
        {
            FriendManager.Instance.VisitFriendMap(900001, []);
            // The map, its form and the end of the transition are all awaited, because Escape is
            // pressed later to leave this form.
            Hand.WaitFor(
                "the other island",
                static () =>
                    MapMgr.Instance is { isFriendMap: true, MapDataLoadComplete: true }
                    && GameEntry.UI.GetUIForm(UIFormId.FriendMapForm) is { ActiveSelf: true }
                    && !GameEntry.UI.HasUIForm(UIFormId.ChangeTransitionForm)
            );
        }

        // The old end now lies a day and 600 seconds ahead, 87,000 seconds in all. The check below
        // fails unless the order gets a new end.
        WallClock.Skip(TimeSpan.FromDays(-1));
        if (isOnVisit)
        {
            Hand.Wait(1);
            Hand.Press(Key.Escape);
            Hand.WaitFor(
                "the way home",
                static () =>
                    MapMgr.Instance is { isFriendMap: false, MapDataLoadComplete: true }
                    && !GameEntry.UI.HasUIForm(UIFormId.ChangeTransitionForm)
            );
            // The way back ends on the home island, but Halt can be read only where the station is
            // loaded.
            Hand.GoTo(Map.Cloudrow);
        }

        Hand.WaitFor(
            "the train's new time",
            static () => Halt.GetOrderInfo(1)!.EndTime - TimeUtility.GetClientEpochTimestamp() is > 0 and <= 600
        );
        // Lets outstanding answers come in before the clock jumps a second time.
        WaitForAnswers();
        // Ten minutes are 600 seconds, the most that the check above allows to be left.
        WallClock.Skip(TimeSpan.FromMinutes(10));
        Hand.WaitFor("the return", static () => Halt.GetOrderInfo(1)!.IsComplete);
        Assert.Empty(Errors);
    }

    /// <param name="menu">The entrance behind which the house is.</param>
    /// <param name="way">The row of the channel list that leads there.</param>
    [Theory]
    [InlineData(HouseId.Halt, GameFunctionType.Order, GameFunctionType.Train, 72507, nameof(TrainForm))]
    [InlineData(600007, GameFunctionType.MockDevelop, GameFunctionType.TechTree, 72102, nameof(TechTreeForm))]
    public void Every_way_to_a_ruin_ends_at_what_its_repair_takes_and_later_inside(
        int id,
        GameFunctionType menu,
        GameFunctionType house,
        int way,
        string form
    )
    {
        const int journey = 380026;
        EnterIslandAfter(player =>
        {
            LateGame.PrepareStreet(player, 6);
            // Turns the finished house back into a ruin, so this has to come after PrepareStreet.
            House.Find(player, id)!.Value.Item.Location = ItemLocation.ToBeRepaired;
            // The journey depends on the station: it cannot be done while that is a ruin, but a
            // ruined school does not hinder it.
            Assert.Equal(id != HouseId.Halt, Tasks.CanDo(player, journey));
        });
        Follow(nameof(BuildingRestorationForm));
        Hand.Tap("BtnRestoration");
        Hand.WaitFor("the repair", () => !BuildingMgr.Instance.GetBuild(id)!.Info.IsBuildingToBeRepaired);
        Hand.Wait(2);
        Hand.CloseForms();
        // Leaves the street, so that the second round starts from outside again.
        Hand.GoTo(Map.Island);
        Follow(form);
        Assert.Empty(Errors);

        // Tries each way in turn: the task's jump for the station only, then the menu, then the
        // channel list. The last form stays open, because the caller taps BtnRestoration in it.
        void Follow(string end)
        {
            if (id == HouseId.Halt)
            {
                GameTaskMgr.Instance.TaskJump(GameEntry.ConfigTable.Tables.DTTaskDef[journey]);
                See(end);
            }
            else
            {
                Hand.GoTo(Map.Cloudrow);
            }

            // The nodes bear the names of the enum values, such as "Order" and then "Train".
            Hand.Tap($"{menu}");
            Hand.Tap($"{house}");
            See(end);
            ChannelListManager.Instance.JumpUIForm(way, 0, 0);
            Hand.WaitForNode(end);
            Hand.Wait(1);
        }

        // Closes what it has seen, so the next way cannot pass on a form left over from the one
        // before.
        void See(string end)
        {
            Hand.WaitForNode(end);
            Hand.Wait(1);
            Hand.CloseForms();
        }
    }

    [Fact]
    public void Who_lacks_something_asks_for_help_once_and_a_neighbour_brings_it()
    {
        GoToHalt(static player =>
        {
            LateGame.PrepareStreet(player, 1);
            // Without goods no carriage can be loaded from stock, which leaves help and tickets.
            // The 4 tickets must cover all carriages but the first.
            player.Get<HomeData>().Goods.Clear();
            player[CurrencyType.TrainTicket] = 4;
        });
        var order = Halt.GetOrderInfo(1)!;
        var wishes = order.OrderItemInfos;
        Halt.OpenBuildForm();
        Hand.Wait(1);
        Hand.Tap("Train1/Rails/Carriage1");
        Assert.Null(Hand.Find("BtnLading"));
        Hand.Tap("BtnSeekHelp");
        Hand.WaitFor("the call", () => wishes[0].IsCallHelp);
        // Nothing more is tapped: the call alone gets the carriage filled.
        Hand.WaitFor("the neighbour", () => wishes[0].Filled);
        Assert.Equal(1, UserDataManager.Instance.TodayApplyOrderHelpCount);
        Hand.Wait(1);
        Hand.Tap("Train1/Rails/Carriage2");
        // Waits for the second carriage's details first, so that the missing button is not just
        // one that has yet to appear.
        Hand.WaitForNode("BtnDetails");
        Assert.Null(Hand.Find("BtnSeekHelp"));
        // The others are filled for tickets.
        for (int used = 0; used < wishes.Count - 1; used++)
        {
            Hand.Tap($"Train1/Rails/Carriage{used + 2}");
            Hand.WaitForNode($"Today: {used}/5");
            Hand.Tap("BtnUseCoupon");
            Hand.WaitForNode(nameof(DialogForm));
            Hand.Wait(0.5f);
            Hand.Tap("BtnConfirm");
            Hand.WaitFor("the load", () => wishes[used + 1].Filled);
            Assert.Equal(3 - used, UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.TrainTicket));
        }

        Assert.Equal(wishes.Count - 1, UserDataManager.Instance.TrainLadingCouponPropCount);
        Hand.WaitForNode(Texts.Get("UI/TrainForm/TrainWork"));
        // The last ticket sent the train off. The red dot stays away until it is back.
        Assert.Equal((true, false, 0), (order.IsDepart, order.IsComplete, GameEntry.RedDot.GetValue("Train")));
        Hand.Tap("BtnSpeedUp");
        Hand.WaitForNode(nameof(SpeedUpTimeUsageForm));
        Hand.Wait(1);
        Hand.Tap("m_BtnUse");
        Hand.WaitForNode(Texts.Get("UI/TrainForm/TrainBack"));
        Assert.Equal((true, 1), (order.IsComplete, GameEntry.RedDot.GetValue("Train")));
        // The snail may show up later than the order is complete, so it is awaited and not
        // asserted.
        Hand.WaitFor("its snail", static () => Halt.TrainEntity!.Node.Find("AnimTarget/Track1/Train/Snail")!.Active);
        // Has to be worked out before the tap on BtnReward: 10 presents, doubled, on top of 3
        // already owned make 23. A configId that came twice would throw.
        var presents = order.RewardInfos.ToDictionary(
            static present => present.configId,
            present => present.Count * (order.IsDoubleReward ? 2 : 1) + Owned(present.configId)
        );
        Hand.Tap("BtnReward");
        Hand.WaitForNode(nameof(RewardInfoForm));
        Assert.All(presents, static present => Assert.Equal(present.Value, Owned(present.Key)));
        Assert.Equal(0, GameEntry.RedDot.GetValue("Train"));
        Assert.Empty(Errors);

        static int Owned(int id) => GameResourceMgr.GetResourceNum(id);
    }

    private void GoToHalt(Action<Player> change)
    {
        EnterIslandAfter(change);
        Hand.GoTo(Map.Cloudrow);
        // The train's entity may come later than the map, and the tests use it without checking
        // for null.
        Hand.WaitFor("the station", static () => Halt.TrainEntity != null);
    }
}
