/*
 * Mirrors one item in edit mode and records the result in its current step, which is dropped if
 * nothing differs in the end.
 */
namespace Vantry.Game;

public sealed partial class OperateMgr
{
    /// <summary>Flips an item. If it no longer fits where it is, it moves to the nearest place where it does.</summary>
    public void ItemMirrorFlip(MockItemCtrl? item)
    {
        if (item?.MetaTile is not { } origin)
        {
            return;
        }

        var step = GetOrAddEditItemStepInfo(item);
        step.IsFlip = !step.IsFlip;
        if (item.IsSquare)
        {
            item.SetIsFlip(step.IsFlip);
            DetectEditItemStepInfoChange(step);
            return;
        }

        // Flipping swaps the sides: a footprint of 2 by 3 needs 3 by 2 at the same corner.
        var (x, y, w, h) = origin.Footprint;
        // The item leaves its tiles first, so that it doesn't block its own new place.
        item.VacateOnEditMode();
        item.SetIsFlip(step.IsFlip);
        item.Entity?.HideHighlight(false);
        var place =
            TileMgr.Instance.GetMetaTile(x, y, h, w)
            ?? TileMgr.Instance.GetNearbyMetaTile(x, y, w, h, -1, h, w, allowOccupiedTile: true, isFindNearest: true);
        if (place == null)
        {
            // The flipped item fits nowhere.
            step.IsFlip = !step.IsFlip;
            item.SetIsFlip(step.IsFlip);
            // Flip and place are both as before, so the item returns to the tiles it has just
            // left.
            place = origin;
        }

        item.OccupyMetaTileOnEditMode(place, isEdit: false);
        item.Entity?.SetLoaclPos(place.Center);
        step.Coord = (place.CoordXLowerLeft, place.CoordYLowerLeft);
        item.Entity?.ShowHighlight(isShowToQuality: false, isForcedSetColor: false, default);
        DetectEditItemStepInfoChange(step);
    }
}
