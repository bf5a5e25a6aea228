using GameExpand;

namespace Vantry.Game;

/// <summary>Fired when the player has sent a friend request.</summary>
public sealed class FriendApplyEventArgs : ValueEvent<FriendApplyEventArgs, int>
{
    public int UserId => Value;
}

/// <summary>Fired when the player has received a friend request, or one is settled because the two are friends now.</summary>
public sealed class NewFriendApplyEventArgs : PlainEvent<NewFriendApplyEventArgs>;

/// <summary>Fired when the player has ended a friendship.</summary>
public sealed class DeleteFriendEventArgs : ValueEvent<DeleteFriendEventArgs, int>
{
    public int UserID => Value;
}

/// <summary>Fired when the intimacy with a friend has reached a new level.</summary>
public sealed class IntimacyLevelUpEventArgs : GameEvent<IntimacyLevelUpEventArgs>
{
    public int friendID { get; private set; }
    public int level { get; private set; }

    public static IntimacyLevelUpEventArgs Create(int friendID, int level)
    {
        var e = Acquire();
        e.friendID = friendID;
        e.level = level;
        return e;
    }
}

/// <summary>Fired when the player has taken the reward of a level of intimacy.</summary>
public sealed class FriendGetIntimacyRewardEventArgs : GameEvent<FriendGetIntimacyRewardEventArgs>
{
    public int friendUserId { get; private set; }
    public int level { get; private set; }

    public static FriendGetIntimacyRewardEventArgs Create(int userId, int level)
    {
        var e = Acquire();
        e.friendUserId = userId;
        e.level = level;
        return e;
    }
}

/// <summary>Fired when the player's own tree has reached a new level.</summary>
public sealed class FriendTreeLevelUpdateEventArgs : ValueEvent<FriendTreeLevelUpdateEventArgs, bool>
{
    /// <summary>Whether the tree has another look now.</summary>
    public bool needAnima => Value;
}

/// <summary>Fired when the server has sent the data of the player's own tree, or of the one that is being visited.</summary>
public sealed class FriendTreeChangedEventArgs : PlainEvent<FriendTreeChangedEventArgs>;

/// <summary>Fired with the list of received gifts after a new one has arrived.</summary>
public sealed class FriendGiftLogEventArgs : ValueEvent<FriendGiftLogEventArgs, IReadOnlyList<FRIEND_GIFT_LOG_INFO>>
{
    public IReadOnlyList<FRIEND_GIFT_LOG_INFO> list => Value;
}
