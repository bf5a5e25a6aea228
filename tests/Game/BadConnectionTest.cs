/*
 * Plays the game against a real server logic while the way between the two is made bad, and checks
 * that client and server end up with the same state. A test typically prepares the player on the
 * server, enters the island, connects through a proxy, makes the proxy delay, swallow or hold back
 * traffic, acts as a player would, and then waits for the client to catch up. Preparation has to
 * come before the connection through the proxy, so that entering isn't disturbed by the fault
 * under test. Two faults are kept apart throughout: a swallowed request was never acted on by the
 * server, while a kept or lost answer belongs to something the server has already done. The first
 * must be undone or said again, the second must be learned without being counted twice.
 */
using Google.Protobuf;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

/// <summary>Whatever the way to the server does, the board ends as the server has it.</summary>
public sealed class BadConnectionTest : PlayTest
{
    /// <summary>
    /// Two coins lie side by side at (-14, 13) and (-13, 13), and the third lies apart at (-15,
    /// 11). Dragging the third to (-12, 13) completes a row of three, which becomes one CoinStack
    /// there. Moving any of these entries breaks the tests that make this drag with fixed
    /// coordinates.
    /// </summary>
    private static readonly (int, int, int)[] s_Board =
    [
        (ThingId.Coin, -14, 13),
        (ThingId.Coin, -13, 13),
        (ThingId.Coin, -15, 11),
        (ThingId.SandBucket, -12, 10),
        (210701, -14, 10),
    ];

    /// <summary>
    /// The steps build on each other without a wait for the server in between: the fourth drag
    /// starts at (-15, 13), where the second ended, and the fifth starts at (-12, 13), where the
    /// fourth ended. The client therefore has to play on with its own expectation of the board, and
    /// the server has to come to the same one.
    /// </summary>
    [Fact]
    public void On_a_slow_server_the_player_goes_on()
    {
        using var proxy = EnterThroughProxy();
        proxy.Delay = TimeSpan.FromMilliseconds(150);
        Hand.Drag(ScreenPointOf(-15, 11), ScreenPointOf(-12, 13));
        Hand.Drag(ScreenPointOf(-14, 10), ScreenPointOf(-15, 13));
        TapMap(ScreenPointOf(-12, 10));
        Hand.Drag(ScreenPointOf(-15, 13), ScreenPointOf(-12, 13));
        Hand.Drag(ScreenPointOf(-12, 13), ScreenPointOf(-16, 13));
        // Agreement is checked before the counts, since ItemMgr only tells what the client
        // believes. Once both sides agree, the two counts hold for the server too.
        AssertServerAgrees();
        Assert.Equal(1, ItemMgr.Instance.GetItemCount(ThingId.CoinStack));
        Assert.Equal(1, ItemMgr.Instance.GetItemCount(210101));
    }

    /// <summary>
    /// The two durations lead down different roads. After 9 seconds the old connection can still be
    /// in use and the unheard steps have to be undone on it; 50 seconds are long enough for it to
    /// be given up, so that the board comes from a new one.
    /// </summary>
    [Theory]
    [InlineData(9)]
    [InlineData(50)]
    public void What_a_silent_server_never_heard_is_taken_back(float seconds)
    {
        using var proxy = EnterThroughProxy();
        // Taken before the proxy starts swallowing, so it describes the last state both sides
        // share. The board has to return to exactly this.
        string board = DescribeBoard();
        proxy.SwallowsRequests = true;
        // A move, a merge and a tap are lost together, so that three different kinds of change
        // have to be taken back, in a state where later steps were made on top of earlier ones.
        Hand.Drag(ScreenPointOf(-14, 10), ScreenPointOf(-15, 13));
        Hand.Drag(ScreenPointOf(-15, 11), ScreenPointOf(-12, 13));
        TapMap(ScreenPointOf(-12, 10));
        Hand.Wait(seconds);
        proxy.SwallowsRequests = false;
        // After a longer silence the connection is another one, over which the board is read anew.
        Hand.WaitFor("the connection", static () => GameEntry.WebSocket.IsConnected);
        Hand.Wait(1);
        // An equal description isn't enough by itself: the board may still be waiting to be read
        // anew, or a thing may still be held by an unfinished step. The drag below needs things
        // that can be picked up, hence the third condition.
        Hand.WaitFor(
            "the board as it was",
            () =>
                !MapMgr.Instance.IsOutOfDate
                && DescribeBoard() == board
                && ItemMgr.Instance.ItemDic.Values.All(static item => item.IsInADraggableState)
        );
        // The tap on the bucket was among the lost steps, so its clicks must stand at 6 as if it
        // hadn't been tapped.
        Assert.Equal(6, ItemAt(-12, 10)!.Info.ClickableNum);
        // Repeats the very drag that was lost. It shows that the board not only looks right again
        // but can be played on, and that the server accepts the merge this time.
        Hand.Drag(ScreenPointOf(-15, 11), ScreenPointOf(-12, 13));
        Hand.WaitFor("the stack", static () => ItemAt(-12, 13)?.Info.DefId == ThingId.CoinStack);
        AssertServerAgrees();
    }

    /// <summary>
    /// The answer to the code is held back until the form that asked for it is gone, so the gift
    /// can't depend on that form being there to receive it.
    /// </summary>
    [Fact]
    public void A_gift_comes_in_after_its_form_has_closed()
    {
        using var proxy = EnterThroughProxy();
        int diamonds = UserDataManager.Instance.GetDiamond();
        Hand.Open(UIFormId.ExchangeCodeForm);
        Hand.Wait(1);
        // Switched on only after the form is open, so that what the form needs for opening still
        // gets through and just the answer to the code is held.
        proxy.KeepsAnswers = true;
        ((Vantry.Engine.InputField)Hand.WaitForNode("m_InputField")).Value = "STARTSMALL";
        Hand.Tap("BtnConfirm");
        GameEntry.UI.CloseUIForm(UIFormId.ExchangeCodeForm);
        proxy.KeepsAnswers = false;
        // Compares for equality with the earlier amount plus 20, so a gift that was credited twice
        // at once, giving plus 40, wouldn't pass.
        Hand.WaitFor("the gift", () => UserDataManager.Instance.GetDiamond() == diamonds + 20);
    }

