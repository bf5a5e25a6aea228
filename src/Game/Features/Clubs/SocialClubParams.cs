using Club;

namespace Vantry.Game;

/// <summary>Whose sign hangs here: what its members tell, and how it was found.</summary>
public sealed record SocialClubInfoFormParam(CLUB_DETAIL_INFO d_info, CLUB_LIST_PROFILE_INFO p_info);

/// <param name="onFormOpen">Closes whatever led here.</param>
public sealed record SocialClubMainFormParam(Action onFormOpen);

/// <summary>The chat in which somebody asks for things, and the friend there.</summary>
public sealed record ItemHelpParam(ChatType Type, int FriendUserId = 0);

public enum SocialClubEditorType
{
    clubIcon,
    clubTag,
    clubName,
    clubDecs,
    clubPosition
}

/// <summary>One thing about a club that is to be changed, and who hears what it is now.</summary>
public sealed record SocialClubEditorSubParam(SocialClubEditorType type)
{
    /// <summary>0 for a club that is still to be founded, 1 for the player's.</summary>
    public int enditorType { get; init; }

    public int chooseIconID { get; init; }
    public Action<int>? clubIconCallback { get; init; }
    public int chooseTagID { get; init; }
    public Action<int>? clubTagCallback { get; init; }
    public string oldName { get; init; } = "";
    public Action<string>? clubNameCallback { get; init; }
    public string oldDesc { get; init; } = "";
    public Action<string>? clubDecsCallback { get; init; }

    // Whose title it is.
    public int oldPosition { get; init; }
    public int userId { get; init; }
    public string userName { get; init; } = "";
    public Action<int>? clubPositionCallback { get; init; }
}
