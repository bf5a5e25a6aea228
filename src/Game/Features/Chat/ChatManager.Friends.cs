using CommonMap;
using GameExpand;

namespace Vantry.Game;

// Conversations with friends, and blocked players.
public sealed partial class ChatManager
{
    // Hidden conversations: deleted ones, those with blocked players, and those beyond the limit. Each returns with its next message.
    private readonly Dictionary<int, FRIEND_CHAT_INFO> chatMessageList_Friend_Remove = [];
    private readonly HashSet<int> removeUserId = [];

    public Dictionary<int, FRIEND_CHAT_INFO> ChatMessageList_Friend { get; } = [];
    public List<int> BlockUserId { get; } = [];

    /// <summary>The friend whose conversation is open; 0 for none.</summary>
    public int curChatFriend { get; set; }

    /// <summary>Whether the player has blocked this one.</summary>
    public bool isBlocked(int userId) => BlockUserId.Contains(userId);

    public void GetBlockInfo(Action? callback = null) =>
        Scope.Ask(
            new C_BLOCK_INFO(),
            (S_BLOCK_INFO reply) =>
            {
                BlockUserId.Clear();
                BlockUserId.AddRange(reply.BlockUserIds);
                BlockUserId.ForEach(Hide);
                callback?.Invoke();
            }
        );

    /// <param name="type">1 blocks, 2 unblocks.</param>
    public void C_BLOCK(int type, int userId, Action<int, int>? callback = null) =>
        Scope.Claim(
            new C_BLOCK { Type = type, FriendUserId = userId },
            (S_BLOCK reply) =>
            {
                int id = reply.FriendUserId;
                BlockUserId.RemoveAll(each => each == id);
                if (reply.Type == ChatRules.Block)
                {
                    BlockUserId.Add(id);
                    Hide(id);
                    FireEvent();
                }
                else
                {
                    // After the unblocking, messages that were sent in the meantime are loaded.
                    removeUserId.Remove(id);
                    SettingManager.SetRemoveFriendChatId(removeUserId);
                    ReadAllChats(FireEvent);
                }

                callback?.Invoke(reply.Type, id);

                void FireEvent() => GameEntry.Event.Fire(this, BlockEventArgs.Create(reply.Type, id));
            }
        );

    public void C_FRIEND_CHAT_INFO(Action? callback = null) =>
        Scope.Ask(
            new C_FRIEND_CHAT_INFO(),
            (S_FRIEND_CHAT_INFO reply) =>
            {
                var open = ChatMessageList_Friend.GetValueOrDefault(curChatFriend);
                ChatMessageList_Friend.Clear();
                removeUserId.UnionWith(
                    SettingManager
                        .RemoveFriendChatIDs.Split('|')
                        .Select(static part => int.TryParse(part, CultureInfo.InvariantCulture, out int id) ? id : 0)
                        .Where(static id => id != 0)
                );
                foreach (var chat in reply.List)
                {
                    ChatMessageList_Friend.TryAdd(chat.FriendUserId, chat);
                }

                // The server knows no conversation in which nobody has said anything yet.
                if (open is { MessageList.Count: 0 })
                {
                    ChatMessageList_Friend.TryAdd(open.FriendUserId, open);
                }

                foreach (
                    var chat in ChatMessageList_Friend
                        .Values.Where(chat => isBlocked(chat.FriendUserId) || removeUserId.Contains(chat.FriendUserId))
                        .ToArray()
                )
                {
                    // A message has arrived since the conversation was deleted.
                    if (
                        !isBlocked(chat.FriendUserId)
                        && chat.MessageList.Any(message => message.Time > SettingManager.GetFriendChatRedTip(chat.FriendUserId))
                    )
                    {
                        removeUserId.Remove(chat.FriendUserId);
                    }
                    else
                    {
                        Hide(chat.FriendUserId);
                    }
                }

                SettingManager.SetRemoveFriendChatId(removeUserId);
                CheckFriendChatCount();
                callback?.Invoke();
            }
        );

    public void C_FRIEND_CHAT(int friendId, string message, Action? onFailed = null)
    {
        curChatFriend = friendId;
        m_Sent[ChatType.Friend] = Scope.Ask(
            new C_FRIEND_CHAT { FriendUserId = friendId, Message = message },
            (S_FRIEND_CHAT _) => lastFriendChatTime = Now,
            onFailed
        );
    }

    /// <summary>Opens the conversation with a friend.</summary>
    public void Call_Friend_Chat(USER_LIST_PROFILE_INFO friend, ChatFormParam? param = null)
    {
        Show(friend);
        curChatFriend = friend.UserId;
        CheckFriendChatCount();
        GameEntry.UI.OpenUIForm(UIFormId.ChatForm, param ?? new ChatFormParam(ChatType.Friend));
    }

