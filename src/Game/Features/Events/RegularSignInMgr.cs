using Activity;
using CommonMap;
using GameExpand;

namespace Vantry.Game;

/// <summary>
/// The daily lots. Also sends the requests for the rewards of sharing, of shortcuts to the game, and of the fourteen-day sign-in.
/// </summary>
public sealed class RegularSignInMgr : MonoSingLeton<RegularSignInMgr>
{
    private const string c_Timer = "REGULARSIGNIN";
    private const string c_RedDot = nameof(GameFunctionType.DailyLottery);
    private const string c_NewPeriodDot = $"{c_RedDot}.dailylottery";
    private const string c_TodayDot = $"{c_RedDot}.RecevieCurDay";
    private const int c_RetrySeconds = 10;

    /// <summary>Fired when a lot was drawn, when a reward was taken, and when a new day has begun.</summary>
    public event Action? Changed;

    /// <summary>Whether a period of lots is open, and its data is loaded.</summary>
    public bool m_FunctionIsUnlocked { get; private set; }

    /// <summary>The days on which a lot was drawn, in the form 20240131.</summary>
    public List<int> SignInDayList { get; } = [];

    public List<ROUTINE_SIGN_CUMULATIVE_LIST> SignInDayRewardRecevieData { get; } = [];

    /// <summary>The prizes that the form displays.</summary>
    public List<int> ShowSignInRewardIDList { get; } = [];

    /// <summary>The chance of each prize, from 0 to 1.</summary>
    public Dictionary<int, float> ShowSignInRewardDicts { get; } = [];

    public int DailyShareCount { get; private set; }
    public int CurSignInDay { get; private set; }

    /// <summary>The days since the period began; 0 on the first.</summary>
    public int CurSignInDayNum { get; private set; }
    public int SignInOverTime { get; private set; }

    public bool IsTodayDrawn => SignInDayList.Contains(CurSignInDay);

    public override void Dispose()
    {
        GameEntry.SyncServerTimeMgr.RemoveTimer(c_Timer);
        base.Dispose();
    }

    public void Initialization() => FunctionUnlockMgr.Instance.BeginWhenMet(GameFunctionType.DailyLottery, UnlockDailyLottery);

    /// <summary>The path of the red dot for a number of lots.</summary>
    public static string PathOf(int dayNum) => $"{c_RedDot}.SignInDayRewardRecevie.{dayNum}";

    /// <summary>Called when the player has opened the form, to remove the mark of a new period.</summary>
    public static void SetSeen()
    {
        SettingManager.RegularSianInStartTime = Math.Max(SettingManager.RegularSianInStartTime, (int)TimeUtility.GetClientEpochTimestamp());
        GameEntry.RedDot.ChangeValue(c_NewPeriodDot, 0);
    }

    /// <param name="type">1 for today, 2 for a day that was missed.</param>
    /// <param name="onSeen">Called when the player has closed the lot.</param>
    public void Notify_ACTIVITY_ROUTINE_SIGN_DRAW_LOTS(int type, Action? onSeen = null) =>
        Scope.Claim(
            new C_ACTIVITY_ROUTINE_SIGN_DRAW_LOTS { Type = type },
            (S_ACTIVITY_ROUTINE_SIGN_DRAW_LOTS reply) =>
            {
                bool isForMissed = IsTodayDrawn;
                if (!SignInDayList.Contains(reply.SignDate))
                {
                    SignInDayList.Add(reply.SignDate);
                }

                foreach (
                    var gift in SignInDayRewardRecevieData.Where(gift =>
                        gift.Status == DaysGiftState.NotReached && gift.DayNum <= SignInDayList.Count
                    )
                )
                {
                    SetGiftStatus(gift, DaysGiftState.Ready);
                }

                GameEntry.RedDot.GetOrAddNode(c_TodayDot).ChangeValue(IsTodayDrawn ? 0 : 1);
                if (type == DailyLotKind.Missed)
                {
                    // The answer's diamonds are the prize minus the price of a missed day. The player has them already, so from here on
                    // only the prize counts.
                    reply.Resource.ChangeCurrency?.Diamond += GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.ReSignInPrize;
                }

                var gains = RewardInfoManager.GetRewardInfo(reply.Resource);
                ThinkingAnalyticsMgr.LotteryResult(
                    reply.LotteryId,
                    gains.FirstOrDefault()?.configId ?? 0,
                    SignInDayList.Count,
                    isForMissed
                );
                Changed?.Invoke();
                GameEntry.UI.OpenUIForm(
                    UIFormId.GetRegularSignInRewardForm,
                    new GetRegularSignInRewardFormParam(reply.LotteryId, gains, onSeen)
                );
            },
            isShown: false
        );

