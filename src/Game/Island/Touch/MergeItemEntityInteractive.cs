namespace Vantry.Game;

/// <summary>The touch input of an item on the merge map. It tells the guides what the player does.</summary>
public sealed class MergeItemEntityInteractive : BoardItemInteractive
{
    private MergeItemEntity? m_Owner;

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
        if (m_Owner != null)
        {
            // The guide's hand, for which the item was drawn before others, may have gone during the drag.
            m_Owner.SortingGroup.Order = 0;
            m_Owner.SetLifted(false);
        }
    }

    protected override void OnSelectOver(float selectTime)
    {
        // Guests can look at items, but not use them.
        if (MapMgr.Instance.isFriendMap)
        {
            OnFirstTap();
            m_Owner!.PlayTapped();
            return;
        }

        if (MapGuides.Instance.IsDragAwaited)
        {
            MapGuides.Instance.GuideRepeat();
            return;
        }

        // Items that give something at the first tap need no second one, and may be used up after it.
        if (m_Owner is { ItemDef: { TapDouble: false, ClickableGeneration: true }, Info.ClickableNum: > 0 })
        {
            OnUsed();
            TellGuide();
        }

        base.OnSelectOver(selectTime);
    }

    protected override void OnFirstTap() => m_Owner!.JudgeAndShowSelectedUI(false);

    protected override void OnSecondTap()
    {
        TellGuide();
        base.OnSecondTap();
        m_Owner!.JudgeAndShowSelectedUI(true);
    }

    private void TellGuide()
    {
        var guide = MapGuides.Instance;
        if (guide.IsScreenGuideFingerEnable && guide.CheckGuideSelectEnd(m_SelectedCoord))
        {
            guide.FingerCheckGuideNext(GuideFinger.Tap, m_SelectedCoord);
        }
    }

    protected override void OnDragStart(Vector2 worldPos, Vector3 screenPos)
    {
        base.OnDragStart(worldPos, screenPos);
        m_Owner!.HideButtonsWhileDragged();
    }

    protected override bool CanBeHeldAt((int X, int Y) coord) =>
        !MapGuides.Instance.IsScreenGuideFingerEnable || coord == m_SelectedCoord || MapGuides.Instance.IsGoal(coord);

    // Whoever holds his shell over another one has understood the lesson, too. It merges on the framed tile, where the next lesson needs the product.
    protected override (int X, int Y) FindMeantPlace((int X, int Y) coord) =>
        MapGuides.Instance.DragGoal is { } goal
        && coord != m_SelectedCoord
        && m_Owner!.Ctrl.MergesIfHeldAt(coord)
        && m_Owner.Ctrl.MergesIfHeldAt(goal)
            ? goal
            : coord;

    protected override void OnDrop()
    {
        var guide = MapGuides.Instance;
        if (!guide.IsScreenGuideFingerEnable)
        {
            TellWhyNotMerged();
            return;
        }

        // The guide's finger shows a merge, which needs enough equal items beside the goal.
        if (guide.IsGoal(m_LastMouseTileCoord) && m_Owner!.Ctrl.EnoughMergePartners())
        {
            guide.FingerCheckGuideNext(GuideFinger.Drag, m_LastMouseTileCoord);
        }
        else
        {
            m_Owner!.BackToMetaTile();
            guide.GuideRepeat();
        }
    }

    private void TellWhyNotMerged()
    {
        if (m_Owner is not { HasReceiver: false, Ctrl: var item })
        {
            return;
        }

        if (
            !item.EnoughMergePartners()
            && item.Board.GetTile(m_LastMouseTileCoord.X, m_LastMouseTileCoord.Y) is { Dead: true, IsHidden: false }
        )
        {
            int alike = item.FindMergeableOnDeadLand(m_LastMouseTileCoord).Count;
            string term =
                alike == 0 ? "Tips/GreyLand"
                : item.IsEnoughToMerge(alike) ? "Tips/GreyInland"
                : "Tips/GreyFew";
            TipsForm.ShowMessage(Texts.Get(term));
        }
        else if (item.IsAtLastLevel && m_LastMouseTileCoord != m_SelectedCoord)
        {
            TipsForm.ShowMessage(Texts.Get("Tips/LastLevel"));
        }
    }
}
