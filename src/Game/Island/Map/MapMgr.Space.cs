namespace Vantry.Game;

// Checks whether there is free land for gains. It reserves nothing.
public partial class MapMgr
{
    /// <summary>
    /// Whether a number of items has room on free land or in a bubble. For a reward group only the first reward is checked.
    /// </summary>
    public bool HasSpaceOnMap(int configId, int num, bool isShowErrorCode)
    {
        if (GameEntry.ConfigTable.Tables.GetConfigIdType(configId) == ConfigIdType.RewardGroupId)
        {
            if (RewardInfoManager.GetRewardInfoByRewardGroupId(configId) is not [var first, ..])
            {
                return true;
            }

            configId = first.configId;
            num = num * first.Count;
        }

        return HasSpaceOnMap([new CommonRewardInfo(configId, num)], isShowErrorCode);
    }

    public bool HasSpaceOnMapByRewardGroupId(int rewardGroupId, bool isShowErrorCode) =>
        HasSpaceOnMap(RewardInfoManager.GetRewardInfoByRewardGroupId(rewardGroupId), isShowErrorCode);

    public bool HasSpaceOnMap(IEnumerable<CommonRewardInfo> rewardInfos, bool isShowErrorCode)
    {
        var tables = GameEntry.ConfigTable.Tables;
        return HasSpaceOnMap(
            isShowErrorCode,
            rewardInfos
                .Where(reward =>
                    tables.GetConfigIdType(reward.configId) == ConfigIdType.ItemId && tables.DTItemDef.GetOrDefault(reward.configId) != null
                )
                .SelectMany(reward =>
                    Enumerable.Repeat((tables.DTItemDef[reward.configId].W, tables.DTItemDef[reward.configId].H), reward.Count)
                )
        );
    }

    public bool HasSpaceOnMapBySize(int w, int h, int num, bool isShowErrorCode) =>
        HasSpaceOnMap(isShowErrorCode, Enumerable.Repeat((w, h), num));

    private bool HasSpaceOnMap(bool isShowErrorCode, IEnumerable<(int W, int H)> sizes)
    {
        bool fits = !BubbleMgr.Instance.BubbleNumIsReachedLimit || (IsInGardenMap ? HasLand(sizes) : HasLandOnIsland(sizes));
        if (!fits && isShowErrorCode)
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.IslandFull);
        }

        return fits;
    }

    // Elsewhere gains wait on the island, and only the amount of its free land is known.
    private static bool HasLandOnIsland(IEnumerable<(int W, int H)> sizes)
    {
        int free = TileMgr.Instance.MergeEmptyLivingTileCount;
        foreach (var (w, h) in sizes)
        {
            free -= w * h;
            if (free < 0)
            {
                return false;
            }
        }

        return true;
    }

    private static bool HasLand(IEnumerable<(int W, int H)> sizes)
    {
        List<MetaTile> reserved = [];
        bool fits = sizes.All(size =>
        {
            if (TileMgr.Instance.GetNearbyEmptyMetaTile(GameEntry.CameraManager.Position2D, 1, 1, -1, size.W, size.H) is not { } place)
            {
                return false;
            }

            place.SubscribeMetaTile();
            reserved.Add(place);
            return true;
        });
        reserved.ForEach(static place => place.UnsubscribeMetaTile());
        return fits;
    }
}
