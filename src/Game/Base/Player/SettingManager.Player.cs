using System.Runtime.CompilerServices;
using System.Text.Json;

namespace Vantry.Game;

// Settings that this device stores for each player. The id of the last player who logged in is part of their names.
public partial class SettingManager
{
    public const string SEPARATOR = "#|#";

    private const int c_MaxOpenTimes = 10;

    private static string U => LastLoginUserID.ToString(CultureInfo.InvariantCulture);

    public static bool SortByQuality
    {
        get => GetBool(Constant.Setting.BackpackSortByQuality);
        set => Set(value, Constant.Setting.BackpackSortByQuality);
    }

    /// <summary>Whether this device has stored which parts of the profile the player has seen.</summary>
    public static bool HasUserDataRedTipInfo => Store.Has(Constant.Setting.UserDataRedTipInfo + U);

    public static UserDataRedTipInfo? UserDataRedTipInfo
    {
        get => Store.GetJson<UserDataRedTipInfo>(Constant.Setting.UserDataRedTipInfo + U);
        set => Set(JsonSerializer.Serialize(value), Constant.Setting.UserDataRedTipInfo);
    }

    public static int SevenDaysTaskRedTipInfo
    {
        get => GetInt(Constant.Setting.SevenDaysTaskTipInfo);
        set => Set(value, Constant.Setting.SevenDaysTaskTipInfo);
    }

    /// <summary>The ids of tasks that were announced, separated by "|".</summary>
    public static string TaskTipsInfo
    {
        get => Text();
        set => Set(value);
    }

    /// <summary>The ids of new elves that haven't introduced themselves yet or will do so once more, separated by "|".</summary>
    public static string NewElves
    {
        get => Text();
        set => Set(value);
    }

    // When something was last done or shown, in seconds since 1970.
    public static int PowerGetActivityEndTime
    {
        get => GetInt();
        set => Set(value);
    }

    public static int DailyElfHouseSpeedAdCheckTime
    {
        get => GetInt();
        set => Set(value);
    }

    public static int DailyAdCheckTime
    {
        get => GetInt();
        set => Set(value);
    }

    public static int DailyTaskSeenUntil
    {
        get => GetInt();
        set => Set(value);
    }

    /// <summary>The end of the day on which the player has last read the board of the week.</summary>
    public static int BoardSeenUntil
    {
        get => GetInt();
        set => Set(value);
    }

    /// <summary>The functions that the board told of on that day, separated by "|".</summary>
    public static string BoardFunctions
    {
        get => Text();
        set => Set(value);
    }

    public static int DailyDeadTileCheckTime
    {
        get => GetInt();
        set => Set(value);
    }

    public static int DailyChargeItemCheckTime
    {
        get => GetInt();
        set => Set(value);
    }

    public static int DailyRefreshServerAdsDataTime
    {
        get => GetInt();
        set => Set(value);
    }

    public static int LimitTaskStartTime
    {
        get => GetInt();
        set => Set(value);
    }

    public static int CumulativeRechargeStartTime
    {
        get => GetInt();
        set => Set(value);
    }

    public static int RegularSianInStartTime
    {
        get => GetInt();
        set => Set(value);
    }

    // 1 if the game has been started from there.
    public static int BtnAdcollectFreeRewardsStatus
    {
        get => GetInt();
        set => Set(value);
    }

    public static int BtnAdhomeFreeRewardsStatus
    {
        get => GetInt();
        set => Set(value);
    }

    public static int SocialClubChatRedTip
    {
        get => GetInt();
        set => Set(value);
    }

    public static int WorldChatRedTip
    {
        get => GetInt();
        set => Set(value);
    }

    public static int NormalMergeTipsPopTimes
    {
        get => GetInt();
        set => Set(value);
    }

    public static bool AFKChestAnima
    {
        get => GetBool();
        set => Set(value);
    }

    /// <summary>Whether the player has folded the clock and the weather.</summary>
    public static bool IsTopListFolded
    {
        get => GetBool();
        set => Set(value);
    }

    /// <summary>Whether the player has folded the list of entrances at this side of the map.</summary>
    public static bool IsLeftListFolded
    {
        get => GetBool();
        set => Set(value);
    }

    public static bool IsRightListFolded
    {
        get => GetBool();
        set => Set(value);
    }

    public static bool WorldChatSetting
    {
        get => GetBool();
        set => Set(value);
    }

    public static bool ClubChatSetting
    {
        get => GetBool();
        set => Set(value);
    }

    /// <summary>The last notice of the club that the player has read.</summary>
    public static string SocialClubNoticePop
    {
        get => Store.GetString(ClubNoticeKey);
        set => Store.Set(ClubNoticeKey, value);
    }

    /// <summary>The ids of friends whose chats the player has removed, separated by "|".</summary>
    public static string RemoveFriendChatIDs => Text();

    /// <summary>In which run of the themed games the player has seen which game last.</summary>
    public static (int StartTime, int GameId) ThemedGameSeen
    {
        get =>
            (
                Store.GetInt($"{U}/{GameFunctionType.ThemedEventGame}/RedDotTime"),
                Store.GetInt($"{U}/{GameFunctionType.ThemedEventGame}/RedDotGameId")
            );
        set
        {
            Store.Set($"{U}/{GameFunctionType.ThemedEventGame}/RedDotTime", value.StartTime);
            Store.Set($"{U}/{GameFunctionType.ThemedEventGame}/RedDotGameId", value.GameId);
        }
    }

