using Club;

namespace Vantry.Game;

/// <summary>The player may be in another club than before, or in none.</summary>
public sealed class ClubMainFormCheckEventArgs : GameEvent<ClubMainFormCheckEventArgs>
{
    public static ClubMainFormCheckEventArgs Create() => Take();
}

/// <summary>Something about the player's club is another than before.</summary>
public sealed class ClubRefreshEventArgs : GameEvent<ClubRefreshEventArgs>
{
    public static ClubRefreshEventArgs Create() => Take();
}

/// <summary>Somebody has let the player into a club.</summary>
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

/// <summary>The player has let somebody into the club.</summary>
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

/// <summary>The player has shown somebody the door.</summary>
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

/// <summary>A member has another title.</summary>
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

/// <summary>Somebody has shown the player the door.</summary>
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

/// <summary>The player does something else for the club in its contest, or nothing.</summary>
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

/// <summary>A place on the contest's board has changed; -1 is all of them.</summary>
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
