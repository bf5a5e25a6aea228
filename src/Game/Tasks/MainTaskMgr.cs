namespace Vantry.Game;

/// <summary>The chapters' tasks of each map.</summary>
public sealed class MainTaskMgr : SingLeton<MainTaskMgr>
{
    /// <summary>The server has moved the map on to another task.</summary>
    public void JumpTask(int mapType, int taskId, int taskCompletedNum, bool taskCompleteCheck)
    {
    }
}