    /// <summary>
    /// With the first message unanswered, a second tap on the send button must neither send nor
    /// empty the field, or the player would lose what was typed.
    /// </summary>
    [Fact]
    public void A_message_stays_in_its_field_while_the_one_before_is_on_its_way()
    {
        EnterIslandAfter(static player => player.Data.Level = Levels.Of(GameFunctionType.WorldChat));
        using var proxy = ConnectThroughProxy();
        Hand.CloseForms();
        GameEntry.UI.OpenUIForm(UIFormId.ChatForm, new ChatFormParam(ChatType.World));
        var field = (Vantry.Engine.InputField)Hand.WaitForNode("chatInput");
        int sent = 0;
        // Counts just the chat requests as they leave the client. Other traffic goes over the same
        // event and adds 0.
        GameEntry.WebSocket.Sent += id => sent += id == Vantry.Protocol.ProtoDef.WORLD_CHAT ? 1 : 0;
        proxy.KeepsAnswers = true;
        // The first text leaves and its answer is held. The second is typed and the button tapped
        // while the first is still open, so one request has gone out and the second text is still
        // in the field.
        foreach (string text in (string[])["Is the kettle on?", "I have a spoon."])
        {
            field.Value = text;
            Hand.Tap("BtnSend");
            Hand.Wait(0.5f);
        }

        Assert.Equal((1, "I have a spoon."), (sent, field.Value));
        // Nor does a sticker get lost behind it.
        Hand.Tap("BtnEmoji");
        Hand.Tap("EmojiItem");
        // The count is still 1 after the sticker was chosen, so it wasn't sent into the gap
        // either.
        Assert.Equal(1, sent);
        proxy.KeepsAnswers = false;
        Hand.WaitForNode("Is the kettle on?");
        // The tap is part of the condition and is repeated until a request goes out, because the
        // button may still be without effect just after the first answer. Once the count goes from
        // 1 to 2 the condition holds and the tapping ends, so the text isn't sent again.
        Hand.WaitFor(
            "the next one",
            () =>
            {
                Hand.Tap("BtnSend");
                return sent == 2;
            }
        );
        Hand.WaitForNode("I have a spoon.");
        Assert.Empty(Errors);
    }

    /// <summary>
    /// The server has merged the coins, but its answer is held until the client has given up and
    /// put them back. The late answer must then win over the client's own undoing.
    /// </summary>
    [Fact]
    public void A_merge_that_is_confirmed_too_late_still_counts()
    {
        using var proxy = EnterThroughProxy();
        int exp = UserDataManager.Instance.GetCurrencyOrProps((int)Vantry.Config.CurrencyType.Exp);
        proxy.KeepsAnswers = true;
        Hand.Drag(ScreenPointOf(-15, 11), ScreenPointOf(-12, 13));
        // A coin at (-15, 11) that is no longer merging is the sign that the client has taken its
        // step back. Letting the answer through before that would test an ordinary slow merge
        // instead.
        Hand.WaitFor("the undone merge", static () => ItemAt(-15, 11) is { IsMerging: false });
        proxy.KeepsAnswers = false;
        Hand.WaitFor("the stack", static () => ItemAt(-12, 13)?.Info.DefId == ThingId.CoinStack);
        // All three coins must have gone into the stack. A coin left over would mean that the
        // undone merge and the late one were both carried out on the client.
        Assert.Equal(0, ItemMgr.Instance.GetItemCount(ThingId.Coin));
        Assert.True(UserDataManager.Instance.GetCurrencyOrProps((int)Vantry.Config.CurrencyType.Exp) > exp);
        AssertServerAgrees();
    }

    /// <summary>
    /// Two of three clocks are sold in quick succession, and what they had stored must reach the
    /// third through the answers to the sales alone, without reading the board again.
    /// </summary>
    [Fact]
    public void Dew_of_a_clock_that_was_sold_goes_to_one_that_stays()
    {
        const int clock = 241001;
        EnterIslandWith((clock, -14, 13), (clock, -13, 13), (clock, -15, 11));
        // Comes after the clocks were placed, since it sets the charge on the things that are
        // already on the server's island.
        EnterIslandAfter(static player => player.Island.Items.ToList().ForEach(static item => item.Charge = 4));
        using var proxy = ConnectThroughProxy();
        proxy.Delay = TimeSpan.FromMilliseconds(300);
        // Once true it stays true, because the handler only adds to it with |=. A single request
        // for the board at any time before the final check is enough to fail the test.
        bool isReadAnew = false;
        GameEntry.WebSocket.Sent += id => isReadAnew |= id == Vantry.Protocol.ProtoDef.MERGE_MAP_INFO;
        ItemMgr.SellItem(ItemAt(-14, 13));
        // 0.2 seconds is less than the 300 milliseconds of delay, so the second sale is made while
        // the first is still unanswered.
        Hand.Wait(0.2f);
        ItemMgr.SellItem(ItemAt(-13, 13));
        // Waits for a value of 10, which is less than the 12 that three charges of 4 would add up
        // to.
        Hand.WaitFor("the dew of both", static () => ItemAt(-15, 11)!.Info.ChargedValue == 10);
        Assert.False(isReadAnew);
    }

    /// <summary>
    /// The client lets the elf get up, but the server doesn't hear it and still has the swing
    /// taken. After the new connection both must hold the swing to be free.
    /// </summary>
    [Fact]
    public void A_swing_is_free_again_though_its_elf_got_up_unheard()
    {
        const int swing = 250201;
        EnterIslandAfter(static player =>
        {
            // ToList copies the selection first, so that removing things doesn't disturb the list
            // while it is being walked through.
            player.Island.Items.Where(static item => item.Location == 1).ToList().ForEach(player.Island.Remove);
            player.Give(100501, 1, new CommonMap.RESOURCE());
            // Takes the last elf in the list as the one just given. The tie is then set from both
            // ends, the elf's action and the swing's elf id, because a tie known to one end only
            // would be a state that play doesn't lead to.
            var elf = player.Data.Elfs[^1];
            elf.Action = Vantry.Server.Elves.Interacting;
            player.Island.Create(swing, new CommonMap.COORD { X = -14, Y = 13 }).InteractElfId = elf.ElfId;
        });
        using var proxy = ConnectThroughProxy();
        var item = (ItemEntity)ItemAt(-14, 13)!.Entity!;
        // The client has to know of the elf on the swing before it can be made to get up.
        Hand.WaitFor("the elf", () => item.InteractiveProduceWorker is { Available: true });
        proxy.SwallowsRequests = true;
        item.RemoveProductInteractiveWorker(true);
        Hand.Wait(1);
        // Nothing here sets SwallowsRequests back, so the test depends on Reconnect leaving a way
        // over which requests get through again.
        Reconnect(proxy);
        Hand.WaitFor("a free swing", () => GameEntry.WebSocket.IsConnected && item.Info.CurInteractElfId == "");
        AssertServerAgrees();
    }

    /// <summary>
    /// The first tap is lost. It must not leave the area marked as being opened, or the second tap
    /// would be ignored and the fog would stay.
    /// </summary>
    [Fact]
    public void Fog_that_never_heard_its_tap_lifts_at_the_next_one()
    {
        EnterIslandAfter(static player => player[CurrencyType.Power] = 45);
        using var proxy = ConnectThroughProxy();
        proxy.SwallowsRequests = true;
        FogMgr.UnlockFogArea(FogMgr.Instance.GetFogArea(1)!);
        Hand.Wait(9);
        proxy.SwallowsRequests = false;
        // The second tap thus comes 14 seconds after the first: 9 in silence and 5 more in which
        // requests get through again.
        Hand.Wait(5);
        FogMgr.UnlockFogArea(FogMgr.Instance.GetFogArea(1)!);
        Hand.WaitFor("open land", static () => FogMgr.Instance.IsUnlockedFogArea(1));
        AssertServerAgrees();
    }

