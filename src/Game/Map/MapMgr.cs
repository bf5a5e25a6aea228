/*
 * Moves the player between maps, answers whether rewards will fit on the land, and applies what
 * the server sends about opened fog and resources. Init ties the messages to their handlers.
 * ChangeMap sets MapId and MapDef together, and IsInGardenMap reads MapDef to decide whether
 * HasSpaceOnMap may fall back on bubbles. That check reserves tiles only while it runs.
 */
using CommonMap;
using GameExpand;
using Merge;

namespace Vantry.Game;

/// <summary>The map that is up: how one is entered and left, and what the server tells about it.</summary>
public sealed partial class MapMgr : MonoSingLeton<MapMgr>
{
    private const int c_NoSpace = 901002;

    public int MapId { get; private set; }
    public DRMapDef? MapDef { get; private set; }

    /// <summary>The map of a friend is up.</summary>
    public bool isFriendMap { get; private set; }
    public bool IsInGardenMap => MapDef?.MapType == MapType.Merge;

    /// <summary>Everything that stands on the map.</summary>
    public Node Root { get; private set; } = new("Map");

    public override void Init()
    {
        ItemMgr.Startup();
        Scope.Handle<S_MERGE_MAP_INFO>(ProtoDef.MERGE_MAP_INFO, OnMERGE_MAP_INFO);
        Scope.Handle<S_MERGE_UNLOCK_FOG>(ProtoDef.MERGE_UNLOCK_FOG, OnMERGE_UNLOCK_FOG);
        // The push carries the same message as the reply, so one handler serves both.
        Scope.Handle<S_MERGE_UNLOCK_FOG>(ProtoDef.MERGE_UNLOCK_FOG_Push, OnMERGE_UNLOCK_FOG);
        Scope.Handle<S_RESOURCE_PUSH>(ProtoDef.RESOURCE_PUSH, push =>
        {
            AnalysisServerMgr.SyncAnalysisServerResourceData(push.Resource);
            if (push.WhetherPopUp == true)
            {
                RewardInfoManager.OpenRewardInfo(push.Resource);
            }
        });
    }

    /// <summary>Leaves for another map, behind closed clouds.</summary>
    public void ChangeMap(int mapId)
    {
        if (mapId == MapId)
        {
            return;
        }
        // An unknown id ends here, before the clouds close, so the present map stays up.
        if (GameEntry.ConfigTable.Tables.DTMapDef.GetOrDefault(mapId) is not { } row)
        {
            Log.Error($"不存在地图id为{mapId}的地图配置信息");
            return;
        }
        ChangeTransitionForm.Behind(() =>
        {
            // The old map is taken down while MapId and MapDef still describe it; both change
            // before the new scene is asked for.
            RemoveMap();
            (MapId, MapDef) = (mapId, row);
            GameEntry.Scene.ChangeScene(row.SceneId);
        });
    }

    /// <summary>Whether so many things of a kind find free land, or a bubble.</summary>
    public bool HasSpaceOnMap(int configId, int num, bool isShowErrorCode) => HasSpaceOnMap([new CommonRewardInfo(configId, num)], isShowErrorCode);

    /// <summary>
    /// Rewards that are not items need no land, so a list without items fits. Each place found is
    /// reserved at once, or the next search would count it again: two 2x2 items need eight free
    /// tiles, not the same four twice.
    /// </summary>
    public bool HasSpaceOnMap(IReadOnlyList<CommonRewardInfo> rewardInfos, bool isShowErrorCode)
    {
        var tables = GameEntry.ConfigTable.Tables;
        var near = GetScenePoint_Item();
        List<MetaTile> reserved = [];
        bool fits = true;
        foreach (var reward in rewardInfos.Where(reward => tables.GetConfigIdType(reward.configId) == ConfigIdType.ItemId))
        {
            var row = tables.DTItemDef[reward.configId];
            for (int i = 0; i < reward.Count && fits; i++)
            {
                if (TileMgr.Instance.GetNearbyEmptyMetaTile(near, -1, row.W, row.H) is { } place)
                {
                    place.SubscribeMetaTile();
                    reserved.Add(place);
                }
                else
                {
                    fits = false;
                }
            }
        }
        // Only free places were reserved, so this restores the earlier state, also after a failed
        // search.
        reserved.ForEach(static place => place.UnsubscribeMetaTile());
        // A bubble can take what the land can't, but only on a garden map and below the bubble
        // limit.
        fits = fits || IsInGardenMap && !BubbleMgr.Instance.BubbleNumIsReachedLimit;
        if (!fits && isShowErrorCode)
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(c_NoSpace);
        }
        return fits;
    }

    /// <summary>Free land near the middle of the screen, or none.</summary>
    public static MetaTile? GetScenePoint_Item() => TileMgr.Instance.GetNearbyEmptyMetaTile(GameEntry.CameraManager.Position, 1, 1);

    private static void OnMERGE_UNLOCK_FOG(S_MERGE_UNLOCK_FOG reply)
    {
        foreach (uint id in reply.UnlockFogAreaIds)
        {
            FogMgr.Instance.AddUnlockedFogAreaId((int)id);
        }
        // This sets the land living or dead and creates its entities, so it comes before the items
        // that are added to it.
        TileMgr.Instance.UpdateTile(reply.AddMap);
        foreach (uint id in reply.UnlockFogAreaIds)
        {
            FogMgr.Instance.TryUnlockFogArea((int)id);
        }
        ItemMgr.Instance.DealwithOccupiedAddItems(reply.AddItems);
        GameEntry.Sound.PlayUISound(20014);
    }
}
