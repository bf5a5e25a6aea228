using CommonMap;

namespace Vantry.Game;

/// <summary>Someone said something to everybody.</summary>
public sealed class WorldChatEventArgs : GameEvent<WorldChatEventArgs>
{
    public CHAT_MESSAGE message { get; private set; } = null!;

    public static WorldChatEventArgs Create(CHAT_MESSAGE m)
    {
        var e = Take();
        e.message = m;
        return e;
    }
}

/// <summary>Someone said something to the player's club.</summary>
public sealed class ClubChatEventArgs : GameEvent<ClubChatEventArgs>
{
    public CHAT_MESSAGE message { get; private set; } = null!;

    public static ClubChatEventArgs Create(CHAT_MESSAGE m)
    {
        var e = Take();
        e.message = m;
        return e;
    }
}

/// <summary>A friend said something to the player.</summary>
public sealed class FriendChatEventArgs : GameEvent<FriendChatEventArgs>
{
    public int friendId { get; private set; }
    public CHAT_MESSAGE message { get; private set; } = null!;

    public static FriendChatEventArgs Create(int id, CHAT_MESSAGE m)
    {
        var e = Take();
        (e.friendId, e.message) = (id, m);
        return e;
    }
}

/// <summary>A conversation with a friend has begun, or was put away because there are too many.</summary>
public sealed class NewFriendChatEventArgs : GameEvent<NewFriendChatEventArgs>
{
    public int friendId { get; private set; }

    public static NewFriendChatEventArgs Create(int id)
    {
        var e = Take();
        e.friendId = id;
        return e;
    }
}

/// <summary>The player has put a conversation away.</summary>
public sealed class RemoveFriendChatEventArgs : GameEvent<RemoveFriendChatEventArgs>
{
    public int friendId { get; private set; }

    public static RemoveFriendChatEventArgs Create(int id)
    {
        var e = Take();
        e.friendId = id;
        return e;
    }
}

/// <summary>A friend has another name, face or title than in the last word.</summary>
public sealed class RefreshFriendChatInfoEventArgs : GameEvent<RefreshFriendChatInfoEventArgs>
{
    public int friendId { get; private set; }

    public static RefreshFriendChatInfoEventArgs Create(int id)
    {
        var e = Take();
        e.friendId = id;
        return e;
    }
}

/// <summary>Something that was asked for in a chat stands differently now.</summary>
public sealed class ChatChangeStateEventArgs : GameEvent<ChatChangeStateEventArgs>
{
    public CHAT_MESSAGE message { get; private set; } = null!;

    public static ChatChangeStateEventArgs Create(CHAT_MESSAGE m)
    {
        var e = Take();
        e.message = m;
        return e;
    }
}

/// <summary>The player wants to hear nothing of somebody any more, or again.</summary>
public sealed class BlockEventArgs : GameEvent<BlockEventArgs>
{
    /// <summary>1 blocked, 2 unblocked.</summary>
    public int type { get; private set; }
    public int friendId { get; private set; }

    public static BlockEventArgs Create(int type, int id)
    {
        var e = Take();
        (e.type, e.friendId) = (type, id);
        return e;
    }
}