    /// <summary>
    /// With false the server never learns of the won game and has to be told again; with true it
    /// has opened the case already and only its answer is missing. The client can't tell the two
    /// apart, and both must end with the case gone.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_case_opens_though_the_connection_went_when_its_game_was_won(bool isHeard)
    {
        const int games = 590001;
        EnterIslandWith((games, -14, 13));
        using var proxy = ConnectThroughProxy();
        var item = (MiniGameEntity)ItemAt(-14, 13)!.Entity!;
        // A game has to be chosen before one can be reported as over.
        item.RandomMiniGameId();
        // Exactly one of the two faults is switched on in either run, as both are derived from the
        // same flag.
        proxy.KeepsAnswers = isHeard;
        proxy.SwallowsRequests = !isHeard;
        item.OnGameOver(MiniGameRating.A);
        Hand.Wait(1);
        Reconnect(proxy);
        Hand.WaitFor("an open case", static () => ItemMgr.Instance.GetItemCount(games) == 0);
        AssertServerAgrees();
    }

    /// <summary>
    /// Loses the end of a talk and of a minigame at once, either on the way to the server or on the
    /// way back. When the server had already counted them, asking again must not count them a
    /// second time.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_talk_and_a_game_at_a_house_count_once_though_the_connection_went_at_their_end(bool isHeard)
    {
        const int house = 500305;
        EnterIslandWith((house, -14, 13));
        // The house is placed first and the player is changed afterwards. The talk is set up
        // directly on the server with the first row of the reward table, so that one is due as
        // soon as the client is in.
        EnterIslandAfter(static player =>
        {
            player.Data.Level = Levels.Of(GameFunctionType.UserEvent);
            player.Get<Vantry.Server.RoleEventData>().Event = World.Tables.DTUserEventReward.DataList[0].EventRewardID;
        });
        using var proxy = ConnectThroughProxy();
        Hand.WaitFor("somebody to talk to", static () => UserDataManager.Instance.IsRoleEventDue);
        proxy.KeepsAnswers = isHeard;
        proxy.SwallowsRequests = !isHeard;
        UserDataManager.Instance.NotifyGET_USER_PROTAGONIST_EVENT_REWARD(null);
        ItemAt(-14, 13)!.StarUp!.PlayMinigame(MiniGameRating.C, static () => { });
        Hand.Wait(1);
        Reconnect(proxy);
        // This wait covers only the minigame. The talk is settled by answers of its own, which is
        // why WaitForAnswers follows before the number of talks is checked.
        Hand.WaitFor("the game", static () => ItemAt(-14, 13)!.StarUp!.Info.HighestMinigameRating == MiniGameRating.C);
        WaitForAnswers();
        // A count of 1 rules out both errors: 0 would mean that the talk was lost, and 2 that it
        // was paid again after the new connection.
        Assert.Equal((1, false), (UserDataManager.Instance.UserRoleAwardsReceivedNum, UserDataManager.Instance.IsRoleEventDue));
        AssertServerAgrees();
    }

    /// <summary>
    /// A reading that got no answer must not leave anything behind that blocks a later one or
    /// doubles it.
    /// </summary>
    [Fact]
    public void A_board_whose_reading_was_lost_is_read_once_when_it_is_needed_again()
    {
        using var proxy = EnterThroughProxy();
        LoseAnswer(proxy, MapMgr.Instance.ReloadMap);
        Hand.WaitFor("the board", static () => GameEntry.WebSocket.IsConnected && !MapMgr.Instance.IsOutOfDate);
        // Moves a coin by one tile to show that the board can be played on after the lost reading.
        // The wait after it lets open requests finish before the counting begins.
        Hand.Drag(ScreenPointOf(-15, 11), ScreenPointOf(-16, 11));
        WaitForAnswers();
        int readings = 0;
        GameEntry.WebSocket.Sent += id => readings += id == Vantry.Protocol.ProtoDef.MERGE_MAP_INFO ? 1 : 0;
        MapMgr.Instance.ReloadMap();
        WaitForAnswers();
        // One call must cause one request. A second one would come from the lost reading, still
        // waiting to be repeated.
        Assert.Equal(1, readings);
        AssertServerAgrees();
    }

    /// <summary>
    /// The advert itself is opened over a working connection. Swallowing starts only when its back
    /// button is there, so what gets lost is the notice that it was watched.
    /// </summary>
    [Fact]
    public void An_advert_counts_though_its_notice_was_lost()
    {
        EnterIslandAfter(static player => player.Data.Level = 20);
        using var proxy = ConnectThroughProxy();
        var adverts = ActivityMgr.Instance.Get<AdsActivity>();
        adverts.WatchAdvert();
        Hand.WaitForNode("m_BtnBack");
        proxy.SwallowsRequests = true;
        Hand.Tap("m_BtnBack");
        // Long enough for the connection to be given up.
        Hand.Wait(50);
        proxy.SwallowsRequests = false;
        // The count comes from the activity's own info, which must reach 1 without the player
        // watching another advert.
        Hand.WaitFor("the count", () => adverts.ActivityInfo!.AdsNum == 1);
    }

    /// <summary>Whoever has to watch it asks for its thanks once more, and isn't told that the server refuses.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void An_advert_whose_thanks_were_lost_counts_once(bool isWatched)
    {
        // The filter contains !isWatched, so for a player who has to watch it picks no rows and
        // grants nothing. Otherwise it picks the rights of the type ExemptADs, and the advert is
        // skipped.
        EnterIslandAfter(player =>
        {
            player.Data.Level = 20;
            Vantry.Server.Rights.Grant(
                player,
                [
                    .. World
                        .Tables.DTRightsTotal.DataList.Where(row => !isWatched && row.NewRightsType.Item1 == RightsType.ExemptADs)
                        .Select(static row => row.ID),
                ]
            );
        });
        using var proxy = ConnectThroughProxy();
        var adverts = ActivityMgr.Instance.Get<AdsActivity>();
        int refusals = 0;
        GameEntry.WebSocket.Refused += () => refusals++;
        // With the advert, the tap on the back button is what claims the thanks. Without it,
        // WatchAdvert makes the claim by itself and there is no button to wait for, so the call
        // itself has to be the one whose answer is lost.
        if (isWatched)
        {
            adverts.WatchAdvert();
            Hand.WaitForNode("m_BtnBack");
            LoseAnswer(proxy, () => Hand.Tap("m_BtnBack"));
        }
        else
        {
            LoseAnswer(proxy, adverts.WatchAdvert);
        }

        Hand.WaitFor("the connection", static () => GameEntry.WebSocket.IsConnected);
        WaitForAnswers();
        // The advert counts once either way. Only the claim after a watched advert is refused when
        // it is repeated, so the expected pairs are (1, 1) and (1, 0).
        Assert.Equal((1, isWatched ? 1 : 0), (adverts.ActivityInfo!.AdsNum, refusals));
        // Looks up the text belonging to the refusal and checks that it is nowhere on the screen:
        // the refusal is counted, but it is no news for the player.
        Assert.Null(Hand.Find(Texts.Get(GameEntry.ConfigTable.Tables.DTServerErrorCode[Refusal.NotNow].KeyDesc)));
    }

