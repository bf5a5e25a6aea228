/*
 * Forwards the selection, drag and sorting events of a touched entity to the board item that owns
 * it, which holds the actual state and visuals.
 */
namespace Vantry.Game;

/// <summary>The touch input of entities that stand on tiles.</summary>
public abstract class ItemEntityInteractive : EntityInteractive
{
    /// <summary>
    /// Null until Init runs, and afterwards if the entity is no BoardItemEntity; both state checks
    /// below then yield false.
    /// </summary>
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

    /// <summary>Ends the selection, and hides everything that shows it.</summary>
    public virtual void HideSeletedInteractiveUI(bool isNeedHideInfoBar)
    {
        ClearSeletedNum();
        Owner?.HideHighlight(false);
        // Callers passing false keep the info bar open, while the count and highlight are still
        // reset.
        if (isNeedHideInfoBar)
        {
            HideInfoBar();
        }

        Owner?.EndClickInteractiveShowUI(false);
    }
}
