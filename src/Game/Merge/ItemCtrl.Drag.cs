namespace Vantry.Game;

// In the player's hand.
public abstract partial class ItemCtrl
{
    private readonly List<ItemCtrl> m_PushedAside = [];

    /// <summary>The place under the finger, who would merge there, and who would make room.</summary>
    public void Aim(MetaTile? target)
    {
        if (target == null || target.Equals(TargetMetaTile))
        {
            return;
        }
        Unaim();
        SetTargetMetaTile(target);
        if (!target.OccupantsCanBePushedOutAndOccupiedBy(this))
        {
            return;
        }
        CheckForMergePartners();
        if (EnoughMergePartners())
        {
            AddVisualsToPotentialMergePartners();
            return;
        }
        ClearMergePartners(false);
        m_PushedAside.AddRange(target.GetOccupants().Where(item => item != this));
        m_PushedAside.ForEach(static item => item.Entity?.SlideAside());
    }

    /// <summary>Comes down on its target: merges, pushes others aside, or goes back.</summary>
    public void Drop()
    {
        // It may have begun to end, or to merge elsewhere, while it was in the player's hand.
        if (EnoughMergePartners() && IsInADraggableState)
        {
            NotifyServerItemMergePrepare();
            return;
        }
        Unaim();
        if (IsInADraggableState && TargetMetaTile is { } target && !target.Equals(MetaTile))
        {
            TryOccupyMetaTileByPushingOccupantsOtherwiseReturnToOrigin(target);
        }
        else
        {
            Entity?.BackToMetaTile();
        }
    }

    private void Unaim()
    {
        ClearMergePartners(false);
        m_PushedAside.ForEach(static item => item.Entity?.Reform());
        m_PushedAside.Clear();
    }
}
