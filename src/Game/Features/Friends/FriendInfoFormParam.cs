using CommonMap;

namespace Vantry.Game;

/// <summary>The player whose card is shown.</summary>
public sealed record FriendInfoFormParam(USER_DETAIL_INFO info)
{
    /// <summary>The text that the player can report, if the card was opened from one; otherwise null.</summary>
    public string? maybeReportContent { get; init; }

    /// <summary>The player's position if both are in the same club: 1 member, 2 vice-president, 3 president.</summary>
    public int position { get; set; }
    public int selfPosition { get; init; }
}
