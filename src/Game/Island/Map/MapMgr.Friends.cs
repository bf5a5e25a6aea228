using GameExpand;

namespace Vantry.Game;

// Visits to friends' maps, and the way back.
public partial class MapMgr
{
    private Action? onLoadedVisualMap_BackSelfMap;
    private Action? onLoadedMap_BackSelfMap;

    public int friendMapId { get; set; }

    /// <summary>The player's own map, for the way back.</summary>
    public DRMapDef? selfMapDef { get; set; }
    public int selfMapId { get; set; }

    /// <summary>The data of the friend's map. It is kept after the visit.</summary>
    public S_FRIEND_MAP? CurfriendMap { get; private set; }

    /// <summary>Tells a guest who touches something that is only for the host.</summary>
    internal static void ShowHostOnlyTip() => TipsForm.ShowMessage(Texts.Get("Tips/HostOnly"));

    /// <param name="mapId">The id of the map.</param>
    /// <param name="onLoadedVisualMap">Called when the visible part of the map has appeared.</param>
    /// <param name="onLoadedMap">Called when everything has appeared.</param>
    /// <param name="friendMap">The server's data of the map.</param>
    /// <param name="doNotChangeMapId">Whether the player only goes to another map of the same friend.</param>
    public void LoadFriendMap(int mapId, Action? onLoadedVisualMap, Action? onLoadedMap, S_FRIEND_MAP friendMap, bool doNotChangeMapId)
    {
        isFriendMap = true;
        friendMapId = mapId;

        // Not changed on the way from one friend to another.
        if (!doNotChangeMapId && selfMapDef == null)
        {
            selfMapDef = MapDef;
            selfMapId = MapId;
        }

        // The friend's buildings use the materials of the visiting player.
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
            ChangeMap(mapId, isFriend: true);
        }
    }

    public void BackSelfMap(Action? onLoadedVisualMap, Action? onLoadedMap)
    {
        selfMapDef = null;
        isFriendMap = false;
        if (MapId == selfMapId)
        {
            LoadMap(onLoadedVisualMap, onLoadedMap);
        }
        else
        {
            onLoadedVisualMap_BackSelfMap = onLoadedVisualMap;
            onLoadedMap_BackSelfMap = onLoadedMap;
            ChangeMap(selfMapId);
        }
    }
}
