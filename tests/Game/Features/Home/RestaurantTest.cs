/*
 * Plays the restaurant of Cloudrow from end to end: guests at tables, the goals of the day, rushes
 * (guest tides) that come after enough guests, and feasts. A test first writes the wanted state
 * into the server's player, enters the game, and then acts through Hand or directly on the
 * client's managers. Time is moved with WallClock, and lost or late answers are made with a proxy
 * between client and server. The rush tests share EnterBeforeRush, EnterInRush and EndRush, which
 * stop at one guest before a rush, during it, and after the wish for a second round. The figures
 * hang together: five guests bring a rush, and a second round takes 30 diamonds.
 */
using System.Numerics;
using HomeBuild;
using Vantry.Config;
using Vantry.Game;
using Vantry.Server;

namespace Vantry.Tests.Game;

/// <summary>A guest of the restaurant, from the tap on it to the copper in the purse.</summary>
public sealed class RestaurantTest : PlayTest
{
    protected override bool HasElves => true;
    protected override bool IsLoginRepeated => true;

    /// <summary>
    /// Tide and Restaurant are looked up at each use, so that a test which enters the island again
    /// reads the present objects and not old ones.
    /// </summary>
    private static GuestTideMgr Tide => GuestTideMgr.Instance;
    private static RestaurantBuildItemCtrl Restaurant => BuildingMgr.Instance.GetBuild<RestaurantBuildItemCtrl>(HouseId.Restaurant)!;

