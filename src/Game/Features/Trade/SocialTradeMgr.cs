using Activity;
using CommonMap;

namespace Vantry.Game;

/// <summary>
/// The market that comes by raft: when it is here, what the player's stall and that of a friend ask for, and who has sold there. What trade seals buy
/// has a file of its own.
/// </summary>
public sealed partial class SocialTradeMgr : MonoSingLeton<SocialTradeMgr>, IMerchantTrade
{
    private const string c_Trade = nameof(GameFunctionType.SocialTrade), c_Visitor = "Visitor", c_LevelUp = "LevelUp", c_InitTimer = "SocialTradeInit";
    private const float c_Again = 5;

    private long updateTime;

    // A share isn't taken while another is on its way.
    private bool isGettingBonus;

    /// <summary>The player's own stall; none before the first market.</summary>
    public S_ACTIVITY_SOCIAL_MERCHANT_INFO? SelfInfo { get; private set; }

    /// <summary>The stall of whoever was visited last.</summary>
    public S_ACTIVITY_SOCIAL_MERCHANT_INFO? CurFriendInfo { get; private set; }

    /// <summary>Who has sold at the player's stall, the latest first.</summary>
    public List<USER_LIST_PROFILE_INFO> LogList { get; } = [];

    public bool IsUnlocked { get; private set; }

    /// <summary>The marks of the market hang below it.</summary>
    public RedDotNode StartNode { get; } = GameEntry.RedDot.GetOrAddNode(c_Trade);

    public int Level => SelfInfo?.Level ?? 0;
    public int MaxSellCount => OwnRow?.TotalSell ?? 0;
    public int MaxLocalSell => OwnRow?.MaxLocalSell ?? 0;
    public int MaxVisitSell => OwnRow?.MaxVisitSell ?? 0;
    public int VisitCount => OwnRow?.VisitCount ?? 0;
    public int ReceiveCount => (MapMgr.Instance.isFriendMap ? RowOf(CurFriendInfo) : OwnRow)?.ReceiveCount ?? 0;

    public bool isInPreview => SelfInfo is { } own && own.StartTime <= Now && Now < own.PreviewEndTime;
    public bool isOpen => SelfInfo is { } own && own.StartTime <= Now && Now < own.MerchantEndTime;

    /// <summary>The raft lands on the island only, and on a friend's if the friend has a stall.</summary>
    public bool isShowSocialTradeNPC => isOpen && MapMgr.Instance.MapDef?.MapType == MapType.Merge && (MapMgr.Instance.isFriendMap
        ? FriendManager.Instance.FriendUserData is { } friend && HasStall(friend.Level, friend.PowerAll ?? 0)
        : FunctionUnlockMgr.Instance.IsMeetUnlockCondition(GameFunctionType.SocialTrade));

    private static Tables Tables => GameEntry.ConfigTable.Tables;
    private static long Now => TimeUtility.GetClientEpochTimestamp();
    private DRSocialLevel? OwnRow => RowOf(SelfInfo);

    /// <summary>Whether the raft also lands where somebody lives who has come so far.</summary>
    public static bool HasStall(int level, int power) => FunctionUnlockMgr.IsMeetUnlockCondition(GameFunctionType.SocialTrade, level, power);

    public override void Init()
    {
        Scope.Handle<S_ACTIVITY_SOCIAL_MERCHANT_SETTLE>(S_ACTIVITY_SOCIAL_MERCHANT_SETTLE);
        Scope.Handle<S_ACTIVITY_SOCIAL_MERCHANT_VISIT_LOG>(S_ACTIVITY_SOCIAL_MERCHANT_VISIT_LOG);
        Scope.Subscribe<GameTimerTickingEventArgs>(_ => UpdateTime());
        Scope.Subscribe<WebSocketConnectSuccessEventArgs>(_ => ComeAgain());
        foreach (string mark in (ReadOnlySpan<string>)[c_Visitor, c_LevelUp])
        {
            StartNode.GetOrAddChild(mark).ChangeValue(0);
        }
    }

    public override void Dispose()
    {
        GameEntry.SyncServerTimeMgr.RemoveTimer(c_InitTimer);
        base.Dispose();
    }

    /// <summary>Ready when the own stall is known, or won't be.</summary>
    public void Initialization(Action onComplete) => FunctionUnlockMgr.Instance.BeginWhenMet(GameFunctionType.SocialTrade, Begin, onComplete);

