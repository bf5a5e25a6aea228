/*
 * Tests the rules for friends and visits on a running game server through client messages, with a
 * new server and database for each test. InitializeAsync stops the wall clock, so a test makes
 * time pass by raising World.ClockOffset; DisposeAsync sets this shared value back. Tests get
 * players from Enter, send requests with Ask, where an Error other than 0 is a refusal, and wait
 * for pushes with Hear. Hear drops the pushes it passes over, so they have to be awaited in the
 * order of their arrival. Where a test needs a state without playing for it, it writes it in
 * People.RunTransaction.
 */
using GameExpand;
using Google.Protobuf;
using HomeBuild;
using Vantry.Config;
using Vantry.Protocol;
using Vantry.Server;

namespace Vantry.Tests.Server;

/// <summary>Players and neighbours become friends by the same rules.</summary>
public sealed class FriendsTest : IAsyncLifetime
{
    /// <summary>
    /// xUnit creates the class anew for each test, so no two tests share a folder or the database
    /// in it.
    /// </summary>
    private readonly string m_Folder = Directory.CreateTempSubdirectory("vantry-friends").FullName;
    /// <summary>
    /// Set in InitializeAsync, which xUnit awaits before the test body, so the tests use it without
    /// a null check.
    /// </summary>
    private GameServer m_Server = null!;

    /// <summary>
    /// The clock is reset and stopped before the server starts, so the server sees a standing time
    /// from its first moment on.
    /// </summary>
    public async Task InitializeAsync()
    {
        TestTime.Reset();
        WallClock.Stop();
        m_Server = await GameServer.Start(ContentFolder.Path, Path.Combine(m_Folder, "server.db"));
    }

    public async Task DisposeAsync()
    {
        WallClock.Resume();
        // The offset is static and would otherwise carry over into the next test.
        World.ClockOffset = 0;
        // The server has to end first, because its database file lies in the folder that is
        // deleted next.
        await m_Server.DisposeAsync();
        Directory.Delete(m_Folder, recursive: true);
    }

