using CommonMap;

namespace Vantry.Game;

/// <summary>
/// Items that fly over the map and drop others when they are tapped. They disappear when they are empty, or after some time.
/// </summary>
public sealed class FlyItemMgr : SingLeton<FlyItemMgr>
{
    private const int c_Priority = 105;

    private readonly Dictionary<string, FlyItemEntity> m_FlyItemDic = [];

    // The entities of all of them, including those that are still loading.
    private readonly Dictionary<string, int> m_FlyItemEntityIdDic = [];

    public IEnumerable<FlyItemEntity> All => m_FlyItemDic.Values;

    public FlyItemEntity? GetFlyItem(string flyItemId) => m_FlyItemDic.GetValueOrDefault(flyItemId);

    /// <summary>Whether a flying item covers a place on the map.</summary>
    public bool Covers(Vector2 place) => m_FlyItemDic.Values.Any(item => item.Covers(place));

    /// <param name="server">The server's data.</param>
    /// <param name="isInit">Whether the map is being loaded.</param>
    /// <param name="onShow">Called when the item is visible.</param>
    public void CreateFlyItem(FLY_ITEM server, bool isInit, Action onShow)
    {
        // If the player is elsewhere, the item will be there when the island is loaded again.
        bool isHere = isInit || MapMgr.Instance is { IsInGardenMap: true, isFriendMap: false };
        if (!isHere || AnalysisServerFlyItemData(server) is not { } info || m_FlyItemEntityIdDic.ContainsKey(info.FlyItemId))
        {
            onShow();
            return;
        }

        var place =
            GameUtility.GetTileV2PosByCoord(info.Coord.X, info.Coord.Y)
            + new Vector2(Random.Shared.NextSingle() * 2 - 1, Random.Shared.NextSingle() * 2 - 1);
        int id = m_FlyItemEntityIdDic[info.FlyItemId] = GameEntry.Entity.GenerateSerialId();
        GameEntry.Entity.ShowEntity<FlyItemEntity>(
            $"Item/{info.FlyItemDef.Prefab}",
            "FlyItemCloud",
            c_Priority,
            new FlyItemEntityData(id, place.ToVector3())
            {
                FlyItemInfo = info,
                OnShow = entity =>
                {
                    m_FlyItemDic[info.FlyItemId] = entity;
                    onShow();
                },
            }
        );
    }

    public void UpdateFlyItem(FLY_ITEM server)
    {
        if (AnalysisServerFlyItemData(server) is { } info)
        {
            GetFlyItem(info.FlyItemId)?.UpdateInfo(info);
        }
    }

    /// <summary>Makes the flying items match the server's data. If one is just dropping something, it is created again.</summary>
    internal void Reconcile(IReadOnlyCollection<FLY_ITEM> servers)
    {
        string[] outdated =
        [
            .. m_FlyItemEntityIdDic.Keys.Where(id =>
                GetFlyItem(id)?.IsClickGenerating == true || servers.All(server => server.FlyItemId != id)
            ),
        ];
        foreach (string id in outdated)
        {
            RemoveFlyItem(id);
        }

        foreach (var server in servers)
        {
            UpdateFlyItem(server);
            CreateFlyItem(server, isInit: true, static () => { });
        }
    }

    public void RemoveFlyItem(string flyItemId)
    {
        if (m_FlyItemEntityIdDic.Remove(flyItemId, out int entityId))
        {
            m_FlyItemDic.Remove(flyItemId);
            GameEntry.Entity.TryHideEntity(entityId);
        }
    }

    public void RemoveAllFlyItem()
    {
        foreach (string id in m_FlyItemEntityIdDic.Keys.ToArray())
        {
            RemoveFlyItem(id);
        }
    }

    private static FlyItemInfo? AnalysisServerFlyItemData(FLY_ITEM server)
    {
        if (GameEntry.ConfigTable.Tables.DTFlyItemDef.GetOrDefault(server.ConfigId) is { } row)
        {
            return new FlyItemInfo(
                server.FlyItemId,
                row,
                (server.X, server.Y),
                server.ResidueClickCount,
                server.CanClickCount > 0,
                server.LastClickTime,
                server.DieTime
            );
        }

        Log.Error($"飞行物配置表不存在id为 {server.ConfigId} 的数据");
        return null;
    }
}