    /// <summary>Whether there is a next level, and everything for it.</summary>
    public bool CanLevelUp() => OwnRow is { } row && Tables.DTSocialLevel.GetOrDefault(row.ID + 1) != null
        && ConditionMgr.Instance.IsMeetCondition(row.LvUpCondition) && GameResourceMgr.SatisfyResourceNum(PurseRules.PriceOf(Tables, row.ConsumedItem));

    public bool HasGoodsOf(int userID) => isOpen && (userID == 0 || CurFriendInfo?.MerchantUserId == userID);

    public void C_ACTIVITY_SOCIAL_MERCHANT_INFO(int userID, Action onReply) => Ask(userID, onReply, null);

    /// <param name="callback">It is paid, and the stalls know. Otherwise somebody else was there, and the stall is looked at again.</param>
    public void C_ACTIVITY_SOCIAL_MERCHANT_SELL(int userId, int productId, int count, Action callback) => Scope.Claim(
        new C_ACTIVITY_SOCIAL_MERCHANT_SELL { MerchantUserId = userId, ProductId = productId, Count = count }, (S_ACTIVITY_SOCIAL_MERCHANT_SELL reply) =>
        {
            SelfInfo?.SellCount = reply.SellCount;
            SelfInfo?.VisitCount = reply.VisitCount;
            if (reply.MerchantUserId == UserDataManager.Instance.GetUserId())
            {
                SelfInfo?.ServeCount = reply.ServeCount;
            }
            else if (CurFriendInfo is { } friend && friend.MerchantUserId == reply.MerchantUserId)
            {
                (friend.SellCount, friend.ServeCount, friend.VisitCount) = (reply.SellCount, reply.ServeCount, reply.VisitCount);
            }
            callback();
        }, () => Ask(userId, OnChanged, null));

    /// <summary>The server also tells it when somebody has sold at the player's stall.</summary>
    public void C_ACTIVITY_SOCIAL_MERCHANT_VISIT_LOG(Action onReply) =>
        Scope.Ask(new C_ACTIVITY_SOCIAL_MERCHANT_VISIT_LOG(), (S_ACTIVITY_SOCIAL_MERCHANT_VISIT_LOG _) => onReply());

    /// <param name="type">1 takes one share, 2 all of them.</param>
    /// <param name="id">Of the entry in the log.</param>
    public void C_GET_ACTIVITY_SOCIAL_MERCHANT_BONUS(int type, int id, Action callback)
    {
        if (isGettingBonus)
        {
            return;
        }
        isGettingBonus = true;
        Scope.Claim(new C_GET_ACTIVITY_SOCIAL_MERCHANT_BONUS { Type = type, Id = id }, (S_GET_ACTIVITY_SOCIAL_MERCHANT_BONUS reply) =>
        {
            isGettingBonus = false;
            foreach (var guest in LogList.Where(guest => reply.Ids.Contains(guest.Id) && guest.SocialMerchantServeBonusStatus == 0))
            {
                guest.SocialMerchantServeBonusStatus = 1;
                Gain(guest.SocialMerchantServeBonus);
            }
            MarkVisitors();
            callback();
        }, () => isGettingBonus = false);
    }

    public void LevelUp() => Scope.Claim(new C_ACTIVITY_SOCIAL_MERCHANT_UP_LEVEL(), (S_ACTIVITY_SOCIAL_MERCHANT_UP_LEVEL reply) =>
    {
        SelfInfo?.Level = reply.Level;
        GameEntry.Event.Fire(this, SocialTradeLevelUpdateEventArgs.Create());
        MarkLevelUp();
        ThinkingAnalyticsMgr.SetSocialLevel(reply.Level);
    }, isShown: false);

    /// <summary>Trade has brought so many seals, which the stall's levels ask for.</summary>
    public void Gain(int seals)
    {
        UserDataManager.Instance.AddCurrencyCumulativeValue(CurrencyType.YuanBao, seals);
        MarkLevelUp();
    }

    /// <summary>Tells whether the stall could grow.</summary>
    public void MarkLevelUp() => StartNode.GetOrAddChild(c_LevelUp).ChangeValue(CanLevelUp() ? 1 : 0);

