/*
 * Checks the chat between players, with clubs and with the neighbours that the server plays: who
 * hears what, what is refused, and how cards asking for help change. Friends connects two players
 * and ties them, after which they talk through Ask, while Hear and WaitForPush pick up what the
 * server sends unasked. Act reaches into the server's data to give goods, forget waiting times or
 * plan answers. Setting World.ClockOffset makes time pass, and several results appear when a
 * player next asks for a conversation, so a test moves the clock first and asks afterwards.
 */
using Club;
using CommonMap;
using GameExpand;
using Vantry.Config;
using Vantry.Server;

namespace Vantry.Tests.Server;

public sealed class ChatTest : TownTest
{
    /// <summary>
    /// The id of a club that exists without any player having founded it and that takes in whoever
    /// applies.
    /// </summary>
    private const int c_Kettles = 1001;

    /// <summary>
    /// Sends one message through each of the three channels and compares what is pushed with what
    /// the history shows later.
    /// </summary>
    [Fact]
    public async Task What_is_said_reaches_everybody_whom_it_is_for_at_once()
    {
        var (one, two) = await Friends();
        await one.Ask<S_WORLD_CHAT>(new C_WORLD_CHAT { Message = "Is the kettle on?" });
        Assert.Equal((one.UserId, "Is the kettle on?"), await Hear<S_WORLD_CHAT_PUSH>(two, static push => push.Message));
        await two.Ask<S_FRIEND_CHAT>(new C_FRIEND_CHAT { FriendUserId = one.UserId, Message = ChatRules.StickerText(810101) });
        var said = await one.WaitForPush<S_FRIEND_CHAT_PUSH>();
        // The sticker's text is spelled out here and not built with StickerText again, so a change
        // of the format would be noticed. The sender is named twice, in the push and in the
        // message.
        Assert.Equal((two.UserId, two.UserId, "<#Sprite>810101<Sprite>"), (said.UserId, said.Message.UserId, said.Message.Message));
        // Both have to be members before the next message, since a club's chat is pushed to its
        // members.
        foreach (var player in (TestPlayer[])[one, two])
        {
            await player.Ask<S_CLUB_APPLY>(new C_CLUB_APPLY { ClubId = c_Kettles });
        }

        await one.Ask<S_CLUB_CHAT>(new C_CLUB_CHAT { Message = "Tea?" });
        // Asks for normal messages, because other kinds can arrive in the club's chat as well.
        // Hear already leaves out what neighbours say.
        Assert.Equal((one.UserId, "Tea?"), await Hear<S_CLUB_CHAT_PUSH>(two, static push => push.Message, ClubMessageType.Normal));

        // The history has each message once, the newest first, and also what the club said before the players joined.
        var club = (await two.Ask<S_CLUB_CHAT_HISTORY>(new C_CLUB_CHAT_HISTORY())).Reply!.List;
        Assert.Single(club, static line => line.Message == "Tea?");
        // Neither player is a neighbour, so such a line comes from the club's own members.
        Assert.Contains(club, static line => Neighbours.Contains(line.UserId));
        // Compares the times with their own sorted copy, which passes for equal times and fails as
        // soon as an older message stands before a newer one.
        Assert.Equal(club.Select(static line => line.Time).OrderDescending(), club.Select(static line => line.Time));
        var world = (await two.Ask<S_WORLD_CHAT_INFO>(new C_WORLD_CHAT_INFO())).Reply!.List;
        Assert.Single(world, static line => line.Message == "Is the kettle on?");
        Assert.Equal(world.Select(static line => line.Time).OrderDescending(), world.Select(static line => line.Time));
        // The sender of an older message is shown with their present position.
        said.Message.Position = ClubRules.Member;
        // Protobuf messages are compared by value, so every field of the stored message has to be
        // the same as in the push, apart from the position set above. Index 0 is the newest
        // message.
        Assert.Equal(said.Message, Assert.Single((await one.Ask<S_FRIEND_CHAT_INFO>(new C_FRIEND_CHAT_INFO())).Reply!.List).MessageList[0]);

        // Another channel has other conversations.
        var other = (await two.Ask<S_WORLD_CHAT_CHANNEL_REFRESH>(new C_WORLD_CHAT_CHANNEL_REFRESH())).Reply!.List;
        Assert.NotEmpty(other);
        Assert.DoesNotContain(other, static line => line.Message == "Is the kettle on?");
    }

    [Fact]
    public async Task Members_have_a_word_for_what_happens_in_their_club()
    {
        var (one, _) = await Friends();
        await one.Ask<S_CLUB_APPLY>(new C_CLUB_APPLY { ClubId = c_Kettles });
        // The welcome isn't there at once. Fifteen seconds later, asking for the history is enough
        // to find it.
        World.ClockOffset = 15;
        var said = (await one.Ask<S_CLUB_CHAT_HISTORY>(new C_CLUB_CHAT_HISTORY())).Reply!.List;
        // The line is one of three texts, with the player's name in place of {0}. Exactly one line
        // may match, so a second welcome would fail the test just like a missing one.
        Assert.Single(
            said,
            static line =>
                Enumerable
                    .Range(1, 3)
                    .Any(i =>
                        line.Message == World.TextsIn("en")($"Clubs/Lines/Welcome/{i}").Replace("{0}", "one", StringComparison.Ordinal)
                    )
        );
    }

