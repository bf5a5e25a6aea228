/*
 * Holds a drifting entity still from the press on, by setting m_IsStopMotion, and moves it with
 * the finger during a drag. A drag's end or a deselection goes through ResumeDrift, as does a tap
 * whose notification returns false.
 */
namespace Vantry.Game;

/// <summary>The touch input of things that drift over the map: a tap collects them, a drag changes their direction.</summary>
public sealed class FlotageEntityInteractive : EntityInteractive
{
    private FlotageEntity? m_Owner;

    public override bool IsCanShowSelectedState => false;

    /// <summary>
    /// Null for a locked owner too, and checked anew in each callback.
    /// </summary>
    private FlotageEntity? FreeOwner => m_Owner is { IsLock: false } ? m_Owner : null;

    public override void Init(Entity owner) => m_Owner = owner as FlotageEntity;

    protected override void OnSelectStart(Vector2 worldPos, bool previousCanShowInfoBarPanel)
    {
        if (FreeOwner is { } owner)
        {
            owner.m_IsStopMotion = true;
            owner.ShowHighlight();
        }
    }

    protected override void OnSelectOver(float selectTime)
    {
        if (FreeOwner is { } owner)
        {
            owner.HideHighlight();
            // After true the entity stays stopped.
            if (!owner.NotifyServerClickFlotage())
            {
                ResumeDrift(owner);
            }
        }
    }

    // An interrupted press is no tap.
    protected override void OnDeSelect(bool isNeedHideInfoBar, bool isNeedSaveEdit) => OnDragOver(default);

    protected override void OnDragStart(Vector2 worldPos, Vector3 screenPos) => FreeOwner?.ShowHighlight();

    protected override void OnDrag(Vector2 worldPos, Vector3 screenPos) => FreeOwner?.Node.LocalPosition = worldPos.ToVector3();

    /// <summary>
    /// The position goes unused, so OnDeSelect can pass default; the last OnDrag has already placed
    /// the entity.
    /// </summary>
    protected override void OnDragOver(Vector2 worldPos)
    {
        if (FreeOwner is { } owner)
        {
            owner.HideHighlight();
            ResumeDrift(owner);
        }
    }

    private static void ResumeDrift(FlotageEntity owner)
    {
        // Comes before the flag is cleared, so that motion doesn't restart on the old path.
        owner.CalculatedTrajectory();
        owner.m_IsStopMotion = false;
    }
}
