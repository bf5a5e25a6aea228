namespace Vantry.Game;

internal sealed class StagesFeature : Feature
{
    public StagesFeature()
    {
        OnLogin(nameof(StageChapterMgr), static _ => StageChapterMgr.Instance.Initialization());
        AddFormOpener(
            UIFormId.StageChapterSelectForm,
            static (data, open) =>
                open(StageChapterMgr.Instance.IsItemStageUnlock ? UIFormId.StageChapterSelectForm : UIFormId.GameLevelUnlockForm, data)
        );
        AddGains();
        AddHudPart(static () => new StageUnlockEnter());
        AddEntrance();
        ElfEntity.Add(MapType.Stage, static () => [StageElfMoveState.Create(), StageElfWorkState.Create()]);
        EntityUITemplates.Add("UIStageKeyUI", UIStageKeyEntity.Build);
        EntityUITemplates.Add("StageTreeUIInteractive", StageTreeUIEntity.Build);
    }

    // Applies what changes on the board. If the stage was left before the answer came, nothing is to be done, because the server keeps its
    // state.
    private void AddGains()
    {
        OnChangeSet(
            GainStep.Removed,
            static all =>
            {
                if (!StageMapMgr.Instance.MapDataLoadComplete)
                {
                    return;
                }

                StageItemMgr.Instance.UpdateItem(all.Resource.ChangeStageItems);
                foreach (string id in all.Resource.DeleteStageItemIds)
                {
                    StageItemMgr.Instance.RemoveItem(id, all.Action);
                }

                StageTileMgr.Instance.UpdateTile(all.Resource.ChangeStageMap);
            }
        );
        OnChangeSet(
            GainStep.Added,
            static all =>
            {
                if (StageMapMgr.Instance.MapDataLoadComplete)
                {
                    StageItemMgr.Instance.DealwithOccupiedAddItems(all.Resource.AddStageItems, all.Hints);
                    StageItemMgr.Instance.DealWithUnoccupiedAddItems(all.Resource.WaitPlaceStageItems, all.Hints);
                }
            }
        );
    }

    // The door to the stages on the island, and its keys.
    private static void AddEntrance()
    {
        StageKeyEntity.HandIn = static (itemId, bring) => StageChapterMgr.Instance.HandIn(itemId, bring);
        FogEntity.SetKeyHidden = static (key, isHidden) =>
        {
            if (isHidden)
            {
                StageChapterMgr.Instance.SetStageKeyID(key);
            }
            else
            {
                StageChapterMgr.Instance.RemoveStageKeyID(key);
            }
        };
        MapMgr.EntranceShown += static (type, door) =>
        {
            if (type == GameFunctionType.Stage)
            {
                (door.Node.Get<StageEntranceEntity>() ?? door.Node.Attach(new StageEntranceEntity())).OnInit();
            }
        };
    }
}