    /// <summary>
    /// Leads one pair through request, refusal, second request, acceptance, growing intimacy and
    /// parting, then checks the limits. Each step starts from the state that the one before it
    /// left.
    /// </summary>
    [Fact]
    public async Task Two_players_find_each_other_and_part_again()
    {
        using var one = await Enter("one", "Ada");
        using var two = await Enter("two", "Ben");
        // The search ignores case and accepts a part of the name: "be" finds "Ben".
        var found = (await one.Ask<S_FRIEND_SEARCH_LIST>(new C_FRIEND_SEARCH_LIST { SearchContent = "be" })).Reply!.UserList;
        Assert.Contains(
            found,
            each => each.UserId == two.UserId && each is { NickName: "Ben", IsFriend: false, IsApplyFriend: false, OfflineTime: 0 }
        );
        Assert.Equal(two.UserId, (await Apply(one, two.UserId)).Reply!.FriendUserId);
        // The push reaches the other player without a request of his own, and its count is the one
        // open application.
        Assert.Equal(1, (await Hear<S_USER_RED_POINT_UPDATE>(two)).Info.Count);
        found = (await one.Ask<S_FRIEND_SEARCH_LIST>(new C_FRIEND_SEARCH_LIST { SearchContent = "be" })).Reply!.UserList;
        Assert.Contains(found, each => each.UserId == two.UserId && each.IsApplyFriend);
        // A player without a name is found by number.
        using var nameless = await Enter("three", "");
        Assert.Equal(
            [nameless.UserId],
            (await one.Ask<S_FRIEND_SEARCH_LIST>(new C_FRIEND_SEARCH_LIST { SearchContent = $"{nameless.UserId}" })).Reply!.UserList.Select(
                static each => each.UserId
            )
        );
        // Requests to the same player again, to oneself, and to unknown numbers are refused.
        foreach (int id in (int[])[two.UserId, one.UserId, 0, -1, 5])
        {
            Assert.NotEqual(0, (await Apply(one, id)).Error);
        }

        // After a refusal the player can send another request.
        Assert.Empty(
            (await two.Ask<S_FRIEND_APPLY_AUTH>(new C_FRIEND_APPLY_AUTH { Type = 2, FriendUserId = one.UserId })).Reply!.FriendUserIds
        );
        // The refusal takes the request out of the list of the player who got it, and no
        // friendship comes of it.
        Assert.Empty((await two.Ask<S_FRIEND_APPLY_LIST>(new C_FRIEND_APPLY_LIST())).Reply!.UserList);
        Assert.Empty(await FriendsOf(one));
        Assert.Equal(0, (await Apply(one, two.UserId)).Error);
        var waiting = Assert.Single((await two.Ask<S_FRIEND_APPLY_LIST>(new C_FRIEND_APPLY_LIST())).Reply!.UserList);
        Assert.Equal((one.UserId, "Ada", true), (waiting.UserId, waiting.NickName, waiting.FriendApplyTime > 0));
        // Type 2 above named one player to refuse. Type 3 names nobody and accepts what is
        // waiting; the reply lists the new friends.
        Assert.Equal([one.UserId], (await two.Ask<S_FRIEND_APPLY_AUTH>(new C_FRIEND_APPLY_AUTH { Type = 3 })).Reply!.FriendUserIds);
        // The one who asked hears of the acceptance by a push with the profile of the one who
        // accepted. A new friendship starts at intimacy level 1.
        var push = await Hear<S_FRIEND_APPLY_AGREE_PUSH>(one);
        Assert.True(push.UserProfileInfo is { NickName: "Ben", IsFriend: true, IntimacyLevel: 1 });
        Assert.Equal([two.UserId], await FriendsOf(one));
        Assert.Equal([one.UserId], await FriendsOf(two));
        await m_Server.People.RunTransaction(
            one.UserId,
            player =>
            {
                // player.People reaches the other player's data within the same transaction. The
                // 40 points are enough for level 2, and that sets off the push awaited below.
                Friends.BringCloser(player, player.People[two.UserId], 40);
                return true;
            }
        );
        // The pattern "is var" matches whatever comes and just gives the awaited push a name
        // inside the expression, so the default branch isn't reached.
        Assert.Equal(
            (one.UserId, "Ada", 2),
            await Hear<S_FRIEND_INTIMACY_LEVEL_UP_PUSH>(two) is var closer
                ? (closer.TriggerUserId, closer.FriendNickName, closer.IntimacyLevel)
                : default
        );
        Assert.Equal(0, (await one.Ask<S_FRIEND_DELETE>(new C_FRIEND_DELETE { FriendUserId = two.UserId })).Error);
        Assert.Equal(one.UserId, (await Hear<S_FRIEND_DEL_PUSH>(two)).FriendUserId);
        Assert.Empty(await FriendsOf(two));
        // The first deletion ended the friendship on both sides, so the second has nothing to
        // delete and is refused.
        Assert.NotEqual(0, (await one.Ask<S_FRIEND_DELETE>(new C_FRIEND_DELETE { FriendUserId = two.UserId })).Error);
        var card = (await two.Ask<S_USER_DETAIL_INFO>(new C_USER_DETAIL_INFO { TargetUserId = one.UserId })).Reply!.Info;
        // Parting ends the friendship but keeps the intimacy: the 40 points and level 2 are still
        // on the card.
        Assert.Equal((false, 40, 2), (card.IsFriend, card.Intimacy, card.IntimacyLevel));

        // The number of requests that wait for an answer is limited.
        await m_Server.People.RunTransaction(
            one.UserId,
            static player =>
            {
                // Ties is emptied first so that the count is exact. An entry with AskedAt is an
                // open request, one with Since is a friendship. There must be at least
                // FriendApplyLimit neighbours, because Take simply stops at the end of a shorter
                // list.
                player.Get<FriendsData>().Ties.Clear();
                foreach (int id in Neighbours.Ids.Take(World.Tables.DTGlobalConstant.Data.FriendApplyLimit))
                {
                    player.Get<FriendsData>().Ties[id] = new TieData { AskedAt = World.Now };
                }

                return true;
            }
        );
        Assert.NotEqual(0, (await Apply(two, one.UserId)).Error);
        // The number of friends is limited.
        int most = World.Tables.DTGlobalConstant.Data.FriendMax;
        // The full list comes first, because its refusals leave the two strangers. In the second
        // round one place is free and the same steps succeed.
        foreach (int friends in (int[])[most, most - 1])
        {
            await m_Server.People.RunTransaction(
                one.UserId,
                player =>
                {
                    player.Get<FriendsData>().Ties.Clear();
                    // The ids from 1 up needn't belong to players; it's the number of entries with
                    // Since that reaches the limit.
                    for (int id = 1; id <= friends; id++)
                    {
                        player.Get<FriendsData>().Ties[id] = new TieData { Since = World.Now };
                    }

                    return true;
                }
            );
            int answer = friends < most ? 0 : Refusal.Busy;
            Assert.Equal(answer, (await Apply(two, one.UserId)).Error);
            // Accepting all requests at once has the same limit.
            await m_Server.People.RunTransaction(one.UserId, player => Friends.TieOf(player, two.UserId).AskedAt = World.Now);
            Assert.Equal(answer, (await one.Ask<S_FRIEND_APPLY_AUTH>(new C_FRIEND_APPLY_AUTH { Type = 3 })).Error);
        }
    }

