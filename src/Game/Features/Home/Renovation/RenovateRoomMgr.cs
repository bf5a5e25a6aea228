namespace Vantry.Game;

/// <summary>The rooms of the scene.</summary>
public sealed class RenovateRoomMgr : SingLeton<RenovateRoomMgr>
{
    /// <summary>The first cell of each room on the scene's grid.</summary>
    public static readonly IReadOnlyList<(int X, int Y)> RoomCellList = [(0, 0), (0, 36), (36, 0)];

    private readonly Dictionary<int, RenovateRoomCtrl> m_RoomDic = [];

    public IReadOnlyDictionary<int, RenovateRoomCtrl> RoomDic => m_RoomDic;

    public RenovateRoomCtrl CreateRoom(int roomId)
    {
        var room = ReferencePool.Acquire<RenovateRoomCtrl>();
        room.Init(roomId);
        m_RoomDic.Add(roomId, room);
        return room;
    }

    public void RemoveAllRoom()
    {
        foreach (var room in m_RoomDic.Values)
        {
            room.Release();
        }

        m_RoomDic.Clear();
    }
}
