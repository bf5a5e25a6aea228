using System.Text.Json;
using CommonMap;
using GameExpand;
using User;

namespace Vantry.Game;

/// <summary>The player's data. All access goes through this class. Setters store a value, and then raise an event.</summary>
public sealed partial class UserDataManager : MonoSingLeton<UserDataManager>
{
    /// <summary>Raised when the server has sent all data of the player, at the login and again later. Features subscribe once for the whole program.</summary>
    public static event Action<S_INIT_USER_INFO>? DataReceived;

    /// <summary>Whether the end of a merge is still to be seen. The island sets this.</summary>
    public static Func<bool> IsMerging { private get; set; } = static () => false;

    private RESOURCE m_LevelGifts = new();
    private bool m_IsKnown;

    /// <summary>The experience that is needed for the next level; 0 at the last one.</summary>
    public int UpgradeExp { get; private set; }
    public int UserPrivilegeVipLevel { get; private set; }

    /// <summary>The map on which the player was last.</summary>
    public int LastMapId { get; private set; }

    /// <summary>New levels that the player hasn't seen yet, from the lowest on.</summary>
    public List<USER_LEVEL_UP_ONE> PlayerLevelUpInfos { get; } = [];

    /// <summary>Whether items for a new level haven't been put onto the island yet.</summary>
    public bool HasLevelGifts => m_LevelGifts.WaitPlaceItems.Count > 0;

    /// <summary>How often the player can still wake elves today, for free and for adverts, and the limits for that.</summary>
    public int ElfHouse_InitCount { get; private set; }
    public int ElfHouse_AdvCount { get; private set; }
    public int ElfHouse_InitCountLimit { get; private set; }
    public int ElfHouse_AdvCountLimit { get; private set; }

    // Today's numbers.
    public int DailyFriendFlotageCount { get; private set; }
    public int TodayApplyOrderHelpCount { get; set; }
    public int TodayApplyItemHelpCount { get; set; }
    public int TrainLadingCouponPropCount { get; set; }

    private static Userdata Data => AccountCtrl.Instance.info!.data!;

    public override void Init()
    {
        Scope.Handle<S_USER_LEVEL_UP>(OnUSER_LEVEL_UP);
        Scope.Handle<S_UPDATE_WOOD_LIMIT>(push => SetMaxWood(push.WoodLimit));
        Scope.Handle<S_UPDATE_GOLD_LIMIT>(push => SetMaxGold(push.GoldLimit));
        Scope.Handle<S_USER_HEARTBEAT>(_ => CheckUserPersonalityExpiration());
        Scope.Handle<S_RIGHTS_UPDATE>(push => OnRIGHTS_UPDATE(push.RightsList));
        Scope.Handle<S_USER_ATTR_SAVE>(OnUSER_ATTR_SAVE);
        Scope.Handle<S_USER_COMFORT_SAVE>(push => AddComfort(push.AddComfort));
        Scope.Handle<S_PUSH_RESOURCE>(push =>
        {
            // Changes before the first full data are included in them.
            if (m_IsKnown)
            {
                AnalysisServerMgr.SyncAnalysisServerResourceData(push.Resource);
            }
        });
        Scope.Handle<S_UPDATE_MAX>(OnUPDATE_MAX);
        Scope.Handle<S_USER_PENALTY_PUSH>(OnUSER_PENALTY_PUSH);
        Scope.Subscribe<GameTimerNewDayEventArgs>(_ => NewDayCheck());
        // All data are loaded again after a reconnection, because replies may have been lost.
        Scope.Subscribe<WebSocketConnectSuccessEventArgs>(_ =>
        {
            if (m_IsKnown)
            {
                TimeZeroRefreshUserInfo();
                NotifyGET_USER_PROTAGONIST_EVENT_INFO();
            }
        });
    }

    /// <summary>Loads the player's data. The login goes on when they have arrived.</summary>
    public void Initialization(Action onComplete) =>
        Scope.Ask(new C_INIT_USER_INFO(), (S_INIT_USER_INFO reply) => OnINIT_USER_INFO(reply, onComplete));

    /// <summary>Loads the data again, because many numbers start again each day.</summary>
    public void TimeZeroRefreshUserInfo() => Initialization(static () => { });

    public void C_USER_PENALTY_INFO(Action<S_USER_PENALTY_INFO> callback) => Scope.Ask(new C_USER_PENALTY_INFO(), callback);

    public void C_WECHAT_DATA(Action<S_WECHAT_DATA>? onReply = null) => Scope.Ask(new C_WECHAT_DATA(), onReply ?? (static _ => { }));

    public void C_UPDATE_FIRST_OPEN_SUBSCRIBE() => GameEntry.WebSocket.SendAsync(new C_UPDATE_FIRST_OPEN_SUBSCRIBE());

