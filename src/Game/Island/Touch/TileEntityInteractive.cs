namespace Vantry.Game;

/// <summary>The touch input of land. A tap on it ends the selection of an elf, or of a player who walks about.</summary>
public class TileEntityInteractive : EntityInteractive
{
    private Vector2 m_SelectStartCameraPos;

    protected TileEntity? m_Owner { get; private set; }

    public override bool IsInADraggableState => false;
    public override bool IsCanShowSelectedState => false;

    /// <summary>
    /// The picture of the item that has to be put here; null if the land waits for none. A tap on the picture explains it.
    /// </summary>
    public virtual Node? AwaitedPicture => null;

    /// <summary>Whether the map stayed in its place during the press, so that the tap can move the selected item.</summary>
    public bool IsCanPreviousSelectedMove => Vector2.DistanceSquared(GameEntry.CameraManager.Position2D, m_SelectStartCameraPos) < 1e-10f;

    public override void Init(Entity owner) => m_Owner = owner as TileEntity;

    protected override void OnSelectStart(Vector2 worldPos, bool previousCanShowInfoBarPanel) =>
        m_SelectStartCameraPos = GameEntry.CameraManager.Position2D;

    protected override void OnSelectOver(float selectTime)
    {
        var mover = GameEntry.GameEntityMoverManager;
        if (mover.PreviousObject is ElfEntityInteractive or PlayerRoleEntityInterative)
        {
            mover.DeSelect();
        }
    }

    /// <summary>Returns whether the tile lies in fog. If so, a message tells why it can't be used.</summary>
    protected bool TryRefuse()
    {
        if (m_Owner?.Ctrl is not { Fogged: true, FogArea: { } fog })
        {
            return false;
        }

        // While the street is furnished, this would take back the last move.
        if (!GameEntityMoverManager.GetEditMode().IsOn)
        {
            GameEntry.GameEntityMoverManager.DeSelect();
        }

        fog.ShowWhyLocked();
        return true;
    }

    /// <summary>Moves the selected item to the tapped tile, or to another one that is meant.</summary>
    protected void MoveSelectedHere((int X, int Y)? meant = null)
    {
        if (IsCanPreviousSelectedMove && GameEntry.GameEntityMoverManager.PreviousObject is BoardItemInteractive selected)
        {
            selected.MoveSelectedTo(
                meant ?? GameUtility.GetCoordByTilePos(GameEntry.InputManager.MouseFingerPositionWorldSpace.ToVector2())
            );
        }
    }
}

/// <summary>
/// The touch input of land on the merge map: a tap on living land moves the selected item there, one on dead land shows the dew it needs.
/// </summary>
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
        if (TryRefuse() || m_Owner?.Ctrl is not { } tile)
        {
            return;
        }

        if (tile.Dead && MapMgr.Instance.isFriendMap)
        {
            MapMgr.ShowHostOnlyTip();
            return;
        }

        if (tile.Dead)
        {
            TipsForm.ShowMessage(Texts.Get("Tips/Grey"));
            return;
        }

        base.OnSelectOver(selectTime);
        MoveSelectedHere();
    }
}

/// <summary>The touch input of land on the home island. Taps are passed on to <see cref="TileMgr"/> for furnishing.</summary>
public sealed class MockTileEntityInteractive : TileEntityInteractive
{
    protected override void OnSelectStart(Vector2 worldPos, bool previousCanShowInfoBarPanel) { }

    protected override void OnSelectOver(float selectTime)
    {
        base.OnSelectOver(selectTime);
        if (!TryRefuse() && m_Owner?.Ctrl is { } tile)
        {
            TileMgr.Instance.RaiseTapped(tile);
        }
    }
}
