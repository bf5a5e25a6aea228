namespace Vantry.Game;

/// <summary>The touch input of a player who walks about on a map.</summary>
public sealed class PlayerRoleEntityInterative : EntityInteractive
{
    private PlayerRoleEntity? m_Owner;
    private BoxCollider? m_Collider;

    public override bool IsInADraggableState => m_Owner?.IsInADraggableState == true;

    private PlayerRoleEntity? SelectableOwner => m_Owner is { IsInASelectableState: true } ? m_Owner : null;

    public override void Init(Entity owner)
    {
        m_Owner = owner as PlayerRoleEntity;
        m_Collider = owner.Node.Get<BoxCollider>();
    }

    public void EnableCollider(bool isEnable) => m_Collider?.IsEnabled = isEnable;

    protected override void OnSelectStart(Vector2 worldPos, bool previousCanShowInfoBarPanel)
    {
        m_SelectedNum++;
        SelectableOwner?.ShowSelected();
        SelectableOwner?.ToDrag();
    }

    protected override void OnDeSelect(bool isNeedHideInfoBar, bool isNeedSaveEdit) => SelectableOwner?.HideSelected();

    protected override void OnDragOver(Vector2 worldPos) => m_Owner?.HideSelected();
}

/// <summary>The touch input of an entity that stands still and only takes taps.</summary>
public abstract class TappableEntityInteractive : EntityInteractive
{
    public override bool IsInADraggableState => false;

    protected override void OnSelectStart(Vector2 worldPos, bool previousCanShowInfoBarPanel)
    {
        m_SelectedNum++;
        GrowPicture(isPressed: true);
    }

    protected override void OnSelectStartFinish() => GrowPicture(isPressed: false);
}

/// <summary>The touch input of the travelling merchant.</summary>
public sealed class NPCRoleEntityInterative : TappableEntityInteractive
{
    private NPCRoleEntity? m_Owner;

    public override void Init(Entity owner) => m_Owner = owner as NPCRoleEntity;

    protected override void OnSelectOver(float selectTime) => m_Owner?.OnClick();
}

/// <summary>The touch input of a lantern that a player has sent into the sky.</summary>
public sealed class LanternEntityInterative : TappableEntityInteractive
{
    private LanternEntity? m_Owner;

    public override void Init(Entity owner) => m_Owner = owner as LanternEntity;

    protected override void OnSelectOver(float selectTime) => m_Owner?.OnClick();
}
