using Activity;
using CommonMap;
using GameExpand;

namespace Vantry.Game;

/// <summary>A lot for every day on which the player comes. Also asks for what small forms of events take: for sharing, for ways into the game, for two weeks.</summary>
public sealed class RegularSignInMgr : MonoSingLeton<RegularSignInMgr>
{
    private const string c_Timer = "REGULARSIGNIN", c_Root = nameof(GameFunctionType.DailyLottery), c_Seen = $"{c_Root}.dailylottery", c_Today = $"{c_Root}.RecevieCurDay";
    private const int c_Open = 0, c_Waits = 1, c_Taken = 2, c_Again = 10;

    /// <summary>Something was drawn or taken, or a new day has come.</summary>
    public event Action? Changed;

    /// <summary>A period runs, and is known.</summary>
    public bool m_FunctionIsUnlocked { get; private set; }

    /// <summary>Days with a lot, as 20240131.</summary>
    public List<int> SignInDayList { get; } = [];

    public List<ROUTINE_SIGN_CUMULATIVE_LIST> SignInDayRewardRecevieData { get; } = [];

    /// <summary>What the form shows off.</summary>
    public List<int> ShowSignInRewardIDList { get; } = [];

    /// <summary>The chance of everything that may be drawn, from 0 to 1.</summary>
    public Dictionary<int, float> ShowSignInRewardDicts { get; } = [];

    public int DailyShareCount { get; private set; }
    public int CurSignInDay { get; private set; }

    /// <summary>Days since the period began: 0 on the first.</summary>
    public int CurSignInDayNum { get; private set; }
    public int SignInOverTime { get; private set; }

    public bool IsTodayDrawn => SignInDayList.Contains(CurSignInDay);

    public override void Dispose()
    {
        GameEntry.SyncServerTimeMgr.RemoveTimer(c_Timer);
        base.Dispose();
    }

    public void Initialization() => FunctionUnlockMgr.Instance.BeginWhenMet(GameFunctionType.DailyLottery, UnlockDailyLottery);

    /// <summary>The marks of a number of lots.</summary>
    public static string PathOf(int dayNum) => $"{c_Root}.SignInDayRewardRecevie.{dayNum}";

    /// <summary>The player has seen that a new period runs.</summary>
    public static void SetSeen()
    {
        SettingManager.RegularSianInStartTime = Math.Max(SettingManager.RegularSianInStartTime, (int)TimeUtility.GetClientEpochTimestamp());
        GameEntry.RedDot.ChangeValue(c_Seen, 0);
    }

    /// <param name="type">1 for today, 2 for a day that was missed.</param>
    /// <param name="onSeen">The player has read the lot.</param>
    public void Notify_ACTIVITY_ROUTINE_SIGN_DRAW_LOTS(int type, Action? onSeen = null) => Scope.Claim(
        new C_ACTIVITY_ROUTINE_SIGN_DRAW_LOTS { Type = type }, (S_ACTIVITY_ROUTINE_SIGN_DRAW_LOTS reply) =>
        {
            bool isForMissed = IsTodayDrawn;
            if (!SignInDayList.Contains(reply.SignDate))
            {
                SignInDayList.Add(reply.SignDate);
            }
            foreach (var gift in SignInDayRewardRecevieData.Where(gift => gift.Status == c_Open && gift.DayNum <= SignInDayList.Count))
            {
                Mark(gift, c_Waits);
            }
            GameEntry.RedDot.GetOrAddNode(c_Today).ChangeValue(IsTodayDrawn ? 0 : 1);
            var gains = RewardInfoManager.GetRewardInfo(reply.Resource);
            // What a missed day costs isn't drawn.
            gains.RemoveAll(static gain => gain.Count <= 0);
            ThinkingAnalyticsMgr.LotteryResult(reply.LotteryId, gains.FirstOrDefault()?.configId ?? 0, SignInDayList.Count, isForMissed);
            Changed?.Invoke();
            GameEntry.UI.OpenUIForm(UIFormId.GetRegularSignInRewardForm, new GetRegularSignInRewardFormParam(reply.LotteryId, gains, onSeen));
        }, isShown: false);

    public void Notify_ACTIVITY_ROUTINE_SIGN_CUMULATIVE_REWARD(int dayNum) => Scope.Claim(
        new C_ACTIVITY_ROUTINE_SIGN_CUMULATIVE_REWARD { DayNum = dayNum }, (S_ACTIVITY_ROUTINE_SIGN_CUMULATIVE_REWARD reply) =>
        {
            SignInDayRewardRecevieData.FindAll(gift => gift.DayNum == reply.DayNum).ForEach(static gift => Mark(gift, c_Taken));
            Changed?.Invoke();
        });

    /// <summary>Asks whether showing something around still pays.</summary>
    public static void Notify_ACTIVITY_POINT_SHARE_INFO(Action<bool> onTaken, int id, Scope scope) => scope.Ask(
        new C_POINT_SHARE_INFO { Id = id }, (S_POINT_SHARE_INFO reply) => onTaken(reply.CheckPointShareIdReward));

