namespace Vantry.Game;

/// <summary>The stages and their chapters.</summary>
public sealed class StageChapterMgr : SingLeton<StageChapterMgr>
{
    public bool IsItemStageUnlock => false;

    /// <summary>This key is no longer shown over the fog.</summary>
    public void RemoveStageKeyID(int itemID)
    {
    }
}