    /// <summary>
    /// Needs no proxy, as the fault lies in what the client believes. Its board is falsified by
    /// hand twice, a drag based on the false belief is refused, and the client must show the
    /// server's state again.
    /// </summary>
    [Fact]
    public void After_a_refusal_the_board_shows_what_the_server_has()
    {
        EnterIslandWith(s_Board);
        string board = DescribeBoard();
        // This client thinks that the coin lies elsewhere.
        ItemAt(-15, 11)!.OccupyAndMoveToTargetTile(-16, 11);
        Hand.Wait(0.5f);
        // The server has the coin at (-15, 11), so a move that starts from (-16, 11) can't be
        // right for it.
        Hand.Drag(ScreenPointOf(-16, 11), ScreenPointOf(-11, 11));
        Hand.WaitFor("the coin in its place", () => DescribeBoard() == board && !MapMgr.Instance.IsOutOfDate);
        Hand.Wait(0.5f);
        // And that one isn't locked.
        ItemAt(-13, 13)!.Entity!.AsMergeItem!.SetLock(true);
        // The line before locks the thing in the regular way; this one changes just the client's
        // own record. The server thus holds a locked coin where the client sees a free one, and
        // the merge with it is refused.
        ItemAt(-13, 13)!.Info.IsLock = false;
        Hand.Drag(ScreenPointOf(-15, 11), ScreenPointOf(-12, 13));
        // The description was taken before the coin was locked and still matches afterwards, so it
        // says nothing about locks. That is why the lock is asked for separately.
        Hand.WaitFor("the coins in their places", () => DescribeBoard() == board && ItemAt(-13, 13)!.Info.IsLock);
        Hand.Wait(0.5f);
        // Unlocks the coin for both sides, after which the same drag that was just refused must go
        // through.
        ItemAt(-13, 13)!.Entity!.AsMergeItem!.SetLock(false);
        Hand.Drag(ScreenPointOf(-15, 11), ScreenPointOf(-12, 13));
        Hand.WaitFor("the stack", static () => ItemAt(-12, 13)?.Info.DefId == ThingId.CoinStack);
        AssertServerAgrees();
    }

    /// <summary>
    /// Plays a long random game in which the way to the server keeps changing, to find orders of
    /// events that the other tests don't name.
    /// </summary>
    [Fact]
    public void Whenever_the_connection_breaks_the_server_agrees_in_the_end()
    {
        // The fixed seed makes a failure repeatable. The same generator serves the island, the
        // faults and the actions, so one additional draw anywhere changes everything that comes
        // after it.
        var random = new Random(3);
        EnterRandomIsland(random);
        using var proxy = ConnectThroughProxy();
        for (int i = 0; i < 120; i++)
        {
            // Conditions change at i = 0, 8, 16 and so on up to 112, that is 15 times, and then
            // last for eight actions. The delay is 0 to 149 milliseconds, answers are kept in one
            // of six cases on average, and the client is told in one of four that its connection
            // is gone.
            if (i % 8 == 0)
            {
                proxy.Delay = TimeSpan.FromMilliseconds(random.Next(150));
                proxy.KeepsAnswers = random.Next(6) == 0;
                if (random.Next(4) == 0)
                {
                    GameEntry.WebSocket.ChangeConnected(false);
                }
            }

            DoRandomAction(random);
        }

        // The last stretch may have been one with kept answers. They are let go first, and 25
        // seconds are left for repeating and catching up, since agreement is only promised for the
        // end.
        proxy.KeepsAnswers = false;
        Hand.Wait(25);
        AssertServerAgrees();
    }

    /// <summary>
    /// The server pays for the story but the client doesn't hear it. The client must find out by
    /// itself that the reward is taken, and the diamonds must have arrived.
    /// </summary>
    [Fact]
    public void A_story_whose_thanks_were_lost_has_been_told()
    {
        const int petalpip = 100501;
        EnterIslandAfter(static player =>
        {
            player.Data.Level = Levels.Of(GameFunctionType.Favor);
            player.Give(petalpip, 1, new CommonMap.RESOURCE());
        });
        using var proxy = ConnectThroughProxy();
        var row = GameEntry.ConfigTable.Tables.DTElfConfig[petalpip];
        // A local function rather than a value, so that every use asks the manager again. The
        // check and the wait below see the state change from Waiting to Taken.
        int State() => ElfListManager.Instance.GetCurrentInfoLevelStoryRewardStart(row.KeyChain, row.Level);
        Assert.Equal(FavorRules.Waiting, State());
        int diamonds = UserDataManager.Instance.GetDiamond();
        LoseAnswer(proxy, () => ElfListManager.Instance.NotifySPECIES_GET_LEVEL_REWARD(row, static _ => { }, static () => { }));
        Hand.WaitFor("what the server knows", () => State() == FavorRules.Taken);
        // Exactly 2 more: the reward has been credited, and learning of it later hasn't added it
        // again.
        Assert.Equal(diamonds + 2, UserDataManager.Instance.GetDiamond());
    }

    /// <summary>
    /// One request names three elves. After its answer is lost, the full sum must still show, not
    /// the share of one elf or a doubled amount.
    /// </summary>
    [Fact]
    public void Elves_that_were_shown_to_friends_all_pay_though_the_connection_went_meanwhile()
    {
        int[] elves = [100201, 100501, 100601];
        EnterIslandAfter(player => Array.ForEach(elves, elf => player.Give(elf, 1, new CommonMap.RESOURCE())));
        using var proxy = ConnectThroughProxy();
        int gold = UserDataManager.Instance.GetGold();
        LoseAnswer(proxy, () => RegularSignInMgr.Notify_ACTIVITY_POINT_SHARE_REWARD(Share.NewElf, elves));
        // The expected gold is the earlier amount plus three times the reward in the table, as the
        // list has three elves. Being an equality, it fails for two payments as well as for six.
        Hand.WaitFor(
            "what each of them brings",
            () =>
                UserDataManager.Instance.GetGold()
                == gold + elves.Length * GameEntry.ConfigTable.Tables.DTShare[Share.NewElf].ShareReward!.Num
        );
    }

