namespace Vantry.Game;

/// <summary>The chapters of the stages.</summary>
public sealed class StageChapterMgr : SingLeton<StageChapterMgr>
{
    /// <summary>This key is no longer shown over the fog.</summary>
    public void RemoveStageKeyID(int itemID)
    {
    }
}