    /// <summary>
    /// Compares two ways to one number: Street.ComfortOf, run for the owner, and the card that
    /// PublicProfile.Fill makes of the owner in another player's transaction.
    /// </summary>
    [Fact]
    public async Task A_friends_card_tells_the_comfort_that_the_friend_reads_at_home()
    {
        using var one = await Enter("one", "Ada");
        using var two = await Enter("two", "Ben");
        int comfort = await m_Server.People.RunTransaction(
            two.UserId,
            player =>
            {
                LateGame.PrepareStreet(player, 2);
                return Street.ComfortOf(player);
            }
        );
        // Without this check, the comparison below would also hold if both numbers were 0.
        Assert.True(comfort > 0);
        Assert.Equal(
            comfort,
            await m_Server.People.RunTransaction(
                one.UserId,
                player => PublicProfile.Fill(new CommonMap.USER_DETAIL_INFO(), player.People[two.UserId], player).Comfort
            )
        );
    }

    /// <summary>
    /// Three neighbours show three manners: 900001 accepts a request, 900004 sends one of its own,
    /// and 900009 gives no answer. The offsets are seconds and mostly grow, so later checks rest on
    /// what happened earlier.
    /// </summary>
    [Fact]
    public async Task Neighbours_ask_and_answer_each_in_their_way()
    {
        using var one = await Enter("one", "Ada");
        // A search without any text brings suggestions instead of matches.
        var suggested = (await one.Ask<S_FRIEND_SEARCH_LIST>(new C_FRIEND_SEARCH_LIST())).Reply!.UserList;
        Assert.All(
            suggested,
            static each =>
                Assert.True(FriendRules.IsNeighbour(each.UserId) && each is { Level: > 7, HeadId: > 0, PowerAll: > 0, NickName: not "" })
        );
        // Counting distinct ids keeps repeated entries from making up the ten.
        Assert.Equal(10, suggested.DistinctBy(static each => each.UserId).Count());
        int accepts = 900001;
        int applies = 900004;
        int silent = 900009;
        Assert.Equal(0, (await Apply(one, accepts)).Error + (await Apply(one, silent)).Error);
        // Even the neighbour who accepts doesn't do so at once. At 25 seconds the friendship is
        // there, and 900009 is still missing from the list.
        Assert.Empty(await FriendsOf(one));
        World.ClockOffset = 25;
        Assert.Equal([accepts], await FriendsOf(one));
        World.ClockOffset = 400;
        // The answer isn't used. The request gives the server a turn after the clock has moved,
        // before the applications are read.
        await FriendsOf(one);
        var waiting = (await one.Ask<S_FRIEND_APPLY_LIST>(new C_FRIEND_APPLY_LIST())).Reply!.UserList;
        Assert.Equal([applies, 900005], waiting.Select(static each => each.UserId).Order());
        // Blocking hides the application of 900005 without deleting it: once unblocked, it is
        // found waiting again further down.
        await one.Ask<S_BLOCK>(new C_BLOCK { Type = ChatRules.Block, FriendUserId = 900005 });
        Assert.Equal(applies, Assert.Single(await Waiting()));
        await one.Ask<S_BLOCK>(new C_BLOCK { Type = ChatRules.Unblock, FriendUserId = 900005 });
        // If the other one has already sent a request, the two become friends at once.
        Assert.Equal(0, (await Apply(one, applies)).Error);
        Assert.Equal([accepts, applies], (await FriendsOf(one)).Order());
        // Only people who aren't friends are suggested. Those who have got a request come last.
        int[] strangers = [silent, 900010, 900011];
        // Sum serves as a loop here: the assignment has the value 1, and adding up the ones visits
        // every id. This makes friends of all neighbours but the three strangers. AskedAt stays as
        // it was, so 900005 still counts as waiting afterwards.
        await m_Server.People.RunTransaction(
            one.UserId,
            player => Neighbours.Ids.Where(id => Array.IndexOf(strangers, id) < 0).Sum(id => Friends.TieOf(player, id).Since = 1)
        );
        suggested = (await one.Ask<S_FRIEND_SEARCH_LIST>(new C_FRIEND_SEARCH_LIST())).Reply!.UserList;
        Assert.Equal(strangers, suggested.Select(static each => each.UserId).Order());
        // 900009 got a request at the start of the test; the other two strangers didn't.
        Assert.Equal(silent, suggested[^1].UserId);
        // A request that isn't answered expires.
        Assert.Equal(900005, Assert.Single(await Waiting()));
        // The application came at an offset of 400 or earlier, so after this step it is at least
        // ApplicationSeconds old.
        World.ClockOffset += FriendRules.ApplicationSeconds;
        Assert.Empty(await Waiting());
        // Their titles last longer than those of players.
        World.ClockOffset += 60 * World.Day;
        Assert.All(
            (await one.Ask<S_FRIEND_SEARCH_LIST>(new C_FRIEND_SEARCH_LIST { SearchContent = "a" })).Reply!.UserList,
            static each => Assert.Equal(Neighbours.RowOf(each.UserId).Epithet, each.EpithetId)
        );

        // Asks the server anew at each call, so the result shows the effect of blocking and of the
        // clock.
        async Task<int[]> Waiting() =>
            [.. (await one.Ask<S_FRIEND_APPLY_LIST>(new C_FRIEND_APPLY_LIST())).Reply!.UserList.Select(static each => each.UserId)];
    }

