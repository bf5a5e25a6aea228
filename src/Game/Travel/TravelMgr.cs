namespace Vantry.Game;

/// <summary>The player's journeys.</summary>
public sealed class TravelMgr : SingLeton<TravelMgr>
{
    public int Level { get; set; }
}
