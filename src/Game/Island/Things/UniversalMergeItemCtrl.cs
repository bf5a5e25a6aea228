namespace Vantry.Game;

/// <summary>It stands in for whatever it is put onto, if that is as good as itself.</summary>
public sealed class UniversalMergeItemCtrl(ItemInfo info) : MergeItemCtrl(info)
{
    public override Type GetEntityType() => typeof(UniversalMergeEntity);

    protected override void CheckForMergePartners_TileBased()
    {
        if ((TargetMetaTile ?? MetaTile)?.GetOccupants() is [var first, ..] occupants && occupants.TrueForAll(StandsInFor))
        {
            FindMergePartners(TargetMetaTile ?? MetaTile!, first.Info.DefId);
        }
    }

    private bool StandsInFor(ItemCtrl item) => item != this && item.Info.ItemDefMergable && item.Info.DefQuality == Info.DefQuality
        && item.Info.ItemDef.IsEgg == Info.ItemDef.IsEgg && !item.Info.ItemDef.CantUniversalSynthesis;
}