    [Fact]
    public void A_guest_is_tapped_served_and_pays_and_the_table_waits_for_the_next()
    {
        EnterIslandAfter(static player =>
        {
            LateGame.PrepareStreet(player, 3);
            // One short of the first goal of the day, which is four guests.
            Vantry.Server.Restaurant.Of(player).ServedToday = 3;
            // Nobody else speaks.
            player.Data.Elfs.Clear();
            // The elves are met anew after the clearing, so that later only the kind that was
            // served has favour above 0.
            World.Tables.DTElfConfig.DataList.ForEach(row => ElfFriends.Meet(player, row));
        });
        Hand.GoTo(Map.Cloudrow);
        // Both tables must be taken: the first guest is served, and the second is the one whose
        // card must follow.
        Hand.WaitFor(
            "the guests",
            static () =>
                new[] { 1, 2 }.All(static table =>
                    Restaurant.RestaurantEntity?.TableOf(Restaurant.GetOrder(table)!)?.HasSeatedGuest == true
                )
        );
        int copper = Copper();
        var house = Restaurant.RestaurantEntity!.Node;
        GameEntry.CameraManager.SetCamera(house.Position.ToVector2());
        Hand.Wait(1);
        // The seat is given in the house's own coordinates, so the point goes through the world to
        // the screen before it can be tapped.
        TapMap(
            Camera.Main.WorldToScreen(house.ToWorld(Restaurant.RestaurantEntity.TableOf(Restaurant.GetOrder(1)!)!.Seat + new Vector2(0, 3)))
        );
        Hand.WaitForNode(nameof(Vantry.Game.RestaurantForm));
        // Price, wishes and stock are read before serving, because afterwards table 1 is only
        // waiting for somebody new.
        var order = Restaurant.GetOrder(1)!;
        int price = order.RewardInfo.Count;
        int kind = GameEntry.ConfigTable.Tables.DTElfConfig[order.ElfConfigId].KeyChain;
        // Stock before need, as the card writes it: 12 in stock and 3 wanted gives "12/3".
        string[] wishes =
        [
            .. order.OrderItemInfos.Select(static wish => $"{GameResourceMgr.GetResourceNum(wish.ConfigId)}/{wish.NeedNum}"),
        ];
        // What must be left of each good once the guest has been served, compared further down.
        var left = order.OrderItemInfos.ToDictionary(
            static wish => wish.ConfigId,
            static wish => GameResourceMgr.GetResourceNum(wish.ConfigId) - wish.NeedNum
        );
        Hand.WaitForNode(order.OrderDialog);
        Hand.WaitForNode(GameEntry.ConfigTable.Tables.DTElfConfig[order.ElfConfigId].Name);
        Hand.WaitForNode(Texts.Get("UI/Restaurant/OrderPrice", price));
        Array.ForEach(wishes, wish => Hand.WaitForNode(wish));
        Hand.Wait(1);
        Assert.Equal(1, GameEntry.RedDot.GetValue("Restaurant.CanSubmitOrder.1"));
        Hand.Tap("BtnSubmit");
        Hand.WaitFor("the copper", () => Copper() > copper);
        // The button is off right after serving, so the same guest can't be served by a second
        // tap.
        Assert.Equal(Theme.Off, ((TextButton)Hand.WaitForNode("BtnSubmit")).Color);
        Assert.Equal(0, GameEntry.RedDot.GetValue("Restaurant.CanSubmitOrder.1"));
        Assert.Equal(copper + price, Copper());
        // Whoever was served likes the player more, and not the next guest.
        Assert.Equal(
            [kind],
            ElfListManager.Instance.ChainElfFavorServerData.Values.Where(static each => each.Favor > 0).Select(static each => each.KeyChain)
        );
        Assert.All(left, static good => Assert.Equal(good.Value, GameResourceMgr.GetResourceNum(good.Key)));
        // Three guests from the preparation and this one make 4 for the day, while the count over
        // all days was 0 and becomes 1. The fourth guest also lights the dot of the daily reward.
        Assert.Equal(
            (4, 1, 1),
            (
                Restaurant.RestaurantInfo.TodayOrderCount,
                Restaurant.RestaurantInfo.AllOrderCount,
                GameEntry.RedDot.GetValue("Restaurant.DailyTaskReward")
            )
        );
        Assert.True(Restaurant.GetOrder(1)!.WaitRefreshing);
        Hand.WaitFor("a word of thanks", static () => GameEntry.Entity.All.OfType<UIElfEmojiEntity>().Any());
        // The card moves on by itself to table 2. The name is compared inside the wait, as the
        // card still shows the former guest for a while.
        Hand.WaitFor(
            "who is served next",
            static () =>
                Hand.Find("m_TxtElfName") is Text { Value: var name }
                && name == GameEntry.ConfigTable.Tables.DTElfConfig[Restaurant.GetOrder(2)!.ElfConfigId].Name
        );
        Hand.Wait(1);
        // An empty table tells the time until somebody sits there.
        Touch();
        // Says builds the text for the present second at each try, so it must match a running
        // clock and not a fixed string.
        Hand.WaitFor("the time", static () => Says(Restaurant.GetOrder(1)!.WaitEndTime));
        Hand.Wait(2);
        Hand.WaitFor("less time", static () => Says(Restaurant.GetOrder(1)!.WaitEndTime));
        Hand.WaitFor("the next guest", static () => Restaurant.RestaurantEntity!.TableOf(Restaurant.GetOrder(1)!)!.HasSeatedGuest);
        Assert.Null(Hand.Find("m_OrderDetails"));
        // Remembered to prove later that the refresh brings a different guest and not the same one
        // again.
        int guest = Restaurant.GetOrder(1)!.ElfConfigId;
        Touch();
        Hand.WaitForNode("m_OrderDetails");
        Hand.Wait(1);
        Hand.Press(Key.Escape);
        // Escape closes only the card. The form of the restaurant has to stay open, which is
        // checked next.
        Hand.WaitFor("the restaurant without the guest's card", static () => Hand.Find("m_OrderDetails") == null);
        Hand.Wait(1);
        Assert.True(GameEntry.UI.HasUIForm(UIFormId.RestaurantForm));
        Touch();
        Hand.WaitForNode("m_OrderDetails");
        Hand.Wait(1);
        // Where nobody sits.
        Hand.Tap("0.5,0.8");
        Hand.Wait(1);
        Assert.Null(Hand.Find("m_OrderDetails"));
        Touch();
        Hand.Tap("BtnRefresh");
        Hand.WaitFor("an empty table", static () => Restaurant.GetOrder(1)!.WaitRefreshing);
        Assert.NotEqual(guest, Restaurant.GetOrder(1)!.ElfConfigId);
        Hand.Wait(0.5f);
        Assert.Null(Hand.Find("m_OrderDetails"));
        // The first goal of the day is reached, and paid once.
        Hand.WaitForNode("4/4");
        // Taking the first reward raises the goal shown from 4/4 to 4/8.
        Hand.Tap("Stage1");
        Hand.WaitForNode(nameof(RewardInfoForm));
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        Hand.WaitForNode("4/8");
        Hand.Tap("Stage1");
        // Stage 1 is already paid and stage 2 needs eight guests, so neither tap may open a
        // reward.
        Hand.Tap("Stage2");
        Hand.Wait(1);
        Assert.Null(Hand.Find(nameof(RewardInfoForm)));
        Assert.Equal(0, GameEntry.RedDot.GetValue("Restaurant.DailyTaskReward"));
        // Entering again loads the figures from the server: four guests, one reward taken, and the
        // second goal as the next row.
        EnterIsland();
        Assert.Equal(
            (4, 1, 2),
            (
                Restaurant.RestaurantInfo.TodayOrderCount,
                Restaurant.RestaurantInfo.DailyTaskRewardLv,
                Restaurant.RestaurantInfo.DRDailyOrder!.RewardLv
            )
        );
        // Whoever plays past midnight begins with the first goal again, and so on the day after.
        for (int day = 0; day < 2; day++)
        {
            // Set on the client so that the condition below is false at first. On the second pass
            // the figures would otherwise still be those of a new day, and the wait would end
            // before anything had happened.
            Restaurant.RestaurantInfo.TodayOrderCount = 4;
            // Answers under way are awaited before the clock jumps, so that none from the old day
            // arrives after it.
            WaitForAnswers();
            WallClock.Skip(TimeSpan.FromDays(1));
            Hand.WaitFor(
                "a new day",
                static () =>
                    (
                        Restaurant.RestaurantInfo.TodayOrderCount,
                        Restaurant.RestaurantInfo.DailyTaskRewardLv,
                        Restaurant.RestaurantInfo.DRDailyOrder!.RewardLv
                    ) == (0, 0, 1)
            );
        }

        Assert.Empty(Errors);

        // Clicks the table's entity itself, which spares the test from moving the camera and
        // finding the point on the screen.
        static void Touch() => Restaurant.RestaurantEntity!.TableOf(Restaurant.GetOrder(1)!)!.OnClick();
        static bool Says(int time) => Hand.Find(Texts.Get("UI/Restaurant/NextGuest", TimeUtility.FormatNowLeftTime_DayCh(time))) != null;
    }

