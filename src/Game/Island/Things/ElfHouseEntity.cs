namespace Vantry.Game;

/// <summary>A home of elves.</summary>
public sealed class ElfHouseEntity : MergeItemEntity
{
    public override void HideGuide()
    {
        base.HideGuide();
        ElfMgr.Instance.isElfHouseGuiding = false;
    }
}
