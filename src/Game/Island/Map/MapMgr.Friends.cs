using GameExpand;

namespace Vantry.Game;

// A friend's map is built from one record, and the way back is remembered.
public partial class MapMgr
{
    private Action? onLoadedVisualMap_BackSelfMap, onLoadedMap_BackSelfMap;

    /// <summary>A friend's map is up, or about to be.</summary>
    public bool isFriendMap { get; set; }
    public int friendMapId { get; set; }

    /// <summary>The player's own map to go back to.</summary>
    public DRMapDef? selfMapDef { get; set; }
    public int selfMapId { get; set; }

    /// <summary>The friend's map; the last one when it has been left.</summary>
    public S_FRIEND_MAP? CurfriendMap { get; private set; }

    /// <param name="mapId">Which of the friend's maps.</param>
    /// <param name="onLoadedVisualMap">What is near the middle of the screen has appeared.</param>
    /// <param name="onLoadedMap">Everything has.</param>
    /// <param name="friendMap">What the server says of it.</param>
    /// <param name="doNotChangeMapId">From one map of the host to the other.</param>
    public void LoadFriendMap(int mapId, Action? onLoadedVisualMap, Action? onLoadedMap, S_FRIEND_MAP friendMap, bool doNotChangeMapId)
    {
        (isFriendMap, friendMapId) = (true, mapId);
        // From one friend to the next the own map stays remembered.
        if (!doNotChangeMapId && selfMapDef == null)
        {
            (selfMapDef, selfMapId) = (MapDef, MapId);
        }
        // The friend's buildings take from the visitor's own store.
        if (friendMap.BuildInfo?.WarehouseInfo is { } warehouse)
        {
            warehouse.HomeProps.Clear();
            warehouse.HomeProps.AddRange(friendMap.MyselfWarehouseInfo?.HomeProps ?? []);
        }
        CurfriendMap = friendMap;
        if (mapId == MapId)
        {
            LoadMap(onLoadedVisualMap, onLoadedMap);
        }
        else
        {
            ChangeMap(mapId, true);
        }
    }

    public void BackSelfMap(Action? onLoadedVisualMap, Action? onLoadedMap)
    {
        (selfMapDef, isFriendMap) = (null, false);
        if (MapId == selfMapId)
        {
            LoadMap(onLoadedVisualMap, onLoadedMap);
        }
        else
        {
            (onLoadedVisualMap_BackSelfMap, onLoadedMap_BackSelfMap) = (onLoadedVisualMap, onLoadedMap);
            ChangeMap(selfMapId);
        }
    }
}
