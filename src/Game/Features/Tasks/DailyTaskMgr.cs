namespace Vantry.Game;

/// <summary>The tasks of the day.</summary>
public sealed class DailyTaskMgr : SingLeton<DailyTaskMgr>
{
    /// <summary>The player has seen that there are new ones.</summary>
    public void OnCloseTimeRedTip()
    {
    }
}
