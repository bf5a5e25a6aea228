namespace Vantry.Game;

/// <summary>How much the player has of anything that a configuration id names, and whether that is enough.</summary>
public static class GameResourceMgr
{
    private const int c_SpeedUpTime = 53;

    public static int GetResourceNum(int configId) => GameEntry.ConfigTable.Tables.GetConfigIdType(configId) switch
    {
        ConfigIdType.CurrencyId => UserDataManager.Instance.GetCurrencyOrProps(configId),
        ConfigIdType.ItemId => ItemMgr.Instance.GetItemCount(configId) + BackpackMgr.Instance.GetItemCount(configId),
        _ => 0
    };

    /// <summary>Whether there is enough; otherwise the player may be told what is missing.</summary>
    public static bool SatisfyResourceNum(int configId, int num, bool isShowTip = false)
    {
        if (GetResourceNum(configId) >= num)
        {
            return true;
        }
        if (isShowTip)
        {
            TipsForm.ShowMessage(Texts.Get("Common/ItemInsufficient", GetResourceName(configId)));
        }
        return false;
    }

    /// <summary>The first that is missing ends the check.</summary>
    public static bool SatisfyResourceNum(IEnumerable<CommonRewardInfo> rewardInfos, bool isShowTip = false) =>
        rewardInfos.All(reward => SatisfyResourceNum(reward.configId, reward.Count, isShowTip));

    public static bool SatisfyResourceNum(IEnumerable<ItemNumGroup> itemNumGroups, bool isShowTip = false) =>
        itemNumGroups.All(group => SatisfyResourceNum(group.ID, group.Num, isShowTip));

    /// <summary>Whether the player has everything that these reward groups may give.</summary>
    public static bool SatisfyResourceNum(IEnumerable<int> rewardGroupConfigIds) =>
        SatisfyResourceNum(RewardInfoManager.GetRewardInfoByRewardGroupIdList(rewardGroupConfigIds));

    public static string GetResourceName(int configId) => GameEntry.ConfigTable.Tables.GetItemName(configId);

    public static string GetResourceNumText(int configId) => GetResourceNumText(configId, GetResourceNum(configId));

    public static string GetResourceNumText(int configId, int num) =>
        configId == c_SpeedUpTime ? TimeUtility.SecondToHHMMSS(num) : GameUtility.ConversionUnitOfQuantity(num, 4);

    public static List<int> GetConfigIDByCategories(Categories categories) =>
        [.. GameEntry.ConfigTable.Tables.DTItemDef.DataList.Where(row => row.CustomFunction == categories).Select(static row => row.ID)];
}
