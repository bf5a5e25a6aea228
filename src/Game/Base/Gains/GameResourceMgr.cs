namespace Vantry.Game;

/// <summary>How much the player has of anything with a configuration id, and whether that is enough.</summary>
public static class GameResourceMgr
{
    private static readonly Dictionary<ConfigIdType, Func<int, int>> s_Counters = new()
    {
        [ConfigIdType.CurrencyId] = static id => UserDataManager.Instance.GetCurrencyOrProps(id),
    };

    public static void Add(ConfigIdType kind, Func<int, int> count) => s_Counters.Add(kind, count);

    /// <summary>How much the player can still spend. The cost of open requests is subtracted already.</summary>
    public static int GetResourceNum(int configId) =>
        s_Counters.TryGetValue(GameEntry.ConfigTable.Tables.GetConfigIdType(configId), out var count)
            ? Math.Max(0, count(configId) - Request.GetPendingCost(configId))
            : 0;

    /// <summary>Whether the player has enough. If not, a message can say what is missing, and a form can open that says where to get it.</summary>
    /// <param name="isShowExchange">Whether this form also offers the item for diamonds.</param>
    public static bool SatisfyResourceNum(
        int configId,
        int num,
        bool isShowTip = false,
        bool isShowItemAccess = false,
        bool isShowExchange = false
    )
    {
        if (GetResourceNum(configId) >= num)
        {
            return true;
        }

        if (isShowTip)
        {
            TipsForm.ShowMessage(Texts.Get("Common/ItemInsufficient", GetResourceName(configId)));
        }

        if (isShowItemAccess)
        {
            GameEntry.UI.OpenItemAccessForm(configId, isShowExchange, num - GetResourceNum(configId));
        }

        return false;
    }

    public static bool SatisfyResourceNum(CommonRewardInfo rewardInfo) => SatisfyResourceNum(rewardInfo.configId, rewardInfo.Count);

    public static bool SatisfyResourceNum(
        ItemNumGroup? itemNumGroup,
        bool isShowTip = false,
        bool isShowItemAccess = false,
        bool isShowExchange = false
    ) => itemNumGroup == null || SatisfyResourceNum(itemNumGroup.ID, itemNumGroup.Num, isShowTip, isShowItemAccess, isShowExchange);

    /// <summary>Stops at the first item that is missing.</summary>
    public static bool SatisfyResourceNum(
        IEnumerable<CommonRewardInfo> rewardInfos,
        bool isShowTip = false,
        bool isShowItemAccess = false,
        bool isShowExchange = false
    ) => rewardInfos.All(reward => SatisfyResourceNum(reward.configId, reward.Count, isShowTip, isShowItemAccess, isShowExchange));

    public static bool SatisfyResourceNum(
        IEnumerable<ItemNumGroup> itemNumGroups,
        bool isShowTip = false,
        bool isShowItemAccess = false,
        bool isShowExchange = false
    ) => itemNumGroups.All(group => SatisfyResourceNum(group, isShowTip, isShowItemAccess, isShowExchange));

    /// <summary>Whether the player has everything that a reward group contains.</summary>
    public static bool SatisfyResourceNum(int rewardGroupConfigId) => SatisfyResourceNum([rewardGroupConfigId]);

    public static bool SatisfyResourceNum(IEnumerable<int> rewardGroupConfigIds) =>
        SatisfyResourceNum(RewardInfoManager.GetRewardInfoByRewardGroupIdList(rewardGroupConfigIds));

    public static string GetResourceName(int configId) => GameEntry.ConfigTable.Tables.GetItemName(configId);

    public static string GetResourceNumText(int configId) => GetResourceNumText(configId, GetResourceNum(configId));

    public static string GetResourceNumText(int configId, int num) =>
        configId == (int)CurrencyType.SpeedUpTime ? TimeUtility.SecondToHHMMSS(num) : GameUtility.ConversionUnitOfQuantity(num, 4);

    public static List<int> GetConfigIDByCategories(Categories categories) =>
        [.. GameEntry.ConfigTable.Tables.DTItemDef.DataList.Where(row => row.CustomFunction == categories).Select(static row => row.ID)];
}
