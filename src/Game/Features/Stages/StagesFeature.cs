namespace Vantry.Game;

internal sealed class StagesFeature : Feature
{
    public StagesFeature()
    {
        Opens(UIFormId.StageChapterSelectForm, static (data, open) =>
            open(StageChapterMgr.Instance.IsItemStageUnlock ? UIFormId.StageChapterSelectForm : UIFormId.GameLevelUnlockForm, data));
        Takes(GainStep.Removed, static all =>
        {
            StageItemMgr.Instance.UpdateItem(all.Resource.ChangeStageItems);
            foreach (string id in all.Resource.DeleteStageItemIds)
            {
                StageItemMgr.Instance.RemoveItem(id, all.Action);
                BackpackMgr.Instance.RemoveTravellingBagItem(id);
            }
        });
        Takes(GainStep.Added, static all =>
        {
            StageItemMgr.Instance.DealwithOccupiedAddItems(all.Resource.AddStageItems, all.Hints, all.Action);
            StageItemMgr.Instance.DealWithUnoccupiedAddItems(all.Resource.WaitPlaceStageItems, all.Hints, all.Action);
        });
        Frames(static () => new StageUnlockEnter());
    }
}
