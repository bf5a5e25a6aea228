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
            CreateItem(server, from ?? (TileMgr.Instance.GetTile(server.Coord?.X ?? 0, server.Coord?.Y ?? 0)?.Pos));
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
            var place = new C_ITEM_WAIT_FOR_PLACE_RESULT { ItemId = server.ItemId, Type = 2 };
            request.Places.Add(place);
            if (GameEntry.ConfigTable.Tables.DTItemDef.GetOrDefault((int)server.ConfigId) is not { } row
                || TileMgr.Instance.GetNearbyEmptyMetaTile(searchAnchor, -1, row.W, row.H) is not { } metaTile)
            {
                request.OperationCode ??= GameEntry.Operation.Keep(new BubbleStart(from ?? searchAnchor?.Center ?? Vector3.Zero));
                continue;
            }
            (place.Type, place.X, place.Y) = (1, metaTile.CoordXLowerLeft, metaTile.CoordYLowerLeft);
            server.Coord = new CommonMap.COORD { X = place.X, Y = place.Y };
            server.Location = 1;
            CreateItem(server, from ?? metaTile.Center);
        }
        GameEntry.WebSocket.SendAsync(ProtoDef.ITEM_WAIT_FOR_PLACE, request);
    }

    // Once a second: taps recharge, things make others around them, and mortal things end.
    private void Tick()
    {
        int now = (int)TimeUtility.GetClientEpochTimestamp();
        C_ITEM_NEARBY_CREATE? nearby = null;
        C_ITEM_DIE_TIME? dying = null;
        List<MetaTile> reserved = [];
        List<ItemCtrl> asked = [];
        foreach (var item in m_Items.Values)
        {
            if (item.Info.Dead || item.IsMerging || item.IsBusy || item.Entity == null)
            {
                continue;
            }
            Recharge(item, now);
            if (item.Info.DieTime > 0 && now >= item.Info.DieTime)
            {
                dying ??= new C_ITEM_DIE_TIME { Token = UserDataManager.Instance.GetToken() };
                dying.Batch.Add(new C_ITEM_DIE_TIME_BATCH { ItemId = item.Info.ItemId });
                asked.Add(item);
            }
            else if (PlanNearbyGeneration(item, now) is { } places)
            {
                nearby ??= new C_ITEM_NEARBY_CREATE { Token = UserDataManager.Instance.GetToken() };
                var batch = new C_ITEM_NEARBY_CREATE_BATCH { ItemId = item.Info.ItemId };
                batch.NewItemCoords.AddRange(places.Select(static place => new MergeItem.COORD { X = place.CoordXLowerLeft, Y = place.CoordYLowerLeft }));
                nearby.Batch.Add(batch);
                reserved.AddRange(places);
                asked.Add(item);
            }
        }
        asked.ForEach(static item => item.IsBusy = true);
        // Without an answer the tiles are free again, and the things try anew.
        void Undo()
        {
            reserved.ForEach(static place => place.UnsubscribeMetaTile());
            asked.ForEach(static item => item.IsBusy = false);
        }
        if (nearby != null)
        {
            nearby.OperationCode = GameEntry.Operation.Keep(new OperationResourceParams { SubscribeMetaTiles = reserved });
            GameEntry.WebSocket.SendAsync(ProtoDef.ITEM_NEARBY_CREATE, nearby, ProtoCheckType.CallBackType, Undo);
        }
        if (dying != null)
        {
            GameEntry.WebSocket.SendAsync(ProtoDef.ITEM_DIE_TIME, dying, ProtoCheckType.CallBackType, Undo);
        }
    }

    private static void Recharge(ItemCtrl item, int now)
    {
        var (info, row) = (item.Info, item.Info.ItemDef);
        int period = Math.Max(1, row.TapRechargeCDTime), most = row.TapMaxCount > 0 ? Math.Min(row.TapStorageCount, info.RemainingClickNum) : row.TapStorageCount;
        if (row.ClickableGeneration && row.TapRechargeCD > 0 && info.ClickableNum < most && (now - info.LastClickTime) % period == 0)
        {
            info.ClickableNum++;
            item.Entity!.Refresh();
        }
    }

    private static List<MetaTile>? PlanNearbyGeneration(ItemCtrl item, int now)
    {
        var (info, row) = (item.Info, item.Info.ItemDef);
        if (!row.CanNearbyGeneration || row.NearbyMaxCount > 0 && info.RemainingNearbyGenerationNum < 1 || now < info.LastNearbyGenerationTime + Math.Max(1, row.NearbyCreateCDTime))
        {
            return null;
        }
        List<MetaTile> places = [];
        while (places.Count < row.NearbyCreationNum && TileMgr.Instance.GetNearbyEmptyMetaTile(item.MetaTile, row.NearbyCreateRadius, 1, 1) is { } place)
        {
            place.SubscribeMetaTile();
            places.Add(place);
        }
        if (places.Count == row.NearbyCreationNum)
        {
            return places;
        }
        places.ForEach(static place => place.UnsubscribeMetaTile());
        return null;
    }
}