    [Fact]
    public void What_guests_and_snails_wait_for_lights_up_when_it_comes_and_pays_less_after_a_busy_day()
    {
        EnterIslandAfter(static player =>
        {
            LateGame.PrepareStreet(player, 3);
            player.Get<HomeData>().Goods.Clear();
            // Twenty guests lead to the reduced price, which the card must show further down from
            // row 20 of DTOrderReduce.
            Vantry.Server.Restaurant.Of(player).ServedToday = 20;
            // All tides of the day are over.
            player.Get<GuestTideData>().Day = World.Today;
            player
                .Get<GuestTideData>()
                .Gears.AddRange(
                    Enumerable.Range(1, 3).Select(static gear => new GUEST_TIDE_GAME_LIST { GearOrderId = gear, GuestTideCount = 1 })
                );
        });
        Hand.GoTo(Map.Cloudrow);
        var order = Restaurant.GetOrder(1)!;
        var train = BuildingMgr.Instance.GetBuild<TrainBuildItemCtrl>(BuildType.Train)!.GetOrderInfo(1)!;
        // The bubbles must exist before they are counted, or the zeros below would hold for lack
        // of any bubble.
        Hand.WaitFor(
            "the wishes",
            static () =>
                Restaurant.RestaurantEntity?.TableOf(Restaurant.GetOrder(1)!)?.HasSeatedGuest == true
                && GameEntry.Entity.All.OfType<UITrainBuildBubbleTipEntity>().Any()
        );
        Hand.Wait(1);
        Assert.Equal((0, 0, 0), Lit());
        // Covers the guest at table 1 and the first train order, so that both kinds of bubbles
        // have something to light up.
        foreach (var wish in order.OrderItemInfos.Concat(train.OrderItemInfos))
        {
            Hand.Give(wish.ConfigId, wish.NeedNum);
        }

        Hand.Wait(1);
        var lit = Lit();
        // The dot belongs to table 1 alone and is exactly 1. Other bubbles may want the same
        // goods, so for those one or more is right.
        Assert.True(lit is (1, >= 1, >= 1), $"{lit}");
        Restaurant.OpenBuildForm();
        Hand.WaitForNode(Texts.Get("Order/Busy2"));
        Restaurant.RestaurantEntity!.TableOf(order)!.OnClick();
        // The price expected on the card comes from the same rule and row as the game's, applied
        // to the full reward of the order.
        Hand.WaitForNode(
            Texts.Get(
                "UI/Restaurant/OrderPrice",
                HomeRules.OrderPrice(order.RewardInfo.Count, GameEntry.ConfigTable.Tables.DTOrderReduce[20])
            )
        );
        Assert.Empty(Errors);

        // The dot of table 1, the bright bubbles over guests and the bright bubbles at the train,
        // in this order.
        static (int, int, int) Lit() =>
            (
                GameEntry.RedDot.GetValue("Restaurant.CanSubmitOrder.1"),
                Bright<UIReataurantBuildWorkElfBubbleTipEntity>(),
                Bright<UITrainBuildBubbleTipEntity>()
            );
        // A bubble counts as bright when the first surface in it has variant 1.
        static int Bright<T>()
            where T : Entity => GameEntry.Entity.All.OfType<T>().Count(static wish => wish.Node.GetInChildren<Surface>()!.Variant == 1);
    }

    [Fact]
    public void As_soon_as_it_is_repaired_wishes_float_above_their_guests()
    {
        // The task whose jump leads to the repair of the restaurant.
        const int firstGuest = 250202;
        EnterIslandAfter(static player =>
        {
            LateGame.PrepareStreet(player, 3);
            // The rest of the street stays as prepared. Only the restaurant is set back to a house
            // of level 1 that waits for its repair.
            var house = House.All(player).Single(static each => each.Row.BuildID == HouseId.Restaurant);
            house.Item.Location = ItemLocation.ToBeRepaired;
            house.Data.Level = 1;
        });
        GameTaskMgr.Instance.TaskJump(GameEntry.ConfigTable.Tables.DTTaskDef[firstGuest]);
        Hand.WaitForNode(nameof(BuildingRestorationForm));
        Hand.Wait(1);
        Hand.Tap("BtnRestoration");
        Hand.WaitFor("the wishes", static () => GameEntry.Entity.All.OfType<UIReataurantBuildWorkElfBubbleTipEntity>().Any());
        Hand.Wait(3);
        float[] guests =
        [
            .. GameEntry.Entity.All.OfType<ReataurantBuildWorkElfEntity>().Select(static guest => guest.Node.Position.X).Order(),
        ];
        // Each bubble must have a guest less than half a unit away in X. A bubble left at another
        // place, such as the origin, would fail this.
        Assert.All(
            GameEntry.Entity.All.OfType<UIReataurantBuildWorkElfBubbleTipEntity>(),
            wish => Assert.Contains(guests, guest => MathF.Abs(guest - wish.Node.Position.X) < 0.5f)
        );
    }

    [Fact]
    public void A_tide_of_yesterday_is_paid_and_a_new_day_begins()
    {
        StartGameAfter(static player =>
        {
            LateGame.PrepareStreet(player, 3);
            var tide = player.Get<GuestTideData>();
            tide.Day = World.Today - 1;
            // The rush ended nine seconds ago and belongs to yesterday, so its result is due as
            // soon as the game starts.
            tide.EndAt = World.Now - 9;
            tide.TriggeredAt = World.Now - World.Day;
            tide.Served = 3;
            tide.Copper = 100;
            tide.Gears.Add(new GUEST_TIDE_GAME_LIST { GearOrderId = 1, GuestTideCount = 1 });
        });
        Hand.WaitForNode(nameof(GuestTideSettlementForm));
        Hand.Wait(1);
        Hand.Tap("BtnConfirm");
        Hand.WaitFor("the new day", static () => GuestTideMgr.Instance.GearId == 0);
        Hand.Wait(1);
        // The new day has set the gear to 0, and no question about a second round of yesterday's
        // rush may follow.
        Assert.Null(Hand.Find(nameof(DialogForm)));
    }

    [Fact]
    public void Nobody_is_asked_to_pay_for_a_second_round_while_the_next_rush_is_due()
    {
        EnterIslandAfter(static player =>
        {
            LateGame.PrepareStreet(player, 3);
            var tide = player.Get<GuestTideData>();
            tide.Day = World.Today;
            tide.TriggeredAt = World.Now;
            tide.EndAt = World.Now + 5;
            tide.Gears.Add(new GUEST_TIDE_GAME_LIST { GearOrderId = 1, GuestTideCount = 1 });
            // Ten guests are enough for two rushes of five. The first one ends in five seconds,
            // and the second is already due by then.
            Vantry.Server.Restaurant.Of(player).ServedToday = 10;
        });
        Hand.WaitForNode(nameof(GuestTideSettlementForm));
        Hand.Wait(1);
        Hand.Tap("BtnConfirm");
        Hand.WaitFor(
            "the next rush",
            static () =>
            {
                // Checked at each try of the wait, so a dialog that shows up only for a moment
                // fails the test too.
                Assert.False(GameEntry.UI.HasUIForm(UIFormId.DialogForm));
                return Tide.GearId == 2 && GameEntry.UI.HasUIForm(UIFormId.GuestTideForm);
            }
        );
        Assert.Empty(Errors);
    }

