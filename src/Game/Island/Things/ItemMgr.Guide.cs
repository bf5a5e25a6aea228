namespace Vantry.Game;

// What is new to the player says what it is good for, until its guide begins.
public partial class ItemMgr
{
    private readonly Dictionary<GuideID, List<ItemCtrl>> guideItemDic = [];

    /// <summary>Also when its land has come alive.</summary>
    public void OnCreateItemToChackGuide(ItemCtrl item)
    {
        var row = item.Info.ItemDef;
        if (item.MetaTile is not { Dead: false } || row.FirstGetGuide == GuideID.None
            || GuideManager.Instance.JustCheckGuide(row.FirstGetGuide) == GuideID.None || item.Entity?.AsMergeItem is not { } entity)
        {
            return;
        }
        entity.CheckGuideShowUI(Texts.Get(row.FirstGetGuideTXT == "" ? "UIGuideTips/Tags/TapCreate" : row.FirstGetGuideTXT),
            row.GuideShowTime);
        GameEntry.CameraManager.SetCameraMove(entity.Node.Position.ToVector2(), 0.5f);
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