    /// <summary>Claims the reward for subscribing to all notifications.</summary>
    /// <param name="callback">Called when the player has seen the reward.</param>
    public void C_GET_ALL_SUBSCRIBE_REWARD(Action callback) =>
        Scope.Claim<S_GET_ALL_SUBSCRIBE_REWARD>(new C_GET_ALL_SUBSCRIBE_REWARD(), onSeen: callback);

    /// <summary>Changes the notifications to which the player has subscribed.</summary>
    /// <param name="onReply">Gets the complete list.</param>
    public void C_USER_WECHAT_SUBSCRIBE_AUTH(IEnumerable<string> list, Action<S_USER_WECHAT_SUBSCRIBE_AUTH> onReply) =>
        Scope.Ask(new C_USER_WECHAT_SUBSCRIBE_AUTH { TemplateIds = { list } }, onReply);

    private void NewDayCheck()
    {
        TimeZeroRefreshUserInfo();
        TimeZeroRefreshUserRoleEvent();
    }

    private void OnINIT_USER_INFO(S_INIT_USER_INFO message, Action onComplete)
    {
        int formerLevel = GetLevel();
        var formerAmounts = Enum.GetValues<CurrencyType>().ToDictionary(static type => type, type => GetCurrencyOrProps((int)type));
        StoreValues(message);
        InitAttrs(message.AttrList);
        InitRights(message.RightsList);
        ThinkingAnalyticsMgr.SetDynamicSuperProperties();
        ThinkingAnalyticsMgr.login($"{message.UserId}");
        C_WECHAT_DATA();
        if (Data.isNewUser)
        {
            ReportNewPlayer(message);
        }

        GravityEngineManager.QuickRegister($"{message.UserId}");
        CheckByAndroidAPI();
        Data.currencyAndPropsDic.Clear();
        foreach (var prop in message.PropList)
        {
            SetProps(prop);
        }

        ReplaceContent(Data.EmojiList, message.EmojiList);
        SettingManager.LastLoginUserID = message.UserId;
        SettingManager.Instance.InitSettings(message.UserSetting);
        InitPersonalities(message.PersonalityList);
        InitDress(message);
        InitElfDress(message.ElfDressInfo);
        DataReceived?.Invoke(message);
        // Starts the other managers of the login.
        onComplete();
        OnReady(message);
        if (m_IsKnown)
        {
            RaiseChangeEvents(formerLevel, formerAmounts);
        }

        m_IsKnown = true;
    }

    private void StoreValues(S_INIT_USER_INFO message)
    {
        var data = Data;
        DailyFriendFlotageCount = message.FriendFlotageTotalCount ?? 0;
        data.userId = message.UserId;
        GameEntry.Event.Fire(this, LoadingShowUserIDEventArgs.Create(message.UserId));
        data.nickName = message.NickName;
        data.nickNameModifyCount = message.UpdateNickNameCount;
        data.exp = message.Exp;
        data.level = message.Level;
        data.power = message.Power;
        data.Comfort = message.Comfort;
        data.diamond = message.Diamond;
        data.wood = message.Wood;
        data.gold = message.Gold;
        data.handbookPoint = message.HandbookPoint;
        data.dressHandbookPoint = message.DressHandbookPoint;
        data.maxGold = message.GoldLimit;
        data.maxWood = message.WoodLimit;
        data.comfortMax = message.ComfortMax;
        data.powerMax = message.ElfPowerMax;
        data.islandElfFavorLevel = message.IslandElfFavorLevel;
        data.elfFavorAllLevel = message.ElfFavorLevelAll;
        data.rechargeSum = message.RechargeSum;
        data.loginDaysSum = message.LoginDaysSum;
        data.registerAt = message.RegisterAt;
        data.ClubID = message.ClubId;
        data.ClubName = message.ClubName;
        data.isVideoPlayback = message.IsVideoPlayback;
        ReplaceContent(data.displayElfs, message.ShowElfConfigIds);
        UserPrivilegeVipLevel = message.VipLevel;
        LastMapId = message.LastVisitMapId;
        TodayApplyOrderHelpCount = message.TodayApplyOrderHelpCount;
        TodayApplyItemHelpCount = message.TodayApplyItemHelpCount;
        TrainLadingCouponPropCount = message.TradeLadingCouponPropCount;
    }

    // Reports the first values of a new player to the analytics service.
    private static void ReportNewPlayer(S_INIT_USER_INFO user)
    {
        ThinkingAnalyticsMgr.register();
        ThinkingAnalyticsMgr.SetUserName(user.NickName);
        ThinkingAnalyticsMgr.SetLevel(user.Level);
        ThinkingAnalyticsMgr.SetPower(user.Power);
        ThinkingAnalyticsMgr.SetZhenZhu(user.Gold);
        ThinkingAnalyticsMgr.SetSongMu(user.Wood);
        ThinkingAnalyticsMgr.SetYuBi(user.Diamond);
        ThinkingAnalyticsMgr.SetZhenZhu_Capacity(user.GoldLimit);
        ThinkingAnalyticsMgr.SetSongMu_Capacity(user.WoodLimit);
        ThinkingAnalyticsMgr.SetHandbookPoint(user.HandbookPoint);
        ThinkingAnalyticsMgr.SetFavorability(user.ElfFavorLevelAll);
        ThinkingAnalyticsMgr.SetTravelLevel(1);
        ThinkingAnalyticsMgr.SetChannel(GravityEngineManager.Channel);
        GameEntry.AttributionBridge.ReportRegisterAttribution("quick");
    }