    /// <summary>
    /// Follows a block from its beginning to its end. What was said before is hidden, new messages
    /// don't arrive, and unblocking brings the old lines back, which shows that they were hidden
    /// and not deleted.
    /// </summary>
    [Fact]
    public async Task Nobody_hears_whom_he_blocked()
    {
        var (one, two) = await Friends();
        await one.Ask<S_WORLD_CHAT>(new C_WORLD_CHAT { Message = "before" });
        await two.Ask<S_BLOCK>(new C_BLOCK { Type = ChatRules.Block, FriendUserId = one.UserId });
        Assert.Equal([one.UserId], (await two.Ask<S_BLOCK_INFO>(new C_BLOCK_INFO())).Reply!.BlockUserIds);
        Assert.DoesNotContain((await two.Ask<S_WORLD_CHAT_INFO>(new C_WORLD_CHAT_INFO())).Reply!.List, line => line.UserId == one.UserId);
        var three = await ConnectPlayer("three");
        // The third player gets the same level as Friends gives to the other two.
        await Act(three, static player => player.Data.Level = 99);
        // Forgets when the player last spoke to the world. Otherwise "after" could be refused for
        // following "before" too soon, and its absence would say nothing about the block.
        await Act(one, static player => player.Get<ChatterData>().SaidAt[ChatRules.World] = 0);
        await one.Ask<S_WORLD_CHAT>(new C_WORLD_CHAT { Message = "after" });
        await three.Ask<S_WORLD_CHAT>(new C_WORLD_CHAT { Message = "somebody else" });
        // The blocked player spoke first. That "somebody else" is what Hear returns shows that
        // "after" wasn't delivered, without having to wait for something that doesn't come.
        Assert.Equal((three.UserId, "somebody else"), await Hear<S_WORLD_CHAT_PUSH>(two, static push => push.Message));
        // The sender isn't told about the block: the message is accepted without an error, and yet
        // the receiver finds no conversation.
        Assert.Equal(0, (await one.Ask<S_FRIEND_CHAT>(new C_FRIEND_CHAT { FriendUserId = two.UserId, Message = "Hello?" })).Error);
        Assert.Empty((await two.Ask<S_FRIEND_CHAT_INFO>(new C_FRIEND_CHAT_INFO())).Reply!.List);
        // The other direction is refused openly, so whoever blocked a friend can't write to that
        // friend either.
        Assert.NotEqual(0, (await two.Ask<S_FRIEND_CHAT>(new C_FRIEND_CHAT { FriendUserId = one.UserId, Message = "Hello?" })).Error);
        await two.Ask<S_BLOCK>(new C_BLOCK { Type = ChatRules.Unblock, FriendUserId = one.UserId });
        Assert.Contains((await two.Ask<S_WORLD_CHAT_INFO>(new C_WORLD_CHAT_INFO())).Reply!.List, line => line.UserId == one.UserId);
    }

    /// <summary>
    /// Each text is tried in the world's chat and between friends, as both have to keep the same
    /// rules. The texts cover empty and blank messages, a line break, a forbidden word in capitals,
    /// and stickers that are refused or incomplete.
    /// </summary>
    [Theory]
    [InlineData("")]
    [InlineData("   ")]
    [InlineData("two\nlines")]
    [InlineData("what an IDIOT")]
    [InlineData("<#Sprite>810102<Sprite>")]
    [InlineData("<#Sprite>1<Sprite>")]
    [InlineData("<#Sprite>")]
    public async Task Some_things_arent_said(string text)
    {
        var (one, two) = await Friends();
        Assert.NotEqual(0, (await one.Ask<S_WORLD_CHAT>(new C_WORLD_CHAT { Message = text })).Error);
        Assert.NotEqual(0, (await one.Ask<S_FRIEND_CHAT>(new C_FRIEND_CHAT { FriendUserId = two.UserId, Message = text })).Error);
        // One letter more than a hundred, all of them harmless, so that nothing but the length can
        // be the reason.
        Assert.NotEqual(0, (await one.Ask<S_WORLD_CHAT>(new C_WORLD_CHAT { Message = new string('a', 101) })).Error);
        // The text after this is an allowed one, so its refusal comes from the penalty, which
        // would last for another 99 seconds and is taken away again below.
        await Act(one, static player => player.Data.Penalty = new User.S_USER_PENALTY_INFO { Type = 1, EndAt = World.Now + 99 });
        Assert.NotEqual(0, (await one.Ask<S_WORLD_CHAT>(new C_WORLD_CHAT { Message = "Hello." })).Error);
        await Act(one, static player => player.Data.Penalty = null);
        // An allowed message can be sent after the refused ones, but the next one has to wait.
        Assert.Equal(0, (await one.Ask<S_WORLD_CHAT>(new C_WORLD_CHAT { Message = "Sorry." })).Error);
        // Sent right after an accepted message, which starts the wait. The refused attempts before
        // it didn't, or "Sorry." would have failed.
        Assert.NotEqual(0, (await one.Ask<S_WORLD_CHAT>(new C_WORLD_CHAT { Message = "Again." })).Error);
    }

