/*
 * Keeps the items of the current stage's board in a dictionary by id and ties each one to the tile
 * it occupies. Items arrive with a position from the server, or without one; then a free place is
 * searched here and reported back. Both ways end in CreateItem, which needs the tiles to exist
 * already, as StageMapMgr.Build arranges. Creating or removing a single item also notifies
 * StageCloudMgr, while RemoveAllItem empties the board without doing so.
 */
using CommonMap;
using MergeItem;
using Stage;

namespace Vantry.Game;

/// <summary>The items on the board of the current stage.</summary>
public sealed class StageItemMgr : SingLeton<StageItemMgr>
{
    /// <summary>
    /// Sent to the server as the Type of each reported place, so the numbers are part of the
    /// protocol.
    /// </summary>
    private const uint c_PlaceFound = 1;
    private const uint c_NoPlace = 2;

    public Dictionary<string, StageItemCtrl> ItemDic { get; } = [];
    public StageItemMerging Merging { get; } = new();

    public StageItemCtrl? GetItem(string itemId) => ItemDic.GetValueOrDefault(itemId);

    public int GetItemCount(int configId) => ItemDic.Values.Count(item => item.ItemDef.ID == configId);

    /// <summary>Creates an item at the position that the server gives.</summary>
    /// <param name="pos">Where the item appears first; zero for its own position.</param>
    /// <param name="notNew">Whether the item existed before.</param>
    public StageItemCtrl? CreateItem(STAGE_ITEM serverItem, bool isShowEntity, Vector3 pos = default, bool notNew = false)
    {
        if (RowOf(serverItem) is not { } row)
        {
            return null;
        }

        if (ItemDic.ContainsKey(serverItem.ItemId))
        {
            Log.Error($"物品id为{serverItem.ItemId}的物品已经存在了");
            return null;
        }

        // The pattern rejects both a missing place and an occupied one. An item without
        // coordinates is looked up at int.MaxValue instead of 0, which could be a real tile.
        if (
            StageTileMgr.Instance.GetMetaTile(serverItem.Coord?.X ?? int.MaxValue, serverItem.Coord?.Y ?? int.MaxValue, row.W, row.H)
            is not { Occupied: false } place
        )
        {
            Log.Error($"物品 {row.Name} ，物品id为 {serverItem.ItemId} ，占用的位置[{serverItem.Coord?.X},{serverItem.Coord?.Y}]是无效的");
            return null;
        }

        var item = new StageItemCtrl(serverItem, row);
        ItemDic.Add(serverItem.ItemId, item);
        // The item occupies its final place at once, even if it appears first at pos, so a later
        // search already finds the tile taken.
        item.OccupyMetaTile(place);
        item.Pos = pos == Vector3.Zero ? place.Center : pos;
        if (isShowEntity)
        {
            item.ShowEntity(notNew);
        }

        // Comes after the item was added, so a GetItemCount made in response includes it.
        StageCloudMgr.Instance.OnItemsChanged(row.ID);
        return item;
    }

    public void UpdateItem(IEnumerable<STAGE_ITEM> serverItems)
    {
        foreach (var serverItem in serverItems)
        {
            // An id that isn't on the board is skipped; no item is created for it.
            GetItem(serverItem.ItemId)?.Info = serverItem;
        }
    }

    /// <param name="isRelease">Whether the view is removed, too. Otherwise it stays for the animation of a merge.</param>
    public void RemoveItem(StageItemCtrl? item, GameActionType action, bool isRelease)
    {
        if (item == null)
        {
            return;
        }

        // These four actions skip the disappear animation. Entity can be null, because
        // StageMapMgr.Build creates items without showing them.
        if (action is not (GameActionType.None or GameActionType.Merge or GameActionType.PutItemInBackpack or GameActionType.ItemMove))
        {
            item.Entity?.AnimComponent.PlayDisappearAnim();
        }

        ItemDic.Remove(item.ItemId);
        StageCloudMgr.Instance.OnItemsChanged(item.ItemDef.ID);
        // With false, the item has already left ItemDic, so RemoveAllItem can't reach it any more
        // and the caller has to release it.
        if (isRelease)
        {
            item.Release();
        }
    }

    /// <summary>Removes an item by its id, if the board has it.</summary>
    public void RemoveItem(string itemId, GameActionType action) => RemoveItem(GetItem(itemId), action, isRelease: true);

    public void RemoveAllItem()
    {
        Merging.Reset();
        foreach (var item in ItemDic.Values)
        {
            item.Release();
        }

        ItemDic.Clear();
    }

