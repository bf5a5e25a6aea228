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