    /// <summary>
    /// Follows the figures on Ada's island: Ben comes, Ada walks, Cid comes, and both guests leave.
    /// The order of the Hear calls matters, since an earlier unread push of the same type would be
    /// taken for the expected one.
    /// </summary>
    [Fact]
    public async Task Two_players_see_each_other_walk_on_the_same_island()
    {
        using var one = await Enter("one", "Ada");
        using var two = await Enter("two", "Ben");
        // Y stays 1, so X alone tells the places apart: the host starts at 1 and walks to 7, the
        // guests arrive at 2 and 3.
        static ACTION_CHANGE_INFO At(float x) => new() { X = x, Y = 1 };
        await one.Ask<S_FRIEND_PROTAGONIST_ONLINE>(new C_FRIEND_PROTAGONIST_ONLINE { MapId = 1, Coord = At(1) });
        var map = (await two.Ask<S_FRIEND_MAP>(new C_FRIEND_MAP { FriendUserId = one.UserId, MapId = 2 })).Reply!;
        // Before the player has a street, the island is shown.
        Assert.True(
            map
                is {
                    MapId: 2,
                    HomeMapUnlockStatus: 1,
                    UserProfileInfo.NickName: "Ada",
                    FriendFestiveInfo.FlowerOwnerUserId: > 0,
                    FriendFlotageCount: 0
                }
                && map.HomeItems.Count > 0
        );
        map = (await two.Ask<S_FRIEND_MAP>(new C_FRIEND_MAP { FriendUserId = one.UserId, MapId = 3 })).Reply!;
        // Map 3 is answered with map 1, so the MapId of the reply, and not that of the request,
        // tells what was sent.
        Assert.True(map is { MapId: 1 } && map.Items.Count > 0 && map.Map.Count > 0);
        await two.Ask<S_FRIEND_PROTAGONIST_VISIT>(
            new C_FRIEND_PROTAGONIST_VISIT
            {
                MapId = 1,
                FriendUserId = one.UserId,
                Coord = At(2),
            }
        );
        // Both sides get the same type of push: the host learns of the guest at X = 2, the guest
        // of the host who already stands at X = 1.
        Assert.Equal(
            (two.UserId, one.UserId, 2),
            await Hear<S_FRIEND_PROTAGONIST_VISIT_PUSH>(one) is var came
                ? (came.FriendUserId, came.DestinationUserId, came.Coord.X)
                : default
        );
        Assert.Equal(
            (one.UserId, 1),
            await Hear<S_FRIEND_PROTAGONIST_VISIT_PUSH>(two) is var there ? (there.FriendUserId, there.Coord.X) : default
        );
        // Unknown fields of a request aren't passed on to others.
        var padded = ACTION_CHANGE_INFO.Parser.ParseFrom([.. At(7).ToByteArray(), 0x9A, 0x06, 3, 1, 2, 3]);
        await one.Ask<S_FRIEND_PROTAGONIST_ACTION_CHANGE>(
            new C_FRIEND_PROTAGONIST_ACTION_CHANGE
            {
                BeforeCoord = At(1),
                AfterCoord = padded,
                MoveType = 1,
            }
        );
        // Generated messages include unknown fields in their comparison, so a push that still
        // carried the extra bytes wouldn't equal At(7).
        Assert.Equal(
            (one.UserId, At(7)),
            await Hear<S_FRIEND_PROTAGONIST_ACTION_CHANGE_PUSH>(two) is { ActionChangeData: var move }
                ? (move.UserId, move.AfterCoord)
                : default
        );
        // BeforeCoord is valid in both requests, so it's the goal that brings the error: one is no
        // number, the other the largest float.
        foreach (float nowhere in (float[])[float.NaN, float.MaxValue])
        {
            Assert.NotEqual(
                0,
                (
                    await one.Ask<S_FRIEND_PROTAGONIST_ACTION_CHANGE>(
                        new C_FRIEND_PROTAGONIST_ACTION_CHANGE { BeforeCoord = At(1), AfterCoord = At(nowhere) }
                    )
                ).Error
            );
        }

        // A player who comes now sees the figure on its way, and not at its goal.
        World.ClockOffset += 2;
        using var three = await Enter("three", "Cid");
        await three.Ask<S_FRIEND_PROTAGONIST_VISIT>(
            new C_FRIEND_PROTAGONIST_VISIT
            {
                MapId = 1,
                FriendUserId = one.UserId,
                Coord = At(3),
            }
        );
        float now = (await Hear<S_FRIEND_PROTAGONIST_VISIT_PUSH>(three)).Coord.X;
        // The figure set out from 1 to 7 two seconds ago. The bounds 2 and 6 belong to the range,
        // but both the start and the goal lie outside it.
        Assert.InRange(now, 2, 6);
        // The newcomer gets the rest of the walk: it begins at the place just reported and keeps
        // the old goal.
        Assert.Equal(
            (now, 7),
            await Hear<S_FRIEND_PROTAGONIST_ACTION_CHANGE_PUSH>(three) is { ActionChangeData: var rest }
                ? (rest.BeforeCoord.X, rest.AfterCoord.X)
                : default
        );
        // Cid's leave push is read before Ben goes, or else the next Hear would return it instead
        // of Ben's. The using statement disposes of this player a second time at the end, so
        // Dispose has to bear that.
        three.Dispose();
        await Hear<S_FRIEND_PROTAGONIST_LEAVE_PUSH>(one);
        // A lost connection counts as leaving.
        two.Dispose();
        Assert.Equal(two.UserId, (await Hear<S_FRIEND_PROTAGONIST_LEAVE_PUSH>(one)).FriendUserId);
        // Cid isn't listed though his figure was there. Unlike Ben, he didn't ask for the map of
        // the island.
        var visitor = Assert.Single((await one.Ask<S_FRIEND_VISITORS_INFO>(new C_FRIEND_VISITORS_INFO())).Reply!.FriendVisitorsList);
        Assert.Equal((two.UserId, "Ben"), (visitor.FriendUserId, visitor.NickName));
        // The list of visitors has a limit.
        Assert.Equal(
            (50, two.UserId),
            await m_Server.People.RunTransaction(
                one.UserId,
                player =>
                {
                    // Sixty entries are added behind Ben's own, which makes 61. Recording his
                    // visit again cuts the list to 50 and puts him at the front.
                    var visitors = player.Get<VisitsData>().Visitors;
                    visitors.Add(Enumerable.Range(1, 60).Select(static id => new VisitorData { UserId = id }));
                    Visits.RecordVisit(player, player.People[two.UserId]);
                    return (visitors.Count, visitors[0].UserId);
                }
            )
        );
    }