    [Fact]
    public async Task Nobody_pushes_away_what_others_said()
    {
        // The id of one of the neighbours, who can be reached through People like a player.
        const int warm = 900001;
        // More lines than may wait, so that the server has to drop some: 500 are added and 300 may
        // stay.
        const int asleep = 500;
        const int most = 300;
        var (one, two) = await Friends();
        async Task<bool> Says() =>
            (await one.Ask<S_FRIEND_CHAT>(new C_FRIEND_CHAT { FriendUserId = two.UserId, Message = "Hello" })).Error == 0;
        // The diamonds are there so that the club can be founded, which the announcements need.
        await Act(one, static player => player[CurrencyType.Diamond] = 9999);
        await one.Ask<S_CREATE_CLUB>(
            new C_CREATE_CLUB
            {
                BadgeId = 1,
                Name = "Spoons",
                ApplyType = 1,
            }
        );
        async Task<bool> Announces() => (await one.Ask<S_CLUB_UPDATE>(new C_CLUB_UPDATE { Announcement = "Hello" })).Error == 0;
        // The four attempts run in this order within the same second. The first message and the
        // first announcement pass and their repetitions fail, so each kind has a wait of its own
        // and an announcement isn't held up by a message.
        bool[] outcomes = [await Says(), await Announces(), await Says(), await Announces()];
        Assert.Equal([true, true, false, false], outcomes);
        World.ClockOffset = 1;
        // One second is enough for both waits to be over.
        Assert.True(await Says() && await Announces());

        // The number of messages that wait until a neighbour is awake is limited, too.
        Assert.Equal(
            most,
            await Act(
                one,
                player =>
                {
                    Tie(player, player.People[warm]);
                    // Creates the conversation with the neighbour that the next line looks up.
                    Chat.LetNeighbourSay(player, warm, "Hello");
                    var soon = player.Get<ChatterData>().Friends[warm].Soon;
                    // Lines dated an hour ahead are still waiting, so they stay in the list and
                    // aren't delivered while the test runs.
                    soon.AddRange(
                        Enumerable
                            .Range(0, asleep)
                            .Select(static _ => new ChatLineData { Said = new CHAT_MESSAGE { Time = World.Now + World.Hour } })
                    );
                    // Adding one more line is what makes the server shorten the list. The count is
                    // read from the same list object, so the shortening has to happen in place to
                    // be seen here.
                    Chat.LetNeighbourSay(player, warm, "Thanks");
                    return soon.Count;
                }
            )
        );
    }

    [Fact]
    public async Task Nobody_asks_for_what_he_couldnt_make()
    {
        var (one, two) = await Friends();
        // Looks for goods that may be asked for in general but for which this player has no
        // formula. Without the second condition the request could succeed. Last throws if there
        // are no such goods, so the test can't pass by accident.
        int item = await Act(
            one,
            static player =>
                World
                    .Tables.DTHomeItemDef.DataList.Last(row => ChatRules.CanBeAsked(row) && !Production.FormulasOf(player).Contains(row.ID))
                    .ID
        );
        // Expects this particular error, since a request may be refused for other reasons, too.
        Assert.Equal(
            Refusal.Condition,
            (
                await one.Ask<S_CHAT_HELP>(
                    new C_CHAT_HELP
                    {
                        ApplyType = ChatRules.Things,
                        ItemId = item,
                        Type = ChatRules.Friend,
                        FriendUserId = two.UserId,
                    }
                )
            ).Error
        );
    }

    /// <summary>
    /// Sends the same requests twice, first while the player is muted and then after the penalty
    /// has run out. The second round proves that they are valid otherwise, so that the mute alone
    /// explains the first.
    /// </summary>
    [Fact]
    public async Task Whoever_is_muted_writes_nowhere()
    {
        var (one, two) = await Friends();
        await Act(one, static player => player[CurrencyType.Diamond] = 9999);
        // Two of the requests change the club and one speaks in it, so the player needs a club
        // with the right to change it.
        await one.Ask<S_CREATE_CLUB>(
            new C_CREATE_CLUB
            {
                BadgeId = 1,
                Name = "Spoons",
                ApplyType = 1,
            }
        );
        // One request for each way to write something that others can read, from a club's name to
        // a lantern's text. A new way to write belongs in this list, because the loop below
        // doesn't find it by itself.
        Google.Protobuf.IMessage[] words =
        [
            new C_CLUB_UPDATE { Announcement = "Hello" },
            new C_CLUB_CHAT { Message = "Hello" },
            new C_CLUB_UPDATE { Name = "Hello" },
            new C_FRIEND_CHAT { FriendUserId = two.UserId, Message = "Hello" },
            new C_FRIEND_FESTIVE_MESSAGE
            {
                FriendUserId = two.UserId,
                ExpressionId = 1,
                Content = "Hello",
            },
            new C_CHAT_CLUB_RECRUITMENT { Type = ChatRules.World, Message = "Hello" },
            new C_FESTIVE_LANTERN_EXILE { ConfigId = World.Tables.DTGlobalConstant.Data.DefaultLantern, Content = "Hello" },
        ];
        await Act(
            one,
            static player =>
            {
                // The lantern has to be in the player's hands before it can be sent off in the
                // second round.
                Lanterns.Give(player, World.Tables.DTGlobalConstant.Data.DefaultLantern, new RESOURCE());
                // The penalty lasts 99 seconds, which is the time by which the clock is moved
                // after the first round.
                Penalties.StartPenalty(player, Penalties.Muted, 99, "");
                return true;
            }
        );
        foreach (bool isMuted in (bool[])[true, false])
        {
            foreach (var said in words)
            {
                // Calls the server's handler directly with the id and the bytes of the message, so
                // that the exception itself can be examined. Its text tells a mute from other
                // refusals, which an error number in a reply might not.
                var answer = Act(
                    one,
                    player =>
                        Feature.Answer(
                            player,
                            Vantry.Protocol.MessageTypes.IdOf(said.GetType()),
                            Google.Protobuf.MessageExtensions.ToByteArray(said)
                        )
                );
                // Without an exception the message is null, which is what the second round expects
                // of each request.
                Assert.Equal(isMuted ? "The account is muted." : null, (await Record.ExceptionAsync(() => answer))?.Message);
            }

            // Ends the penalty for the second round. Setting the same value again after that round
            // changes nothing.
            World.ClockOffset = 99;
        }
    }