    /// <summary>Its button lies where the player has just served.</summary>
    [Fact]
    public void A_rush_that_a_guest_brings_shows_itself_after_a_rest()
    {
        EnterBeforeRush();
        Hand.GoTo(Map.Cloudrow);
        Hand.CloseForms();
        Restaurant.OpenBuildForm();
        Hand.WaitForNode(nameof(RestaurantForm));
        // Opens the card of table 1 directly and without its animation, as if the player had
        // touched the guest.
        Restaurant.RestaurantForm!.OpenOrder(Restaurant.GetOrder(1)!, playAnim: false);
        Hand.Wait(7);
        Hand.Tap("BtnSubmit");
        Hand.WaitFor("the rush", static () => Tide.WaitEndTime > 0);
        // The player still looks at the card for half of the time and then puts it away.
        Hand.Wait(2.5f);
        Restaurant.RestaurantForm!.OnBtnHideOrder();
        Hand.Wait(2.5f);
        // Five seconds after the rush became known its page is still closed, as only 2.5 of them
        // have passed since the card was hidden. Then it has to come by itself.
        Assert.False(GameEntry.UI.HasUIForm(UIFormId.GuestTideForm));
        Hand.WaitForNode(nameof(GuestTideForm));
        Assert.Empty(Errors);
    }

    [Fact]
    public void After_a_rush_the_bar_to_the_next_one_begins_anew()
    {
        EnterIslandAfter(static player =>
        {
            LateGame.PrepareStreet(player, 3);
            var tide = player.Get<GuestTideData>();
            tide.Day = World.Today;
            tide.TriggeredAt = World.Now;
            tide.Gears.Add(new GUEST_TIDE_GAME_LIST { GearOrderId = 1, GuestTideCount = 1 });
            // Five of the six guests belong to the first rush, so one counts for the next. The bar
            // must read 1/5 and the condition must name the four who are missing.
            Vantry.Server.Restaurant.Of(player).ServedToday = 6;
        });
        Hand.WaitFor("the former rush", static () => Tide.GearId == 1);
        GameEntry.UI.OpenUIForm(UIFormId.GuestTideForm);
        Hand.WaitForNode(Texts.Get("UI/GuestTiede/UnlockCondition", 4));
        List<Bar> bars = [];
        Hand.WaitForNode(nameof(GuestTideForm)).GetAllInChildren(bars);
        Assert.Contains(bars, static bar => bar is { Active: true, Caption: "1/5" });
    }

