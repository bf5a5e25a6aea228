namespace Vantry.Game;

/// <summary>What drifts over the map with the weather.</summary>
public sealed class FlotageMgr : SingLeton<FlotageMgr>
{
    /// <summary>When the next of it comes; 0 for never.</summary>
    public int NextGenerationTime => 0;

    /// <summary>Asks the server what drifts by.</summary>
    public void NotifyServerGetFlotage()
    {
    }

    public void RemoveAllFlotage()
    {
    }
}
