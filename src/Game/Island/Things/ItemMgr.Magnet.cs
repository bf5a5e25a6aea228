using MergeItem;
using COORD = CommonMap.COORD;

namespace Vantry.Game;

public partial class ItemMgr
{
    /// <summary>Moves items together at once, pushes others aside, and tells the server.</summary>
    /// <param name="moves">The moves, as the server needs them.</param>
    /// <param name="items">The items, in the same order.</param>
    /// <param name="places">Their new places, in the same order.</param>
    public void NotificationServerItemMagnetCheck(List<MOVE_ITEM> moves, List<ItemEntity> items, List<MetaTile> places)
    {
        var request = new C_MAGNETIC_ADSORPTION();
        request.MoveItem.AddRange(moves);
        items.ForEach(static item => item.Ctrl.VacateMetaTile());
        places.ForEach(static place => place.SubscribeMetaTile());
        for (int i = 0; i < places.Count; i++)
        {
            PushAside(places[i], request);
            places[i].UnsubscribeMetaTile();
            items[i].Ctrl.OccupyMetaTile(places[i]);
            items[i].BackToMetaTile();
        }

        request.OperationCode = GameEntry.Operation.Store(new OperationResourceParams { ItemStartPos = places[0].Center });
        SendOptimistic(request);
    }

    // Items that find no free place come back in a bubble.
    private void PushAside(MetaTile place, C_MAGNETIC_ADSORPTION request)
    {
        (BoardItem Item, MetaTile From)[] pushed = [.. place.GetOccupants().Select(static item => (item, item.MetaTile!))];
        foreach (var (item, _) in pushed)
        {
            item.VacateMetaTile();
        }

        foreach (var (item, from) in pushed)
        {
            var free = TileMgr.Instance.GetNearbyEmptyMetaTile(from, -1, item.W, item.H);
            var to = free ?? from;
            request.MoveItem.Add(
                new MOVE_ITEM
                {
                    ItemId = item.ItemId,
                    Type = free == null ? ItemPlacement.InBubble : ItemPlacement.Placed,
                    AfterCoord = new COORD { X = to.CoordXLowerLeft, Y = to.CoordYLowerLeft },
                }
            );

            if (free == null)
            {
                RemoveItem(item.ItemId, GameActionType.ItemMove);
                continue;
            }

            item.OccupyMetaTile(free);
            item.Entity?.BackToMetaTile();
        }
    }
}