    [Fact]
    public void Whoever_lacks_diamonds_for_a_second_round_is_asked_again_after_a_look_at_where_to_get_some()
    {
        // Ten diamonds are fewer than the 30 a second round takes, so the confirmation leads to
        // the ways of getting more.
        EndRush(10);
        Hand.WaitForNode(nameof(ItemAccessForm));
        // The question must not come back on top of that form, only after it has been closed.
        Hand.Wait(3);
        Assert.Null(Hand.Find(nameof(DialogForm)));
        GameEntry.UI.CloseUIForm(UIFormId.ItemAccessForm);
        Hand.WaitForNode(nameof(DialogForm));
        Hand.Wait(1);
        Hand.Tap("BtnCancel");
        Hand.Wait(3);
        Assert.Null(Hand.Find(nameof(DialogForm)));
        // Declining leaves the first round as the last one played, and the ten diamonds untouched.
        Assert.Equal((1, 10), (Tide.CurrGearGameCount, UserDataManager.Instance.GetDiamond()));
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_second_round_is_also_offered_to_those_who_have_left_the_results_for_a_shop()
    {
        EnterInRush(5);
        Hand.WaitForNode(nameof(GuestTideSettlementForm));
        Hand.Wait(1);
        // The player leaves the results for the shop without confirming them, and the question has
        // to wait until the shop is closed.
        ChannelListManager.Instance.JumpUIForm(Way.Shop, 0, 0);
        Hand.WaitForNode(nameof(StoreForm));
        Hand.Wait(3);
        Assert.Null(Hand.Find(nameof(DialogForm)));
        GameEntry.UI.CloseUIForm(UIFormId.StoreForm);
        Hand.WaitForNode(nameof(DialogForm));
        Assert.Empty(Errors);
    }

    [Fact]
    public void Whoever_is_in_the_restaurant_sees_at_once_what_a_rush_has_brought()
    {
        EnterInRush(World.Hour);
        Hand.GoTo(Map.Cloudrow);
        Restaurant.OpenBuildForm();
        Hand.WaitForNode(nameof(Vantry.Game.RestaurantForm));
        // The hour that was left passes at once while the form of the restaurant is open, so the
        // results must come up over it.
        WallClock.Skip(TimeSpan.FromHours(1));
        Hand.WaitForNode(nameof(GuestTideSettlementForm));
        Hand.Wait(1);
        Hand.Tap("BtnConfirm");
        Hand.WaitForNode(nameof(DialogForm));
        Assert.Empty(Errors);
    }

    /// <summary>Either the server hasn't heard of it, or the player hasn't heard that it has begun.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_second_round_isnt_lost_with_the_connection(bool isHeard)
    {
        Proxy? proxy = null;
        // The callback runs just before the last tap, so the proxy holds back the wish for a
        // second round and not what came before.
        EndRush(
            50,
            () =>
            {
                proxy = ConnectThroughProxy();
                // Unheard means that the request doesn't reach the server. Heard means that the
                // server acts on it, but its answer is held back.
                proxy.SwallowsRequests = !isHeard;
                proxy.KeepsAnswers = true;
            }
        );
        // The proxy is made inside the callback, so it can be put under using only after EndRush
        // has returned.
        using (proxy)
        {
            Hand.Wait(1);
            Reconnect(proxy!);
            // The server knows of no second round in this case, so after the reconnection the
            // player is asked again. In the other case the round simply goes on.
            if (!isHeard)
            {
                Hand.WaitForNode(nameof(DialogForm));
                Hand.Wait(1);
                Hand.Tap("BtnConfirm");
            }

            Hand.WaitForNode(nameof(GuestTideForm));
            Hand.WaitForNode("BtnSubmit");
            // Both ways end in round 2 with 20 diamonds. The 30 are taken from the 50 once, also
            // when the confirmation was tapped twice.
            Hand.WaitFor("its price", static () => (Tide.CurrGearGameCount, UserDataManager.Instance.GetDiamond()) == (2, 20));
        }
    }

    [Fact]
    public void A_rush_whose_end_wasnt_heard_can_come_once_more()
    {
        EnterInRush(World.Hour);
        using var proxy = ConnectThroughProxy();
        proxy.KeepsAnswers = true;
        WallClock.Skip(TimeSpan.FromHours(1));
        // The client sees the end by its own clock, while what the server says about it is held
        // back by the proxy.
        Hand.WaitFor("the end", static () => Tide.GameEndTime == 0);
        Hand.Wait(1);
        Reconnect(proxy);
        // The offer of a second round must survive the reconnection, although the client missed
        // the answer to the end.
        Hand.WaitForNode(nameof(DialogForm));
    }

    /// <param name="left">The seconds until the rush ends.</param>
    private void EnterInRush(int left, int diamonds = 0) =>
        EnterIslandAfter(player =>
        {
            LateGame.PrepareStreet(player, 3);
            player[CurrencyType.Diamond] = diamonds;
            var tide = player.Get<GuestTideData>();
            tide.Day = World.Today;
            tide.TriggeredAt = World.Now;
            // A small value lets the rush end by itself while the test waits. An hour keeps it
            // open until the clock is moved.
            tide.EndAt = World.Now + left;
            // The first gear with one round played, which is why a second round later shows as a
            // count of 2.
            tide.Gears.Add(new GUEST_TIDE_GAME_LIST { GearOrderId = 1, GuestTideCount = 1 });
        });

    // A rush ends, and the player wants it once more.
    private void EndRush(int diamonds, Action? before = null)
    {
        // Takes five seconds of rush, then the results, then the question. The last confirmation
        // is the wish for another round, and before is called right ahead of it.
        EnterInRush(5, diamonds);
        Hand.WaitForNode(nameof(GuestTideSettlementForm));
        Hand.Wait(1);
        Hand.Tap("BtnConfirm");
        Hand.WaitForNode(nameof(DialogForm));
        Hand.Wait(1);
        before?.Invoke();
        Hand.Tap("BtnConfirm");
    }

    [Fact]
    public void A_rush_is_let_in_served_and_paid_and_comes_once_more_for_diamonds()
    {
        EnterIslandAfter(static player =>
        {
            LateGame.PrepareStreet(player, 3);
            player[CurrencyType.Diamond] = 50;
            // Four guests were served, so the one served by the call below is the fifth and brings
            // the rush.
            Vantry.Server.Restaurant.Of(player).ServedToday = 4;
        });
        Restaurant.SubmitOrder(1, null);
        Hand.WaitForNode(nameof(GuestTideForm));
        Hand.WaitFor("how long they wait", Says);
        Hand.Wait(2);
        Hand.WaitFor("less time", Says);
        // Until this tap the guests wait outside, and the page counts down the time they do so.
        Hand.Tap("m_BtnPickup");
        // The count of served guests runs along with the loop, so each pass proves exactly one
        // more guest. The stock is read anew each time, as each guest takes something.
        for (int served = 1; served <= 5; served++)
        {
            int goods = Goods();
            Hand.Wait(1);
            Hand.Tap("BtnSubmit");
            Hand.WaitFor("a guest who is served", () => Tide.OrderCompleteNum == served);
            Assert.True(Goods() < goods);
            Hand.WaitForNode(Texts.Get("UI/GuestTiede/ServeCount", served));
            Hand.WaitForNode($"x{Tide.CopperCoinRewardNum}");
        }

        // The next one waits while the player fetches what it wants.
        Hand.Wait(1);
        // The wish is kept as text and compared after each visit.
        string wish = Wish();
        // Opened four times, since a wish drawn anew could by chance be the same after one visit.
        for (int visit = 0; visit < 4; visit++)
        {
            GameEntry.UI.CloseUIForm(UIFormId.GuestTideForm);
            Hand.Wait(1);
            GameEntry.UI.OpenUIForm(UIFormId.GuestTideForm);
            Hand.Wait(1);
            Assert.Equal(wish, Wish());
        }

        int copper = Copper();
        int earned = Tide.CopperCoinRewardNum;
        WallClock.Skip(TimeSpan.FromHours(1));
        Hand.WaitForNode(nameof(GuestTideSettlementForm));
        // A tenth is added to what the rush has earned, and fractions are rounded up: 101 earned
        // coppers become 112. The purse is read before the clock jumps, so nothing else counts.
        Assert.Equal(copper + (int)MathF.Ceiling(earned * 1.1f), Copper());
        Hand.Wait(1);
        Hand.Tap("BtnConfirm");
        Hand.WaitForNode(nameof(DialogForm));
        Hand.Wait(1);
        Hand.Tap("BtnConfirm");
        // The second round begins with no guest served, and the price of 30 has left 20 of the 50
        // diamonds.
        Hand.WaitFor("the same once more", static () => Tide is { CurrGearGameCount: 2, OrderCompleteNum: 0 });
        Assert.Equal(20, UserDataManager.Instance.GetDiamond());
        Hand.WaitForNode("BtnSubmit");
        Hand.WaitForNode(Texts.Get("UI/GuestTiede/ServeCount", 0));
        Assert.Empty(Errors);

        static bool Says() => Hand.Find(Texts.Get("UI/GuestTiede/WaitTime", TimeUtility.FormatNowLeftTime_DayCh(Tide.WaitEndTime))) != null;
        // The text around the first required item on the page, which names the wish of the guest
        // whose turn it is.
        static string Wish() => FormText.Of(Hand.Find(nameof(GuestTideForm))!.GetInChildren<RequiredItem>()!.Parent as UINode);
        // Sums the stock over the rows of home items, so the test needn't know which good the
        // guest has taken.
        static int Goods() => GameEntry.ConfigTable.Tables.DTHomeItemDef.DataList.Sum(static row => GameResourceMgr.GetResourceNum(row.ID));
    }

    [Fact]
    public void Guests_of_a_rush_who_want_the_same_find_it_only_once_however_late_the_answer()
    {
        EnterInRush(World.Hour);
        using var proxy = ConnectThroughProxy();
        GameEntry.UI.CloseUIForm(UIFormId.GuestTideForm);
        var order = GameEntry.ConfigTable.Tables.DTOrderDef[Tide.OrderIds[0]];
        // The greatest number the order may ask for, so that the stock put in place covers it
        // whatever was drawn.
        int count = order.CountRange.Max();
        Stack(count);
        // Held back only now, because the push that brings the goods has to get through first.
        proxy.KeepsAnswers = true;
        Tide.SubmitOrder(order.ID, count, null);
        // The goods are gone from the client's count while the answer is still missing. Otherwise
        // a second guest who wants the same would seem to be served from them.
        Assert.Equal(0, Stock());
        proxy.KeepsAnswers = false;
        Hand.WaitFor("a guest who is served", static () => Tide.OrderCompleteNum == 1);
        // After the answer the count and the warehouse agree on 0, so the goods weren't taken off
        // twice.
        Assert.Equal((0, 0), (Stock(), BuildingMgr.Instance.WarehouseInfo!.GetPropCount(order.ItemID)));
        // Who can't be served takes nothing.
        Stack(count);
        bool isAnswered = false;
        // Asks for 100 more than there are, which the server must refuse.
        Tide.SubmitOrder(order.ID, count + 100, () => isAnswered = true);
        // While the request is open the count stops at 0 and doesn't fall to -100.
        Assert.Equal(0, Stock());
        Hand.WaitFor("the refusal", () => isAnswered);
        // The refusal gives back what was held for the request, so the full count is there again.
        Assert.Equal(count, Stock());

        int Stock() => GameResourceMgr.GetResourceNum(order.ItemID);
        void Stack(int goods)
        {
            ActOnServer(player =>
            {
                var push = new User.S_PUSH_RESOURCE { Resource = new CommonMap.RESOURCE() };
                // Gives the difference to the wanted stock, which may be negative: with 7 there
                // and 4 wanted it is -3.
                player.Give(order.ItemID, goods - player.CountOf(order.ItemID), push.Resource);
                player.Pushes.Add(push);
            });
            // The push arrives later than the change on the server, so the client has to know of
            // it before the test goes on.
            Hand.WaitFor("the goods", () => Stock() == goods);
        }
    }

    /// <summary>The rush has its buttons where "Serve" is.</summary>
    [Fact]
    public void A_rush_comes_to_the_restaurant_between_no_two_guests()
    {
        EnterBeforeRush();
        Hand.GoTo(Map.Cloudrow);
        // Each order must have its guest seated, so that several can be served one after the other
        // in the loop.
        Hand.WaitFor(
            "the guests",
            static () =>
                Restaurant.RestaurantInfo.Orders.Values.All(static order =>
                    Restaurant.RestaurantEntity?.TableOf(order)?.HasSeatedGuest == true
                )
        );
        Restaurant.OpenBuildForm();
        Hand.WaitForNode(nameof(Vantry.Game.RestaurantForm));
        Restaurant.RestaurantEntity!.TableOf(Restaurant.RestaurantEntity.FirstWaitingOrder!)!.OnClick();
        int served = 0;
        // Ends when no guest is left or the first one can't be served. The pattern reads the order
        // anew for each pass, so order is the guest whose card is open now.
        while (Restaurant.RestaurantEntity.FirstWaitingOrder is { IsMeet: true } order)
        {
            Hand.WaitForNode("BtnSubmit");
            // Somebody reads what the guest wants.
            Hand.Wait(2.5f);
            // The rush already waits after the first guest, but it must not put its page over the
            // next one's card.
            Assert.False(GameEntry.UI.HasUIForm(UIFormId.GuestTideForm));
            Hand.Tap("BtnSubmit");
            Hand.WaitFor("the thanks", () => order.WaitRefreshing);
            // Either there is nobody left to serve and the button is gone, or another guest is
            // first in line.
            Hand.WaitFor(
                "the next guest",
                () => Hand.Find("BtnSubmit") == null || Restaurant.RestaurantEntity.FirstWaitingOrder is { } next && next != order
            );
            Hand.Wait(2.6f);
            served++;
        }

        // More than one guest must have been served, or there was no gap between two guests in
        // which the rush could have come.
        Assert.True(served > 1 && Tide.WaitEndTime > 0, $"{served}");
        // Whoever stays there sees it soon.
        Hand.WaitForNode("m_BtnPickup");
        // The page of the rush lies over the restaurant and doesn't close it.
        Assert.True(GameEntry.UI.HasUIForm(UIFormId.RestaurantForm));
        Assert.Empty(Errors);
    }

    [Theory]
    [InlineData("m_BtnPickup")]
    [InlineData("m_BtnWaiting")]
    public void A_rush_that_was_answered_before_its_turn_doesnt_come_up_again(string answer)
    {
        EnterBeforeRush();
        // With the settings open the rush isn't shown by itself, so it can be answered before its
        // turn.
        Hand.Open(UIFormId.SettingForm);
        Restaurant.SubmitOrder(1, null);
        Hand.WaitFor("the guests", static () => Tide.WaitEndTime > 0);
        // Opened by hand, ahead of the moment at which the game would have shown it.
        GameEntry.UI.OpenUIForm(UIFormId.GuestTideForm);
        Hand.Wait(1);
        Hand.Tap(answer);
        Hand.Wait(1);
        GameEntry.UI.CloseUIForm(UIFormId.GuestTideForm);
        GameEntry.UI.CloseUIForm(UIFormId.SettingForm);
        // Nothing else is open now, so a showing that is still due would come up within this time.
        Hand.Wait(3);
        Assert.False(GameEntry.UI.HasUIForm(UIFormId.GuestTideForm));
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_rush_that_was_let_in_unheard_takes_the_place_of_its_waiting_page()
    {
        EnterBeforeRush();
        Hand.GoTo(Map.Cloudrow);
        Restaurant.OpenBuildForm();
        Hand.WaitForNode(nameof(Vantry.Game.RestaurantForm));
        // It also comes to somebody who leaves a guest's card open.
        Hand.WaitFor(
            "the guests",
            static () =>
                new[] { 1, 2 }.All(static table =>
                    Restaurant.RestaurantEntity?.TableOf(Restaurant.GetOrder(table)!)?.HasSeatedGuest == true
                )
        );
        // The card of table 2 stays open while table 1 is served by a direct call, so the rush
        // arrives over an open card.
        Restaurant.RestaurantEntity!.TableOf(Restaurant.GetOrder(2)!)!.OnClick();
        Hand.WaitForNode("m_OrderDetails");
        Restaurant.SubmitOrder(1, null);
        Hand.WaitForNode("m_BtnPickup");
        using var proxy = ConnectThroughProxy();
        // The server gets the tap that lets the guests in, but the client doesn't hear that they
        // have come.
        proxy.KeepsAnswers = true;
        Hand.Wait(1);
        Hand.Tap("m_BtnPickup");
        Hand.Wait(1);
        // Only the state fetched on reconnecting tells the client that the rush runs, and the page
        // for serving has to replace the waiting one.
        Reconnect(proxy);
        Hand.WaitForNode("BtnSubmit");
        Assert.True(GameEntry.UI.HasUIForm(UIFormId.RestaurantForm));
    }

    [Fact]
    public void Guests_of_a_rush_want_what_is_new_since_they_came()
    {
        EnterBeforeRush();
        Restaurant.SubmitOrder(1, null);
        Hand.WaitForNode(nameof(GuestTideForm));
        var patch = BuildingMgr.Instance.GetBuild<ProductBuildItemCtrl>(HouseId.Patch)!;
        int level = patch.BuildInfo.Level + 1;
        // What the patch learns at its next level. Single demands that this is exactly one item.
        int newest = GameEntry.ConfigTable.Tables.DTBuildLevel.Get(HouseId.Patch, level)!.UnlockItem.Single();
        // The level rises while the guests still wait outside, so the new item was unknown when
        // the rush arrived.
        patch.BuildLevelUp();
        Hand.WaitFor("the next level", () => patch.BuildInfo.Level == level);
        Hand.WaitForNode(nameof(BuildCongratulationLevelUpForm));
        GameEntry.UI.CloseUIForm(UIFormId.BuildCongratulationLevelUpForm);
        Hand.Tap("m_BtnPickup");
        // The orders looked at are those after the guests were let in, and one of them has to ask
        // for the new item.
        Hand.WaitFor("the new wish", () => Tide.OrderIds.Exists(id => GameEntry.ConfigTable.Tables.DTOrderDef[id].ItemID == newest));
        Assert.Empty(Errors);
    }

    [Theory]
    [InlineData(0.3f, 4.5f)]
    [InlineData(-2.08f, -4.3f)]
    public void Before_there_are_feasts_and_tides_the_whole_house_leads_to_its_guests(float x, float y)
    {
        EnterIslandAfter(static player =>
        {
            LateGame.PrepareStreet(player, 1);
            player.Data.Level = 15;
        });
        Hand.GoTo(Map.Cloudrow);
        var house = Restaurant.RestaurantEntity!.Node;
        GameEntry.CameraManager.SetCamera(house.Position.ToVector2());
        Hand.Wait(1);
        // The two points are given relative to the house, so they hit the same parts of it
        // wherever it stands in the street.
        TapMap(Camera.Main.WorldToScreen(house.ToWorld(new Vector2(x, y))));
        Hand.WaitForNode(nameof(Vantry.Game.RestaurantForm));
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_feast_is_laid_paid_as_promised_and_the_next_guest_can_be_hurried()
    {
        EnterIslandAfter(static player =>
        {
            LateGame.PrepareStreet(player, 3);
            // Exactly one ticket, so that its use at the end must leave 0.
            player[CurrencyType.FeastTicket] = 1;
            foreach (var row in World.Tables.DTCookbook.DataList)
            {
                // Twenty of each dish, so that the feast can be laid without cooking.
                player.Give(row.FoodID, 20, new CommonMap.RESOURCE());
            }
        });
        Hand.GoTo(Map.Cloudrow);
        var info = Restaurant.RestaurantInfo;
        Hand.WaitFor("the feasts", () => info.FeastOrders.Count > 0);
        int copper = Copper();
        int feasts = info.RemainingFeastNum;
        int order = info.FeastOrders.Keys.First();
        // Nobody is served when none is left.
        foreach (int left in (int[])[0, feasts])
        {
            // First 0 and then the true number, so the loop also leaves the client's data as it
            // was. OnAddFeastNum brings the dot up to date after the change.
            info.RemainingFeastNum = left;
            Restaurant.OnAddFeastNum();
            Assert.Equal(left > 0 ? 1 : 0, GameEntry.RedDot.GetValue($"Feast.CanSubmitOrder.{order}"));
        }

        EntranceMgr.Instance.OpenUIForm(GameFunctionType.Feast);
        Hand.WaitForNode(nameof(FeastForm));
        Hand.Wait(1);
        Hand.Tap($"Feast{order}");
        Hand.WaitForNode(nameof(FeastDetailsForm));
        Hand.Wait(1);
        var dish = info.FeastOrders[order].OrderItemInfos[0];
        Hand.Tap($"Dish{dish.DRCookbook.FoodID}");
        Hand.Tap("BtnSubtract");
        // The button for taking back is there only while a plate lies on the table, so its absence
        // shows that the plate is gone.
        Hand.WaitFor("the plate back", static () => Hand.Find("BtnSubtract") == null);
        Hand.Tap("BtnAutoSelect");
        Hand.WaitForNode($"{dish.NeedNum}/{dish.NeedNum}");
        // Read before the feast is submitted, because the promise can only be compared while the
        // form still shows it.
        int[] promised = Numbers("m_BasicReward");
        int[] besides = Numbers("m_PerfectReward");
        Hand.Tap("BtnSubmit");
        Hand.WaitFor("the end of the feast", () => info.RemainingFeastNum == feasts - 1);
        // The copper must have grown by one number of the basic row plus one of the perfect row.
        // With 100 and 5 promised and 20 besides, 120 or 25 would do, as the texts don't tell
        // which number is copper.
        Hand.WaitFor("the copper", () => Copper() > copper);
        // Each dish was perfect, which is paid besides.
        Assert.Contains(Copper() - copper, promised.SelectMany(one => besides.Select(other => one + other)));
        Assert.False(GameEntry.UI.HasUIForm(UIFormId.FeastForm));

        GameEntry.UI.CloseUIForm(UIGroupId.Dialog);
        Hand.Wait(1);
        EntranceMgr.Instance.OpenUIForm(GameFunctionType.Feast);
        Hand.WaitForNode(Texts.Get("UI/Feast/FeastNum", feasts - 1, feasts));
        Hand.Tap($"Feast{order}");
        Hand.Tap("BtnRefreshOrder");
        Hand.WaitForNode(nameof(DialogForm));
        Hand.Tap("BtnConfirm");
        // The guest who was sent away leaves a gap in which the order can't be served, so its dot
        // goes out.
        Hand.WaitFor("somebody else on the way", () => info.FeastOrders[order].WaitRefreshing);
        Assert.Equal(0, GameEntry.RedDot.GetValue($"Feast.CanSubmitOrder.{order}"));
        int hurry = UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.SpeedUpTime);
        Hand.Tap("BtnSpeedUp");
        Hand.WaitForNode(nameof(SpeedUpTimeUsageForm));
        Hand.Wait(1);
        Hand.Tap("m_BtnUse");
        Hand.WaitFor("the next guest", () => !info.FeastOrders[order].WaitRefreshing);
        Assert.True(UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.SpeedUpTime) < hurry);
        Hand.WaitForNode($"Feast{order}");
        // One recovery time passes, which brings the number from one below the full count back to
        // it.
        WallClock.Skip(TimeSpan.FromSeconds(GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.FeastNumRecoverCD));
        Hand.WaitForNode(Texts.Get("UI/Feast/FeastNum", feasts, feasts));
        Hand.Tap("BtnAddFeastNum");
        Hand.WaitForNode(nameof(ItemInterfaceForm));
        Hand.Wait(1);
        Hand.Tap(Texts.Get("Common/Btn/Use"));
        // A ticket goes beyond the full count, such as 4 of 3, and isn't cut off there.
        Hand.WaitForNode(Texts.Get("UI/Feast/FeastNum", feasts + 1, feasts));
        Assert.Equal((feasts + 1, 0), (info.RemainingFeastNum, UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.FeastTicket)));
        Assert.Empty(Errors);

        int[] Numbers(string row)
        {
            List<Text> texts = [];
            Hand.WaitForNode(row).GetAllInChildren(texts);
            // Only texts made of digits count as rewards. Labels and signs in the row are left
            // out.
            return [.. texts.Where(static text => text.Value.All(char.IsDigit)).Select(static text => int.Parse(text.Value))];
        }
    }