    /// <summary>
    /// The purchase is done on the server, yet the open form hasn't heard of it. It must move on to
    /// the next part rather than offer the bought one again.
    /// </summary>
    [Fact]
    public void The_page_of_a_story_goes_on_though_nobody_heard_that_a_part_was_bought()
    {
        EnterIslandAfter(static player =>
            (player.Data.Level, player[CurrencyType.MainPlotCoin]) = (Levels.Of(GameFunctionType.MainPlot), 1000)
        );
        using var proxy = ConnectThroughProxy();
        Hand.Open(UIFormId.MainPlotForm);
        Hand.Wait(1);
        string first = Title();
        LoseAnswer(proxy, () => Hand.Tap("BtnUnlock"));
        Hand.WaitFor("the next part", () => Title() != first);

        // Finds the node anew at each call, so it reads the title that is on the screen now, even
        // if the form has been rebuilt since the first reading.
        string Title() => ((Vantry.Engine.Text)Hand.WaitForNode("m_SessionTitle")).Value;
    }

    /// <summary>
    /// After the lost answer the find must disappear from the list of those that can still be
    /// claimed, though the callback given to the request does nothing.
    /// </summary>
    [Fact]
    public void A_find_whose_reward_was_lost_has_been_paid()
    {
        EnterIslandAfter(static player => player.Data.Level = Levels.Of(GameFunctionType.Illustrated));
        using var proxy = ConnectThroughProxy();
        var book = IllustratedManager.Instance;
        // Needs at least one find to be claimable on entering; with an empty list the test stops
        // here.
        int find = book.CanRecevieRewardIds[0];
        LoseAnswer(proxy, () => book.TakeUnlockRewards(find, static _ => { }));
        Hand.WaitFor("what the server knows", () => !book.CanRecevieRewardIds.Contains(find));
    }

    /// <summary>
    /// Two gifts are claimed in one go and both answers are lost. The red dot goes out only when
    /// the mall has learned that neither is left.
    /// </summary>
    [Fact]
    public void The_mall_calls_no_more_for_gifts_that_were_taken_though_nobody_heard_it()
    {
        EnterIslandAfter(static player => player.Data.Level = Levels.Of(GameFunctionType.VIP));
        using var proxy = ConnectThroughProxy();
        var mall = ShopManager.Instance;
        // Without this wait the dot could still be at 0 because the gifts aren't known yet, and
        // the last wait would be met without proving anything.
        Hand.WaitFor("the gifts", () => mall.RedDot.Value > 0);
        LoseAnswer(
            proxy,
            () =>
            {
                mall.UpgradeVIPLevel(0);
                mall.GetVipDailyReward();
            }
        );
        Hand.WaitFor("what the server knows", () => mall.RedDot.Value == 0);
    }

    /// <summary>
    /// Three unrelated features lose their answers at the same moment, so each has to catch up for
    /// itself, and none may rely on another one's request.
    /// </summary>
    [Fact]
    public void What_was_taken_on_the_fair_though_nobody_heard_it_isnt_offered_again()
    {
        EnterIslandAfter(static player => player.Data.Level = Levels.Of(GameFunctionType.DailyLottery));
        using var proxy = ConnectThroughProxy();
        var month = ActivityMgr.Instance.Get<ThirtyDaysSignInActivity>();
        var lots = RegularSignInMgr.Instance;
        var house = MiniGameMgr.Instance;
        int diamonds = UserDataManager.Instance.GetDiamond();
        LoseAnswer(
            proxy,
            () =>
            {
                month.ReceiveDaysReward();
                lots.Notify_ACTIVITY_ROUTINE_SIGN_DRAW_LOTS(1);
                house.C_MINI_GAME_COLLECTION_REWARD(101, MiniGameRating.C);
            }
        );
        // The three states are asked for together, because it is the combined end state that
        // counts and the order in which the features catch up doesn't matter.
        Hand.WaitFor(
            "what the server knows",
            () => !month.CanReceiveDaysReward() && lots.IsTodayDrawn && house.TodayCompletedMinigameNum == 1
        );
        Assert.True(UserDataManager.Instance.GetDiamond() > diamonds);
    }

