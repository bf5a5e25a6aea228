/*
 * Turns the base class's select and drag calls into calls on one elf, and fires the info bar
 * events to match. Init comes first: without a stored elf, taps are ignored and dragging is
 * refused.
 */
namespace Vantry.Game;

/// <summary>The touch input of an elf. It can be dragged anywhere, and onto items to work at them.</summary>
public sealed class ElfEntityInteractive : EntityInteractive
{
    private ElfEntity? m_Owner;

    public override bool IsInADraggableState => m_Owner?.IsInADraggableState == true;
    public override bool IsCanShowInfoBarPanel => true;
    internal bool IsAtWork => m_Owner?.IsWorking == true;

    public override void Init(Entity owner) => m_Owner = owner as ElfEntity;

    protected override void OnSelectStart(Vector2 worldPos, bool previousCanShowInfoBarPanel)
    {
        if (m_Owner?.IsInASelectableState != true)
        {
            return;
        }

        // Counted before the guide check, so IsSelectedStatus is true even when the guide returns
        // early for an elf in its work state.
        m_SelectedNum++;
        var guide = MapGuides.Instance;
        guide.SwitchGuideElf(m_Owner);
        if (guide.IsScreenGuideFingerEnable && guide.GuideElfCheckSelected(m_Owner))
        {
            if (m_Owner.IsElfWorkState)
            {
                return;
            }

            guide.GuideHideFinger();
        }

        m_Owner.ShowSelected();
        ShowInfoBar(m_Owner, previousCanShowInfoBarPanel);
        m_Owner.ToDrag();
    }

    protected override void OnDeSelect(bool isNeedHideInfoBar, bool isNeedSaveEdit)
    {
        // DeSelect has already zeroed the tap count, so returning here only skips the visual
        // changes.
        if (m_Owner is not { IsInASelectableState: true, Dead: false })
        {
            return;
        }

        m_Owner.HideSelected();
        if (isNeedHideInfoBar)
        {
            HideInfoBar();
        }
    }

    // The elf itself follows the finger during the drag.
    protected override void OnDragStart(Vector2 worldPos, Vector3 screenPos)
    {
        HideInfoBar();
        m_Owner?.SetBeingDrag(true);
    }

    protected override void OnDragOver(Vector2 worldPos)
    {
        // DragOver clears the tap count afterwards without calling OnDeSelect, so the selection
        // display must be removed here. A canceled drag also ends here, through the default
        // OnDragCanceled.
        m_Owner?.HideSelected();
        HideInfoBar();
        m_Owner?.SetBeingDrag(false);
    }
}