    private static string ClubNoticeKey => $"SocialClubNoticePop{U}{UserDataManager.Instance.GetSocialClubID()}";

    private static int Now => (int)TimeUtility.GetClientEpochTimestamp();

    public static void AddFriendChatIDs(int id) =>
        Set(RemoveFriendChatIDs == "" ? $"{id}" : $"{RemoveFriendChatIDs}|{id}", nameof(RemoveFriendChatIDs));

    public static void SetRemoveFriendChatId(IEnumerable<int> ids) => Set(string.Join('|', ids), nameof(RemoveFriendChatIDs));

    public static int GetFriendChatRedTip(int friendId) => Store.GetInt($"FriendChatRedTip{U}{friendId}");

    public static void SetFriendChatRedTip(int friendId, int time) => Store.Set($"FriendChatRedTip{U}{friendId}", time);

    /// <param name="part">Distinguishes several activities of one type; "" if there is only one.</param>
    public static int GetActivityStartTime(GameFunctionType activityType, string part = "") =>
        Store.GetInt($"{U}/{activityType}{part}/StartTime");

    public static void SetActivityStartTime(GameFunctionType activityType, int time, string part = "") =>
        Store.Set($"{U}/{activityType}{part}/StartTime", time);

    public static int GetMiniGameHouseDailyTaskLastRefreshTime() =>
        Store.GetInt($"{GameFunctionType.MiniGameHouse}.LastRefreshTime.{U}", Now);

    public static void SetMiniGameHouseDailyTaskLastRefreshTime(int time) =>
        Store.Set($"{GameFunctionType.MiniGameHouse}.LastRefreshTime.{U}", time);

    /// <summary>A value that a feature stores for a red dot.</summary>
    public static int GetRedDotValue(string path, int defaultValue) => Store.GetInt($"{U}.RedDot.{path}", defaultValue);

    public static void SetRedDotValue(string path, int value) => Store.Set($"{U}.RedDot.{path}", value);

    /// <summary>Whether the player has shared this in this chat today.</summary>
    public static bool GetShareState(ShareModel shareModel, ChatType shareItemType, int friendID) =>
        !TimeUtility.IsNewDayFromOldTime(Store.GetInt(ShareKey(shareModel, shareItemType, friendID)));

    /// <summary>The train may be shared several times a day.</summary>
    public static void SetShareState(ShareModel shareModel, ChatType shareItemType, int friendID)
    {
        if (shareModel != ShareModel.HomeTrain)
        {
            Store.Set(ShareKey(shareModel, shareItemType, friendID), Now);
        }
    }

    public static int GetActivityPageOpenTimes() => GetInt("Subscribe_ActivityPageOpenTimes_");

    public static void SetActivityPageOpenTimes() =>
        Set(Math.Min(GetActivityPageOpenTimes() + 1, c_MaxOpenTimes), "Subscribe_ActivityPageOpenTimes_");

    public static int GetTrainOpenTimes() => GetInt("Subscribe_TrainOpenTimes_");

    public static void SetTrainOpenTimes() => Set(Math.Min(GetTrainOpenTimes() + 1, c_MaxOpenTimes), "Subscribe_TrainOpenTimes_");

    public static bool isShowFormUnlockAnima(int id) => GetBool($"StageUnlock_{id}_");

    public static void SetShowFormUnlockAnima(int id) => Set(value: true, $"StageUnlock_{id}_");

    public static int GetTimeLimitPackPopTimestamp() => GetInt("TimeLimitPackPopTimestamp_");

    public static void SetTimeLimitPackPopTimestamp() => Set(Now, "TimeLimitPackPopTimestamp_");

    public static int GetTriggerPackPopTimestamp() => GetInt("TriggerPackPopTimestamp_");

    public static void SetTriggerPackPopTimestamp() => Set(Now, "TriggerPackPopTimestamp_");

    public static int GetUnlimitPackPopTimestamp() => GetInt("UnlimitPackPopTimestamp_");

    public static void SetUnlimitPackPopTimestamp() => Set(Now, "UnlimitPackPopTimestamp_");

    /// <summary>Stores a list under a key that the caller chooses.</summary>
    public static void SetStringList(string key, IReadOnlyCollection<string>? list) => Store.Set(key, string.Join(SEPARATOR, list ?? []));

    public static List<string> GetStringList(string key)
    {
        string text = Store.GetString(key);
        return text == "" ? [] : [.. text.Split(SEPARATOR)];
    }

    private static string ShareKey(ShareModel model, ChatType chat, int friendID) =>
        $"SetShareState.{U}.{(int)model}.{(int)chat}{(chat == ChatType.Friend ? $".{friendID}" : "")}";

    // Without a key, the name of the calling property is used.
    private static int GetInt([CallerMemberName] string key = "") => Store.GetInt(key + U);

    private static bool GetBool([CallerMemberName] string key = "") => Store.GetBool(key + U);

    private static string Text([CallerMemberName] string key = "") => Store.GetString(key + U);

    private static void Set(int value, [CallerMemberName] string key = "") => Store.Set(key + U, value);

    private static void Set(bool value, [CallerMemberName] string key = "") => Store.Set(key + U, value);

    private static void Set(string value, [CallerMemberName] string key = "") => Store.Set(key + U, value);
}
