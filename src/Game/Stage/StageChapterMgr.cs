namespace Vantry.Game;

/// <summary>The stages and their chapters.</summary>
public sealed class StageChapterMgr : SingLeton<StageChapterMgr>
{
    public bool IsItemStageUnlock => false;
}
