using User;

namespace Vantry.Game;

// Who the player is, and how far along.
public partial class UserDataManager
{
    public string GetToken() => Data.token;
    public void SetToken(string token) => Data.token = token;
    public int GetUserId() => Data.userId;
    public int GetSocialClubID() => Data.ClubID;
    public string GetSocialClubName() => Data.ClubName;
    public int GetLastLoginTime() => Data.lastLoginAt;
    public bool IsFirstLoginToday() =>
        !TimeUtility.IsSameDay(TimeUtility.FromEpochSeconds(Data.lastLoginAt), TimeUtility.GetClientCurrentDate());

    /// <summary>How far the opening story has been seen.</summary>
    public int GetVideoPlayback() => Data.isVideoPlayback;
    public void SetVideoPlayback(int next) => Data.isVideoPlayback = next;

    /// <summary>Whether the game had never been on this device before.</summary>
    public static bool CheckByAndroidAPI()
    {
        const string key = "InstallCheckedFinal";
        if (!DataFolder.Prefs.Has(key))
        {
            DataFolder.Prefs.Set(key, Data.isNewUser ? 1 : 0);
        }
        return DataFolder.Prefs.GetInt(key) == 1;
    }

    public string GetNickName() => Data.nickName;

    /// <summary>As others see it, also while none is chosen.</summary>
    public string GetShownName() => Data.nickName != "" ? Data.nickName : Texts.Say("岛民{0}", GetUserId());

    public int GetNickNameModifyCount() => Data.nickNameModifyCount;
    public void AddNickNameModifyCount() => Data.nickNameModifyCount++;

    public void SetNickName(string nickName)
    {
        Data.nickName = nickName;
        GameEntry.Event.Fire(this, UserNickNameUpdateEventArgs.Create(nickName));
        ThinkingAnalyticsMgr.SetUserName(nickName);
    }

    /// <summary>The name changes when the server has agreed: it may refuse.</summary>
    public void C_UPDATE_NICK_NAME(string nickName) => Scope.Claim(new C_UPDATE_NICK_NAME { NickName = nickName }, (S_UPDATE_NICK_NAME _) =>
    {
        SetNickName(nickName);
        AddNickNameModifyCount();
    });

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

    /// <summary>The most that the player ever had.</summary>
    public int GetPowerMax() => Data.powerMax;
    public int GetComfortMax() => Data.comfortMax;

    /// <summary>The elves that others see in the profile.</summary>
    public List<int> GetDisplayElfs() => Data.displayElfs;

    public void SetDisplayElfs(List<int>? displayElfs)
    {
        displayElfs ??= [];
        Refill(Data.displayElfs, [.. displayElfs]);
        GameEntry.Event.Fire(this, UserElfDisplayUpdateEventArgs.Create(displayElfs));
    }

    /// <summary>Shows them to others, if the server agrees.</summary>
    public void C_UPDATE_ELF_SHOW(IEnumerable<int> elfs) =>
        Scope.Ask(new C_UPDATE_ELF_SHOW { ElfConfigIds = { elfs } }, (S_UPDATE_ELF_SHOW reply) => SetDisplayElfs([.. reply.ShowElfConfigIds]));

    /// <summary>How much all elves together like the player.</summary>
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

    /// <summary>The shop has raised the player; 0 tells nothing.</summary>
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
