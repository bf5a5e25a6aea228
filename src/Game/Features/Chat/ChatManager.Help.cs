using CommonMap;
using GameExpand;

namespace Vantry.Game;

// Requests for help in chats.
public sealed partial class ChatManager
{
    /// <summary>Posts a request for help. Which of the parameters are needed depends on its kind.</summary>
    /// <param name="callback">Called with the tag of the request.</param>
    public void C_CHAT_HELP(
        int applyType,
        int itemId,
        string buildItemId,
        int orderId,
        int prodId,
        ChatType type,
        int friendId,
        Action<string> callback
    )
    {
        var request = new C_CHAT_HELP
        {
            ApplyType = applyType,
            Type = (int)type,
            FriendUserId = type == ChatType.Friend ? friendId : 0,
        };
        if (applyType == ChatRules.Carriage)
        {
            request.BuildItemId = buildItemId;
            request.OrderId = orderId;
            request.ProdId = prodId;
        }
        else if (applyType == ChatRules.Things)
        {
            request.ItemId = itemId;
        }

        Scope.Claim(
            request,
            (S_CHAT_HELP reply) =>
            {
                UserDataManager.Instance.TodayApplyItemHelpCount += reply.ApplyType == ChatRules.Things ? 1 : 0;
                callback(reply.IndexKey);
            }
        );
    }

    /// <summary>Gives the item that a card asks for.</summary>
    public void C_CHAT_HELP_ITEM_LADING(string indexKey, int time, ChatType type, int friendId) =>
        Scope.Claim<S_CHAT_HELP_ITEM_LADING>(
            new C_CHAT_HELP_ITEM_LADING
            {
                IndexKey = indexKey,
                Time = time,
                Type = (int)type,
                FriendUserId = friendId,
            }
        );

    /// <summary>Shares the prices of the player's market stall.</summary>
    public void C_SHARE_ACTIVITY_SOCIAL_MERCHANT(ChatType type, int friendId, Action callback) =>
        Scope.Claim(
            new C_SHARE_ACTIVITY_SOCIAL_MERCHANT { Type = (int)type, FriendUserId = type == ChatType.Friend ? friendId : 0 },
            (S_SHARE_ACTIVITY_SOCIAL_MERCHANT _) => callback()
        );

    /// <summary>Allows friends to load a carriage of a train.</summary>
    public void C_CHAT_HELP_ORDER_STATUS(string buildItemId, int orderId, int prodId, Action callback) =>
        Scope.Ask(
            new C_CHAT_HELP_ORDER_STATUS
            {
                BuildItemId = buildItemId,
                OrderId = orderId,
                ProdId = prodId,
            },
            (S_CHAT_HELP_ORDER_STATUS reply) =>
            {
                UserDataManager.Instance.TodayApplyOrderHelpCount = reply.TodayApplyOrderHelpCount;
                callback();
            }
        );

    // Updates the card in every chat that contains it.
    private void OnHelpChanged(CHAT_MESSAGE message)
    {
        foreach (
            var list in ChatMessageList_Friend
                .Values.Concat(chatMessageList_Friend_Remove.Values)
                .Select(static chat => (IList<CHAT_MESSAGE>)chat.MessageList)
                .Append(ChatMessageList_Club)
        )
        {
            for (int i = 0; i < list.Count; i++)
            {
                if (list[i].Type == message.Type && list[i].Message == message.Message)
                {
                    list[i] = message;
                }
            }
        }

        if (
            message.Type == (int)ClubMessageType.ItemHelp
            && message.UserId == UserDataManager.Instance.GetUserId()
            && ChatCards.Read<ChatData_ItemHelp>(message.Message2) is { } card
        )
        {
            ChatTipForm.ShowItemHelp(card);
        }

        GameEntry.Event.Fire(this, ChatChangeStateEventArgs.Create(message));
    }
}
