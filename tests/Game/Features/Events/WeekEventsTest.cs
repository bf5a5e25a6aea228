using CommonMap;
using Vantry.Config;
using Vantry.Game;
using Vantry.Workbench;

namespace Vantry.Tests.Game;

/// <summary>Events of single weeks by hand: they begin while somebody plays, pay once, and end under an open page.</summary>
public sealed class WeekEventsTest : EventTest
{
    private static int Grass => UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.YingCao);

    [Fact]
    public void Glow_grass_flies_to_the_bag_and_buys_a_treasure_until_the_market_folds_up()
    {
        EnterIslandAfter(static player => player.Data.Level = 26);
        var market = BeginEvent<WeeklyRoutineActivity>();
        var source = market.ActivityInfo!.sourceList.First(static source => source.Category > 0);
        int kind = GameEntry.ConfigTable.Tables.DTItemDef.DataList.First(row => row.Categories.Contains((Categories)source.Category)).ID;
        List<float> flights = [];
        // Whoever merges that much may find a coin of the plot, too.
        using var listening = new Listener<ActivityDropEventArgs>(e =>
            flights.AddRange(e.DropType == ActivityDropType.MainPlot ? [] : [e.delay])
        );
        ActOnServer(player => player.ReportDeed((Condition)source.Condition, kind, 2000, new COORD { X = -10, Y = 12 }));
        Hand.WaitFor("grass", static () => Grass == 60);
        Hand.WaitFor("what flies", () => flights.Count > 0);
        Assert.Equal([0, 0.1f, 0.2f, 0.3f, 0.4f], flights);

        // The last is the dearest.
        OpenEventPage(market);
        Hand.Tap("BtnExchange");
        Hand.WaitForNode("Glow Grass");
        Hand.Give((int)CurrencyType.YingCao, 100);
        OpenEventPage(market);
        Hand.Tap("BtnExchange");
        Hand.WaitForNode("RewardInfoForm");
        int left = 160 - market.ActivityInfo.greatRewardList[2].NeedQuantity;
        Assert.Equal((true, left), (market.ActivityInfo.greatRewardList[2].IsBuy, Grass));
        EnterIsland();
        market = ActivityMgr.Instance.Get<WeeklyRoutineActivity>();
        Assert.Equal((true, left), (market.ActivityInfo!.greatRewardList[2].IsBuy, Grass));

        // Two at once of what is cheapest.
        var ware = market.ActivityInfo.shopList.Where(static ware => ware.Limit > 2).MinBy(static ware => ware.NeedQuantity)!;
        market.C_ACTIVITY_WEEK_NORMAL_SHOP_BUY(ware.IndexId, 2);
        Hand.WaitFor("two", () => Grass == left - 2 * ware.NeedQuantity);
        Assert.Equal(2, ware.BuyCount);
        var advert = market.Packs.packList.Find(static pack => pack.IsForAdvert)!;
        var mark = market.RedDot!.GetChild("Shop")!.GetChild($"{advert.Id}")!;
        Assert.Equal(1, mark.Value);
        GameEntry.Event.Fire(this, RefreshShopItemEventArgs.Create(advert.Id, advert.BuyCount + advert.Left));
        Hand.WaitFor("nothing more", () => mark.Value == 0);
        OpenEventPage(market);
        Hand.WaitForNode(Texts.Get("Common/Quota", ware.Limit - 2, ware.Limit));
        EndEvent(market);
    }

    [Fact]
    public void Coins_of_the_plot_fly_from_where_they_were_found()
    {
        const int shell = 210101;
        EnterIslandAfter(static player => player.Data.Level = Levels.Of(GameFunctionType.MainPlot));
        int flights = 0;
        using var listening = new Listener<ActivityDropEventArgs>(e => flights += e.DropType == ActivityDropType.MainPlot ? 1 : 0);
        ActOnServer(static player =>
        {
            while (!player.Pushes.OfType<Activity.S_ACTIVITY_PROP_DROP>().Any())
            {
                player.ReportDeed(Condition.Match, shell, place: new CommonMap.COORD { X = -10, Y = 12 });
            }
        });
        Hand.WaitFor("a coin", static () => UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.MainPlotCoin) > 0);
        Hand.WaitFor("what flies", () => flights > 0);
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_card_is_handed_in_at_once_and_the_next_one_lies_there()
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = 26;
            player[CurrencyType.Gold] = 9000;
            foreach (var order in World.Tables.DTBingoOrder.DataList.Where(static order => order.Layer == 1 && order.ItemID > 1000))
            {
                for (int i = 0; i < order.ItemCount; i++)
                {
                    player
                        .Get<Vantry.Server.BagData>()
                        .Things.Add(
                            new Vantry.Server.PackedData
                            {
                                Item = new ITEM { ItemId = player.NewId(), ConfigId = (uint)order.ItemID },
                            }
                        );
                }
            }
        });
        var bingo = BeginEvent<BingoActivity>();
        Assert.Equal(1, bingo.RedDot!.GetChild("Submit")!.Value);
        OpenEventPage(bingo);
        // One by itself first.
        Hand.Tap("BingoItem");
        Hand.Wait(1);
        Hand.Tap("BtnConfirm");
        Hand.WaitFor("the first", () => bingo.ActivityInfo!.bingoOrderIds.Count == 1);
        RecordPage();
        Hand.Wait(2);
        Hand.Tap("BtnSubmitAll");
        Hand.Wait(1);
        Hand.Tap("BtnConfirm");
        Hand.WaitForNode("RewardInfoForm");
        // The next card comes, but doesn't turn up before its predecessor's gains were looked at.
        Hand.WaitFor("the next card", () => bingo.ActivityInfo is { layerCount: 2, bingoOrderIds.Count: 0 });
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        WaitForSound(SoundId.FieldTurns);
        Hand.WaitForNode("Card 2 of 2");
        RecordPage();
        // Nothing else on the first card brings coins for the claw.
        Assert.Equal(2, UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.EggCoin));
        EndEvent(bingo);
    }

    [Fact]
    public void The_gift_for_five_tasks_of_a_challenge_is_marked_until_it_is_taken()
    {
        EnterIslandAfter(static player => player.Data.Level = 26);
        var challenge = BeginEvent<SevenDaysTaskActivity>();
        ActOnServer(static player =>
        {
            foreach (var task in player.Get<Vantry.Server.SevenDayChallengeData>().Tasks.Take(4))
            {
                task.IsClaimed = true;
            }
        });
        WallClock.Skip(TimeSpan.FromDays(1));
        Hand.WaitFor("the second day", () => challenge.ActivityInfo is { FinishTaskCount: 4 } info && info.Day(2) != null);
        Assert.Equal(0, Mark());
        ActOnServer(static player =>
        {
            var asked = Vantry
                .Server.Tasks.RowOf(
                    player
                        .Get<Vantry.Server.SevenDayChallengeData>()
                        .Tasks.First(static task =>
                            !task.IsClaimed && !TaskRules.IsState(Vantry.Server.Tasks.RowOf(task.TaskId)!.TaskCondition!.Condition)
                        )
                        .TaskId
                )!
                .TaskCondition!;
            player.ReportDeed(
                asked.Condition,
                World
                    .Tables.DTItemDef.DataList.Select(static row => row.ID)
                    .Append(asked.A ?? 0)
                    .First(id => Vantry.Server.Tasks.AppliesTo(asked, id)),
                asked.C
            );
        });
        Hand.WaitFor("a task", () => challenge.isDayHaveReward(2));
        OpenEventPage(challenge);
        Hand.Tap("BtnReceive");
        Hand.WaitForNode("RewardInfoForm");
        Assert.Equal(1, Mark());
        OpenEventPage(challenge);
        Hand.Tap("Step5");
        Hand.WaitForNode("RewardInfoForm");
        Assert.Equal(0, Mark());
        EnterIsland();
        challenge = ActivityMgr.Instance.Get<SevenDaysTaskActivity>();
        Assert.Equal(0, Mark());
        EndEvent(challenge);

        int Mark() => challenge.RedDot!.GetChild("extra")!.Value;
    }

    [Fact]
    public void Small_games_that_were_won_are_ticked_and_the_next_one_waits()
    {
        EnterIslandAfter(static player => player.Data.Level = 26);
        var games = BeginEvent<ThemedEventGameActivity>();
        OpenEventPage(games);
        Hand.Tap("m_BtnPlay");
        new MiniGamePlayer(Hand).Play();
        Hand.WaitFor("the first", () => games.ActivityInfo!.UnlockGameIds.Count == 1);
        Hand.WaitForNode("Play no. 2");
        EnterIsland();
        games = ActivityMgr.Instance.Get<ThemedEventGameActivity>();
        Assert.Equal(games.ActivityInfo!.Row.EasyGameList[..1], games.ActivityInfo.UnlockGameIds);
        OpenEventPage(games);
        Hand.WaitForNode("Play no. 2");
        // What was asked for meanwhile is paid.
        ActOnServer(static player =>
            player
                .Get<Vantry.Server.ThemedGameData>()
                .Tasks.ToList()
                .ForEach(static task => task.Count = Vantry.Server.Tasks.GoalOf(task.TaskId))
        );
        games.Refresh();
        Hand.WaitFor("their mark", () => Tasks() == 1);
        games.C_ACTIVITY_THEMED_EVENT_GAME_REWARD(static () => { });
        Hand.WaitForNode("RewardInfoForm");
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        Assert.Equal(0, Tasks());
        EndEvent(games);

        int Tasks() => games.RedDot!.GetChild($"{games.ActivityInfo!.ThemedEventGameGroupGameId}")!.Value;
    }

    [Fact]
    public void The_drum_turns_once_for_each_price_that_was_paid()
    {
        EnterIslandAfter(static player => player.Data.Level = Levels.Of(GameFunctionType.CumulativeRecharge));
        var drums = BeginEvent<CumulativeRechargeActivity>();
        // Any draw may bring the egg, and then they count anew.
        string Egg() => Texts.Get("UI/CuRecharge/Note1", drums.ActivityInfo!.LotteryInfo[0].GrandPrizeCount);
        OpenEventPage(drums, Egg());
        Hand.WaitForNode("BtnJump");
        ActOnServer(static player =>
        {
            player.Get<Vantry.Server.OrdersData>().Sum += 30;
            player.ReportDeed(Condition.Buy, World.Tables.DTProduct.DataList.First(Vantry.Server.Purchases.IsForMoney).ID);
        });
        Hand.WaitFor("two draws", () => drums.ActivityInfo!.LotteryInfo[0].RemainingAttempts == 2);
        Assert.All(
            drums.ActivityPoolDetails,
            static drum => Assert.Equal(100, drum.QualityDic.Values.Sum(static prizes => prizes.Sum(static prize => prize.m_ItemGaiLv)), 2)
        );
        Hand.Tap("BtnDraw");
        Hand.WaitForNode("RewardInfoForm");
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        Hand.Wait(1);
        RecordPage(Egg());
        List<UIEffectItem> lights = [];
        Hand.WaitForNode("ActivityRegularContainerForm").GetAllInChildren(lights);
        Assert.Empty(lights);
        Assert.Equal((1, 1), (drums.ActivityInfo!.LotteryInfo[0].RemainingAttempts, drums.ActivityInfo.LotteryInfo[0].UsageCount));
        // Whoever leaves while it turns has it all the same.
        Hand.Tap("BtnDraw");
        Hand.WaitFor("the answer", () => drums.ActivityInfo.LotteryInfo[0].UsageCount == 2);
        GameEntry.UI.CloseUIForm(UIFormId.ActivityRegularContainerForm);
        Hand.WaitForNode("RewardInfoForm");
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        OpenEventPage(drums, Egg());
        Hand.WaitForNode("BtnJump");
        EndEvent(drums);
    }

    [Fact]
    public void What_was_met_is_hung_up_and_the_rest_tells_what_it_would_bring()
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = 26;
            player.Get<Vantry.Server.HandbookData>().Met[211002] = player.Get<Vantry.Server.HandbookData>().Met[211202] = true;
        });
        var sky = BeginEvent<WeatherActivity>();
        Assert.Equal(1, sky.RedDot!.GetChild("Fill")!.Value);
        OpenEventPage(sky);
        Hand.Tap("WeatherActivityItem");
        Hand.WaitForNode("RewardInfoForm");
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        RecordPage();
        Assert.Equal((true, 0), (sky.ActivityInfo!.fillList[^1].IsFill, sky.RedDot.GetChild("Fill")!.Value));
        EndEvent(sky);
    }

    [Fact]
    public void A_day_of_the_fortnight_that_was_taken_still_tells_how_much_it_brought()
    {
        EnterIslandAfter(static player => player.Data.Level = 26);
        var days = BeginEvent<FourteenDaysSignInActivity>();
        GameEntry.UI.OpenUIForm(UIFormId.ActivityRegularContainerForm, new ActivityBaseViewParam(days.ActivityType));
        var dot = days.RedDot!.GetChild(nameof(GameFunctionType.FourteenDaysSignIn))!;
        Assert.Equal(1, dot.Value);
        Hand.Tap("m_BtnReceive");
        Hand.WaitForNode("RewardInfoForm");
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        Hand.Wait(1);
        Assert.Equal(0, dot.Value);
        Hand.Tap("Day 1");
        var gift = RewardInfoManager.GetRewardInfoByRewardGroupIdList(days.ActivityInfo!.drDaysSignIns[0].RewardItem)[0];
        Hand.Wait(1);
        List<CommonEntityUIItem> shown = [];
        Hand.WaitForNode("ItemAccessForm").GetAllInChildren(shown);
        Assert.Contains(shown, item => item.Params.EntityNum == gift.Count);
        Assert.Empty(Errors);
    }

    private sealed class Listener<T> : IDisposable
        where T : GameEvent<T>, new()
    {
        private readonly Scope m_Scope = new("Listener");

        public Listener(Action<T> hear) => m_Scope.Subscribe(hear);

        public void Dispose() => m_Scope.End();
    }
}
