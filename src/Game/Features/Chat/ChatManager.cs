using Club;
using CommonMap;
using GameExpand;

namespace Vantry.Game;

/// <summary>
/// The messages between players. The client's own messages are added when the server sends them back. All lists have the newest message
/// first.
/// </summary>
public sealed partial class ChatManager : MonoSingLeton<ChatManager>
{
    private const string c_World = nameof(GameFunctionType.WorldChat);
    private const string c_Club = nameof(GameFunctionType.SocialClub);
    private const string c_Friends = nameof(GameFunctionType.Friends);

    // The player's last message in each kind of chat.
    private readonly Dictionary<ChatType, Request> m_Sent = [];
    private bool m_IsInitialized;

    /// <summary>The root of the red dots of all channels.</summary>
    public RedDotNode ChatStartNode { get; } = GameEntry.RedDot.GetOrAddNode("Chat");

    /// <summary>The emojis that the player hasn't looked at.</summary>
    public List<int> waitUnlockEmojiList { get; } = [];

    public List<CHAT_MESSAGE> ChatMessageList_World { get; } = [];
    public List<CHAT_MESSAGE> ChatMessageList_Club { get; } = [];

    // When the server last accepted a message of the player, for each kind of chat.
    public long lastWorldChatTime { get; private set; }
    public long lastClubChatTime { get; private set; }
    public long lastFriendChatTime { get; private set; }

    private static long Now => TimeUtility.GetClientEpochTimestamp();

    /// <summary>
    /// Whether the player's last message is still on its way. The server would refuse another one that comes right behind it.
    /// </summary>
    public bool IsSending(ChatType type) => m_Sent.GetValueOrDefault(type) is { IsAlive: true };

    public override void Init()
    {
        Scope.Handle<S_WORLD_CHAT_PUSH>(push => OnWorldChat(push.Message));
        Scope.Handle<S_CLUB_CHAT_PUSH>(push => OnClubChat(push.Message));
        Scope.Handle<S_FRIEND_CHAT_PUSH>(OnFriendChat);
        Scope.Handle<S_CHAT_HELP_MESSAGE_PUSH>(push => OnHelpChanged(push.ChatMessage));
        // Messages may have been sent during the interruption.
        Scope.Subscribe<WebSocketConnectSuccessEventArgs>(_ =>
        {
            if (m_IsInitialized)
            {
                ReadAllChats();
            }
        });
    }

    public void Initialization()
    {
        if (m_IsInitialized)
        {
            return;
        }

        m_IsInitialized = true;
        UserDataManager.Instance.MarkNewEmojis();
        var functions = FunctionUnlockMgr.Instance;
        functions.UnlockWhenMet(GameFunctionType.WorldChat, ReadWorldChat);
        functions.BeginWhenMet(GameFunctionType.SocialClub, ReadClubChat);
        functions.BeginWhenMet(GameFunctionType.Friends, ReadFriendChats);
        GetBlockInfo();
    }

    public void C_WORLD_CHAT_INFO(Action? callback = null) =>
        Scope.Ask(new C_WORLD_CHAT_INFO(), (S_WORLD_CHAT_INFO reply) => Fill(ChatMessageList_World, reply.List, callback));

    /// <summary>Changes to another channel of the world chat.</summary>
    public void C_WORLD_CHAT_CHANNEL_REFRESH(Action callback) =>
        Scope.Ask(
            new C_WORLD_CHAT_CHANNEL_REFRESH(),
            (S_WORLD_CHAT_CHANNEL_REFRESH reply) => Fill(ChatMessageList_World, reply.List, callback)
        );

    /// <param name="onFailed">Called if the message wasn't sent.</param>
    public void C_WORLD_CHAT(string message, Action? onFailed = null) =>
        m_Sent[ChatType.World] = Scope.Ask(new C_WORLD_CHAT { Message = message }, (S_WORLD_CHAT _) => lastWorldChatTime = Now, onFailed);

    /// <summary>Loads the messages of the player's club.</summary>
    public void C_CLUB_CHAT_HISTORY(Action callback) =>
        Scope.Ask(new C_CLUB_CHAT_HISTORY(), (S_CLUB_CHAT_HISTORY reply) => Fill(ChatMessageList_Club, reply.List, callback));

