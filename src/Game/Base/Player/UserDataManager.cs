using System.Text.Json;
using CommonMap;
using GameExpand;
using User;

namespace Vantry.Game;

/// <summary>The player's data: everything that reads or changes it goes through here. Setters store first, then tell.</summary>
public sealed partial class UserDataManager : MonoSingLeton<UserDataManager>
{
    private RESOURCE m_LevelGifts = new();
    private bool m_IsKnown;

    /// <summary>What the level needs for the next one; 0 at the last.</summary>
    public int UpgradeExp { get; private set; }
    public int UserPrivilegeVipLevel { get; private set; }

    /// <summary>Where the player was last.</summary>
    public int LastMapId { get; private set; }

    /// <summary>Level-ups that the player hasn't seen yet, lowest first.</summary>
    public List<USER_LEVEL_UP_ONE> PlayerLevelUpInfos { get; } = [];

    /// <summary>Things that a level brought are still to come out.</summary>
    public bool HasLevelGifts => m_LevelGifts.WaitPlaceItems.Count > 0;

    /// <summary>How often an elf's rest may still be cut short, for nothing and for an advert.</summary>
    public int ElfHouse_InitCount { get; private set; }
    public int ElfHouse_AdvCount { get; private set; }
    public int ElfHouse_InitCountLimit { get; private set; }
    public int ElfHouse_AdvCountLimit { get; private set; }

