namespace Vantry.Game;

/// <summary>What stands on tiles, under the finger.</summary>
public abstract class ItemEntityInteractive : EntityInteractive
{
    public BoardItemEntity? Owner { get; private set; }

    public override bool IsInASelectableState => Owner?.IsInASelectableState == true;
    public override bool IsInADraggableState => Owner?.IsInADraggableState == true;
    public override bool IsCanShowInfoBarPanel => true;

    public override void Init(Entity owner) => Owner = owner as BoardItemEntity;

    public override void OnSortingToTop()
    {
        base.OnSortingToTop();
        Owner?.TryUpdateUILayerFollow(true);
    }

    public override void OnSortingRevert()
    {
        base.OnSortingRevert();
        Owner?.TryUpdateUILayerFollow(false);
    }

    /// <summary>It is no longer selected, and nothing shows that it was.</summary>
    public virtual void HideSeletedInteractiveUI(bool isNeedHideInfoBar)
    {
        ClearSeletedNum();
        Owner?.HideHighlight(false);
        if (isNeedHideInfoBar)
        {
            HideInfoBar();
        }
        Owner?.EndClickInteractiveShowUI(false);
    }
}