    [Fact]
    public void Whoever_comes_to_a_feast_while_another_guest_eats_has_the_next_seat()
    {
        EnterIslandAfter(static player => LateGame.PrepareStreet(player, 3));
        Hand.GoTo(Map.Cloudrow);
        int[] guests = [100101, 100201];
        HashSet<int> seated = [];
        // Both guests are sent at the same moment, so they compete for the one seat.
        Array.ForEach(guests, Restaurant.RestaurantEntity!.Box!.ReceivingLheClient);
        Hand.WaitFor(
            "both guests",
            () =>
            {
                // Whoever sits at the feast hangs under the node named Feast, and guests elsewhere
                // in the restaurant don't count.
                int[] now =
                [
                    .. GameEntry
                        .Entity.All.OfType<ReataurantBuildWorkElfEntity>()
                        .Where(static guest => guest.Node.Parent?.Name == "Feast")
                        .Select(static guest => guest.ElfDef.ID),
                ];
                // Checked at each try: two at once would mean that they share the seat.
                Assert.True(now.Length < 2);
                seated.UnionWith(now);
                // The set gathers guests over the tries, as the first has left before the second
                // sits down. It must hold exactly these two.
                return seated.SetEquals(guests);
            }
        );
        Assert.Empty(Errors);
    }