    // Counted since midnight.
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
            // The first snapshot counts what was told before it.
            if (m_IsKnown)
            {
                AnalysisServerMgr.SyncAnalysisServerResourceData(push.Resource);
            }
        });
        Scope.Handle<S_UPDATE_MAX>(OnUPDATE_MAX);
        Scope.Handle<S_USER_PENALTY_PUSH>(OnUSER_PENALTY_PUSH);
        Scope.Subscribe<GameTimerNewDayEventArgs>(_ => NewDayCheck());
        // What an answer brought that was lost with the connection.
        Scope.Subscribe<WebSocketConnectSuccessEventArgs>(_ =>
        {
            if (m_IsKnown)
            {
                TimeZeroRefreshUserInfo();
                NotifyGET_USER_PROTAGONIST_EVENT_INFO();
            }
        });
    }

    /// <summary>Asks for the snapshot; the rest of the login goes on when it is in.</summary>
    public void Initialization(Action onComplete) =>
        Scope.Ask(new C_INIT_USER_INFO(), (S_INIT_USER_INFO reply) => OnINIT_USER_INFO(reply, onComplete));

    /// <summary>Much is counted anew every day.</summary>
    public void TimeZeroRefreshUserInfo() => Initialization(static () => { });

    public void C_USER_PENALTY_INFO(Action<S_USER_PENALTY_INFO> callback) => Scope.Ask(new C_USER_PENALTY_INFO(), callback);

    public void C_WECHAT_DATA(Action<S_WECHAT_DATA>? onReply = null) => Scope.Ask(new C_WECHAT_DATA(), onReply ?? (static _ => { }));
    public void C_UPDATE_FIRST_OPEN_SUBSCRIBE() => GameEntry.WebSocket.SendAsync(new C_UPDATE_FIRST_OPEN_SUBSCRIBE());

    /// <summary>For having subscribed to all news.</summary>
    /// <param name="callback">When the player has seen it.</param>
    public void C_GET_ALL_SUBSCRIBE_REWARD(Action callback) => Scope.Claim<S_GET_ALL_SUBSCRIBE_REWARD>(new C_GET_ALL_SUBSCRIBE_REWARD(), onSeen: callback);

    /// <summary>Wants these news too, or none more.</summary>
    /// <param name="onReply">Hears all that the player gets.</param>
    public void C_USER_WECHAT_SUBSCRIBE_AUTH(IEnumerable<string> list, Action<S_USER_WECHAT_SUBSCRIBE_AUTH> onReply) =>
        Scope.Ask(new C_USER_WECHAT_SUBSCRIBE_AUTH { TemplateIds = { list } }, onReply);

    private void NewDayCheck()
    {
        TimeZeroRefreshUserInfo();
        TimeZeroRefreshUserRoleEvent();
        ShopManager.Instance.SetUserPrivilegeVipLevelDailyReceivedStatus(false);
    }

    private void OnINIT_USER_INFO(S_INIT_USER_INFO message, Action onComplete)
    {
        var (data, level, purse) = (Data, GetLevel(), Enum.GetValues<CurrencyType>().ToDictionary(static type => type, type => GetCurrencyOrProps((int)type)));
        DailyFriendFlotageCount = message.FriendFlotageTotalCount ?? 0;
        data.userId = message.UserId;
        GameEntry.Event.Fire(this, LoadingShowUserIDEventArgs.Create(message.UserId));
        (data.nickName, data.nickNameModifyCount) = (message.NickName, message.UpdateNickNameCount);
        (data.exp, data.level, data.power, data.Comfort) = (message.Exp, message.Level, message.Power, message.Comfort);
        (data.diamond, data.wood, data.gold) = (message.Diamond, message.Wood, message.Gold);
        (data.handbookPoint, data.dressHandbookPoint) = (message.HandbookPoint, message.DressHandbookPoint);
        (data.maxGold, data.maxWood) = (message.GoldLimit, message.WoodLimit);
        (data.comfortMax, data.powerMax) = (message.ComfortMax, message.ElfPowerMax);
        (data.islandElfFavorLevel, data.elfFavorAllLevel) = (message.IslandElfFavorLevel, message.ElfFavorLevelAll);
        (data.rechargeSum, data.loginDaysSum, data.registerAt) = (message.RechargeSum, message.LoginDaysSum, message.RegisterAt);
        (data.ClubID, data.ClubName, data.isVideoPlayback) = (message.ClubId, message.ClubName, message.IsVideoPlayback);
        Refill(data.displayElfs, message.ShowElfConfigIds);
        (UserPrivilegeVipLevel, LastMapId) = (message.VipLevel, message.LastVisitMapId);
        (TodayApplyOrderHelpCount, TodayApplyItemHelpCount) = (message.TodayApplyOrderHelpCount, message.TodayApplyItemHelpCount);
        TrainLadingCouponPropCount = message.TradeLadingCouponPropCount;
        ShopManager.Instance.SetUserPrivilegeVipLevelDailyReceivedStatus(message.IsGetVipDailyReward);
        InitAttrs(message.AttrList);
        InitRights(message.RightsList);
        ThinkingAnalyticsMgr.SetDynamicSuperProperties();
        ThinkingAnalyticsMgr.login($"{message.UserId}");
        PaymentManager.Instance.C_WAIT_DELIVER_ORDER_LIST();
        C_WECHAT_DATA();
        if (data.isNewUser)
        {
            ReportNewPlayer(message);
        }
        GravityEngineManager.QuickRegister($"{message.UserId}");
        CheckByAndroidAPI();
        data.currencyAndPropsDic.Clear();
        foreach (var prop in message.PropList)
        {
            SetProps(prop);
        }
        Refill(data.EmojiList, message.EmojiList);
        SettingManager.LastLoginUserID = message.UserId;
        SettingManager.Instance.InitSettings(message.UserSetting);
        InitPersonalities(message.PersonalityList);
        InitDress(message);
        // The rest of the login.
        onComplete();
        OnReady(message);
        if (m_IsKnown)
        {
            TellChanges(level, purse);
        }
        m_IsKnown = true;
    }

    // What everybody begins with.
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

    // What needs the managers that have just begun.
    private void OnReady(S_INIT_USER_INFO message)
    {
        if (GameEntry.ConfigTable.Tables.DTPlayerLevel.GetOrDefault(Data.level) is not { } row)
        {
            Log.Error($"玩家等级配置表不存在等级为 {Data.level} 的数据");
            return;
        }
        UpgradeExp = row.Exp;
        GameEntry.AdMgr.AdServerDataInit([.. message.AdvList]);
        (ElfHouse_InitCount, ElfHouse_AdvCount) = (message.InitCount, message.AdvCount);
        (ElfHouse_InitCountLimit, ElfHouse_AdvCountLimit) = (message.InitCountLimit, message.AdvCountLimit);
        if (message.FuncTag != "")
        {
            Data.funcTag = JsonSerializer.Deserialize<FuncTag>(message.FuncTag);
        }
        var functions = FunctionUnlockMgr.Instance;
        functions.UnlockWhenMet(GameFunctionType.Magnet);
        functions.UnlockWhenMet(GameFunctionType.UserEvent);
        if (!functions.IsUnlocked(GameFunctionType.UserEvent))
        {
            // Otherwise the player's figure asks when it comes to the map.
            functions.AddUnlockConditionMeetListener(GameFunctionType.UserEvent, NotifyGET_USER_PROTAGONIST_EVENT_INFO);
        }
        if (AccountCtrl.Instance.IsOpenGM)
        {
            EntranceMgr.Instance.UnlockEntranceByEntranceId(GameFunctionType.GM);
        }
    }

    private static void Refill(List<int> list, IEnumerable<int> values)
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
        bool isShown = PlayerLevelUpInfos.Count > 0;
        PlayerLevelUpInfos.AddRange(push.LevelUpList);
        foreach (var one in push.LevelUpList)
        {
            if (one.Resource?.Clone() is { } gains)
            {
                m_LevelGifts.WaitPlaceItems.AddRange(gains.WaitPlaceItems);
                gains.WaitPlaceItems.Clear();
                AnalysisServerMgr.SyncAnalysisServerResourceData(gains);
            }
        }
        PlayerLevelUpInfos.Sort(static (a, b) => a.Level.CompareTo(b.Level));
        // Each entry names the level that was left.
        SetLevel(push.LevelUpList[^1].Level + 1);
        Scope.Run(ShowLevelUp(!isShown));
    }

    // After the merge that brought the level; its gifts come out when the form is there to explain them.
    private IEnumerator<Wait> ShowLevelUp(bool isFirst)
    {
        yield return Wait.Until(static () => !ItemMgr.Instance.IsReplaying);
        yield return Wait.Seconds(0.4f);
        if (isFirst)
        {
            GameEntry.UIPopupMgr.AddPopup(new UIPopupParams(UIFormId.PlayerLevelUpForm));
            yield return Wait.Seconds(0.3f);
        }
        var gifts = m_LevelGifts;
        m_LevelGifts = new RESOURCE();
        AnalysisServerMgr.SyncAnalysisServerResourceData(gifts);
    }

    // Whoever waits for the most that the player ever had looks again.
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
            SetNickName(push.NickName);
        }
    }

}
