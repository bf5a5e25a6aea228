namespace Vantry.Game;

/// <summary>Open land: a tap on it ends the selection of an elf or a player who walks about.</summary>
public class TileEntityInteractive : EntityInteractive
{
    private Vector2 m_SelectStartCameraPos;

    protected TileEntity? m_Owner { get; private set; }

    public override bool IsInADraggableState => false;
    public override bool IsCanShowSelectedState => false;

    public override void Init(Entity owner) => m_Owner = owner as TileEntity;

    /// <summary>The press didn't move the map.</summary>
    public bool IsCanPreviousSelectedMove => Vector2.DistanceSquared(GameEntry.CameraManager.Position2D, m_SelectStartCameraPos) < 1e-10f;

    protected override void OnSelectStart(Vector2 worldPos, bool previousCanShowInfoBarPanel) => m_SelectStartCameraPos = GameEntry.CameraManager.Position2D;

    protected override void OnSelectOver(float selectTime)
    {
        var mover = GameEntry.GameEntityMoverManager;
        if (mover.PreviousObject is ElfEntityInteractive or PlayerRoleEntityInterative)
        {
            mover.DeSelect();
        }
    }

    /// <summary>What was selected before goes where the finger is.</summary>
    protected void SendSelected()
    {
        if (IsCanPreviousSelectedMove && GameEntry.GameEntityMoverManager.PreviousObject is BoardItemInteractive selected)
        {
            selected.GoToFinger();
        }
    }
}

/// <summary>Land of the merge map: a tap on it sends the selected thing there, and dead land tells what it needs.</summary>
public sealed class MergeTileEntityInteractive : TileEntityInteractive
{
    protected override void OnSelectStart(Vector2 worldPos, bool previousCanShowInfoBarPanel)
    {
        base.OnSelectStart(worldPos, previousCanShowInfoBarPanel);
        if (m_Owner?.DeathComponent != null)
        {
            m_Owner.ShowDeadProgressMeter();
        }
    }

    protected override void OnSelectOver(float selectTime)
    {
        if (m_Owner?.Ctrl is { Fogged: true, FogArea: { } fog })
        {
            fog.Refuse();
            return;
        }
        if (m_Owner?.Ctrl is not { Dead: false })
        {
            return;
        }
        base.OnSelectOver(selectTime);
        SendSelected();
    }
}
