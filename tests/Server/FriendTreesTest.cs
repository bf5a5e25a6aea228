/*
 * Plays friends and neighbours through connected test players: watering trees, writing notes,
 * giving gifts and growing closer. Ask returns a reply and an error number, where 0 means success,
 * while Act works on the player's data on the server and is used to prepare or inspect state.
 * Enter, Befriend and Have set up players, friendships and goods without playing for them. Days
 * pass by moving World.ClockOffset, so the order of clock changes and requests decides which daily
 * limits apply.
 */
using GameExpand;
using Vantry.Config;
using Vantry.Server;

namespace Vantry.Tests.Server;

/// <summary>Friendship trees, and the closeness of friends.</summary>
public sealed class FriendTreesTest(Xunit.Abstractions.ITestOutputHelper output) : TownTest
{
    [Fact]
    public async Task Two_players_water_write_and_give()
    {
        var one = await Enter("one", "Ada");
        var two = await Enter("two", "Ben");
        int friend = two.UserId;
        // Without an id, the player waters the own tree.
        Task<(S_FRIEND_FESTIVE_WATERING? Reply, int Error)> Water(int id = 0) =>
            one.Ask<S_FRIEND_FESTIVE_WATERING>(new C_FRIEND_FESTIVE_WATERING { FriendUserId = id });
        Task<(S_FRIEND_FESTIVE_MESSAGE? Reply, int Error)> Write(string text, int tag = 2) =>
            one.Ask<S_FRIEND_FESTIVE_MESSAGE>(
                new C_FRIEND_FESTIVE_MESSAGE
                {
                    FriendUserId = friend,
                    Content = text,
                    ExpressionId = tag,
                }
            );
        Assert.True((await Water()).Reply is { WateringQuantity: 1, WateringTodayStatus: 1 });
        Assert.NotEqual(0, (await Water()).Error);
        // Players who aren't friends can water the tree, but can't write notes or give gifts.
        Assert.Equal(0, (await Water(friend)).Error);
        // Two waterings have succeeded, but the coins are those of one: watering the own tree pays
        // nothing.
        Assert.Equal(World.Tables.DTGlobalConstant.Data.WaterGetCoin, await CoinsOf(one));
        Assert.Equal(1, (await two.WaitForPush<S_FRIEND_FESTIVE_INFO>()).FriendFestiveInfo.WateringQuantity);
        Assert.NotEqual(0, (await Write("Hello")).Error);
        await Befriend(one, friend, 400);
        // A missing reply turns into (0, 0), so a refusal fails the comparison instead of
        // throwing. This is the second watering of the friend's tree today, and a third is
        // refused.
        Assert.Equal((2, 2), (await Water(friend)).Reply is { } second ? (second.WateringQuantity, second.WateringTodayStatus) : default);
        Assert.NotEqual(0, (await Water(friend)).Error);
        // Only a number of waterings a day is rewarded, but all of them count for the trees.
        var constants = World.Tables.DTGlobalConstant.Data;
        // One paid watering is left for today. The first neighbour brings its coins and the second
        // none, so the same total is expected after both.
        await Act(one, player => player.Get<TreeData>().Paid = constants.WaterFriendsCount - 1);
        int coins = await CoinsOf(one);
        foreach (int neighbour in (int[])[900001, 900002])
        {
            Assert.Equal(0, (await Water(neighbour)).Error);
            Assert.Equal(coins + constants.WaterGetCoin, await CoinsOf(one));
        }

        Assert.Equal(0, (await Write("It has grown.")).Error);
        // The 400 come from Befriend. One watering and one note since then were added, and the
        // watering before the friendship adds nothing. It is read from the other player's side, so
        // both must see the same closeness.
        Assert.Equal(
            400 + constants.FriendsWaterLike + constants.LeaveMessageLike,
            await Act(two, player => Friends.ClosenessOf(player, one.UserId))
        );
        // In turn: an empty text, a line break, 51 characters, and two tags that aren't accepted
        // with a good text.
        foreach (var (text, tag) in ((string, int)[])[("", 1), ("a\nb", 1), (new string('a', 51), 1), ("Hello", 9), ("Hello", 0)])
        {
            Assert.NotEqual(0, (await Write(text, tag)).Error);
        }

        // More notes than the daily limit allows, added directly.
        await Act(
            two,
            player =>
            {
                var data = player.Get<TreeData>();
                // Ids go on from the last note, so they stay unique and rising. With the note
                // already written, there are 12.
                data.Notes.AddRange(
                    Enumerable
                        .Range(0, 11)
                        .Select(i => new TreeNoteData
                        {
                            Id = ++data.LastNote,
                            UserId = one.UserId,
                            Tag = 1,
                            Text = $"{i}",
                        })
                );
                return true;
            }
        );
        // This request lets the client receive the messages that were sent before.
        await two.Ask<S_FRIEND_LIST>(new C_FRIEND_LIST());
        var tree = (await two.Ask<S_FRIEND_FESTIVE_INFO>(new C_FRIEND_FESTIVE_INFO())).Reply!.FriendFestiveInfo;
        // The newest note comes first, which is the one with the text 10. Twelve notes fill two
        // pages of ten.
        Assert.Equal(
            (1, 12, 2, "10", "Ada"),
            (
                tree.Level,
                tree.MessageData.Total,
                tree.MessageData.TotalPages,
                tree.MessageData.MessageList[0].MessageContent,
                tree.MessageData.MessageList[0].NickName
            )
        );
        // The eleven added notes carry tag 1 and the written one tag 2.
        Assert.Equal([(1, 11), (2, 1)], tree.ExpressionInfo.Select(static tag => (tag.ExpressionId, tag.Count)));
        // A note is removed before the second page is read. The page must still begin with the right note.
        string first = tree.MessageData.MessageList[0].MessageIndexId;
        // Even the writer can't remove the note from a friend's tree. The owner can, as the next
        // request shows.
        Assert.NotEqual(
            0,
            (await one.Ask<S_FRIEND_FESTIVE_DELETE_MESSAGE>(new C_FRIEND_FESTIVE_DELETE_MESSAGE { MessageIndexId = first })).Error
        );
        Assert.Equal(
            0,
            (await two.Ask<S_FRIEND_FESTIVE_DELETE_MESSAGE>(new C_FRIEND_FESTIVE_DELETE_MESSAGE { MessageIndexId = first })).Error
        );
        var page = (await two.Ask<S_FRIEND_FESTIVE_MESSAGE_PAGING>(new C_FRIEND_FESTIVE_MESSAGE_PAGING { Page = 2, FriendUserId = friend }))
            .Reply!
            .MessageData;
        // The first page showed the notes 10 to 1. With note 10 gone, simply skipping ten would
        // start page two at the oldest note, and the note 0 would never be seen.
        Assert.Equal(
            (11, "0, It has grown."),
            (page.Total, string.Join(", ", page.MessageList.Select(static note => note.MessageContent)))
        );
        // Several visits by one player are gathered in one entry that lists what was done.
        var visitor = Assert.Single((await two.Ask<S_FRIEND_VISITORS_INFO>(new C_FRIEND_VISITORS_INFO())).Reply!.FriendVisitorsList);
        Assert.Equal([Visits.Watered, Visits.Wrote], visitor.VisitorsData);

        // A tree has a daily limit for all waterings together.
        foreach (int left in (int[])[0, 1])
        {
            // The tree has two waterings from the first player today. The entry for player 99
            // fills the rest up to the limit, less the number left: with 0 left the owner is
            // refused, with 1 left the watering passes.
            await Act(two, player => player.Get<TreeData>().By[99] = World.Tables.DTGlobalConstant.Data.WateredCount - 2 - left);
            Assert.Equal(left, (await two.Ask<S_FRIEND_FESTIVE_WATERING>(new C_FRIEND_FESTIVE_WATERING())).Error == 0 ? 1 : 0);
        }
    }

