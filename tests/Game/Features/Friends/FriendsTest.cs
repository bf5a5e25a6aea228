/*
 * Plays the friends page, a friend's card and the gift pages from the player's side, against a
 * server whose state is laid out first. A test writes ties, gifts or chat lines into the player's
 * data as it enters the island, then acts through Hand, or through FriendManager where no page is
 * needed. Answers come later, so a step that depends on one waits for a node, a count or a dot
 * before the next begins. The longer tests also record forms in a DaySnapshot along the way and
 * compare them at the end with AssertSame.
 */
using System.Collections.Concurrent;
using CommonMap;
using Google.Protobuf;
using Vantry.Config;
using Vantry.Engine;
using Vantry.Game;
using Vantry.Protocol;
using Vantry.Server;

namespace Vantry.Tests.Game;

/// <summary>Friends as a player has them: some knock, some are looked for, some go.</summary>
public sealed class FriendsTest : PlayTest
{
    /// <summary>
    /// The numbers from here to c_LastFriend are friends (three), those after it up to c_LastAtDoor
    /// have asked and wait (four). The tests count on these sums, so moving a bound changes the
    /// expected numbers too.
    /// </summary>
    private const int c_Friend = 900001;
    private const int c_LastFriend = 900003;
    private const int c_LastAtDoor = 900007;
    /// <summary>
    /// Lies outside the range above, so there is no tie with this one until the player asks.
    /// </summary>
    private const int c_Stranger = 900010;

    private static FriendManager Friends => FriendManager.Instance;