    public void C_CLUB_CHAT(string message, Action? onFailed = null) =>
        m_Sent[ChatType.Club] = Scope.Ask(new C_CLUB_CHAT { Message = message }, (S_CLUB_CHAT _) => lastClubChatTime = Now, onFailed);

    /// <summary>Removes the messages of a club that the player has left.</summary>
    public void ClearClubChat() => ChatMessageList_Club.Clear();

    /// <summary>Posts an invitation to the player's club.</summary>
    public void C_CHAT_CLUB_RECRUITMENT(ChatType type, int friendId, string message, Action? onFailed = null) =>
        Scope.Ask(
            new C_CHAT_CLUB_RECRUITMENT
            {
                Type = (int)type,
                FriendUserId = friendId,
                Message = message,
            },
            (S_CHAT_CLUB_RECRUITMENT _) => SettingManager.SetShareState(ShareModel.ClubInvite, type, friendId),
            onFailed
        );

    public void C_REPORT(IEnumerable<int> reasons, string content, string reason, int userId, Action callback) =>
        Scope.Claim(
            new C_REPORT
            {
                Type = { reasons },
                Content = content,
                Reason = reason,
                ReportedUserId = userId,
            },
            (S_REPORT _) => callback()
        );

    /// <summary>The id of the sticker that a text stands for; -1 for none.</summary>
    public static int ParseSpriteNumberAlt(string text)
    {
        int id = ChatRules.StickerIdOf(text);
        if (id < 0)
        {
            Log.Warning($"解析失败！无效的输入格式: {text}");
        }

        return id;
    }

    private static void Fill(List<CHAT_MESSAGE> list, IEnumerable<CHAT_MESSAGE> messages, Action? callback)
    {
        list.Clear();
        list.AddRange(messages);
        callback?.Invoke();
    }

    private static bool MeetsUnlockCondition(GameFunctionType function) => FunctionUnlockMgr.Instance.IsMeetUnlockCondition(function);

    private void ReadAllChats(Action? callback = null)
    {
        ReadIfOpen(GameFunctionType.WorldChat, ReadWorldChat);
        ReadIfOpen(GameFunctionType.SocialClub, ReadClubChat);
        ReadIfOpen(GameFunctionType.Friends, ReadFriendChats);
        GetBlockInfo(callback);
    }

    private static void ReadIfOpen(GameFunctionType function, Action read)
    {
        if (MeetsUnlockCondition(function))
        {
            read();
        }
    }

    private void ReadWorldChat() => C_WORLD_CHAT_INFO(() => MarkUnread(c_World, ChatMessageList_World, SettingManager.WorldChatRedTip));

    private void ReadClubChat() => C_CLUB_CHAT_HISTORY(() => MarkUnread(c_Club, ChatMessageList_Club, SettingManager.SocialClubChatRedTip));

    // Shows a red dot if a message is newer than the last one that the player has seen.
    private void MarkUnread(string channel, IEnumerable<CHAT_MESSAGE> messages, int seenAt)
    {
        if (messages.Any(message => message.Time > seenAt && !isBlocked(message.UserId)))
        {
            GameEntry.RedDot.GetOrAddNode(channel, ChatStartNode).ChangeValue(1);
        }
    }

    private void OnWorldChat(CHAT_MESSAGE message)
    {
        ChatMessageList_World.Insert(0, message);
        MarkUnread(c_World, [message], SettingManager.WorldChatRedTip);
        GameEntry.Event.Fire(this, WorldChatEventArgs.Create(message));
    }

    private void OnClubChat(CHAT_MESSAGE message)
    {
        var type = (ClubMessageType)message.Type;
        var player = UserDataManager.Instance;
        // The message about the player's own joining isn't shown.
        if (
            !MeetsUnlockCondition(GameFunctionType.SocialClub)
            || player.GetSocialClubID() == 0
            || type == ClubMessageType.JoinClub && message.Message == player.GetNickName()
        )
        {
            return;
        }

        ChatMessageList_Club.Insert(0, message);
        if (type is >= ClubMessageType.JoinClub and <= ClubMessageType.Notice)
        {
            SocialClubMgr.Instance.C_CLUB_INFO(() => GameEntry.Event.Fire(this, ClubRefreshEventArgs.Create()));
        }

        MarkUnread(c_Club, [message], SettingManager.SocialClubChatRedTip);
        GameEntry.Event.Fire(this, ClubChatEventArgs.Create(message));
    }
}
