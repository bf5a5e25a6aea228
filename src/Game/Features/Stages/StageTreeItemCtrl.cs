using CommonMap;

namespace Vantry.Game;

/// <summary>Something on a stage that elves take apart, visit by visit.</summary>
public sealed class StageTreeItemCtrl : BoardItem
{
    public StageTreeItemCtrl(DRStageCollectDef itemDef, STAGE_MAP info, MetaTile place)
    {
        (ItemDef, Info) = (itemDef, info);
        Arrive();
        OccupyMetaTile(place);
        Pos = place.Center;
        if (StageMapMgr.Instance.MapDataLoadComplete)
        {
            ShowEntity(true);
        }
    }

    /// <summary>How many visits there were, and what the next one costs.</summary>
    public STAGE_MAP Info { get; set; }
    public override string ItemId => $"Tree {X},{Y}";
    public override DRStageCollectDef ItemDef { get; }
    public override bool IsUnmovable => true;

    protected override Merging Merging => StageItemMgr.Instance.Merging;

    public override Type GetEntityType() => typeof(StageTreeItemEntity);

    /// <summary>Nothing is left of it.</summary>
    public void Fall()
    {
        Entity?.AnimComponent.PlayDisappearAnim();
        Release();
    }

    public override void Unregister()
    {
    }

    protected override void Leave()
    {
    }

    protected override void TellMoved(MetaTile from, MetaTile to, IReadOnlyList<Pushed> pushed)
    {
    }
}
