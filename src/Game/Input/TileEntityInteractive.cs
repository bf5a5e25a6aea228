/*
 * Turns a tap on living land into an order for the merge item selected before it. SelectStart
 * notes the camera position and SelectOver compares it, so a press that moved the map gives no
 * order.
 */
namespace Vantry.Game;

/// <summary>Open land: a tap on it sends the selected thing there, and dead land tells what it needs.</summary>
public sealed class TileEntityInteractive : EntityInteractive
{
    private TileEntity? m_Owner;
    private Vector2 m_SelectStartCameraPos;

    public override void Init(Entity owner) => m_Owner = owner as TileEntity;

    public override void SelectStart(Vector2 worldPos)
    {
        m_SelectStartCameraPos = GameEntry.CameraManager.Position;
        m_Owner?.ShowDeadProgressMeter();
    }

    public override void SelectOver(float selectTime)
    {
        var mover = GameEntry.GameEntityMoverManager;
        if (m_Owner?.Ctrl is not { Dead: false } tile || GameEntry.CameraManager.Position != m_SelectStartCameraPos
            || mover.PreviousObject is not MergeItemEntityInteractive { Owner: var item })
        {
            return;
        }
        // The pattern above has already taken the item from PreviousObject, so it stays usable
        // after the selection ends.
        mover.DeSelect();
        if (item.IsInADraggableState)
        {
            item.ClickTargetTile(TileMgr.Instance.GetMetaTile(tile.X, tile.Y, item.Info.W, item.Info.H));
        }
    }
}
