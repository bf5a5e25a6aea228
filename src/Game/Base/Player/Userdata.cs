using CommonMap;

namespace Vantry.Game;

/// <summary>The answer to the login.</summary>
public sealed class AccountInfo
{
    public int code { get; set; }
    public string? msg { get; set; }
    public Userdata? data { get; set; }
}

/// <summary>
/// The player's data as the server has sent them last. The login creates them, and the full data follow. Only replies and pushes change them,
/// always through <see cref="UserDataManager"/>. Times are in seconds since 1970.
/// </summary>
public sealed class Userdata
{
    public int userId { get; set; }
    public int lastLoginAt { get; set; }
    public string nickName { get; set; } = "";
    public int nickNameModifyCount { get; set; }
    public int headId { get; set; }
    public int headFrameId { get; set; }
    public int epithetId { get; set; }
    public string token { get; set; } = "";
    public int level { get; set; }
    public int exp { get; set; }
    public int diamond { get; set; }

    /// <summary>Without the bonus of attributes. The same is true for the comfort and the capacities.</summary>
    public int power { get; set; }
    public int wood { get; set; }
    public int maxWood { get; set; }
    public int gold { get; set; }
    public int maxGold { get; set; }
    public int handbookPoint { get; set; }
    public int dressHandbookPoint { get; set; }
    public int bagExpansionItem { get; set; }
    public int islandElfFavorLevel { get; set; }
    public int elfFavorAllLevel { get; set; }
    public int verifyStatus { get; set; }
    public int userAntiAddictionStatus { get; set; }
    public int messageCode { get; set; }
    public int rechargeSum { get; set; }
    public int loginDaysSum { get; set; }
    public int registerAt { get; set; }
    public FuncTag? funcTag { get; set; }
    public int Comfort { get; set; }
    public int ClubID { get; set; }
    public string ClubName { get; set; } = "";

    /// <summary>How much of the opening story the player has seen.</summary>
    public int isVideoPlayback { get; set; }
    public int powerMax { get; set; }
    public int comfortMax { get; set; }

    public bool isNewUser => lastLoginAt == 0;

    internal Dictionary<int, UserPersonalityInfo> unlockedUserPersonalityInfos { get; } = [];
    internal List<int> EmojiList { get; } = [];
    internal List<int> displayElfs { get; } = [];

    /// <summary>Props, and currencies without a field of their own.</summary>
    internal Dictionary<int, int> currencyAndPropsDic { get; } = [];
    internal Dictionary<(RightsType Type, int Id), RIGHTS> rightsDic { get; } = [];
}

/// <summary>Special rights of an account.</summary>
public sealed class FuncTag
{
    public int IsOpenGM { get; set; }
    public int IsInternal { get; set; }
}

/// <summary>A head, frame or title that the player owns. If the time is 0, it never expires.</summary>
public sealed record UserPersonalityInfo(int ConfigId, UserPersonalityType PersonalityType, int ExpirationTime)
{
    /// <summary>Whether the player hasn't seen it yet.</summary>
    public bool IsNew { get; set; }

    public bool IsExpired => ExpirationTime > 0 && ExpirationTime <= TimeUtility.GetClientEpochTimestamp();
}