    [Fact]
    public async Task Gifts_bring_friends_closer_and_closeness_its_reward()
    {
        var one = await Enter("one", "Ada");
        var two = await Enter("two", "Ben");
        int friend = two.UserId;
        Task<(S_FRIEND_GIFT? Reply, int Error)> Give(int count, int thing = ThingId.SmallThanks) =>
            one.Ask<S_FRIEND_GIFT>(
                new C_FRIEND_GIFT
                {
                    FriendUserId = friend,
                    Type = GiftRules.Own,
                    ItemList =
                    {
                        new FRIEND_GIFT_ITEM { ItemConfigId = thing, Quantity = count },
                    },
                }
            );
        Task<(S_FRIEND_GIFT? Reply, int Error)> Buy(int count) =>
            one.Ask<S_FRIEND_GIFT>(
                new C_FRIEND_GIFT
                {
                    FriendUserId = friend,
                    Type = GiftRules.Bought,
                    GiftId = 1,
                    Quantity = count,
                }
            );
        // Nine are more than any attempt below asks for, so a lack of goods isn't what refuses
        // them.
        await Have(one, ThingId.SmallThanks, 9);
        Assert.NotEqual(0, (await Give(1)).Error);
        await Befriend(one, friend, 0);
        // First come bad amounts: none, a negative one, and six, which is one over the daily limit
        // of five. Then come ids that can't be given, with a good amount.
        foreach (
            var (count, thing) in ((int, int)[])
                [(0, ThingId.SmallThanks), (-1, ThingId.SmallThanks), (6, ThingId.SmallThanks), (1, 210901), (1, 260006), (1, 0)]
        )
        {
            Assert.NotEqual(0, (await Give(count, thing)).Error);
        }

        var given = (await Give(3)).Reply!;
        // Each of these gifts brings 5 points of closeness, so three bring 15, and three items
        // leave the bag.
        Assert.Equal((15, 3), (given.Intimacy, given.Resource.DeleteItemIds.Count));
        // Three more would make six today, although the bag still holds them.
        Assert.NotEqual(0, (await Give(3)).Error);
        await Have(one, (int)CurrencyType.FriendsCoin, 25);
        Assert.NotEqual(0, (await Buy(6)).Error);
        // The largest int checks that a price beyond the range of an int isn't mistaken for one
        // the player can pay.
        Assert.NotEqual(0, (await Buy(int.MaxValue)).Error);
        // Five bought gifts add 25 to the 15. The refused attempts before must not have taken any
        // coins.
        Assert.Equal(40, (await Buy(5)).Reply!.Intimacy);
        // The one who receives the gifts is told of the new level, with the giver as the one who
        // caused it.
        Assert.Equal(
            (one.UserId, 2),
            await two.WaitForPush<S_FRIEND_INTIMACY_LEVEL_UP_PUSH>() is var push ? (push.TriggerUserId, push.IntimacyLevel) : default
        );
        var card = (await one.Ask<S_USER_DETAIL_INFO>(new C_USER_DETAIL_INFO { TargetUserId = friend })).Reply!.Info;
        // The gift count is 3 although eight were given, so bought gifts aren't part of it.
        Assert.Equal((3, 40, 2), (card.GiftCount, card.Intimacy, card.IntimacyLevel));
        var log = (await two.Ask<S_FRIEND_GIFT_LOG>(new C_FRIEND_GIFT_LOG())).Reply!.List;
        // The log shows the newest gift first.
        Assert.Equal(
            [(GiftRules.Bought, 1, 5, "Ada"), (GiftRules.Own, ThingId.SmallThanks, 3, "Ada")],
            log.Select(static each => (each.GiftType, each.GiftData[0].Id, each.GiftData[0].Quantity, each.Info.NickName))
        );
        // A full log forgets the oldest gift.
        int most = World.Rows<SocialNumbers>()[0].GiftLog;
        await Act(
            two,
            player =>
            {
                var received = player.Get<GiftsData>().Received;
                // Gifts are stored with the oldest first, so received[1] is the purchase of five.
                // Copies of it fill the log to its limit, and the next gift has to push out the
                // own gift of three.
                received.AddRange(Enumerable.Range(0, most - received.Count).Select(_ => received[1].Clone()));
                return true;
            }
        );
        await Have(one, (int)CurrencyType.FriendsCoin, 10);
        Assert.Equal(0, (await Buy(2)).Error);
        log = (await two.Ask<S_FRIEND_GIFT_LOG>(new C_FRIEND_GIFT_LOG())).Reply!.List;
        // The first entry is the new purchase of two. The last is now a purchase of five, which
        // shows that the oldest entry has gone.
        Assert.Equal((most, 2, 5), (log.Count, log[0].GiftData[0].Quantity, log[^1].GiftData[0].Quantity));
        Task<(S_FRIEND_INTIMACY_LEVEL_UP_REWARD? Reply, int Error)> Claim(int level) =>
            one.Ask<S_FRIEND_INTIMACY_LEVEL_UP_REWARD>(
                new C_FRIEND_INTIMACY_LEVEL_UP_REWARD { FriendUserId = friend, IntimacyLevel = level }
            );
        // The closeness is at level 2. Level 1 has no reward, level 3 isn't reached, and level 2
        // pays once.
        Assert.NotEqual(0, (await Claim(1)).Error);
        Assert.NotEqual(0, (await Claim(3)).Error);
        Assert.True((await Claim(2)).Reply!.Resource.CalculateSize() > 0);
        Assert.NotEqual(0, (await Claim(2)).Error);
        // A new day clears the count of gifts given. At level 2 the limit is six, so seven fail
        // and six pass.
        World.ClockOffset += World.Day;
        await Have(one, ThingId.SmallThanks, 9);
        // A higher level of closeness allows one more gift.
        Assert.NotEqual(0, (await Give(7)).Error);
        Assert.Equal(0, (await Give(6)).Error);
    }