    public void Notify_ACTIVITY_ROUTINE_SIGN_CUMULATIVE_REWARD(int dayNum) =>
        Scope.Claim(
            new C_ACTIVITY_ROUTINE_SIGN_CUMULATIVE_REWARD { DayNum = dayNum },
            (S_ACTIVITY_ROUTINE_SIGN_CUMULATIVE_REWARD reply) =>
            {
                SignInDayRewardRecevieData
                    .FindAll(gift => gift.DayNum == reply.DayNum)
                    .ForEach(static gift => SetGiftStatus(gift, DaysGiftState.Taken));
                Changed?.Invoke();
            }
        );

    /// <summary>Asks whether the reward for sharing something can still be earned.</summary>
    public static void Notify_ACTIVITY_POINT_SHARE_INFO(Action<bool> onTaken, int id, Scope scope) =>
        scope.Ask(new C_POINT_SHARE_INFO { Id = id }, (S_POINT_SHARE_INFO reply) => onTaken(reply.CheckPointShareIdReward));

    /// <param name="elves">The elves that were shared. What they bring is shown together.</param>
    public static void Notify_ACTIVITY_POINT_SHARE_REWARD(int id, IReadOnlyList<int> elves, Action? onPaid = null)
    {
        List<RESOURCE?> gains = [];
        Next();

        void Next() =>
            Scope.Program.Claim(
                new C_POINT_SHARE_REWARD { Id = id, ElfConfigId = elves.ElementAtOrDefault(gains.Count) },
                (S_POINT_SHARE_REWARD reply) =>
                {
                    gains.Add(reply.Resource);
                    if (gains.Count < elves.Count)
                    {
                        Next();
                        return;
                    }

                    onPaid?.Invoke();
                    RewardInfoManager.Show(gains);
                },
                isShown: false,
                check: GameEntry.ConfigTable.Tables.DTShare.GetOrDefault(id)?.ShareRewardLimit == ShareRewardLimit.EveryTimes
                    ? ProtoCheckType.None
                    : ProtoCheckType.Retry
            );
    }

    /// <param name="onReply">Called with whether the rewards for the favourites and for the home screen were taken.</param>
    public void Notify_ACTIVITY_ADD_GAME_ENTRANCE_INFO(Action<bool, bool> onReply) =>
        Scope.Ask(
            new C_ADD_GAME_ENTRANCE_INFO(),
            (S_ADD_GAME_ENTRANCE_INFO reply) => onReply(reply.CollectFreeRewardsStatus, reply.HomeFreeRewardsStatus)
        );

    /// <param name="type">0 for the favourites, 1 for the home screen.</param>
    public void Notify_ACTIVITY_ADD_GAME_ENTRANCE_REWARD(int type) =>
        Scope.Claim<S_ADD_GAME_ENTRANCE_REWARD>(new C_ADD_GAME_ENTRANCE_REWARD { Type = type + 1 });

    public void Notify_C_ACTIVITY_FOURTEEN_DAY_SIGN_REWARD() =>
        Scope.Claim(
            new C_ACTIVITY_FOURTEEN_DAY_SIGN_REWARD(),
            static (S_ACTIVITY_FOURTEEN_DAY_SIGN_REWARD reply) =>
                ActivityMgr.Instance.Get<FourteenDaysSignInActivity>().OnReceived(reply.ConfigData)
        );