    /// <summary>
    /// Follows a request from the asking to its expiry, first between friends, where it stays half
    /// filled, and then in a club, where two helpers fill it. The goods, the reward for the helper
    /// and the card are checked together, because a gift has to change all three.
    /// </summary>
    [Fact]
    public async Task Whoever_asks_is_helped_and_each_helps_once()
    {
        var (one, two) = await Friends();
        // Starting from 0 and 20 carrots makes the sums below readable: a gift of five leaves 5
        // and 15.
        await Act(one, static player => player.Get<HomeData>().Goods[HomeItemId.Carrot] = 0);
        await Act(two, static player => player.Get<HomeData>().Goods[HomeItemId.Carrot] = 20);
        var asked = (
            await one.Ask<S_CHAT_HELP>(
                new C_CHAT_HELP
                {
                    ApplyType = ChatRules.Things,
                    ItemId = HomeItemId.Carrot,
                    Type = ChatRules.Friend,
                    FriendUserId = two.UserId,
                }
            )
        ).Reply!;
        var card = (await two.WaitForPush<S_FRIEND_CHAT_PUSH>()).Message;
        // The text of a card is the key of its request. This key is what helpers send back and
        // what finds the card again in the history.
        Assert.Equal(((int)ClubMessageType.ItemHelp, asked.IndexKey), (card.Type, card.Message));
        var give = new C_CHAT_HELP_ITEM_LADING
        {
            IndexKey = card.Message,
            Time = card.Time,
            Type = ChatRules.Friend,
            FriendUserId = one.UserId,
        };
        // The player who asked can't fill the request alone.
        Assert.NotEqual(0, (await one.Ask<S_CHAT_HELP_ITEM_LADING>(give)).Error);
        Assert.Equal(
            5,
            (await two.Ask<S_CHAT_HELP_ITEM_LADING>(give))
                .Reply!.Resource.ChangeProps.Single(static prop => prop.PropId == (int)CurrencyType.DonateCoin)
                .Quantity
        );
        // The same helper is refused the second time although 15 carrots are left and the request
        // is still open.
        Assert.NotEqual(0, (await two.Ask<S_CHAT_HELP_ITEM_LADING>(give)).Error);
        var now = ChatCards.Read<ChatData_ItemHelp>((await one.WaitForPush<S_CHAT_HELP_MESSAGE_PUSH>()).ChatMessage.Message2)!;
        // Five of ten carrots are there, so the card stays open, and it names the one helper so
        // far.
        Assert.Equal((5, 10, HelpStatus.Open, "two"), (now.installedNum, now.quantity, now.status, now.donation.Single().donationNickName));
        Assert.Equal(
            (5, 15),
            (
                await Act(one, static player => player.CountOf(HomeItemId.Carrot)),
                await Act(two, static player => player.CountOf(HomeItemId.Carrot))
            )
        );
        Assert.Equal(1, await AskedToday());

        // In a club two helpers are enough, and the third is refused.
        TestPlayer[] members = [one, two, await ConnectPlayer("three"), await ConnectPlayer("four")];
        foreach (var player in members)
        {
            // Every member gets the same 20 carrots, so the refusal of the last one isn't for want
            // of goods.
            await Act(player, static who => (who.Data.Level, who.Get<HomeData>().Goods[HomeItemId.Carrot]) = (99, 20));
            await player.Ask<S_CLUB_APPLY>(new C_CLUB_APPLY { ClubId = c_Kettles });
        }

        var ask = new C_CHAT_HELP
        {
            ApplyType = ChatRules.Things,
            ItemId = HomeItemId.Carrot,
            Type = ChatRules.Club,
        };
        // This is a new request with a key of its own, so the friend who helped with the first one
        // may help again.
        give = new C_CHAT_HELP_ITEM_LADING { IndexKey = (await one.Ask<S_CHAT_HELP>(ask)).Reply!.IndexKey, Type = ChatRules.Club };
        foreach (var player in members[1..])
        {
            // A gift is five carrots and the request is for ten. Players two and three fill it, 5
            // + 5 = 10, and player four comes too late.
            Assert.Equal(player == members[3], (await player.Ask<S_CHAT_HELP_ITEM_LADING>(give)).Error != 0);
        }

        Assert.Equal(
            HelpStatus.Done,
            ChatCards
                .Read<ChatData_ItemHelp>(
                    (await one.Ask<S_CLUB_CHAT_HISTORY>(new C_CLUB_CHAT_HISTORY()))
                        .Reply!.List.Single(line => line.Message == give.IndexKey)
                        .Message2
                )!
                .status
        );
        // There is a daily limit for requests, and a card can't be used on the next day.
        await Act(one, static player => player.Get<ChatterData>().Asked = World.Tables.DTGlobalConstant.Data.DailyApplyTimes);
        // The request itself is the one that was accepted above, so the counter set to the limit
        // is the reason for the refusal.
        Assert.NotEqual(0, (await one.Ask<S_CHAT_HELP>(ask)).Error);
        World.ClockOffset = World.Day;
        // The counter starts again with the new day, and the same request passes once more.
        Assert.Equal(0, await AskedToday());
        Assert.Equal(0, (await one.Ask<S_CHAT_HELP>(ask)).Error);
        // The friend's card was left at five of ten. It isn't open any more on the next day,
        // although nobody touched it.
        Assert.Equal(
            HelpStatus.Expired,
            ChatCards
                .Read<ChatData_ItemHelp>(
                    (await one.Ask<S_FRIEND_CHAT_INFO>(new C_FRIEND_CHAT_INFO()))
                        .Reply!.List[0]
                        .MessageList.Single(line => line.Message == asked.IndexKey)
                        .Message2
                )!
                .status
        );

        // Reads the count from the data that a client gets when it starts, so the test sees what
        // the player would see.
        async Task<int> AskedToday() => (await one.Ask<User.S_INIT_USER_INFO>(new User.C_INIT_USER_INFO())).Reply!.TodayApplyItemHelpCount;
    }

