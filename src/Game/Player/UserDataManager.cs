/*
 * Gives access to the account's data and keeps it in step with the server. Init registers the
 * handlers; Initialization then requests a snapshot, and OnINIT_USER_INFO writes it over the
 * present data and runs the waiting callback. Pushes change single values in between and fire
 * events for them. A new day requests another snapshot, and each heartbeat reply checks for lapsed
 * personalities.
 */
using CommonMap;
using GameExpand;
using User;

namespace Vantry.Game;

/// <summary>The player's data: everything that reads or changes it goes through here. Setters store first, then tell.</summary>
public sealed partial class UserDataManager : MonoSingLeton<UserDataManager>
{
    /// <summary>
    /// Set while a login waits for its snapshot, otherwise null.
    /// </summary>
    private Action? m_OnInitComplete;
    private Action<S_USER_PENALTY_INFO>? m_action_penalty;

    /// <summary>What the level needs for the next one; 0 at the last.</summary>
    public int UpgradeExp { get; private set; }
    public int UserPrivilegeVipLevel { get; private set; }

    /// <summary>Where the player was last.</summary>
    public int LastMapId { get; private set; }

    /// <summary>Level-ups that the player hasn't seen yet, lowest first.</summary>
    public List<USER_LEVEL_UP_ONE> PlayerLevelUpInfos { get; } = [];

    /// <summary>
    /// Fails with a null reference unless AccountCtrl already holds an account with its data, so
    /// that must exist before any member that uses it is called. It is looked up on each access, so
    /// a replaced account is followed.
    /// </summary>
    private static Userdata Data => AccountCtrl.Instance.info!.data!;