    [Fact]
    public async Task Friends_among_the_neighbours_come_by_and_go_again()
    {
        using var one = await Enter("one", "Ada");
        await Apply(one, 900001);
        World.ClockOffset = 25;
        await one.Ask<S_FRIEND_PROTAGONIST_ONLINE>(new C_FRIEND_PROTAGONIST_ONLINE { MapId = 1 });
        FRIEND_VISITORS_LIST? visitor = null;
        // The time of a visit isn't fixed, so the clock goes on in steps of ten minutes until a
        // figure has come.
        for (int i = 0; i < 1000 && visitor == null; i++)
        {
            World.ClockOffset += 600;
            // Neighbours who only water the tree don't appear as figures.
            visitor = (await one.Ask<S_FRIEND_VISITORS_INFO>(new C_FRIEND_VISITORS_INFO())).Reply!.FriendVisitorsList.FirstOrDefault(
                static each => each.VisitorsData.Count == 0
            );
        }

        // A thousand steps are almost seven days. If no figure came in that time, visitor is null
        // and the test fails here.
        Assert.Equal((900001, "Peachy"), (visitor!.FriendUserId, visitor.NickName));
        Assert.Equal(
            (900001, one.UserId),
            await Hear<S_FRIEND_PROTAGONIST_VISIT_PUSH>(one) is var came ? (came.FriendUserId, came.DestinationUserId) : default
        );
        World.ClockOffset += 30;
        // Neither this answer nor the next one is used. The requests let the server notice that
        // the clock has moved: after 30 seconds the figure walks, after 300 more it leaves.
        await FriendsOf(one);
        Assert.Equal(900001, (await Hear<S_FRIEND_PROTAGONIST_ACTION_CHANGE_PUSH>(one)).ActionChangeData.UserId);
        World.ClockOffset += 300;
        await FriendsOf(one);
        Assert.Equal(900001, (await Hear<S_FRIEND_PROTAGONIST_LEAVE_PUSH>(one)).FriendUserId);
    }

