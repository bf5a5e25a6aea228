namespace Vantry.Game;

/// <summary>A thing of the merge board under the finger: taps use it, a drag moves it or merges it with its like.</summary>
public sealed class MergeItemEntityInteractive : ItemEntityInteractive
{
    private const int c_FingerDrags = 1, c_FingerTaps = 2;
    private static readonly (int X, int Y) s_Nowhere = (int.MaxValue, int.MaxValue);

    private MergeItemEntity? m_Owner;
    private (int X, int Y) m_LastMouseTileCoord, m_SelectedOffsetCoord, m_SelectedCoord;
    private Vector2 m_SelectedOffset;

    public override void Init(Entity owner)
    {
        base.Init(owner);
        m_Owner = owner as MergeItemEntity;
    }

    public override void OnSortingToTop()
    {
        base.OnSortingToTop();
        m_Owner!.SetLifted(true);
    }

    public override void OnSortingRevert()
    {
        base.OnSortingRevert();
        m_Owner?.SetLifted(false);
    }

    protected override void OnSelectStart(Vector2 worldPos, bool previousCanShowInfoBarPanel)
    {
        m_SelectedNum++;
        m_SelectedCoord = GameUtility.GetCoordByTilePos(worldPos);
        bool isSmall = m_Owner!.Info is { W: 1, H: 1 };
        var ctrl = m_Owner.Ctrl;
        m_SelectedOffset = isSmall ? Vector2.Zero : worldPos - m_Owner.Node.LocalPosition.ToVector2();
        m_SelectedOffsetCoord = isSmall ? (0, 0) : (m_SelectedCoord.X - ctrl.X, m_SelectedCoord.Y - ctrl.Y);
        m_Owner.ShowHighlight(false, false, default);
        ShowInfoBar(m_Owner, previousCanShowInfoBarPanel);
    }

    protected override void OnSelectOver(float selectTime)
    {
        if ((m_SelectedNum - m_IgnoreSelectNum) % 2 != 0)
        {
            m_Owner!.OnClick();
            if (!m_Owner.Available)
            {
                return;
            }
            m_Owner.JudgeAndShowSelectedUI(false);
            m_Owner.CheckClickInteractiveShowUI();
            m_Owner.AnimComponent.PlaySelectedAnim();
            return;
        }
        var guide = GuideManager.Instance;
        if (guide.IsScreenGuideFingerEnable && guide.CheckGuideSelectEnd(m_SelectedCoord))
        {
            guide.FingerCheckGuideNext(c_FingerTaps, m_SelectedCoord);
        }
        m_Owner!.OnDoubleClick();
        m_Owner.JudgeAndShowSelectedUI(true);
    }

    protected override void OnDeSelect(bool isNeedHideInfoBar, bool isNeedSaveEdit) => HideSeletedInteractiveUI(isNeedHideInfoBar);

    protected override void OnDragStart(Vector2 worldPos, Vector3 screenPos)
    {
        m_Owner!.ShowMergableItemHighlight();
        m_Owner.HideButtonWhileDragged();
        m_LastMouseTileCoord = s_Nowhere;
    }

    protected override void OnDrag(Vector2 worldPos, Vector3 screenPos)
    {
        m_Owner!.SetLoaclPosV2(worldPos - m_SelectedOffset);
        var (x, y) = GameUtility.GetCoordByTilePos(worldPos);
        (int X, int Y) anchor = (x - m_SelectedOffsetCoord.X, y - m_SelectedOffsetCoord.Y);
        var guide = GuideManager.Instance;
        if (guide.IsScreenGuideFingerEnable && !guide.CheckGuideSelectEnd(anchor) || anchor == m_LastMouseTileCoord)
        {
            return;
        }
        m_LastMouseTileCoord = anchor;
        var target = TileMgr.Instance.GetNearbyMetaTile(anchor.X, anchor.Y, 1, 1, -1, m_Owner.Info.W, m_Owner.Info.H,
            allowOccupiedTile: true, isFindNearest: true);
        m_Owner.OnUpdateDrag(target, true);
        if (target is { Dead: false })
        {
            m_Owner.SetHighlightPos(target.Center.ToVector2());
        }
    }

    protected override void OnDragOver(Vector2 worldPos)
    {
        if (m_Owner?.Ctrl is not { } ctrl)
        {
            return;
        }
        m_Owner.EndClickInteractiveShowUI(false);
        m_Owner.HideHighlight(false);
        m_Owner.HideMergableItemHighlight(false);
        HideInfoBar();
        m_Owner.ClearOverlapPushItemList();
        TellGuide();
        if (m_Owner.IsExistAutoMachine)
        {
            m_Owner.NotifyServerSetAutoMachineMainEntity();
        }
        // It may have begun to end, or to merge elsewhere, while it was in the player's hand.
        else if (ctrl.EnoughMergePartners() && m_Owner.IsInADraggableState)
        {
            ctrl.NotifyServerItemMergePrepare();
        }
        else if (ctrl.TargetMetaTile is { } target && !target.Equals(ctrl.MetaTile) && target.OccupantsCanBePushedOutAndOccupiedBy(ctrl))
        {
            ctrl.TryOccupyMetaTileByPushingOccupantsOtherwiseReturnToOrigin(target);
        }
        else
        {
            m_Owner.BackToMetaTile();
        }
    }

    private void TellGuide()
    {
        var guide = GuideManager.Instance;
        if (!guide.IsScreenGuideFingerEnable)
        {
            return;
        }
        if (guide.CheckGuideSelectEnd(m_LastMouseTileCoord))
        {
            guide.FingerCheckGuideNext(c_FingerDrags, m_LastMouseTileCoord);
        }
        else
        {
            m_Owner!.BackToMetaTile();
        }
    }
}