    /// <summary>Adds items for which the server has chosen the position.</summary>
    public void DealwithOccupiedAddItems(IEnumerable<STAGE_ITEM> serverItems, GainHints hints)
    {
        // ToArray runs the filter before the first item is created. An id that comes twice in the
        // batch therefore passes twice, and the second CreateItem returns null and asks for a
        // reload. Several failures cause one reload at most, since ReloadMap returns early while
        // one is running.
        foreach (var serverItem in serverItems.Where(serverItem => !ItemDic.ContainsKey(serverItem.ItemId)).ToArray())
        {
            if (CreateItem(serverItem, isShowEntity: true, hints.ItemStartPos) == null)
            {
                // The server has put the item there, so this board is out of date.
                StageMapMgr.Instance.ReloadMap();
            }
        }
    }

    /// <summary>Puts each item onto the nearest free tile. Items without a place are put into a bubble.</summary>
    public void DealWithUnoccupiedAddItems(IReadOnlyCollection<STAGE_ITEM> serverItems, GainHints hints)
    {
        if (serverItems.Count == 0)
        {
            return;
        }

        var board = StageTileMgr.Instance;
        // The whole batch shares one starting point: the one from the hints, or else an empty tile
        // near the camera.
        var anchor =
            (hints as OperationResourceParams)?.UnoccupiedItemSearchAnchor
            ?? board.GetNearbyEmptyMetaTile(GameEntry.CameraManager.Position2D, 1, 1, -1, 1, 1);
        List<C_ITEM_WAIT_FOR_PLACE_RESULT> places = [];
        // The filter runs lazily here, so an id that was placed earlier in this loop is skipped
        // when it comes again.
        foreach (var serverItem in serverItems.Where(serverItem => !ItemDic.ContainsKey(serverItem.ItemId)))
        {
            // An item without a config row counts as having no place, so the server still gets an
            // entry for it. With three new 1x1 items and two free tiles, two entries carry
            // c_PlaceFound with coordinates, and the third carries c_NoPlace with null for X and
            // Y.
            var place = RowOf(serverItem) is { } row ? board.GetNearbyEmptyMetaTile(anchor, -1, row.W, row.H) : null;
            places.Add(
                new C_ITEM_WAIT_FOR_PLACE_RESULT
                {
                    ItemId = serverItem.ItemId,
                    Type = place == null ? c_NoPlace : c_PlaceFound,
                    X = place?.CoordXLowerLeft,
                    Y = place?.CoordYLowerLeft,
                }
            );
            if (place != null)
            {
                // CreateItem reads Coord, so it has to be set first. The tile is then occupied
                // before the next item searches.
                serverItem.Location = ItemLocation.OnLand;
                serverItem.Coord = new CommonMap.COORD { X = place.CoordXLowerLeft, Y = place.CoordYLowerLeft };
                CreateItem(serverItem, isShowEntity: true, hints.ItemStartPos);
            }
        }

        // Nothing is sent if the board had all the items already.
        if (places.Count > 0)
        {
            var bubbleStart = hints.ItemStartPos == Vector3.Zero ? null : BubbleStart.CreateNear(hints.ItemStartPos);
            StageMapMgr.Instance.Ask<S_ITEM_WAIT_FOR_PLACE>(ItemMgr.RequestPlaces(places, Map.Stage, bubbleStart), static _ => { });
        }
    }

    public static void SellItem(StageItemCtrl item)
    {
        // The item can't be moved until the server has answered.
        item.SetIsMerging(true);
        StageMapMgr.Instance.AskForGains<S_STAGE_ITEM_SELL>(
            new C_STAGE_ITEM_SELL { ItemId = item.ItemId },
            static reply =>
            {
                // The answer can come after the player has left and the board was emptied. Ids
                // without an item or entity then drop out in OfType, and only the resources are
                // synchronised.
                var soldEntities = reply
                    .Resource.DeleteStageItemIds.Select(static id => Instance.GetItem(id)?.Entity)
                    .OfType<StageItemEntity>();
                foreach (var sold in soldEntities)
                {
                    ItemMgr.ShowCurrencyFetchUI(reply.Resource, sold.Node.LocalPosition);
                    sold.AnimComponent.PlaySellAnim();
                }

                AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource, action: GameActionType.ItemSell);
            },
            StageMapMgr.Instance.ReloadMap
        );
    }

    /// <summary>
    /// Returns null and logs if the config has no such row; callers have to handle that case.
    /// </summary>
    private static DRStageItemDef? RowOf(STAGE_ITEM serverItem)
    {
        var row = GameEntry.ConfigTable.Tables.DTStageItemDef.GetOrDefault((int)serverItem.ConfigId);
        if (row == null)
        {
            Log.Error($"物品配置表不存在配置id为 {serverItem.ConfigId} 的配置信息");
        }

        return row;
    }
}
