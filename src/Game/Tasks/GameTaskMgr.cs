namespace Vantry.Game;

/// <summary>Counts what tasks ask for.</summary>
public sealed class GameTaskMgr : SingLeton<GameTaskMgr>
{
}
