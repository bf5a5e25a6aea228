namespace Vantry.Game;

/// <summary>The player's figures that go with every event, as they are at that moment.</summary>
public sealed class AnalyticsSuperProperties
{
    /// <summary>Of the player's stall; whoever trades knows.</summary>
    public static Func<int> SocialLevel { private get; set; } = static () => 0;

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
            // Asking must not bring a map into being.
            ["Cur_HealLand"] = TileMgr.HasInstance && MapMgr.HasInstance ? TileMgr.Instance.GetMergeLivingTileCount : 0,
            ["Cur_HandbookPoint"] = player.GetHandbookPoint(),
            ["Cur_ZhenZhu_Capacity"] = player.GetMaxGold(),
            ["Cur_SongMu_Capacity"] = player.GetMaxWood(),
            ["Cur_SocialLevel"] = SocialLevel(),
            ["Cur_VIPLevel"] = player.UserPrivilegeVipLevel,
            ["Cur_ClothHandbookPoint"] = player.GetDressHandbookPoint()
        };
    }
}
