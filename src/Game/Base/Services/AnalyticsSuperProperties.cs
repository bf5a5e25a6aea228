namespace Vantry.Game;

/// <summary>Present values of the player that are added to every event.</summary>
public sealed class AnalyticsSuperProperties
{
    /// <summary>The level of the player's stall, and the healed land. The features for trading and for the maps set these.</summary>
    public static Func<int> SocialLevel { private get; set; } = static () => 0;
    public static Func<int> HealedLand { private get; set; } = static () => 0;

    public Dictionary<string, int> GetDynamicSuperProperties()
    {
        if (AccountCtrl.Instance.info?.data is not { } data)
        {
            return [];
        }

        var player = UserDataManager.Instance;
        return new()
        {
            ["Total_Days"] = TimeUtility.IntervalDay(TimeUtility.GetClientEpochTimestamp(), data.registerAt),
            ["Active_Days"] = data.loginDaysSum,
            ["Total_Payment"] = data.rechargeSum,
            ["Cur_Level"] = player.GetLevel(),
            ["Cur_Power"] = player.GetElfPower(),
            ["Cur_ZhenZhu"] = player.GetGold(),
            ["Cur_SongMu"] = player.GetWood(),
            ["Cur_YuBi"] = player.GetDiamond(),
            ["Cur_HealLand"] = HealedLand(),
            ["Cur_HandbookPoint"] = player.GetHandbookPoint(),
            ["Cur_ZhenZhu_Capacity"] = player.GetMaxGold(),
            ["Cur_SongMu_Capacity"] = player.GetMaxWood(),
            ["Cur_SocialLevel"] = SocialLevel(),
            ["Cur_VIPLevel"] = player.UserPrivilegeVipLevel,
            ["Cur_ClothHandbookPoint"] = player.GetDressHandbookPoint(),
        };
    }
}
