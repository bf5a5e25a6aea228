using Activity;
using CommonMap;

namespace Vantry.Game;

/// <summary>
/// The market that comes by raft: when it is open, what the player's stall and that of a friend buy, and who has sold there. The exchange
/// of trade seals is in a file of its own.
/// </summary>
public sealed partial class SocialTradeMgr : MonoSingLeton<SocialTradeMgr>, IMerchantTrade
{
    private const string c_RedDot = nameof(GameFunctionType.SocialTrade);
    private const string c_VisitorDot = "Visitor";
    private const string c_LevelUpDot = "LevelUp";
    private const string c_InitTimer = "SocialTradeInit";
    private const float c_RetrySeconds = 5;

    private long updateTime;

    // Prevents a second request for shares before the first is answered.
    private bool isGettingBonus;

    /// <summary>The player's own stall; null before the first market.</summary>
    public S_ACTIVITY_SOCIAL_MERCHANT_INFO? SelfInfo { get; private set; }

    /// <summary>The stall of the friend who was visited last.</summary>
    public S_ACTIVITY_SOCIAL_MERCHANT_INFO? CurFriendInfo { get; private set; }

    /// <summary>The players who have sold at the player's stall, the latest first.</summary>
    public List<USER_LIST_PROFILE_INFO> LogList { get; } = [];

    public bool IsUnlocked { get; private set; }

    /// <summary>The root of the market's red dots.</summary>
    public RedDotNode StartNode { get; } = GameEntry.RedDot.GetOrAddNode(c_RedDot);

    public int Level => SelfInfo?.Level ?? 0;
    public int MaxSellCount => OwnRow?.TotalSell ?? 0;
    public int MaxLocalSell => OwnRow?.MaxLocalSell ?? 0;
    public int MaxVisitSell => OwnRow?.MaxVisitSell ?? 0;
    public int VisitCount => OwnRow?.VisitCount ?? 0;
    public int ReceiveCount => (MapMgr.Instance.isFriendMap ? RowOf(CurFriendInfo) : OwnRow)?.ReceiveCount ?? 0;

    public bool isInPreview => SelfInfo is { } own && own.StartTime <= Now && Now < own.PreviewEndTime;
    public bool isOpen => SelfInfo is { } own && own.StartTime <= Now && Now < own.MerchantEndTime;

    /// <summary>Whether the raft is shown. It comes only to the island, and to a friend's if the friend has a stall.</summary>
    public bool isShowSocialTradeNPC =>
        isOpen
        && MapMgr.Instance.MapDef?.MapType == MapType.Merge
        && (
            MapMgr.Instance.isFriendMap
                ? FriendManager.Instance.FriendUserData is { } friend && HasStall(friend.Level, friend.PowerAll ?? 0)
                : FunctionUnlockMgr.Instance.IsMeetUnlockCondition(GameFunctionType.SocialTrade)
        );

    private static Tables Tables => GameEntry.ConfigTable.Tables;
    private static long Now => TimeUtility.GetClientEpochTimestamp();
    private DRSocialLevel? OwnRow => RowOf(SelfInfo);

    /// <summary>Whether a player with this level and power has a stall.</summary>
    public static bool HasStall(int level, int power) =>
        FunctionUnlockMgr.IsMeetUnlockCondition(GameFunctionType.SocialTrade, level, power);

    public override void Init()
    {
        Scope.Handle<S_ACTIVITY_SOCIAL_MERCHANT_SETTLE>(S_ACTIVITY_SOCIAL_MERCHANT_SETTLE);
        Scope.Handle<S_ACTIVITY_SOCIAL_MERCHANT_VISIT_LOG>(S_ACTIVITY_SOCIAL_MERCHANT_VISIT_LOG);
        Scope.Subscribe<GameTimerTickingEventArgs>(_ => UpdateTime());
        Scope.Subscribe<WebSocketConnectSuccessEventArgs>(_ => ReadAgain());
        // The items that pay for a level are on the island, which is loaded after the login.
        Scope.Subscribe<MapLoadingStatusEventArgs>(e =>
        {
            if (e.IsLoadingComplete)
            {
                RefreshLevelUpDot();
            }
        });
        Scope.Subscribe<GameResourceUpdateEventArgs>(e =>
        {
            if (OwnRow is { } row && PurseRules.PriceOf(Tables, row.ConsumedItem).Exists(part => part.ID == e.ConfigId))
            {
                RefreshLevelUpDot();
            }
        });
        foreach (string mark in (ReadOnlySpan<string>)[c_VisitorDot, c_LevelUpDot])
        {
            StartNode.GetOrAddChild(mark).ChangeValue(0);
        }
    }

