namespace Vantry.Game;

/// <summary>Reports players and their actions to an analytics service, which is replaced by a file in the data folder.</summary>
public static partial class ThinkingAnalyticsMgr
{
    private const string c_PayMethod = "Android_WX";

    private static readonly AnalyticsFile s_Service = new("analytics.jsonl");
    private static readonly AnalyticsFile s_Bids = new("analytics-bids.jsonl");
    private static AnalyticsSuperProperties? s_Player;

    private static string Now => TimeUtility.FormatDate(TimeUtility.GetClientEpochTimestamp(), "yyyy-MM-dd HH:mm:ss");

    public static void login(string uid)
    {
        s_Service.Account = uid;
        Track("UserLogin");
        string now = Now;
        UserSet(new() { ["Last_Login_Time"] = now }, isOnce: false);
        UserSet(new() { ["Register_Time"] = now }, isOnce: true);
    }

    public static void register() => Track("UserRegister");

    public static void ta_app_start() => Track("enter_game");

    /// <summary>The following events belong to no player.</summary>
    public static void ta_app_end() => s_Service.Account = "";

    /// <summary>Empty, because the service notices this itself.</summary>
    public static void ta_app_install() { }

    public static string GetDeviceId() => AccountCtrl.DeviceId;

    /// <summary>The id of a player, or that of the device before the login.</summary>
    public static string GetDistinctId() => s_Service.Account != "" ? s_Service.Account : AccountCtrl.DeviceId;

    public static bool IsTrack() => true;

    /// <summary>Adds the player's present values to every event from now on.</summary>
    public static void SetDynamicSuperProperties() => s_Player = new AnalyticsSuperProperties();

    /// <summary>Sets values of the player. With <c>isOnce</c>, values that the service already knows are kept.</summary>
    public static void UserSet(Dictionary<string, object?> properties, bool isOnce) =>
        s_Service.Write(isOnce ? "user_set_once" : "user_set", "", properties);

    /// <summary>Reports through which channel the player has come, if that is known.</summary>
    public static void SetChannel(string? channel)
    {
        if (channel != null)
        {
            UserSet(new() { ["Channel"] = channel }, isOnce: true);
        }
    }

    public static void SetOpenID(string OpenID) => UserSet(new() { ["Open_Id"] = OpenID }, isOnce: true);

    public static void SetUserName(string name) => UserSet(new() { ["User_Nickname"] = name }, isOnce: false);

    public static void SetLevel(int level) => UserSet(new() { ["Level"] = level }, isOnce: false);

    public static void SetPower(int power) => UserSet(new() { ["Power"] = power }, isOnce: false);

    public static void SetZhenZhu(int ZhenZhu) => UserSet(new() { ["ZhenZhu"] = ZhenZhu }, isOnce: false);

    public static void SetSongMu(int SongMu) => UserSet(new() { ["SongMu"] = SongMu }, isOnce: false);

    public static void SetYuBi(int YuBi) => UserSet(new() { ["YuBi"] = YuBi }, isOnce: false);

    public static void SetZhenZhu_Capacity(int ZhenZhu_Capacity) =>
        UserSet(new() { ["ZhenZhu_Capacity"] = ZhenZhu_Capacity }, isOnce: false);

    public static void SetSongMu_Capacity(int SongMu_Capacity) => UserSet(new() { ["SongMu_Capacity"] = SongMu_Capacity }, isOnce: false);

    public static void SetHealLand(int HealLand) => UserSet(new() { ["HealLand"] = HealLand }, isOnce: false);

    public static void SetHandbookPoint(int HandbookPoint) => UserSet(new() { ["HandbookPoint"] = HandbookPoint }, isOnce: false);

    public static void SetFavorability(int Favorability) => UserSet(new() { ["Favorability"] = Favorability }, isOnce: false);

    public static void SetElfNum(int ElfNum) => UserSet(new() { ["ElfNum"] = ElfNum }, isOnce: false);

    public static void SetTravelLevel(int TravelLevel) => UserSet(new() { ["TravelLevel"] = TravelLevel }, isOnce: false);

    public static void SetMonthCardA(string endAt) => UserSet(new() { ["MonthCardA"] = endAt }, isOnce: false);

    public static void SetMonthCardB(string endAt) => UserSet(new() { ["MonthCardB"] = endAt }, isOnce: false);

    public static void SetVIPLevel(int level) => UserSet(new() { ["VIPLevel"] = level }, isOnce: false);

    public static void SetSocialLevel(int level) => UserSet(new() { ["SocialLevel"] = level }, isOnce: false);

    public static void SetFriendsCount(int count) => UserSet(new() { ["FriendsCount"] = count }, isOnce: false);

    public static void SetFriendTreeLevel(int level) => UserSet(new() { ["FriendTreeLevel"] = level }, isOnce: false);

    public static void SetClothHandbookPoint(int ClothHandbookPoint) =>
        UserSet(new() { ["ClothHandbookPoint"] = ClothHandbookPoint }, isOnce: false);

    public static void SetMainPlotProgress(int MainPlotProgress) =>
        UserSet(new() { ["MainPlotProgress"] = MainPlotProgress }, isOnce: false);

    private static void Track(string name, Dictionary<string, object?>? properties = null) =>
        s_Service.Write("track", name, properties ?? [], s_Player?.GetDynamicSuperProperties());
}