    /// <summary>
    /// The player is away while the answers fall due, and both are worked through when the
    /// conversation is next opened. What counts is the time at which a neighbour answered, not the
    /// time at which the player looks.
    /// </summary>
    [Fact]
    public async Task Neighbours_help_on_the_day_on_which_they_are_asked_whenever_the_player_comes_back()
    {
        const int warm = 900001;
        var (one, _) = await Friends();
        await Act(one, player => Tie(player, player.People[warm]));
        string key = (
            await one.Ask<S_CHAT_HELP>(
                new C_CHAT_HELP
                {
                    ApplyType = ChatRules.Things,
                    ItemId = HomeItemId.Carrot,
                    Type = ChatRules.Friend,
                    FriendUserId = warm,
                }
            )
        ).Reply!.IndexKey;
        // Taken before any answer arrives, so that the gift can be told from what the player
        // already had.
        int before = await Act(one, static player => player.CountOf(HomeItemId.Carrot));
        await Act(
            one,
            player =>
            {
                // One of the two answers comes too late.
                var soon = player.Get<ChatterData>().Friends[warm].Soon;
                // Throws away the answers that the server planned for the request itself, so that
                // just the two below decide the result.
                soon.Clear();
                // The first answer comes after 8 hours from the neighbour who was asked, the
                // second after 25 hours from the neighbour with the next id. Being more than a day
                // later, the second can't fall on the day of the request.
                soon.AddRange(
                    new[] { 8, 25 }.Select(
                        (hours, i) =>
                            new ChatLineData
                            {
                                Said = new CHAT_MESSAGE
                                {
                                    Type = (int)ClubMessageType.ItemHelp,
                                    Message = key,
                                    UserId = warm + i,
                                    Time = World.Now + hours * World.Hour,
                                },
                            }
                    )
                );
                return true;
            }
        );
        // At 32 hours both answers are due, so a missing second gift means that it was refused and
        // not that it is still to come.
        World.ClockOffset = 32 * World.Hour;
        var card = (await one.Ask<S_FRIEND_CHAT_INFO>(new C_FRIEND_CHAT_INFO()))
            .Reply!.List.Single(static chat => chat.FriendUserId == warm)
            .MessageList.Single(line => line.Message == key);
        var request = ChatCards.Read<ChatData_ItemHelp>(card.Message2)!;
        // Five carrots from one donor are the trace of the first answer. The card is expired and
        // not done, as ten were asked for.
        Assert.Equal((5, HelpStatus.Expired, warm), (request.installedNum, request.status, request.donation.Single().donationUserId));
        Assert.Equal(before + 5, await Act(one, static player => player.CountOf(HomeItemId.Carrot)));
    }