    [Fact]
    public async Task Those_who_come_from_different_days_water_a_tree_no_more_than_others()
    {
        TestPlayer[] both = [await Enter("one", "Ada"), await Enter("two", "Ben")];
        World.ClockOffset += World.Day;
        // Reading Today while the clock is ahead takes the first player into the next day. The
        // clock then goes back, so the two players disagree about the day.
        await Act(both[0], static player => player.Today);
        World.ClockOffset -= World.Day;
        int waterings = 0;
        // The players take turns at the same tree, five tries each. If a visitor from another day
        // made the tree forget its waterings, more than two would succeed.
        for (int i = 0; i < 10; i++)
        {
            waterings +=
                (await both[i % 2].Ask<S_FRIEND_FESTIVE_WATERING>(new C_FRIEND_FESTIVE_WATERING { FriendUserId = 900001 })).Error == 0
                    ? 1
                    : 0;
        }

        Assert.Equal(2, waterings);
    }

    [Fact]
    public async Task A_clock_that_goes_back_brings_no_more_water_to_somebody_who_stays_away()
    {
        var one = await Enter("one", "Ada");
        var two = await Enter("two", "Ben");
        int owner = two.UserId;
        two.Dispose();
        // The server notices the closed connection a little later. The test is about an owner who
        // is away, so it waits until then.
        while (Server.People.IsOnline(owner))
        {
            await Task.Delay(10);
        }

        int waterings = 0;
        // The steps add up to the days 0, 1, 0, 1, 0, 1. The first visit on each of the two days
        // counts, and going back must not open a day again.
        foreach (int days in (int[])[0, 1, -1, 1, -1, 1])
        {
            World.ClockOffset += days * World.Day;
            var request = new C_FRIEND_FESTIVE_WATERING { FriendUserId = owner };
            waterings += (await one.Ask<S_FRIEND_FESTIVE_WATERING>(request)).Error == 0 ? 1 : 0;
        }

        Assert.Equal(2, waterings);
    }

