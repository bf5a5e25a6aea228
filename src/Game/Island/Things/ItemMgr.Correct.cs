using CommonMap;

namespace Vantry.Game;

// The board may differ from the server's data after a refusal, a lost reply or a broken connection. It is then loaded again.
public partial class ItemMgr
{
    /// <summary>
    /// Sends a change that the board already shows. If the server doesn't confirm it, it is taken back, or else the board is loaded again.
    /// </summary>
    public static void SendOptimistic(Google.Protobuf.IMessage message, Action? takeBack = null) =>
        MapMgr.Instance.UnconfirmedScope.SendOptimistic(message, takeBack ?? MapMgr.Instance.ReloadMap);

    /// <summary>
    /// The same for a change that is shown only after the reply, so that the player may tap again. Until then an equal request isn't sent.
    /// </summary>
    internal static void SendOptimisticOnce(Google.Protobuf.IMessage message)
    {
        if (!Request.IsPending(message))
        {
            SendOptimistic(message);
        }
    }

    /// <summary>Makes the board match the server's data. Items that are right aren't changed.</summary>
    internal void Reconcile(IReadOnlyCollection<ITEM> servers)
    {
        Merging.Reset();
        m_ItemNearbyCreateInfo = null;
        m_C_ITEM_DIE_TIME = null;

        // Items that are on another map than the client thought are created again.
        RemoveItem(
            ItemDic
                .Keys.Except(
                    servers
                        .Where(static server => Instance.GetItem(server.ItemId)?.Info.MapId == server.MapId)
                        .Select(static server => server.ItemId)
                )
                .ToArray(),
            GameActionType.None
        );

        foreach (var item in ItemDic.Values)
        {
            item.ResetPending();
        }

        foreach (var server in servers)
        {
            if (GetItem(server.ItemId) is not { } item)
            {
                DealwithOccupiedAddItem(server);
                continue;
            }

            // The server doesn't mention the lock of a thing that was never locked.
            item.Info.IsLock = false;
            UpdateItem(server);
            if (item.Info.MapId != MapMgr.Instance.MapId)
            {
                // Items of other maps have no place here.
                continue;
            }

            item.OccupyAndMoveToTargetTile(server.Coord.X ?? 0, server.Coord.Y ?? 0);
            if (item.Entity == null)
            {
                item.ShowEntity(true);
            }
            else if (item.Entity.InteractiveProduceWorker == null && ElfMgr.Instance.GetElfEntity(item.Info.CurInteractElfId) != null)
            {
                // The elf no longer plays with the item, and the server hasn't been told.
                NotifyServerELF_INTERACT_CANCEL(item.ItemId);
            }
        }
    }

    private static void OnRefused()
    {
        // A map that is refused is asked for again by itself.
        if (MapMgr.ChangesBoard(Request.NextReplyId))
        {
            MapMgr.Instance.ReloadMap();
        }
    }
}