    [Fact]
    public async Task A_neighbour_asks_a_friend_for_something_now_and_then()
    {
        const int warm = 900001;
        var (one, _) = await Friends();
        await Act(one, player => Tie(player, player.People[warm]));
        CHAT_MESSAGE? card = null;
        // Looks once an hour for at most 30 days, 720 times, since the neighbour chooses the
        // moment. The loop ends with the first card. If none comes, card stays null and the test
        // fails after the loop.
        for (int hour = 0; hour < 24 * 30 && card == null; hour++)
        {
            World.ClockOffset += World.Hour;
            card = (await one.Ask<S_FRIEND_CHAT_INFO>(new C_FRIEND_CHAT_INFO()))
                .Reply!.List.SelectMany(static chat => chat.MessageList)
                .FirstOrDefault(static line => line.Type == (int)ClubMessageType.ItemHelp);
        }

        // The neighbour is the one whom the test tied to the player, and the card names them as
        // the sender.
        Assert.Equal(warm, card!.UserId);
        // For something that can be made.
        Assert.Contains(ChatCards.Read<ChatData_ItemHelp>(card.Message2)!.itemId, await Act(one, OrderGenerator.ProducibleItems));
    }

    /// <summary>
    /// Shows that a request in the club opens a carriage to a member who couldn't load it before.
    /// The same load message is sent before and after the request, so nothing but club and card
    /// makes the difference.
    /// </summary>
    [Fact]
    public async Task A_carriage_that_the_club_was_asked_for_is_full_on_its_card_too()
    {
        var (one, two) = await Friends();
        // Ends the friendship on both sides by setting the two times to 0, so that being friends
        // can't be what lets the other player help.
        await Act(
            one,
            player =>
                Vantry.Server.Friends.TieOf(player, two.UserId).Since = Vantry
                    .Server.Friends.TieOf(player.People[two.UserId], one.UserId)
                    .Since =
                    0
        );
        var (house, carriage) = await Act(
            one,
            player =>
            {
                // The due events and the opened area come first, because the halt is looked up
                // after them and has to be there. The house is then put on land and reported as
                // repaired, which gives the train its orders.
                Feature.RunDueEvents(player);
                Street.OpenArea(player.Street, 102);
                var house = House.Find(player, HouseId.Halt)!.Value;
                house.Item.Location = ItemLocation.OnLand;
                Facility.Of(house)!.OnRepaired(house, new RESOURCE());
                var order = Trains.Of(player).Orders[1];
                order.AllFriendCanLadingStatusProdId = order.ItemList[0].ProdId;
                // The helper gets the goods now, so that the refusal below can't come from an
                // empty warehouse.
                player.People[two.UserId].Give(order.ItemList[0].ItemId, order.ItemList[0].Quantity, new RESOURCE());
                // Returns a copy of the carriage, because the order stays with the server and
                // changes when it is loaded.
                return (house.Item.ItemId, order.ItemList[0].Clone());
            }
        );
        var load = new HomeBuild.C_HOME_TRAIN_ORDER_LADING
        {
            FriendUserId = one.UserId,
            OrderId = 1,
            ProdId = carriage.ProdId,
        };
        // The helper learns the id of the building from the map that a visitor sees, as a client
        // would.
        load.BuildItemId = (await two.Ask<S_FRIEND_MAP>(new C_FRIEND_MAP { FriendUserId = one.UserId, MapId = 2 }))
            .Reply!
            .BuildInfo
            .TrainInfo
            .BuildItemId;
        // Refused although the goods are there, since the two are neither friends nor in the same
        // club yet.
        Assert.NotEqual(0, (await two.Ask<HomeBuild.S_HOME_TRAIN_ORDER_LADING>(load)).Error);
        foreach (var player in (TestPlayer[])[one, two])
        {
            await player.Ask<S_CLUB_APPLY>(new C_CLUB_APPLY { ClubId = c_Kettles });
        }

        // This card asks for a carriage, so it names building, order and product instead of an
        // item and its quantity.
        string key = (
            await one.Ask<S_CHAT_HELP>(
                new C_CHAT_HELP
                {
                    ApplyType = ChatRules.Carriage,
                    BuildItemId = house,
                    OrderId = 1,
                    ProdId = carriage.ProdId,
                    Type = ChatRules.Club,
                }
            )
        ).Reply!.IndexKey;
        Assert.Equal(0, (await two.Ask<HomeBuild.S_HOME_TRAIN_ORDER_LADING>(load)).Error);
        var card = (await one.WaitForPush<S_CHAT_HELP_MESSAGE_PUSH>()).ChatMessage;
        // Loading the carriage through the train's own message has to reach the card as well,
        // which is pushed again under its old key and marked as done.
        Assert.Equal((key, HelpStatus.Done), (card.Message, ChatCards.Read<ChatData_HomeOrderHelp>(card.Message2)!.status));
    }

