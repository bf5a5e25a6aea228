/*
 * Runs the clocks of the things on the board. Tick recharges taps, collects things whose time is
 * up and plans what others make around them, then sends at most one request for each of the last
 * two. Tiles planned for new things stay reserved while the request is out, and ending things are
 * busy, so the next Tick doesn't plan them twice. If no answer comes, the callbacks undo both and
 * a later Tick can try again.
 */
using MergeItem;

namespace Vantry.Game;

public partial class ItemMgr
{
    // Once a second: taps recharge, things make others around them, and mortal things end.
    private void Tick()
    {
        if (MapMgr.Instance.IsOutOfDate)
        {
            return;
        }
        int now = (int)TimeUtility.GetClientEpochTimestamp();
        List<ItemCtrl> ending = [];
        List<MetaTile> reserved = [];
        var nearby = new C_ITEM_NEARBY_CREATE { Token = UserDataManager.Instance.GetToken() };
        // Things without an entity are passed over, which is why Recharge can refresh the entity
        // without a check.
        foreach (var item in m_Items.Values.Where(static item => item is { Info.Dead: false, IsMerging: false, IsBusy: false, Entity: not null }))
        {
            Recharge(item, now);
            // A DieTime of 0 means that it never ends by time. A thing that is due makes nothing
            // more around it.
            if (item.Info.DieTime > 0 && now >= item.Info.DieTime)
            {
                ending.Add(item);
            }
            else if (PlanNearbyGeneration(item, now) is { Count: > 0 } places)
            {
                var batch = new C_ITEM_NEARBY_CREATE_BATCH { ItemId = item.Info.ItemId };
                batch.NewItemCoords.AddRange(places.Select(static place => new COORD { X = place.CoordXLowerLeft, Y = place.CoordYLowerLeft }));
                nearby.Batch.Add(batch);
                reserved.AddRange(places);
            }
        }
        if (nearby.Batch.Count > 0)
        {
            // The tiles go along as hints under the operation code, so that the reply can be
            // matched with them.
            nearby.OperationCode = GameEntry.Operation.Keep(new OperationResourceParams { SubscribeMetaTiles = reserved });
            GameEntry.WebSocket.SendAsync(ProtoDef.ITEM_NEARBY_CREATE, nearby, ProtoCheckType.CallBackType, () =>
                reserved.ForEach(static place => place.UnsubscribeMetaTile()));
        }
        if (ending.Count > 0)
        {
            // Without this the same things would be sent again a second later, while the first
            // request still waits.
            ending.ForEach(static item => item.IsBusy = true);
            var request = new C_ITEM_DIE_TIME { Token = UserDataManager.Instance.GetToken() };
            request.Batch.AddRange(ending.Select(static item => new C_ITEM_DIE_TIME_BATCH { ItemId = item.Info.ItemId }));
            GameEntry.WebSocket.SendAsync(ProtoDef.ITEM_DIE_TIME, request, ProtoCheckType.CallBackType, () =>
                ending.ForEach(static item => item.IsBusy = false));
        }
    }

    // As the server counts: one tap for each full period, also for those that nobody saw pass.
    private void Recharge(ItemCtrl item, int now)
    {
        var (info, row) = (item.Info, item.Info.ItemDef);
        // Whole periods only, and at least 1 as the divisor, so a time of 0 in the row can't
        // divide by zero. With period 60, last time 1000 and now 1150, ready is 2.
        int period = Math.Max(1, row.TapRechargeCDTime), ready = (now - info.LastClickTime) / period;
        if (!row.ClickableGeneration || row.TapRechargeCD <= 0 || ready < 1)
        {
            return;
        }
        // Moves on by full periods, not to now: in that example to 1120, so the 30 seconds left
        // count towards the next tap. It also moves while the store is full, so no taps pile up
        // unseen.
        info.LastClickTime += ready * period;
        // A limited thing can't store more taps than it has left: with room for 5 and 3 remaining,
        // it fills to 3.
        int most = row.TapMaxCount > 0 ? Math.Min(row.TapStorageCount, info.RemainingClickNum) : row.TapStorageCount;
        if (info.ClickableNum < most)
        {
            info.ClickableNum = Math.Min(most, info.ClickableNum + ready);
            item.Entity!.Refresh();
            GameEntry.Event.Fire(this, ItemUpdateEventArgs.Create(item));
        }
    }

    // Free land for all of them, or none; then it waits for another period, whatever comes of it.
    private static List<MetaTile> PlanNearbyGeneration(ItemCtrl item, int now)
    {
        var (info, row) = (item.Info, item.Info.ItemDef);
        List<MetaTile> places = [];
        // As with taps, a NearbyMaxCount of 0 or less means no limit.
        if (!row.CanNearbyGeneration || row.NearbyMaxCount > 0 && info.RemainingNearbyGenerationNum < 1
            || now < info.LastNearbyGenerationTime + Math.Max(1, row.NearbyCreateCDTime))
        {
            return places;
        }
        info.LastNearbyGenerationTime = now;
        while (places.Count < row.NearbyCreationNum && TileMgr.Instance.GetNearbyEmptyMetaTile(item.MetaTile, row.NearbyCreateRadius, 1, 1) is { } place)
        {
            // Reserved at once, or the next search could return the same tile.
            place.SubscribeMetaTile();
            places.Add(place);
        }
        // If 3 are wanted and 2 found, both are given up and the empty list tells Tick to send
        // nothing for this thing.
        if (places.Count < row.NearbyCreationNum)
        {
            places.ForEach(static place => place.UnsubscribeMetaTile());
            places.Clear();
        }
        return places;
    }
}
