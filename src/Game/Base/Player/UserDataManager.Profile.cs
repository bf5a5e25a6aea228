using User;

namespace Vantry.Game;

// The player's name, level and profile.
public partial class UserDataManager
{
    public string GetToken() => Data.token;

    public void SetToken(string token) => Data.token = token;

    public int GetUserId() => Data.userId;

    public int GetSocialClubID() => Data.ClubID;

    public string GetSocialClubName() => Data.ClubName;

    public int GetLastLoginTime() => Data.lastLoginAt;

    public bool IsFirstLoginToday() => TimeUtility.IsNewDayFromOldTime(Data.lastLoginAt);

    /// <summary>How much of the opening story the player has seen.</summary>
    public int GetVideoPlayback() => Data.isVideoPlayback;

    internal void SetVideoPlayback(int next) => Data.isVideoPlayback = next;

    /// <summary>Whether the game is started on this device for the first time.</summary>
    public static bool CheckByAndroidAPI()
    {
        const string key = "InstallCheckedFinal";
        if (!DataFolder.Preferences.Has(key))
        {
            DataFolder.Preferences.Set(key, Data.isNewUser ? 1 : 0);
        }

        return DataFolder.Preferences.GetInt(key) == 1;
    }

    public string GetNickName() => Data.nickName;

    /// <summary>The name that others see, even if the player hasn't chosen one.</summary>
    public string GetDisplayName() => Data.nickName != "" ? Data.nickName : Texts.Get("UI/UserInfo/Nameless", GetUserId());

    public int GetNickNameModifyCount() => Data.nickNameModifyCount;

    public void AddNickNameModifyCount() => Data.nickNameModifyCount++;

    public void SetNickName(string nickName)
    {
        Data.nickName = nickName;
        GameEntry.Event.Fire(this, UserNickNameUpdateEventArgs.Create(nickName));
        ThinkingAnalyticsMgr.SetUserName(nickName);
    }

    /// <summary>Changes the name after the server has agreed, because it may refuse.</summary>
    public void C_UPDATE_NICK_NAME(string nickName) =>
        Scope.Claim(
            new C_UPDATE_NICK_NAME { NickName = nickName },
            (S_UPDATE_NICK_NAME _) =>
            {
                SetNickName(nickName);
                AddNickNameModifyCount();
            }
        );

    public int GetLevel() => Data.level;

    public void SetLevel(int level)
    {
        Data.level = level;
        UpgradeExp = Math.Max(0, GameEntry.ConfigTable.Tables.DTPlayerLevel.GetOrDefault(level)?.Exp ?? 0);
        GameEntry.Event.Fire(this, UserLevelUpdateEventArgs.Create(level));
        GameEntry.Event.Fire(this, GameTaskEventArgs.CreateByCondition(Condition.Level));
        ThinkingAnalyticsMgr.LevelUp();
        ThinkingAnalyticsMgr.SetLevel(level);
    }

    /// <summary>The highest elf power that the player has ever had.</summary>
    public int GetPowerMax() => Data.powerMax;

    public int GetComfortMax() => Data.comfortMax;

    /// <summary>The stickers that the player has received.</summary>
    public List<int> EmojiList => Data.EmojiList;

    public bool isUnlockEmoji(int configId) =>
        GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.DefaultUserEmoji.Contains(configId) || EmojiList.Contains(configId);

    /// <summary>The elves that others see in the player's profile.</summary>
    public List<int> GetDisplayElfs() => Data.displayElfs;

    public void SetDisplayElfs(List<int>? displayElfs)
    {
        displayElfs ??= [];
        ReplaceContent(Data.displayElfs, [.. displayElfs]);
        GameEntry.Event.Fire(this, UserElfDisplayUpdateEventArgs.Create(displayElfs));
    }

    /// <summary>Changes the elves in the profile, if the server agrees.</summary>
    public void C_UPDATE_ELF_SHOW(IEnumerable<int> elfs) =>
        Scope.Ask(
            new C_UPDATE_ELF_SHOW { ElfConfigIds = { elfs } },
            (S_UPDATE_ELF_SHOW reply) => SetDisplayElfs([.. reply.ShowElfConfigIds])
        );

    /// <summary>The sum of the levels of friendship with all elves.</summary>
    public int GetElfFavorAllLevel() => Data.elfFavorAllLevel;

    public void SetElfFavorAllLevel(int level)
    {
        if (Data.elfFavorAllLevel != level)
        {
            Data.elfFavorAllLevel = level;
            ThinkingAnalyticsMgr.SetFavorability(level);
        }
    }

    public int GetIslandElfFavorLevel() => Data.islandElfFavorLevel;

    public void SetIslandElfFavorLevel(int level)
    {
        if (Data.islandElfFavorLevel != level)
        {
            Data.islandElfFavorLevel = level;
            GameEntry.Event.Fire(this, IsFavorUpdateEventArgs.Create(level));
            GameEntry.Event.Fire(this, GameTaskEventArgs.CreateByCondition(Condition.IsFavor));
        }
    }

    /// <summary>Takes over a new VIP level from the shop; 0 means no change.</summary>
    public void UserPrivilegeVipLevelUpdate(int newLevel)
    {
        if (newLevel != 0)
        {
            UserPrivilegeVipLevel = newLevel;
            GameEntry.Event.Fire(this, GameTaskEventArgs.CreateByCondition(Condition.Vip));
            ThinkingAnalyticsMgr.SetVIPLevel(newLevel);
        }
    }

    public void UpdateElfHouse_InitCount(int count) => ElfHouse_InitCount = count;

    public void UpdateElfHouse_AdvCount(int count) => ElfHouse_AdvCount = count;

    public void ResetElfHouse_AdvCountLimit() => ElfHouse_AdvCount = ElfHouse_AdvCountLimit;

    public void SetDailyFriendFlotageCount(int newValue) => DailyFriendFlotageCount = newValue;
}