    public void S_ACTIVITY_SOCIAL_MERCHANT_INFO(S_ACTIVITY_SOCIAL_MERCHANT_INFO reply)
    {
        bool isOwn = reply.MerchantUserId == UserDataManager.Instance.GetUserId();
        if (Now < reply.StartTime)
        {
            GameEntry.SyncServerTimeMgr.AddTimer(new TimerData(c_InitTimer, reply.StartTime, () => Begin(static () => { })));
        }
        else if (!isOwn)
        {
            CurFriendInfo = Now <= reply.MerchantEndTime ? reply : CurFriendInfo;
        }
        else if (Now < reply.MerchantEndTime)
        {
            SelfInfo = reply;
            UserDataManager.Instance.SetCurrencyCumulativeValue(CurrencyType.YuanBao, reply.CopperTotalGain);
            MarkLevelUp();
        }
        else
        {
            // This clock is ahead: the server will soon know when the next one comes.
            Scope.Delay(c_Again, () => AskAnew(static () => { }));
        }
    }

    private static DRSocialLevel? RowOf(S_ACTIVITY_SOCIAL_MERCHANT_INFO? stall) => Tables.DTSocialLevel.GetOrDefault(stall?.Level ?? 0);

    private void MarkVisitors()
    {
        StartNode.GetOrAddChild(c_Visitor).ChangeValue(LogList.Exists(static guest => guest.SocialMerchantServeBonusStatus == 0) ? 1 : 0);
        OnChanged();
    }

    private void OnChanged() => GameEntry.Event.Fire(this, SocialTradeChangedEventArgs.Create());

    // At the login, when the player has come so far, and whenever the raft lands.
    private void Begin(Action onComplete)
    {
        IsUnlocked = true;
        FunctionUnlockMgr.Instance.UnlockFunction(GameFunctionType.SocialTrade);
        AskAnew(onComplete);
    }

    private void AskAnew(Action onComplete) => Ask(0, () =>
    {
        onComplete();
        ActivityMgr.Instance.Get<SocialTradeActivity>().Refresh();
        RoleMgr.Instance.SetNpcActive(isShowSocialTradeNPC);
        // With it comes how the last market went.
        C_ACTIVITY_SOCIAL_MERCHANT_VISIT_LOG(static () => { });
    }, onComplete);

    // What was sold while the connection broke may be paid already.
    private void ComeAgain()
    {
        if (!IsUnlocked)
        {
            return;
        }
        if (MapMgr.Instance.isFriendMap && CurFriendInfo is { } friend)
        {
            Ask(friend.MerchantUserId, static () => { }, null);
        }
        AskAnew(static () => { });
    }

    private void Ask(int userID, Action onReply, Action? onFailed) => Scope.Ask(
        new C_ACTIVITY_SOCIAL_MERCHANT_INFO { MerchantUserId = userID }, (S_ACTIVITY_SOCIAL_MERCHANT_INFO reply) =>
        {
            S_ACTIVITY_SOCIAL_MERCHANT_INFO(reply);
            onReply();
        }, onFailed);

    private void UpdateTime()
    {
        long last = updateTime;
        updateTime = Now;
        if (SelfInfo is not { } own || last == 0)
        {
            return;
        }
        if (last < own.MerchantEndTime && own.MerchantEndTime <= updateTime)
        {
            AskAnew(static () => { });
            RoleMgr.Instance.MoveNpcToSpawnPos();
        }
        else if (last < own.PreviewEndTime && own.PreviewEndTime <= updateTime)
        {
            RoleMgr.Instance.SetNpcActive(true);
            RoleMgr.Instance.MoveNpc();
        }
    }

    private void S_ACTIVITY_SOCIAL_MERCHANT_VISIT_LOG(S_ACTIVITY_SOCIAL_MERCHANT_VISIT_LOG reply)
    {
        LogList.Clear();
        LogList.AddRange(reply.List);
        SelfInfo?.ServeCount = LogList.DistinctBy(static guest => guest.UserId).Count();
        MarkVisitors();
    }

    private void S_ACTIVITY_SOCIAL_MERCHANT_SETTLE(S_ACTIVITY_SOCIAL_MERCHANT_SETTLE push)
    {
        GameEntry.UIPopupMgr.AddPopup(new UIPopupParams(UIFormId.SocialTradeSettleForm), push);
        ThinkingAnalyticsMgr.SocialTradeResult(push.TotalSelfSell, push.TotalVisitSell, push.TotalServeBonus);
    }
}