    /// <summary>
    /// Does the same for eight kinds of tasks at once. The server is first brought to a state in
    /// which each has something to claim, the claims are then made with their answers lost, and
    /// finally each manager is asked whether it knows.
    /// </summary>
    [Fact]
    public void Whatever_tasks_have_paid_though_nobody_heard_it_isnt_offered_again()
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = Levels.Of(GameFunctionType.SevenDaysTask);
            player.ReportDeed(Condition.DayLogin);
            player.ReportDeed(Condition.Match, ThingId.Shell, 300);
            // A count of 99 is there to complete main task 250001, so that it can be claimed. The
            // successor the test waits for later is 250002.
            player.Get<Vantry.Server.ChapterTasksData>().Island = new Vantry.Server.TaskData { TaskId = 250001, Count = 99 };
            // Gives just as many points as the first step of the plan asks for, read from the
            // table so that the test follows a change there.
            player[CurrencyType.GoalPlanPoints1] = World.Tables.DTGoalPlanType[1].ProgressReward[0].Num;
            player[CurrencyType.MainPlotCoin] = 1000;
        });
        using var proxy = ConnectThroughProxy();
        var main = MainTaskMgr.Instance;
        var day = DailyTaskMgr.Instance;
        var all = AchievementMgr.Instance;
        var week = SevenDaysTaskMgr.Instance;
        var goals = GoalPlanTaskMgr.Instance;
        var path = GrowthPathMgr.Instance;
        var book = CourseManager.Instance;
        var plot = MainPlotMgr.Instance;
        // These lookups pick something that can be claimed right now and remember its id for the
        // checks at the end. First and the ! after Find make the test stop here if the preparation
        // has left nothing to claim.
        int done = day.DayTaskDicts.Values.First(static task => task.Status == 2).TaskId;
        int step = all.AchievementDataDicts.Keys.First(id => all.ClaimableSteps(id).Count > 0);
        int stop = path.GROW_Info_List.Find(GrowthPathMgr.IsReached)!.UnlockId;
        int page = book.dicCourse_Page.Values.First().Values.First()[^1].ID;
        int session = plot.CurPlotID;
        // Guards the waits below: if the main task weren't complete or the first day had no
        // reward, they would be waiting for something that was not claimed.
        Assert.True(main.GetTaskInfo(MapType.Merge)!.TaskCompleteCheck && week.isDayHaveReward(0));
        // Opened before the answers are lost, because the test also checks that a page already on
        // the screen moves on to part 2.
        Hand.Open(UIFormId.MainPlotForm);
        LoseAnswer(
            proxy,
            () =>
            {
                main.Notify_GET_CHAPTER_REWARD(MapType.Merge, static () => { });
                day.Notify_GET_DAY_TASK_REWARD(done, static () => { });
                all.Notify_GET_ACHIEVEMENT_REWARD(step, static _ => { });
                // The request counts days from 1, while isDayHaveReward counts from 0, so both
                // mean the first day.
                week.Notify_GET_USER_7DAY_ALL_TASK_REWARD(1, static () => { });
                goals.C_ACTIVITY_GOAL_PLAN_PROGRESS_REWARD(1, 0, static () => { });
                path.C_GET_USER_GROW_UP_REWARD(stop, static _ => { });
                book.C_COURSE_REWARD(page, static _ => { });
                plot.C_PLOT_UNLOCK(static _ => { });
            }
        );
        Hand.WaitFor("the next main task", () => main.GetTaskInfo(MapType.Merge)!.TaskDef.ID == 250002);
        Hand.WaitFor("a task less today", () => day.ClaimedCount == 1);
        Hand.WaitFor("the achievement", () => all.CurrentCompletedAchievementTaskCount == 1);
        // No reward left could also mean a week that isn't loaded. The count of finished tasks
        // above 0 excludes that.
        Hand.WaitFor("the first day", () => !week.isDayHaveReward(0) && week.FinishTaskCount > 0);
        // The pattern matches a list with the single entry 0, the step claimed above. An empty
        // list or a second entry wouldn't match.
        Hand.WaitFor("the goal", () => goals.GetGoalInfo(0)!.GetRewards is [0]);
        Hand.WaitFor("the growth path", () => path.GROW_Info_List.Find(info => info.UnlockId == stop)!.RewardStatus == 1);
        Hand.WaitFor("the page", () => book.courseBranchIds.Contains(page));
        Hand.WaitFor("the next session", () => plot.CurPlotID != session);
        Hand.WaitForNode(Texts.Get("UI/Story/Part", 2, Texts.Get(GameEntry.ConfigTable.Tables.DTMainPlot[plot.CurPlotID].KeyName)));
        Assert.Empty(Errors);
    }

    /// <summary>The server tells such things once, to whoever is there.</summary>
    [Fact]
    public void What_others_have_done_while_the_connection_was_gone_is_known_afterwards()
    {
        const int friend = 900001;
        const int club = 1001;
        const int founder = 900003;
        EnterIslandAfter(static player => player.Data.Level = 20);
        var clubs = SocialClubMgr.Instance;
        var friends = FriendManager.Instance;
        // Friendship has two ends on the server, so Since is set on the player's tie to the friend
        // and on the friend's tie to the player in one chained assignment.
        ActOnServer(static player =>
            Vantry.Server.Friends.TieOf(player, friend).Since = Vantry.Server.Friends.TieOf(player.People[friend], player.UserId).Since = 1
        );
        friends.C_FRIEND_LIST();
        // The club is asked for only in the callback of the application, since there is no club of
        // one's own to show before that.
        clubs.C_CLUB_APPLY(club, _ => clubs.C_CLUB_INFO());
        Hand.WaitFor("the club and the friend", () => clubs.SelfClubInfo?.ClubId == club && friends.isFriend(friend));
        // Only now is the client cut off, after club and friend are known to it. What happens next
        // on the server therefore finds nobody there to tell.
        GameEntry.WebSocket.ChangeConnected(false);
        // The founder expels the player and the friend ends the friendship. Both go through the
        // server's usual handling of a request, with message id and serialized body, so that the
        // same effects follow as if those two were playing themselves.
        ActOnServer(static player =>
        {
            Vantry.Server.Feature.Answer(
                player.People[founder],
                Vantry.Protocol.MessageTypes.IdOf<Club.C_CLUB_USER_EXPEL>(),
                new Club.C_CLUB_USER_EXPEL { ExpelUserId = player.UserId }.ToByteArray()
            );
            Vantry.Server.Feature.Answer(
                player.People[friend],
                Vantry.Protocol.MessageTypes.IdOf<GameExpand.C_FRIEND_DELETE>(),
                new GameExpand.C_FRIEND_DELETE { FriendUserId = player.UserId }.ToByteArray()
            );
        });
        GameEntry.WebSocket.OnConnected();
        // Both have to be noticed after the connection is back, though no notice is repeated. The
        // client must ask for its club and its friends again.
        Hand.WaitFor("that they have gone", () => clubs.SelfClubInfo == null && !friends.isFriend(friend));
        Assert.Empty(Errors);
    }

    /// <summary>
    /// The server dresses the elf, but the client isn't told. The elf object it already holds must
    /// take on the dress afterwards.
    /// </summary>
    [Fact]
    public void An_elf_whose_dress_was_never_confirmed_wears_it()
    {
        const int petalpip = 100506;
        const int frock = 1100501;
        EnterIslandAfter(static player =>
        {
            player.Data.Level = 20;
            player.Give(petalpip, 1, new CommonMap.RESOURCE());
            player.Give(frock, 1, new CommonMap.RESOURCE());
        });
        using var proxy = ConnectThroughProxy();
        // Single demands exactly one elf of this kind, so the preparation must not give a second.
        var elf = ElfMgr.Instance.GetElfsList(petalpip).Single();
        LoseAnswer(
            proxy,
            () =>
                ElfDressManager.Instance.C_ELF_DRESS_UPDATE(
                    null,
                    [
                        new GameExpand.WEAR_DRESS
                        {
                            WearType = 2,
                            ConfigId = petalpip,
                            ElfId = elf.ElfServerId,
                            DressId = frock,
                        },
                    ]
                )
        );
        Hand.WaitFor("what the server knows", () => elf.ElfDressId == frock);
    }

    /// <summary>
    /// Begins a batch whose confirmation is lost. The building must be seen working, with one entry
    /// in its queue: none would mean that the batch was forgotten, two that it was started again.
    /// </summary>
    [Fact]
    public void A_batch_whose_beginning_was_never_confirmed_is_being_made()
    {
        EnterIslandAfter(static player => LateGame.PrepareStreet(player, 1));
        Hand.GoTo(Map.Cloudrow);
        using var proxy = ConnectThroughProxy();
        var patch = BuildingMgr.Instance.GetBuild<ProductBuildItemCtrl>(HouseId.Patch)!;
        LoseAnswer(proxy, () => patch.Production(patch.ProductInfo.Formulas.Keys.First()));
        Hand.WaitFor("what the server knows", () => patch is { IsBuildWorking: true, ProductInfo.ProductQueue.Count: 1 });
    }

    /// <summary>
    /// The merge is spoiled on its way and refused while its animation runs. Afterwards the drawn
    /// things must stand on their tiles again, not where the interrupted flight left them.
    /// </summary>
    [Fact]
    public void After_a_refused_merge_things_are_seen_where_they_lie()
    {
        using var proxy = EnterThroughProxy();
        proxy.GarblesNextRequest = true;
        // Holds and releases by hand and then runs just two frames, instead of using the complete
        // drag, so that the flight has begun but isn't over.
        Hand.DragAndHold(ScreenPointOf(-15, 11), ScreenPointOf(-12, 13));
        Input.Release(0, ScreenPointOf(-12, 13));
        RunFrames(2);
        // The refusal comes while they still fly together.
        Hand.PauseClockDuring(static () => Thread.Sleep(300));
        WaitForAnswers();
        Hand.Wait(0.5f);
        // Compares where a thing is drawn with the centre of the tile it belongs to, allowing 0.01
        // for rounding. Things without an entity have nothing drawn and are left out.
        Assert.All(
            ItemMgr.Instance.ItemDic.Values.Where(static item => item.Entity != null),
            static item =>
                Assert.InRange(System.Numerics.Vector3.Distance(item.MetaTile!.Center, item.Entity!.Node.LocalPosition), 0, 0.01f)
        );
        Assert.Equal(3, ItemMgr.Instance.GetItemCount(ThingId.Coin));
    }

    /// <summary>
    /// The texts choose the case by their endings. Four of them have a branch of their own, and "a
    /// late answer" and "the flight" share the last one. Rewording an ending sends its case
    /// silently into that last branch.
    /// </summary>
    [Theory]
    [InlineData("a late answer")]
    [InlineData("the flight")]
    [InlineData("a flight over a board that is read anew")]
    [InlineData("a flight before a visit")]
    [InlineData("a flight under a new connection")]
    [InlineData("a flight that the program's end interrupts")]
    public void A_key_on_its_way_to_the_door_brings_its_reward_wherever_the_player_goes(string during)
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = Levels.Of(GameFunctionType.Stage);
            player.Give(ThingId.GreenKey, 1, new CommonMap.RESOURCE());
        });
        using var proxy = ConnectThroughProxy();
        Hand.WaitFor(
            "the key",
            static () => StageChapterMgr.Instance.IsUnlocked && ItemMgr.Instance.GetItems(ThingId.GreenKey)?[0].Entity != null
        );
        Hand.CloseForms();
        // Only in the first case is the answer held, so that the player leaves before it comes. In
        // the other five it arrives, and the test goes on once the key is flying.
        proxy.KeepsAnswers = during == "a late answer";
        ((MergeItemEntity)ItemMgr.Instance.GetItems(ThingId.GreenKey)![0].Entity!).UseItem();
        if (!proxy.KeepsAnswers)
        {
            Hand.WaitFor("its flight", static () => MapMgr.Instance.Root.Find("Key") != null);
        }

        if (during.EndsWith("anew", StringComparison.Ordinal))
        {
            MapMgr.Instance.ReloadMap();
        }
        else if (during.EndsWith("visit", StringComparison.Ordinal))
        {
            FriendManager.Instance.VisitFriendMap(900001, []);
            // The reward must be shown even at a friend's place, while the form for the unlocked
            // stage must not open there.
            Hand.WaitFor("the reward", static () => GameEntry.UI.HasUIForm(UIFormId.RewardInfoForm));
            Assert.False(GameEntry.UI.HasUIForm(UIFormId.GameLevelUnlockForm));
        }
        else if (during.EndsWith("connection", StringComparison.Ordinal))
        {
            Reconnect(proxy);
        }
        else if (during.EndsWith("interrupts", StringComparison.Ordinal))
        {
            EnterIsland();
        }
        else
        {
            MapMgr.Instance.ChangeMap(Map.Cloudrow);
            // Waits for the moment when the island is gone and the next map isn't complete. A kept
            // answer released now finds no island to fly over; in the case of the flight, nothing
            // was held and the release changes nothing.
            Hand.WaitFor("no island", static () => !MapMgr.Instance.MapDataLoadComplete);
            proxy.KeepsAnswers = false;
        }

        Hand.WaitFor("the key in the door", static () => StageChapterMgr.Instance.isGetUnlockItem(ThingId.GreenKey));
        // The flight must not leave its marks on the controls: after an interrupted one, dragging
        // must be allowed and the camera free.
        Hand.WaitFor(
            "a map that takes touches",
            static () =>
                MapMgr.Instance is { MapDataLoadComplete: true, IsLoading: false }
                && GameEntry.InputManager.AllowEntityDrag
                && !GameEntry.CameraManager.IsLocked
        );
        // The purse is compared with the server's when the test ends.
        Hand.CloseForms();
        Assert.Empty(Errors);
    }

    /// <summary>
    /// Hands the key in without its flight: the callback calls show at once. What remains to be
    /// tested is only that the client learns of the key in the door.
    /// </summary>
    [Fact]
    public void A_key_whose_thanks_were_lost_is_in_the_door()
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = Levels.Of(GameFunctionType.Stage);
            player.Give(ThingId.GreenKey, 1, new CommonMap.RESOURCE());
        });
        using var proxy = ConnectThroughProxy();
        Hand.WaitFor("the key", static () => StageChapterMgr.Instance.IsUnlocked && ItemMgr.Instance.GetItemCount(ThingId.GreenKey) == 1);
        LoseAnswer(
            proxy,
            () =>
                StageChapterMgr.Instance.HandIn(
                    ItemMgr.Instance.ItemDic.Values.Single(static item => item.Info.DefId == ThingId.GreenKey).ItemId,
                    static show => show()
                )
        );
        Hand.WaitFor("what the server knows", static () => StageChapterMgr.Instance.isGetUnlockItem(ThingId.GreenKey));
    }

    [Fact]
    public void Stages_that_were_never_heard_of_are_asked_for_again()
    {
        EnterIslandAfter(static player => player.Data.Level = Levels.Of(GameFunctionType.Stage));
        using var proxy = ConnectThroughProxy();
        // Comes first because the stages are known since entering. Without it IsUnlocked would
        // already be true and the last wait would prove nothing.
        StageChapterMgr.Release();
        LoseAnswer(proxy, static () => StageChapterMgr.Instance.Initialization());
        Hand.WaitFor("the stages", static () => StageChapterMgr.Instance.IsUnlocked);
    }

    [Fact]
    public void A_thing_that_was_never_confirmed_in_the_bag_is_there()
    {
        EnterIslandAfter(static player => player.Data.Level = Levels.Of(GameFunctionType.Backpack));
        using var proxy = ConnectThroughProxy();
        // Looks for a thing that may go into the bag: alive, unlocked, free to be dragged and not
        // barred from storage. The id is kept, as the thing itself is expected to leave the board.
        string id = ItemMgr
            .Instance.ItemDic.Values.First(static item =>
                item is { Info: { Dead: false, IsLock: false }, IsInADraggableState: true } && !item.Info.ItemDef.CantStorage
            )
            .ItemId;
        LoseAnswer(proxy, () => ItemMgr.Instance.PutInTravellingBag(id, showTips: true));
        // Both halves matter. In the bag but still on the board would be a doubled thing, and in
        // neither place a lost one.
        Hand.WaitFor("the thing in the bag", () => BackpackMgr.Instance.HasItem(id) && ItemMgr.Instance.GetItem(id) == null);
    }

    /// <summary>Neither that they set out nor how they came home was ever heard.</summary>
    [Fact]
    public void A_journey_whose_answers_were_lost_goes_on_and_ends()
    {
        const int place = 101;
        EnterIslandAfter(static player =>
        {
            player.Data.Level = Levels.Of(GameFunctionType.Travel);
            for (int i = 0; i < 2; i++)
            {
                Vantry.Server.Elves.Add(player, 100202, new CommonMap.RESOURCE());
            }
        });
        using var proxy = ConnectThroughProxy();
        var travel = TravelMgr.Instance;
        int tickets = UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.TravelTicket);
        // Sends both elves off, and the answer is lost. The journey must then be known from its
        // destination and from the two elves that are away.
        LoseAnswer(proxy, () => travel.C_USER_TRAVEL_START(ElfMgr.Instance.AllElfDic.Keys, 1, [], [], place, static () => { }));
        Hand.WaitFor("the journey", () => travel.DestinationId == place);
        Assert.Equal(2, travel.TravelIngElfIds.Count);

        int told = 0;
        int asked = 0;
        proxy.Delay = TimeSpan.FromMilliseconds(100);
        // Holds the answers to the first two requests for the end and leaves later ones alone. The
        // increment stands behind the comparison of ids, so other requests don't count.
        GameEntry.WebSocket.Sent += id =>
        {
            if (id == Vantry.Protocol.ProtoDef.USER_TRAVEL_END && ++asked <= 2)
            {
                proxy.KeepsAnswers = true;
            }
        };
        travel.C_USER_TRAVEL_END(() => told++);
        // Waits for the question to be asked the first and then the second time and cuts the
        // connection after each. The third question is the first that can be answered.
        for (int i = 1; i <= 2; i++)
        {
            Hand.WaitFor("the question", () => asked == i);
            Hand.Wait(1);
            Reconnect(proxy);
        }

        Hand.WaitFor("its end", () => told > 0);
        WaitForAnswers();
        // Three questions were needed, but the callback may run only once. A count above 1 would
        // mean that the repeated requests each kept their callback.
        Assert.Equal((1, JourneyState.Unpacking), (told, travel.State));
        Assert.NotEmpty(travel.EndingRewardInfo);
        // One journey and one ticket less, although both the start and the end had to be learned
        // after lost answers.
        Assert.Equal((1, tickets - 1), (travel.TravelCount, UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.TravelTicket)));
        AssertServerAgrees();
    }

    /// <summary>
    /// The choice is lost twice, the second time just as the client repeats it. It must be said a
    /// third time and appear in the log once.
    /// </summary>
    [Fact]
    public void What_was_answered_on_a_journey_is_said_again_if_nobody_heard_it()
    {
        const int place = 101;
        const int signposts = 2001;
        EnterIslandAfter(static player =>
        {
            player.Data.Level = Levels.Of(GameFunctionType.Travel);
            player.Get<Vantry.Server.TravelData>().Journey = new Vantry.Server.JourneyData
            {
                PlaceId = place,
                Energy = 30,
                InitEnergy = 40,
                WaitingId = signposts,
            };
        });
        using var proxy = ConnectThroughProxy();
        List<int> sent = [];
        GameEntry.WebSocket.Sent += sent.Add;
        proxy.SwallowsRequests = true;
        TravelMgr.Instance.C_USER_TRAVEL_EVENT_CHOICES(2);
        Hand.Wait(1);
        // The connection goes again just when it is said the second time.
        Reconnect(proxy);
        // Forgets the first attempt, so that finding the choice in the list later means it was
        // sent again.
        sent.Clear();
        Hand.WaitFor("the question how far they are", () => sent.Contains(Vantry.Protocol.ProtoDef.USER_TRAVEL_INFO));
        // Gives the answer about the journey time to arrive while the game stands still. Requests
        // are swallowed only after that, so the repeated choice is what gets lost and not the
        // question before it.
        Hand.PauseClockDuring(static () => Thread.Sleep(500));
        proxy.SwallowsRequests = true;
        Hand.WaitFor("the second time", () => sent.Contains(Vantry.Protocol.ProtoDef.USER_TRAVEL_EVENT_CHOICES));
        // Two delegates made from the same method of the same list are equal, so this does remove
        // the handler added above.
        GameEntry.WebSocket.Sent -= sent.Add;
        Reconnect(proxy);
        Hand.WaitFor("what came of it", static () => TravelMgr.Instance.TravelLogList.Count == 1);
        Assert.Equal((signposts, 2), (TravelMgr.Instance.TravelLogList[0].EventId, TravelMgr.Instance.TravelLogList[0].Result));
    }

    /// <summary>The server does it, and the connection breaks before that is heard.</summary>
    [Fact]
    public void A_letter_whose_gift_was_lost_is_empty_and_what_was_said_is_there_once()
    {
        EnterIslandAfter(static player => player.Data.Level = Levels.Of(GameFunctionType.WorldChat));
        using var proxy = ConnectThroughProxy();
        // Waits for the five letters, since the request for every gift is only worth testing when
        // the client knows what should become empty.
        Hand.WaitFor("the letters", static () => MailManager.Instance.mailCount == 5);
        int diamonds = UserDataManager.Instance.GetDiamond();
        LoseAnswer(
            proxy,
            static () =>
            {
                MailManager.Instance.RequestMailReward(LetterScope.All, "", static () => { });
                ChatManager.Instance.C_WORLD_CHAT("Anybody there?");
            }
        );
        // Plus 10 for the whole set of letters, and each one marked as taken. The sum alone
        // wouldn't show that the client has stopped offering the gifts.
        Hand.WaitFor(
            "the gifts",
            () => UserDataManager.Instance.GetDiamond() == diamonds + 10 && MailManager.Instance.mailList.All(MailManager.IsTaken)
        );
        // Exactly one such line: 0 would be a lost message, and 2 one that was sent again although
        // the server already had it.
        Hand.WaitFor(
            "the words",
            static () => ChatManager.Instance.ChatMessageList_World.Count(static line => line.Message == "Anybody there?") == 1
        );
    }

    /// <summary>
    /// Enters with the common board first and only then goes through the proxy. The caller owns
    /// what is returned and disposes of it with using, which keeps it in place until the test ends.
    /// </summary>
    private Proxy EnterThroughProxy()
    {
        EnterIslandWith(s_Board);
        return ConnectThroughProxy();
    }

    /// <summary>
    /// Reads the board anew over an undisturbed connection and expects the same description as
    /// before, so a reading must not bring in things that belong to another map.
    /// </summary>
    [Fact]
    public void Houses_of_the_other_island_stay_there_when_the_board_is_read_anew()
    {
        EnterIslandAfter(static player => player.Data.Level = 20);
        string board = DescribeBoard();
        MapMgr.Instance.ReloadMap();
        Hand.WaitFor("the board", static () => !MapMgr.Instance.IsOutOfDate);
        Assert.Equal(board, DescribeBoard());
        Assert.Empty(Errors);
    }
}