    public override void Init()
    {
        Scope.Handle<S_UPDATE_NICK_NAME>(ProtoDef.UPDATE_NICK_NAME, reply =>
        {
            // The reply raises only the count and passes on the resources; the name itself isn't
            // written here.
            Data.nickNameModifyCount++;
            AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource);
        });
        Scope.Handle<S_USER_LEVEL_UP>(ProtoDef.USER_LEVEL_UP, OnUSER_LEVEL_UP);
        Scope.Handle<S_UPDATE_WOOD_LIMIT>(ProtoDef.UPDATE_WOOD_LIMIT, push => SetMaxWood(push.WoodLimit));
        Scope.Handle<S_UPDATE_GOLD_LIMIT>(ProtoDef.UPDATE_GOLD_LIMIT, push => SetMaxGold(push.GoldLimit));
        Scope.Handle<S_RIGHTS_UPDATE>(ProtoDef.RIGHTS_UPDATE, push => OnRIGHTS_UPDATE(push.RightsList));
        Scope.Handle<S_RIGHTS_INFO>(ProtoDef.RIGHTS_INFO, reply => OnRIGHTS_UPDATE(reply.RightsList));
        Scope.Handle<S_USER_ATTR_SAVE>(ProtoDef.USER_ATTR_SAVE, OnUSER_ATTR_SAVE);
        // This push carries an amount to add to the base, whereas the limits above arrive as whole
        // new values.
        Scope.Handle<S_USER_COMFORT_SAVE>(ProtoDef.USER_COMFORT_SAVE, push => AddComfort(push.AddComfort));
        Scope.Handle<S_PUSH_RESOURCE>(ProtoDef.PUSH_RESOURCE, push => AnalysisServerMgr.SyncAnalysisServerResourceData(push.Resource));
        Scope.Handle<S_UPDATE_MAX>(ProtoDef.UPDATE_MAX, OnUPDATE_MAX);
        Scope.Handle<S_USER_PENALTY_PUSH>(ProtoDef.USER_PENALTY_PUSH, OnUSER_PENALTY_PUSH);
        Scope.Handle<S_USER_PENALTY_INFO>(ProtoDef.USER_PENALTY_INFO, OnUSER_PENALTY_INFO);
        Scope.Handle<S_INIT_USER_INFO>(ProtoDef.INIT_USER_INFO, OnINIT_USER_INFO);
        Scope.Handle<S_USER_HEARTBEAT>(ProtoDef.USER_HEARTBEAT, _ => CheckUserPersonalityExpiration());
        // With no login waiting, the reply to this request just refreshes the data.
        Scope.Subscribe<GameTimerNewDayEventArgs>(_ => RequestSnapshot());
    }

    /// <summary>Asks for the snapshot; the rest of the login goes on when it is in.</summary>
    public void Initialization(Action onComplete)
    {
        // Stored before the request goes out, so that the reply finds it.
        m_OnInitComplete = onComplete;
        RequestSnapshot();
    }

    public void C_USER_PENALTY_INFO(Action<S_USER_PENALTY_INFO> callback)
    {
        // One callback is held at a time: a second request before the reply takes the place of the
        // first.
        m_action_penalty = callback;
        GameEntry.WebSocket.SendAsync(ProtoDef.USER_PENALTY_INFO, new C_USER_PENALTY_INFO());
    }

    public string GetToken() => Data.token;
    public int GetUserId() => Data.userId;
    public string GetNickName() => Data.nickName;
    public int GetLevel() => Data.level;
    public int GetPowerMax() => Data.powerMax;
    public int GetComfortMax() => Data.comfortMax;
    public int GetIslandElfFavorLevel() => Data.islandElfFavorLevel;
    public int GetSocialClubID() => Data.ClubID;
    public int GetVideoPlayback() => Data.isVideoPlayback;
    public bool IsFirstLoginToday() => !TimeUtility.IsSameDay(TimeUtility.FromEpochSeconds(Data.lastLoginAt), TimeUtility.GetClientCurrentDate());

    public void SetIslandElfFavorLevel(int level)
    {
        // Fires only on a real change, so a repeated level doesn't announce the task condition
        // again.
        if (Data.islandElfFavorLevel != level)
        {
            Data.islandElfFavorLevel = level;
            GameEntry.Event.Fire(this, IsFavorUpdateEventArgs.Create(level));
            GameEntry.Event.Fire(this, GameTaskEventArgs.CreateByCondition(Condition.IsFavor));
        }
    }

    public void SetNickName(string nickName)
    {
        Data.nickName = nickName;
        GameEntry.Event.Fire(this, UserNickNameUpdateEventArgs.Create(nickName));
    }

    public void SetLevel(int level)
    {
        Data.level = level;
        // Must follow the store, as it reads Data.level, and come before the event, so that
        // listeners find the UpgradeExp of the new level.
        RefreshUpgradeExp();
        GameEntry.Event.Fire(this, UserLevelUpdateEventArgs.Create(level));
    }

    private static void RequestSnapshot() => GameEntry.WebSocket.SendAsync(ProtoDef.INIT_USER_INFO, new C_INIT_USER_INFO { Token = Data.token });

    private void OnINIT_USER_INFO(S_INIT_USER_INFO message)
    {
        // These fields are written directly and not through the setters, so a snapshot fires no
        // currency, level or name events for them.
        var data = Data;
        (data.userId, data.nickName, data.nickNameModifyCount) = (message.UserId, message.NickName, message.UpdateNickNameCount);
        (data.exp, data.level, data.power, data.Comfort) = (message.Exp, message.Level, message.Power, message.Comfort);
        (data.diamond, data.wood, data.gold) = (message.Diamond, message.Wood, message.Gold);
        (data.handbookPoint, data.dressHandbookPoint) = (message.HandbookPoint, message.DressHandbookPoint);
        (data.maxGold, data.maxWood, data.comfortMax, data.powerMax) = (message.GoldLimit, message.WoodLimit, message.ComfortMax, message.ElfPowerMax);
        (data.islandElfFavorLevel, data.elfFavorAllLevel) = (message.IslandElfFavorLevel, message.ElfFavorLevelAll);
        (data.rechargeSum, data.loginDaysSum, data.registerAt) = (message.RechargeSum, message.LoginDaysSum, message.RegisterAt);
        (data.ClubID, data.ClubName, data.isVideoPlayback) = (message.ClubId, message.ClubName, message.IsVideoPlayback);
        (UserPrivilegeVipLevel, LastMapId) = (message.VipLevel, message.LastVisitMapId);
        Refill(data.displayElfs, message.ShowElfConfigIds);
        Refill(data.EmojiList, message.EmojiList);
        // Emptied first, so that props missing from the snapshot don't keep their old count.
        data.currencyAndPropsDic.Clear();
        foreach (var prop in message.PropList)
        {
            data.currencyAndPropsDic[prop.PropId] = prop.Quantity;
        }
        InitAttrs(message.AttrList);
        InitRights(message.RightsList);
        InitPersonalities(message.PersonalityList);
        // Comes before the callback below, since SettingManager builds the keys of each player's
        // own settings from this id.
        SettingManager.LastLoginUserID = message.UserId;
        SettingManager.Instance.InitSettings(message.UserSetting);
        RefreshUpgradeExp();
        GameEntry.Event.Fire(this, LoadingShowUserIDEventArgs.Create(message.UserId));
        // Whoever waits finds the whole player, and only the first snapshot is waited for.
        var onComplete = m_OnInitComplete;
        // Cleared before the call, so that a later snapshot doesn't run it again and a wait begun
        // inside the callback isn't wiped out.
        m_OnInitComplete = null;
        onComplete?.Invoke();
    }

    private static void Refill(List<int> list, IEnumerable<int> values)
    {
        list.Clear();
        list.AddRange(values);
    }

    private void RefreshUpgradeExp()
    {
        var row = GameEntry.ConfigTable.Tables.DTPlayerLevel.GetOrDefault(Data.level);
        if (row == null)
        {
            Log.Error($"玩家等级配置表不存在等级为 {Data.level} 的数据");
        }
        // A missing row and a negative amount both end as 0, the value that stands for the last
        // level.
        UpgradeExp = Math.Max(0, row?.Exp ?? 0);
    }

    private void OnUSER_LEVEL_UP(S_USER_LEVEL_UP push)
    {
        // Without an entry there is no last one to take the new level from.
        if (push.LevelUpList.Count == 0)
        {
            return;
        }
        // Taken before the list grows: entries still in it mean that a popup has already been
        // arranged, so this push only adds to them. Another popup is arranged only after the list
        // has been emptied.
        bool isShown = PlayerLevelUpInfos.Count > 0;
        PlayerLevelUpInfos.AddRange(push.LevelUpList);
        // Sorts the collected entries, not the push. The new level comes from the push's own last
        // entry, so the push must be in ascending order: entries for 4 and 5 give 5 + 1 = 6.
        PlayerLevelUpInfos.Sort(static (a, b) => a.Level.CompareTo(b.Level));
        foreach (var one in push.LevelUpList)
        {
            AnalysisServerMgr.SyncAnalysisServerResourceData(one.Resource);
        }
        // Each entry names the level that was left.
        SetLevel(push.LevelUpList[^1].Level + 1);
        if (!isShown)
        {
            Scope.Run(ShowLevelUp());
        }
    }

    // After the merge that brought the level.
    private static IEnumerator<Wait> ShowLevelUp()
    {
        // Only the popup waits for the replay to end; the level and the resources have already
        // changed by then.
        yield return Wait.Until(static () => !ItemMgr.Instance.IsReplaying);
        yield return Wait.Seconds(0.4f);
        GameEntry.UIPopupMgr.AddPopup(new UIPopupParams(UIFormId.PlayerLevelUpForm));
    }

    private void OnUPDATE_MAX(S_UPDATE_MAX push)
    {
        // A value below 1 leaves the limit as it is. The event carries the present comfort, not
        // the limit, which GetComfortMax gives.
        if (push.Comfort >= 1)
        {
            Data.comfortMax = push.Comfort;
            GameEntry.Event.Fire(this, ComfortUpdateEventArgs.Create(GetComfort()));
        }
        if (push.Power >= 1)
        {
            Data.powerMax = push.Power;
            GameEntry.Event.Fire(this, ElfPowerUpdateEventArgs.Create(GetElfPower()));
        }
    }

    private void OnUSER_PENALTY_PUSH(S_USER_PENALTY_PUSH push)
    {
        // An empty name leaves the present one in place.
        if (push.NickName != "")
        {
            SetNickName(push.NickName);
        }
    }

    private void OnUSER_PENALTY_INFO(S_USER_PENALTY_INFO reply)
    {
        var callback = m_action_penalty;
        // Cleared before the call, so that the callback can ask again without losing its new
        // request.
        m_action_penalty = null;
        callback?.Invoke(reply);
    }
}