    /// <summary>
    /// Goes through both ways to get water: from a friend, with the card updated for both, and from
    /// the club, whose neighbours come without another player doing anything.
    /// </summary>
    [Fact]
    public async Task A_thirsty_tree_is_watered_and_its_card_tells_by_whom()
    {
        var (one, two) = await Friends();
        Assert.Equal(
            0,
            (
                await one.Ask<S_CHAT_HELP>(
                    new C_CHAT_HELP
                    {
                        ApplyType = ChatRules.Water,
                        Type = ChatRules.Friend,
                        FriendUserId = two.UserId,
                    }
                )
            ).Error
        );
        Assert.Equal(0, (await two.Ask<S_FRIEND_FESTIVE_WATERING>(new C_FRIEND_FESTIVE_WATERING { FriendUserId = one.UserId })).Error);
        // The one who asked and the one who watered both get the new card, so that neither sees an
        // old state.
        foreach (var reader in (TestPlayer[])[one, two])
        {
            var card = ChatCards.Read<ChatData_WaterHelp>((await reader.WaitForPush<S_CHAT_HELP_MESSAGE_PUSH>()).ChatMessage.Message2)!;
            // The last value must be false, which means that the helper's name isn't empty. The
            // name itself isn't compared.
            Assert.Equal(
                (HelpStatus.Done, two.UserId, false),
                (card.status, card.watered.Single().wateredUserId, card.watered[0].wateredNickName == "")
            );
        }

        await one.Ask<S_CLUB_APPLY>(new C_CLUB_APPLY { ClubId = c_Kettles });
        // A local function and not a value, because the count is read before and after the
        // request.
        Task<int> Waterings() => Act(one, static player => player.Get<TreeData>().Waterings);
        int before = await Waterings();
        Assert.Equal(0, (await one.Ask<S_CHAT_HELP>(new C_CHAT_HELP { ApplyType = ChatRules.Water, Type = ChatRules.Club })).Error);
        World.ClockOffset = World.Day;
        // A day has passed, and opening the club's history lets the neighbours' answers take
        // effect. Only then is the count read again.
        await one.Ask<S_CLUB_CHAT_HISTORY>(new C_CLUB_CHAT_HISTORY());
        Assert.True(await Waterings() > before);
    }

    /// <summary>
    /// Sends the text with the colour marks that the game puts around a club's name, which must
    /// arrive unchanged. The second text of the card says whether the invitation still leads
    /// anywhere and becomes "0" when the club is gone.
    /// </summary>
    [Fact]
    public async Task An_invitation_begins_as_the_game_says_and_ends_with_its_club()
    {
        var (one, two) = await Friends();
        await Act(one, static player => player[CurrencyType.Diamond] = 9999);
        await one.Ask<S_CREATE_CLUB>(
            new C_CREATE_CLUB
            {
                BadgeId = 1,
                Name = "Spoons",
                ApplyType = 1,
            }
        );
        await one.Ask<S_CHAT_CLUB_RECRUITMENT>(
            new C_CHAT_CLUB_RECRUITMENT
            {
                Type = ChatRules.Friend,
                FriendUserId = two.UserId,
                Message = "<color=#FF8976>Club Spoons</color>  <color=#000000>Come in",
            }
        );
        var card = (await two.WaitForPush<S_FRIEND_CHAT_PUSH>()).Message;
        Assert.Equal("<color=#FF8976>Club Spoons</color>  <color=#000000>Come in", card.Message);
        Assert.NotEqual("0", card.Message2);
        // The name alone is enough.
        World.ClockOffset += World.Hour;
        // An hour has passed, so the wait between two invitations can't be the reason if this one
        // is refused.
        Assert.Equal(
            0,
            (
                await one.Ask<S_CHAT_CLUB_RECRUITMENT>(
                    new C_CHAT_CLUB_RECRUITMENT
                    {
                        Type = ChatRules.Friend,
                        FriendUserId = two.UserId,
                        Message = "<color=#FF8976>Club Spoons</color>  ",
                    }
                )
            ).Error
        );
        // Nobody else has joined, so the club ends when its founder leaves. The card that was sent
        // earlier has to show this when it is read again.
        await one.Ask<S_CLUB_LEAVE>(new C_CLUB_LEAVE());
        Assert.Equal("0", (await two.Ask<S_FRIEND_CHAT_INFO>(new C_FRIEND_CHAT_INFO())).Reply!.List[0].MessageList[0].Message2);
    }

