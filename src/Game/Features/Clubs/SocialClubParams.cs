using Club;

namespace Vantry.Game;

/// <summary>The club that is shown: its details, and the entry of the list in which it was found.</summary>
public sealed record SocialClubInfoFormParam(CLUB_DETAIL_INFO d_info, CLUB_LIST_PROFILE_INFO p_info);

/// <param name="onFormOpen">Closes the form that has opened this one.</param>
public sealed record SocialClubMainFormParam(Action onFormOpen);

/// <summary>The chat in which the request is posted, and the friend if it is a private one.</summary>
public sealed record ItemHelpParam(ChatType Type, int FriendUserId = 0);

public enum SocialClubEditorType
{
    clubIcon,
    clubTag,
    clubName,
    clubDecs,
    clubPosition,
}

/// <summary>The property of a club that is edited, and the callback for its new value.</summary>
public sealed record SocialClubEditorSubParam(SocialClubEditorType type)
{
    /// <summary>0 for a club that is being founded, 1 for the player's club.</summary>
    public int enditorType { get; init; }

    public int chooseIconID { get; init; }
    public Action<int>? clubIconCallback { get; init; }
    public int chooseTagID { get; init; }
    public Action<int>? clubTagCallback { get; init; }
    public string oldName { get; init; } = "";
    public Action<string>? clubNameCallback { get; init; }
    public string oldDesc { get; init; } = "";
    public Action<string>? clubDecsCallback { get; init; }

    // The member whose position is edited.
    public int oldPosition { get; init; }
    public int userId { get; init; }
    public string userName { get; init; } = "";
    public Action<int>? clubPositionCallback { get; init; }
}
