namespace Vantry.Game;

/// <summary>The view of a tree in a stage. The first tap shows what a harvest brings and costs, the second sends an elf.</summary>
public sealed class StageTreeItemEntity : BoardItemEntity, IWorkPlace
{
    private static readonly SKColor s_Highlight = new(212, 255, 183);

    // The height of the tree's top above the tile.
    private const float c_CrownHeight = 3;

    private readonly EntityWidget<StageTreeUIEntity> m_UIStageTree = new();
    private readonly HashSet<ElfEntity> m_Workers = [];

    public override StageTreeItemCtrl Ctrl => (StageTreeItemCtrl)base.Ctrl;
    public override DRStageCollectDef ItemDef => Ctrl.ItemDef;

    /// <summary>Several elves can work at the same tree, if each has enough strength left.</summary>
    public bool TryReserveForWork(ElfEntity reserver)
    {
        if (!Available || reserver.ElfInfo.ElfWorkCapacityLeft < Ctrl.Info.HarvestCost)
        {
            return false;
        }

        reserver.SetTagWorkTarget(this);
        m_Workers.Add(reserver);
        return true;
    }

    public void ReleaseFromWorkReservation(ElfEntity worker)
    {
        worker.UnTagWorkTarget();
        m_Workers.Remove(worker);
    }

    public override void ShowHighlight(bool isShowToQuality, bool isForcedSetColor, SKColor forcedColor) =>
        base.ShowHighlight(isShowToQuality: false, isForcedSetColor: true, s_Highlight);

    public override void CheckClickInteractiveShowUI() =>
        m_UIStageTree.Show(
            "EntityUI/StageTreeUIInteractive",
            id => new StageTreeUIEntityData(id, Ctrl.MetaTile!.TopPoint, new Vector2(0, c_CrownHeight), SortingLayers.Effect, 10)
            {
                Tree = Ctrl,
            }
        );

    public override void EndClickInteractiveShowUI(bool isHide) => m_UIStageTree.Hide();

    public override void UpdateInfo(bool isInit) => m_UIStageTree.Entity?.ShowNextHarvest(Ctrl);

    public override void OnDoubleClick()
    {
        base.OnDoubleClick();
        StageElves.ClickTryAssignedElfGoWork(this);
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        if (!isShutdown)
        {
            m_Workers.ToList().ForEach(static worker => worker.TryUnTagWorkTarget());
        }

        m_Workers.Clear();
        base.OnHide(isShutdown, userData);
    }
}
