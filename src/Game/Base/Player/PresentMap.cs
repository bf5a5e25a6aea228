namespace Vantry.Game;

/// <summary>On which map the player is. The island sets this.</summary>
public sealed class PresentMap : SingLeton<PresentMap>
{
    public int MapId { get; set; }

    /// <summary>Whether the player is on a friend's map, or on the way there.</summary>
    public bool isFriendMap { get; set; }
}
