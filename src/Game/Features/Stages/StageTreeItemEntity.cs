namespace Vantry.Game;

/// <summary>What shows a tree of a stage. One tap tells what a visit brings and costs, another one sends an elf.</summary>
public sealed class StageTreeItemEntity : BoardItemEntity, IWorkPlace
{
    private static readonly SKColor s_Highlight = new(212, 255, 183);

    // Above the tile.
    private const float c_Crown = 3;

    private readonly EntityWidget<StageTreeUIEntity> m_UIStageTree = new();
    private readonly HashSet<ElfEntity> m_Workers = [];

    public override StageTreeItemCtrl Ctrl => (StageTreeItemCtrl)base.Ctrl;
    public override DRStageCollectDef ItemDef => Ctrl.ItemDef;

    /// <summary>Whoever is strong enough may come, also while others are at it.</summary>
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

    public override void ShowHighlight(bool isShowToQuality, bool isForcedSetColor, SKColor forcedColor) => base.ShowHighlight(false, true, s_Highlight);

    public override void CheckClickInteractiveShowUI() => m_UIStageTree.Show("EntityUI/StageTreeUIInteractive",
        id => new StageTreeUIEntityData(id, Ctrl.MetaTile!.TopPoint, new Vector2(0, c_Crown), SortingLayers.ItemAndElf, 9) { Tree = Ctrl });

    public override void EndClickInteractiveShowUI(bool isHide) => m_UIStageTree.Hide();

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
