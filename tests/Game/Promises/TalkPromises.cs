/*
 * Prepares a letter with a reward and a conversation with one friend, then registers what should
 * happen to letters and chats. The setup writes to the server's data, while the actions and checks
 * go through MailManager and ChatManager.
 */
using CommonMap;
using Vantry.Config;
using Vantry.Game;
using Vantry.Server;

namespace Vantry.Tests.Game;

/// <summary>Letters and chats.</summary>
internal sealed class TalkPromises : Promises
{
    private const int c_Kind = 12;
    private const int c_RemovedFriend = 900030;

    public TalkPromises()
    {
        AddSetup(static player =>
        {
            // Carries three diamonds, so there is something to take; the letter sent for the form
            // update below has no goods.
            Mail.Send(player, c_Kind, [new Goods((int)CurrencyType.Diamond, 3)]);
            // Gives RemoveFriendChat a conversation to remove, with one line said 60 seconds ago.
            player.Get<ChatterData>().Friends[c_RemovedFriend] = new ChatRoomData
            {
                Lines =
                {
                    new ChatLineData
                    {
                        Said = new CHAT_MESSAGE
                        {
                            Type = 1,
                            Message = "Hello.",
                            UserId = c_RemovedFriend,
                            Time = World.Now - 60,
                        },
                    },
                },
            };
        });
        ExpectFormUpdate(UIFormId.MailForm, static (player, _) => Mail.Send(player, c_Kind));
        // False while a single letter is untaken, true once all are taken, and also true for an
        // empty list.
        ExpectRetryWorks(
            UIFormId.MailForm,
            "m_BtnGetAll",
            static () => MailManager.Instance.mailList.TrueForAll(MailManager.IsTaken),
            isNextShown: true
        );
        AddPlayerAction(static () => ChatManager.Instance.RemoveFriendChat(c_RemovedFriend));
        AddPlayerAction(static () => ChatManager.Instance.C_WORLD_CHAT("Is the kettle on?"));
        ExpectStateKept(
            "letters",
            static () => MailManager.Instance.mailList.Select(static mail => (mail.MailId, mail.Title, mail.IsRead, mail.RewardStatus))
        );
        // Narrowed to the one friend, so the result is a single id or nothing.
        ExpectStateKept(
            "conversations",
            static () => ChatManager.Instance.ChatMessageList_Friend.Keys.Where(static id => id == c_RemovedFriend)
        );
        // Keeps the player's own lines, as others may write to the same channel.
        ExpectStateKept(
            "what was said",
            static () =>
                ChatManager
                    .Instance.ChatMessageList_World.Where(static line => line.UserId == UserDataManager.Instance.GetUserId())
                    .Select(static line => (line.Time, line.Message))
        );
    }
}