    [Fact]
    public async Task A_neighbour_who_is_asked_comes_with_a_can()
    {
        const int warm = 900001;
        var one = await Enter("one", "Ada");
        // The level of closeness is so high that the limit isn't reached.
        await Befriend(one, warm, 2500);
        int came = 0;
        for (int day = 0; day < 5; day++)
        {
            World.ClockOffset += World.Day;
            // The clock jumps to the next time at which the neighbour is online, since the request
            // is meant for somebody who is there.
            World.ClockOffset += Neighbours.NextOnline(warm, World.Now) - World.Now;
            // Counted after the jump, so waterings that happened on the way aren't taken for an
            // answer to the request.
            int before = await WateringsOf(one);
            await one.Ask<S_CHAT_HELP>(
                new C_CHAT_HELP
                {
                    ApplyType = ChatRules.Water,
                    Type = ChatRules.Friend,
                    FriendUserId = warm,
                }
            );
            // The neighbour answers with a delay, so the clock moves on a little before the tree
            // is looked at again.
            World.ClockOffset += 100;
            came += await WateringsOf(one) - before;
        }

        // Over five days the neighbour has to come at least twice, but needn't come each time.
        Assert.InRange(came, 2, 5);
    }

    [Fact]
    public async Task A_month_among_neighbours_grows_a_tree_and_a_friendship()
    {
        var one = await Enter("one", "Ada", 12);
        int level = 1;
        int best = 900001;
        // These keep the day on which each level of the tree and of closeness was first seen, for
        // the ranges checked at the end.
        var grownOn = new Dictionary<int, int>();
        var closeOn = new Dictionary<int, int>();
        for (int day = 1; day <= 42; day++)
        {
            // The player sends a request to another neighbour each day.
            foreach (int id in Neighbours.Ids.Take(day + 2))
            {
                await one.Ask<S_FRIEND_APPLY>(new C_FRIEND_APPLY { FriendUserId = $"{id}" });
            }

            await one.Ask<S_FRIEND_FESTIVE_WATERING>(new C_FRIEND_FESTIVE_WATERING());
            await Have(one, ThingId.SmallThanks, 4);
            await Have(one, ThingId.SmallThanks + 1, 2);
            // Three and two gifts make five, the daily limit at the first level of closeness.
            await one.Ask<S_FRIEND_GIFT>(
                new C_FRIEND_GIFT
                {
                    FriendUserId = best,
                    Type = GiftRules.Own,
                    ItemList =
                    {
                        new FRIEND_GIFT_ITEM { ItemConfigId = ThingId.SmallThanks, Quantity = 3 },
                        new FRIEND_GIFT_ITEM { ItemConfigId = ThingId.SmallThanks + 1, Quantity = 2 },
                    },
                }
            );
            // The day passes by the hour with a request after each step, so that what neighbours
            // do is handled near its time and not in one leap. The clock moves nowhere else in
            // this loop.
            for (int hour = 0; hour < 24; hour++)
            {
                World.ClockOffset += World.Hour;
                await one.Ask<S_FRIEND_LIST>(new C_FRIEND_LIST());
            }

            // Provides the price of the next level, so goods don't hold the tree back.
            await Have(one, 0, 0, level);
            // Several levels may be due at once. The loop ends when the server refuses and there
            // is no reply.
            while ((await one.Ask<S_FRIEND_FESTIVE_UP_LEVEL>(new C_FRIEND_FESTIVE_UP_LEVEL())).Reply is { } grown)
            {
                // The new level is stored in level before it serves as the key, so the checks and
                // the next price below use it.
                grownOn[level = grown.NewLevel] = day;
                Assert.True(grown.Resource.CalculateSize() > 0);
                // The attributes promised for the new level must have reached the player. One that
                // is missing counts as 0.
                Assert.True(
                    await Act(
                        one,
                        player =>
                            World
                                .Tables.DTFriendFlower[level]
                                .RewardAttr.TrueForAll(gain => player.Data.Attributes.GetValueOrDefault(gain.Attr) >= gain.Num)
                    )
                );
                await Have(one, 0, 0, level);
            }

            int close = (await one.Ask<S_USER_DETAIL_INFO>(new C_USER_DETAIL_INFO { TargetUserId = best })).Reply!.Info.IntimacyLevel;
            // TryAdd keeps the first day of a level and ignores the later ones.
            closeOn.TryAdd(close, day);
            var tree = (await one.Ask<S_FRIEND_FESTIVE_INFO>(new C_FRIEND_FESTIVE_INFO())).Reply!.FriendFestiveInfo;
            output.WriteLine(
                $"day {day}: tree {level}, {tree.WateringQuantity} waterings, {tree.MessageData.Total} notes, {(await one.Ask<S_FRIEND_LIST>(
                new C_FRIEND_LIST())).Reply!.UserList.Count} friends, closeness {close}"
            );
        }

        // Reading a level that was never reached throws, so these lines also demand that the tree
        // and the friendship got that far.
        Assert.InRange(grownOn[2], 2, 5);
        Assert.InRange(grownOn[5], 12, 24);
        Assert.InRange(grownOn[7], 25, 42);
        Assert.InRange(closeOn[4], 8, 16);
        // The log holds gifts received, so at least one neighbour must have given something.
        Assert.NotEmpty((await one.Ask<S_FRIEND_GIFT_LOG>(new C_FRIEND_GIFT_LOG())).Reply!.List);
    }

    private Task Befriend(TestPlayer player, int friend, int closeness) =>
        Act(
            player,
            each =>
            {
                // A friendship is kept as a tie on both sides, and both are set here, without a
                // request and its acceptance. Closeness is then added once, from one side.
                Friends.TieOf(each, friend).Since = Friends.TieOf(each.People[friend], each.UserId).Since = 1;
                Friends.BringCloser(each, each.People[friend], closeness);
                return true;
            }
        );

    private static async Task<int> WateringsOf(TestPlayer player)
    {
        // Messages are received before the answer to the second request.
        await player.Ask<S_FRIEND_LIST>(new C_FRIEND_LIST());
        await player.Ask<S_FRIEND_LIST>(new C_FRIEND_LIST());
        return (await player.Ask<S_FRIEND_FESTIVE_INFO>(new C_FRIEND_FESTIVE_INFO())).Reply!.FriendFestiveInfo.WateringQuantity;
    }

    private async Task<int> CoinsOf(TestPlayer player) => await Act(player, static each => each[CurrencyType.FriendsCoin]);

    /// <param name="tree">If set, the player also gets what this level of the tree needs for the next one.</param>
    private Task Have(TestPlayer player, int configId, int count, int tree = 0) =>
        Act(
            player,
            each =>
            {
                // The price row is looked up even if tree is 0, so Math.Max keeps the key valid
                // and the filter then drops the whole price. The thing asked for by the caller
                // comes last.
                foreach (
                    var (id, num) in TreeRules
                        .PriceOf(World.Tables, World.Tables.DTFriendFlower[Math.Max(1, tree)])
                        .Where(_ => tree > 0)
                        .Select(static part => (part.ID, part.Num))
                        .Append((configId, count))
                )
                {
                    // Currencies and the like are added to what is there: asking for 10 gives 10
                    // more.
                    if (World.Tables.GetConfigIdType(id) != ConfigIdType.ItemId)
                    {
                        each.Give(id, num, new CommonMap.RESOURCE());
                        continue;
                    }

                    // Items are only topped up, with one entry in the bag for each piece. If 6 of
                    // 9 are left, asking for 9 adds three.
                    for (int i = each.Get<BagData>().Things.Count(packed => packed.Item.ConfigId == id); i < num; i++)
                    {
                        each.Get<BagData>()
                            .Things.Add(
                                new PackedData
                                {
                                    Item = new CommonMap.ITEM { ItemId = each.NewId(), ConfigId = (uint)id },
                                }
                            );
                    }
                }

                return true;
            }
        );

    private async Task<TestPlayer> Enter(string channel, string name, int level = 99)
    {
        var player = await ConnectPlayer(channel);
        // The high default level keeps functions from being closed to the player. The test of a
        // whole month starts lower, at 12.
        await Act(player, each => (each.Data.NickName, each.Data.Level) = (name, level));
        return player;
    }
}
