/*
 * Drives the chat form through its input and buttons and compares what is shown with what
 * ChatManager holds. The tests cover the world channel, a club invitation and blocked friends.
 * Each closes the announcement first through CloseNews, and whatever is said goes through Input
 * and Say, which need the chat form open.
 */
using CommonMap;
using Vantry.Config;
using Vantry.Engine;
using Vantry.Game;
using Vantry.Server;

namespace Vantry.Tests.Game;

/// <summary>Chats as a player uses them.</summary>
public sealed class TalkTest : PlayTest
{
    private const int c_Friend = 900001;

    [Fact]
    public void The_player_says_something_to_everybody_and_is_answered()
    {
        EnterAfter(static player => player.Data.Level = 9);
        CloseNews();
        Hand.Tap("m_LeftChatEnter");
        Hand.Get("ChatForm");
        Hand.Wait(1);
        // The neighbours have been at it for a while.
        Assert.NotEmpty(ChatManager.Instance.ChatMessageList_World);
        Say("<color=#FF0000>Tea?");
        // The label shows ‹ for the first <, so there is no colour tag left to obey, while the
        // stored message keeps what was typed.
        Hand.Get("‹color=#FF0000>Tea?");
        Assert.Single(ChatManager.Instance.ChatMessageList_World, static line => line.Message == "<color=#FF0000>Tea?");
        // Not so fast, and the words stay.
        Say("Or cake?");
        Hand.Wait(1);
        // A line that is refused stays in the input and one that is accepted empties it; the
        // checks here tell the two apart by that.
        Assert.Equal("Or cake?", Input.Value);
        // Long enough for the next line not to be refused as too fast.
        Hand.Wait(12);
        Say("you idiot");
        Hand.Wait(1);
        Assert.Equal("", Input.Value);
        Hand.Tap("BtnEmoji");
        Hand.Wait(0.5f);
        Hand.Tap("EmojiItem");
        Hand.WaitFor("the sticker", static () => ChatManager.Instance.ChatMessageList_World.Exists(static line => ChatRules.IsSticker(line.Message)));
        Assert.Equal(0, GameEntry.RedDot.GetValue("WorldChat", ChatManager.Instance.ChatStartNode));

        // Another channel has other voices.
        Hand.Tap("World");
        Hand.Get("DialogForm");
        Hand.Wait(1);
        Hand.Tap("BtnConfirm");
        // The player's own line serves as the mark: once it is gone from the list, the list is
        // that of the other channel.
        Hand.WaitFor("the other channel", static () => !ChatManager.Instance.ChatMessageList_World.Exists(static line => line.Message.Contains("Tea?", StringComparison.Ordinal)));
        Hand.Wait(1);
        Enter();
        Assert.NotEmpty(ChatManager.Instance.ChatMessageList_World);
        Assert.Empty(Errors);
    }

    [Fact]
    public void An_invitation_keeps_how_it_begins_until_the_player_changes_that()
    {
        EnterAfter(static player =>
        {
            (player.Data.Level, player.Data.NickName) = (14, "Ada");
            player[CurrencyType.Diamond] = 9999;
        });
        CloseNews();
        // The club's details are asked for only in the callback, when the club exists.
        SocialClubMgr.Instance.C_CREATE_CLUB("Spoons", 1, 1, "", 1, static () => SocialClubMgr.Instance.C_CLUB_INFO());
        Hand.WaitFor("the club", static () => SocialClubMgr.Instance.SelfClubInfo != null);
        Hand.Wait(1);
        GameEntry.UI.OpenUIForm(UIFormId.ChatForm, new ChatFormParam(ChatType.World) { shareModel = ShareModel.ClubInvite });
        Hand.Wait(1);
        Assert.Equal("<color=#FF8976>Club Spoons</color>  We have a free chair", Input.Value);
        Hand.Tap("BtnSend");
        Hand.Get("clubInvide");
        Hand.Wait(12);
        GameEntry.UI.CloseUIForm(UIFormId.ChatForm);
        Hand.Wait(1);
        GameEntry.UI.OpenUIForm(UIFormId.ChatForm, new ChatFormParam(ChatType.World) { shareModel = ShareModel.ClubInvite });
        Hand.Wait(1);
        Hand.Tap("chatInput");
        // With the cursor at the start, a single Delete takes away the whole coloured beginning
        // along with its two spaces, not just one character.
        Hand.Press(Key.Home);
        Hand.Press(Key.Delete);
        Assert.Equal("We have a free chair", Input.Value);
        Assert.Empty(Errors);
    }

    [Fact]
    public void Whoever_is_unblocked_is_heard_again_at_once()
    {
        EnterAfter(static player =>
        {
            player.Data.Level = 14;
            // The lines are 1 and 2 older than now (900001 % 10 and 900002 % 10), so the two
            // friends never share a time.
            foreach (int id in (int[])[c_Friend, c_Friend + 1])
            {
                player.Of<ChatterData>().Friends[id] = new ChatRoomData
                {
                    Lines = { new ChatLineData { Said = new CHAT_MESSAGE { Type = 1, Message = "Hello.", UserId = id, Time = World.Now - id % 10 } } }
                };
            }
        });
        Hand.Patience = 8;
        CloseNews();
        GameEntry.UI.OpenUIForm(UIFormId.ChatForm, new ChatFormParam(ChatType.Friend));
        Hand.Get("Peachy");
        Hand.Get("Evenin...");
        ChatManager.Instance.C_BLOCK(ChatRules.Block, c_Friend);
        // The form stays open throughout, so the friend has to vanish from it and come back
        // without a new opening.
        Hand.WaitFor("silence", static () => Workbench.Hand.Find("Peachy") == null);
        ChatManager.Instance.C_BLOCK(ChatRules.Unblock, c_Friend);
        Hand.Get("Peachy");
        Assert.Empty(Errors);
    }

    private void CloseNews()
    {
        Hand.Wait(2);
        GameEntry.UI.CloseUIForm(UIFormId.AnnouncementForm);
        Hand.Wait(0.5f);
    }

    private InputField Input => (InputField)Hand.Get("chatInput");

    private void Say(string text)
    {
        Input.Value = text;
        Hand.Tap("BtnSend");
    }
}
