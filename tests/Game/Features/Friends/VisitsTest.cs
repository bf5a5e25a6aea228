/*
 * Plays visits to friends and neighbours end to end, with the client steered through its forms and
 * managers while ActOnServer changes the server's side. A test enters the own island, usually with
 * a level or a street prepared on the server, and starts a visit from the friends form or with
 * VisitFriendMap. WaitThere and WaitHome then decide when a change of map is complete, so what
 * follows them may tap and read the board. Tests about lost, late or refused answers connect
 * through a proxy after entering and set its switches around single requests. Where a second
 * person has to act, a TestPlayer logs in beside the client.
 */
using GameExpand;
using Google.Protobuf;
using Vantry.Config;
using Vantry.Game;
using Vantry.Server;
using Vantry.Tests.Server;

namespace Vantry.Tests.Game;

/// <summary>The player goes to see others, who are there in the same way, whether somebody plays them or not.</summary>
public sealed class VisitsTest : PlayTest
{
    /// <summary>
    /// The same number serves as friend id on the client and as key into player.People on the
    /// server, so both sides mean the same neighbour.
    /// </summary>
    private const int c_Neighbour = 900001;
    /// <summary>
    /// Key into AchievementDataDicts. Its Completed has to stay 0 although the neighbour's elves
    /// were on the screen.
    /// </summary>
    private const int c_Elves = 203;

    private static FriendManager Friends => FriendManager.Instance;
    private static MapMgr Maps => MapMgr.Instance;
    /// <summary>
    /// GetOrAddChild creates the node if it is not there yet, so this can be polled before anybody
    /// has knocked.
    /// </summary>
    private static bool HasKnocked => Friends.StartNode.GetOrAddChild("ApplyList").Value > 0;

    [Fact]
    public void Whoever_came_before_midnight_was_here_hours_ago()
    {
        EnterIsland();
        int now = (int)TimeUtility.GetClientEpochTimestamp();
        // Units are cut off and not rounded: 1.5 hours read as 1 h, and 47 hours, almost two days,
        // as 1 d. The count of days ends at 7, so 400 hours, more than 16 days, still read as 7 d.
        Assert.Equal(
            ["Just now", "1 h ago", "23 h ago", "1 d ago", "7 d ago"],
            new[] { 0.5, 1.5, 23.5, 47, 400 }.Select(hours => LastSeen.DescribeVisit(now - (int)(hours * 3600)))
        );
    }