    /// <summary>Hides a conversation until its next message.</summary>
    public void RemoveFriendChat(int friendId)
    {
        if (ChatMessageList_Friend.TryGetValue(friendId, out var chat))
        {
            SettingManager.SetFriendChatRedTip(friendId, chat.MessageList.Select(static message => message.Time).Append((int)Now).Max());
            Hide(friendId);
            removeUserId.Add(friendId);
            SettingManager.SetRemoveFriendChatId(removeUserId);
            GameEntry.Event.Fire(this, RemoveFriendChatEventArgs.Create(friendId));
        }
    }

    /// <summary>Removes the conversation with a player who is no longer a friend, as the server does.</summary>
    public void DeleteConversation(int userId)
    {
        Hide(userId);
        if (chatMessageList_Friend_Remove.Remove(userId))
        {
            GameEntry.Event.Fire(this, RemoveFriendChatEventArgs.Create(userId));
        }
    }

    /// <summary>Hides the conversations beyond the limit, beginning with those that have been quiet for longest.</summary>
    public void CheckFriendChatCount()
    {
        int excess = ChatMessageList_Friend.Count - GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.FriendSpeakLimit;
        foreach (
            var chat in SortByLastMessageTime_NoLinq(ChatMessageList_Friend)
                .Reverse()
                .Where(chat => chat.FriendUserId != curChatFriend)
                .Take(excess)
                .ToArray()
        )
        {
            Hide(chat.FriendUserId);
            GameEntry.Event.Fire(this, NewFriendChatEventArgs.Create(chat.FriendUserId));
        }
    }

    /// <summary>Sorts conversations by their last message, the latest first.</summary>
    public static IEnumerable<FRIEND_CHAT_INFO> SortByLastMessageTime_NoLinq(Dictionary<int, FRIEND_CHAT_INFO> chats) =>
        chats.Values.OrderByDescending(static chat => chat.MessageList.FirstOrDefault()?.Time ?? 0);

    private void ReadFriendChats() =>
        C_FRIEND_CHAT_INFO(() =>
        {
            foreach (var chat in ChatMessageList_Friend.Values)
            {
                MarkFriendUnread(chat);
            }
        });

    private void MarkFriendUnread(FRIEND_CHAT_INFO chat) =>
        MarkUnread($"{c_Friends}.{chat.FriendUserId}", chat.MessageList, SettingManager.GetFriendChatRedTip(chat.FriendUserId));

    private void Hide(int friendId)
    {
        if (ChatMessageList_Friend.Remove(friendId, out var chat))
        {
            chatMessageList_Friend_Remove[friendId] = chat;
            GameEntry.RedDot.ChangeValue($"{c_Friends}.{friendId}", 0, ChatStartNode);
        }
    }

    private FRIEND_CHAT_INFO Show(USER_LIST_PROFILE_INFO friend)
    {
        if (!ChatMessageList_Friend.TryGetValue(friend.UserId, out var chat))
        {
            chat = chatMessageList_Friend_Remove.Remove(friend.UserId, out var hidden)
                ? hidden
                : new FRIEND_CHAT_INFO { FriendUserId = friend.UserId, FriendUserInfo = friend };
            ChatMessageList_Friend.Add(friend.UserId, chat);
            if (removeUserId.Remove(friend.UserId))
            {
                SettingManager.SetRemoveFriendChatId(removeUserId);
            }
        }

        return chat;
    }

    private void OnFriendChat(S_FRIEND_CHAT_PUSH push)
    {
        if (!MeetsUnlockCondition(GameFunctionType.Friends))
        {
            return;
        }

        int id = push.UserId;
        var now = push.FriendUserInfo;
        bool isNew = !ChatMessageList_Friend.ContainsKey(id);
        var chat = Show(now);
        var before = chat.FriendUserInfo;
        chat.FriendUserInfo = now;
        chat.MessageList.Insert(0, push.Message);
        if (isNew)
        {
            CheckFriendChatCount();
            GameEntry.Event.Fire(this, NewFriendChatEventArgs.Create(id));
        }
        else if (
            (before.NickName, before.HeadId, before.HeadFrameId, before.EpithetId)
            != (now.NickName, now.HeadId, now.HeadFrameId, now.EpithetId)
        )
        {
            GameEntry.Event.Fire(this, RefreshFriendChatInfoEventArgs.Create(id));
        }

        GameEntry.Event.Fire(this, FriendChatEventArgs.Create(id, push.Message));
        MarkFriendUnread(chat);
    }
}