    [Fact]
    public async Task A_visit_counts_once_however_often_the_visitor_goes_up_to_the_street()
    {
        const int doorsteps = 503;
        using var one = await Enter("one", "Ada");
        // Reads the progress of the achievement from the server. Single fails if the achievement
        // is missing or listed twice.
        async Task<int> Visits() =>
            (await one.Ask<S_ACHIEVEMENT_INFO>(new C_ACHIEVEMENT_INFO()))
                .Reply!.AchievementList.Single(static each => each.AchievementId == doorsteps)
                .Completed;
        foreach (int map in (int[])[1, 2, 1])
        {
            // Visits at the same moment count as one, so the clock moves on before each request.
            // The count of 1 then comes from staying with the same host.
            World.ClockOffset += 5;
            await one.Ask<S_FRIEND_MAP>(new C_FRIEND_MAP { FriendUserId = 900001, MapId = map });
        }

        Assert.Equal(1, await Visits());
        // Going back to her own island ends the visit, so the next one to 900001 counts again.
        await one.Ask<S_FRIEND_PROTAGONIST_ONLINE>(new C_FRIEND_PROTAGONIST_ONLINE { MapId = 1 });
        World.ClockOffset += 5;
        // Two visits at the same moment count as one.
        await one.Ask<S_FRIEND_MAP>(new C_FRIEND_MAP { FriendUserId = 900001, MapId = 1 });
        await one.Ask<S_FRIEND_MAP>(new C_FRIEND_MAP { FriendUserId = 900002, MapId = 1 });
        // One visit from before plus one for the two at the same moment; if both counted, it would
        // be 3.
        Assert.Equal(2, await Visits());
    }

    /// <summary>
    /// Sends the same loading request three times: as a stranger it is refused, as a friend it
    /// succeeds, and after that the carriage is already loaded.
    /// </summary>
    [Fact]
    public async Task A_friend_loads_the_carriage_that_was_asked_for()
    {
        using var one = await Enter("one", "Ada");
        using var two = await Enter("two", "Ben");
        var asked = await m_Server.People.RunTransaction(
            one.UserId,
            player =>
            {
                Feature.RunDueEvents(player);
                Street.OpenArea(player.Street, 102);
                // The train belongs to this house, so it is put on the land and treated as
                // repaired before the orders are read.
                var house = House.Find(player, HouseId.Halt)!.Value;
                house.Item.Location = ItemLocation.OnLand;
                Facility.Of(house)!.OnRepaired(house, new CommonMap.RESOURCE());
                var order = Trains.Of(player).Orders[1];
                // Marks the first item of the order as the one that friends may load. The other
                // player then gets exactly the quantity it needs.
                order.AllFriendCanLadingStatusProdId = order.ItemList[0].ProdId;
                player.People[two.UserId].Give(order.ItemList[0].ItemId, order.ItemList[0].Quantity, new CommonMap.RESOURCE());
                // The clone is cut off from the server's data, so loading the carriage later can't
                // change the numbers that the test compares with.
                return order.ItemList[0].Clone();
            }
        );
        var train = (await two.Ask<S_FRIEND_MAP>(new C_FRIEND_MAP { FriendUserId = one.UserId, MapId = 2 })).Reply!.BuildInfo.TrainInfo;
        var load = new C_HOME_TRAIN_ORDER_LADING
        {
            FriendUserId = one.UserId,
            BuildItemId = train.BuildItemId,
            OrderId = 1,
            ProdId = asked.ProdId,
        };
        Assert.NotEqual(0, (await two.Ask<S_HOME_TRAIN_ORDER_LADING>(load)).Error);
        // This map was fetched while the two were strangers, and it shows 0 although the mark is
        // set in the host's data.
        Assert.Equal(0, train.TradeOrderInfo[0].AllFriendCanLadingStatusProdId);
        await m_Server.People.RunTransaction(
            one.UserId,
            player =>
            {
                // A friendship is kept on both sides, so Since is set in the ties of both players.
                Friends.TieOf(player, two.UserId).Since = Friends.TieOf(player.People[two.UserId], one.UserId).Since = 1;
                return true;
            }
        );
        var loaded = (await two.Ask<S_HOME_TRAIN_ORDER_LADING>(load)).Reply!;
        Assert.True(
            loaded.InstalledNum == asked.Quantity && loaded.BuildItemId == train.BuildItemId && loaded.Resource.CalculateSize() > 0
        );
        // The push has the same message type as the reply but a number of its own, so Hear gets
        // the number instead of deriving it from the type.
        var heard = await Hear<S_HOME_TRAIN_ORDER_LADING>(one, ProtoDef.HOME_TRAIN_ORDER_LADING_Push);
        // The visitor knows the building by a longer id than the host does: the host's id must be
        // the end of it, but not the whole.
        Assert.Equal(
            (asked.ProdId, true),
            (
                heard.ProdId,
                train.BuildItemId.EndsWith(heard.BuildItemId, StringComparison.Ordinal) && heard.BuildItemId != train.BuildItemId
            )
        );
        Assert.Equal(Refusal.TooLate, (await two.Ask<S_HOME_TRAIN_ORDER_LADING>(load)).Error);
    }

