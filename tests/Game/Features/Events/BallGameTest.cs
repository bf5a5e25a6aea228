/*
 * Plays the ball game by hand and compares the client's archive of it with the server's
 * BallGameData. Begin moves the clock into the week of the game and opens the board, and Drop lets
 * one ball fall; both need a player who has entered the island. Tests of a bad connection put the
 * proxy in after Begin and then hold back, spoil or lose messages to see that moves and energy
 * still agree on both sides. Others move the clock past a day or the settlement. The speed test
 * uses a PhysicsBoard alone, without player or server.
 */
using System.Diagnostics;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

/// <summary>The ball game by hand.</summary>
public sealed class BallGameTest : PlayTest
{
    /// <summary>
    /// Looked up anew at each use, so it also gives the right one after a restart, when an archive
    /// kept in a variable could be that of the earlier run.
    /// </summary>
    private static MatchSuperElevenActivity Activity => ActivityMgr.Instance.Get<MatchSuperElevenActivity>();

    [Fact]
    public void Two_of_a_kind_become_a_larger_one_and_the_same_board_is_there_after_a_restart()
    {
        // The level is the one that opens the game. There is one of each tool, so a count of 0
        // shows later that the swap was paid.
        EnterIslandAfter(static player =>
            (player.Data.Level, player[CurrencyType.MatchSuperElevenEliminateItem], player[CurrencyType.MatchSuperElevenSwitchItem]) = (
                Levels.Of(GameFunctionType.MatchSuperEleven),
                1,
                1
            )
        );
        Begin();
        for (int i = 0; i < 7; i++)
        {
            // The places run from 0.3 to 0.72 of the width, so the balls lie side by side and some
            // of a kind can meet.
            Drop(0.3f + i * 0.07f);
        }

        var game = Activity.Archives[1];
        Assert.Equal(7, game.StepCount);
        Hand.WaitFor("points", () => game.Points > 0);
        // A pin takes the sleeper that it is put on, once nobody rolls about any more.
        var sleepers = Hand.WaitForNode("Sleepers").Children.OfType<SyntheticBigWatermelonFormFruits>().ToArray();
        Hand.WaitFor("rest", () => !sleepers.Any(static each => each.IsColliderMoving));
        int count = game.CoordList.Count;
        Hand.Tap("BtnEliminate");
        // A kinematic body is the ball that still hangs above and waits for its drop. Only one
        // that has fallen can be taken by the pin.
        Hand.TapAt(Hand.ScreenPointOf(sleepers.First(static each => each.Body is { IsKinematic: false })));
        Hand.Wait(1);
        Hand.Tap("BtnConfirm");
        Hand.Wait(2);
        Assert.Equal(count - 1, game.CoordList.Count);
        string before = Board();

        EnterIsland();
        Hand.WaitFor("the game", static () => Activity.IsPlayable);
        Assert.Equal(before, Board());
        GameEntry.UI.OpenUIForm(UIFormId.SyntheticBigWatermelonForm);
        Hand.Wait(3);
        Drop(0.5f);
        // Seven drops before the restart and one after it. The pin didn't count as a step.
        Assert.Equal(8, Activity.Archives[1].StepCount);
        // Whoever presses before the next one hangs there has it below the finger, and keeps it when another window comes.
        Hand.TapAt(new System.Numerics.Vector2(450, 700));
        // Held down and not let go, while the tap just before it drops the ball that hangs there.
        // The next ball appears under the finger.
        Input.Press(0, new System.Numerics.Vector2(225, 700));
        Hand.Wait(2.5f);
        Input.Reset();
        Hand.Wait(0.5f);
        // Only the tap has dropped one, 8 + 1 = 9. The end of the press by Reset drops nothing.
        Assert.Equal(9, Activity.Archives[1].StepCount);
        // The finger is at 225 of a width of 750, and places count from the middle: 225 - 375 =
        // -150. The last argument allows a difference of one.
        Assert.Equal(
            -150,
            Hand.WaitForNode("Sleepers")
                .Children.OfType<SyntheticBigWatermelonFormFruits>()
                .Single(static each => each.Body is { IsKinematic: true })
                .Body!.Place.X,
            1f
        );
        // Somebody else comes next, for good.
        int other = Activity.Archives[1].NextElevenBallId % BallRules.LargestToDrop + 1;
        Hand.Tap("BtnSwitch");
        Hand.Wait(0.5f);
        // The remainder plus one gives the following kind and goes back to 1 after the largest. If
        // the largest were 5, 2 would become 3 and 5 would become 1.
        Hand.Tap($"BtnSwitchFruit{other}");
        Hand.WaitFor("the swap", () => Activity.Archives[1].NextElevenBallId == other);
        // Waited for separately, since the swap can be seen before the tool is taken from the
        // count.
        Hand.WaitFor(
            "its price",
            static () => UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.MatchSuperElevenSwitchItem) == 0
        );
        Assert.Null(Hand.Find("SwitchView"));
        // Everybody wakes up, and is counted.
        Hand.Tap("BtnSettlement");
        Hand.Wait(1);
        Hand.Tap("BtnConfirm");
        Hand.WaitForNode("SyntheticBigWatermelonSettlementForm");
        // The settlement empties the archive, so the steps begin at 0 again.
        Assert.Equal(0, Activity.Archives[1].StepCount);
        Assert.Empty(Errors);