    // The part that needs the managers which have just been started.
    private void OnReady(S_INIT_USER_INFO message)
    {
        if (GameEntry.ConfigTable.Tables.DTPlayerLevel.GetOrDefault(Data.level) is not { } row)
        {
            Log.Error($"玩家等级配置表不存在等级为 {Data.level} 的数据");
            return;
        }

        UpgradeExp = row.Exp;
        GameEntry.AdMgr.AdServerDataInit([.. message.AdvList]);
        ElfHouse_InitCount = message.InitCount;
        ElfHouse_AdvCount = message.AdvCount;
        ElfHouse_InitCountLimit = message.InitCountLimit;
        ElfHouse_AdvCountLimit = message.AdvCountLimit;
        SettingManager.DailyElfHouseSpeedAdCheckTime = (int)TimeUtility.GetClientEpochTimestamp();
        if (message.FuncTag != "")
        {
            Data.funcTag = JsonSerializer.Deserialize<FuncTag>(message.FuncTag);
        }

        var functions = FunctionUnlockMgr.Instance;
        functions.UnlockWhenMet(GameFunctionType.Magnet);
        functions.UnlockWhenMet(GameFunctionType.UserEvent);
        EntranceMgr.UnlockWhenMet();
        if (!functions.IsUnlocked(GameFunctionType.UserEvent))
        {
            // If the function is unlocked, the player's figure asks for this when it appears on the map.
            functions.AddUnlockConditionMeetListener(GameFunctionType.UserEvent, NotifyGET_USER_PROTAGONIST_EVENT_INFO);
        }

        if (AccountCtrl.Instance.IsOpenGM)
        {
            EntranceMgr.Instance.UnlockEntranceByEntranceId(GameFunctionType.GM);
        }
    }

    private static void ReplaceContent(List<int> list, IEnumerable<int> values)
    {
        list.Clear();
        list.AddRange(values);
    }

    private void OnUSER_LEVEL_UP(S_USER_LEVEL_UP push)
    {
        if (push.LevelUpList.Count == 0)
        {
            return;
        }

        // Added before the level's changes are applied, because these may add offers, which have to come later.
        if (PlayerLevelUpInfos.Count == 0)
        {
            GameEntry.UIPopupMgr.AddPopup(new UIPopupParams(UIFormId.PlayerLevelUpForm), isTryShowNext: false);
        }

        PlayerLevelUpInfos.AddRange(push.LevelUpList);
        foreach (var levelUp in push.LevelUpList)
        {
            if (levelUp.Resource?.Clone() is { } gains)
            {
                m_LevelGifts.WaitPlaceItems.AddRange(gains.WaitPlaceItems);
                gains.WaitPlaceItems.Clear();
                AnalysisServerMgr.SyncAnalysisServerResourceData(gains);
            }
        }

        PlayerLevelUpInfos.Sort(static (a, b) => a.Level.CompareTo(b.Level));
        // Each entry has the level before the change.
        SetLevel(push.LevelUpList[^1].Level + 1);
        Scope.Run(ShowLevelUp());
    }

    // Waits for the end of the merge that has brought the level. The form and the items for it come then.
    private IEnumerator<Wait> ShowLevelUp()
    {
        yield return Wait.Until(static () => !IsMerging());
        yield return Wait.Seconds(0.4f);
        GameEntry.UIPopupMgr.TryShowNextPopup();
        yield return Wait.Seconds(0.3f);
        var gifts = m_LevelGifts;
        m_LevelGifts = new RESOURCE();
        AnalysisServerMgr.SyncAnalysisServerResourceData(gifts);
    }

    // Conditions that depend on these highest values are checked again.
    private void OnUPDATE_MAX(S_UPDATE_MAX push)
    {
        if (push.Comfort >= 1)
        {
            Data.comfortMax = push.Comfort;
            GameEntry.Event.Fire(this, ComfortUpdateEventArgs.Create(GetComfort()));
            GameEntry.Event.Fire(this, GameTaskEventArgs.CreateByCondition(Condition.Comfort));
        }

        if (push.Power >= 1)
        {
            Data.powerMax = push.Power;
            GameEntry.Event.Fire(this, ElfPowerUpdateEventArgs.Create(GetElfPower()));
            GameEntry.Event.Fire(this, GameTaskEventArgs.CreateByCondition(Condition.Power));
        }
    }

    private void OnUSER_PENALTY_PUSH(S_USER_PENALTY_PUSH push)
    {
        if (push.NickName != "")
        {
            // The next name is free.
            Data.nickNameModifyCount = 0;
            SetNickName(push.NickName);
        }
    }
}