    /// <param name="elfID">The elf that was shown around, or 0.</param>
    public static void Notify_ACTIVITY_POINT_SHARE_REWARD(int id, int elfID, Action? onPaid = null) =>
        Scope.Program.Claim(new C_POINT_SHARE_REWARD { Id = id, ElfConfigId = elfID }, (S_POINT_SHARE_REWARD _) => onPaid?.Invoke());

    /// <param name="onReply">Whether the reward for the player's favourites was taken, and that for the home screen.</param>
    public void Notify_ACTIVITY_ADD_GAME_ENTRANCE_INFO(Action<bool, bool> onReply) => Scope.Ask(
        new C_ADD_GAME_ENTRANCE_INFO(), (S_ADD_GAME_ENTRANCE_INFO reply) => onReply(reply.CollectFreeRewardsStatus, reply.HomeFreeRewardsStatus));

    /// <param name="type">0 for the player's favourites, 1 for the home screen.</param>
    public void Notify_ACTIVITY_ADD_GAME_ENTRANCE_REWARD(int type) => Scope.Claim<S_ADD_GAME_ENTRANCE_REWARD>(new C_ADD_GAME_ENTRANCE_REWARD { Type = type + 1 });

    public void Notify_C_ACTIVITY_FOURTEEN_DAY_SIGN_REWARD() => Scope.Claim(new C_ACTIVITY_FOURTEEN_DAY_SIGN_REWARD(),
        static (S_ACTIVITY_FOURTEEN_DAY_SIGN_REWARD reply) => ActivityMgr.Instance.Get<FourteenDaysSignInActivity>().OnReceived(reply.ConfigData));

    private static void Mark(ROUTINE_SIGN_CUMULATIVE_LIST gift, int status)
    {
        gift.Status = status;
        GameEntry.RedDot.GetOrAddNode(PathOf(gift.DayNum)).ChangeValue(status == c_Waits ? 1 : 0);
    }

    private void UnlockDailyLottery()
    {
        FunctionUnlockMgr.Instance.UnlockFunction(GameFunctionType.DailyLottery);
        Refresh();
        // What an answer said that was lost with the connection.
        Scope.Subscribe<WebSocketConnectSuccessEventArgs>(_ => Refresh());
    }

    private void Refresh() => Scope.Ask(new C_ACTIVITY_ROUTINE_SIGN_INFO(), (S_ACTIVITY_ROUTINE_SIGN_INFO reply) =>
    {
        UnlockComplete(reply);
        Changed?.Invoke();
    }, () => GameEntry.SyncServerTimeMgr.AddTimer(new TimerData(c_Timer, (int)TimeUtility.GetClientEpochTimestamp() + c_Again, Refresh)));

    /// <summary>The server says how it stands.</summary>
    public void UnlockComplete(S_ACTIVITY_ROUTINE_SIGN_INFO reply)
    {
        GameEntry.SyncServerTimeMgr.RemoveTimer(c_Timer);
        int now = (int)TimeUtility.GetClientEpochTimestamp();
        var period = reply.RoutineSignInfo;
        m_FunctionIsUnlocked = period != null && period.StartAt <= now && now <= period.EndAt;
        if (!m_FunctionIsUnlocked)
        {
            GameEntry.RedDot.ResetValue(c_Root);
        }
        if (period == null || now > period.EndAt)
        {
            return;
        }
        SignInOverTime = period.EndAt;
        // Every day it is asked again, and when it begins.
        GameEntry.SyncServerTimeMgr.AddTimer(new TimerData(c_Timer, m_FunctionIsUnlocked ? (int)TimeUtility.GetNextDayZeroTimeStamp() : period.StartAt, Refresh));
        if (!m_FunctionIsUnlocked)
        {
            return;
        }
        GameEntry.RedDot.GetOrAddNode(c_Seen).AsNews().ChangeValue(SettingManager.RegularSianInStartTime < period.StartAt ? 1 : 0);
        SignInDayRewardRecevieData.Clear();
        SignInDayRewardRecevieData.AddRange(reply.RoutineSignCumulativeList);
        SignInDayRewardRecevieData.ForEach(static gift => Mark(gift, gift.Status));
        ShowSignInRewardIDList.Clear();
        ShowSignInRewardIDList.AddRange(reply.RoutineSignData.Where(static lot => lot.IsShow > 0).Select(static lot => lot.RewardItemId));
        ShowSignInRewardDicts.Clear();
        float sum = reply.RoutineSignData.Sum(static lot => lot.RewardWeight);
        foreach (var lot in reply.RoutineSignData)
        {
            // Several lots may bring the same.
            ShowSignInRewardDicts[lot.RewardItemId] = ShowSignInRewardDicts.GetValueOrDefault(lot.RewardItemId) + lot.RewardWeight / sum;
        }
        CurSignInDayNum = TimeUtility.GetTimeToNewTimeSpane(period.StartAt, now);
        var today = TimeUtility.GetClientCurrentDate();
        CurSignInDay = today.Year * 10000 + today.Month * 100 + today.Day;
        SignInDayList.Clear();
        SignInDayList.AddRange(reply.SignList.Select(static day => (int)day));
        DailyShareCount = reply.ActivityShareCount;
        GameEntry.RedDot.GetOrAddNode(c_Today).ChangeValue(IsTodayDrawn ? 0 : 1);
        FunctionUnlockMgr.Instance.UnlockFunction(GameFunctionType.DailyLottery, false);
    }
}