    private static void SetGiftStatus(ROUTINE_SIGN_CUMULATIVE_LIST gift, int status)
    {
        gift.Status = status;
        GameEntry.RedDot.GetOrAddNode(PathOf(gift.DayNum)).ChangeValue(status == DaysGiftState.Ready ? 1 : 0);
    }

    private void UnlockDailyLottery()
    {
        FunctionUnlockMgr.Instance.UnlockFunction(GameFunctionType.DailyLottery);
        Scope.KeepUpToDate(Refresh, isDaily: true);
    }

    private void Refresh() =>
        Scope.Ask(
            new C_ACTIVITY_ROUTINE_SIGN_INFO(),
            (S_ACTIVITY_ROUTINE_SIGN_INFO reply) =>
            {
                UnlockComplete(reply);
                Changed?.Invoke();
            },
            () =>
                GameEntry.SyncServerTimeMgr.AddTimer(
                    new TimerData(c_Timer, (int)TimeUtility.GetClientEpochTimestamp() + c_RetrySeconds, Refresh)
                )
        );

    /// <summary>Takes over the state from the server.</summary>
    public void UnlockComplete(S_ACTIVITY_ROUTINE_SIGN_INFO reply)
    {
        GameEntry.SyncServerTimeMgr.RemoveTimer(c_Timer);
        int now = (int)TimeUtility.GetClientEpochTimestamp();
        var period = reply.RoutineSignInfo;
        m_FunctionIsUnlocked = period != null && period.StartAt <= now && now <= period.EndAt;
        if (!m_FunctionIsUnlocked)
        {
            GameEntry.RedDot.ResetValue(c_RedDot);
        }

        if (period == null || now > period.EndAt)
        {
            return;
        }

        SignInOverTime = period.EndAt;
        if (!m_FunctionIsUnlocked)
        {
            GameEntry.SyncServerTimeMgr.AddTimer(new TimerData(c_Timer, period.StartAt, Refresh));
            return;
        }

        GameEntry.RedDot.GetOrAddNode(c_NewPeriodDot).ChangeValue(SettingManager.RegularSianInStartTime < period.StartAt ? 1 : 0);
        SignInDayRewardRecevieData.Clear();
        SignInDayRewardRecevieData.AddRange(reply.RoutineSignCumulativeList);
        SignInDayRewardRecevieData.ForEach(static gift => SetGiftStatus(gift, gift.Status));
        ShowSignInRewardIDList.Clear();
        ShowSignInRewardIDList.AddRange(reply.RoutineSignData.Where(static lot => lot.IsShow > 0).Select(static lot => lot.RewardItemId));
        ShowSignInRewardDicts.Clear();
        float sum = reply.RoutineSignData.Sum(static lot => lot.RewardWeight);
        foreach (var lot in reply.RoutineSignData)
        {
            // Several lots may have the same prize, so their chances are added.
            ShowSignInRewardDicts[lot.RewardItemId] = ShowSignInRewardDicts.GetValueOrDefault(lot.RewardItemId) + lot.RewardWeight / sum;
        }

        var today = TimeUtility.GetClientCurrentDate();
        // Rounded, since a day is an hour longer or shorter when summer time begins or ends.
        CurSignInDayNum = (int)Math.Round((TimeUtility.GetNextDayZeroTimeStamp() - period.StartAt) / TimeSpan.FromDays(1).TotalSeconds) - 1;
        CurSignInDay = today.Year * 10000 + today.Month * 100 + today.Day;
        SignInDayList.Clear();
        SignInDayList.AddRange(reply.SignList.Select(static day => (int)day));
        DailyShareCount = reply.ActivityShareCount;
        GameEntry.RedDot.GetOrAddNode(c_TodayDot).ChangeValue(IsTodayDrawn ? 0 : 1);
        FunctionUnlockMgr.Instance.UnlockFunction(GameFunctionType.DailyLottery, isUnlockEntrance: false);
    }
}