    [Fact]
    public void A_neighbour_becomes_a_friend_and_is_visited_on_the_island_and_the_street()
    {
        EnterIslandAfter(static player => player.Data.Level = 14);
        // Kept for two checks: the board there has to differ from it, and the board after the
        // return has to equal it.
        string board = DescribeBoard();
        Friends.C_FRIEND_APPLY($"{c_Neighbour}");
        Hand.WaitFor("the answer", static () => Friends.isFriend(c_Neighbour));
        Hand.Open(UIFormId.FriendsForm);
        Hand.Wait(1);
        int found = IllustratedManager.Instance.m_HandbookCollectedConfigIds.Count;
        Hand.Tap("visit");
        WaitThere(Map.Island);
        // The friends form is only hidden during a visit and not closed. It has to be active again
        // after the return, so that the player finds the list where it was left.
        Assert.True(Friends.isFriendVisiting && GameEntry.UI.GetUIForm(UIFormId.FriendsForm) is { Available: true, ActiveSelf: false });
        Assert.NotEqual(board, DescribeBoard());
        // Their elves are no achievement of the player's, and what lies there is no find.
        Assert.Equal(
            (0, found),
            (
                AchievementMgr.Instance.AchievementDataDicts[c_Elves].Completed,
                IllustratedManager.Instance.m_HandbookCollectedConfigIds.Count
            )
        );
        // The entry is chosen to have a target, no scene and no unlock condition, so neither a
        // missing target nor a lock explains the refusal. What remains is the visit.
        Assert.False(
            ChannelListManager.Instance.JumpUIForm(
                GameEntry
                    .ConfigTable.Tables.DTChannelList.DataList.First(static way =>
                        way is { SceneId: null, JumpInterface.Count: > 0, UnlockCondition: null }
                    )
                    .ID,
                0,
                0
            )
        );
        Hand.Tap("SwichFriendMap_Home");
        WaitThere(Map.Cloudrow);
        Hand.Tap("BackSelfMap");
        WaitHome();
        Assert.True(GameEntry.UI.GetUIForm(UIFormId.FriendsForm)!.ActiveSelf && Maps.MapId == Map.Island);
        Hand.WaitFor("the own island", () => DescribeBoard() == board);
        // The visit is entered on the server while the form is still open. The form is then closed
        // and opened anew on its page of visitors, where a row has to appear.
        ActOnServer(static player => Visits.LetNeighbourVisit(player, player.People[c_Neighbour], Visits.Watered));
        GameEntry.UI.CloseUIForm(UIFormId.FriendsForm);
        Hand.Wait(1);
        GameEntry.UI.OpenUIForm(UIFormId.FriendsForm, (int)FriendItemType.FriendsVisitor);
        Hand.WaitForNode(nameof(FriendVisitorItem));
        Assert.Empty(Errors);

        // Whoever asks everybody has to rest.
        int asked = 0;
        // The application to c_Neighbour may still be counted. Unless the count starts from 0, the
        // last round of the loop could already be held back, and its wait would fail.
        Hand.WaitFor("a new half minute", static () => Friends.AddFriendCount == 0);
        // The neighbour is a friend by now and is left out. Index 20 is used below, so at least 21
        // others are needed.
        int[] others = [.. Neighbours.Ids.Where(static id => id != c_Neighbour)];
        for (int i = 0; i < 20; i++)
        {
            // Each round waits for its own answer: in round 0 asked has to pass 0, in round 19 it
            // has to pass 19. The loop thus ends with exactly 20.
            Friends.C_FRIEND_APPLY($"{others[i]}", () => asked++);
            Hand.WaitFor("the answer", () => asked > i);
        }

        // The twenty-first application in a row must not reach its callback, so asked is still 20
        // a second later.
        Friends.C_FRIEND_APPLY($"{others[20]}", () => asked++);
        Hand.Wait(1);
        Assert.Equal(20, asked);
    }

    [Fact]
    public void Whoever_empties_the_search_sees_all_friends_again()
    {
        EnterIslandAfter(static player => player.Data.Level = 14);
        // Somebody knocks, and is befriended from the card.
        ActOnServer(static player =>
            Vantry.Server.Feature.Answer(
                player.People[c_Neighbour],
                Vantry.Protocol.MessageTypes.IdOf<C_FRIEND_APPLY>(),
                new C_FRIEND_APPLY { FriendUserId = $"{player.UserId}" }.ToByteArray()
            )
        );
        // The application was handled on the server in the neighbour's name, as if the neighbour
        // had sent it. The client has to hear of it without having asked for anything.
        Hand.WaitFor("somebody at the door", static () => HasKnocked);
        // Nothing is accepted explicitly: the player's own application to somebody who has already
        // knocked makes the two friends, and the knock has to be gone afterwards.
        Friends.C_FRIEND_APPLY($"{c_Neighbour}");
        Hand.WaitFor("the answer", static () => Friends.isFriend(c_Neighbour));
        Hand.Wait(0.5f);
        Assert.False(HasKnocked);
        Hand.Open(UIFormId.FriendsForm);
        Hand.WaitForNode("visit");
        Hand.Tap("m_ManageBtn");
        Hand.Tap("m_UidInputForFriend");
        Hand.Type("x");
        Hand.Press(Key.Enter);
        Hand.WaitFor("nobody", static () => Hand.Find("FriendItemViewsHolder") == null);
        // No Enter follows here, because the list has to come back as soon as the field is empty.
        Hand.Press(Key.Backspace);
        Hand.WaitForNode("FriendItemViewsHolder");
        // Typed in lower case, so the friend is found only if the search ignores case.
        Hand.Type(Friends.FriendsList[0].NickName.ToLowerInvariant());
        Hand.Press(Key.Enter);
        // The rows of the full list are still there when Enter is pressed. Without the pause the
        // next wait could be satisfied by one of them before the search has run.
        Hand.Wait(0.5f);
        Hand.WaitForNode("FriendItemViewsHolder");
        Assert.Empty(Errors);
    }

