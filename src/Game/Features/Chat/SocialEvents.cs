using CommonMap;

namespace Vantry.Game;

/// <summary>Fired when a message has arrived in the world chat.</summary>
public sealed class WorldChatEventArgs : ValueEvent<WorldChatEventArgs, CHAT_MESSAGE>
{
    public CHAT_MESSAGE message => Value;
}

/// <summary>Fired when a message has arrived in the club's chat.</summary>
public sealed class ClubChatEventArgs : ValueEvent<ClubChatEventArgs, CHAT_MESSAGE>
{
    public CHAT_MESSAGE message => Value;
}

/// <summary>Fired when a message from a friend has arrived.</summary>
public sealed class FriendChatEventArgs : GameEvent<FriendChatEventArgs>
{
    public int friendId { get; private set; }
    public CHAT_MESSAGE message { get; private set; } = null!;

    public static FriendChatEventArgs Create(int id, CHAT_MESSAGE m)
    {
        var e = Acquire();
        e.friendId = id;
        e.message = m;
        return e;
    }
}

/// <summary>Fired when a conversation has begun, or was hidden because there are too many.</summary>
public sealed class NewFriendChatEventArgs : ValueEvent<NewFriendChatEventArgs, int>
{
    public int friendId => Value;
}

/// <summary>Fired when the player has deleted a conversation.</summary>
public sealed class RemoveFriendChatEventArgs : ValueEvent<RemoveFriendChatEventArgs, int>
{
    public int friendId => Value;
}

/// <summary>Fired when a friend's name, picture or title has changed since the last message.</summary>
public sealed class RefreshFriendChatInfoEventArgs : ValueEvent<RefreshFriendChatInfoEventArgs, int>
{
    public int friendId => Value;
}

/// <summary>Fired when a card in a chat has changed.</summary>
public sealed class ChatChangeStateEventArgs : ValueEvent<ChatChangeStateEventArgs, CHAT_MESSAGE>
{
    public CHAT_MESSAGE message => Value;
}

/// <summary>Fired when the player has blocked or unblocked somebody.</summary>
public sealed class BlockEventArgs : GameEvent<BlockEventArgs>
{
    /// <summary>1 for blocked, 2 for unblocked.</summary>
    public int type { get; private set; }
    public int friendId { get; private set; }

    public static BlockEventArgs Create(int type, int id)
    {
        var e = Acquire();
        e.type = type;
        e.friendId = id;
        return e;
    }
}