    [Fact]
    public async Task Neighbours_have_islands_where_something_can_be_found()
    {
        using var one = await Enter("one", "Ada");
        foreach (int id in Neighbours.Ids)
        {
            var island = (await one.Ask<S_FRIEND_MAP>(new C_FRIEND_MAP { FriendUserId = id, MapId = 1 })).Reply!;
            var street = (await one.Ask<S_FRIEND_MAP>(new C_FRIEND_MAP { FriendUserId = id, MapId = 2 })).Reply!;
            Assert.True(
                island.Items.Count(static item => item.Location == 1) > 10 && island.Elfs.Count > 0,
                $"{id}: {island.Items.Count} things, {island.Elfs.Count} elves"
            );
            // MapId 1 means that the island was sent in place of a street, so things on a street
            // are expected just for the others.
            Assert.True(street.MapId == 1 || street.HomeItems.Count > 4, $"{id}: {street.HomeItems.Count} things on the street");
        }

        int host = 900001;
        int before = 0;
        // Drifting things are given out for the host being visited; asking for those of host + 1
        // is refused further down.
        await one.Ask<S_FRIEND_MAP>(new C_FRIEND_MAP { FriendUserId = host, MapId = 1 });
        // Some weather brings no drifting things.
        for (int hours = 0; before == 0; hours += 6)
        {
            World.ClockOffset = hours * World.Hour;
            before = (await one.Ask<S_GET_FRIEND_FLOTAGE>(new C_GET_FRIEND_FLOTAGE { FriendUserId = host })).Reply!.Flotages.Count;
        }

        Assert.Equal(World.Tables.DTGlobalConstant.Data.FriendsFlotageCount, before);
        await m_Server.People.RunTransaction(
            one.UserId,
            static player => player.Get<ChapterTasksData>().Island = new TaskData { TaskId = 250024 }
        );
        // Takes the things one by one. OperationCode comes back unchanged, and a second attempt at
        // the same thing is refused.
        foreach (var each in (await one.Ask<S_GET_FRIEND_FLOTAGE>(new C_GET_FRIEND_FLOTAGE { FriendUserId = host })).Reply!.Flotages)
        {
            var take = new C_CLICK_FRIEND_FLOTAGE
            {
                FriendUserId = host,
                FlotageID = each.FlotageID,
                OperationCode = 7,
            };
            var found = (await one.Ask<S_CLICK_FRIEND_FLOTAGE>(take)).Reply!;
            // FriendFlotageCount tells how many have been taken, and before counts down what is
            // left: 1 + 2, 2 + 1, 3 + 0.
            Assert.True(found is { OperationCode: 7, Resource.WaitPlaceItems.Count: 1 } && found.FriendFlotageCount + --before == 3);
            Assert.NotEqual(0, (await one.Ask<S_CLICK_FRIEND_FLOTAGE>(take)).Error);
        }

        Assert.Equal(3, await m_Server.People.RunTransaction(one.UserId, static player => player.Get<ChapterTasksData>().Island.Count));
        // The host learns of it, and nobody was at the visitor's home.
        int[] deeds = await m_Server.People.RunTransaction(
            one.UserId,
            player => player.People[host].Get<VisitsData>().Visitors.Single(each => each.UserId == one.UserId).Deeds.ToArray()
        );
        // Three things were taken, but the deed is noted once.
        Assert.Equal([Visits.Took], deeds);
        Assert.Empty((await one.Ask<S_FRIEND_VISITORS_INFO>(new C_FRIEND_VISITORS_INFO())).Reply!.FriendVisitorsList);
        World.ClockOffset += 200;
        Assert.Empty((await one.Ask<S_GET_FRIEND_FLOTAGE>(new C_GET_FRIEND_FLOTAGE { FriendUserId = host })).Reply!.Flotages);
        Assert.NotEqual(0, (await one.Ask<S_GET_FRIEND_FLOTAGE>(new C_GET_FRIEND_FLOTAGE { FriendUserId = host + 1 })).Error);

        // The daily limit holds for all hosts together. A right raises it, and it is reset on the next day.
        const int fiveMore = 170007;
        int most = World.Tables.DTGlobalConstant.Data.TotalFlotageCount;
        // Picks a neighbour whose weather brings drifting things, so that the numbers below depend
        // on the daily limit and not on the weather.
        int breezy = Neighbours.Ids.First(static id =>
            World.Tables.DTWeather.GetOrDefault(Neighbours.RowOf(id).Weather)?.Flotage.Count > 0
        );
        async Task<int> Drifting()
        {
            await one.Ask<S_FRIEND_MAP>(new C_FRIEND_MAP { FriendUserId = breezy, MapId = 1 });
            return (await one.Ask<S_GET_FRIEND_FLOTAGE>(new C_GET_FRIEND_FLOTAGE { FriendUserId = breezy })).Reply!.Flotages.Count;
        }

        // With the limit used up, the right makes room again, but one host still gives no more
        // than 3. One below the limit leaves 1, and at the limit nothing is left. That round comes
        // last because the check for the next day needs a used-up limit.
        foreach (var (taken, rights, left) in ((int, int[], int)[])[(most, [fiveMore], 3), (most - 1, [], 1), (most, [], 0)])
        {
            await m_Server.People.RunTransaction(
                one.UserId,
                player =>
                {
                    player.Get<RightsData>().Held.Clear();
                    Rights.Grant(player, rights);
                    player.Get<VisitsData>().Finds.Clear();
                    // Finds[1] holds the number taken so far today. Host goes back to 0, so no
                    // visit from an earlier round is still running.
                    return (player.Get<VisitsData>().Finds[1], player.Get<VisitsData>().Host) = (taken, 0);
                }
            );
            Assert.Equal(left, await Drifting());
        }

        World.ClockOffset += World.Day;
        Assert.Equal(3, await Drifting());
    }

