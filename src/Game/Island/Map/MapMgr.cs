using GameExpand;
using Merge;

namespace Vantry.Game;

/// <summary>The present map: entering and leaving it, and the server's messages about it.</summary>
public sealed partial class MapMgr : MonoSingLeton<MapMgr>
{
    private static readonly Dictionary<MapType, Action> s_Preparations = [];

    private readonly Scope m_Listening = new(nameof(MapMgr));
    private bool m_TakesGains;

    /// <summary>
    /// Raised before a map that the player can furnish is loaded again or left. Items that the server doesn't know have to be removed then.
    /// </summary>
    public event Action? Replacing;

    /// <summary>The scope of what is shown before the server has confirmed it. It ends when the board is loaded again, or left.</summary>
    internal Scope UnconfirmedScope { get; } = new(nameof(UnconfirmedScope));

    /// <summary>The scenery around the tiles, which the camera doesn't leave.</summary>
    public SKRect MapBounds { get; private set; }

    /// <summary>The parent of everything on the map that isn't an entity.</summary>
    public Node Root { get; private set; } = new("Map");

    public override void Init()
    {
        GameEntry.WebSocket.Sent += id =>
        {
            if (ChangesBoard(id))
            {
                m_SentChanges++;
            }
        };

        // These messages are handled even between two maps, because a late answer may still bring gains.
        ItemMgr.Instance.AddSocketProtoListener();
        BubbleMgr.Instance.AddSocketProtoListener();
    }

    public override void Dispose()
    {
        m_Listening.End();
        UnconfirmedScope.End();
        ForgetEntrances();
        MapDataLoadComplete = false;
        m_OnLoadedMap = null;
        m_OnLoadedVisualMap = null;
        MapDef = null;
        MapData = null;
        base.Dispose();
    }

    /// <summary>Sets what is done when the player sets out for a map of a type.</summary>
    public static void Add(MapType map, Action prepare) => s_Preparations.Add(map, prepare);

    /// <summary>Goes to another map while clouds cover the screen.</summary>
    public void ChangeMap(int mapId, bool isFriend = false)
    {
        if (mapId == MapId)
        {
            return;
        }

        if (GameEntry.ConfigTable.Tables.DTMapDef.GetOrDefault(mapId) is not { } row)
        {
            Log.Error($"不存在地图id为{mapId}的地图配置信息");
            return;
        }

        if (row.MapType == MapType.Merge)
        {
            MapScene.PreloadPictures(row.Name, GameEntry.ConfigTable.Tables.DTMap);
        }

        s_Preparations.GetValueOrDefault(row.MapType)?.Invoke();
        ChangeTransitionForm.RunWhenCovered(() =>
        {
            RemoveMap(true);
            isFriendMap = isFriend;
            MapId = mapId;
            MapDef = row;
            GameEntry.Scene.ChangeScene(row.SceneId);
        });
    }

    public void ChangeMapToStage() => ChangeMap(Map.Stage);

    public bool CheckInMapByCoord(int x, int y) => x >= m_MinCoordX && x <= m_MaxCoordX && y >= m_MinCoordY && y <= m_MaxCoordY;

    public void SetSceneBackMapBounds(SKRect bounds) => MapBounds = bounds;

    /// <summary>Handles the server's messages about the map until it is removed.</summary>
    public void Listen()
    {
        m_Listening.Restart();
        FogMgr.Instance.AddSocketProtoListener();
        ElfMgr.Instance.AddSocketProtoListener();
        m_Listening.Handle<S_MERGE_UNLOCK_FOG>(ProtoDef.MERGE_UNLOCK_FOG_Push, OnMERGE_UNLOCK_FOG);
        if (!m_TakesGains)
        {
            // Gains are handled from the first map on, wherever the player is, even on a friend's island.
            Scope.Handle<S_RESOURCE_PUSH>(OnRESOURCE_PUSH);
            m_TakesGains = true;
        }
    }

    private void RemoveListener()
    {
        m_Listening.End();
        UnconfirmedScope.Restart();
        FogMgr.Instance.RemoveSocketProtoListener();
        ElfMgr.Instance.RemoveSocketProtoListener();
    }

    private static void OnMERGE_UNLOCK_FOG(S_MERGE_UNLOCK_FOG reply) =>
        FogMgr.Instance.OnUnlocked(reply.UnlockFogAreaIds, reply.AddMap, reply.AddItems);

    private static void OnRESOURCE_PUSH(S_RESOURCE_PUSH push)
    {
        AnalysisServerMgr.SyncAnalysisServerResourceData(push.Resource);
        if (push.WhetherPopUp == true)
        {
            RewardInfoManager.OpenRewardInfo(push.Resource);
        }
    }
}
