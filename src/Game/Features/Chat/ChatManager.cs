using GameExpand;

namespace Vantry.Game;

/// <param name="chatType">The channel that is open at first.</param>
public sealed record ChatFormParam(ChatType chatType);

/// <summary>A request or an invitation, and the chat in which it is to be posted.</summary>
public sealed record ShareToChatParam(ShareModel ShareModel)
{
    public int ItemId { get; init; }

    // A carriage of a train that needs help.
    public string BuildItemId { get; init; } = "";
    public int OrderId { get; init; }
    public int ProdId { get; init; }

    /// <summary>Gets the mark of the message.</summary>
    public Action<string>? Callback { get; init; }
}

/// <summary>What players say to each other.</summary>
public sealed class ChatManager : MonoSingLeton<ChatManager>
{
    /// <summary>The marks of all channels hang below it.</summary>
    public RedDotNode ChatStartNode { get; } = GameEntry.RedDot.GetOrAddNode("Chat");

    /// <summary>Emojis that the player hasn't seen yet.</summary>
    public List<int> waitUnlockEmojiList { get; } = [];

    /// <summary>The player doesn't want to hear from this one.</summary>
    public bool isBlocked(int userId) => false;

    /// <summary>Reads what was said in the player's club.</summary>
    public void C_CLUB_CHAT_HISTORY(Action callback) => callback();

    /// <summary>The player has no club any more.</summary>
    public void ClearClubChat()
    {
    }

    /// <summary>Asks others for help with something. What is needed goes by the kind of help.</summary>
    /// <param name="callback">Gets the mark of the request.</param>
    public void C_CHAT_HELP(int applyType, int itemId, string buildItemId, int orderId, int prodId, ChatType type, int friendId, Action<string> callback)
    {
    }

    /// <summary>Lets friends load a carriage of a train.</summary>
    public void C_CHAT_HELP_ORDER_STATUS(string buildItemId, int orderId, int prodId, Action callback) => Scope.Ask(
        new C_CHAT_HELP_ORDER_STATUS { BuildItemId = buildItemId, OrderId = orderId, ProdId = prodId }, (S_CHAT_HELP_ORDER_STATUS reply) =>
        {
            UserDataManager.Instance.TodayApplyOrderHelpCount = reply.TodayApplyOrderHelpCount;
            callback();
        });
}