        // Kinds, points and the next ball make up the board here. The kinds are sorted, so their
        // order in the list doesn't matter, and places are left out of the comparison.
        static string Board() =>
            string.Join(
                ' ',
                Activity
                    .Archives[1]
                    .CoordList.Select(static ball => ball.Id)
                    .Order()
                    .Append(Activity.Archives[1].Points)
                    .Append(Activity.Archives[1].NextElevenBallId)
            );
    }

    [Fact]
    public void Whoever_taps_on_at_the_same_place_builds_no_tower()
    {
        EnterIslandAfter(static player => player.Data.Level = Levels.Of(GameFunctionType.MatchSuperEleven));
        Begin();
        for (int i = 0; i < 6; i++)
        {
            Drop(0.5f);
        }

        // All were dropped at 0.5, which is 0 from the middle. A tower would keep them there, so
        // at least one fallen ball must lie more than 20 to the side.
        Assert.Contains(
            Hand.WaitForNode("Sleepers").Children.OfType<SyntheticBigWatermelonFormFruits>(),
            static each => each.Body is { IsKinematic: false } body && Math.Abs(body.Place.X) > 20
        );
    }

    [Fact]
    public void The_last_energy_is_spent_once_however_late_the_answer()
    {
        EnterIslandAfter(static player => player.Data.Level = Levels.Of(GameFunctionType.MatchSuperEleven));
        Begin();
        using var proxy = ConnectThroughProxy();
        // Must come before the answers are held back, because SetEnergy waits until the client has
        // heard of the new amount.
        SetEnergy(1);
        proxy.KeepsAnswers = true;
        Drop(0.3f);
        Drop(0.7f);
        // The first drop has used up the only energy although no answer has come, so the second
        // one is turned down without a step.
        Assert.Equal((1, 0), (Activity.Archives[1].StepCount, Energy()));
        proxy.KeepsAnswers = false;
        Hand.WaitFor("the price", static () => UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.MatchSuperElevenEnergy) == 0);
        // Still 0 and not -1: once the answer has brought the real price, the move is no longer
        // taken off as a pending one.
        Assert.Equal(0, Energy());
        // Each way to lose a move gives back what it would have cost, and the game goes on as the server has it.
        SetEnergy(2);
        proxy.GarblesNextRequest = true;
        Drop(0.3f);
        // The refused move is taken back on both counts: energy from 1 to 2, steps from 2 to 1.
        Hand.WaitFor("the energy of the refused one", static () => (Energy(), Activity.Archives[1].StepCount) == (2, 1));
        proxy.SwallowsRequests = true;
        Drop(0.3f);
        // The request never arrives, but until the connection is renewed the client counts its
        // price as spent.
        Assert.Equal(1, Energy());
        Reconnect(proxy);
        Hand.WaitFor("the energy of the lost one", static () => (Energy(), Activity.Archives[1].StepCount) == (2, 1));
        Hand.Wait(3);
        Drop(0.3f);
        Drop(0.7f);
        WaitForAnswers();
        // One step from the beginning and these two make three. Neither the refused move nor the
        // lost one has left a trace.
        Assert.Equal((3, 0), (Activity.Archives[1].StepCount, Energy()));
        // The server keeps in Games[0] what the client has in Archives[1], and both must tell the
        // same.
        ActOnServer(static player =>
            Assert.Equal((3, 0), (player.Get<Vantry.Server.BallGameData>().Games[0].StepCount, player[CurrencyType.MatchSuperElevenEnergy]))
        );

        // What can still be spent. It falls as soon as a ball is dropped, while the count in
        // UserDataManager falls only with the answer.
        static int Energy() => GameResourceMgr.GetResourceNum((int)CurrencyType.MatchSuperElevenEnergy);
        // Gives the difference to the wanted amount, which may be negative: from 5 to 1 it gives
        // -4. The push carries it to the client, and the wait makes sure that it has arrived
        // before the next drop.
        void SetEnergy(int energy)
        {
            ActOnServer(player =>
            {
                var push = new User.S_PUSH_RESOURCE { Resource = new CommonMap.RESOURCE() };
                player.Give((int)CurrencyType.MatchSuperElevenEnergy, energy - player[CurrencyType.MatchSuperElevenEnergy], push.Resource);
                player.Pushes.Add(push);
            });
            Hand.WaitFor("the energy", () => Energy() == energy);
        }
    }

    [Fact]
    public void Whoever_plays_on_before_a_new_connection_has_told_how_the_game_stands_loses_no_move()
    {
        EnterIslandAfter(static player => player.Data.Level = Levels.Of(GameFunctionType.MatchSuperEleven));
        Begin();
        using var proxy = ConnectThroughProxy();
        proxy.KeepsAnswers = true;
        // Tells the client of a new connection, whereupon it asks how the game stands. That answer
        // is held back, so the drop that follows happens before the client knows.
        GameEntry.Event.Fire(this, WebSocketConnectSuccessEventArgs.Create());
        Hand.Wait(3);
        Drop(0.7f);
        proxy.KeepsAnswers = false;
        WaitForAnswers();
        Hand.Wait(3);
        // Two more drops show that the game still goes on properly after the late answers: 1 + 2 =
        // 3 steps.
        Drop(0.4f);
        Drop(0.6f);
        WaitForAnswers();
        Assert.Equal(3, Activity.Archives[1].StepCount);
        ActOnServer(static player => Assert.Equal(3, player.Get<Vantry.Server.BallGameData>().Games[0].StepCount));
    }

    [Fact]
    public void The_lights_go_out_while_somebody_plays()
    {
        EnterIslandAfter(static player => player.Data.Level = Levels.Of(GameFunctionType.MatchSuperEleven));
        Begin();
        // With many points two quick taps raise the rate twice.
        ActOnServer(static player => player.Get<Vantry.Server.BallGameData>().Points = 15_000);
        // The line before changed the server's points only. This gives the client the same number
        // to go by.
        Hand.Give((int)CurrencyType.MatchSuperElevenPoints, 15_000);
        GameEntry.UI.OpenUIForm(UIFormId.SyntheticBigWatermelonForm);
        Hand.Wait(1);
        // The place is kept, so that the second tap can follow at once without a search for the
        // button.
        var rate = Hand.ScreenPointOf(Hand.WaitForNode("BtnMode"));
        Hand.TapAt(rate);
        Hand.Wait(0.2f);
        Hand.TapImmediately(rate);
        Hand.WaitForNode("×5");
        GameEntry.UI.CloseUIForm(UIFormId.SyntheticBigWatermelonForm);
        // The island's music, to be compared with at the fair and after each way of leaving it.
        int music = SoundExtension.MusicConfigId;
        GameEntry.UI.OpenUIForm(UIFormId.ActivityRegularContainerForm, new ActivityBaseViewParam(GameFunctionType.MatchSuperEleven));
        Hand.Wait(1);
        // The gift of the week was shown in Begin and must not come again when the fair is opened.
        Assert.Null(Hand.Find("RewardInfoForm"));
        Assert.NotEqual(music, SoundExtension.MusicConfigId);
        // Whoever goes on to the island from the game leaves the fair, too.
        GameEntry.UI.OpenUIForm(UIFormId.SyntheticBigWatermelonForm);
        Hand.Wait(1);
        GameEntry.UI.CloseUIForm(UIFormId.ActivityRegularContainerForm);
        GameEntry.UI.CloseUIForm(UIFormId.SyntheticBigWatermelonForm);
        Assert.Equal(music, SoundExtension.MusicConfigId);
        GameEntry.UI.OpenUIForm(UIFormId.ActivityRegularContainerForm, new ActivityBaseViewParam(GameFunctionType.MatchSuperEleven));
        Hand.Wait(1);
        // An open list goes on with the tasks of the new day.
        ActOnServer(static player => player.ReportDeed(Condition.Match, 210101, 5000));
        Hand.Tap("m_BtnTask");
        Hand.WaitForNode("BtnReceive");
        WallClock.Skip(TimeSpan.FromDays(1));
        // A button that is gone and one that is only hidden both count as the end of the old list.
        Hand.WaitFor("a new list", static () => Hand.Find("BtnReceive") is not { Active: true });
        GameEntry.UI.CloseUIForm(UIFormId.CommonTaskForm);
        Hand.Wait(1);
        Hand.Tap("m_BtnStartGame");
        Hand.WaitForNode("SyntheticBigWatermelonForm");
        // Set on the server alone, as the state of the open game just before the settlement.
        ActOnServer(static player =>
            (player.Get<Vantry.Server.BallGameData>().Games[0].Points, player.Get<Vantry.Server.BallGameData>().Games[0].StepCount) = (
                1000,
                200
            )
        );
        // Five seconds past the settlement, so that it is surely due while the game is still open.
        WallClock.Skip(TimeSpan.FromSeconds(Activity.SettlementTime + 5 - TimeUtility.GetClientEpochTimestamp()));
        Hand.WaitForNode("DialogForm");
        Assert.Null(Hand.Find("SyntheticBigWatermelonForm"));
        Hand.WaitForNode("m_BtnGameEnd");
        // The open game's bonus counts.
        Hand.Tap("BtnConfirm");
        Hand.Tap("BtnRank");
        // 15000 from before and 1000 of the open game make 16000. The other 1000 are its bonus.
        Hand.WaitForNode("17000");
        Hand.WaitForNode("The counting is over.");
        GameEntry.UI.CloseUIForm(UIFormId.RankForm);
        // What was won is still good, for several at once, too.
        Hand.Give((int)CurrencyType.MatchSuperElevenCoin, 1000);
        // The ware with the highest limit, since two of it are bought in one go.
        var ware = Activity.ExchangeShopInfo!.ProductInfos.MaxBy(static ware => ware.Limit)!;
        Activity.ShopBuyItem(ware.Id, 2, static () => { });
        Hand.WaitFor("two", () => ware.PurchaseNum == 2);
        GameEntry.UI.CloseUIForm(UIFormId.ActivityRegularContainerForm);
        Assert.Equal(music, SoundExtension.MusicConfigId);
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_shop_that_never_heard_of_a_sale_doesnt_offer_the_same_again()
    {
        EnterIslandAfter(static player =>
            (player.Data.Level, player[CurrencyType.MatchSuperElevenCoin]) = (Levels.Of(GameFunctionType.MatchSuperEleven), 1000)
        );
        Begin();
        GameEntry.UI.CloseUIForm(UIFormId.SyntheticBigWatermelonForm);
        using var proxy = ConnectThroughProxy();
        GameEntry.UI.OpenUIForm(UIFormId.ActivityRegularContainerForm, new ActivityBaseViewParam(GameFunctionType.MatchSuperEleven));
        Hand.Tap("Exchange");
        Hand.WaitForNode(nameof(ExchangeShopForm));
        // Only the id is kept. The ware is looked up again after the loss, so a list that was
        // replaced meanwhile is no trouble.
        int ware = Activity.ExchangeShopInfo!.ProductInfos.MaxBy(static ware => ware.Limit)!.Id;
        LoseAnswer(proxy, () => Activity.ShopBuyItem(ware, 1, static () => { }));
        // The window closes by itself, so what it showed from before the sale can't be bought from
        // any more.
        Hand.WaitFor("the end of what it showed", static () => !GameEntry.UI.HasUIForm(UIFormId.ExchangeShopForm));
        Hand.WaitFor("the sale", () => Activity.ExchangeShopInfo.ProductInfos.Find(each => each.Id == ware)!.PurchaseNum == 1);
        Assert.Empty(Errors);
    }

    [Fact]
    public void What_comes_once_a_day_is_there_again_after_midnight_in_open_windows_too()
    {
        const int pouch = 58001;
        EnterIslandAfter(static player => player.Data.Level = Levels.Of(GameFunctionType.MatchSuperEleven));
        Begin();
        GameEntry.UI.CloseUIForm(UIFormId.SyntheticBigWatermelonForm);
        ActOnServer(static player =>
        {
            var gains = new CommonMap.RESOURCE();
            // Delivers the pouch as if it had been bought, which uses up its daily limit without a
            // purchase in the client.
            Vantry.Server.Purchases.Deliver(player, World.Tables.DTProduct[pouch], 1, gains);
            player.Pushes.Add(new User.S_PUSH_RESOURCE { Resource = gains });
            player.Get<Vantry.Server.BallGameData>().Adverts.Add(BallRules.AdvertOf(CurrencyType.MatchSuperElevenEnergy));
        });
        // The push tells only of the gains. The advert was marked as seen on the server alone, so
        // the client has to ask for it.
        Activity.Refresh();
        Hand.WaitFor("the day's adverts", static () => Activity.ViewedAds.Count == 1);
        Activity.OpenPacks("");
        Hand.WaitForNode("Sold out");
        GameEntry.UI.OpenUIForm(UIFormId.GetMatchSuperElevenPropForm, CurrencyType.MatchSuperElevenEnergy);
        Hand.WaitForNode("More tomorrow");
        // Both windows are left open over midnight, for they must change without being opened
        // again.
        WallClock.Skip(TimeSpan.FromDays(1));
        foreach (string word in (string[])["More tomorrow", "Sold out"])
        {
            Hand.WaitFor($"the end of '{word}'", () => Hand.Find(word) is not { Active: true });
        }
    }

    [Fact]
    public void What_the_week_begins_with_comes_at_a_login_when_the_clouds_have_parted()
    {
        EnterIslandAfter(static player => player.Data.Level = Levels.Of(GameFunctionType.MatchSuperEleven));
        // Begin isn't used here, for it would show the gift in the running game. The clock moves
        // on, and the game is started at once, so that the gift comes with the login.
        WallClock.Skip(TimeSpan.FromSeconds(Activity.ActivityInfo!.StartTime + World.Hour - TimeUtility.GetClientEpochTimestamp()));
        StartGame();
        Hand.WaitForNode("RewardInfoForm");
        // The gift must not appear while the loading screen still covers the island.
        Assert.True(GameEntry.UI.IsIdle(UIGroupId.Loading));
        Hand.WaitForNode("100");
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_full_cot_still_rolls_in_time()
    {
        var board = new PhysicsBoard();
        // A floor and two walls. The walls leave 570 between them, from -285 to 285, and a row of
        // nine balls 60 wide takes 540 of that.
        board.AddGround(new(0, -420), new(900, 100));
        board.AddGround(new(-335, 300), new(100, 1600));
        board.AddGround(new(335, 300), new(100, 1600));
        for (int i = 0; i < 90; i++)
        {
            // Ten rows of nine. The columns go from -240 to 240, and the rows are 64 apart, so the
            // balls start close together without overlapping.
            board.AddBall(new(-240 + i % 9 * 60, -330 + i / 9 * 64), 30, 0.4f);
        }

        // Not measured: the balls settle against one another first, and the code is compiled at
        // its first use.
        board.Simulate(0.5f);
        // The best of several, for other programs may take the processor meanwhile.
        long best = Enumerable
            .Range(0, 5)
            .Min(_ =>
            {
                // Each run goes on from where the last one ended. Two seconds are a hundred steps
                // of 20 ms, so the limit of 400 ms leaves 4 ms for each.
                var watch = Stopwatch.StartNew();
                board.Simulate(2);
                return watch.ElapsedMilliseconds;
            });
        // A hundred steps; a frame has one or two.
        Assert.True(best < 400, $"{best} ms");
    }

    // The week begins while the game runs.
    private void Begin()
    {
        // Goes to World.Hour past the start of the week, by the difference to the client's present
        // time.
        WallClock.Skip(TimeSpan.FromSeconds(Activity.ActivityInfo!.StartTime + World.Hour - TimeUtility.GetClientEpochTimestamp()));
        Hand.WaitFor("the game", static () => Activity.IsPlayable);
        // What the week begins with is shown at once, and never again.
        Hand.WaitForNode("RewardInfoForm");
        Hand.WaitForNode("100");
        // Closed before the game opens, so that it doesn't lie over the board and catch the taps.
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        GameEntry.UI.OpenUIForm(UIFormId.SyntheticBigWatermelonForm);
        Hand.Wait(3);
    }

    /// <summary>
    /// Takes the place as a share of the width of 750, so 0.5 is 375, the middle. The wait lasts
    /// until the next ball hangs there; with a shorter one the following drop could find none to
    /// let go.
    /// </summary>
    private void Drop(float x)
    {
        Hand.TapAt(new System.Numerics.Vector2(x * 750, 700));
        Hand.Wait(2.8f);
    }
}
