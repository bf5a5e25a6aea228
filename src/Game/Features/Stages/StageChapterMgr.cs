namespace Vantry.Game;

/// <summary>The stages and their chapters.</summary>
public sealed class StageChapterMgr : SingLeton<StageChapterMgr>
{
    public bool IsItemStageUnlock => false;

    /// <summary>The stage that the player chose last.</summary>
    public int SelectedStageLevelId { get; set; }

    /// <summary>The fog hides this key.</summary>
    public void SetStageKeyID(int itemID)
    {
    }

    /// <summary>This key is no longer shown over the fog.</summary>
    public void RemoveStageKeyID(int itemID)
    {
    }
}