    [Fact]
    public void Some_are_let_in_some_looked_for_and_one_is_parted_with()
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = 20;
            player.Data.NickName = "Ada";
            // Nobody else knocks.
            player.Get<FriendsData>().IsKnown = true;
            for (int id = c_Friend; id <= c_LastAtDoor; id++)
            {
                // Since makes a tie a friendship, AskedAt alone makes it a request. The requests
                // are 60 apart: 900004 asked 180 before now, 900007 just now, which gives them a
                // fixed order in the recorded pages. Only the first friend has any closeness.
                player.Get<FriendsData>().Ties[id] =
                    id <= c_LastFriend
                        ? new TieData { Since = World.Now, Closeness = id == c_Friend ? 100 : 0 }
                        : new TieData { AskedAt = World.Now - (c_LastAtDoor - id) * 60 };
            }
        });
        var diary = new DaySnapshot("Friends", () => Hand);
        Hand.Open(UIFormId.FriendsForm);
        diary.RecordForm("Three friends", UIFormId.FriendsForm);
        Hand.Tap("m_ManageBtn");
        diary.RecordForm("Who may go", UIFormId.FriendsForm);
        // Nothing has been written yet, so the search only answers with a hint.
        Hand.Tap("Search");
        Hand.WaitForNode("Write a name or a number first.");
        Hand.Tap("m_UidInputForFriend");
        Hand.Type($"{c_LastFriend}");
        Hand.Tap("Search");
        diary.RecordForm("One by number", UIFormId.FriendsForm);
        // The search has narrowed the page to c_LastFriend, so the delete button that is tapped
        // belongs to that one.
        Hand.Tap("delete");
        Hand.WaitForNode("DialogForm");
        Hand.Wait(1);
        Hand.Tap("BtnConfirm");
        Hand.WaitFor("two friends", static () => Friends.FriendsCount == 2);
        Hand.Tap("m_OutManageBtn");
        diary.RecordForm("One has gone", UIFormId.FriendsForm);

        Hand.Tap("Requests");
        diary.RecordForm("Four knock", UIFormId.FriendsForm);
        Hand.Tap("pass");
        Hand.WaitForNode("A new friend. The island has grown by one.");
        diary.RecordForm("One let in", UIFormId.FriendsForm);
        Hand.Tap("ignore");
        Hand.WaitForNode("Not this time. They won't know.");
        diary.RecordForm("One sent home", UIFormId.FriendsForm);
        Hand.Tap("Let all in");
        Hand.WaitForNode("DialogForm");
        Hand.Wait(1);
        Hand.Tap("BtnConfirm");
        Hand.WaitForNode("All of them are friends now.");
        diary.RecordForm("All let in", UIFormId.FriendsForm);
        // Three friends less the one who was parted with are 2, one let in alone makes 3, and of
        // the four requests one was sent home, so the last two make 5.
        Assert.Equal(5, Friends.FriendsCount);
        Hand.TabsOf(Hand.WaitForNode("FriendsForm"))[0].IsOn = true;
        diary.RecordForm("Those who are there come first, then whoever has just left", UIFormId.FriendsForm);

        // Others are suggested, and others than those after a while.
        Hand.Tap("Neighbours");
        Hand.WaitFor("suggestions", static () => Friends.RecommendList.Count == 10);
        // Copied into an array, since the list itself is compared with these numbers after it has
        // changed. SequenceEqual also looks at the order.
        int[] first = [.. Friends.RecommendList.Select(static each => each.UserId)];
        Hand.Tap("m_RecommendBtn");
        Hand.WaitFor("others", () => !first.SequenceEqual(Friends.RecommendList.Select(static each => each.UserId)));
        // The button is gone once it has been used. Further down the test waits until it is back
        // before tapping it again.
        Assert.Null(Hand.Find("m_RecommendBtn"));
        Hand.Tap("m_UidInput");
        Hand.Type($"{c_Stranger}");
        // Enter starts the search here, where the friends' tab used its button.
        Hand.Press(Key.Enter);
        diary.RecordForm("Found", UIFormId.FriendsForm);
        Hand.Tap("add");
        diary.RecordForm("Asked", UIFormId.FriendsForm);
        // Whoever agrees meanwhile is visited there, and not asked again.
        ActOnServer(static player =>
            Vantry.Server.Feature.Answer(
                player.People[c_Stranger],
                MessageTypes.IdOf<GameExpand.C_FRIEND_APPLY>(),
                new GameExpand.C_FRIEND_APPLY { FriendUserId = $"{player.UserId}" }.ToByteArray()
            )
        );
        Hand.WaitForNode("visit");
        Hand.WaitForNode("m_RecommendBtn");
        Hand.Tap("m_RecommendBtn");
        // Counts the rows in the list on the page and not RecommendList, so the page must have
        // gone from the one found person back to ten suggestions.
        Hand.WaitFor("suggestions again", static () => Hand.Find("FriendsForm")!.GetInChildren<ListView>()!.Count == 10);
        diary.AssertSame();
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_parting_leaves_the_others_where_they_are()
    {
        // Enough rows that the list can be scrolled to 700 and still be there with one row less.
        const int many = 24;
        EnterIslandAfter(static player =>
        {
            player.Data.Level = 20;
            player.Get<FriendsData>().IsKnown = true;
            for (int id = c_Friend; id < c_Friend + many; id++)
            {
                player.Get<FriendsData>().Ties[id] = new TieData { Since = World.Now };
            }
        });
        Hand.Open(UIFormId.FriendsForm);
        Hand.WaitFor("all friends", static () => Hand.Find("FriendsForm")!.GetInChildren<ListView>()!.Count == many);
        var list = Hand.Find("FriendsForm")!.GetInChildren<ListView>()!;
        list.Offset = 700;
        // Taken before the parting, in the order the manager holds them. The last one goes, so
        // before[..^1] is what must remain, in the same order.
        int[] before = [.. Friends.FriendsList.Select(static friend => friend.UserId)];
        Friends.C_FRIEND_DELETE(before[^1]);
        Hand.WaitFor("one less", () => list.Count == many - 1);
        // The count changes first. The extra second leaves time for a late jump of the list to
        // show before the offset is checked.
        Hand.Wait(1);
        Assert.Equal(before[..^1], Friends.FriendsList.Select(static friend => friend.UserId));
        Assert.Equal(700, list.Offset);
    }

    [Fact]
    public void Whoever_was_let_in_leaves_no_dot_though_the_page_was_closed_at_once()
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = 20;
            player.Get<FriendsData>().Ties[c_Friend] = new TieData { AskedAt = World.Now };
        });
        // GetOrAddChild also works before the node exists, so the wait can begin before the
        // request has reached the client.
        var door = Friends.StartNode.GetOrAddChild("ApplyList");
        Hand.WaitFor("somebody at the door", () => door.Value > 0);
        // Accepts through the manager with a callback that does nothing and no page open. Whatever
        // clears the dot must therefore happen without the page's help.
        Friends.C_FRIEND_APPLY_AUTH(c_Friend, FriendRules.Accept, static _ => { });
        Hand.WaitFor("nobody at the door", () => door.Value == 0);
        Assert.True(Friends.isFriend(c_Friend));
    }

    [Fact]
    public void Gifts_and_their_list_lead_to_each_other_as_often_as_one_likes_and_back()
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = 20;
            player.Get<FriendsData>().Ties[c_Friend] = new TieData { Since = World.Now };
            player
                .Get<GiftsData>()
                .Received.Add(
                    new GiftData
                    {
                        UserId = c_Friend,
                        At = World.Now,
                        Type = GiftRules.Own,
                        Parts = { [World.Tables.DTFriendsGift.DataList[0].ItemID] = 1 },
                    }
                );
        });
        FriendManager.OpenGiftLog();
        // Goes round twice, because a form that was stacked again instead of being brought back
        // would only show from the second round on.
        for (int time = 0; time < 2; time++)
        {
            Hand.Tap("ReturnGift");
            Hand.WaitFor("the gifts", static () => Top() is FriendGiftForm);
            Hand.Wait(1);
            Hand.Tap("Gifts received");
            Hand.WaitFor("their list", static () => Top() is FriendGiftLogForm);
            Hand.Wait(1);
        }

        // After two rounds, closing one list and one gift form must leave the group empty. Had
        // either been opened twice, another form would come up here.
        GameEntry.UI.CloseUIForm(UIFormId.FriendGiftLogForm);
        Assert.IsType<FriendGiftForm>(Top());
        GameEntry.UI.CloseUIForm(UIFormId.FriendGiftForm);
        Assert.Null(Top());
        Assert.Empty(Errors);

        // Looks at the Default group alone, so dialogs in other groups don't count.
        static UIForm? Top() => GameEntry.UI.GetUIGroup(UIGroupId.Default).CurrentUIForm;
    }

    [Fact]
    public void A_friends_card_leads_to_gifts_a_report_and_goodbye()
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = 20;
            player.Data.NickName = "Ada";
            player[CurrencyType.FriendsCoin] = 40;
            player.Get<FriendsData>().IsKnown = true;
            // Close enough to the next level that a single bought gift reaches it further down.
            player.Get<FriendsData>().Ties[c_Friend] = new TieData { Since = World.Now, Closeness = 36 };
            // One line of chat gives the friend an entry in the chat list, so that its removal at
            // the parting can be seen.
            player.Get<ChatterData>().Friends[c_Friend] = new ChatRoomData
            {
                Lines =
                {
                    new ChatLineData
                    {
                        Said = new CHAT_MESSAGE
                        {
                            Type = 1,
                            Message = "Corn?",
                            UserId = c_Friend,
                            Time = World.Now,
                        },
                    },
                },
            };
        });
        var diary = new DaySnapshot("FriendsCard", () => Hand);
        Hand.Open(UIFormId.FriendsForm);
        Hand.Tap("PlayerHead");
        diary.RecordForm("A friend", UIFormId.FriendInfoForm);
        Hand.Tap("m_MoreBtn");
        diary.RecordForm("More", UIFormId.FriendInfoForm);
        Hand.Tap("m_BlockBtn");
        Hand.WaitForNode("m_CancelBlockBtn");
        Assert.Contains(c_Friend, ChatManager.Instance.BlockUserId);
        Hand.Tap("m_CancelBlockBtn");
        Hand.WaitForNode("m_BlockBtn");
        Assert.Empty(ChatManager.Instance.BlockUserId);
        Hand.Tap("ReportOnClick");
        diary.RecordForm("A report", UIFormId.ReportForm);
        // No reason is ticked yet, so the report isn't sent and the form stays open with a hint.
        Hand.Tap("BtnReport");
        Hand.WaitForNode("Tick what was wrong.");
        Hand.Tap("reason2");
        Hand.Tap("reason4");
        Hand.Tap("reportInputField");
        Hand.Type("Corn, all day.");
        diary.RecordForm("What was wrong", UIFormId.ReportForm);
        // A concurrent queue, as the server may write its log from another thread than the one
        // that runs the test.
        var log = new ConcurrentQueue<string>();
        ServerLog.Written += log.Enqueue;
        Hand.Tap("BtnReport");
        Hand.WaitFor("the report", static () => !GameEntry.UI.HasUIForm(UIFormId.ReportForm));
        // The delegate made here equals the one added above, having the same target and method, so
        // this removes it. The event is static and would otherwise keep the queue beyond the test.
        ServerLog.Written -= log.Enqueue;
        // The two ticked reasons arrive as "2, 4", and the written words come after the empty
        // quotes.
        Assert.Contains(
            log,
            static line => line.Contains($"reports player {c_Friend} for 2, 4: \"\" Corn, all day.", StringComparison.Ordinal)
        );
        Assert.Null(Hand.Find("m_BlockBtn"));

        // Something that is bought on the spot brings the two to the next level, and that its gift.
        Hand.Tap("m_GiftBtn");
        diary.RecordForm("Gifts", UIFormId.FriendGiftForm);
        Hand.Tap("Buy one");
        diary.RecordForm("For coins", UIFormId.FriendGiftForm);
        Hand.Tap("Buy1");
        Hand.WaitForNode("ItemInterfaceForm");
        diary.RecordForm("How many", UIFormId.ItemInterfaceForm);
        Hand.Tap("BtnExchangeBuy");
        Hand.WaitForNode("FriendIntimacyLevelUpForm");
        diary.RecordForm("Closer", UIFormId.FriendIntimacyLevelUpForm);
        Hand.Tap("BtnConfirm");
        Hand.Tap("Closeness");
        // What they have gained floats away.
        Hand.Wait(2);
        diary.RecordForm("What it brings", UIFormId.FriendGiftForm);
        // The new level has a reward that hasn't been fetched, which leaves one dot under this
        // friend's own number. After the parting the sum above it must be 0 again.
        Assert.Equal(1, GameEntry.RedDot.GetValue($"Friends.IntimacyLevel.{c_Friend}"));
        GameEntry.UI.CloseUIForm(UIFormId.FriendGiftForm);
        diary.RecordForm("Closer than before", UIFormId.FriendInfoForm);

        Assert.Equal([c_Friend], ChatManager.Instance.ChatMessageList_Friend.Keys);
        Hand.Tap("m_MoreBtn");
        Hand.Tap("m_DelBtn");
        Hand.WaitForNode("DialogForm");
        Hand.Wait(1);
        Hand.Tap("BtnConfirm");
        Hand.WaitFor("nobody", static () => Friends.FriendsCount == 0);
        // What they said goes with them, and so does its mark.
        Assert.Empty(ChatManager.Instance.ChatMessageList_Friend);
        Assert.Equal(0, GameEntry.RedDot.GetValue($"Friends.{c_Friend}", ChatManager.Instance.ChatStartNode));
        diary.RecordForm("A stranger", UIFormId.FriendInfoForm);
        Assert.Equal(0, GameEntry.RedDot.GetValue("Friends.IntimacyLevel"));
        Hand.Tap("m_AddBtn");
        // The button goes once the request is sent, so the card must not be closed before that.
        Hand.WaitFor("the letter", static () => Hand.Find("m_AddBtn") == null);
        GameEntry.UI.CloseUIForm(UIFormId.FriendInfoForm);
        diary.RecordForm("Nobody left", UIFormId.FriendsForm);
        diary.AssertSame();
        Assert.Empty(Errors);
    }
}
