/*
 * Plays the chat from the world channel to the conversations of friends, with blocking, stickers,
 * invitations and requests for help. A test seeds the player on the server in the callback of
 * EnterIslandAfter, then alternates between input through Hand and waits for ChatManager,
 * GameEntry.RedDot or the form to show the result. What others do meanwhile comes through
 * ActOnServer, either as a message added to player.Pushes or as a neighbour's line. Ids of friends
 * count up from c_Friend, and three tests begin with EnterWithTalks, whose carrots, rows and ages
 * they rely on. Each test ends by checking that Errors is empty.
 */
using CommonMap;
using GameExpand;
using Vantry.Config;
using Vantry.Engine;
using Vantry.Game;
using Vantry.Server;

namespace Vantry.Tests.Game;

/// <summary>Chats as a player uses them.</summary>
public sealed class ChatTest : PlayTest
{
    /// <summary>
    /// The first of three neighbouring ids: this one is shown as Peachy and the next as Evening
    /// Breeze, while the third serves as the second friend of EnterWithTalks and as the newcomer.
    /// The seeds compute times from the last digit, so another base would change who spoke last.
    /// </summary>
    private const int c_Friend = 900001;

    [Fact]
    public void The_player_says_something_to_everybody_and_is_answered()
    {
        // The level comes from Levels.Of instead of a number, so the channel stays open to the
        // player here if the level it needs is changed.
        EnterIslandAfter(static player => player.Data.Level = Levels.Of(GameFunctionType.WorldChat));
        CloseNews();
        Hand.Tap("m_LeftChatEnter");
        Hand.WaitForNode("ChatForm");
        Hand.Wait(1);
        // The neighbours have been at it for a while.
        Assert.NotEmpty(ChatManager.Instance.ChatMessageList_World);
        Say("<color=#FF0000>Tea?");
        // The form shows the words with "‹" where the player typed "<", so the tag stays readable
        // and colours nothing. The list checked next still has them as they were typed, so the
        // replacement belongs to the display alone.
        Hand.WaitForNode("‹color=#FF0000>Tea?");
        Assert.Single(ChatManager.Instance.ChatMessageList_World, static line => line.Message == "<color=#FF0000>Tea?");
        WaitForSound(SoundId.ChatSent);
        // Not so fast, and the words stay.
        Say("Or cake?");
        // This second message follows the first too closely and isn't sent. The field must
        // therefore still hold it a second later, whereas a message that is taken empties the
        // field.
        Hand.Wait(1);
        Assert.Equal("Or cake?", Input.Value);
        // Twelve seconds outlast the pause that is kept between two messages. Without them the
        // next words would stay in the field as these did, and the check for an empty field would
        // fail. Say overwrites "Or cake?", so nothing has to be cleared first.
        Hand.Wait(12);
        WaitForSound(SoundId.Chat);
        Say("you idiot");
        Hand.Wait(1);
        Assert.Equal("", Input.Value);
        Hand.Tap("BtnEmoji");
        Hand.Wait(0.5f);
        Hand.Tap("EmojiItem");
        Hand.WaitFor(
            "the sticker",
            static () => ChatManager.Instance.ChatMessageList_World.Exists(static line => ChatRules.IsSticker(line.Message))
        );
        // The channel was open while all these lines came in, so none of them may be left marked
        // as unread.
        Assert.Equal(0, GameEntry.RedDot.GetValue("WorldChat", ChatManager.Instance.ChatStartNode));

        // Another channel has other voices. The connection lasts, however long the player thinks about it.
        Hand.Tap("World");
        Hand.WaitForNode("DialogForm");
        Hand.Wait(1);
        // A scale of 1 means that game time runs on behind the dialog, which is how the rule about
        // the lasting connection is checked.
        Assert.Equal(1, Clock.TimeScale);
        Hand.Tap("BtnConfirm");
        // The channel has no name to wait for here. The change is recognised by the player's own
        // line about tea, which is gone as soon as the list holds the other channel's lines.
        Hand.WaitFor(
            "the other channel",
            static () =>
                !ChatManager.Instance.ChatMessageList_World.Exists(static line => line.Message.Contains("Tea?", StringComparison.Ordinal))
        );
        Hand.Wait(1);
        // A line that came just before all were read anew is among them, and isn't shown twice.
        string seen = FormText.Of(Hand.WaitForNode("ChatForm"), isWhole: false);
        // The event carries a clone of a line that is in the list already. It is another object
        // with the same content, so a form that compared references would show it a second time.
        // Two frames let the event take effect before the text is compared with what was seen.
        GameEntry.Event.Fire(this, WorldChatEventArgs.Create(ChatManager.Instance.ChatMessageList_World[0].Clone()));
        Hand.RunFrame();
        Hand.RunFrame();
        Assert.Equal(seen, FormText.Of(Hand.WaitForNode("ChatForm"), isWhole: false));
        EnterIsland();
        Assert.NotEmpty(ChatManager.Instance.ChatMessageList_World);
        Assert.Empty(Errors);
    }