    public override void Dispose()
    {
        GameEntry.SyncServerTimeMgr.RemoveTimer(c_InitTimer);
        base.Dispose();
    }

    /// <summary>Calls back when the player's stall is known, or can't be read.</summary>
    public void Initialization(Action onComplete) =>
        FunctionUnlockMgr.Instance.BeginWhenMet(GameFunctionType.SocialTrade, UnlockTrade, onComplete);

    /// <summary>Whether there is a next level and the player meets its conditions and can pay for it.</summary>
    public bool CanLevelUp() =>
        OwnRow is { } row
        && Tables.DTSocialLevel.GetOrDefault(row.ID + 1) != null
        && ConditionMgr.Instance.IsMeetCondition(row.LvUpCondition)
        && GameResourceMgr.SatisfyResourceNum(PurseRules.PriceOf(Tables, row.ConsumedItem));

    public bool HasGoodsOf(int userID) => isOpen && (userID == 0 || CurFriendInfo?.MerchantUserId == userID);

    public void C_ACTIVITY_SOCIAL_MERCHANT_INFO(int userID, Action onReply) => AskForStall(userID, onReply, null);

    /// <param name="callback">Called after the sale. If the server refuses, because somebody else was faster, the stall is read
    /// again.</param>
    public void C_ACTIVITY_SOCIAL_MERCHANT_SELL(int userId, int productId, int count, Action callback) =>
        Scope.Claim(
            new C_ACTIVITY_SOCIAL_MERCHANT_SELL
            {
                MerchantUserId = userId,
                ProductId = productId,
                Count = count,
            },
            (S_ACTIVITY_SOCIAL_MERCHANT_SELL reply) =>
            {
                SelfInfo?.SellCount = reply.SellCount;
                SelfInfo?.VisitCount = reply.VisitCount;
                if (reply.MerchantUserId == UserDataManager.Instance.GetUserId())
                {
                    SelfInfo?.ServeCount = reply.ServeCount;
                }
                else if (CurFriendInfo is { } friend && friend.MerchantUserId == reply.MerchantUserId)
                {
                    friend.SellCount = reply.SellCount;
                    friend.ServeCount = reply.ServeCount;
                    friend.VisitCount = reply.VisitCount;
                }

                callback();
            },
            () => AskForStall(userId, OnChanged, null)
        );

    /// <summary>Asks for the log of visitors. The server also sends it after each sale.</summary>
    public void C_ACTIVITY_SOCIAL_MERCHANT_VISIT_LOG(Action onReply) =>
        Scope.Ask(new C_ACTIVITY_SOCIAL_MERCHANT_VISIT_LOG(), (S_ACTIVITY_SOCIAL_MERCHANT_VISIT_LOG _) => onReply());

    /// <param name="type">1 claims one share, 2 all of them.</param>
    /// <param name="id">The id of the entry in the log.</param>
    public void C_GET_ACTIVITY_SOCIAL_MERCHANT_BONUS(int type, int id, Action callback)
    {
        if (isGettingBonus)
        {
            return;
        }

        isGettingBonus = true;
        Scope.Claim(
            new C_GET_ACTIVITY_SOCIAL_MERCHANT_BONUS { Type = type, Id = id },
            (S_GET_ACTIVITY_SOCIAL_MERCHANT_BONUS reply) =>
            {
                isGettingBonus = false;
                foreach (var guest in LogList.Where(guest => reply.Ids.Contains(guest.Id) && guest.SocialMerchantServeBonusStatus == 0))
                {
                    guest.SocialMerchantServeBonusStatus = 1;
                    AddSeals(guest.SocialMerchantServeBonus);
                }

                RefreshVisitorDot();
                callback();
            },
            () => isGettingBonus = false
        );
    }

    public void LevelUp() =>
        Scope.Claim(
            new C_ACTIVITY_SOCIAL_MERCHANT_UP_LEVEL(),
            (S_ACTIVITY_SOCIAL_MERCHANT_UP_LEVEL reply) =>
            {
                SelfInfo?.Level = reply.Level;
                GameEntry.Event.Fire(this, SocialTradeLevelUpdateEventArgs.Create());
                RefreshLevelUpDot();
                ThinkingAnalyticsMgr.SetSocialLevel(reply.Level);
            },
            isShown: false
        );

