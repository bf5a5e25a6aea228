using CommonMap;

namespace Vantry.Game;

/// <summary>Whose card is to be shown.</summary>
public sealed record FriendInfoFormParam(USER_DETAIL_INFO info)
{
    /// <summary>What the player may want to report, if the card was opened from it.</summary>
    public string? maybeReportContent { get; init; }

    /// <summary>What both are in the same club: 1 a member, 2 a vice-president, 3 the president.</summary>
    public int position { get; set; }
    public int selfPosition { get; init; }
}
