using Club;

namespace Vantry.Game;

/// <summary>Fired when the player may have joined, changed or left a club.</summary>
public sealed class ClubMainFormCheckEventArgs : GameEvent<ClubMainFormCheckEventArgs>
{
    public static ClubMainFormCheckEventArgs Create() => Take();
}

/// <summary>Fired when the data of the player's club has changed.</summary>
public sealed class ClubRefreshEventArgs : GameEvent<ClubRefreshEventArgs>
{
    public static ClubRefreshEventArgs Create() => Take();
}

/// <summary>Fired when the player's application to a club was accepted.</summary>
public sealed class ClubApplyPassEventArgs : GameEvent<ClubApplyPassEventArgs>
{
    public int clubID { get; private set; }

    public static ClubApplyPassEventArgs Create(int id)
    {
        var e = Take();
        e.clubID = id;
        return e;
    }
}

/// <summary>Fired when the player has accepted an application to the club.</summary>
public sealed class ClubAuthApplyEventArgs : GameEvent<ClubAuthApplyEventArgs>
{
    public int count { get; private set; }

    public static ClubAuthApplyEventArgs Create(int count)
    {
        var e = Take();
        e.count = count;
        return e;
    }
}

/// <summary>Fired when the player has removed a member from the club.</summary>
public sealed class ClubRemoveEventArgs : GameEvent<ClubRemoveEventArgs>
{
    public int UserId { get; private set; }

    public static ClubRemoveEventArgs Create(int userId)
    {
        var e = Take();
        e.UserId = userId;
        return e;
    }
}

/// <summary>Fired when a member has another position.</summary>
public sealed class ClubPositionEventArgs : GameEvent<ClubPositionEventArgs>
{
    public int UserId { get; private set; }
    public int Position { get; private set; }

    public static ClubPositionEventArgs Create(int userId, int position)
    {
        var e = Take();
        (e.UserId, e.Position) = (userId, position);
        return e;
    }
}

/// <summary>Fired when the player was removed from the club.</summary>
public sealed class ClubDeletedEventArgs : GameEvent<ClubDeletedEventArgs>
{
    public int clubID { get; private set; }

    public static ClubDeletedEventArgs Create(int id)
    {
        var e = Take();
        e.clubID = id;
        return e;
    }
}

/// <summary>Fired when the player has taken, changed or finished a task of the contest.</summary>
public sealed class ClubCompeteSelfTaskRefreshEventArgs : GameEvent<ClubCompeteSelfTaskRefreshEventArgs>
{
    public S_CLUB_COMPETE_TASK_MESSAGE? message { get; private set; }

    public static ClubCompeteSelfTaskRefreshEventArgs Create(S_CLUB_COMPETE_TASK_MESSAGE? message)
    {
        var e = Take();
        e.message = message;
        return e;
    }
}

/// <summary>Fired when a place on the contest's board has changed; -1 for all places.</summary>
public sealed class ClubCompeteTaskRefreshEventArgs : GameEvent<ClubCompeteTaskRefreshEventArgs>
{
    public int fieldId { get; private set; }
    public S_CLUB_COMPETE_TASK_MESSAGE? message { get; private set; }

    public static ClubCompeteTaskRefreshEventArgs Create(int fieldId, S_CLUB_COMPETE_TASK_MESSAGE? message)
    {
        var e = Take();
        (e.fieldId, e.message) = (fieldId, message);
        return e;
    }
}
