namespace Vantry.Game;

/// <summary>The chapters' tasks of each map.</summary>
public sealed class MainTaskMgr : SingLeton<MainTaskMgr>
{
}
