/*
 * Puts things from the server onto the board. Those with coordinates are created there, and a
 * failure reloads the map; those without get a place chosen here, and the choices go back to the
 * server in one request.
 */
using CommonMap;
using MergeItem;

namespace Vantry.Game;

public partial class ItemMgr
{
    /// <summary>Things whose places the server chose.</summary>
    public void DealwithOccupiedAddItems(IEnumerable<ITEM> servers, Vector3? from = null)
    {
        foreach (var server in servers)
        {
            if (CreateItem(server, from ?? TileMgr.Instance.GetTile(server.Coord?.X ?? 0, server.Coord?.Y ?? 0)?.Pos) == null)
            {
                MapMgr.Instance.ReloadMap();
            }
        }
    }

    /// <summary>Things without a place: each gets the nearest free one, and the server hears of it. What finds no room comes back in a bubble.</summary>
    public void DealWithUnoccupiedAddItems(IReadOnlyCollection<ITEM> servers, MetaTile? searchAnchor, Vector3? from)
    {
        if (servers.Count == 0)
        {
            return;
        }
        var request = new C_ITEM_WAIT_FOR_PLACE { Token = UserDataManager.Instance.GetToken(), MapId = MapMgr.Instance.MapId };
        foreach (var server in servers)
        {
            // Starts as type 2, without a place, and becomes type 1 with coordinates once land is
            // found.
            var place = new C_ITEM_WAIT_FOR_PLACE_RESULT { ItemId = server.ItemId, Type = 2 };
            request.Places.Add(place);
            if (GameEntry.ConfigTable.Tables.DTItemDef.GetOrDefault((int)server.ConfigId) is not { } row
                || TileMgr.Instance.GetNearbyEmptyMetaTile(searchAnchor, -1, row.W, row.H) is not { } metaTile)
            {
                // One start point serves all bubbles of this request, so it is kept only for the
                // first thing without room.
                request.OperationCode ??= GameEntry.Operation.Keep(new BubbleStart(from ?? searchAnchor?.Center ?? Vector3.Zero));
                continue;
            }
            (place.Type, place.X, place.Y) = (1, metaTile.CoordXLowerLeft, metaTile.CoordYLowerLeft);
            server.Coord = new CommonMap.COORD { X = place.X, Y = place.Y };
            server.Location = 1;
            // Created at once, inside the loop, so that the next search finds this land taken.
            CreateItem(server, from ?? metaTile.Center);
        }
        Tell(ProtoDef.ITEM_WAIT_FOR_PLACE, request);
    }
}
