namespace Vantry.Game;

// In the player's hand: where it would come down, and what would come of it.
public partial class MergeItemEntity
{
    private const int c_HighlightPriority = 90;
    private static readonly SKColor s_Barred = new(140, 140, 140), s_Free = new(212, 255, 183);

    private MergeItemEntity? m_TargetAutoMachine;

    /// <summary>A drop would put it into a machine.</summary>
    public bool IsExistAutoMachine => m_TargetAutoMachine != null;

    private SKColor HighlightColor => IsLock || !Info.ItemDefMergable ? s_Barred : s_Free;

    public override void OnUpdateDrag(MetaTile? newTargetTile, bool isNeedCheck)
    {
        if (newTargetTile == null)
        {
            ClearOverlapPushItemList();
            return;
        }
        var ctrl = Ctrl;
        if (ctrl.TargetMetaTile == null)
        {
            Log.Error("在 UpdateDragOrClickTargetTile() 方法中，m_TargetMetaTile为空");
            return;
        }
        if (newTargetTile.Equals(ctrl.TargetMetaTile))
        {
            return;
        }
        var target = newTargetTile.Equals(ctrl.MetaTile) ? ctrl.MetaTile : newTargetTile;
        ctrl.SetTargetMetaTile(target);
        ctrl.ClearMergePartners(false);
        ClearAutoMachineMainEntity();
        if (isNeedCheck && !target.CanfillingAutoMachine(this) && FindPartners(target))
        {
            UpdateOverlapPushItemList();
        }
        else
        {
            ClearOverlapPushItemList();
        }
        AddVisualsToAutoMachine();
        if (ctrl.EnoughMergePartners())
        {
            ctrl.AddVisualsToPotentialMergePartners();
        }
        else
        {
            ctrl.ClearMergePartners(false);
        }
    }

    public void SetAutoMachinePrepare(MergeItemEntity itemEntity)
    {
        ClearAutoMachineMainEntity();
        m_TargetAutoMachine = itemEntity;
    }

    public void AddVisualsToAutoMachine() => m_TargetAutoMachine?.AnimComponent.PlayWaitToBeFilledEffect();

    public void ClearAutoMachineMainEntity()
    {
        m_TargetAutoMachine?.AnimComponent.CloseAllEffects();
        m_TargetAutoMachine = null;
    }

    /// <summary>It was dropped onto the machine.</summary>
    public void NotifyServerSetAutoMachineMainEntity()
    {
        if (m_TargetAutoMachine is AutoMachineEntity { Ctrl: { MainItem: null } machine })
        {
            machine.NotifyServerSetMainEntity(ItemId);
        }
        else
        {
            if (m_TargetAutoMachine is AutoMachineEntity occupied)
            {
                TipsForm.ShowMessage(string.Format(CultureInfo.InvariantCulture, Texts.Get("Tips/Overview/Occupied"),
                    occupied.ItemDef.Name));
            }
            BackToMetaTile();
        }
        ClearAutoMachineMainEntity();
    }

    public override void ShowHighlight(bool isShowToQuality, bool isForcedSetColor, SKColor forcedColor)
    {
        if (m_HighlightEntityId != 0)
        {
            return;
        }
        m_HighlightEntityId = GameEntry.Entity.GenerateSerialId();
        var color = isForcedSetColor ? forcedColor
            : isShowToQuality && HighlightColor == s_Free ? UIExtension.GetQualityColor((int)Info.DefQuality)
            : HighlightColor;
        GameEntry.Entity.ShowEntity<HighlightEntity>($"Tile/TileViewGrid{Info.W}x{Info.H}Entity", "Tile", c_HighlightPriority,
            new HighlightEntityData(m_HighlightEntityId, Node.LocalPosition)
            {
                Color = color, OnShow = highlight => m_HighlightEntity = highlight
            });
    }

    public override void RefreshHighlight() => SetHighlightColor(HighlightColor);

    public override void HideHighlight(bool isShutdown)
    {
        base.HideHighlight(isShutdown);
        HideGuide();
    }

    public override void SetHighlightPos(Vector2 pos) => m_HighlightEntity?.MoveTo(pos);

    /// <summary>Everything of its kind shows where it stands.</summary>
    public override void ShowMergableItemHighlight()
    {
        if (!Info.ItemDefMergable)
        {
            return;
        }
        foreach (var item in ItemMgr.Instance.GetItems(ItemDef) ?? [])
        {
            if (item.Entity is MergeItemEntity { AvailableForGeneralUse: true, IsLock: false } entity && entity != this)
            {
                entity.ShowHighlight(false, false, default);
                m_HighlightMergableItems.Add(entity);
            }
        }
    }

    // Whether a drop would push aside what stands there.
    private bool FindPartners(MetaTile target)
    {
        var ctrl = Ctrl;
        if (target.CanBeOccupiedBy(ctrl))
        {
            ctrl.CheckForMergePartners();
            return false;
        }
        if (target.CanBeOverlapOccupiedBy(ctrl))
        {
            ctrl.CheckForMergePartners();
            if (ctrl.EnoughMergePartners())
            {
                return false;
            }
            ctrl.ClearMergePartners(false);
            return true;
        }
        if (target.OccupantsCanBePushedOutAndOccupiedBy(ctrl))
        {
            ctrl.CheckForMergePartners();
            return true;
        }
        return false;
    }
}
