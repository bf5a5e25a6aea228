using GameExpand;

namespace Vantry.Game;

/// <summary>Somebody was asked to be a friend.</summary>
public sealed class FriendApplyEventArgs : GameEvent<FriendApplyEventArgs>
{
    public int UserId { get; private set; }

    public static FriendApplyEventArgs Create(int userId)
    {
        var e = Take();
        e.UserId = userId;
        return e;
    }
}

/// <summary>Somebody would like to be a friend.</summary>
public sealed class NewFriendApplyEventArgs : GameEvent<NewFriendApplyEventArgs>
{
    public static NewFriendApplyEventArgs Create() => Take();
}

/// <summary>The player has parted with a friend.</summary>
public sealed class DeleteFriendEventArgs : GameEvent<DeleteFriendEventArgs>
{
    public int UserID { get; private set; }

    public static DeleteFriendEventArgs Create(int userId)
    {
        var e = Take();
        e.UserID = userId;
        return e;
    }
}

/// <summary>The player and a friend are closer than before.</summary>
public sealed class IntimacyLevelUpEventArgs : GameEvent<IntimacyLevelUpEventArgs>
{
    public int friendID { get; private set; }
    public int level { get; private set; }

    public static IntimacyLevelUpEventArgs Create(int friendID, int level)
    {
        var e = Take();
        (e.friendID, e.level) = (friendID, level);
        return e;
    }
}

/// <summary>The player has taken what a level of closeness brought.</summary>
public sealed class FriendGetIntimacyRewardEventArgs : GameEvent<FriendGetIntimacyRewardEventArgs>
{
    public int friendUserId { get; private set; }
    public int level { get; private set; }

    public static FriendGetIntimacyRewardEventArgs Create(int userId, int level)
    {
        var e = Take();
        (e.friendUserId, e.level) = (userId, level);
        return e;
    }
}

/// <summary>The player's own tree has reached a new level.</summary>
public sealed class FriendTreeLevelUpdateEventArgs : GameEvent<FriendTreeLevelUpdateEventArgs>
{
    /// <summary>It looks different now.</summary>
    public bool needAnima { get; private set; }

    public static FriendTreeLevelUpdateEventArgs Create(bool needAnima)
    {
        var e = Take();
        e.needAnima = needAnima;
        return e;
    }
}

/// <summary>The server has told how the player's own tree does, or that of whoever is visited. Perhaps somebody was there.</summary>
public sealed class FriendTreeChangedEventArgs : GameEvent<FriendTreeChangedEventArgs>
{
    public static FriendTreeChangedEventArgs Create() => Take();
}

/// <summary>What others gave the player, after one of them has given something.</summary>
public sealed class FriendGiftLogEventArgs : GameEvent<FriendGiftLogEventArgs>
{
    public IReadOnlyList<FRIEND_GIFT_LOG_INFO> list { get; private set; } = [];

    public static FriendGiftLogEventArgs Create(IReadOnlyList<FRIEND_GIFT_LOG_INFO> list)
    {
        var e = Take();
        e.list = list;
        return e;
    }
}