    /// <summary>
    /// The waits work in one direction: a message holds up the next invitation, but an invitation
    /// doesn't hold up a message.
    /// </summary>
    [Fact]
    public async Task An_invitation_waits_for_messages_but_no_message_waits_for_it()
    {
        var (one, two) = await Friends();
        await Act(one, static player => player[CurrencyType.Diamond] = 9999);
        await one.Ask<S_CREATE_CLUB>(
            new C_CREATE_CLUB
            {
                BadgeId = 1,
                Name = "Spoons",
                ApplyType = 1,
            }
        );
        var invite = new C_CHAT_CLUB_RECRUITMENT { Type = ChatRules.World, Message = "Come in" };
        async Task<bool> Invites() => (await one.Ask<S_CHAT_CLUB_RECRUITMENT>(invite)).Error == 0;
        async Task<bool> Speaks() => (await one.Ask<S_WORLD_CHAT>(new C_WORLD_CHAT { Message = "Hello" })).Error == 0;
        // The order matters. The second invitation follows the first too soon, the message passes
        // all the same, the second message follows the first too soon, and the last invitation has
        // to wait as well.
        bool[] outcomes = [await Invites(), await Invites(), await Speaks(), await Speaks(), await Invites()];
        Assert.Equal([true, false, true, false, false], outcomes);
        // Cards to friends don't delay messages either, and after the clock was set back players can still write.
        Assert.Equal(
            0,
            (
                await one.Ask<S_CHAT_HELP>(
                    new C_CHAT_HELP
                    {
                        ApplyType = ChatRules.Water,
                        Type = ChatRules.Friend,
                        FriendUserId = two.UserId,
                    }
                )
            ).Error
        );
        // The card was sent in the same moment, and a message to the same friend still passes.
        Assert.Equal(0, (await one.Ask<S_FRIEND_CHAT>(new C_FRIEND_CHAT { FriendUserId = two.UserId, Message = "Please" })).Error);
        // The last message now lies an hour in the future. A wait counted from it would last for
        // more than an hour, but the player must be able to speak.
        World.ClockOffset = -World.Hour;
        Assert.True(await Speaks());
        // An older version wrote the data of a card into an invitation.
        await Act(
            two,
            player =>
            {
                // Writes the line directly into the stored conversation, as no request would
                // create it. A second text that isn't a club's must be read as "0", like an
                // invitation whose club is gone.
                player
                    .Get<ChatterData>()
                    .Friends[one.UserId]
                    .Lines.Add(
                        new ChatLineData
                        {
                            Said = new CHAT_MESSAGE
                            {
                                Type = (int)ClubMessageType.ClubInvide,
                                Message = "1-2",
                                Message2 = "{}",
                                UserId = one.UserId,
                            },
                        }
                    );
                return true;
            }
        );
        Assert.Contains(
            (await two.Ask<S_FRIEND_CHAT_INFO>(new C_FRIEND_CHAT_INFO())).Reply!.List[0].MessageList,
            static line => line.Message2 == "0"
        );
    }

    /// <summary>
    /// Certain questions get an answer from a fixed set, also when the question is asked in
    /// Chinese. Each topic has three texts, and any of them will do.
    /// </summary>
    [Theory]
    [InlineData("Are you a real person?", "Real")]
    [InlineData("你是真人吗", "Real")]
    [InlineData("I want to die", "Serious")]
    public async Task Neighbours_say_what_they_are(string question, string topic)
    {
        const int silent = 900009;
        var (one, _) = await Friends();
        await Act(one, player => Tie(player, player.People[silent]));
        await one.Ask<S_FRIEND_CHAT>(new C_FRIEND_CHAT { FriendUserId = silent, Message = question });
        // The neighbour takes a moment to answer. After these 15 seconds the answer is the newest
        // message and therefore stands at index 0, before the question.
        World.ClockOffset = 15;
        string answer = (await one.Ask<S_FRIEND_CHAT_INFO>(new C_FRIEND_CHAT_INFO()))
            .Reply!.List.Single(static chat => chat.FriendUserId == silent)
            .MessageList[0]
            .Message;
        // The texts are looked up in English for all three questions, so the answer follows the
        // player's language and not that of the question.
        Assert.Contains(answer, Enumerable.Range(1, 3).Select(i => World.TextsIn("en")($"Topics/{topic}/{i}")));
    }

    /// <summary>
    /// Waits for the next message from a real player and gives its sender and text. Lines of
    /// neighbours are skipped, since the server lets them speak by themselves and they could come
    /// in between. Type 0 accepts every kind of message. The loop has no end of its own, so if
    /// nothing suitable comes, it is up to WaitForPush to stop.
    /// </summary>
    private static async Task<(int, string)> Hear<T>(TestPlayer player, Func<T, CHAT_MESSAGE> of, ClubMessageType type = 0)
        where T : Google.Protobuf.IMessage<T>, new()
    {
        while (true)
        {
            var message = of(await player.WaitForPush<T>());
            if (!Neighbours.Contains(message.UserId) && (type == 0 || message.Type == (int)type))
            {
                return (message.UserId, message.Message);
            }
        }
    }

    /// <summary>
    /// Makes a friendship by setting the time on both sides, as each player keeps a tie of their
    /// own. The result is there so that the call can stand as the function given to Act.
    /// </summary>
    private static bool Tie(Player one, Player other)
    {
        // The full name is needed because the method Friends of this class hides the server's
        // class of the same name.
        Vantry.Server.Friends.TieOf(one, other.UserId).Since = Vantry.Server.Friends.TieOf(other, one.UserId).Since = 1;
        return true;
    }

    /// <summary>
    /// Gives two connected players with the level 99, so that no feature is closed to them, and
    /// with names that the cards can show. The tie is made in one call for the first player, who
    /// reaches the second through People. Friends must exist before messages between them can be
    /// sent, so nearly all tests begin here.
    /// </summary>
    private async Task<(TestPlayer, TestPlayer)> Friends()
    {
        var one = await ConnectPlayer("one");
        var two = await ConnectPlayer("two");
        foreach (var (player, name) in ((TestPlayer, string)[])[(one, "one"), (two, "two")])
        {
            await Act(player, who => (who.Data.Level, who.Data.NickName) = (99, name));
        }

        await Act(one, player => Tie(player, player.People[two.UserId]));
        return (one, two);
    }
}
