namespace Vantry.Game;

/// <summary>An item that can replace the one onto which it is dropped, if their quality is the same.</summary>
public sealed class UniversalMergeItemCtrl(ItemInfo info) : MergeItemCtrl(info)
{
    protected override bool MergesOnlyOntoLike => true;

    public override Type GetEntityType() => typeof(UniversalMergeEntity);

    protected override void CheckForMergePartners_TileBased()
    {
        if ((TargetMetaTile ?? MetaTile)?.GetOccupants() is [var first, ..] occupants && occupants.TrueForAll(StandsInFor))
        {
            FindMergePartners(TargetMetaTile ?? MetaTile!, first.MergeKind);
        }
    }

    internal bool StandsInFor(BoardItem item) =>
        item != this
        && item.ItemDef is DRItemDef { Mergable: true, CantUniversalSynthesis: false } row
        && row.Quality == ItemDef.Quality
        && row.IsEgg == ItemDef.IsEgg;
}