    /// <summary>
    /// The id is sent as text, which also lets the tests send numbers such as 0 and -1.
    /// </summary>
    private static Task<(S_FRIEND_APPLY? Reply, int Error)> Apply(TestPlayer player, int id) =>
        player.Ask<S_FRIEND_APPLY>(new C_FRIEND_APPLY { FriendUserId = $"{id}" });

    private static async Task<int[]> FriendsOf(TestPlayer player) =>
        [.. (await player.Ask<S_FRIEND_LIST>(new C_FRIEND_LIST())).Reply!.UserList.Select(static friend => friend.UserId)];

    /// <summary>
    /// Waits for the next push of type T, or with the given number if id is above 0, and drops the
    /// others on the way. A push starts with its number in four bytes, high byte first, and the
    /// message follows. If Receive returns null, reading the number throws, so the loop doesn't go
    /// on without a connection.
    /// </summary>
    private static async Task<T> Hear<T>(TestPlayer player, int id = 0)
        where T : class, IMessage<T>, new()
    {
        while (true)
        {
            byte[] push = (await player.Receive())!;
            if (System.Buffers.Binary.BinaryPrimitives.ReadInt32BigEndian(push) == (id > 0 ? id : MessageTypes.IdOf<T>()))
            {
                var message = new T();
                message.MergeFrom(push.AsSpan(4).ToArray());
                return message;
            }
        }
    }

    /// <summary>
    /// Logs a player in and connects; the caller disposes of it. Name and level are written in
    /// between, because the transaction needs the UserId from the login and the connection should
    /// begin with them in place.
    /// </summary>
    private async Task<TestPlayer> Enter(string channel, string name)
    {
        var player = new TestPlayer(m_Server.Url, channel);
        Assert.Equal(200, await player.Login());
        await m_Server.People.RunTransaction(player.UserId, each => (each.Data.NickName, each.Data.Level) = (name, 99));
        await player.Connect();
        return player;
    }
}
