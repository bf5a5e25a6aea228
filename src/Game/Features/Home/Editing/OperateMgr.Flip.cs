namespace Vantry.Game;

public sealed partial class OperateMgr
{
    /// <summary>Turns a thing the other way round. Where a long one doesn't fit then, it goes to the nearest land that it does.</summary>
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
        var (x, y, w, h) = origin.Footprint;
        item.LeaveOnEditMode();
        item.SetIsFlip(step.IsFlip);
        item.Entity?.HideHighlight(false);
        var place = TileMgr.Instance.GetMetaTile(x, y, h, w) ?? TileMgr.Instance.GetNearbyMetaTile(x, y, w, h, -1, h, w, allowOccupiedTile: true, isFindNearest: true);
        if (place == null)
        {
            // There is no such land anywhere.
            step.IsFlip = !step.IsFlip;
            item.SetIsFlip(step.IsFlip);
            place = origin;
        }
        item.OccupyMetaTileOnEditMode(place, false);
        item.Entity?.SetLoaclPos(place.Center);
        step.Coord = (place.CoordXLowerLeft, place.CoordYLowerLeft);
        item.Entity?.ShowHighlight(false, false, default);
        DetectEditItemStepInfoChange(step);
    }
}