    [Fact]
    public void Each_place_has_its_music_which_goes_on_from_one_friend_to_the_next()
    {
        const int other = 900003;
        EnterIslandAfter(static player => player.Data.Level = 14);
        int own = SoundExtension.MusicConfigId;
        Friends.VisitFriendMap(other, []);
        WaitThere(Map.Island);
        int visit = SoundExtension.MusicConfigId;
        Assert.True(own > 0 && visit > 0 && own != visit);
        Friends.VisitFriendMap(c_Neighbour, []);
        // Filled at each poll while the islands change. If the music fell back to that of the own
        // island in between, the set would hold a second id and the comparison with visit alone
        // would fail.
        HashSet<int> heard = [];
        Hand.WaitFor(
            "the next island",
            () =>
            {
                heard.Add(SoundExtension.MusicConfigId);
                // WaitThere would not do here: its conditions may still hold for the first
                // friend's island. The user id tells the two visits apart.
                return Friends.FriendUserData?.UserId == c_Neighbour && GameEntry.UI.HasUIForm(UIFormId.FriendMapForm);
            }
        );
        Assert.Equal([visit], heard);
        // The way to the friend's street and back changes the map but must leave the music of the
        // visit alone.
        foreach (var (map, way) in ((int, string)[])[(Map.Cloudrow, "SwichFriendMap_Home"), (Map.Island, "SwichFriendMap_Merge")])
        {
            Hand.Tap(way);
            WaitThere(map);
            Assert.Equal(visit, SoundExtension.MusicConfigId);
        }

        Hand.Press(Key.Escape);
        WaitHome();
        Assert.Equal(own, SoundExtension.MusicConfigId);
        Hand.GoTo(Map.Cloudrow);
        // The own street takes its music from the table row of its main form, while a friend's
        // street keeps that of the visit.
        Assert.Equal(GameEntry.ConfigTable.Tables.DTUIForm.GetByAssetName("MockMainForm")!.Music, SoundExtension.MusicConfigId);
        Assert.Empty(Errors);
    }

