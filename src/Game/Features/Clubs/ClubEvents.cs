using Club;

namespace Vantry.Game;

/// <summary>Fired when the player may have joined, changed or left a club.</summary>
public sealed class ClubMainFormCheckEventArgs : PlainEvent<ClubMainFormCheckEventArgs>;

/// <summary>Fired when the data of the player's club has changed.</summary>
public sealed class ClubRefreshEventArgs : PlainEvent<ClubRefreshEventArgs>;

/// <summary>Fired when the player has applied to a club, or one has refused him.</summary>
public sealed class ClubApplicationEventArgs : PlainEvent<ClubApplicationEventArgs>;

/// <summary>Fired when the player's application to a club was accepted.</summary>
public sealed class ClubApplyPassEventArgs : ValueEvent<ClubApplyPassEventArgs, int>
{
    public int clubID => Value;
}

/// <summary>Fired when the player has accepted an application to the club.</summary>
public sealed class ClubAuthApplyEventArgs : ValueEvent<ClubAuthApplyEventArgs, int>
{
    public int count => Value;
}

/// <summary>Fired when the player has removed a member from the club.</summary>
public sealed class ClubRemoveEventArgs : ValueEvent<ClubRemoveEventArgs, int>
{
    public int UserId => Value;
}

/// <summary>Fired when a member has another position.</summary>
public sealed class ClubPositionEventArgs : GameEvent<ClubPositionEventArgs>
{
    public int UserId { get; private set; }
    public int Position { get; private set; }

    public static ClubPositionEventArgs Create(int userId, int position)
    {
        var e = Acquire();
        e.UserId = userId;
        e.Position = position;
        return e;
    }
}

/// <summary>Fired when the player was removed from the club.</summary>
public sealed class ClubDeletedEventArgs : ValueEvent<ClubDeletedEventArgs, int>
{
    public int clubID => Value;
}

/// <summary>Fired when the player has taken, changed or finished a task of the contest.</summary>
public sealed class ClubCompeteSelfTaskRefreshEventArgs : ValueEvent<ClubCompeteSelfTaskRefreshEventArgs, S_CLUB_COMPETE_TASK_MESSAGE?>
{
    public S_CLUB_COMPETE_TASK_MESSAGE? message => Value;
}

/// <summary>Fired when a place on the contest's board has changed; -1 for all places.</summary>
public sealed class ClubCompeteTaskRefreshEventArgs : GameEvent<ClubCompeteTaskRefreshEventArgs>
{
    public int fieldId { get; private set; }
    public S_CLUB_COMPETE_TASK_MESSAGE? message { get; private set; }

    public static ClubCompeteTaskRefreshEventArgs Create(int fieldId, S_CLUB_COMPETE_TASK_MESSAGE? message)
    {
        var e = Acquire();
        e.fieldId = fieldId;
        e.message = message;
        return e;
    }
}
