/*
 * Places one room on the scene's grid and gives it a floor grid of its own. ShowEntity claims the
 * room's cells and requests the room entity. When that appears, OnShow creates the floor grid
 * under the room's id and attaches it to the entity. The scene's grid must be loaded first.
 */
namespace Vantry.Game;

/// <summary>A room with a floor that can be furnished.</summary>
public sealed class RenovateRoomCtrl : IReference
{
    private const int c_CellsPerSide = 24;

    private int m_RoomEntityID;

    public int RoomID { get; private set; }
    public (int X, int Y) CellPos { get; private set; }
    public RenovateRoomEntity? RoomEntity { get; private set; }
    public PlanarGridCtrl? RoomGridCtrl { get; private set; }

    /// <summary>The cells of the scene's grid that the room occupies.</summary>
    public GridMetaTile? MetaTile { get; private set; }

    public void Init(int roomId)
    {
        RoomID = roomId;
        // Room ids start at 1 and the list at 0. An id outside the list throws.
        CellPos = RenovateRoomMgr.RoomCellList[roomId - 1];
    }

    public void ShowEntity()
    {
        m_RoomEntityID = GameEntry.Entity.GenerateSerialId();
        var main = RenovateTileMgr.Instance.GetGridCtrl(RenovateTileMgr.MainGrid)!;
        // The room is put one cell height lower because RenovateRoomEntity.Build raises its floor
        // by the same amount, so the floor starts exactly at CellPos.
        var place = main.Grid!.CellToWorld(CellPos.X, CellPos.Y) - new Vector2(0, main.cellSize.Y);
        MetaTile = new GridMetaTile(main, CellPos.X, CellPos.Y, c_CellsPerSide, c_CellsPerSide);
        GameEntry.Entity.ShowEntity<RenovateRoomEntity>(
            "Renovate/RenovateRoom",
            "Tile",
            110,
            new RenovateRoomData(m_RoomEntityID, place.ToVector3()) { RoomID = RoomID, OnShow = OnShow }
        );
    }

    public void Release() => ReferencePool.Release(this);

    public void Clear()
    {
        // Needs the id before it is zeroed below. The floor grid is not released here, since
        // RenovateTileMgr owns it.
        GameEntry.Entity.TryHideEntity(m_RoomEntityID);
        RoomID = 0;
        RoomEntity = null;
        RoomGridCtrl = null;
        MetaTile = null;
        m_RoomEntityID = 0;
    }

    private void OnShow(RenovateRoomEntity entity)
    {
        RoomEntity = entity;
        RoomGridCtrl = RenovateTileMgr.Instance.Create(
            RoomID,
            GameUtility.GetRenovateTinyTile(),
            0,
            0,
            c_CellsPerSide,
            c_CellsPerSide,
            PlanarGridType.Floor,
            grid =>
            {
                GameEntry.Entity.AttachEntity(grid, entity, entity.GridRoot);
                // The grid was created at the world's origin, so its local position is reset after
                // attaching to bring it to the room's GridRoot.
                grid.Node.LocalPosition = Vector3.Zero;
                grid.Node.LocalScale = Vector3.One;
            }
        );
    }
}
