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

    /// <summary>Fog lies here, and says so.</summary>
    protected bool TryRefuse()
    {
        if (m_Owner?.Ctrl is not { Fogged: true, FogArea: { } fog })
        {
            return false;
        }
        GameEntry.GameEntityMoverManager.DeSelect();
        fog.Refuse();
        return true;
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
        if (TryRefuse() || m_Owner?.Ctrl is not { Dead: false })
        {
            return;
        }
        base.OnSelectOver(selectTime);
        SendSelected();
    }
}

/// <summary>Land of the home island: whoever furnishes it hears of a tap.</summary>
public sealed class MockTileEntityInteractive : TileEntityInteractive
{
    protected override void OnSelectStart(Vector2 worldPos, bool previousCanShowInfoBarPanel)
    {
    }

    protected override void OnSelectOver(float selectTime)
    {
        base.OnSelectOver(selectTime);
        if (!TryRefuse() && m_Owner?.Ctrl is { } tile)
        {
            TileMgr.Instance.Tap(tile);
        }
    }
}
