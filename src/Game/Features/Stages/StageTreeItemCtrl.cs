using CommonMap;

namespace Vantry.Game;

/// <summary>A tree or the like in a stage, which elves harvest several times until it is gone.</summary>
public sealed class StageTreeItemCtrl : BoardItem
{
    public StageTreeItemCtrl(DRStageCollectDef itemDef, STAGE_MAP info, MetaTile place)
    {
        ItemDef = itemDef;
        Info = info;
        MarkAvailable();
        OccupyMetaTile(place);
        Pos = place.Center;
        if (StageMapMgr.Instance.MapDataLoadComplete)
        {
            ShowEntity(true);
        }
    }

    /// <summary>The server's data, with the number of harvests and the cost of the next one.</summary>
    public STAGE_MAP Info { get; set; }
    public override string ItemId => $"Tree {X},{Y}";
    public override DRStageCollectDef ItemDef { get; }
    public override bool IsUnmovable => true;

    protected override Merging Merging => StageItemMgr.Instance.Merging;

    public override Type GetEntityType() => typeof(StageTreeItemEntity);

    /// <summary>Removes the tree after its last harvest.</summary>
    public void Fall()
    {
        Entity?.AnimComponent.PlayDisappearAnim();
        Release();
    }

    public override void Unregister() { }

    protected override void Leave() { }

    protected override void SendMove(MetaTile from, MetaTile to, IReadOnlyList<Pushed> pushed) { }
}