    [Fact]
    public void An_invitation_keeps_how_it_begins_until_the_player_changes_that()
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = Levels.Of(GameFunctionType.WorldChat);
            player.Data.NickName = "Ada";
            player[CurrencyType.Diamond] = 9999;
        });
        CloseNews();
        // The club is founded by a request instead of through the forms. Its callback asks for the
        // club's data, since SelfClubInfo is what the next step waits for.
        SocialClubMgr.Instance.C_CREATE_CLUB("Spoons", 1, 1, "", 1, static () => SocialClubMgr.Instance.C_CLUB_INFO());
        Hand.WaitFor("the club", static () => SocialClubMgr.Instance.SelfClubInfo != null);
        Hand.Wait(1);
        GameEntry.UI.OpenUIForm(UIFormId.ChatForm, new ChatFormParam(ChatType.World) { shareModel = ShareModel.ClubInvite });
        Hand.Wait(1);
        Assert.Equal("<color=#FF8976>Club Spoons</color>  We have a free chair", Input.Value);
        Hand.Tap("BtnSend");
        Hand.WaitForNode("clubInvide");
        Hand.Wait(12);
        GameEntry.UI.CloseUIForm(UIFormId.ChatForm);
        Hand.Wait(1);
        // The first invitation has been sent, so the form is opened again to get a fresh one with
        // its beginning in place.
        GameEntry.UI.OpenUIForm(UIFormId.ChatForm, new ChatFormParam(ChatType.World) { shareModel = ShareModel.ClubInvite });
        Hand.Wait(1);
        Hand.Tap("chatInput");
        // One Delete at the very start takes away the whole beginning, "<color=#FF8976>Club
        // Spoons</color>" with both spaces after it. Were it removed letter by letter, the field
        // would be left with a broken tag.
        Hand.Press(Key.Home);
        Hand.Press(Key.Delete);
        Assert.Equal("We have a free chair", Input.Value);
        Assert.Empty(Errors);
    }

    [Fact]
    public void Whoever_is_unblocked_is_heard_again_at_once()
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = Levels.Of(GameFunctionType.WorldChat);
            // Both friends say the same word, but not at the same time: 900001 % 10 - 10 gives 9
            // seconds ago, and 900002 gives 8. Evening Breeze has therefore spoken last, which
            // decides the order expected below and whose conversation is open at first.
            foreach (int id in (int[])[c_Friend, c_Friend + 1])
            {
                player.Get<ChatterData>().Friends[id] = new ChatRoomData
                {
                    Lines =
                    {
                        new ChatLineData
                        {
                            Said = new CHAT_MESSAGE
                            {
                                Type = 1,
                                Message = "Hello.",
                                UserId = id,
                                Time = World.Now + id % 10 - 10,
                            },
                        },
                    },
                };
            }
        });
        // The waits below give up after 8 seconds, which bounds how long a friend may take to come
        // back after being unblocked.
        Hand.TimeoutSeconds = 8;
        CloseNews();
        GameEntry.UI.OpenUIForm(UIFormId.ChatForm, new ChatFormParam(ChatType.Friend));
        Hand.WaitForNode("Peachy");
        Hand.WaitForNode("Evening Breeze");
        // Whoever said the last word comes first.
        Assert.Equal(
            ["Evening Breeze", "Peachy"],
            Workbench
                .MiniGamePlayer.FindNodes<Toggle>()
                .Where(static each => each.Name == "FriendChat_FriendItem")
                .Select(static each => each.GetInChildren<Text>()!.Value)
        );
        // Peachy is blocked and unblocked while Evening Breeze's conversation is open. The wait
        // between the two requests makes sure that Peachy was gone, or the last wait would find
        // the old entry and prove nothing.
        ChatManager.Instance.C_BLOCK(ChatRules.Block, c_Friend);
        Hand.WaitFor("silence", static () => Hand.Find("Peachy") == null);
        ChatManager.Instance.C_BLOCK(ChatRules.Unblock, c_Friend);
        Hand.WaitForNode("Peachy");
        // What is being written to somebody isn't meant for the next one, when the conversation ends.
        Input.Value = "Only for ";
        Input.Focus();
        // The field now holds "Only for " and a character that is still being composed, which
        // isn't part of the finished text yet. Both have to go when blocking ends the
        // conversation. The full name is needed because Input means the text field in this class.
        Vantry.Engine.Input.TypeKey(new KeyPress(Key.None, "你", IsComposing: true));
        Hand.Wait(0.2f);
        ChatManager.Instance.C_BLOCK(ChatRules.Block, c_Friend + 1);
        Hand.WaitFor("the other conversation", static () => Hand.Find("Evening Breeze") == null);
        Hand.Wait(0.2f);
        Assert.Equal("", Input.Value);
        // Neither is what is still composed when the chat closes.
        Input.Focus();
        Vantry.Engine.Input.TypeKey(new KeyPress(Key.None, "네", IsComposing: true));
        Hand.Wait(0.2f);
        GameEntry.UI.CloseUIForm(UIFormId.ChatForm);
        Hand.Wait(1);
        // The newcomer is Peachy's user data under another id and name. The clone keeps the friend
        // in the list unchanged, and since no conversation was seeded for this id, it opens
        // without a single line.
        var newcomer = ChatManager.Instance.ChatMessageList_Friend[c_Friend].FriendUserInfo.Clone();
        newcomer.UserId = c_Friend + 2;
        newcomer.NickName = "Newcomer";
        ChatManager.Instance.Call_Friend_Chat(newcomer);
        // The form opens anew for somebody else. The syllable that was being composed when it
        // closed must not turn up in this conversation's field.
        Hand.WaitForNode("Newcomer");
        Hand.Wait(0.2f);
        Assert.Equal("", Input.Value);
        // Where nobody has said anything yet, the player goes on writing.
        Input.Value = "Hello";
        ChatManager.Instance.C_BLOCK(ChatRules.Unblock, c_Friend + 1);
        Hand.WaitForNode("Evening Breeze");
        // Unblocking brings back a conversation that has lines, next to the open one that has
        // none. Text and friend are compared as a pair, because keeping the words while switching
        // to Evening Breeze would address them to the wrong person.
        Assert.Equal(("Hello", c_Friend + 2), (Input.Value, ChatManager.Instance.curChatFriend));
        Assert.Empty(Errors);
    }

    [Fact]
    public void What_a_friend_asks_for_is_given()
    {
        EnterWithTalks();
        var diary = new DaySnapshot("TalkHelp", () => Hand);
        // Peachy has seven lines and the other friend one, yet the value is 2, so the dot counts
        // conversations and not lines. Opening the form shows Peachy's, and 1 is left for the
        // friend who hasn't been looked at.
        Assert.Equal(2, GameEntry.RedDot.GetValue("Friends", ChatManager.Instance.ChatStartNode));
        GameEntry.UI.OpenUIForm(UIFormId.ChatForm, new ChatFormParam(ChatType.Friend));
        diary.RecordForm("What Peachy says", UIFormId.ChatForm);
        // Peachy's last line is 10 seconds old and the other's 100, so index 0 is Peachy, whose
        // conversation is already open. A tap on the open one shows the friend's page instead of
        // switching.
        Hand.TapAt(PlaceOfFriend(0));
        Hand.WaitForNode("FriendInfoForm");
        GameEntry.UI.CloseUIForm(UIFormId.FriendInfoForm);
        Hand.Wait(0.5f);
        Assert.Equal(1, GameEntry.RedDot.GetValue("Friends", ChatManager.Instance.ChatStartNode));
        // This card asks for 10 carrots and has 5, so 5 are still wanted while the player owns 3,
        // and the help is turned down. With the 4 given below there are 3 + 4 = 7. Helping leaves
        // 7 - 5 = 2 and earns 5 coins, one for each carrot.
        TapInRow("ChatForm", 2, "Help");
        Hand.WaitForNode("You don't have that many.");
        ActOnServer(static player =>
        {
            // Give notes in gains what it has handed out, and the push carries that to the client,
            // whose own count is what the test reads afterwards.
            var gains = new RESOURCE();
            player.Give(HomeItemId.Carrot, 4, gains);
            player.Pushes.Add(new User.S_PUSH_RESOURCE { Resource = gains });
        });
        Hand.WaitFor("carrots", static () => GameResourceMgr.GetResourceNum(HomeItemId.Carrot) == 7);
        TapInRow("ChatForm", 2, "Help");
        Hand.WaitFor("the help", static () => GameResourceMgr.GetResourceNum(HomeItemId.Carrot) == 2);
        Assert.Equal(5, UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.DonateCoin));
        Hand.Wait(2);
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        diary.RecordForm("Carrots for Peachy", UIFormId.ChatForm);
        diary.AssertSame();
        Assert.Empty(Errors);
    }

    [Fact]
    public void Words_that_are_held_can_be_copied_or_reported_until_the_buttons_go()
    {
        EnterWithTalks();
        var diary = new DaySnapshot("TalkHeld", () => Hand);
        GameEntry.UI.OpenUIForm(UIFormId.ChatForm, new ChatFormParam(ChatType.Friend));
        Hand.WaitForNode("Corn, again.");
        HoldWords();
        diary.RecordForm("Held", UIFormId.ChatForm);
        // Nothing is tapped here: the buttons go away by themselves after a while. The words have
        // to be held again before they can be copied.
        Hand.WaitFor("nothing to tap", static () => Hand.Find("copy") == null);
        HoldWords();
        string copied = "";
        // The clipboard is a pair of functions, one that reads and one that writes. Both work on a
        // local string here, so copying doesn't touch the clipboard of the machine that runs the
        // test.
        InputField.Clipboard = (() => copied, text => copied = text);
        Hand.Tap("copy");
        Hand.WaitForNode("Copied.");
        // Copying takes both buttons away at once, so the words are held a third time to reach the
        // other one.
        Assert.Null(Hand.Find("copy"));
        HoldWords();
        Hand.Tap("report");
        diary.RecordForm("Reported", UIFormId.ReportForm);
        GameEntry.UI.CloseUIForm(UIFormId.ReportForm);
        Assert.Null(Hand.Find("report"));
        diary.AssertSame();
        Assert.Empty(Errors);

        void HoldWords()
        {
            // Not a double click.
            Hand.Wait(0.5f);
            // A drag from a place to the same place is a press that doesn't move. The pointer
            // stays down until it is released, and the buttons must still be there after that. The
            // place is looked up each time, since the list may have moved.
            var place = Hand.ScreenPointOf("Corn, again.");
            Hand.DragAndHold(place, place, 0.9f);
            Vantry.Engine.Input.Release(0, place);
            Hand.WaitForNode("copy");
        }
    }

    [Fact]
    public void New_stickers_are_unwrapped_first_and_a_conversation_that_was_put_away_comes_back_with_the_next_word()
    {
        const int sticker = 810102;
        EnterWithTalks();
        var diary = new DaySnapshot("TalkStickers", () => Hand);
        GameEntry.UI.OpenUIForm(UIFormId.ChatForm, new ChatFormParam(ChatType.Friend));
        Hand.WaitForNode("Corn, again.");
        ActOnServer(static player =>
        {
            var gains = new RESOURCE();
            player.Give(sticker, 1, gains);
            player.Pushes.Add(new User.S_PUSH_RESOURCE { Resource = gains });
        });
        Hand.WaitFor("its mark", static () => GameEntry.RedDot.GetValue("Emoji", ChatManager.Instance.ChatStartNode) == 1);
        Hand.Tap("BtnEmoji");
        diary.RecordForm("Stickers", UIFormId.ChatForm);
        // The sixth sticker isn't the player's, so a tap tells where to get it instead of sending
        // it. The second one has just been given: its first tap only unwraps it and clears the
        // mark, and the next tap sends it.
        TapSticker(5);
        Hand.WaitForNode("ItemAccessForm");
        GameEntry.UI.CloseUIForm(UIFormId.ItemAccessForm);
        Hand.Wait(0.5f);
        TapSticker(1);
        Hand.Wait(0.5f);
        Assert.Equal(0, GameEntry.RedDot.GetValue("Emoji", ChatManager.Instance.ChatStartNode));
        TapSticker(1);
        Hand.WaitFor(
            "the sticker",
            static () => ChatManager.Instance.ChatMessageList_Friend[c_Friend].MessageList[0].Message == ChatRules.StickerText(sticker)
        );

        // The other one has waited.
        Hand.TapAt(PlaceOfFriend(1));
        // The second click comes at once, when the first has already opened this conversation. On
        // its own, a tap on an open conversation shows the friend's page, so the check below makes
        // sure that a double click doesn't do that.
        Hand.TapImmediately(PlaceOfFriend(1));
        diary.RecordForm("Another friend", UIFormId.ChatForm);
        Assert.False(GameEntry.UI.HasUIForm(UIFormId.FriendInfoForm));
        Assert.Equal(0, GameEntry.RedDot.GetValue("Friends", ChatManager.Instance.ChatStartNode));
        Hand.Tap("m_Delete");
        Hand.WaitFor("one conversation", static () => ChatManager.Instance.ChatMessageList_Friend.Count == 1);
        // Entering again loads the conversations from the server, which shows that the one put
        // away is remembered there and not just hidden on the form.
        EnterIsland();
        Hand.WaitFor("the same after a break", static () => ChatManager.Instance.ChatMessageList_Friend.Count == 1);
        ActOnServer(static player => Chat.LetNeighbourSay(player, c_Friend + 2, "Hello"));
        Hand.WaitFor("two again", static () => ChatManager.Instance.ChatMessageList_Friend.Count == 2);
        // The dot is read at the friend's own node, Friends.900003, so the new word is known to be
        // counted for the conversation that came back.
        Assert.Equal(1, GameEntry.RedDot.GetValue($"Friends.{c_Friend + 2}", ChatManager.Instance.ChatStartNode));
        diary.AssertSame();
        Assert.Empty(Errors);

        // Finds the stickers anew at each call and counts them from 0 in the order in which
        // FindNodes yields them.
        void TapSticker(int index) =>
            Hand.TapAt(
                Hand.ScreenPointOf(Workbench.MiniGamePlayer.FindNodes<Button>().FindAll(static each => each.Name == "EmojiItem")[index])
            );
    }

    [Fact]
    public void Friends_talk_before_the_world_does_and_a_request_runs_out_before_their_eyes()
    {
        EnterIslandAfter(static player =>
        {
            // This level is too low for the world channel, which is why its button is a lock here
            // and tells when it opens. Friends can talk nevertheless.
            player.Data.Level = 8;
            player.Get<FriendsData>().IsKnown = true;
            player.Get<FriendsData>().Ties[c_Friend] = new TieData { Since = World.Now };
            player.Get<ChatterData>().Friends[c_Friend] = new ChatRoomData
            {
                Lines =
                {
                    new ChatLineData
                    {
                        Said = new CHAT_MESSAGE
                        {
                            Type = (int)ClubMessageType.ItemHelp,
                            Message = $"{c_Friend}-1",
                            Message2 = ChatCards.Write(new ChatData_ItemHelp { itemId = HomeItemId.Carrot, quantity = 10 }),
                            UserId = c_Friend,
                            Time = World.Now - 80000,
                        },
                    },
                },
            };
        });
        Hand.Open(UIFormId.FriendsForm);
        Hand.Tap("chat");
        Hand.WaitForNode("Help out");
        Say("Hello.");
        Hand.WaitForNode("Hello.");
        Hand.Tap("worldLockBtn");
        Hand.WaitForNode(Texts.Get("UI/Chat/WorldUnlock"));
        // The request was 80000 seconds old at the start, and 80000 + 6400 = 86400 is a full day,
        // after which it has run out. The form stays open during the skip, so the card has to
        // change without being opened again.
        WallClock.Skip(TimeSpan.FromSeconds(6400));
        Hand.WaitForNode("Run out");
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_thirsty_tree_is_shown_to_a_friend_once()
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = 20;
            player.Data.NickName = "Ada";
            player.Get<FriendsData>().IsKnown = true;
            player.Get<FriendsData>().Ties[c_Friend] = new TieData { Since = World.Now };
        });
        CloseNews();
        var diary = new DaySnapshot("TalkAsking", () => Hand);
        GameEntry.UI.OpenUIForm(UIFormId.ShareToChatForm, new ShareToChatParam(ShareModel.FriendTree));
        diary.RecordForm("Whom to ask", UIFormId.ShareToChatForm);
        Hand.Tap("ShareFriend");
        diary.RecordForm("Asked", UIFormId.ChatForm);
        // The form is opened a second time after asking, and both states are recorded, so the
        // comparison covers how a friend looks before and after being asked.
        GameEntry.UI.CloseUIForm(UIFormId.ChatForm);
        GameEntry.UI.OpenUIForm(UIFormId.ShareToChatForm, new ShareToChatParam(ShareModel.FriendTree));
        diary.RecordForm("Who was asked", UIFormId.ShareToChatForm);
        diary.AssertSame();
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_face_is_tapped_though_somebody_says_something_meanwhile()
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = Levels.Of(GameFunctionType.WorldChat);
            foreach (int id in (int[])[c_Friend, c_Friend + 1])
            {
                player.Get<ChatterData>().Friends[id] = new ChatRoomData
                {
                    Lines =
                    {
                        new ChatLineData
                        {
                            Said = new CHAT_MESSAGE
                            {
                                Type = 1,
                                Message = "Hello.",
                                UserId = id,
                                Time = World.Now + id % 10 - 10,
                            },
                        },
                    },
                };
            }
        });
        CloseNews();
        GameEntry.UI.OpenUIForm(UIFormId.ChatForm, new ChatFormParam(ChatType.World));
        Hand.Wait(1);
        TapWhile("leftHead", "A kettle!", static said => new S_WORLD_CHAT_PUSH { Message = said });
        Hand.WaitForNode("FriendInfoForm");
        GameEntry.UI.CloseUIForm(UIFormId.FriendInfoForm);
        GameEntry.UI.CloseUIForm(UIFormId.ChatForm);
        Hand.Wait(1);
        GameEntry.UI.OpenUIForm(UIFormId.ChatForm, new ChatFormParam(ChatType.Friend));
        Hand.Wait(1);
        // Evening Breeze spoke last, so this is the open conversation. The new line comes from
        // there while the finger is on Peachy, and the release must still switch to Peachy.
        var open = ChatManager.Instance.ChatMessageList_Friend[c_Friend + 1].FriendUserInfo;
        TapWhile(
            "Peachy",
            "A spoon!",
            said => new S_FRIEND_CHAT_PUSH
            {
                UserId = open.UserId,
                FriendUserInfo = open,
                Message = said,
            }
        );
        Hand.WaitFor("the other conversation", static () => ChatManager.Instance.curChatFriend == c_Friend);
        Assert.Empty(Errors);

        // Presses on something, lets a line arrive while the finger is down, and releases at the
        // same place. The push function wraps the line, since the world and a friend send it in
        // different messages.
        void TapWhile(string thing, string words, Func<CHAT_MESSAGE, Google.Protobuf.IMessage> push)
        {
            var place = Hand.ScreenPointOf(thing);
            Vantry.Engine.Input.Press(0, place);
            // The press needs a frame of its own, so that it is taken in by what is below it
            // before the new line can move or rebuild the list.
            Hand.RunFrame();
            ActOnServer(player =>
                player.Pushes.Add(
                    push(
                        new CHAT_MESSAGE
                        {
                            Type = 1,
                            Message = words,
                            UserId = c_Friend + 1,
                            HeadId = 801001,
                            HeadFrameId = 802001,
                            Time = World.Now,
                        }
                    )
                )
            );
            Hand.WaitForNode(words);
            // The release goes to the place that was pressed and isn't looked up again, because a
            // finger doesn't follow a list that moves.
            Vantry.Engine.Input.Release(0, place);
        }
    }

    /// <summary>Peachy asks for many things, and Baker Yuan has said good evening.</summary>
    private void EnterWithTalks()
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = 20;
            player.Data.NickName = "Ada";
            player.Get<FriendsData>().IsKnown = true;
            player.Get<FriendsData>().Ties[c_Friend] = new TieData { Since = World.Now };
            player.Get<FriendsData>().Ties[c_Friend + 2] = new TieData { Since = World.Now };
            // Three carrots are too few for the card that still wants five, and the test about
            // helping counts on from this number.
            player.Get<HomeData>().Goods[HomeItemId.Carrot] = 3;
            (ClubMessageType, string, int)[] cards =
            [
                (ClubMessageType.WaterHelp, ChatCards.Write(new ChatData_WaterHelp { quantity = 1 }), 90000),
                (ClubMessageType.ItemHelp, ChatCards.Write(new ChatData_ItemHelp { itemId = HomeItemId.Carrot, quantity = 10 }), 90000),
                (
                    ClubMessageType.ItemHelp,
                    ChatCards.Write(
                        new ChatData_ItemHelp
                        {
                            itemId = HomeItemId.Carrot,
                            quantity = 10,
                            installedNum = 5,
                            donation = [new ChatData_HelpUser(c_Friend + 2, "")],
                        }
                    ),
                    50
                ),
                (ClubMessageType.WaterHelp, ChatCards.Write(new ChatData_WaterHelp { quantity = 1 }), 40),
                (
                    ClubMessageType.HomeOrderHelp,
                    ChatCards.Write(new ChatData_HomeOrderHelp { itemId = HomeItemId.Carrot, quantity = 4 }),
                    30
                ),
                (
                    ClubMessageType.HomeOrderHelp,
                    ChatCards.Write(
                        new ChatData_HomeOrderHelp
                        {
                            itemId = HomeItemId.Carrot,
                            quantity = 4,
                            status = HelpStatus.Done,
                        }
                    ),
                    20
                ),
                (ClubMessageType.Normal, "Corn, again.", 10),
            ];
            // Each card's last entry is its age in seconds: the first two, at 90000, are past the
            // 86400 after which a request runs out, and the others are fresh. The index becomes
            // part of the key, such as 900001-2 for the carrots of which five are there, and the
            // words go into Message2. A normal line has its words as Message instead, so changing
            // the order of the cards changes both keys and rows.
            player.Get<ChatterData>().Friends[c_Friend] = new ChatRoomData
            {
                Lines =
                {
                    cards.Select(
                        static (card, i) =>
                            new ChatLineData
                            {
                                Said = new CHAT_MESSAGE
                                {
                                    Type = (int)card.Item1,
                                    Message = card.Item1 == ClubMessageType.Normal ? card.Item2 : $"{c_Friend}-{i}",
                                    Message2 = card.Item2,
                                    UserId = c_Friend,
                                    Time = World.Now - card.Item3,
                                },
                            }
                    ),
                },
            };
            // One line, 100 seconds old, puts this friend below Peachy, whose last word is 10
            // seconds old. PlaceOfFriend(1) depends on that.
            player.Get<ChatterData>().Friends[c_Friend + 2] = new ChatRoomData
            {
                Lines =
                {
                    new ChatLineData
                    {
                        Said = new CHAT_MESSAGE
                        {
                            Type = 1,
                            Message = "Evening.",
                            UserId = c_Friend + 2,
                            Time = World.Now - 100,
                        },
                    },
                },
            };
        });
        CloseNews();
    }

    /// <summary>
    /// Index 0 is the friend whose word is the latest. The list is sorted anew when somebody
    /// speaks, so the place has to be asked for just before it is tapped.
    /// </summary>
    private static System.Numerics.Vector2 PlaceOfFriend(int index) =>
        Hand.ScreenPointOf(
            Workbench.MiniGamePlayer.FindNodes<Toggle>().FindAll(static each => each.Name == "FriendChat_FriendItem")[index]
        );

    private void CloseNews()
    {
        // The announcement gets two seconds to come up before it is closed. Closed too early, it
        // would appear later and lie over what the tests tap.
        Hand.Wait(2);
        GameEntry.UI.CloseUIForm(UIFormId.AnnouncementForm);
        Hand.Wait(0.5f);
    }

    /// <summary>
    /// Waits for the field each time it is used, so it needs an open chat form, and always yields
    /// the field of the form that is open now. It hides the engine's Input in this class, which is
    /// therefore written with its namespace.
    /// </summary>
    private InputField Input => (InputField)Hand.WaitForNode("chatInput");

    /// <summary>
    /// Sets the whole text at once, which replaces what was in the field, and taps the button. It
    /// doesn't wait for the message to be sent, as some callers expect it to be held back.
    /// </summary>
    private void Say(string text)
    {
        Input.Value = text;
        Hand.Tap("BtnSend");
    }
}
