using CommonMap;

namespace Vantry.Game;

// The board and the server may come to differ: by a refusal, a lost answer or a broken connection. Then the board is read anew.
public partial class ItemMgr
{
    /// <summary>Sends what the board shows already. When nobody confirms it, the board is read anew.</summary>
    public static void Tell(Google.Protobuf.IMessage message) =>
        GameEntry.WebSocket.SendAsync(message, ProtoCheckType.CallBackType, MapMgr.Instance.ReloadMap);

    /// <summary>Brings the board to what the server has. What was right stays as it is.</summary>
    public void Correct(IReadOnlyCollection<ITEM> servers)
    {
        Merging.Forget();
        (m_ItemNearbyCreateInfo, m_C_ITEM_DIE_TIME) = (null, null);
        // What is on another map than it seemed comes anew too.
        RemoveItem(ItemDic.Keys.Except(servers.Where(static server => Instance.GetItem(server.ItemId)?.Info.MapId == server.MapId)
            .Select(static server => server.ItemId)).ToArray(), GameActionType.None);
        foreach (var item in ItemDic.Values)
        {
            item.Forget();
        }
        foreach (var server in servers)
        {
            if (GetItem(server.ItemId) is not { } item)
            {
                DealwithOccupiedAddItem(server);
                continue;
            }
            UpdateItem(server);
            if (item.Info.MapId != MapMgr.Instance.MapId)
            {
                // It stands elsewhere, and is only known here.
                continue;
            }
            item.OccupyAndMoveToTargetTile(server.Coord.X ?? 0, server.Coord.Y ?? 0);
            if (item.Entity == null)
            {
                item.ShowEntity(true);
            }
        }
    }

    // A refusal names no request. If it may have been one of the board's, the board may show what never happened.
    private static void OnRefused()
    {
        if (CheckProtosManager.Instance.IsWaitingFor(MapMgr.IsOfBoard))
        {
            MapMgr.Instance.ReloadMap();
        }
    }
}
