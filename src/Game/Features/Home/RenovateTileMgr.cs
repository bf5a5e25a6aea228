namespace Vantry.Game;

/// <summary>The grid on which a room is done up.</summary>
public sealed class RenovateTileMgr : SingLeton<RenovateTileMgr>
{
    public void CreateMainPlanarGrid()
    {
    }
}
