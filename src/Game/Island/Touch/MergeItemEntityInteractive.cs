namespace Vantry.Game;

/// <summary>A thing of the merge map under the finger. Guides wait for what is done with it.</summary>
public sealed class MergeItemEntityInteractive : BoardItemInteractive
{
    private const int c_FingerDrags = 1, c_FingerTaps = 2;

    private MergeItemEntity? m_Owner;

    /// <summary>The player was told to take it, or one of its kind.</summary>
    /// <param name="isByHand">The hand points at it, and at no other.</param>
    public bool IsMeant(bool isByHand) => m_Owner is { Available: true } and not ElfHouseEntity { IsBellMeant: true } && (isByHand ? m_Owner.IsPointedAt : m_Owner.IsGuideShown);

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

    protected override void OnSelectOver(float selectTime)
    {
        // What gives at the first tap needs no second one, and may be gone after it.
        if (m_Owner is { ItemDef: { TapDouble: false, ClickableGeneration: true }, Info.ClickableNum: > 0 })
        {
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
        var guide = GuideManager.Instance;
        if (guide.IsScreenGuideFingerEnable && guide.CheckGuideSelectEnd(m_SelectedCoord))
        {
            guide.FingerCheckGuideNext(c_FingerTaps, m_SelectedCoord);
        }
    }

    protected override void OnDragStart(Vector2 worldPos, Vector3 screenPos)
    {
        base.OnDragStart(worldPos, screenPos);
        m_Owner!.HideButtonWhileDragged();
    }

    protected override bool MayBeHeldAt((int X, int Y) coord) =>
        !GuideManager.Instance.IsScreenGuideFingerEnable || GuideManager.Instance.CheckGuideSelectEnd(coord);

    protected override void OnDrop()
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