    [Fact]
    public void Feasts_are_still_ordered_after_the_server_has_refused_something()
    {
        EnterIslandAfter(static player => LateGame.PrepareStreet(player, 3));
        Hand.GoTo(Map.Cloudrow);
        Hand.WaitFor("the feasts", static () => Restaurant.RestaurantInfo.FeastOrders.Count > 0);
        // Kept to tell by reference when the client has replaced its data after the refusal.
        var known = Restaurant.RestaurantInfo;
        // The second guest is on the way, and can't be sent back.
        Restaurant.RefreshFeastOrder(1);
        Hand.WaitFor("the exchange", () => known.FeastOrders[1].WaitRefreshing);
        // The guest of order 1 is already being exchanged, so the server refuses this second
        // request.
        Restaurant.RefreshFeastOrder(1);
        Hand.WaitFor(
            "the feasts as the server has them",
            () => Restaurant.RestaurantInfo != known && Restaurant.RestaurantInfo.FeastOrders.Count > 0
        );
        // The new data still has the first exchange under way, so the refusal hasn't undone it.
        Assert.True(Restaurant.RestaurantInfo.FeastOrders[1].WaitRefreshing);
    }

    private static int Copper() => UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.CopperCoin);

    // The next guest who is served brings others.
    private void EnterBeforeRush() =>
        EnterIslandAfter(static player =>
        {
            LateGame.PrepareStreet(player, 3);
            // Four guests served today, one short of the five that bring the first rush.
            Vantry.Server.Restaurant.Of(player).ServedToday = 4;
        });
}
