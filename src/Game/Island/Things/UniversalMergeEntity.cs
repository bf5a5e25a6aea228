/*
 * Finds the board items that this one could stand in for, and highlights those whose group is
 * large enough.
 */
namespace Vantry.Game;

/// <summary>An item that can replace another one in a merge.</summary>
public sealed class UniversalMergeEntity : MergeItemEntity
{
    /// <summary>Highlights groups of items that are only one short of a merge.</summary>
    public override void ShowMergableItemHighlight()
    {
        var left = ItemMgr
            .Instance.ItemDic.Values.OfType<BoardItem>()
            .Where(item =>
                item is { IsLock: false, Entity.AvailableForGeneralUse: true } && ((UniversalMergeItemCtrl)Ctrl!).StandsInFor(item)
            )
            .ToHashSet();
        while (left.FirstOrDefault() is { } first)
        {
            List<BoardItem> group = [];
            first.MetaTile!.RecursiveFindMergePartners(first.MergeKind, group, null);
            // The search reserves its members for a merge, but this is only a preview.
            group.ForEach(static member => member.ReleaseMergeReservation());
            // Adding the first item makes each pass shrink the set, so the loop ends even without
            // partners. Remove succeeds once per item, so duplicates are skipped.
            foreach (var member in group.Append(first).Where(left.Remove))
            {
                if (ItemMgr.Instance.Merging.IsEnough(group.Count) && member.Entity is { } entity)
                {
                    entity.ShowHighlight(isShowToQuality: true, isForcedSetColor: false, default);
                    m_HighlightMergableItems.Add(entity);
                }
            }
        }
    }
}