    /// <summary>Adds trade seals to the total that the levels of the stall require.</summary>
    public void AddSeals(int seals)
    {
        UserDataManager.Instance.AddCurrencyCumulativeValue(CurrencyType.YuanBao, seals);
        RefreshLevelUpDot();
    }

    /// <summary>
    /// Updates the red dot for a possible new level of the stall. Elsewhere than on the own island it stays as it is, because the things
    /// there aren't loaded.
    /// </summary>
    public void RefreshLevelUpDot()
    {
        if (MapMgr.Instance is { IsInGardenMap: true, isFriendMap: false })
        {
            StartNode.GetOrAddChild(c_LevelUpDot).ChangeValue(CanLevelUp() ? 1 : 0);
        }
    }

    public void S_ACTIVITY_SOCIAL_MERCHANT_INFO(S_ACTIVITY_SOCIAL_MERCHANT_INFO reply)
    {
        bool isOwn = reply.MerchantUserId == UserDataManager.Instance.GetUserId();
        if (Now < reply.StartTime)
        {
            GameEntry.SyncServerTimeMgr.AddTimer(new TimerData(c_InitTimer, reply.StartTime, () => UnlockTrade(static () => { })));
        }
        else if (!isOwn)
        {
            CurFriendInfo = Now <= reply.MerchantEndTime ? reply : CurFriendInfo;
        }
        else if (Now < reply.MerchantEndTime)
        {
            SelfInfo = reply;
            UserDataManager.Instance.SetCurrencyCumulativeValue(CurrencyType.YuanBao, reply.CopperTotalGain);
            RefreshLevelUpDot();
        }
        else
        {
            // The client's clock is ahead of the server's, so the next market isn't known yet.
            Scope.Delay(c_RetrySeconds, () => AskForOwnStall(static () => { }));
        }
    }

    private static DRSocialLevel? RowOf(S_ACTIVITY_SOCIAL_MERCHANT_INFO? stall) => Tables.DTSocialLevel.GetOrDefault(stall?.Level ?? 0);

    private void RefreshVisitorDot()
    {
        StartNode
            .GetOrAddChild(c_VisitorDot)
            .ChangeValue(LogList.Exists(static guest => guest.SocialMerchantServeBonusStatus == 0) ? 1 : 0);
        OnChanged();
    }

    private void OnChanged() => GameEntry.Event.Fire(this, SocialTradeChangedEventArgs.Create());

    // Called at the login, when the function opens, and whenever a market begins.
    private void UnlockTrade(Action onComplete)
    {
        IsUnlocked = true;
        FunctionUnlockMgr.Instance.UnlockFunction(GameFunctionType.SocialTrade);
        AskForOwnStall(onComplete);
    }

    private void AskForOwnStall(Action onComplete) =>
        AskForStall(
            0,
            () =>
            {
                onComplete();
                ActivityMgr.Instance.Get<SocialTradeActivity>().Refresh();
                RoleMgr.Instance.SetNpcActive(isShowSocialTradeNPC);
                // The answer also brings the result of the last market.
                C_ACTIVITY_SOCIAL_MERCHANT_VISIT_LOG(static () => { });
            },
            onComplete
        );

    // A sale may have been carried out although its answer was lost with the connection.
    private void ReadAgain()
    {
        if (!IsUnlocked)
        {
            return;
        }

        if (MapMgr.Instance.isFriendMap && CurFriendInfo is { } friend)
        {
            AskForStall(friend.MerchantUserId, static () => { }, null);
        }

        AskForOwnStall(static () => { });
    }

    private void AskForStall(int userID, Action onReply, Action? onFailed) =>
        Scope.Ask(
            new C_ACTIVITY_SOCIAL_MERCHANT_INFO { MerchantUserId = userID },
            (S_ACTIVITY_SOCIAL_MERCHANT_INFO reply) =>
            {
                S_ACTIVITY_SOCIAL_MERCHANT_INFO(reply);
                onReply();
            },
            onFailed
        );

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
            AskForOwnStall(static () => { });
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
        RefreshVisitorDot();
    }

    private void S_ACTIVITY_SOCIAL_MERCHANT_SETTLE(S_ACTIVITY_SOCIAL_MERCHANT_SETTLE push)
    {
        GameEntry.UIPopupMgr.AddPopup(new UIPopupParams(UIFormId.SocialTradeSettleForm), push);
        ThinkingAnalyticsMgr.SocialTradeResult(push.TotalSelfSell, push.TotalVisitSell, push.TotalServeBonus);
    }
}
