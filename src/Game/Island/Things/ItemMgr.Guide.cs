namespace Vantry.Game;

// Explains new kinds of items in speech bubbles until their guide begins.
public partial class ItemMgr
{
    private const float c_CameraSeconds = 0.5f;

    private readonly Dictionary<GuideID, List<ItemCtrl>> guideItemDic = [];

    /// <summary>Called for a new item, and for one whose land was healed.</summary>
    public void OnCreateItemToChackGuide(ItemCtrl item)
    {
        var row = item.Info.ItemDef;
        if (
            item.MetaTile is not { Dead: false }
            || row.FirstGetGuide == GuideID.None
            || MapGuides.Instance.JustCheckGuide(row.FirstGetGuide) == GuideID.None
            || item.Entity?.AsMergeItem is not { } entity
        )
        {
            return;
        }

        entity.CheckGuideShowUI(
            Texts.Get(row.FirstGetGuideTXT == "" ? "UIGuideTips/Tags/TapCreate" : row.FirstGetGuideTXT),
            row.GuideShowTime
        );

        // The camera stays where it is while a guide shows something there.
        if (!MapGuides.Instance.IsScreenGuideEnable)
        {
            GameEntry.CameraManager.TryShowPlace(entity.Node.Position.ToVector2(), c_CameraSeconds);
        }

        AddTo(guideItemDic, row.FirstGetGuide, item);
    }

    private void OnItemGuideDone(GuideEventArgs e)
    {
        if (e.GuideMonment == GuideMonment.GuideStart && guideItemDic.Remove(e.GuideID, out var items))
        {
            items.ForEach(static item => item.Entity?.AsMergeItem?.HideGuide());
        }
    }
}