    [Fact]
    public void What_is_caught_there_lies_on_the_own_island_afterwards()
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = 14;
            // Two were caught elsewhere today.
            player.Get<VisitsData>().Day = World.Today;
            player.Get<VisitsData>().Finds[c_Neighbour] = 2;
        });
        // Connected only after the entry, so that the garbled request below is one of the visit
        // and not one of the login.
        using var proxy = ConnectThroughProxy();
        // It always snows there.
        int host = Neighbours.Ids.First(static id => Neighbours.RowOf(id).Weather > 0);
        // The board is compared line by line, so that the find shows up later as a line that was
        // not there before.
        HashSet<string> before = [.. DescribeBoard().Split('\n')];
        Friends.VisitFriendMap(host, []);
        WaitThere(Map.Island);
        Hand.WaitFor("something in the air", static () => FlotageMgr.Instance.All.Any());
        var refused = FlotageMgr.Instance.All.First();
        string id = refused.FlotageId;
        // The loop ends when the flag is cleared again, that is, when a request has passed through
        // the proxy and was garbled. Several taps may be needed, because the target drifts and a
        // tap can miss it.
        for (proxy.GarblesNextRequest = true; proxy.GarblesNextRequest; Hand.Wait(0.3f))
        {
            TapDrifting(refused);
        }

        Hand.Wait(1);
        // The spoilt catch must not cost the player the thing: it has to be in the air under the
        // same id.
        Assert.Contains(FlotageMgr.Instance.All, each => each.FlotageId == id);
        while (Friends.CurFriendFlotageCount == 0)
        {
            // It is gone as soon as the answer is on its way.
            if (FlotageMgr.Instance.All.FirstOrDefault() is { } drifting)
            {
                TapDrifting(drifting);
            }

            Hand.Wait(0.3f);
        }

        Hand.Wait(2);
        Hand.Tap("BackSelfMap");
        WaitHome();
        Hand.WaitFor("the find", () => DescribeBoard().Split('\n').Except(before).Any());
        // Two were set on the server beforehand and one was caught here, which makes 3. The
        // garbled attempt must not count, or it would be 4.
        Assert.Equal(3, UserDataManager.Instance.DailyFriendFlotageCount);
        Assert.Empty(Errors);
    }

    [Fact]
    public void What_time_brings_meanwhile_reaches_the_purse_wherever_the_player_is()
    {
        EnterIslandAfter(static player => player.Data.Level = 14);
        int diamonds = UserDataManager.Instance.GetDiamond();
        Friends.VisitFriendMap(c_Neighbour, []);
        WaitThere(Map.Island);
        Bring(5);
        Hand.Tap("BackSelfMap");
        WaitHome();
        Bring(10);
        Assert.Empty(Errors);

        // The parameter is the total since the start of the test and not the size of one gift,
        // which is 5 each time. Bring(10) begins at diamonds + 5, waits until that is passed and
        // expects diamonds + 10. The pause before the exact check leaves time for a gift that is
        // counted twice to show.
        void Bring(int all)
        {
            ActOnServer(static player =>
            {
                // Give writes what was given into push.Resource, and adding the push to Pushes is
                // what sends it to the client. Without it only the server would know of the
                // diamonds.
                var push = new S_RESOURCE_PUSH { Resource = new CommonMap.RESOURCE() };
                player.Give((int)CurrencyType.Diamond, 5, push.Resource);
                player.Pushes.Add(push);
            });
            Hand.WaitFor("the gift", () => UserDataManager.Instance.GetDiamond() > diamonds + all - 5);
            Hand.Wait(0.5f);
            Assert.Equal(diamonds + all, UserDataManager.Instance.GetDiamond());
        }
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Whoever_gets_no_answer_finds_the_way_home(bool isRefused)
    {
        EnterIslandAfter(static player => player.Data.Level = 14);
        using var proxy = ConnectThroughProxy();
        string board = DescribeBoard();
        // Nobody has this number.
        Friends.VisitFriendMap(isRefused ? 5 : c_Neighbour, []);
        // In the refused case the requests pass and the server has no such player to show. In the
        // other case the player exists, but the requests get no answer.
        proxy.SwallowsRequests = !isRefused;
        Hand.WaitFor("the clouds", static () => GameEntry.UI.HasUIForm(UIFormId.ChangeTransitionForm));
        // Waiting for this proves that the own map had already been given up, so the board
        // compared at the end was really built again.
        Hand.WaitFor("the empty sea", static () => !Maps.MapDataLoadComplete);
        Hand.Wait(1);
        // The way home needs the server too, so requests have to pass again before WaitHome.
        proxy.SwallowsRequests = false;
        WaitHome();
        Hand.WaitFor("the own island", () => DescribeBoard() == board);
    }

    [Fact]
    public void Whoever_gets_no_answer_on_the_way_to_the_street_takes_nothing_of_the_visit_home()
    {
        EnterIslandAfter(static player => player.Data.Level = 14);
        using var proxy = ConnectThroughProxy();
        Friends.VisitFriendMap(c_Neighbour, []);
        WaitThere(Map.Island);
        proxy.SwallowsRequests = true;
        Hand.Tap("SwichFriendMap_Home");
        // Only the second step of the visit fails here: the friend's island was loaded, the street
        // never arrives.
        Hand.WaitFor("the empty sea", static () => !Maps.MapDataLoadComplete);
        Hand.Wait(1);
        proxy.SwallowsRequests = false;
        WaitHome();
        Assert.False(GameEntry.UI.HasUIForm(UIFormId.FriendMapForm));
    }

    [Fact]
    public void Whoever_comes_too_late_to_load_a_carriage_reads_why_and_is_asked_no_more()
    {
        EnterIslandAfter(static player => LateGame.PrepareStreet(player, 1));
        // This player only logs in, so that the server knows a host with that id. It never
        // connects, and the host's side is played on the server.
        using var other = new TestPlayer(Game.ServerUrl, "somebody else");
        WaitForTask(other.Login());
        // The first carriage of the train with order id 1, the one that the player tries to load
        // and somebody else fills first.
        CommonMap.ORDER_ITEM_LIST AskedOf(Vantry.Server.Player host) => Trains.Of(host).Orders[1].ItemList[0];
        ActOnServer(player =>
        {
            var host = player.People[other.UserId];
            LateGame.PrepareStreet(host, 3);
            // The second train is ordered through the server's own handling of the message, in the
            // host's name.
            Vantry.Server.Feature.Answer(
                host,
                Vantry.Protocol.MessageTypes.IdOf<HomeBuild.C_HOME_TRAIN_ORDER_CREATE>(),
                new HomeBuild.C_HOME_TRAIN_ORDER_CREATE
                {
                    BuildItemId = House.Find(host, BuildType.Train)!.Value.Item.ItemId,
                    OrderId = 2,
                }.ToByteArray()
            );
            // Each side keeps its own tie, so both have to be set for the two to be friends.
            Vantry.Server.Friends.TieOf(player, host.UserId).Since = Vantry.Server.Friends.TieOf(host, player.UserId).Since = World.Now;
            var push = new S_RESOURCE_PUSH { Resource = new CommonMap.RESOURCE() };
            foreach (var order in Trains.Of(host).Orders.Values)
            {
                // Opens the first carriage of each train to friends and gives the player as much
                // as it asks for, so that no want of goods can stop the loading.
                order.AllFriendCanLadingStatusProdId = order.ItemList[0].ProdId;
                player.Give(order.ItemList[0].ItemId, order.ItemList[0].Quantity, push.Resource);
            }

            player.Pushes.Add(push);
        });
        using var proxy = ConnectThroughProxy();
        Friends.VisitFriendMap(other.UserId, []);
        WaitThere(Map.Island);
        Hand.Tap("SwichFriendMap_Home");
        WaitThere(Map.Cloudrow);
        // Fetched only on the host's street, because the building manager answers for the map that
        // is loaded.
        var halt = BuildingMgr.Instance.GetBuild<TrainBuildItemCtrl>(BuildType.Train)!;
        halt.OpenBuildForm();
        Hand.WaitForNode(nameof(TrainForm));
        Hand.Wait(1);
        Hand.Tap("Train1/Rails/Carriage1");
        // After a lost connection nobody knows yet.
        proxy.SwallowsRequests = true;
        Hand.Tap("BtnHelp");
        Hand.Wait(1);
        Reconnect(proxy);
        Hand.WaitFor("the connection", static () => GameEntry.WebSocket.IsConnected);
        WaitForAnswers();
        // The first try was lost without an answer, so the carriage has to offer help once more.
        Hand.Tap("Train1/Rails/Carriage1");
        Hand.WaitForNode("BtnHelp");
        // Filled on the server without a push, so the client still believes that the carriage is
        // empty when it asks.
        ActOnServer(player => AskedOf(player.People[other.UserId]).InstalledNum = AskedOf(player.People[other.UserId]).Quantity);
        // The next train is loaded before the answer.
        proxy.KeepsAnswers = true;
        Hand.Tap("BtnHelp");
        // Both requests are under way before either answer is let through. The refusal for train 1
        // must not undo the load of train 2, which is waited for below.
        halt.Lading(2, halt.GetOrderInfo(2)!.OrderItemInfos[0].Id, other.UserId, isUseCoupon: false, null);
        proxy.KeepsAnswers = false;
        Hand.WaitForNode("Somebody was quicker this time.");
        Hand.WaitFor("the other load", () => halt.GetOrderInfo(2)!.OrderItemInfos[0].Filled);
        Hand.Tap("Train1/Rails/Carriage1");
        Hand.Wait(0.5f);
        // After the refusal the client knows that the carriage is full and must not offer the
        // button again.
        Assert.Null(Hand.Find("BtnHelp"));
        Assert.Empty(Errors);
    }

    [Fact]
    public void What_came_to_the_own_street_while_a_visitor_had_no_connection_is_seen_at_home()
    {
        EnterIslandAfter(static player => LateGame.PrepareStreet(player, 1));
        using var proxy = ConnectThroughProxy();
        Friends.VisitFriendMap(c_Neighbour, []);
        WaitThere(Map.Island);
        // Changed without a push while the player is away. The client can learn of it only from
        // what it fetches later, here around the reconnection on somebody else's island.
        ActOnServer(static player =>
            Trains.Of(player).Orders[1].ItemList[0].InstalledNum = Trains.Of(player).Orders[1].ItemList[0].Quantity
        );
        Reconnect(proxy);
        Hand.WaitFor("the connection", static () => GameEntry.WebSocket.IsConnected);
        WaitForAnswers();
        Hand.Press(Key.Escape);
        WaitHome();
        // On the server the orders are found by order id, on the client by position, so order 1
        // there is index 0 here.
        Hand.WaitFor("the load", static () => BuildingMgr.Instance.TrainInfo!.Orders[0].OrderItemInfos[0].Filled);
        Assert.Empty(Errors);
    }

    [Fact]
    public void Two_players_see_each_other_on_one_island()
    {
        EnterIslandAfter(static player => player.Data.Level = 14);
        using var other = new TestPlayer(Game.ServerUrl, "somebody else");
        int self = UserDataManager.Instance.GetUserId();
        WaitForTask(other.Login());
        WaitForTask(other.Connect());
        WaitForTask(other.Ask<S_FRIEND_MAP>(new C_FRIEND_MAP { FriendUserId = self, MapId = 1 }));
        WaitForTask(
            other.Ask<S_FRIEND_PROTAGONIST_VISIT>(
                new C_FRIEND_PROTAGONIST_VISIT
                {
                    FriendUserId = self,
                    MapId = 1,
                    Coord = new ACTION_CHANGE_INFO { X = -60 },
                }
            )
        );
        Hand.WaitFor("the visitor", () => RoleMgr.Instance.Visitor(other.UserId) != null);
        float before = RoleMgr.Instance.Visitor(other.UserId)!.Node.Position.X;
        WaitForTask(
            other.Ask<S_FRIEND_PROTAGONIST_ACTION_CHANGE>(
                new C_FRIEND_PROTAGONIST_ACTION_CHANGE
                {
                    BeforeCoord = new ACTION_CHANGE_INFO { X = -60 },
                    AfterCoord = new ACTION_CHANGE_INFO { X = -70 },
                    MoveType = 2,
                }
            )
        );
        // The walk goes from -60 to -70, and more than 5 of these 10 are enough, so the check does
        // not depend on the moment of arrival.
        Hand.WaitFor("a few steps", () => RoleMgr.Instance.Visitor(other.UserId)!.Node.Position.X < before - 5);

        // Whoever was cut off is still where he stood.
        RoleMgr.Instance.PlayerRoleInit();
        Hand.WaitFor("the own figure", static () => RoleMgr.Instance.PlayerRole is { Available: true, IsUserSelf: true });
        var role = RoleMgr.Instance.PlayerRole!;
        // Moved by 9 to a place that the visitor has not been told of yet.
        role.ToAppearIdle(role.Node.LocalPosition + new System.Numerics.Vector3(9, 0, 0), -1);
        Hand.Wait(3);
        // Past what was told before.
        WaitForTask(other.Ask<S_FRIEND_LIST>(new C_FRIEND_LIST()));
        // The client connects anew here, and has to tell the visitor again where its figure
        // stands.
        using var proxy = ConnectThroughProxy();
        WaitForTask(SeeAgain());
        other.Dispose();
        Hand.WaitFor("the end of the visit", () => RoleMgr.Instance.Visitor(other.UserId) == null);
        Assert.Empty(Errors);

        // The push has to carry the player's id and the X of the figure after it was moved.
        async Task SeeAgain()
        {
            var push = await other.WaitForPush<S_FRIEND_PROTAGONIST_VISIT_PUSH>();
            Assert.Equal((self, role.Node.LocalPosition.X), (push.FriendUserId, push.Coord.X));
        }
    }

    [Fact]
    public void Whoever_comes_to_Cloudrow_stands_on_land()
    {
        EnterIslandAfter(static player => LateGame.PrepareStreet(player, 1));
        Hand.GoTo(Map.Cloudrow);
        using var other = new TestPlayer(Game.ServerUrl, "somebody else");
        WaitForTask(other.Login());
        WaitForTask(other.Connect());
        WaitForTask(LookAround());
        ActOnServer(static player => Avatars.Invite(player, player.People[c_Neighbour]));
        Hand.WaitFor("the neighbour", static () => RoleMgr.Instance.Visitor(c_Neighbour) != null);
        Assert.True(IsLand(RoleMgr.Instance.Visitor(c_Neighbour)!.Node.LocalPosition.ToVector2()));

        // The request gives no Coord, unlike the one in the test above, and the place in the push
        // has to have land under it all the same.
        async Task LookAround()
        {
            await other.Ask<S_FRIEND_PROTAGONIST_VISIT>(
                new C_FRIEND_PROTAGONIST_VISIT { FriendUserId = UserDataManager.Instance.GetUserId(), MapId = Map.Cloudrow }
            );
            var push = await other.WaitForPush<S_FRIEND_PROTAGONIST_VISIT_PUSH>();
            Assert.True(IsLand(new System.Numerics.Vector2(push.Coord.X, push.Coord.Y)));
        }

        // A place is land if the loaded map has a tile at its coordinates, so this is only
        // meaningful while the client itself is on Cloudrow.
        static bool IsLand(System.Numerics.Vector2 place) =>
            GameUtility.GetCoordByTilePos(place) is var (x, y) && TileMgr.Instance.GetTile(x, y) != null;
    }

    /// <summary>
    /// The map id alone is not enough, since the own maps have the same ids; isFriendMap tells them
    /// apart. The form for visits has to be active and the transition gone, because the tests tap
    /// buttons right afterwards.
    /// </summary>
    private void WaitThere(int map) =>
        Hand.WaitFor(
            "the other island",
            () =>
                Maps is { isFriendMap: true, MapDataLoadComplete: true }
                && Maps.MapId == map
                && GameEntry.UI.GetUIForm(UIFormId.FriendMapForm) is { ActiveSelf: true }
                && !GameEntry.UI.HasUIForm(UIFormId.ChangeTransitionForm)
        );

    /// <summary>
    /// Does not ask which of the own maps is shown. Callers that care compare MapId or the board
    /// themselves.
    /// </summary>
    private void WaitHome() =>
        Hand.WaitFor(
            "the way home",
            static () =>
                Maps is { isFriendMap: false, MapDataLoadComplete: true }
                && !Friends.isFriendVisiting
                && !GameEntry.UI.HasUIForm(UIFormId.ChangeTransitionForm)
        );
}
